// A long session: what a request costs from the rules to its answer, and whether memory stays where it was.
#include "tests/support/session_client.h"

#include <benchmark/benchmark.h>

#include <malloc.h>

using namespace Qor::Pb::Messages;

static void LongSession(benchmark::State& state) {
    SessionClient client;
    client.LogIn();
    C2S_SellHeroes request;
    // Written once, so the timing leaves out the cost of making the state.
    request.StateAfter = Qor::Pb::Write(*client.Player->State);
    auto exchange = [&] {
        // Emptied each round; otherwise the client's own records would grow and pass for memory
        // kept by the session.
        client.Answers.clear();
        client.Script.Requests.clear();
        for (int i = 0; i < 20; i++) client.Send(request);
        client.SendNumbered(1, 1);
        client.Until([&] { return !client.Answers.empty(); });
    };
    // Lets buffers and caches reach their lasting size before the first reading, so that the
    // difference shows steady growth only.
    for (int i = 0; i < 100; i++) exchange();
    auto before = mallinfo2().uordblks;
    for (auto _ : state) exchange();
    state.counters["bytes kept"] = double(mallinfo2().uordblks) - double(before);
    // Twenty sales and the numbered request make 21.
    state.SetItemsProcessed(state.iterations() * 21);
}
BENCHMARK(LongSession);

static void Reconnection(benchmark::State& state) {
    SessionClient client;
    client.LogIn();
    auto reconnect = [&] {
        client.Answers.clear();
        // Sets the script back to its start, so exactly one fault is planned per round: the
        // dropped C2S_VerifyConnection.
        client.Script = {};
        client.Restarts.clear();
        client.Script.Faults.emplace("C2S_VerifyConnection", Qor::Sandbox::Fault::Drop);
        client.SendNumbered(1, 1);
        client.Until([&] { return !client.Answers.empty(); });
    };
    // Warms up like the rounds in LongSession, before memory is read.
    for (int i = 0; i < 20; i++) reconnect();
    auto before = mallinfo2().uordblks;
    for (auto _ : state) reconnect();
    state.counters["bytes kept"] = double(mallinfo2().uordblks) - double(before);
}
BENCHMARK(Reconnection);
