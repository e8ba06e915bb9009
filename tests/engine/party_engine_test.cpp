/*
 * Checks the editing of parties from the first change to the request. An edit runs through
 * BeginPartyEdit, then TryAddToParty or TryRemoveFromParty, then ConfirmParty, which checks the
 * result before anything is sent. Changes show in the list of parties at once, before they are
 * confirmed. A refusal reaches the player as an InfoEvent, which the tests read after settling the
 * game.
 */
#include "engine/messages/actions.h"
#include "engine/messages/game_events.h"
#include "engine/player/hero_collection.h"
#include "engine/player/party.h"
#include "engine/rules/heroes/party_engine.h"
#include "tests/support/replay.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Engine;
using testing::ElementsAre;

// The veteran has the parties h1 to h5 and h6 to h9.
struct PartyEngineTest : testing::Test {
    TestGame Game;
    PartyEngine& Parties = *Game.Metagame().PartyEngine;
    PartyEngineTest() { Parties.LoadParties(); }

    // Writes a space after each slot, so a free one is a space alone: "h9 h8    " has three free
    // slots at its end. A party that doesn't exist throws.
    std::string Heroes(size_t party) const {
        std::string text;
        for (auto& hero : Parties.Parties().at(party)) text += hero.StringValue() + " ";
        return text;
    }
    // Settling first lets waiting events come out. The answer is the latest InfoEvent, or an empty
    // text if there was none.
    std::string Refusal() {
        Game.Settle();
        auto info = Game.Last<InfoEvent>();
        return info ? info->NotificationId.StringValue() : "";
    }
};

TEST_F(PartyEngineTest, ChangesShowAtOnceAndAreSentWhenConfirmed) {
    // Takes the game as a parameter because the same steps are repeated on a second one below, so
    // it must not touch the fixture's members.
    auto edit = [](TestGame& game) {
        auto& parties = *game.Metagame().PartyEngine;
        // The second game has not gone through the fixture's constructor and has to load its
        // parties here.
        parties.LoadParties();
        parties.BeginPartyEdit(PartyType::Normal);
        EXPECT_TRUE(parties.TryRemoveFromParty(PartyType::Normal, HeroId("h1")));
        EXPECT_TRUE(parties.TryAddToParty(PartyType::Normal, HeroId("h8")));
        parties.ForcePartyLeader(PartyType::Normal);
    };
    edit(Game);
    // Removing h1 frees the first slot, and h8, added without an index, takes it and leads.
    EXPECT_EQ(Heroes(0), "h8 h2 h3 h4 h5 ");
    EXPECT_TRUE(Game.Requests.All.empty());

    EXPECT_TRUE(Parties.ConfirmParty(PartyType::Normal));
    auto request = Game.Requests.Last<Pb::Messages::C2S_ConfirmParty>();
    EXPECT_EQ(request.EditedPartyIndex, 0);
    EXPECT_THAT(request.Parties.at(0)->Heroes, ElementsAre("h8", "h2", "h3", "h4", "h5"));
    ExpectRepeatable(Game, [&](TestGame& server) {
        edit(server);
        server.Metagame().PartyEngine->ConfirmParty(PartyType::Normal);
    });
}

TEST_F(PartyEngineTest, SaysWhyAHeroDoesNotJoin) {
    Parties.BeginPartyEdit(PartyType::Normal);
    // An index of -1 asks for a free slot, and all five are taken.
    EXPECT_EQ(Parties.TryAddToPartyInternal(HeroId("h8"), -1).ReasonId, "PartyFull");
    EXPECT_EQ(Refusal(), "PartyFull");
    // A slot is named here, so a full party is no obstacle; h2 is refused because he already
    // stands in another one.
    EXPECT_EQ(Parties.TryAddToPartyInternal(HeroId("h2"), 0).Reason, "Hero 'h2' is already added to the party!");
    EXPECT_EQ(Parties.TryAddToPartyInternal(HeroId("stranger"), 0).Reason, "Tried to add a friend hero stranger as a normal party member!");
    EXPECT_EQ(Heroes(0), "h1 h2 h3 h4 h5 ");
}

