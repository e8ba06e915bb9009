/*
 * Checks what a player reads and does in the window about one hero. The first test needs no
 * screen: it sets health and bonuses by hand and compares the text that HeroStatText builds. The
 * others share a fixture with the champion player and go through the real windows: skills, offers,
 * arrows, crafting and the order in which the back key closes things. Many change the player or
 * the configs directly before a window or tab opens, and then read what it shows.
 */
#include "client/screens/heroes/hero_codex.h"
#include "client/screens/heroes/hero_collection.h"
#include "client/screens/heroes/hero_info.h"
#include "client/screens/heroes/hero_stats.h"
#include "client/screens/menu/client_link_handler.h"
#include "client/screens/menu/player_info.h"
#include "client/shell/notification_handler.h"
#include "client/visuals/info_client.h"
#include "engine/config/ability_data.h"
#include "engine/config/globals.h"
#include "engine/config/hero_data.h"
#include "engine/config/rune_data.h"
#include "engine/player/hero.h"
#include "engine/player/hero_collection.h"
#include "engine/player/player.h"
#include "engine/player/rune.h"
#include "engine/rules/heroes/hero_engine.h"
#include "platform/ui/text.h"
#include "tests/support/screen_run.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Client;
using namespace Qor::Engine;
using namespace testing;

// What runes and awakened skills add is worked out step by step, and cut off at each.
TEST(HeroStats, TellWhatIsAdded) {
    TestGame game("champion");
    // The heroes are kept as pointers, so later changes to a rune or a config show up in the next
    // text without another lookup.
    std::vector<Hero*> worn, awakened;
    for (auto& id : game.Player().HeroCollection().CollectedHeroes()) {
        auto& hero = game.Metagame().HeroEngine->GetHero(id);
        if (hero.Runes()[1]) worn.push_back(&hero);
        if (hero.AwakenState) awakened.push_back(&hero);
    }
    // The vector's at() throws if no hero wears a rune there, which fails the test instead of
    // reading past the end. Both runes lose their secondary bonuses, so that the set bonus is all
    // that adds to health.
    auto& rune = *worn.at(0)->Runes()[1];
    rune.SecondaryBonuses.clear();
    worn[0]->Runes()[2]->SecondaryBonuses.clear();
    auto& kind = game.Config().heroes.At(worn[0]->HeroDataId);
    // The rules hand the skill out as const. The cast lets the test change the very object that
    // they read.
    auto& skill = const_cast<AwakenSkillData&>(*awakened.at(0)->GetAllAwakenSkillDatas().at(0));
    // With HealthMin equal to HealthMax the hero's own health is the given number whatever his
    // level, and the rest of the text is the bonus.
    auto health = [&](const Hero& hero, int32_t own) {
        kind.HealthMin = kind.HealthMax = own;
        return HeroStatText(game.Metagame(), hero, RuneStat::Health);
    };
    auto& set = game.Config().runeSets.At(RuneSetStat::Health);
    // A single rune completes the set. 21 percent of 300 is 63 on paper, but 62 is expected: 0.21
    // has no exact float, and a product just short of 63 loses its fraction. With 12.5 percent of
    // 999 it is plainer: 124.875 becomes 124.
    set.RunesRequired = 1;
    set.Bonus = 21;
    EXPECT_EQ(health(*worn[0], 300), "300 <color=#4DFF4D>+ 62</color>");
    set.Bonus = 12.5f;
    EXPECT_EQ(health(*worn[0], 999), "999 <color=#4DFF4D>+ 124</color>");

    // 3 percent of 1001 is 30.03, and the text must show 31, not 30. Don't carry the set bonus's
    // cutting over to this one.
    skill.HealthBoost = 3;
    EXPECT_EQ(health(*awakened[0], 1001), "1001 <color=#4DFF4D>+ 31</color>");
    // A skill that works by chance adds nothing to the shown number.
    skill.Chance = 50;
    EXPECT_EQ(health(*awakened[0], 1001), "1001");

    // Without a value of its own or a bonus the text is empty, not a zero. Once a rune of that set
    // is worn, the bonus stands alone and carries a percent sign. The rune changes its set here,
    // after the health checks that needed the old one.
    EXPECT_EQ(HeroStatText(game.Metagame(), *worn[0], RuneStat::Piercing), "");
    rune.RuneSetStat = RuneSetStat::Piercing;
    game.Config().runeSets.At(RuneSetStat::Piercing).RunesRequired = 1;
    game.Config().runeSets.At(RuneSetStat::Piercing).Bonus = 7;
    EXPECT_EQ(HeroStatText(game.Metagame(), *worn[0], RuneStat::Piercing), "<color=#4DFF4D>+ 7%</color>");
}

