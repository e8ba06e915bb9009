/*
 * Checks the marks that a player's state keeps about past actions: summons, offers, purchases,
 * subscriptions, equipped items, parties, maze runs, dungeons, portals and achievements. The tests
 * write through methods of Own and read back through its getters or directly from MutableState,
 * which also serves to plant records that the methods would not produce themselves. Limits and
 * chains come from Config, so products and achievements are entered there before Own is asked
 * about them. Times are milliseconds of Game.Clock. Where a call is refused, the log lines are
 * compared too.
 */
#include "engine/config/event_data.h"
#include "engine/config/hero_data.h"
#include "engine/config/product_data.h"
#include "engine/player/party.h"
#include "engine/player/records.h"
#include "tests/support/log_lines.h"
#include "tests/support/player_fixture.h"

using namespace Qor;
using namespace Qor::Engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using MarksTest = PlayerFixture;

// Every summon names the pool it hit. That pool and those with a lower index go back to zero, and
// the pools above it count one more summon without a hit.
TEST_F(MarksTest, KarmaCountsTheSummonsSinceAPoolOrABetterOne) {
    SummonDataId summon("fresh"), old("old");
    struct Step {
        int32_t Pool;
        std::vector<int32_t> Karma;
    };
    // The rows build on each other. A hit in pool 1 gives {0, 0, 1, 1}, one in the top pool 3
    // clears all four, and one in pool 0 then leaves {0, 1, 1, 1}.
    for (auto& [pool, karma] : {Step{1, {0, 0, 1, 1}}, Step{3, {0, 0, 0, 0}}, Step{0, {0, 1, 1, 1}}}) {
        Own.IncrementSummonCount(summon, 4, pool);
        for (int32_t i = 0; i < 4; i++) EXPECT_EQ(Own.GetSummonPoolKarmaCount(summon, i), karma[i]);
    }
    EXPECT_EQ(Own.GetSummonCount(summon), 3);
    // An index beyond the stored list counts as zero.
    EXPECT_EQ(Own.GetSummonPoolKarmaCount(summon, 4), 0);

    // The member pointer names the field that gets the key. The reference stays on the record in
    // the state, so the lines below see what Own writes into it.
    auto& stored = AddRecord(Own.MutableState().SummonCounts, &Pb::Game::SummonCount::SummonId, old);
    stored.PoolKarmaCounts = {2, 3};
    // The stored list knows two pools and the summon has five. The missing ones start at zero and
    // are then counted like the others: {2, 3} becomes {0, 4, 1, 1, 1}.
    Own.IncrementSummonCount(old, 5, 0);
    EXPECT_THAT(stored.PoolKarmaCounts, ElementsAre(0, 4, 1, 1, 1));
    // Without a pool the summon is counted but the karma stays as it was. That is why the count is
    // 2 at the end, and clearing the karma does not touch it.
    Own.IncrementSummonCount(old, 5);
    EXPECT_THAT(stored.PoolKarmaCounts, ElementsAre(0, 4, 1, 1, 1));
    Own.ResetSummonKarmas();
    EXPECT_EQ(Own.GetSummonCount(old), 2);
    EXPECT_THAT(stored.PoolKarmaCounts, IsEmpty());
}

TEST_F(MarksTest, OffersStartOnceAndFillUp) {
    auto product = std::make_shared<ProductData>();
    product->Id = ProductId("limited");
    product->Group = ProductGroup::ShopOffer;
    product->ShopOfferLimit = 2;
    Config.AddProduct(product);
    EXPECT_EQ(Own.TryGetOfferStartTime(product->Id), std::nullopt);
    EXPECT_TRUE(Own.MarkOfferStarted(product->Id));
    int64_t start = Game.Clock.Now;
    // Time has to pass here; otherwise a second start that overwrote the first would look the
    // same.
    Game.Clock.Pass(9);
    EXPECT_FALSE(Own.MarkOfferStarted(product->Id));
    EXPECT_EQ(Own.TryGetOfferStartTime(product->Id), start);
    Own.MarkOfferBought(product->Id);
    EXPECT_FALSE(Own.IsOfferLimitFull(product->Id));
    Own.MarkOfferBought(product->Id);
    EXPECT_TRUE(Own.IsOfferLimitFull(product->Id));
    // A limit of zero means no limit: two are bought and the offer is still not full. The config
    // shares this object, so the change takes effect without adding the product again.
    product->ShopOfferLimit = 0;
    EXPECT_FALSE(Own.IsOfferLimitFull(product->Id));
    // Buying an offer that never started makes a record with start time 0, which differs from the
    // nullopt of an offer without a record.
    Own.MarkOfferBought(ProductId("never started"));
    EXPECT_EQ(Own.TryGetOfferStartTime(ProductId("never started")), 0);
}

