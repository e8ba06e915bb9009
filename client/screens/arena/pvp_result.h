#pragma once

#include "client/screens/client_base.h"
#include "core/routine.h"
#include "protocol/fwd.h"

#include <vector>

namespace Qor::Client {

// How a raid went, step by step: who won, what it means for the league, the points for each beaten rival, and the records.
class PvPResult : public ClientBase {
public:
    explicit PvPResult(MetaClient& client);
    ~PvPResult() override;

    Routine Play(std::shared_ptr<const Engine::BaseDungeonFinishedEvent> event, std::shared_ptr<const Pb::Game::PvPHistory> battle);
private:
    struct Parts;
    struct Rival;
    struct Best;
    using Battle = std::shared_ptr<const Pb::Game::PvPHistory>;
    void Fill(const Engine::DungeonRewards& rewards, const Pb::Game::PvPHistory& battle);
    void ShowRivals(const Pb::Game::PvPHistoryPlayer& defender);
    int32_t HighestBefore(bool ofThisSeason) const;
    Routine Pause(float seconds);                                           // a touch ends it
    Routine PlayPrizes(std::shared_ptr<const Engine::BaseDungeonFinishedEvent> event, int32_t trophies);
    Routine PlayFanfare();
    Routine PlayRivals(std::shared_ptr<const Engine::DungeonRewards> rewards, Battle battle);
    Routine PlayRecords(int32_t trophies);
    Routine PlayBest(Best& best, int32_t trophies);
    void Count(RollingNumber& number, int32_t target, bool overrideQueue);  // at once when the player hurries

    const std::unique_ptr<Parts> parts;
    std::vector<bool> beaten;                                               // the rivals, as far as they are shown
    bool& skip;
};

}
