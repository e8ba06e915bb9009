// What the rules data costs at a login: a configuration of the real game's size, read and built.
#include "engine/config/config.h"
#include "protocol/codec.h"
#include "protocol/config.h"
#include "sandbox/game_data.h"

#include <benchmark/benchmark.h>

using namespace Qor;

namespace {

// The small game's rows again and again, under new ids.
template<class Row>
void Grow(std::vector<std::shared_ptr<Row>>& rows, size_t count) {
    // own stays at the size before growing, so i % own goes round the original rows only and the
    // ids do not pile up suffixes: with 3 rows and a count of 5, rows 3 and 4 are copies of rows 0
    // and 1. The list must hold at least one row, and one that already has count rows stays as it
    // is.
    for (size_t own = rows.size(), i = own; i < count; i++) {
        auto row = std::make_shared<Row>(*rows[i % own]);
        // The list holds shared pointers, so the row is copied above before its id changes; else
        // the original would be renamed too.
        row->Id = row->Id.Get() + "_" + std::to_string(i);
        rows.push_back(row);
    }
}

std::string ConfigBytes() {
    auto config = Pb::Read<Pb::Config::GameConfig>(Sandbox::GameConfigBytes());
    Grow(config.Heroes, 500);
    Grow(config.Monsters, 800);
    Grow(config.Abilities, 600);
    Grow(config.Dungeons, 600);
    Grow(config.Rooms, 3000);
    return Pb::Write(config);
}

std::string TextBytes() {
    auto texts = Pb::Read<Pb::Config::L10N>(Sandbox::TextsBytes());
    for (size_t own = texts.Data.size(), i = own; i < 20000; i++) {
        auto text = std::make_shared<Pb::Config::L10NData>(*texts.Data[i % own]);
        text->Key = text->Key.Get() + "_" + std::to_string(i);
        texts.Data.push_back(text);
    }
    return Pb::Write(texts);
}

void ReadConfig(benchmark::State& state) {
    auto bytes = ConfigBytes();
    for (auto _ : state) benchmark::DoNotOptimize(Pb::Read<Pb::Config::GameConfig>(bytes));
    state.SetBytesProcessed(int64_t(bytes.size()) * state.iterations());
}
BENCHMARK(ReadConfig)->Unit(benchmark::kMillisecond);

void BuildConfig(benchmark::State& state) {
    auto config = Pb::Read<Pb::Config::GameConfig>(ConfigBytes());
    // The configuration dies at the end of each round, so the time covers taking it down as well
    // as building it.
    for (auto _ : state) Engine::QorConfig conf(config);
}
BENCHMARK(BuildConfig)->Unit(benchmark::kMillisecond);

void ReadTexts(benchmark::State& state) {
    auto bytes = TextBytes();
    for (auto _ : state) benchmark::DoNotOptimize(Pb::Read<Pb::Config::L10N>(bytes));
    state.SetBytesProcessed(int64_t(bytes.size()) * state.iterations());
}
BENCHMARK(ReadTexts)->Unit(benchmark::kMillisecond);

}
