/*
 * Checks what the player sees and hears at the card table: cards, hero lights, totals, buttons,
 * health bars, speed and automatic play. Most tests call Begin, then either hand the Deck an
 * invented hand with HandOf and Raise or tap the real buttons, let the Stage run for some time and
 * read the views. An invented hand reaches the views alone, so tests that let it run on often lock
 * the controls first. Changes to the monsters' configuration come before Enter, which starts the
 * battle.
 */
#include "tests/support/played_battle.h"

#include "client/battle/auto_play.h"
#include "client/battle/battle_hero.h"
#include "client/battle/battle_monster.h"
#include "client/battle/battle_screen_view.h"
#include "client/battle/board.h"
#include "client/battle/damage_preview.h"
#include "client/battle/deck.h"
#include "client/battle/game_card.h"
#include "client/battle/loot_counters.h"
#include "client/battle/monster_field.h"
#include "client/battle/party_bars.h"
#include "client/screens/options/tutorial_client.h"
#include "engine/battle/battle_hero.h"
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/monster_data.h"
#include "engine/messages/battle_events.h"
#include "platform/audio/audio.h"

#include <gmock/gmock.h>

namespace Qor::Client {
namespace {

using namespace Engine;
using ::testing::ElementsAre;
using ::testing::IsEmpty;

struct CardTable : PlayedBattle {
    using PlayedBattle::PlayedBattle;
    std::vector<std::string> Sounds;

