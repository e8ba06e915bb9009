/*
 * Gives the rule classes their common ground: references to the game's services and short ways to
 * reach the client. Texts go from Tell or Refuse through Info, which builds the event, to Post,
 * which queues it. What is kept here are references, so the Metagame must outlive a RuleEngine.
 */
#include "engine/game/rule_engine.h"

#include "engine/battle/battle_engine.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/messages/game_events.h"
#include "engine/player/player.h"
#include "engine/player/records.h"

namespace Qor::Engine {

// The last three are read through the member game, so game has to stay declared before them in the
// class: members are set up in that order, not in the order of this list.
RuleEngine::RuleEngine(Engine::Metagame& metagame)
    : metagame(metagame), game(metagame.Game), conf(metagame.Conf), player(metagame.Player), events(metagame.Events), clock(game.Clock),
      callbacks(game.Callbacks), dispatcher(game.Dispatcher) {}

std::shared_ptr<InfoEvent> RuleEngine::Info(std::string_view notification, std::vector<Value> variables) const {
    auto event = std::make_shared<InfoEvent>();
    event->NotificationId = NotificationDataId(notification);
    event->DescriptionVariables = std::move(variables);
    return event;
}

void RuleEngine::Tell(std::string_view notification, std::vector<Value> variables) const { Post(Info(notification, std::move(variables))); }
void RuleEngine::Refuse(std::string_view notification, std::vector<Value> variables) const { Tell(notification, std::move(variables)); }

void RuleEngine::Post(std::shared_ptr<GameEvent> event) const { events.Post(std::move(event)); }

void RuleEngine::PostToBattle(std::shared_ptr<GameEvent> event) const {
    if (auto& battle = game.BattleEngine()) battle->EventsPost(std::move(event));
    else Post(std::move(event));
}

std::shared_ptr<Pb::Game::Timestamp> RuleEngine::Now() const { return CreateTimestamp(clock.Time()); }

std::string RuleEngine::StateAfter() { return player.StateAfter(); }

}
