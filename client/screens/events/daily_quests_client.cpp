/*
 * Shows the daily quests with their boost on one page and the feats of a lifetime on another, and
 * lets the player claim them or follow a quest to where it is done. Quests, boosts and feats are
 * all held as a Task, and StateOf turns any of them into the same State, from which rows, details
 * and claims are made. Each page remembers a chosen task; Refresh brings the open page up to date
 * and picks a task when none is chosen. Claims lead through Celebrate, when they succeed, to
 * FollowPlayer, which refreshes the player's stats and then the page.
 */
#include "client/screens/events/daily_quests_client.h"

#include "client/screens/chests/reward_icon_select.h"
#include "client/screens/chests/rewards.h"
#include "client/screens/heroes/hero_collection.h"
#include "client/screens/menu/chest_slots.h"
#include "client/screens/menu/client_link_handler.h"
#include "client/screens/menu/main_menu.h"
#include "client/screens/meta_client.h"
#include "client/shell/action_blocker.h"
#include "client/shell/client_handler.h"
#include "client/shell/menu_mix.h"
#include "client/shell/notification_handler.h"
#include "client/shell/scene_tools.h"
#include "client/shell/ui_screen.h"
#include "client/ui/lists/rows.h"
#include "client/ui/tap.h"
#include "client/ui/widgets/progress_bar.h"
#include "client/ui/widgets/tabs.h"
#include "client/visuals/marker_manager.h"
#include "client/visuals/texts.h"
#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/quest_data.h"
#include "engine/foundation/clock.h"
#include "engine/foundation/noise.h"
#include "engine/foundation/str.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/player/player.h"
#include "engine/rules/events/achievement_engine.h"
#include "engine/rules/events/daily_quest_engine.h"
#include "platform/audio/audio.h"
#include "platform/content/animator.h"
#include "platform/ui/input.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

struct DailyQuestsClient::Parts : ViewOf<DailyQuestsClient::Parts> {
    static inline const Strings Of{"Screens/DailyQuests"};
    Link<Button> Background{*this, "ScreenBackground"};
    Link<TabManager> Tabs{*this, "TabManager"};
    Link<Text> TabTimer{*this, "TabTimer"}, Timer{*this, "MainReward/Timer"}, Description{*this, "MainReward/Description"};
    Link<Object> MainReward{*this, "MainReward"}, Items{*this, "MainReward/Items"}, ClaimedOverlay{*this, "ClaimedOverlay"};
    Link<ProgressBar> Progress{*this, "MainReward/ProgressBar"}, CompletedBar{*this, "CompletedBar"};
    Link<Animator> Clips{*this, "Content"};
};

struct DailyQuestsClient::Row : ViewOf<DailyQuestsClient::Row> {
    static inline const Strings Of{"DailyQuestListItem"};
    Link<Text> Name{*this, "Name"}, Description{*this, "Description"}, Amount{*this, "RewardAmount"};
    Link<Image> Icon{*this, "Icon"}, RewardIcon{*this, "RewardIcon"};
    Link<ProgressBar> Progress{*this, "ProgressBar"};
    // Touch has an empty path where the others name a child, so it stands for the row as a whole.
    Link<Button> Touch{*this, ""}, Claim{*this, "ClaimButton"};
    Link<Object> Reward{*this, "Reward"}, Completed{*this, "Completed"};
};

// The layout that both pages share, bound once for the quests and once for the feats, each with
// its own list and choice.
struct DailyQuestsClient::Page : ViewOf<DailyQuestsClient::Page> {
    static inline const Strings Of{"Quests/Page"};
    Link<Object> TopInfo{*this, "TopInfo"}, NotSelected{*this, "NotSelected"}, Rewards{*this, "Rewards"};
    Link<Text> Speech{*this, "Speech"};
    Link<UScrollList> List{*this, "List"};
    Link<Button> Go{*this, "GoButton"}, Claim{*this, "ClaimButton"};
    Rows<Task, Row> Tasks;
    // Held by value and compared with the tasks of each new list, so the choice outlasts a refill.
    // While it is empty, the next refresh picks a task.
    std::optional<Task> Chosen;
};

