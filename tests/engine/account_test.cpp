/*
 * Plays account operations on a test game and checks three things: the player's state, the events
 * told to the client and the requests sent to the server. Actions go in through Game.Do or
 * straight to AccountEngine, and the requests pile up in Game.Requests until Sent reads them. Many
 * steps are followed by ExpectRepeatable, which is given the same operation to run on a game in
 * the server's role. Since requests and events accumulate, the order of the checks is part of each
 * test.
 */
#include "engine/messages/actions.h"
#include "engine/messages/game_events.h"
#include "engine/player/hero.h"
#include "engine/player/hero_collection.h"
#include "engine/player/records.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/heroes/party_engine.h"
#include "engine/rules/map/dungeon_engine.h"
#include "engine/rules/options/account_engine.h"
#include "tests/support/replay.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Engine;
using namespace Qor::Pb::Messages;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct AccountTest : testing::Test {
    TestGame Game{"new"};
    AccountEngine& Account = *Game.Metagame().AccountEngine;

    // Gives the short names of the requests since the last call and empties the list, so each call
    // starts a new stretch; some tests call it only to discard what came before.
    std::vector<std::string> Sent() {
        std::vector<std::string> names;
        for (auto& request : Game.Requests.All) {
            auto name = Pb::FindMessage(request.MessageId)->FullName;
            names.emplace_back(name.substr(name.rfind('.') + 1));
        }
        Game.Requests.All.clear();
        return names;
    }
};

TEST_F(AccountTest, NamesAreCheckedAsTheyRead) {
    // The refused name below differs from this word only in its first seven characters, where
    // digits stand in for letters: 0 for o, 7 for t, 1 for i and so on. The check has to match
    // them by look, not by equality.
    Game.Callbacks.BlockedWord = "otieasgt289";
    for (auto [name, valid, reason] : {std::tuple("", false, "Everybody has a name."),
                                       {"Rowan", true, "A fine name!"},
                                       {"0713456t289", false, "Not this one, please."}}) {
        auto check = Account.IsNameValid(name);
        EXPECT_EQ(check.Valid, valid);
        EXPECT_EQ(check.Reason, reason);
    }
    // The action carries no name. The answer is an event alone, and nothing goes to the server.
    CheckPlayerNameAction ask;
    Game.Do(ask);
    EXPECT_TRUE(Game.Last<CheckPlayerNameEvent>()->IsEmpty);
    EXPECT_THAT(Sent(), IsEmpty());
}

TEST_F(AccountTest, TheTutorialTellsTheServerEachStep) {
    Game.Do(StartTutorialAction());
    EXPECT_EQ(Game.Metagame().DungeonEngine->CurrentDungeonId.StringValue(), "tutorial1");
    EXPECT_EQ(Game.Player().GetTutorialStage(), TutorialStage::TutorialDungeon);
    ExpectRepeatable(Game, [](TestGame& server) { server.Do(StartTutorialAction()); });

    SelectInitialHeroAction select;
    select.HeroDataId = HeroDataId("FireTorvin1");
    Game.Do(select);
    auto hero = Game.Last<SelectInitialHeroEvent>()->HeroId;
    EXPECT_FALSE(Game.Metagame().HeroEngine->GetHero(hero).IsNew);
    EXPECT_EQ(Game.Metagame().PartyEngine->Parties()[0].Leader(), hero);
    EXPECT_GT(Game.Player().HeroCollection().CollectedHeroCount(), 1); // with those everybody starts with
    ExpectRepeatable(
        Game, [&](TestGame& server) { server.Do(select); }, 1);

    CreatePlayerAction create;
    create.Name = "Rowan";
    Game.Do(create);
    EXPECT_TRUE(Game.Last<ChangeNameEvent>()->Success);
    ExpectRepeatable(
        Game, [&](TestGame& server) { server.Do(create); }, 1);
    EXPECT_EQ(Game.Player().GetTutorialStage(), TutorialStage::SecondDungeon);
    // Sent hasn't been called before in this test, so this is the full record of the three
    // actions, in order. A request added to one of them, or sent in another order, shows up here.
    EXPECT_THAT(Sent(), ElementsAre("C2S_ChangeTutorialStage", "C2S_SelectInitialHero", "C2S_ChangeTutorialStage", "C2S_ChangeName",
                                    "C2S_ChangeTutorialStage"));

    // The same action with an empty name is refused locally: the event carries both a text and an
    // id for the reason, and no request follows.
    create.Name = "";
    Game.Do(create);
    auto refused = Game.Last<ChangeNameEvent>();
    EXPECT_EQ(refused->Reason, "Name '' is not valid!");
    EXPECT_EQ(refused->ReasonId, "NameNotValid");
    EXPECT_THAT(Sent(), IsEmpty());
}

