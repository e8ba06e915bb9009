/*
 * Plays dungeons from the first room to the last event and checks how they end: won, lost, given
 * up, continued for gems or simulated. A BattleRun asks its Player for a move after an event, and
 * a test may replace that function to forfeit, aim or leave at a chosen moment. BetweenSteps runs
 * between the steps without being part of the game. The results are read from the log of events
 * and from the battle itself, so config and set-up have to be changed before Play.
 */
#include "engine/battle/battle_hero.h"
#include "engine/battle/battle_monster.h"
#include "engine/battle/dungeon_rewards.h"
#include "engine/battle/player_turn.h"
#include "engine/battle/room.h"
#include "engine/config/ability_data.h"
#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/config/globals.h"
#include "engine/config/hero_data.h"
#include "engine/config/monster_data.h"
#include "engine/messages/battle_actions.h"
#include "engine/messages/battle_events.h"
#include "engine/messages/game_events.h"
#include "engine/player/hero.h"
#include "engine/rules/heroes/hero_engine.h"
#include "tests/support/battle_run.h"

#include <gtest/gtest.h>

using namespace Qor;
using namespace Qor::Engine;

// --- whole runs ---

TEST(BattleTest, ARunIsPlayedToItsEndByMovesAlone) {
    TestGame game;
    BattleRun run(game, "dung3");
    run.Play();

    EXPECT_EQ(run.All<DungeonEnteredEvent>().size(), 1u);
    EXPECT_EQ(run.All<RoomFinishedEvent>().size(), 3u);
    // Rooms count from 1, and the index has moved past the third and last one.
    EXPECT_EQ(run.Battle->CurrentRoomIndex, 4);
    auto finished = run.All<NormalDungeonFinishedEvent>();
    ASSERT_EQ(finished.size(), 1u);
    EXPECT_EQ(finished[0], run.Events.back());
    EXPECT_TRUE(finished[0]->Won);
    EXPECT_GE(finished[0]->DungeonRewards->Gold, run.Battle->DungeonData.CompletionGoldReward);
}

TEST(BattleTest, AbilitiesAreReadyBeforeTheRunEnds) {
    TestGame game;
    BattleRun run(game, "dung6");
    run.Play();
    EXPECT_TRUE(std::ranges::any_of(run.Battle->HeroObjects(), &BattleHero::HasEnoughTokens));
}

// Reads everything that the battle screen may ask for.
static void AskEverything(const BattleEngine& battle) {
    // Before the first room and its turn there is nothing to ask. The answers are thrown away:
    // what matters is that asking neither throws, nor changes the battle, nor uses up a draw.
    if (!battle.Room() || !battle.Room()->PlayerTurn()) return;
    auto& hand = battle.Room()->PlayerTurn()->Hand;
    battle.AutoTargetMonsterId();
    battle.GetMaxStatusLeft(ActorStatus::Poisoned);
    battle.CanUseAreaItem(ItemDataId("HealSmall"));
    for (auto& id : battle.Heroes()) {
        auto& hero = battle.GetHero(id);
        hero.GetMeleeAttackStrength(hand);
        hero.GetSpecialAbilityUseState(hand);
        hero.GetComboAbilityUseState(hand);
        battle.GetHeroAbilityBuff(id, hand);
        battle.CanUseSingleItem(ItemDataId("EnergySmall"), id);
        battle.LogHeroStatus(id);
    }
    for (auto& id : battle.LiveMonsters()) {
        battle.WillMonsterDoAbilityOnNextTurn(id);
        battle.GetMonsterAbilityBuff(id);
        battle.GetMonster(id)->AreaStrength();
        battle.LogMonsterStatus(id);
    }
    battle.DumpState();
}

TEST(BattleTest, TheSameSeedGivesTheSameEventsWhateverIsAsked) {
    auto play = [](int32_t number, bool asks) {
        TestGame game;
        // The battle's noise and the player's are both fixed by the number. If one were left
        // alone, two runs with the same number could differ.
        BattleRun run(game, "dung4", [&](BattleSetup& setup) { setup.Noise = setup.PlayerNoise = QorNoise("p1")["dung4"][number]; });
        if (asks) run.BetweenSteps = [&] { AskEverything(*run.Battle); };
        run.Play();
        run.Events.pop_back();                                              // names the run, and captured heroes, afresh
        return run.Log();
    };
    auto log = play(7, false);
    EXPECT_EQ(log, play(7, false));
    EXPECT_EQ(log, play(7, true));
    EXPECT_NE(log, play(8, false));
}

