#pragma once

#include "platform/draw/space.h"

#include <string>

namespace Qor::Art {

using Platform::Color;

struct SceneLight {
    Color AmbientLight{0.30f, 0.31f, 0.40f, 1};                             // from everywhere
    Color DirectionalColor{0, 0, 0, 1};                                     // from above, a little from the left
    Color LampColor{0.95f, 0.6f, 0.3f, 1};
    bool operator==(const SceneLight&) const = default;
};

// The light of a scene, for all stretches below its object, and its fog.
class SceneSettings : public Platform::Component, public SceneLight {
public:
    Color FogColor{0.05f, 0.05f, 0.07f, 1};                                 // also that of the sky, where there is one
    float FogStartDistance = 10, FogEndDistance = 50;
    float Glow = 0.4f;                                                      // how much of what is bright shines around itself
};

// A stretch of a dungeon, from its object's place forwards. Stretches join on to each other. The theme's name gives it shape,
// colours and details, as a picture's name does: "FireForest", "WaterCave", "LightBridge"; any other is a hall of stone, with banners
// on its walls unless it is a "Tower", of a "Mirror" or full of "Treasure".
class Corridor : public Platform::Solid {
public:
    static constexpr float Length = 40;
    std::string Theme;
    std::string Torch;                                                      // the template that burns at each lamp; may be absent
    void Awake() override;
};

}