TEST_F(AccountTest, UnlocksAndGiftsAreRepeatable) {
    const std::function<void(AccountEngine&)> operations[] = {
        [](auto& account) { account.UnlockTinkerer(); },
        [](auto& account) { account.UnlockRuneModification(); },
        [](auto& account) { account.GiveFuseTutorialResources(); },
        [](auto& account) { account.TrackSessionStart("", "device 1"); },
        [](auto& account) { account.MarkTutorialAsTriggered(TutorialSlideDataId("tutorial1Room1")); },
    };
    // Each operation runs first on the local account and is then compared on the server's side
    // before the next one starts, so later operations build on the state the earlier ones left.
    for (auto& operation : operations) {
        operation(Account);
        ExpectRepeatable(Game, [&](TestGame& server) { operation(*server.Metagame().AccountEngine); });
    }
    Sent();
    // This slide was already marked by the last operation, and marking it again must stay silent;
    // the requests of the loop are discarded first so that they don't hide one sent here.
    Account.MarkTutorialAsTriggered(TutorialSlideDataId("tutorial1Room1"));
    EXPECT_THAT(Sent(), IsEmpty());
}

// --- the server ---

TEST_F(AccountTest, AsksOnceWhetherTheServerIsThere) {
    std::vector<std::string> done;
    // Each question leaves a trace whichever way it ends: the plain name when the connection is
    // confirmed, "no ..." when it fails. A dropped question leaves neither, as "second" shows.
    // `done` is captured by reference and has to outlive the pending callbacks.
    auto ask = [&](const char* name) {
        Account.VerifyServerConnectionAndDoAction([&done, name] { done.push_back(name); },
                                                  [&done, name] { done.push_back(Format("no {0}", name)); });
    };
    auto answer = [&](int32_t index) {
        Engine::VerifyServerConnectionResponse response;
        response.Index = index;
        Game.Do(response);
    };
    ask("first");
    ask("second"); // dropped while the first waits
    EXPECT_THAT(Sent(), ElementsAre("C2S_VerifyConnection"));
    answer(1);
    EXPECT_THAT(done, ElementsAre("first"));
    ask("third");
    ServerReconnectedAction reconnected;
    reconnected.Msg = std::make_shared<S2C_Reconnected>();
    reconnected.Msg->LastMessageReceived = CreateTimestamp(5);
    // Reconnecting fails the question still open, so "third" ends as "no third". If the late
    // answer with index 2 were still accepted, a plain "third" would appear in `done` as well.
    Game.Do(reconnected);
    EXPECT_EQ(Game.Player().LastMessageReceived, 5);
    answer(2); // too late
    ask("fourth");
    // The dropped question used up no index: first had 1, third 2 and fourth 3. An answer counts
    // only if its index is that of the open question.
    EXPECT_EQ(Game.Requests.Last<C2S_VerifyConnection>().Index, 3);
    answer(3);
    EXPECT_THAT(done, ElementsAre("first", "no third", "fourth"));
}

TEST_F(AccountTest, SignsInWithAGamesService) {
    ExternalLocalAuthenticatedAction local;
    local.ExternalId = "g1";
    local.ExternalName = "Ro";
    local.Service = ExternalAuthService::GooglePlay;
    Game.Do(local);
    // The action and the request use different enums for the service, so this checks the
    // translation between them as well.
    EXPECT_EQ(Game.Requests.Last<C2S_ExternalAuthenticated>().Service, ExternalAuthenticationService::GooglePlay);
    EXPECT_EQ(Game.Player().State().GooglePlayId.Get(), ""); // until the server agrees
    ExternalAuthenticationConfirmedAction confirmed;
    confirmed.ExternalId = "g1";
    confirmed.ExternalName = "Ro";
    confirmed.Service = ExternalAuthService::GooglePlay;
    Game.Do(confirmed);
    EXPECT_EQ(Game.Player().State().GooglePlayId.Get(), "g1");
    ExpectRepeatable(Game, [&](TestGame& server) { server.Do(confirmed); });
    Sent();

    // Here the external account already belongs to another game. The player is asked through an
    // InfoEvent whose Calls hold the two replies: 0 confirms and 1 dismisses.
    ExternalContinueExistingGameAction other;
    other.ExternalId = "g1";
    other.Service = ExternalAuthService::GameCenter;
    other.PlayerName = "Rowan";
    other.PlayerRank = 12;
    Game.Do(other);
    auto question = Game.Last<InfoEvent>();
    EXPECT_EQ(question->NotificationId.StringValue(), "ContinueExistingGame");
    question->Calls.at(0)();
    EXPECT_EQ(Game.Requests.Last<C2S_ExternalContinueConfirmed>().Service, ExternalAuthenticationService::GameCenter);
    // Throws away the events told so far, so that the last check sees only the one raised by the
    // dismissal.
    Game.Told();
    question->Calls.at(1)();
    EXPECT_THAT(Sent(), ElementsAre("C2S_ExternalContinueConfirmed", "C2S_ExternalContinueDismissed"));
    EXPECT_THAT(Game.Told(), ElementsAre("ExternalContinueExistingGameDismissedEvent"));
}

}
