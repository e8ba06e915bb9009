#pragma once

#include "client/screens/client_base.h"
#include "engine/foundation/enums.h"
#include "engine/foundation/ids.h"

#include <vector>

namespace Qor::Client {

// Feats of the day, the month, the season and a lifetime.
class AchievementClient : public ClientBase {
public:
    explicit AchievementClient(MetaClient& client);
    ~AchievementClient() override;

    void RefreshDailyRewardsProgress();                                     // days claimed this month
    void Refresh();                                                         // the open tab
    void RefreshTimers() override;
private:
    struct Parts;
    struct Row;
    std::vector<Engine::AchievementDataId> FeatsOf(Engine::AchievementType kind) const;        // without the one that stands out
    void Show(Row& row, const Engine::AchievementDataId& id);
    void Collect(const Engine::AchievementDataId& id);
    void ShowDungeons(const Engine::AchievementDataId& id);
    void Close();
    void CountForBadges();
    int32_t CountCompleted(Engine::AchievementType kind) const;
    int32_t CountCompletedQuests() const;

    const std::unique_ptr<Parts> parts;
    const std::unique_ptr<Row> highlight;
    Engine::AchievementType open = Engine::AchievementType::Daily;          // whose tab it is
};

}
