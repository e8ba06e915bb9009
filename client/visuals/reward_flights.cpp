/*
 * Puts an effect on the dialog canvas and sends its coinAttract to a counter found by name.
 */
#include "client/visuals/reward_flights.h"

#include "client/shell/client_handler.h"
#include "client/visuals/scene_scripts.h"
#include "platform/content/content.h"

namespace Qor::Client {

using namespace Platform;

void InstantiateFlight(ClientHandler& hub, std::string_view effectId, std::string_view counterName, int32_t count) {
    auto& effect = hub.World.The<Content>().Make(effectId, hub.DialogCanvas);
    auto& flight = effect.GetOrAdd<coinAttract>();
    // The pieces slide inside the effect, so the target is turned into its space. Without a
    // counter it stays as it was.
    if (auto counter = hub.UI.Search(counterName)) flight.target = effect.ToLocal(counter->Position());
    flight.Initiate(count);
}
void InstantiateGemReward(ClientHandler& hub) { InstantiateFlight(hub, "Effects/GemRewardFxSmall", "GemsGroup/Icon", 12); }

}
