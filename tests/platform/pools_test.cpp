/*
 * Takes objects out of Pools and ObjectPool, gives them back and checks that the same ones return
 * as if new. The fixture sets Make and Copy of Templates to its own functions, and made counts
 * what Make has built.
 */
#include "platform/scene/object_pool.h"
#include "platform/scene/pools.h"

#include <gtest/gtest.h>

using namespace Qor::Platform;

namespace {

struct PoolsTest : testing::Test {
    PoolsTest() {
        world.The<Templates>().Make = [this](std::string_view id, Object& parent) -> Object& {
            made++;
            // Without a slash rfind gives npos, and npos + 1 is 0, so the whole id becomes the
            // name.
            return parent.AddChild(std::string(id.substr(id.rfind('/') + 1)));
        };
        world.The<Templates>().Copy = [](const Object& original, Object& parent) -> Object& { return parent.AddChild(original.Name + " copy"); };
    }
    PooledInstance& Card(PooledInstance* parent = nullptr) {
        auto& instance = pools["Cards"].Spawn("Card").GetOrAdd<PooledInstance>();
        if (parent) instance.Init("Cards", *parent);
        else instance.Init("Cards");
        return instance;
    }
    World world;
    Pools& pools = world.The<Pools>();
    int made = 0;
};

TEST_F(PoolsTest, AnObjectComesBackAsNew) {
    auto& effects = pools["Effects"];
    // Six objects in 3 steps: 2 are made at once and the other 4 in the frames that follow.
    effects.Add("Spark", "Battle/Spark", 6, 3);
    EXPECT_EQ(made, 2);
    world.Frame(0.1);
    world.Frame(0.1);
    world.Frame(0.1);
    EXPECT_EQ(made, 6);
    auto& spark = effects.Spawn("Spark", world.Root);
    spark.Name = "HealthBar";
    spark.SetLocalScale({3, 3, 3});
    spark.SetAnchoredPosition({5, 5});
    EXPECT_TRUE(effects.Despawn(spark));
    EXPECT_FALSE(effects.Despawn(spark));
    EXPECT_FALSE(spark.Active());
    EXPECT_EQ(&effects.Spawn("Spark", world.Root), &spark);
    EXPECT_TRUE(spark.Active());
    EXPECT_EQ(spark.Name, "Spark");
    EXPECT_EQ(spark.LocalScale(), Vec3(1, 1, 1));
    EXPECT_FALSE(spark.PlacedByCode());
    EXPECT_EQ(made, 6);
    EXPECT_FALSE(pools["Other"].Despawn(spark));
}

TEST_F(PoolsTest, NestedObjectsGoBackFirstAndOnlyFromTheirPresentParent) {
    auto& row = Card();
    auto& first = Card(&row);
    auto& inner = Card(&first);
    auto& second = Card(&row);
    second.Despawn();                                                       // on its own; then used elsewhere
    auto& reused = Card();
    EXPECT_EQ(&reused, &second);
    auto& third = Card(&row);
    auto& lost = third.Owner();
    lost.Destroy();
    // inner goes back first, then first, then row, so they come out the other way round. second
    // has been given out again without this parent and stays in use, and the destroyed third is
    // passed over.
    row.Despawn();
    EXPECT_FALSE(row.Owner().Active() || first.Owner().Active() || inner.Owner().Active());
    EXPECT_TRUE(reused.Owner().Active());
    EXPECT_EQ(&Card(), &row) << "the last one back is the first one out";
    EXPECT_EQ(&Card(), &first);
    EXPECT_EQ(&Card(), &inner);

    Ref<PooledInstance> orphan = row;
    // Under Root it survives the end of its pool. With no pool to go back to, Despawn destroys it.
    orphan->Owner().SetParent(world.Root);
    pools.Destroy("Cards");
    orphan->Despawn();
    EXPECT_FALSE(orphan);
}

TEST_F(PoolsTest, CopiesAreRefilledInSteps) {
    auto& pool = world.Root.AddChild("Pool").Add<ObjectPool>();
    auto& original = world.Root.AddChild("Arrow");
    auto idle = [&](const char* id) { return pool.GetPoolObjects(id)->size(); };
    pool.InitializePool(original, "Arrow", 10, 3);
    // A second call for the same id changes nothing. 10 - 7 leaves 3 with no refill; the next one
    // taken leaves 2, and 3 new copies make it 5.
    pool.InitializePool(original, "Arrow", 1, 1);
    for (int i = 0; i < 7; i++) pool.InstantiateOP("Arrow");
    EXPECT_EQ(idle("Arrow"), 3u);
    auto taken = pool.InstantiateOP(original, {{1, 2, 3}, {}});
    EXPECT_EQ(idle("Arrow"), 5u);
    EXPECT_EQ(taken->Position(), Vec3(1, 2, 3));
    EXPECT_EQ(taken->Name, "Arrow");

    pool.DestroyOP(*taken, 1);
    pool.DestroyOP(*taken, 1);
    // taken goes back once although it is asked twice: 5 + 1 = 6. original is no copy from the
    // pool, so it is destroyed for good.
    pool.DestroyOP(original, 1);
    world.Frame(0.9);
    EXPECT_TRUE(taken->Active());
    world.Frame(0.2);
    EXPECT_EQ(idle("Arrow"), 6u);
    EXPECT_FALSE(taken->Active());
    EXPECT_EQ(world.Root.Find("Arrow"), nullptr);

    pool.InitializePool(world.Root, "Small", 0, 0);
    // Zeros are replaced: 5 are made at first, and that 9 can be taken shows that the pool is
    // refilled.
    EXPECT_EQ(idle("Small"), 5u);
    for (int i = 0; i < 9; i++) EXPECT_TRUE(pool.InstantiateOP("Small"));
    EXPECT_FALSE(pool.InstantiateOP("Unknown"));
}

}
