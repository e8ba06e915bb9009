/*
 * Shows feats in tabs by kind, with their progress, rewards and timers, and lets the player
 * collect them or travel to where they can be done. A change of tab sets the open kind and calls
 * Refresh, which fills the highlighted feat and the list through the same Show. Collecting asks
 * the achievement engine first, then starts the effects and refreshes what depends on the player.
 * The badges count completed feats through callbacks that are registered once, in the constructor.
 */
#include "client/screens/events/achievement_client.h"

#include "client/screens/chests/daily_rewards.h"
#include "client/screens/chests/reward_icon_select.h"
#include "client/screens/chests/rewards.h"
#include "client/screens/heroes/hero_collection.h"
#include "client/screens/map/dungeon_client.h"
#include "client/screens/map/dungeon_info.h"
#include "client/screens/map/dungeon_selector.h"
#include "client/screens/menu/chest_slots.h"
#include "client/screens/menu/main_menu.h"
#include "client/screens/meta_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/menu_mix.h"
#include "client/shell/ui_screen.h"
#include "client/ui/lists/rows.h"
#include "client/ui/tap.h"
#include "client/ui/widgets/panel.h"
#include "client/ui/widgets/progress_bar.h"
#include "client/ui/widgets/tabs.h"
#include "client/visuals/marker_manager.h"
#include "client/visuals/texts.h"
#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/quest_data.h"
#include "engine/foundation/clock.h"
#include "engine/foundation/str.h"
#include "engine/game/metagame.h"
#include "engine/player/player.h"
#include "engine/rules/chests/daily_reward_engine.h"
#include "engine/rules/events/achievement_engine.h"
#include "engine/rules/events/daily_quest_engine.h"
#include "engine/rules/map/dungeon_engine.h"
#include "platform/audio/audio.h"
#include "platform/content/animator.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

// Serves both the items of the list and the highlighted feat, which is why it names two places it
// can be bound to.
struct AchievementClient::Row : ViewOf<AchievementClient::Row> {
    static inline const Strings Of{"AchievementListItem", "Feats/Highlight"};
    Link<Text> Name{*this, "Name"}, Description{*this, "Description"};
    Link<Object> Rewards{*this, "Items"}, Buttons{*this, "ButtonArea"};
    Link<ProgressBar> Progress{*this, "ProgressBar"};
    Link<Button> Collect{*this, "CollectButton"}, Map{*this, "MapButton"}, Travel{*this, "TravelButton"};
};

struct AchievementClient::Parts : ViewOf<AchievementClient::Parts> {
    static inline const Strings Of{"Screens/Achievements"};
    Link<Button> Background{*this, "ScreenBackground"}, ViewDailyRewards{*this, "ViewDailyRewardsButton"}, DungeonClose{*this, "DungeonCloseButton"};
    Link<Text> DailyRewardsProgress{*this, "DailyRewardsProgress"}, Timer{*this, "Content/Timer"};
    Link<TabManager> Tabs{*this, "TabManager"};
    Link<Object> Highlight{*this, "HighlightedAchievement"}, NoFeats{*this, "NoFeats"};
    Link<Panel> DungeonPanel{*this, "DungeonPanel"};
    Link<Animator> Clips{*this, "Content"};
    Link<UScrollList> Feats{*this, "Feats"}, Dungeons{*this, "DungeonList"};
    Rows<AchievementDataId, Row> FeatRows;
};