TEST_F(MarksTest, ANewPvpSeasonForgetsTheFormerPurchases) {
    PvPSeasonDataId first("s1"), second("s2");
    auto summon = Player::PvPShopProduct(Elements::Fire);
    EXPECT_EQ(summon, "summon-Fire");
    for (int32_t i = 0; i < 2; i++) Own.IncrementPvPShopSeasonBoughtCount(first, summon);
    EXPECT_EQ(Own.PvPShopSeasonBoughtCount(first, summon), 2);
    EXPECT_EQ(Own.PvPShopSeasonBoughtCount(second, summon), 0);
    // Only one season's counts are kept. The first purchase in the second season drops those of
    // the first, so the 2 from above reads as 0 afterwards.
    Own.IncrementPvPShopSeasonBoughtCount(second, Player::PvPShopProduct(RuneStone::Alchemical));
    EXPECT_EQ(Own.PvPShopSeasonBoughtCount(first, summon), 0);
    EXPECT_EQ(Own.PvPShopSeasonBoughtCount(second, "stone-Alchemical"), 1);
}

TEST_F(MarksTest, AnUnknownTutorialStageIsAFinishedTutorial) {
    Own.SetTutorialStage(TutorialStage::FirstDungeon);
    EXPECT_EQ(Own.GetTutorialStage(), TutorialStage::FirstDungeon);
    // The stage is stored by name, so a state can hold one that the enum lacks. It is read as
    // Finished, with one line in the log.
    Own.MutableState().TutorialStage = "ThirdDungeon";
    LogLines log;
    EXPECT_EQ(Own.GetTutorialStage(), TutorialStage::Finished);
    EXPECT_EQ(log.size(), 1u);
}

