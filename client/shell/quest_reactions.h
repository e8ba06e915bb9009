#pragma once

#include "engine/foundation/game_events.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/rules/events/achievement_engine.h"

namespace Qor::Client {

// What the client does when achievements and daily quests move.
class QuestReactions {
public:
    explicit QuestReactions(Engine::QorGame& game) : game(game) {}

    // The rules count a step only when it comes back.
    void HandleEvent(const Engine::AchievementProgressionEvent& event) {
        game.Metagame().AchievementEngine->ProcessProgression(event.AchievementDataId, event.Increase, event.Source, event.Action,
                                                              event.TrackingInstanceId);
    }
private:
    Engine::QorGame& game;
};

}
