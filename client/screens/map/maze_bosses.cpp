/*
 * Shows the bosses of a maze level as cards with a health bar and traits. UpdateBossInfo keeps a
 * fixed row of places and refills them on each call, using AddBossCard, which also serves other
 * screens that only need the card.
 */
#include "client/screens/map/maze_bosses.h"

#include "client/shell/client_handler.h"
#include "client/shell/scene_tools.h"
#include "client/visuals/hero_handler.h"
#include "client/visuals/hero_layout_callbacks.h"
#include "engine/config/config.h"
#include "engine/config/monster_data.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "platform/content/content.h"
#include "platform/ui/graphic.h"
#include "protocol/game.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

static constexpr size_t Slots = 4;

// Keeps a living boss's bar off both ends: full health gives 0.99, half gives 0.5, and 1 of 1000
// still shows about 0.011. Only a dead boss, or one without a maximum, gives 0.
static float BarOf(const Pb::Game::MazeMonsterState& boss) {
    if (boss.Health < 1 || boss.MaxHealth < 1) return 0;
    return 0.01f + 0.98f * std::clamp(float(boss.Health) / float(boss.MaxHealth), 0.0f, 1.0f);
}

Object& AddBossCard(Object& place, const Pb::Game::MazeMonsterState& boss, const Metagame& metagame) {
    auto& hub = *ClientHandler::Of(place.World());
    MonsterDataId monster(std::string(boss.DataId));
    auto& data = *metagame.Conf.monsters.At(monster);
    auto callbacks = std::make_shared<HeroLayoutCallbacks_monster>(hub.Game.Metagame());
    // The element depends on the health left. It is worked out once, here, so a card doesn't
    // follow later changes and has to be made again.
    callbacks->GetElement = [element = data.GetElementsForHealth(boss.Health, boss.MaxHealth)](auto&) { return element; };
    auto card = hub.HeroHandler->InstantiateMenuHeroLayoutSmall();
    card->ResetHeroLayoutSmall(monster, data.PortraitId, true, callbacks);
    card->Owner().SetParent(place);
    ScaleToParent(card->Owner());
    return card->Owner();
}

void UpdateBossInfo(Object& panel, const SharedList<Pb::Game::MazeMonsterState>& bosses, const Metagame& metagame) {
    auto& places = *panel.Search("MazeLevelBossInfo");
    auto& hub = *ClientHandler::Of(panel.World());
    for (size_t i = 0; i < Slots; i++) {
        // Places are made as needed and in order, so Child(i) exists from here on.
        if (i >= places.ChildCount()) panel.World().The<Content>().Make("Result/MazeBoss", places);
        auto& place = places.Child(i);
        // Places without a boss are hidden and kept for a later call.
        place.SetActive(i < bosses.size());
        if (i >= bosses.size()) continue;
        auto& boss = *bosses[i];
        // The place may still hold the card from the last call.
        DespawnChildren(*place.Search("HeroCard"));
        AddBossCard(*place.Search("HeroCard"), boss, metagame);
        place.Search("BossHealthBar/Bar")->GetOrAdd<Image>().SetFill(BarOf(boss));
        if (auto traits = place.Search("TraitIcons"))
            hub.HeroHandler->InstantiateTraits(*traits, metagame.Conf.monsters.At(MonsterDataId(std::string(boss.DataId)))->Traits);
    }
}

}
