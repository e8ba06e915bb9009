#pragma once

#include "client/screens/client_base.h"
#include "engine/foundation/ids.h"

#include <variant>

namespace Qor::Client {

// The quests of the day with their boost, and the lasting feats.
class DailyQuestsClient : public ClientBase {
public:
    explicit DailyQuestsClient(MetaClient& client);
    ~DailyQuestsClient() override;

    void TryOpenQuestMenu();                                                // the quests, or the achievements where there are no quests
    void Refresh();                                                         // the open tab
    void RefreshTimers() override;
private:
    struct Parts;
    struct Page;
    struct Row;
    using Task = std::variant<Engine::DailyQuestDataId, Engine::DailyBoostDataId, Engine::AchievementDataId>;
    struct State {                                                          // what a row shows of any kind of task
        std::string Icon, Name, Description;
        int32_t Progress = 0, Goal = 1;
        bool CanClaim = false;
        const Engine::RewardData* Reward = nullptr;
        std::string Wait = {};                                              // of a boost, in place of its seconds
    };
    State StateOf(const Task& task) const;
    std::vector<Task> OpenQuests() const;
    std::vector<Task> OpenFeats() const;
    void RefreshQuests();
    static void ChooseAnew(Page& page);
    void RefreshMainReward();
    void Fill(Page& page, std::vector<Task> tasks);
    void Show(Page& page, Row& row, const Task& task);
    static void ShowProgress(Row& row, const State& state);
    void ShowChosen(Page& page);
    std::string SpeechAbout(const Task& task) const;
    void Claim(const Task& task);
    void Celebrate(const Engine::RewardData& reward);
    void FollowPlayer();
    void GoTo(const Task& task);
    void Close();

    const std::unique_ptr<Parts> parts;
    const std::unique_ptr<Page> quests, feats;
    Page* open;                                                             // one of them
};

}