DailyQuestsClient::DailyQuestsClient(MetaClient& client)
    : ClientBase(client, ScreenType::DailyQuests), parts(Bound<Parts>()), quests(std::make_unique<Page>()), feats(std::make_unique<Page>()), open(&*quests) {
    quests->Bind(*screen->Owner().Search("Daily/Content"));
    feats->Bind(*screen->Owner().Search("PersistentPage"));
    OnBack(*parts->Background, 100, [this] { Close(); });
    parts->Tabs->OnTabChange.Add(*this, [this](Tab& tab) {
        // This tab has no page here but leads to another screen. Returning early leaves the open
        // page as it was.
        if (tab.Id == "Achievements") {
            screens.DisableWindow();
            screens.GoToScreen(ScreenType::Achievements, {.Force = true});
            return;
        }
        auto& page = tab.Id == "Persistent" ? *feats : *quests;
        // Only a real change of page drops the choice and scrolls back. Reporting the same tab
        // again merely refreshes it.
        if (std::exchange(open, &page) != &page) ChooseAnew(page);
        Refresh();
    });
    // Wired once for each page. The choice is read when the button is tapped, so these need no new
    // wiring when another task is chosen.
    for (auto* page : {&*quests, &*feats}) {
        OnTap(*page->Go, [this, page] { if (page->Chosen) GoTo(*page->Chosen); });
        OnTap(*page->Claim, [this, page] { if (page->Chosen) Claim(*page->Chosen); });
    }
    // Both pages forget their choice each time the screen appears, so each picks a fresh one when
    // it is next filled.
    screen->Enabled.Add(*this, [this] {
        LowerMusic(world.The<Audio>());
        ChooseAnew(*quests);
        ChooseAnew(*feats);
        Refresh();
    });
    screen->Disabled.Add(*this, [this] { RaiseMusic(world.The<Audio>(), 2); });     // also when a quest leads elsewhere
}
DailyQuestsClient::~DailyQuestsClient() = default;

void DailyQuestsClient::TryOpenQuestMenu() {
    auto& audio = world.The<Audio>();
    audio.Play("UITap");
    // While the tutorial waits for a chest to be opened, the player gets a hint and the menu stays
    // closed.
    if (meta.MainMenu->IsChestWaitingInTutorial()) {
        hub.NotificationHandler->Send(NotificationDataId("Tutorial.OpenChest"));
        return;
    }
    meta.SetActivityUI("quests");
    // The same button serves both systems: without the feature it leads to the achievements
    // screen.
    screens.GoToScreen(metagame.IsFeatureEnabled("DailyQuests") ? ScreenType::DailyQuests : ScreenType::Achievements);
    audio.Play("UITransition", {.Volume = 0.8f, .Pitch = 1.4f, .Variation = "Short"});
}

void DailyQuestsClient::Close() {
    screens.DisableWindow();
    meta.ChestSlots->ShowCollectedKeys();
    meta.SetActivityUI("hub");
}

// --- tasks of all kinds ---

static const char* IconOf(DailyTaskType task) {
    switch (task) {
        case DailyTaskType::EnterDungeon: return "Melee";
        case DailyTaskType::EnterArena: return "Raid";
        case DailyTaskType::EnterTitan: return "Titan";
        case DailyTaskType::EnterMaze: return "Maze";
        case DailyTaskType::EnterPortal: return "Portal";
        case DailyTaskType::LevelUpHero: return "Hero";
        case DailyTaskType::RequestGuildFuse: return "Guild";
        case DailyTaskType::OpenFreeChest:
        case DailyTaskType::OpenTimerChest: return "Chest";
        case DailyTaskType::HonorSummon: return "HonorSummon";
        case DailyTaskType::SimulateDungeon: return "Ticket";
        case DailyTaskType::LevelUpRune: return "EpicRune";
        default: return "Quest";
    }
}

