/*
 * Shows the parties of one type and lets the player switch between them, add one or change the
 * current one. The controls for choosing are bound twice, on the heroes page and on the screen
 * before a battle, while cards, totals and the ready button belong to the heroes page. Taps are
 * handed to PartyEngine, which holds the parties, and Refresh redraws from what it answers, also
 * whenever HeroesChanged is raised. An edit lasts from OpenPartyEdit until ConfirmParty is
 * accepted; meanwhile the editing flag bars another type, another tab and a new party.
 */
#include "client/screens/heroes/party_editor.h"

#include "client/screens/heroes/hero_collection.h"
#include "client/screens/heroes/reinforcements.h"
#include "client/screens/menu/navigation.h"
#include "client/screens/meta_client.h"
#include "client/screens/options/tutorial_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/main_menu_page.h"
#include "client/shell/scene_tools.h"
#include "client/shell/ui_screen.h"
#include "client/ui/tap.h"
#include "client/ui/widgets/progress_bar.h"
#include "client/ui/widgets/text_helpers.h"
#include "client/visuals/hero_handler.h"
#include "client/visuals/hero_layout_callbacks.h"
#include "client/visuals/texts.h"
#include "engine/config/ability_data.h"
#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/foundation/unit_flags.h"
#include "engine/game/metagame.h"
#include "engine/player/hero.h"
#include "engine/player/hero_collection.h"
#include "engine/player/player.h"
#include "engine/rules/heroes/party_engine.h"
#include "engine/rules/map/dungeon_engine.h"
#include "platform/content/animator.h"
#include "platform/scene/view.h"
#include "platform/ui/button.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

// Which of the parties fights, and the way to change it: on the heroes page and before a battle.
struct PartyEditor::Choice : ViewOf<PartyEditor::Choice> {
    static inline const Strings Of{"Pages/HeroCollection", "Screens/Reinforcements"};
    Links<Button> Tabs{*this, "Parties/Party*"};
    Link<Button> AddParty{*this, "Parties/AddParty"}, Edit{*this, "PartyEditButton"};
    Link<Text> EditText{*this, "PartyEditButton/Text"}, Power{*this, "PartyPower"};
    Link<Object> MazeHealth{*this, "MazePartyHealthArea"}, NoParty{*this, "NoPartyText"};
    Link<ProgressBar> Health{*this, "MazePartyHealthArea/HealthBar"};
    Link<Animator> Clips{*this, "MainContent"};
};

struct PartyEditor::Parts : ViewOf<PartyEditor::Parts> {
    static inline const Strings Of{"Pages/HeroCollection"};
    Link<Object> Slots{*this, "PartySlots"}, LeaderIcon{*this, "LeaderSkill/Icon"}, Attack{*this, "AttackPower"};
    Link<Text> LeaderTitle{*this, "LeaderSkill/Title"}, LeaderDescription{*this, "LeaderDescription"}, Size{*this, "PartySize"},
        Health{*this, "HPDefRec/HP"}, Defence{*this, "HPDefRec/Def"}, Recovery{*this, "HPDefRec/Rec"};
    Link<Button> Ready{*this, "PartyReadyButton"};
    Links<Button> Places{*this, "PartySlots/Slot*"};                        // below the cards
    Choice Here, BeforeBattle;
};

PartyEditor::PartyEditor(MetaClient& client) : ClientBase(client, ScreenType::HeroCollection), parts(Bound<Parts>()), cards(meta) {
    // Each choice is bound by hand to the screen it stands on, and before Wire, which needs the
    // links to hang taps on them.
    parts->Here.Bind(screen->Owner());
    parts->BeforeBattle.Bind(screens.Screen(ScreenType::Reinforcements).Owner());
    Wire(parts->Here);
    Wire(parts->BeforeBattle);
    OnTap(*parts->Ready, [this] { Finish(); });
    // The places lie under the cards, so a tap arrives here where no card covers the slot. The
    // index is captured by value because the loop variable is gone by then.
    for (int32_t i = 0; i < int32_t(parts->Places.size()); i++) OnTap(parts->Places[size_t(i)], [this, i] { FillEmptySlot(i); }, "");
    // Refresh runs inside this event, so nothing it calls may raise HeroesChanged again, or the
    // redraw would go round without end.
    meta.HeroesChanged.Add(*this, [this] { Refresh(); });
}
PartyEditor::~PartyEditor() = default;

