/*
 * Checks how guild members give heroes to each other's fuse requests. Ask() and Collect() feed a
 * GuildFuseRequestUpdateAction into the game, as the server would, for a member's request or the
 * player's own; the tests then donate, collect or post through the GuildFuseEngine. Results are
 * read from the player, the events told and the requests sent. Clock.Now counts milliseconds but
 * Clock.Pass() takes seconds, and a request runs for 480 minutes.
 */
#include "engine/rules/guild/guild_fuse_engine.h"

#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/hero_data.h"
#include "engine/foundation/clock.h"
#include "engine/messages/actions.h"
#include "engine/messages/game_events.h"
#include "engine/player/friend.h"
#include "engine/player/hero.h"
#include "engine/player/hero_collection.h"
#include "engine/player/records.h"
#include "engine/rules/guild/guild_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "tests/support/replay.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Engine;
using namespace Qor::Pb::Messages;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// A request of a member for a hero of fire; the player can give a hero of fire that is worth 33 experience.
std::shared_ptr<FuseRequest> Ask(TestGame& game, int32_t required, int32_t donated = 0, int64_t age = 0) {
    auto guild = std::make_shared<Pb::Game::GuildState>();
    guild->Id = "owls";
    game.Metagame().GuildEngine->SetGuildState(guild);
    auto& hero = game.Metagame().HeroEngine->GetHero(HeroId("h6"));
    auto& row = game.Config().heroLevelProgression.At(hero.Level);
    // All five star columns get the same worth, so the result does not depend on the hero's stars.
    // The row belongs to a level, so other heroes of that level change with him.
    row.GiveExpOneStar = row.GiveExpTwoStar = row.GiveExpThreeStar = row.GiveExpFourStar = row.GiveExpFiveStar = 33;
    GuildFuseRequestUpdateAction update;
    update.FuseRequest = std::make_shared<Pb::Game::GuildFuseRequest>();
    update.FuseRequest->RequesterId = "p2";
    update.FuseRequest->CreatedAt = CreateTimestamp(game.Clock.Now - age);
    update.FuseRequest->HeroDataId = "FireBrakka3";
    update.FuseRequest->RequiredExperience = required;
    update.FuseRequest->DonatedExperience = donated;
    game.Do(update);
    return game.Metagame().GuildFuseEngine->FindFuseRequest(PlayerId("p2"));
}

const PlayerId requester("p2");

TEST(GuildFuse, DonationsPayTheirGiver) {
    auto donate = [](TestGame& game) {
        Ask(game, 1000);
        return game.Metagame().GuildFuseEngine->GuildFuseRequestDonate(requester, {HeroId("h6"), HeroId("h10")});
    };
    TestGame game;
    auto& fuse = *game.Metagame().GuildFuseEngine;
    game.Config().globals->GuildFuseGuildPointExpRequirement = 10;
    Ask(game, 1000);
    EXPECT_EQ(fuse.GuildFuseRequestDonatedExp(requester, {HeroId("h6")}), 49);                         // 33 and half of it, rounded down
    // Gold, points and the three forecasts are taken before the donation, since the heroes they
    // are worked out from are gone afterwards.
    int32_t gold = game.Player().Gold(), points = game.Player().GuildPoints();
    int32_t price = fuse.GuildFuseRequestDonationSellPrice({HeroId("h6"), HeroId("h10")});
    int32_t experience = fuse.GuildFuseRequestDonatedExp(requester, {HeroId("h6"), HeroId("h10")});
    int32_t promised = fuse.GuildFuseRequestDonationGuildPoints(requester, {HeroId("h6"), HeroId("h10")});
    game.Told();

    EXPECT_TRUE(donate(game));
    auto told = game.Last<GuildFuseDonateEvent>();
    EXPECT_FALSE(game.Player().HeroCollection().HasHero(HeroId("h6")));
    EXPECT_EQ(game.Player().Gold(), gold + price);
    // The experience brings one point for every 10 and something comes on top of that; the promise
    // has to contain both.
    EXPECT_GT(game.Player().GuildPoints(), points + experience / 10);
    EXPECT_EQ(game.Player().GuildPoints(), points + promised);
    EXPECT_EQ(game.Player().GuildDonationCount(), 1);
    auto request = game.Requests.Last<C2S_GuildFuseDonate>();
    EXPECT_EQ(request.Donation->DonatedExperience, experience);
    EXPECT_EQ(request.Donation->DonatedHeroes.at(1)->HeroDataId, "hero5");
    EXPECT_THAT(request.HeroIds, ElementsAre("h6", "h10"));

    game.Told();
    EXPECT_TRUE(fuse.GuildFuseRequestDonate(requester, {HeroId("h7")}));
    EXPECT_THAT(game.Told(), ElementsAre("Guild.FuseRequest.AlreadyDonated"));
    ExpectRepeatable(game, [&](TestGame& server) {
        // The config change above belongs to the first game, so the other one needs it too before
        // it can come to the same guild points.
        server.Config().globals->GuildFuseGuildPointExpRequirement = 10;
        donate(server);
    });
}

