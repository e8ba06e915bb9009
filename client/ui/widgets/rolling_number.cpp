#include "client/ui/widgets/rolling_number.h"

#include "client/missing.h"

namespace Qor::Client {

Platform::Running RollingNumber::Roll(int32_t target, bool overrideQueue, std::optional<Platform::Color> color) { return Missing(); }
void RollingNumber::Reset(int32_t number) { Missing(); }
void RollingNumber::Hide() { Missing(); }

}
