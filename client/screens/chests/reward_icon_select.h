#pragma once

#include "client/screens/chests/rewards.h"
#include "platform/scene/world.h"

#include <deque>

namespace Qor::Client {

// Shows a reward piece by piece, above all screens, one reward after the other.
class RewardIconSelect : public ClientBase {
public:
    explicit RewardIconSelect(MetaClient& client);
    ~RewardIconSelect() override;

    void Instantiate(const Engine::RewardData& reward, bool isPurchase = false);         // a purchase is larger, with particles
private:
    struct Parts;
    void Add(Engine::RewardData reward, bool isPurchase);
    Routine ShowAll(bool isPurchase);
    void ShowPiece(Platform::Object& slot, const RewardItem& piece);
    void CreateParticles(const Engine::RewardData& reward);
    std::deque<RewardItem> pieces;                                          // still to be shown; a count of 0 is not written
    Platform::Running showing;
};

}
