#include "client/screens/heroes/hero_collection.h"

#include "client/screens/heroes/hero_info.h"
#include "client/screens/heroes/party_editor.h"
#include "client/screens/map/dungeon_client.h"
#include "client/screens/menu/fort.h"
#include "client/screens/menu/navigation.h"
#include "client/screens/meta_client.h"
#include "client/screens/options/tutorial_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/notification_handler.h"
#include "client/shell/scene_tools.h"
#include "client/shell/ui_screen.h"
#include "client/ui/tap.h"
#include "client/visuals/hero_handler.h"
#include "client/visuals/hero_layout_callbacks.h"
#include "client/visuals/marker_manager.h"
#include "core/log.h"
#include "engine/config/hero_data.h"
#include "engine/game/game.h"
#include "engine/player/hero.h"
#include "engine/player/hero_collection.h"
#include "engine/player/player.h"
#include "engine/rules/guild/pvp_engine.h"
#include "engine/rules/heroes/fusion_engine.h"
#include "engine/rules/heroes/party_engine.h"
#include "platform/audio/audio.h"
#include "platform/scene/view.h"
#include "platform/ui/dropdown.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

constexpr int32_t HeroesTab = 1;

struct HeroCollection::Parts : View {
    static inline const Strings Of{"Pages/HeroCollection"};
    Link<Object> HeroList{*this, "HeroList"}, SellUI{*this, "SellUI"}, SellHint{*this, "SellHint"}, Buttons{*this, "Buttons"}, Navigation{*this, "Navigation"},
        FilterPanel{*this, "HeroFilterPanel"};
    Link<Text> HeroCount{*this, "HeroCount"}, SellHeroCount{*this, "SellHeroCount"}, SellGain{*this, "SellGain"};
    Link<Dropdown> Sorting{*this, "HeroSortingDropdown"};
    Link<Button> SellButton{*this, "SellButton"}, CancelSellButton{*this, "CancelSellButton"}, PartyEditButton{*this, "PartyEditButton"},
        BackButton{*this, "Navigation/BackButton"}, QuestButton{*this, "Navigation/QuestButton"}, FilterButton{*this, "HeroFilterButton"};
};

void HeroCollection::RegisterTypes(Types& types) { types.AddView<Parts>(); }

HeroCollection::HeroCollection(MetaClient& meta) : ClientBase(meta, ScreenType::HeroCollection), parts(Bound<Parts>()) {
    parts->Sorting->SetOptions({{.Text = Localized("heroes.sort.power")}, {.Text = Localized("heroes.sort.level")}, {.Text = Localized("heroes.sort.stars")}});
    parts->Sorting->OnChange.Add(*this, [this](int32_t) { InitHeroCollection(); });
    parts->FilterButton->Owner().SetActive(false);
    OnTap(*parts->SellButton, [this] { selling ? Sell(false) : EnableHeroSell(); });
    OnTap(*parts->CancelSellButton, [this] { DisableHeroSell(); });
    OnTap(*parts->QuestButton, [this] { Fight(); });
    OnTap(*parts->BackButton, [this] {
        LeavePage(false);
        this->meta.Navigation->OpenTab(2);
    });
    hub.NotificationHandler->HeroesAsked.Add(*this, [this] { GoToHeroCollection(); });
    screen->Enabled.Add(*this, [this] { ShowPage(); });
    screen->Disabled.Add(*this, [this] {
        DisableHeroSell();
        metagame.HeroEngine->SetAllHeroesSeen();
    });
    RefreshSale();
}
HeroCollection::~HeroCollection() { filling.Stop(); }

// --- ways here ---

void HeroCollection::Open(bool toBattle) {
    leadsToBattle = toBattle;
    parts->Navigation->SetActive(toBattle);
    parts->BackButton->Owner().SetActive(player.GetTutorialStage() != TutorialStage::FirstDungeon);
    page = {};
    meta.Navigation->OpenTab(HeroesTab);
    meta.Navigation->ShowNavigation(!toBattle);
    screens.GoToScreen(ScreenType::MainMenuNavigation);
    if (toBattle) page = meta.Navigation->KeepPage();
    meta.TutorialClient->OpenSlide(TutorialSlideDataId("PartyEdit"));
}
void HeroCollection::GoToHeroCollection() { Open(false); }
void HeroCollection::GoToTutorialBattle() { Open(true); }
void HeroCollection::GoToCachedHeroCollection() { Open(leadsToBattle); }
void HeroCollection::Reset() { DisableHeroSell(); }