DailyQuestsClient::State DailyQuestsClient::StateOf(const Task& task) const {
    auto& rules = *metagame.DailyQuestEngine;
    // Each kind is tried in turn. An id that the config does not contain falls through to the
    // default State at the end, which has no reward to show.
    if (auto* id = std::get_if<DailyQuestDataId>(&task))
        if (auto* quest = conf.dailyQuests.Find(*id))
            return {IconOf(quest->TaskType), quest->Name(), rules.GetDailyQuestDescription(*quest), rules.GetDailyQuestProgress(*id),
                    rules.GetDailyQuestRequirement(*quest), rules.GetDailyQuestStage(*id) == DailyQuestStage::Completed, rules.GetDailyQuestReward(*id)};
    if (auto* id = std::get_if<DailyBoostDataId>(&task))
        if (auto* boost = conf.dailyBoosts.Find(*id)) {
            // Time past the end counts as zero, so the progress below cannot exceed the goal.
            int32_t left = std::max(rules.DailyBoostTimerSecondsRemaining(*id), 0);
            auto time = FormatToTime(metagame, left, true, false, Str::TimeFormat::TwoSignificant);
            // The progress of a boost is the time that has passed: with TimerSeconds at 3600 and
            // 900 left, the bar shows 2700 of 3600. Once it is ready the waiting text is a single
            // space, not an empty string, so that ShowProgress still writes it over the numbers.
            return {"Energy", boost->Name(), Format(boost->Description(left), time), boost->TimerSeconds - left, boost->TimerSeconds, left < 1,
                    rules.GetDailyBoostReward(*id), left < 1 ? " " : time};
        }
    if (auto* id = std::get_if<AchievementDataId>(&task))
        if (auto* feat = conf.achievements.Find(*id))
            return {"Medal", feat->Name(), feat->Description(), player.GetAchievementProgression(*id), feat->Goal,
                    player.GetAchievementStage(*id) == AchievementStage::Completed, feat};
    return {};
}

std::vector<DailyQuestsClient::Task> DailyQuestsClient::OpenQuests() const {
    auto& rules = *metagame.DailyQuestEngine;
    auto& batch = rules.GetCurrentDailyQuestBatch();
    // A copy, because the quest for completing them all is appended to it and the batch must stay
    // as it is.
    auto ids = batch.QuestIds;
    if (!batch.CompleteAllQuest.IsEmpty()) ids.push_back(batch.CompleteAllQuest);
    std::vector<Task> tasks;
    for (auto& id : ids)
        if (auto stage = rules.GetDailyQuestStage(id); stage == DailyQuestStage::InProgress || stage == DailyQuestStage::Completed) tasks.push_back(id);
    if (auto* boost = rules.TryGetCurrentDailyBoostData(batch)) tasks.push_back(boost->Id);
    // What can be claimed moves to the front, and both groups otherwise keep their order. If only
    // the boost is ready, it rises from the last place to the first.
    std::ranges::stable_partition(tasks, [this](auto& task) { return StateOf(task).CanClaim; });
    return tasks;
}

std::vector<DailyQuestsClient::Task> DailyQuestsClient::OpenFeats() const {
    std::vector<Task> tasks;
    for (auto& id : metagame.AchievementEngine->GetActive(AchievementType::Persistent)) tasks.push_back(id);
    // The same order as for the quests, so that a page without a choice opens on something to
    // claim if there is any.
    std::ranges::stable_partition(tasks, [this](auto& task) { return StateOf(task).CanClaim; });
    return tasks;
}

// --- what the tabs show ---

void DailyQuestsClient::Refresh() {
    // The answer to a claim may come after the player has left the screen. There is nothing to
    // draw then, and the next opening refreshes anyway.
    if (!screen->IsActive()) return;
    if (open == &*quests) RefreshQuests();
    else Fill(*feats, OpenFeats());
    RefreshTimers();
    hub.MarkerManager->RefreshAllMarkers("Achievements");
}