void PartyEditor::SetType(PartyType newType) {
    // BeginPartyEdit and ConfirmParty both take the type from this field, so it must stay the same
    // for the whole edit.
    if (editing) return;
    type = newType;
    Refresh();
}

// --- choosing one ---

void PartyEditor::Wire(Choice& choice) {
    OnTap(*choice.Edit, [this] {
        OpenPartyEdit();
        meta.TutorialClient->NextSlideOnAction("PartyEdit");
    });
    OnTap(*choice.AddParty, [this] {
        if (!editing && !meta.HeroCollection->SellingHeroes()) metagame.PartyEngine->CreateNewParty(type);
    });
    for (size_t i = 0; i < choice.Tabs.size(); i++)
        OnTap(choice.Tabs[i], [this, i] {
            if (!editing) ChangePartyTab(int32_t(i), true);
        });
}

void PartyEditor::ChangePartyTab(int32_t index, bool savePartySelection) {
    // The index has to change first, since the event below redraws from the current party. A tap
    // on a tab passes true for savePartySelection, the end of an edit false.
    metagame.PartyEngine->SetPartyIndex(type, index, savePartySelection);
    meta.HeroesChanged();                                                   // another one may lead, also on the home page
    meta.Reinforcements->RefreshReinforcements();
}

void PartyEditor::RefreshChoice(Choice& choice) {
    auto& rules = *metagame.PartyEngine;
    auto& parties = rules.GetParties(type);
    auto party = rules.GetCurrentParty(type);
    int32_t count = int32_t(parties.size()), current = rules.GetCurrentPartyIndex(type);
    for (int32_t i = 0; i < int32_t(choice.Tabs.size()); i++) {
        auto& tab = choice.Tabs[size_t(i)];
        // With two parties and a current index of 2, the third tab shows although the list holds
        // only two.
        tab.Owner().SetActive(i < count || i == current);                   // one under creation is not among them yet
        tab.Owner().GetOrAdd<Animator>().SetBool("Selected", i == current);
        tab.Interactable = !editing;
    }
    // The test for at least one party stands first because front() may not be called on an empty
    // list. While the first party has no heroes, no further one is offered.
    choice.AddParty->Owner().SetActive(count >= 1 && count < PartyEngine::MaxPartyCount && !parties.front().IsEmpty());
    choice.AddParty->Interactable = !editing;

    bool isMaze = type == PartyType::Maze, hasParty = std::ranges::any_of(parties, [](auto& own) { return !own.IsEmpty(); });
    // hasParty looks at all maze parties, but the lock is that of the current one, so changing the
    // tab can free the button again.
    bool isLocked = isMaze && hasParty && party.Locked;
    choice.Edit->Interactable = !isLocked;
    choice.EditText->SetText(Localized(!isMaze    ? "button.editparty"
                                       : !hasParty ? "button.createmazeparty"
                                       : isLocked  ? "button.mazepartylocked"
                                                   : "button.editmazeparty"));
    int32_t own = metagame.HeroEngine->GetPartyPower(party.Heroes(), type == PartyType::GuildBoss);
    bool isOnItsWay = &choice == &parts->BeforeBattle && type == PartyType::Normal;         // elsewhere no dungeon tells it
    auto* dungeon = isOnItsWay ? conf.dungeons.Find(meta.Reinforcements->NextDungeon()) : nullptr;
    // A power equal to the recommended one is not weak. With 900 against 1200 the label reads
    // 900/1200 in the colour for too little; from 1200 on it is the bare number.
    bool isWeak = dungeon && own < dungeon->RecommendedPower;
    auto power = isWeak ? InAmountColor(false, Format("{0}/{1}", own, dungeon->RecommendedPower)) : Format("{0}", own);
    // The label itself is the memory of the last power, so this comparison must come before
    // SetText. An empty label, as on a first fill, plays nothing. The whole text is compared, so a
    // recommended power that appears or goes also counts as a change.
    if (!choice.Power->GetText().empty() && choice.Power->GetText() != power) choice.Clips->SetTrigger("PartyPowerChanged");
    choice.Power->SetText(power);

    choice.MazeHealth->SetActive(isMaze && !party.IsEmpty());
    choice.NoParty->SetActive(isMaze && party.IsEmpty());
    int32_t most = metagame.HeroEngine->GetTotalHealth(type, false);
    // The health is cut to the party's present total, so the bar cannot run over: 500 with a total
    // of 400 is shown as 400 of 400.
    if (isMaze && !party.IsEmpty()) choice.Health->SetInstant(float(std::min(party.Health, most)), float(most), 0);
}

