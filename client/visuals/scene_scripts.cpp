#include "client/visuals/scene_scripts.h"

#include "client/missing.h"

namespace Qor::Client {

Platform::Color ColorContainer::GetColor(int32_t index) const { return Missing(); }
Platform::Running coinAttract::Initiate(int32_t maxParticles) { return Missing(); }

}