AchievementClient::AchievementClient(MetaClient& client)
    : ClientBase(client, ScreenType::Achievements), parts(Bound<Parts>()), highlight(std::make_unique<Row>()) {
    // The highlight stands outside the list, so FeatRows does not bind it. It is bound once here
    // and then refilled by Refresh.
    highlight->Bind(*parts->Highlight);
    OnBack(*parts->Background, 100, [this] { Close(); });
    // The close button of the dungeon panel registers with 200 against the background's 100, which
    // keeps the two apart for the back key.
    OnBack(*parts->DungeonClose, 200, [this] { parts->DungeonPanel->Hide(); });
    OnTap(*parts->ViewDailyRewards, [this] { meta.DailyRewards->OpenDailyRewards(false, false); });
    if (metagame.IsFeatureEnabled("DailyQuests")) {                         // they have taken the place of the feats of the day
        parts->Tabs->Owner().Search("Daily")->SetActive(false);
        parts->Tabs->DefaultTab = 1;
    }
    parts->Tabs->OnTabChange.Add(*this, [this](Tab& tab) {
        // The Id of a tab has to be spelled like a member of AchievementType, as it is parsed into
        // one.
        auto kind = ParseMember<AchievementType>(tab.Id);
        // The exchange stores the new kind and compares it with the old one, so the list jumps to
        // its start when the kind changes but keeps its position when the same tab is reported
        // again.
        if (std::exchange(open, kind) != kind) parts->Feats->ResetPosition();
        Refresh();
    });
    screen->Enabled.Add(*this, [this] {
        LowerMusic(world.The<Audio>());
        parts->Feats->ResetPosition();
        RefreshDailyRewardsProgress();
    });
    screen->Disabled.Add(*this, [this] { RaiseMusic(world.The<Audio>(), 2); });
    CountForBadges();
}
AchievementClient::~AchievementClient() = default;

// --- badges ---

void AchievementClient::CountForBadges() {
    using enum AchievementType;
    // One badge sums up the whole window, the others stand for a part of it. With two completed
    // daily feats and one weekly, "Achievements" counts 3, "Achievements.Daily" 2 and
    // "Achievements.Feats" 1. The callbacks copy their kinds, because this table is gone by the
    // time they are asked.
    for (auto& [badge, kinds] : {std::pair<std::string, std::vector<AchievementType>>("Achievements", {Daily, Weekly, Monthly, Pvp, Persistent}),
                                 {"Achievements.Feats", {Weekly, Monthly, Pvp}}, {"Achievements.Daily", {Daily}}, {"Achievements.Weekly", {Weekly}},
                                 {"Achievements.Monthly", {Monthly}}, {"Achievements.Pvp", {Pvp}}, {"Achievements.Persistent", {Persistent}}})
        hub.MarkerManager->Add(badge, [this, kinds] {
            int32_t count = 0;
            for (auto kind : kinds) count += CountCompleted(kind);
            return count;
        }, true);
}

int32_t AchievementClient::CountCompleted(AchievementType kind) const {
    // With daily quests switched on, the daily badge counts those in place of the daily feats.
    if (kind == AchievementType::Daily && metagame.IsFeatureEnabled("DailyQuests")) return CountCompletedQuests();
    return int32_t(std::ranges::count(metagame.AchievementEngine->GetActive(kind), AchievementStage::Completed,
                                      [this](auto& id) { return player.GetAchievementStage(id); }));
}

// Adds up the completed quests of the batch, the quest for completing them all, and the boost.
// Three completed quests and a boost that has run out give 4 while the quest for all is still in
// progress.
int32_t AchievementClient::CountCompletedQuests() const {
    auto& quests = *metagame.DailyQuestEngine;
    // A batch can come without a quest for completing them all, so an empty id is ruled out before
    // its stage is asked for.
    auto isCompleted = [&](auto& id) { return !id.IsEmpty() && quests.GetDailyQuestStage(id) == DailyQuestStage::Completed; };
    auto& batch = quests.GetCurrentDailyQuestBatch();
    auto* boost = quests.TryGetCurrentDailyBoostData(batch);
    // The boost may be null. It counts as soon as less than one second is left, the same limit the
    // daily quests screen uses for claiming it.
    return int32_t(std::ranges::count_if(batch.QuestIds, isCompleted)) + isCompleted(batch.CompleteAllQuest) +
           (boost && quests.DailyBoostTimerSecondsRemaining(boost->Id) < 1);
}

void AchievementClient::Close() {
    screens.DisableWindow();
    meta.ChestSlots->ShowCollectedKeys();
    meta.SetActivityUI("hub");
}

void AchievementClient::RefreshDailyRewardsProgress() {
    parts->DailyRewardsProgress->SetText(Format("{0}/{1}", metagame.DailyRewardEngine->DailyRewardDaysClaimed(), meta.DailyRewards->DaysOfMonth()));
}

