#pragma once

#include "engine/game/callbacks.h"

namespace Qor::Client {

enum class PollType { Normal, Input };                                      // Input: the rules go on only when the right arrow is pressed

// Switches of the developer options.
struct DebugSettings : Engine::DebugSettings {
    bool Events = false, EventsEvenMore = false, State = false, UnhandledEvents = false, Loops = false, CurrentRoutines = false, Fps = false;
    bool DisableBattleEffects = false;
    Client::PollType PollType = Client::PollType::Normal;
};

}
