/*
 * Drives a battle engine directly, one step of its dungeon routine at a time, and keeps the events
 * that come out. MakeSetup builds the battle from the game's first party, and a caller may change
 * that setup before the engine sees it. OwnRoom rewrites the configuration so that dung1 has a
 * single chosen room, and EnteredBattle plays such a run up to the first question to the player.
 */
#include "tests/support/battle_run.h"

#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/config/hero_data.h"
#include "engine/config/monster_data.h"
#include "engine/messages/battle_events.h"
#include "engine/player/hero.h"
#include "engine/rules/heroes/hero_engine.h"

#include <stdexcept>

using namespace Qor;
using namespace Qor::Engine;

static BattleSetup MakeSetup(TestGame& game, const std::string& dungeon) {
    // The noise follows from the player, the dungeon and the running dungeon id, so the same three
    // give the same battle.
    auto noise = game.Metagame().NewPlayerNoise()[dungeon][game.Player().GetRunningDungeonId()];
    BattleSetup setup = {.Noise = noise, .PlayerNoise = noise};
    for (auto& hero : game.Player().GetParties().at(0)->Heroes) setup.BaseHeroIds.push_back(HeroId(hero));
    // The hero in the first place leads. An empty party throws here.
    setup.LeaderSkill = game.Metagame().HeroEngine->GetHero(setup.BaseHeroIds.at(0)).HeroData().LeaderSkill;
    setup.ReinforcementSkill = SkillDataId("None");
    setup.DungeonData = &game.Config().dungeons.At(DungeonId(dungeon));
    return setup;
}

BattleRun::BattleRun(TestGame& game, const std::string& dungeon, const std::function<void(BattleSetup&)>& change) {
    auto setup = MakeSetup(game, dungeon);
    // Must come before the next line, which moves the setup into the engine.
    if (change) change(setup);
    Battle = std::make_shared<BattleEngine>(game.Game, std::move(setup));
    routine = Battle->DungeonRoutine();
}

bool BattleRun::Step() {
    // Runs before the routine goes on, and so also once before the step that finds the run ended.
    BetweenSteps();
    if (!routine.Step()) return false;
    auto value = routine.Take();
    // Values other than events are dropped but still count as a step.
    if (auto* event = std::get_if<std::shared_ptr<GameEvent>>(&value)) {
        // The player answers before the event is moved into the list, because the pointer is empty
        // afterwards.
        if (auto move = Player(*Battle, **event)) Battle->SendAction(std::move(move));
        Events.push_back(std::move(*event));
    }
    return true;
}

void BattleRun::Play() {
    // A battle that goes on past 100,000 steps throws instead of hanging the test.
    for (int steps = 0; Step(); steps++)
        if (steps > 100'000) throw std::runtime_error("The battle does not end.");
}

std::string BattleRun::Log() const {
    std::string log;
    for (auto& event : Events) log += event->ToString() + "\n";
    return log;
}

MonsterData& OwnRoom::AddMonster(const std::string& id, int32_t level) {
    // Works on a copy, so FireImp0 itself keeps its values. The result refers to the stored
    // monster, which the caller may change further before entering.
    auto monster = std::make_shared<MonsterData>(*Game.Config().monsters.At(MonsterDataId("FireImp0")));
    monster->Id = MonsterDataId(id);
    monster->Level = level;
    return *Game.Config().monsters.Set(monster->Id, monster);
}

RoomData& OwnRoom::SetRoom(const std::vector<std::string>& monsters) {
    RoomData room;
    room.Id = RoomDataId("room");
    room.MaxEnemies = 8;
    for (auto& id : monsters) room.DefinedMonsters.push_back(MonsterDataId(id));
    // Replaces the whole list of rooms, so the dungeon ends with this one.
    Game.Config().dungeons.At(DungeonId("dung1")).Rooms = {room.Id};
    return Game.Config().rooms.Set(room.Id, room);
}

BattleRun OwnRoom::Enter() {
    // Replaces the noise that MakeSetup derived, so the running dungeon id no longer matters.
    return BattleRun(Game, "dung1", [&](BattleSetup& setup) { setup.Noise = setup.PlayerNoise = Seed; });
}

// The order matters: prepare adds its monsters first, then the room names them, and only then is
// the battle built. Run is declared before Battle, so the reference below finds it ready.
EnteredBattle::EnteredBattle(const std::vector<std::string>& monsters, const std::function<void(OwnRoom&)>& prepare)
    : Run((prepare ? prepare(*this) : void(), SetRoom(monsters), Enter())), Battle(*Run.Battle) {
    while (Run.All<PlayerActionEvent>().empty()) Run.Step();
}

void EnteredBattle::SetHealth(int32_t health) {
    auto event = std::make_shared<SetCombinedHealthEvent>();
    event->CombinedHealth = health;
    Battle.Events.SilentPost(event);
}

void EnteredBattle::SetShield(int32_t shield) {
    auto event = std::make_shared<PlayerShieldChangedEvent>();
    // Current and greatest value are set together, so the shield starts full.
    event->Shield = event->MaxShield = shield;
    event->ShieldExpiration = 3;
    Battle.Events.SilentPost(event);
}
