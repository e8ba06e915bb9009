#pragma once

#include "platform/scene/camera.h"

#include <array>
#include <cstdint>
#include <memory>
#include <vector>

struct SDL_Rect;
struct SDL_Renderer;

namespace Qor::Platform {

struct Visible;
class VisibleObjects;

inline constexpr float CanvasUnit = 0.01f;                                  // in space, where canvas objects stand in it

// Flat faces in space. Their light is part of their colours; what is lit by fire flickers with it.
struct Mesh {
    struct Corner {
        Vec3 At;
        Platform::Color Color, FireLight{0, 0, 0, 0};                       // added to the colour while the fire burns high
        float Fire = 0;                                                     // which one: those of different numbers do not flicker together
    };
    struct Face {
        std::array<uint32_t, 4> Corners;                                    // along its edge
        float Lift = 0;                                                     // drawn as if it were so much nearer: what lies on another face
    };
    std::vector<Corner> Corners;
    std::vector<Face> Faces;
    void Add(const std::array<Corner, 4>& corners, float lift = 0);
};

// Shows a mesh at its object, on one of the layers below the interface.
class Solid : public Component {
public:
    std::shared_ptr<const Platform::Mesh> Mesh;
};

// Shows the layers below the interface in perspective, along its object's forward direction. Of several that are
// switched on, the latest counts; without any, those layers are measured in pixels like the interface.
class SpaceCamera : public Camera {
public:
    float FieldOfView = 60;                                                 // degrees from the lower to the upper edge of its view
    Rect View{{0, 0}, {1, 1}};                                              // parts of the display, from its lower left corner
    Color Fog{0, 0, 0, 1};                                                  // what is far away turns into it
    float FogStart = 10, FogEnd = 50;
    float Glow = 0;                                                         // how much of what is bright shines around itself

    static SpaceCamera* Of(Platform::World& world);                         // null when there is none
    Vec2 ToPixels(Vec3 point) const;                                        // what lies behind it is far off the display
    float Clearness(Vec3 point) const;                                      // 0 where the fog hides everything
    float CanvasDistance() const;                                           // at which canvas objects are seen in their own size
    SDL_Rect Area() const;                                                  // its view in pixels, from the upper left corner of the display
    void Draw(SDL_Renderer* display, const VisibleObjects& objects) const;  // the meshes among them
    void OnEnable() override;
    void OnDisable() override;
private:
    Rect ViewInPixels() const;
    float ClearnessAt(float distance) const;
    float Focus() const;                                                    // pixels of a unit at distance 1
};

}
