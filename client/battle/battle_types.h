#pragma once

#include "client/fwd.h"

namespace Qor::Client {

void RegisterBattleTypes(Platform::Types& types);                           // components and views of the battle and its dungeons

}
