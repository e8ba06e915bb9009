/*
 * Checks how achievements are drawn into slots, counted, collected and chained, and how the
 * highlight of the day moves along its family. Each test gives the game its own small set of rows
 * and, where needed, a prepared player, then calls the AchievementEngine and compares state and
 * requests. Counting takes two stages: ProgressAllValid only raises events, and HandBack feeds
 * them to ProcessProgression, which changes the state and sends the request. Replays on the
 * server's game need the same rows, so they configure that game first.
 */
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/pvp_data.h"
#include "engine/config/quest_data.h"
#include "engine/foundation/clock.h"
#include "engine/messages/actions.h"
#include "engine/messages/game_events.h"
#include "engine/player/hero_collection.h"
#include "engine/player/records.h"
#include "engine/rules/events/achievement_engine.h"
#include "tests/support/replay.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Engine;
using namespace Qor::Pb::Messages;
using enum AchievementType;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// A row without pool or successor unless told otherwise; its goal is 10, which the progress
// numbers in the tests build on.
AchievementData Row(const char* id, AchievementType type, int32_t goal = 10, const char* pool = "", const char* next = "") {
    AchievementData row;
    row.Id = AchievementDataId(id);
    row.Type = type;
    row.Goal = goal;
    row.PoolId = pool;
    row.NextAchievementId = AchievementDataId(next);
    return row;
}

// A game whose only achievements are these, without highlights.
void Configure(TestGame& game, const std::vector<AchievementData>& rows, const std::vector<std::string>& dailySlots = {}) {
    auto& conf = game.Config();
    // The game's own achievements go first, since any of them could join a draw or a ladder and
    // change the expected lists.
    conf.achievements.Clear();
    for (auto& row : rows) conf.achievements.Add(row.Id, row);
    conf.globals->AchievementDailySlots = dailySlots;
    conf.globals->AchievementDailyHighlight = AchievementDataId();
}

// Builds the function that prepares the player's state before the game starts. The id is fixed
// because draws depend on the player: with another one the drawn rows would differ.
std::function<void(TestGame::PlayerState&)> Having(std::vector<std::tuple<const char*, AchievementStage, int32_t>> achievements) {
    return [=](TestGame::PlayerState& state) {
        state.Id = "p7";
        for (auto& [id, stage, progression] : achievements) {
            auto& added = AddRecord(state.Achievements, &Pb::Game::AchievementState::AchievementId, std::string(id));
            added.Stage = int32_t(stage);
            added.Progression = progression;
        }
    };
}

// The client hands every step back to the rules; a step can lead to more.
void HandBack(TestGame& game) {
    for (game.Settle(); !game.Events.empty(); game.Settle())
        for (auto& event : std::exchange(game.Events, {}))
            if (auto* step = dynamic_cast<AchievementProgressionEvent*>(event.get()))
                game.Metagame().AchievementEngine->ProcessProgression(step->AchievementDataId, step->Increase, step->Source, step->Action,
                                                                      step->TrackingInstanceId);
}

// Unlike its namesake in the account tests, this leaves the requests in place, so the expected
// lists grow through a test unless it clears them itself.
std::vector<std::string> Sent(const TestGame& game) {
    std::vector<std::string> names;
    for (auto& request : game.Requests.All) names.emplace_back(Pb::FindMessage(request.MessageId)->FullName);
    // Keeps what follows the last dot. Without a dot, rfind gives npos, which plus one wraps to 0,
    // and nothing is erased.
    for (auto& name : names) name.erase(0, name.rfind('.') + 1);
    return names;
}

