#pragma once

#include "client/screens/client_base.h"
#include "engine/config/reward_data.h"

#include <vector>

namespace Qor::Client {

// The calendar: a gift for each day on which the player comes, in their order.
class DailyRewards : public ClientBase {
public:
    explicit DailyRewards(MetaClient& client);
    ~DailyRewards() override;

    void OpenDailyRewards(bool force, bool closeOnClaim);
    void Show(int32_t day);                                                 // redraws that day, counted from 1
    void ShowClaimed(int32_t day);                                          // the same, and its reward flies in
    int32_t DaysOfMonth() const;                                            // of this one
    void RefreshTimers() override;
private:
    struct Parts;
    struct Day;
    void Fill();
    void Show(Day& view, int32_t day);
    void ShowGift(Day& view, int32_t day);
    void ShowExtra();
    void ShowHeader();
    Engine::HeroDataId HeroOf(int32_t day) const;                           // empty for a gift without one
    void Claim(int32_t day);
    void Close();
    Routine CloseLater();

    const std::unique_ptr<Parts> parts;
    std::vector<std::unique_ptr<Day>> days;
    const std::unique_ptr<Day> extra;
    int32_t filledOn = 0;                                                   // the day of the month
    bool closesOnClaim = false;
};

}