TEST_F(MarksTest, SubscriptionsEndByCalendarOrByTheHour) {
    ProductId product("month");
    auto data = std::make_shared<ProductData>();
    data->Id = product;
    data->RewardPartySize = 5;
    Config.AddProduct(data);
    // The integer division cuts off the time of day and leaves the last midnight in UTC.
    int64_t midnight = Game.Clock.Now / 86'400'000 * 86'400'000;
    Own.UpdateSubscription(product, midnight - 60'000, 1);
    int32_t size = Config.playerLevelProgression.At(1).MaxPartyCost;
    struct Case {
        int64_t Time;
        bool Active;
        int32_t Size;
    };
    // Bought at 23:59 for one day. By calendar the whole next day is active, up to but not
    // including the midnight after it. The larger party goes by the hour: it is there at the first
    // midnight, one minute after the purchase, and gone at 23:59, exactly 24 hours after it, while
    // HasActiveSubscription is still true.
    for (auto [time, active, more] : {Case{midnight, true, 5}, {midnight + 86'340'000, true, 0}, {midnight + 86'400'000, false, 0}}) {
        Game.Clock.Now = time;
        EXPECT_EQ(Own.HasActiveSubscription("month"), active);
        EXPECT_EQ(Own.MaxPartySize(1), size + more);
    }
    // Zero days with 20 gems: the gems are given and count as paid, but no active subscription
    // comes of it.
    Own.ClaimSubscription(product, Game.Clock.Now, 0, 20);
    EXPECT_THAT(Reports.Take(), ElementsAre(testing::StartsWith("+20 gems (20 paid)")));
    EXPECT_FALSE(Own.HasActiveSubscription("month"));
}

// --- items ---

TEST_F(MarksTest, SlotsNeverHoldMoreThanThePlayer) {
    ItemDataId a("a"), b("b"), c("c"), d("d");
    // Writes each slot as item and count. An empty slot has no name and shows as a plain "0".
    auto slots = [&] {
        std::string text;
        for (int32_t i = 0; i < Player::ItemSlots; i++) text += Format("{0}{1} ", Own.EquippedItems()[i], Own.EquippedItemCounts()[i]);
        return text;
    };
    for (int32_t slot = 0; slot < Player::ItemSlots; slot++) Own.UnequipItemAll(Own.EquippedItems()[slot]);
    Own.MutableState().Items.clear();
    Own.GiveItem(a, 3, econ);
    Own.GiveItem(b, 0, econ);
    EXPECT_EQ(Reports.Take().size(), 2u);
    // With three arguments the slot and the count are given; with two, the count alone, and the
    // slot is found. So a gets 1 in slot 1 and then 2 more in the same place, b goes to the free
    // slot 0, and c puts 4 into slot 2.
    Own.EquipItem(a, 1, 1);
    Own.EquipItem(a, 2);
    Own.EquipItem(b, 1);
    Own.EquipItem(c, 2, 4);
    Own.EquipItem(d, 1); // no room
    EXPECT_EQ(slots(), "b1 a3 c4 ");
    Own.MarkInventoryViewed();
    Own.RemoveItem(a);
    EXPECT_EQ(slots(), "b1 a2 c4 ");
    // Takes one from the slot and one from what the player owns. Both go from 2 to 1, so the next
    // RemoveItem takes the last one, which empties the slot and forgets that the item was viewed.
    Own.RemoveEquippedItem(a);
    EXPECT_EQ(slots(), "b1 a1 c4 ");
    EXPECT_TRUE(Own.IsItemViewed(a));
    Own.RemoveItem(a);
    EXPECT_EQ(slots(), "b1 0 c4 ");
    EXPECT_FALSE(Own.IsItemViewed(a));
    LogLines log;
    // The player never owned a c, so besides the log line its slot is cut down from 4 to nothing.
    // The other slots are left alone: b keeps its 1 although none is owned.
    Own.RemoveItem(c);
    EXPECT_THAT(log, ElementsAre("removing nonexisting item c"));
    EXPECT_EQ(slots(), "b1 0 0 ");
    EXPECT_EQ(Own.GetItemCount(a), 0);
}

TEST_F(MarksTest, MoneyAndAdverts) {
    auto& state = Own.MutableState();
    state.DollarCentsSpent = 0;
    Own.TrackPurchase(4.99f);
    EXPECT_EQ(state.DollarCentsSpent, 499);
    // 0.125 is exact in binary, so this is a true half: 12.5 cents become 12 and the sum 511.
    // Rounding halves up would give 512.
    Own.TrackPurchase(0.125f);
    EXPECT_EQ(state.DollarCentsSpent, 511) << "halves go to the even cent";

    Own.VideoAdPlacementViewed("chest", 1'000);
    Own.VideoAdPlacementViewed("chest", 9'000'000);
    EXPECT_EQ(Own.VideoAdViews("chest"), 2);
    // Skipping takes seconds, the stored time is in milliseconds: 3'600 takes off 3'600'000. After
    // two steps 1'800'000 are left, and the third stops at 0 instead of going negative.
    Own.VideoAdSkipTime(3'600);
    EXPECT_EQ(Own.VideoAdLastViewed("chest"), 5'400'000);
    Own.VideoAdSkipTime(3'600);
    EXPECT_EQ(Own.VideoAdLastViewed("chest"), 1'800'000);
    Own.VideoAdSkipTime(3'600);
    EXPECT_EQ(Own.VideoAdLastViewed("chest"), 0);
    EXPECT_EQ(Own.VideoAdViews("never shown"), 0);
}

// --- parties and the maze ---

TEST_F(MarksTest, SelectedPartiesExist) {
    Party party(Game.Metagame(), {HeroId("h1"), HeroId()});
    // The three indexes are for the normal, PvP and guild boss party and are brought into the
    // range of the list: with three parties 5 becomes 2, -2 becomes 0 and 1 stays. An empty list
    // gives 0 and not -1.
    Own.SaveParties({party, party, party}, 5, -2, 1);
    EXPECT_EQ(Own.SelectedPartyIndex(PartyType::Normal), 2);
    EXPECT_EQ(Own.SelectedPartyIndex(PartyType::PvP), 0);
    EXPECT_EQ(Own.SelectedPartyIndex(PartyType::GuildBoss), 1);
    EXPECT_THAT(Own.GetParties()[0]->Heroes, ElementsAre("h1", ""));
    Own.SaveParties({}, 5, -2, 1);
    EXPECT_EQ(Own.SelectedPartyIndex(PartyType::Normal), 0);
}

TEST_F(MarksTest, AMazeRunIsKeptUntilTheNext) {
    Own.MutableState().CurrentMazeState = nullptr;
    SectionDataId section("section");
    LogLines log;
    Own.SetCurrentMazeDungeon(section, 3);
    Own.SetMazeHeroesDead({HeroId("h1")});
    // Take also empties the log, so the check at the end of the test covers only what happens once
    // there is a run.
    EXPECT_EQ(log.Take().size(), 2u) << "without a run nothing is written";

    Own.SetNewMazeState(MazeDataId("maze"));
    EXPECT_EQ(Own.MazeReviveLastRequested(), 0);
    (void)Own.GetSectionState(section);
    // Asking for a section without a record must not add one; the record comes with the first
    // increment.
    EXPECT_THAT(Own.GetCurrentMazeState()->SectionStates, IsEmpty());
    Own.IncrementSectionCurrentDungeonIndex(section);
    Own.IncrementSectionCurrentDungeonIndex(section);
    EXPECT_EQ(Own.GetSectionState(section)->CurrentDungeonIndex, 2);
    Own.SetMazeHeroesDead({HeroId("h1"), HeroId(), HeroId("h1"), HeroId("h2")});
    EXPECT_EQ(Own.GetMazeDeadHeroes().size(), 3u);
    // The list above names h1 twice and has an empty id in it. Reviving h1 once must leave neither
    // a second h1 nor the empty id behind, only h2.
    Own.SetMazeHeroesAlive({HeroId("h1")});
    EXPECT_THAT(Own.GetMazeDeadHeroes(), ElementsAre(HeroId("h2")));
    Own.SetMazeMaxDungeonsCompleted(7);
    Own.MarkMazeReviveLastRequested();
    // A restart keeps the maze, the best result and the time of the last revive request, counts
    // itself, and clears the dead; h2 was still dead before the first one.
    Own.RestartMazeState();
    Own.RestartMazeState();
    auto& maze = *Own.GetCurrentMazeState();
    EXPECT_EQ(maze.MazeId.Get(), "maze");
    EXPECT_EQ(maze.RestartCount, 2);
    EXPECT_EQ(maze.MaxDungeonsCompleted, 7);
    EXPECT_EQ(Own.MazeReviveLastRequested(), Game.Clock.Now);
    EXPECT_THAT(maze.DeadHeroIds, IsEmpty());
    EXPECT_THAT(log, IsEmpty());
}

// --- progression ---

TEST_F(MarksTest, DungeonsTellWhetherTheyChanged) {
    DungeonId dungeon("somewhere");
    // The result says whether something changed. Locked is what an unknown dungeon counts as, so
    // setting it changes nothing and leaves no record. Later a different flag alone, with the same
    // state, is a change as well.
    EXPECT_FALSE(Own.SetDungeonProgression(dungeon, DungeonState::Locked, false));
    EXPECT_EQ(Own.TryGetDungeonProgression(dungeon), std::nullopt);
    EXPECT_TRUE(Own.SetDungeonProgression(dungeon, DungeonState::Open, false));
    EXPECT_FALSE(Own.SetDungeonProgression(dungeon, DungeonState::Open, false));
    EXPECT_TRUE(Own.SetDungeonProgression(dungeon, DungeonState::Open, true));
    EXPECT_TRUE(Own.SetDungeonProgression(dungeon, DungeonState::CompletedWGems, false));
    // CompletedWGems does not use up the one time chest; only Completed does.
    EXPECT_FALSE(Own.DungeonOneTimeChestUsed(dungeon));
    EXPECT_TRUE(Own.SetDungeonProgression(dungeon, DungeonState::Completed, false));
    EXPECT_TRUE(Own.DungeonOneTimeChestUsed(dungeon));
}

TEST_F(MarksTest, PortalKeysAreClaimedAndPortalsCloseAfterTheirEntries) {
    PortalKeyDataId key("key");
    Own.GivePortalKey(key, 0, econ);
    EXPECT_EQ(Own.GetPortalKeyTimestamp(key), 0);
    EXPECT_THAT(Reports.Take(), IsEmpty());
    Own.GivePortalKey(key, 2, econ);
    Own.SetUnclaimedPortalKeys(key, 2);
    // Unclaimed keys gather without a report: 2 set and 1 given make 3. ClaimPortalKeys adds them
    // to the 2 held, which gives 5, and the second claim finds none and reports nothing.
    Own.GiveUnclaimedPortalKey(key);
    Own.ClaimPortalKeys(key);
    Own.ClaimPortalKeys(key);
    EXPECT_THAT(Reports.Take(), ElementsAre("+2 portal_keys_key = 2", "+3 portal_keys_key = 5"));
    EXPECT_EQ(Reports.LastEcon.Source, TrackingSource::portal_key_menu);

    PortalEventDataId portal("portal");
    Config.portalEvents[portal].Entries = 2;
    LogLines log;
    Own.IncrementPortalEventEntries(portal);
    EXPECT_THAT(log, ElementsAre("Can't enter portal event when it's not unlocked!"));
    // The second round shows that unlocking starts the count anew. Were the old 2 entries kept,
    // the first entry of that round would already close the portal.
    for (int32_t round = 0; round < 2; round++) {
        Own.UnlockPortalEvent(portal);
        Own.IncrementPortalEventEntries(portal);
        EXPECT_TRUE(Own.TryGetPortalEventState(portal)->Unlocked);
        Own.IncrementPortalEventEntries(portal);
        EXPECT_FALSE(Own.TryGetPortalEventState(portal)->Unlocked);
    }
}

TEST_F(MarksTest, MilestonesMarkedTwiceHaveTwoRecords) {
    GuildBossEventDataId event("titan");
    auto& claimed = Own.MutableState().GuildBossClaimedMilestoneRewards;
    claimed.clear();
    // The third mark finds reward 2 in the first record already. It is neither ignored nor added
    // there, but opens a second record for the same event.
    for (int32_t reward : {2, 3, 2}) Own.MarkGuildBossMilestoneRewardClaimed(event, reward);
    ASSERT_EQ(claimed.size(), 2u);
    EXPECT_THAT(claimed[0]->GuildBossRewardsClaimed, ElementsAre(2, 3));
    EXPECT_THAT(claimed[1]->GuildBossRewardsClaimed, ElementsAre(2));
    EXPECT_TRUE(Own.IsGuildBossMilestoneRewardClaimed(event, 3));
    EXPECT_FALSE(Own.IsGuildBossMilestoneRewardClaimed(GuildBossEventDataId("other"), 3));
}

// --- achievements ---

TEST_F(MarksTest, AchievementsFillSlotsAndLeaveWithTheirChain) {
    auto& state = Own.MutableState();
    state.Achievements.clear();
    state.DailySlots = {"", ""};
    state.PvpSlots = {"", "x"};
    AchievementDataId a("A"), b("B"), c("C");
    // The chain is A, B, C; the empty id after C ends it.
    Config.achievements[a].NextAchievementId = b;
    Config.achievements[b].NextAchievementId = c;
    Config.achievements[c].NextAchievementId = AchievementDataId();

    LogLines log;
    // Either reason is enough to refuse. A does not get slot 0, which is free, because it is
    // already in progress in slot 1, and B does not get the pvp slot held by x although it was
    // never started. In the first message the slot is empty, hence the two spaces.
    Own.AddNewAchievement(AchievementType::Daily, 1, a);
    Own.AddNewAchievement(AchievementType::Daily, 0, a);
    Own.AddNewAchievement(AchievementType::Pvp, 1, b);
    Own.AddAchievement(a, AchievementStage::Completed, 4);
    EXPECT_THAT(
        log.Take(),
        ElementsAre(
            "Trying to add new daily achievement A in slot 0, but either slot  was not empty achievement was already in progress "
            "InProgress",
            "Trying to add new pvp achievement B in slot 1, but either slot x was not empty achievement was already in progress None",
            "Tried to add achievement A which already existed in player, with stage: Completed progression: 4"));
    EXPECT_EQ(Own.GetAchievementCount(AchievementType::Daily), 1);
    EXPECT_EQ(Own.GetAchievement(AchievementType::Daily, 1), a);
    EXPECT_EQ(Own.GetAchievementStage(a), AchievementStage::InProgress);
    Own.AddAchievement(b, AchievementStage::Collected, 1);
    Own.AddNewAchievement(AchievementType::Pvp, 0, c);
    Own.SetAchievementProgression(c, 8);
    EXPECT_EQ(Own.GetAchievementProgression(c), 8);
    // By now A is in daily slot 1, B has no slot, and C is in pvp slot 0. Removing A follows the
    // chain through all three and frees both slots; x does not belong to it and stays.
    Own.RemoveAchievementRecursive(a);
    EXPECT_THAT(state.Achievements, IsEmpty());
    EXPECT_THAT(state.DailySlots, ElementsAre("", ""));
    EXPECT_THAT(state.PvpSlots, ElementsAre("", "x"));
    EXPECT_THAT(log, IsEmpty());
}

}