TEST(BattleTest, HeroesWithoutAnAbilityThatTheGameKnowsFightOn) {
    TestGame game;
    // Covers both ways to lack an ability: an empty list, and an id for which the config has no
    // row. Asking everything between the steps also sends the screen's queries through these
    // heroes.
    for (auto& [id, kind] : game.Config().heroes) kind.Abilities.clear(), kind.ComboAbilities = {AbilityDataId("forgotten")};
    BattleRun run(game, "dung3");
    run.BetweenSteps = [&] { AskEverything(*run.Battle); };
    run.Play();
    EXPECT_FALSE(run.All<NormalDungeonFinishedEvent>().empty());
}

TEST(BattleTest, ALostRoomEndsTheRun) {
    TestGame game;
    for (auto& [id, monster] : game.Config().monsters) monster->AreaStrength *= 1000;
    BattleRun run(game, "dung3");
    run.Player = [](const BattleEngine& battle, const GameEvent& event) -> std::shared_ptr<BattleAction> {
        auto* asked = dynamic_cast<const PlayerActionEvent*>(&event);
        // When neither a deal nor a hit is possible, the party has fallen and is being asked
        // whether it goes on. Other events leave the pointer null, so it has to be tested first.
        if (asked && !asked->CanDeal && !asked->CanHit) return std::make_shared<ForfeitAction>();
        return Client::NextMove(battle, event);
    };
    run.Play();
    auto finished = run.All<NormalDungeonFinishedEvent>();
    ASSERT_EQ(finished.size(), 1u);
    EXPECT_FALSE(finished[0]->Won);
    EXPECT_LT(run.All<RoomFinishedEvent>().size(), 3u);
    EXPECT_LT(finished[0]->DungeonRewards->Gold, run.Battle->DungeonData.CompletionGoldReward);
}

TEST(BattleTest, WhoeverGivesUpEntersNoOtherRoomThoughTheLastMonsterBurnsToDeath) {
    OwnRoom own;
    own.AddMonster("burning");
    auto id = own.SetRoom({"burning"}).Id;
    // The same room twice, so that there is a second one which could be entered by mistake.
    own.Game.Config().dungeons.At(DungeonId("dung1")).Rooms = {id, id};
    auto run = own.Enter();
    run.Player = [](const BattleEngine& battle, const GameEvent& event) -> std::shared_ptr<BattleAction> {
        if (!dynamic_cast<const PlayerActionEvent*>(&event)) return nullptr;
        // The burning is strong enough to kill the monster after the player has left. The room is
        // then cleared in the same stroke in which the run is given up, and giving up has to win.
        battle.GetMonster(battle.LiveMonsters().at(0))->AddStatus(ActorStatus::Burning, {.Turns = 5, .Value = 1'000'000});
        auto leave = std::make_shared<GiveUpDungeonAction>();
        leave->RoomIndex = battle.CurrentRoomIndex;
        return leave;
    };
    run.Play();
    EXPECT_EQ(run.All<RoomEnteredEvent>().size(), 1u);
    auto finished = run.All<NormalDungeonFinishedEvent>().at(0);
    EXPECT_TRUE(finished->GiveUp);
    EXPECT_FALSE(finished->Won);
}

TEST(BattleTest, AFallenPartyGoesOnForGems) {
    TestGame game;
    // Their strength fells the party again after each revival, and their health keeps the room
    // from being won in between.
    for (auto& [id, monster] : game.Config().monsters) monster->AreaStrength *= 1000, monster->Health *= 1000;
    game.Config().globals->DungeonContinueGemCost = {50, 100, 200};
    BattleRun run(game, "dung3");
    int32_t falls = 0;
    run.Player = [&](const BattleEngine& battle, const GameEvent& event) -> std::shared_ptr<BattleAction> {
        auto* asked = dynamic_cast<const PlayerActionEvent*>(&event);
        if (!asked || asked->CanDeal || asked->CanHit) return Client::NextMove(battle, event);
        // Four falls are paid for and the fifth is accepted. The prices are 50, 100 and 200, and
        // from then on the last one is repeated: 550 gems in all.
        if (++falls > 4) return std::make_shared<ForfeitAction>();
        return std::make_shared<ContinueAction>();
    };
    int32_t gems = game.Player().Gems();
    run.Play();

    EXPECT_EQ(gems - game.Player().Gems(), 50 + 100 + 200 + 200);
    EXPECT_EQ(game.Requests.Of<Pb::Messages::C2S_ContinueDungeon>().size(), 4u);
    auto revived = run.All<HeroesRevivedEvent>();
    ASSERT_EQ(revived.size(), 4u);
    // The heals of a revival add up step by step, so the last of them has to show the full health.
    EXPECT_EQ(revived[0]->HeroHealedEvents.back()->CombinedHealth, run.Battle->Events.LiveState.GetCombinedMaxHealth());
    auto finished = run.All<NormalDungeonFinishedEvent>();
    ASSERT_EQ(finished.size(), 1u);
    EXPECT_FALSE(finished[0]->Won);
    EXPECT_EQ(finished[0]->ContinuesUsed, 4);
}

