#pragma once

#include "client/screens/client_base.h"

namespace Qor::Client {

class DailyRewards : public ClientBase {
public:
    explicit DailyRewards(MetaClient& meta);
    ~DailyRewards() override;
    static void RegisterTypes(Platform::Types& types);

    void OpenDailyRewards(bool force, bool closeOnClaim);
    void ShowClaimed(int32_t day);                                          // redraws that day, counted from 1; its reward flies in
private:
    struct Parts;
    const std::unique_ptr<Parts> parts;
};

}
