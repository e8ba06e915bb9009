#include "client/screens/chests/reward_icon_select.h"

#include "client/screens/chests/rewards.h"
#include "client/screens/meta_client.h"
#include "client/shell/client_handler.h"
#include "platform/audio/audio.h"
#include "platform/content/content.h"

namespace Qor::Client {

using namespace Platform;

struct RewardIconSelect::Parts {
    Running Showing;                                                        // the next reward waits for it
};
void RewardIconSelect::RegisterTypes(Types&) {}
RewardIconSelect::RewardIconSelect(MetaClient& meta) : ClientBase(meta), parts(std::make_unique<Parts>()) {}
RewardIconSelect::~RewardIconSelect() { parts->Showing.Stop(); }

static Routine Fly(Running before, Ref<Object> canvas, Engine::RewardData reward, Rewards& rewards) {
    if (before) co_yield before.Wait();
    if (!canvas) co_return;
    auto& flight = canvas->World().The<Content>().Make("Rewards/Flight", *canvas);
    rewards.RefreshRewardItems(*flight.Search("Items"), reward, {.PrioritizeHeroes = true});
    canvas->World().The<Audio>().Play("UIReward", {.Variation = "Small"});
    co_yield WaitSeconds(1.5f);
}

void RewardIconSelect::Instantiate(const Engine::RewardData& reward, bool) {
    if (meta.Rewards->ItemsOf(reward).empty()) return;
    auto before = parts->Showing;
    parts->Showing = world.Coroutines.Start("Reward", Fly(std::move(before), &hub.DialogCanvas, reward, *meta.Rewards), *this);
}

}
