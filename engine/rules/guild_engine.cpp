/*
 * Keeps the player's guild state and answers from it; without a guild the id is empty and the icon
 * previews become two zeros.
 */
#include "engine/rules/guild_engine.h"

#include "engine/player/friend.h"

namespace Qor::Engine {

GuildEngine::GuildEngine(Engine::Metagame& metagame) : RuleEngine(metagame) {}

// Friend must be a complete type here, because destroying the reinforcements deletes the friends
// they own.
GuildEngine::~GuildEngine() = default;

void GuildEngine::SetGuildState(std::shared_ptr<Pb::Game::GuildState> guild) { guildState = std::move(guild); }

std::string GuildEngine::GetGuildId() const { return guildState ? guildState->Id.Get() : ""; }

void GuildEngine::ResetGuildIconPreviews() { GuildIconPreviews = guildState ? guildState->Icons : std::vector<int32_t>(2); }

}
