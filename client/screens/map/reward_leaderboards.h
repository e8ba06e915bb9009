#pragma once

#include "client/screens/client_base.h"
#include "platform/scene/routines.h"

namespace Qor::Client {

// The second pages of a result, opened by the Home button.
class RewardLeaderboards : public ClientBase {
public:
    explicit RewardLeaderboards(MetaClient& meta);
    ~RewardLeaderboards() override;
    static void RegisterTypes(Platform::Types& types);

    void Init();
    void ShowGuildBoss();
    Platform::Running ShowPvP();                                            // ends when the page is open
private:
    struct Parts;
    const std::unique_ptr<Parts> parts;
};

}
