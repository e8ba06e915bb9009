/*
 * Opens SDL's video system, a window and a display for it, then ties them to the signals of a
 * world. On Poll, the queued SDL events become calls to Input, a new screen size, or changes of
 * focus and pause; on Draw, the renderer paints and the result is presented. Mouse positions go
 * through ToPixels, which relies on the size that FitDisplay gave the Screen. Each resource needs
 * the one opened before it, and the order of the members in the header releases them in reverse.
 */
#include "platform/draw/window.h"

#include "core/format.h"
#include "platform/draw/renderer.h"
#include "platform/ui/input.h"

#include <SDL.h>
#include <SDL_opengl.h>

#include <algorithm>
#include <optional>
#include <stdexcept>
#include <string_view>

namespace Qor::Platform {

static constexpr float wheelStep = 60;                                      // canvas units

void Window::Quit::operator()(void*) const { SDL_QuitSubSystem(SDL_INIT_VIDEO); }
void Window::Close::operator()(SDL_Window* window) const { SDL_DestroyWindow(window); }
void Window::End::operator()(SDL_Renderer* display) const { SDL_DestroyRenderer(display); }

// The shape is kept; a window has a frame and a title, too.
static Vec2 FittingDisplay(Vec2 size) {
    constexpr float frame = 40;
    SDL_Rect free{};
    if (SDL_GetDisplayUsableBounds(0, &free) != 0) return size;
    // The 1.0 keeps a window from being enlarged. A size of 1920 x 1080 with 1366 x 728 free gives
    // min(1, 688 / 1080, 1366 / 1920) = 0.637, so about 1223 x 688.
    return size * std::min({1.0f, (float(free.h) - frame) / size.Y, float(free.w) / size.X});
}

Window::Window(World& world, const std::string& title, Vec2 size) : world(world) {
    auto check = [](bool worked) {
        if (!worked) throw std::runtime_error(Format("The window does not open: {0}", SDL_GetError()));
    };
    check(SDL_InitSubSystem(SDL_INIT_VIDEO) == 0);
    // The pointer is just a non-null mark that makes the deleter run; Quit ignores it. From here
    // on a throw shuts the video system down again, because finished members are destroyed even
    // when the constructor fails.
    video.reset(this);
    if (SDL_GetCurrentVideoDriver() == std::string_view("offscreen"))       // what is left when no display can be reached
        throw std::runtime_error("The window does not open: no display can be reached");
    size = FittingDisplay(size);
    // Otherwise closing the last window would also send SDL_QUIT, and OnClose could not be told
    // from the end of the program.
    SDL_SetHint(SDL_HINT_QUIT_ON_LAST_WINDOW_CLOSE, "0");
    SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");                    // the click that brings the window to the front counts, too
    window.reset(SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, int(size.X), int(size.Y),
                                  SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI));
    check(window != nullptr);
    display.reset(SDL_CreateRenderer(window.get(), -1, SDL_RENDERER_PRESENTVSYNC));
    // Without a renderer that waits for the display's refresh, drawing in software is the last
    // resort.
    if (!display) display.reset(SDL_CreateRenderer(window.get(), -1, SDL_RENDERER_SOFTWARE));
    check(display != nullptr);
    renderer = std::make_unique<Renderer>(world, display.get());
    SDL_StartTextInput();
    FitDisplay();
    // Connected last, since both handlers use the window, the display and the renderer.
    world.Poll.Add<&Window::Poll>(*this);
    world.Draw.Add<&Window::Draw>(*this);
}

// Defined here because the header only declares Renderer, which unique_ptr must see whole to
// delete. The renderer goes first, then the display, the window and the video system.
Window::~Window() = default;

void Window::Hide() { SDL_HideWindow(window.get()); }

void Window::KeepOn(bool isOn) {
    // Being static, this can be called with no window open; then there is nothing to switch.
    if (!SDL_WasInit(SDL_INIT_VIDEO)) return;
    if (isOn) SDL_DisableScreenSaver();
    else SDL_EnableScreenSaver();
}

void Window::FitDisplay() {
    int width = 0, height = 0;
    // The output is measured in pixels, which can outnumber the window's points on a high-density
    // display.
    SDL_GetRendererOutputSize(display.get(), &width, &height);
    world.The<Screen>().Resize({float(width), float(height)});
}

