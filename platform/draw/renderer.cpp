#include "platform/draw/renderer.h"

#include "platform/draw/picture_store.h"
#include "platform/draw/space.h"
#include "platform/ui/text.h"

#include <SDL.h>

#include <algorithm>
#include <cstring>
#include <numbers>

namespace Qor::Platform {

static constexpr Color nothing{0.04f, 0.05f, 0.10f, 1};                     // where nobody draws
// --- places on the display ----------------------------------------------------------------------------------------------

Vec2 Renderer::ToPixel(const Visible& visible, Vec2 point) const {
    Vec2 seen = world.The<Screen>().PixelsOf(visible.Layer, visible.Place.At(point));
    return {seen.X, pixels.Y - seen.Y};
}

Renderer::Corners Renderer::CornersOf(const Visible& visible, Rect rect) const {
    auto [left, bottom] = rect.Min;
    auto [right, top] = rect.Max();
    return {ToPixel(visible, {left, top}), ToPixel(visible, {right, top}), ToPixel(visible, {left, bottom}),
            ToPixel(visible, {right, bottom})};
}

Renderer::PixelRect Renderer::BoundsOf(const Corners& corners) {
    auto [x0, x1] = std::minmax({corners.TopLeft.X, corners.TopRight.X, corners.BottomLeft.X, corners.BottomRight.X});
    auto [y0, y1] = std::minmax({corners.TopLeft.Y, corners.TopRight.Y, corners.BottomLeft.Y, corners.BottomRight.Y});
    auto pixel = [](float value) { return int(std::lround(std::clamp(value, -1e6f, 1e6f))); };
    return {pixel(x0), pixel(y0), pixel(x1), pixel(y1)};
}

Renderer::PixelRect Renderer::PixelRect::And(const PixelRect& other) const {
    return {std::max(Left, other.Left), std::max(Top, other.Top), std::min(Right, other.Right), std::min(Bottom, other.Bottom)};
}

Renderer::PixelRect Renderer::ClipOf(const Visible& visible) {
    if (!visible.Mask) return {0, 0, int(pixels.X), int(pixels.Y)};
    auto known = masks.find(visible.Mask);
    if (known != masks.end()) return known->second;
    PixelRect own = BoundsOf(CornersOf(*visible.Mask, visible.Mask->Object->Rect()));
    return masks[visible.Mask] = own.And(ClipOf(*visible.Mask));
}

// Pixels for a unit of the object. While clips make it a little larger or smaller, it is painted as it stands.
float Renderer::PaintScale(const Visible& visible) const {
    float seen = (ToPixel(visible, {1, 0}) - ToPixel(visible, {0, 0})).Length();
    float enlarged = seen / canvasScale;
    if (enlarged > 0.6f && enlarged < 1.5f) return canvasScale;
    return canvasScale * std::exp2(std::clamp(std::round(std::log2(std::max(enlarged, 0.01f))), -3.0f, 2.0f));
}

// --- the frame ----------------------------------------------------------------------------------------------------------

void Renderer::Draw() {
    world.SettleLayout();
    auto& screen = world.The<Screen>();
    pixels = screen.Pixels();
    canvasScale = screen.Scale();
    masks.clear();
    SDL_SetRenderDrawColor(display, uint8_t(nothing.R * 255), uint8_t(nothing.G * 255), uint8_t(nothing.B * 255), 255);
    SDL_RenderClear(display);
    VisibleObjects objects(world.Root);
    auto* camera = SpaceCamera::Of(world);
    if (camera) DrawSpace(*camera, objects);
    for (auto* visible : objects) {
        if (visible->Layer == Layer::Offscreen || visible->Alpha <= 0) continue;
        if (!camera || Screen::IsFlat(visible->Layer)) {
            DrawObject(*visible);
            continue;
        }
        Visible inFog = *visible;
        inFog.Alpha *= camera->Clearness(visible->Place.Origin);
        if (inFog.Alpha > 0) DrawObject(inFog);
    }
    SDL_RenderSetClipRect(display, nullptr);
    textures.NextFrame();
}

// Thousands of faces are much work without a graphics card, and at rest only their fires flicker.
void Renderer::DrawSpace(const SpaceCamera& camera, const VisibleObjects& objects) {
    static constexpr double keptSeconds = 1.0 / 15;
    Vec3 eye = camera.Owner().Position();
    Quat turn = camera.Owner().Rotation();
    bool moves = eye != space.Eye || turn != space.Turn || pixels != space.Size;
    if (moves || !SDL_RenderTargetSupported(display)) {
        space = {nullptr, pixels, eye, turn};
        return camera.Draw(display, objects);
    }
    if (!space.Texture) {
        auto* made = SDL_CreateTexture(display, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_TARGET, int(pixels.X), int(pixels.Y));
        if (!made) return camera.Draw(display, objects);
        space.Texture = {made, &SDL_DestroyTexture};
    }
    double now = world.Time.Real;
    if (space.PaintedAt < 0 || now - space.PaintedAt >= keptSeconds) {
        space.PaintedAt = now;
        SDL_SetRenderTarget(display, space.Texture.get());
        camera.Draw(display, objects);
        SDL_SetRenderTarget(display, nullptr);
    }
    SDL_Rect area = camera.Area();
    SDL_RenderSetClipRect(display, nullptr);
    SDL_RenderCopy(display, space.Texture.get(), &area, &area);
}

void Renderer::DrawObject(const Visible& visible) {
    const Panel* panel = nullptr;
    const Image* image = nullptr;
    const Text* text = nullptr;
    for (auto& component : visible.Object->Components()) {
        if (!component->Enabled()) continue;
        if (auto* own = dynamic_cast<const Panel*>(component.get()))
            panel = own;
        else if (auto* own = dynamic_cast<const Image*>(component.get()))
            image = own;
        else if (auto* own = dynamic_cast<const Text*>(component.get()))
            text = own;
    }
    if (!panel && !image && !text) return;
    Rect rect = visible.Object->Rect();
    float reach = (panel ? panel->Shadow : 0) + 4;                          // shadows and outlines lie outside
    PixelRect clip = ClipOf(visible);
    if (BoundsOf(CornersOf(visible, {rect.Min - Vec2{reach, reach}, rect.Size + Vec2{reach, reach} * 2})).And(clip).IsEmpty()) return;
    SDL_Rect area{clip.Left, clip.Top, clip.Right - clip.Left, clip.Bottom - clip.Top};
    SDL_RenderSetClipRect(display, &area);
    if (panel) DrawPanel(visible, rect, *panel, image ? image->Color : white, image ? image->Fill() : 1);
    if (image && !image->Sprite.empty()) DrawImage(visible, rect, *image, panel);
    if (text) DrawText(visible, rect, *text);
}

// --- panels, pictures, words --------------------------------------------------------------------------------------------

template<class... Parts>
std::string_view Renderer::Key(const Parts&... parts) {
    key.clear();
    auto append = [&](const auto& part) {
        if constexpr (std::convertible_to<decltype(part), std::string_view>)
            key += part;
        else {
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

static Bitmap PaintPanel(const Panel& panel, PixelSize size, int margin, float scale) {
    Painter painter(size.Width + 2 * margin, size.Height + 2 * margin, scale);
    auto units = [&](int value) { return float(value) / scale; };
    Rect rect{{units(margin), units(margin)}, {units(size.Width), units(size.Height)}};
    Path outline = Path::Box(rect, panel.Radius);
    if (panel.Shadow > 0) painter.Shadow(outline.Moved({0, panel.Shadow / 5}), panel.Shadow * 0.8f, {0, 0, 0, 0.45f});
    painter.Fill(outline, {panel.Top, panel.Bottom});
    if (panel.Border.A > 0 && panel.BorderWidth > 0) {
        float half = panel.BorderWidth / 2;
        painter.Draw(Path::Box({rect.Min + Vec2{half, half}, rect.Size - Vec2{half, half} * 2}, panel.Radius - half), panel.BorderWidth,
                     panel.Border);
    }
    return painter.Finish();
}

// A colour with its tint, as light and as clear as the object is shown.
static Color Seen(const Visible& visible, Color color, Color tint) {
    return {color.R * tint.R * visible.Light, color.G * tint.G * visible.Light, color.B * tint.B * visible.Light,
            color.A * tint.A * visible.Alpha};
}

void Renderer::DrawPanel(const Visible& visible, Rect rect, const Panel& panel, Color tint, float part) {
    bool bordered = panel.Border.A > 0 && panel.BorderWidth > 0;
    if (panel.Top.A <= 0 && panel.Bottom.A <= 0 && !bordered) return;
    float scale = PaintScale(visible);
    PixelSize size(rect.Size, scale);
    bool plain = panel.Top == panel.Bottom && !bordered && panel.Radius == 0 && panel.Shadow == 0;
    if (plain || !size.CanBePainted())                                      // the ground of a very long list is plain, too
        return FillRect(CornersOf(visible, {rect.Min, {rect.Size.X * part, rect.Size.Y}}),
                        Seen(visible, Mix(panel.Top, panel.Bottom, 0.5f), tint));
    int margin = int(std::ceil(panel.Shadow * scale));
    auto own = Key("panel", size.Width, size.Height, scale, panel.Top, panel.Bottom, bordered ? panel.Border : Color{0, 0, 0, 0},
                   panel.BorderWidth, panel.Radius, panel.Shadow);
    auto texture = textures.Get(own, [&] { return PaintPanel(panel, size, margin, scale); });
    Copy(visible, texture, {rect.Min.X - float(margin) / scale, rect.Max().Y + float(margin) / scale}, scale, tint, part);
}

void Renderer::DrawImage(const Visible& visible, Rect rect, const Image& image, const Panel* panel) {
    float scale = PaintScale(visible), radius = panel ? panel->Radius : 0;
    PixelSize size(rect.Size, scale);
    if (!size.CanBePainted()) return;
    auto& store = world.The<PictureStore>();
    auto texture = textures.Get(Key("image", size.Width, size.Height, scale, radius, store.Version(image.Sprite), image.Sprite), [&] {
        Bitmap picture = store.Paint(image.Sprite, size.Width, size.Height, scale);
        return radius > 0 ? Rounded(std::move(picture), radius * scale) : picture;
    });
    Copy(visible, texture, {rect.Min.X, rect.Max().Y}, scale, image.Color, image.Fill());
}

void Renderer::DrawText(const Visible& visible, Rect rect, const Text& text) {
    auto& block = text.Block();
    if (block.Runs.empty()) return;
    float scale = PaintScale(visible), size = block.Font.Size;
    float outline = text.Outline ? std::clamp(size / 14, 1.0f, 2.2f) : 0;
    auto toPixels = [&](float units) { return int(std::ceil(units * scale)); };
    int side = toPixels(size / 10 + outline) + 1;                                          // a "j" reaches back
    int above = toPixels(size + outline) + 1, below = toPixels(size * 0.3f + outline) + 1; // the baseline
    float baseline = block.LineHeight / 2 + size * CapitalHeight / 2;       // so that capitals stand in the middle of the line
    for (auto& run : block.Runs) {
        auto texture = textures.Get(Key("text", size * scale, block.Font.Bold, outline, run.Text), [&] {
            Painter painter(toPixels(run.Width) + 2 * side, above + below, scale);
            painter.Write(run.Text, block.Font, {float(side) / scale, float(above) / scale}, white, outline);
            return painter.Finish();
        });
        Vec2 corner{rect.Min.X + run.Left - float(side) / scale, rect.Max().Y - run.Top - baseline + float(above) / scale};
        Color color = run.Color.value_or(text.Color);
        color.A *= run.Color ? text.Color.A : 1;
        Copy(visible, texture, corner, scale, color);
    }
}

// --- onto the display ---------------------------------------------------------------------------------------------------

static SDL_Color ToSdl(Color color) {
    auto byte = [](float value) { return uint8_t(std::lround(std::clamp(value, 0.0f, 1.0f) * 255)); };
    return {byte(color.R), byte(color.G), byte(color.B), byte(color.A)};
}

static void DrawQuad(SDL_Renderer* display, SDL_Texture* texture, const std::array<Vec2, 4>& corners, float part, Color color) {
    static constexpr int order[] = {0, 1, 2, 1, 3, 2};
    std::array<SDL_Vertex, 4> vertices;
    for (size_t i = 0; i < 4; i++) vertices[i] = {{corners[i].X, corners[i].Y}, ToSdl(color), {i % 2 ? part : 0, i / 2 ? 1.0f : 0}};
    SDL_SetRenderDrawBlendMode(display, SDL_BLENDMODE_BLEND);
    SDL_RenderGeometry(display, texture, vertices.data(), 4, order, 6);
}

static bool IsUpright(Vec2 topLeft, Vec2 topRight, Vec2 bottomLeft) {
    static constexpr float tolerance = 0.02f;
    return std::abs(topLeft.Y - topRight.Y) < tolerance && std::abs(topLeft.X - bottomLeft.X) < tolerance && topLeft.X <= topRight.X &&
           topLeft.Y <= bottomLeft.Y;
}

// How far a rectangle is turned, in degrees clockwise; absent when it is skewed or mirrored, too.
static std::optional<float> TurnOf(Vec2 topLeft, Vec2 topRight, Vec2 bottomLeft) {
    Vec2 along = topRight - topLeft, down = bottomLeft - topLeft;
    float area = along.X * down.Y - along.Y * down.X, skew = along.X * down.X + along.Y * down.Y;
    if (area <= 0 || std::abs(skew) > area * 0.002f) return {};
    return std::atan2(along.Y, along.X) * 180 / std::numbers::pi_v<float>;
}

void Renderer::Copy(const Visible& visible, const Texture& texture, Vec2 corner, float scale, Color tint, float part) {
    if (!texture.Picture || part <= 0) return;
    Vec2 size = Vec2{float(texture.Width) * part, float(texture.Height)} * (1 / scale);
    auto corners = CornersOf(visible, {{corner.X, corner.Y - size.Y}, size});
    Color color = Seen(visible, white, tint);
    bool upright = IsUpright(corners.TopLeft, corners.TopRight, corners.BottomLeft);
    auto turn = TurnOf(corners.TopLeft, corners.TopRight, corners.BottomLeft);
    if (!upright && !turn)
        return DrawQuad(display, texture.Picture, {corners.TopLeft, corners.TopRight, corners.BottomLeft, corners.BottomRight}, part,
                        color);

    SDL_Color own = ToSdl(color);
    SDL_SetTextureColorMod(texture.Picture, own.r, own.g, own.b);
    SDL_SetTextureAlphaMod(texture.Picture, own.a);
    SDL_Rect from{0, 0, int(std::lround(float(texture.Width) * part)), texture.Height};
    if (!upright) {                                                         // smoother than two triangles where there is no graphics card
        Vec2 middle = (corners.TopRight + corners.BottomLeft) * 0.5f;
        float across = (corners.TopRight - corners.TopLeft).Length(), down = (corners.BottomLeft - corners.TopLeft).Length();
        SDL_FRect to{middle.X - across / 2, middle.Y - down / 2, across, down};
        SDL_RenderCopyExF(display, texture.Picture, &from, &to, *turn, nullptr, SDL_FLIP_NONE);
        return;
    }
    SDL_FRect to{corners.TopLeft.X, corners.TopLeft.Y, corners.TopRight.X - corners.TopLeft.X, corners.BottomLeft.Y - corners.TopLeft.Y};
    if (std::abs(to.h - float(from.h)) < 0.5f) to = {std::round(to.x), std::round(to.y), float(from.w), float(from.h)}; // pixel by pixel
    SDL_RenderCopyF(display, texture.Picture, &from, &to);
}

void Renderer::FillRect(const Corners& corners, Color color) {
    if (!IsUpright(corners.TopLeft, corners.TopRight, corners.BottomLeft))
        return DrawQuad(display, nullptr, {corners.TopLeft, corners.TopRight, corners.BottomLeft, corners.BottomRight}, 1, color);
    PixelRect bounds = BoundsOf(corners);
    SDL_Rect area{bounds.Left, bounds.Top, bounds.Right - bounds.Left, bounds.Bottom - bounds.Top};
    SDL_Color own = ToSdl(color);
    SDL_SetRenderDrawBlendMode(display, SDL_BLENDMODE_BLEND);
    SDL_SetRenderDrawColor(display, own.r, own.g, own.b, own.a);
    SDL_RenderFillRect(display, &area);
}

// --- without a window ---------------------------------------------------------------------------------------------------

Bitmap Shot(World& world) {
    Vec2 size = world.The<Screen>().Pixels();
    Bitmap picture{int(size.X), int(size.Y), std::vector<uint8_t>(size_t(size.X) * size_t(size.Y) * 4)};
    std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)> surface(
        SDL_CreateRGBSurfaceWithFormatFrom(picture.Pixels.data(), picture.Width, picture.Height, 32, picture.Width * 4,
                                           SDL_PIXELFORMAT_RGBA32),
        &SDL_FreeSurface);
    std::unique_ptr<SDL_Renderer, decltype(&SDL_DestroyRenderer)> display(SDL_CreateSoftwareRenderer(surface.get()), &SDL_DestroyRenderer);
    if (!display) throw std::runtime_error(Format("A picture cannot be drawn: {0}", SDL_GetError()));
    Renderer(world, display.get()).Draw();
    SDL_RenderFlush(display.get());
    return picture;
}

}