TEST(BattleTest, AFallenPartyHasLostWhereTheServerSellsNoOtherTry) {
    TestGame game;
    for (auto& [id, monster] : game.Config().monsters) monster->AreaStrength *= 1000, monster->Health *= 1000;
    // With an empty price list there is no continue to buy and no last price to repeat.
    game.Config().globals->DungeonContinueGemCost.clear();
    BattleRun run(game, "dung3");
    run.Play();
    EXPECT_FALSE(run.All<NormalDungeonFinishedEvent>().at(0)->Won);
}

TEST(BattleTest, APartyMayFallInItsOwnTurn) {
    EnteredBattle entered({"bomb", "bomb"}, [](OwnRoom& own) {
        AbilityData blast;
        blast.Id = AbilityDataId("blast");
        blast.Type = SpellType::OffensiveArea;
        blast.TargetElements = Elements::All;
        blast.DamageType = AbilityDamageType::Absolute;
        blast.DamageMax = 1'000'000;
        // Whoever kills one bomb sets off a blast that is meant to fell the whole party, while the
        // second bomb still stands. The room is therefore neither cleared nor playable.
        blast.MonsterFlags = MonsterAbilityFlags::ActivateAtDeath;
        own.Game.Config().abilities.Set(blast.Id, blast);
        own.AddMonster("bomb").Ability = {blast.Id};
    });
    auto& hero = *entered.Battle.HeroObjects().at(0);
    // A copy, so that the row which the hero's own ability uses stays as it is.
    AbilityData arrow = *hero.Ability.Data;
    arrow.Id = AbilityDataId("arrow");
    arrow.Type = SpellType::OffensiveSingle;
    arrow.DamageType = AbilityDamageType::Absolute;
    arrow.NewHand = true;                                                   // for those who still stand
    entered.Game.Config().abilities.Set(arrow.Id, arrow);
    // The ability points at the row in the config, so the row has to be stored first. The fourth
    // number is the tokens it costs, 0 making it ready at once, and the fifth is its damage.
    hero.Ability = {arrow.Id, entered.Game.Config().abilities.Find(arrow.Id), 1, 0, 1'000'000, 0, 0};
    auto shoot = std::make_shared<UseSpecialAbilityAction>();
    shoot->RoomIndex = 1;
    shoot->HeroId = hero.Id;
    entered.Battle.SendAction(shoot);
    entered.Run.Play();
    EXPECT_FALSE(entered.Battle.Room()->Won);
    EXPECT_EQ(entered.Battle.LiveMonsters().size(), 1u);
    EXPECT_EQ(entered.Run.All<CardsDealtEvent>().size(), 1u);
}

