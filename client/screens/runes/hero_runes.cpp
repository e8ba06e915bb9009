/*
 * Runs the rune page of the hero window: the hero's slots, the categories, the list of one set
 * with its filter and dismantling, and the panel of a single rune. Taps change what is shown or
 * ask the rules for something; the slots are then drawn from the player's data by BindRune,
 * UnbindRune and FollowRune. Shared state ties the parts together: selected is the rune in the
 * panel, openSet the set whose runes were looked at, and moving the flight that the panel waits
 * for. Slots, list and panel read selected, so it has to change before they are redrawn.
 */
#include "client/screens/runes/hero_runes.h"

#include "client/screens/heroes/hero_info.h"
#include "client/screens/meta_client.h"
#include "client/screens/options/tutorial_client.h"
#include "client/screens/runes/rune_details.h"
#include "client/screens/runes/rune_dismantling.h"
#include "client/screens/runes/rune_element.h"
#include "client/screens/runes/rune_filter.h"
#include "client/screens/runes/rune_list.h"
#include "client/screens/runes/rune_pictures.h"
#include "client/screens/runes/rune_upgrade.h"
#include "client/shell/client_handler.h"
#include "client/shell/scene_tools.h"
#include "client/shell/ui_screen.h"
#include "client/ui/lists/rows.h"
#include "client/ui/tap.h"
#include "client/ui/widgets/panel.h"
#include "client/ui/widgets/tabs.h"
#include "client/visuals/info_client.h"
#include "client/visuals/marker_manager.h"
#include "client/visuals/texts.h"
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/rune_data.h"
#include "engine/game/game_exts.h"
#include "engine/game/metagame.h"
#include "engine/player/hero.h"
#include "engine/player/player.h"
#include "engine/player/rune.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/runes/rune_engine.h"
#include "platform/audio/audio.h"
#include "platform/content/animator.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

struct HeroRunes::Category : ViewOf<HeroRunes::Category> {
    static inline const Strings Of{"Items/Runes/RuneCategoryPrefab"};
    Link<Button> Open{*this, ""};
    Link<Text> Name{*this, "SetName"};
    Link<Image> Icon{*this, "IconImage"};
    Link<Marker> Total{*this, ""};
};

struct HeroRunes::Parts : ViewOf<HeroRunes::Parts> {
    static inline const Strings Of{"Screens/HeroInfo"};
    Link<Animator> Page{*this, "RunesPage"}, Base{*this, "RuneBase"};
    // An element's place in this row is its slot number throughout, so there have to be at least
    // Hero::RuneSlots of them, found in order.
    Links<RuneElement> Slots{*this, "RuneBase/Slot0*"};
    Link<Object> CategoryView{*this, "RuneCategoryView"}, SetView{*this, "RuneSetView"};
    Link<Text> RuneShards{*this, "TotalShardsMain/RuneShards/Amount"}, SoulShards{*this, "TotalShardsMain/SoulShards/Amount"};
    Link<UScrollList> SetList{*this, "RuneSetList"};
    Rows<RuneSetStat, Category> Categories;

    Link<Button> Back{*this, "RuneSetBackButton"};
    Link<Text> SetName{*this, "RuneSetView/RuneSetName"}, SetBonus{*this, "RuneSetView/RuneSetBonus/Text"};
    Link<Object> SetBonusRow{*this, "RuneSetView/RuneSetBonus"};
    Link<Image> SetBonusIcon{*this, "RuneSetView/RuneSetBonus/Icon"};
    Link<RuneList> List{*this, "RuneList"};
    Link<RuneFilter> Filter{*this, "RuneFilterPanel"};
    Link<Button> OpenFilter{*this, "RunesPage/RuneFilterButton"};
    std::unique_ptr<RuneDismantling> Dismantling;

    Link<Panel> RunePanel{*this, "RunePanel"};
    Link<Button> PanelBackground{*this, "RunePanelBackground"}, PanelClose{*this, "RunePanel/CloseButton"}, Equip{*this, "EquipButton"},
        Unequip{*this, "UnequipButton"}, Upgrade{*this, "RunePanel/UpgradeButton"}, Disenchant{*this, "DisenchantButton"};
    Link<Text> PanelLevel{*this, "RunePanel/Level"}, UnequipCost{*this, "UnequipCost"};
    RuneCard Card;
};

