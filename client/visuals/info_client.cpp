#include "client/visuals/info_client.h"

#include "client/missing.h"

namespace Qor::Client {

InfoClient::InfoClient(ClientHandler& hub) : hub(hub) {}
void InfoClient::InstantiateInfo(const Engine::InfoDataId& id, Platform::Object& target, std::vector<Value> variables,
                                 Platform::Vec2 offset) { Missing(); }

}
