/*
 * Checks StrTree, a set of texts kept as a tree of shared beginnings. Fixed hashes pin its shape,
 * a few built trees show how values are found by key, and a long series of random changes is
 * compared with a std::set. Changes return a new tree, so a copy taken earlier must stay as it
 * was.
 */
#include "engine/battle/state_tree.h"
#include "engine/foundation/noise.h"

#include <gmock/gmock.h>

#include <set>

using namespace Qor::Engine;
using testing::ElementsAre;

TEST(StateTreeTest, HashesFollowTheShape) {
    EXPECT_EQ(StrTree().GetHashCode(), 1403013053);
    // A tree holding one empty text is not the same as a tree holding none, so their hashes
    // differ.
    EXPECT_EQ(StrTree::CreateRaw("").GetHashCode(), 114569966);
    EXPECT_EQ(StrTree::CreateRaw("5").GetHashCode(), 1233125564);
    // Both hold the text "TurnIndex=5", once on a single edge and once split after the equals
    // sign. Hash and equality go by the edges, so trees with equal Values can still be unequal.
    auto oneEdge = StrTree::CreateRaw("TurnIndex=5"), twoEdges = StrTree().ReplaceRaw("TurnIndex=", StrTree::CreateRaw("5"));
    EXPECT_EQ(oneEdge.GetHashCode(), 1513686210);
    EXPECT_EQ(twoEdges.GetHashCode(), 1047458162);
    EXPECT_NE(oneEdge, twoEdges);
    EXPECT_EQ(oneEdge.Values(), twoEdges.Values());
}

TEST(StateTreeTest, ReadsValuesByKey) {
    // Create escapes the key, turning = into %3D and % into %25, so that the first bare = ends it.
    // CreateRaw takes its text as it stands.
    auto tree = StrTree::Create("a=b%", "-12").Union(StrTree::Create("x", "1a2")).Union(StrTree::CreateRaw("xy=1")).Union(StrTree::CreateRaw("xy=2"));
    EXPECT_THAT(tree.Values(), ElementsAre("a%3Db%25=-12", "x=1a2", "xy=1", "xy=2"));
    EXPECT_EQ(tree.GetIntValue("a=b%"), -12);
    // The letter in "1a2" is passed over and the digits around it are read as 12.
    EXPECT_EQ(tree.GetIntValue("x"), 12);
    EXPECT_THROW(tree.GetIntValue("xy"), std::logic_error);                 // two of them
    EXPECT_THROW(tree.GetIntValue("y"), std::logic_error);
    EXPECT_FALSE(tree.ContainsKey("y"));
    // A raw subtree goes by characters and not by whole keys, so the entries of "xy" turn up under
    // "x" with the rest of their key.
    EXPECT_THAT(tree.RawSubtree("x").Values(), ElementsAre("=1a2", "y=1", "y=2"));
}

// Random changes, with the same made in a plain set of texts.
TEST(StateTreeTest, ChangesGiveNewTreesAndLeaveTheOldOnes) {
    QorNoise noise("tree");
    StrTree tree;
    std::set<std::string> texts;
    for (int32_t i = 0; i < 2000; i++) {
        auto draw = noise[i];
        std::string prefix, value;
        // Picks one of four bytes. \xC3 is only the first half of a letter in UTF-8, so edges also
        // split inside letters; std::string orders it as unsigned, after a and b, and the tree
        // must do the same.
        for (int32_t length = draw["length"].Below(5); length > 0; length--) prefix += "ab\xC3="[draw["prefix"][length].Below(4)];
        for (int32_t length = draw["value"].Below(3); length > 0; length--) value += "ab"[draw["value"][length].Below(2)];
        auto before = tree;
        std::vector<std::string> valuesBefore(texts.begin(), texts.end());

        // Both changes first drop everything that begins with the prefix. With aa, ab and b in the
        // set, prefix a and value bb leave abb and b; an empty prefix clears the set.
        std::erase_if(texts, [&](auto& text) { return text.starts_with(prefix); });
        if (draw["removes"].WithPercentage(20)) tree = tree.RemoveRaw(prefix);
        else {
            texts.insert(prefix + value);
            tree = tree.ReplaceRaw(prefix, StrTree::CreateRaw(value));
        }
        if (draw["joins"].WithPercentage(50)) {
            texts.insert(value + prefix);
            tree = tree.Union(StrTree::CreateRaw(value + prefix));
        }
        ASSERT_EQ(tree.Values(), std::vector<std::string>(texts.begin(), texts.end())) << "change " << i;
        // The old copy must still give its old texts. A change made in place, in nodes that both
        // trees use, would show here.
        ASSERT_EQ(before.Values(), valuesBefore);
    }
}