TEST(Achievements, AreDrawnByPlayerDayAndSlot) {
    struct Case {
        const char* Date;
        std::vector<std::string> Before, After;
    };
    // The third case shares its day with the first but draws from fewer rows: the first slot may
    // not take C or E, which later slots still hold, and ends at D instead of B. The B it gave up
    // is then free for the second slot, and the third gets its own E back.
    const Case cases[] = {
        {"2026-01-05 12:00", {}, {"B", "D", "E"}},
        {"2026-01-06 12:00", {"B", "D", "E"}, {"C", "D", "E"}},
        {"2026-01-05 12:00", {"B", "C", "E"}, {"D", "B", "E"}}, // a slot can have its own back, not that of a later one
    };
    // Configures and refreshes in one go, so that the same function can run on the server's game
    // with identical rows. "Elsewhere" belongs to another pool and must never turn up.
    auto refresh = [](TestGame& game) {
        std::vector<AchievementData> rows;
        for (auto id : {"A", "B", "C", "D", "E"}) rows.push_back(Row(id, Daily, 10, "pool"));
        rows.push_back(Row("Elsewhere", Daily, 10, "other"));
        Configure(game, rows, {"pool", "pool", "pool"});
        game.Metagame().AchievementEngine->TryRefresh(Daily);
    };
    for (auto& test : cases) {
        SCOPED_TRACE(test.Date);
        TestGame game("veteran", [&](auto& state) {
            state.Id = "p7";
            state.DailySlots = test.Before;
            for (auto& id : test.Before) AddRecord(state.Achievements, &Pb::Game::AchievementState::AchievementId, id).Stage = 1;
        });
        game.Clock.Now = ParseDate(test.Date);
        refresh(game);
        EXPECT_EQ(game.Player().AchievementSlots(Daily), test.After);
        EXPECT_EQ(TimeOf(game.Requests.Last<C2S_AchievementRefreshDaily>().Time), game.Clock.Now);
        ExpectRepeatable(game, refresh);
        refresh(game);
        EXPECT_EQ(game.Requests.All.size(), 1u); // until the next day
        // From 12:00 this lands exactly on midnight, which still counts as the old day; the
        // smallest step of the clock beyond it allows the next refresh.
        game.Clock.Pass(12 * 3600);
        refresh(game);
        EXPECT_EQ(game.Requests.All.size(), 1u); // which is not over before its first moment
        game.Clock.Now++;
        refresh(game);
        EXPECT_EQ(game.Requests.All.size(), 2u);
    }
}

TEST(Achievements, OnlyThoseThatFitAreDrawn) {
    // The copies of `fits` each break a single condition. Their ids begin with "Duel" so that they
    // pass the season's filter set below and are left out only for that one reason. "Fits" itself
    // fails that filter, which leaves "Duel02" as the sole choice of its pool.
    auto fits = Row("Fits", Pvp, 10, "pool"), young = fits, old = fits, weekly = fits, bound = fits,
         season = Row("Duel02", Pvp, 10, "pool");
    auto all = Row("All", Pvp, 10, "PvpAll"), taken = Row("Taken", Pvp, 10, "PvpAll"), chained = Row("Chained", Pvp, 10, "PvpAll");
    young.Id = AchievementDataId("Duel03");
    // The veteran's rank lies between the two limits, at 25, so 26 as a minimum and 24 as a
    // maximum each miss it by one.
    young.MinRank = 26;
    old.Id = AchievementDataId("Duel04");
    old.MaxRank = 24;
    weekly.Id = AchievementDataId("Duel05");
    weekly.Type = Weekly;
    bound.Id = AchievementDataId("Duel06");
    // Prerequisites are followed beyond the first level: "Chained" is collected, but it needs
    // "Taken", which is still in progress, so this row stays out.
    bound.PrequisiteIds = {AchievementDataId("Chained")};
    chained.PrequisiteIds = {AchievementDataId("Taken")}; // itself collected, but not what it needed
    auto own = Row("Own", Persistent);
    // A row that needs itself would send a plain recursive check round for ever. "All" depends on
    // it and still has to be drawn.
    own.PrequisiteIds = all.PrequisiteIds = {own.Id};     // it needs itself, and has been collected all the same

    TestGame game("veteran", Having({{"Taken", AchievementStage::InProgress, 0}, {"Chained", AchievementStage::Collected, 0},
                                     {"Own", AchievementStage::Collected, 0}}));
    Configure(game, {fits, young, old, weekly, bound, season, all, taken, chained, own});
    auto& globals = *game.Config().globals;
    globals.AchievementPvpSlots = {"pool", "PvpAll", "nothing"};
    globals.AchievementPvpHighlight = AchievementDataId();
    auto& engine = *game.Metagame().AchievementEngine;
    engine.TryRefresh(Pvp);
    EXPECT_THAT(game.Requests.All, IsEmpty()); // before a season is known

    PvPSeasonUpdatedAction info;
    info.Seasons = {std::make_shared<Pb::Game::PvPSeason>()};
    info.Seasons[0]->SeasonId = "season1";
    info.Seasons[0]->Status = Pb::Game::PvPSeason::SeasonStatus::Active;
    // The season names the beginning of the ids that belong to it. Rows of the pool "PvpAll" are
    // exempt, since "All" is drawn without matching.
    game.Config().pvpSeasons.At(PvPSeasonDataId("season1")).AchievementIds = {"Duel"};
    game.Do(info);
    // Drops the events of the season update, so that the check after the refresh sees only its
    // own.
    game.Told();
    engine.TryRefresh(Pvp);
    // Three slots were configured and two are filled: a pool without any rows adds no entry, not
    // even an empty one.
    EXPECT_THAT(game.Player().AchievementSlots(Pvp), ElementsAre("Duel02", "All"));
    EXPECT_THAT(game.Told(), ElementsAre("AchievementRefreshPvpEvent"));
    game.Requests.All.clear();
    engine.TryRefresh(Pvp);
    EXPECT_THAT(game.Requests.All, IsEmpty());
}

