#include "tests/support/stage.h"

#include "platform/draw/renderer.h"
#include "platform/storage/files.h"
#include "platform/ui/text.h"
#include "platform/ui/ui.h"

#include <cmath>

using namespace Qor;
using namespace Qor::Platform;

static constexpr double frameSeconds = 1.0 / 60;

static Object& MakeCanvas(World& world, Vec2 pixels) {
    AddInterface(world);
    world.The<Platform::Screen>().Resize(pixels);
    auto& canvas = world.Root.AddChild("Canvas");
    canvas.Add<Platform::Canvas>();
    return canvas;
}

Stage::Stage(Vec2 pixels) : Canvas(MakeCanvas(World, pixels)), input(World.The<Input>()), screen(World.The<Platform::Screen>()) {}

void Stage::Run(double seconds) {
    for (int frames = int(std::lround(seconds / frameSeconds)); frames > 0; frames--) Frame();
}

bool Stage::RunUntil(const std::function<bool()>& condition, double seconds) {
    for (int frames = int(std::lround(seconds / frameSeconds)); frames > 0 && !condition(); frames--) Frame();
    return condition();
}

Object& Stage::At(std::string_view name) const {
    if (auto found = World.Root.Search(name)) return *found;
    throw std::invalid_argument(Format("There is no '{0}'.", name));
}

// What is switched off is passed over, so that the row with the open button is found among many.
static Object* FindSeen(const Object& from, std::string_view path) {
    size_t step = path.find('/');
    auto name = path.substr(0, step);
    std::vector<const Object*> level{&from};
    for (size_t i = 0; i < level.size(); i++)
        for (auto& child : level[i]->Children()) {
            if (!child->ActiveSelf()) continue;
            if (child->IsNamed(name)) {
                auto* found = step == path.npos ? child.Get() : FindSeen(*child, path.substr(step + 1));
                if (found) return found;
            }
            level.push_back(child.Get());
        }
    return nullptr;
}

Vec2 Stage::MiddleOf(const Object& object) const { return screen.PixelsOf(object.Layer(), object.ToWorld(object.Rect().Center())); }

Object& Stage::ToTouch(std::string_view name) const {
    auto* seen = FindSeen(World.Root, name);
    return seen ? *seen : At(name);
}

bool Stage::IsWithinReach(const Object& object) const {
    auto hits = input.HitsAt(MiddleOf(object));
    return !hits.empty() && (hits[0]->IsBelow(object) || object.IsBelow(*hits[0]));
}

void Stage::Tap(std::string_view name) {
    auto& object = ToTouch(name);
    if (!IsWithinReach(object)) {
        auto hits = input.HitsAt(MiddleOf(object));
        throw std::logic_error(hits.empty() ? Format("'{0}' cannot be touched.", name) : Format("'{0}' lies below {1}.", name, hits[0]->Path()));
    }
    Tap(object);
}

void Stage::Tap(const Object& object) {
    Vec2 middle = MiddleOf(object);
    input.Press(middle);
    Frame();
    input.Release(middle);
    Frame();
}

void Stage::Drag(std::string_view name, const std::vector<Vec2>& path, double secondsEach) { Drag(ToTouch(name), path, secondsEach); }
void Stage::Drag(const Object& object, const std::vector<Vec2>& path, double secondsEach) {
    Vec2 start = MiddleOf(object), from = start;
    input.Press(start);
    Frame();
    for (Vec2 point : path) {
        Vec2 to = start + point * screen.Scale();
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

static std::string KeyOf(const Object& object) {
    if (object.Name.find('.') != std::string::npos) return object.Name;
    for (auto* above = object.Parent(); above; above = above->Parent())
        if (above->Name.find('.') != std::string::npos) return above->Name + "/" + object.Name;
    return object.Name;
}

static Rect BoundsOf(const Object& object) {
    Rect own = object.Rect();
    Vec2 a = object.ToWorld(own.Min).XY(), b = object.ToWorld(own.Max()).XY();
    Vec2 least{std::min(a.X, b.X), std::min(a.Y, b.Y)}, most{std::max(a.X, b.X), std::max(a.Y, b.Y)};
    return {least, most - least};
}

static bool IsCutOff(const Visible& visible) {
    Rect own = BoundsOf(*visible.Object);
    for (auto* mask = visible.Mask; mask; mask = mask->Mask) {
        Rect window = BoundsOf(*mask->Object);
        if (own.Max().X <= window.Min.X || own.Min.X >= window.Max().X || own.Max().Y <= window.Min.Y || own.Min.Y >= window.Max().Y) return true;
    }
    return false;
}

std::vector<Stage::ReadText> Stage::Texts() const {
    std::vector<ReadText> texts;
    for (auto* visible : VisibleObjects(World.Root)) {
        auto* text = visible->Object->TryGet<Text>();
        if (text && text->ActiveAndEnabled() && visible->Alpha > 0 && !text->GetText().empty() && !IsCutOff(*visible))
            texts.push_back({KeyOf(*visible->Object), WithoutTags(text->GetText())});
    }
    return texts;
}

std::string Stage::TextOf(std::string_view key) const {
    for (auto& [own, text] : Texts())
        if (own == key) return text;
    return "";
}

void Stage::SavePicture(const std::string& file) { ReplaceFile(file, Shot(World).ToPng()); }
