/*
 * Measures two ways of turning a large player into bytes: writing his record into a string, and
 * taking a whole snapshot. Both use the same player, made on first use and enlarged by Enrich with
 * a thousand heroes and a thousand runes. He is fetched before the timed loops, so building him is
 * not measured.
 */
#include "engine/player/records.h"
#include "engine/player/rune_codec.h"
#include "tests/support/test_game.h"

#include <benchmark/benchmark.h>

// Every request that changes the player carries his state twice: what a snapshot costs beside writing his record alone.
namespace Pb = Qor::Pb;

static void Enrich(Pb::Game::PlayerState& state) {
    // A copy of the first hero is the pattern for the others, so the player must already have one.
    auto hero = *state.HeroCollection->Heroes.at(0)->Value;
    Pb::Game::RuneState rune;
    rune.Level = 5;
    rune.Rarity = Pb::Game::RuneEnum::RuneRarity::Epic;
    rune.Quality = Pb::Game::RuneEnum::RuneQuality::Good;
    rune.SetId = Pb::Game::RuneSetEnum::RuneSetStat::Attack;
    rune.MainBonusStat = Pb::Game::RuneEnum::RuneStat::Attack;
    for (int32_t i = 0; i < 4; i++) {
        auto& bonus = *rune.SecondaryBonuses.emplace_back(std::make_shared<Pb::Game::RuneState::SecondaryBonus>());
        bonus.BonusStat = Pb::Game::RuneEnum::RuneStat::Defence;
        bonus.Value = 10 + i;
    }
    for (int32_t i = 0; i < 1000; i++) {
        // Starting at 10,000 keeps the ids equally long, from ph10000 to ph10999.
        auto heroId = Qor::Engine::HeroId(Qor::Format("ph{0}", 10'000 + i));
        hero.HeroId = heroId.StringValue();
        Qor::Engine::AddRecord(state.HeroCollection->Heroes, &Pb::Game::HeroesMapEntry::Key, heroId).Value =
            std::make_shared<Pb::Game::CollectedHeroState>(hero);
        rune.Id = Qor::Format("rid{0}", i);
        Qor::Engine::AddRecord(state.RunesCompressed, &Pb::Game::RuneMapEntry::Key, rune.Id.Get()).Value = Qor::Engine::RuneEncode(rune);
    }
}

static Qor::Engine::Player& RichPlayer() {
    static TestGame game("veteran", Enrich);
    return game.Player();
}

static void WritingTheRecord(benchmark::State& run) {
    auto& state = RichPlayer().Serialize();
    std::string bytes;
    for (auto _ : run) {
        // Clearing usually keeps the string's memory, so later rounds measure the writing and not
        // its growth.
        bytes.clear();
        Pb::Write(state, bytes);
        benchmark::DoNotOptimize(bytes.data());
    }
    run.counters["bytes"] = double(bytes.size());
}
BENCHMARK(WritingTheRecord)->Unit(benchmark::kMicrosecond);

static void Snapshot(benchmark::State& run) {
    auto& player = RichPlayer();
    for (auto _ : run) benchmark::DoNotOptimize(player.SerializeToBytes().data());
}
BENCHMARK(Snapshot)->Unit(benchmark::kMicrosecond);