void DailyQuestsClient::RefreshQuests() {
    // Comes first, because the batch is read right after it and should already reflect the new
    // chain.
    metagame.AchievementEngine->CurrentHighlight(AchievementType::Daily);   // starts the chain when it is due
    RefreshMainReward();
    auto tasks = OpenQuests();
    quests->TopInfo->SetActive(true);
    // The choice is kept while it is still in the list. After a claim, or when the batch has
    // changed, the engine's first active quest takes its place, or else its boost.
    if (!quests->Chosen || std::ranges::find(tasks, *quests->Chosen) == tasks.end()) {
        auto [quest, boost] = metagame.DailyQuestEngine->GetFirstActiveQuestOrBoost();
        quests->Chosen.reset();
        if (!quest.IsEmpty()) quests->Chosen = quest;
        else if (!boost.IsEmpty()) quests->Chosen = boost;
    }
    // Has to come before Fill, which takes over the tasks and would leave nothing to test for
    // emptiness.
    quests->Speech->SetText(quests->Chosen ? SpeechAbout(*quests->Chosen)
                                           : Localized(tasks.empty() ? "dailyquests.speechbubble.completed" : "dailyquests.speechbubble.noselection"));
    Fill(*quests, std::move(tasks));
}

std::string DailyQuestsClient::SpeechAbout(const Task& task) const {        // another way to say it each day
    if (std::holds_alternative<DailyBoostDataId>(task)) return Localized("dailyboosts.speechbubble");
    // Throws for a feat, so only quests and boosts may be passed here.
    auto& id = std::get<DailyQuestDataId>(task);
    int64_t now = game.Clock.Time(), newYear = ParseDate(Format("{0}-01-01", DateOf(now).Year));
    // The noise depends on the player, the quest and the day of the year, so the same text returns
    // throughout a day however often the page is refreshed. On 3 January two whole days have
    // passed since New Year, which gives day 3.
    auto noise = metagame.NewPlayerNoise()[id][int32_t((now - newYear) / DayMs) + 1];
    auto state = StateOf(task);
    return Format(Localized(Format("dailyquests.speechbubble{0}", noise.Between(1, 5))), state.Name, state.Description);
}

// Merely clears the choice and scrolls to the start. The new choice is made by the refresh that
// follows, so callers have to see to one.
void DailyQuestsClient::ChooseAnew(Page& page) {                            // what can be claimed stands first
    page.Chosen.reset();
    page.List->ResetPosition({1, 1});
}

void DailyQuestsClient::RefreshMainReward() {
    auto& batch = metagame.DailyQuestEngine->GetCurrentDailyQuestBatch();
    // Without a configured quest for completing them all, the whole block is hidden and the rest
    // of the method is skipped.
    bool hasAll = conf.dailyQuests.Contains(batch.CompleteAllQuest);
    parts->MainReward->SetActive(hasAll);
    if (!hasAll) return;
    auto state = StateOf(batch.CompleteAllQuest);
    auto stage = metagame.DailyQuestEngine->GetDailyQuestStage(batch.CompleteAllQuest);
    // CanClaim covers only the Completed stage, but the full bar should also stay after claiming,
    // so Claimed is included here.
    bool isDone = stage == DailyQuestStage::Completed || stage == DailyQuestStage::Claimed;
    parts->Description->SetText(batch.CompleteAllDescription());
    parts->Progress->Owner().SetActive(!isDone);
    parts->Progress->UseText = true;
    parts->Progress->SetInstant(float(state.Progress), float(state.Goal), 0);
    parts->CompletedBar->Owner().SetActive(isDone);
    parts->CompletedBar->SetInstant(1, 1, 0);
    parts->ClaimedOverlay->SetActive(stage == DailyQuestStage::Claimed);
    if (state.Reward)
        meta.Rewards->RefreshRewardItems(*parts->Items, *state.Reward,
                                         {.Id = Format("MainQuestRewards-{0}", batch.CompleteAllQuest),
                                          .RefreshType = RewardItemRefreshType::Instantiate, .PrioritizeHeroes = true, .InTwoLines = true});
}

void DailyQuestsClient::Fill(Page& page, std::vector<Task> tasks) {
    // Comes before the rows are filled, since Show compares each task with the choice to mark its
    // row, and before the tasks are moved away.
    if (!page.Chosen && !tasks.empty()) page.Chosen = tasks.front();
    page.Tasks.Fill(*page.List, std::move(tasks), [this, &page](auto& task, Row& row) { Show(page, row, task); });
    ShowChosen(page);
}

