/*
 * Checks how the metagame starts, resolves its texts and runs its routines. The tests that need a
 * game build their own, so draws, queued actions and events are not shared between them. Routines
 * are driven by hand: Step runs to the next yield and tells whether there was one, Take hands out
 * what was yielded. LogLines gathers what is logged while it lives, and comparing its whole list
 * also catches lines nobody expected.
 */
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/game/game_flow.h"
#include "engine/messages/actions.h"
#include "engine/messages/game_events.h"
#include "engine/rules/heroes/party_engine.h"
#include "engine/rules/map/dungeon_engine.h"
#include "protocol/config.h"
#include "tests/support/log_lines.h"
#include "tests/support/test_game.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Engine;
using testing::ElementsAre;

// --- construction ---

TEST(Metagame, StartsWithOneEmptyPartyAndItsOwnDraws) {
    TestGame game;
    auto& parties = *game.Metagame().PartyEngine;
    ASSERT_EQ(parties.Parties().size(), 1u);
    // Free slots are there as empty ids, so a new party has PartySize slots and not none.
    EXPECT_EQ(parties.Parties()[0].Heroes(), std::vector<HeroId>(size_t(game.Config().globals->PartySize)));
    EXPECT_EQ(parties.ReinforcementSkill, SkillDataId("None"));
    // Draws count from 0, so the sixth is child 5. The strings hold the seed as well as the value.
    EXPECT_EQ(game.Metagame().Random.Next().ToString(), (game.Game.Noise["metagame"][5]).ToString());  // the first five are nobody's
    EXPECT_EQ(game.Metagame().NewPlayerNoise().Value(), QorNoise("veteran").Value());
}

// --- texts and features ---

static Metagame::Texts TextsOf(const std::vector<std::pair<std::string, std::string>>& rows) {
    Pb::Config::L10N texts;
    for (auto& [key, value] : rows) {
        // The row's type is taken from the list itself. The index inside decltype is not
        // evaluated, so the empty list is not read.
        auto& row = *texts.Data.emplace_back(std::make_shared<std::remove_reference_t<decltype(*texts.Data[0])>>());
        row.Key = key;
        row.Value = value;
    }
    return Metagame::CreateLocalization(texts);
}

TEST(Metagame, TextsReferToOthers) {
    LogLines lines;
    using Rows = std::vector<std::pair<std::string, std::string>>;
    struct Case { Rows Texts; std::string Expected; };                      // of the text "a"
    // Rows are resolved in their order, and a text put in is not searched again. With b before a,
    // b is already "<3>" when a takes it; with a first, a takes the raw "<${c}>". A reference that
    // finds no key, or has no closing brace, stays as written.
    const Case cases[] = {
        {{{"A", "one ${b} three"}, {"B", "two"}}, "one two three"},
        {{{"b", "two"}, {"a", "${b}${b}"}}, "twotwo"},
        {{{"b", "<${c}>"}, {"c", "3"}, {"a", "${b}"}}, "<3>"},              // an earlier one has its own resolved
        {{{"a", "${b}"}, {"b", "<${c}>"}, {"c", "3"}}, "<${c}>"},
        {{{"a", "${B} ${b}"}, {"b", "two"}}, "${B} two"},                   // only keys in lower case
        {{{"a", "${b} ${b"}, {"b", "{0}"}}, "{0} ${b"},
        {{{"a", "first"}, {"A", "second"}}, "first"},
    };
    // Keys are stored in lower case, so "a" also finds the row written as "A"; at() throws if
    // there is none.
    for (auto& [texts, expected] : cases) EXPECT_EQ(TextsOf(texts).at("a"), expected);
    // Only the last case repeats a key once the case is dropped. The references left unresolved
    // above log nothing.
    EXPECT_THAT(lines, ElementsAre("The text 'a' has come twice, the first one counts."));
}

TEST(Metagame, LooksTextsUpInAnyCase) {
    TestGame game;
    auto& metagame = game.Metagame();
    EXPECT_EQ(metagame.GetLocalization(""), "");
    EXPECT_EQ(metagame.GetLocalization("No.Such.Text"), "No.Such.Text");
    EXPECT_EQ(GetLocalization("DUNGEON.dung1.Name"), metagame.GetLocalization("dungeon.dung1.name"));
    // A missing text would come back as its key, so a difference proves that one was found.
    EXPECT_NE(GetLocalization("dungeon.dung1.name"), "dungeon.dung1.name");

    auto& countries = metagame.GetCountryCodes();
    EXPECT_EQ(countries.size(), 250u);
    // A set drops repeats, so the equal size shows that no code comes twice.
    EXPECT_EQ(std::set(countries.begin(), countries.end()).size(), 250u);
}

