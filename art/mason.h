#pragma once

#include "art/corridor.h"
#include "art/pictures.h"

namespace Qor::Art {

using Platform::Mesh;
using Platform::Vec3;

// Where lamps stand, in every place: on both sides.
inline constexpr float firstLamp = 5, lampDistance = 10, lampAside = 2.8f, lampHeight = 3.6f;

// Builds a stretch of a dungeon and lights it. All kinds of places are made of the same few shapes. Right and left are mirrored;
// heights count from the floor.
class Mason {
public:
    Mason(const PictureName& theme, const SceneLight& light);
    Mesh Build();
private:
    static constexpr float behindAll = -1000;                               // lifts so: the ground, drawn before what stands on it
    Mesh::Corner Lit(Vec3 at, Vec3 normal, Color color) const;
    void Quad(Vec3 a, Vec3 b, Vec3 c, Vec3 d, Color color, float lift = 0, float shade = 0);          // the shade falls on c and d
    void Block(float side, float inner, float outer, float low, float high, float z, float length, Color color, float lift = 0);
    void Spire(Vec3 foot, Vec3 top, float thick, float thin, Color color, float lift = 0);            // of five sides; thick at its foot
    void BuildTorchHolder(float side, float z);
    Color Weathered(Color color, float most) { return Lighter(color, choices.Between(-most, most * 0.6f)); }

    void BuildHall();
    void BuildMortar();
    void BuildWalls();
    void BuildVault();
    void BuildFloor(float lift = 0);
    void BuildPillar(float side, float z);
    void BuildGate();
    void Hang(float side, float from, float to, float low, float high, Color color, float lift, float slant = 0);
    void BuildBanner(float side, float z);
    void BuildWindow(float side, float z);
    void BuildMirror(float side, float z);
    void BuildTreasure(float side, float z);

    void BuildForest();
    void BuildTree(Vec3 foot, float height);
    void BuildCave();
    void BuildCrystals(float side, float z);
    void BuildBridge();                                                     // high above the clouds
    void BuildArch(float z);
    void BuildCloud(Vec3 at, float size);

    const PictureName theme;
    const SceneLight light;
    Choices choices;
    Color stone, cloth;
    float shine = 0;                                                        // the own light of what is built next, a part of its colour
    Mesh mesh;
};

}
