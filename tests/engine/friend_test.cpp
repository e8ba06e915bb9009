/*
 * Checks a Friend and a FuseRequest by themselves, fed by hand with the server's records instead
 * of through the friend rules. Refresh takes a status or a friend's record, the player's info if
 * there is one, and the Metagame, whose HeroEngine knows the lent hero by the Friend's HeroId. The
 * tests watch what a further Refresh or Update keeps and what it replaces.
 */
#include "engine/player/friend.h"

#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/hero_data.h"
#include "engine/player/hero.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/heroes/party_engine.h"
#include "protocol/game.h"
#include "tests/support/test_game.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Engine;

namespace {

struct FriendTest : testing::Test {
    TestGame Game;
    Metagame& Rules = Game.Metagame();
    // The first configured hero will do; the heroes table must not be empty, and Game must be
    // declared first.
    const HeroDataId Kind = Game.Config().heroes.begin()->first;
    Pb::Game::PublicPlayerInfo Info;

    FriendTest() {
        Info.Name = "Ida";
        Info.Rank = 12;
        Info.LeaderHeroDataId = Kind.StringValue();
        Info.LeaderHeroLevel = Info.LeaderHeroAbilityLevel = Info.LeaderHeroComboAbilityLevel = 1;
        Info.LeaderHeroAlignmentId = "ha1";
    }
};

TEST_F(FriendTest, InvitationsBringHonorOnce) {
    Friend ida(FriendId("p7"));
    ida.Refresh(FriendStatus::Inviter, &Info, Rules);
    EXPECT_EQ(ida.Collect(), 10);
    EXPECT_EQ(ida.Collect(), 0);
    ida.Refresh(FriendStatus::Invited, &Info, Rules);
    EXPECT_EQ(ida.Collect(), 0);
    ida.Accept();
    EXPECT_EQ(ida.ToString(), "[Friend: Id=p7, Name=Ida, Status=Friend, Rank=12]");
}

// The hero is only made anew when it has become another one.
TEST_F(FriendTest, TheLentHeroStaysWhileItIsTheSame) {
    Info.LeaderHeroAwakenState = std::make_shared<Pb::Game::AwakenState>();
    Info.LeaderHeroAlignmentId = "alignment of a newer game";
    Friend ida(FriendId("p7"));
    ida.Refresh(FriendStatus::Friend, &Info, Rules);
    // The lent hero is put in the party, so that the loop can see the choice follow a hero who is
    // made anew.
    auto hero = Rules.PartyEngine->PartyFriendHero = ida.HeroId;
    struct Case {
        void (*Change)(Pb::Game::PublicPlayerInfo& info);
        bool IsNew;
    };
    // Info keeps each change for the cases after it. A name, a rune or another PreviousSlot leaves
    // the hero as he is; another alignment, or an awaken state that is gone, makes a new one with
    // a new HeroId.
    const Case cases[] = {
        {[](auto& info) { info.Name = "Ida B."; }, false},
        {[](auto& info) { info.LeaderHeroRunes.push_back(std::make_shared<Pb::Game::RuneCompressedState>()); }, false},
        {[](auto& info) {
             info.LeaderHeroAwakenState = std::make_shared<Pb::Game::AwakenState>();
             info.LeaderHeroAwakenState->PreviousSlot = 2;
         },
         false},
        {[](auto& info) { info.LeaderHeroAlignmentId = "ha2"; }, true},
        {[](auto& info) { info.LeaderHeroAwakenState = nullptr; }, true},
    };
    for (auto& [change, isNew] : cases) {
        change(Info);
        ida.Refresh(FriendStatus::Friend, &Info, Rules);
        EXPECT_EQ(ida.HeroId != hero, isNew) << &change - &cases[0].Change;
        EXPECT_EQ(Rules.PartyEngine->PartyFriendHero, ida.HeroId);          // whoever was chosen goes along
        hero = ida.HeroId;
    }
}

TEST_F(FriendTest, NobodyKnownLendsADummy) {
    Game.Config().globals->DummyReinforcementHeroIds = {Kind};
    Friend stranger(FriendId("p8"));
    stranger.Refresh(Pb::Game::FriendState(), nullptr, Rules);
    EXPECT_EQ(stranger.Name, "Unknown");
    EXPECT_EQ(stranger.Rank, 1);
    EXPECT_EQ(Rules.HeroEngine->GetHero(stranger.HeroId).HeroDataId, Kind);
    stranger.Refresh(FriendStatus::Friend, &Info, Rules);
    stranger.Refresh(FriendStatus::Friend, nullptr, Rules);
    EXPECT_EQ(stranger.Name, "Ida");                                        // what was known stays
    auto hero = stranger.HeroId;
    // A hero the configuration lacks must not cost the rest of the info: the rank goes to 13,
    // while the hero known before stays.
    Info.LeaderHeroDataId = "hero of a newer game";
    Info.Rank = 13;
    stranger.Refresh(FriendStatus::Friend, &Info, Rules);
    EXPECT_EQ(stranger.Rank, 13);
    EXPECT_EQ(stranger.HeroId, hero);
    // Without an earlier hero to fall back on, the dummy steps in.
    Friend another(FriendId("p9"));
    another.Refresh(FriendStatus::Friend, &Info, Rules);
    EXPECT_EQ(Rules.HeroEngine->GetHero(another.HeroId).HeroDataId, Kind);
}

TEST_F(FriendTest, FuseRequestsEndFullOrInTime) {
    Game.Config().globals->GuildFuseRequestCooldownMinutes = 60;
    Pb::Game::GuildFuseRequest record;
    record.RequesterId = "p7";
    record.HeroId = "ph3";
    record.RequiredExperience = 100;
    record.CreatedAt = std::make_shared<Pb::Game::Timestamp>();
    record.CreatedAt->MillisecondsSinceEpoch = Game.Clock.Now;
    auto& donation = *record.Donations.emplace_back(std::make_shared<Pb::Game::GuildFuseDonation>());
    donation.DonatorId = "p9";
    donation.DonatedHeroes = {std::make_shared<Pb::Game::GuildFuseDonatedHero>(), std::make_shared<Pb::Game::GuildFuseDonatedHero>()};

    // The hero's id is shown to the requester: p7 sees ph3, while p1 gets an empty id.
    EXPECT_EQ(FuseRequest(record, PlayerId("p7")).HeroId, HeroId("ph3"));
    FuseRequest request(record, PlayerId("p1"));
    EXPECT_EQ(request.HeroId, HeroId());
    EXPECT_EQ(request.DonatedHeroes.size(), 2u);
    // 60 minutes are 3,600,000 milliseconds: one short of that the request is open, at exactly
    // that it is complete.
    Game.Clock.Now += 3'599'999;
    EXPECT_FALSE(request.IsComplete(Game.Config(), Game.Clock));
    Game.Clock.Now++;
    EXPECT_TRUE(request.IsComplete(Game.Config(), Game.Clock));
    // Back within the time, so that now the experience alone, 100 of the 100 required, completes
    // the request. Update replaces the donations, hence the two heroes from before are gone.
    Game.Clock.Now--;
    record.DonatedExperience = 100;
    record.Donations.clear();
    request.Update(record);
    EXPECT_TRUE(request.IsComplete(Game.Config(), Game.Clock));
    EXPECT_TRUE(request.DonatorIds.empty());
    EXPECT_TRUE(request.DonatedHeroes.empty());
}

}
