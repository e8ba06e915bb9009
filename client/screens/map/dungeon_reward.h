#pragma once

#include "client/screens/heroes/hero_sale.h"
#include "client/ui/widgets/rolling_number.h"
#include "core/routine.h"
#include "platform/scene/routines.h"

namespace Qor::Client {

// The result of a run: what was found, the experience, the captured heroes, who can be sold at once, and the way on.
class DungeonReward : public ClientBase {
public:
    explicit DungeonReward(MetaClient& client);
    ~DungeonReward() override;

    bool WaitingForFriendInvite = false;                                    // the playback waits while it is set
    bool SkipRewards = false;                                               // a touch hurries the playback; each stage clears it itself
    void ShowDungeonRewards(std::shared_ptr<const Engine::BaseDungeonFinishedEvent> event);
    // level-up dialog at its end
    Routine ExperienceBarFill(std::shared_ptr<const Engine::DungeonRewards> rewards, Platform::Ref<RollingNumber> needed,
                              Platform::Ref<ProgressBar> bar, Platform::Ref<Platform::Text> rank);
    // as the player knew his level; the run's experience is already part of the rules' state
    void ShowExperienceBefore(const Engine::DungeonRewards& rewards, RollingNumber& needed, ProgressBar& bar, Platform::Text& rank);
    void ShowWayOn(const std::string& text = "reward.goon");                // the Home button alone, while the playback waits for it
    Action NextPage;                                                        // of this result, for the Home button; or a prize to collect first
    void HomeButtonAction();                                                // shows it; without one it hurries the playback, then goes home
    bool IsLeaving() const { return leaving; }                              // until its chest has landed
private:
    struct Parts;
    void Begin();                                                           // its screen is there
    void Leave();                                                           // whichever way: what still plays ends, a new level is told
    void TellNewLevel();
    void Fill();                                                            // all panels, as they were before the run
    void Clear();
    void FillGains();
    void ChoosePage(bool isPvP, bool isBoss);
    void FillFound();
    void FillMaze(const Engine::MazeDungeonFinishedEvent& maze);
    Platform::Object& AddHero(const Engine::HeroId& hero);                  // a captured one's card, face down
    void ShowSale();

    // --- the playback (dungeon_reward_playback.cpp) ---
    Routine Play();
    Routine PlayPvP();
    Routine PlayGuildBoss();
    Routine FillExperience();
    Routine PlayMaze(const Engine::MazeDungeonFinishedEvent& maze);
    Routine FlipCards();
    void AddExtraCard();                                                    // one more hero for a short film
    struct ExtraOffer;
    void ShowExtraOffer(const std::shared_ptr<ExtraOffer>& offer);
    Routine OfferExtraCard();
    void CheckLevels(const Engine::DungeonRewards& rewards, int32_t passed) const;
    void ShowButtons();
    void SetHomeAlone(bool value, const std::string& text);                 // it is then the main one, and says where it leads
    void Enter(const Engine::DungeonId& next);                              // another run, from here
    void Exit();
    Routine MoveChest();                                                    // to the exit screen, and the chest into its slot
    Routine FlyChest(Platform::Ref<Platform::Object> chest);

    const std::unique_ptr<Parts> parts;
    HeroSale sale;
    std::shared_ptr<const Engine::BaseDungeonFinishedEvent> result;
    const Engine::DungeonData* dungeon = nullptr;
    std::vector<Platform::Ref<HeroLayout>> heroes;
    std::vector<Platform::Ref<Platform::Object>> cards;                     // in their order, an extra one last
    Platform::Ref<Platform::Object> extraCard;
    Platform::Running playback, extraOffer;                                 // of this result; the next one ends them
    int32_t newLevels = 0;                                                  // of which the player doesn't know yet
    bool playing = false, leaving = false;
};

}