HeroRunes::HeroRunes(MetaClient& client) : ClientBase(client, ScreenType::HeroInfo), parts(Bound<Parts>()) {
    parts->Card.Bind(parts->RunePanel->Owner());
    // The back priority 215 lies between that of closing the set, 210, and that of the filter and
    // the rune panel, 220.
    RuneDismantling::Manner manner{.Label = Localized("rune.disenchant") + " ", .BackPriority = 215};
    parts->Dismantling = std::make_unique<RuneDismantling>(meta, *parts->SetView->Search("RuneDismantling"), std::move(manner));
    // While runes are being chosen for dismantling a touch marks them, so the panel has to go. The
    // list is redrawn because its marks ask Dismantling->Has.
    parts->Dismantling->Changed.Add(*this, [this] {
        if (parts->Dismantling->IsOn()) CloseRunePanel();
        parts->List->Refresh();
    });
    for (size_t i = 0; i < parts->Slots.size(); i++)
        OnTap(parts->Slots[i].Owner().GetOrAdd<Button>(), [this, i] { TouchSlot(int32_t(i)); });
    OnBack(*parts->Back, 210, [this] { CloseSet(); });                      // before the window's own
    parts->Filter->OpenWith(*parts->OpenFilter, 220);
    parts->Filter->onChange.Add<&HeroRunes::MarkSelected>(*this);
    OnBack(*parts->PanelClose, 220, [this] { CloseRunePanel(); });
    OnTap(*parts->PanelBackground, [this] { CloseRunePanel(); });
    // The rune and the hero are read when the button is tapped, not when it is set up, so this one
    // call serves whatever the panel shows.
    OnTap(*parts->Equip, [this] { EquipRune(selected, meta.HeroInfo->CurrentHeroId()); });
    OnTap(*parts->Unequip, [this] { UnequipRune(selected, meta.HeroInfo->CurrentHeroId()); });
    OnTap(*parts->Upgrade, [this] { meta.RuneUpgrade->OpenRuneUpgradeScreen(selected); });
    OnTap(*parts->Disenchant, [this] { metagame.RuneEngine->TryDismantleRunes({selected}, {}); });

    // Leaving comes first even if the rune page stays open, so that the panel, the dismantling and
    // the open set of the previous hero don't carry over.
    meta.HeroInfo->TabOpened.Add(*this, [this](const std::string& tab) {    // also for another hero
        LeaveTab();
        if (tab == "Runes") OpenTab();
    });
    meta.HeroInfo->Closed.Add(*this, [this] { LeaveTab(); });
    meta.RuneChanged.Add(*this, [this](const RuneId& rune) { FollowRune(rune); });
}
HeroRunes::~HeroRunes() = default;

// Null when there is no such hero; callers have to check.
const Hero* HeroRunes::CurrentHero() const { return metagame.HeroEngine->TryGetHero(meta.HeroInfo->CurrentHeroId()); }

void HeroRunes::OpenTab() {
    FillCategories();
    RefreshSlots();
    RefreshPlayer();
    if (!player.Runes().empty()) meta.TutorialClient->OpenSlide(TutorialSlideDataId("RuneUI"));
    ShowView(false);
    parts->Filter->ResetFilter();
}

void HeroRunes::LeaveTab() {
    CloseRunePanel();
    DisableRuneDismantle();
    // openSet is reset in the same step, so a second call, as when the window closes after a
    // change of tab, has nothing to clear.
    if (openSet != RuneSetStat::Unknown) ClearRunesIsNew(std::exchange(openSet, RuneSetStat::Unknown));
}

void HeroRunes::RefreshPlayer() {
    ShowOwnedShards(player, *parts->RuneShards, *parts->SoulShards);
    // RefreshPanel needs an owned rune, and the selected one may be empty or gone.
    if (player.GetCollectedRune(selected)) RefreshPanel();                  // with what it costs to take off
}

void HeroRunes::FollowRune(const RuneId& rune) {
    parts->List->Refresh();
    // An empty id stands for a change to any rune and redraws every slot at rest. Otherwise it
    // goes by the rune a slot shows now, so a rune that has just been put on is drawn by BindRune
    // instead. Moving slots are left alone; after an unbinding PostUnbind draws them.
    for (size_t i = 0; i < parts->Slots.size(); i++)
        if (!parts->Slots[i].IsMoving() && (rune.IsEmpty() || parts->Slots[i].Id == rune)) RefreshSlot(int32_t(i));
    // Comes before RefreshPlayer, so that a rune which is gone leaves the panel first.
    if (!selected.IsEmpty() && !player.GetCollectedRune(selected)) CloseRunePanel();
    RefreshPlayer();
}

// --- slots ---

void HeroRunes::RefreshSlots() {
    if (!CurrentHero()) return;
    for (int32_t i = 0; i < Hero::RuneSlots; i++) RefreshSlot(i);
}