void HeroCollection::ShowPage() {
    unseen.clear();
    for (auto& id : player.HeroCollection().CollectedHeroes())
        if (metagame.HeroEngine->GetHero(id).IsNew) unseen.push_back(id);
    metagame.HeroEngine->SetAllHeroesSeen();
    hub.MarkerManager->RefreshAllMarkers("Heroes");
    if (isStale) InitHeroCollection();
    else RefreshCards();
    meta.PartyEditor->LoadParty();
}

void HeroCollection::LeavePage(bool toPvP) {
    DisableHeroSell();
    page = {};
    leadsToBattle = false;
    parts->Navigation->SetActive(false);
    meta.Navigation->ShowNavigation(true);
    if (!toPvP && meta.PartyEditor->EditingParty()) meta.PartyEditor->ConfirmParty(true);
}

void HeroCollection::Fight() {
    meta.TutorialClient->NextSlideOnAction("");
    if (meta.PartyEditor->EditingParty()) return;
    auto dungeon = meta.DungeonClient->SelectedDungeonId.IsEmpty() ? game.GetTutorialDungeonId() : meta.DungeonClient->SelectedDungeonId;
    LeavePage(false);
    game.TryEnterDungeon(dungeon);
}

// --- the list ---

std::vector<HeroId> HeroCollection::SortedHeroes() const {
    auto heroes = player.HeroCollection().CollectedHeroes();
    auto rank = [this](const HeroId& id) {
        auto& hero = std::as_const(*metagame.HeroEngine).GetHero(id);
        int32_t power = metagame.HeroEngine->GetHeroPower(id);
        switch (parts->Sorting->Value()) {
            case 1: return std::pair(hero.Level, power);
            case 2: return std::pair(hero.HeroData().Stars, power);
            default: return std::pair(power, hero.Level);
        }
    };
    std::ranges::stable_sort(heroes, std::greater(), rank);
    return heroes;
}

void HeroCollection::InitHeroCollection() {
    isStale = !screen->IsActive();
    if (isStale) return;                                                    // when it is next seen
    filling.Stop();
    filling = world.Coroutines.Start("Heroes", Fill(SortedHeroes()), *this);
    auto& own = player.HeroCollection();
    auto count = Format("({0}/{1})", own.CollectedHeroCount(), own.CollectionLimit());
    parts->HeroCount->SetText(own.CollectedHeroCount() > own.CollectionLimit() ? Format("<color=red>{0}</color>", count) : count);
    meta.Fort->InitPvPHeroCollection();
}

Routine HeroCollection::Fill(std::vector<HeroId> heroes) {                   // a row a frame; cards that stand take new heroes
    constexpr size_t row = 5;
    auto callbacks = Callbacks();
    for (size_t i = 0; i < heroes.size(); i++) {
        if (i >= cards.size() || !cards[i]) {
            auto card = hub.HeroHandler->InstantiateMenuHeroLayoutSmall();
            card->Owner().SetParent(*parts->HeroList);
            cards.resize(std::max(cards.size(), i + 1));
            cards[i] = card;
        }
        cards[i]->ResetHeroLayoutSmall(heroes[i], metagame.HeroEngine->GetHero(heroes[i]).HeroDataId, true, callbacks);
        if (i % row == row - 1) co_yield Nothing;
    }
    while (cards.size() > heroes.size()) {
        if (cards.back()) cards.back()->Owner().Destroy();
        cards.pop_back();
    }
}

void HeroCollection::RefreshCards() {
    for (auto& card : cards)
        if (card) card->Refresh();
}

void HeroCollection::MarkHeroSeen(const HeroId& hero) {
    if (std::erase(unseen, hero) == 0) return;
    metagame.HeroEngine->SetHeroSeen(hero);
    hub.MarkerManager->RefreshAllMarkers("Heroes");
    RefreshCards();
}
bool HeroCollection::IsNew(const HeroId& hero) const { return std::ranges::count(unseen, hero) > 0; }