// --- changing it ---

void PartyEditor::OpenPartyEdit() {
    if (!meta.Navigation->Shows(MainMenuPage::Heroes)) {                    // before a battle, or gone on while the rules answered
        meta.Navigation->OpenTab(MainMenuPage::Heroes);
        screens.GoToScreen(ScreenType::MainMenuNavigation);
    }
    // The flag is set before the rules are told, so a redraw they might cause already shows the
    // edit. The page is kept only after the tab was opened above, so that the hold cannot stand in
    // the way of that move.
    editing = true;
    page = meta.Navigation->KeepPage();
    metagame.PartyEngine->BeginPartyEdit(type);
    Refresh();
}

bool PartyEditor::ConfirmParty() {
    // Without an edit there is nothing to refuse, so callers can use the result as leave to go on.
    // After a refusal the flag and the hold stay as they are.
    if (!editing) return true;
    if (!metagame.PartyEngine->ConfirmParty(type)) return false;            // the rules say why
    // Flag and hold are cleared before ChangePartyTab, whose redraw would otherwise still show
    // locked tabs and the edit state.
    editing = false;
    page = {};
    // The current index is handed back unchanged; the call serves to redraw the listeners of
    // HeroesChanged and the reinforcements.
    ChangePartyTab(metagame.PartyEngine->GetCurrentPartyIndex(type), false);
    meta.TutorialClient->NextSlideOnAction("PartyEditFinish");
    return true;
}

void PartyEditor::Finish() {
    if (ConfirmParty()) meta.Reinforcements->Return();
}

void PartyEditor::Touch(const HeroId& hero, bool isPartyClick) {
    auto& rules = *metagame.PartyEngine;
    // Membership decides the direction, so the same tap adds and removes. A hero from outside is
    // marked as seen even when the rules refuse to add it.
    if (!rules.IsCurrentPartyMember(type, hero)) {
        rules.TryAddToParty(type, hero);
        return metagame.HeroEngine->SetHeroSeen(hero);
    }
    rules.TryRemoveFromParty(type, hero);
    // Erasing first keeps a hero in the list at most once, at its latest removal: after A, B and A
    // again it holds B, A. A removal that was no tap on the party's card only erases, so that hero
    // is not offered for an empty slot.
    std::erase(removed, hero);
    if (isPartyClick) removed.push_back(hero);
}

void PartyEditor::FillEmptySlot(int32_t index) {
    auto& rules = *metagame.PartyEngine;
    // The list is not emptied when an edit ends, so a hero in it may have left the collection or
    // be back in the party; both are passed over.
    auto mayReturn = [&](auto& hero) { return player.HeroCollection().HasHero(hero) && !rules.IsCurrentPartyMember(type, hero); };
    // The search runs from the latest removal backwards. After A and then B were removed, the
    // first tap brings B and the next one A, if the rules accept them. Nothing needs to be erased
    // here, because a hero back in the party fails mayReturn.
    auto last = std::find_if(removed.rbegin(), removed.rend(), mayReturn);
    if (editing && last != removed.rend()) rules.TryAddToParty(type, *last, index);
}