void HeroRunes::RefreshSlot(int32_t slot) {
    if (auto* hero = CurrentHero()) RefreshRuneSlot(slot, hero->GetRuneInSlot(slot).get(), false);
}

void HeroRunes::RefreshRuneSlot(int32_t slot, const RuneId& rune) {
    // An unknown or empty id gives null and so an empty slot. The temporary shared pointer lives
    // until the call returns, which keeps the raw one valid that long.
    RefreshRuneSlot(slot, player.GetCollectedRune(rune).get(), false);
}

// A rune outweighs locked, which matters just for a slot without one. The state set here is plain;
// the highlight is put back by MarkSelected at the end.
void HeroRunes::RefreshRuneSlot(int32_t slot, const Rune* rune, bool locked) {
    auto& element = parts->Slots[size_t(slot)];
    element.Settle();                                                       // it may have been that of another hero
    element.Slot = slot;
    element.Id = rune ? rune->Id() : RuneId();
    element.ElementFunction = rune ? RuneElementFunction::Equipped : RuneElementFunction::None;
    element.SetState(rune ? RuneState::Normal : locked ? RuneState::Locked : RuneState::Empty);
    if (rune) meta.RunePictures->RefreshRune(*rune, element, true, true);
    if (auto marker = element.Owner().Parent()->Get<Marker>())
        marker->SetCount([this, slot] {
            // The marker gets a function rather than a number and asks for the hero anew, as
            // another one may be shown by then; without a hero it counts 0.
            return CurrentHero() ? metagame.HeroEngine->GetHeroAvailableRuneSlotCount(meta.HeroInfo->CurrentHeroId(), slot) : 0;
        });
    MarkSelected();
}

// The rune in the panel, or the one empty slot whose runes the list shows.
void HeroRunes::MarkSelected() {
    for (auto& element : parts->Slots) {
        // True when the filter holds this slot and no other: {2} lights slot 2, {0, 1, 2, 3, 4}
        // lights none.
        bool isOnly = parts->Filter->Slots() == std::vector{element->Slot};
        // An empty slot is lit by a child object and keeps its state, since TouchSlot goes by
        // RuneState::Empty. A filled one changes its state. A locked slot has no rune and is left
        // as it is.
        if (element->State() == RuneState::Empty) element->SetActiveChild("Highlighted", isOnly);
        else if (!element->Id.IsEmpty()) element->SetState(element->Id == selected ? RuneState::Highlighted : RuneState::Normal);
    }
}

void HeroRunes::TouchSlot(int32_t slot) {
    auto& element = parts->Slots[size_t(slot)];
    if (element.IsMoving() || element.State() == RuneState::Locked) return;
    if (element.State() != RuneState::Empty) return TouchRune(element);
    // Has to come before SetSlots, because OpenSet resets the filter and would undo the choice.
    if (!parts->SetView->Active()) OpenSet(RuneSetStat::All);
    // Works as a switch: the first touch of slot 2 narrows the list to {2}, the next one brings
    // back all five.
    parts->Filter->SetSlots(parts->Filter->Slots() == std::vector{slot} ? std::vector{0, 1, 2, 3, 4} : std::vector{slot});
}

void HeroRunes::BindRune(const RuneId& id, bool setActivated, bool playAnimations) {
    auto rune = player.GetCollectedRune(id);
    // A rune worn by another hero, or by none, has no slot on this page.
    if (!rune || rune->EquippedHeroId() != meta.HeroInfo->CurrentHeroId()) return;
    // Drawn before the flight starts, so that the element already carries the new rune while it
    // moves.
    RefreshSlot(rune->Slot);
    if (!playAnimations) return;
    parts->RunePanel->Hide();                                               // it lies over the slots
    world.The<Audio>().Play("RuneHandle", {.Variation = "Bind"});
    // Kept so that ShowPanel can wait for it.
    moving = hub.Start("PostBindRoutine", PostBind(id, rune->Slot, setActivated));
}

// The id is taken by value, since the routine goes on after its caller has returned.
Routine HeroRunes::PostBind(RuneId id, int32_t slot, bool setActivated) {
    auto& element = parts->Slots[size_t(slot)];
    auto flight = element.Bind();
    co_yield flight.Wait();
    // Asked for again after the wait: the rune may have been taken off or dismantled in the
    // meantime.
    auto rune = player.GetCollectedRune(id);
    bool isSeen = element.Id == id && element.ActiveAndEnabled();           // the player may have turned to another hero or tab
    if (!setActivated || !isSeen || !rune || !rune->IsEquipped()) co_return;
    LightSet(*rune);
    co_yield parts->Base->Play("SetActivated");
}

