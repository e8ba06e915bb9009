#pragma once

#include "client/screens/client_base.h"
#include "core/routine.h"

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
    Routine ShowPvP();                                                      // the Home button opens it; ends when it is open
private:
    struct Parts;
    void Show(Platform::Object& page, Platform::Object& before, Platform::Cue& appears);
    const std::unique_ptr<Parts> parts;
};

}
