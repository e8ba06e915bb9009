/*
 * Registers the components of the battle and its dungeons under text names, so that layouts and
 * clips can refer to them without knowing the classes. Add gives a class its name, Call makes a
 * method callable by name, and Field does the same for a value. The compiler checks the members
 * but not the strings, so a changed name has to be changed wherever it is written as text.
 */
#include "client/battle/battle_types.h"

#include "client/battle/ability_menu.h"
#include "client/battle/battle_chat.h"
#include "client/battle/battle_hero.h"
#include "client/battle/battle_monster.h"
#include "client/battle/battle_screen_view.h"
#include "client/battle/effect_scripts.h"
#include "client/battle/field_rewards.h"
#include "client/battle/game_card.h"
#include "client/battle/loot_counters.h"
#include "client/dungeon/camera_shake.h"
#include "client/dungeon/dungeon.h"
#include "client/dungeon/dungeon_tester.h"

namespace Qor::Client {

void RegisterBattleTypes(Platform::Types& t) {
    t.Add<GameCard>("GameCard").Call("TurnValue", &GameCard::TurnValue);
    t.Add<BattleHero>("BattleHero");
    // These methods are meant for clips. The death cues in MonsterView spell out
    // "BattleMonster.TriggerDeath", type name and method name joined by a dot; if either changes
    // here alone, the callback given to Die is no longer reached.
    t.Add<BattleMonster>("BattleMonster")
        .Call("PrepareAttack", &BattleMonster::PrepareAttack)
        .Call("TriggerDeath", &BattleMonster::TriggerDeath)
        .Call("Quake", &BattleMonster::Quake);
    // The second type names the base class, as for EventProgressBar below.
    t.Add<BattleMonsterTouchArea, Platform::Button>("BattleMonsterTouchArea");
    t.Add<FlyingEffect>("FlyingEffect");
    t.Add<ShieldBar>("ShieldBar");
    // The registered name starts with a capital while the class doesn't, so a search for one
    // spelling misses the other. The same holds for RandomRot.
    t.Add<rangedAttackArrowScript>("RangedAttackArrowScript");
    t.Add<randomRot>("RandomRot")
        .Field("Xmin", &randomRot::Xmin)
        .Field("Xmax", &randomRot::Xmax)
        .Field("Ymin", &randomRot::Ymin)
        .Field("Ymax", &randomRot::Ymax)
        .Field("Zmin", &randomRot::Zmin)
        .Field("Zmax", &randomRot::Zmax);
    t.Add<HitEffectScreen>("HitEffectScreen").Field("HitScreen", &HitEffectScreen::HitScreen);
    t.Add<AbilityCharge>("AbilityCharge");
    t.Add<StatusRow>("StatusRow");
    t.Add<EventProgressBar, ProgressBar>("EventProgressBar");
    t.Add<CameraShake>("CameraShake").Call("Shake", &CameraShake::Shake);
    // The curves go through Set functions, but their registered names leave out the "Set", as do
    // those of Node below.
    t.Add<BezierCamera>("BezierCamera")
        .Field("GlobalCameraSpeed", &BezierCamera::GlobalCameraSpeed)
        .Field("StartDistance", &BezierCamera::StartDistance)
        .Field("StopDistance", &BezierCamera::StopDistance)
        .Field("AccelerationCurve", &BezierCamera::SetAccelerationCurve)
        .Field("DecelerationCurve", &BezierCamera::SetDecelerationCurve);
    t.Add<Node>("Node")
        .Field("Position", &Node::SetPosition)
        .Field("ForwardTangent", &Node::SetForwardTangent)
        .Field("Speed", &Node::Speed);
    t.Add<DungeonTester>("DungeonTester")
        .Call("Jump", &DungeonTester::Jump)
        .Call("Stop", &DungeonTester::Stop)
        .Call("PassRooms", &DungeonTester::PassRooms)
        .Call("Close", &DungeonTester::Close);
    t.Add<AnimatorNodeEvent>("AnimatorNodeEvent")
        .Field("Node", &AnimatorNodeEvent::Node)
        .Field("triggerName", &AnimatorNodeEvent::triggerName);
}

}