// Both fall at once; the summoner's death is told first, and takes those along whom only he could call.
TEST(BattleTest, AChildComesThoughTheSummonerFellToo) {
    EnteredBattle entered({"summoner", "mother"}, [](OwnRoom& own) {
        auto ability = [&](const char* id, MonsterAbilityFlags flags) {
            AbilityData row;
            row.Id = AbilityDataId(id);
            row.MonsterFlags = flags;
            own.Game.Config().abilities.Set(row.Id, row);
            return std::vector{row.Id};
        };
        own.AddMonster("child");
        own.AddMonster("summoner").Ability = ability("call", MonsterAbilityFlags::SpawnAlly);
        auto& mother = own.AddMonster("mother");
        mother.Ability = ability("birth", MonsterAbilityFlags::SpawnChild | MonsterAbilityFlags::ActivateAtDeath);
        mother.ChildId = MonsterDataId("child");
    });
    std::vector<BattleMonster*> fallen;
    for (auto& id : entered.Battle.LiveMonsters()) fallen.push_back(entered.Battle.GetMonster(id));
    // Monsters stand in shuffled order, so they are sorted by name from the last to the first:
    // "summoner" comes before "mother".
    std::ranges::sort(fallen, std::greater(), [](auto* monster) { return monster->MonsterData->Id.StringValue(); });
    // Both have to be without health before either death is told. Otherwise the summoner would die
    // beside a living mother, which is a different case.
    for (auto* monster : fallen) monster->SetHealth(0);
    fallen.at(0)->CheckDeath();
    // The summoner's death has cleared away those who were waiting for him. The child isn't one of
    // them, as it is called by its mother's own death.
    EXPECT_TRUE(fallen.at(1)->CheckDeath()->MonsterChildSpawnedEvent);
    auto left = entered.Battle.LiveAndUnspawnedMonsters();
    ASSERT_EQ(left.size(), 1u);
    EXPECT_EQ(entered.Battle.GetMonsterData(left[0]).Id, MonsterDataId("child"));
}

// Copies wait behind each monster for a summoner to call them. Without him nobody does.
TEST(BattleTest, ARoomIsWonAlsoWhenTheSummonerFallsFirst) {
    OwnRoom room;
    room.Game.Config().globals->SummonMaxDepth = 3;
    AbilityData call;
    call.Id = AbilityDataId("call");
    call.MonsterFlags = MonsterAbilityFlags::SpawnAlly;
    room.Game.Config().abilities.Set(call.Id, call);
    auto& summoner = room.AddMonster("summoner");
    summoner.Ability = {call.Id};
    // One point of health lets him fall to the first blow, and a chance of 0 keeps him from
    // calling anybody before. The other monster's 20'000 make the fight go on after him.
    summoner.Health = 1;
    summoner.SpecialProb = 0;
    room.AddMonster("other").Health = 20'000;
    room.SetRoom({"other", "summoner"});
    auto run = room.Enter();
    run.Player = [](const BattleEngine& battle, const GameEvent& event) {
        auto move = Client::NextMove(battle, event);
        // Turns a stand against the summoner as long as he lives. Afterwards the move keeps the
        // target it came with.
        if (auto stand = std::dynamic_pointer_cast<StandAction>(move))
            for (auto& id : battle.LiveMonsters())
                if (battle.GetMonsterData(id).Id == MonsterDataId("summoner")) stand->MonsterId = id;
        return move;
    };
    run.Play();
    EXPECT_TRUE(run.Battle->Room()->Won);
    int32_t unspawned = 0;
    // Copies that never came are reported dead as well, marked as unspawned. Without that they
    // would count as monsters still to be beaten.
    for (auto& died : run.All<MonsterDiedEvent>()) unspawned += died->IsUnspawned;
    EXPECT_EQ(unspawned, 2);
    EXPECT_GT(run.All<OpponentTurnEvent>().size(), 1u);
}

TEST(BattleTest, ASimulatedRunGivesTheSameWithTheSameNumber) {
    TestGame game;
    // A certain capture in each room gives the text three heroes to compare, where gold alone
    // might agree by chance.
    for (auto& [id, monster] : game.Config().monsters) monster->ChanceToCaptureNew = 100;
    auto simulate = [&](int32_t number) {
        BattleRun run(game, "dung4", [&](BattleSetup& setup) { setup.Noise = QorNoise("p1")["dung4"][number]; });
        auto rewards = run.Battle->SimulateDungeon();
        std::string text = Format("{0} gold", rewards->TotalGold());
        for (size_t i = 0; i < rewards->Heroes().size(); i++) {
            // Heroes and capture indices are parallel lists. The text leaves out the heroes' own
            // ids, which are new with each simulation in the same game.
            auto& hero = game.Metagame().HeroEngine->GetHero(rewards->Heroes()[i]);
            text += Format(", {0} of level {1} from {2}", hero.HeroDataId, hero.Level, rewards->CaptureIndices()[i]);
        }
        EXPECT_EQ(rewards->Heroes().size(), 3u) << text;                    // one a room
        return text;
    };
    EXPECT_EQ(simulate(1), simulate(1));
    EXPECT_NE(simulate(1), simulate(2));
    // Not each dungeon can be simulated, and null is the answer for one that can't.
    EXPECT_EQ(BattleRun(game, "titan").Battle->SimulateDungeon(), nullptr);
}
