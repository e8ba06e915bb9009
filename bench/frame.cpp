// What a frame costs without drawing; and what drawing a dungeon costs without a graphics card.
#include "art/corridor.h"
#include "client/ui/lists/dynamic_ui_list.h"
#include "client/ui/lists/wexl_scroll_rect.h"
#include "platform/draw/renderer.h"
#include "platform/ui/button.h"
#include "platform/ui/screen.h"
#include "platform/ui/text.h"

#include <SDL.h>
#include <benchmark/benchmark.h>

using namespace Qor;
using namespace Qor::Client;
using namespace Qor::Platform;
using Qor::Art::Corridor;

namespace {

constexpr double frameSeconds = 1.0 / 60;

// The results of the first two calls are dropped; they are made so that the world has its layout
// and input before anything is put on the canvas.
Object& MakeCanvas(World& world) {
    world.The<Layout>();
    world.The<Input>();
    auto& canvas = world.Root.AddChild("Canvas");
    canvas.Add<Canvas>();
    return canvas;
}

// The component is returned, not its object, so callers that want to add children go through
// Owner().
Container& AddContainer(Object& parent, ContainerKind kind, Place place = {}) {
    auto& object = parent.AddChild("Container");
    object.SetPlace(place);
    auto& container = object.Add<Container>();
    container.Kind = kind;
    container.SetSpacing({6, 6});
    return container;
}

Text& AddText(Object& parent, std::string text) {
    auto& label = parent.AddChild("Text").Add<Text>();
    label.SetText(std::move(text));
    return label;
}

// 200 rows of a button, a picture and texts: 2,000 widgets, all on the screen. A part of the texts changes in every frame.
void ManyWidgets(benchmark::State& state) {
    World world;
    auto& canvas = MakeCanvas(world);
    auto& grid = AddContainer(canvas, ContainerKind::Grid);
    grid.SetColumns(10);
    // These point into the world's texts, 5 for each of 200 rows, and are valid as long as those
    // objects live.
    std::vector<Text*> timers;
    for (int i = 0; i < 200; i++) {
        auto& row = AddContainer(grid.Owner(), ContainerKind::Row).Owner();
        row.Add<Button>();
        row.Add<Panel>();
        auto& picture = row.AddChild("Image");
        picture.SetPlace({.W = 10, .H = 10});
        picture.Add<Image>();
        auto& column = AddContainer(row, ContainerKind::Column, {.Grow = 1}).Owner();
        for (int line = 0; line < 5; line++) timers.push_back(&AddText(column, Format("Timer {0}", line)));
        AddContainer(column, ContainerKind::Row).Owner().AddChild("Mark").Add<Panel>();
    }
    // The first frame, which meets all the new widgets at once, stays outside the measurement.
    world.Frame(frameSeconds);
    int64_t frame = 0;
    for (auto _ : state) {
        frame++;
        // The changed texts are spread over the 1,000: with 10 changes, frame 1 touches 7, 20, 33
        // and so on to 124, and frame 2 starts at 14. The steps of 13 keep the texts of one frame
        // distinct.
        for (int64_t i = 0; i < state.range(0); i++)
            timers[size_t((frame * 7 + i * 13) % int64_t(timers.size()))]->SetText(Format("Timer {0}", frame % 60));
        world.Frame(frameSeconds);
    }
}
// With 0 no text changes, which gives the price of a frame at rest to compare with 10 changes.
BENCHMARK(ManyWidgets)->Arg(0)->Arg(10)->Unit(benchmark::kMicrosecond);

// Both pointers are unset until Instantiate fills them, which must happen before Configure writes
// through them.
struct Row : Component {
    Text *Name, *Power;
};

struct Heroes : DynamicUiListBase2 {
    ItemClass<int32_t, Row> Kinds[2];
    void Awake() override {
        for (auto& kind : Kinds) {
            // The first of the two kinds is the large one, known by its address. The lambda takes
            // the flag by value because it runs long after this loop.
            bool large = &kind == Kinds;
            kind.Instantiate = [this, large] {
                auto& line = AddContainer(World().Workshop, ContainerKind::Row, {.H = large ? 112.0f : 80.0f}).Owner();
                auto& row = line.Add<Row>();
                line.Add<Button>();
                line.Add<Panel>();
                auto& picture = line.AddChild("Image");
                picture.SetPlace({.W = 80, .H = 80});
                picture.Add<Image>();
                auto& column = AddContainer(line, ContainerKind::Column, {.Grow = 1}).Owner();
                row.Name = &AddText(column, "");
                row.Power = &AddText(column, "");
                return Ref<Row>(row);
            };
            kind.Configure = [](Row& row, int32_t number, int32_t) {
                row.Name->SetText(Format("The Drowned Chapel of Saint {0}", number));
                row.Power->SetText(Format("Recommended power: {0}", number * 10));
            };
            kind.Destroy = [](Row& row) { row.Owner().Destroy(); };
        }
    }
    bool Populate() override {
        // The comparison is used as an index: items 0, 3, 6 and so on get kind 1, the small one,
        // and the others kind 0. So about two thirds of the rows are 112 high and the rest 80, and
        // neighbours differ in height.
        for (int32_t i = 0; i < 5000; i++) AddItem(Kinds[i % 3 == 0], i);
        return true;
    }
};

// 5,000 items of two kinds, dragged by a finger at the given speed in units a frame.
void LongList(benchmark::State& state) {
    World world;
    auto& window = MakeCanvas(world).AddChild("List");
    window.Add<Mask>();
    auto& content = window.AddChild("Content");
    auto& view = window.Add<WexlScrollRect>();
    view.Content = content;
    auto& group = content.Add<DynamicVerticalLayoutGroup>();
    group.SetChildForceExpandHeight(false);
    auto& list = window.Add<Heroes>();
    list.Content = group;
    list.ViewportRect = window;
    list.Refresh();
    // Ten frames let the list fill and settle before the finger comes down.
    for (int i = 0; i < 10; i++) world.Frame(frameSeconds);

    auto& input = world.The<Input>();
    float finger = 100, step = float(state.range(0));
    input.Press({300, finger});
    for (auto _ : state) {
        finger += step;
        // At 60 units a frame the twelfth step reaches 820 and ends the stroke; at 10 it is the
        // 71st, with 810. At 0 the finger rests and this is never entered.
        if (finger > 800) {                                                 // the next stroke
            state.PauseTiming();
            input.Release({300, finger});
            world.Frame(0.001);
            // Without this the speed from the last stroke could carry on into the next one.
            view.StopMovement();
            finger = 100;
            input.Press({300, finger});
            world.Frame(0.001);
            // Near the end of the list the view jumps back, so that the following strokes still
            // have rows to move. The short frames around it let input and view catch up while
            // hardly any time passes.
            if (view.NormalizedPosition(1) < 0.05f) view.ResetPositionInstant({0, 1});
            world.Frame(0.001);
            state.ResumeTiming();
        }
        input.Move({300, finger});
        world.Frame(frameSeconds);
    }
}
BENCHMARK(LongList)->Arg(0)->Arg(10)->Arg(60)->Unit(benchmark::kMicrosecond);

// The party walks through it, in pictures of that width, with or without a glow.
void Dungeon(benchmark::State& state, const char* theme) {
    World world;
    MakeCanvas(world);
    int width = int(state.range(0)), height = width * 3 / 2;
    world.The<Screen>().Resize({float(width), float(height)});
    // Two stretches lie end to end. The eye stays within the length of the first, so the second is
    // there to be seen when it nears the end.
    for (int i = 0; i < 2; i++) {
        auto& stretch = world.Root.AddChild("Stretch");
        stretch.SetLayer(Layer::World);
        stretch.SetLocalPosition({0, 0, float(i) * Corridor::Length});
        // The object is inactive while the corridor is added, so that the theme is set before the
        // corridor becomes active.
        stretch.SetActive(false);
        stretch.Add<Corridor>().Theme = theme;
        stretch.SetActive(true);
    }
    auto& eye = world.Root.AddChild("Eye");
    auto& camera = eye.Add<SpaceCamera>();
    camera.View = {{0, 0.45f}, {1, 0.55f}};
    camera.Glow = float(state.range(1));
    auto* surface = SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_ARGB8888);
    auto* display = SDL_CreateSoftwareRenderer(surface);
    {
        Renderer renderer(world, display, true);
        float place = 0;
        for (auto _ : state) {
            // The remainder takes the eye back to the start after one length, so the walk can go
            // on for any number of frames.
            eye.SetLocalPosition({0, 3, place = std::fmod(place + 0.3f, Corridor::Length)});
            world.Frame(frameSeconds);
            renderer.Draw();
            // SDL may gather drawing commands; flushing makes their work fall within the measured
            // frame.
            SDL_RenderFlush(display);
        }
    }
    SDL_DestroyRenderer(display);
    SDL_FreeSurface(surface);
}
// The product gives four runs: pictures of 590 by 885 and 1080 by 1620, each without and with
// glow. The other themes run once, large and without glow.
BENCHMARK_CAPTURE(Dungeon, Hall, "Fort")->ArgsProduct({{590, 1080}, {0, 1}})->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Dungeon, Forest, "FireForest")->Args({1080, 0})->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Dungeon, Cave, "WaterCave")->Args({1080, 0})->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Dungeon, Bridge, "DarkBridge")->Args({1080, 0})->Unit(benchmark::kMillisecond);

}
