#pragma once

#include "platform/scene/object.h"

#include <algorithm>
#include <string>

// What an object looks like, as data: the renderer paints it, layout and hit tests read it.
namespace Qor::Platform {

class VisibleObjects;

struct Look {
    Color Top{0, 0, 0, 0}, Bottom{0, 0, 0, 0};                              // the back runs from one to the other
    Color Border{0, 0, 0, 0};
    float BorderWidth = 2;
    float Radius = 0;
    float Shadow = 0;                                                       // how far it reaches
    float Lip = 0;                                                          // of a thick plate: how high its lower edge is
};

// The ground of any object: its back, border and shadow. It stops touches.
class Panel final : public Component, public Look {};

// One opacity for an object and all below it. Not interactable: buttons there do nothing. Not blocking: touches go through.
// The values of all groups above count together.
class VisibilityGroup final : public Component {
public:
    float Alpha = 1;
    bool Gray = false;                                                      // without colours
    bool Interactable = true;
    bool BlocksTouches = true;
    bool Affect(Visible& visible) const override;
};

// Cuts off what sticks out of the object's rectangle, for eyes and touches.
class Mask final : public Component {
public:
    float Fade = 0;                                                         // above and below, what goes on there fades out over so many units
    bool Affect(Visible& visible) const override;
};

// Leaves its object's ground open where other objects are, for eyes and touches; closed while they are off.
class Hole final : public Component {
public:
    std::vector<Ref<Object>> Around;
    std::vector<const Visible*> Seen(const VisibleObjects& objects) const;  // those that are on
};

// Puts an object and all below it over or under what the order in the file would.
class DrawingLayer final : public Component {
public:
    std::string SortingLayer = "Default";                                   // Background, Default, Foreground, Foreground - overlay
    int32_t Order = 0;
    bool Affect(Visible& visible) const override;                           // switched off, nothing of it is drawn
};

// The nearest child of the object lies on top, not the last one.
class NearestOnTop final : public Component {
public:
    bool Affect(Visible& visible) const override;
};

// Switched off, neither the object nor anything below it is touched.
class HitTester final : public Component {
public:
    bool Affect(Visible& visible) const override;
};

// A picture or a text. Touches go through.
class Graphic : public Component {
public:
    Platform::Color Color;
    virtual void Repaint() {}                                               // forgets what is prepared for drawing
};

class Image : public Graphic {                                              // colour and fill hold for the object's panel too
public:
    std::string Sprite;
    float Fill() const { return fill; }                                     // the part that is shown, from the left
    void SetFill(float value) { fill = std::clamp(value, 0.0f, 1.0f); }
    bool Shine = false;                                                     // the picture adds its light to what lies below
private:
    float fill = 1;
};

}