// The part of a row that changes as time passes. Show uses it for a whole row, RefreshTimers for a
// boost's row alone, without touching its rewards or taps.
void DailyQuestsClient::ShowProgress(Row& row, const State& state) {
    row.Description->SetText(state.Description);
    row.Progress->UseText = true;
    row.Progress->SetInstant(float(state.Progress), float(std::max(state.Goal, 1)), 0);
    // Replaces the numbers that the bar has just written, so it must come after SetInstant.
    if (!state.Wait.empty()) row.Progress->Text()->SetText(state.Wait);
}

void DailyQuestsClient::Show(Page& page, Row& row, const Task& task) {
    auto state = StateOf(task);
    auto prizes = state.Reward ? meta.Rewards->ItemsOf(*state.Reward, {.PrioritizeHeroes = true}) : std::vector<RewardItem>();
    row.Icon->Sprite = state.Icon;
    row.Name->Owner().SetActive(!std::holds_alternative<DailyQuestDataId>(task));       // of a quest the speech tells it
    row.Name->SetText(state.Name);
    ShowProgress(row, state);
    // With gold and gems as prizes, an unchosen row shows the first of them and a "+" after its
    // count. Once the row is chosen, its own prize disappears and ShowChosen shows both. A single
    // prize stays in the row either way.
    bool isBelow = page.Chosen == task && prizes.size() > 1;                // then all of them stand there
    row.Reward->SetActive(!prizes.empty() && !isBelow);
    if (!prizes.empty()) {
        meta.Rewards->ShowPicture(row.RewardIcon->Owner(), prizes.front());
        row.Amount->SetText(Format(prizes.size() > 1 ? "{0} +" : "{0}", prizes.front().Count));      // the others stand below, once chosen
    }
    row.Completed->SetActive(false);
    row.Claim->Owner().SetActive(state.CanClaim);
    row.Root().GetOrAdd<Animator>().SetBool("Selected", page.Chosen == task);
    // The task is copied into both taps, because the list it comes from does not outlast the
    // refill. The page can be held by reference, as the controller owns it.
    OnTap(*row.Claim, [this, task] { Claim(task); });
    OnTap(*row.Touch, [this, &page, task] {
        page.Chosen = task;
        // Refreshes the page as a whole, since the row chosen before has to lose its mark and the
        // details must follow.
        Refresh();
    });
}

void DailyQuestsClient::ShowChosen(Page& page) {
    auto state = page.Chosen ? StateOf(*page.Chosen) : State();
    // Stays null for boosts and feats, and with it data, so the Go button is offered for quests
    // alone.
    auto* quest = page.Chosen ? std::get_if<DailyQuestDataId>(&*page.Chosen) : nullptr;
    auto* data = quest ? conf.dailyQuests.Find(*quest) : nullptr;
    page.NotSelected->SetActive(!page.Chosen);
    page.Rewards->SetActive(state.Reward && meta.Rewards->ItemsOf(*state.Reward).size() > 1);         // else its row names it
    if (state.Reward)
        meta.Rewards->RefreshRewardItems(*page.Rewards, *state.Reward, {.RefreshType = RewardItemRefreshType::Instantiate,
                                                                        .PrioritizeHeroes = true, .RewardPrefab = "Menu/RewardAmount"});
    page.Claim->Owner().SetActive(state.CanClaim);
    // A quest needs a link to lead anywhere, except the one for completing them all, which GoTo
    // handles within this screen. When a reward is ready, Claim takes the place of Go.
    page.Go->Owner().SetActive(!state.CanClaim && data && (data->TaskType == DailyTaskType::CompleteAll || !data->DeepLink.empty()));
}

