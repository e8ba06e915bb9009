/*
 * Plays one room of a dungeon as a routine that hands control back to its caller at each yield.
 * After the entry has prepared heroes, monsters and decks, a player's turn and a monsters' turn
 * alternate until no monster is left, the player leaves or the party falls. Health is read from
 * the live state of the battle's events, and changes are posted there as events. The outcome is
 * left in the room's public fields before the closing event goes out, since that event copies
 * them.
 */
#include "engine/battle/room.h"

#include "engine/battle/battle_engine.h"
#include "engine/battle/battle_hero.h"
#include "engine/battle/battle_monster.h"
#include "engine/battle/player_turn.h"
#include "engine/battle/units.h"
#include "engine/config/ability_data.h"
#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/config/hero_data.h"
#include "engine/config/monster_data.h"
#include "engine/foundation/arithmetic.h"
#include "engine/foundation/unit_flags.h"
#include "engine/messages/battle_events.h"

#include <algorithm>
#include <cstdlib>

namespace Qor::Engine {

// The random state must read the member, not the parameter, which has been moved from by then.
// This also relies on the noises being declared before the random state in the class. Data refers
// into the configuration, which has to outlive the room.
Room::Room(BattleEngine& battle, const Engine::RoomDataId& id, int32_t index, bool finalRoom, Noises noises)
    : RoomDataId(id), Data(battle.Conf.rooms.At(id)), Index(index), FinalRoom(finalRoom), battle(battle), noises(std::move(noises)),
      random(this->noises.Player), deck({}), tutorialDeck({}), overrideDeck({}) {}

// Defined here, where the monsters and the player's turn are complete types, as their unique_ptr
// members need for deletion.
Room::~Room() = default;

// --- monsters ---

BattleMonster* Room::TryGetMonster(const BattleMonsterId& monster) const {
    auto* found = monsters.Find(monster);
    return found ? found->get() : nullptr;
}

BattleMonsterId Room::GetMonsterChild(const BattleMonsterId& monster) const {
    auto* child = spawnMapping.Find(monster);
    return child ? *child : BattleMonsterId();
}

// Monsters that still wait to be summoned are included, so this list tells whether the room is
// cleared; LiveMonsterObjects tells who can act now.
std::vector<BattleMonster*> Room::LiveAndUnspawnedMonsterObjects() const {
    std::vector<BattleMonster*> live;
    for (auto& [id, monster] : monsters)
        if (monster->IsAlive()) live.push_back(monster.get());
    return live;
}

std::vector<BattleMonster*> Room::LiveMonsterObjects() const {
    auto live = LiveAndUnspawnedMonsterObjects();
    std::erase_if(live, [](BattleMonster* monster) { return !monster->HasSpawned(); });
    return live;
}

std::vector<BattleMonsterId> Room::LiveMonsters() const { return IdsOf(LiveMonsterObjects()); }
std::vector<BattleMonsterId> Room::LiveAndUnspawnedMonsters() const { return IdsOf(LiveAndUnspawnedMonsterObjects()); }

// --- the course of a room ---

Routine Room::RoomRoutine(RoomMonsters setup) {
    Enter(std::move(setup));
    while (true) {
        // Enter has already begun the first turn. Later passes find none, because the end of the
        // loop drops it.
        if (!playerTurn) BeginPlayerTurn();
        co_await playerTurn->PlayerTurnRoutine();

        // The player's own turn can fell the party. Then the monsters neither suffer their
        // statuses nor play, and the defeat is handled below.
        if (battle.Events.LiveState.GetCombinedHealth() > 0) {
            // Has to come before the check for a cleared room, as statuses may kill the last
            // monster here and waiting monsters may be aborted.
            EndPlayerTurn();
            bool cleared = LiveAndUnspawnedMonsterObjects().empty();
            if (cleared || playerTurn->Won || playerTurn->GiveUp || playerTurn->Restart) {
                bool leaves = playerTurn->GiveUp && !FinalRoom;             // though poison kills the last monster now
                // Giving up in room 2 of 3 while poison kills the last monster is no win; the same
                // in the final room is one, with GiveUp set as well.
                Won = playerTurn->Won || (cleared && !leaves);
                GiveUp = playerTurn->GiveUp;
                Restart = playerTurn->Restart;
                ExitScreen = playerTurn->ExitScreen;
                if (Won) co_await DungeonWin();
                PostRoomFinished(FinalRoom, {typeid(MonsterDiedEvent), typeid(StandEvent), typeid(MonsterDamagedEvent), typeid(SpellCastEvent)});
                co_return;
            }
            co_await OpponentTurn();
        }

        // Reached after the monsters' turn too, so one place handles a defeat by either side.
        if (battle.Events.LiveState.GetCombinedHealth() < 1) {
            // The answer that stands when nobody is asked: in PvP, in the maze, or when DungeonEnd
            // returns at once because it has nothing to offer.
            decision = Decision::Forfeit;
            if (!battle.IsPvPDungeon() && !battle.IsMazeDungeon()) co_await DungeonEnd();
            if (decision != Decision::Continue) {
                Won = decision == Decision::Win;
                GiveUp = !Won && playerTurn->GiveUp;
                // A lost room ends the whole run, so it is reported as final whatever its index.
                PostRoomFinished(true, {typeid(PostOpponentTurnEvent), typeid(StandEvent), typeid(SpellCastEvent)});
                co_yield Nothing;
                co_return;
            }
            // The room goes on with its monsters as they are, and the revived party has the next
            // turn.
            Revive();
            co_yield Nothing;
        }
        if (battle.IsMazeDungeon()) battle.UpdateMazeProgress();
        playerTurn.reset();
    }
}

void Room::Enter(RoomMonsters setup) {
    // Fetched before the healing and token events are posted, for the status update that follows
    // them.
    auto before = battle.State();
    PostPreRoomEntered();
    // In the first room PostPreRoomEntered has reset the statuses instead.
    if (Index > 1)
        for (auto& change : battle.UpdateHeroStatuses(before, Hand(), typeid(PreRoomEnteredEvent))) battle.Events.Post(change);

    // Must be read before the setup is moved away. In a room with special first-time monsters the
    // slide belongs to these alone.
    bool showsSlide = Data.FirstTimeMonsters.empty() || setup.FirstTimeMonsters;
    CreateMonsters(std::move(setup));
    // Runs over all monsters before the first PostInit, and so before their maximum health is
    // added up.
    for (auto& [id, monster] : monsters) monster->ApplyInitialAwakenSkills();
    for (auto& [id, monster] : monsters) {
        monster->PostInit();
        // Grows from room to room and counts monsters that haven't spawned yet.
        battle.TotalMonsterHealth += battle.Events.LiveState.GetMonsterMaxHealth(id);
    }
    auto entered = std::make_shared<RoomEnteredEvent>();
    for (auto& [id, monster] : monsters) entered->MonsterUseAbilitiesAtSpawnEvents.push_back(monster->UseAbilitiesAtSpawn());

    // The decks must be ready before the turn that receives them. Both steps also draw from the
    // same random state, so swapping them would change the results for a given noise.
    BuildDecks();
    BeginPlayerTurn();

    entered->RoomIndex = Index;
    entered->DungeonId = battle.DungeonData.Id;
    entered->MaxRooms = battle.NumRoomsInDungeon();
    if (showsSlide) entered->TutorialSlideId = Data.TutorialSlideId;
    entered->PrerequisiteEvents = {typeid(PreRoomEnteredEvent), typeid(MonsterDiedEvent), typeid(MonsterUseAbilitiesAtSpawnEvent)};
    battle.Events.Post(std::move(entered));
}

// Prepares the heroes: between rooms they are healed and gather tokens.
void Room::PostPreRoomEntered() {
    auto& state = battle.Events.LiveState;
    bool firstRoom = Index < 2;
    // A room cleared on turn 6 continues with 6, while an odd 5 is raised to 6.
    int32_t turn = firstRoom ? 0 : state.GetTurnIndex() + (state.GetTurnIndex() & 1);       // the player's turns are even
    // Decided once for the whole party: if its combined health is full, no hero is healed.
    bool heals = !firstRoom && state.GetCombinedHealth() < state.GetCombinedMaxHealth();

    auto entered = std::make_shared<PreRoomEnteredEvent>();
    for (auto* hero : battle.HeroObjects()) {
        hero->PostInit();
        if (firstRoom)
            if (auto reset = hero->ResetStatuses(Hand())) battle.Events.Post(std::move(reset));
        if (heals) {
            if (auto heal = hero->HealHeroBeforeRoom()) {
                auto healed = About<HeroHealedBetweenRoomsEvent>(hero->Id);
                healed->HeroHealedEvent = std::move(heal);
                entered->HeroHealedBetweenRoomsEvents.push_back(std::move(healed));
            }
        }
        if (!firstRoom) {
            auto [tokens, comboTokens] = hero->GiveTokensBeforeRoom();
            AddIfAny(entered->HeroTokensAddedEvents, std::move(tokens));
            AddIfAny(entered->HeroComboTokensAddedEvents, std::move(comboTokens));
        }
    }
    entered->RoomIndex = Index;
    entered->TurnIndex = turn;
    entered->MaxRooms = battle.NumRoomsInDungeon();
    entered->CombinedHealth = state.GetCombinedHealth();
    battle.Events.Post(std::move(entered), typeid(RoomFinishedEvent));
}

void Room::BeginPlayerTurn() {
    // The decks are built once for the room, but each turn gets its own draw from the random
    // state.
    playerTurn = std::make_unique<Engine::PlayerTurn>(battle, *this, deck, tutorialDeck, overrideDeck, random.Next());
}

// What statuses do to the monsters after the player's turn, and who dies of it.
void Room::EndPlayerTurn() {
    // The list is a separate copy, so a death inside the loop doesn't disturb it.
    for (auto* monster : LiveMonsterObjects()) {
        monster->ApplyActiveAbilities();
        if (auto died = monster->CheckDeath()) battle.Events.Post(std::move(died));
    }
    // Once every monster that came has fallen, nobody is left to call those that wait. A summoner that falls last takes them
    // along; where it fell earlier, they end here, or the room could never be won.
    if (std::ranges::all_of(monsters, [](auto& entry) { return !entry.second->HasSpawned() || entry.second->HasDied; }))
        for (auto& aborted : AbortUnsummonedMonsters()) battle.Events.Post(std::move(aborted));
}

Routine Room::OpponentTurn() {
    auto& state = battle.Events.LiveState;
    auto turn = std::make_shared<OpponentTurnEvent>();
    for (auto* monster : LiveMonsterObjects())
        if (monster->WillAttack()) turn->MonsterIds.push_back(monster->Id);
    // Kept because the event is moved away when posted, and the closing event names the same
    // attackers, even if a status has changed matters since.
    auto attacking = turn->MonsterIds;
    auto before = battle.State();
    // The player's turns are even, so after turn 4 the monsters play turn 5.
    turn->TurnIndex = state.GetTurnIndex() + 1;
    turn->MonstersAttacking = int32_t(attacking.size());
    turn->PrerequisiteEvents = {typeid(MonsterDamagedEvent), typeid(OverchargeEvent), typeid(HitCardEvent)};
    battle.Events.Post(std::move(turn));

    std::vector<std::type_index> entered = {typeid(PreRoomEnteredEvent), typeid(RoomEnteredEvent), typeid(OpponentTurnEvent)};
    auto statuses = std::make_shared<OpponentTurnUpdateActorStatusesEvent>();
    statuses->ActorStatusChangeEvents = battle.UpdateActorStatuses(before, Hand(), typeid(OpponentTurnEvent));
    statuses->PrerequisiteEvents = entered;
    battle.Events.Post(std::move(statuses));
    battle.CheckMonsterImmunities();
    auto shields = std::make_shared<OpponentTurnUpdateShieldsEvent>();
    shields->ShieldChangedEvents = battle.UpdateShields(typeid(OpponentTurnEvent));
    shields->PrerequisiteEvents = std::move(entered);
    battle.Events.Post(std::move(shields));
    co_yield Nothing;

    auto played = std::make_shared<PostOpponentTurnEvent>();
    BattleMonsterId previous;
    // Every live monster plays, not just the announced attackers. The list is taken after the
    // statuses were updated, and a monster that spawns during the loop isn't in it. Each is told
    // who played before it; the first gets the empty id.
    for (auto* monster : LiveMonsterObjects()) {
        played->MonsterPlayTurnEvents.push_back(monster->PlayTurn(random.Next(), previous));
        previous = monster->Id;
    }
    played->MonstersAttacked = int32_t(attacking.size());
    played->MonsterIds = std::move(attacking);
    played->CombinedHealth = state.GetCombinedHealth();
    played->PrerequisiteEvents = {typeid(MonsterPreTurnEvent), typeid(MonsterAttackEvent), typeid(MonsterTurnsChangedEvent),
                                  typeid(MonsterUseSpecialSkillEvent), typeid(MonsterHealedEvent), typeid(StandEvent),
                                  typeid(MonsterDamagedEvent), typeid(OpponentTurnUpdateActorStatusesEvent),
                                  typeid(MonsterUseSpecialAbilityEvent)};
    battle.Events.Post(std::move(played));
    ActivateHealSkills();
    co_yield Nothing;
}

// --- skills that pull health towards the middle, downwards too ---

static int32_t CenterHealth(const SkillData& skill, int32_t health, int32_t maxHealth) {
    int32_t middle = maxHealth / 2;
    // The step is capped by the distance to the middle, so it can't overshoot. With a maximum of
    // 1000 and a step of 100, 800 becomes 700, but 450 becomes 500.
    int32_t change = std::min(CeilPercentage(maxHealth, skill.BaseHealAmount), std::abs(middle - health));
    return middle < health ? health - change : health + change;
}

void Room::ActivateHealSkills() {
    auto& state = battle.Events.LiveState;
    int32_t heroCount = int32_t(battle.Heroes().size());
    int32_t health = state.GetCombinedHealth();
    // A fallen party must stay at zero; pulled towards the middle, it would escape the defeat
    // check in RoomRoutine.
    if (health > 0) {
        // The first hero's elements and traits decide for the whole party, which therefore can't
        // be empty.
        auto& first = battle.HeroObjects().at(0)->HeroData;
        SkillData::Moment moment;
        moment.Health = state.GetCombinedHealthPct();
        moment.PartySize = PartySizesToRelative(heroCount, int32_t(LiveMonsters().size()));
        // Both start from the same health, so the friend's result is the one that stays.
        for (auto& id : {battle.Setup.LeaderSkill, battle.Setup.ReinforcementSkill}) {
            auto& skill = battle.GetSkill(id);
            if (skill.HealMod != BoostModifier::HpCentering || !skill.AppliesTo(first.Elements, first.Traits, moment)) continue;
            auto centered = std::make_shared<SetCombinedHealthEvent>();
            centered->CombinedHealth = CenterHealth(skill, health, state.GetCombinedMaxHealth());
            battle.Events.SilentPost(std::move(centered));
        }
    }
    if (!battle.IsPvPDungeon()) return;
    auto& skill = battle.GetSkill(battle.EnemyLeaderSkill);
    for (auto* monster : LiveMonsterObjects()) {
        SkillData::Moment moment;
        moment.Health = state.GetMonsterHealthPct(monster->Id);
        // The sizes are swapped against the party's case, as the skill now looks from the
        // monsters' side. Each monster is also judged by its own health, elements and traits.
        moment.PartySize = PartySizesToRelative(int32_t(LiveMonsters().size()), heroCount);
        auto& data = *monster->MonsterData;
        if (skill.HealMod != BoostModifier::HpCentering || !skill.AppliesTo(CombineFlags(data.Elements), data.Traits, moment)) continue;
        auto centered = About<MonsterHealthChangeEvent>(monster->Id);
        centered->NewHealth = CenterHealth(skill, state.GetMonsterHealth(monster->Id), state.GetMonsterMaxHealth(monster->Id));
        battle.Events.Post(std::move(centered), typeid(PostOpponentTurnEvent));
    }
}

// --- the end ---

void Room::Revive() {
    constexpr int32_t AllTokens = 50;
    auto revived = std::make_shared<HeroesRevivedEvent>();
    for (auto* hero : battle.HeroObjects()) {
        if (auto reset = hero->ResetStatuses(Hand())) revived->HeroStatusChangeEvents.push_back(std::move(reset));
        revived->HeroHealedEvents.push_back(battle.HealHero(hero->Id, hero->GetMaxHealth(), true, false));
        auto [tokens, comboTokens] = hero->AddTokens(AllTokens);
        AddIfAny(revived->HeroTokensAddedEvents, std::move(tokens));
        AddIfAny(revived->HeroComboTokensAddedEvents, std::move(comboTokens));
    }
    battle.Events.Post(std::move(revived));
}

void Room::PostRoomFinished(bool final, std::vector<std::type_index> prerequisites) {
    auto finished = std::make_shared<RoomFinishedEvent>();
    finished->DungeonId = battle.DungeonData.Id;
    // Taken from the live state, not from Index.
    finished->RoomIndex = battle.Events.LiveState.GetRoomIndex();
    finished->Won = Won;
    finished->Final = final;
    finished->GiveUp = GiveUp;
    finished->Restart = Restart;
    finished->DungeonRewards = battle.DungeonRewards;
    finished->PrerequisiteEvents = std::move(prerequisites);
    battle.Events.Post(std::move(finished));
}

}
