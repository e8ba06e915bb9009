#pragma once

#include "client/screens/client_base.h"
#include "engine/foundation/ids.h"

namespace Qor::Client {

// The skills tab of a hero, and what its skills cost.
class HeroSkills : public ClientBase {
public:
    explicit HeroSkills(MetaClient& meta);
    ~HeroSkills() override;
    static void RegisterTypes(Platform::Types& types);
private:
    struct Parts;
    const std::unique_ptr<Parts> parts;
};

// One kind's row of a scroll table.
void RefreshScrollCounts(Platform::Object& table, Engine::ScrollType type, Platform::Object* highlight, Engine::ScrollType current,
                         Engine::Elements element);

}
