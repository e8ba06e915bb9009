/*
 * Turns the meshes of visible objects into coloured triangles and paints them from far to near,
 * with no depth buffer. Cameras enter a list of their world when enabled, and the last one there
 * also projects single points for the screen. To draw, a camera moves each mesh corner into its
 * own space, blends in firelight and fog, and hands the faces to a collector that cuts, projects
 * and sorts them. Pixels count upwards from the lower edge until they are handed to SDL.
 */
#include "platform/draw/space.h"

#include "platform/draw/painter.h"
#include "platform/ui/screen.h"

#include <SDL.h>

#include <algorithm>
#include <numbers>

namespace Qor::Platform {

static constexpr float nearest = 0.1f;                                      // nothing nearer is seen

void Mesh::Add(const std::array<Corner, 4>& corners, float lift) {
    uint32_t first = uint32_t(Corners.size());
    Corners.insert(Corners.end(), corners.begin(), corners.end());
    Faces.push_back({{first, first + 1, first + 2, first + 3}, lift});
}

// --- the camera ---------------------------------------------------------------------------------------------------------

// The cameras of a world that are switched on, the latest last.
struct SpaceView {
    explicit SpaceView(World& world) {
        // The function holds on to this view, so the view must stay at its address for as long as
        // the screen may call it.
        world.The<Screen>().ToPixels = [this](Layer, Vec3 point) { return Cameras.empty() ? point.XY() : Cameras.back()->ToPixels(point); };
    }
    std::vector<SpaceCamera*> Cameras;
};

SpaceCamera* SpaceCamera::Of(Platform::World& world) {
    auto& cameras = world.The<SpaceView>().Cameras;
    return cameras.empty() ? nullptr : cameras.back();
}

void SpaceCamera::OnEnable() { World().The<SpaceView>().Cameras.push_back(this); }
// Cameras may be switched off in any order; when the last in the list goes, the one before it
// takes over.
void SpaceCamera::OnDisable() { std::erase(World().The<SpaceView>().Cameras, this); }

Rect SpaceCamera::ViewInPixels() const {
    Vec2 pixels = World().The<Screen>().Pixels();
    return {View.Min * pixels, View.Size * pixels};
}

// Dividing by 360 halves the angle and turns it into radians at once. A view 1080 pixels high at
// 60 degrees gives 540 / tan(30°), about 935.
float SpaceCamera::Focus() const { return ViewInPixels().Size.Y / 2 / std::tan(FieldOfView * std::numbers::pi_v<float> / 360); }

// A canvas unit covers CanvasUnit * Focus() / distance pixels; this is the distance where that
// equals the screen's scale.
float SpaceCamera::CanvasDistance() const { return CanvasUnit * Focus() / World().The<Screen>().Scale(); }

Vec2 SpaceCamera::ToPixels(Vec3 point) const {
    Vec3 seen = Owner().Rotation().Inverse() * (point - Owner().Position());
    // Dividing by a depth near zero would blow up, and a negative one would mirror the point into
    // view.
    if (seen.Z < nearest) return {-1e5f, -1e5f};
    return ViewInPixels().Center() + seen.XY() * (Focus() / seen.Z);
}

// With fog from 10 to 50, a distance of 20 gives 0.75. FogEnd has to lie beyond FogStart.
float SpaceCamera::ClearnessAt(float distance) const { return std::clamp((FogEnd - distance) / (FogEnd - FogStart), 0.0f, 1.0f); }

float SpaceCamera::Clearness(Vec3 point) const { return ClearnessAt((point - Owner().Position()).Length()); }

// --- its picture --------------------------------------------------------------------------------------------------------

static float Flicker(double now, float fire) {
    // The remainder is taken as a double, since a float would lose fractions of a second after a
    // long run. The result stays between 0.64 and 1.
    float time = float(std::fmod(now, 1000.0)), phase = fire * 1.7f;
    return 0.82f + 0.1f * std::sin(time * 7.3f + phase) + 0.08f * std::sin(time * 17.1f + phase * 2.3f);
}

// The faces that a camera sees, as triangles with their colours.
class SeenFaces {
public:
    struct Corner {
        Vec3 At;                                                            // from the camera
        Platform::Color Color;
        bool Hidden = false;                                                // by the fog
    };
    SeenFaces(Rect view, float displayHeight, float focus) : center(view.Center()), displayHeight(displayHeight), focus(focus) {}
    void Add(const std::array<Corner, 4>& corners, float lift);
    void Draw(SDL_Renderer* display);
private:
    struct Face {
        float Distance;
        int First, Count;                                                   // among the points
    };
    void AddPoint(const Corner& corner);
    Vec2 center;
    float displayHeight, focus;
    std::vector<SDL_Vertex> points;
    std::vector<Face> faces;
};

void SeenFaces::AddPoint(const Corner& corner) {
    auto byte = [](float value) { return uint8_t(std::clamp(value, 0.0f, 1.0f) * 255 + 0.5f); };
    // The depth must be at least the nearest one, which Add ensures before it calls this.
    Vec2 pixel = center + corner.At.XY() * (focus / corner.At.Z);
    points.push_back({{pixel.X, displayHeight - pixel.Y}, {byte(corner.Color.R), byte(corner.Color.G), byte(corner.Color.B), 255}, {}});
}

// What reaches behind the camera is cut off there.
void SeenFaces::Add(const std::array<Corner, 4>& corners, float lift) {
    // A face with even one clear corner stays, and its hidden corners carry the fog's colour.
    if (std::ranges::all_of(corners, &Corner::Hidden)) return;
    Face face{0, int(points.size()), 0};
    Vec3 sum;
    for (size_t i = 0; i < 4; i++) {
        auto &own = corners[i], &next = corners[(i + 1) % 4];
        sum += own.At;
        if (own.At.Z >= nearest) AddPoint(own);
        // An edge that crosses the near plane gets a point there: from depth 0.5 to -0.3 the part
        // is -0.4 / -0.8 = 0.5. One corner behind the plane makes five points of four, three
        // behind leave a triangle.
        if ((own.At.Z >= nearest) != (next.At.Z >= nearest)) {
            float part = (nearest - own.At.Z) / (next.At.Z - own.At.Z);
            Vec3 at = own.At + (next.At - own.At) * part;
            at.Z = nearest;
            AddPoint({at, Mix(own.Color, next.Color, part)});
        }
    }
    face.Count = int(points.size()) - face.First;
    // Measured from all four corners before the cut, so cutting does not change a face's place in
    // the order.
    face.Distance = (sum * 0.25f).Length() - lift;
    if (face.Count >= 3) faces.push_back(face);
}

void SeenFaces::Draw(SDL_Renderer* display) {
    // Nearer faces are painted over farther ones, and at equal distance the order of adding
    // stands.
    std::ranges::stable_sort(faces, std::greater(), &Face::Distance);
    // Each face becomes a fan around its first point: five points give 0 1 2, 0 2 3 and 0 3 4.
    // This fits convex faces only.
    std::vector<int> order;
    for (auto& face : faces)
        for (int i = 2; i < face.Count; i++) order.insert(order.end(), {face.First, face.First + i - 1, face.First + i});
    if (!order.empty()) SDL_RenderGeometry(display, nullptr, points.data(), int(points.size()), order.data(), int(order.size()));
}

SDL_Rect SpaceCamera::Area() const {
    Rect view = ViewInPixels();
    float top = World().The<Screen>().Pixels().Y - view.Max().Y;
    return {int(view.Min.X), int(std::lround(top)), int(std::lround(view.Size.X)), int(std::lround(view.Size.Y))};
}

void SpaceCamera::Draw(SDL_Renderer* display, const VisibleObjects& objects) const {
    SDL_Rect area = Area();
    // Faces may reach past the view and are cut off at its edge. The clip stays set on the display
    // after this returns.
    SDL_RenderSetClipRect(display, &area);
    SDL_SetRenderDrawColor(display, uint8_t(Fog.R * 255 + 0.5f), uint8_t(Fog.G * 255 + 0.5f), uint8_t(Fog.B * 255 + 0.5f), 255);
    // Faces lost in the fog can be left out because the ground already has its colour.
    SDL_RenderFillRect(display, &area);

    SeenFaces seen(ViewInPixels(), World().The<Screen>().Pixels().Y, Focus());
    Quat turn = Owner().Rotation().Inverse();
    Vec3 eye = Owner().Position();
    std::vector<SeenFaces::Corner> corners;
    for (auto* visible : objects) {
        if (Screen::IsFlat(visible->Layer) || visible->Layer == Layer::Offscreen) continue;
        auto* solid = visible->Object->TryGet<Solid>();
        if (!solid || !solid->Mesh || !solid->Enabled()) continue;
        corners.clear();
        float fire = -1, flicker = 0;
        for (auto& corner : solid->Mesh->Corners) {
            Vec3 at = turn * (visible->Place.At(corner.At) - eye);
            // Corners behind the camera count as clear, or their fog would tint the cut edge right
            // before the eye.
            float clear = at.Z > 0 ? ClearnessAt(at.Length()) : 1;
            if (clear <= 0) {
                // A hidden corner still takes its place, since faces find their corners by index.
                corners.push_back({at, Fog, true});
                continue;
            }
            // The flicker is worked out anew only when the fire's number differs from that of the
            // corner before.
            if (corner.Fire != fire) flicker = Flicker(World().Time.Now, fire = corner.Fire);
            // Colour 0.4 with light 0.5 at flicker 0.8 makes 0.8; half clear in black fog, 0.4
            // remains. Sums above 1 are clamped later, in AddPoint.
            auto lit = [&](float color, float light, float fog) { return fog + (color + light * flicker - fog) * clear; };
            corners.push_back({at,
                               {lit(corner.Color.R, corner.FireLight.R, Fog.R), lit(corner.Color.G, corner.FireLight.G, Fog.G),
                                lit(corner.Color.B, corner.FireLight.B, Fog.B), 1}});
        }
        for (auto& face : solid->Mesh->Faces) {
            auto corner = [&](size_t i) { return corners[face.Corners[i]]; };
            seen.Add({corner(0), corner(1), corner(2), corner(3)}, face.Lift);
        }
    }
    // Drawn only once all meshes are in, so that faces of different objects are sorted among each
    // other.
    seen.Draw(display);
}

}
