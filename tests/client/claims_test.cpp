/*
 * Lets two players collect the same things, one with a single touch and one with three, and
 * compares what the server holds for each afterwards. Both go through the list of claims in step,
 * so a claim starts from whatever the earlier ones have left. A claim passes when it has changed
 * the state and the hasty player has got no more than the patient one.
 */
#include "engine/rules/events/achievement_engine.h"
#include "platform/ui/text.h"
#include "protocol/compare.h"
#include "tests/support/tour.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Engine;
using namespace testing;

namespace {

// Somebody who collects whatever waits for him. He touches each button so many times at once, while the server takes its time.
struct Collector : Tour {
    // How many of the three rounds in Collect really touch the button.
    const int Touches;
    explicit Collector(int touches) : Tour("champion"), Touches(touches) {}

    // Throws when the button does not come within reach, as the rest of the comparison would mean
    // nothing without it.
    void Collect(const std::string& button) {
        if (!Stage.RunUntil([&] { return eyes.CanTap(button); }, 5)) throw std::runtime_error(button + " is out of reach");
        auto& input = Stage.World.The<Platform::Input>();
        // The place is taken once. Later touches fall on the same spot even when the button has
        // moved or gone.
        auto at = eyes.MiddleOf(*eyes.Find(button));
        LineIsDown = true;
        // The three rounds run for both players, with or without a touch. So both spend the same
        // number of frames, and their states do not drift apart by time alone.
        for (int touch = 1; touch <= 3; touch++) {
            if (touch <= Touches) input.Press(at);
            Stage.Frame();
            if (touch <= Touches) input.Release(at);
            Stage.Frame();
        }
        Stage.Run(0.5);
        LineIsDown = false;
        Stage.Run(2);
    }
    void CollectTheRest(const std::string& button) {                        // a quick touch may have met the next one
        // The limit of five ends the loop also for a button that stays after being touched.
        for (int more = 0; more < 5 && eyes.CanTap(button); more++) {
            Stage.Tap(button);
            Stage.Run(1.5);
        }
    }
    // A marker that is missing or hidden counts as 0, so a badge that vanishes after the last
    // claim still reads as a fall.
    int32_t Badge(const std::string& button) const {
        auto count = Stage.World.Root.Search(button + "/MarkerCount");
        return count && count->Active() ? ParseNumber<int32_t>(count->Get<Platform::Text>()->GetText()) : 0;
    }
    Pb::Game::PlayerState Owned() const { return Pb::Read<Pb::Game::PlayerState>(ServerState); }
};

}

TEST(Claims, PayOnceHoweverOftenTheyAreTouched) {
    struct Claim {
        const char* Name;
        std::vector<std::string> Way;
        const char* Button;
        bool HasBadge = true;                                               // on the first button of the way
    };
    const Claim claims[] = {
        {"goods of an event", {"DynamicEventButton", "EventList/DynamicEventListItem", "EventShopUILayout/BuyButton"}, "YesButton"},
        {"letters", {"InboxButton"}, "MailList/ClaimButton"},
        {"the gift of the day", {"DailyRewardNotification"}, "Rewards/ClaimButton", false},
        {"quests", {"DailyQuestInfo"}, "Daily/ClaimButton"},
        {"feats", {"DailyQuestInfo", "DailyQuests/TabManager/Persistent"}, "PersistentPage/ClaimButton"},
        {"the great feat of the week", {"DailyQuestInfo", "DailyQuests/TabManager/Achievements"}, "HighlightedAchievement/CollectButton"},
        {"portal keys", {"PortalKeysButton"}, "PortalKeyList/CollectButton"},
        {"thanks of the guild", {"Navigation/Guild"}, "FeedList/CollectButton"},
        {"the end of a season", {"Navigation/PVP"}, "Notifications/OkButton"},
        {"milestones of the titan", {"StoryButton", "GuildBoss", "GuildBossMenu/MilestoneRewards"}, "MilestoneList/CollectButton", false},
        {"a free chest", {}, "FreeChestArea", false},
        {"a won chest", {}, "TimerChestSlot01", false},
    };
    Collector patient(1), hasty(3);
    for (auto* run : {&patient, &hasty}) {
        run->Begin();
        auto& feats = *run->Game.Metagame().AchievementEngine;
        // So much progress completes the feat of the week at once, for both players, so that it
        // can be collected when its turn comes.
        feats.ProcessProgression(feats.CurrentHighlight(AchievementType::Weekly), 1'000'000, TrackingSource::system, "test", {});
    }
    for (auto& claim : claims) {
        SCOPED_TRACE(claim.Name);
        // Taken anew for each claim, so that the change is that of this claim alone.
        auto before = patient.Owned();
        int32_t badge = claim.HasBadge ? patient.Badge(claim.Way.front()) : 0;
        for (auto* run : {&patient, &hasty}) {
            run->Go(claim.Way);
            run->Collect(claim.Button);
            run->CollectTheRest(claim.Button);
            run->GoBack();
        }
        if (claim.HasBadge) EXPECT_LT(patient.Badge(claim.Way.front()), badge);
        auto once = patient.Owned(), often = hasty.Owned();
        // Equal states would prove nothing if the claim had done nothing at all, so some change is
        // demanded first.
        EXPECT_THAT(Pb::Diff(&before, &once), Not(IsEmpty()));
        EXPECT_THAT(Pb::Diff(&once, &often), Each(AnyOf(HasSubstr("MillisecondsSinceEpoch"), HasSubstr("SummonHighlight")))) << "Both go by the moment.";
    }
}
