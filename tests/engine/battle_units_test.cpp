/*
 * Checks heroes and monsters one call at a time: strength, blows, damage to the party, statuses,
 * and when abilities are ready and what they do. Enter builds a battle that has just begun and
 * strips it of whatever would blur the numbers; a test then puts back the one property it is
 * about. Methods of heroes and monsters change the battle's state through its events, and results
 * are read from the returned event or from State(). Hero() and Monster() work only after Enter.
 */
#include "engine/battle/battle_hero.h"
#include "engine/battle/battle_monster.h"
#include "engine/battle/player_turn.h"
#include "engine/battle/room.h"
#include "engine/config/ability_data.h"
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/hero_data.h"
#include "engine/config/monster_data.h"
#include "engine/messages/battle_events.h"
#include "tests/support/battle_run.h"
#include "tests/support/log_lines.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Engine;
using testing::ElementsAre;
using Terms = StatusTerms;

// The veteran's party against monsters without luck: nothing dodges, strikes harder or has an element.
struct BattleUnitsTest : testing::Test {
    std::unique_ptr<EnteredBattle> Entered;
    // Points into Entered and is valid as long as that isn't replaced by another Enter.
    BattleEngine* Battle = nullptr;

    void Enter(int32_t monsters, const std::function<void(MonsterData&)>& change = {}) {
        std::vector<std::string> ids(size_t(monsters), "plain");
        Entered = std::make_unique<EnteredBattle>(ids, [&](OwnRoom& own) {
            auto& monster = own.AddMonster("plain");
            monster.Health = 100;
            monster.Defence = monster.CriticalChance = monster.DodgeChance = monster.ReflectChance = monster.DestroyChance = monster.LeechChance = 0;
            monster.Traits = Traits::None;
            monster.Ability.clear();
            // Runs last, so a test can override the zeros above, and before the room is entered,
            // so that it counts for the monsters created there.
            if (change) change(monster);
        });
        Battle = &Entered->Battle;
        // Leader skill, effectiveness and traits are blanked after entering, in the rows the
        // battle goes on reading. The leader's row is stored under his skill's id because tests
        // look it up there to fill it again.
        Config().skills.Set(Battle->Setup.LeaderSkill, SkillData());
        for (auto& [attack, effectiveness] : Config().effectivenessDatas) effectiveness = AttackEffectiveness::Neutral;
        for (auto& [trait, row] : Config().traits) row = TraitData();
    }
    BattleHero& Hero(size_t index = 0) { return *Battle->HeroObjects().at(index); }
    // The index follows the shuffled order, which is harmless as the monsters are alike. Fallen
    // ones keep their place.
    BattleMonster& Monster(size_t index = 0) { return *Battle->GetMonster(Battle->AllMonsters().at(index)); }
    QorConfig& Config() { return Entered->Game.Config(); }
};

// --- strength ---

TEST_F(BattleUnitsTest, AStrikeGrowsWithTheHand) {
    EXPECT_EQ(BattleHero::GetManaMultiplier(19), 195);
    EXPECT_EQ(BattleHero::GetManaMultiplier(21), 200);
    Enter(1);
    auto& hero = Hero();
    hero.Activate();
    hero.Base.Attack = 101;
    Config().globals->SuperchargeMultiplier = 2;
    Config().globals->ComboMultipliers = {100, 120};
    Config().globals->ElementMultipliers = {100, 110};
    Battle->Events.Post(hero.AddStatus(ActorStatus::AtkBoosted, {.Turns = 3, .Value = 30}, Hand()));
    Hand hand({{10, 10, hero.HeroData.Elements, "10"}, {11, 1, Elements::None, "A"}}, 1);
    // 101 with a boost of 30 percent is 131.3. The hand of 21 doubles that and the supercharge
    // doubles it again: 525.2, rounded up once at the end to 526. Rounding earlier would give 524
    // or 528.
    EXPECT_EQ(hero.GetPlainMeleeAttackStrength(hand), 526);
    // The second entries apply: 20 percent more for the combo is a little over 105 and counts as
    // 106, 10 percent for the element counts as 53.
    EXPECT_EQ(hero.GetMeleeAttackStrength(hand), 526 + 106 + 53);           // what combos and elements add is added, not multiplied
}

