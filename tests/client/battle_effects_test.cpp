/*
 * Checks what a battle shows and plays: damage numbers, flashes, ability casts, status effects,
 * shields and sounds. The fixture enters a dungeon and records the sounds from then on; tests
 * either play moves until something happens or call the effect classes directly. Begin must come
 * first, because the battle client exists only within a battle. Playing on may also end the
 * battle, so checks that follow a settled move ask first whether the client is still there.
 * Several tests finish with the log, which must be empty.
 */
#include "tests/support/played_battle.h"

#include "client/battle/ability_scene.h"
#include "client/battle/battle_hero.h"
#include "client/battle/battle_monster.h"
#include "client/battle/battle_screen_view.h"
#include "client/battle/effect_scripts.h"
#include "client/battle/monster_field.h"
#include "client/battle/skill_sounds.h"
#include "client/visuals/effect_handler.h"
#include "engine/battle/battle_hero.h"
#include "engine/config/ability_data.h"
#include "engine/messages/battle_actions.h"
#include "engine/messages/battle_events.h"

#include <gmock/gmock.h>

namespace Qor::Client {
namespace {

using namespace Engine;
using ::testing::ElementsAre;
using ::testing::IsEmpty;

struct BattleEffects : PlayedBattle {
    // Holds the group alone, or group and variation joined by a slash, as in
    // "SkillImpact/HookSlash".
    std::vector<std::string> Sounds;

