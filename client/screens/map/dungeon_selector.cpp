/*
 * Runs the dungeon list of the map screen: opening an area settles the difficulty, fills the list
 * with a row for each dungeon and shows the landscape and the runes to be found. The selected
 * area, dungeon and difficulty are kept in DungeonClient, while the built rows are kept here. Rows
 * are rebuilt when the area or the difficulty changes, and otherwise rewritten in place. A tap on
 * a row leads to the info panel, to the reinforcements or to a simulation, the last two after
 * checks for free slots.
 */
#include "client/screens/map/dungeon_selector.h"

#include "client/screens/heroes/reinforcements.h"
#include "client/screens/map/dungeon_client.h"
#include "client/screens/map/dungeon_entry.h"
#include "client/screens/map/dungeon_info.h"
#include "client/screens/map/world_map.h"
#include "client/screens/meta_client.h"
#include "client/screens/options/tutorial_client.h"
#include "client/screens/runes/rune_pictures.h"
#include "client/shell/action_blocker.h"
#include "client/shell/client_handler.h"
#include "client/shell/client_signals.h"
#include "client/shell/main_menu_page.h"
#include "client/shell/scene_tools.h"
#include "client/shell/screen_handler.h"
#include "client/ui/lists/u_scroll_list.h"
#include "client/ui/tap.h"
#include "client/ui/widgets/text_helpers.h"
#include "client/visuals/hero_layout.h"
#include "client/visuals/info_client.h"
#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/config/globals.h"
#include "engine/config/rune_data.h"
#include "engine/foundation/str.h"
#include "engine/game/metagame.h"
#include "engine/player/player.h"
#include "engine/rules/map/dungeon_engine.h"
#include "engine/rules/map/simulation_engine.h"
#include "platform/content/animator.h"
#include "platform/content/content.h"
#include "platform/ui/dropdown.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

// A short-lived view, bound to a row's object while that is filled or wired and then dropped. The
// object itself lives on in the list and in Parts::Rows.
struct DungeonSelector::Row : ViewOf<DungeonSelector::Row> {
    static inline const Strings Of{"Menu/DungeonListItem"};
    Link<Text> Name{*this, "Name"}, EnergyCost{*this, "EnergyCost"}, Recommended{*this, "Recommended"};
    Link<Object> Normal{*this, "Backgrounds/Normal"}, Multicolor{*this, "Multicolor"}, Locked{*this, "Locked"}, Completed{*this, "Completed"},
        CompletedWGems{*this, "CompletedWGems"}, Simulations{*this, "Simulations"}, LootTicket{*this, "LootTicket"}, Replay{*this, "Replay"},
        Difficulty{*this, "Difficulty"};
    Link<Image> Illustration{*this, "Illustration/Image"};
    Link<Button> Touch{*this, ""}, GoButton{*this, "GoButton"}, SimulateButton{*this, "SimulateButton"};
};

struct DungeonSelector::Parts : ViewOf<DungeonSelector::Parts> {
    static inline const Strings Of{"Screens/Map"};
    Link<Object> Selector{*this, "DungeonSelector"}, Illustrations{*this, "Illustrations"}, RunePreview{*this, "RunePreview"};
    Link<Text> AreaName{*this, "AreaName"}, AvailableRuneSets{*this, "AvailableRuneSets"}, AvailableRuneQuality{*this, "AvailableRuneQuality"};
    Link<UScrollList> DungeonList{*this, "DungeonList"};
    Link<Dropdown> Difficulty{*this, "DifficultySelector/Dropdown"};
    // In the order of DungeonList, as a place in here is also used as a place in the list. Whoever
    // changes one must change the other.
    std::vector<std::pair<DungeonId, Ref<Object>>> Rows;
    Ref<Object> Landscapes;                                                 // of the world's areas
};

DungeonSelector::DungeonSelector(MetaClient& client) : ClientBase(client, ScreenType::Map), parts(Bound<Parts>()) {
    std::vector<Dropdown::Option> options;
    // The dropdown's number is cast to a difficulty and back, so the options must stand in the
    // order of the enum's values, starting at 0. The icons count from one: value 0 takes
    // 1StarsIcon.
    for (auto& [name, value] : MembersOf<DungeonDifficulty>())
        options.push_back({Localized(Format("difficulty.{0}", name)), Format("{0}StarsIcon", value + 1)});
    parts->Difficulty->SetOptions(std::move(options));
    parts->Difficulty->OnChange.Add(*this, [this](int32_t value) { SelectDifficulty(DungeonDifficulty(value)); });
}
// Defined here because the unique_ptr can only destroy Parts where that type is complete.
DungeonSelector::~DungeonSelector() = default;

