/*
 * Runs the life of portal events: keys are collected over time, spent to open an event, and the
 * event is locked again later. Opening goes through TryUnlockPortalEvent, which checks, asks the
 * player and then calls itself with his consent, after which UnlockPortalEvent takes the keys.
 * Times are held twice, in the player's state and in the timers of the game, and both have to move
 * together. Each change is made after a snapshot, which is then sent along with the message.
 */
#include "engine/config/config.h"
#include "engine/config/event_data.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/messages/game_events.h"
#include "engine/player/player.h"
#include "engine/player/records.h"
#include "engine/rules/events/config_event_engine.h"
#include "engine/rules/events/event_engine.h"
#include "protocol/messages.h"

#include <algorithm>
#include <limits>

// Portal events open with keys, for some time or some runs. A new key is made whenever the last one has been collected.
namespace Qor::Engine {

using namespace Pb::Messages;

void EventEngine::UnlockPortalEvents() {
    auto before = player.StateBefore();
    player.UnlockPortalEvents();
    // Every key with a timer starts its waiting time now, but a first key to collect is given
    // below for active events alone.
    for (auto& [key, timer] : game.PortalKeyTimers) {
        player.SetPortalKeyTimestamp(key);
        timer.Reset(true);
    }
    for (auto& key : GetActivePortalKeys()) player.SetUnclaimedPortalKeys(key, 1);
    SendChange(std::move(before), C2S_PortalEventsUnlock{.Time = Now()});
}

// --- events ---

std::string EventEngine::PortalEventDescription(const PortalEventData& event) const {
    bool bonusDrop = metagame.ConfigEventEngine->GetActiveKeyPortalBonusDropEvent() != nullptr;
    // The id fills the placeholder: an event "x" gives portalEvent.x.desc, or
    // portalEvent.x.bonusDrop.desc while the bonus runs.
    return GetLocalization(Format(bonusDrop ? "portalEvent.{0}.bonusDrop.desc" : "portalEvent.{0}.desc", event.Id));
}

bool EventEngine::IsPortalEventUnlocked(const PortalEventDataId& event) const {
    auto* state = player.TryGetPortalEventState(event);
    // An event without a state has not been opened yet and counts as locked.
    return state && state->Unlocked;
}

int32_t EventEngine::PortalEventEntryCount(const PortalEventDataId& event) const {
    auto* state = player.TryGetPortalEventState(event);
    return state ? int32_t(state->TimesEntered) : 0;
}

int32_t EventEngine::PortalEventSecondsUnlocked(const PortalEventDataId& event) const {
    auto* timer = game.PortalEventTimers.Find(event);
    // Without a timer the answer is 0, the same as for an event whose time is up.
    return timer ? int32_t(timer->TimeUntilTarget()) : 0;
}

// True means that the event was opened or that the question was posted. In the second case the
// callback has not run yet, and it never does if the player declines.
bool EventEngine::TryUnlockPortalEvent(const PortalEventDataId& event, std::function<void()> callback, bool confirmed) {
    auto& data = conf.portalEvents.At(event);
    int32_t keys = player.GetPortalKeyCount(data.KeyId);
    if (keys < data.KeysRequired) {
        auto name = Format(conf.portalKeys.At(data.KeyId).Name(), data.KeysRequired);           // it goes with the number
        Refuse("Portal.NotEnoughKeys", {Format("{0} {1}", data.KeysRequired, name), keys});
        return false;
    }
    // Refused without a message. The key record must exist because UnlockPortalEvent changes it
    // without asking, and an event that requires 0 keys gets past the count above even without
    // one.
    if (IsPortalEventUnlocked(event) || !player.TryGetPortalKeyState(data.KeyId)) return false;
    // The rank of the first dungeon stands for the whole event; without ranks any level will do.
    int32_t unlockRank = data.DungeonUnlockRanks.empty() ? 0 : data.DungeonUnlockRanks.front();
    if (player.Level() < unlockRank) {
        Refuse("Portal.TooLowRank", {unlockRank, player.Level()});
        return false;
    }
    if (confirmed) {
        UnlockPortalEvent(data);
        callback();
        return true;
    }
    // An event with an open time is offered by that time, one without by its number of runs.
    auto question = data.TimeOpen > 0 ? Info("Portal.UnlockConfirmation", {data.TimeOpen, data.KeysRequired})
                                      : Info("Portal.UnlockConfirmation.Entries", {data.Entries, data.KeysRequired});
    // Consent runs all checks again, since keys may have been spent while the question was open.
    // The event id is copied into the closure, as the caller's reference may be gone by then.
    question->Calls = {[this, event, callback = std::move(callback)] { TryUnlockPortalEvent(event, callback, true); }};
    Post(question);
    return true;
}

void EventEngine::UnlockPortalEvent(const PortalEventData& event) {
    auto before = player.StateBefore();
    {
        auto scope = callbacks.UseTrackingInstance(TrackingInstance::unlock_portal_event);
        auto keys = FindRecord(player.MutableState().PortalKeyStates, &Pb::Game::PortalKeyState::PortalKeyId, event.KeyId);
        // Taken before tracking, which reports the remainder: of 5 keys with 3 required, it tells
        // of 3 spent and 2 left.
        keys->Count -= event.KeysRequired;
        callbacks.Metrics().TrackEconSink(
            Currency::PortalKeys(event.KeyId), event.KeysRequired, keys->Count,
            {TrackingSource::portal_events, "unlock_portal_event", event.Id.StringValue(), TargetCategory::portal_event});
    }
    player.UnlockPortalEvent(event.Id);
    SendChange(std::move(before), C2S_PortalEventUnlocked{.PortalEventDataId = event.Id.StringValue(), .Time = Now()});
    game.PortalEventTimers.At(event.Id).Reset(true);
}

void EventEngine::LockPortalEvent(const PortalEventDataId& event) {
    auto before = player.StateBefore();
    player.LockPortalEvent(event);
    SendChange(std::move(before), C2S_PortalEventLocked{.PortalEventDataId = event.StringValue()});
    // Posted last, so that a listener finds the event already locked.
    auto locked = std::make_shared<PortalEventLockedEvent>();
    locked->PortalEventDataId = event;
    Post(locked);
}

// --- keys ---

std::vector<PortalKeyDataId> EventEngine::GetActivePortalKeys() const {
    std::vector<PortalKeyDataId> keys;
    for (auto& event : GetActivePortalKeyEvents()) {
        auto& key = conf.portalEvents.At(event).KeyId;
        // Events may share a key, and it is listed once, at its first event: keys a, b, a give a,
        // b.
        if (std::ranges::find(keys, key) == keys.end()) keys.push_back(key);
    }
    return keys;
}

bool EventEngine::HasUnclaimedPortalKeys() const {
    return std::ranges::any_of(GetActivePortalKeys(), [&](auto& key) { return player.GetPortalKeyUnclaimedCount(key) > 0; });
}

int32_t EventEngine::SecondsUntilPortalKey(const PortalKeyDataId& key) const {
    auto* timer = game.PortalKeyTimers.Find(key);
    // A key without a timer is as good as never due, so it gets the largest number and not 0,
    // which would mean now.
    return timer ? int32_t(timer->TimeUntilTarget()) : std::numeric_limits<int32_t>::max();
}

// Also without a key to collect: the time to the next one begins anew.
void EventEngine::ClaimPortalKeys(const PortalKeyDataId& key) {
    auto before = player.StateBefore();
    player.ClaimPortalKeys(key);
    // Timestamp and timer restart together, as in UnlockPortalEvents, or the saved and the shown
    // waiting time would differ.
    player.SetPortalKeyTimestamp(key);
    game.PortalKeyTimers.At(key).Reset(true);
    SendChange(std::move(before), C2S_PortalKeysClaimed{.PortalKeyDataId = key.StringValue(), .Time = Now()});
}

}
