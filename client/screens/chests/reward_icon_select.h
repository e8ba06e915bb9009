#pragma once

#include "client/screens/client_base.h"
#include "engine/config/reward_data.h"
#include "platform/scene/world.h"

#include <deque>

namespace Qor::Client {

// Shows a reward piece by piece, above all screens, one reward after the other.
class RewardIconSelect : public ClientBase {
public:
    explicit RewardIconSelect(MetaClient& meta);
    ~RewardIconSelect() override;
    static void RegisterTypes(Platform::Types& types);

    void Instantiate(const Engine::RewardData& reward, bool isPurchase = false);         // a purchase with particles
private:
    struct Parts;
    Routine ShowAll();
    void CreateParticles(const Engine::RewardData& reward);
    std::deque<Engine::RewardData> queue;
    Platform::Running showing;
};

}