// --- the panel ---

static const std::vector<DungeonId>& DungeonsOf(const AreaData& area, DungeonDifficulty difficulty) {
    if (difficulty == DungeonDifficulty::Nightmare) return area.NightmareDungeonIds;
    return difficulty == DungeonDifficulty::Hell ? area.HellDungeonIds : area.DungeonIds;
}
// Must choose by the same cases as DungeonsOf, since Fill passes both results to ShowRunes as one
// set.
static const std::vector<int32_t>& QualitiesOf(const AreaData& area, DungeonDifficulty difficulty) {
    if (difficulty == DungeonDifficulty::Nightmare) return area.NightmareRuneQualityChances;
    return difficulty == DungeonDifficulty::Hell ? area.HellRuneQualityChances : area.NormalRuneQualityChances;
}
// The first dungeon stands for the whole difficulty. An empty list, or a first dungeon the engine
// doesn't know, counts as closed.
static bool IsOpen(const DungeonEngine& rules, const std::vector<DungeonId>& dungeons) {
    auto* first = dungeons.empty() ? nullptr : rules.TryGetDungeon(dungeons.front());
    return first && first->State != DungeonState::Locked;
}

void DungeonSelector::Open(const AreaDataId& id, bool anew) {
    meta.TutorialClient->NextSlideOnAction("");
    meta.WorldMap->SetMapScrolling(true);
    auto& selection = *meta.DungeonClient;
    // The id must be one the engine knows, since the area is used without a check.
    auto& area = *metagame.DungeonEngine->GetArea(id)->Data;
    // Compared before LastSelectedAreaId is overwritten below; afterwards the two would always be
    // equal.
    bool isOther = id != selection.LastSelectedAreaId;
    // The difficulty is carried over from the last area, and drops to Normal if its dungeons are
    // still closed in this one.
    if (isOther && !IsOpen(*metagame.DungeonEngine, DungeonsOf(area, selection.Difficulty))) selection.Difficulty = DungeonDifficulty::Normal;
    selection.SelectedAreaId = selection.LastSelectedAreaId = id;
    parts->Selector->SetActive(true);
    parts->Difficulty->Hide();
    selection.ShowPanel(true);
    auto& dungeons = DungeonsOf(area, selection.Difficulty);
    // The unlock is tried only while simulations are still locked, and on the dungeons of the
    // difficulty settled above.
    bool hasNewTickets = !player.SimulationUnlocked() && metagame.SimulationEngine->TryUnlockSimulation(dungeons);
    // Refreshing keeps the rows and the scroll position, which Fill would reset. New tickets force
    // a rebuild even in the same area.
    if (isOther || anew || hasNewTickets || parts->Rows.empty()) Fill(area);
    else RefreshRows();
    ShowIllustration(area);
    if (hasNewTickets) meta.TutorialClient->OpenSlide(TutorialSlideDataId("Simulation1"));
}

// LastSelectedAreaId is not cleared here, so that opening the same area again can reuse the rows.
void DungeonSelector::Close() {
    parts->Difficulty->Hide();
    parts->Selector->SetActive(false);
    meta.DungeonClient->ShowPanel(false);
    world.The<ClientSignals>().ProcessTouch();
}

