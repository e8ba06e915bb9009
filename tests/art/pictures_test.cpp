/*
 * Checks how a name alone leads to a picture: it is split into words, and these decide the tint
 * and the thing or place that is seen. Where colour matters, the tests compare bitmaps or pixels;
 * where only the shape does, CountPainted and OutlineOf look at nothing but the alpha bytes.
 */
#include "art/pictures.h"

#include "art/art.h"
#include "platform/draw/picture_store.h"

#include <gmock/gmock.h>

namespace Qor::Art {
namespace {

using namespace Platform;

// A new word begins at a capital after a small letter, at a digit, and at the last capital of a
// row when a small letter follows: HPBar gives hp and bar. Underscores and slashes only separate.
TEST(Pictures, NamesFallIntoWords) {
    using ::testing::ElementsAre;
    EXPECT_THAT(PictureName("ElementIcon_Fire").Words, ElementsAre("element", "icon", "fire"));
    EXPECT_THAT(PictureName("PvPEnergy2").Words, ElementsAre("pv", "p", "energy", "2"));
    EXPECT_THAT(PictureName("HPBar/x").Words, ElementsAre("hp", "bar", "x"));
}

TEST(Pictures, TheFirstColourWordCounts) {
    EXPECT_EQ(PictureName("RuneFireWater").Tint, Color::Parse("#e8552f"));
    EXPECT_EQ(PictureName("WaterRune_Epic").Tint, Color::Parse("#2f8fe0"));
    EXPECT_EQ(PictureName("Aldric_Portrait").Tint, PictureName("Aldric_Portrait").Tint);
}

// A pixel has four bytes, the last of them alpha; those more than half opaque are counted.
static int CountPainted(const Bitmap& picture) {
    int count = 0;
    for (size_t i = 3; i < picture.Pixels.size(); i += 4) count += picture.Pixels[i] > 128;
    return count;
}

// Whatever a server names can be shown, at any size, always alike and unlike others.
TEST(Pictures, AnyNameIsPainted) {
    World world;
    AddArt(world);
    std::vector<Bitmap> all;
    for (auto* name : {"Gem", "LootTicket", "Settings", "Rune31", "Aldric_Portrait", "FireGoblin_Portrait", "AshenIllustration",
                       "Sacrifice", "Жар_птица", "7", ""}) {
        all.push_back(PaintPicture(name, 48, 48, 1));
        // 300 of 48 * 48 = 2304 pixels, about an eighth.
        EXPECT_GT(CountPainted(all.back()), 300) << name;
        EXPECT_EQ(all.back(), world.The<PictureStore>().Paint(name, 48, 48, 1)) << name;
        // Stops before the last entry, which is the picture itself.
        for (size_t i = 0; i + 1 < all.size(); i++) EXPECT_FALSE(all[i] == all.back()) << name;
        // Nothing is compared here: sizes down to zero only have to come through.
        for (int size : {0, 1, 3}) PaintPicture(name, size, 5, 2);
    }
}

static std::vector<uint8_t> OutlineOf(std::string_view name) {
    std::vector<uint8_t> outline;
    Bitmap picture = PaintPicture(name, 40, 40, 1);
    for (size_t i = 3; i < picture.Pixels.size(); i += 4) outline.push_back(picture.Pixels[i]);
    return outline;
}

// Elements and currencies colour what another word names; alone they are their own sign.
TEST(Pictures, IconsShowTheThing) {
    static constexpr std::pair<std::string_view, std::string_view> alike[] = {{"Gold_Key", "Key"},        {"Scroll_Fire_1", "Scroll"},
                                                                              {"ChestIcon_Gem", "Chest"}, {"ElementIcon_Water", "Water"},
                                                                              {"GemsAmount", "Gem"},      {"Fire_Strike", "Melee"}};
    // Equal outlines mean the same shape in whatever colour: Gold_Key is drawn as Key, and Gold
    // can only tint it.
    for (auto [name, thing] : alike) EXPECT_EQ(OutlineOf(name), OutlineOf(thing)) << name;
    EXPECT_NE(OutlineOf("FireRune"), OutlineOf("Fire"));
}

// A place's own word decides what is seen there; others of one element differ.
TEST(Pictures, PlacesShowWhatTheyAreCalled) {
    EXPECT_EQ(SightOf(PictureName("FireTower_Illustration")), Sight::Castle);
    EXPECT_EQ(SightOf(PictureName("DarkHarbor_Isle")), Sight::Village);
    std::set<Sight> fires;
    for (auto* name : {"Fire1", "FireOne", "FireHollow", "FireShore", "FireRim", "FireNorth", "FireFall", "FireReach"}) {
        auto sight = SightOf(PictureName(name + std::string("_Illustration")));
        EXPECT_EQ(sight, SightOf(PictureName(name + std::string("_Isle")))) << name;
        fires.insert(sight);
    }
    // The eight names have to give at least three different sights.
    EXPECT_GT(fires.size(), 2u);
}

// The sign of a set is the same on stones of all colours, and the bare stone has none.
TEST(Pictures, RunesComeInParts) {
    // Fully opaque and dark: the three channels together stay below 1.
    auto isSign = [](Color color) { return color.A == 1 && color.R + color.G + color.B < 1; };
    auto signOf = [&](std::string_view name) {
        std::vector<int> sign;
        auto picture = PaintPicture(name, 60, 60, 1);
        // Only the middle 30 * 30 pixels, so that a dark rim does not count. Each is kept by its
        // index: (15, 15) becomes 15 * 60 + 15 = 915.
        for (int y = 15; y < 45; y++)
            for (int x = 15; x < 45; x++)
                if (isSign(picture.At(x, y))) sign.push_back(y * 60 + x);
        return sign;
    };
    EXPECT_EQ(signOf("EpicTideRune"), signOf("CommonTideRune"));
    // This also fails when neither rune has a sign, which the line above would let pass.
    EXPECT_NE(signOf("EpicTideRune"), signOf("EpicEmberRune"));
    EXPECT_TRUE(signOf("Rune3Epic").empty());
    EXPECT_LT(CountPainted(PaintPicture("RuneIconHealth", 60, 60, 1)), CountPainted(PaintPicture("Rune3Epic", 60, 60, 1)) / 2);
    EXPECT_EQ(OutlineOf("RuneShardIcon"), OutlineOf("Shard"));
}

// A hero keeps the face in every form, and is dressed better in each.
TEST(Pictures, HeroesAreRecognised) {
    auto young = PaintPicture("FireBrakka1_Portrait", 100, 100, 1), grown = PaintPicture("FireBrakka2_Portrait", 100, 100, 1);
    // Eighteen pixels down the middle column have to be the same to the last shade.
    for (int y = 42; y < 60; y++) EXPECT_EQ(young.At(50, y), grown.At(50, y));
    EXPECT_FALSE(young == grown);
}

}
}
