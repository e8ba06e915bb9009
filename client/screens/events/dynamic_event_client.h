#pragma once

#include "client/screens/client_base.h"

namespace Qor::Client {

// Live events.
class DynamicEventClient : public ClientBase {
public:
    explicit DynamicEventClient(MetaClient& meta);
    ~DynamicEventClient() override;
    static void RegisterTypes(Platform::Types& types);

    void OpenDynamicEventsScreen();
    void OpenQuestPanel(const std::string& eventId);                        // panels of the open screen
    void OpenOffersPanel();
private:
    struct Parts;
    const std::unique_ptr<Parts> parts;
};

}
