/*
 * Gives a step its draws and its reach into the game. A Turn is built for one step from a noise
 * and the game it is played in; menu actions, server news and battle moves take it, reach the
 * rules through its references and draw through it. A draw from an empty list throws NotPossible,
 * which the step's caller catches and counts as "nothing".
 */
#pragma once

#include "bench/random_player/played_game.h"
#include "engine/config/config.h"
#include "engine/foundation/noise.h"
#include "engine/game/metagame.h"
#include "engine/player/hero_collection.h"
#include "engine/player/player.h"
#include "engine/player/rune.h"

#include <ranges>
#include <utility>

// One step of the player, with draws of its own: whoever repeats it draws the same again.
class Turn {
public:
    Turn(PlayedGame& played, const Qor::Engine::QorNoise& noise)
        : Played(played), Game(played.Game), Rules(Game.Metagame()), Player(Game.Player()), Config(Game.Configs()), draws(noise) {}
    PlayedGame& Played;
    Qor::Engine::QorGame& Game;
    Qor::Engine::Metagame& Rules;
    Qor::Engine::Player& Player;
    const Qor::Engine::QorConfig& Config;

    struct NotPossible {};
    int32_t Below(int32_t max) { return draws.Next().Below(max); }
    bool Chance(int32_t percent = 50) { return Below(100) < percent; }
    template<std::ranges::range List>
    auto Pick(const List& list) { // ends the step when there is nothing
        if (std::ranges::empty(list)) throw NotPossible();
        return *std::next(std::begin(list), Below(int32_t(std::ranges::distance(list))));
    }
    template<class Key, class Value>
    Key PickKey(const Qor::OrderedMap<Key, Value>& table) {
        std::vector<Key> keys;
        for (auto& [key, value] : table) keys.push_back(key);
        return Pick(keys);
    }
    template<Qor::NamedEnum E>
    E PickMember() {
        return E(Pick(Qor::MembersOf<E>()).Value);
    }
    template<class T>
    std::vector<T> Some(const std::vector<T>& list, int32_t most) {
        // Cuts a shuffled copy to between one and most entries, so no entry is taken twice: with
        // most 3, a list of two gives one or two. An empty list gives an empty result, where Pick
        // would throw.
        auto some = draws.Next().Permute(list);
        some.resize(std::min(some.size(), size_t(1 + Below(most))));
        return some;
    }
    Qor::Engine::HeroId Hero() { return Pick(Player.HeroCollection().CollectedHeroes()); }
    std::vector<Qor::Engine::HeroId> Heroes(int32_t most) { return Some(Player.HeroCollection().CollectedHeroes(), most); }
    Qor::Engine::RuneId Rune() { return Pick(Player.Runes())->Id(); }
private:
    Qor::Engine::RandomState draws;
};

struct Action {
    const char* Name;
    // A plain function pointer, so only a lambda without captures fits and a row carries no state
    // of its own.
    void (*Take)(Turn& turn);
};

const std::vector<Action>& MenuActions(); // what screens let the player do
const std::vector<Action>& ServerNews();  // what comes without being asked for
const char* MakeBattleMove(Turn& turn);   // its name
