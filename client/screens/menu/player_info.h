#pragma once

#include "client/screens/client_base.h"
#include "engine/foundation/ids.h"

namespace Qor::Client {

// A player's card.
class PlayerInfo : public ClientBase {
public:
    explicit PlayerInfo(MetaClient& meta);
    ~PlayerInfo() override;
    static void RegisterTypes(Platform::Types& types);

    void OpenPlayerInfo(const Engine::PlayerId& player);                    // filled now or when known
    void OpenPlayerInfo();                                                  // the player's own
    void RefreshPendingPlayerInfo();                                        // the awaited player became known
private:
    struct Parts;
    const std::unique_ptr<Parts> parts;
};

}
