#pragma once

#include "client/screens/client_base.h"
#include "engine/foundation/ids.h"

namespace Qor::Client {

// The smith's keys for the portals of active events: how many the player has, and which are ready.
class PortalKeyMenu : public ClientBase {
public:
    explicit PortalKeyMenu(MetaClient& client);
    ~PortalKeyMenu() override;

    void Open();
    void RefreshTimers() override;
private:
    struct Row;
    struct Parts;
    int32_t CountUnclaimed() const;
    void Collect(const Engine::PortalKeyDataId& key);
    void Show(const Engine::PortalKeyDataId& key, Row& row);
    void Close();

    const std::unique_ptr<Parts> parts;
};

}
