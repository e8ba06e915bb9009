/*
 * Walks a player through the screens to the buttons that cost something and counts the requests
 * that go out. The Payments table pairs a request name with the steps that lead to its button.
 * Buyer.Step plays one step, and a step marked '!' goes on to Pay, which touches the button while
 * the line is down. Three tests share the table: one touches the last button twice, one stops
 * short of it, and one arrives with an emptied purse. Rows run one after another on the same
 * player, so GoBack has to succeed between them.
 */
#include "client/screens/runes/rune_element.h"
#include "engine/config/config.h"
#include "engine/config/product_data.h"
#include "engine/player/player.h"
#include "protocol/game.h"
#include "sandbox/requests.h"
#include "tests/support/tour.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Engine;

namespace {

// On the way, "#rune6" touches a rune, and "!Button" pays.
struct Payment {
    // Compared as text with what Sandbox::MessageName returns, so a misspelt name would simply
    // count zero requests.
    const char* Request;
    // The '!' step stands last in each row; AreNotMadeUnseen relies on it when it leaves out the
    // last step.
    std::vector<std::string> Way;
};

// Somebody whose line is slow. Being in a hurry, he touches twice what has its price.
struct Buyer : Tour {
    const int Touches;
    // At zero a named step gets a single tap. Above zero it goes through Stage.TapTwice with this
    // gap, while a '#' step still gets one tap and a '!' step follows Touches instead.
    double SecondsApart = 0;                                                // on the way he touches everything twice, too
    explicit Buyer(int touches) : Tour("champion", [](auto& state) {
        for (auto& dungeon : state.DungeonProgression) dungeon->DungeonState = Pb::Game::DungeonProgressionState::ProgressionState::Completed;
    }), Touches(touches) {
        // Game comes with the Tour base, so the items can be given here in the body, once that
        // base has been built.
        for (auto& [item, data] : Game.Configs().items) Game.Player().GiveItem(item, 5, {});          // what potions are made of
    }

