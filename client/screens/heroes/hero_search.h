#pragma once

#include "client/fwd.h"
#include "client/screens/menu/client_link.h"
#include "engine/foundation/hero_source.h"

namespace Qor::Client {

struct ClientHeroSearchResult {
    Engine::HeroSourceInfo SourceInfo;
    std::optional<ClientLink> ClientLocation;
    bool IsLocked = false;
};
std::vector<ClientHeroSearchResult> SearchHero(Engine::QorGame& game, const Engine::HeroDataId& hero);

}
