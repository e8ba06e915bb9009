/*
 * Brings the hero screens up to date after a skill upgrade or a summon. Both handlers look at the
 * event's success flag first and touch heroes and player stats only when the rules agreed.
 */
#include "client/reactions/hero_reactions.h"

#include "client/screens/heroes/hero_collection.h"
#include "client/screens/heroes/summon_client.h"
#include "client/screens/meta_client.h"
#include "client/screens/options/tutorial_client.h"
#include "client/shell/client_handler.h"
#include "engine/messages/game_events.h"
#include "platform/audio/audio.h"
#include "platform/scene/world.h"

namespace Qor::Client {

using namespace Engine;

void HeroReactions::HandleEvent(const SkillUpgradeEvent& event) {
    if (!event.Success) return;
    hub.MetaClient->HeroesChanged();
    hub.RefreshPlayerStats();
    hub.World.The<Platform::Audio>().Play("UIReward", {.Variation = "Small"});
}

void HeroReactions::HandleEvent(const SummonEvent& event) {
    auto& meta = *hub.MetaClient;
    if (event.Success) {
        // With exactly one entry in the list the hero is taken from HeroId; any other count passes
        // HeroIds on as it is. Ten ids are shown as those ten, one id as a new list of one.
        meta.SummonClient->ShowSummon(event.HeroIds.size() == 1 ? std::vector{event.HeroId} : event.HeroIds);
        meta.HeroCollection->RefreshHeroCollection();
        meta.HeroesChanged();
        hub.RefreshPlayerStats();
    }
    // These last two steps stand outside the success branch, so a refused summon does not stay
    // pending either.
    meta.TutorialClient->NextSlideOnAction("");
    meta.SummonClient->PendingSummon = {};
}

}
