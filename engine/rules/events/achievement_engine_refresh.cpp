/*
 * Decides when a rotating kind of achievement is due, draws new ones into its slots and starts its
 * highlight over. TryRefresh leads: it checks the time or season, waits for uncollected rewards,
 * stamps the refresh, draws, sends the change, resets the highlight and posts an event. What
 * differs between the kinds sits in a table of Family rows, so the steps are written once. Each
 * draw is seeded from player, day and slot.
 */
#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/pvp_data.h"
#include "engine/config/quest_data.h"
#include "engine/foundation/clock.h"
#include "engine/foundation/noise.h"
#include "engine/foundation/str.h"
#include "engine/game/metagame.h"
#include "engine/messages/game_events.h"
#include "engine/player/player.h"
#include "engine/player/records.h"
#include "engine/rules/arena/pvp_engine.h"
#include "engine/rules/events/achievement_engine.h"
#include "protocol/messages.h"

#include <algorithm>

// Achievements that come and go: each slot draws from its pool with every day, week, month or PvP season, and one highlight of each
// kind goes on from achievement to achievement.
namespace Qor::Engine {

using namespace Pb::Messages;
using enum AchievementType;

// AnyNew points to a bool member of an event class. The lambda deduces the class from it, so one
// template builds all four events although their fields have different names.
template<auto AnyNew>
static std::shared_ptr<GameEvent> RefreshedEvent(bool anyNew) {
    auto create = [&]<class Event>(bool Event::*field) {
        auto event = std::make_shared<Event>();
        (*event).*field = anyNew;
        return event;
    };
    return create(AnyNew);
}

// One row per rotating kind. Settings and senders are member pointers, so the static table holds
// nothing of a particular player or config and is applied to the current objects at the call.
struct AchievementEngine::Family {
    AchievementType Type;
    std::string_view Refreshed, Drawn; // its names in the log
    std::vector<std::string> Globals::*Slots;
    AchievementDataId Globals::*Highlight;
    void (AchievementEngine::*SendRefresh)(std::optional<std::string> before, int64_t time);
    void (AchievementEngine::*SendHighlightReset)(std::optional<std::string> before);
    std::shared_ptr<GameEvent> (*RefreshedEvent)(bool anyNew);
};

const AchievementEngine::Family& AchievementEngine::FamilyOf(AchievementType kind) {
    using E = AchievementEngine;
    static const Family families[] = {
        {Daily, "daily", "daily", &Globals::AchievementDailySlots, &Globals::AchievementDailyHighlight,
         &E::SendRefresh<C2S_AchievementRefreshDaily>, &E::SendHighlightReset<C2S_AchievementResetDailyHighlight>,
         &RefreshedEvent<&AchievementRefreshDailyEvent::NewDailyAchievementAvailable>},
        {Weekly, "weekly", "weekly", &Globals::AchievementWeeklySlots, &Globals::AchievementWeeklyHighlight,
         &E::SendRefresh<C2S_AchievementRefreshWeekly>, &E::SendHighlightReset<C2S_AchievementResetWeeklyHighlight>,
         &RefreshedEvent<&AchievementRefreshWeeklyEvent::NewWeeklyAchievementAvailable>},
        {Monthly, "monthly", "monthly", &Globals::AchievementMonthlySlots, &Globals::AchievementMonthlyHighlight,
         &E::SendRefresh<C2S_AchievementRefreshMonthly>, &E::SendHighlightReset<C2S_AchievementResetMonthlyHighlight>,
         &RefreshedEvent<&AchievementRefreshMonthlyEvent::NewMonthlyAchievementAvailable>},
        {Pvp, "PvP", "pvp", &Globals::AchievementPvpSlots, &Globals::AchievementPvpHighlight, &E::SendRefresh<C2S_AchievementRefreshPvp>,
         &E::SendHighlightReset<C2S_AchievementResetPvpHighlight>,
         &RefreshedEvent<&AchievementRefreshPvpEvent::NewPvpAchievementAvailable>},
    };
    // Throws for Persistent, which has no row, so callers must rule it out first, as GetActive
    // does.
    auto* family = std::ranges::find(families, kind, &Family::Type);
    if (family == std::end(families)) throw std::invalid_argument(Format("{0} achievements have no slots", kind));
    return *family;
}

template<class Request>
void AchievementEngine::SendRefresh(std::optional<std::string> before, int64_t time) {
    // Uses the time TryRefresh read, not the clock again, so the request agrees with the timestamp
    // stored for the player.
    SendChange(std::move(before), Request{.Time = CreateTimestamp(time)});
}
template<class Request>
void AchievementEngine::SendHighlightReset(std::optional<std::string> before) {
    SendChange(std::move(before), Request());
}

AchievementEngine::AchievementEngine(Engine::Metagame& metagame) : RuleEngine(metagame) {
    UpdateRefreshTimes();
    EngineLog.Debug("MonthlyAchievements: {0}", player.GetAchievementCount(Monthly));
    EngineLog.Debug("PvPAchievements: {0}", player.GetAchievementCount(Pvp));
}

const std::vector<std::string>& AchievementEngine::GetSlots(AchievementType kind) const { return (*conf.globals).*FamilyOf(kind).Slots; }

// --- when ---

void AchievementEngine::UpdateRefreshTimes() {
    using Next = int64_t(int64_t time, int32_t utcOffset);
    // Pvp is missing because its refresh depends on the season's id, not on a moment.
    const std::pair<AchievementType, Next*> moments[] = {{Daily, NextGameDay}, {Weekly, NextGameMonday}, {Monthly, NextGameMonth}};
    for (auto& [kind, next] : moments) {
        int64_t last = player.GetAchievementsLastRefreshed(kind);
        // Counts from the last refresh, not from now, so a refresh missed while the player was
        // away is still due. After one on Monday and a return on Thursday, the daily moment is
        // Tuesday's and has passed; one refresh then catches up, as it is stamped with the present
        // time.
        refreshTimes[size_t(kind)] = next(last, conf.globals->UtcOffset);
        EngineLog.Debug("Next {0} achievement refresh at {1}, last refreshed at {2}", kind, refreshTimes[size_t(kind)], last);
    }
}

int64_t AchievementEngine::SecondsUntilRefresh(AchievementType kind) const {
    // The qualifier is needed: inside the class the plain name would find this method instead of
    // the free function.
    if (kind != Pvp) return Engine::SecondsUntilRefresh(refreshTimes.at(size_t(kind)), clock.Time());
    auto& pvp = *metagame.PvPEngine;
    // Without a current season this 0 doesn't mean that a refresh is due; IsRefreshDue goes by the
    // season's id for Pvp.
    return pvp.GetCurrentPvPSeasonData() ? pvp.GetPvPSeasonRemainingTime(pvp.PvPSeasonId()) : 0;
}

bool AchievementEngine::IsRefreshDue(AchievementType kind) const {
    if (kind != Pvp) return SecondsUntilRefresh(kind) == 0;
    auto& pvp = *metagame.PvPEngine;
    // Due once the season differs from the one stored at the last draw. The check for season data
    // also protects PvpAchievementValidForSeason, which dereferences it without a test.
    return pvp.HasReceivedPvPSeasonInfo() && pvp.GetCurrentPvPSeasonData() &&
           pvp.PvPSeasonId().StringValue() != player.CurrentPvpAchievementSeasonId();
}

// --- refresh ---

int32_t AchievementEngine::CountAchievementsCompleted(const std::vector<AchievementDataId>& achievements) const {
    // Validity is tested first, because the list can hold empty ids or ones the config no longer
    // has.
    return int32_t(std::ranges::count_if(
        achievements, [&](auto& id) { return IsValid(id) && player.GetAchievementStage(id) == AchievementStage::Completed; }));
}

void AchievementEngine::TryRefresh(AchievementType kind) {
    if (!IsRefreshDue(kind)) return;
    std::vector<AchievementDataId> current;
    for (auto& slot : player.AchievementSlots(kind)) current.emplace_back(slot);
    // This may itself start the highlight and send a change, even if the refresh then has to wait.
    current.push_back(CurrentHighlight(kind));
    if (CountAchievementsCompleted(current) > 0) return; // waits until their rewards are collected

    auto& family = FamilyOf(kind);
    int64_t now = clock.Time();
    EngineLog.Debug("Refreshing {0} achievements at {1}", family.Refreshed, now);
    // Taken ahead of the timestamp or season id, so that these belong to the change that is sent.
    auto before = player.StateBefore();
    if (kind == Pvp)
        player.SetPvpAchievementSeasonId(metagame.PvPEngine->PvPSeasonId().StringValue());
    else
        player.SetAchievementsRefreshedTimestamp(kind, now);
    // Needs the timestamp just set. Left out, the old moment would stay in place and the next call
    // would refresh again.
    UpdateRefreshTimes();
    bool anyNew = DrawSlots(family, DateOf(GameTime(now, conf.globals->UtcOffset)).Day);
    (this->*family.SendRefresh)(std::move(before), now);
    // Comes after the refresh is sent, as it takes its own state and sends a change of its own.
    ResetHighlight(kind);
    Post(family.RefreshedEvent(anyNew));
}

// Slot by slot, so that a slot can draw its old achievement again, but not that of a later one.
bool AchievementEngine::DrawSlots(const Family& family, int32_t day) {
    bool anyNew = false;
    auto& pools = GetSlots(family.Type);
    auto& slots = player.AchievementSlots(family.Type);
    for (size_t i = 0; i < pools.size(); i++) {
        // Removing the old achievement first brings it back to stage None, which IsCandidate
        // demands.
        if (i < slots.size()) player.RemoveAchievement(AchievementDataId(slots[i]));
        std::vector<AchievementDataId> candidates;
        for (auto& [id, data] : conf.achievements)
            if (IsCandidate(data, family.Type, pools[i])) candidates.push_back(id);
        if (candidates.empty()) continue;
        // For player p on the 17th, slot 0 draws with p.17.0 and slot 1 with p.17.1, so two slots
        // with the same pool still draw separately.
        QorNoise noise(Format("{0}.{1}.{2}", player.Id(), day, i));
        EngineLog.Debug("Picking {0} quest using noise: {1} from: {2}", family.Drawn, noise.ToString(), Str::Join(candidates));
        // The player may have fewer slots than there are pools. If slot 0 found no candidate and
        // slot 1 does, the list grows to two and slot 0 stays empty.
        if (i >= slots.size()) slots.resize(i + 1);
        player.AddNewAchievement(family.Type, int32_t(i), noise.PickOne(candidates));
        anyNew = true;
    }
    return anyNew;
}

bool AchievementEngine::IsCandidate(const AchievementData& achievement, AchievementType kind, const std::string& pool) const {
    int32_t level = player.Level();
    // Both ranks are inclusive, and a MaxRank below 1 means no upper limit: 5 to 10 admits level
    // 10 but not 11, 5 to 0 admits every level from 5. Stage None leaves out whatever is running,
    // completed or kept as collected.
    return achievement.Type == kind && achievement.PoolId == pool && (kind != Pvp || PvpAchievementValidForSeason(achievement)) &&
           level >= achievement.MinRank && (achievement.MaxRank < 1 || level <= achievement.MaxRank) &&
           player.GetAchievementStage(achievement.Id) == AchievementStage::None && !PrerequisitesInProgress(achievement);
}

// A season lists families: all their numbered members belong to it.
bool AchievementEngine::PvpAchievementValidForSeason(const AchievementData& achievement) const {
    // This pool fits every season and needs no look at the season's list.
    if (achievement.PoolId == "PvpAll") return true;
    auto& id = achievement.Id.StringValue();
    // Cuts the trailing digits, so PvpWin02 becomes PvpWin. For an id of digits alone nothing is
    // found, and npos + 1 wraps to 0, which leaves an empty family.
    auto family = id.substr(0, id.find_last_not_of("0123456789") + 1);
    auto& season = metagame.PvPEngine->GetCurrentPvPSeasonData()->AchievementIds;
    return std::ranges::find(season, family) != season.end();
}

// Of those that it needs, those that these need, and so on. Some may need each other.
bool AchievementEngine::PrerequisitesInProgress(const AchievementData& achievement) const {
    // A copy, as the list grows during the walk. The loop goes by index because push_back may move
    // the elements.
    auto needed = achievement.PrequisiteIds;
    for (size_t i = 0; i < needed.size(); i++) {
        // Anything short of Collected blocks the achievement, including a prerequisite that was
        // never started.
        if (player.GetAchievementStage(needed[i]) != AchievementStage::Collected) return true;
        auto* prerequisite = conf.achievements.Find(needed[i]);
        if (!prerequisite) continue;
        // Ids already listed aren't added again, so two collected ones that need each other end
        // the walk after two entries.
        for (auto& id : prerequisite->PrequisiteIds)
            if (std::ranges::find(needed, id) == needed.end()) needed.push_back(id);
    }
    return false;
}

// --- highlights ---

AchievementDataId AchievementEngine::FirstInProgressOrCompleted(AchievementDataId achievement) const {
    std::vector<AchievementDataId> passed;                                  // a chain may come back to one of them
    // With the first of a chain collected and the second in progress, the second is returned. If
    // none is active, the walk stops at the last one it can reach and returns that, so the result
    // isn't necessarily active.
    while (!IsActive(achievement)) {
        passed.push_back(achievement);
        auto& next = conf.achievements.At(achievement).NextAchievementId;
        if (!IsValid(next) || std::ranges::find(passed, next) != passed.end()) break;
        achievement = next;
    }
    return achievement;
}

// Gives an empty id when the kind has no valid highlight in the globals. Otherwise it isn't a mere
// query: a highlight at stage None is reset, which changes the player and sends a request.
AchievementDataId AchievementEngine::CurrentHighlight(AchievementType kind) {
    auto& highlight = (*conf.globals).*FamilyOf(kind).Highlight;
    if (!IsValid(highlight)) return AchievementDataId();
    if (player.GetAchievementStage(highlight) == AchievementStage::None) ResetHighlight(kind);
    return FirstInProgressOrCompleted(highlight);
}

void AchievementEngine::ResetHighlight(AchievementType kind) {
    auto& family = FamilyOf(kind);
    auto& highlight = (*conf.globals).*family.Highlight;
    if (highlight.IsEmpty()) return;
    auto before = player.StateBefore();
    // Differs from the configured highlight once the globals name another one; then the old chain
    // has to go as well. It must be read before SetPreviousHighlightId overwrites it.
    auto previous = player.PreviousHighlightId(kind);
    player.RemoveAchievementRecursive(highlight);
    if (previous != highlight) player.RemoveAchievementRecursive(previous);
    player.AddAchievement(highlight, AchievementStage::InProgress, 0);
    player.SetPreviousHighlightId(kind, highlight);
    (this->*family.SendHighlightReset)(std::move(before));
}

}
