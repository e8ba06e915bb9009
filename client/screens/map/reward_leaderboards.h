#pragma once

#include "client/screens/client_base.h"
#include "core/routine.h"
#include "platform/scene/routines.h"

namespace Qor::Platform { class Cue; }

namespace Qor::Client {

// The second pages of a result, opened by the Home button.
class RewardLeaderboards : public ClientBase {
public:
    explicit RewardLeaderboards(MetaClient& client);
    ~RewardLeaderboards() override;

    void Init();
    void ShowGuildBoss();
    void ShowPvPLeaderboard();
    Platform::Running ShowPvP();                                            // the Home button opens it; ends when it is open
private:
    struct Parts;
    void Show(Platform::Object& page, Platform::Object& before, Platform::Cue& appears);
    Routine UntilAsked();
    bool isAsked = false;
    const std::unique_ptr<Parts> parts;
};

}