TEST_F(BattleUnitsTest, StatsAreCappedBeforeStatusesCount) {
    Enter(1);
    auto& hero = Hero();
    hero.Base.Dodge = 40;
    Config().globals->DodgeStatMaxValue = 35;
    hero.AddStatus(ActorStatus::DodgeBoosted, {.Turns = 3, .Value = 15}, Hand());
    // 40 is cut to 35 and then raised by 15. With the cap applied last it would stay at 35. The
    // decrease of 60 below stops at 0.
    EXPECT_EQ(hero.Dodge(), 50);
    hero.AddStatus(ActorStatus::DodgeDecreased, {.Turns = 3, .Value = 60}, Hand());
    EXPECT_EQ(hero.Dodge(), 0);
}

// --- blows on monsters ---

TEST_F(BattleUnitsTest, BlowsPassShieldsAndMayDestroy) {
    Enter(4);
    auto shield = Monster(0).ShieldChange();
    // ShieldChange only prepares the event; the shield exists once it has been posted.
    shield->Shield = 30;
    Battle->Events.SilentPost(shield);
    auto shielded = Monster(0).ReceiveBlow({.Strength = 50, .AllowDefence = false});
    EXPECT_EQ(shielded->ShieldedDamage, 30);
    EXPECT_EQ(shielded->BaseDamage, 20);
    EXPECT_EQ(Monster(0).Health(), 80);

    auto critical = Monster(1).ReceiveBlow({.Strength = 7, .CriticalMult = 50, .AllowDefence = false, .ForceCritical = true});
    EXPECT_TRUE(critical->WasCritical);
    // Half as much again on 7 is 10.5, rounded up. The critical blow is forced, so no draw is
    // involved.
    EXPECT_EQ(critical->TotalDamage, 11);

    Battle->DestroyStatDamagePercentagePlayer = 50;
    auto destroying = Monster(2).ReceiveBlow({.Strength = 30, .DestroyChance = 100, .AllowDefence = false});
    // The blow of 30 leaves 70 of 100, and half of what is left is destroyed on top. Half of the
    // full health would be 50.
    EXPECT_EQ(destroying->DestroyInflictedDamage, 35);
    EXPECT_EQ(Monster(2).Health(), 35);

    auto pvpShield = Monster(3).ShieldChange();
    pvpShield->PvpShield = 1;
    Battle->Events.SilentPost(pvpShield);
    EXPECT_EQ(Monster(3).ReceiveBlow({.Strength = 500, .AllowDefence = false})->TotalDamage, 0);     // however hard it was
    EXPECT_EQ(Monster(3).Health(), 100);
    // Protection of 150 percent would turn 50 damage into minus 25, which would heal.
    Monster(0).AddStatus(ActorStatus::Protected, {.Turns = 2, .Value = 150});
    EXPECT_EQ(Monster(0).ReceiveBlow({.Strength = 50, .AllowDefence = false})->TotalDamage, 0);      // never less
}

TEST_F(BattleUnitsTest, NobodyDodgesAnAccurateBlow) {
    Enter(1, [](MonsterData& monster) { monster.DodgeChance = 100; });
    EXPECT_TRUE(Monster().ReceiveBlow({.Strength = 30, .AllowDefence = false})->WasDodged);
    // An accuracy of 100 cancels the dodge chance of 100. The health of 70 shows that only this
    // blow has struck.
    EXPECT_FALSE(Monster().ReceiveBlow({.Strength = 30, .Accuracy = 100, .AllowDefence = false})->WasDodged);
    EXPECT_EQ(Monster().Health(), 70);
}

// --- damage to the party ---

