#include "client/battle/battle_chest.h"

#include "client/missing.h"

namespace Qor::Client {

}
