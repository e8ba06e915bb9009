/*
 * Keeps the player's progress in lists of the saved state, where a record or plain id is looked up
 * by the id of its dungeon, key, event or player. Readers don't add records, except the timestamp
 * getters of portal keys and portal events: they go through PortalKey and PortalEvent, which
 * create what is missing. A portal event is opened by UnlockPortalEvent, and
 * IncrementPortalEventEntries then counts entries until the configured number closes it. Portal
 * keys are first gathered as unclaimed and reach the player's count through ClaimPortalKeys, or
 * directly through GivePortalKey.
 */
#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/event_data.h"
#include "engine/game/game.h"
#include "engine/player/player.h"
#include "engine/player/records.h"

// How far the player has come: dungeons, portals, events, guild bosses. And whom he follows.
namespace Qor::Engine {

// --- dungeons ---

static auto Find(const Pb::Game::PlayerState& state, const DungeonId& dungeon) {
    // The Find overloads differ only in the type of the id, and that type decides which list is
    // searched.
    return FindRecord(state.DungeonProgression, &Pb::Game::DungeonProgressionState::DungeonId, dungeon);
}

std::optional<Player::DungeonProgression> Player::TryGetDungeonProgression(const DungeonId& dungeon) const {
    auto known = Find(state, dungeon);
    if (!known) return std::nullopt;
    // The saved enum and DungeonState are converted by their numbers, here and in
    // SetDungeonProgression, so the two have to keep the same values.
    return DungeonProgression{DungeonState(known->DungeonState), known->InAccessible};
}

// Returns true only if something was written, so callers can tell a change from a repeat.
bool Player::SetDungeonProgression(const DungeonId& dungeon, DungeonState dungeonState, bool inAccessible) {
    auto known = TryGetDungeonProgression(dungeon);
    // A known dungeon is left alone when both values match. An unknown one already counts as
    // Locked, so setting Locked adds no record, whatever inAccessible says, while Completed would
    // add one.
    if (known ? known->State == dungeonState && known->InAccessible == inAccessible : dungeonState == DungeonState::Locked) return false;
    auto& progression = FindOrAddRecord(state.DungeonProgression, &Pb::Game::DungeonProgressionState::DungeonId, dungeon);
    progression.DungeonState = Pb::Game::DungeonProgressionState::ProgressionState(dungeonState);
    progression.InAccessible = inAccessible;
    return true;
}

bool Player::DungeonOneTimeChestUsed(const DungeonId& dungeon) const {
    auto known = TryGetDungeonProgression(dungeon);
    // No flag is saved for the chest: it counts as used as long as the dungeon is Completed, so
    // moving the dungeon to another state makes it count as unused again.
    return known && known->State == DungeonState::Completed;
}

// --- portal keys ---

static auto Find(const Pb::Game::PlayerState& state, const PortalKeyDataId& key) {
    return FindRecord(state.PortalKeyStates, &Pb::Game::PortalKeyState::PortalKeyId, key);
}

// receivedIfNew matters only when the record is created; a known key keeps the time it has.
Pb::Game::PortalKeyState& Player::PortalKey(const PortalKeyDataId& key, int64_t receivedIfNew) {
    if (auto known = Find(state, key)) return *known;
    auto& added = AddRecord(state.PortalKeyStates, &Pb::Game::PortalKeyState::PortalKeyId, key);
    added.LastReceivedTimestamp = CreateTimestamp(receivedIfNew);
    return added;
}

// Null for a key without a record. Otherwise the pointer lasts only as long as the state keeps
// that record.
const Pb::Game::PortalKeyState* Player::TryGetPortalKeyState(const PortalKeyDataId& key) const { return Find(state, key).get(); }
int32_t Player::GetPortalKeyCount(const PortalKeyDataId& key) const { return ValueOf(Find(state, key), &Pb::Game::PortalKeyState::Count); }
int32_t Player::GetPortalKeyUnclaimedCount(const PortalKeyDataId& key) const {
    return ValueOf(Find(state, key), &Pb::Game::PortalKeyState::Unclaimed);
}

void Player::GiveUnclaimedPortalKey(const PortalKeyDataId& key) { PortalKey(key, Now()).Unclaimed++; }
// Overwrites the unclaimed amount, where GiveUnclaimedPortalKey adds one to it.
void Player::SetUnclaimedPortalKeys(const PortalKeyDataId& key, int32_t amount) { PortalKey(key, Now()).Unclaimed = amount; }

void Player::ClaimPortalKeys(const PortalKeyDataId& key) {
    // Read before Unclaimed is cleared, because Give needs the amount afterwards. With 3 unclaimed
    // keys, Unclaimed drops to 0 and Give is handed the 3. With none, the method ends before any
    // tracking starts.
    int32_t amount = GetPortalKeyUnclaimedCount(key);
    if (amount < 1) return;
    // Held in a local so that it lasts through the call of Give below.
    auto scope = game.Callbacks.UseTrackingInstance(TrackingInstance::claim_portal_keys);
    auto& keys = PortalKey(key, Now());
    keys.Unclaimed = 0;
    Give(keys.Count, amount, Currency::PortalKeys(key),
         {TrackingSource::portal_key_menu, "claim", key.StringValue(), TargetCategory::portal_key});
}

void Player::GivePortalKey(const PortalKeyDataId& key, int32_t amount, const Econ& econ) {
    // A record created here gets the received time 0, not the current time as in the unclaimed
    // path. GetPortalKeyTimestamp reports that 0 until SetPortalKeyTimestamp is called.
    Give(PortalKey(key, 0).Count, amount, Currency::PortalKeys(key), econ);
}

void Player::SetPortalKeyTimestamp(const PortalKeyDataId& key) { PortalKey(key, Now()).LastReceivedTimestamp = CreateTimestamp(Now()); }
// Can't be const: asking about a key without a record adds one stamped with the current time, and
// that time is the answer.
int64_t Player::GetPortalKeyTimestamp(const PortalKeyDataId& key) { return TimeOf(PortalKey(key, Now()).LastReceivedTimestamp); }

// --- portal events ---

static auto Find(const Pb::Game::PlayerState& state, const PortalEventDataId& event) {
    return FindRecord(state.PortalEventStates, &Pb::Game::PortalEventState::PortalEventId, event);
}

// Creating the record stamps a time but doesn't set Unlocked. Reading or setting the timestamp can
// therefore leave a record for an event that was never unlocked.
Pb::Game::PortalEventState& Player::PortalEvent(const PortalEventDataId& event) {
    if (auto known = Find(state, event)) return *known;
    auto& added = AddRecord(state.PortalEventStates, &Pb::Game::PortalEventState::PortalEventId, event);
    added.UnlockTimeStamp = CreateTimestamp(Now());
    return added;
}

const Pb::Game::PortalEventState* Player::TryGetPortalEventState(const PortalEventDataId& event) const { return Find(state, event).get(); }

// Unlocking again starts the event over, with a new time and all its entries available.
void Player::UnlockPortalEvent(const PortalEventDataId& event) {
    auto& portal = PortalEvent(event);
    portal.Unlocked = true;
    portal.UnlockTimeStamp = CreateTimestamp(Now());
    portal.TimesEntered = 0;
}
void Player::LockPortalEvent(const PortalEventDataId& event) {
    // The record and its entry count stay; only the flag changes. An event without a record gets
    // none.
    if (auto portal = Find(state, event)) portal->Unlocked = false;
}

// The last entry locks it.
void Player::IncrementPortalEventEntries(const PortalEventDataId& event) {
    auto portal = Find(state, event);
    if (!portal) {
        EngineLog.Error("Can't enter portal event when it's not unlocked!");
        return;
    }
    portal->TimesEntered++;
    // The count is raised first and then compared. With 3 Entries, the first and second leave the
    // event unlocked, and the third gives 3 < 3, which locks it.
    portal->Unlocked = portal->TimesEntered < conf.portalEvents.At(event).Entries;
}

void Player::SetPortalEventTimestamp(const PortalEventDataId& event) { PortalEvent(event).UnlockTimeStamp = CreateTimestamp(Now()); }
// Adds a record for an unknown event, as GetPortalKeyTimestamp does for a key.
int64_t Player::GetPortalEventTimestamp(const PortalEventDataId& event) { return TimeOf(PortalEvent(event).UnlockTimeStamp); }

// --- entries of timed events ---

static auto Find(const Pb::Game::PlayerState& state, const EventDataId& event) {
    return FindRecord(state.EventEntryStates, &Pb::Game::EventEntryState::EventId, event);
}

int32_t Player::EventEntryCount(const EventDataId& event) const {
    return ValueOf(Find(state, event), &Pb::Game::EventEntryState::TimesEntered);
}
int32_t Player::EventEntriesBought(const EventDataId& event) const {
    return ValueOf(Find(state, event), &Pb::Game::EventEntryState::EntriesBought);
}
void Player::IncrementEventEntries(const EventDataId& event) {
    // The first entry creates the record, so an event needs no setup before it is counted. Bought
    // entries are kept in the same record.
    FindOrAddRecord(state.EventEntryStates, &Pb::Game::EventEntryState::EventId, event).TimesEntered++;
}
void Player::IncrementEventEntriesBought(const EventDataId& event) {
    FindOrAddRecord(state.EventEntryStates, &Pb::Game::EventEntryState::EventId, event).EntriesBought++;
}
// Drops used and bought entries of all events together. The time of the reset isn't touched, so
// the caller has to set it with SetEventEntriesLastReset.
void Player::ResetEventEntries() { state.EventEntryStates.clear(); }
int64_t Player::GetEventEntriesLastReset() const { return TimeOf(state.EventEntriesLastReset); }
void Player::SetEventEntriesLastReset(int64_t time) { state.EventEntriesLastReset = CreateTimestamp(time); }

// --- guild boss ---

bool Player::IsGuildBossMilestoneRewardClaimed(const GuildBossEventDataId& event, int32_t reward) const {
    // The first record of an event is enough to decide this: marking fills the earliest record
    // that lacks the reward, so later records hold only repeats.
    auto claimed = ValueOf(FindRecord(state.GuildBossClaimedMilestoneRewards, &Pb::Game::GuildBossClaimedRewards::GuildBossEventId, event),
                           &Pb::Game::GuildBossClaimedRewards::GuildBossRewardsClaimed);
    return std::ranges::find(claimed, reward) != claimed.end();
}

// A reward that is marked again gets a record of its own.
void Player::MarkGuildBossMilestoneRewardClaimed(const GuildBossEventDataId& event, int32_t reward) {
    auto& records = state.GuildBossClaimedMilestoneRewards;
    // Looks for the earliest record of the event that doesn't have the reward yet. Marking 2 twice
    // puts it into a first record and then into a second; marking 3 after that goes into the first
    // again.
    auto open = std::ranges::find_if(records, [&](auto& record) {
        return record->GuildBossEventId.Get() == event.StringValue() &&
               std::ranges::find(record->GuildBossRewardsClaimed, reward) == record->GuildBossRewardsClaimed.end();
    });
    auto& record = open != records.end() ? **open : AddRecord(records, &Pb::Game::GuildBossClaimedRewards::GuildBossEventId, event);
    record.GuildBossRewardsClaimed.push_back(reward);
}

int32_t Player::GetGuildBossReinforcementsUsed() const { return int32_t(state.GuildBossUsedReinforcementIds.size()); }
bool Player::IsGuildReinforcementUsed(const PlayerId& member) const { return ContainsId(state.GuildBossUsedReinforcementIds, member); }
void Player::MarkGuildReinforcementUsed(const PlayerId& member) {
    // A member is listed once, because GetGuildBossReinforcementsUsed is simply the length of this
    // list and a duplicate would raise it.
    if (IsGuildReinforcementUsed(member)) return;
    EngineLog.Debug("Using Guild Reinforcement: {0}", member);
    state.GuildBossUsedReinforcementIds.push_back(member.StringValue());
}
void Player::ReleaseGuildReinforcements() { state.GuildBossUsedReinforcementIds.clear(); }

int64_t Player::GetGuildBossAppearTimestamp() const { return TimeOf(state.GuildBossAppearTimestamp); }
void Player::SetGuildBossAppearTimestamp() { state.GuildBossAppearTimestamp = CreateTimestamp(Now()); }

bool Player::GuildBossEventStarted(const GuildBossEventDataId& event) const { return ContainsId(state.GuildBossEventsStarted, event); }
// Appends without a check, so an event started twice is listed twice; GuildBossEventStarted gives
// the same answer either way.
void Player::StartGuildBossEvent(const GuildBossEventDataId& event) { state.GuildBossEventsStarted.push_back(event.StringValue()); }

// --- follows ---

std::vector<PlayerId> Player::FollowedPlayers() const { return {state.FollowedPlayers.begin(), state.FollowedPlayers.end()}; }
bool Player::IsFollowingPlayer(const PlayerId& player) const { return ContainsId(state.FollowedPlayers, player); }
void Player::FollowPlayer(const PlayerId& player) { state.FollowedPlayers.push_back(player.StringValue()); }
// Removes every entry of the player, so one call is enough even if FollowPlayer added the id more
// than once.
void Player::UnfollowPlayer(const PlayerId& player) { std::erase(state.FollowedPlayers, player.StringValue()); }

}