TEST_F(BattleUnitsTest, ThePartySharesWhatItsShieldLetsThrough) {
    Enter(1);
    Entered->SetShield(50);
    auto targets = Battle->Heroes();
    targets.resize(4);
    auto attack = Monster().InflictDamageToHeroes({.Damage = 120, .AllowDodge = false, .AllowDefence = false, .Targets = targets});
    // The shield of 50 is taken off the 120 before the rest is shared, and each share is rounded
    // up by itself. The total of 72 is therefore more than the 70 that came through.
    EXPECT_THAT(attack.Attack->Damages, ElementsAre(18, 18, 18, 18));       // 17.5 each
    EXPECT_EQ(attack.Total, 72);
}

TEST_F(BattleUnitsTest, SmallWoundsAreTornOpen) {
    Enter(1, [](MonsterData& monster) { monster.DestroyChance = 100; });
    Battle->DestroyStatDamagePercentageEnemy = 50;
    Config().globals->DestroyStatMaxValue = 100;
    // What is torn is half of what the wound leaves of 40, a fifth of the party's 200 health: (40
    // - 10) / 2 is 15, (40 - 30) / 2 is 5, and a wound of 40 leaves nothing. The health is set
    // anew for each pass because the attack lowers it.
    for (auto [damage, torn] : {std::pair(10, 15), {30, 5}, {40, 0}}) {
        Entered->SetHealth(200);
        auto attack = Monster().InflictDamageToHeroes({.Damage = damage, .AllowDodge = false, .AllowDefence = false, .Targets = {Hero().Id}});
        EXPECT_THAT(attack.Attack->DestroyDamages, ElementsAre(torn)) << damage;
    }
}

// --- statuses that hurt or heal ---

TEST_F(BattleUnitsTest, PoisonTakesAShareOfWhatIsLeft) {
    Enter(1);
    // A value of 10 takes 10 from 95. A negative one heals and stops at the maximum of 100. The
    // status is removed after each pass, or the stronger one would cover the next.
    for (auto [value, health] : {std::pair(10, 85), {-10, 100}}) {
        Monster().SetHealth(95);
        Monster().AddStatus(ActorStatus::Poisoned, {.Turns = 5, .Value = value});
        Monster().ApplyActiveAbilities();
        EXPECT_EQ(Monster().Health(), health) << value;
        Monster().RemoveStatus(ActorStatus::Poisoned);
    }
}

// --- monsters ---

TEST(BattleMonsterTest, TraitsAddHealthAboveTheMaximum) {
    EnteredBattle entered({"imp"}, [](OwnRoom& own) {
        auto& monster = own.AddMonster("imp");
        monster.Health = 101;
        monster.Traits = Traits::Undead | Traits::Flying;
        monster.Elements = {Elements::Fire, Elements::Water, Elements::Nature};
        // Set before the room is entered, because the health is worked out when the monster is
        // created.
        own.Game.Config().traits.At(Traits::Undead).HealthBonus = 1.5f;
        own.Game.Config().traits.At(Traits::Flying).HealthBonus = 1.2f;
    });
    auto& monster = *entered.Battle.GetMonster(entered.Battle.AllMonsters().at(0));
    // The bonuses multiply: 101 times 1.5 times 1.2 is 181.8, rounded up. The maximum stays at
    // 101, so a monster can have more health than its maximum.
    EXPECT_EQ(monster.Health(), 182);
    EXPECT_EQ(monster.State().GetMonsterMaxHealth(monster.Id), 101);
    // Three elements divide the 101 into thirds, with borders at 67.3 and 33.7. 68 lies above the
    // first border and 67 below it, and likewise 34 and 33 at the second.
    for (auto [health, element] : {std::pair(68, Elements::Fire), {67, Elements::Water}, {34, Elements::Water}, {33, Elements::Nature}})
        EXPECT_EQ(monster.MonsterData->GetElementsForHealth(health, 101), element) << health;
}

