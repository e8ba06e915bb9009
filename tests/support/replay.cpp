/*
 * Checks that an operation leads to the same state when a second game carries it out from the
 * state before the request. It picks the request, works out the state it started from, builds the
 * second game from that and compares the two results.
 */
#include "tests/support/replay.h"

#include "engine/foundation/localization.h"
#include "protocol/compare.h"

#include <gmock/gmock.h>

#include <algorithm>

using namespace Qor;
using PlayerState = Pb::Game::PlayerState;

void ExpectRepeatable(const TestGame& game, const std::function<void(TestGame& server)>& operation, size_t skipped) {
    auto& sent = game.Requests.All;
    ASSERT_GT(sent.size(), skipped) << "nothing was sent";
    // Of three requests with one skipped, this is index 1. The check above keeps the subtraction
    // from wrapping around.
    size_t last = sent.size() - 1 - skipped;
    auto& request = sent[last];
    auto name = Pb::FindMessage(request.MessageId)->FullName;
    ASSERT_TRUE(request.StateAfter.IsSet()) << name << " changes nothing";

    std::string before = game.FirstState;                                   // an absent state is the last one that was sent
    for (size_t i = 0; i < last; i++)
        if (sent[i].StateAfter.IsSet()) before = sent[i].StateAfter;
    // The request's own state comes first, then the nearest earlier one, then the state at the
    // login.
    if (request.StateBefore.IsSet()) before = request.StateBefore;

    // Building the second game may change this global, and its texts end with the block.
    auto* texts = Engine::CurrentLocalization;
    {
        TestGame server(Pb::Read<PlayerState>(before), game.Clock.Now - 3'600'000);
        server.Clock.Now = game.Clock.Now;
        operation(server);
        auto repeated = std::ranges::find(server.Requests.All, request.MessageId, &SentRequests::Request::MessageId);
        ASSERT_NE(repeated, server.Requests.All.end()) << name << " was not sent again";
        auto ours = Pb::Read<PlayerState>(request.StateAfter.Get()), theirs = Pb::Read<PlayerState>(repeated->StateAfter.Get());
        // The difference names the fields that disagree; the comparison of bytes after it also
        // catches a different encoding.
        EXPECT_THAT(Pb::Diff(&ours, &theirs), testing::IsEmpty()) << name << " leads elsewhere when it is repeated";
        EXPECT_EQ(request.StateAfter, repeated->StateAfter) << name;
    }
    Engine::CurrentLocalization = texts;
}
