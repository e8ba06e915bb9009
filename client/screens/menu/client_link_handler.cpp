#include "client/screens/menu/client_link_handler.h"

#include "client/missing.h"
#include "platform/scene/view.h"

namespace Qor::Client {

struct ClientLinkHandler::Parts : Platform::View {};
void ClientLinkHandler::RegisterTypes(Platform::Types&) {}
ClientLinkHandler::ClientLinkHandler(MetaClient& meta) : ClientBase(meta) {}
ClientLinkHandler::~ClientLinkHandler() = default;
bool ClientLinkHandler::TryHandle(const ClientLink& link) { return Missing(); }
bool ClientLinkHandler::TryHandle(const std::string& link) { return Missing(); }

}