void DungeonSelector::SelectDifficulty(DungeonDifficulty difficulty) {
    auto& selection = *meta.DungeonClient;
    // Without an area there is nothing to fill. The test for an equal value also stops a change
    // that this class itself made to the dropdown.
    if (difficulty == selection.Difficulty || selection.LastSelectedAreaId.IsEmpty()) return;
    auto& area = *metagame.DungeonEngine->GetArea(selection.LastSelectedAreaId)->Data;
    world.The<ClientSignals>().ProcessTouch();
    auto& dungeons = DungeonsOf(area, difficulty);
    // Normal is exempt from the check and can be chosen even if its first dungeon is locked.
    if (difficulty != DungeonDifficulty::Normal && !IsOpen(*metagame.DungeonEngine, dungeons)) {
        // The dropdown already shows the refused choice, so it goes back to the difficulty still
        // in force.
        parts->Difficulty->SetValue(int32_t(selection.Difficulty), false);
        // An area without dungeons at this difficulty gets another text than a locked one: for
        // Hell, Difficulty.Hell.ComingSoon instead of Difficulty.Hell.
        InfoDataId reason(Format(dungeons.empty() ? "Difficulty.{0}.ComingSoon" : "Difficulty.{0}", difficulty));
        return hub.InfoClient->InstantiateInfo(reason, parts->Difficulty->Owner(), {}, {0, 30});
    }
    selection.Difficulty = difficulty;
    Fill(area);
    ShowIllustration(area);
}

void DungeonSelector::ShowIllustration(const AreaData& area) {
    // This local hides the member of the same name, hence this->world below.
    auto& world = conf.worlds.At(conf.globals->InitialWorldId);
    auto& landscapes = parts->Landscapes;
    // Made once and kept, as one object holds the landscapes of all the world's areas. Later calls
    // only switch between them.
    if (!landscapes) landscapes = this->world.The<Content>().Make(Format("Menu/World/Worlds/Illustrations-{0}", world.Id), *parts->Illustrations);
    // The loop goes on after the match, because the landscape shown before may come later and must
    // be switched off.
    for (size_t i = 0; i < world.AreaIds.size(); i++) {
        auto landscape = landscapes->Search(world.AreaIds[i].StringValue());
        if (!landscape) return ClientLog.Warning("World illustrations {0} doesn't have illustration with desired index of {1}!", world.Id, i + 1);
        bool isShown = world.AreaIds[i] == area.Id;
        landscape->SetActive(isShown);
        if (isShown) meta.WorldMap->ShowProgress(*landscape->Search("Progress"), DungeonsOf(area, meta.DungeonClient->Difficulty));
    }
}

// Builds the list from nothing for the current difficulty, so DungeonClient must hold the new one
// before this is called.
void DungeonSelector::Fill(const AreaData& area) {
    auto difficulty = meta.DungeonClient->Difficulty;
    parts->AreaName->SetText(area.Name());
    parts->Difficulty->SetValue(int32_t(difficulty), false);
    parts->DungeonList->Clear();
    parts->Rows.clear();
    for (auto& id : DungeonsOf(area, difficulty)) {
        auto* dungeon = metagame.DungeonEngine->GetDungeon(id);
        if (!dungeon) continue;
        auto& made = InstantiateDungeonLayout(*dungeon, true);
        parts->DungeonList->Add(made);
        parts->Rows.emplace_back(id, made);
        Row row;
        row.Bind(made);
        // The view is a local that is gone by the time of a tap, so the calls keep their own copy
        // of the id and a Ref to the row's object.
        OnTap(*row.Touch, [this, id, made = Ref<Object>(made)] { SelectDungeon(id, *made); });
        OnTap(*row.GoButton, [this, id] { StartDungeon(id); });
        OnTap(*row.SimulateButton, [this, id] { Simulate(id); });
    }
    // The new rows carry no mark yet, though the selected dungeon may be among them.
    MarkSelected();
    parts->DungeonList->ResetPosition({0, 1});
    ShowRunes(DungeonsOf(area, difficulty), QualitiesOf(area, difficulty));
}

