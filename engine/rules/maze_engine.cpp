/*
 * Fills in the maze engine's construction and two of its party operations: falling back to one
 * party of default hero ids, and refreshing leader skills.
 */
#include "engine/rules/maze_engine.h"

#include "engine/config/config.h"
#include "engine/config/globals.h"

namespace Qor::Engine {

MazeEngine::MazeEngine(Engine::Metagame& metagame) : RuleEngine(metagame) {}

MazeEngine::~MazeEngine() = default;

void MazeEngine::SetEmptyParty() {
    parties.clear();
    parties.emplace_back(metagame, std::vector<HeroId>(size_t(conf.globals->PartySize)));
    currentPartyIndex = 0;
}

void MazeEngine::RefreshLeaderSkills() {
    for (auto& party : parties) party.RefreshLeaderSkill();
}

}
