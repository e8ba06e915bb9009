/*
 * Settles a monster's death once its health is gone: achievements, capture and reward, then
 * statuses, a last ability and the child it leaves behind. CheckDeath runs these steps in order
 * and gathers their results in one MonsterDiedEvent. The curse and the kind of death, by status
 * damage or not, decide whether the ability and the child may still come.
 */
#include "core/log.h"
#include "engine/battle/battle_engine.h"
#include "engine/battle/battle_monster.h"
#include "engine/battle/room.h"
#include "engine/battle/units.h"
#include "engine/config/config.h"
#include "engine/config/monster_data.h"
#include "engine/game/metagame.h"
#include "engine/rules/events/achievement_engine.h"

#include <algorithm>

namespace Qor::Engine {

using enum MonsterAbilityFlags;

std::shared_ptr<MonsterDiedEvent> BattleMonster::CheckDeath() {
    if (IsAlive() || HasDied) return nullptr;
    // Set before the rest, so a second call returns null and the check for the last monster below
    // can count this one.
    HasDied = true;
    auto died = About<MonsterDiedEvent>(Id);
    auto& achievements = *battle.Metagame.AchievementEngine;
    for (auto& achievement : MonsterData->AchievementIds) achievements.Progress(achievement, 1, TrackingSource::battle, "monster_defeated");
    // Capture and reward are given noise, while the choice of the death ability uses random.
    died->Captured = battle.TryCaptureHero(*MonsterData, Index, noise) != nullptr;
    auto reward = battle.AddReward(*MonsterData, noise);
    died->RewardType = reward.Type;
    died->DungeonRewards = std::move(reward.Rewards);
    if (!battle.IsGuildBossDungeon()) CountKill();

    // Must be read before the next step removes the statuses, the curse among them.
    bool wasCursed = Has(ActorStatus::Cursed);
    if (auto statuses = State().GetActorStatus(Id); statuses != ActorStatus::None) died->MonsterStatusChangeEvent = RemoveStatus(statuses);
    if (!wasCursed)
        if (auto* ability = ChooseDeathAbility()) died->MonsterUseSpecialAbilityEvent = ActivateAbility(*ability);
    LeaveChild(wasCursed, *died);

    auto& room = *battle.Room();
    if (room.LiveMonsterObjects().empty() && HasAbility(SpawnAlly))         // nobody is left to call those who wait
        for (auto& aborted : room.AbortUnsummonedMonsters()) died->MonsterChildAbortedEvents.push_back(std::move(aborted));
    // A monster without health whose own CheckDeath is still to come keeps this false. If two fall
    // to one blow, the first event says false and the second true.
    died->WasLastMonsterInDungeon = battle.CurrentRoomIndex >= battle.NumRoomsInDungeon() &&
                                    std::ranges::all_of(Side(), [](auto* monster) { return !monster->IsAlive() && monster->HasDied; });
    died->TotalPvPPoints = battle.DungeonRewards->PvPPoints;
    // Must match the EventId that Damaged gives, so that the death refers to the damage event.
    died->PrerequisiteEventIds = {Format("{0}.Damaged", Id)};
    return died;
}

// Only the first element counts, but every trait does. A monster with an element and two traits
// makes 3 counts, or 6 in a PvP dungeon.
void BattleMonster::CountKill() const {
    auto count = [&](const std::string& family) {
        battle.Metagame.AchievementEngine->ProgressAllValid(family, 1, TrackingSource::battle, "monster_defeated");
    };
    if (!MonsterData->Elements.empty()) count(Format("KillElement{0}", MonsterData->Elements[0]));
    for (Traits trait : GetFlags(MonsterData->Traits)) {
        count(Format("KillTrait{0}", trait));
        if (battle.IsPvPDungeon()) count(Format("KillPvPTrait{0}", trait));
    }
    if (battle.IsPvPDungeon() && !MonsterData->Elements.empty()) count(Format("KillPvPElement{0}", MonsterData->Elements[0]));
}

// A single ability must carry all the flags; two that have them between them do not count. Unknown
// ids are passed over.
bool BattleMonster::HasAbility(MonsterAbilityFlags flags) const {
    return std::ranges::any_of(MonsterData->Ability, [&](auto& id) {
        auto* ability = battle.Conf.abilities.Find(id);
        return ability && HasAll(ability->MonsterFlags, flags);
    });
}

// Each that fits is chosen with the same chance.
const AbilityData* BattleMonster::ChooseDeathAbility() {
    const AbilityData* chosen = nullptr;
    int32_t count = 0;
    for (auto& id : MonsterData->Ability) {
        auto* ability = battle.Conf.abilities.Find(id);
        if (!ability) {
            EngineLog.Error("Invalid ability {0} (monster={1})", id, MonsterData->Id);
            continue;
        }
        auto flags = ability->MonsterFlags;
        // Abilities that spawn a child are left to LeaveChild.
        if (!HasAny(flags, ActivateAtDeath) || HasAny(flags, SpawnChild) || (HasAny(flags, SkipOnStateDamage) && WasKilledWithStateDamage())) continue;
        // The first fit is taken with a chance of 1 in 1, the second replaces it with 1 in 2, the
        // third with 1 in 3. With three fits the first stays with 1/2 * 2/3 = 1/3. So count may
        // grow only for abilities that passed the test above.
        if (random.Next().WithChanceOf(1, ++count)) chosen = ability;
    }
    return chosen;
}

void BattleMonster::LeaveChild(bool wasCursed, MonsterDiedEvent& died) {
    auto& room = *battle.Room();
    auto child = room.GetMonsterChild(Id);
    if (child.IsEmpty()) return;
    bool isPrevented = wasCursed || (WasKilledWithStateDamage() && HasAbility(ActivateAtDeath | SkipOnStateDamage | SpawnChild));
    if (!isPrevented) {
        died.MonsterChildSpawnedEvent = SpawnChildMonster(child);
        room.TryGetMonster(child)->SetSpawned();
        return;
    }
    // Follows the chain until an empty id. Aborted children are marked as spawned too, just like
    // the one that does come.
    for (; !child.IsEmpty(); child = room.GetMonsterChild(child)) {         // nor will the child's children come
        died.MonsterChildAbortedEvents.push_back(AbortChildMonster(child));
        room.TryGetMonster(child)->SetSpawned();
    }
}

}
