/*
 * Runs the maze screen and its tabs: the maze, its shop, the leaderboard and the stats. Opening a
 * tab or choosing a section leads to ShowTab, which fills only the tab in view from what the maze
 * engine holds. The viewed section is kept here and shared by the maze and stats tabs; it may
 * differ from the section the player has reached. Doors lead on to the reinforcements, once the
 * maze is found to be still valid and the dungeon open.
 */
#include "client/screens/map/maze_client.h"

#include "client/screens/guild/friends_client.h"
#include "client/screens/guild/leaderboard_lists.h"
#include "client/screens/heroes/reinforcements.h"
#include "client/screens/map/dungeon_client.h"
#include "client/screens/map/maze_bosses.h"
#include "client/screens/map/maze_shop.h"
#include "client/screens/map/maze_stat_list.h"
#include "client/screens/meta_client.h"
#include "client/screens/options/tutorial_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/main_menu_page.h"
#include "client/shell/notification_handler.h"
#include "client/shell/scene_tools.h"
#include "client/shell/ui_screen.h"
#include "client/ui/tap.h"
#include "client/ui/widgets/tabs.h"
#include "client/visuals/hero_handler.h"
#include "client/visuals/icons.h"
#include "client/visuals/marker_manager.h"
#include "client/visuals/texts.h"
#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/game/metagame.h"
#include "engine/player/player.h"
#include "engine/rules/map/maze_engine.h"
#include "engine/rules/map/maze_shop_engine.h"
#include "platform/content/content.h"
#include "platform/scene/view.h"
#include "platform/ui/text.h"
#include "protocol/game.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

struct MazeClient::Parts : ViewOf<MazeClient::Parts> {
    static inline const Strings Of{"Screens/Maze"};
    Link<Button> ScreenBackground{*this, "ScreenBackground"}, ResetButton{*this, "ResetButton"};
    Link<TabManager> Tabs{*this, "TabManager"};
    Link<Text> RefreshTimer{*this, "RefreshTimer"}, SectionName{*this, "MazePage/SectionName"}, SectionProgress{*this, "SectionProgress"};
    // The maze and stats pages both have a Sections and a SectionName, so the page is part of the
    // path.
    Link<Object> Sections{*this, "MazePage/Sections"}, Dungeons{*this, "Dungeons"};
    Link<Image> Element1{*this, "Element1"}, Element2{*this, "Element2"};
    Link<Object> BossRewards{*this, "BossRewards"}, RewardPiece{*this, "RewardPiece/Card"}, GuildRewards{*this, "GuildRewards"};
    Link<Text> RewardCoins{*this, "RewardCoins"}, RewardPieces{*this, "RewardPieces"}, Gems{*this, "Gems"}, MazePoints{*this, "GuildRewards/MazePoints"};
    Link<Object> GemReward{*this, "GemReward"}, PointReward{*this, "PointReward"};

    Link<MazeLeaderboardList> Leaderboard{*this, "LeaderboardList"};
    Link<Text> OwnRank{*this, "OwnRank"}, OwnProgress{*this, "OwnProgress"};

    Link<Object> StatSections{*this, "StatsPage/Sections"}, Bosses{*this, "Bosses"};
    Link<Text> StatSectionName{*this, "StatsPage/SectionName"};
    Link<MazeStatList> Stats{*this, "StatList"};
};

namespace {

struct SectionButton : ViewOf<SectionButton> {
    static inline const Strings Of{"Maze/Section"};
    Link<Object> Reached{*this, "Highlighted"}, Completed{*this, "Completed"};
    Link<Button> Touch{*this, ""};
};

// The parts overlap: an open door shows Normal, Highlighted and Enter together, and Boss can join
// any state but Completed.
struct DoorView : ViewOf<DoorView> {
    static inline const Strings Of{"Maze/Door"};
    Link<Object> Locked{*this, "Locked"}, Highlighted{*this, "Highlighted"}, Normal{*this, "Normal"}, Completed{*this, "Completed"},
        Boss{*this, "Boss"}, Enter{*this, "Enter"}, Label{*this, "Label"};
    Link<Text> Number{*this, "Label/Text"};
    Link<Button> Touch{*this, ""};
};

}

void MazeClient::RegisterTypes(Types& types) {
    RegisterMazeStatList(types);
}

