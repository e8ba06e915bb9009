/*
 * Checks single rules of a battle against exact numbers, with monsters, items and traits made up
 * for the purpose. An OwnRoom is filled first and then entered; its run is moved on with Step
 * until the awaited event is in the log. An EnteredBattle is past that point, so its methods can
 * be called directly. Both use the game's config, which tests rewrite before or during a battle,
 * and state is set by posting events and read back through State(). Expected draws depend on the
 * noise and on how it is used.
 */
#include "engine/battle/battle_monster.h"
#include "engine/battle/player_turn.h"
#include "engine/battle/room.h"
#include "engine/config/ability_data.h"
#include "engine/config/chest_data.h"
#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/config/globals.h"
#include "engine/config/monster_data.h"
#include "engine/config/rune_data.h"
#include "engine/messages/battle_actions.h"
#include "engine/messages/battle_events.h"
#include "engine/player/hero.h"
#include "engine/player/player.h"
#include "tests/support/battle_run.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Engine;
using testing::ElementsAre;

// --- draws that the server repeats ---

TEST(BattleRulesTest, SlotsAndCardsAreShuffled) {
    OwnRoom room;
    room.Game.Config().globals->ReshuffleLimit = 1;
    room.Game.Config().cards.clear();
    // Eight cards of the same value and element differ by label alone, so that the two that are
    // dealt can be told apart.
    for (char label = 'A'; label <= 'H'; label++) room.Game.Config().cards.emplace_back(2, 2, Elements::Fire, std::string(1, label));
    for (auto* id : {"m0", "m1", "m2", "m3"}) room.AddMonster(id);
    room.SetRoom({"m0", "m1", "m2", "m3"});
    auto run = room.Enter();
    while (run.All<CardsDealtEvent>().empty()) ASSERT_TRUE(run.Step());
    EXPECT_THAT(run.Battle->AllMonsters(), ElementsAre(BattleMonsterId("bm1"), BattleMonsterId("bm0"), BattleMonsterId("bm2"), BattleMonsterId("bm3")));
    auto& hand = run.All<CardsDealtEvent>()[0]->InitialHand;
    EXPECT_EQ(hand.GetCard(0).Label + hand.GetCard(1).Label, "BG");
}

TEST(BattleRulesTest, CapturesFollowTheMonstersNoise) {
    OwnRoom room;
    auto run = room.Enter();
    auto& battle = *run.Battle;
    auto monster = room.AddMonster("m");
    monster.CaptureLevelRange = {5, 5};
    auto captured = [&](int32_t index, float chance) {
        monster.ChanceToCaptureNew = chance;
        // A capture uses up the room's permission, so it is granted again here. Otherwise the
        // success at index 3 would be refused whatever its chance.
        battle.DungeonRewards->CanCaptureMonster = true;
        return battle.TryCaptureHero(monster, index, room.Seed[Format("bm{0}", index)]);
    };
    // That draw is 36.5471 percent: a chance of 36 lies below it and fails, 37 lies above it and
    // succeeds. It belongs to the index, so asking again with another chance meets the same
    // number.
    EXPECT_FALSE(captured(2, 36));                                          // its draw is 365471 of a million
    auto* hero = captured(2, 37);
    ASSERT_TRUE(hero);
    EXPECT_EQ(hero->Level, 5);
    EXPECT_FALSE(battle.TryCaptureHero(monster, 2, room.Seed["bm2"]));           // one a room
    EXPECT_FALSE(captured(3, 72));
    EXPECT_TRUE(captured(3, 73));
    EXPECT_THAT(battle.DungeonRewards->CaptureIndices(), ElementsAre(2, 3));
}

TEST(BattleRulesTest, TheStrongestStandsInTheMiddle) {
    OwnRoom room;
    // The middle index is size / 2: 1 of three, 2 of four and 2 of five, so an even row has its
    // strongest right of the centre. In the last list two monsters share level 7 and either may
    // stand there.
    for (std::vector<int32_t> levels : {std::vector{9, 1, 2}, {1, 2, 3, 9}, {5, 7, 5, 1, 7}}) {
        std::vector<std::string> ids;
        for (int32_t level : levels) room.AddMonster(ids.emplace_back(Format("m{0}", ids.size())), level);
        room.SetRoom(ids);
        auto run = room.Enter();
        while (run.All<RoomEnteredEvent>().empty()) ASSERT_TRUE(run.Step());
        EXPECT_EQ(run.Battle->GetMonsterData(run.Battle->AllMonsters().at(levels.size() / 2)).Level, *std::ranges::max_element(levels));
    }
}