// At least 100 count as missing, and half as much again may be given without a question.
TEST(GuildFuse, AsksBeforeMuchIsWasted) {
    // Of 1000, 960 are there and 40 are missing, which counts as 100, so the bound is 150. A worth
    // of 99 gives 99 + 49 = 148 and stays below it; 100 gives 100 + 50 = 150, which reaches the
    // bound and already asks.
    for (int32_t worth : {99, 100}) {                                       // 148 and 150 with the element
        TestGame game;
        Ask(game, 1000, 960);
        auto& hero = game.Metagame().HeroEngine->GetHero(HeroId("h6"));
        auto& row = game.Config().heroLevelProgression.At(hero.Level);
        // Must follow Ask(), which has set the same columns to 33.
        row.GiveExpOneStar = row.GiveExpTwoStar = row.GiveExpThreeStar = row.GiveExpFourStar = row.GiveExpFiveStar = worth;
        game.Told();
        auto& fuse = *game.Metagame().GuildFuseEngine;
        EXPECT_EQ(fuse.GuildFuseRequestDonate(requester, {hero.Id}), worth == 99);
        game.Settle();
        auto question = game.Last<InfoEvent>();
        ASSERT_EQ(question != nullptr, worth == 100);
        // While the question is open the hero stays with the player; the first of its calls is the
        // consent that gives him away.
        EXPECT_EQ(game.Player().HeroCollection().HasHero(hero.Id), worth == 100);
        if (!question) continue;
        question->Calls.at(0)();
        EXPECT_FALSE(game.Player().HeroCollection().HasHero(hero.Id));
    }
}

