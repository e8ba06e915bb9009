#pragma once

#include "client/fwd.h"
#include "engine/foundation/ids.h"

#include <vector>

namespace Qor::Client {


// Before runes are taken apart: what they can give.
void ShowDismantleYield(Notification& dialog, MetaClient& meta, const std::vector<Engine::RuneId>& runes);
// Afterwards: what they gave, in place of the question.
void SendDismantleResult(MetaClient& meta, const Engine::DisenchantRuneEvent& event);

}
