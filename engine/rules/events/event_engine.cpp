/*
 * Decides which timed and portal events run, whether their dungeons have entries left, what an
 * extra entry costs and when the counts start again. Lookups begin with a dungeon id and search
 * the config: timed events run by their dates, portal events by their Active flag. The counts live
 * in the player's state. The refreshing methods take a snapshot of that state before they change
 * it and send it with their message, while the counting methods send nothing themselves. The next
 * refresh time is derived from the player's last reset and must be computed again whenever that
 * changes.
 */
#include "engine/rules/events/event_engine.h"

#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/event_data.h"
#include "engine/config/globals.h"
#include "engine/config/tutorial_data.h"
#include "engine/foundation/arithmetic.h"
#include "engine/game/metagame.h"
#include "engine/player/player.h"
#include "engine/player/records.h"
#include "engine/rules/map/dungeon_engine.h"
#include "protocol/messages.h"

#include <algorithm>

namespace Qor::Engine {

// A template because timed and portal events are separate types that both list their DungeonIds.
template<class Data>
static bool Holds(const Data& event, const DungeonId& dungeon) {
    return std::ranges::find(event.DungeonIds, dungeon) != event.DungeonIds.end();
}

EventEngine::EventEngine(Engine::Metagame& metagame) : RuleEngine(metagame) { UpdateNextRefreshTime(); }

// --- which events there are ---

bool EventEngine::EventsUnlocked() const { return player.Level() >= conf.tutorialGlobals->EventsUnlockRank; }

DateRange EventEngine::GetEventRange(const EventDataId& event) const {
    auto& data = conf.events.At(event);
    // An event that lacks either date gets the range 0 to 0, so the present time does not fall
    // into it.
    if (data.StartDate.empty() || data.EndDate.empty()) return DateRange(0, 0);
    return Engine::GetEventRange(data.StartDate, data.EndDate, data.Weekly, clock.Time());
}

std::vector<EventDataId> EventEngine::GetActiveEvents() const {
    std::vector<EventDataId> active;
    for (auto& [id, data] : conf.events)
        if (GetEventRange(id).IsWithinRange(clock.Time())) active.push_back(id);
    return active;
}

std::vector<PortalEventDataId> EventEngine::GetActivePortalKeyEvents() const {
    std::vector<PortalEventDataId> active;
    for (auto& [id, data] : conf.portalEvents)
        if (data.Active) active.push_back(id);
    return active;
}

// The first match in config order wins. Entries of 0 means unlimited, and onlyLimited skips such
// events. The result points into the config and is not owned by the caller.
const EventData* EventEngine::FindActiveEvent(const DungeonId& dungeon, bool onlyLimited) const {
    for (auto& [id, data] : conf.events)
        if (Holds(data, dungeon) && (!onlyLimited || data.Entries > 0) && GetEventRange(id).IsWithinRange(clock.Time())) return &data;
    return nullptr;
}

const PortalEventData* EventEngine::FindLimitedPortalEvent(const DungeonId& dungeon) const {
    for (auto& [id, data] : conf.portalEvents)
        if (data.Active && data.Entries > 0 && Holds(data, dungeon)) return &data;
    return nullptr;
}

EventDataId EventEngine::GetDungeonEventId(const DungeonId& dungeon) const {
    auto* event = FindActiveEvent(dungeon);
    return event ? event->Id : EventDataId();
}

bool EventEngine::IsEventDungeon(const DungeonId& dungeon) const {
    // Dates and the Active flag do not matter here, so a dungeon of a past event still counts. The
    // optional is true as soon as it holds an id.
    return std::ranges::any_of(conf.events, [&](auto& event) { return Holds(event.second, dungeon); }) || IsPortalKeyDungeon(dungeon);
}

std::optional<PortalEventDataId> EventEngine::IsPortalKeyDungeon(const DungeonId& dungeon) const {
    for (auto& [id, data] : conf.portalEvents)
        if (Holds(data, dungeon)) return id;
    return std::nullopt;
}

bool EventEngine::IsActiveEventDungeon(const DungeonId& dungeon) const {
    return FindActiveEvent(dungeon) ||
           std::ranges::any_of(conf.portalEvents, [&](auto& event) { return event.second.Active && Holds(event.second, dungeon); });
}

std::string EventEngine::GetEventCalendarImage(int32_t dayIndex) const {
    auto& images = conf.globals->EventCalendarImages;
    // A negative index becomes a huge size_t and so also gives the empty string.
    return size_t(dayIndex) < images.size() ? images[size_t(dayIndex)] : "";
}

// --- entries ---

bool EventEngine::HasEnoughEventEntries(const DungeonId& dungeon) const {
    // A limited timed event decides alone, and a portal event is asked when there is none. With 3
    // entries and 1 bought, the fourth run is allowed (3 < 4) and the fifth is not (4 < 4). A
    // dungeon without any limit always passes.
    if (auto* event = FindActiveEvent(dungeon, true))
        return player.EventEntryCount(event->Id) < event->Entries + player.EventEntriesBought(event->Id);
    auto* portal = FindLimitedPortalEvent(dungeon);
    return !portal || PortalEventEntryCount(portal->Id) < portal->Entries;
}

std::optional<int32_t> EventEngine::CanBuyExtraEntry(const EventDataId& event) const {
    auto& data = conf.events.At(event);
    // GemEntries caps the purchases: with 2, nothing is for sale after the second. Whether the
    // player has the gems is not checked here.
    if (player.EventEntriesBought(event) >= data.GemEntries || data.GemEntryCosts.empty()) return std::nullopt;
    return EventExtraEntryGemCost(event);
}

std::optional<int32_t> EventEngine::CanBuyExtraEntry(const DungeonId& dungeon) const {
    auto* event = FindActiveEvent(dungeon);
    return event ? CanBuyExtraEntry(event->Id) : std::nullopt;
}

// Each further one costs the next price of the list, then always the last.
int32_t EventEngine::EventExtraEntryGemCost(const EventDataId& event) const {
    // With costs of 50 and 100, the first extra entry costs 50, the second 100 and the third 100
    // again.
    return AtOrLast(conf.events.At(event).GemEntryCosts, player.EventEntriesBought(event), NoPrice);
}

int32_t EventEngine::EventExtraEntryGemCost(const DungeonId& dungeon) const {
    auto* event = FindActiveEvent(dungeon);
    return event ? EventExtraEntryGemCost(event->Id) : NoPrice;
}

void EventEngine::IncrementEventDungeonEntries(const DungeonId& dungeon) {
    // Unlimited events are not counted. The two lookups are independent, so a dungeon in both
    // kinds of event counts for both.
    if (auto* event = FindActiveEvent(dungeon, true)) player.IncrementEventEntries(event->Id);
    if (auto* portal = FindLimitedPortalEvent(dungeon)) player.IncrementPortalEventEntries(portal->Id);
}

void EventEngine::IncrementEventEntriesBought(const DungeonId& dungeon) {
    for (auto& event : GetActiveEvents())
        if (Holds(conf.events.At(event), dungeon)) player.IncrementEventEntriesBought(event);
}

void EventEngine::UpdateNextRefreshTime() {
    int64_t last = player.GetEventEntriesLastReset();
    nextEventEntryRefreshTime = NextGameDay(last, conf.globals->UtcOffset);
    EngineLog.Debug("Next event entry refresh at {0}, last refreshed at {1}", nextEventEntryRefreshTime, last);
}

int64_t EventEngine::SecondsUntilEventEntryRefresh() const { return SecondsUntilRefresh(nextEventEntryRefreshTime, clock.Time()); }

void EventEngine::TryRefreshEventEntries() {
    if (SecondsUntilEventEntryRefresh() > 0) return;
    // Read once, so that the player's record and the message carry the same time.
    int64_t now = clock.Time();
    EngineLog.Debug("Refreshing event entries at {0}", now);
    auto before = player.StateBefore();
    player.SetEventEntriesLastReset(now);
    // Must follow the new reset time, which it reads. Otherwise the old refresh time would stay in
    // the past and each further call would reset the entries again.
    UpdateNextRefreshTime();
    player.ResetEventEntries();
    SendChange(std::move(before), Pb::Messages::C2S_EventEntriesReset{.Time = CreateTimestamp(now)});
}

// --- locks ---

void EventEngine::RefreshEventDungeonLocks() {
    auto before = player.StateBefore();
    bool changed = false;
    auto refresh = [&](auto& event) {
        // A dungeon without a rank of its own gets 0: with three dungeons and the ranks 5 and 10,
        // the third asks for none. The |= evaluates its right side even when changed is already
        // true, so no dungeon is skipped.
        for (size_t i = 0; i < event.DungeonIds.size(); i++)
            changed |= RefreshDungeonLock(event.DungeonIds[i], i < event.DungeonUnlockRanks.size() ? event.DungeonUnlockRanks[i] : 0);
    };
    for (auto& event : GetActiveEvents()) refresh(conf.events.At(event));
    for (auto& event : GetActivePortalKeyEvents()) refresh(conf.portalEvents.At(event));
    if (changed) SendChange(std::move(before), Pb::Messages::C2S_RefreshEventDungeonLocks{.Time = Now()});
}

bool EventEngine::RefreshDungeonLock(const DungeonId& dungeon, int32_t unlockRank) {
    auto& dungeons = *metagame.DungeonEngine;
    auto* found = dungeons.GetDungeon(dungeon);
    if (!found) return false;
    // The rank decides about access alone. A locked dungeon is opened below even when the player's
    // level is too low, and then stays inaccessible until a later refresh finds the level reached.
    dungeons.SetInAccessible(dungeon, player.Level() < unlockRank);
    bool opened = found->State == DungeonState::Locked;
    if (opened) dungeons.SetDungeonState(dungeon, DungeonState::Open);
    // The call stands before opened because || would skip it otherwise, and the player's
    // progression would miss a dungeon that has just been opened.
    return player.SetDungeonProgression(dungeon, found->State, found->InAccessible) || opened;
}

}