void DungeonSelector::ShowRunes(const std::vector<DungeonId>& dungeons, const std::vector<int32_t>& qualityChances) {
    std::vector<RuneSetStat> sets;
    std::string names;
    for (auto& id : dungeons) {
        auto* dungeon = metagame.DungeonEngine->GetDungeon(id);
        if (!dungeon) continue;
        for (auto set : dungeon->Data->RuneSetStats) {
            // Several dungeons can drop the same set. It is listed once, at the place where it was
            // first found.
            if (std::ranges::find(sets, set) != sets.end()) continue;
            sets.push_back(set);
            auto& data = conf.runeSets.At(set);
            names += Format("{0}<color={1}>{2}</color>", names.empty() ? "" : ", ", ConvertToHexString(ToColor(data.ColorValues)),
                            Localized(Format("runeSet.{0}.name", set)));
        }
    }
    parts->RunePreview->SetActive(!sets.empty());
    parts->AvailableRuneQuality->Owner().SetActive(!sets.empty());
    // Must leave here when there are no sets, as the preview below takes the first one.
    if (sets.empty()) return parts->AvailableRuneSets->SetText(Str::ToTitleCase(Localized("map.norunesets")));
    // Counts the chances above zero up to the first that isn't: 60, 30, 0, 0 gives 2, which is
    // cast to the best quality. An empty list gives 0 and is raised to 1.
    size_t known = size_t(std::ranges::find_if(qualityChances, [](int32_t chance) { return chance <= 0; }) - qualityChances.begin());
    auto best = RuneQuality(std::max<size_t>(known, 1));
    parts->AvailableRuneSets->SetText(Format("{0}: {1}", Localized("word.runesets"), names));
    parts->AvailableRuneQuality->SetText(Format("{0}: {1}", Localized("word.maxquality"), Localized(Format("quality.{0}", best))));
    // The preview of the area shown before would otherwise stay beside the new one.
    DespawnChildren(*parts->RunePreview);
    meta.RunePictures->InstantiateRune(RuneRarity::Legendary, best, sets.front()).SetParent(*parts->RunePreview);
}

// --- its rows ---

Object& DungeonSelector::InstantiateDungeonLayout(const Engine::Dungeon& dungeon, bool allowSimulations) {
    // Made in the workshop, since the row has no list yet; the caller moves it to its own.
    auto& made = world.The<Content>().Make("Menu/DungeonListItem", world.Workshop);
    Row row;
    row.Bind(made);
    ShowRow(row, dungeon, allowSimulations);
    return made;
}

// Sets each part on or off outright instead of relying on its former state, so it serves new rows
// and refreshed ones alike.
void DungeonSelector::ShowRow(Row& row, const Engine::Dungeon& dungeon, bool allowSimulations) {
    auto& data = *dungeon.Data;
    bool isLocked = dungeon.InAccessible || dungeon.State == DungeonState::Locked;
    int32_t tickets = conf.globals->DungeonLootTicketCost;
    row.Name->SetText(data.Name());
    // Takes a function instead of a text, so the price can be worked out again while the row is
    // shown. It refers to the dungeon's data, which must outlive the row.
    row.EnergyCost->Owner().GetOrAdd<TextRefresher>().Set([this, &data] {   // less while an event halves it
        return Format("{0}", metagame.DungeonEngine->PriceOf(data).Entry);
    });
    row.Recommended->SetText(Format("{0}: {1}", Localized("abbreviation.powerrec"), data.RecommendedPower));
    if (!data.Element.empty()) ShowMember(*row.Normal, data.Element.front());
    // The first element picks the normal background and the second is laid on as Multicolor. A
    // third would not be shown.
    row.Multicolor->SetActive(data.Element.size() >= 2);
    if (data.Element.size() >= 2) ShowMember(*row.Multicolor, data.Element[1]);
    row.Illustration->Sprite = data.IllustrationId;
    ShowMember(*row.Difficulty, dungeon.Difficulty);
    row.Locked->SetActive(isLocked);
    // Searched for instead of linked, because a layout may do without it.
    if (auto rank = row.Locked->Search("RankUnlock")) rank->SetActive(false);
    row.Completed->SetActive(!isLocked && dungeon.State == DungeonState::Completed);
    row.CompletedWGems->SetActive(!isLocked && dungeon.State == DungeonState::CompletedWGems);
    // Offered only in the state Completed, so not for CompletedWGems. A ticket cost of 0 opens
    // simulations to players who haven't unlocked them.
    row.Simulations->SetActive(!isLocked && dungeon.State == DungeonState::Completed && allowSimulations && (player.SimulationUnlocked() || tickets == 0));
    // Just one of the two shows: at a cost of 0 it is Replay, from 1 upwards LootTicket.
    row.LootTicket->SetActive(tickets > 0);
    row.Replay->SetActive(tickets < 1);
}