// --- the tabs ---

std::vector<AchievementDataId> AchievementClient::FeatsOf(AchievementType kind) const {
    // Feats of a lifetime come from the engine's active list, the other kinds from the player's
    // slots. Ids from the slots are checked against the config, because Show looks them up with At
    // and relies on finding them.
    if (kind == AchievementType::Persistent) return metagame.AchievementEngine->GetActive(kind);
    std::vector<AchievementDataId> feats;
    for (auto& slot : player.AchievementSlots(kind))
        if (AchievementDataId id(slot); conf.achievements.Contains(id)) feats.push_back(id);
    return feats;
}

void AchievementClient::Refresh() {
    if (!screen->IsActive()) return;
    // The persistent tab has no highlight. A default id stands for that, and the check against the
    // config below then hides the place.
    auto special = open == AchievementType::Persistent ? AchievementDataId() : metagame.AchievementEngine->CurrentHighlight(open);
    parts->Highlight->SetActive(conf.achievements.Contains(special));
    if (conf.achievements.Contains(special)) Show(*highlight, special);
    auto feats = FeatsOf(open);
    // Completed feats move to the front and both groups keep their order: with B and D completed,
    // A, B, C, D becomes B, D, A, C.
    std::ranges::stable_partition(feats, [this](auto& id) { return player.GetAchievementStage(id) == AchievementStage::Completed; });
    parts->NoFeats->SetActive(feats.empty());
    parts->FeatRows.Fill(*parts->Feats, std::move(feats), [this](auto& id, Row& row) { Show(row, id); });
    RefreshTimers();
    hub.MarkerManager->RefreshAllMarkers("Achievements");
}

void AchievementClient::RefreshTimers() {
    // The large timer starts hidden and is switched on again in the loop by the open kind, if that
    // has a refresh ahead. The persistent tab is not among the four kinds, so there it stays
    // hidden.
    parts->Timer->Owner().SetActive(false);
    for (auto [kind, caption] : {std::pair(AchievementType::Daily, "achievements.nextkeyquests"), {AchievementType::Weekly, "achievements.nextweeklyquests"},
                                 {AchievementType::Monthly, "achievements.nextmonthlyquests"}, {AchievementType::Pvp, "achievements.nextpvpquests"}}) {
        int64_t left = metagame.AchievementEngine->SecondsUntilRefresh(kind);
        // Ten years in seconds, 315,360,000. A longer wait means that no refresh is in sight and
        // leaves the timer texts empty. The limit also keeps the value within int32_t for the cast
        // below.
        constexpr int64_t never = 10 * 365 * 24 * 60 * 60;                  // between two seasons
        auto time = [&](Str::TimeFormat format) { return left > never ? "" : FormatToTime(metagame, int32_t(left), true, false, format); };
        parts->Tabs->Owner().Search(Format("{0}/TabTimer", kind))->GetOrAdd<Text>().SetText(time(Str::TimeFormat::TwoSignificant));
        if (kind != open || left > never) continue;
        parts->Timer->Owner().SetActive(true);
        parts->Timer->SetText(Format("{0}: {1}", Str::ToTitleCase(Localized(caption)), time(Str::TimeFormat::Full)));
    }
}

