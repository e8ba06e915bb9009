#pragma once

#include "client/screens/client_base.h"
#include "engine/foundation/ids.h"

namespace Qor::Client {

// Heroes and items for requests.
class GuildDonations : public ClientBase {
public:
    explicit GuildDonations(MetaClient& meta);
    ~GuildDonations() override;
    static void RegisterTypes(Platform::Types& types);

    void OpenFuseRequestSelection();                                        // a hero for the player's own request
    void OpenHeroDonateSelection(const Engine::PlayerId& requester);
    void OpenReviveDonateSelection(const Engine::PlayerId& requester);
    void Close();                                                           // the donation or request is over
private:
    struct Parts;
    const std::unique_ptr<Parts> parts;
};

}