// Binds a fresh view to each kept object and writes it anew. The taps wired by Fill stay as they
// are, since the ids don't change.
void DungeonSelector::RefreshRows() {
    for (auto& [id, made] : parts->Rows) {
        auto* dungeon = metagame.DungeonEngine->GetDungeon(id);
        if (!made || !dungeon) continue;
        Row row;
        row.Bind(*made);
        ShowRow(row, *dungeon, true);
    }
    MarkSelected();
}

// Sets the mark on every row, not just the new one, so that the former selection loses it.
void DungeonSelector::MarkSelected() {
    for (auto& [id, row] : parts->Rows)
        if (row) row->GetOrAdd<Animator>().SetBool("Selected", id == meta.DungeonClient->SelectedDungeonId);
}

void DungeonSelector::SelectDungeon(const DungeonId& dungeon) {
    // Set before the info opens and before the marks are drawn, as MarkSelected reads it.
    meta.DungeonClient->SelectedDungeonId = dungeon;
    meta.DungeonInfo->Open(dungeon);
    MarkSelected();
}

// Gives the number of rows if the dungeon isn't in the list, which BringIntoView tests for.
int32_t DungeonSelector::PlaceOf(const DungeonId& dungeon) const {
    return int32_t(std::ranges::find(parts->Rows, dungeon, [](auto& entry) { return entry.first; }) - parts->Rows.begin());
}

void DungeonSelector::BringIntoView(const DungeonId& dungeon) {
    if (int32_t place = PlaceOf(dungeon); place < int32_t(parts->Rows.size())) parts->DungeonList->CenterToItemInstant(place);
}

// The id is taken by value because the routine goes on after the call that started it has
// returned.
Routine DungeonSelector::ShowWhole(DungeonId dungeon) {
    co_yield Nothing;                                                       // its row grows
    parts->DungeonList->ShowWholeItem(PlaceOf(dungeon));
}

void DungeonSelector::SelectDungeon(const DungeonId& id, Object& row) {
    auto* dungeon = metagame.DungeonEngine->GetDungeon(id);
    // A locked row can still be tapped, but the tap ends here and leaves the selection alone.
    if (!dungeon || dungeon->State == DungeonState::Locked || dungeon->InAccessible) return;
    if (id != meta.DungeonClient->SelectedDungeonId) {
        SelectDungeon(id);
        Start("ShowWholeDungeon", ShowWhole(id));
        world.The<Input>().IgnoreSecondTap();                               // it would fold the row again
    } else meta.DungeonInfo->Close();
    // Compared again instead of reusing the test above, as either branch may have changed the
    // selection.
    row.GetOrAdd<Animator>().SetBool("Selected", id == meta.DungeonClient->SelectedDungeonId);           // also in a list of another screen
    MarkSelected();
}

// --- into the dungeon ---

void DungeonSelector::StartDungeon(const DungeonId& id) {
    auto* dungeon = metagame.DungeonEngine->GetDungeon(id);
    if (!dungeon || dungeon->Data->IsGuildBossDungeon) return;
    meta.DungeonClient->SelectedDungeonId = id;
    // The steps are written from last to first, each holding the next. They run as hero slots,
    // chest slots, reinforcements.
    auto goOn = [this, id] {
        meta.TutorialClient->NextSlideOnAction("SelectDungeon2");
        meta.Reinforcements->GoToReinforcements(id);
    };
    auto askForChest = [this, goOn] {
        if (meta.DungeonEntry->CheckTimerChestFreeSlots(NotificationDataId("ChestSlotsFull"), goOn)) goOn();
    };
    // A check that returns true lets the next step run at once. Otherwise that step runs only if
    // the check calls what it was handed.
    if (meta.DungeonEntry->CheckHeroCollectionFreeSlots(askForChest)) askForChest();
}

void DungeonSelector::Simulate(const DungeonId& dungeon) {
    meta.DungeonClient->SelectedDungeonId = dungeon;
    // The blocker is taken inside the call, so it begins when the simulation does and not while
    // the player is still being asked about chest slots.
    auto simulate = [this, dungeon] { metagame.SimulationEngine->TrySimulateDungeon(dungeon, hub.ActionBlocker->Until(), ScreenType::Map); };
    // Only the chest slots are checked here; StartDungeon checks the hero collection as well.
    if (meta.DungeonEntry->CheckTimerChestFreeSlots(NotificationDataId("ChestSlotsFull"), simulate)) simulate();
}

}
