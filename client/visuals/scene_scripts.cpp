/*
 * Moves and paints scene objects frame by frame: bar fills, flying copies, ribbons, rotations,
 * scrolling tiles and alpha cuts. Most components do their work in Update or LateUpdate on the
 * object that owns them, and none shares its state with another. coinAttract differs: Initiate
 * starts a coroutine that runs over many frames and ends by destroying the object. Trail keeps a
 * queue of copies that LateUpdate first shortens, then extends, then draws.
 */
#include "client/visuals/scene_scripts.h"

#include "core/log.h"
#include "platform/content/content.h"
#include "platform/draw/picture_store.h"
#include "platform/scene/camera.h"
#include "platform/ui/screen.h"

#include <cmath>
#include <numbers>

namespace Qor::Client {

using namespace Platform;

void SetImageFillPercentage::LateUpdate() {
    // Each frame closes a fifth of the gap: from 0 towards 1 it shows 0.2, 0.36, 0.488. The step
    // counts frames, not seconds.
    progress = animate ? progress + (fillPercentage - progress) * 0.2f : fillPercentage;
    if (auto image = Owner().Get<Image>()) image->SetFill(progress);
}

Color ColorContainer::GetColor(int32_t index) const {
    // With three colours, -1 gives the first and 7 the last. The empty list is handled first,
    // because clamp needs an upper bound that is not below the lower one.
    return Colors.empty() ? Color{} : Colors[size_t(std::clamp(index, 0, int32_t(Colors.size()) - 1))];
}

Running coinAttract::Initiate(int32_t maxParticles) {
    ClientLog.Debug("{0}", maxParticles);
    return Coroutines().Start("Fly", FlyAll(maxParticles));
}

// All curves lead from 0 to 0 and from 1 to 1, so a piece leaves its start and ends its way
// exactly. Halfway, In gives about 0.29, InHard 0.125, Out 0.71 and InOut 0.5.
static float Eased(Easing easing, float t) {
    constexpr float quarter = std::numbers::pi_v<float> / 2;
    switch (easing) {
    case Easing::In: return 1 - std::cos(t * quarter);
    case Easing::InHard: return t * t * t;
    case Easing::Out: return std::sin(t * quarter);
    case Easing::InOut: return t * t * t * (t * (t * 6 - 15) + 10);
    default: return t;
    }
}

Vec2 coinAttract::PlaceAt(Vec2 start, float way) const {
    float eased = Eased(easing, way);
    // The bends are read at the eased progress, not at the time, and added on top of the straight
    // way. A curve that doesn't end at 0 makes the piece land beside the target.
    Vec2 bend{sideBend ? sideBend->At(eased) : 0, verticleBend ? verticleBend->At(eased) : 0};
    return start + (target.XY() - start) * eased + bend;
}

void coinAttract::ShowImpact() {
    if (!impactFx || !Owner().Parent()) return;
    // The copy goes under the parent, because this object is destroyed when the flight ends and
    // would take the impact with it.
    auto& light = World().The<Content>().Copy(*impactFx, *Owner().Parent());
    light.SetActive(true);
    light.SetPosition(Owner().ToWorld(target));
}

Routine coinAttract::FlyAll(int32_t count) {
    constexpr float between = 0.1f;
    if (Owner().ChildCount() == 0) co_return;
    auto& model = Owner().Child(0);
    // The wait before the first piece shrinks with their number: 0.27 seconds for one, 0.15 for
    // five, none from ten on.
    float first = std::max(0.0f, 0.3f - 0.03f * float(count));
    std::vector<std::pair<Ref<Object>, Vec2>> pieces;
    for (int32_t i = 0; i < count; i++) {
        float angle = float(i) * 2.4f;                                      // evenly around the middle
        // The root keeps the disc evenly filled instead of crowded in the middle: four pieces
        // start at 0.5, 0.71, 0.87 and 1 times spread.
        Vec2 start = Vec2(std::cos(angle), std::sin(angle)) * (spread * std::sqrt(float(i + 1) / float(count)));
        auto& piece = World().The<Content>().Copy(model, Owner());
        piece.Slide(start);
        piece.SetActive(true);
        pieces.emplace_back(piece, start);
    }
    model.SetActive(false);
    // Twelve pieces with the default lifeTime take 0 + 0.6 + 11 * 0.1 = 1.7 seconds. The max keeps
    // a count of 0 from shortening the time.
    float end = first + lifeTime + between * float(std::max(count - 1, 0));
    for (float passed = 0; passed < end; passed += World().Time.Delta) {
        for (size_t i = 0; i < pieces.size(); i++) {
            auto& [piece, start] = pieces[i];
            // A landed piece is switched off below, so this also keeps it from showing its impact
            // again in later frames.
            if (!piece || !piece->ActiveSelf()) continue;
            // Before its turn a piece has a negative way, which the clamp holds at 0: it waits at
            // its start.
            float way = std::clamp((passed - first - between * float(i)) / lifeTime, 0.0f, 1.0f);
            piece->Slide(PlaceAt(start, way));
            if (way < 1) continue;
            piece->SetActive(false);
            ShowImpact();
        }
        co_yield Nothing;
    }
    // The loop stops once passed reaches end, just when the last way would become 1, so that piece
    // gets its impact here.
    if (count > 0) ShowImpact();                                            // of the last one
    Owner().Destroy();
}

// --- a ribbon -------------------------------------------------------------------------------------------------------------

// Where t lies among values that are spread evenly from 0 to 1.
template<class Value, class Blend>
static Value Along(const std::vector<Value>& values, float t, Blend blend) {
    // Needs at least two values, or size() - 2 wraps around. With three values and t = 0.75 the
    // place is 1.5, halfway between the second and third. At t = 1 the min keeps before + 1 inside
    // the list.
    float place = std::clamp(t, 0.0f, 1.0f) * float(values.size() - 1);
    size_t before = std::min(size_t(place), values.size() - 2);
    return blend(values[before], values[before + 1], place - float(before));
}

static Color ColorAt(const std::vector<Color>& colors, float t) {
    if (colors.size() > 1) return Along(colors, t, [](Color a, Color b, float part) { return Mix(a, b, part); });
    return Faded(colors.empty() ? white : colors.front(), 1 - t);
}

static float WidthAt(const std::vector<float>& widths, float t) {
    if (widths.size() > 1) return Along(widths, t, [](float a, float b, float part) { return std::lerp(a, b, part); });
    return widths.empty() ? 1 : widths.front();
}

void Trail::OnDisable() {
    // The exchange empties the member first, so the trail holds no points while their copies are
    // destroyed.
    for (auto& point : std::exchange(points, {}))
        if (point.Copy) point.Copy->Destroy();
}

// What moves far in a frame leaves several, so that the ribbon has no gaps.
void Trail::AddPoints() {
    double now = World().Time.Now;
    auto add = [this](double time, Vec3 position) {
        auto& copy = Owner().AddChild("Trail");
        copy.Add<Image>();
        copy.SetSize(Owner().Size());
        points.push_front({time, position, copy});
    };
    Vec3 head = Owner().Position();
    if (points.empty()) return add(now, head);
    Point last = points.front();
    // vertexDistance is in the object's own units, so it is scaled to the world. The lower bound
    // avoids dividing by 0 when the object is shrunk to nothing.
    float scale = std::max(Owner().WorldScale().X, 0.001f);
    // A move of 30 at distance 12 and scale 1 gives two steps, at 15 and 30, with times spread
    // likewise. A shorter move than one distance adds nothing, and since the last point stays,
    // slow movement adds up.
    int32_t steps = int32_t((head - last.Position).Length() / (vertexDistance * scale));
    for (int32_t i = 1; i <= steps; i++) {
        float part = float(i) / float(steps);
        add(std::lerp(last.TimeCreated, now, double(part)), last.Position + (head - last.Position) * part);
    }
}

void Trail::Show(const Point& point, const Image& picture) const {
    float t = float(World().Time.Now - point.TimeCreated) / lifeTime;
    auto& image = *point.Copy->Get<Image>();
    auto color = ColorAt(colors, t);
    image.Sprite = picture.Sprite;
    image.Shine = picture.Shine;
    image.Color = {picture.Color.R * color.R, picture.Color.G * color.G, picture.Color.B * color.B, picture.Color.A * color.A};
    if (!point.Copy->Pose) point.Copy->Pose = std::make_unique<Pose>();
    // The copies are children of the moving object, so their world position is turned back into
    // its space every frame; otherwise they would travel along.
    point.Copy->Pose->Offset = Owner().ToLocal(point.Position).XY();
    point.Copy->Pose->Scale = WidthAt(widths, t);
}

void Trail::LateUpdate() {
    auto picture = Owner().Get<Image>();
    if (!picture) return;
    // The oldest are at the back, so the loop can stop at the first one still young enough.
    // Running before Show, it keeps t at 1 or below.
    while (!points.empty() && World().Time.Now - points.back().TimeCreated > double(lifeTime)) {
        points.back().Copy->Destroy();
        points.pop_back();
    }
    // With emit off no points are added, and the component removes itself once the last has
    // expired.
    if (emit) AddPoints();
    else if (points.empty()) return Destroy();
    for (auto& point : points) Show(point, *picture);
}

// --- other movements ------------------------------------------------------------------------------------------------------

void Vx_ModelRotator::SetResetRotation(const std::vector<float>& degrees) {
    if (degrees.size() != 3) throw std::invalid_argument("Three angles are expected.");
    ResetRotation = {degrees[0], degrees[1], degrees[2]};
}

void Vx_ModelRotator::OnEnable() {
    if (ResetOnEnable) Owner().SetLocalRotation(Quat::Euler(ResetRotation));
}

void Vx_ModelRotator::LateUpdate() {
    float seconds = World().Time.Delta;
    // Axes with no speed are skipped, the others turned one after the other, x first. A speed of
    // 90 gives 9 degrees in a frame of 0.1 seconds.
    for (Vec3 speed : {Vec3(speedX, 0, 0), Vec3(0, speedY, 0), Vec3(0, 0, speedZ)})
        if (speed != Vec3()) Owner().SetLocalRotation(Owner().LocalRotation() * Quat::Euler(speed * seconds));
}

void Billboard::Update() {
    if (auto camera = Camera::Main(World())) Owner().LookAt(camera->Owner().Position());
}

void circularMotion::Update() {
    timeCounter += World().Time.Delta * speed;
    // timeCounter is an angle in radians: at speed 1 a round takes about 6.28 seconds. width and
    // height reach from the centre, so the ellipse is twice as wide as width.
    Owner().SetLocalPosition(Vec2(std::cos(timeCounter) * width, std::sin(timeCounter) * height));
}

void FollowFillAmount::LateUpdate() {
    if (!Target) return;
    auto& bar = Target->Owner();
    // A bar from -50 with size 100 and fill 0.3 puts it at -20; its own height is kept.
    Owner().SetLocalPosition(Vec2(bar.Rect().Min.X + bar.Size().X * Target->Fill(), Owner().LocalPosition().Y));
}

// --- pictures -------------------------------------------------------------------------------------------------------------

void TextureScroll::Start() {
    auto picture = Get<Image>();
    if (!picture) return;
    Owner().GetOrAdd<Mask>();
    // Picture, colour and shine are copied just once here; later changes to the original don't
    // reach the tiles.
    for (int i = 0; i < 4; i++) {
        auto& tile = Owner().AddChild("Tile");
        tile.SetRectangle({0, 0}, {1, 1}, {0.5f, 0.5f}, {}, {});
        tile.Pose = std::make_unique<Pose>();
        auto& image = tile.Add<Image>();
        image.Sprite = picture->Sprite;
        image.Color = picture->Color;
        image.Shine = picture->Shine;
        tiles.push_back(tile);
    }
    picture->SetEnabled(false);
}

void TextureScroll::LateUpdate() {
    // The fraction is taken in double, so movement stays smooth when Now is large. floor makes
    // negative speeds wrap too: -0.3 becomes 0.7.
    auto gone = [now = World().Time.Now](float speed) { return float(now * double(speed) - std::floor(now * double(speed))); };
    Vec2 offset{gone(scrollSpeedU), gone(scrollSpeedV)}, size = Owner().Size();
    // With an offset of 0.25 the two columns lie at -0.25 and 0.75 of the width, so together they
    // cover the object.
    for (size_t i = 0; i < tiles.size(); i++) tiles[i]->Pose->Offset = (Vec2(float(i % 2), float(i / 2)) - offset) * size;
}

void CutoutShaderProxy::LateUpdate() {
    auto image = Get<Image>();
    // Painting goes over every pixel, so it happens only when Cutoff changes. shown begins at 0,
    // so a Cutoff of 0 leaves the original in place.
    if (!image || Cutoff == shown) return;
    shown = Cutoff;
    auto& store = World().The<PictureStore>();
    // After the first cut the image names the cut picture. Remembering the original lets a lower
    // Cutoff bring pixels back.
    if (picture.empty()) picture = image->Sprite;
    float scale = World().The<Screen>().Scale();
    Vec2 size = Owner().Size() * scale;
    auto cut = store.Paint(picture, int(size.X), int(size.Y), scale);
    // Every fourth byte from the third index on is an alpha. A Cutoff of 0.5 means 127.5: 127 is
    // cleared, 128 stays.
    for (size_t alpha = 3; alpha < cut.Pixels.size(); alpha += 4)
        if (float(cut.Pixels[alpha]) < Cutoff * 255) cut.Pixels[alpha] = 0;
    // The owner's id keeps two objects with the same picture from sharing one cut.
    image->Sprite = Format("{0} cut for {1}", picture, Owner().Id());
    store.Add(image->Sprite, std::move(cut));
}

}