TEST(Metagame, SilentMazeShopDrawsNothing) {
    TestGame game;
    game.Config().globals->MazeShopSpeechCount = 0;
    EXPECT_EQ(game.Metagame().GetRandomMazeShopSpeech(), "...");
    // Still child 5, as in a fresh game: with a count of 0 no draw is used up, and later draws
    // stay where they were.
    EXPECT_EQ(game.Metagame().Random.Next().ToString(), game.Game.Noise["metagame"][5].ToString());
}

// --- actions and events ---

static std::shared_ptr<InfoEvent> Told(const char* notification) {
    auto event = std::make_shared<InfoEvent>();
    event->NotificationId = NotificationDataId(notification);
    return event;
}

TEST(Metagame, EventsWaitForActionsAndActionsForEachOther) {
    LogLines lines;
    TestGame game;
    auto& queue = game.Game.ActionQueue;
    // The result is dropped on purpose: the call takes away what was posted before, so that only
    // a, b and c are told below.
    game.Game.Events().GetEvents();
    for (auto* text : {"a", "b", "c"}) game.Game.Events().Post(Told(text));
    queue.push_back(std::make_shared<PvPBattleStartResponseAction>());      // was read from the queue by the entry to the battle
    queue.push_back(std::make_shared<StartAction>());                       // nobody handles it there
    // One run deals with one action. This one yields the routine for the battle's response and
    // ends; the empty log shows that StartAction has not been touched.
    auto run = game.Metagame().MetagameRoutine();
    ASSERT_TRUE(run.Step());
    EXPECT_TRUE(std::holds_alternative<Routine>(run.Take()));
    EXPECT_FALSE(run.Step());
    EXPECT_TRUE(lines.empty());
    // The second run meets StartAction, logs it and ends without a yield, so the events are still
    // waiting.
    EXPECT_FALSE(game.Metagame().MetagameRoutine().Step());
    EXPECT_THAT(lines, ElementsAre("Unhandled action StartAction"));

    // With the queue empty, a third run gets to the events and yields them in the order they were
    // posted.
    run = game.Metagame().MetagameRoutine();
    std::string told;
    while (run.Step()) {
        Yielded value = run.Take();
        if (!std::holds_alternative<std::shared_ptr<GameEvent>>(value)) break;
        // Casting to a reference throws on an event of another type, so a stray one fails the
        // test.
        told += dynamic_cast<InfoEvent&>(*std::get<std::shared_ptr<GameEvent>>(value)).NotificationId.StringValue();
    }
    EXPECT_EQ(told, "abc");
    EXPECT_TRUE(run.Step());                                                // waits on
    game.Metagame().DungeonEngine->CurrentDungeonId = DungeonId("dung1");
    EXPECT_FALSE(run.Step());                                               // so that the dungeon can be entered
}

// Hands back one inside the other.
static Routine Nest(int depth, int* open) {
    // Runs when the coroutine's body is left or its frame destroyed, so the counter holds the
    // routines begun and not yet ended, also after an exception.
    TrackingScope scope([=] { --*open; });
    ++*open;
    if (depth > 1) co_yield Nest(depth - 1, open);
    else co_yield Told("deepest");
}

TEST(Metagame, RoutinesNestTwentyDeep) {
    TestGame game;
    game.Clock.Now = -1000;                                                 // no second has begun, so no timer is looked at
    int open = 0;
    // The outermost routine and twenty inside it. RunNested runs the inner routines itself, so the
    // first value to come out is the deepest one's event.
    auto passes = game.Game.Flow().RunNested(Nest(21, &open));
    ASSERT_TRUE(passes.Step());
    EXPECT_TRUE(std::holds_alternative<std::shared_ptr<GameEvent>>(passes.Take()));
    EXPECT_EQ(open, 21);
    EXPECT_FALSE(passes.Step());
    EXPECT_EQ(open, 0);
    // One level more throws. The routines already open are still taken down, which brings the
    // counter back to 0.
    EXPECT_THROW(game.Game.Flow().RunNested(Nest(22, &open)).Step(), std::runtime_error);
    EXPECT_EQ(open, 0);
}

TEST(Metagame, RegistersForPushMessagesAtOnceAndKeepsTheTokenToItself) {
    TestGame game;
    EngineLog.Enabled = true;
    LogLines lines;
    RegisterForGooglePushNotificationsAction action;
    action.DeviceToken = "secret";
    game.Game.SendAction(std::make_shared<RegisterForGooglePushNotificationsAction>(action));
    // The switch is global and would stay on for the tests that follow.
    EngineLog.Enabled = false;
    // The request is there without any routine having been stepped.
    EXPECT_EQ(game.Requests.Last<Pb::Messages::C2S_PushNotificationsRegisterForGoogle>().DeviceToken.Get(), "secret");
    // Only the action's type is logged; a line with the token would break the exact match.
    EXPECT_THAT(lines, ElementsAre("RegisterForGooglePushNotificationsAction"));
}