MazeClient::MazeClient(MetaClient& client) : ClientBase(client, ScreenType::Maze), parts(Bound<Parts>()) {
    OnBack(*parts->ScreenBackground, 275, [this] {
        meta.SetActivityUI("campaign_hub");
        Close();
    });
    OnTap(*parts->ResetButton, [this] { AskToRestart(); });
    parts->Tabs->OnTabChange.Add(*this, [this](Tab&) { ShowTab(); });
    // Each time the screen is enabled it returns to the section the player has reached, whatever
    // was viewed last.
    screen->Enabled.Add(*this, [this] {
        auto& maze = *metagame.MazeEngine;
        SetSection(maze.GetCurrentSectionIndex(maze.GetCurrentMazeId()), false);            // its first tab opens next, and shows it
    });
}
MazeClient::~MazeClient() = default;

void MazeClient::OpenMazeScreen() {
    // If no maze is valid and none can be started, the player stays where they are.
    if (!metagame.MazeEngine->ValidateOrStartMaze()) return;
    screens.GoToScreen(ScreenType::Maze, {.Force = true});
    meta.TutorialClient->OpenSlide(TutorialSlideDataId("Maze1"));
}

void MazeClient::Close() {
    // What was done in the maze may have changed the markers elsewhere.
    hub.MarkerManager->RefreshAllMarkers();
    screens.DisableWindow();
}

std::vector<const SectionData*> MazeClient::Sections() const { return metagame.MazeEngine->GetMazeSections(metagame.MazeEngine->GetCurrentMazeId()); }
// Keeps the stored index within the current maze: with 3 sections, 5 becomes 2. With no sections
// it gives 0, which is no valid place, so callers must test for an empty list before they use it.
int32_t MazeClient::ViewedSection() const { return std::clamp(viewed, 0, std::max(0, int32_t(Sections().size()) - 1)); }

void MazeClient::SetSection(int32_t section, bool refresh) {
    // Stored as given; ViewedSection limits it at each reading, as the number of sections may
    // change in between.
    viewed = section;
    if (refresh) ShowTab();
}

static constexpr int32_t MazeTab = 0;

void MazeClient::RefreshTimers() {
    int64_t left = metagame.MazeShopEngine->GetMazeSecondsUntilFreeRefresh();
    // Limited before the cast, so that a time already past shows as 0 and a huge one doesn't
    // overflow.
    auto seconds = int32_t(std::clamp<int64_t>(left, 0, INT32_MAX));
    auto time = FormatToTime(metagame, seconds, true, false, Str::TimeFormat::TwoSignificant);
    parts->RefreshTimer->SetText(Format(Localized("darkmaze.resets"), time));
    bool isOpen = left > 0 && metagame.MazeEngine->IsCurrentMazeValid();    // the next one may already have begun
    // Only the maze tab is closed when the time is up. The other tabs stay open and their timer
    // stands at 0.
    if (isOpen || parts->Tabs->CurrentTabIndex() != MazeTab) return;
    Close();
    hub.NotificationHandler->Send(NotificationDataId("Maze.ProcessingStart"));
}

// --- tabs ---

void MazeClient::ShowTab() {
    auto tab = parts->Tabs->CurrentTab();
    // The tabs below index the sections, so an empty list must end here.
    if (!tab || Sections().empty()) return;
    // The tab is told by the name of its object in the scene, so these strings must match the
    // layout.
    auto& name = tab->Owner().Name;
    if (name == "Maze") {
        ShowSections(*parts->Sections);
        RefreshMazeTab();
        meta.SetActivityUI("maze_map");
    } else if (name == "Shop") {
        meta.MazeShop->Refresh();
        meta.MazeShop->Speak();
        meta.SetActivityUI("maze_shop");
    } else if (name == "Leaderboard") {
        // The tab is drawn right after the request, from whatever the engine has by then. Until
        // the leaderboard is valid, the own rank shows as a dash.
        metagame.MazeEngine->LoadLeaderboard();
        RefreshLeaderboardTab();
        meta.SetActivityUI("maze_leaderboard");
    } else if (name == "Stats") {
        // Asks for the viewed section only, so choosing another one comes through here again.
        metagame.MazeEngine->LoadStats(Sections()[size_t(ViewedSection())]->Id);
        ShowSections(*parts->StatSections);
        RefreshStatsTab();
        meta.SetActivityUI("maze_stats");
    }
}

