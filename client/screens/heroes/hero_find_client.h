#pragma once

#include "client/screens/client_base.h"
#include "client/screens/heroes/hero_search.h"

namespace Qor::Client {

// Where to get a hero.
class HeroFindClient : public ClientBase {
public:
    explicit HeroFindClient(MetaClient& meta);
    ~HeroFindClient() override;
    static void RegisterTypes(Platform::Types& types);

    void OpenHeroFind(const Engine::HeroDataId& hero);
private:
    struct Parts;
    const std::unique_ptr<Parts> parts;
};

}
