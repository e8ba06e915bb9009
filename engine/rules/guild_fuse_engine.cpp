/*
 * Passes the metagame to its RuleEngine base and starts with no requests.
 */
#include "engine/rules/guild_fuse_engine.h"

#include "engine/player/friend.h"

namespace Qor::Engine {

GuildFuseEngine::GuildFuseEngine(Engine::Metagame& metagame) : RuleEngine(metagame) {}

GuildFuseEngine::~GuildFuseEngine() = default;

}
