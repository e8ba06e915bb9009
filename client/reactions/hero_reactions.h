#pragma once

#include "client/fwd.h"
#include "engine/foundation/message_types.h"

namespace Qor::Client {

// What heroes and runes went through.
class HeroReactions {
public:
    explicit HeroReactions(ClientHandler& hub) : hub(hub) {}
    void HandleEvent(const Engine::RuneTuningInProgressEvent& event);
    void HandleEvent(const Engine::SkillUpgradeEvent& event);
    void HandleEvent(const Engine::SummonEvent& event);
    void HandleEvent(const Engine::EquipRuneEvent& event);
    void HandleEvent(const Engine::UnequipRuneEvent& event);
    void HandleEvent(const Engine::UpgradeRuneEvent& event);
    void HandleEvent(const Engine::DisenchantRuneEvent& event);
private:
    ClientHandler& hub;
};

}