void PartyEditor::ShowPartyCost(bool exceeded) { parts->Here.Clips->SetTrigger(exceeded ? "PartyCostExceeded" : "PartyCostChanged"); }

// --- how it looks ---

bool PartyEditor::LeavesSomebodyBehind() const {
    auto party = metagame.PartyEngine->GetCurrentParty(type);
    auto canJoin = [&](auto& hero) { return !party.Contains(hero) && party.HeroCostFits(hero); };
    // Free places are empty ids in the party, so two of them count as room and one does not.
    bool hasRoom = std::ranges::count(party, HeroId()) > 1;                 // with one free place the lesson leads on to the button
    bool isTold = !meta.TutorialClient->CurrentTutorialSlideId().IsEmpty();                     // why the button is grey
    return player.GetTutorialStage() == TutorialStage::FirstDungeon && isTold && hasRoom &&
           std::ranges::any_of(player.HeroCollection().CollectedHeroes(), canJoin);
}

// The function is taken by value so that it lives on in the coroutine while it waits; the screen
// is only referred to and must outlive the routine. If the screen is ready at the start, the call
// is made without a wait.
static Routine WhenReady(UIScreen& screen, std::function<void()> call) {
    while (!screen.IsInitialized()) co_yield Nothing;
    call();
}
Running PartyEditor::LoadParty() { return world.Coroutines.Start("LoadParty", WhenReady(*screen, [this] { Refresh(); }), *this); }

void PartyEditor::Refresh() {
    cards.Show(*parts->Slots, metagame.PartyEngine->GetCurrentParty(type).Heroes(), Callbacks());
    parts->Here.Clips->SetBool("Editing", editing);
    // Only an edit can be held back by the lesson; outside of one the button stays usable.
    parts->Ready->Interactable = !editing || !LeavesSomebodyBehind();
    RefreshChoice(parts->Here);
    RefreshChoice(parts->BeforeBattle);
    RefreshStats();
    meta.HeroCollection->ShowTools();
}

void PartyEditor::InstantiatePartyHero(Object& parent, std::vector<Ref<Object>>& placed, const HeroId& hero, int32_t index,
                                       std::shared_ptr<HeroLayoutCallbacks> callbacks, bool specificSlots, bool forcePvp) {
    // Slots are named from 1 while the index starts at 0, so index 0 looks for Slot1/HeroCard.
    // Without specificSlots the card goes directly under the parent.
    auto slot = specificSlots ? parent.Search(Format("Slot{0}/HeroCard", index + 1)) : Ref<Object>(&parent);
    if (!slot || hero.IsEmpty()) return;
    // This changes the object the caller passed in, so whoever else shares it gets the PvP
    // recommendation too. It has to happen before the pointer is moved away below.
    if (forcePvp) callbacks->Recommended = [this](auto& id) { return metagame.HeroEngine->GetHeroRecommendedStatus(AsHero(id), true); };
    auto card = hub.HeroHandler->InstantiateMenuHeroLayoutSmall();
    card->ResetHeroLayoutSmall(hero, metagame.HeroEngine->GetHero(hero).HeroDataId, true, std::move(callbacks));
    card->Owner().SetParent(*slot);
    ScaleToParent(card->Owner());
    // The list is indexed by slot and grows as needed: a card at index 2 in an empty list makes it
    // three long, with the first two entries empty.
    placed.resize(std::max(placed.size(), size_t(index) + 1));
    placed[size_t(index)] = &card->Owner();
}