    // Plays one step and lets the screen settle. A '#' step taps a rune, a step that IsOnHeroes
    // accepts needs nothing more here, and what remains is the name of an object to tap or, with
    // '!', to pay at. Throws when the target cannot be reached.
    void Step(const std::string& step) {
        // "!YesButton" becomes "YesButton"; without the mark the first other character is at 0 and
        // the name stays whole.
        auto name = step.substr(step.find_first_not_of('!'));
        if (step[0] == '#') Stage.Tap(Find(RuneId(step.substr(1))));
        else if (!IsOnHeroes(step)) {
            auto isThere = [&] {
                auto* object = eyes.Find(name);
                return object && Stage.IsWithinReach(*object);
            };
            // The object may appear late, so it gets five seconds to exist and come within reach.
            // The throw ends this row only: the tests catch it, note a failure and go on.
            if (!Stage.RunUntil(isThere, 5)) throw std::runtime_error(name + " cannot be touched.");
            if (step[0] == '!') Pay(name);
            else if (SecondsApart > 0) Stage.TapTwice(name, SecondsApart);
            else Stage.Tap(name);
        }
        Wait(0.5);
        // The next step is held back while the ActionBlocker is on or a screen change is under
        // way.
        Stage.RunUntil([&] { return !Hub->ActionBlocker->IsOn() && !Hub->ScreenHandler->ScreenChangeInProgress(); });
        // A tutorial message may pop up after a step; it is closed here so that no row has to list
        // it.
        if (eyes.CanTap("Tutorials/OKButton")) Stage.Tap("Tutorials/OKButton");
    }
    // Takes away what the rows would pay with. Call it after the constructor, which hands out five
    // of each item; heroes and runes are left alone, as the ways still need them to get to their
    // buttons.
    void SpendAll() {
        auto& own = Game.Player();
        own.TryConsumeGold(own.Gold(), {});
        own.TryConsumeGems(own.Gems(), {});
        own.TryConsumeLootTickets(own.LootTickets(), {});
        own.TryConsumeGuildPoints(own.GuildPoints(), {});
        for (auto type : {ScrollType::Skill, ScrollType::Royal, ScrollType::Divine, ScrollType::Combo})
            own.ConsumeScroll(type, Elements::Fire, own.GetScrollCount(type, Elements::Fire), {});
        // Items go one at a time, so the loop ends only because RemoveItem lowers the count.
        for (auto& [item, data] : Game.Configs().items)
            while (own.GetItemCount(item) > 0) own.RemoveItem(item);
    }
    // Counts over the whole life of the player. Tests therefore take the number before a row and
    // look at the difference.
    size_t Sent(const std::string& request) const {
        return size_t(std::ranges::count_if(World.Requests.All, [&](auto& sent) { return Sandbox::MessageName(sent.MessageId) == request; }));
    }
private:
    // The same rune may be shown by several elements, so the id alone is not enough: the first one
    // that is also within reach is taken.
    const Platform::Object& Find(const RuneId& rune) const {
        for (auto& shown : Stage.World.Root.AllInChildren<Client::RuneElement>())
            if (shown->Id == rune && Stage.IsWithinReach(shown->Owner())) return shown->Owner();
        throw std::runtime_error(rune.StringValue() + " is nowhere to be seen.");
    }
    void Wait(double seconds) {                                             // in long frames: there are many ways to go
        // The time is rounded up to whole frames: 0.25 s takes three frames of 0.1.
        for (constexpr double frame = 0.1; seconds > 0; seconds -= frame) Stage.Frame(frame);
    }
    // Presses the raw input instead of using Stage.Tap, so later touches land whatever the first
    // one has changed. Step has already made sure that the object exists, which the dereference
    // below needs.
    void Pay(const std::string& name) {
        auto& finger = Stage.World.The<Platform::Input>();
        // The place is fixed once: the second touch hits the same spot even if the button has
        // moved or something now covers it.
        auto place = eyes.MiddleOf(*eyes.Find(name));
        Stage.RunUntil([&] { return finger.IsAtRest(place); });             // he has read what it costs
        // The line stays down during the touches and a second longer. Two touches take 0.3 s, so
        // the second one comes well before the line is back.
        LineIsDown = true;
        for (int touches = 0; touches < Touches; touches++) {
            finger.Press(place);
            Stage.Run(0.05);
            finger.Release(place);
            Stage.Run(0.1);
        }
        Wait(1);
        LineIsDown = false;
    }
};

// Puts the five steps to the card of rune6 in front of the given ones, so a way of one step
// becomes six. The way is taken by value because it is changed and handed back.
std::vector<std::string> ToRune(std::vector<std::string> way) {
    way.insert(way.begin(), {"TinkererButton", "Tinkerer/TabManager/Runes", "RunesTab/InventoryButton", "#rune6", "RuneCard/UpgradeButton"});
    return way;
}

// The order matters, since rows build on each other: TimerChestSlot02 is unlocked by the first and
// opened by the second. C2S_AwakenHeroSkillRevert taps AwakenButton without '!', as that payment
// is just part of its way and only the revert is counted.
const Payment Payments[]{
    {"C2S_TimerChestUnlock", {"TimerChestSlot02", "!ChestInfo/UnlockButton"}},
    {"C2S_TimerChestOpen", {"TimerChestSlot02", "!ChestInfo/OpenNowButton"}},
    {"C2S_SummonHonorFree", {"Navigation/Shop", "TabManager/Summon", "!SummonHonorFreeButton"}},
    {"C2S_GuildShopHeroBuy", {"Navigation/Shop", "TabManager/GuildShop", "!GuildShopTab/PointHero/BuyButton"}},
    {"C2S_GuildShopHeroPieceBuy", {"Navigation/Shop", "TabManager/GuildShop", "!GuildShopTab/PointRow/BuyButton"}},
    {"C2S_SkillUpgrade", {"@h1", "HeroInfo/TabManager/Skills", "AbilitySkill/UpgradeButton", "!SkillUpgradePanel/UpgradeButton"}},
    {"C2S_AwakenHeroSkill", {"@h15", "HeroInfo/TabManager/Skills", "SkillSlots/Slot01", "AwakenPanel/AwakenSkillButton",
                             "+1 AwakenSacrificePanel/SacrificeList", "!AwakenSacrificePanel/AwakenButton"}},
    {"C2S_AwakenHeroSkillRevert", {"@h15", "HeroInfo/TabManager/Skills", "SkillSlots/Slot01", "AwakenPanel/AwakenSkillButton",
                                   "+1 AwakenSacrificePanel/SacrificeList", "AwakenSacrificePanel/AwakenButton", "!AwakenResult/RevertButton"}},
    {"C2S_CraftSuperiorHero", {"SuperiorHeroesButton", "ElementTabs/LightButton", "SuperiorHeroes/MaterialSlots/Slot1/Hero",
                               "+2 SuperiorHeroes/SacrificePanel/SacrificeList", "SacrificePanel/SelectSacrificesButton",
                               "SuperiorHeroes/MaterialSlots/Slot2/Hero", "+3 SuperiorHeroes/SacrificePanel/SacrificeList",
                               "SacrificePanel/SelectSacrificesButton", "SuperiorHeroes/CraftButton", "!YesButton"}},
    {"C2S_HeroEvolve", {"@h14", "HeroInfo/TabManager/Evolve", "EvolvePage/Slot1", "+1 EvolveSacrificePanel/SacrificeList",
                        "EvolveSacrificePanel/SelectSacrificesButton", "EvolvePage/Slot2", "+2 EvolveSacrificePanel/SacrificeList",
                        "EvolveSacrificePanel/SelectSacrificesButton", "!EvolveButton"}},
    {"C2S_HeroFusion", {"@h8", "HeroInfo/LevelUpButton", "+2 FusePanel/SacrificeHeroes", "FusionButton", "!YesButton"}},
    {"C2S_CraftHero", {"HeroCodexButton", "HeroCodex/TabManager/HeroCraft", "!CraftButton"}},
    {"C2S_CraftItem", {"TinkererButton", "!Tinkerer/CraftButton"}},
    {"C2S_CraftScroll", {"TinkererButton", "Tinkerer/TabManager/Scrolls", "!ScrollsList/CraftButton"}},
    {"C2S_RuneUnEquip", {"@h1", "HeroInfo/TabManager/Runes", "RuneBase/Slot02", "RunePanel/UnequipButton", "!YesButton"}},
    {"C2S_RuneUpgrade", ToRune({"!LevelUpPage/UpgradeButton"})},
    {"C2S_ResetRuneBonus", ToRune({"Convert", "ConvertPage/Bonus02", "!ConvertPage/GoButton"})},
    {"C2S_ResetRune", ToRune({"Reset", "ResetPage/GoButton", "!YesButton"})},
    {"C2S_UpgradeRuneBonus", ToRune({"Enchant", "EnchantPage/Bonus02", "#rune4", "EnchantButton", "!YesButton"})},
    {"C2S_TuneRune", {"TinkererButton", "Tinkerer/TabManager/Runes", "RunesTab/RuneSetList/SetName", "CraftRuneButton", "!TuneButton"}},
    {"C2S_SimulateDungeon", {"StoryButton", "area4", "Map/DungeonSelector/DungeonListItem", "!Map/DungeonSelector/SimulateButton"}},
    {"C2S_CraftRune", {"TinkererButton", "Tinkerer/TabManager/Runes", "!CraftRuneButton"}},
};

}

