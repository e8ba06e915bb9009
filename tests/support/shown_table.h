#pragma once

#include "client/battle/battle_client.h"

#include <set>
#include <string>

// What the table of a resting battle shows otherwise than the rules have it: a line for each value, none when all is so.
std::set<std::string> WrongOn(const Qor::Client::BattleClient& battle);