TEST(BattleRulesTest, ChestsHoldAboutTheDungeonsGold) {
    OwnRoom room;
    auto run = room.Enter();
    LootChanceData onlyChests;
    // With a chest chance of 100, and no chance of a capture below, each reward has to be a chest.
    // That leaves the amount of gold to the noise.
    onlyChests.Chest = 100;
    room.Game.Config().lootChances.Set(LootChanceDataId("3Star"), onlyChests);
    room.Game.Config().dungeons.At(DungeonId("dung1")).BattleChestGoldReward = 100;
    auto monster = room.AddMonster("m");
    monster.Stars = 3;
    monster.ChanceToCaptureNew = 0;
    int32_t total = 0;
    for (int32_t i = 0; i < 50; i++) {
        auto [type, rewards] = run.Battle->AddReward(monster, room.Seed[i]);
        ASSERT_EQ(type, RewardType::Chest);
        ASSERT_GE(rewards->TotalGold(), 90);
        ASSERT_LE(rewards->TotalGold(), 110);
        total += rewards->TotalGold();
    }
    // AddReward also books each chest into the dungeon's rewards, so the sum would show one booked
    // twice or left out.
    EXPECT_EQ(run.Battle->DungeonRewards->TotalGold(), total);
}

// --- the party ---

TEST(BattleRulesTest, HealthAndShieldOfTheParty) {
    EnteredBattle entered({"FireImp0"});
    auto& battle = entered.Battle;
    auto& hero = battle.Heroes()[0];
    int32_t full = battle.State().GetCombinedMaxHealth();
    entered.SetHealth(full - 10);
    auto healed = battle.HealHero(hero, 30, false, false);
    EXPECT_EQ(healed->Amount, 30);
    EXPECT_EQ(healed->ActualAmount, 10);
    EXPECT_EQ(battle.State().GetCombinedHealth(), full);
    EXPECT_EQ(battle.HealHero(hero, -5, false, false)->Amount, 0);
    battle.ReduceHealth(full + 1);
    EXPECT_EQ(battle.State().GetCombinedHealth(), 0);

    entered.SetShield(20);
    // ApplyPlayerShield works out the result without posting it. Although 20 of these 50 are
    // absorbed, the shield still stands at 20, which is why the next call, with 15, leaves 5. A
    // caller has to post ShieldChanged to make it count.
    EXPECT_EQ(battle.ApplyPlayerShield(50).Damage, 30);
    auto absorbed = battle.ApplyPlayerShield(15);
    EXPECT_EQ(absorbed.Damage, 0);
    EXPECT_EQ(absorbed.ShieldChanged->Shield, 5);
    EXPECT_TRUE(battle.UpdateShields(typeid(OpponentTurnEvent)).empty());
    battle.Events.SilentPost(std::make_shared<BattleStateSetValueEvent>("TurnIndex", 3));
    // By turn 3 the shield has run out. UpdateShields, unlike ApplyPlayerShield, puts its change
    // into effect itself, so the blow below finds no shield to change.
    EXPECT_EQ(battle.UpdateShields(typeid(OpponentTurnEvent)).size(), 1u);
    EXPECT_EQ(battle.ApplyPlayerShield(50).ShieldChanged, nullptr);
}

TEST(BattleRulesTest, StatusesLastInTurnsOfThePlayer) {
    EnteredBattle entered({"FireImp0"});
    auto& battle = entered.Battle;
    auto& hero = battle.Heroes()[1];
    battle.Events.SilentPost(std::make_shared<BattleStateSetValueEvent>("TurnIndex", 7));
    // Taken before the statuses are added, since UpdateHeroStatuses finds changes by comparing
    // this copy with the live state.
    auto before = battle.State();
    for (auto status : {ActorStatus::Poisoned, ActorStatus::AtkBoosted})
        battle.Events.SilentPost(std::make_shared<BattleStateAddActorStatusEvent>(hero, status, StatusEntry{25, 5, 10}, 7));
    // The entry holds value, first turn and end, and the end isn't included. At turn 7 an end of
    // 10 leaves the indices 7, 8 and 9, which come to two turns because the index counts the
    // opponent's turns too.
    EXPECT_EQ(battle.GetStatusLeft(hero, ActorStatus::Poisoned).TurnsLeft, 2);
    EXPECT_EQ(battle.GetMaxStatusLeft(ActorStatus::AtkBoosted).TurnsLeft, 2);
    EXPECT_EQ(battle.GetMaxStatusLeft(ActorStatus::AtkBoosted).Value, 25);
    EXPECT_EQ(battle.GetMaxStatusLeft(ActorStatus::Poisoned).TurnsLeft, 1); // it has struck already in this turn
    EXPECT_EQ(battle.GetMaxStatusLeft(ActorStatus::Frozen).TurnsLeft, 0);

    auto changes = battle.UpdateHeroStatuses(before, Hand(), typeid(PlayerTurnEvent));
    ASSERT_EQ(changes.size(), 1u);
    EXPECT_EQ(changes[0]->HeroId, hero);
    EXPECT_EQ(changes[0]->Added, ActorStatus::Poisoned | ActorStatus::AtkBoosted);
}