TEST(Payments, AreMadeOnceWhenTouchedTwice) {
    Buyer player(2);
    player.Begin();
    for (auto& [request, way] : Payments) {
        SCOPED_TRACE(request);
        size_t before = player.Sent(request);
        try {
            for (auto& step : way) player.Step(step);
        } catch (const std::exception& error) {
            // Caught inside the loop, so that one broken way does not keep the others from being
            // tried.
            ADD_FAILURE() << error.what();
        }
        EXPECT_EQ(player.Sent(request) - before, 1u);
        // Fatal, unlike the checks above: the next way starts from the place GoBack returns to.
        ASSERT_TRUE(player.GoBack());
        EXPECT_THAT(player.Stage.Log.Take(), testing::IsEmpty());
    }
}

// A hasty second touch can fall on a button that has just appeared under the finger. Both gaps are
// tried, 0.1 s and 0.4 s, with a new player for each, and the request must not go out before the
// last step.
TEST(Payments, AreNotMadeUnseen) {
    for (double secondsApart : {0.1, 0.4}) {
        Buyer player(1);
        player.SecondsApart = secondsApart;
        player.Begin();
        for (auto& [request, way] : Payments) {
            SCOPED_TRACE(Format("{0}, touches {1} s apart", request, secondsApart));
            size_t before = player.Sent(request);
            try {
                // Stops one step early, so Pay is not reached and a request that is sent comes
                // from a doubled tap.
                for (size_t step = 0; step + 1 < way.size(); step++) player.Step(way[step]);
            } catch (const std::exception& error) {
                ADD_FAILURE() << error.what();
            }
            EXPECT_EQ(player.Sent(request), before);
            ASSERT_TRUE(player.GoBack());
        }
    }
}

TEST(Payments, AreRefusedToThePoorWithAWord) {
    Buyer player(1);
    player.Begin();
    player.SpendAll();
    auto isRefused = [&] {                                                  // or offered what is missing
        return player.CanTap("Notifications/OkButton") || player.CanTap("Notifications/CloseButton") || player.CanTap("Notifications/UseCurrencyButton");
    };
    for (auto& [request, way] : Payments) {
        SCOPED_TRACE(request);
        size_t before = player.Sent(request);
        try {
            // A way may be refused before its last step. The remaining steps are then skipped, so
            // that the notification is still open for the check below.
            for (auto& step : way)
                if (!isRefused()) player.Step(step);
        } catch (const std::exception& error) {
            ADD_FAILURE() << error.what();
        }
        // These two cost nothing and must succeed even now. The string_view makes == compare the
        // text and not the pointers.
        bool isFree = std::string_view(request).ends_with("Free") || std::string_view(request) == "C2S_TimerChestUnlock";
        EXPECT_EQ(isRefused(), !isFree);
        // isFree counts as 0 or 1: a free request is sent once more than before, a refused one not
        // at all.
        EXPECT_EQ(player.Sent(request), before + isFree);
        ASSERT_TRUE(player.GoBack());
        EXPECT_THAT(player.Stage.Log.Take(), testing::IsEmpty());
    }
}
