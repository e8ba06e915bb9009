// Whole runs of three rooms, one after the other: how long one takes, and that nothing of it stays behind but the captured heroes,
// which the table of heroes keeps for the login.
#include "tests/support/battle_run.h"

#include <benchmark/benchmark.h>
#include <malloc.h>

static void Run(benchmark::State& state) {
    TestGame game;
    int32_t number = 0;
    size_t events = 0, before = 0;
    for (auto _ : state) {
        BattleRun run(game, "dung3", [&](Qor::Engine::BattleSetup& setup) {
            setup.Noise = setup.PlayerNoise = Qor::Engine::QorNoise("p1")["dung3"][number++ % 10];
        });
        run.Play();
        events += run.Events.size();
        game.Requests.All.clear();                                          // the test game keeps what it was told
        game.Callbacks.Reports.Take();
        if (number == 10) before = mallinfo2().uordblks;                    // after one round of all seeds
    }
    state.counters["events"] = benchmark::Counter(double(events), benchmark::Counter::kAvgIterations);
    if (before) state.counters["grown_kB"] = double(int64_t(mallinfo2().uordblks - before)) / 1024;
}
BENCHMARK(Run)->Unit(benchmark::kMillisecond);