TEST(BattleRulesTest, TraitsInflictAndBlockDamage) {
    EnteredBattle entered({"FireImp0"});
    auto& traits = entered.Game.Config().traits;
    traits.At(Traits::GodHunter).TargetTrait = {"Divine"};
    traits.At(Traits::GodHunter).TargetDamageBonus = 50;
    traits.At(Traits::Divine).DefenceBonus = 10;
    traits.At(Traits::Divine).DefenceCounteredWith = {"Ranged"};
    traits.At(Traits::Divine).TraitDefenceBonus = 20;
    traits.At(Traits::Divine).StarDefenseBonus = {40, 5};
    // Each bonus is a percentage that is rounded down by itself. For 3 damage the defences of 10,
    // 20 and 40 percent give 0, 0 and 1, so 1 is blocked, although 70 percent of 3 would be 2.
    // Stars pick from StarDefenseBonus and stay at its last entry beyond the end: 1 star gives 40,
    // 6 stars give 5. A Ranged source, listed as a counter, leaves the plain 10. A hundred million
    // times 50 exceeds 32 bits and must not wrap.
    const struct { int32_t Damage; Traits Source; int32_t Stars, Inflicted, Blocked; } cases[] = {
        {1, Traits::GodHunter, 1, 0, 0}, {3, Traits::GodHunter, 1, 1, 1}, {100, Traits::GodHunter, 1, 50, 70}, {100, Traits::GodHunter, 6, 50, 35},
        {100, Traits::Ranged, 1, 0, 10}, {100'000'000, Traits::GodHunter, 6, 50'000'000, 35'000'000}};
    for (auto& [damage, source, stars, inflicted, blocked] : cases) {
        auto effects = entered.Battle.ApplyTraits(damage, Traits::Divine, source, stars);
        EXPECT_EQ(effects.Inflicted, inflicted) << damage;
        EXPECT_EQ(effects.Blocked, blocked) << damage;
        EXPECT_EQ(effects.Damages.size(), inflicted > 0 ? 1u : 0u);
    }
}

// The health bar knows before whatever a blow meets, unless it is chance.
TEST(BattleRulesTest, AStandTakesWhatIsForetold) {
    EnteredBattle entered({"imp"}, [](OwnRoom& room) { room.AddMonster("imp").Defence = 100; });
    auto& battle = entered.Battle;
    auto& monster = *battle.GetMonster(battle.AllMonsters().at(0));
    // So far below zero that a status worth 30 can't lift a chance above it, as luck would part
    // the blows from the forecast. The health lets the monster outlive a stand, so that no blow is
    // cut short by its death.
    constexpr int32_t never = -1000, health = 1'000'000;
    monster.Base.Dodge = never;
    for (auto* hero : battle.HeroObjects()) hero->Base.CriticalChance = hero->Base.Destroy = never;
    Hand hand({{10, 10, Elements::All, "10"}, {9, 9, Elements::All, "9"}});
    auto stand = [&](const std::string& under) {
        monster.SetHealth(health);
        for (auto* hero : battle.HeroObjects()) hero->Activate();
        // Must be asked before the first blow, which may alter what the forecast reads.
        int32_t foretold = monster.ForecastStand(hand).Damage();
        StandBlows blows;
        for (auto* hero : battle.HeroObjects())
            if (hero->CanMeleeAttack(hand)) hero->MeleeAttack(hand, monster, blows);
        EXPECT_EQ(health - monster.Health(), foretold) << under;
    };
    for (auto status : Enumerate(ActorStatus::All)) {
        monster.AddStatus(status, {.Turns = 4, .Value = 30});
        stand(Format("monster {0}", status));
        monster.RemoveStatus(status);
        for (auto* hero : battle.HeroObjects()) hero->AddStatus(status, {.Turns = 4, .Value = 30}, hand);
        stand(Format("heroes {0}", status));
        for (auto* hero : battle.HeroObjects()) hero->RemoveStatus(status, hand);
    }
    for (auto trait : Enumerate(Traits::All)) {
        // This changes the shared row after the monster has entered, so its traits have to be read
        // from the config again for each stand.
        entered.Game.Config().monsters.At(monster.MonsterDataId)->Traits = trait;
        stand(Format("{0}", trait));
    }
}

