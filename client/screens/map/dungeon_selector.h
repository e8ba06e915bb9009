#pragma once

#include "client/screens/client_base.h"
#include "core/routine.h"
#include "engine/foundation/ids.h"

namespace Qor::Client {

// The dungeons of an area, at one difficulty.
class DungeonSelector : public ClientBase {
public:
    explicit DungeonSelector(MetaClient& client);
    ~DungeonSelector() override;

    void Open(const Engine::AreaDataId& area, bool anew);
    void Close();
    void SelectDungeon(const Engine::DungeonId& dungeon);
    void SelectDungeon(const Engine::DungeonId& dungeon, Platform::Object& row);         // or deselects the selected one
    void BringIntoView(const Engine::DungeonId& dungeon);
    void SelectDifficulty(Engine::DungeonDifficulty difficulty);
    // A new row, also for other lists; the list that takes it wires the buttons.
    Platform::Object& InstantiateDungeonLayout(const Engine::Dungeon& dungeon, bool allowSimulations);
private:
    struct Row;
    struct Parts;
    void Fill(const Engine::AreaData& area);
    void ShowIllustration(const Engine::AreaData& area);
    void ShowRunes(const std::vector<Engine::DungeonId>& dungeons, const std::vector<int32_t>& qualityChances);
    void ShowRow(Row& row, const Engine::Dungeon& dungeon, bool allowSimulations);
    void RefreshRows();                                                     // their dungeons may have changed
    void MarkSelected();
    int32_t PlaceOf(const Engine::DungeonId& dungeon) const;                // in the list
    Routine ShowWhole(Engine::DungeonId dungeon);
    void StartDungeon(const Engine::DungeonId& dungeon);
    void Simulate(const Engine::DungeonId& dungeon);
    const std::unique_ptr<Parts> parts;
};

}