TEST_F(BattleUnitsTest, AMonsterAttacksWhenItHasCountedDown) {
    LogLines log;
    Enter(1, [](MonsterData& monster) { monster.TurnDelay = 3, monster.Ability = {AbilityDataId("nobody knows it")}; });
    struct Case {
        ActorStatus Status;
        int32_t Before, After;
        bool Attacks;
    };
    // From 2 the count drops to 1 without an attack; from 1 it runs out, the monster attacks and
    // starts again at its delay of 3. An enraged monster stays at 1 and so attacks each turn. A
    // frozen one doesn't count down at all. Enraged is removed first in each pass so that it can't
    // break through the freezing.
    for (auto [status, before, after, attacks] : {Case{ActorStatus::None, 2, 1, false},
                                                  {ActorStatus::None, 1, 3, true},
                                                  {ActorStatus::Enraged, 1, 1, true},
                                                  {ActorStatus::Frozen, 1, 1, false}}) {
        Monster().RemoveStatus(ActorStatus::Enraged);
        if (status != ActorStatus::None) Monster().AddStatus(status, {.Turns = 5});
        Monster().SetTurnsUntilAttack(before);
        auto turn = Monster().PlayTurn(QorNoise("turn"), BattleMonsterId());
        EXPECT_EQ(turn->TurnsUntilAttack, after) << before;
        EXPECT_EQ(turn->MonsterAttackEvent != nullptr, attacks) << before;
    }
}

TEST_F(BattleUnitsTest, MonstersShareAnAbilityAmongItsTargets) {
    Enter(3, [](MonsterData& monster) { monster.PvpComboAbility = AbilityDataId("combo"); });
    Config().playerDefenceDatas.Clear();
    for (auto* hero : Battle->HeroObjects()) hero->Base.Dodge = 0;
    // Stores a row under the id of the monster's combo ability and uses it at once. The member
    // pointer chooses which amount the case is about, and the change comes last so that it can
    // override the defaults.
    auto use = [&](SpellType type, int32_t AbilityData::*amount, int32_t value, const std::function<void(AbilityData&)>& change = {}) {
        AbilityData row;
        row.Id = AbilityDataId("combo");
        row.Type = type;
        row.*amount = value;
        row.DamageType = AbilityDamageType::Absolute;
        row.ShieldType = AbilityShieldType::Absolute;
        row.TargetElements = Elements::All;
        row.StateProb = 100;
        row.StateDuration = 2;
        if (change) change(row);
        return Monster().ActivateAbility(Config().abilities.Set(row.Id, row));
    };
    auto shields = use(SpellType::DefensiveArea, &AbilityData::ShieldMax, 100);
    ASSERT_EQ(shields->MonsterShieldChangedEvents.size(), 3u);
    // A third of 100, rounded up.
    EXPECT_EQ(shields->MonsterShieldChangedEvents[2]->Shield, 34);

    use(SpellType::DefensiveArea, &AbilityData::DamageMax, 5000);           // never kills its own side
    EXPECT_EQ(Monster(1).Health(), 1);

    Entered->SetHealth(2000);
    auto tenth = use(SpellType::OffensiveArea, &AbilityData::DamageMax, 10,
                     [](AbilityData& row) { row.DamageType = AbilityDamageType::PctHealth; });
    // Ten percent of the party's 2000 is 200 for all together, divided by the number of heroes.
    EXPECT_THAT(tenth->HeroesDamagedEvent->Damages, testing::Each(200 / int32_t(Battle->Heroes().size())));

    Config().globals->PvpDefendingPartySkillDamageMultiplier = 0.5f;
    std::vector<BattleMonsterId> partners{Monster().Id};
    for (auto [damage, scaled] : {std::pair(7, 4), {5, 2}}) {               // halves go to the even neighbour
        // Called for storing the row; the result that counts is that of the next call, which names
        // partners and is scaled by 0.5. 7 gives 3.5 and becomes 4, 5 gives 2.5 and becomes 2.
        use(SpellType::OffensiveSingle, &AbilityData::DamageMax, damage);
        auto combo = Monster().ActivateAbility(Config().abilities.At(AbilityDataId("combo")), &partners);
        EXPECT_THAT(combo->HeroesDamagedEvent->Damages, ElementsAre(scaled));
    }
}

