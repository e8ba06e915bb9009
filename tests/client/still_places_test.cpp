/*
 * Plays the client on a stage and compares the heights of buttons before and after the player does
 * something, so that a layout which shifts is noticed. Tap gives the screen time and clears
 * tutorial messages away, and HeightOf reads a Y position by name; the first two tests note a
 * height once and hold later ones against it. The last test is about closing: which touches and
 * Back presses leave a page open.
 */
#include "client/screens/map/dungeon_reward.h"
#include "client/shell/advert_service.h"
#include "client/visuals/info_client.h"
#include "engine/battle/dungeon_rewards.h"
#include "engine/config/dungeon_data.h"
#include "engine/messages/game_events.h"
#include "engine/player/hero_collection.h"
#include "engine/player/player.h"
#include "tests/support/played_battle.h"

#include <gmock/gmock.h>

using namespace Qor::Client;
using namespace Qor::Engine;
using namespace testing;

// Nothing moves from under a finger.
struct StillPlaces : PlayedBattle {
    StillPlaces() : PlayedBattle("champion") {}
    // A tutorial message is answered through Tap itself, so one that follows another is dismissed
    // too, and the caller gets a free screen back.
    void Tap(std::string_view name) {
        Stage.Tap(name);
        Stage.Run(0.6);
        while (CanTap("Tutorials/OKButton")) Tap("Tutorials/OKButton");
    }
    float HeightOf(std::string_view name) const { return Stage.At(name).Position().Y; }
};

TEST_F(StillPlaces, TabsHaveOneHeight) {
    Begin();
    Tap("Navigation/Guild");
    float guild = HeightOf("FeedButton");
    for (auto* tab : {"FriendsButton", "LeaderboardButton", "FeedButton"}) {
        Tap(tab);
        EXPECT_EQ(HeightOf("FeedButton"), guild) << tab;
    }
    Tap("Navigation/Heroes");
    Tap("PartySlots/Slot1");
    float hero = HeightOf("HeroInfo/TabManager");
    for (size_t i = 0; i < Game.Player().HeroCollection().CollectedHeroes().size(); i++) {
        for (auto* tab : {"Skills", "Runes", "Evolve", "Info"}) {
            Tap(std::string("HeroInfo/TabManager/") + tab);
            ASSERT_EQ(HeightOf("HeroInfo/TabManager"), hero) << tab;
        }
        Tap("HeroInfo/Next");
    }
}

TEST_F(StillPlaces, AResultStandsStillWhateverIsOffered) {
    // Replaced by a function that does nothing, so no advert can interrupt the result.
    Stage.World.The<AdvertService>().Show = [](auto&, auto&, auto) {};
    Begin();
    auto run = std::make_shared<NormalDungeonFinishedEvent>();
    run->DungeonId = DungeonId("dung3");
    run->Won = run->AdBoostAvailable = true;
    run->DungeonRewards = std::make_shared<DungeonRewards>("dung3");
    run->DungeonRewards->AddHero(Game.Player().HeroCollection().CollectedHeroes().back(), 0);
    Meta().DungeonReward->ShowDungeonRewards(run);
    Stage.Run(0.5);
    float heroes = HeightOf("DungeonReward/Heroes"), gold = HeightOf("GoldAndExperience");
    for (auto* offer : {"DungeonReward/ExtraCard", "DungeonReward/SellButton"}) {
        // Half a second more is run after an offer turns active, so that a late shift would be
        // seen too.
        ASSERT_TRUE(Stage.RunUntil([&] { return Stage.At(offer).Active(); })) << offer;
        Stage.Run(0.5);
        EXPECT_EQ(HeightOf("DungeonReward/Heroes"), heroes) << offer;
        EXPECT_EQ(HeightOf("GoldAndExperience"), gold) << offer;
    }
}

TEST_F(StillPlaces, AGapInAPageAndTheBackKeyInAnExplanationCloseNoPage) {
    Begin();
    Tap("HeroCodexButton");
    Stage.Tap(Stage.At("HeroCodex/HeroCount"));
    Stage.Run(0.5);
    // The explanation lies over the codex, so Back has two things to close: the first press takes
    // the explanation and leaves the page, the second takes the page.
    Hub->InfoClient->InstantiateInfo(InfoDataId("Gems"), Stage.At("HeroCodex/HeroCount"));
    Stage.Run(0.5);
    Stage.PressBack();
    Stage.Run(0.5);
    EXPECT_FALSE(Hub->InfoClient->IsOpen());
    EXPECT_TRUE(Hub->ScreenHandler->IsWindowOpen(ScreenType::HeroCodex));
    Stage.PressBack();
    Stage.Run(0.5);
    EXPECT_FALSE(Hub->ScreenHandler->IsWindowOpen(ScreenType::HeroCodex));
}
