/*
 * Swaps a button's click handlers for a single one that owns its sound and call, since it outlives
 * OnTap.
 */
#include "client/ui/tap.h"

#include "client/shell/client_signals.h"
#include "platform/audio/audio.h"
#include "platform/scene/world.h"
#include "platform/ui/button.h"

namespace Qor::Client {

void OnTap(Platform::Button& button, std::function<void()> call, const std::string& sound) {
    button.World().The<Platform::Input>().ChangeMeaning(button.Owner());
    button.OnClick.Clear();
    button.OnClick.Add([&world = button.World(), sound, call = std::move(call)] {
        if (!sound.empty()) world.The<Platform::Audio>().Play(sound);
        world.The<ClientSignals>().CloseCurrentInfo();
        // Comes last, so that an info opened by the call isn't closed again.
        call();
    });
}

}
