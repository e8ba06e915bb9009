/*
 * Takes pictures of corridors and judges them by their pixels: once whether the light of the scene
 * colours the stones, once whether the background shows between them. Both tests build their
 * objects under World.Root and destroy them before the next round, since otherwise the old ones
 * would still be in the next picture.
 */
#include "art/corridor.h"
#include "platform/draw/renderer.h"
#include "tests/platform/space_stage.h"

#include <gmock/gmock.h>

namespace Qor::Art {
namespace {

using namespace Platform;

TEST_F(SpaceStage, AStretchIsSeenInTheLightOfItsScene) {
    auto colorIn = [&](Color light) {
        auto& scene = World.Root.AddChild("Scene");
        scene.SetLayer(Layer::World);
        scene.Add<SceneSettings>().AmbientLight = light;
        scene.AddChild("Stretch").Add<Corridor>().Theme = "Stone";
        Camera.SetLocalPosition({0, 3, 8});
        Color seen = Shot(World).At(100, 145);
        scene.Destroy();
        return seen;
    };
    EXPECT_GT(colorIn(red).R, colorIn(blue).R);
    EXPECT_GT(colorIn(blue).B, colorIn(red).B);
}

// Wherever one stands in a corridor, no gap between its stones shows what is behind them.
TEST_F(SpaceStage, CorridorsAreClosed) {
    for (std::string_view theme : {"Fire", "DarkTower", "WaterMirror", "GoldTreasure", "WaterCave"}) {
        std::vector<Ref<Object>> stretches;
        for (int i = 0; i < 4; i++) {
            auto& stretch = World.Root.AddChild("Stretch");
            stretch.SetLayer(Layer::World);
            stretch.SetLocalPosition({0, 0, float(i) * Corridor::Length});
            // The theme is set before the stretch becomes active, so it is there from the first
            // moment.
            stretch.SetActive(false);
            stretch.Add<Corridor>().Theme = theme;
            stretch.SetActive(true);
            stretches.push_back(stretch);
        }
        for (float z : {0.5f, 8.0f, 20.0f, 37.0f, 41.0f}) {
            Camera.SetLocalPosition({0, 3, z});
            auto picture = Shot(World);
            int gaps = 0;
            // Green counts as background. A circle of radius 12 around the middle, (100, 75), is
            // left out: (112, 75) is passed over, (113, 75) is looked at.
            for (int x = 0; x < 200; x++)
                for (int y = 0; y < 150; y++)
                    if (std::hypot(x - 100, y - 75) > 12 && picture.At(x, y) == green) gaps++; // in the middle it ends
            EXPECT_EQ(gaps, 0) << theme << " from " << z;
        }
        for (auto& stretch : stretches) stretch->Destroy();
    }
}

}
}
