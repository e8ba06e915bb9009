/*
 * Finds dungeons and areas by id and hands out plain pointers that are null for an unknown id.
 */
#include "engine/rules/dungeon_engine.h"

#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/game/metagame.h"

namespace Qor::Engine {

// Takes one value from the metagame's Random, which the other engines draw from too.
DungeonEngine::DungeonEngine(Engine::Metagame& metagame) : RuleEngine(metagame), random(metagame.Random.Next()) {}

DungeonEngine::~DungeonEngine() = default;

const DungeonData* DungeonEngine::CurrentDungeon() const {
    return CurrentDungeonId.IsEmpty() ? nullptr : conf.dungeons.Find(CurrentDungeonId);
}

const Dungeon* DungeonEngine::TryGetDungeon(const DungeonId& dungeon) const {
    auto* found = dungeons.Find(dungeon);
    return found ? found->get() : nullptr;
}

// For callers that expect the dungeon to exist: a miss is logged, yet still returns null.
// TryGetDungeon stays silent.
const Dungeon* DungeonEngine::GetDungeon(const DungeonId& dungeon) const {
    auto* found = TryGetDungeon(dungeon);
    if (!found) EngineLog.Error("Couldn't find dungeon '{0}'!", dungeon);
    return found;
}

const Area* DungeonEngine::GetArea(const AreaDataId& area) const {
    auto* found = areas.Find(area);
    return found ? found->get() : nullptr;
}

}
