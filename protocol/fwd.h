#pragma once

// Every record by name.
#include "protocol/config_fwd.h"
#include "protocol/game_fwd.h"
#include "protocol/messages_fwd.h"