TEST_F(BattleUnitsTest, AHealNeitherWeakensNorWakesTheDead) {
    Enter(1);
    Monster().SetHealth(150);
    // Limiting the sum to the maximum of 100 alone would take 50 from a monster that has more.
    EXPECT_EQ(Monster().HealthAfter(30), 150);
    Monster().SetHealth(90);
    EXPECT_EQ(Monster().HealthAfter(30), 100);
    Monster().SetHealth(0);
    AbilityData row;
    // A transfer takes health from a hero and gives it to the monster. Used at death, it must
    // still strike, but what it gives must not bring the monster back.
    row.Type = SpellType::TransferringSingle;
    row.TargetElements = Elements::All;
    row.DamageType = AbilityDamageType::Absolute;
    row.DamageMax = 500;
    row.MonsterFlags = MonsterAbilityFlags::ActivateAtDeath;
    auto last = Monster().ActivateAbility(row);
    ASSERT_TRUE(last);
    EXPECT_TRUE(last->HeroesDamagedEvent);
    EXPECT_FALSE(Monster().IsAlive());
}

TEST_F(BattleUnitsTest, AStatusIsWorthTheSameWhoeverGivesIt) {
    Enter(1);
    AbilityData row;
    row.Id = AbilityDataId("gift");
    // Each status takes its worth from a field of its own: Healing from StateHeal, Protected from
    // Barrier, AtkDecreased from AtkMod, whose minus sign is dropped. The ability serves both
    // sides, so friend and foe receive all three.
    row.StateAdd = ActorStatus::Healing | ActorStatus::Protected | ActorStatus::AtkDecreased;
    row.StateProb = 100;
    row.StateDuration = 4;
    row.StateHeal = 30;
    row.Barrier = 40;
    row.AtkMod = -50;
    row.Type = SpellType::OffDefArea;
    row.TargetElements = Elements::All;
    Hero().Ability = {row.Id, &Config().abilities.Set(row.Id, row), 1, 0, 0, 0, 0};
    auto expectGiven = [&](const BattleActorId& actor) {
        auto worth = [&](ActorStatus status) { return Battle->State().GetActorStatusValue(actor, status); };
        EXPECT_EQ(worth(ActorStatus::Healing), 30);
        EXPECT_EQ(worth(ActorStatus::Protected), 40);
        EXPECT_EQ(worth(ActorStatus::AtkDecreased), 50);
    };
    Monster().ActivateAbility(row);
    expectGiven(Hero(1).Id);
    expectGiven(Monster().Id);
    // Without clearing both, the second half would find the values left over from the first.
    Hero(1).ResetStatuses(Hand());
    Monster().RemoveStatus(row.StateAdd);
    Hero().UseSingleSpecialAbility(Battle->Room()->PlayerTurn()->Hand, {.Monsters = {&Monster()}, .SecondaryHeroes = {&Hero(1)}}, QorNoise("cast"));
    expectGiven(Hero(1).Id);
    expectGiven(Monster().Id);
}

TEST_F(BattleUnitsTest, ThePartyWardsOffStatuses) {
    Enter(1);
    AbilityData row;
    row.Type = SpellType::OffensiveArea;
    row.TargetElements = Elements::All;
    row.StateAdd = ActorStatus::Stunned;
    row.StateProb = 100;
    row.StateDuration = 2;
    row.SecondaryCondition = SpellCondition::YesStateOnEnemy;               // nobody has one yet
    // The unmet condition holds back the statuses but not the ability, which still returns an
    // event.
    EXPECT_TRUE(Monster().ActivateAbility(row)->HeroStatusChangeEvents.empty());
    row.SecondaryCondition = SpellCondition::None;
    EXPECT_EQ(Monster().ActivateAbility(row)->HeroStatusChangeEvents.size(), Battle->Heroes().size());
    Config().skills.At(Battle->Setup.LeaderSkill).BlockEnemyStates = ActorStatus::Stunned;
    // With its one status warded off the ability has no effect left, and null says so.
    EXPECT_EQ(Monster().ActivateAbility(row), nullptr);                     // it would do nothing else
}

// --- readiness and resistance ---

