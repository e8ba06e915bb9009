/*
 * Counts how many switched-on components ask for the blur and eases one shared value towards 1 or
 * 0. It runs on unscaled time, so slowing the game doesn't slow the fade.
 */
#include "client/visuals/background_blur.h"

#include "platform/draw/focus.h"
#include "platform/scene/world.h"

namespace Qor::Client {

using namespace Platform;

class Blurring {
public:
    explicit Blurring(World& world) : world(world) {}
    void Ask(int more) {
        asking += more;
        // A running fade reads the count anew with each step, so it turns round by itself.
        if (!fading) fading = world.Coroutines.Start("Blur", Fade());
    }
private:
    Routine Fade() {
        static constexpr float seconds = 0.2f;
        auto& blur = world.The<Focus>().Blur;
        // The clamp lands exactly on 0 or 1, so this comparison of floats does end.
        while (blur != float(asking > 0)) {
            blur = std::clamp(blur + (asking > 0 ? 1 : -1) * world.Time.UnscaledDelta / seconds, 0.0f, 1.0f);
            co_yield Nothing;
        }
    }
    World& world;
    int asking = 0;
    Running fading;
};

void BackgroundBlur::OnEnable() { World().The<Blurring>().Ask(1); }
void BackgroundBlur::OnDisable() { World().The<Blurring>().Ask(-1); }

}