// One list serves dungeons, guild bosses and PvP attacks; only the maze has another.
TEST_F(PartyEngineTest, EventsTellWhichListHasChanged) {
    for (PartyType type : {PartyType::PvP, PartyType::GuildBoss}) {
        Parties.BeginPartyEdit(type);
        Parties.TryRemoveFromParty(type, HeroId("h2"));
        Game.Settle();
        // Both types edit the normal list, so the event names Normal and not the type that was
        // passed in.
        EXPECT_EQ(Game.Last<RemoveFromPartyEvent>()->PartyType, PartyType::Normal);
    }
}

TEST_F(PartyEngineTest, ANewPartyThatIsRefusedCanBeGoneOnWith) {
    Parties.CreateNewParty(PartyType::Normal);
    Parties.BeginPartyEdit(PartyType::Normal);
    // Index 1 leaves the first slot free, and a party without a hero there has no leader.
    Parties.TryAddToParty(PartyType::Normal, HeroId("h8"), 1);
    EXPECT_FALSE(Parties.ConfirmParty(PartyType::Normal));
    EXPECT_EQ(Refusal(), "Party.NoLeader");
    EXPECT_THAT(Parties.GetCurrentParty(PartyType::Normal).Heroes(), testing::Contains(HeroId("h8"))) << "The player still sees him.";
    // The edit is still open after the refusal, so it goes on without another BeginPartyEdit.
    Parties.TryAddToParty(PartyType::Normal, HeroId("h9"), 0);
    EXPECT_TRUE(Parties.ConfirmParty(PartyType::Normal));
    EXPECT_EQ(Heroes(2), "h9 h8    ");
    EXPECT_EQ(Parties.Parties().size(), 3u);
}

TEST_F(PartyEngineTest, PartiesComeAndGo) {
    for (int touches = 0; touches < 2; touches++) Parties.CreateNewParty(PartyType::Normal);
    Parties.BeginPartyEdit(PartyType::Normal);                              // and nobody joins it
    EXPECT_TRUE(Parties.ConfirmParty(PartyType::Normal));
    // The new parties had no heroes, so they are dropped, the index goes back to 0 and no request
    // is sent.
    EXPECT_EQ(Parties.Parties().size(), 2u);
    for (PartyType type : {PartyType::Normal, PartyType::PvP}) EXPECT_EQ(Parties.GetCurrentPartyIndex(type), 0);
    EXPECT_TRUE(Game.Requests.All.empty());

    Parties.CreateNewParty(PartyType::Normal);
    EXPECT_EQ(Parties.GetCurrentPartyIndex(PartyType::PvP), 1);             // of all kinds
    Parties.BeginPartyEdit(PartyType::Normal);
    Parties.TryAddToParty(PartyType::Normal, HeroId("h8"), 0);
    EXPECT_TRUE(Parties.ConfirmParty(PartyType::Normal));
    // Two parties were there already, so the new one is the third and has index 2.
    EXPECT_EQ(Parties.GetCurrentPartyIndex(PartyType::Normal), 2);
    EXPECT_EQ(Heroes(2), "h8     ");

    Parties.BeginPartyEdit(PartyType::Normal);                              // emptied, it goes
    Parties.TryRemoveFromParty(PartyType::Normal, HeroId("h8"));
    EXPECT_TRUE(Parties.ConfirmParty(PartyType::Normal));
    EXPECT_EQ(Parties.Parties().size(), 2u);
    // Index 2 went with its party, so the one before it is chosen.
    EXPECT_EQ(Parties.GetCurrentPartyIndex(PartyType::Normal), 1);
}

