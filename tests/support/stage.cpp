/*
 * Plays a scene frame by frame and turns gestures into presses, moves and releases with a frame
 * after each. Names are resolved to objects, objects to places in pixels, and only places reach
 * the input. Taps wait for the object to rest, while drags start at once. All waiting is counted
 * in simulated frames, not in real time.
 */
#include "tests/support/stage.h"

#include "platform/draw/renderer.h"
#include "platform/storage/files.h"
#include "platform/ui/text.h"
#include "platform/ui/ui.h"

#include <cmath>

using namespace Qor;
using namespace Qor::Platform;

// Must equal the default of Frame, because Run and RunUntil count frames with this length and then
// call Frame without one.
static constexpr double frameSeconds = 1.0 / 60;

// Runs as the initialiser of Canvas, which is declared after World and before input and screen, so
// the interface has been added when those two are fetched.
static Object& MakeCanvas(World& world, Vec2 pixels) {
    AddInterface(world);
    world.The<Platform::Screen>().Resize(pixels);
    auto& canvas = world.Root.AddChild("Canvas");
    canvas.Add<Platform::Canvas>();
    return canvas;
}

Stage::Stage(Vec2 pixels) : Canvas(MakeCanvas(World, pixels)), input(World.The<Input>()), screen(World.The<Platform::Screen>()) {}

void Stage::Run(double seconds) {
    // Rounds to whole frames: 0.1 seconds make 6, and less than half a frame makes none.
    for (int frames = int(std::lround(seconds / frameSeconds)); frames > 0; frames--) Frame();
}

bool Stage::RunUntil(const std::function<bool()>& condition, double seconds) {
    for (int frames = int(std::lround(seconds / frameSeconds)); frames > 0 && !condition(); frames--) Frame();
    // Asked once more because the last frame may have fulfilled it; the condition must bear being
    // asked again.
    return condition();
}

Object& Stage::At(std::string_view name) const {
    if (auto found = World.Root.Search(name)) return *found;
    throw std::invalid_argument(Format("There is no '{0}'.", name));
}

Object& Stage::ToTouch(std::string_view name) const {
    auto* seen = eyes.Find(name);
    // Falls back to an object that is not seen, so that Tap can say what is in the way.
    return seen ? *seen : At(name);
}

void Stage::Tap(std::string_view name) {
    auto& object = ToTouch(name);
    if (!IsWithinReach(object)) {
        auto hits = input.HitsAt(eyes.MiddleOf(object));
        throw std::logic_error(hits.empty() ? Format("'{0}' cannot be touched.", name) : Format("'{0}' lies below {1}.", name, hits[0]->Path()));
    }
    Tap(object);
}

Vec2 Stage::Rest(const Object& object) {
    constexpr double patience = 1;                                          // some things never rest
    // The object may vanish while frames run; the reference then turns false and the last known
    // place is used.
    Ref<Object> wanted = const_cast<Object&>(object);
    Vec2 place = eyes.MiddleOf(object);
    RunUntil([&] {
        if (wanted) place = eyes.MiddleOf(*wanted);
        return !wanted || input.IsAtRest(place);
    }, patience);
    return place;
}

void Stage::Tap(const Object& object) { TapAt(Rest(object)); }

void Stage::TapTwice(const Object& object, double secondsApart) {
    Vec2 place = Rest(object);
    TapAt(place);
    // TapAt adds two frames of its own, so 0.1 seconds put 8 frames between the two presses.
    Run(secondsApart);
    TapAt(place);
}

void Stage::TapAt(Vec2 place) {
    input.Press(place);
    Frame();
    input.Release(place);
    Frame();
}

void Stage::Drag(std::string_view name, const std::vector<Vec2>& path, double secondsEach) { Drag(ToTouch(name), path, secondsEach); }
void Stage::Drag(const Object& object, const std::vector<Vec2>& path, double secondsEach) {
    Vec2 start = eyes.MiddleOf(object), from = start;
    input.Press(start);
    Frame();
    for (Vec2 point : path) {
        // Each point counts from the start, not from the point before.
        Vec2 to = start + point * screen.Scale();
        // At least one step, so that a time of 0 still moves, in a single frame.
        int steps = std::max(1, int(std::lround(secondsEach / frameSeconds)));
        for (int step = 1; step <= steps; step++) {
            input.Move(from + (to - from) * (float(step) / float(steps)));
            Frame();
        }
        from = to;
    }
    input.Release(from);
    Frame();
}

void Stage::PressBack() {
    input.PressKey(Key::Back);
    Frame();
    input.ReleaseKey(Key::Back);
    Frame();
}

std::string Stage::TextOf(std::string_view name) const {
    auto* seen = eyes.Find(name);
    auto* text = seen ? seen->TryGet<Text>() : nullptr;
    return text ? WithoutTags(text->GetText()) : "";
}

void Stage::SavePicture(const std::string& file) { ReplaceFile(file, Shot(World).ToPng()); }
