#pragma once

#include "engine/battle/battle_engine.h"
#include "engine/messages/actions.h"
#include "engine/messages/game_events.h"
#include "tests/support/auto_player.h"
#include "tests/support/test_game.h"

#include <gtest/gtest.h>

using PlayerChange = std::function<void(TestGame::PlayerState&)>;         // before the login

// A game that runs by itself, from the login on, and is moved by actions and polls alone.
struct GameRun : testing::Test {
    TestGame World;
    Qor::Engine::QorGame Game{{World.Callbacks, World.Clock, World.Store, World.Downloader, World.Assets, World.Requests}};
    std::function<void()> BetweenPolls = [] {};

    explicit GameRun(const std::string& player = "veteran", const PlayerChange& change = {}) : World(player, change) {
        Game.SendAction(std::make_shared<Qor::Engine::StartAction>());
        Game.ActionQueue.push_back(World.Login);
    }
    std::shared_ptr<Qor::Engine::GameEvent> Poll() {
        BetweenPolls();
        return Game.PollEvent();
    }
    template<class Event>
    std::shared_ptr<Event> PollUntil() {                                    // makes the moves of a battle
        for (int polls = 0; polls < 100'000; polls++) {
            auto event = Poll();
            if (!event) continue;
            if (Game.BattleEngine())
                if (auto move = Qor::Client::NextMove(*Game.BattleEngine(), *event)) Game.BattleEngine()->SendAction(move);
            if (auto found = std::dynamic_pointer_cast<Event>(event)) return found;
        }
        return nullptr;
    }
    // Into the first room, whatever the game reminds the player of.
    void Enter(const char* dungeon) {
        Rest();
        ASSERT_TRUE(Game.TryEnterDungeon(Qor::Engine::DungeonId(dungeon)));
        for (int polls = 0; polls < 1000 && !Game.BattleEngine(); polls++)
            if (auto reminder = std::dynamic_pointer_cast<Qor::Engine::InfoEvent>(Poll())) {
                Rest();
                reminder->Calls.at(0)();
            }
        ASSERT_TRUE(Game.BattleEngine());
    }
    void Rest() {                                                           // until there is nothing to tell
        for (int quiet = 0; quiet < 5; quiet++)
            if (Poll()) quiet = 0;
    }
    template<class... R>
    std::string Sent() const {                                              // which of these requests, by letters in their order
        std::string order;
        for (auto& request : World.Requests.All) {
            char letter = 'a';
            ((request.MessageId == R::MessageId ? void(order += letter) : void(), letter++), ...);
        }
        return order;
    }
};
