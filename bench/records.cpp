// Reading and writing records beside the protobuf library's own generated code, on the same bytes.
//   records                          time, and the most memory that was in use beyond what was before
//   records damaged COUNT [FIRST]    reads that many damaged records; the sanitizers of the test build see more than the release build
#include "peer/config.pb.h"
#include "protocol/config.h"
#include "tests/protocol/random_record.h"

#include <benchmark/benchmark.h>
#include <malloc.h>

#include <cstdlib>
#include <iostream>
#include <new>

// --- memory in use ---

static size_t used, peak;

// Counts the usable size of the block rather than the size asked for, because delete can find out
// only the former and both must agree for used to return to its old value. The counters are plain
// variables, so the figures hold for one allocating thread.
[[gnu::noinline]] void* operator new(size_t size) {
    void* block = std::malloc(size);
    if (!block) throw std::bad_alloc();
    used += malloc_usable_size(block);
    peak = std::max(peak, used);
    return block;
}
// The size has to be read before the block is freed. For null it is 0, so deleting null changes
// nothing.
[[gnu::noinline]] void operator delete(void* block) noexcept {
    used -= malloc_usable_size(block);
    std::free(block);
}
// Passes on to the form above, so that a block is subtracted once.
[[gnu::noinline]] void operator delete(void* block, size_t) noexcept { operator delete(block); }

namespace {

using namespace Qor;

// If 5 MB are in use and the action climbs to 12 MB before it falls back, the result is 7. Calls
// must not be nested, since the inner one resets peak and the outer one would lose its own.
template<class Action>
double PeakMegabytes(Action action) {
    size_t before = peak = used;
    action();
    return double(peak - before) / 1e6;
}

template<class Action>
void Measure(benchmark::State& state, size_t size, Action action) {
    // One extra run outside the timed loop, so the action must be repeatable.
    state.counters["PeakMB"] = PeakMegabytes(action);
    for (auto _ : state) action();
    state.SetBytesProcessed(int64_t(state.iterations() * size));
}

// --- the configuration, as it comes at login ---

const std::string& ConfigBytes() {
    static const std::string bytes = [] {
        Pb::RandomRecord random(1);
        random.MaxListSize = 10;
        // Write appends, and protobuf reads messages laid end to end as one, with their lists
        // joined. The fixed seed gives the same bytes in each run.
        std::string bodies;                                                 // which join into one
        while (bodies.size() < 10'000'000) Pb::Write(random.Make<Pb::Config::GameConfig>(), bodies);
        return bodies;
    }();
    return bytes;
}

void ReadConfig(benchmark::State& state) {
    Measure(state, ConfigBytes().size(), [] { benchmark::DoNotOptimize(Pb::Read<Pb::Config::GameConfig>(ConfigBytes())); });
}
void ReadConfigByLibrary(benchmark::State& state) {
    Measure(state, ConfigBytes().size(), [] {
        // Lives inside the action, so that freeing the record is timed here just as it is for the
        // temporary in ReadConfig.
        Peer::Config::GameConfig config;
        if (!config.ParseFromString(ConfigBytes())) std::abort();
    });
}
BENCHMARK(ReadConfig)->Unit(benchmark::kMillisecond);
BENCHMARK(ReadConfigByLibrary)->Unit(benchmark::kMillisecond);

// --- the player's state, as it is written twice for every request ---

const std::string& StateBytes() {
    static const std::string bytes = [] {
        Pb::RandomRecord random(2);
        random.MaxListSize = 30;
        std::string bodies;
        while (bodies.size() < 300'000) Pb::Write(random.Make<Pb::Game::PlayerState>(), bodies);
        return bodies;
    }();
    return bytes;
}

void WriteState(benchmark::State& state) {
    auto record = std::make_unique<Pb::Game::PlayerState>();
    std::string bytes;
    // Must precede Measure, which needs a filled record and the length of the written bytes.
    double memory = PeakMegabytes([&] {
        Pb::Read(*record, StateBytes());
        Pb::Write(*record, bytes);
    });
    Measure(state, bytes.size(), [&] {
        // Write would append to the last result. Clearing keeps the capacity, so the timed runs
        // need not grow the string again.
        bytes.clear();
        Pb::Write(*record, bytes);
    });
    // Replaces the figure that Measure took for writing alone.
    state.counters["PeakMB"] = memory;                                      // with the record
}
void WriteStateByLibrary(benchmark::State& state) {
    auto record = std::make_unique<Peer::Game::PlayerState>();
    std::string bytes;
    double memory = PeakMegabytes([&] {
        record->ParseFromString(StateBytes());
        record->SerializeToString(&bytes);
    });
    // No clearing is needed, as SerializeToString empties the string itself.
    Measure(state, bytes.size(), [&] { record->SerializeToString(&bytes); });
    state.counters["PeakMB"] = memory;
}
BENCHMARK(WriteState)->Unit(benchmark::kMicrosecond);
BENCHMARK(WriteStateByLibrary)->Unit(benchmark::kMicrosecond);

// --- damaged records ---

template<class R>
bool IsRefused(Pb::RandomRecord& random) {
    auto bytes = random.Damage(Pb::Write(random.Make<R>()));
    bool refused = false;
    // Damaged bytes may be refused with a runtime_error or read as something else; both are
    // accepted. Any other exception escapes to ReadDamaged and ends the run.
    double memory = PeakMegabytes([&] {
        try {
            Pb::Read<R>(bytes);
        } catch (const std::runtime_error&) {
            refused = true;
        }
    });
    // The allowance is 1 MB and 100 times the input: 50,000 bytes may take 6 MB. It catches a
    // damaged length that makes the reader reserve far more than the bytes could fill.
    if (memory > 1 + double(bytes.size()) * 100 / 1e6) throw std::length_error(Format("{0} bytes took {1} MB", bytes.size(), memory));
    return refused;
}

int ReadDamaged(uint32_t count, uint32_t first) {
    uint32_t refused = 0;
    // Each seed makes its own generator, so a failure repeats alone: if record 57 is reported,
    // "damaged 1 57" reads just that one. Odd seeds make player states, even ones configurations.
    for (uint32_t seed = first; seed < first + count; seed++) {
        Pb::RandomRecord random(seed);
        try {
            refused += seed % 2 ? IsRefused<Pb::Game::PlayerState>(random) : IsRefused<Pb::Config::GameConfig>(random);
        } catch (const std::exception& error) {
            std::cerr << "record " << seed << ": " << error.what() << "\n";
            return 1;
        }
    }
    std::cout << count << " damaged records: " << refused << " refused, the others read\n";
    return 0;
}

}

int main(int argc, char** argv) {
    // Without a count, "damaged" is left to the benchmark library like any other argument.
    if (argc > 2 && argv[1] == std::string("damaged"))
        return ReadDamaged(ParseNumber<uint32_t>(argv[2]), argc > 3 ? ParseNumber<uint32_t>(argv[3]) : 0);
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
