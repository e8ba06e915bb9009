#include "client/screens/chests/rewards.h"

#include "client/screens/chests/reward_icon_select.h"
#include "client/screens/meta_client.h"
#include "client/shell/scene_tools.h"
#include "client/visuals/hero_handler.h"
#include "platform/content/content.h"

#include <numeric>

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

struct Rewards::Parts {};
void Rewards::RegisterTypes(Types&) {}
Rewards::Rewards(MetaClient& meta) : ClientBase(meta) {}
Rewards::~Rewards() = default;

std::vector<Rewards::Item> Rewards::ItemsOf(const RewardData& reward, bool heroesFirst) const {
    std::vector<Item> items, heroes;
    auto add = [&items](std::string sprite, int64_t count) {
        if (count > 0) items.push_back({std::move(sprite), int32_t(count)});
    };
    for (auto& id : reward.HeroIds) heroes.push_back({Format("{0}_Portrait", PortraitOf(metagame, id)), 1});
    for (auto& piece : reward.HeroPieceRewards) add(piece->HeroDataId.IsEmpty() ? "Piece" : Format("{0}_Portrait", PortraitOf(metagame, piece->HeroDataId)), piece->Count);
    add("Gems", reward.Gems);
    add("GoldChest", reward.ChestId.IsEmpty() ? 0 : 1);
    add("Gold", reward.Gold);
    add("Honor", reward.Honor);
    add("Energy", reward.Energy);
    add("Titan", reward.GuildBossEnergy);
    add("PvPEnergy", reward.PvPEnergy);
    add("GoldMedal", reward.PvPPoints);
    add("Guild", reward.GuildPoints);
    add("DarkMaze", reward.MazePoints);
    add("EvolveCurrency", reward.EvolveCurrency);
    add("PremiumEvolveCurrency", reward.PremiumEvolveCurrency);
    add("Key", reward.GrandChestKeys);
    add("Ticket", reward.LootTickets);
    add("HonorSummon", reward.HonorSummons);
    add("RareSummon", reward.RareSummons);
    add("WaterShard", reward.RuneShards);
    add("SoulShard", reward.SoulShards);
    add("Scroll", std::accumulate(reward.ScrollCounts.begin(), reward.ScrollCounts.end(), 0));
    add("EpicRune", std::accumulate(reward.RuneCounts.begin(), reward.RuneCounts.end(), 0));
    add("Potion", int64_t(reward.Items.size()));
    for (auto& [key, count] : reward.PortalKeys) add("Key", count);
    for (auto& [stone, count] : reward.RuneStones) add("SilverRune", count);
    for (auto& [essence, count] : reward.RuneEssences) add(Format("{0}Essence", essence), count);
    items.insert(heroesFirst ? items.begin() : items.end(), heroes.begin(), heroes.end());
    return items;
}

void Rewards::RefreshRewardItems(Object& items, const RewardData& reward, RewardItemOptions options) {
    DespawnChildren(items);
    constexpr size_t room = 3;                                              // beside each other in a row
    auto shown = ItemsOf(reward, options.PrioritizeHeroes);
    for (size_t i = 0; i < std::min(room, shown.size()); i++) {
        auto& slot = world.The<Content>().Make("Menu/RewardSlot", items);
        slot.Search("Icon")->GetOrAdd<Image>().Sprite = shown[i].Sprite;
        slot.Search("Amount")->GetOrAdd<Text>().SetText(shown[i].Count > 1 ? Format("{0}", shown[i].Count) : "");
    }
}

void Rewards::InstantiateRewardFx(const RewardData& reward) { meta.RewardIconSelect->Instantiate(reward); }

Color EssenceToColor(RuneEssence essence) {
    switch (essence) {
        case RuneEssence::Red: return {0.9f, 0.3f, 0.25f, 1};
        case RuneEssence::Blue: return {0.3f, 0.5f, 0.95f, 1};
        case RuneEssence::Green: return {0.35f, 0.8f, 0.35f, 1};
        case RuneEssence::White: return {1, 1, 1, 1};
        default: return {0.2f, 0.2f, 0.25f, 1};
    }
}

}