void HeroRunes::LightSet(const Rune& rune) {
    auto& audio = world.The<Audio>();
    for (auto& other : metagame.HeroEngine->GetHero(rune.EquippedHeroId()).Runes()) {
        // Empty slots come as null. The rune just put on belongs to its set too and is lit with
        // the others.
        if (!other || other->RuneSetStat != rune.RuneSetStat) continue;
        auto& element = parts->Slots[size_t(other->Slot)];
        element.Owner().GetOrAdd<Animator>().SetTrigger("SetActivated");
        audio.Play("RuneSetActive");
        audio.Play("RuneUpGlow", {.Volume = 0.8f, .Delay = 1.1f});
        meta.RunePictures->RefreshRune(*other, element, true, true);
    }
}

void HeroRunes::UnbindRune(int32_t slot, bool playAnimations) {
    if (slot < 0 || slot >= Hero::RuneSlots) return;
    auto& element = parts->Slots[size_t(slot)];
    // Taken from the element, which still knows the rune; RefreshSlot would overwrite that id.
    auto rune = player.GetCollectedRune(element.Id);
    element.Unbind(playAnimations);
    if (playAnimations) {
        element.SetState(RuneState::Normal);
        if (rune) meta.RunePictures->RefreshRune(*rune, element, true, true);           // part of no set any more
        parts->RunePanel->Hide();
        moving = hub.Start("Unbind", PostUnbind(slot));
    }
    world.The<Audio>().Play("RuneHandle", {.Variation = "Unbind"});
    // With an animation the slot itself is left out, because redrawing it now would replace the
    // rune while it is still flying away; PostUnbind does it afterwards. Without one all slots are
    // drawn at once.
    for (int32_t i = 0; i < Hero::RuneSlots; i++)                           // a set may have lost its colour
        if (i != slot || !playAnimations) RefreshSlot(i);
}

Routine HeroRunes::PostUnbind(int32_t slot) {
    while (parts->Slots[size_t(slot)].IsMoving()) co_yield Nothing;
    // Draws what the current hero has in this slot now, so it is right even if the player has
    // turned to another hero during the flight.
    RefreshSlot(slot);
}

// --- sets, and the runes of one ---

void HeroRunes::FillCategories() {
    // The rows are made once. Their numbers needn't be filled in again, as each marker has a
    // function to count with.
    if (parts->Categories.begin() != parts->Categories.end()) return;
    std::vector<RuneSetStat> sets{RuneSetStat::All};
    sets.insert(sets.end(), conf.globals->AvailableRuneSets.begin(), conf.globals->AvailableRuneSets.end());
    parts->Categories.Fill(*parts->SetList, sets, [this](RuneSetStat set, Category& row) {
        auto* data = conf.runeSets.Find(set);
        // A set without a record in the config gets the word for all as its name, the icon of
        // Unknown and no colour of its own.
        row.Name->SetText(data ? data->Name() : Localized("word.all"));
        row.Icon->Sprite = Format("RuneIcon{0}", data ? set : RuneSetStat::Unknown);
        if (data) row.Icon->Color = ToColor(data->ColorValues);
        row.Total->SetCount([this, set] {
            // Counts runes that nobody wears: of ten runes with four equipped, the row for all
            // sets shows six.
            return int32_t(std::ranges::count_if(
                player.Runes(), [&](auto& rune) { return !rune->IsEquipped() && (set == RuneSetStat::All || rune->RuneSetStat == set); }));
        });
        OnTap(*row.Open, [this, set] { OpenSet(set); });
    });
}

void HeroRunes::OpenSet(RuneSetStat set) {
    meta.TutorialClient->NextSlideOnAction("");
    auto* data = conf.runeSets.Find(set);
    parts->SetName->SetText(data ? Format(Localized("runeset.name"), data->Name()) : Localized("runeset.all"));
    parts->SetBonusRow->SetActive(data);
    if (data) {
        parts->SetBonus->SetText(Format("{0}%", data->Bonus));
        parts->SetBonusIcon->Sprite = Format("RuneIcon{0}", set);
    }
    // Remembered for CloseSet and LeaveTab, which clear the new marks of this set.
    openSet = set;
    parts->List->Init([this](RuneElement& rune) { TouchRune(rune); },
                      [this](const RuneId& id) { return id == selected || parts->Dismantling->Has(id); });
    parts->List->SetRuneSetStat(set);
    ShowView(true);
    parts->Filter->ResetFilter();
}

void HeroRunes::CloseSet() {
    ShowView(false);
    CloseRunePanel();
    ClearRunesIsNew(openSet);
    DisableRuneDismantle();
    parts->Filter->ResetFilter();
}

