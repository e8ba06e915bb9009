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
#include "client/visuals/client_utils.h"
#include "client/visuals/marker_manager.h"
#include "engine/config/globals.h"
#include "engine/config/quest_data.h"
#include "engine/foundation/clock.h"
#include "engine/foundation/str.h"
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

struct AchievementClient::Row : View {
    static inline const Strings Of{"AchievementListItem"};
    Link<Text> Name{*this, "Name"}, Description{*this, "Description"};
    Link<Object> Rewards{*this, "RewardArea/Items"};
    Link<ProgressBar> Progress{*this, "ProgressBar"};
    Link<Button> Collect{*this, "CollectButton"}, Map{*this, "MapButton"}, Travel{*this, "TravelButton"};
};

struct AchievementClient::Parts : View {
    static inline const Strings Of{"Screens/Achievements"};
    Link<Button> Background{*this, "ScreenBackground"}, ViewDailyRewards{*this, "ViewDailyRewardsButton"}, DungeonClose{*this, "DungeonCloseButton"};
    Link<Text> DailyRewardsProgress{*this, "DailyRewardsProgress"}, DailyTimer{*this, "Daily/TabTimer"}, MonthlyTimer{*this, "Monthly/TabTimer"},
        PvPTimer{*this, "PvP/TabTimer"};
    Link<TabManager> Tabs{*this, "TabManager"};
    Link<Object> Highlight{*this, "HighlightedAchievement"}, HighlightReward{*this, "HighlightedAchievement/MainReward"};
    Link<Panel> DungeonPanel{*this, "DungeonPanel"};
    Link<Animator> Clips{*this, "Content"};
    Link<Text> HighlightName{*this, "HighlightedAchievement/Name"}, HighlightDescription{*this, "HighlightedAchievement/Description"};
    Link<ProgressBar> HighlightProgress{*this, "HighlightedAchievement/ProgressBar"};
    Link<UScrollList> Daily{*this, "DailyList"}, Monthly{*this, "MonthlyList"}, PvP{*this, "PvPList"}, Persistent{*this, "PersistentList"},
        Dungeons{*this, "DungeonList"};
    Rows<AchievementDataId, Row> DailyRows, MonthlyRows, PvPRows, PersistentRows;
};

void AchievementClient::RegisterTypes(Types& types) {
    types.AddView<Parts>();
    types.AddView<Row>();
}

AchievementClient::AchievementClient(MetaClient& meta) : ClientBase(meta, ScreenType::Achievements), parts(Bound<Parts>()) {
    OnBack(*parts->Background, 100, [this] { Close(); });
    OnBack(*parts->DungeonClose, 200, [this] { parts->DungeonPanel->Hide(); });
    OnTap(*parts->ViewDailyRewards, [this] { this->meta.DailyRewards->OpenDailyRewards(false, false); });
    parts->Tabs->OnTabChange.Add(*this, [this](Tab&) { Refresh(); });
    screen->Enabled.Add(*this, [this] {
        RefreshDailyRewardsProgress();
        Refresh();
    });
    screen->Disabled.Add(*this, [this] { RaiseMusic(world.The<Audio>(), 2); });
    hub.MarkerManager->Add("Achievements", [this] { return CountCompleted(); }, true);
}
AchievementClient::~AchievementClient() = default;

int32_t AchievementClient::CountCompleted() const {
    auto& feats = *metagame.AchievementEngine;
    auto& quests = *metagame.DailyQuestEngine;
    auto count = int32_t(feats.GetClaimablePersistentAchievements().size());
    for (auto kind : {AchievementType::Daily, AchievementType::Weekly, AchievementType::Monthly, AchievementType::Pvp})
        if (kind != AchievementType::Daily || !metagame.IsFeatureEnabled("DailyQuests"))
            count += int32_t(std::ranges::count(feats.GetActive(kind), AchievementStage::Completed, [this](auto& id) { return player.GetAchievementStage(id); }));
    if (!metagame.IsFeatureEnabled("DailyQuests")) return count;
    auto isCompleted = [&](auto& id) { return !id.IsEmpty() && quests.GetDailyQuestStage(id) == DailyQuestStage::Completed; };
    auto& batch = quests.GetCurrentDailyQuestBatch();
    auto* boost = quests.TryGetCurrentDailyBoostData(batch);
    return count + int32_t(std::ranges::count_if(batch.QuestIds, isCompleted)) + isCompleted(batch.CompleteAllQuest) +
           (boost && quests.DailyBoostTimerSecondsRemaining(boost->Id) < 1);
}

void AchievementClient::Close() {
    screens.DisableWindow();
    if (meta.ChestSlots->CollectingKeys) meta.ChestSlots->AddGrandChestKey();
    meta.SetActivityUI("hub");
}

void AchievementClient::RefreshDailyRewardsProgress() {
    int32_t days = DateOf(GameTime(game.Clock.Time(), conf.globals->UtcOffset)).DaysInMonth;
    parts->DailyRewardsProgress->SetText(Format("{0}/{1}", metagame.DailyRewardEngine->DailyRewardDaysClaimed(), days));
}

// --- the tabs ---

AchievementType AchievementClient::OpenKind() const {
    auto tab = parts->Tabs->CurrentTab();
    auto name = tab ? tab->Owner().Name : "";
    return name == "Monthly" ? AchievementType::Monthly : name == "PvP" ? AchievementType::Pvp : name == "Persistent" ? AchievementType::Persistent : AchievementType::Daily;
}