Vec2 Window::ToPixels(float x, float y) const {
    int width = 0, height = 0;
    SDL_GetWindowSize(window.get(), &width, &height);
    Vec2 pixels = world.The<Screen>().Pixels();
    // Points count down from the top, pixels up from the bottom. In a window of 800 x 600 with
    // 1600 x 1200 pixels, the point (100, 50) becomes (200, 1100). A size of 0 is taken as 1 to
    // avoid dividing by it.
    return {x * pixels.X / float(std::max(width, 1)), pixels.Y - y * pixels.Y / float(std::max(height, 1))};
}

void Window::Draw() {
    renderer->Draw();
    SDL_RenderPresent(display.get());
}

std::vector<std::string> Window::Graphics() const {
    using GetString = const GLubyte* (*)(GLenum);
    // OpenGL can be asked only while one of its contexts is current; otherwise SDL's name for the
    // renderer stands in, or an empty text if that fails, too. The list therefore has at least one
    // entry.
    auto get = SDL_GL_GetCurrentContext() ? reinterpret_cast<GetString>(SDL_GL_GetProcAddress("glGetString")) : nullptr;
    std::vector<std::string> names;
    for (GLenum name : {GL_RENDERER, GL_VENDOR, GL_VERSION})
        if (auto* text = get ? get(name) : nullptr) names.emplace_back(reinterpret_cast<const char*>(text));
    SDL_RendererInfo info{};
    if (names.empty()) names.emplace_back(SDL_GetRendererInfo(display.get(), &info) == 0 ? info.name : "");
    return names;
}

void Window::Poll() {
    SDL_Event event;
    while (SDL_PollEvent(&event)) Handle(event);
}

static std::optional<Key> ToKey(SDL_Keycode code) {
    switch (code) {
    case SDLK_ESCAPE:
    case SDLK_AC_BACK:
        return Key::Back;
    case SDLK_RETURN:
    case SDLK_KP_ENTER:
        return Key::Enter;
    case SDLK_BACKSPACE:
        return Key::Backspace;
    case SDLK_DELETE:
        return Key::Delete;
    case SDLK_LEFT:
        return Key::Left;
    case SDLK_RIGHT:
        return Key::Right;
    case SDLK_HOME:
        return Key::Home;
    case SDLK_END:
        return Key::End;
    case SDLK_SPACE:
        return Key::Space;
    default:
        return {};
    }
}

void Window::Handle(const SDL_Event& event) {
    auto& input = world.The<Input>();
    switch (event.type) {                                                   // a finger arrives as the left button, too
    case SDL_QUIT:
        closed = true;
        break;
    case SDL_MOUSEBUTTONDOWN:
        if (event.button.button == SDL_BUTTON_LEFT) input.Press(ToPixels(float(event.button.x), float(event.button.y)));
        break;
    case SDL_MOUSEMOTION:
        input.Move(ToPixels(float(event.motion.x), float(event.motion.y)));
        break;
    case SDL_MOUSEBUTTONUP:
        if (event.button.button == SDL_BUTTON_LEFT) input.Release(ToPixels(float(event.button.x), float(event.button.y)));
        break;
    case SDL_MOUSEWHEEL: {
        // One full notch gives 60 units, half a notch on a fine wheel 30.
        Vec2 turned = Vec2{event.wheel.preciseX, event.wheel.preciseY} * wheelStep;
        input.Wheel(ToPixels(float(event.wheel.mouseX), float(event.wheel.mouseY)), turned);
        break;
    }
    case SDL_TEXTINPUT:
        input.Type(event.text.text);
        break;
    case SDL_KEYDOWN:
        // A key that is held down repeats, and each repeat calls PressKey again. Keys that ToKey
        // doesn't map are passed over here; their characters arrive as SDL_TEXTINPUT.
        if (auto key = ToKey(event.key.keysym.sym)) input.PressKey(*key);
        break;
    case SDL_KEYUP:
        if (auto key = ToKey(event.key.keysym.sym)) input.ReleaseKey(*key);
        break;
    case SDL_WINDOWEVENT:
        if (event.window.event == SDL_WINDOWEVENT_CLOSE) OnClose();
        if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) FitDisplay();
        if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED) world.Focused(true);
        if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) world.Focused(false);
        break;
    case SDL_APP_DIDENTERBACKGROUND:
        world.Paused(true);
        break;
    case SDL_APP_WILLENTERFOREGROUND:
        world.Paused(false);
        break;
    default:
        break;
    }
}

}
