/*
 * Sets up a world with an interface and one camera whose view is easy to reckon with, and lets
 * tests put flat colored faces before it. The members are made in order before the constructor's
 * body runs, so World must stay declared ahead of the references into it.
 */
#pragma once

#include "platform/draw/space.h"
#include "platform/ui/screen.h"
#include "platform/ui/ui.h"
#include "tests/platform/colors.h"

#include <gtest/gtest.h>

namespace Qor::Platform {

// A camera in space, on a small display.
struct SpaceStage : testing::Test {
    SpaceStage() {
        AddInterface(World);
        World.The<Screen>().Resize({200, 300});
        Eye.View = {{0, 0.5f}, {1, 0.5f}};                                  // the upper half
        // Half of 90 degrees has a tangent of 1, so half the view's height, 75 pixels, spans one
        // unit at distance 1.
        Eye.FieldOfView = 90;
        Eye.Fog = green;
        Eye.FogStart = 1000, Eye.FogEnd = 2000;
    }
    void AddFace(Vec3 a, Vec3 b, Vec3 c, Vec3 d, Color color) {
        auto& object = World.Root.AddChild("Face");
        object.SetLayer(Layer::World);
        auto mesh = std::make_shared<Mesh>();
        mesh->Add({Mesh::Corner{a, color}, {b, color}, {c, color}, {d, color}});
        object.Add<Solid>().Mesh = mesh;
    }
    Platform::World World;
    Object& Camera = World.Root.AddChild("Camera");
    SpaceCamera& Eye = Camera.Add<SpaceCamera>();
};

}
