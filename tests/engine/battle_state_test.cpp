/*
 * Checks how posted events become the battle's state and how that state is read for a given turn.
 * The queue applies each event to LiveState, while State() hands out a copy that later events
 * leave alone. Values live in a tree under paths joined with "=", some of which the tests write or
 * read directly. Statuses and skills carry the turn they end in, so the turn number has to be set
 * before they are judged.
 */
#include "engine/battle/battle_state.h"
#include "engine/messages/battle_events.h"

#include <gtest/gtest.h>

using namespace Qor::Engine;

namespace {
// The raw paths below spell this id out as "bh1", so both have to change together.
const BattleHeroId hero("bh1");

struct BattleStateTest : testing::Test {
    BattleEventQueue Events;

    void SetTurn(int32_t turn) { Events.SilentPost(std::make_shared<BattleStateSetValueEvent>("TurnIndex", turn)); }
    void Add(ActorStatus status, int32_t value, int32_t begin, int32_t end) {
        Events.SilentPost(std::make_shared<BattleStateAddActorStatusEvent>(hero, status, StatusEntry{value, begin, end},
                                                                           Events.LiveState.GetTurnIndex()));
    }
    // Strength and last turn of each slot.
    std::string Slots(const std::string& status) const {
        std::string slots;
        // Reads the stored slots and not the getters, so that expired entries show up too. Slots
        // count from 0 and the loop stops at the first gap.
        auto tree = Events.LiveState.Values().RawSubtree("Actors=bh1=Status=" + status + "=");
        for (int i = 0; tree.ContainsKey(std::to_string(i)); i++) {
            auto slot = tree.Subtree(std::to_string(i));
            slots += std::to_string(slot.GetIntValue("Value")) + "<" + std::to_string(slot.GetIntValue("End")) + " ";
        }
        return slots;
    }
};
}

TEST_F(BattleStateTest, SnapshotsStayWhileEventsGoOn) {
    auto entered = std::make_shared<DungeonEnteredEvent>();
    entered->CombinedHealth = 80;
    entered->CombinedMaxHealth = 100;
    Events.Post(entered);
    auto before = Events.State();

    auto hurt = std::make_shared<SetCombinedHealthEvent>();
    hurt->CombinedHealth = 20;
    Events.SilentPost(hurt);
    auto monster = std::make_shared<MonsterEnteredEvent>();
    monster->MonsterId = BattleMonsterId("bm0");
    monster->Health = monster->MaxHealth = 300;
    monster->Elements = int32_t(Elements::Water | Elements::Dark);
    monster->HasSpawned = true;
    Events.Post(monster);
    auto damaged = std::make_shared<MonsterDamagedEvent>();
    damaged->MonsterId = monster->MonsterId;
    damaged->NewHealth = -12;
    Events.Post(damaged);

    EXPECT_EQ(before.GetCombinedHealth(), 80);
    EXPECT_EQ(Events.LiveState.GetCombinedHealth(), 20);
    EXPECT_FLOAT_EQ(Events.LiveState.GetCombinedHealthPct(), 0.2f);
    EXPECT_EQ(Events.LiveState.GetMonsterHealth(monster->MonsterId), -12);
    EXPECT_EQ(Events.LiveState.GetMonsterElements(monster->MonsterId), Elements::Water | Elements::Dark);
    EXPECT_TRUE(Events.LiveState.HasMonsterSpawned(monster->MonsterId));
    EXPECT_EQ(Events.GetEvents().size(), 3u);                               // without the silent one
    // The copy was taken before the monster entered. A value that was never set throws, whereas
    // skills, statuses and stacks that are missing read as empty or 0.
    EXPECT_ANY_THROW(before.GetMonsterHealth(monster->MonsterId));
    EXPECT_ANY_THROW(before.GetValue("Nothing"));
}

