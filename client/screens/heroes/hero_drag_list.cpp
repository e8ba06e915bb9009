/*
 * Gives each hero row a number for its place and reorders the scene objects by it, smallest first.
 */
#include "client/screens/heroes/hero_drag_list.h"

#include "client/shell/client_handler.h"
#include "client/visuals/hero_layout.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/player/hero.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/heroes/party_engine.h"

namespace Qor::Client {

void SortPartyFirst(UScrollList& list) {
    auto& metagame = ClientHandler::Of(list.World())->Game.Metagame();
    auto party = metagame.PartyEngine->GetCurrentParty(Engine::PartyType::Normal);
    // The two special ids are tested before a HeroId is made of them. A party hero gets -10, ahead
    // of the -5 of rarity 5.
    auto place = [&](const Ref<Object>& row) {
        auto& id = row->GetOrAdd<HeroElement>().Id;
        if (id == "Empty") return 2;
        if (id == "IncreaseLimit") return 3;
        if (party.Contains(Engine::HeroId(id))) return -10;
        return -int32_t(metagame.HeroEngine->GetHero(Engine::HeroId(id)).Rarity());
    };
    auto rows = list.GetItems();
    // Stable, so rows with equal numbers keep their order.
    std::ranges::stable_sort(rows, {}, place);
    for (size_t i = 0; i < rows.size(); i++) rows[i]->SetSiblingIndex(i);
}

}
