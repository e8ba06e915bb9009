#include "client/screens/heroes/party_editor.h"

#include "client/screens/heroes/hero_collection.h"
#include "client/screens/heroes/reinforcements.h"
#include "client/screens/map/dungeon_client.h"
#include "client/screens/menu/navigation.h"
#include "client/screens/meta_client.h"
#include "client/screens/options/tutorial_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/scene_tools.h"
#include "client/shell/ui_screen.h"
#include "client/ui/tap.h"
#include "client/visuals/hero_handler.h"
#include "client/visuals/hero_layout_callbacks.h"
#include "engine/config/ability_data.h"
#include "engine/player/hero.h"
#include "engine/player/player.h"
#include "engine/rules/heroes/party_engine.h"
#include "platform/content/animator.h"
#include "platform/scene/view.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

static constexpr PartyType Type = PartyType::Normal;

struct PartyEditor::Parts : View {
    static inline const Strings Of{"Pages/HeroCollection"};
    Links<Button> Tabs{*this, "Party*", Optional};
    Link<Object> Slots{*this, "PartySlots"}, Buttons{*this, "Buttons"};
    Link<Text> Power{*this, "PartyPower"}, Size{*this, "PartySize"}, Health{*this, "HPDefRec"}, Attack{*this, "AttackPower"}, LeaderSkill{*this, "LeaderSkill"};
    Link<Button> Edit{*this, "PartyEditButton"}, Ready{*this, "PartyReadyButton"}, Sell{*this, "SellButton"};
    Link<Animator> Content{*this, "MainContent"};
};

void PartyEditor::RegisterTypes(Types& types) { types.AddView<Parts>(); }

PartyEditor::PartyEditor(MetaClient& meta) : ClientBase(meta, ScreenType::HeroCollection), parts(Bound<Parts>()) {
    OnTap(*parts->Edit, [this] {
        this->meta.TutorialClient->NextSlideOnAction("PartyEdit");
        OpenPartyEdit(false);
    });
    OnTap(*parts->Ready, [this] {
        if (ConfirmParty(true)) this->meta.TutorialClient->NextSlideOnAction("PartyEditFinish");
    });
    for (int32_t i = 0; i < metagame.PartyEngine->MaxPartyHeroCount(); i++) AddEmptySlotHandler(*parts->Slots, i);
}
PartyEditor::~PartyEditor() = default;

// --- changing it ---

void PartyEditor::OpenPartyEdit(bool) {
    editing = true;
    page = meta.Navigation->KeepPage();
    metagame.PartyEngine->BeginPartyEdit(Type);
    Refresh();
}

bool PartyEditor::ConfirmParty(bool) {
    if (!metagame.PartyEngine->ConfirmParty(Type)) return false;            // the rules say why
    editing = false;
    page = {};
    Refresh();
    return true;
}

void PartyEditor::Touch(const HeroId& hero, bool isPartyClick) {
    auto& rules = *metagame.PartyEngine;
    if (!rules.IsCurrentPartyMember(Type, hero)) {
        rules.TryAddToParty(Type, hero);
        return metagame.HeroEngine->SetHeroSeen(hero);
    }
    rules.TryRemoveFromParty(Type, hero);
    std::erase(removed, hero);
    if (isPartyClick) removed.push_back(hero);
}

void PartyEditor::AddEmptySlotHandler(Object& partySlots, int32_t index) {
    auto ground = partySlots.Search(Format("Slot{0}/BG", index + 1));
    if (!ground || ground->TryGet<Button>()) return;
    OnTap(ground->GetOrAdd<Button>(), [this, index] {
        auto& rules = *metagame.PartyEngine;
        auto last = std::find_if(removed.rbegin(), removed.rend(), [&](auto& hero) { return !rules.IsCurrentPartyMember(Type, hero); });
        if (editing && last != removed.rend()) rules.TryAddToParty(Type, *last, index);
    }, "");
}

void PartyEditor::ChangePartyTab(int32_t index, bool savePartySelection) {
    metagame.PartyEngine->SetPartyIndex(Type, index, savePartySelection);
    Refresh();
    meta.Reinforcements->RefreshReinforcements();
}

void PartyEditor::ShowPartyCost(bool exceeded) { parts->Content->SetTrigger(exceeded ? "PartyCostExceeded" : "PartyCostChanged"); }

// --- how it looks ---

static Routine WhenReady(UIScreen& screen, std::function<void()> call) {
    while (!screen.IsInitialized()) co_yield Nothing;
    call();
}
Running PartyEditor::LoadParty() { return world.Coroutines.Start("LoadParty", WhenReady(*screen, [this] { Refresh(); }), *this); }

