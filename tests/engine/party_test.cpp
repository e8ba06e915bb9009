/*
 * Checks a party as a row of hero slots, and how a dungeon's rewards add up with its chests. The
 * first slot leads, and only the first PartySize slots count for cost and free places. The
 * leader's skill is stored beside the slots, so writing a slot through a copy does not change it
 * until it is refreshed.
 */
#include "engine/player/party.h"

#include "engine/battle/dungeon_rewards.h"
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/hero_data.h"
#include "engine/config/reward_data.h"
#include "engine/player/hero.h"
#include "engine/rules/heroes/hero_engine.h"
#include "tests/support/test_game.h"

#include <gmock/gmock.h>

using namespace Qor::Engine;
using testing::ElementsAre;

namespace {

// Heroes a to d cost 1 to 4; a leads with SkillA and so on. Three slots count.
struct PartyTest : testing::Test {
    TestGame Game;
    Metagame& Rules = Game.Metagame();
    // Free is an empty id, which marks a slot without a hero. Unknown is never added to the
    // collection.
    const HeroId Free, A{"a"}, B{"b"}, C{"c"}, D{"d"}, Unknown{"unknown"};

    PartyTest() {
        Game.Config().globals->PartySize = 3;
        int32_t cost = 0;
        for (auto& hero : {A, B, C, D}) {
            auto& kind = Game.Config().heroes[HeroDataId("kind-" + hero.StringValue())];
            kind.Id = HeroDataId("kind-" + hero.StringValue());
            kind.Cost = ++cost;
            kind.LeaderSkill = SkillDataId("Skill-" + hero.StringValue());
            // The kind is filled in first, since the hero is built from the config and the kind's
            // id.
            Rules.HeroEngine->Add(Hero(Game.Config(), hero, kind.Id, 1));
        }
    }
};

TEST_F(PartyTest, CostsAndFreeSlots) {
    struct Case {
        std::vector<HeroId> Heroes;
        int32_t Cost;
        std::optional<int32_t> FreeSlot;
    };
    // With three slots, d in the fourth adds nothing: 1 + 2 + 3 = 6. A free fourth slot is not
    // offered either. An unknown hero costs nothing and his slot counts as free. A party made from
    // an empty list still has its first slot to give.
    const Case cases[] = {
        {{A, B, C, D}, 6, std::nullopt}, {{A, B, C, Free}, 6, std::nullopt}, {{A, Free, C}, 4, 1}, {{A, B, Unknown}, 3, 2}, {{}, 0, 0},
    };
    for (auto& [heroes, cost, freeSlot] : cases) {
        Party party(Rules, heroes);
        EXPECT_EQ(party.Cost(), cost) << party.ToString();
        EXPECT_EQ(party.TryGetFreeSlot(), freeSlot) << party.ToString();
    }
    int32_t limit = Game.Player().MaxPartySize();
    // Leaves room for exactly 2: b costs 2 and just fits, c costs 3 and is one too many.
    Game.Config().heroes.At(HeroDataId("kind-a")).Cost = limit - 2;
    EXPECT_TRUE(Party(Rules, {A}).HeroCostFits(B));
    EXPECT_FALSE(Party(Rules, {A}).HeroCostFits(C));
    // The size is the cost, 2 + 3, and not the number of heroes.
    EXPECT_EQ(Party(Rules, {B, Free, C}).ToString(), "Party - Size: 5, Heroes: b, , c");
}

TEST_F(PartyTest, TheFirstSlotLeads) {
    Party party(Rules, {Free, Free, C});
    EXPECT_EQ(party.LeaderSkill, SkillDataId("None"));
    // Moves the first hero found into slot 0 and tells where he came from. There is no result when
    // a leader already stands there or nobody is in the party.
    auto forced = party.ForcePartyLeader();
    ASSERT_TRUE(forced);
    EXPECT_EQ(forced->Leader, C);
    EXPECT_EQ(forced->PreviousIndex, 2);
    EXPECT_THAT(party.Heroes(), ElementsAre(C, Free, Free));
    EXPECT_EQ(party.LeaderSkill, SkillDataId("Skill-c"));
    EXPECT_FALSE(party.ForcePartyLeader());
    EXPECT_FALSE(Party(Rules, {}).ForcePartyLeader());
    EXPECT_TRUE(party.Contains(Free));
    // A free slot can be contained but has no index, so -1 does not mean that the party is full.
    EXPECT_EQ(party.IndexOf(Free), -1);
    // Slot 5 doesn't exist and nothing is written. Otherwise a would still be there once c is
    // removed.
    party.Set(5, A);
    party.Remove(C);
    EXPECT_TRUE(party.IsEmpty());
}

// What is edited shows in the party at once, except for its leader skill.
TEST_F(PartyTest, EditCopiesShareTheirSlots) {
    Party party(Rules, {A, B, Free});
    party.Health = 5;
    party.Locked = true;
    auto detached = party.DetachedCopy();
    auto edited = party.EditCopy();
    // Only the slots are shared; health and lock start anew in the copy.
    EXPECT_EQ(edited.Health, Party::NotMeasured);
    EXPECT_FALSE(edited.Locked);
    edited.Set(0, C);
    EXPECT_EQ(party.Leader(), C);
    // The shared slot already shows c, but the skill was worked out for a and stays until
    // RefreshLeaderSkill.
    EXPECT_EQ(party.LeaderSkill, SkillDataId("Skill-a"));
    party.RefreshLeaderSkill();
    EXPECT_EQ(party.LeaderSkill, SkillDataId("Skill-c"));
    EXPECT_EQ(detached.Leader(), A);
}

TEST(DungeonRewards, ChestsCountWithTheRest) {
    DungeonRewards rewards("Winter forest");
    rewards.Gold = 50;
    rewards.AddItem(ItemDataId("a"));
    RewardChest first, second;
    first.Gold = 30;
    first.Items = {ItemDataId("c")};
    second.Gold = 45;
    // Ids are numbers that go on from chest to chest, so only the step between two is compared,
    // not where they start.
    EXPECT_EQ(std::stoi(second.Id), std::stoi(first.Id) + 1);
    first.Id = "7";
    EXPECT_EQ(first.ToString(), "[RewardChest '7': Gold=30, Items=1, Runes=0]");
    rewards.AddChest(first);
    rewards.AddChest(second);
    rewards.AddItem(ItemDataId("b"));
    // 50 of its own, then 30 and 45 from the chests. Gold alone stays at 50.
    EXPECT_EQ(rewards.TotalGold(), 125);
    EXPECT_EQ(rewards.Gold, 50);
    // The chests' items come after the dungeon's own, although b was added later than the chests.
    EXPECT_THAT(rewards.Items(), ElementsAre(ItemDataId("a"), ItemDataId("b"), ItemDataId("c")));

    rewards.AddRandomHeroPieces(4, 2);
    rewards.AddUniversalHeroPieces(3, 1);
    rewards.AddHeroPieces(HeroDataId("hero12"), 5);
    std::vector<std::tuple<HeroPieceType, int32_t, int32_t>> pieces;
    for (auto& piece : rewards.HeroPieces()) pieces.emplace_back(piece->Type, piece->Stars, piece->Count);
    // Pieces keep the order in which they were added. Those of a certain hero are given no stars
    // and show 1.
    EXPECT_THAT(pieces, ElementsAre(std::tuple(HeroPieceType::Random, 4, 2), std::tuple(HeroPieceType::Universal, 3, 1),
                                    std::tuple(HeroPieceType::Hero, 1, 5)));
}

}
