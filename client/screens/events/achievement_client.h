#pragma once

#include "client/screens/client_base.h"

namespace Qor::Client {

class AchievementClient : public ClientBase {
public:
    explicit AchievementClient(MetaClient& meta);
    ~AchievementClient() override;
    static void RegisterTypes(Platform::Types& types);

    void RefreshDailyRewardsProgress();                                     // days claimed this month
private:
    struct Parts;
    const std::unique_ptr<Parts> parts;
};

}