TEST_F(BattleUnitsTest, AnAbilitySaysWhatHoldsItBack) {
    using enum AbilityUseState;
    Enter(1);
    auto& hero = Hero();
    AbilityData row;
    row.Id = AbilityDataId("aces");
    row.Ace = Elements::Fire;
    Config().abilities.Set(row.Id, row);
    // Costs 10 tokens more than the hero has, so the lack is made up by the 10 given below.
    hero.Ability = {row.Id, Config().abilities.Find(row.Id), 1, Battle->State().GetHeroTokenCount(hero.Id) + 10};
    const Card ten(10, 10, Elements::None, "10"), ace(11, 1, Elements::None, "A");
    const Hand empty, open({ten, ten}), full({ten, ace});

    hero.AddStatus(ActorStatus::Stunned, {.Turns = 2}, empty);
    EXPECT_EQ(hero.GetSpecialAbilityUseState(open), NotEnoughTokens);
    Battle->AddHeroToken(hero.Id, 10);
    // The statuses pile up, as none is removed between the passes. Frozen is thus reported before
    // Stunned, and Cursed before both; the first pass adds nothing and finds the stun from above.
    for (auto [status, state] : {std::pair(ActorStatus::None, Stunned), {ActorStatus::Frozen, Frozen}, {ActorStatus::Cursed, Cursed}}) {
        hero.AddStatus(status, {.Turns = 2}, empty);
        EXPECT_EQ(hero.GetSpecialAbilityUseState(open), state);
    }
    hero.ResetStatuses(empty);
    EXPECT_EQ(hero.GetSpecialAbilityUseState(open), ReadyToUse);
    EXPECT_TRUE(hero.CanUseSpecialAbility(open));
    EXPECT_FALSE(hero.CanUseSpecialAbility(full));                          // 22 would end nothing
    // The key is the hero's id and the ability's, joined by a hyphen. From here on each check adds
    // a stronger reason to the one before: a hand of 21 or an empty one outranks the use this
    // turn, a finished room outranks that too, and a missing ability comes before everything.
    Battle->Room()->PlayerTurn()->HeroAbilitiesUsed = {hero.Id.StringValue() + "-aces"};
    EXPECT_EQ(hero.GetSpecialAbilityUseState(open), AlreadyUsedThisTurn);
    EXPECT_EQ(hero.GetSpecialAbilityUseState(full), Already21);
    EXPECT_EQ(hero.GetSpecialAbilityUseState(empty), CannotManipulateCardsBeforeDeal);
    auto killed = std::make_shared<MonsterHealthChangeEvent>();
    killed->MonsterId = Monster().Id;
    Battle->Events.SilentPost(killed);
    EXPECT_EQ(hero.GetSpecialAbilityUseState(open), RoomFinished);
    hero.Ability.Id = AbilityDataId("None");
    EXPECT_EQ(hero.GetSpecialAbilityUseState(open), NotAvailable);
}

TEST_F(BattleUnitsTest, WhoeverIsReadyFillsAPlaceInACombo) {
    using enum AbilityUseState;
    Enter(1);
    AbilityData row = *Hero().Ability.Data;
    row.Id = AbilityDataId("together");
    // Two places: the first can be filled by hero 1 or hero 2, the second by hero 0 alone.
    row.ComboHeroes = {Hero(1).HeroData.Id, Hero(2).HeroData.Id};
    row.ComboHeroes2 = {Hero().HeroData.Id};
    Config().abilities.Set(row.Id, row);
    // A cost of 0 counts as charged, and 1000 is more than the hero has.
    auto charge = [&](size_t hero, bool isCharged) { Hero(hero).ComboAbility = {row.Id, Config().abilities.Find(row.Id), 1, isCharged ? 0 : 1000}; };
    const Hand hand({{10, 10, Elements::None, "10"}});
    auto state = [&] { return Hero().GetComboAbilityUseState(hand); };

    for (size_t hero : {0, 1, 2}) charge(hero, false);
    EXPECT_EQ(state(), NotEnoughTokens);
    charge(0, true);
    EXPECT_EQ(state(), NotAllHeroesReady);
    charge(2, true);
    EXPECT_EQ(state(), ReadyToUse);
    Hero(2).AddStatus(ActorStatus::Frozen, {.Turns = 2}, hand);
    EXPECT_EQ(state(), NotAllHeroesReady);                                  // the other one isn't frozen, but has no tokens
    Hero(1).AddStatus(ActorStatus::Frozen, {.Turns = 2}, hand);
    // Frozen is the answer once it holds for each candidate of a place. As long as one of them is
    // merely short of tokens, the place counts as not ready.
    EXPECT_EQ(state(), Frozen);
    for (size_t hero : {1, 2}) Hero(hero).ResetStatuses(hand);
    // The result follows the places and not the caster: hero 2 fills the first, the caster the
    // second.
    EXPECT_THAT(Hero().UseComboAbility(hand, {.Monsters = {&Monster()}}, QorNoise("cast")), ElementsAre(Hero(2).Id, Hero().Id));
    Battle->Room()->PlayerTurn()->HeroAbilitiesUsed = {Hero(2).GetComboAbilityStringIdentifier()};
    EXPECT_EQ(state(), NotAllHeroesReady);
    // Changes the row in the config, which the abilities point to, so it applies without charging
    // again.
    Config().abilities.At(row.Id).ComboHeroes = {HeroDataId("nobody")};
    EXPECT_EQ(state(), NotAllHeroesAvailable);
}

