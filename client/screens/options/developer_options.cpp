#include "client/screens/options/developer_options.h"

#include "platform/scene/view.h"

namespace Qor::Client {

struct DeveloperOptions::Parts : Platform::View {};
void DeveloperOptions::RegisterTypes(Platform::Types&) {}
DeveloperOptions::DeveloperOptions(MetaClient& meta) : ClientBase(meta) {}
DeveloperOptions::~DeveloperOptions() = default;

}
