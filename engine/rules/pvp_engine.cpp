/*
 * Tells whether PvP is switched on in the configuration and open to the player, and opens it
 * together with an empty defence party.
 */
#include "engine/rules/pvp_engine.h"

#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/tutorial_data.h"
#include "engine/game/metagame.h"
#include "engine/player/player.h"
#include "engine/rules/party_engine.h"

namespace Qor::Engine {

PvPEngine::PvPEngine(Engine::Metagame& metagame) : RuleEngine(metagame) {}

PvPEngine::~PvPEngine() = default;

bool PvPEngine::PvPEnabled() const { return conf.globals->FeaturePvPEnabled; }
bool PvPEngine::PvPUnlocked() const { return PvPEnabled() && player.PvPUnlocked(); }
int32_t PvPEngine::PvPUnlockRank() const { return conf.tutorialGlobals->PvPUnlockRank; }

void PvPEngine::UnlockPvP() {
    player.UnlockPvP();
    // From here HasPvpParty() is true. Calling this again would replace the defence party with an
    // empty one.
    pvpParty.emplace(metagame, std::vector<HeroId>(size_t(metagame.PartyEngine->MaxPartyHeroCount())));
}

}
