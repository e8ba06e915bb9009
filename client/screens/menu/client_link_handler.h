/*
 * Lets other clients follow a link, ready-made or as text; the button on a Liveops event page
 * hands its InternalLink over as a string.
 */
#pragma once

#include "client/screens/client_base.h"
#include "client/screens/menu/client_link.h"

namespace Qor::Client {

class ClientLinkHandler : public ClientBase {
public:
    explicit ClientLinkHandler(MetaClient& client);
    ~ClientLinkHandler() override;

    bool TryHandle(const ClientLink& link);                                 // goes there; false when it can't
    bool TryHandle(const std::string& link);
};

}
