/*
 * Keeps a player's achievements in two places of the player state: a record with stage and
 * progression for each achievement, and slots that hold just its id for the daily, weekly, monthly
 * and PvP kinds. A table of member pointers leads from a kind to its fields, so the slot,
 * highlight and refresh methods share one path. AddNewAchievement fills a slot and adds the
 * record, and RemoveAchievement undoes both. Clearing a slot alone leaves the record, which then
 * still blocks adding the same achievement again.
 */
#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/quest_data.h"
#include "engine/player/player.h"
#include "engine/player/records.h"

namespace Qor::Engine {

// What the player's record holds for each kind of achievement that comes in slots.
struct AchievementKind {
    AchievementType Type;
    const char* Name;
    // Pointers to members name a field without tying the row to one player, so a single constant
    // table serves all players.
    std::vector<std::string> Pb::Game::PlayerState::*Slots;
    Pb::Text Pb::Game::PlayerState::*PreviousHighlight;
    std::shared_ptr<Pb::Game::Timestamp> Pb::Game::PlayerState::*LastRefreshed; // none for PvP, which changes with the season
};
using State = Pb::Game::PlayerState;
static constexpr AchievementKind achievementKinds[] = {
    {AchievementType::Daily, "daily", &State::DailySlots, &State::PreviousDailyHighlightId, &State::DailyAchievementsLastRefreshed},
    {AchievementType::Weekly, "weekly", &State::WeeklySlots, &State::PreviousWeeklyHighlightId, &State::WeeklyAchievementsLastRefreshed},
    {AchievementType::Monthly, "monthly", &State::MonthlySlots, &State::PreviousMonthlyHighlightId,
     &State::MonthlyAchievementsLastRefreshed},
    {AchievementType::Pvp, "pvp", &State::PvpSlots, &State::PreviousPvpHighlightId, nullptr},
};

// A type without a row in the table throws, so a new kind with slots needs its row before the slot
// methods can take it.
static const AchievementKind& KindOf(AchievementType type) {
    for (auto& kind : achievementKinds)
        if (kind.Type == type) return kind;
    throw std::invalid_argument(Format("{0} achievements have no slots", type));
}

// Gives the member pointer, not the time, so that the getter and the setter below can both apply
// it to the state. PvP throws here because its row holds a null pointer.
static std::shared_ptr<Pb::Game::Timestamp> State::*LastRefreshed(AchievementType type) {
    auto time = KindOf(type).LastRefreshed;
    if (!time) throw std::invalid_argument(Format("{0} achievements are not refreshed by time", type));
    return time;
}

// --- states ---

static auto Find(const State& state, const AchievementDataId& achievement) {
    return FindRecord(state.Achievements, &Pb::Game::AchievementState::AchievementId, achievement);
}

AchievementStage Player::GetAchievementStage(const AchievementDataId& achievement) const {
    return AchievementStage(ValueOf(Find(state, achievement), &Pb::Game::AchievementState::Stage));
}
int32_t Player::GetAchievementProgression(const AchievementDataId& achievement) const {
    return ValueOf(Find(state, achievement), &Pb::Game::AchievementState::Progression);
}

void Player::AddAchievement(const AchievementDataId& achievement, AchievementStage stage, int32_t progression) {
    // An achievement already on record keeps its stage and progression; the new values go to the
    // log and nowhere else.
    if (Find(state, achievement)) {
        EngineLog.Error("Tried to add achievement {0} which already existed in player, with stage: {1} progression: {2}", achievement,
                        stage, progression);
        return;
    }
    auto& added = AddRecord(state.Achievements, &Pb::Game::AchievementState::AchievementId, achievement);
    added.Stage = int32_t(stage);
    added.Progression = progression;
}

void Player::SetAchievementStage(const AchievementDataId& achievement, AchievementStage stage) {
    if (auto known = Find(state, achievement))
        known->Stage = int32_t(stage);
    else
        EngineLog.Error("Tried to set achievement stage for achievement which didn't exist");
}
void Player::SetAchievementProgression(const AchievementDataId& achievement, int32_t progression) {
    if (auto known = Find(state, achievement))
        known->Progression = progression;
    else
        EngineLog.Error("Tried to set achievement progression for achievement which didn't exist");
}

void Player::RemoveAchievement(const AchievementDataId& achievement) {
    if (achievement.IsEmpty()) return;
    EraseRecords(state.Achievements, &Pb::Game::AchievementState::AchievementId, achievement);
    for (auto& kind : achievementKinds) ClearAchievementSlot(kind.Type, achievement);
}

// To the chain's end, or to where it comes back to an achievement.
void Player::RemoveAchievementRecursive(AchievementDataId achievement) {
    std::vector<AchievementDataId> removed;
    // With a chain A, B, C that leads back to B, this removes A, B and C and stops at the second
    // B; without the list it would never end.
    while (!achievement.IsEmpty() && std::ranges::find(removed, achievement) == removed.end()) {
        RemoveAchievement(achievement);
        removed.push_back(achievement);
        // An achievement the config doesn't know is still removed, but its successor can't be
        // found, so the chain ends with it.
        auto* data = conf.achievements.Find(achievement);
        achievement = data ? data->NextAchievementId : AchievementDataId();
    }
}

// --- slots ---

std::vector<std::string>& Player::AchievementSlots(AchievementType kind) { return state.*KindOf(kind).Slots; }
const std::vector<std::string>& Player::AchievementSlots(AchievementType kind) const { return state.*KindOf(kind).Slots; }

int32_t Player::GetAchievementCount(AchievementType kind) const {
    return int32_t(std::ranges::count_if(AchievementSlots(kind), [](auto& slot) { return !slot.empty(); }));
}
AchievementDataId Player::GetAchievement(AchievementType kind, int32_t slot) const {
    // at() throws for a slot outside the list; a negative number becomes a huge index and throws
    // as well.
    return AchievementDataId(AchievementSlots(kind).at(slot));
}

void Player::AddNewAchievement(AchievementType kind, int32_t slot, const AchievementDataId& achievement) {
    auto& content = AchievementSlots(kind).at(slot);
    if (Find(state, achievement) || !content.empty()) {
        EngineLog.Error(
            "Trying to add new {4} achievement {0} in slot {1}, but either slot {2} was not empty achievement was already in progress {3}",
            achievement, slot, content, GetAchievementStage(achievement), KindOf(kind).Name);
        return;
    }
    // Neither a record nor slot content exists at this point, so AddAchievement won't refuse and
    // the two are set together.
    content = achievement.StringValue();
    AddAchievement(achievement, AchievementStage::InProgress, 0);
}

// Slots are blanked, not erased, so the others keep their numbers: clearing a in a, b, a leaves b
// in slot 1, with 0 and 2 free.
void Player::ClearAchievementSlot(AchievementType kind, const AchievementDataId& achievement) {
    std::ranges::replace(AchievementSlots(kind), achievement.StringValue(), std::string());
}

AchievementDataId Player::PreviousHighlightId(AchievementType kind) const {
    return AchievementDataId((state.*KindOf(kind).PreviousHighlight).Get());
}
void Player::SetPreviousHighlightId(AchievementType kind, const AchievementDataId& achievement) {
    state.*KindOf(kind).PreviousHighlight = achievement.StringValue();
}

int64_t Player::GetAchievementsLastRefreshed(AchievementType kind) const { return TimeOf(state.*LastRefreshed(kind)); }
void Player::SetAchievementsRefreshedTimestamp(AchievementType kind, int64_t time) { state.*LastRefreshed(kind) = CreateTimestamp(time); }

}
