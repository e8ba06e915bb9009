#pragma once

#include "platform/draw/textures.h"
#include "platform/ui/screen.h"

#include <array>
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
    // Still: for one picture, in which nothing moves.
    Renderer(World& world, SDL_Renderer* display, bool still = false) : world(world), display(display), still(still), textures(display) {}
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
        std::vector<PixelRect> Without(const PixelRect& open) const;
        Corners ToCorners() const;
        SDL_Rect ToSdl() const;
    };
    Vec2 ToPixel(const Visible& visible, Vec2 point) const;
    Corners CornersOf(const Visible& visible, Rect rect) const;
    static PixelRect BoundsOf(const Corners& corners);
    static bool IsUpright(const Corners& corners);
    PixelRect ClipOf(const Visible& visible);                               // what the masks above leave
    float PaintScale(const Visible& visible);

    void DrawSpace(const SpaceCamera& camera, const VisibleObjects& objects);
    void DrawObjects(const VisibleObjects& objects);
    void DrawObject(const Visible& visible, const VisibleObjects& objects);
    void DrawPanel(const Visible& visible, Rect rect, const Panel& panel, Color tint, float part);
    void DrawImage(const Visible& visible, Rect rect, const Image& image, const Panel* panel);
    void DrawText(const Visible& visible, Rect rect, const Text& text);
    void DrawVeil(const Visible& visible, Rect rect, const Panel& panel, const std::vector<const Visible*>& around); // open there
    void DrawCornersOf(const Visible& opening, PixelRect open, Color color);
    // The upper left corner of the texture lies at that point of the object.
    void Copy(const Visible& visible, const Texture& texture, Vec2 corner, float scale, Color tint, float part = 1, bool shine = false);
    void CopyRepeated(const Visible& visible, const Texture& texture, Vec2 corner, float scale, Color tint, int width, int side,
                      bool solid);
    void FillRect(const Corners& corners, Color color);

    // Masks whose content fades out at the upper and lower edge: what lies below is kept before the content is drawn, and
    // comes back over it there. The frame is drawn onto a layer of its own then.
    struct FadingMask {
        const Visible* Mask;
        std::array<PixelRect, 2> Edges;                                     // empty where nothing goes on
    };
    std::array<PixelRect, 2> FadingEdgesOf(const Visible& mask) const;
    void EnterMask(const Visible* mask);                                    // the nearest one of what is drawn next
    void OpenMask(const Visible* mask);
    void CloseMask();
    SDL_Texture* LayerAt(size_t index);
    void BlurFrame();                                                       // all that is drawn so far
    void AddGlow(const SDL_Rect& area, float strength);                     // to the picture of the meshes
    void TimeGlow(const SDL_Rect& area, float strength);                    // the same, until it is clear whether it is quick enough
    using Targets = std::vector<std::shared_ptr<SDL_Texture>>;
    Targets MakeSmaller(Vec2 size, int halvings) const;                     // each half as large as the one before; fewer without room

    template<class... Parts>
    std::string_view Key(const Parts&... parts);
    World& world;
    SDL_Renderer* display;
    bool still;
    Textures textures;
    std::string key;
    Vec2 pixels;
    float canvasScale = 1, blur = 0;
    std::unordered_map<const Visible*, PixelRect> masks;                    // of this frame
    std::vector<FadingMask> fading;                                         // those that are open, each inside the one before
    const Visible* lastMask = nullptr;
    std::vector<std::shared_ptr<SDL_Texture>> layers;                       // as large as the display: the frame, what lies below masks

    // What grows or shrinks stays painted as it was, and is painted anew when it has come to rest.
    struct PaintedSize {
        float Seen, Painted;                                                // pixels of a unit
        int Rest = 0;                                                       // frames without a change
    };
    std::unordered_map<int32_t, PaintedSize> sizes, sizesBefore;            // by the objects' ids
    int sharpened = 0;                                                      // painted anew for that in this frame: never all at once

    // The picture of the meshes, kept for a moment while the camera stands still.
    struct SpacePicture {
        std::shared_ptr<SDL_Texture> Texture;
        Vec2 Size;
        Vec3 Eye;
        Quat Turn;
        double PaintedAt = -1;                                              // below 0: never
        Targets Smaller;                                                    // for its glow
    } space;
    struct GlowTimes {
        int Taken = 0;
        double Least = 1;                                                   // seconds
        bool Quick = true;
    } glowTimes;
};

// What the world shows now, painted without a window; made as wide as asked for.
Bitmap Shot(World& world, int width = 0);

}
