#pragma once

#include "platform/scene/geometry.h"
#include "platform/scene/ref.h"
#include "platform/scene/signal.h"

#include <memory>
#include <string>
#include <vector>

struct SDL_Renderer;
struct SDL_Window;
union SDL_Event;

namespace Qor::Platform {

class Renderer;
class World;

// Shows a world in a window and hands it what the player does there. Everything happens in the world's frames.
class Window : public Living {
public:
    Window(World& world, const std::string& title, Vec2 size);              // smaller on a small display; std::runtime_error without one
    ~Window();
    Signal<> OnClose;                                                       // the player closes it
    bool Closed() const { return closed; }                                  // the system ends the program
    void Hide();
    static void KeepOn(bool isOn);                                          // or the display may go dark when nobody touches anything
    std::vector<std::string> Graphics() const;                              // what draws it: its name, then its maker and driver if known
private:
    struct Quit {
        void operator()(void*) const;
    };
    struct Close {
        void operator()(SDL_Window* window) const;
    };
    struct End {
        void operator()(SDL_Renderer* display) const;
    };
    void Poll();
    void Handle(const SDL_Event& event);
    void Draw();
    void FitDisplay();
    Vec2 ToPixels(float x, float y) const;                                  // from points of the window
    World& world;
    std::unique_ptr<void, Quit> video;
    std::unique_ptr<SDL_Window, Close> window;
    std::unique_ptr<SDL_Renderer, End> display;
    std::unique_ptr<Renderer> renderer;
    bool closed = false;
};

}