TEST(GuildFuse, ANewRequestTakesThePlaceOfTheOldOne) {
    TestGame game;
    // 480 minutes old, the age at which a request is over even if nothing was donated. Holding on
    // to the pointer keeps the old object alive, so the comparison below cannot meet a reused
    // address.
    auto old = Ask(game, 1000, 0, 480 * 60'000);
    game.Told();
    EXPECT_TRUE(game.Metagame().GuildFuseEngine->GuildFuseRequestDonate(requester, {HeroId("h6")}));
    EXPECT_THAT(game.Told(), ElementsAre("Guild.FuseRequest.AlreadyCompleted"));
    auto renewed = Ask(game, 1000);
    EXPECT_NE(renewed, old);
    EXPECT_FALSE(renewed->IsComplete(game.Config(), game.Clock));
    // Same requester and same creation time, as the clock stood still: the known object is updated
    // in place, and whoever holds it sees the 500.
    EXPECT_EQ(Ask(game, 1000, 500), renewed);
    EXPECT_EQ(renewed->DonatedExperience, 500);
}

// The player's own request, which has waited long enough.
std::optional<HeroFuseData> Collect(TestGame& game, const std::string& hero, int32_t donated) {
    GuildFuseRequestUpdateAction update;
    update.FuseRequest = std::make_shared<Pb::Game::GuildFuseRequest>();
    update.FuseRequest->RequesterId = "veteran";
    update.FuseRequest->HeroId = hero;
    // Far more than the 0 or 500 donated in some calls, and no creation time is set, so the
    // request is ready by its age and not by its experience.
    update.FuseRequest->RequiredExperience = 100'000;
    update.FuseRequest->DonatedExperience = donated;
    auto& donation = *update.FuseRequest->Donations.emplace_back(std::make_shared<Pb::Game::GuildFuseDonation>());
    AddRecord(donation.DonatedHeroes, &Pb::Game::GuildFuseDonatedHero::HeroDataId, std::string("hero5")).HeroLevel = 3;
    game.Do(update);
    return game.Metagame().GuildFuseEngine->GuildFuseRequestCollect();
}

TEST(GuildFuse, CollectingFeedsTheHero) {
    TestGame game;
    auto& fuse = *game.Metagame().GuildFuseEngine;
    auto& hero = game.Metagame().HeroEngine->GetHero(HeroId("h9"));
    int32_t level = hero.Level, needed = hero.CurrentHeroProgressionData().ExperienceRequired;
    // One more than the level needs: the hero rises once, and the 1 left over is his experience on
    // the new level.
    auto data = Collect(game, "h9", needed + 1);
    ASSERT_TRUE(data);
    EXPECT_EQ(data->LevelsGained, 1);
    EXPECT_EQ(hero.Level, level + 1);
    EXPECT_EQ(hero.Experience, 1);
    EXPECT_THAT(data->ConsumeHeroDataIds, ElementsAre(HeroDataId("hero5")));
    EXPECT_FALSE(fuse.HasActiveFuseRequest());
    EXPECT_FALSE(fuse.GuildFuseRequestCollect());
    ExpectRepeatable(game, [&](TestGame& server) { Collect(server, "h9", needed + 1); });

    // Without experience the donated hero5 is not reported as consumed, though the record lists
    // it.
    EXPECT_EQ(Collect(game, "h9", 0)->ConsumeHeroDataIds.size(), 0u);
    EXPECT_FALSE(Collect(game, "sold", 500));                               // a request never stays for want of its hero
    EXPECT_FALSE(fuse.HasActiveFuseRequest());
    // One each for the full, the empty and the sold hero's request; the call that found no request
    // has sent nothing.
    EXPECT_EQ(game.Requests.Of<C2S_GuildFuseCollect>().size(), 3u);
}

TEST(GuildFuse, PostsOnceInAWhile) {
    TestGame game;
    // Gives the player a guild; the request of p2 does not keep him from posting his own.
    Ask(game, 1000);
    auto& fuse = *game.Metagame().GuildFuseEngine;
    auto post = [](TestGame& other) { other.Metagame().GuildFuseEngine->GuildFuseRequestPost(HeroId("h1")); };
    post(game);
    post(game);
    EXPECT_EQ(game.Requests.Of<C2S_GuildFuseRequest>().size(), 1u);
    EXPECT_EQ(game.Requests.Last<C2S_GuildFuseRequest>().RequiredExperience, game.Player().CurrentPlayerProgressionData().GuildFuseRequestExpLimit);
    ExpectRepeatable(game, [&](TestGame& server) {
        Ask(server, 1000);
        post(server);
    });
    // 479 of 480 minutes leave 60'000 milliseconds, and the last minute opens the way for the next
    // post.
    game.Clock.Pass(479 * 60);
    EXPECT_EQ(fuse.MilliSecondsUntilNextGuildFuseRequest(), 60'000);
    game.Clock.Pass(60);
    post(game);
    EXPECT_EQ(game.Requests.Of<C2S_GuildFuseRequest>().size(), 2u);
}

TEST(GuildFuse, DonationsAreCountedByTheWeek) {
    // Weeks begin on Monday at 00:00. A reset at that very moment belongs to the week that begins,
    // so the next one is seven days off, while one on Sunday at 23:59 is followed by another a
    // minute later.
    const std::pair<const char*, const char*> cases[] = {                   // the last reset and the next one
        {"2024-12-30 09:00", "2025-01-06 00:00"},                           // a Monday
        {"2024-12-30 00:00", "2025-01-06 00:00"},
        {"2024-12-29 23:59", "2024-12-30 00:00"},                           // a Sunday
        {"2025-01-01 12:00", "2025-01-06 00:00"},
        {"1970-01-01 00:00", "1970-01-05 00:00"},                           // never
    };
    for (auto& [last, next] : cases) {
        TestGame game("veteran", [&](auto& state) { state.GuildDonationCountLastReset = CreateTimestamp(ParseDate(last)); });
        // One millisecond too early nothing may be sent. On the stroke the count is reset, and the
        // second call finds it done, so one request goes out and a whole week remains.
        game.Clock.Now = ParseDate(next) - 1;
        game.Player().SetGuildDonationCount(4);
        game.Metagame().GuildFuseEngine->ResetGuildDonationCounts();
        EXPECT_THAT(game.Requests.All, IsEmpty()) << last;
        game.Clock.Now++;
        game.Metagame().GuildFuseEngine->ResetGuildDonationCounts();
        game.Metagame().GuildFuseEngine->ResetGuildDonationCounts();
        EXPECT_EQ(game.Requests.Of<C2S_GuildDonationsReset>().size(), 1u) << last;
        EXPECT_EQ(game.Player().GuildDonationCount(), 0);
        EXPECT_EQ(game.Metagame().GuildFuseEngine->MilliSecondsUntilGuildDonationsCountReset(), 7 * 86'400'000);
    }
}

}