std::shared_ptr<HeroLayoutCallbacks> PartyEditor::Callbacks() {
    // Starts from the callbacks for the collection's cards and replaces what differs in a party
    // slot. The functions read type and editing when they are called, so a card follows later
    // changes of both.
    auto callbacks = meta.HeroCollection->OwnCards();
    callbacks->IsPartySizeActive = [this](auto&) { return editing; };
    callbacks->IsPartyLeader = [this](auto& id) { return metagame.PartyEngine->IsCurrentPartyLeader(type, AsHero(id)); };
    callbacks->IsPartyMember = [](auto&) { return false; };
    callbacks->GetPartyText = [this](auto&) { return Localized("herolayout.party"); };
    callbacks->OnClick = [this](auto& id, auto&) { meta.HeroCollection->HandleHeroClick(AsHero(id), true); };
    callbacks->Recommended = [this](auto& id) {
        return metagame.HeroEngine->GetHeroRecommendedStatus(AsHero(id), meta.Reinforcements->NextDungeon());
    };
    return callbacks;
}

void PartyEditor::RefreshStats() {
    auto& heroes = *metagame.HeroEngine;
    auto party = metagame.PartyEngine->GetCurrentParty(type);
    auto next = meta.Reinforcements->NextDungeon();
    auto* dungeon = next.IsEmpty() ? nullptr : metagame.DungeonEngine->GetDungeon(next);
    bool isPvP = dungeon && dungeon->Data->IsPvPDungeon();
    auto* skill = conf.skills.Find(party.LeaderSkill);
    // A party without a known leader skill hides the icon and clears both texts below, so nothing
    // of the party shown before remains.
    parts->LeaderIcon->SetActive(skill && !skill->IconId.empty());
    if (skill) parts->LeaderIcon->GetOrAdd<Image>().Sprite = skill->IconId;
    parts->LeaderTitle->SetText(skill ? skill->Name() : "");
    parts->LeaderDescription->SetText(skill ? skill->Description() : "");
    parts->Size->Owner().GetOrAdd<TextRefresher>().Set([this] {             // a War Banner may end
        return Format("{0}/{1}", metagame.PartyEngine->GetCurrentPartyCost(type), player.MaxPartySize());
    });
    // The function refers to local variables, which works because ShowAttack calls it before
    // returning and does not keep it.
    ShowAttack(*parts->Attack, [&](Elements element) { return heroes.GetTotalAttack(type, element, isPvP); });
    parts->Health->SetText(heroes.GetTotalHealth(type, isPvP));
    parts->Defence->SetText(heroes.GetTotalDefense(type, isPvP));
    parts->Recovery->SetText(heroes.GetTotalRecovery(type, isPvP));
}

void PartyEditor::RefreshMeter(const std::string& meter, int32_t value, int32_t maxValue, float minLength) {
    auto number = screen->Owner().Search(meter + "Meter");
    auto bar = number ? number->Search("Meter") : nullptr;
    if (!bar) return;
    number->GetOrAdd<Text>().SetText(value);
    auto place = bar->Place();
    // minLength keeps a small value visible. With 0.1, a value of 50 out of 100 gives 100 * (0.9 *
    // 0.5 + 0.1) = 55 percent, a full one 100, and anything below 1 an empty bar. maxValue must be
    // above 0 once value is.
    place.W = Length::Percent(value < 1 ? 0 : 100 * ((1 - minLength) * float(value) / float(maxValue) + minLength));
    bar->SetPlace(place);
}

void ShowAttack(Object& row, const std::function<int32_t(Elements)>& total) {
    for (auto element : MainElements) {
        auto part = row.Search(NameOf(element));
        // A row need not have a part for each element; for a missing one the total is not even
        // asked.
        if (!part) continue;
        int32_t attack = total(element);
        part->InChildren<Text>(true)->SetText(attack);
        part->GetOrAdd<VisibilityGroup>().Gray = attack < 1;
        part->GetOrAdd<VisibilityGroup>().Alpha = attack < 1 ? 0.5f : 1;
    }
}

}