namespace {

struct HeroDetails : ScreenRun {
    HeroDetails() : ScreenRun("champion") {}
    // The pause after each tap gives a window or tab time to open before the next name is looked
    // up.
    void Tap(std::string_view name) {
        Stage.Tap(name);
        Stage.Run(0.6);
    }
    std::string Read(std::string_view name) const { return Stage.At(name).Get<Platform::Text>()->GetText(); }
};

}

TEST_F(HeroDetails, WaitBelowThePlayersOwnCard) {
    Begin();
    Tap("Navigation/Heroes");
    Tap("PartySlots/Slot1");
    // The player's window opens above the hero's, and the card in it leads on to a hero again. Two
    // back presses must undo both steps and uncover the first window with its own hero, h1.
    Meta().PlayerInfo->OpenPlayerInfo();                                    // as from one of his runes
    Stage.Run(0.6);
    Tap("PlayerInfo/Hero/Card");
    for (int presses = 0; presses < 2; presses++) {
        Stage.PressBack();
        Stage.Run(0.6);
    }
    EXPECT_EQ(Hub->ScreenHandler->CurrentWindowScreen(), ScreenType::HeroInfo);
    EXPECT_EQ(Meta().HeroInfo->CurrentHeroId(), HeroId("h1"));
}

TEST_F(HeroDetails, ASkillGrowsForScrolls) {
    Begin();
    Tap("Navigation/Heroes");
    Tap("PartySlots/Slot1");
    // A reference to the player's hero, so AbilityLevel read after the upgrade gives the new
    // level. The level, the scrolls and the cost are copied before it, because the comparison
    // needs the old values.
    auto& hero = Game.Metagame().HeroEngine->GetHero(Meta().HeroInfo->CurrentHeroId());
    auto scrolls = [&] { return Game.Player().GetScrollCount(ScrollType::Royal, hero.Elements()); };
    int32_t level = hero.AbilityLevel(), before = scrolls(), cost = hero.GetAbilityUpgradeScrollRequirement();
    Tap("HeroInfo/TabManager/Skills");
    Tap("AbilitySkill/UpgradeButton");
    Tap("SkillUpgradePanel/UpgradeButton");
    EXPECT_EQ(hero.AbilityLevel(), level + 1);
    EXPECT_EQ(scrolls(), before - cost);
    EXPECT_EQ(Stage.TextOf("CurrentUpgradeSkillLevel"), Format("Level {0}", level + 1));
    Stage.PressBack();                                                      // the panel, then the window
    Stage.Run(0.5);
    EXPECT_EQ(Read("AbilitySkill/SkillLevel"), Format("{0}/5", level + 1));
    Stage.PressBack();
    Stage.Run(0.5);
    EXPECT_FALSE(Hub->ScreenHandler->IsWindowOpen(ScreenType::HeroInfo));
    EXPECT_THAT(Stage.Log.Take(), IsEmpty());
}

