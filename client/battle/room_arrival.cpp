/*
 * Brings the party into a room in one of three ways: walking, entering a fort, or meeting a guild
 * boss. Each of them fills the monster field and selects the music. The first two let the monsters
 * appear only on arrival, through LetMonstersAppear, while the boss appears before the camera sets
 * out. Rooms count from 1 here, but Fill takes them from 0.
 */
#include "client/battle/battle_monster.h"
#include "client/battle/battle_music.h"
#include "client/battle/monster_field.h"
#include "client/battle/progression_meter.h"
#include "client/battle/room_events.h"
#include "client/battle/skill_sounds.h"
#include "client/dungeon/dungeon.h"
#include "client/shell/client_handler.h"
#include "client/visuals/effect_handler.h"
#include "client/visuals/tinters.h"
#include "engine/battle/battle_engine.h"
#include "engine/config/dungeon_data.h"
#include "platform/audio/audio.h"

// How the party comes to a room, and how its monsters appear.
namespace Qor::Client {

using namespace Engine;

Routine RoomEvents::Walk(int32_t room) {
    bool showsWay = room > 1;
    if (showsWay) battle.ProgressionMeter->Announce(room);
    // Runs while the camera is moving and is awaited only on arrival; the monsters must be in the
    // field before LetMonstersAppear goes through them.
    auto filling = battle.MonsterField->Fill(room - 1);
    co_yield Nothing;
    battle.BattleMusic->SelectDungeonMusic(room, DataOf(room).Type);
    for (auto moving = battle.Dungeon->Camera().MoveToNextRoom(); moving;) {
        // Beads count from 0, so on the way to room 3 the party starts at bead 1 and heads for
        // bead 2. The first room has no bead before it, hence showsWay.
        if (showsWay) battle.ProgressionMeter->SetIndicatorPosition(room - 2, battle.Dungeon->Camera().Progress());
        co_yield Nothing;
    }
    co_yield filling.Wait();
    co_await LetMonstersAppear(room, true);
}

Routine RoomEvents::EnterFort(int32_t room) {
    auto filling = battle.MonsterField->Fill(room - 1);
    co_yield Nothing;
    battle.BattleMusic->SelectDungeonMusic(room, DataOf(room).Type);
    co_yield battle.Dungeon->GoOn().Wait();
    co_yield filling.Wait();
    co_await LetMonstersAppear(room, false);
}

Routine RoomEvents::LetMonstersAppear(int32_t room, bool tinted) {
    battle.BattleMusic->HandleRoomEnteredSoundEvents(room, DataOf(room).Type);
    auto& audio = world.The<Platform::Audio>();
    auto state = rules.State();
    bool isFirst = true;
    // A copy, because the routine pauses inside the loop and the field's own list may change
    // meanwhile.
    for (auto& id : std::vector(battle.MonsterField->Ids())) {
        if (!state.HasMonsterSpawned(id)) continue;
        // The first monster comes at once, each further one a tenth of a second after the last.
        if (!std::exchange(isFirst, false)) co_yield WaitSeconds(0.1f);
        auto& monster = battle.Monster(id);
        monster.Appear();
        auto effect = hub.EffectHandler->InstantiateEffect(monster.Owner(), Effect::Status, "AppearStatusEffect");
        if (tinted) {
            // Neither the effect nor a tinter within it is taken for granted; without them the
            // monster appears untinted.
            if (auto tinter = effect ? effect->InChildren<ElementTinter>(true) : nullptr) tinter->Init(First(state.GetMonsterElements(id)));
            audio.Play("MonsterAppearBubbles");
            audio.Play("Summon", {.Delay = 1, .Variation = "ToCard"});
        }
    }
}

// The greatest of all is there from the beginning; on the way the party looks up to it.
Routine RoomEvents::MeetGuildBoss(int32_t room) {
    static constexpr float lookUp = -28, lookingUp = 2.6f;                  // degrees; seconds until the camera has turned
    battle.BattleMusic->SelectDungeonMusic(room, DataOf(room).Type);
    // Awaited before the camera moves, since the boss has to be in view all the way.
    co_yield battle.MonsterField->Fill(room - 1).Wait();
    battle.Dungeon->Camera().SetPitch(lookUp);
    auto moving = battle.Dungeon->Camera().MoveToNextRoom();
    auto state = rules.State();
    for (auto& id : std::vector(battle.MonsterField->Ids())) {
        if (!state.HasMonsterSpawned(id)) continue;
        battle.Monster(id).Appear();
        battle.Monster(id).SetBarShown(false);                              // until the party stands before it
        battle.SkillSounds->PlayTitan(id, "Appear", battle.Shown.AutoPlay ? 0.2f : 0.4f);
    }
    // The longer of the two decides: at least 2.6 seconds pass, and more if the camera is still on
    // its way.
    co_yield WaitSeconds(lookingUp);
    co_yield moving.Wait();
    for (auto& id : rules.LiveMonsters()) battle.Monster(id).Refresh();
    for (auto& id : battle.MonsterField->Ids()) battle.Monster(id).SetBarShown(true);
}

}
