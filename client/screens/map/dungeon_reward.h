#pragma once

#include "client/screens/client_base.h"
#include "client/ui/widgets/rolling_number.h"
#include "core/routine.h"

namespace Qor::Client {

// The result of a run.
class DungeonReward : public ClientBase {
public:
    explicit DungeonReward(MetaClient& meta);
    ~DungeonReward() override;
    static void RegisterTypes(Platform::Types& types);

    bool WaitingForFriendInvite = false;                                    // the playback waits while it is set
    bool SkipRewards = false;                                               // a touch hurries the playback; each stage clears it itself
    void ShowDungeonRewards(std::shared_ptr<const Engine::BaseDungeonFinishedEvent> event);
    // level-up dialog at its end
    Routine ExperienceBarFill(std::shared_ptr<const Engine::DungeonRewards> rewards, Platform::Ref<RollingNumber> needed,
                              Platform::Ref<ProgressBar> bar, Platform::Ref<Platform::Text> rank);
    void HomeButtonAction();                                                // skips while the playback runs, else leaves
private:
    struct Parts;
    const std::unique_ptr<Parts> parts;
};

}
