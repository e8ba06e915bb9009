/*
 * Keeps one card for each place of a party. Show compares every place with what it held at the
 * last call and rebuilds only those that differ.
 */
#include "client/screens/menu/party_cards.h"

#include "client/screens/heroes/party_editor.h"
#include "client/screens/meta_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/scene_tools.h"
#include "client/visuals/hero_layout.h"
#include "client/visuals/marker_manager.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/player/hero.h"
#include "engine/player/hero_collection.h"
#include "engine/player/player.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/heroes/party_engine.h"

namespace Qor::Client {

using namespace Engine;

void PartyCards::Show(Platform::Object& places, std::vector<HeroId> heroes, const std::shared_ptr<HeroLayoutCallbacks>& callbacks) {
    auto& metagame = meta.Hub.Game.Metagame();
    // Short lists are filled with empty ids and long ones cut: 3 heroes for 5 places leave two
    // empty. All three lists then share one length, so one index fits them all.
    heroes.resize(size_t(metagame.PartyEngine->MaxPartyHeroCount()));
    shown.resize(heroes.size());
    cards.resize(heroes.size());
    for (size_t i = 0; i < heroes.size(); i++) {
        auto* hero = heroes[i].IsEmpty() ? nullptr : metagame.HeroEngine->TryGetHero(heroes[i]);
        std::pair now(heroes[i], hero ? hero->HeroDataId : HeroDataId());
        // Stores the new pair and compares the old one in one step. A fresh, empty place equals an
        // empty hero, so nothing is built for it.
        if (std::exchange(shown[i], now) != now) {
            DespawnAll(std::vector{std::exchange(cards[i], nullptr)});
            if (hero) meta.PartyEditor->InstantiatePartyHero(places, cards, heroes[i], int32_t(i), callbacks, true, false);
            if (hero && hero->IsNew && metagame.Player.HeroCollection().HasHero(heroes[i])) {        // a rival's are none of ours
                metagame.HeroEngine->SetHeroSeen(heroes[i]);
                meta.Hub.MarkerManager->RefreshAllMarkers();
            }
        }
        // Kept cards are refreshed too, since a hero can change without changing its ids.
        if (cards[i]) cards[i]->InChildren<HeroLayout>(true)->Refresh();
    }
}

// A negative place turns into a huge number by the cast and so counts as empty, like one past the
// end.
bool PartyCards::IsEmpty(int32_t place) const { return size_t(place) >= cards.size() || !cards[size_t(place)]; }

}
