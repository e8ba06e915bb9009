#pragma once

#include "client/screens/client_base.h"
#include "engine/foundation/enums.h"
#include "engine/foundation/ids.h"

namespace Qor::Client {

// Feats of the day, the month, the season and a lifetime.
class AchievementClient : public ClientBase {
public:
    explicit AchievementClient(MetaClient& meta);
    ~AchievementClient() override;
    static void RegisterTypes(Platform::Types& types);

    void RefreshDailyRewardsProgress();                                     // days claimed this month
    void Refresh();                                                         // the open tab
    void RefreshTimers() override;
private:
    struct Parts;
    struct Row;
    Engine::AchievementType OpenKind() const;
    void Show(Row& row, const Engine::AchievementDataId& id);
    void ShowHighlight(const Engine::AchievementDataId& id);
    void Collect(const Engine::AchievementDataId& id);
    void ShowDungeons(const Engine::AchievementDataId& id);
    void Close();
    int32_t CountCompleted() const;                                         // also of the daily quests
    const std::unique_ptr<Parts> parts;
};

}
