#include "engine/battle/battle_engine.h"
#include "engine/battle/battle_monster.h"
#include "engine/battle/room.h"
#include "engine/battle/units.h"
#include "engine/messages/battle_events.h"

#include <algorithm>

namespace Qor::Engine {

// Who would come next from a slot: its first member that has not been on the field, once none of them is.
BattleMonsterId Room::NextSummonable(const std::vector<BattleMonsterId>& summonList) const {
    BattleMonsterId next;
    for (auto& id : summonList) {
        auto& monster = *monsters.At(id);
        if (!monster.IsAlive()) continue;
        if (monster.HasSpawned()) return BattleMonsterId();
        if (next.IsEmpty()) next = id;
    }
    return next;
}

BattleMonsterId Room::FindSummonableMonster() {
    BattleMonsterId found;
    int32_t candidates = 0;
    for (auto& summonList : summonLists) {
        auto next = NextSummonable(summonList);
        if (!next.IsEmpty() && random.Next().WithChanceOf(1, ++candidates)) found = next;       // each slot with equal chance
    }
    return found;
}

bool Room::CanSummonMonster() const {
    return std::ranges::any_of(summonLists, [&](auto& summonList) { return !NextSummonable(summonList).IsEmpty(); });
}

// The children of those who have fallen, but whose turn to die comes later in the same stand.
std::vector<BattleMonsterId> Room::ExpectedChildren() const {
    std::vector<BattleMonsterId> expected;
    for (auto& [id, monster] : monsters)
        if (monster->HasSpawned() && !monster->HasDied)
            for (auto child = GetMonsterChild(id); !child.IsEmpty(); child = GetMonsterChild(child)) expected.push_back(child);
    return expected;
}

SharedList<MonsterDiedEvent> Room::AbortUnsummonedMonsters() {
    SharedList<MonsterDiedEvent> aborted;
    auto expected = ExpectedChildren();
    for (auto& [id, monster] : monsters) {
        if (monster->HasSpawned() || std::ranges::count(expected, id) > 0) continue;
        monster->HasDied = true;
        monster->SetHealth(0);
        monster->SetSpawned();
        auto died = About<MonsterDiedEvent>(id);
        died->IsUnspawned = true;
        died->TotalPvPPoints = battle.DungeonRewards->PvPPoints;
        aborted.push_back(std::move(died));
    }
    return aborted;
}

std::vector<BattleMonsterId> Room::GetSummonableMonstersBehind(const BattleMonsterId& monster) const {
    for (auto& summonList : summonLists)
        if (!summonList.empty() && summonList[0] == monster) return {summonList.begin() + 1, summonList.end()};
    return {};
}

}
