#pragma once

#include "client/screens/client_base.h"
#include "client/screens/guild/milestone_list.h"
#include "engine/foundation/ids.h"

namespace Qor::Client {

// The titan of the week: what is left of it, the way to fight it, and what victories bring.
class GuildBossMenu : public ClientBase {
public:
    explicit GuildBossMenu(MetaClient& client);
    ~GuildBossMenu() override;

    void OpenGuildBossMenu();                                               // over the map; nothing without an active event
    void RefreshCurrentGuildBossTab();                                      // the boss has loaded or changed
    void RefreshGuildBossEnergy();
    void RefreshTimers() override;
    bool ShowsWays() const;                                                 // the list of dungeons in which the titan may hide lies over it
    float HealthLeft() const;                                               // of the titan: 1 is all, or unknown
    float HealthBar() const;                                                // how far its bar is filled: any health is seen
private:
    struct Parts;
    struct GuildReward;
    void Fight();
    void ShowSummary();
    void ShowFigure(Platform::Object& place, const Engine::HeroDataId& hero, Engine::HeroDataId& shown, Platform::Color shade);
    void ShowEnergy();
    std::string DatesOf(const Engine::GuildBossEventDataId& event) const;
    void OpenDungeonPanel();
    void ShowMilestones();
    int32_t CountPrizes() const;                                            // that wait to be collected
    void ShowLeaderboard();
    void ShowGuildRewards();
    std::string GuildKills() const;                                         // "-" when the guild takes no part
    std::string StillToBeat() const;

    const std::unique_ptr<Parts> parts;
    MilestoneList milestones;
    Engine::HeroDataId portrait, prize;                                     // whose figures stand there
    Engine::GuildBossEventDataId milestonesOf, guildRewardsOf;
    bool wasHiding = false;
};

}
