#pragma once

#include "client/fwd.h"
#include "client/screens/menu/client_link.h"
#include "engine/rules/heroes/hero_source.h"

namespace Qor::Client {

// A place where a hero can be had, the way there, and whether it is still closed to the player.
struct ClientHeroSearchResult {
    Engine::HeroSourceInfo SourceInfo;
    std::optional<ClientLink> ClientLocation;
    bool IsLocked = false;
    std::string ToString() const;
};
std::vector<ClientHeroSearchResult> SearchHero(Engine::QorGame& game, const Engine::HeroDataId& hero);

}
