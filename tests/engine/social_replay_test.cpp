/*
 * Runs a table of small social operations, each on a new game, and has ExpectRepeatable run the
 * same operation again. Each must send exactly one request, since that request is what the server
 * has to go by. A new operation needs only a name and a function in the table.
 */
#include "engine/messages/actions.h"
#include "engine/player/records.h"
#include "engine/rules/arena/pvp_engine.h"
#include "engine/rules/guild/friend_engine.h"
#include "engine/rules/guild/guild_boss_engine.h"
#include "engine/rules/guild/guild_engine.h"
#include "engine/rules/guild/guild_fuse_engine.h"
#include "tests/support/replay.h"

#include <gtest/gtest.h>

using namespace Qor::Engine;

// What changes the player by the way, beside the purchases, donations and claims that have tests of their own.
TEST(SocialRequests, AreRepeatedByTheServer) {
    using Game = TestGame&;
    // These lambdas capture nothing, which lets them turn into plain function pointers. Whatever
    // an operation needs must therefore be made inside it.
    const std::pair<const char*, void (*)(Game)> operations[] = {
        {"a request to join", [](Game game) { game.Metagame().GuildEngine->TrySendGuildJoinRequest("owls", "May I?"); }},
        {"a new week", [](Game game) { game.Metagame().GuildFuseEngine->ResetGuildDonationCounts(); }},
        {"the titan's gate", [](Game game) { game.Metagame().GuildBossEngine->UnlockGuildBoss(); }},
        {"the first fight", [](Game game) { game.Metagame().GuildBossEngine->StartGuildBossEvent(GuildBossEventDataId("titan1")); }},
        {"an unfollowed player",
         [](Game game) {
             // There has to be somebody to unfollow. Following through the player directly adds no
             // request, so the count stays at one.
             game.Player().FollowPlayer(PlayerId("ida"));
             game.Metagame().FriendEngine->TryUnfollowPlayer(PlayerId("ida"));
         }},
        {"a history that was read", [](Game game) { game.Metagame().PvPEngine->MarkPvPHistoryViewed(); }},
        {"a smaller defence",
         [](Game game) {
             game.Metagame().PvPEngine->LoadPvpParty();
             game.Metagame().PvPEngine->ClampPvpPartyToMaxSize();
         }},
        {"a guild's reward",
         [](Game game) {
             // The unclaimed reward is filed under the event's id. Both updates together may lead
             // to one request only.
             GuildBossUnclaimedRewardsUpdatedAction action;
             AddRecord(action.Unclaimed, &Qor::Pb::Game::GuildBossEventProgress::EventId, std::string("titan1"));
             game.Do(PvPSeasonUpdatedAction());
             game.Do(action);
         }},
    };
    for (auto& [name, operation] : operations) {
        SCOPED_TRACE(name);
        TestGame game;
        operation(game);
        // An ASSERT leaves the whole test, so after a wrong count the operations further down are
        // not tried; the trace names the one that failed.
        ASSERT_EQ(game.Requests.All.size(), 1u);
        ExpectRepeatable(game, operation);
    }
}