TEST_F(BattleStateTest, StatusesStandSideBySideUnlessOneCoversTheOther) {
    SetTurn(4);
    Add(ActorStatus::AtkBoosted, 30, 4, 8);
    Add(ActorStatus::AtkBoosted, 30, 4, 8);
    EXPECT_EQ(Slots("AtkBoosted"), "30<8 ");
    Add(ActorStatus::AtkBoosted, 50, 4, 6);                                 // stronger but shorter
    EXPECT_EQ(Slots("AtkBoosted"), "30<8 50<6 ");
    EXPECT_EQ(Events.LiveState.GetActorStatusValue(hero, ActorStatus::AtkBoosted), 50);
    EXPECT_EQ(Events.LiveState.GetActorStatusExpiration(hero, ActorStatus::AtkBoosted), 8);
    Add(ActorStatus::AtkBoosted, 50, 4, 7);
    EXPECT_EQ(Slots("AtkBoosted"), "30<8 50<7 ");
    Add(ActorStatus::AtkBoosted, 60, 4, 9);                                 // covers the first
    // 60 until 9 also covers 50 until 7, but a new status replaces one slot at most, so the second
    // stays. The getters aren't misled by it, as they take the highest value and the latest end.
    EXPECT_EQ(Slots("AtkBoosted"), "60<9 50<7 ");

    SetTurn(9);                                                             // a status ends in the turn it lasts to
    EXPECT_EQ(Events.LiveState.GetActorStatus(hero), ActorStatus::None);
    Add(ActorStatus::AtkBoosted, 5, 9, 10);
    // The first slot ran out at turn 9 and is taken over by the weaker status. The second, over
    // since turn 7, stays in the tree until the status is removed.
    EXPECT_EQ(Slots("AtkBoosted"), "5<10 50<7 ");
    Events.SilentPost(std::make_shared<BattleStateRemoveActorStatusEvent>(hero, ActorStatus::AtkBoosted));
    EXPECT_EQ(Slots("AtkBoosted"), "");
}

TEST_F(BattleStateTest, StatusThatBeginsLaterIsActiveWithoutValue) {
    SetTurn(2);
    // Between being given at turn 2 and beginning at turn 4 the status shows on the hero, but its
    // 7 doesn't count yet.
    Add(ActorStatus::Poisoned, 7, 4, 8);
    EXPECT_EQ(Events.LiveState.GetActorStatus(hero), ActorStatus::Poisoned);
    EXPECT_EQ(Events.LiveState.GetActorStatusValue(hero, ActorStatus::Poisoned), 0);
    SetTurn(4);
    EXPECT_EQ(Events.LiveState.GetActorStatusValue(hero, ActorStatus::Poisoned), 7);
}

TEST_F(BattleStateTest, ActiveSkillsAndStacks) {
    SetTurn(3);
    // The value is the turn in which the skill ends: 5 is still ahead at turn 3 and reached at
    // turn 5. Of the two keys "atk10=" sorts before "atk1=", because "0" is a smaller byte than
    // "=".
    Events.SilentPost(std::make_shared<BattleStateSetValueEvent>("Actors=bh1=LeaderSkill=atk1", 5));
    Events.SilentPost(std::make_shared<BattleStateSetValueEvent>("Actors=bh1=LeaderSkill=atk10", 5));
    EXPECT_EQ(Events.LiveState.GetActiveLeaderSkill(hero), SkillDataId("atk10"));       // the first as bytes with "=" at the end
    EXPECT_EQ(Events.LiveState.GetActiveFriendSkill(hero), SkillDataId());
    SetTurn(5);
    EXPECT_EQ(Events.LiveState.GetActiveLeaderSkill(hero), SkillDataId());

    SkillDataId rage("rage");
    Events.SilentPost(std::make_shared<BattleStateSetValueEvent>("Skills=rage=Stack", 2));
    EXPECT_EQ(Events.LiveState.GetSkillStackCount(rage), 2);
    Events.SilentPost(std::make_shared<BattleStateRemoveKeyEvent>("Skills=rage=Stack"));
    EXPECT_EQ(Events.LiveState.GetSkillStackCount(rage), 0);
}