void AchievementClient::Show(Row& row, const AchievementDataId& id) {
    auto& feat = conf.achievements.At(id);
    bool isDone = player.GetAchievementStage(id) == AchievementStage::Completed;
    // Together with isDone these exclude each other, so at most one of the three buttons appears:
    // Collect for a completed feat, Map when any dungeon will do, Travel when certain dungeons are
    // named.
    bool isAnywhere = !isDone && feat.InDungeon && feat.DungeonIds.empty(), isSomewhere = !isDone && !feat.DungeonIds.empty();
    row.Name->SetText(feat.Name());
    row.Description->SetText(feat.Description());
    row.Progress->UseText = true;
    // The goal is raised to at least 1, so the bar does not get an empty range from a goal of 0.
    row.Progress->SetInstant(float(player.GetAchievementProgression(id)), float(std::max(feat.Goal, 1)), 0);
    meta.Rewards->RefreshRewardItems(*row.Rewards, feat, {.RefreshType = RewardItemRefreshType::Instantiate, .PrioritizeHeroes = true});
    // Has to follow RefreshRewardItems, since the number of children is known only once the slots
    // are made: three are shown at 0.7, two at full size. The full size is set explicitly because
    // a row can have held a longer reward before.
    auto place = row.Rewards->Place();
    place.Scale = row.Rewards->Children().size() > 2 ? 0.7f : 1;            // the texts need room, too
    row.Rewards->SetPlace(place);
    row.Buttons->SetActive(isDone || isAnywhere || isSomewhere);
    row.Collect->Owner().SetActive(isDone);
    row.Map->Owner().SetActive(isAnywhere);
    row.Travel->Owner().SetActive(isSomewhere);
    // The taps are wired again on each call, as the same row may now show another feat. The id is
    // copied, since the tap comes long after this call.
    OnTap(*row.Collect, [this, id] { Collect(id); });
    OnTap(*row.Map, [this] { screens.GoToScreen(ScreenType::Map, {.Delay = 0.1f}); });
    OnTap(*row.Travel, [this, id] { ShowDungeons(id); });
}

// --- what the player does ---

void AchievementClient::Collect(const AchievementDataId& id) {
    ClientLog.Debug("Collect achievement {0}...", id);
    auto& feat = conf.achievements.At(id);
    if (feat.GrandChestKeys > 0) meta.ChestSlots->CollectingKeys = true;
    // When the engine refuses, the method ends here, before any effect or refresh.
    if (!metagame.AchievementEngine->TryCollect(id)) return;
    parts->Clips->SetTrigger("CollectRewards");
    meta.RewardIconSelect->Instantiate(feat);
    hub.RefreshPlayerStats();
    meta.MainMenu->RefreshDynamicEventButton();
    // The hero collection is built anew only when the reward brings heroes. The Refresh after it
    // takes the collected feat into account in list, highlight and badges.
    if (!feat.HeroIds.empty()) meta.HeroCollection->InitHeroCollection();
    Refresh();
}

void AchievementClient::ShowDungeons(const AchievementDataId& id) {
    parts->DungeonPanel->Show();
    parts->Dungeons->Clear();
    parts->Dungeons->ResetPosition({1, 1});
    // Works in stages, each waiting for a screen to appear: the main menu first, where the tab is
    // reopened, then this screen, where the dungeon panel is shown again. The id and the tab are
    // copied, because the player may spend any length of time on the map before coming back.
    auto comeBack = [this, id, tab = parts->Tabs->CurrentTabIndex()] {      // from the map, to where the player was
        // Registered before MapBackButton is called below, so the arrival in the main menu cannot
        // be missed.
        screens.Screen(ScreenType::MainMenuNavigation).EnabledOnce.Add(*this, [this, id, tab] {
            parts->Tabs->OpenTab(tab);
            screens.Screen(ScreenType::Achievements).EnabledOnce.Add(*this, [this, id] { ShowDungeons(id); });
            screens.GoToScreen(ScreenType::Achievements, {.Force = true});
        });
        // Cleared first, so that no back action is left set when MapBackButton runs.
        meta.DungeonClient->SetBackAction({});
        meta.DungeonClient->MapBackButton();
    };
    for (auto& dungeonId : conf.achievements.At(id).DungeonIds) {
        auto* dungeon = metagame.DungeonEngine->GetDungeon(dungeonId);
        // A feat may name a dungeon for which the engine returns nothing. It gets no row.
        if (!dungeon) continue;
        auto& row = meta.DungeonSelector->InstantiateDungeonLayout(*dungeon, false);
        // The tap keeps a pointer to the dungeon, not a copy, so the engine's object has to
        // outlive the row.
        OnTap(row.GetOrAdd<Button>(), [this, dungeon, comeBack] { meta.DungeonInfo->OpenWithAreaSelected(*dungeon, comeBack); });
        parts->Dungeons->Add(row);
    }
}

}
