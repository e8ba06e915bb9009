#pragma once

#include "client/screens/client_base.h"
#include "engine/config/reward_data.h"
#include "engine/foundation/ids.h"

#include <string>
#include <vector>

namespace Qor::Client {

ENUM(RewardItemRefreshType, int32_t, Toggle, ToggleTiered, Instantiate)

struct RewardItemOptions {
    std::string Id;
    std::vector<Engine::Elements> Elements;
    Engine::HeroDataId RewardHero;
    RewardItemRefreshType RefreshType = RewardItemRefreshType::Toggle;
    bool PrioritizeHeroes = false, IgnoreTooMany = false;
    Platform::Object* RewardPrefab = nullptr;
};

// The reward icons of all screens.
class Rewards : public ClientBase {
public:
    explicit Rewards(MetaClient& meta);
    ~Rewards() override;
    static void RegisterTypes(Platform::Types& types);

    void RefreshRewardItems(Platform::Object& items, const Engine::RewardData& reward, RewardItemOptions options = {});
    void InstantiateRewardFx(const Engine::RewardData& reward);             // the reward flies in
    struct Item {
        std::string Sprite;
        int32_t Count = 0;
    };
    std::vector<Item> ItemsOf(const Engine::RewardData& reward, bool heroesFirst = true) const;         // one for each kind of thing
private:
    struct Parts;
    const std::unique_ptr<Parts> parts;
};

Platform::Color EssenceToColor(Engine::RuneEssence essence);                // of an essence's picture

}