TEST_F(BattleUnitsTest, TraitsAndTheLeaderKeepStatusesOff) {
    Enter(1);
    auto& hero = Hero();
    ASSERT_NE(hero.HeroData.Traits, Traits::None);
    Config().traits.At(First(hero.HeroData.Traits)).BlockStates = ActorStatus::Poisoned;
    auto& leader = Config().skills.At(Battle->Setup.LeaderSkill);
    leader.BlockStates = ActorStatus::Stunned;
    // The trait keeps poison off for certain, the leader's ward needs its chance. With none set
    // the stun gets through; at 100 both are stopped, and null stands for no change.
    auto apply = [&] { return hero.ApplyStatusWithTrait(ActorStatus::Poisoned | ActorStatus::Stunned, {.Turns = 2}, Hand()); };
    EXPECT_EQ(apply()->Added, ActorStatus::Stunned);
    leader.BlockChance = 100;
    EXPECT_EQ(apply(), nullptr);
    // AddStatus skips these wards, so whoever wants them respected has to call
    // ApplyStatusWithTrait.
    EXPECT_EQ(hero.AddStatus(ActorStatus::Poisoned, {.Turns = 2}, Hand())->Added, ActorStatus::Poisoned);

    hero.AddStatus(ActorStatus::Suicide, {.Turns = 1}, Hand());             // strikes a turn later than others
    auto state = Battle->State();
    // One turn lasts from the next index to the one after it, and the end isn't included.
    EXPECT_EQ(state.GetActorStatusBeginning(hero.Id, ActorStatus::Suicide), state.GetTurnIndex() + 1);
    EXPECT_EQ(state.GetActorStatusExpiration(hero.Id, ActorStatus::Suicide), state.GetTurnIndex() + 2);
}

// --- abilities of heroes ---

TEST_F(BattleUnitsTest, KillsRechargeAnAbility) {
    Enter(3);
    auto& hero = Hero();
    AbilityData row = *hero.Ability.Data;
    row.Id = AbilityDataId("reaper");
    row.DamageType = AbilityDamageType::Absolute;
    row.RechargeOnKill = 1;
    Config().abilities.Set(row.Id, row);
    hero.Ability = {row.Id, Config().abilities.Find(row.Id), 1, 10, 5000, 0, 0};
    auto cast = [&](std::vector<BattleMonster*> targets) {
        Battle->AddHeroToken(hero.Id, 10);
        hero.UseSingleSpecialAbility(Battle->Room()->PlayerTurn()->Hand, {.Monsters = std::move(targets)}, QorNoise("cast"));
        return Battle->State().GetHeroTokenCount(hero.Id);
    };
    // The cast spends its 10 tokens and gets one back for each of two kills.
    EXPECT_EQ(cast({&Monster(0), &Monster(1)}), 2);
    // The kill that empties the room leaves the hero with 10 tokens, not with one for the kill.
    EXPECT_EQ(cast({&Monster(2)}), 10);                                     // the last one
}

