/*
 * Touches buttons in quick succession and checks that a hasty second touch changes nothing, while
 * touches meant for different things all count. Hasty walks to a button, touches its place on the
 * canvas and sums up the screens, the dialogs, the chosen friend hero and the requests sent as a
 * list of strings. The same walk with one touch and with two can then be compared directly, as
 * each is made by a fresh player.
 */
#include "client/screens/heroes/fusion_client.h"
#include "client/screens/heroes/hero_collection.h"
#include "engine/game/metagame.h"
#include "engine/player/hero_collection.h"
#include "engine/player/player.h"
#include "engine/rules/heroes/party_engine.h"
#include "sandbox/requests.h"
#include "tests/support/tour.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace testing;

namespace {

// Somebody touches a button, and then once more: the same place, or another one with his second thumb.
struct Hurry {
    // May be empty: then the touch happens where Begin has left the player.
    std::vector<std::string> Way;
    std::string First;
    // Time run between the two touches, on top of the 0.1 s that a touch itself takes: 0.35 means
    // 0.45 s from press to press.
    std::vector<double> SecondsApart;
    Platform::Vec2 Second = {};                                             // from the middle of the first, in canvas units
};
const Hurry Hurries[]{
    {{"StoryButton", "GuildBoss"}, "GuildBossMenu/FightButton", {0.1, 0.35}},               // the next button pays with a breath
    {{"StoryButton", "area4", "Map/DungeonSelector/DungeonListItem", "Map/DungeonSelector/GoButton"},
     "Friends/ReinforcementLayout/PlayerName", {0.1, 0.35}},
    {{}, "Navigation/Shop", {0, 0.1, 0.2}, {60, 300}},
    {{"Navigation/Shop", "TabManager/PvPShop"}, "PvPShopTab/PointRow/BuyButton", {0.6}},    // it pays at once
};

struct Hasty : Tour {
    Hasty() : Tour("champion") {}
    // Takes a place and not a name, so a second touch meets what the first one has brought there.
    // Time runs between press and release, and again after the release.
    void Touch(Platform::Vec2 place, double waits) {                        // whatever lies there
        auto& finger = Stage.World.The<Platform::Input>();
        finger.Press(place);
        Stage.Run(0.05);
        finger.Release(place);
        Stage.Run(0.05 + waits);
    }
    // What the server is asked for and where it leads when the button is touched, once or twice.
    std::vector<std::string> Touch(const Hurry& hurry, std::optional<double> secondsApart) {
        Go(hurry.Way);
        Stage.Run(1);
        // Counted after the way has been walked, so the outcome holds only the requests made from
        // the first touch on.
        size_t before = World.Requests.All.size();
        // Found once, before anything is touched. The second touch uses the same place even if the
        // button has gone by then.
        auto place = eyes.MiddleOf(*eyes.Find(hurry.First));
        Touch(place, 0);
        if (secondsApart) {
            Stage.Run(*secondsApart);
            Touch(place + hurry.Second, 0);
        }
        // Gives answers and changes of screen time to arrive before the outcome is read.
        Stage.Run(2);
        auto& screens = *Hub->ScreenHandler;
        auto dialogs = Hub->NotificationHandler->ActiveCount();
        std::vector<std::string> outcome{Format("{0}, {1}, {2} dialogs", screens.CurrentScreen(), screens.CurrentWindowScreen(), dialogs)};
        outcome.push_back(Format("with {0}", Game.Metagame().PartyEngine->PartyFriendHero));
        for (; before < World.Requests.All.size(); before++) outcome.push_back(Sandbox::MessageName(World.Requests.All[before].MessageId));
        return outcome;
    }
};

}

TEST(Touches, DoNothingUnseen) {
    for (auto& hurry : Hurries) {
        auto touched = [&](std::optional<double> apart) {
            Hasty player;
            player.Begin();
            return player.Touch(hurry, apart);
        };
        // An empty optional means a single touch. Its outcome is the measure for every gap of this
        // entry, so an entry with two gaps needs three players.
        auto once = touched({});
        for (double apart : hurry.SecondsApart) EXPECT_EQ(touched(apart), once) << hurry.First << ", " << apart << " s apart";
    }
}

TEST(Touches, OfWhoeverKnowsTheWayAreAllTaken) {
    Hasty player;
    player.Begin();
    const Platform::Onlooker eyes(player.Stage.World);
    for (auto* name : {"Navigation/Heroes", "PartyPanel/MenuHeroUILayoutPrefab", "HeroInfo/TabManager/Skills", "HeroInfo/CloseButton",
                       "Navigation/Shop", "TabManager/GuildShop", "Navigation/Main", "TinkererButton", "Tinkerer/TabManager/Scrolls"}) {
        auto* button = eyes.Find(name);
        // Each button must be there and at rest 0.45 s after the release before it, or the test
        // ends here with its name.
        ASSERT_TRUE(button && player.Stage.World.The<Platform::Input>().IsAtRest(eyes.MiddleOf(*button))) << name;
        player.Touch(eyes.MiddleOf(*button), 0.4);
    }
    EXPECT_TRUE(eyes.Find("ScrollsList/CraftButton"));
}

TEST(Touches, OfManyHeroesAreAllTaken) {
    Hasty player;
    player.Begin();
    auto& meta = *player.Hub->MetaClient;
    meta.HeroCollection->HandleHeroClick(Engine::HeroId("h8"), false);
    player.Stage.Run(1);
    player.Stage.Tap("HeroInfo/LevelUpButton");
    player.Stage.Run(1);
    size_t touched = 0;
    for (auto& card : player.Stage.At("FusePanel/SacrificeHeroes/Content").Children()) {
        auto reason = card->Search("InactiveOverlay");
        // Takes the first four cards that have an overlay which is not active, and passes over the
        // rest.
        if (touched == 4 || !reason || reason->Active()) continue;
        // Leaves 0.1 s between a release and the next press, quicker than the gaps of most double
        // touches above, yet each of these must count.
        player.Touch(Platform::Onlooker(player.Stage.World).MiddleOf(*card), 0.05);
        touched++;
    }
    auto isChosen = [&](auto& hero) { return meta.FusionClient->IsFusionSacrifice(hero); };
    // Counts in the player's own collection, so a touch that was lost or that took back an earlier
    // choice would show as fewer than four.
    EXPECT_EQ(std::ranges::count_if(player.Game.Player().HeroCollection().CollectedHeroes(), isChosen), 4);
}