    // The listener is added after Enter, so sounds played before that are not in the list.
    void Begin() {
        PlayedBattle::Begin();
        Enter("dung1");
        Stage.World.The<Platform::Audio>().Played.Add(Stage.World.Root, [this](const std::string& group, const Platform::SoundOptions& options) {
            Sounds.push_back(options.Variation.empty() ? group : group + "/" + options.Variation);
        });
    }
    BattleClient& Battle() { return *Hub->BattleClient; }
    Platform::Object& Texts() { return Battle().Screen().FeedbackTexts; }
    std::string TextOf(const Platform::Object& text) { return text.Get<Platform::Text>()->GetText(); }
    // Returns when the player can move again or when the fight is over. ASSERT leaves only this
    // function, so after a failure the calling test still goes on.
    void Settle() { ASSERT_TRUE(Stage.RunUntil([&] { return CanMove() || IsOver(); }, 30)) << State(); }
};

TEST_F(BattleEffects, ABlowIsSeenWhereItLands) {
    Begin();
    // Standing without an activated hero would strike nobody, so the loop below plays until at
    // least one is activated and StandButton can be tapped.
    auto willStrike = [&](const BattleHeroId& id) { return Battle().Hero(id).HasBeenActivated; };
    while (!CanTap("StandButton") || std::ranges::none_of(Battle().Rules().Heroes(), willStrike)) {
        TapMove();
        Settle();
    }
    Stage.Tap("StandButton");
    ASSERT_TRUE(Stage.RunUntil([&] { return Texts().ChildCount() > 0; }, 5));
    // The wait above ends with the first number, and this short run gives the effect at the
    // monster time to appear while the number is still near its place.
    Stage.Run(0.05);
    auto& number = Texts().Child(0);
    EXPECT_THAT(TextOf(number), ::testing::MatchesRegex("[0-9]+( .*)?"));
    // A monster counts as struck if the number is within 60 units of it sideways and it carries an
    // effect. Exactly one monster may fulfil both, which ties the number to its target.
    auto isStruck = [&](const BattleMonsterId& id) {
        bool isBelow = std::abs(number.Position().X - Battle().MonsterField->PlaceOf(id).X) < 60;
        return isBelow && Battle().Monster(id).View.Effects->ChildCount() > 0;
    };
    EXPECT_EQ(std::ranges::count_if(Battle().MonsterField->Ids(), isStruck), 1);
    Settle();
    Stage.Run(1.5);
    if (Hub->BattleClient) EXPECT_EQ(Texts().ChildCount(), 0u);
}

TEST_F(BattleEffects, AWeaponFlashesAsItsMonsterWindsUp) {
    Begin();
    auto& monster = Battle().Monster(Battle().MonsterField->Ids().front());
    monster.Attack();
    EXPECT_TRUE(Stage.RunUntil([&] { return bool(monster.View.Effects->Search("Slash")); }, 1));
}

// Two events arrive in the wrong order for the eye: the later one carries the higher health. With
// a maximum of 1000 they say 250 and then 500, and the bar must stay at a quarter both times.
TEST_F(BattleEffects, ABlowThatIsSeenLateGivesNoHealthBack) {
    Begin();
    Battle().BattleControls->Lock();                                        // the fight goes on, and the state is not shown yet
    auto monster = Battle().MonsterField->Ids().front();
    int32_t most = Battle().Rules().State().GetMonsterMaxHealth(monster);
    for (int32_t left : {most / 4, most / 2}) {                             // of two heroes who strike several monsters
        auto blow = std::make_shared<MonsterDamagedEvent>();
        blow->MonsterId = monster;
        blow->NewHealth = left;
        Battle().Start(Battle().Show(blow));
        Stage.Run(1);
        EXPECT_NEAR(Battle().Monster(monster).Health().FillAmount(), 0.25f, 0.01f) << left;
    }
}

TEST_F(BattleEffects, ACastIsAGreatMomentAndThenStrikes) {
    Begin();
    auto& hero = *Game.BattleEngine()->HeroObjects().front();
    // Tokens alone do not settle it: whether the ability can be used is asked with the shown hand,
    // so a move is made before the check.
    hero.AddTokens(1000);
    TapMove();
    Settle();
    ASSERT_TRUE(hero.CanUseSpecialAbility(Battle().Shown.Hand));
    auto cast = std::make_shared<UseSpecialAbilityAction>();
    cast->HeroId = hero.Id;
    Battle().BattleControls->Send(std::move(cast));
    auto& stage = *Battle().Screen().SpecialAbilityEffects;
    // Searches anew at each call, because the name is created only once the cast is shown.
    auto name = [&] { return stage.Search("SkillName"); };
    ASSERT_TRUE(Stage.RunUntil([&] { return bool(name()); }, 5)) << State();
    EXPECT_EQ(TextOf(*name()), hero.Ability.Data->Name());
    // The hero's own ability display gives way during the cast and must be back when the fight has
    // settled.
    EXPECT_FALSE(Battle().Hero(hero.Id).View.Abilities->Shown());
    Settle();
    if (Hub->BattleClient) EXPECT_TRUE(Battle().Hero(hero.Id).View.Abilities->Shown());
    EXPECT_THAT(Sounds, ::testing::Contains("HeroAtkSkill/Long"));
    EXPECT_THAT(Stage.Log.Take(), IsEmpty());
}

TEST_F(BattleEffects, ACastWithoutAnEffectOfItsOwnIsSeen) {
    Begin();
    // The result is kept so that the test can ask after 0.2 seconds whether the cast is still
    // running.
    auto cast = Battle().AbilityScene->Activate({Game.BattleEngine()->Heroes().front()}, "", "Anything");
    Stage.Run(0.2);
    EXPECT_TRUE(cast);
    EXPECT_TRUE(Battle().Screen().SpecialAbilityEffects->Search("SkillName"));
    EXPECT_THAT(Stage.Log.Take(), IsEmpty());
}

TEST_F(BattleEffects, LastAsLongAsTheirStatus) {
    Begin();
    auto& effects = *Hub->EffectHandler;
    auto& hero = Battle().Hero(Battle().Rules().Heroes().front()).Owner();
    auto& place = *hero.Search("Effects");
    // Counts what is both active and shown. Hidden effects thus drop out of the count although
    // ShowEffects can bring them back.
    auto seen = [&] { return std::ranges::count_if(place.Children(), [](auto& effect) { return effect->Active() && effect->Shown(); }); };
    // Two statuses give two effects. The curse is only a passing sight, so after two seconds one
    // is left. Hiding and showing must bring back that one alone, and removing Frozen ends it.
    effects.AddStatusEffect(hero, ActorStatus::Frozen | ActorStatus::Cursed);
    EXPECT_EQ(seen(), 2);
    Stage.Run(2);
    EXPECT_EQ(seen(), 1) << "Only the cold stays.";
    effects.HideEffects(hero);
    EXPECT_EQ(seen(), 0);
    effects.ShowEffects(hero);
    EXPECT_EQ(seen(), 1);
    effects.RemoveStatusEffect(hero, ActorStatus::Frozen);
    EXPECT_EQ(seen(), 0);
    effects.AddStatusEffect(Battle().Monster({}).Owner(), ActorStatus::Frozen);     // the dead show nothing
    EXPECT_THAT(Stage.Log.Take(), IsEmpty());
}

TEST_F(BattleEffects, NumbersLiftThoseThatTheyWouldCover) {
    Begin();
    auto& hero = Battle().Hero(Battle().Rules().Heroes().front()).Owner();
    FeedbackOptions options;
    options.Parent = &Texts();
    // The numbers appear with no time between them and at the same place, so each new one must
    // push up those before it. The first ends highest, with more than 20 units to the next.
    for (auto* text : {"1", "2", "3"}) Hub->EffectHandler->InstantiateFeedback(hero, FeedbackMessage::Damage, text, options);
    std::vector<float> heights;
    for (auto& text : Texts().Children()) heights.push_back(text->Position().Y);
    ASSERT_EQ(heights.size(), 3u);
    EXPECT_GT(heights[0], heights[1] + 20);
    EXPECT_GT(heights[1], heights[2] + 20);
}

TEST_F(BattleEffects, NumbersMayFly) {
    Begin();
    auto& hero = Battle().Hero(Battle().Rules().Heroes().front()).Owner();
    // Makes one number with the given movement and returns how far it travels in 0.4 seconds. The
    // newest is the last child, so numbers left from earlier calls do not disturb the measurement.
    auto way = [&](EffectMovement movement) {
        FeedbackOptions options;
        options.Parent = &Texts();
        options.Offset = {0, 60};
        options.Movement = movement;
        Hub->EffectHandler->InstantiateFeedback(hero, FeedbackMessage::Damage, "12", options);
        auto& text = Texts().Child(Texts().ChildCount() - 1);
        auto from = text.Position();
        Stage.Run(0.4);
        return text.Position() - from;
    };
    EXPECT_EQ(way(EffectMovement::Static).XY().Length(), 0);
    EXPECT_GT(way(EffectMovement::Vertical).Y, 10);
    // The direction is random, so only the distance can be checked.
    EXPECT_GT(way(EffectMovement::Random).XY().Length(), 10);
}

// Their events may be seen when they have gone already.
TEST_F(BattleEffects, TheDeadTakeWhatever) {
    Begin();
    auto id = Battle().MonsterField->Ids().front();
    // The id stays in use after the removal. Looking it up must still give something that takes
    // these calls without a log entry.
    Battle().MonsterField->Remove(id);
    auto& gone = Battle().Monster(id);
    gone.RefreshHealth(10);
    gone.RefreshTurnsUntilAttack(1, 2);
    gone.SetBarShown(false);
    gone.ShowAction("Attack");
    gone.Shield().Animate(1, 0.5f);
    Stage.Run(0.5);
    EXPECT_THAT(Stage.Log.Take(), IsEmpty());
}

TEST_F(BattleEffects, NumbersLeaveTheSpeedButtonFree) {
    Begin();
    auto& monster = Battle().Monster(Battle().MonsterField->Ids().front()).Owner();
    monster.SetAnchoredPosition({230, 0});                                  // at the right edge
    FeedbackOptions options;
    options.Parent = &Texts();
    options.Offset = {0, 60};
    for (auto* text : {"1234", "56789"}) Hub->EffectHandler->InstantiateFeedback(monster, FeedbackMessage::Damage, text, options);
    auto& button = Stage.At("SpeedButton");
    // The left edge of the button in world coordinates, since the positions of the numbers are
    // compared in them.
    float free = button.ToWorld(Platform::Vec3(button.Rect().Min.X, 0, 0)).X;
    // The right end of a number is its middle plus half its natural width: a text 80 wide at X 100
    // reaches to 140, which must be left of the button.
    for (auto& text : Texts().Children())
        EXPECT_LT(text->Position().X + text->Get<Platform::Text>()->Measure(0).Natural / 2, free) << TextOf(*text);
}

// Its light has not arrived when the player stands at once.
TEST_F(BattleEffects, WhoeverStrikesIsAwake) {
    Begin();
    auto& hero = Battle().Hero(Battle().Rules().Heroes().front());
    hero.SetNonActive(true);
    // No time runs after SetNonActive, so the attack itself has to clear NotActive and set HasMana
    // for its duration. A second later HasMana must be off again.
    hero.MeleeAttack();
    EXPECT_FALSE(hero.View.Clips->GetBool("NotActive"));
    EXPECT_TRUE(hero.View.Clips->GetBool("HasMana"));
    Stage.Run(1);
    EXPECT_FALSE(hero.View.Clips->GetBool("HasMana"));
}

TEST_F(BattleEffects, SkillsAreHeard) {
    Begin();
    auto& sounds = *Battle().SkillSounds;
    // Clears the record first, so each expectation sees the sounds of its own skill. Only the id
    // is set, which shows that the id alone selects the sounds.
    auto hear = [&](const char* id) {
        AbilityData ability;
        ability.Id = AbilityDataId(id);
        Sounds.clear();
        sounds.PlaySkillImpactSound(ability);
        return Sounds;
    };
    EXPECT_THAT(hear("sSniperShot4"), ElementsAre("MonsterAtkWeapon", "SkillImpact/SpikedVines"));
    EXPECT_THAT(hear("sBear1"), ElementsAre("MonsterAtkWeapon", "MonsterAtkWeapon", "SkillImpact/HookSlash"));
    EXPECT_FALSE(sounds.LongHealHasEnded()) << "None was heard yet.";
    EXPECT_THAT(hear("sHeal"), ElementsAre("StatusEffect/StatusHealLong", "SkillImpact/SkillHitSelf"));
    EXPECT_FALSE(sounds.LongHealHasEnded());
    Stage.Run(3);
    EXPECT_TRUE(sounds.LongHealHasEnded());
    EXPECT_THAT(Stage.Log.Take(), IsEmpty());
    // Ids are matched with their case: "sheal" is not "sHeal", so it plays nothing and leaves one
    // entry in the log.
    EXPECT_THAT(hear("sheal"), IsEmpty());
    EXPECT_THAT(Stage.Log.Take(), ElementsAre(::testing::HasSubstr("Missing sfx trigger for skill 'sheal'")));
}

TEST_F(BattleEffects, AShieldShowsWhatItLoses) {
    Begin();
    auto& bar = Battle().Monster(Battle().MonsterField->Ids().front()).Shield();
    // Gives what is left and what is being lost. The second is 0 while its image is inactive,
    // whatever fill the image still has.
    auto fills = [&] {
        auto lost = bar.Owner().Search("Lost");
        return std::pair(bar.Owner().Search("Left")->Get<Platform::Image>()->Fill(), lost->Active() ? lost->Get<Platform::Image>()->Fill() : 0);
    };
    EXPECT_FALSE(bar.Owner().Active());
    auto health = [&] { return bar.Owner().Parent()->Search("Frame")->Position(); };
    auto place = health();
    bar.SetFillAmount(0.8f);
    Stage.Run(0.1);
    EXPECT_EQ(health(), place) << "The health stays where it is.";
    EXPECT_EQ(fills(), std::pair(0.8f, 0.0f));
    // What is left jumps to 0.3 at once, while the lost part starts at 0.8 and shrinks. After 0.1
    // seconds it is near 0.6; at that pace it meets 0.3 after about 0.25 seconds, so it is gone
    // after 0.4.
    bar.Animate(0.8f, 0.3f);
    EXPECT_EQ(fills(), std::pair(0.3f, 0.8f));
    Stage.Run(0.1);
    EXPECT_NEAR(fills().second, 0.6f, 0.05f);
    Stage.Run(0.3);
    EXPECT_EQ(fills(), std::pair(0.3f, 0.0f));
    // A preview changes the picture only: hiding it must bring back the 0.3 from before.
    bar.Preview(0.1f, 0.3f);
    EXPECT_EQ(fills(), std::pair(0.1f, 0.3f));
    bar.HidePreview();
    EXPECT_EQ(fills(), std::pair(0.3f, 0.0f));
    bar.Animate(0.3f, 0);
    Stage.Run(0.3);
    EXPECT_FALSE(bar.Owner().Active()) << "Nobody sees a broken shield.";
}

TEST_F(BattleEffects, AnArcherSendsThreeArrowsSideBySide) {
    Begin();
    auto& effects = *Battle().Screen().EffectPanel;
    auto& volley = Stage.World.The<Platform::Content>().Make("Effects/AttackEffects/RangedAttackEffect", effects);
    auto aim = Battle().MonsterField->PlaceOf(Battle().MonsterField->Ids().front());
    volley.Get<rangedAttackArrowScript>()->StartArrowSequence(aim);
    std::vector<float> landed;
    // Looks at the arrows while time runs and notes the offset from the aim once an arrow is no
    // longer shown. Each offset is noted once, so two arrows that land at the same X would count
    // as one and the number three would not be reached. The order of landing is kept: left,
    // middle, right.
    Stage.RunUntil([&] {
        for (auto& arrow : volley.Children())
            if (!arrow->Shown() && std::ranges::count(landed, arrow->Position().X - aim.X) == 0) landed.push_back(arrow->Position().X - aim.X);
        return landed.size() == 3;
    }, 0.7);
    ASSERT_EQ(landed.size(), 3u);
    EXPECT_LT(landed[0], -10);
    EXPECT_NEAR(landed[1], 0, 1);
    EXPECT_GT(landed[2], 10);
}

TEST_F(BattleEffects, ManyHitsLightTheDisplayOnce) {
    Begin();
    auto& overlays = *Battle().Screen().SpecialAbilityEffects;
    // Hits every hero within the same moment and counts the overlays that were added. The count is
    // taken anew at each call, so leftovers of an earlier strike do not matter.
    auto strike = [&] {
        auto before = overlays.ChildCount();
        for (auto& hero : Battle().Rules().Heroes()) Hub->EffectHandler->InstantiateAbilityHitEffect(Battle().Hero(hero).Owner(), "FireHit");
        return overlays.ChildCount() - before;
    };
    EXPECT_EQ(strike(), 1u);
    Stage.Run(1);
    EXPECT_EQ(strike(), 1u) << "The next hits have their own.";
}

}
}
