#pragma once

#include "platform/scene/world.h"

namespace Qor::Platform {

// The window or device display, and where things of the scene are seen on it. Points of the display are pixels from its lower
// left corner. On the interface's layers the scene is measured in the same pixels; canvases scale their content up.
class Screen {
public:
    explicit Screen(World&) {}
    static constexpr Vec2 Least{590, 885};                                  // canvas units that every display shows
    static constexpr float TallMarginShare = 0.04f;                         // of the height: stays free at both ends of a tall display

    Vec2 Pixels() const { return pixels; }
    void Resize(Vec2 value);
    float Scale() const { return std::min(pixels.X / Least.X, pixels.Y / Least.Y); }     // pixels in a canvas unit
    Vec2 CanvasSize() const { return {Least.X, pixels.Y / Scale()}; }       // on a wide display it leaves the sides free
    bool IsTall() const { return pixels.Y >= pixels.X * 2; }
    float TallMargin() const { return IsTall() ? TallMarginShare * CanvasSize().Y : 0; }            // in canvas units
    Signal<> Resized;

    static bool IsFlat(Layer layer) { return layer == Layer::UI || layer == Layer::UIDistort || layer == Layer::UIDialog; }
    std::function<Vec2(Layer layer, Vec3 point)> ToPixels;                  // set by the cameras of the other layers
    Vec2 PixelsOf(Layer layer, Vec3 point) const { return ToPixels && !IsFlat(layer) ? ToPixels(layer, point) : point.XY(); }
private:
    Vec2 pixels = Least;
};

// The root of an interface: keeps its object as large as the display, in canvas units.
class Canvas : public Component {
public:
    void Awake() override;
private:
    void Fit();
};

// Keeps its object, which stands in the middle of a canvas, as large as the display: a wide one leaves sides beside the canvas.
class Backdrop : public Component {
public:
    bool Sides = false;                                                     // only as high as its parent
    void Awake() override;
private:
    void Fit();
};

// An object that is switched on, with what holds for it from above.
struct Visible {
    Platform::Object* Object;
    const Visible* Mask;                                                    // the nearest one that cuts it
    Platform::Layer Layer;
    int32_t Rank, Order;                                                    // of the nearest drawing layer
    float Alpha;
    float Light;                                                            // below 1 for what is pressed
    Basis Place;                                                            // of its pivot, as it is seen
    float Scale;                                                            // pixels of its unit while no clip makes it larger or smaller
    bool Interactable, Touchable;
    bool Gray;                                                              // without colours
    bool Masks;                                                             // what is below it
    float Fade;                                                             // and over how many units that fades out where it goes on
    bool ByDepth;                                                           // the nearest of its children lies on top, not the last
};

// Everything that can be seen or touched, back to front.
class VisibleObjects {
public:
    explicit VisibleObjects(Object& root);
    VisibleObjects(const VisibleObjects&) = delete;
    VisibleObjects& operator=(const VisibleObjects&) = delete;
    auto begin() const { return inOrder.begin(); }
    auto end() const { return inOrder.end(); }
    const Visible* Of(const Object& object) const;                          // null when it is not among them
private:
    void Collect(Object& object, Visible above);
    std::deque<Visible> all;
    std::vector<const Visible*> inOrder;
};

// Whether buttons of the object react: no group above says otherwise.
bool IsInteractable(const Object& object);

}
