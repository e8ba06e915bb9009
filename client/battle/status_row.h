#pragma once

#include "client/fwd.h"
#include "engine/foundation/enums.h"
#include "engine/foundation/ids.h"
#include "platform/scene/component.h"

namespace Qor::Client {

// The statuses of a figure as a row of signs, in the order in which they came. Without an actor: those of the party.
class StatusRow : public Platform::Component {
public:
    void Show(const Engine::BattleEngine& rules, const Engine::BattleActorId& actor, Engine::ActorStatus statuses);
    void Refresh(const Engine::BattleEngine& rules, const Engine::BattleActorId& actor);     // how long each stays
private:
    struct Sign {
        Engine::ActorStatus Status;
        Platform::Ref<Platform::Object> Object;
    };
    std::vector<Sign> signs;
};

}