TEST_F(HeroDetails, APartnerWhoIsMissingIsExplained) {
    Begin();
    // The unknown hero goes to the front of each ability's list, so the first partner is missing
    // whichever ability the hero in the third slot has. A tap on him must open an explanation.
    for (auto& [id, ability] : Game.Configs().abilities) ability.ComboHeroes2.insert(ability.ComboHeroes2.begin(), HeroDataId("somebody of tomorrow"));
    Tap("Navigation/Heroes");
    Tap("PartySlots/Slot3");
    Tap("HeroInfo/TabManager/Skills");
    ASSERT_TRUE(Stage.At("ComboAbility/Hero01").Search("Unavailable")->Active());
    Stage.Tap(Stage.At("ComboAbility/Hero01"));
    Stage.Run(0.3);
    EXPECT_TRUE(Hub->InfoClient->IsOpen());
}

TEST_F(HeroDetails, WhoCanLearnNoMoreSaysSo) {
    Begin();
    Tap("Navigation/Heroes");
    auto& hero = Game.Metagame().HeroEngine->GetHero(Meta().HeroCollection->ShownHeroes().front());
    // Set directly and before the window opens, so that the growth tab finds nothing left to
    // learn.
    hero.Level = hero.GetMaxLevel();
    Meta().HeroInfo->OpenHeroInfo(hero.Id, {.ShowAdvancedTabs = true});
    Stage.Run(0.6);
    EXPECT_EQ(Stage.TextOf("Growth/FuseUnavailable"), "Highest level");
}

// Else whoever buys one takes the numbers for those that it comes with.
TEST_F(HeroDetails, AKindSaysAtWhichLevelItHasItsNumbers) {
    Begin();
    HeroDataId nyx("DarkNyx1");
    // Opened with a HeroDataId there is no owned hero behind the window, just a kind. Its power is
    // therefore given for the highest level, and no alignment is shown.
    Meta().HeroInfo->OpenHeroInfo(nyx);
    Stage.Run(0.6);
    EXPECT_EQ(Stage.TextOf("HeroInfo/Power"), Format("Power 191 (Level {0})", Game.Configs().GetMaxLevelForHero(nyx)));
    EXPECT_FALSE(Stage.At("HeroInfo/Alignment").Active()) << "luck will choose it";
}

TEST_F(HeroDetails, AHeroOfChaosLearnsFromTheFirstScrolls) {
    Begin();
    Tap("Navigation/Heroes");
    Tap("PartySlots/Slot1");
    // The element changes while the window is open but before its skills tab is, so the tab is
    // filled for a hero of Chaos. It must then mark the first royal scroll and show the fire
    // scroll's icon.
    Game.Configs().heroes.At(Meta().HeroInfo->CurrentHeroDataId()).Elements = Elements::Chaos;
    Tap("HeroInfo/TabManager/Skills");
    Tap("AbilitySkill/UpgradeButton");
    Tap("ScrollInfoButton");
    EXPECT_TRUE(Stage.At("SkillUpgradePanel/Royal/Scroll1/Highlight").Active());
    EXPECT_EQ(Stage.At("SkillUpgradePanel/ScrollIcon").Get<Platform::Image>()->Sprite, "FireScroll");
}

TEST_F(HeroDetails, TheArrowsFollowTheListThatThePlayerSees) {
    Begin();
    Tap("Navigation/Heroes");
    // A copy of the list in its shown order, which still names the removed hero further down.
    auto heroes = Meta().HeroCollection->ShownHeroes();
    Meta().HeroInfo->OpenHeroInfo(heroes[0], {.ShowAdvancedTabs = true});
    Stage.Run(0.6);
    Tap("HeroInfo/Next");
    EXPECT_EQ(Meta().HeroInfo->CurrentHeroId(), heroes[1]);
    Tap("HeroInfo/Previous");
    // From the second hero the first tap reaches heroes[0], and this one wraps round to the last.
    Tap("HeroInfo/Previous");
    EXPECT_EQ(Meta().HeroInfo->CurrentHeroId(), heroes.back());

    Game.Player().HeroCollection().RemoveHero(heroes[0], {});               // the list below doesn't know it yet
    // From the last hero the next would be heroes[0], who is gone, so the arrow has to pass over
    // him to heroes[1].
    Tap("HeroInfo/Next");
    EXPECT_EQ(Meta().HeroInfo->CurrentHeroId(), heroes[1]);
}

