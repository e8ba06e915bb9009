#pragma once

#include "client/fwd.h"
#include "engine/foundation/ids.h"
#include "platform/scene/object.h"

#include <memory>
#include <vector>

namespace Qor::Client {

// The cards of a party in its places. Only those whose hero has changed are made anew.
class PartyCards {
public:
    explicit PartyCards(MetaClient& meta) : meta(meta) {}
    void Show(Platform::Object& places, std::vector<Engine::HeroId> heroes, const std::shared_ptr<HeroLayoutCallbacks>& callbacks);
    bool IsEmpty(int32_t place) const;
private:
    struct Shown {
        Engine::HeroId Hero;
        int32_t Stars = 0;
    };
    MetaClient& meta;
    std::vector<Shown> shown;
    std::vector<Platform::Ref<Platform::Object>> cards;
};

}
