#pragma once

#include "engine/fwd.h"

#include <memory>

namespace Qor::Engine {

// Runes travel and are stored in a few bytes each. Encoding throws on a value that doesn't fit, and gives the rune itself the
// defaults of what it lacks. Decoding throws when bytes are missing, and takes every value as it is.
std::shared_ptr<Pb::Game::RuneCompressedState> RuneEncode(Pb::Game::RuneState& rune);
Pb::Game::RuneState RuneDecode(const Pb::Game::RuneCompressedState& compressed);

}