TEST(Achievements, ARefreshWaitsForTheRewards) {
    TestGame game("veteran", [](auto& state) {
        // Completed but not collected: a refresh now would take the reward from the player, so
        // TryRefresh has to do nothing until it's collected.
        Having({{"Done", AchievementStage::Completed, 10}})(state);
        state.DailySlots = {"Done"};
    });
    auto once = Row("Once", Daily, 10, "pool");
    once.OneTime = true;
    Configure(game, {Row("Done", Daily), once}, {"pool"});
    auto& engine = *game.Metagame().AchievementEngine;
    engine.TryRefresh(Daily);
    EXPECT_THAT(game.Requests.All, IsEmpty());
    EXPECT_TRUE(engine.TryCollect(AchievementDataId("Done")));
    EXPECT_FALSE(engine.TryCollect(AchievementDataId("Done")));
    // Collecting takes the daily row back to None, which is why the second TryCollect above finds
    // nothing to give.
    EXPECT_EQ(game.Player().GetAchievementStage(AchievementDataId("Done")), AchievementStage::None);
    engine.TryRefresh(Daily);
    EXPECT_THAT(game.Player().AchievementSlots(Daily), ElementsAre("Once"));

    game.Player().SetAchievementStage(once.Id, AchievementStage::Completed);
    EXPECT_TRUE(engine.TryCollect(once.Id));
    // A full day is needed here, or the refresh would be held back by the date and prove nothing
    // about OneTime. The only row of the pool can't return, so the slot stays, but empty.
    game.Clock.Pass(86'400);
    engine.TryRefresh(Daily);
    EXPECT_THAT(game.Player().AchievementSlots(Daily), ElementsAre("")); // never again
}

// What an operation counts is sent after the operation itself; a goal carries its surplus on to the next one of its ladder.
TEST(Achievements, CountAndContinue) {
    TestGame game("veteran", Having({{"Runner01", AchievementStage::InProgress, 8},
                                     {"Runner02", AchievementStage::Collected, 0},
                                     {"Runner04", AchievementStage::InProgress, 0},
                                     {"PersistentCompletion01", AchievementStage::InProgress, 0}}));
    // The player's Runner records form a ladder by number. Only 01 is in progress and configured:
    // 02 is already collected, 03 isn't started, 04 has no row and 05 has no record yet.
    auto first = Row("Runner01", Persistent, 10, "", "Runner03"), third = Row("Runner03", Persistent, 10),
         count = Row("PersistentCompletion01", Persistent, 5);
    third.Cumulative = true;
    first.Gold = 100;
    // The rows are captured by copy, so Gold and Cumulative have to be set before this line; a
    // later change would reach neither game.
    auto configure = [=](TestGame& game) {
        Configure(game, {first, Row("Runner02", Persistent), third, Row("Runner05", Persistent), count});
    };
    configure(game);
    auto& engine = *game.Metagame().AchievementEngine;
    auto& player = game.Player();

    engine.ProgressAllValid("Runner", 5, TrackingSource::battle, "ran");
    // Nothing has changed yet: the increase exists only as an event until HandBack returns it.
    EXPECT_THAT(game.Requests.All, IsEmpty());
    HandBack(game);
    EXPECT_THAT(Sent(game), ElementsAre("C2S_AchievementProgression"));
    EXPECT_EQ(game.Requests.Last<C2S_AchievementProgression>().Increase, 5);
    ExpectRepeatable(game, [&](TestGame& server) {
        configure(server);
        server.Metagame().AchievementEngine->ProcessProgression(first.Id, 5, TrackingSource::battle, "ran", {});
    });
    // 8 + 5 would be 13, but the progress stops at the goal of 10. The request still carries the
    // full increase of 5, and the server's game has to come to the same result from it.
    EXPECT_EQ(player.GetAchievementProgression(first.Id), 10);
    EXPECT_EQ(player.GetAchievementStage(first.Id), AchievementStage::Completed);
    // A goal that's completed takes no more: neither state nor request follows, and the count of
    // requests stays at one.
    engine.ProcessProgression(first.Id, 1, TrackingSource::battle, "late", {});
    EXPECT_EQ(game.Requests.All.size(), 1u);

    int32_t gold = player.Gold();
    EXPECT_TRUE(engine.TryCollect(first.Id));
    ExpectRepeatable(game, [&](TestGame& server) {
        configure(server);
        server.Metagame().AchievementEngine->TryCollect(first.Id);
    });
    EXPECT_EQ(player.Gold(), gold + 100);
    // Right after the collection, Runner03 already reads 10, its own goal, though nobody ran
    // again. Without Cumulative it would have had to start low. Once the events are handed back it
    // can be claimed itself.
    EXPECT_EQ(player.GetAchievementProgression(third.Id), 10);
    HandBack(game);
    EXPECT_THAT(Sent(game), ElementsAre("C2S_AchievementProgression", "C2S_AchievementCollected", "C2S_AchievementProgression",
                                        "C2S_AchievementProgression"));
    // PersistentCompletion01 counts collected goals of the persistent kind; the one collection so
    // far makes 1 of 5.
    EXPECT_EQ(player.GetAchievementProgression(count.Id), 1);
    EXPECT_THAT(engine.GetClaimablePersistentAchievements(), ElementsAre(third.Id));

    player.AddAchievement(AchievementDataId("Runner05"), AchievementStage::InProgress, 0);
    game.Requests.All.clear();
    // The search goes up the numbers and ends at the first id without a row, so Runner05 isn't
    // reached although it's both configured and in progress.
    engine.ProgressAllValid("Runner", 5, TrackingSource::battle, "ran"); // 04 is missing in the configuration
    HandBack(game);
    EXPECT_THAT(game.Requests.All, IsEmpty());
}

TEST(Achievements, GuardiansFollowTheLevel) {
    // Here the increase of 1 doesn't matter: the progress is set to the player's level, 25, not to
    // 3 + 1. Guardian01 is cut to its goal of 20 and completed, while Guardian02 stands at 25 of
    // 40.
    TestGame game("veteran", Having({{"Guardian01", AchievementStage::InProgress, 3}, {"Guardian02", AchievementStage::InProgress, 3}}));
    Configure(game, {Row("Guardian01", Persistent, 20), Row("Guardian02", Persistent, 40)});
    auto& engine = *game.Metagame().AchievementEngine;
    engine.ProgressAllValid("Guardian", 1, TrackingSource::battle, "level_up");
    HandBack(game);
    auto& player = game.Player();
    EXPECT_EQ(player.GetAchievementStage(AchievementDataId("Guardian01")), AchievementStage::Completed);
    EXPECT_EQ(player.GetAchievementProgression(AchievementDataId("Guardian01")), 20);
    EXPECT_EQ(player.GetAchievementProgression(AchievementDataId("Guardian02")), 25);
    EXPECT_EQ(game.Requests.Last<C2S_AchievementProgression>().Increase, 0);
    engine.ProgressAllValid("Guardian", 1, TrackingSource::battle, "level_up");
    HandBack(game);
    // Repeating the event sends nothing: the first goal is completed and the second already shows
    // the current level.
    EXPECT_EQ(game.Requests.All.size(), 2u);
}

// The screens keep showing the hero; only the first collection of a login gives him.
TEST(Achievements, AListedHeroIsGivenOnce) {
    TestGame game("veteran", Having({{"Weekly", AchievementStage::Completed, 10}}));
    auto row = Row("Weekly", Weekly);
    row.HeroIds = {HeroDataId("FireBrakka1")};
    row.Elements = {Elements::Water};
    row.Star3ExpMaterials = 1;
    Configure(game, {row});
    auto& engine = *game.Metagame().AchievementEngine;
    auto heroes = [&] { return game.Player().HeroCollection().CollectedHeroCount(); };
    int32_t had = heroes();
    EXPECT_TRUE(engine.TryCollect(row.Id));
    // One for the listed hero and one for the material of three stars, which counts as a hero of
    // the collection too. The second collection brings only the material, hence + 3 in total and
    // not + 4.
    EXPECT_EQ(heroes(), had + 2);
    game.Player().AddAchievement(row.Id, AchievementStage::Completed, 10);
    EXPECT_TRUE(engine.TryCollect(row.Id));
    EXPECT_EQ(heroes(), had + 3);
    // The row has to keep its hero, because the screens read the same configuration; what was
    // given is remembered elsewhere.
    EXPECT_EQ(game.Config().achievements.At(row.Id).HeroIds.size(), 1u);
}

TEST(Achievements, AHighlightGoesOnUntilItsFamilyIsRefreshed) {
    TestGame game("veteran", [](auto& state) {
        Having({{"Old", AchievementStage::Collected, 0}, {"Old2", AchievementStage::InProgress, 0}})(state);
        state.PreviousDailyHighlightId = "Old";
    });
    auto first = Row("First", Daily, 1, "", "Second");
    first.OneTime = true;
    // Two families: First leads to Second, and Old to Old2. Second names a successor without a
    // row, so a walk along the family has to end there.
    Configure(game, {first, Row("Second", Daily, 1, "", "Gone"), Row("Old", Daily, 1, "", "Old2"), Row("Old2", Daily)});
    auto& engine = *game.Metagame().AchievementEngine;
    auto& player = game.Player();
    EXPECT_EQ(engine.CurrentHighlight(Daily), AchievementDataId());
    game.Config().globals->AchievementDailyHighlight = first.Id;
    // Asking for the highlight isn't a pure read. When the configured id differs from the running
    // family, the call starts the new one, sends the reset and ends the old family, so Old2 is no
    // longer active.
    EXPECT_EQ(engine.CurrentHighlight(Daily), first.Id); // starts it
    EXPECT_THAT(Sent(game), ElementsAre("C2S_AchievementResetDailyHighlight"));
    EXPECT_FALSE(engine.IsActive(AchievementDataId("Old2")));

    player.SetAchievementStage(first.Id, AchievementStage::Completed);
    engine.TryCollect(first.Id);
    EXPECT_EQ(engine.CurrentHighlight(Daily), AchievementDataId("Second"));
    engine.TryRefresh(Daily);
    // The daily refresh lets the family begin again at First, although that row is OneTime and has
    // been collected. The call in this line, not the refresh, sends the second reset.
    EXPECT_EQ(engine.CurrentHighlight(Daily), first.Id);
    EXPECT_FALSE(engine.IsActive(AchievementDataId("Second")));
    EXPECT_THAT(Sent(game), ElementsAre("C2S_AchievementResetDailyHighlight", "C2S_AchievementCollected", "C2S_AchievementRefreshDaily",
                                        "C2S_AchievementResetDailyHighlight"));
}

TEST(Achievements, AHighlightMayLeadBackToItsFirst) {
    TestGame game;
    // Each row names the other as its successor, so following the links alone never ends, and
    // OneTime keeps either from simply being started again.
    auto first = Row("First", Daily, 1, "", "Second"), second = Row("Second", Daily, 1, "", "First");
    first.OneTime = second.OneTime = true;
    Configure(game, {first, second});
    game.Config().globals->AchievementDailyHighlight = first.Id;
    auto& engine = *game.Metagame().AchievementEngine;
    for (auto& id : {first.Id, second.Id}) {
        EXPECT_EQ(engine.CurrentHighlight(Daily), id);
        game.Player().SetAchievementStage(id, AchievementStage::Completed);
        engine.TryCollect(id);
    }
    // With both collected the walk stays at Second instead of wrapping round to First; only the
    // explicit reset opens the circle again.
    EXPECT_EQ(engine.CurrentHighlight(Daily), second.Id);                   // until the next day
    engine.ResetHighlight(Daily);
    EXPECT_EQ(engine.CurrentHighlight(Daily), first.Id);
}

}
