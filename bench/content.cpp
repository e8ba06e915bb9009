// What it costs to make a row of a list from its template, and to draw the main menu.
#include "client/game/types.h"
#include "platform/content/content.h"
#include "platform/draw/renderer.h"
#include "platform/ui/screen.h"
#include "platform/ui/ui.h"

#include <SDL.h>
#include <benchmark/benchmark.h>

using namespace Qor;
using namespace Qor::Platform;

namespace {

constexpr std::string_view row = R"(<content><button id="Row" h="auto" pad="0"><Animator/>
    <box dock="fill"><box each="Fire Water Nature Light Dark" name="{}" style="{}" radius="14" active="0"/></box>
    <col grow="1" pad="10" gap="10">
      <row gap="14"><image sprite="GateIllustration" w="132" h="92" radius="10"/>
        <col grow="1"><text name="Name" style="strong" text="Ashen Gate"/><text name="Power" style="faint" text="Rec. power: 120"/></col>
        <row gap="4"><image sprite="Energy" size="24"/><text name="EnergyCost" style="value" text="3"/></row></row>
      <row show="Selected"><button style="quiet" text="Simulate"/><button style="primary" text="Enter" grow="1"/></row>
    </col></button></content>)";

struct Scene {
    Scene() {
        AddInterface(World);
        Client::RegisterClientTypes(World);
        Content.AddFolder("content");
        Content.AddFile("row.xml", row);
        Canvas.Add<Platform::Canvas>();
    }
    Platform::World World;
    // World stands first because these two are initialised from it; members are set up in the
    // order of their declaration, before the body of the constructor uses them.
    Platform::Content& Content = World.The<Platform::Content>();
    Object& Canvas = World.Root.AddChild("Canvas");
};

size_t CountObjects(const Object& object) {
    size_t count = 1;
    // An object counts itself and all below it: one with two childless children gives 3.
    for (size_t i = 0; i < object.ChildCount(); i++) count += CountObjects(object.Child(i));
    return count;
}

void MakeRow(benchmark::State& state) {
    Scene scene;
    // This first row stays in the canvas during the whole run; only the rows made in the loop are
    // destroyed.
    size_t objects = CountObjects(scene.Content.Make("Row", scene.Canvas));
    for (auto _ : state) {
        scene.Content.Make("Row", scene.Canvas).Destroy();
        // The frame after each row runs with the clock stopped, so the figure holds Make and
        // Destroy alone.
        state.PauseTiming();
        scene.World.Frame(0.01);
        state.ResumeTiming();
    }
    state.counters["objects"] = double(objects);
}
BENCHMARK(MakeRow);

// The main menu on a phone without a graphics card: at its first sight, and when everything is painted.
void DrawMainMenu(benchmark::State& state) {
    static constexpr int width = 1080, height = 1920;
    Scene scene;
    scene.World.The<Screen>().Resize({width, height});
    scene.Content.Make("Pages/MainMenu", scene.Canvas);
    scene.World.Frame(0.01);
    auto* surface = SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_ARGB8888);
    auto* display = SDL_CreateSoftwareRenderer(surface);
    auto renderer = std::make_unique<Renderer>(scene.World, display);
    bool firstSight = state.range(0);
    if (!firstSight) renderer->Draw();
    for (auto _ : state) {
        // With the argument 1 every round starts with a new renderer, whose making is timed too;
        // with 0 the one that has drawn once above goes on.
        if (firstSight) renderer = std::make_unique<Renderer>(scene.World, display);
        renderer->Draw();
        // SDL collects drawing commands; without the flush the painting could fall outside the
        // round that asked for it.
        SDL_RenderFlush(display);
    }
    // Taken down against the order of making: the renderer was given the display, and the display
    // paints into the surface.
    renderer = nullptr;
    SDL_DestroyRenderer(display);
    SDL_FreeSurface(surface);
}
BENCHMARK(DrawMainMenu)->ArgName("first")->Arg(1)->Arg(0)->Unit(benchmark::kMicrosecond);

}
