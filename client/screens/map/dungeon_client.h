#pragma once

#include "client/screens/client_base.h"
#include "core/routine.h"
#include "engine/foundation/ids.h"

namespace Qor::Client {

// What is selected on the map, and the map's own ways.
class DungeonClient : public ClientBase {
public:
    explicit DungeonClient(MetaClient& client);
    ~DungeonClient() override;

    Engine::DungeonId SelectedDungeonId;                                    // with its monsters in view; empty for none
    Engine::AreaDataId SelectedAreaId;                                      // whose dungeons are listed
    Engine::AreaDataId LastSelectedAreaId;                                  // whose dungeons were listed last
    Engine::DungeonDifficulty Difficulty = Engine::DungeonDifficulty::Normal;
    bool ShowingMapTutorial = false;                                        // an animation with its slide runs on the map

    void ResetSelectedDungeon();                                            // empties both
    void SelectNextDungeon();                                               // the player's furthest
    void SelectNextDungeon(const Engine::DungeonId& finished);              // the one that follows
    void OpenLastSelected();                                                // nothing, or for who has just begun the first area
    Engine::DungeonId GetDungeonIdFromHash(int32_t hash) const;             // empty for an unknown one
    Routine GoToScreenAfterMapTutorial(Engine::ScreenType screen);          // waits for such an animation, then goes there
    void OpenMap();                                                         // with what is selected, also when it is there already
    void MapBackButton();
    void SetBackAction(Action action);                                      // what the map's back button does until the map is left
    void ShowPanel(bool isOpen);                                            // an area's dungeons lie over the map
private:
    struct Parts;
    const std::unique_ptr<Parts> parts;
    Action back;
};

}
