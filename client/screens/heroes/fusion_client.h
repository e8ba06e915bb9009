#pragma once

#include "client/screens/client_base.h"
#include "engine/foundation/ids.h"

namespace Qor::Client {

class FusionClient : public ClientBase {
public:
    explicit FusionClient(MetaClient& meta);
    ~FusionClient() override;
    static void RegisterTypes(Platform::Types& types);

    Engine::ScreenType ReturnScreen = Engine::ScreenType::None;             // where its result leads back to
    bool IsFusionSacrifice(const Engine::HeroId& hero) const;               // chosen in the open panel
    void ShowFusionResults(const Engine::HeroFuseData& fusion);
private:
    struct Parts;
    const std::unique_ptr<Parts> parts;
};

}