    void Begin(const char* dungeon = "dung1") {
        PlayedBattle::Begin();
        Enter(dungeon);
        // Added after Enter, so the list begins with the sounds of the battle itself. A test can
        // then count how often a group was played.
        Stage.World.The<Platform::Audio>().Played.Add(
            Stage.World.Root, [this](const std::string& group, const Platform::SoundOptions&) { Sounds.push_back(group); });
    }
    BattleClient& Battle() { return *Hub->BattleClient; }
    static Hand HandOf(std::initializer_list<int32_t> values, Elements elements = Elements::Fire) {
        std::vector<Card> cards;
        for (int32_t value : values)
            value == 11 ? cards.emplace_back(11, 1, elements, "A", "1") : cards.emplace_back(value, value, elements, Format("{0}", value));
        return Hand(cards);
    }
    // The first hero goes from these multipliers and strengths to those.
    Deck::Strengths Raise(std::pair<int32_t, int32_t> multiplier, std::pair<int32_t, int32_t> strength) {
        // The lists run in parallel: entry 0 of each belongs to the hero in HeroIds[0]. Another
        // hero would need an entry in each of them. Multipliers are in hundredths, so 350 is shown
        // as "x 3.5".
        auto event = std::make_shared<HeroStrengthsUpdatedEventNew>();
        event->BattleState = std::make_shared<BattleState>(Battle().Rules().State());
        event->HeroIds = {Battle().Rules().Heroes()[0]};
        event->AreaActivated = {false};
        event->PrevMultiplier = {multiplier.first};
        event->Multiplier = {multiplier.second};
        event->PrevStrength = {strength.first};
        event->Strength = {strength.second};
        return event;
    }
    BattleHero& First() { return Battle().Hero(Battle().Rules().Heroes()[0]); }
};

TEST_F(CardTable, AHandIsLaidAndWakesItsHeroesInSteps) {
    Begin();
    Battle().BattleControls->Lock();                                        // the rules don't know this hand
    Battle().Deck->Deal(HandOf({4, 5}), Raise({100, 350}, {0, 900}));
    std::vector<std::string> multipliers, totals;
    auto note = [](std::vector<std::string>& seen, const std::string& now) {
        // Notes only changes, so a text that stays for many frames appears once and the order of
        // the steps remains.
        if (!now.empty() && (seen.empty() || seen.back() != now)) seen.push_back(now);
    };
    for (int frame = 0; frame < 120; frame++) {
        Stage.Frame();
        if (First().View.Clips->GetBool("Boosted")) note(multipliers, First().View.Multiplier->GetText());
        note(totals, Battle().Screen().ManaBar->Text()->GetText());
        EXPECT_TRUE(Stage.IsWithinReach(First().View.Button->Owner())) << "lights let touches through";
    }
    // The total grows card by card: 4, then 4 + 5 = 9.
    EXPECT_THAT(totals, ElementsAre("4", "9"));
    // From 100 to 350 in three equal steps of about 83: 183, 267 and 350, shown with one decimal.
    EXPECT_THAT(multipliers, ElementsAre("x 1.8", "x 2.7", "x 3.5"));
    EXPECT_EQ(First().View.Strength->Number(), 900);
    auto& cards = Battle().Board->Cards();
    ASSERT_EQ(cards.size(), 2u);
    EXPECT_LT(cards[0]->Owner().Position().X, cards[1]->Owner().Position().X);
    // Raise names the first hero only, so the second one stays asleep.
    EXPECT_TRUE(Battle().Hero(Battle().Rules().Heroes()[1]).View.Clips->GetBool("NotActive"));
}

TEST_F(CardTable, ALongFrameTakesNoStepBack) {
    Begin();
    Battle().BattleControls->Lock();
    Battle().Deck->Deal(HandOf({9}), Raise({100, 350}, {0, 900}));
    ASSERT_TRUE(Stage.RunUntil([&] { return bool(Battle().Screen().EffectPanel->Search("CardActivateHeroTrailEffect")); }));
    // One frame of 0.3 seconds, taken while the light is still on its way, covers several steps at
    // once. The multiplier must still end at its last value and not fall back to an earlier step.
    Stage.Frame(0.3);
    Stage.Run(1);
    EXPECT_EQ(First().View.Multiplier->GetText(), "x 3.5");
}

TEST_F(CardTable, AChangedHandStillTellsWhoStrikesAll) {
    Begin();
    // One card of an element is now enough for an area attack, so the first deal is sure to have
    // something to show.
    Game.Configs().globals->ElementCardsForAreaAttack = 1;
    auto strikers = [&] {
        std::vector<BattleHeroId> found;
        for (auto& id : Battle().Rules().Heroes())
            if (Battle().Hero(id).View.AreaAttack->ActiveSelf()) found.push_back(id);
        return found;
    };
    Stage.Tap("DealButton/Button");
    Stage.Run(3);
    auto before = strikers();
    // Without this, two empty lists would pass as equal at the end.
    EXPECT_THAT(before, ::testing::Not(IsEmpty()));
    auto changed = std::make_shared<HandChangedEvent>();
    changed->Hand = Battle().Shown.Hand;
    changed->HeroStrengthsUpdatedEventNew = std::make_shared<HeroStrengthsUpdatedEventNew>();      // nobody has begun to
    changed->HeroStrengthsUpdatedEventNew->BattleState = std::make_shared<BattleState>(Battle().Rules().State());
    Battle().Post(changed);
    Stage.Run(3);
    EXPECT_EQ(strikers(), before);
}

TEST_F(CardTable, ALargeHandLeavesTheHeroesFree) {                         // also on the short display
    Begin();
    Battle().BattleControls->Lock();
    Battle().Deck->Deal(HandOf({2, 2, 2, 2, 2, 2, 2, 2}), Raise({100, 100}, {0, 10}));
    Stage.Run(4);
    float heroes = First().Owner().ToWorld(First().Owner().Rect().Max()).Y;
    for (auto& card : Battle().Board->Cards()) {
        auto corner = card->Owner().Rect().Min;
        EXPECT_GT(card->Owner().ToWorld(corner).Y, heroes - 5);
        // Both lower corners are looked at, since a card may lie tilted and either can be the
        // lower one. The right one is the left one mirrored at the card's middle. An overlap of up
        // to 5 units with the heroes is allowed.
        EXPECT_GT(card->Owner().ToWorld(Platform::Vec2(-corner.X, corner.Y)).Y, heroes - 5);
    }
    auto& hero = First().Owner();
    // A point in the middle of the hero, 5 units above its lower edge, where the cards come
    // nearest. The first hit there must lead to the hero and not to a card.
    auto foot = hero.ToWorld(hero.Rect().Min + Platform::Vec2(hero.Size().X / 2, 5));
    auto hits = Stage.World.The<Platform::Input>().HitsAt(Stage.World.The<Platform::Screen>().PixelsOf(hero.Layer(), foot));
    EXPECT_EQ(Platform::Input::HandlerOf<Platform::IPointerClick>(hits.at(0)).Get(), &hero);
}

TEST_F(CardTable, ANewDrawPutsOutTheLightsOfTheLastOne) {
    Begin();
    Battle().Deck->Deal(HandOf({4, 5}), Raise({100, 200}, {0, 900}));
    // Waits for a moment when both cards lie there and a light is on its way, so that StopDrawing
    // has something to interrupt.
    ASSERT_TRUE(Stage.RunUntil([&] { return Battle().Screen().EffectPanel->Search("CardActivateHeroTrailEffect") && Battle().Board->Cards().size() == 2; }));
    Battle().Deck->StopDrawing();
    Stage.Run(1);
    // The light never arrived, so the strength is the 0 it started from and not 900.
    EXPECT_EQ(First().View.Strength->Number(), 0);
    EXPECT_FALSE(Battle().Screen().EffectPanel->Search("CardActivateHeroTrailEffect"));
}

TEST_F(CardTable, At21ThereIsLightUntilTheTurnGoesOn) {
    Begin();
    auto& clips = Battle().Screen().ManaBar->Owner();
    Battle().Deck->Deal(HandOf({11, 10}), Raise({100, 200}, {0, 900}));
    Stage.Run(2);
    // The same object is asked again after EndSupercharge, so the light has to be switched off
    // rather than destroyed.
    auto light = Battle().Screen().CardField->Search("Got21OverlayEffect");
    ASSERT_TRUE(light);
    EXPECT_TRUE(light->Active());
    EXPECT_EQ(std::ranges::count(Sounds, "TurnResult21"), 1);
    EXPECT_EQ(clips.Search("Text")->Get<Platform::Text>()->GetText(), "21");
    Battle().Board->EndSupercharge();
    Stage.Run(1);
    EXPECT_FALSE(light->Active());
}

TEST_F(CardTable, TheButtonsTellWhatAStandIsWorth) {
    PlayedBattle::Begin();
    // The base class's Begin is used because this has to happen before the battle is entered. With
    // so much health an attack of 1 fells nobody, while one of 100,000,000 still does.
    for (auto& [id, monster] : Game.Configs().monsters) monster->Health *= 1000;
    Enter("dung1");
    Stage.Tap("DealButton/Button");
    ASSERT_TRUE(Stage.RunUntil([&] { return CanTap("StandButton"); }));
    Stage.Run(1);
    struct Case {
        Engine::Hand Hand;
        // Wakes activates all heroes or none; Fells chooses between the two attacks.
        bool Wakes, Fells;
        const char* Stand;
        bool Draws;                                                         // is the green button
    };
    for (auto& [hand, wakes, fells, stand, draws] : {
             // The same 12 is worth another card only while the monsters would survive the strike.
             // A 20 stops the drawing when heroes are awake, but with nobody awake standing is a
             // mere "Pass", and the green button draws even at 20.
             Case{HandOf({7, 5}), true, false, "Strike", true},
             {HandOf({7, 5}), true, true, "Strike", false},
             {HandOf({10, 7}), true, false, "Strike", false},
             {HandOf({11, 9}), true, false, "Strike", false},
             {HandOf({10, 10}), false, false, "Pass", true},
             {HandOf({11, 10}), true, false, "Strike", false},
         }) {
        for (auto* hero : Game.BattleEngine()->HeroObjects()) {
            wakes ? hero->Activate() : hero->Inactivate();
            hero->Base.Attack = fells ? 100'000'000 : 1;
        }
        Battle().Shown.Hand = hand;
        // The state is taken after the heroes and the hand have been changed, so that the preview
        // reckons with this case and not the last one.
        Battle().DamagePreview->Show(std::make_shared<BattleState>(Battle().Rules().State()), {});
        Stage.Frame();
        auto texts = Stage.Texts();
        auto reads = [&](const char* word) { return std::ranges::count(texts, word, &::Stage::ReadText::Text) == 1; };
        EXPECT_TRUE(reads(stand)) << stand;
        // Exactly one of the two words may be on the screen.
        EXPECT_NE(reads("Strike"), reads("Pass"));
        EXPECT_EQ(Battle().Screen().BattleScreen->GetBool("Draws"), draws) << stand << " with " << Battle().Shown.Hand.BestValue();
    }
}

struct First21 : CardTable {
    // The veteran has seen this slide already; taking it out of the list lets it open once more.
    First21() : CardTable("veteran", [](auto& state) { std::erase(state.TutorialsTriggered, "supercharge1"); }) {}
};
TEST_F(First21, IsExplainedUnlessSomethingElseIs) {
    Begin();
    auto& tutorial = *Meta().TutorialClient;
    ASSERT_TRUE(tutorial.OpenSlide(TutorialSlideDataId("RuneUI")));
    // The same 21 is dealt twice. The first time RuneUI is open and must stay; the second time
    // nothing is, so supercharge1 appears. The first deal must not have used up the explanation.
    for (auto* slide : {"RuneUI", "supercharge1"}) {
        Battle().Deck->Deal(HandOf({11, 10}), std::make_shared<HeroStrengthsUpdatedEventNew>());
        Stage.Run(3);
        EXPECT_EQ(tutorial.CurrentTutorialSlideId(), TutorialSlideDataId(slide));
        // The second tap falls where the button was. If it went through to the table, it would
        // make a move and the deal button would be gone.
        Stage.TapTwice(Stage.At("Tutorials/OKButton"), 0.5);
        Stage.Run(0.5);
        EXPECT_TRUE(CanTap("DealButton/Button")) << "the second tap was a move";
    }
}

// An ace that would carry the hand beyond 21 turns into a one.
TEST_F(CardTable, AnAceShowsWhatItCounts) {
    Begin();
    auto values = [&] {
        std::vector<std::string> shown;
        for (auto& card : Battle().Board->Cards()) shown.push_back(card->View.Value->GetText());
        return shown;
    };
    Battle().Deck->Deal(HandOf({11, 5}), Raise({100, 100}, {0, 10}));
    Stage.Run(1);
    EXPECT_THAT(values(), ElementsAre("A", "5"));
    auto more = HandOf({11, 5, 9});
    // Hit takes the whole new hand and not just the added card. 11 + 5 + 9 would be 25, so the ace
    // already on the table changes its label and the hand counts 15.
    Battle().Deck->Hit(more, Raise({100, 100}, {10, 10}), {});
    Stage.Run(1);
    EXPECT_THAT(values(), ElementsAre("1", "5", "9"));
}

TEST_F(CardTable, PlaysByItselfAtAnySpeed) {
    Begin();
    auto arrows = [&] {
        int lit = 0;
        for (auto& arrow : Battle().Screen().SpeedArrows->Children()) lit += arrow->Active();
        return lit;
    };
    // The button goes round from 3 to 1. The last tap leaves the speed at 3, so the battle below
    // is played fast and the scale of 1 at its end is a real change.
    for (int speed : {2, 3, 1, 2, 3}) {
        Stage.Tap("SpeedButton");
        Stage.Run(0.05);
        EXPECT_EQ(arrows(), speed);
        EXPECT_EQ(Stage.World.Time.Scale, float(speed));
    }
    Stage.Tap("AutoPlay/Button");
    while (Stage.RunUntil([&] { return IsOver() || CanOpenChest(); }, 120) && !IsOver()) TapMove();     // those of the last room wait for a finger
    ASSERT_TRUE(IsOver()) << State();
    EXPECT_EQ(Stage.World.Time.Scale, 1);
    EXPECT_THAT(Stage.Log.Take(), IsEmpty());
}

TEST_F(CardTable, AMoveByHandEndsTheAutomaticPlay) {
    Begin();
    Stage.Tap("AutoPlay/Button");
    Stage.Run(0.1);
    EXPECT_FALSE(CanTap("DealButton/Button")) << "It deals at once.";
    ASSERT_TRUE(Stage.RunUntil([&] { return CanTap("StandButton"); }));
    EXPECT_TRUE(Battle().Shown.AutoPlay);
    Stage.Tap("StandButton");
    Stage.Run(0.1);
    EXPECT_FALSE(Battle().Shown.AutoPlay);
}

TEST_F(CardTable, AMoveByHandIsMeantForTheHandThatWasSeen) {
    Begin("dung5");
    Stage.Tap("AutoPlay/Button");
    auto& input = Stage.World.The<Platform::Input>();
    // Press and release are given separately below, so the place is worked out beforehand and the
    // finger stays there even while the button is away.
    auto place = Platform::Onlooker(Stage.World).MiddleOf(Stage.At("HitButton"));
    // A reference, so the checks below read the hand as it is after the next card.
    auto& hand = Battle().Shown.Hand;
    // Automatic play has to be about to draw, and the button at rest, so that the hand changes
    // under a finger that is already down.
    ASSERT_TRUE(Stage.RunUntil([&] { return CanTap("HitButton") && DrawsByItself(hand) && input.IsAtRest(place); }, 30));
    input.Press(place);
    Stage.Frame();
    ASSERT_TRUE(Stage.RunUntil([&] { return !CanTap("HitButton"); }));      // it draws
    ASSERT_TRUE(Stage.RunUntil([&] { return CanTap("HitButton"); }));
    ASSERT_GT(hand.BestValue(), 11) << "another card could spoil it";
    input.Release(place);
    Stage.Run(0.1);
    // The finger went down for an older hand, so letting go isn't a move and automatic play goes
    // on.
    EXPECT_TRUE(Battle().Shown.AutoPlay);
}

TEST_F(CardTable, AutomaticPlayThatBeginsAnewShowsEachBlow) {
    PlayedBattle::Begin();
    for (auto& [id, monster] : Game.Configs().monsters) monster->Health *= 50;
    Enter("dung1");
    Stage.Tap("AutoPlay/Button");
    // Waits for a hand on which automatic play would stand, so what follows is a blow and not
    // another card.
    ASSERT_TRUE(Stage.RunUntil([&] { return CanTap("StandButton") && !DrawsByItself(Battle().Shown.Hand); }, 30));
    auto health = [&] { return Battle().Monster(Battle().MonsterField->Ids().front()).Bar.Health->Text()->GetText(); };
    auto before = health();
    Battle().BattleControls->DisableAutoPlay();
    Stage.Run(0.6);
    Battle().BattleControls->EnableAutoPlay();
    // More than a second has passed since play was stopped, but the wait begins anew when it is
    // switched on: 0.45 seconds later the health is still the same.
    Stage.Run(0.45);
    EXPECT_EQ(health(), before) << "Nobody has struck yet.";
    EXPECT_TRUE(Stage.RunUntil([&] { return health() != before; }));
}

TEST_F(CardTable, WhatBurnsThePartyInANewRoomIsMarked) {
    Begin("dung5");
    Game.BattleEngine()->HeroObjects().front()->ApplyStatusWithTrait(ActorStatus::Burning, {.Turns = 60, .Value = 900}, {});
    auto isMarked = [&] { return Battle().Shown.RoomIndex == 2 && Battle().PartyBars->Health().SubBars[PartyBars::Loss]->IsVisible(); };
    // Ends on the mark or on the first chance to move in room 2, whichever is first. If the mark
    // never shows, the check below fails at once instead of after the full 60 seconds.
    EXPECT_TRUE(Stage.RunUntil([&] {
        if (Battle().Shown.RoomIndex == 1 && CanMove()) TapMove();
        return isMarked() || (Battle().Shown.RoomIndex == 2 && CanMove());
    }, 60));
    EXPECT_TRUE(isMarked());
}

TEST_F(CardTable, ThePartysLastFifthOfHealthIsMarked) {
    Begin();
    int32_t most = Battle().Rules().State().GetCombinedMaxHealth();
    auto& bar = Battle().PartyBars->Health();
    auto& low = *bar.SubBars[PartyBars::Low];
    Battle().PartyBars->RefreshHealth(most / 2);
    Stage.Run(1);
    EXPECT_FALSE(low.IsVisible());
    // Puts a loss on the bar by hand, so there is something that must be gone once the bar has
    // followed.
    bar.SetSubBarFill(PartyBars::Loss, 0.5f);
    Battle().PartyBars->RefreshHealth(most / 5);
    // Asked before another frame runs: the mark belongs to the new health and doesn't wait for the
    // bar to sink.
    EXPECT_TRUE(low.IsVisible());
    Stage.Run(1);
    // The division is done in whole numbers first, as above. With a most of 1003 the health is 200
    // and the bar stands at 200 / 1003, a little under a fifth.
    EXPECT_FLOAT_EQ(bar.FillAmount(), float(most / 5) / float(most));
    EXPECT_FALSE(bar.SubBars[PartyBars::Loss]->IsVisible()) << "The bar has followed.";
}

TEST_F(CardTable, ArenaCountersOnlyRise) {
    Begin();
    auto& counters = *Battle().LootCounters;
    auto& amount = *Stage.At("TopMenu/Progress/Amount").Get<RollingNumber>();
    counters.SetTopMenuStatsVisibilityPvP(true);
    // Progress and the number then shown. A fall from 80 to 78 leaves 80 standing, and 90 moves it
    // again.
    for (auto [progress, shown] : {std::pair(70, 70), {80, 80}, {78, 80}, {90, 90}}) {
        counters.RefreshTopMenuStatsPvPProgress(progress);
        Stage.Run(1);
        EXPECT_EQ(amount.Number(), shown);
    }
}

}
}
