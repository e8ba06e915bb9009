#pragma once

#include "client/fwd.h"
#include "core/routine.h"
#include "engine/foundation/ids.h"
#include "engine/messages/message_types.h"

#include <string>
#include <utility>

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
    void RefreshTabs();
    void RefreshIfNew(bool isNew);
    Routine ShowFeat(Engine::AchievementDataId id);
    Routine ShowQuest(Engine::DailyQuestDataId id, bool completed);
    bool MayShow() const;                                                   // the last such dialog has been read, and there is room
    void Show(const char* kind, const std::string& name, int32_t progress, int32_t goal, bool completed);

    ClientHandler& hub;
    std::pair<Engine::AchievementDataId, int32_t> lastFeat;                 // with its progress: each step is told once
    std::pair<Engine::DailyQuestDataId, int32_t> lastQuest;
    double nextAt = 0;                                                      // in real time: the game's clock may stand still, or be set back
};

}
