/*
 * Lets a seeded finger play the client and expects no failure, then disturbs the client on purpose
 * in three ways to show that the finger reports it. Each of those three tests first plays five
 * steps without a failure, so that what comes later is due to the disturbance.
 */
#include "tests/support/random_finger.h"

// One for each player. For a long evening there is the program bench/finger.cpp.
struct AFingerByChance : testing::TestWithParam<uint32_t> {};

TEST_P(AFingerByChance, NeverGetsStuck) {
    constexpr int steps = 60;
    RandomFinger finger(GetParam());
    auto failure = finger.Play(steps);
    if (!failure) failure = finger.GoOn();
    EXPECT_FALSE(failure) << failure->What << failure->History;
}
// The range leaves out its end, so the seeds are 0, 1, 2 and 3.
INSTANTIATE_TEST_SUITE_P(OfTheGame, AFingerByChance, testing::Range(0u, 4u));

TEST(AFinger, NoticesThatNobodyAnswers) {
    RandomFinger finger(1);
    ASSERT_FALSE(finger.Play(5));
    auto wait = finger.Client->Hub().ActionBlocker->Block();
    auto failure = finger.Play(20);
    ASSERT_TRUE(failure);
    EXPECT_THAT(failure->What, testing::HasSubstr("Touches are blocked"));
}

TEST(AFinger, NoticesAPriceThatNobodyCanDecline) {
    RandomFinger finger(0);
    ASSERT_FALSE(finger.Play(5));
    // A new question is sent once the last one is answered, and not while one is open. It cannot
    // be cancelled and its one call pays, so the only way on costs 40 gold.
    finger.Client->Device.World.Poll.Add([&finger] {
        auto& hub = finger.Client->Hub();
        auto pay = [&hub] { hub.Game.Player().TryConsumeGold(40, {}); };
        if (hub.MetaClient && !hub.NotificationHandler->IsAsking())
            hub.NotificationHandler->Send(Qor::Engine::NotificationDataId("Default"),
                                          {.Variables = {"It costs 40 gold."}, .Calls = {pay}, .AllowCancel = false});
    });
    auto failure = finger.Play(20);
    ASSERT_TRUE(failure);
    EXPECT_THAT(failure->What, testing::HasSubstr("40 gold are gone"));
}

TEST(AFinger, NoticesWhatGoesUnnamed) {
    RandomFinger finger(0);
    ASSERT_FALSE(finger.Play(5));
    auto& game = finger.Client->Hub().Game;
    finger.Client->Device.World.Poll.Add([&game] { game.Player().TryConsumeGold(1, {}); });
    auto failure = finger.Play(20);
    ASSERT_TRUE(failure);
    EXPECT_THAT(failure->What, testing::HasSubstr("gold are gone"));
}
