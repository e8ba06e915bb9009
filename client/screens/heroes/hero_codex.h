#pragma once

#include "client/screens/client_base.h"

namespace Qor::Client {

class HeroCodex : public ClientBase {
public:
    explicit HeroCodex(MetaClient& meta);
    ~HeroCodex() override;
    static void RegisterTypes(Platform::Types& types);

    void OpenHeroCodex();
    void OpenHeroCodexCraftingTab();
private:
    struct Parts;
    const std::unique_ptr<Parts> parts;
};

}
