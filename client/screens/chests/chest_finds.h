#pragma once

#include "client/fwd.h"
#include "client/screens/chests/rewards.h"
#include "protocol/game.h"

namespace Qor::Client {

// One thing that a chest gives. The same list serves its opening, the number still inside, and the summary.
struct ChestFind {
    int32_t Stars = 0;                                                      // how rare it is, 1 to 6; 0 for points of an event
    std::string Name, Count;
    RewardItem Picture;
    Engine::HeroId Hero = {};                                               // what can be looked at or sold again
    Engine::RuneId Rune = {};
    std::string Bonus = {}, BonusIcon = {};                                 // the rune's main one
    std::string Event = {};                                                 // whose points they are
    bool IsExtra = false;                                                   // added by a video
};

using EventPoints = std::vector<std::shared_ptr<Pb::Game::DynamicEventPointsReward>>;
std::vector<ChestFind> FindsIn(const Engine::Metagame& metagame, const Engine::Chest& chest, const EventPoints& points = {});       // the rarest last

}
