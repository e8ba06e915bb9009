#pragma once

#include "client/fwd.h"
#include "engine/foundation/message_types.h"

namespace Qor::Client {

// The rules count a step only when it comes back.
void CountStep(Engine::QorGame& game, const Engine::AchievementProgressionEvent& step);

// What the client does when achievements and daily quests move.
class QuestReactions {
public:
    explicit QuestReactions(ClientHandler& hub) : hub(hub) {}
    void HandleEvent(const Engine::AchievementProgressionEvent& event);
    void HandleEvent(const Engine::AchievementProgressedEvent& event);
    void HandleEvent(const Engine::AchievementRefreshDailyEvent& event);
    void HandleEvent(const Engine::AchievementRefreshWeeklyEvent& event);
    void HandleEvent(const Engine::AchievementRefreshMonthlyEvent& event);
    void HandleEvent(const Engine::AchievementRefreshPvpEvent& event);
    void HandleEvent(const Engine::DailyQuestProgressedEvent& event);
private:
    [[maybe_unused]] ClientHandler& hub;
};

}
