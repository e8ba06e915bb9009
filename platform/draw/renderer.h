#pragma once

#include "platform/draw/textures.h"
#include "platform/ui/screen.h"

#include <memory>
#include <optional>

struct SDL_Rect;

namespace Qor::Platform {

class Image;
class Panel;
class SpaceCamera;
class Text;
class World;

// Draws what a world shows: to a window, or to a picture in memory. Every panel, picture and word is painted once for its
// size and then copied.
class Renderer {
public:
    Renderer(World& world, SDL_Renderer* display) : world(world), display(display), textures(display) {}
    void Draw();
private:
    // Pixels of the display, from its upper left corner.
    struct Corners {
        Vec2 TopLeft, TopRight, BottomLeft, BottomRight;
    };
    struct PixelRect {
        int Left, Top, Right, Bottom;
        bool IsEmpty() const { return Left >= Right || Top >= Bottom; }
        PixelRect And(const PixelRect& other) const;
    };
    Vec2 ToPixel(const Visible& visible, Vec2 point) const;
    Corners CornersOf(const Visible& visible, Rect rect) const;
    static PixelRect BoundsOf(const Corners& corners);
    PixelRect ClipOf(const Visible& visible);                               // what the masks above leave
    float PaintScale(const Visible& visible) const;

    void DrawSpace(const SpaceCamera& camera, const VisibleObjects& objects);
    void DrawObject(const Visible& visible);
    void DrawPanel(const Visible& visible, Rect rect, const Panel& panel, Color tint, float part);
    void DrawImage(const Visible& visible, Rect rect, const Image& image, const Panel* panel);
    void DrawText(const Visible& visible, Rect rect, const Text& text);
    // The upper left corner of the texture lies at that point of the object.
    void Copy(const Visible& visible, const Texture& texture, Vec2 corner, float scale, Color tint, float part = 1);
    void FillRect(const Corners& corners, Color color);

    template<class... Parts>
    std::string_view Key(const Parts&... parts);
    World& world;
    SDL_Renderer* display;
    Textures textures;
    std::string key;
    Vec2 pixels;
    float canvasScale = 1;
    std::unordered_map<const Visible*, PixelRect> masks;                    // of this frame

    // The picture of the meshes, kept for a moment while the camera stands still.
    struct SpacePicture {
        std::shared_ptr<SDL_Texture> Texture;
        Vec2 Size;
        Vec3 Eye;
        Quat Turn;
        double PaintedAt = -1;                                              // below 0: never
    } space;
};

// What the world shows now, painted without a window.
Bitmap Shot(World& world);

}
