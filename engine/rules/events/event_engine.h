#pragma once

#include "engine/foundation/clock.h"
#include "engine/game/rule_engine.h"

#include <functional>

namespace Qor::Engine {

// Timed events with limited entries, and portal events that open with keys.
class EventEngine : public RuleEngine {
public:
    explicit EventEngine(Engine::Metagame& metagame);

    bool EventsUnlocked() const;
    std::vector<EventDataId> GetActiveEvents() const;
    std::vector<PortalEventDataId> GetActivePortalKeyEvents() const;
    DateRange GetEventRange(const EventDataId& event) const;
    EventDataId GetDungeonEventId(const DungeonId& dungeon) const;          // the first active one that holds it, or the empty id
    bool HasEnoughEventEntries(const DungeonId& dungeon) const;
    std::optional<int32_t> CanBuyExtraEntry(const DungeonId& dungeon) const;        // its price in gems
    std::optional<int32_t> CanBuyExtraEntry(const EventDataId& event) const;
    int32_t EventExtraEntryGemCost(const EventDataId& event) const;         // NoPrice when it sells none
    int32_t EventExtraEntryGemCost(const DungeonId& dungeon) const;
    static constexpr int32_t NoPrice = 1000;
    void IncrementEventDungeonEntries(const DungeonId& dungeon);
    void IncrementEventEntriesBought(const DungeonId& dungeon);
    bool IsEventDungeon(const DungeonId& dungeon) const;                    // of an event or a portal event
    std::optional<PortalEventDataId> IsPortalKeyDungeon(const DungeonId& dungeon) const;
    bool IsActiveEventDungeon(const DungeonId& dungeon) const;
    void RefreshEventDungeonLocks();
    int64_t SecondsUntilEventEntryRefresh() const;
    void TryRefreshEventEntries();
    std::string GetEventCalendarImage(int32_t dayIndex) const;              // empty after the last one

    // --- portals (portal_events.cpp) ---
    std::string PortalEventDescription(const PortalEventData& event) const; // tells of an event in which more monsters join
    void UnlockPortalEvents();
    std::vector<PortalKeyDataId> GetActivePortalKeys() const;
    bool IsPortalEventUnlocked(const PortalEventDataId& event) const;
    int32_t PortalEventEntryCount(const PortalEventDataId& event) const;
    int32_t PortalEventSecondsUnlocked(const PortalEventDataId& event) const;
    bool TryUnlockPortalEvent(const PortalEventDataId& event, std::function<void()> callback, bool confirmed = false);
    void LockPortalEvent(const PortalEventDataId& event);
    bool HasUnclaimedPortalKeys() const;
    int32_t SecondsUntilPortalKey(const PortalKeyDataId& key) const;
    void ClaimPortalKeys(const PortalKeyDataId& key);
private:
    void UnlockPortalEvent(const PortalEventData& event);
    const EventData* FindActiveEvent(const DungeonId& dungeon, bool onlyLimited = false) const;        // the first that holds it, or null
    const PortalEventData* FindLimitedPortalEvent(const DungeonId& dungeon) const;
    void UpdateNextRefreshTime();
    bool RefreshDungeonLock(const DungeonId& dungeon, int32_t unlockRank);  // whether anything changed

    int64_t nextEventEntryRefreshTime = 0;
};

}