void PartyEditor::Refresh() {
    auto party = metagame.PartyEngine->GetCurrentParty(Type).Heroes();
    cards.resize(party.size());
    shown.resize(party.size());
    for (size_t i = 0; i < party.size(); i++) {
        if (shown[i] != party[i] && cards[i]) cards[i]->Destroy();
        shown[i] = party[i];
        if (!party[i].IsEmpty() && !cards[i]) InstantiatePartyHero(*parts->Slots, cards, party[i], int32_t(i), Callbacks(), true, false);
        if (cards[i]) cards[i]->InChildren<HeroLayout>(true)->Refresh();
    }
    parts->Edit->Owner().SetActive(!editing);
    parts->Ready->Owner().SetActive(editing);
    parts->Sell->Owner().SetActive(!editing);
    RefreshTabs();
    RefreshStats();
    meta.HeroCollection->RefreshCards();
}

void PartyEditor::InstantiatePartyHero(Object& parent, std::vector<Ref<Object>>& placed, const HeroId& hero, int32_t index,
                                       std::shared_ptr<HeroLayoutCallbacks> callbacks, bool specificSlots, bool) {
    auto slot = specificSlots ? parent.Search(Format("Slot{0}/HeroCard", index + 1)) : Ref<Object>(&parent);
    if (!slot || hero.IsEmpty()) return;
    auto card = hub.HeroHandler->InstantiateMenuHeroLayoutSmall();
    card->ResetHeroLayoutSmall(hero, metagame.HeroEngine->GetHero(hero).HeroDataId, true, std::move(callbacks));
    card->Owner().SetParent(*slot);
    ScaleToParent(card->Owner());
    placed.resize(std::max(placed.size(), size_t(index) + 1));
    placed[size_t(index)] = &card->Owner();
}

std::shared_ptr<HeroLayoutCallbacks> PartyEditor::Callbacks() {
    auto callbacks = std::make_shared<HeroLayoutCallbacks_hero>(metagame);
    auto own = [](const QorId& id) { return HeroId(id.StringValue()); };
    callbacks->IsPartySizeActive = [this](auto&) { return editing; };
    callbacks->IsPartyLeader = [this, own](auto& id) { return metagame.PartyEngine->IsCurrentPartyLeader(Type, own(id)); };
    callbacks->IsPartyMember = [](auto&) { return false; };
    callbacks->GetPartyText = [this](auto&) { return Localized("herolayout.party"); };
    callbacks->GetElementState = [this, own](auto& id) {
        return meta.HeroCollection->IsChosenForSale(own(id)) ? ElementStates::Selected : ElementStates::Normal;
    };
    callbacks->OnClick = [this, own](auto& id, auto&) { meta.HeroCollection->HandleHeroClick(own(id), true); };
    callbacks->Recommended = [this, own](auto& id) { return metagame.HeroEngine->GetHeroRecommendedStatus(own(id), meta.DungeonClient->SelectedDungeonId); };
    return callbacks;
}

void PartyEditor::RefreshTabs() {
    auto& rules = *metagame.PartyEngine;
    int32_t count = int32_t(rules.GetParties(Type).size()), current = rules.GetCurrentPartyIndex(Type), index = 0;
    for (auto& found : parts->Tabs) {
        auto& tab = *found;
        if (tab.Owner().Name.size() != std::string_view("Party1").size()) continue;
        int32_t own = index++;
        tab.Owner().SetActive(own < count || (own == count && count < PartyEngine::MaxPartyCount));         // the one after the last makes a new party
        tab.Owner().GetOrAdd<Animator>().SetBool("Selected", own == current);
        tab.Interactable = !editing;
        OnTap(tab, [this, own, count] {
            if (editing || meta.HeroCollection->SellingHeroes()) return;
            if (own < count) ChangePartyTab(own, true);
            else metagame.PartyEngine->CreateNewParty(Type);
        });
    }
}

void PartyEditor::RefreshStats() {
    auto& heroes = *metagame.HeroEngine;
    auto party = metagame.PartyEngine->GetCurrentParty(Type);
    int32_t attack = 0;
    for (auto element : {Elements::Fire, Elements::Water, Elements::Nature, Elements::Light, Elements::Dark}) attack += heroes.GetTotalAttack(Type, element, false);
    auto* skill = conf.skills.Find(party.LeaderSkill);
    parts->Size->SetText(Format("{0}/{1}", metagame.PartyEngine->GetCurrentPartyCost(Type), player.MaxPartySize()));
    parts->Health->SetText(Format("{0}", heroes.GetTotalHealth(Type, false)));
    parts->Attack->SetText(Format("{0}", attack));
    parts->LeaderSkill->SetText(skill ? skill->Name() : "");
    parts->Power->SetText(Format("{0}", heroes.GetPartyPower(party.Heroes(), false)));
}
void PartyEditor::SetAttackPowerStat(Elements, bool) { RefreshStats(); }

Ref<Object> PartyEditor::LeaderCard() const { return cards.empty() ? Ref<Object>() : cards.front(); }

}