void DailyQuestsClient::RefreshTimers() {
    // The timers are shown only for a batch that is replaced daily.
    bool returns = metagame.DailyQuestEngine->GetCurrentDailyQuestBatch().RefreshDaily;
    parts->TabTimer->Owner().Parent()->SetActive(returns);
    parts->Timer->Owner().SetActive(returns);
    auto left = int32_t(metagame.DailyQuestEngine->SecondsUntilDailyRefresh());
    parts->TabTimer->SetText(FormatToTime(metagame, left, true, false, Str::TimeFormat::TwoSignificant));
    parts->Timer->SetText(Format(Localized("dailyquests.refreshin"), FormatToTime(metagame, left, true, false, Str::TimeFormat::Full)));
    bool isReady = false;                                                   // a boost's time has run out
    for (auto& [task, row] : quests->Tasks) {
        // Of the tasks on the quest page only boosts advance by time alone, so the other rows are
        // left untouched.
        if (!std::holds_alternative<DailyBoostDataId>(task)) continue;
        auto state = StateOf(task);
        ShowProgress(row, state);
        // True at the moment when the boost can be claimed but its row still hides the button. The
        // refill below shows the button, so the next tick does not refill again.
        isReady |= state.CanClaim && !row.Claim->Owner().ActiveSelf();
    }
    // The refill waits until the loop has ended, because it changes the very rows that the loop
    // walks through. It calls RefreshQuests and not Refresh, which would enter this method again.
    if (!isReady) return;
    ChooseAnew(*quests);
    RefreshQuests();
}

// --- what the player does ---

void DailyQuestsClient::Claim(const Task& task) {
    world.The<Input>().IgnoreSecondTap();                                   // the next quest may lead away from here
    // The state is read anew at the tap, as the row may have been drawn some time ago.
    auto state = StateOf(task);
    if (!state.CanClaim || !state.Reward) return FollowPlayer();            // the quests have changed since this one was shown
    std::visit([](auto& id) { ClientLog.Debug("Collect {0}...", id); }, task);
    // Feats are settled at once by the return value of TryCollect. Quests and boosts go the longer
    // way below, where the outcome arrives through a callback.
    if (auto* feat = std::get_if<AchievementDataId>(&task)) {
        if (!metagame.AchievementEngine->TryCollect(*feat)) return;
        Celebrate(*state.Reward);
        return FollowPlayer();
    }
    // The reward is copied, because the callback may run after this method has returned, when the
    // state is gone. FollowPlayer runs on success and on failure, so the page matches the player's
    // real state in both cases.
    auto answer = hub.ActionBlocker->Until([this, reward = *state.Reward](bool success) {
        if (success) Celebrate(reward);
        FollowPlayer();
    });
    if (auto* quest = std::get_if<DailyQuestDataId>(&task)) metagame.DailyQuestEngine->ClaimDailyQuest(*quest, answer);
    else metagame.DailyQuestEngine->ClaimDailyBoost(std::get<DailyBoostDataId>(task), answer);
}

void DailyQuestsClient::Celebrate(const RewardData& reward) {
    // Close later calls ShowCollectedKeys on the same chest slots, when the window is out of the
    // way.
    if (reward.GrandChestKeys > 0) meta.ChestSlots->CollectingKeys = true;
    parts->Clips->SetTrigger("CollectRewards");
    meta.RewardIconSelect->Instantiate(reward);
    if (!reward.HeroIds.empty()) meta.HeroCollection->InitHeroCollection();
    // The claimed task is no longer of interest, so the choice is dropped. Claim calls
    // FollowPlayer right after this, which picks the next one.
    ChooseAnew(*open);
}

void DailyQuestsClient::FollowPlayer() {                                    // also when the server has refused
    hub.RefreshPlayerStats();
    meta.MainMenu->RefreshDynamicEventButton();
    // Comes last, so that the page is drawn after the player's stats are up to date.
    Refresh();
}

void DailyQuestsClient::GoTo(const Task& task) {
    auto* id = std::get_if<DailyQuestDataId>(&task);
    auto* quest = id ? conf.dailyQuests.Find(*id) : nullptr;
    // Boosts and feats have no place to lead to, and a quest that the config does not contain ends
    // here as well.
    if (!quest) return;
    // This quest is done by doing the others, so it leads back to the list with a new choice and
    // not to another screen.
    if (quest->TaskType == DailyTaskType::CompleteAll) {
        ChooseAnew(*quests);
        return Refresh();
    }
    // A link that cannot be followed is logged, and the player stays on this screen.
    if (!meta.ClientLinkHandler->TryHandle(quest->DeepLink)) ClientLog.Error("Error handling Client Link with DailyQuest-{0}", *id);
}

}
