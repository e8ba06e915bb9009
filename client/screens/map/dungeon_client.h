#pragma once

#include "client/screens/client_base.h"
#include "core/routine.h"
#include "engine/foundation/ids.h"

namespace Qor::Client {

// What is selected on the map.
class DungeonClient : public ClientBase {
public:
    explicit DungeonClient(MetaClient& meta);
    ~DungeonClient() override;
    static void RegisterTypes(Platform::Types& types);

    Engine::DungeonId SelectedDungeonId;                                    // entered next; empty for none
    Engine::AreaDataId SelectedAreaId;                                      // whose dungeons are listed
    void ResetSelectedDungeon();                                            // empties both
    void SelectNextDungeon();                                               // the player's furthest
    void SelectNextDungeon(const Engine::DungeonId& finished);              // the one that follows
    // waits for an animation with its slide on the map, then goes there
    Routine GoToScreenAfterMapTutorial(Engine::ScreenType screen);
    void MapBackButton();                                                   // the map's own way back
private:
    struct Parts;
    const std::unique_ptr<Parts> parts;
};

}