TEST_F(BattleUnitsTest, AnAbilityShieldsThePartyAnew) {
    Enter(1);
    auto& hero = Hero();
    AbilityData row = *hero.Ability.Data;
    row.Id = AbilityDataId("ward");
    LogLines log;
    // The last number of the ability is its shield. 20 replaces the 50 that stood before, though
    // it is less, and is neither added to it nor dropped. An unknown kind leaves the 50 alone.
    for (auto [kind, shield] : {std::pair(AbilityShieldType::Absolute, 20), {AbilityShieldType(9), 50}}) {  // an unknown one gives none
        Entered->SetShield(50);
        row.ShieldType = kind;
        Config().abilities.Set(row.Id, row);
        hero.Ability = {row.Id, Config().abilities.Find(row.Id), 1, 0, 0, 0, 20};
        hero.UseSingleSpecialAbility(Battle->Room()->PlayerTurn()->Hand, {.Monsters = {&Monster()}}, QorNoise("cast"));
        EXPECT_EQ(Battle->State().GetShield(), shield);
    }
}

TEST_F(BattleUnitsTest, StatusesChangeSidesAndTheRulesDataStays) {
    Enter(1);
    auto& hero = Hero();
    AbilityData row = *hero.Ability.Data;
    row.Id = AbilityDataId("exchange");
    row.DamageType = AbilityDamageType::Absolute;
    row.ExtraFlags = SpellFlags::StateTransfer;
    row.StateAdd = ActorStatus::Poisoned;
    row.StateRemove = ActorStatus::Stunned;
    row.StateProb = 100;
    row.StateDuration = 1;
    Config().abilities.Set(row.Id, row);
    hero.Ability = {row.Id, Config().abilities.Find(row.Id), 1, 0, 0, 0, 0};
    Monster().AddStatus(ActorStatus::Poisoned, {.Turns = 3, .Value = 7});
    Hero(1).AddStatus(ActorStatus::Stunned, {.Turns = 2}, Hand());
    auto statusesAfter = [&](BattleHero::Targets targets) {
        hero.UseSingleSpecialAbility(Battle->Room()->PlayerTurn()->Hand, std::move(targets), QorNoise("cast"));
        // Other statuses are masked out, so the pairs compare these two alone.
        auto statusOf = [&](const BattleActorId& actor) { return Battle->State().GetActorStatus(actor) & (ActorStatus::Poisoned | ActorStatus::Stunned); };
        return std::pair(statusOf(Monster().Id), statusOf(Hero(1).Id));
    };
    auto stay = std::pair(ActorStatus::Poisoned, ActorStatus::Stunned), change = std::pair(ActorStatus::Stunned, ActorStatus::Poisoned);
    // An exchange needs somebody on both sides. Casts with one side change nothing, so all three
    // can share the same set-up.
    EXPECT_EQ(statusesAfter({.Monsters = {&Monster()}}), stay);             // with nobody on the other side
    EXPECT_EQ(statusesAfter({.SecondaryHeroes = {&Hero(1)}}), stay);
    EXPECT_EQ(statusesAfter({.Monsters = {&Monster()}, .SecondaryHeroes = {&Hero(1)}}), change);
    auto state = Battle->State();
    EXPECT_EQ(state.GetActorStatusValue(Hero(1).Id, ActorStatus::Poisoned), 7);
    // The poison moves with its own terms, 7 for three turns, and not with the row's duration of
    // 1.
    EXPECT_EQ(state.GetActorStatusExpiration(Hero(1).Id, ActorStatus::Poisoned), state.GetTurnIndex() + 3);
    // Swapping the two statuses must happen on a copy. Written to the shared row, it would turn
    // the next cast around.
    EXPECT_EQ(Config().abilities.At(row.Id).StateAdd, ActorStatus::Poisoned);
    EXPECT_EQ(Config().abilities.At(row.Id).StateRemove, ActorStatus::Stunned);
}
