#pragma once

#include "client/fwd.h"
#include "engine/foundation/ids.h"
#include "platform/scene/object.h"

#include <memory>
#include <utility>
#include <vector>

namespace Qor::Client {

// The cards of a party in its places. Only those whose hero has changed are made anew; a new hero has been seen then.
class PartyCards {
public:
    explicit PartyCards(MetaClient& client) : meta(client) {}
    void Show(Platform::Object& places, std::vector<Engine::HeroId> heroes, const std::shared_ptr<HeroLayoutCallbacks>& callbacks);
    bool IsEmpty(int32_t place) const;
private:
    MetaClient& meta;
    std::vector<std::pair<Engine::HeroId, Engine::HeroDataId>> shown;       // whose they are; an evolved hero gets a new one
    std::vector<Platform::Ref<Platform::Object>> cards;
};

}