TEST(BattleRulesTest, ItemsSayWhyTheyCannotBeUsed) {
    EnteredBattle entered({"FireImp0"});
    auto& battle = entered.Battle;
    auto& hero = battle.Heroes()[0];
    auto use = [&](auto change) {
        ItemData item;
        item.Elements = Elements::All;
        change(item);
        entered.Game.Config().items.Set(ItemDataId("item"), item);
        auto single = battle.CanUseSingleItem(ItemDataId("item"), hero), area = battle.CanUseAreaItem(ItemDataId("item"));
        EXPECT_EQ(single.Allowed, area.Allowed);
        EXPECT_EQ(single.Reason, area.Reason);
        return single;
    };
    EXPECT_EQ(use([](ItemData& item) { item.Elements = Elements::Chaos; }).Reason, ItemUseProhibitedReason::NoElementMatch);
    EXPECT_TRUE(use([](ItemData& item) { item.AtkBoost = 10; }).Allowed);
    auto cure = use([](ItemData& item) { item.ResetStatus = ActorStatus::Burning | ActorStatus::Poisoned; });
    EXPECT_EQ(cure.Reason, ItemUseProhibitedReason::StatusNotSet);
    EXPECT_EQ(cure.MissingStatus, ActorStatus::Poisoned);
    EXPECT_EQ(use([](ItemData& item) { item.HealAmount = 10; }).Reason, ItemUseProhibitedReason::HealthFull);
    entered.SetHealth(1);
    EXPECT_TRUE(use([](ItemData& item) { item.HealAmount = 10; }).Allowed);
}

// Buttons are tapped twice, and what a move names may be gone.
TEST(BattleRulesTest, MovesThatDoNotFitChangeNothing) {
    EnteredBattle entered({"FireImp0"});
    auto& battle = entered.Battle;
    auto& player = entered.Game.Player();
    ItemData potion;
    potion.Id = ItemDataId("potion");
    potion.Elements = Elements::All;
    potion.AtkBoost = potion.Duration = 1;
    entered.Game.Config().items.Set(potion.Id, potion);
    player.GiveItem(potion.Id, 2, {});
    player.EquipItem(potion.Id, 0, 1);
    // Filling in the current room keeps a move from being refused as one for another room, so a
    // refusal here comes from the move's own content or timing.
    auto move = [&](auto action) {
        action.RoomIndex = battle.CurrentRoomIndex;
        battle.Room()->PlayerTurn()->DispatchAction(action);
    };
    const BattleHeroId stranger("bhstranger");
    UseItemAction use;
    use.ItemId = potion.Id;
    use.TargetHeroId = stranger;
    move(use);
    EXPECT_EQ(player.GetItemCount(potion.Id), 2);
    use.TargetHeroId = battle.Heroes()[0];
    for (int tap = 0; tap < 2; tap++) move(use);
    EXPECT_EQ(player.GetItemCount(potion.Id), 1);
    EXPECT_EQ(entered.Game.Requests.Of<Pb::Messages::C2S_ItemUsed>().size(), 1u);

    UseSpecialAbilityAction special;
    special.HeroId = stranger;
    move(special);
    UseComboAbilityAction combo;
    combo.HeroId = stranger;
    move(combo);
    move(HitAction());                                                      // before the deal
    EXPECT_EQ(battle.Room()->PlayerTurn()->Hand.CardCount(), 0);
}

TEST(BattleRulesTest, MonstersAreImmuneAsLongAsAnotherKindStands) {
    OwnRoom room;
    room.AddMonster("guarded").Traits = Traits::Immune;
    room.AddMonster("guard").Traits = Traits::None;
    room.SetRoom({"guarded", "guard"});
    auto run = room.Enter();
    while (run.All<PlayerActionEvent>().empty()) run.Step();
    auto& battle = *run.Battle;
    auto immune = [&] {
        std::vector<std::string> ids;
        for (auto& id : battle.AllMonsters())
            if (HasAny(battle.State().GetActorStatus(id), ActorStatus::Immune)) ids.push_back(battle.GetMonsterData(id).Id.StringValue());
        return ids;
    };
    EXPECT_THAT(immune(), ElementsAre("guarded"));
    for (auto& id : battle.AllMonsters()) {
        if (battle.GetMonsterData(id).Id != MonsterDataId("guard")) continue;
        // An event left at its default values stands for a monster without health. Posting it
        // silently goes past the usual course of a death, so CheckMonsterImmunities has to be
        // called by hand below.
        auto fallen = std::make_shared<MonsterHealthChangeEvent>();
        fallen->MonsterId = id;
        battle.Events.SilentPost(fallen);
    }
    battle.CheckMonsterImmunities();
    EXPECT_THAT(immune(), ElementsAre());
}