void MazeClient::ShowSections(Object& row) {
    constexpr float viewedSize = 64, usualSize = 50;
    int32_t count = int32_t(Sections().size()), reached = metagame.MazeEngine->GetCurrentSectionIndex(metagame.MazeEngine->GetCurrentMazeId());
    // Uses the buttons the layout has and makes none; those beyond the number of sections are
    // hidden.
    for (int32_t i = 0; i < int32_t(row.ChildCount()); i++) {
        auto& button = row.Child(size_t(i));
        button.SetActive(i < count);
        // Size marks the viewed section, while the highlight below marks the reached one. If the
        // third is reached and the first viewed, the first is large and completed and the third is
        // small and highlighted.
        float size = i == ViewedSection() ? viewedSize : usualSize;
        button.SetW(size);
        button.SetH(size);
        SectionButton view;
        view.Bind(button);
        view.Reached->SetActive(i == reached);
        view.Completed->SetActive(i < reached);
        OnTap(*view.Touch, [this, i] { SetSection(i, true); });
    }
}

// For developers, who change these monsters.
static std::string DescribeMonsters(const SectionData& section, const QorConfig& conf) {
    std::string text = Format("Section {0}", section.Id);
    for (auto& id : section.DungeonIds) {
        text += Format("\n{0} - Monsters:", id);
        for (auto& monster : conf.dungeons.At(id).OverrideMonsterPool) text += Format(", {0}", monster);
    }
    return text;
}

void MazeClient::RefreshMazeTab() {
    auto& rules = *metagame.MazeEngine;
    auto maze = rules.GetCurrentMazeId();
    int32_t index = ViewedSection();
    auto& section = *Sections()[size_t(index)];
    // The text is built before Debug is called, so the test spares that work when the log is off.
    if (ClientLog.Enabled) ClientLog.Debug("{0}", DescribeMonsters(section, conf));
    parts->SectionName->SetText(section.Name());
    parts->SectionProgress->SetText(Format(Localized("darkmaze.section"), index + 1, Sections().size()));
    ShowDoors(section);
    auto elements = rules.GetMazeElements(maze, index);
    // There is room for two elements. With only one, the second image is hidden and keeps its old
    // sprite.
    for (auto [image, place] : {std::pair(&*parts->Element1, size_t(0)), {&*parts->Element2, size_t(1)}}) {
        image->Owner().SetActive(place < elements.size());
        if (place < elements.size()) image->Sprite = ElementIcon(elements[place]);
    }
    ShowRewards(index);
    parts->ResetButton->Owner().SetActive(rules.RestartAvailable());
}

void MazeClient::ShowDoors(const SectionData& section) {
    auto maze = metagame.MazeEngine->GetCurrentMazeId();
    auto& row = *parts->Dungeons;
    // Runs over the longer of the two: with 5 doors and 7 dungeons it makes two more, with 7 doors
    // and 5 dungeons it hides two.
    for (size_t i = 0; i < std::max(row.ChildCount(), section.DungeonIds.size()); i++) {
        if (i == row.ChildCount()) world.The<Content>().Make("Maze/Door", row);
        row.Child(i).SetActive(i < section.DungeonIds.size());
        if (i >= section.DungeonIds.size()) continue;
        auto& dungeon = section.DungeonIds[i];
        auto state = metagame.MazeEngine->GetDungeonState(maze, dungeon);
        // The last dungeon of a section is its boss; RefreshStatsTab relies on the same rule.
        bool isOpen = state == DungeonState::Open, isDone = state == DungeonState::Completed, isLast = i + 1 == section.DungeonIds.size();
        DoorView door;
        door.Bind(row.Child(i));
        door.Locked->SetActive(state == DungeonState::Locked);
        door.Highlighted->SetActive(isOpen);
        door.Normal->SetActive(isOpen || isDone);
        door.Completed->SetActive(isDone);
        door.Boss->SetActive(isLast && !isDone);
        door.Enter->SetActive(isOpen);                                      // the one way on, in place of its number
        door.Label->SetActive(!isOpen);
        door.Number->SetText(isLast ? Localized("darkmaze.boss") : Format("{0}", i + 1));
        // A locked door can be tapped too, with another sound, as GoToDungeon then tells the
        // player why it stays shut.
        OnTap(*door.Touch, [this, dungeon] { GoToDungeon(dungeon); }, state == DungeonState::Locked ? "UITapLocked" : "UITap");
    }
}

static std::string Range(const std::vector<int32_t>& ends) {                // what the rules draw from: the first two numbers
    if (ends.empty()) return "0";
    // Ends of 3 and 7 give "3-7", while 5 and 5, or a single 5, give "5".
    return ends.size() < 2 || ends[0] == ends[1] ? Format("{0}", ends[0]) : Format("{0}-{1}", ends[0], ends[1]);
}