void AchievementClient::Refresh() {
    if (!screen->IsActive()) return;
    auto& rules = *metagame.AchievementEngine;
    auto kind = OpenKind();
    ShowHighlight(kind == AchievementType::Persistent ? AchievementDataId() : rules.CurrentHighlight(kind));
    auto feats = rules.GetActive(kind);
    std::ranges::stable_partition(feats, [this](auto& id) { return player.GetAchievementStage(id) == AchievementStage::Completed; });
    auto show = [this](auto& id, Row& row) { Show(row, id); };
    switch (kind) {
        case AchievementType::Monthly: parts->MonthlyRows.Fill(*parts->Monthly, std::move(feats), show); break;
        case AchievementType::Pvp: parts->PvPRows.Fill(*parts->PvP, std::move(feats), show); break;
        case AchievementType::Persistent: parts->PersistentRows.Fill(*parts->Persistent, std::move(feats), show); break;
        default: parts->DailyRows.Fill(*parts->Daily, std::move(feats), show);
    }
    RefreshTimers();
}

void AchievementClient::RefreshTimers() {
    for (auto [text, kind] : {std::pair(&parts->DailyTimer, AchievementType::Daily), {&parts->MonthlyTimer, AchievementType::Monthly},
                              {&parts->PvPTimer, AchievementType::Pvp}}) {
        int64_t left = metagame.AchievementEngine->SecondsUntilRefresh(kind);
        constexpr int64_t never = 10 * 365 * 24 * 60 * 60;                  // between two seasons
        (*text)->SetText(left > never ? "" : FormatToTime(metagame, int32_t(left), true, false, Str::TimeFormat::TwoSignificant));
    }
}

void AchievementClient::ShowHighlight(const AchievementDataId& id) {
    auto* feat = conf.achievements.Find(id);
    parts->Highlight->SetActive(feat);
    if (!feat) return;
    parts->HighlightName->SetText(feat->Name());
    parts->HighlightDescription->SetText(feat->Description());
    parts->HighlightProgress->UseText = true;
    parts->HighlightProgress->SetInstant(float(player.GetAchievementProgression(id)), float(std::max(feat->Goal, 1)), 0);
    meta.Rewards->RefreshRewardItems(*parts->HighlightReward, *feat, {.RefreshType = RewardItemRefreshType::Instantiate, .PrioritizeHeroes = true});
}

void AchievementClient::Show(Row& row, const AchievementDataId& id) {
    auto& feat = conf.achievements.At(id);
    bool isDone = player.GetAchievementStage(id) == AchievementStage::Completed;
    row.Name->SetText(feat.Name());
    row.Description->SetText(feat.Description());
    row.Progress->UseText = true;
    row.Progress->SetInstant(float(player.GetAchievementProgression(id)), float(std::max(feat.Goal, 1)), 0);
    meta.Rewards->RefreshRewardItems(*row.Rewards, feat, {.RefreshType = RewardItemRefreshType::Instantiate, .PrioritizeHeroes = true});
    row.Collect->Owner().SetActive(isDone);
    row.Map->Owner().SetActive(!isDone && feat.InDungeon && feat.DungeonIds.empty());
    row.Travel->Owner().SetActive(!isDone && !feat.DungeonIds.empty());
    OnTap(*row.Collect, [this, id] { Collect(id); });
    OnTap(*row.Map, [this] { screens.GoToScreen(ScreenType::Map, {.Delay = 0.1f}); });
    OnTap(*row.Travel, [this, id] { ShowDungeons(id); });
}

// --- what the player does ---

void AchievementClient::Collect(const AchievementDataId& id) {
    auto& feat = conf.achievements.At(id);
    if (feat.GrandChestKeys > 0) meta.ChestSlots->CollectingKeys = true;
    if (!metagame.AchievementEngine->TryCollect(id)) return;
    parts->Clips->SetTrigger("CollectRewards");
    meta.RewardIconSelect->Instantiate(feat);
    hub.RefreshPlayerStats();
    meta.MainMenu->RefreshDynamicEventButton();
    if (!feat.HeroIds.empty()) meta.HeroCollection->InitHeroCollection();
    hub.MarkerManager->RefreshAllMarkers();
    hub.MarkerManager->RefreshAllMarkers("Achievements");
    Refresh();
}

void AchievementClient::ShowDungeons(const AchievementDataId& id) {
    parts->DungeonPanel->Show();
    parts->Dungeons->Clear();
    parts->Dungeons->ResetPosition({1, 1});
    auto comeBack = [this, id] {                                            // from the map, to where the player was
        screens.Screen(ScreenType::MainMenuNavigation).EnabledOnce.Add(*this, [this, id] {
            screens.Screen(ScreenType::Achievements).EnabledOnce.Add(*this, [this, id] { ShowDungeons(id); });
            screens.GoToScreen(ScreenType::Achievements, {.Force = true});
        });
        meta.DungeonClient->SetBackAction({});
        meta.DungeonClient->MapBackButton();
    };
    for (auto& dungeonId : conf.achievements.At(id).DungeonIds) {
        auto* dungeon = metagame.DungeonEngine->GetDungeon(dungeonId);
        if (!dungeon) continue;
        auto& row = meta.DungeonSelector->InstantiateDungeonLayout(*dungeon, false);
        OnTap(row.GetOrAdd<Button>(), [this, dungeon, comeBack] { meta.DungeonInfo->OpenWithAreaSelected(*dungeon, comeBack); });
        parts->Dungeons->Add(row);
    }
}

}
