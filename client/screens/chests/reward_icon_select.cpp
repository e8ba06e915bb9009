#include "client/screens/chests/reward_icon_select.h"

#include "client/screens/chests/rewards.h"
#include "client/screens/meta_client.h"
#include "client/shell/client_handler.h"
#include "client/visuals/client_utils.h"
#include "platform/audio/audio.h"
#include "platform/content/animator.h"
#include "platform/content/content.h"
#include "platform/scene/view.h"
#include "platform/ui/graphic.h"
#include "protocol/game.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;
using Pb::Game::DynamicEventPointsReward, Pb::Game::QuestPoints;

struct RewardIconSelect::Parts : View {
    static inline const Strings Of{"Rewards/Flight"};
    Links<Object> Slots{*this, "Slot*"};                                    // two that take turns
};

void RewardIconSelect::RegisterTypes(Types& types) { types.AddView<Parts>(); }
RewardIconSelect::RewardIconSelect(MetaClient& meta) : ClientBase(meta) {}
RewardIconSelect::~RewardIconSelect() = default;

static RewardData WithSums(RewardData reward) {                             // the points of an event fly in together
    for (auto& points : reward.DynamicEventPoints) {
        int64_t sum = 0;
        for (auto& record : points->Points) sum += record->Amount;
        points = std::make_shared<DynamicEventPointsReward>(*points);
        points->Points = {std::make_shared<QuestPoints>(QuestPoints{.Amount = sum})};
    }
    return reward;
}

void RewardIconSelect::Instantiate(const RewardData& reward, bool isPurchase) {
    if (isPurchase) CreateParticles(reward);                                // the shops have sounds of their own
    else world.The<Audio>().Play("UIReward", {.Variation = "Small"});
    queue.push_back(WithSums(reward));
    if (!showing) showing = hub.Start("Reward", ShowAll());
}

Routine RewardIconSelect::ShowAll() {
    constexpr float each = 0.8f, last = 1.6f;
    Parts parts;
    parts.Bind(world.The<Content>().Make(Parts::Of.front(), hub.DialogCanvas));
    size_t turn = 0;
    for (float left = last; left > 0 || !queue.empty(); left -= world.Time.Delta) {
        if (queue.empty()) {
            co_yield Nothing;
            continue;
        }
        auto items = meta.Rewards->ItemsOf(queue.front(), RewardItemOptions());
        queue.pop_front();
        std::ranges::stable_sort(items, {}, &RewardItem::Kind);
        for (auto& item : items) {
            auto &slot = parts.Slots[turn % 2], &other = parts.Slots[(turn + 1) % 2];
            slot.SetActive(true);
            meta.Rewards->ShowItem(slot, item);
            if (item.IsPieces && item.Count == 1) slot.Search("Amount")->Get<Text>()->SetText("");
            slot.GetOrAdd<Animator>().SetTrigger("Appear");
            if (turn++ > 0) other.GetOrAdd<Animator>().SetTrigger("Bump");
            co_yield WaitSeconds(each);
        }
        left = items.empty() ? 0 : last;
    }
    parts.Root().Destroy();
}

void RewardIconSelect::CreateParticles(const RewardData& reward) {
    int32_t gems = reward.Gems > 7000 ? 20 : reward.Gems > 1000 ? 18 : reward.Gems > 300 ? 14 : 10;
    if (reward.Gems > 0) InstantiateFlight(hub, "Effects/GemRewardFxLarge", "GemsGroup/Icon", gems);
    if (reward.PvPEnergy > 0) InstantiateFlight(hub, "Effects/PVPIconFx", "PvPEnergyAmount", reward.PvPEnergy);
    if (reward.GuildBossEnergy > 0) InstantiateFlight(hub, "Effects/DarkEnergyFx", "GuildBossEnergyAmount", reward.GuildBossEnergy);
}

}