std::shared_ptr<HeroLayoutCallbacks> HeroCollection::Callbacks() {
    auto callbacks = std::make_shared<HeroLayoutCallbacks_hero>(metagame);
    auto own = [](const QorId& id) { return HeroId(id.StringValue()); };
    auto& party = *metagame.PartyEngine;
    callbacks->GetElementState = [this, own](auto& id) { return IsChosenForSale(own(id)) ? ElementStates::Selected : ElementStates::Normal; };
    callbacks->IsPartySizeActive = [this](auto&) { return meta.PartyEditor->EditingParty(); };
    callbacks->IsNew = [this, own](auto& id) { return IsNew(own(id)); };
    callbacks->IsInUse = [this, own, &party](auto& id) {
        if (selling) return !metagame.FusionEngine->CanSellHero(own(id));
        return meta.PartyEditor->EditingParty() && party.IsCurrentPartyMember(PartyType::Normal, own(id));
    };
    callbacks->GetInUseText = [this, own](auto& id) { return Localized(InUseText(own(id))); };
    callbacks->GetPartyText = [this, own, &party](auto& id) {
        return Localized(party.IsPartyMember(PartyType::Normal, own(id)) ? "herolayout.party"
                         : metagame.PvPEngine->IsPvPPartyMember(own(id)) ? "herolayout.fort" : "herolayout.maze");
    };
    callbacks->OnClick = [this, own](auto& id, auto&) { HandleHeroClick(own(id), false); };
    callbacks->ShowOverLimit = [this](auto&) { return !meta.PartyEditor->EditingParty(); };
    callbacks->Recommended = [this, own](auto& id) { return metagame.HeroEngine->GetHeroRecommendedStatus(own(id), meta.DungeonClient->SelectedDungeonId); };
    return callbacks;
}

std::string HeroCollection::InUseText(const HeroId& id) const {             // the first that is true
    auto& party = *metagame.PartyEngine;
    if (!selling) return "herolayout.party";
    if (party.IsPartyMember(PartyType::Normal, id)) return "herolayout.party";
    if (metagame.PvPEngine->IsPvPPartyMember(id)) return "herolayout.fort";
    if (party.IsPartyMember(PartyType::Maze, id)) return "herolayout.maze";
    if (party.IsInLockedParty(id)) return "herolayout.locked";
    if (party.IsReviving(id)) return "herolayout.reviving";
    return metagame.HeroEngine->GetHero(id).IsFavorite ? "herolayout.favorite" : "herolayout.inuse";
}

void HeroCollection::HandleHeroClick(const HeroId& id, bool isPartyClick) {
    if (meta.PartyEditor->EditingParty()) return meta.PartyEditor->Touch(id, isPartyClick);
    if (meta.Fort->EditingPvPParty()) return meta.Fort->Touch(id, isPartyClick);
    if (!selling) {
        meta.TutorialClient->NextSlideOnAction("");
        return meta.HeroInfo->OpenHeroInfo(id, {.ShowAdvancedTabs = true, .ShowAvailability = true});
    }
    if (!metagame.FusionEngine->CanSellHero(id)) ClientLog.Debug("Hero is in use, can't sell!");
    else if (std::erase(chosenForSale, id) == 0) chosenForSale.push_back(id);
    RefreshSale();
}

// --- selling ---

bool HeroCollection::IsChosenForSale(const HeroId& hero) const { return std::ranges::count(chosenForSale, hero) > 0; }

void HeroCollection::EnableHeroSell() {
    selling = true;
    RefreshSale();
}
void HeroCollection::DisableHeroSell() {
    selling = false;
    chosenForSale.clear();
    RefreshSale();
}
void HeroCollection::EnableHeroSellButton() { parts->SellButton->Interactable = true; }

void HeroCollection::Sell(bool isAsked) {
    auto inParties = std::ranges::count_if(chosenForSale, [this](auto& id) {
        return metagame.PartyEngine->IsPartyMember(id) && metagame.PvPEngine->IsPvPPartyMember(id);
    });
    if (inParties > 0 && !isAsked) {
        hub.NotificationHandler->Send(NotificationDataId("SellHeroes.ContainsPartyHeroes"), {.Variables = {int32_t(inParties)}, .Calls = {[this] { Sell(true); }}});
        return;
    }
    if (!metagame.FusionEngine->TrySellHeroes(chosenForSale)) return;
    world.The<Audio>().Play("UIReward", {.Variation = "Small"});
    parts->SellButton->Interactable = false;                                // until the answer has come
}

void HeroCollection::RefreshSale() {
    int32_t gain = 0, count = int32_t(chosenForSale.size());
    for (auto& id : chosenForSale)
        if (auto* hero = metagame.HeroEngine->TryGetHero(id)) gain += hero->SellPrice();
    parts->SellUI->SetActive(selling);
    parts->SellHint->SetActive(count == 0);
    parts->SellHeroCount->Owner().SetActive(count > 0);
    parts->SellHeroCount->SetText(Format(Localized("herocollection.sellcount"), count));
    parts->SellGain->SetText(Format("{0}", gain));
    parts->CancelSellButton->Owner().SetActive(selling);
    parts->PartyEditButton->Owner().SetActive(!selling);
    parts->SellButton->Owner().InChildren<Text>(true)->SetText(count ? Format("{0} {1}", Localized("button.sell"), count) : Localized("button.sell"));
    RefreshCards();
}

}