void MazeClient::ShowRewards(int32_t index) {
    auto& rewards = metagame.MazeEngine->GetMazeRewards(metagame.MazeEngine->GetCurrentMazeId(), index);
    auto* state = player.GetCurrentMazeState();
    // Sections are paid in order, so a count of 2 means that indexes 0 and 1 are received. Without
    // a state nothing is.
    bool isReceived = state && index < state->ReceivedSectionRewardCount;
    parts->BossRewards->SetActive(!isReceived);
    parts->RewardCoins->SetText(Range(rewards.SectionMazePoints));
    parts->RewardPieces->SetText(Range(rewards.SectionRandomPieceAmount));
    DespawnChildren(*parts->RewardPiece);
    // The hero is left open and only the stars are given, as the piece is drawn at random.
    auto card = hub.HeroHandler->InstantiateHeroPieceLayout({HeroPieceType::Random, {}, rewards.SectionRandomPieceStars});
    card->Owner().SetParent(*parts->RewardPiece);
    ScaleToParent(card->Owner());

    parts->GuildRewards->SetActive(!isReceived);
    // A reward of zero hides its whole place, so that no bare 0 is shown.
    auto show = [](Object& place, Text& text, int32_t amount) {
        place.SetActive(amount > 0);
        text.SetText(amount);
    };
    show(*parts->GemReward, *parts->Gems, rewards.SectionGuildGems);
    show(*parts->PointReward, *parts->MazePoints, rewards.SectionGuildMazePoints);
}

void MazeClient::RefreshLeaderboardTab() {
    parts->Leaderboard->Init();
    auto& rules = *metagame.MazeEngine;
    // Ranks count from 0 and are shown from 1. The -1 stands for no rank and becomes a dash.
    int32_t rank = rules.IsLeaderboardValid() ? rules.LeaderboardRank() : -1;
    parts->OwnRank->SetText(rank < 0 ? "-" : Format("{0}", rank + 1));
    int32_t done = player.MazeMaxDungeonsCompleted();                       // the rank counts the farthest, whoever starts over
    // Both indexes count from 0, so section 1 and dungeon 2 are shown as 2 and 3. With nothing
    // completed the line stays empty.
    auto [section, dungeon] = rules.GetSectionAndDungeonIndex(done);
    parts->OwnProgress->SetText(done > 0 ? Format(Localized("maze.leaderboard.progress"), section + 1, dungeon + 1) : "");
}

void MazeClient::RefreshStatsTab() {
    auto sections = Sections();
    // Tested here as well as in ShowTab, so this can be called on its own.
    if (sections.empty()) return;
    auto& section = *sections[size_t(ViewedSection())];
    parts->StatSectionName->SetText(section.Name());
    parts->Stats->Init(section.Id);
    DespawnChildren(*parts->Bosses);
    if (section.DungeonIds.empty()) return;
    // The bosses' states belong to the section's last dungeon, so back() needs the test above.
    for (auto& boss : metagame.MazeEngine->GetBossStates(section.DungeonIds.back())) {
        auto& place = world.The<Content>().Make("Maze/BossFace", *parts->Bosses);
        AddBossCard(place, *boss, metagame);
    }
}

// --- what a touch does ---

void MazeClient::GoToDungeon(const DungeonId& dungeon) {
    auto& rules = *metagame.MazeEngine;
    // The maze can run out while its doors are in view, so it is checked at the tap. The screen
    // then closes and the player is sent to the map.
    if (!rules.IsCurrentMazeValid()) {
        Close();
        hub.NotificationHandler->Send(NotificationDataId("Maze.EndingOrEnded"));
        screens.GoToScreen(ScreenType::Map, {.Force = true, .Instant = true});
        return;
    }
    auto state = rules.GetDungeonState(rules.GetCurrentMazeId(), dungeon);
    if (state != DungeonState::Open) {
        // The state is part of the notification's id: a locked dungeon sends Maze.Dungeon.Locked,
        // a finished one Maze.Dungeon.Completed.
        hub.NotificationHandler->Send(NotificationDataId(Format("Maze.Dungeon.{0}", state)));
        return;
    }
    meta.Reinforcements->GoToReinforcements(dungeon);
}

void MazeClient::AskToRestart() {
    // Handed to the notification as its call, so the tap itself only asks and changes nothing.
    auto restart = [this] {
        metagame.MazeEngine->RestartMaze([this] {
            // Runs when the engine reports the restart done. The view goes back to the first
            // section, then the displays that depend on the player, the heroes and the friends are
            // renewed.
            SetSection(0, true);
            hub.RefreshPlayerStats();
            meta.HeroesChanged();
            meta.FriendsClient->RefreshLists();
        });
    };
    hub.NotificationHandler->Send(NotificationDataId("Maze.Reset"), {.Variables = {metagame.MazeEngine->GetResetPrice()}, .Calls = {restart}});
}

}