void HeroRunes::ShowView(bool set) {
    parts->CategoryView->SetActive(!set);
    parts->SetView->SetActive(set);
    parts->Page->SetTrigger(set ? "ShowSetView" : "ShowCategoryView");
}

// Called when a set is left, not when it is opened, so the marks stay visible while the player
// looks through it. A rune touched in the list loses its mark at once in TouchRune.
void HeroRunes::ClearRunesIsNew(RuneSetStat set) {
    for (auto& rune : player.Runes())
        if (set == RuneSetStat::All || rune->RuneSetStat == set) rune->IsNew = false;
    parts->List->Refresh();
}

void HeroRunes::DisableRuneDismantle() { parts->Dismantling->End(); }

// Serves the slots and the list alike; ElementFunction tells which it was.
void HeroRunes::TouchRune(RuneElement& element) {
    bool isInList = element.ElementFunction == RuneElementFunction::Collection;
    // A copy, because the calls below redraw the list, and the element may be one of its rows.
    auto id = element.Id;
    if (parts->Dismantling->IsOn()) {
        // While dismantling, touches on the hero's slots do nothing, so equipped runes can't be
        // chosen there.
        if (isInList) parts->Dismantling->Toggle(id);
        return;
    }
    // A second touch of the same rune closes its panel.
    if (id == selected) CloseRunePanel();
    else OpenRunePanel(id);
    auto rune = player.GetCollectedRune(id);
    if (!isInList || !rune || !rune->IsNew) return;
    rune->IsNew = false;
    parts->List->Refresh();
}

// --- one rune in full ---

void HeroRunes::OpenRunePanel(const RuneId& id) {
    if (!player.GetCollectedRune(id)) return CloseRunePanel();
    // Set before everything below: RefreshPanel, ShowPanel, MarkSelected and the list all go by
    // it.
    selected = id;
    RefreshPanel();
    Start("ShowPanel", ShowPanel(id));
    meta.TutorialClient->NextSlideOnAction("");
    MarkSelected();
    parts->List->Refresh();
}

// First it is seen how a rune comes or goes.
Routine HeroRunes::ShowPanel(RuneId id) {
    if (moving) co_yield moving.Wait();
    // During the wait the player may have closed the panel or picked another rune; then this
    // routine has nothing to show.
    if (selected == id) parts->RunePanel->Show();
}

// Merely passes the wish on and draws nothing; the slot changes when BindRune is called.
void HeroRunes::EquipRune(const RuneId& rune, const HeroId& hero) { GameExts::TryEquipRune(game, rune, hero); }
void HeroRunes::UnequipRune(const RuneId& rune, const HeroId& hero) { GameExts::TryUnequipRune(game, rune, hero); }

void HeroRunes::CloseRunePanel() {
    parts->RunePanel->Hide();
    // Many paths close the panel as a precaution; with no rune selected there is no mark to remove
    // and no list to redraw.
    if (selected.IsEmpty()) return;
    selected = {};
    MarkSelected();
    parts->List->Refresh();
}

// The selected rune has to be in the collection, as it is used without a check. Both callers make
// sure of that.
void HeroRunes::RefreshPanel() {
    auto rune = player.GetCollectedRune(selected);
    parts->Card.Show(meta, *rune);
    parts->PanelLevel->SetText(Format("{0}{1}", Localized("abbreviation.level"), rune->Level));
    parts->Equip->Owner().SetActive(!rune->IsEquipped());
    parts->Unequip->Owner().SetActive(rune->IsEquipped());
    parts->UnequipCost->SetText(PriceText(rune->RuneRarityGlobals().RemoveCost, player.Gold()));
    auto* hero = CurrentHero();
    if (!hero) return;
    // Counted on the hero now shown, even if another one wears the rune: "(2/4)" stands for two
    // fitting runes of the four that the set needs.
    auto progress = Format("({0}/{1})", RuneUtils::RuneSetValidRuneCount(hero->Runes(), *rune), rune->RuneSet().RunesRequired);
    // Judged by the hero who wears the rune, and false for one that nobody wears. An active set
    // gets its progress in green.
    bool isActive = rune->IsEquipped() && RuneUtils::IsRuneSetActive(metagame.HeroEngine->GetHero(rune->EquippedHeroId()).Runes(), *rune);
    auto name = Format(Localized("runeset.name"), rune->RuneSet().Name());
    parts->Card.SetName->SetText(Format(isActive ? "{0}  <color=#4DFF4D>{1}</color>" : "{0}  {1}", name, progress));
}

}
