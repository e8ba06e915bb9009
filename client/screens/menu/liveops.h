#pragma once

#include "client/screens/client_base.h"

namespace Qor::Client {

// Live-operations events.
class Liveops : public ClientBase {
public:
    explicit Liveops(MetaClient& meta);
    ~Liveops() override;
    static void RegisterTypes(Platform::Types& types);

    bool OpenLiveopsScreen(const std::string& eventId);                     // empty: the first active one
    void TryShowUnseenLiveopsEvents();                                      // leaves what is unseen to the MenuQueue
    void RefreshLiveopsScreens();                                           // the open event and all tabs
private:
    struct Parts;
    const std::unique_ptr<Parts> parts;
};

}
