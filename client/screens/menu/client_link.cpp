#include "client/screens/menu/client_link.h"

#include "client/missing.h"

namespace Qor::Client {

std::optional<ClientLink> ParseLink(std::string_view link) { return Missing(); }

}
