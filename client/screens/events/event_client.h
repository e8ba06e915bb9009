#pragma once

#include "client/screens/client_base.h"
#include "engine/foundation/ids.h"

namespace Qor::Client {

// What goes on this week, the events and portals that are open now, and the dungeons of one of them.
class EventClient : public ClientBase {
public:
    explicit EventClient(MetaClient& client);
    ~EventClient() override;

    void RefreshEventList();                                                // only while it is seen: that counts as viewed
    void RefreshDungeonPanel();                                             // redraws the open event's dungeons and entries
    void RefreshTimers() override;
    void AddGuildBoss(const Engine::GuildBossEventDataId& id);              // as a row of the list
    bool CheckTimerChestFreeSlots(const Engine::DungeonId& dungeon);        // false: the player is asked, and goes on from there
    bool CheckHeroCollectionFreeSlots(const Engine::DungeonId& dungeon);
    int32_t GetDungeonUnlockRank(const Engine::Dungeon& dungeon) const;     // the first level with enough energy for it, or -1
private:
    struct Row;
    struct Parts;
    int32_t Today() const;                                                  // of the week, from 0
    void ShowCalendar();
    std::string CalendarInfo(int32_t day) const;
    Row& AddRow(const std::string& templateId, const std::string& name, const std::string& description, const std::vector<Engine::DungeonId>& dungeons);
    void AddEvent(const Engine::EventDataId& id);
    void AddPortal(const Engine::PortalEventDataId& id);
    bool ShowTime(Row& row) const;                                          // false: it is over
    bool IsOpenOver() const;
    void Open(const Engine::EventDataId& event, const Engine::PortalEventDataId& portal);
    int32_t CountNews() const;
    void ClosePanel();
    void ShowTimeLeft();                                                    // of the open event or portal
    void ShowEntries(int32_t all);
    int32_t EntriesLeft() const;                                            // of the open event or portal
    void ShowDungeons(const std::vector<Engine::DungeonId>& dungeons, const std::vector<int32_t>& ranks, bool allowSimulations);
    void Enter(const Engine::DungeonId& dungeon);
    void ChooseParty(const Engine::DungeonId& dungeon);
    void Simulate(const Engine::DungeonId& dungeon);
    bool HasEntriesOrAsks(const Engine::DungeonId& dungeon, bool simulation);

    const std::unique_ptr<Parts> parts;
    Engine::EventDataId openEvent;
    Engine::PortalEventDataId openPortal;
    Engine::DungeonId selected;
    int32_t shownDay = 0, shownEntries = 0;
};

}