TEST_F(HeroDetails, AHerosOffersAreShownOnRequestAndOnceADayOnLeaving) {
    Begin();
    Game.Configs().globals->OfferLinkedHeroCardsPopupCooldown = 86'400;       // the small game leaves those who go in peace
    Stage.Run(0.5);                                                         // the server's offers come
    OpenStore();
    HeroId wren("h4");
    auto isOffering = [&] { return Hub->NotificationHandler->IsAsking(); };
    auto leave = [&] {
        Stage.PressBack();
        Stage.Run(1);
    };
    Meta().HeroInfo->OpenHeroInfo(wren, {.ShowAdvancedTabs = true});
    Stage.Run(1);
    Tap("HeroInfo/OffersButton");
    EXPECT_TRUE(isOffering());
    // Offers opened with the button don't use up the daily reminder: closing them leads back to
    // the hero, and leaving him afterwards still brings the question.
    leave();                                                                // back to the hero
    EXPECT_FALSE(isOffering());
    EXPECT_EQ(Hub->ScreenHandler->CurrentWindowScreen(), ScreenType::HeroInfo);
    leave();
    EXPECT_TRUE(isOffering());
    leave();                                                                // to the menu
    EXPECT_EQ(Hub->ScreenHandler->CurrentWindowScreen(), ScreenType::None);

    Meta().HeroInfo->OpenHeroInfo(wren, {.ShowAdvancedTabs = true});
    Stage.Run(1);
    // No time to speak of has passed since the last question, far less than the 86,400 of the
    // cooldown, so leaving asks nothing.
    leave();
    EXPECT_FALSE(isOffering());

    Meta().HeroInfo->OpenHeroInfo(wren, {.ShowAdvancedTabs = true});
    Stage.Run(1);
    EXPECT_TRUE(Stage.At("HeroInfo/OffersButton").Active());
    // Eight days go by while the window stays open. The button has to vanish by itself, without
    // the hero being opened again.
    World.Clock.Pass(8 * 86'400);
    Stage.Run(1.1);
    EXPECT_FALSE(Stage.At("HeroInfo/OffersButton").Active()) << "they are over";
}

TEST_F(HeroDetails, PiecesBecomeAHero) {
    Begin();
    int32_t heroes = Game.Player().HeroCollection().CollectedHeroCount();
    // Whatever the name suggests, these calls leave the player with pieces: crafting works after
    // them, and once it is done the tab says that there are none.
    Game.Player().TryConsumeRandomHeroPiece(4, 12, {});
    Game.Player().TryConsumeRandomHeroPiece(4, Elements::Fire, 60, {});
    Tap("HeroCodexButton");
    Tap("HeroCodex/TabManager/HeroCraft");
    Tap("CraftButton");
    EXPECT_EQ(Game.Player().HeroCollection().CollectedHeroCount(), heroes + 1);
    EXPECT_EQ(Read("HeroCraftResult/RarityText"), "Legendary");
    auto& rules = *Game.Metagame().HeroEngine;
    // The expected numbers are asked of the rules after the craft, so the codex must have counted
    // the new hero already.
    EXPECT_EQ(Read("HeroCodex/HeroCount"), Format("{0}/{1}", rules.GetCodexHeroOwnedCount(), rules.GetCodexHeroTotalCount()));
    // The link leaves the codex while the result is still showing. Opened again, it must not greet
    // the same hero twice.
    Meta().ClientLinkHandler->TryHandle("main_menu");
    Stage.Run(0.5);
    Tap("HeroCodexButton");
    EXPECT_FALSE(Stage.At("HeroCraftResult").Active()) << "he was greeted";
    Tap("HeroCodex/TabManager/HeroCraft");
    EXPECT_EQ(Read("NoPieces/Title"), "No pieces yet");
    Stage.PressBack();
    Stage.Run(0.5);
    EXPECT_EQ(Hub->ScreenHandler->CurrentWindowScreen(), ScreenType::None);
    EXPECT_THAT(Stage.Log.Take(), IsEmpty());
}