TEST_F(PartyEngineTest, TheLastHeroesAndALeaderStay) {
    // The list only shrinks here, so the party passed along is not used, but resize needs a value
    // all the same.
    Parties.Parties().resize(1, Party(Game.Metagame(), {}));
    Parties.BeginPartyEdit(PartyType::Normal);
    for (auto* hero : {"h1", "h2", "h3", "h4", "h5"}) Parties.TryRemoveFromParty(PartyType::Normal, HeroId(hero));
    // An emptied party is removed only while there are others; the last one is refused instead and
    // stays in edit.
    EXPECT_FALSE(Parties.ConfirmParty(PartyType::Normal));
    EXPECT_EQ(Refusal(), "Party.Empty");
    // Slot 3 is not the leader's, so the party is no longer empty but still cannot be confirmed.
    Parties.TryAddToParty(PartyType::Normal, HeroId("h2"), 3);
    EXPECT_FALSE(Parties.ConfirmParty(PartyType::Normal));
    EXPECT_EQ(Refusal(), "Party.NoLeader");
}

// While a war banner lasts, parties may be larger. When it ends they are cut, and come back with the next one.
TEST_F(PartyEngineTest, PartiesAreCutToTheirLimitAndRestored) {
    // Taken before the cut, which changes the parties themselves.
    auto kept = Parties.PartiesCopy();
    // A lower rank lowers MaxPartySize, which stands in for the end of the banner.
    Game.Player().MutableState().Rank = 1;
    Parties.ClampPartiesToMaxSize();
    for (auto& party : Parties.Parties()) EXPECT_LE(party.Cost(), Game.Player().MaxPartySize());
    EXPECT_NE(Heroes(0), "h1 h2 h3 h4 h5 ");
    // Fails only if both parties have lost their leader.
    EXPECT_FALSE(Parties.Parties()[0].Leader().IsEmpty() && Parties.Parties()[1].Leader().IsEmpty());
    Game.Player().HeroCollection().RemoveHero(HeroId("h3"), {});
    Parties.SetAllParties(std::move(kept));
    // h3 has left the collection in the meantime. His slot comes back free, and the others do not
    // move up.
    EXPECT_EQ(Heroes(0), "h1 h2  h4 h5 ");

    // Chooses the last party for the guild boss and then shortens the list to one. The index has
    // to come back into range, onto the party led by h1.
    Parties.SetPartyIndex(PartyType::GuildBoss, int32_t(Parties.Parties().size()) - 1, false);
    Parties.SetAllParties({Parties.Parties()[0]});
    EXPECT_TRUE(Parties.IsCurrentPartyLeader(PartyType::GuildBoss, HeroId("h1")));
}

TEST_F(PartyEngineTest, ALentHeroStandsBesideTheParty) {
    // An action without a hero is answered with a failure, not ignored.
    Game.Do(AddReinforcementAction());
    EXPECT_FALSE(Game.Last<AddToPartyEvent>()->Success);
    AddReinforcementAction own, lent;
    own.HeroId = HeroId("h7");
    Game.Do(own);
    // Here it is the other way round than in a party: only a hero who is not in the collection can
    // be lent.
    EXPECT_EQ(Game.Last<AddToPartyEvent>()->Reason, "Tried to add a collected hero h7 as a reinforcement!");
    EXPECT_TRUE(Parties.PartyFriendHero.IsEmpty());
    lent.HeroId = HeroId("lent1");
    Game.Do(lent);
    // The lent hero is reported one place behind the last slot, and GetFullParty puts him at the
    // end.
    EXPECT_EQ(Game.Last<AddToPartyEvent>()->Index, Parties.MaxPartyHeroCount());
    EXPECT_EQ(Parties.GetFullParty(PartyType::Normal).back(), HeroId("lent1"));
    Parties.CreateNewParty(PartyType::Normal);
    Parties.BeginPartyEdit(PartyType::Normal);
    Parties.TryAddToParty(PartyType::Normal, HeroId("h8"), 0);
    EXPECT_TRUE(Parties.ConfirmParty(PartyType::Normal));
    EXPECT_EQ(Parties.GetFullParty(PartyType::Normal).back(), HeroId("lent1")) << "also beside a new one";
    Game.Do(RemoveReinforcementAction());
    EXPECT_EQ(Game.Last<RemoveFromPartyEvent>()->HeroId, HeroId("lent1"));
}
