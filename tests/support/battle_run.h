#pragma once

#include "engine/battle/battle_engine.h"
#include "tests/support/auto_player.h"
#include "tests/support/test_game.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

// A run of the game's first party, built directly and played by moves alone.
class BattleRun {
public:
    BattleRun(TestGame& game, const std::string& dungeon, const std::function<void(Qor::Engine::BattleSetup&)>& change = {});

    std::shared_ptr<Qor::Engine::BattleEngine> Battle;
    std::vector<std::shared_ptr<Qor::Engine::GameEvent>> Events;
    std::function<std::shared_ptr<Qor::Engine::BattleAction>(const Qor::Engine::BattleEngine&, const Qor::Engine::GameEvent&)> Player = Qor::Client::NextMove;
    std::function<void()> BetweenSteps = [] {};

    bool Step();                                                            // false once the run has ended
    void Play();                                                            // to the end
    std::string Log() const;                                                // every event in words
    template<class Event>
    std::vector<std::shared_ptr<Event>> All() const {
        std::vector<std::shared_ptr<Event>> found;
        for (auto& event : Events)
            if (auto own = std::dynamic_pointer_cast<Event>(event)) found.push_back(own);
        return found;
    }
private:
    Qor::Routine routine;
};

// A dungeon of one room with monsters of its own, in an otherwise real game. Every run of it has the same seed.
class OwnRoom {
public:
    TestGame Game;
    const Qor::Engine::QorNoise Seed = Qor::Engine::QorNoise("p1")["dung1"][7];

    Qor::Engine::MonsterData& AddMonster(const std::string& id, int32_t level = 1);
    Qor::Engine::RoomData& SetRoom(const std::vector<std::string>& monsters);
    BattleRun Enter();
};

// A battle in that room, up to the player's first move.
class EnteredBattle : public OwnRoom {
public:
    explicit EnteredBattle(const std::vector<std::string>& monsters, const std::function<void(OwnRoom&)>& prepare = {});
    void SetHealth(int32_t health);                                         // of the party
    void SetShield(int32_t shield);
    BattleRun Run;
    Qor::Engine::BattleEngine& Battle;
};
