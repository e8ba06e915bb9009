#pragma once

#include "engine/fwd.h"

#include <memory>

namespace Qor::Engine {

// Runes travel and are stored in a few bytes each. Encoding throws on a value out of range.
std::shared_ptr<Pb::Game::RuneCompressedState> RuneEncode(const Pb::Game::RuneState& rune);
Pb::Game::RuneState RuneDecode(const Pb::Game::RuneCompressedState& compressed);

}
