#include "client/visuals/tinters.h"

#include "client/missing.h"

namespace Qor::Client {

void ElementTinter::Init(Engine::Elements element) { Missing(); }
void RarityTinter::Init(Engine::Rarity rarity) { Missing(); }

}
