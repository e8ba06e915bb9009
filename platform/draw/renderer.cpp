/*
 * Draws the visible objects of a world through SDL, once per call of Draw. Draw resets what is
 * kept for a single frame, such as clips, painted sizes and the pending blur, then DrawObjects
 * goes through the objects in their order, with the space beneath them. Panels, pictures and words
 * are painted at the pixel size they are seen in, fetched as textures under a key of everything
 * that shapes them, and tinted while they are copied. Blur and soft mask edges need to read what
 * is already drawn, so such frames go to a texture first and reach the display at the end. Shot
 * runs the same path on a software renderer and returns the pixels.
 */
#include "platform/draw/renderer.h"

#include "platform/draw/focus.h"
#include "platform/draw/picture_store.h"
#include "platform/draw/space.h"
#include "platform/ui/text.h"

#include <SDL.h>

#include <algorithm>
#include <chrono>
#include <cstring>
#include <numbers>

namespace Qor::Platform {

static constexpr Color nothing{0.04f, 0.05f, 0.10f, 1};                     // where nobody draws

// Clamped first, for a colour multiplied by light may exceed 1 and would wrap around in a byte.
// 0.5 becomes 128.
static SDL_Color ToSdl(Color color) {
    auto byte = [](float value) { return uint8_t(std::lround(std::clamp(value, 0.0f, 1.0f) * 255)); };
    return {byte(color.R), byte(color.G), byte(color.B), byte(color.A)};
}

// SDL keeps both values in the texture until they are set again, and one texture may serve several
// objects in a frame, so they are set before each copy.
static void SetColor(const Texture& texture, Color color) {
    SDL_Color own = ToSdl(color);
    SDL_SetTextureColorMod(texture.Picture, own.r, own.g, own.b);
    SDL_SetTextureAlphaMod(texture.Picture, own.a);
}

// --- places on the display ----------------------------------------------------------------------------------------------

Vec2 Renderer::ToPixel(const Visible& visible, Vec2 point) const {
    // The screen counts its pixels from below, SDL from above.
    Vec2 seen = world.The<Screen>().PixelsOf(visible.Layer, visible.Place.At(point));
    return {seen.X, pixels.Y - seen.Y};
}

Renderer::Corners Renderer::CornersOf(const Visible& visible, Rect rect) const {
    auto [left, bottom] = rect.Min;
    auto [right, top] = rect.Max();
    return {ToPixel(visible, {left, top}), ToPixel(visible, {right, top}), ToPixel(visible, {left, bottom}),
            ToPixel(visible, {right, bottom})};
}

// Neither turned nor mirrored, within a fiftieth of a pixel. What passes may be drawn as a plain
// rectangle between whole pixels.
bool Renderer::IsUpright(const Corners& corners) {
    static constexpr float tolerance = 0.02f;
    auto& [topLeft, topRight, bottomLeft, bottomRight] = corners;
    return std::abs(topLeft.Y - topRight.Y) < tolerance && std::abs(topLeft.X - bottomLeft.X) < tolerance && topLeft.X <= topRight.X &&
           topLeft.Y <= bottomLeft.Y;
}

// The smallest upright rectangle around the corners, also when they are turned. The clamp keeps
// places far outside the display within the range of an int.
Renderer::PixelRect Renderer::BoundsOf(const Corners& corners) {
    auto [x0, x1] = std::minmax({corners.TopLeft.X, corners.TopRight.X, corners.BottomLeft.X, corners.BottomRight.X});
    auto [y0, y1] = std::minmax({corners.TopLeft.Y, corners.TopRight.Y, corners.BottomLeft.Y, corners.BottomRight.Y});
    auto pixel = [](float value) { return int(std::lround(std::clamp(value, -1e6f, 1e6f))); };
    return {pixel(x0), pixel(y0), pixel(x1), pixel(y1)};
}

// Without a common part the result has its right before its left or its bottom before its top.
// Callers ask IsEmpty or go through ToSdl, which makes a negative side 0.
Renderer::PixelRect Renderer::PixelRect::And(const PixelRect& other) const {
    return {std::max(Left, other.Left), std::max(Top, other.Top), std::min(Right, other.Right), std::min(Bottom, other.Bottom)};
}

// Cuts a hole into up to four parts: full rows above and below it, and what is left and right
// between them. {0, 0, 10, 10} without {4, 4, 6, 6} gives {0, 0, 10, 4}, {0, 6, 10, 10}, {0, 4, 4,
// 6} and {6, 4, 10, 6}. The parts never overlap, so a translucent colour lies on each pixel once.
std::vector<Renderer::PixelRect> Renderer::PixelRect::Without(const PixelRect& open) const {
    PixelRect hole = And(open);
    if (hole.IsEmpty()) return {*this};
    std::vector<PixelRect> sides{{Left, Top, Right, hole.Top}, {Left, hole.Bottom, Right, Bottom}, {Left, hole.Top, hole.Left, hole.Bottom},
                                 {hole.Right, hole.Top, Right, hole.Bottom}};
    std::erase_if(sides, [](auto& side) { return side.IsEmpty(); });
    return sides;
}

Renderer::Corners Renderer::PixelRect::ToCorners() const {
    auto at = [](int x, int y) { return Vec2{float(x), float(y)}; };
    return {at(Left, Top), at(Right, Top), at(Left, Bottom), at(Right, Bottom)};
}

SDL_Rect Renderer::PixelRect::ToSdl() const { return {Left, Top, std::max(Right - Left, 0), std::max(Bottom - Top, 0)}; }

// A mask is clipped by the mask around it, and so on outwards. The results are kept by the address
// of the mask's Visible, which holds for one list of objects only, so Draw clears them. A turned
// mask clips by its bounds.
Renderer::PixelRect Renderer::ClipOf(const Visible& visible) {
    if (!visible.Mask) return {0, 0, int(pixels.X), int(pixels.Y)};
    auto known = masks.find(visible.Mask);
    if (known != masks.end()) return known->second;
    PixelRect own = BoundsOf(CornersOf(*visible.Mask, visible.Mask->Object->Rect()));
    return masks[visible.Mask] = own.And(ClipOf(*visible.Mask));
}

// Pixels for a unit of the object as it is painted.
float Renderer::PaintScale(const Visible& visible) {
    static constexpr int restingFrames = 6, mostInFrame = 4;
    bool flat = Screen::IsFlat(visible.Layer);
    float seen = flat ? visible.Place.Up.Length() : (ToPixel(visible, {0, 1}) - ToPixel(visible, {})).Length();
    // Nothing is recorded here, so an object at the size of the canvas starts afresh when it
    // begins to grow or shrink.
    if (still || seen == canvasScale) return seen;
    if (auto known = sizes.find(visible.Object->Id()); known != sizes.end()) return known->second.Painted;
    // in steps, so that it is seldom painted anew
    auto stepped = [&] { return canvasScale * std::exp2(std::clamp(std::round(std::log2(seen / canvasScale)), -3.0f, 2.0f)); };
    auto before = sizesBefore.find(visible.Object->Id());
    PaintedSize size = before != sizesBefore.end() ? before->second : PaintedSize{seen, flat ? visible.Scale : stepped()};
    // Any change of size starts the count of resting frames again.
    size.Rest = size.Seen == seen ? size.Rest + 1 : 0;
    size.Seen = seen;
    // Few are sharpened in one frame, so that many objects coming to rest together spread their
    // painting over several frames. The others keep their count and follow later.
    bool isSharpened = size.Rest >= restingFrames && size.Painted != seen && sharpened < mostInFrame;
    if (isSharpened) size.Painted = seen, sharpened++;
    else if (float enlarged = seen / size.Painted; enlarged < 0.6f || enlarged > 1.5f) size.Painted = stepped();
    return sizes.insert_or_assign(visible.Object->Id(), size).first->second.Painted;
}

// --- the frame ----------------------------------------------------------------------------------------------------------

void Renderer::Draw() {
    world.SettleLayout();
    auto& screen = world.The<Screen>();
    // The layers are as large as the display was when they were made. This comparison needs the
    // old size, so it stands before the new one is taken over.
    if (pixels != screen.Pixels()) layers.clear();
    pixels = screen.Pixels();
    canvasScale = screen.Scale();
    masks.clear();
    // The sizes of the last frame move to sizesBefore and older ones are dropped. An object that
    // was not drawn for a frame therefore counts as new.
    std::swap(sizes, sizesBefore);
    sizes.clear();
    sharpened = 0;
    VisibleObjects objects(world.Root);
    // A mask that could fade but whose content fits inside needs no texture to draw to.
    auto fades = [&](const Visible* visible) {
        return visible->Fade > 0 && std::ranges::any_of(FadingEdgesOf(*visible), [](auto& edge) { return !edge.IsEmpty(); });
    };
    blur = world.The<Focus>().Blur;
    // The texture can be read while the frame is being drawn, which blur and fading edges rely on.
    // Where it is null the frame goes straight to the display, and BlurFrame and OpenMask do
    // nothing.
    auto* frame = SDL_RenderTargetSupported(display) && (blur > 0 || std::ranges::any_of(objects, fades)) ? LayerAt(0) : nullptr;
    SDL_SetRenderTarget(display, frame);
    SDL_SetRenderDrawColor(display, uint8_t(nothing.R * 255), uint8_t(nothing.G * 255), uint8_t(nothing.B * 255), 255);
    SDL_RenderClear(display);
    DrawObjects(objects);
    // The frame must stop being the target before it can be copied, and the clip of the last
    // object would cut that copy.
    SDL_SetRenderTarget(display, nullptr);
    SDL_RenderSetClipRect(display, nullptr);
    if (frame) SDL_RenderCopy(display, frame, nullptr, nullptr);
    textures.NextFrame();
}

// The list's order is the order of painting. Before the first dialog everything drawn so far is
// blurred, so this comes ahead of entering the dialog's mask: BlurFrame leaves all masks, and the
// comparison with lastMask then opens the right one again.
void Renderer::DrawObjects(const VisibleObjects& objects) {
    auto* camera = SpaceCamera::Of(world);
    if (camera) DrawSpace(*camera, objects);
    for (auto* visible : objects) {
        if (visible->Layer == Layer::Offscreen || visible->Alpha <= 0) continue;
        if (visible->Layer == Layer::UIDialog && blur > 0) BlurFrame();
        if (visible->Mask != lastMask) EnterMask(visible->Mask);
        if (!camera || Screen::IsFlat(visible->Layer)) {
            DrawObject(*visible, objects);
            continue;
        }
        // A copy, so that the fog doesn't change the shared entry, which other objects may still
        // refer to as their mask or opening.
        Visible inFog = *visible;
        inFog.Alpha *= camera->Clearness(visible->Place.Origin);
        if (inFog.Alpha > 0) DrawObject(inFog, objects);
    }
    // Puts back the edges still open and forgets lastMask, whose address means nothing in the next
    // frame's list.
    EnterMask(nullptr);
}

// Thousands of faces are much work without a graphics card, and at rest only their fires flicker.
void Renderer::DrawSpace(const SpaceCamera& camera, const VisibleObjects& objects) {
    static constexpr double keptSeconds = 1.0 / 15;
    Vec3 eye = camera.Owner().Position();
    Quat turn = camera.Owner().Rotation();
    bool moves = eye != space.Eye || turn != space.Turn || pixels != space.Size, hasGlow = glowTimes.Quick && camera.Glow > 0;
    // Members not named here return to their defaults, so the smaller pictures of the glow go with
    // the texture and are made again in the new size.
    if ((moves && !hasGlow) || pixels != space.Size) space = {nullptr, pixels};
    space.Eye = eye, space.Turn = turn;
    if ((moves && !hasGlow) || !SDL_RenderTargetSupported(display)) return camera.Draw(display, objects);
    if (!space.Texture) space.Texture = textures.MakeTarget(int(pixels.X), int(pixels.Y));
    if (!space.Texture) return camera.Draw(display, objects);
    SDL_Rect area = camera.Area();
    double now = world.Time.Real;
    if (moves || space.PaintedAt < 0 || now - space.PaintedAt >= keptSeconds) {
        space.PaintedAt = now;
        // Either the frame's texture or, when null, the display itself. It must be the target
        // again before the space is copied.
        auto* frame = SDL_GetRenderTarget(display);
        SDL_SetRenderTarget(display, space.Texture.get());
        camera.Draw(display, objects);
        if (hasGlow) TimeGlow(area, camera.Glow);
        SDL_SetRenderTarget(display, frame);
    }
    SDL_RenderSetClipRect(display, nullptr);
    // Only the camera's part is copied, from the same place in the texture.
    SDL_RenderCopy(display, space.Texture.get(), &area, &area);
}

// Each is half as large as the one before: 1000 pixels become 500, 250, 125. No side falls below
// 1. When a texture cannot be made the list ends early, so callers must look at its size.
Renderer::Targets Renderer::MakeSmaller(Vec2 size, int halvings) const {
    Targets smaller;
    for (int i = 1; i <= halvings; i++) {
        auto made = textures.MakeTarget(std::max(1, int(size.X) >> i), std::max(1, int(size.Y) >> i));
        if (!made) break;
        smaller.push_back(std::move(made));
    }
    return smaller;
}

// A texture, or a part of it, over the whole of another one.
static void Stretch(SDL_Renderer* display, SDL_Texture* from, const SDL_Rect* part, SDL_Texture* to,
                    SDL_BlendMode how = SDL_BLENDMODE_NONE) {
    SDL_BlendMode mode;
    SDL_GetTextureBlendMode(from, &mode);
    SDL_SetTextureBlendMode(from, how);
    SDL_SetTextureScaleMode(from, SDL_ScaleModeLinear);
    SDL_SetRenderTarget(display, to);
    SDL_RenderCopy(display, from, part, nullptr);
    SDL_SetTextureBlendMode(from, mode);
}

// Only what is bright is left of a picture that is multiplied by itself. Blurred, it is added.
void Renderer::AddGlow(const SDL_Rect& area, float strength) {
    static constexpr int halvings = 5, brightest = 2;
    auto& smaller = space.Smaller;
    if (smaller.empty()) smaller = MakeSmaller({float(area.w), float(area.h)}, halvings);
    if (smaller.size() < halvings) return;
    SDL_RenderSetClipRect(display, nullptr);
    for (int i = 0; i < halvings; i++) {
        auto *from = i > 0 ? smaller[size_t(i) - 1].get() : space.Texture.get(), *to = smaller[size_t(i)].get();
        Stretch(display, from, i > 0 ? nullptr : &area, to);
        // One copy and three multiplications make the fourth power: 0.9 stays at 0.66 while 0.5
        // falls to 0.06.
        if (i == brightest) for (int times = 0; times < 3; times++) Stretch(display, from, nullptr, to, SDL_BLENDMODE_MOD);
    }
    for (size_t i = halvings - 1; i > brightest; i--) Stretch(display, smaller[i].get(), nullptr, smaller[i - 1].get(), SDL_BLENDMODE_ADD);
    auto* glow = smaller[brightest].get();
    // Three levels were added up, so each counts a third: a strength of 1 gives 85. The strength
    // must not exceed 3, or the value no longer fits a byte.
    auto part = uint8_t(strength * 255 / (halvings - brightest));
    SDL_SetTextureColorMod(glow, part, part, part);
    SDL_SetTextureBlendMode(glow, SDL_BLENDMODE_ADD);
    SDL_SetTextureScaleMode(glow, SDL_ScaleModeLinear);
    SDL_SetRenderTarget(display, space.Texture.get());
    SDL_RenderCopy(display, glow, nullptr, &area);
    // The next glow reads this picture again as a source, and must find it undimmed.
    SDL_SetTextureColorMod(glow, 255, 255, 255);
}

// SDL collects its commands and a graphics card works through them later. Reading one pixel back
// forces both to end, so that a clock around it measures the work and not the asking.
static void Finish(SDL_Renderer* display) {                                 // all that was asked for
    static constexpr SDL_Rect one{0, 0, 1, 1};
    uint32_t pixel;
    SDL_RenderReadPixels(display, &one, SDL_PIXELFORMAT_ARGB8888, &pixel, sizeof(pixel));
}

// Without a graphics card a glow may take longer than all the rest, and the display doesn't say whether there is one.
void Renderer::TimeGlow(const SDL_Rect& area, float strength) {
    static constexpr int needed = 4;
    static constexpr double most = 0.002;
    if (still || glowTimes.Taken == needed) return AddGlow(area, strength);
    // Work asked for earlier must not count as the glow's.
    Finish(display);
    auto begin = std::chrono::steady_clock::now();
    AddGlow(area, strength);
    Finish(display);
    glowTimes.Least = std::min(glowTimes.Least, std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count());
    if (++glowTimes.Taken == needed) glowTimes.Quick = glowTimes.Least <= most;
}

// Half as large again and again, and back: only the broad shapes are left.
void Renderer::BlurFrame() {
    static constexpr int halvings = 3;
    // Puts back open edges first, so that they are blurred with the rest. It also frees layer 1,
    // which the outermost fading mask would otherwise be using.
    EnterMask(nullptr);
    float amount = std::exchange(blur, 0.0f);                               // once in a frame
    auto *frame = SDL_GetRenderTarget(display), *blurred = frame ? LayerAt(1) : nullptr;
    if (!blurred) return;
    SDL_RenderSetClipRect(display, nullptr);
    auto smaller = MakeSmaller(pixels, halvings);
    for (size_t i = 0; i < smaller.size(); i++) Stretch(display, i > 0 ? smaller[i - 1].get() : frame, nullptr, smaller[i].get());
    // Back up through the same pictures, each smoothed while it is enlarged, until the last step
    // fills the blurred layer.
    for (size_t i = smaller.size(); i-- > 0;) Stretch(display, smaller[i].get(), nullptr, i > 0 ? smaller[i - 1].get() : blurred);
    SDL_SetRenderTarget(display, frame);
    // The blurred picture lies over the sharp one: an amount of 0.5 mixes them half and half.
    SDL_SetTextureAlphaMod(blurred, uint8_t(amount * 255));
    SDL_RenderCopy(display, blurred, nullptr, nullptr);
    SDL_SetTextureAlphaMod(blurred, 255);
}

// --- edges that fade out ------------------------------------------------------------------------------------------------

SDL_Texture* Renderer::LayerAt(size_t index) {
    // Layer 0 is the frame and replaces what it is copied over. The others are blended: layer 1
    // serves the blur, and the layers from 1 on hold what lies under fading masks, the outermost
    // first. Missing layers are made up to the index; null when one cannot be.
    while (layers.size() <= index) {
        auto made = textures.MakeTarget(int(pixels.X), int(pixels.Y));
        if (!made) return nullptr;
        SDL_SetTextureBlendMode(made.get(), layers.empty() ? SDL_BLENDMODE_NONE : SDL_BLENDMODE_BLEND);
        layers.push_back(std::move(made));
    }
    return layers[index].get();
}

// The upper and the lower one. They are as high as the content goes on, so that they come and go softly.
std::array<Renderer::PixelRect, 2> Renderer::FadingEdgesOf(const Visible& mask) const {
    // Measures how far the direct children reach beyond the mask, in its own units. Content 12
    // units over the top gives an upper edge 12 high, or as high as Fade when that is less. Half
    // the mask's height is the limit, so that the two edges never overlap. Without overhang an
    // edge is empty.
    auto& object = *mask.Object;
    Rect own = object.Rect();
    float above = 0, below = 0;
    for (size_t i = 0; i < object.ChildCount(); i++) {
        auto& child = object.Child(i);
        if (!child.ActiveSelf() || !child.Shown()) continue;
        Rect rect = child.Rect();
        float at = child.LocalPosition().Y, scale = child.LocalScale().Y;
        above = std::max(above, at + rect.Max().Y * scale - own.Max().Y);
        below = std::max(below, own.Min.Y - at - rect.Min.Y * scale);
    }
    auto edge = [&](float height, bool upper) {
        height = std::min({height, mask.Fade, own.Size.Y / 2});
        return BoundsOf(CornersOf(mask, {{own.Min.X, upper ? own.Max().Y - height : own.Min.Y}, {own.Size.X, height}}));
    };
    return {edge(above, true), edge(below, false)};
}

// Closes masks from the innermost outwards until the one left is the new mask or lies around it,
// then opens what is missing. So fading stays a stack, with the outer masks first.
void Renderer::EnterMask(const Visible* mask) {
    auto isInside = [&](const Visible* other) {
        auto* own = mask;
        while (own && own != other) own = own->Mask;
        return own != nullptr;
    };
    while (!fading.empty() && !isInside(fading.back().Mask)) CloseMask();
    OpenMask(mask);
    lastMask = mask;
}

// Saves what lies under the fading edges before the content is drawn over it. CloseMask later lays
// it back on top. A mask already open is left alone, for its saved ground must not be overwritten
// with content.
void Renderer::OpenMask(const Visible* mask) {
    auto* frame = SDL_GetRenderTarget(display);
    if (!frame || !mask || std::ranges::count(fading, mask, &FadingMask::Mask)) return;
    // The outer masks come first, as this may lengthen fading, from which the layer's index below
    // follows.
    OpenMask(mask->Mask);
    auto* below = mask->Fade > 0 ? LayerAt(fading.size() + 1) : nullptr;
    if (!below) return;
    fading.push_back({mask, FadingEdgesOf(*mask)});
    SDL_SetRenderTarget(display, below);
    for (auto& edge : fading.back().Edges) {
        SDL_Rect area = edge.And(ClipOf(*mask)).ToSdl();
        if (area.w > 0 && area.h > 0) SDL_RenderCopy(display, frame, &area, &area);
    }
    SDL_SetRenderTarget(display, frame);
}

void Renderer::CloseMask() {
    // A copy, because the entry is removed before its edges are used. The layer is looked up
    // before that as well: its index is the number of open masks including this one.
    auto [mask, edges] = fading.back();
    auto* below = LayerAt(fading.size());
    fading.pop_back();
    SDL_RenderSetClipRect(display, nullptr);
    for (auto& edge : edges)
        for (int row = edge.Top; row < edge.Bottom; row++) {
            // The middle of each row counts. In an upper edge of 10 rows the first lies 0.05 down
            // and gets 95 percent of the saved ground, an alpha of 242, and the last gets 5
            // percent. The lower edge runs the other way.
            float way = (float(row - edge.Top) + 0.5f) / float(edge.Bottom - edge.Top);
            SDL_Rect area = PixelRect{edge.Left, row, edge.Right, row + 1}.And(ClipOf(*mask)).ToSdl();
            SDL_SetTextureAlphaMod(below, uint8_t(std::lround(255 * (&edge == edges.data() ? 1 - way : way))));
            if (area.w > 0 && area.h > 0) SDL_RenderCopy(display, below, &area, &area);
        }
}

// --- objects ------------------------------------------------------------------------------------------------------------

static float OutlineOf(float fontSize) { return std::clamp(fontSize / 20, 0.9f, 1.8f); }
// How far ink goes beyond a letter. Both the test for being out of sight and the margin of a
// word's texture use it, so they have to agree.
static float OutlineReach(float fontSize) { return OutlineOf(fontSize) * (1 + Painter::OutlineShadow); }

// Of several enabled components of one kind the last counts. Whatever their order in the object,
// the panel is drawn first, then the picture, then the words. An image also gives its colour and
// fill to the panel, even when it has no sprite.
void Renderer::DrawObject(const Visible& visible, const VisibleObjects& objects) {
    const Panel* panel = nullptr;
    const Image* image = nullptr;
    const Text* text = nullptr;
    const Hole* hole = nullptr;
    for (auto& component : visible.Object->Components()) {
        if (!component->Enabled()) continue;
        if (auto* own = dynamic_cast<const Panel*>(component.get()))
            panel = own;
        else if (auto* own = dynamic_cast<const Image*>(component.get()))
            image = own;
        else if (auto* own = dynamic_cast<const Text*>(component.get()))
            text = own;
        else if (auto* own = dynamic_cast<const Hole*>(component.get()))
            hole = own;
    }
    if (!panel && !image && !text) return;
    Rect rect = visible.Object->Rect();
    // Shadow and outline go beyond the rectangle. Without this margin an object would vanish while
    // its shadow is still in sight.
    float reach = std::max(panel ? panel->Shadow : 0, text && text->Outline ? OutlineReach(text->Style().Font.Size) : 0) + 4;
    PixelRect clip = ClipOf(visible);
    if (BoundsOf(CornersOf(visible, {rect.Min - Vec2{reach, reach}, rect.Size + Vec2{reach, reach} * 2})).And(clip).IsEmpty()) return;
    SDL_Rect area = clip.ToSdl();
    SDL_RenderSetClipRect(display, &area);
    // When none of the hole's openings is seen the panel is drawn as usual.
    auto around = panel && hole ? hole->Seen(objects) : std::vector<const Visible*>();
    if (!around.empty()) DrawVeil(visible, rect, *panel, around);
    else if (panel) DrawPanel(visible, rect, *panel, image ? image->Color : white, image ? image->Fill() : 1);
    if (image && !image->Sprite.empty()) DrawImage(visible, rect, *image, panel);
    if (text) DrawText(visible, rect, *text);
}

// --- panels, pictures, words --------------------------------------------------------------------------------------------

template<class... Parts>
std::string_view Renderer::Key(const Parts&... parts) {
    // Joins the bytes of all parts in one buffer that is used again and again, so the view holds
    // only until the next call. Text is added without its length; therefore names and words stand
    // last, behind parts of fixed size.
    key.clear();
    auto append = [&](const auto& part) {
        if constexpr (std::convertible_to<decltype(part), std::string_view>)
            key += part;
        else {
            // Padding inside a type would bring random bytes into the key, and equal values would
            // no longer give equal keys.
            static_assert(std::has_unique_object_representations_v<std::remove_cvref_t<decltype(part)>> ||
                          std::floating_point<std::remove_cvref_t<decltype(part)>> ||
                          std::same_as<std::remove_cvref_t<decltype(part)>, Color>);
            key.append(reinterpret_cast<const char*>(&part), sizeof part);
        }
    };
    (append(parts), ...);
    return key;
}

struct PixelSize {
    PixelSize(Vec2 size, float scale) : Width(int(std::lround(size.X * scale))), Height(int(std::lround(size.Y * scale))) {}
    bool CanBePainted() const { return Width > 0 && Height > 0 && Width <= largestSide && Height <= largestSide; }
    int Width, Height;
};

// A thick plate shows its lower edge, and light falls on its upper one.
static void PaintPlate(Painter& painter, const Panel& panel, Rect rect) {
    static constexpr float lightLine = 2;
    // The dark side needs only the lower strip: the lip plus two radii, so that its own upper
    // corners hide behind the face. With a height of 40, a lip of 4 and a radius of 8 it covers 20
    // to 40, and the face 0 to 36.
    float lip = std::min(panel.Lip, rect.Size.Y), side = std::min(lip + 2 * panel.Radius, rect.Size.Y);
    auto solid = [](Color color) { return Color{color.R, color.G, color.B, 1}; };
    painter.Fill(Path::Box({{rect.Min.X, rect.Max().Y - side}, {rect.Size.X, side}}, panel.Radius), solid(Lighter(panel.Bottom, -0.42f)));
    Path face = Path::Box({rect.Min, {rect.Size.X, rect.Size.Y - lip}}, panel.Radius);
    painter.Fill(face, solid(Lighter(panel.Top, 0.32f)));
    painter.Clip(face);
    // The face was filled light. The same shape moved down and clipped to the face leaves just the
    // upper rim of that light.
    painter.Fill(face.Moved({0, lightLine}), {solid(panel.Top), solid(panel.Bottom)});
    painter.Unclip();
    if (float alpha = (panel.Top.A + panel.Bottom.A) / 2; alpha < 1) painter.Fade(alpha); // now that the parts lie on each other
}

// The shown part of a panel ends as round as the whole.
static Bitmap PaintPanel(const Panel& panel, PixelSize size, int shown, int margin, float scale) {
    Painter painter(shown + 2 * margin, size.Height + 2 * margin, scale);
    // Measures come from whole pixels back to units, so that the edges fall exactly between pixels
    // after rounding.
    auto units = [&](int value) { return float(value) / scale; };
    Rect rect{{units(margin), units(margin)}, {units(size.Width), units(size.Height)}};
    Path outline = Path::Box(rect, panel.Radius);
    if (panel.Shadow > 0) painter.Shadow(outline.Moved({0, panel.Shadow / 5}), panel.Shadow * 0.8f, Color{0, 0, 0, 0.45f});
    if (panel.Lip > 0) PaintPlate(painter, panel, rect);
    else painter.Fill(outline, {panel.Top, panel.Bottom});
    if (panel.Border.A > 0 && panel.BorderWidth > 0) {
        // The line is drawn along its middle, so the path lies half a width further in and the
        // border stays within the outline. A border of 2 on a radius of 8 gives a path 1 further
        // in with a radius of 7.
        float half = panel.BorderWidth / 2;
        painter.Draw(Path::Box({rect.Min + Vec2{half, half}, rect.Size - Vec2{half, half} * 2}, panel.Radius - half), panel.BorderWidth,
                     panel.Border);
    }
    // With 150 of 200 pixels shown, the outline moves 50 to the left, and its right end rounds the
    // cut.
    if (shown < size.Width) painter.Cut(outline.Moved({units(shown - size.Width), 0}));
    return painter.Finish();
}

// A colour with its tint, as light and as clear as the object is shown.
static Color Seen(const Visible& visible, Color color, Color tint) {
    // Gray comes last, after the tint. Textures are turned gray as well when they are painted, for
    // a gray tint alone would leave the colours of a picture.
    Color seen{color.R * tint.R * visible.Light, color.G * tint.G * visible.Light, color.B * tint.B * visible.Light,
               color.A * tint.A * visible.Alpha};
    return visible.Gray ? Gray(seen) : seen;
}

static Bitmap Seen(const Visible& visible, Bitmap picture) { return visible.Gray ? Gray(std::move(picture)) : picture; }

void Renderer::DrawPanel(const Visible& visible, Rect rect, const Panel& panel, Color tint, float part) {
    bool bordered = panel.Border.A > 0 && panel.BorderWidth > 0;
    if (panel.Top.A <= 0 && panel.Bottom.A <= 0 && !bordered) return;
    float scale = PaintScale(visible);
    PixelSize size(rect.Size, scale);
    // A single colour without any shape needs no texture and is filled directly.
    bool plain = panel.Top == panel.Bottom && !bordered && panel.Radius == 0 && panel.Shadow == 0 && panel.Lip == 0;
    if (plain || !size.CanBePainted())                                      // the ground of a very long list is plain, too
        return FillRect(CornersOf(visible, {rect.Min, {rect.Size.X * part, rect.Size.Y}}),
                        Seen(visible, Mix(panel.Top, panel.Bottom, 0.5f), tint));
    int margin = int(std::ceil(panel.Shadow * scale)), shown = int(std::lround(float(size.Width) * part));
    if (shown <= 0) return;
    // It looks alike along its rows between the corners: only so much of a wide one is painted, and its middle repeated.
    static constexpr int repeated = 128;
    // With a scale of 2, a radius of 8 and no shadow the corner is 16 pixels. Wider than 288, the
    // panel is painted 160 wide: two corners and 128 between. The full width is not in the key, so
    // panels of different widths share the texture.
    int width = size.Width, corner = margin + int(std::ceil(std::max(panel.Radius, panel.BorderWidth) * scale));
    bool repeats = shown == width && width > 2 * (corner + repeated) && IsUpright(CornersOf(visible, rect));
    if (repeats) size.Width = shown = 2 * corner + repeated;
    // Whatever PaintPanel looks at has to be in the key, or a changed panel would keep its old
    // picture. An invisible border enters as no colour.
    auto own = Key("panel", size.Width, size.Height, shown, scale, panel.Top, panel.Bottom, bordered ? panel.Border : Color{0, 0, 0, 0},
                   panel.BorderWidth, panel.Radius, panel.Shadow, panel.Lip, visible.Gray);
    auto texture = textures.Get(own, [&] { return Seen(visible, PaintPanel(panel, size, shown, margin, scale)); });
    Vec2 topLeft{rect.Min.X - float(margin) / scale, rect.Max().Y + float(margin) / scale};
    bool solid = panel.Top.A >= 1 && panel.Bottom.A >= 1 && margin == 0;    // but for its corners
    if (repeats) CopyRepeated(visible, texture, topLeft, scale, tint, width + 2 * margin, margin + corner, solid);
    else Copy(visible, texture, topLeft, scale, tint);
}

// The veil is a list of upright pieces that don't overlap, and each opening is cut out of all of
// them. What is cut is square, so the ground between an opening's round corner and its rectangle
// is painted separately.
void Renderer::DrawVeil(const Visible& visible, Rect rect, const Panel& panel, const std::vector<const Visible*>& around) {
    PixelRect whole = BoundsOf(CornersOf(visible, rect));
    Color color = Seen(visible, Mix(panel.Top, panel.Bottom, 0.5f), white);
    std::vector<PixelRect> ground{whole};
    for (auto* opening : around) {
        PixelRect open = BoundsOf(CornersOf(*opening, opening->Object->Rect())).And(whole);
        if (open.IsEmpty()) continue;
        std::vector<PixelRect> left;
        for (auto& part : ground) std::ranges::copy(part.Without(open), std::back_inserter(left));
        ground = std::move(left);
        DrawCornersOf(*opening, open, color);
    }
    for (auto& part : ground) FillRect(part.ToCorners(), color);
}

void Renderer::DrawCornersOf(const Visible& opening, PixelRect open, Color color) {
    auto* shape = opening.Object->TryGet<Panel>();
    float radius = shape ? shape->Radius * PaintScale(opening) : 0;
    if (radius <= 0) return;
    int width = open.Right - open.Left, height = open.Bottom - open.Top;
    // Painted in white and tinted when copied, so that a veil changing its colour or fading in
    // needs no new texture.
    auto corners = textures.Get(Key("hole", width, height, radius), [&] {
        Painter painter(width, height);
        Rect area{{}, painter.Size()};                                      // what runs the other way round cuts a hole
        painter.Fill(Path::Box(area).Add(Path::Box(area, radius).Mirrored(area.Center().X)), white);
        return painter.Finish();
    });
    SDL_Rect to = open.ToSdl();
    SetColor(corners, color);
    SDL_SetTextureBlendMode(corners.Picture, SDL_BLENDMODE_BLEND);
    SDL_RenderCopy(display, corners.Picture, nullptr, &to);
}

void Renderer::DrawImage(const Visible& visible, Rect rect, const Image& image, const Panel* panel) {
    auto& store = world.The<PictureStore>();
    // Detail lowers the painted size but not the shown one, since Copy divides by the same scale.
    // 100 units at a scale of 2 and a Detail of 0.5 are painted 100 pixels wide and shown over
    // 200.
    float scale = PaintScale(visible) * store.Detail, radius = panel ? panel->Radius : 0;
    PixelSize size(rect.Size, scale);
    if (!size.CanBePainted()) return;
    // The version changes with each Add, so a replaced picture gets another key.
    auto own = Key("image", size.Width, size.Height, scale, radius, store.Version(image.Sprite), visible.Gray, image.Sprite);
    auto texture = textures.Get(own, [&] {
        Bitmap picture = store.Paint(image.Sprite, size.Width, size.Height, scale);
        return Seen(visible, radius > 0 ? Rounded(std::move(picture), radius * scale) : std::move(picture));
    });
    Copy(visible, texture, {rect.Min.X, rect.Max().Y}, scale, image.Color, image.Fill(), image.Shine);
}

void Renderer::DrawText(const Visible& visible, Rect rect, const Text& text) {
    auto& block = text.Block();
    if (block.Runs.empty()) return;
    float scale = PaintScale(visible), size = block.Font.Size;
    float outline = text.Outline ? OutlineOf(size) : 0, reach = text.Outline ? OutlineReach(size) : 0;
    auto toPixels = [&](float units) { return int(std::ceil(units * scale)); };
    int side = toPixels(size / 10 + reach) + 1;                             // a "j" reaches back
    int above = toPixels(size + reach) + 1, below = toPixels(size * 0.3f + reach) + 1; // the baseline
    // Counted from the top of the line down: half the line, then half a capital further.
    float baseline = block.LineHeight / 2 + size * CapitalHeight / 2;       // so that capitals stand in the middle of the line
    for (auto& run : block.Runs) {
        // The colour is not in the key, as words are painted white and tinted later. Gray matters
        // only with an outline, since white alone has no colour to lose.
        auto texture = textures.Get(Key("text", size * scale, block.Font.Bold, outline, outline > 0 && visible.Gray, run.Text), [&] {
            Painter painter(toPixels(run.Width) + 2 * side, above + below, scale);
            painter.Write(run.Text, block.Font, {float(side) / scale, float(above) / scale}, white, outline);
            return Seen(visible, painter.Finish());
        });
        // The margins are taken as the whole pixels they were painted with, and not as the units
        // they came from, or the words would shift by a fraction.
        Vec2 corner{rect.Min.X + run.Left - float(side) / scale, rect.Max().Y - run.Top - baseline + float(above) / scale};
        Color color = run.Color.value_or(text.Color);
        // A run with its own colour still fades with the whole text.
        color.A *= run.Color ? text.Color.A : 1;
        Copy(visible, texture, corner, scale, color);
    }
}

// --- onto the display ---------------------------------------------------------------------------------------------------

static SDL_Vertex Between(const SDL_Vertex& a, const SDL_Vertex& b) {
    // All corners carry the same colour, so it needn't be mixed.
    auto middle = [](SDL_FPoint one, SDL_FPoint other) { return SDL_FPoint{(one.x + other.x) / 2, (one.y + other.y) / 2}; };
    return {middle(a.position, b.position), a.color, middle(a.tex_coord, b.tex_coord)};
}

// Without a graphics card, pixels times pixels times texels must stay below two thousand millions, or foreign memory is read. So
// what is larger is drawn in pieces. Texels: of the longer side of the whole picture, for pieces are measured from its edge.
static void DrawPiece(SDL_Renderer* display, SDL_Texture* texture, float texels, const std::array<SDL_Vertex, 4>& corners) {
    static constexpr float most = 5e8f;
    static constexpr int order[] = {0, 1, 2, 1, 3, 2};
    auto& [topLeft, topRight, bottomLeft, bottomRight] = corners;
    auto [x0, x1] = std::minmax({topLeft.position.x, topRight.position.x, bottomLeft.position.x, bottomRight.position.x});
    auto [y0, y1] = std::minmax({topLeft.position.y, topRight.position.y, bottomLeft.position.y, bottomRight.position.y});
    // 2000 by 1000 pixels with 512 texels make 1.02e9, which is too much. Each quarter makes
    // 2.56e8 and is drawn at once.
    if ((x1 - x0) * (y1 - y0) * texels <= most) {
        SDL_RenderGeometry(display, texture, corners.data(), 4, order, 6);
        return;
    }
    SDL_Rect view;
    SDL_RenderGetViewport(display, &view);
    // Leaving out what isn't seen also ends the splitting there, so a greatly enlarged picture
    // isn't cut up far beyond the display.
    if (x1 < 0 || y1 < 0 || x0 > float(view.w) || y0 > float(view.h)) return;
    auto top = Between(topLeft, topRight), left = Between(topLeft, bottomLeft), right = Between(topRight, bottomRight),
         bottom = Between(bottomLeft, bottomRight), middle = Between(top, bottom);
    DrawPiece(display, texture, texels, {topLeft, top, left, middle});
    DrawPiece(display, texture, texels, {top, topRight, middle, right});
    DrawPiece(display, texture, texels, {left, middle, bottomLeft, bottom});
    DrawPiece(display, texture, texels, {middle, right, bottom, bottomRight});
}

static void DrawQuad(SDL_Renderer* display, const Texture& texture, const std::array<Vec2, 4>& corners, float part, Color color) {
    std::array<SDL_Vertex, 4> vertices;
    // The corners come as upper left, upper right, lower left, lower right: odd ones are right,
    // the last two below. A part of 0.5 ends the texture at its middle.
    for (size_t i = 0; i < 4; i++) vertices[i] = {{corners[i].X, corners[i].Y}, ToSdl(color), {i % 2 ? part : 0, i / 2 ? 1.0f : 0}};
    // This counts only without a texture. With one, SDL takes the mode of the texture, which Copy
    // has set.
    SDL_SetRenderDrawBlendMode(display, SDL_BLENDMODE_BLEND);
    DrawPiece(display, texture.Picture, float(std::max(texture.Width, texture.Height)), vertices);
}

// How far a rectangle is turned, in degrees clockwise; absent when it is skewed or mirrored, too.
static std::optional<float> TurnOf(Vec2 topLeft, Vec2 topRight, Vec2 bottomLeft) {
    Vec2 along = topRight - topLeft, down = bottomLeft - topLeft;
    // The area has its sign from the order of the corners and is negative when mirrored. The skew
    // is 0 at a right angle. As Y grows downwards, an edge along (0, 10) gives 90, a quarter turn
    // clockwise.
    float area = along.X * down.Y - along.Y * down.X, skew = along.X * down.X + along.Y * down.Y;
    if (area <= 0 || std::abs(skew) > area * 0.002f) return {};
    return std::atan2(along.Y, along.X) * 180 / std::numbers::pi_v<float>;
}

// The corner is the upper left one in units of the object, and scale the pixels per unit the
// texture was painted with. Upright pictures are copied, turned ones rotated, and skewed or
// mirrored ones drawn as triangles.
void Renderer::Copy(const Visible& visible, const Texture& texture, Vec2 corner, float scale, Color tint, float part, bool shine) {
    if (!texture.Picture || part <= 0) return;
    Vec2 size = Vec2{float(texture.Width) * part, float(texture.Height)} * (1 / scale);
    auto corners = CornersOf(visible, {{corner.X, corner.Y - size.Y}, size});
    Color color = Seen(visible, white, tint);
    bool upright = IsUpright(corners);
    auto turn = TurnOf(corners.TopLeft, corners.TopRight, corners.BottomLeft);
    // Nothing shows through, so blending can be left out. Turned pictures are excluded, because
    // their rectangle isn't filled along the display's rows.
    bool covers = texture.Opaque && upright && color.A >= 1;
    SDL_SetTextureBlendMode(texture.Picture, shine ? SDL_BLENDMODE_ADD : covers ? SDL_BLENDMODE_NONE : SDL_BLENDMODE_BLEND);
    if (!upright && !turn)
        return DrawQuad(display, texture, {corners.TopLeft, corners.TopRight, corners.BottomLeft, corners.BottomRight}, part,
                        color);

    SetColor(texture, color);
    SDL_Rect from{0, 0, int(std::lround(float(texture.Width) * part)), texture.Height};
    if (!upright) {                                                         // smoother than two triangles where there is no graphics card
        // SDL turns about the middle of the target, so the unturned rectangle is laid around the
        // middle of the turned one.
        Vec2 middle = (corners.TopRight + corners.BottomLeft) * 0.5f;
        float across = (corners.TopRight - corners.TopLeft).Length(), down = (corners.BottomLeft - corners.TopLeft).Length();
        SDL_FRect to{middle.X - across / 2, middle.Y - down / 2, across, down};
        SDL_RenderCopyExF(display, texture.Picture, &from, &to, *turn, nullptr, SDL_FLIP_NONE);
        return;
    }
    SDL_FRect to{corners.TopLeft.X, corners.TopLeft.Y, corners.TopRight.X - corners.TopLeft.X, corners.BottomLeft.Y - corners.TopLeft.Y};
    // 39.8 pixels for a texture of 40 would blur every letter a little, so it is shown at 40 and
    // set on whole pixels.
    if (std::abs(to.h - float(from.h)) < 0.5f) to = {std::round(to.x), std::round(to.y), float(from.w), float(from.h)}; // pixel by pixel
    SDL_RenderCopyF(display, texture.Picture, &from, &to);
}

// The texture has two sides, between which its middle is repeated until the whole is so many pixels wide.
void Renderer::CopyRepeated(const Visible& visible, const Texture& texture, Vec2 corner, float scale, Color tint, int width, int side,
                            bool solid) {
    if (!texture.Picture) return;
    Vec2 size = Vec2{float(width), float(texture.Height)} * (1 / scale);
    PixelRect to = BoundsOf(CornersOf(visible, {{corner.X, corner.Y - size.Y}, size}));
    // Rounding may add or take a pixel at the edges. That isn't worth stretching for.
    bool inItsSize = std::abs(to.Right - to.Left - width) <= 1 && std::abs(to.Bottom - to.Top - texture.Height) <= 1;
    if (inItsSize) to.Right = to.Left + width, to.Bottom = to.Top + texture.Height; // pixel by pixel
    Color color = Seen(visible, white, tint);
    SetColor(texture, color);
    // A piece ends on the same rounded column where the next begins, so that neither gaps nor
    // doubled columns appear when the whole is stretched. With 600 columns over 300 pixels, column
    // 144 lies at 72 for both neighbours.
    auto column = [&](int x) { return to.Left + int(std::lround(float(x) * float(to.Right - to.Left) / float(width))); };
    auto copy = [&](int from, int at, int count, SDL_BlendMode mode) {
        SDL_Rect source{from, 0, count, texture.Height}, target{column(at), to.Top, column(at + count) - column(at), to.Bottom - to.Top};
        SDL_SetTextureBlendMode(texture.Picture, mode);
        SDL_RenderCopy(display, texture.Picture, &source, &target);
    };
    copy(0, 0, side, SDL_BLENDMODE_BLEND);
    copy(texture.Width - side, width - side, side, SDL_BLENDMODE_BLEND);
    int middle = texture.Width - 2 * side;
    // With a width of 600, sides of 16 and a middle of 128, the copies start at 16, 144, 272, 400
    // and 528, and the last is 56 wide. The middle must be wider than 0 for the loop to end;
    // DrawPanel gives it 128.
    for (int x = side; x < width - side; x += middle)
        copy(side, x, std::min(middle, width - side - x), solid && color.A >= 1 ? SDL_BLENDMODE_NONE : SDL_BLENDMODE_BLEND);
}

void Renderer::FillRect(const Corners& corners, Color color) {
    if (!IsUpright(corners))
        return DrawQuad(display, {}, {corners.TopLeft, corners.TopRight, corners.BottomLeft, corners.BottomRight}, 1, color);
    // Whole pixels on all sides, so that neighbouring parts of a veil meet without a seam.
    PixelRect bounds = BoundsOf(corners);
    SDL_Rect area{bounds.Left, bounds.Top, bounds.Right - bounds.Left, bounds.Bottom - bounds.Top};
    SDL_Color own = ToSdl(color);
    SDL_SetRenderDrawBlendMode(display, SDL_BLENDMODE_BLEND);
    SDL_SetRenderDrawColor(display, own.r, own.g, own.b, own.a);
    SDL_RenderFillRect(display, &area);
}

// --- without a window ---------------------------------------------------------------------------------------------------

Bitmap Shot(World& world, int width) {
    auto surfaceOf = [](int x, int y) {
        return std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>(
            SDL_CreateRGBSurfaceWithFormat(0, x, y, 32, SDL_PIXELFORMAT_ARGB8888), &SDL_FreeSurface);
    };
    Vec2 size = world.The<Screen>().Pixels();
    auto surface = surfaceOf(int(size.X), int(size.Y));
    // Declared after the surface it draws to, so that it is destroyed before it.
    std::unique_ptr<SDL_Renderer, decltype(&SDL_DestroyRenderer)> display(SDL_CreateSoftwareRenderer(surface.get()), &SDL_DestroyRenderer);
    if (!display) throw std::runtime_error(Format("A picture cannot be drawn: {0}", SDL_GetError()));
    // The renderer lives for this statement only, and its textures go before the display they
    // belong to. True makes it still: sizes are painted exactly as seen, without steps.
    Renderer(world, display.get(), true).Draw();
    // SDL may still hold back commands, and the pixels are read directly from the surface next.
    SDL_RenderFlush(display.get());
    if (width > 0) {
        auto scaled = surfaceOf(width, int(float(width) * size.Y / size.X));
        SDL_SoftStretchLinear(surface.get(), nullptr, scaled.get(), nullptr);
        // Moving the scaled surface in frees the old one, so the display that draws to it has to
        // go first.
        display.reset();
        surface = std::move(scaled);
    }
    Bitmap picture{surface->w, surface->h, std::vector<uint8_t>(size_t(surface->w) * size_t(surface->h) * 4)};
    // Rows of the surface may be padded, hence its pitch, while those of the bitmap follow each
    // other without gaps, red first in memory.
    SDL_ConvertPixels(surface->w, surface->h, SDL_PIXELFORMAT_ARGB8888, surface->pixels, surface->pitch, SDL_PIXELFORMAT_RGBA32,
                      picture.Pixels.data(), picture.Width * 4);
    return picture;
}

}
