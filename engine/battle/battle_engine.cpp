/*
 * Plays one dungeon from its setup to the finished event. The constructor builds the heroes and
 * fixes the starting health and percentages. The host steps DungeonRoutine, which in turn steps
 * DungeonRoutine2 and passes on the events posted meanwhile. DungeonRoutine2 prepares the monsters
 * of all rooms, plays the rooms in order until one is lost, then settles metrics, items and the
 * final event. The event queue, the rewards and the current room are shared by all these steps,
 * and the outcome is read from the last room played.
 */
#include "engine/battle/battle_engine.h"

#include "engine/battle/battle_hero.h"
#include "engine/battle/battle_monster.h"
#include "engine/battle/pvp_monsters.h"
#include "engine/battle/room.h"
#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/config/globals.h"
#include "engine/config/monster_data.h"
#include "engine/config/pvp_data.h"
#include "engine/config/rune_data.h"
#include "engine/foundation/arithmetic.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/messages/battle_events.h"
#include "engine/messages/game_events.h"
#include "engine/player/hero.h"
#include "engine/player/player.h"
#include "engine/rules/arena/pvp_engine.h"
#include "engine/rules/arena/pvp_shop_engine.h"
#include "engine/rules/chests/inventory_engine.h"
#include "engine/rules/guild/guild_boss_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/heroes/party_engine.h"
#include "engine/rules/map/maze_engine.h"
#include "protocol/messages.h"

#include <algorithm>
#include <cmath>
#include <random>

namespace Qor::Engine {

// Only to tell runs apart in the metrics, so not drawn from the noise.
static int32_t NewBattleId() { return int32_t(std::random_device()()); }

// A whole number times a factor, with halves to the even neighbour; a party has at least 1 health.
static int32_t MultiplyHealth(int32_t health, float factor) { return std::max(1, int32_t(std::lrintf(factor * float(health)))); }

// Setup is declared before DungeonData and so is filled first; the reference then binds to what
// Setup points to, which must not be null.
BattleEngine::BattleEngine(QorGame& game, BattleSetup setup)
    : RuleEngine(game.Metagame()), Game(game), Metagame(game.Metagame()), Conf(game.Configs()), Setup(std::move(setup)), DungeonData(*Setup.DungeonData),
      DungeonRewards(std::make_shared<Engine::DungeonRewards>(DungeonData.Name())), BattleId(NewBattleId()) {
    // One draw per hero in party order: an extra draw in between would shift the values of the
    // heroes after it.
    RandomState random(Setup.Noise);
    for (auto& id : Setup.BaseHeroIds) {
        auto hero = std::make_unique<BattleHero>(*this, Metagame.HeroEngine->GetHero(id), random.Next());
        heroIds.push_back(hero->Id);
        heroes.Add(hero->Id, std::move(hero));
    }
    for (auto& [id, hero] : heroes) hero->ApplyInitialAwakenSkills();       // which may look at the whole party

    for (auto& [id, hero] : heroes) initialCombinedHealth += hero->GetMaxHealth();
    // A party with 900 health that enters with 400 starts at 400, and an override of 1200 is cut
    // to 900. Without an override initialStartingHealth stays 0, which PostDungeonEntered takes as
    // full health.
    if (Setup.OverrideCombinedHealth >= 1) {
        initialStartingHealth = std::max(1, std::min(initialCombinedHealth, Setup.OverrideCombinedHealth));
    } else if (IsPvPDungeon()) {
        // Each step rounds for itself, so the two factors can't be merged: 1005 health times 1.5
        // gives 1508, and times 1.1 gives 1659, while 1.65 at once would give 1658.
        initialCombinedHealth = MultiplyHealth(initialCombinedHealth, Conf.globals->PvpAttackingPartyHealthMultiplier);
        initialCombinedHealth = MultiplyHealth(initialCombinedHealth, Metagame.PvPEngine->PvPCurrentWinStreakHealthMultiplier());
    }

    // Noted before anything is used, so that ReEquipItems can find the slots whose count has
    // changed.
    for (auto& item : game.Player().EquippedItems()) equippedItems.push_back({item, game.Player().GetEquippedItemCount(item)});

    if (IsGuildBossDungeon()) {
        GuildBossEventId = Metagame.GuildBossEngine->GetActiveGuildBossEvent();
        GuildBossLevel = Metagame.GuildBossEngine->GetGuildBossLevel();
    }
    if (IsMazeDungeon()) {
        auto& maze = *Metagame.MazeEngine;
        MazeId = maze.GetCurrentMazeId();
        MazeDungeonIndex = maze.SectionCurrentDungeonIndex(maze.CurrentMazeSectionId());
        GlobalMazeDungeonIndex = maze.GetCurrentGlobalDungeonIndex();
    }

    auto& globals = *Conf.globals;
    bool pvp = IsPvPDungeon();
    // These six members have no initial value in the class, so each must be set here for both
    // kinds of dungeon.
    ReflectStatDamagePercentagePlayer = pvp ? globals.ReflectStatDamagePercentagePlayerPvp : globals.ReflectStatDamagePercentagePlayer;
    DestroyStatDamagePercentagePlayer = pvp ? globals.DestroyStatDamagePercentagePlayerPvp : globals.DestroyStatDamagePercentagePlayer;
    LeechStatHealPercentagePlayer = pvp ? globals.LeechStatHealPercentagePlayerPvp : globals.LeechStatHealPercentagePlayer;
    ReflectStatDamagePercentageEnemy = pvp ? globals.ReflectStatDamagePercentageEnemyPvp : globals.ReflectStatDamagePercentageEnemy;
    DestroyStatDamagePercentageEnemy = pvp ? globals.DestroyStatDamagePercentageEnemyPvp : globals.DestroyStatDamagePercentageEnemy;
    LeechStatHealPercentageEnemy = pvp ? globals.LeechStatHealPercentageEnemyPvp : globals.LeechStatHealPercentageEnemy;
}

// Defined here because deleting the heroes and rooms through their unique_ptrs needs the complete
// types, which this file includes.
BattleEngine::~BattleEngine() = default;

bool BattleEngine::IsGuildBossDungeon() const { return DungeonData.IsGuildBossDungeon; }
bool BattleEngine::IsPvPDungeon() const { return DungeonData.IsPvPDungeon(); }
bool BattleEngine::IsMazeDungeon() const { return DungeonData.IsMazeDungeon; }

// --- the run ---

// Hands out what the rooms post, one event a step, and goes on with them after the last one.
Routine BattleEngine::DungeonRoutine() {
    // The entered event holds a shared_ptr to the battle that owns this queue, so an event left
    // behind would keep the battle alive in a circle. As a local of the coroutine this also
    // empties the queue when the host drops the run halfway.
    struct Leftovers {                                                      // events may hold the battle itself
        EventQueue& Events;
        ~Leftovers() { Events.GetEvents(); }
    } leftovers = {Events};

    auto rooms = DungeonRoutine2();
    for (;;) {
        // After the last step the final events are still yielded, then Step is called once more on
        // the finished routine and has to return false again. Only when that round brings no
        // events does the run end.
        bool running = rooms.Step();
        auto events = Events.GetEvents();
        for (auto& event : events) co_yield std::move(event);
        if (!events.empty()) continue;                                      // whoever heard of the end may have posted more
        if (!running) co_return;
        // A step without events gives control back to the host; otherwise this loop would spin
        // while a room waits for a move.
        co_yield Nothing;
    }
}

Routine BattleEngine::DungeonRoutine2() {
    CurrentRoomIndex = 1;
    auto rooms = PrepareRooms();
    PostDungeonEntered();

    for (int32_t i = 0; i < int32_t(rooms.size()); i++) {
        // Whatever the previous room left here, captures are allowed again in the next one.
        DungeonRewards->CanCaptureMonster = true;
        // Finished rooms are kept because GetMonster also answers for monsters of earlier rooms.
        // Until the new room is assigned, Room() returns null, also while the new room's
        // constructor runs.
        if (room) previousRooms.push_back(std::move(room));
        Room::Noises noises = {Setup.Noise[i], Setup.Noise, Setup.PlayerNoise[i]};
        room = std::make_unique<Engine::Room>(*this, DungeonData.Rooms[size_t(i)], CurrentRoomIndex, CurrentRoomIndex == NumRoomsInDungeon(),
                                              std::move(noises));
        // Resumes when the room's routine is over, so Won is settled by the next line. The
        // prepared monsters are moved out and can't be used a second time.
        co_await room->RoomRoutine(std::move(rooms[size_t(i)]));
        if (!room->Won) break;
        // Skipped after a defeat: in a dungeon of three rooms the index ends at 4 when all are
        // won, but stays 2 when the second is lost.
        CurrentRoomIndex++;
    }

    // The room is read without a check here and in the steps below, so a dungeon needs at least
    // one room.
    if (room->Won) {
        DungeonRewards->Gold += DungeonData.CompletionGoldReward;
        // Comes before PostDungeonFinished, whose event therefore carries the new tutorial stage.
        FinishTutorialStage();
    }
    TrackResult();
    ReEquipItems();
    PostDungeonFinished();
}

// The heroes of the opponent as monsters, in the order of his party. Those of an earlier battle go.
std::vector<MonsterDataId> BattleEngine::MakePvPDefenders() {
    // The ids are collected first and erased afterwards, since erasing inside the loop would
    // disturb the iteration over the same map.
    std::vector<MonsterDataId> old, defenders;
    for (auto& [id, monster] : Conf.monsters)
        if (id.StringValue().starts_with("pvp_")) old.push_back(id);
    for (auto& id : old) Conf.monsters.Erase(id);

    auto& pvp = *Metagame.PvPEngine;
    float fortMultiplier = Metagame.PvPShopEngine->PvPGetFortHealthMultiplier(pvp.PvPGetOpponentFortLevel());
    int32_t position = 0;
    for (auto& heroId : pvp.PvPGetOpponentParty()) {
        auto& hero = Metagame.HeroEngine->GetHero(heroId);
        // The prefix is what the cleanup above looks for. Hero 7 of the kind knight becomes
        // pvp_knight_7, so two heroes of one kind still get separate entries.
        MonsterDataId id(Format("pvp_{0}_{1}", hero.HeroDataId, heroId));
        auto monster = CreateMonsterFromHero(Conf, hero, id, fortMultiplier);
        monster->PvpPartyIndex = position++;
        Conf.monsters.Add(id, std::move(monster));
        defenders.push_back(id);
    }
    return defenders;
}

// Who waits in which room is settled before the first one is entered. The monsters' numbers run through the whole dungeon:
// they name each one's noise and its place among the captures.
std::vector<RoomMonsters> BattleEngine::PrepareRooms() {
    auto defenders = IsPvPDungeon() ? MakePvPDefenders() : std::vector<MonsterDataId>();
    std::vector<RoomMonsters> rooms;
    int32_t number = 0;
    for (int32_t i = 0; i < NumRoomsInDungeon(); i++) {
        auto& prepared = rooms.emplace_back();
        // The 0 only holds the place until the numbering at the end of the loop body. The lambda
        // keeps a reference into rooms, which stays valid because rooms grows only at the start of
        // the next round.
        auto add = [&](const std::vector<MonsterDataId>& monsters) { for (auto& id : monsters) prepared.Monsters.push_back({0, id}); };
        // Each room of a PvP dungeon gets the opponent's whole party. With an empty party the
        // choice falls through to the other kinds of dungeon.
        if (!defenders.empty()) add(defenders);
        else if (IsGuildBossDungeon()) prepared = Room::CreateMonstersGuildBoss(Metagame, GuildBossEventId);
        else if (IsMazeDungeon()) prepared = Metagame.MazeEngine->CreateMazeMonsters(Setup.Noise, DungeonData, i);
        else {
            auto& data = Conf.rooms.At(DungeonData.Rooms[size_t(i)]);
            bool completed = Setup.DungeonState == DungeonState::Completed || Setup.DungeonState == DungeonState::CompletedWGems;
            // First-time monsters need both a dungeon not yet completed and a room that defines
            // some.
            prepared.FirstTimeMonsters = !completed && !data.FirstTimeMonsters.empty();
            add(Room::CreateMonstersNormal(Metagame, Setup.Noise[i]["CreateMonstersNormal"], DungeonData, data, prepared.FirstTimeMonsters));
        }
        // With three monsters in the first room and two in the second, the numbers are 0 to 2 and
        // 3 to 4. Changing the order or count in one room renumbers all that follow.
        for (auto& entry : prepared.Monsters) entry.Number = number++;
    }
    return rooms;
}

void BattleEngine::PostDungeonEntered() {
    std::shared_ptr<DungeonEnteredEvent> entered;
    if (IsGuildBossDungeon()) {
        auto event = std::make_shared<GuildBossDungeonEnteredEvent>();
        event->GuildBossEventId = GuildBossEventId;
        entered = std::move(event);
    } else if (IsMazeDungeon() && !IsPvPDungeon()) {
        auto event = std::make_shared<MazeDungeonEnteredEvent>();
        event->MazeId = MazeId;
        entered = std::move(event);
    } else entered = std::make_shared<DungeonEnteredEvent>();
    // Works only while a shared_ptr owns the battle, and so can't be done from the constructor;
    // otherwise shared_from_this throws std::bad_weak_ptr.
    entered->Battle = shared_from_this();
    entered->DungeonId = DungeonData.Id;
    // A party hurt before the run shows 400 of 900; one without an override shows 900 of 900.
    entered->CombinedHealth = initialStartingHealth >= 1 ? initialStartingHealth : initialCombinedHealth;
    entered->CombinedMaxHealth = initialCombinedHealth;
    Events.Post(std::move(entered));
}

// --- counters ---

int32_t BattleEngine::TotalMonsterHealthDepletedPercentage() const {
    // Rounds up, so 1 damage out of 1000 already counts as 1 per cent. The product is taken in 64
    // bits because 30 million times 100 no longer fits into 32. Without any monster health the
    // answer is 0 instead of a division by zero.
    return TotalMonsterHealth < 1 ? 0 : int32_t(CeilDivide(int64_t(TotalMonsterHealthDepleted) * 100, TotalMonsterHealth));
}

// Reports the one hit that carries the percentage over the threshold. With a threshold of 50 and
// 1000 total health, a hit of 30 after 480 goes from 48 to 51 and returns true; the next hit
// starts at 51 and returns false. The damage is counted in every kind of dungeon, the bonus only
// in PvP.
bool BattleEngine::MonsterHealthDepleted(int32_t amount) {
    int32_t before = TotalMonsterHealthDepletedPercentage(), threshold = Conf.globals->PvpBonusThresholdPercentage;
    TotalMonsterHealthDepleted += amount;
    int32_t now = DungeonRewards->PvpHeroDamageDonePercentage = TotalMonsterHealthDepletedPercentage();
    if (!IsPvPDungeon() || before >= threshold || now < threshold) return false;
    // Without league data no points are added, yet the crossing is still reported as true.
    if (Setup.PvpLeagueData) DungeonRewards->PvPPoints += Setup.PvpLeagueData->BonusPvpPoints;
    return true;
}

// The maze party carries its wounds along, also when the game is closed during a battle.
void BattleEngine::UpdateMazeProgress() {
    auto& maze = *Metagame.MazeEngine;
    // Taken before the party is touched, because SendChange needs the state from before the change
    // along with the request.
    auto before = Game.Player().StateBefore();
    int32_t health = Events.LiveState.GetCombinedHealth();
    // The new health must be in place before the parties are sanitized and saved. An index outside
    // the parties throws std::out_of_range.
    maze.Parties().at(size_t(Setup.PartyIndex)).Health = health;
    maze.SanitizeParties();
    maze.SaveParties();
    Pb::Messages::C2S_MazeDungeonProgress request;
    request.MazeId = maze.GetCurrentMazeId().ToString();
    request.PartyHealth = health;
    request.Time = Now();
    SendChange(before, std::move(request));
}

// --- the end of the run ---

void BattleEngine::FinishTutorialStage() {
    // Each row leads from the stage just played to the next one and names the funnel step to
    // report.
    static constexpr struct { TutorialStage Played, Next; Funnels::FTUE Step; } stages[] = {
        {TutorialStage::TutorialDungeon, TutorialStage::InitialHeroSelection, Funnels::FTUE::ftue_initial_hero_selection},
        {TutorialStage::FirstDungeon, TutorialStage::PlayerCreation, Funnels::FTUE::ftue_tutorial_dungeons_finished},
        {TutorialStage::SecondDungeon, TutorialStage::Finished, Funnels::FTUE::tv_ftue_end},
    };
    auto& player = Game.Player();
    auto* stage = std::ranges::find(stages, player.GetTutorialStage(), [](auto& row) { return row.Played; });
    // A player at any other stage is left as he is. Only his stage decides, not which dungeon was
    // won.
    if (stage == std::end(stages)) return;
    Game.Callbacks.TrackFunnelFTUE(stage->Step);
    auto before = player.StateBefore();
    player.SetTutorialStage(stage->Next);
    Pb::Messages::C2S_ChangeTutorialStage request;
    request.TutorialStage = NameOf(stage->Next);
    SendChange(before, std::move(request));
}

// Built on demand from the current state. Guild boss and maze runs name their event as the target
// and add a category and rating; the rest name the dungeon and keep the defaults of both.
Challenge BattleEngine::DescribeChallenge() const {
    Challenge challenge;
    challenge.BattleId = BattleId;
    challenge.ChallengeType = Setup.ChallengeType;
    challenge.PlayerRank = Game.Player().Level();
    challenge.PartyPower = Metagame.HeroEngine->GetPartyPower(Metagame.PartyEngine->GetFullParty(DungeonData.PartyKind()), IsGuildBossDungeon());
    if (auto& opponent = Setup.PvpOpponentPlayerInfo) challenge.PvpOpponentId = opponent->PlayerId.Get();
    if (IsGuildBossDungeon()) {
        challenge.Target = GuildBossEventId.ToString();
        challenge.Category = TargetCategory::chaos_titan;
        challenge.Rating = GuildBossLevel;
    } else if (IsMazeDungeon()) {
        challenge.Target = MazeId.ToString();
        challenge.Category = TargetCategory::maze_event;
        challenge.Rating = GlobalMazeDungeonIndex;
    } else challenge.Target = DungeonData.Id.ToString();
    return challenge;
}

// Starts from the attacker's description, so both reports share one battle id, then puts in the
// opponent's rank and party power. Without an opponent, or for a guild boss or maze, there is
// nothing to report.
std::optional<Challenge> BattleEngine::DescribeDefence() const {
    auto& opponent = Setup.PvpOpponentPlayerInfo;
    if (!opponent || IsGuildBossDungeon() || IsMazeDungeon()) return std::nullopt;
    auto challenge = DescribeChallenge();
    challenge.Type = BattleType::Defence;
    challenge.PlayerRank = opponent->Rank;
    challenge.PartyPower = Setup.PvpOpponentPartyPower;
    return challenge;
}

void BattleEngine::TrackResult() {
    // Kept in a variable so that it lasts until both results are tracked.
    auto scope = Game.Callbacks.UseTrackingInstance(TrackingInstance::dungeon_finished, BattleId);
    auto& metrics = Game.Callbacks.Metrics();
    metrics.TrackChallengeResult(DescribeChallenge(),
                                 {room->Won, TurnsTaken, Turns21, TurnsAbove21, TurnsBelow21, TotalValueAbove21, TotalValueBelow21});
    // The defender wins when the player loses. The counts around 21 belong to the player's hands
    // and are left out.
    if (auto defence = DescribeDefence()) metrics.TrackChallengeResult(*defence, {!room->Won, TurnsTaken});
}

// Battle items that were used up are taken from the inventory again, into the same slots.
void BattleEngine::ReEquipItems() {
    auto& player = Game.Player();
    for (int32_t slot = 0; slot < std::min(int32_t(equippedItems.size()), Player::ItemSlots); slot++) {
        auto& [item, count] = equippedItems[size_t(slot)];
        // An empty slot, or one whose count is the same as at the start, needs nothing.
        if (item.IsEmpty() || player.EquippedItemCounts()[size_t(slot)] == count) continue;
        // With 5 in the inventory and a stack limit of 3, up to 3 can be equipped. If 1 is left in
        // the slots the item is equipped again; if 3 are, it is not.
        int32_t held = std::min(player.GetItemCount(item), Conf.items.At(item).MaxEquipStack);
        if (held > player.GetEquippedItemCount(item)) Metagame.InventoryEngine->EquipItem(item, -1, slot);
    }
}

// How the bosses of a maze section stand: as stored before the last room, as fought in it.
std::vector<std::shared_ptr<Pb::Game::MazeMonsterState>> BattleEngine::GetBossStates() const {
    if (!room->FinalRoom) return Metagame.MazeEngine->GetBossStates(DungeonData.Id);
    // A monster counts as a boss when its data id is in the dungeon's own pool; the others in the
    // room are passed over.
    auto bosses = Conf.GetMonsterPoolMonsterIds(DungeonData.OverrideDefinedMonsters);
    std::vector<std::shared_ptr<Pb::Game::MazeMonsterState>> states;
    for (auto& id : room->MonsterIds()) {
        auto* monster = room->TryGetMonster(id);
        if (std::ranges::find(bosses, monster->MonsterDataId) == bosses.end()) continue;
        auto state = std::make_shared<Pb::Game::MazeMonsterState>();
        state->DataId = monster->MonsterDataId.ToString();
        state->Index = monster->Index;
        // Health below zero is reported as 0.
        state->Health = std::max(0, Events.LiveState.GetMonsterHealth(id));
        state->MaxHealth = Events.LiveState.GetMonsterMaxHealth(id);
        states.push_back(std::move(state));
    }
    return states;
}

std::shared_ptr<BaseDungeonFinishedEvent> BattleEngine::MakeGuildBossFinished() const {
    auto finished = std::make_shared<GuildBossDungeonFinishedEvent>();
    // A win leads back to the boss menu, while after a defeat the room has chosen the screen.
    finished->ExitScreen = room->Won ? ScreenType::GuildBossMenu : room->ExitScreen;
    finished->GuildBossEventId = GuildBossEventId;
    finished->ContinuesUsed = ContinuesUsed;
    // The first monster still alive or unspawned stands for the boss. When none is left, both
    // health fields keep their defaults.
    if (auto live = room->LiveAndUnspawnedMonsters(); !live.empty()) {
        finished->GuildBossHpLeft = Events.LiveState.GetMonsterHealth(live[0]);
        finished->GuildBossHpMax = Events.LiveState.GetMonsterMaxHealth(live[0]);
    }
    return finished;
}

std::shared_ptr<BaseDungeonFinishedEvent> BattleEngine::MakeMazeFinished() const {
    auto finished = std::make_shared<MazeDungeonFinishedEvent>();
    finished->ExitScreen = ScreenType::Maze;
    finished->MazeId = MazeId;
    finished->BossStates = GetBossStates();
    finished->PartyIndex = Setup.PartyIndex;
    finished->PartyMaxHealth = Events.LiveState.GetCombinedMaxHealth();
    finished->PartyHeroes = Setup.BaseHeroIds;
    // A win carries the live health on. A defeat without giving up or restarting takes neither
    // branch and leaves PartyHealth at its default.
    if (room->Won) finished->PartyHealth = Events.LiveState.GetCombinedHealth();
    else if (room->GiveUp || room->Restart) {                               // fleeing costs a fifth of the party's full health
        auto party = Metagame.PartyEngine->GetCurrentParty(PartyType::Maze);
        // The cost is taken from the stored health of the party and rounded down: 500 of 1000
        // leaves 300, 150 of 1000 leaves 0, and a full health of 999 costs 199.
        finished->PartyHealth = std::max(0, party.Health - int32_t(std::floor(float(party.MaxHealth) * 0.2f)));
        // Replaces the states from the fight with the stored ones, so damage done to the bosses in
        // an abandoned last room doesn't count.
        if (room->FinalRoom) finished->BossStates = Metagame.MazeEngine->GetBossStates(DungeonData.Id);
    }
    return finished;
}

std::shared_ptr<BaseDungeonFinishedEvent> BattleEngine::MakePvPFinished() const {
    auto finished = std::make_shared<PvPDungeonFinishedEvent>();
    finished->ExitScreen = ScreenType::MainMenuNavigation;
    finished->ExitScreenTab = 3;                                            // the arena
    finished->PvPBattleId = Setup.PvpBattleId;
    finished->PvPLeagueData = Setup.PvpLeagueData;
    return finished;
}

// The kind of dungeon decides the event's type and its special fields; the fields common to all
// are filled in afterwards, so the Make methods need not set them.
void BattleEngine::PostDungeonFinished() {
    std::shared_ptr<BaseDungeonFinishedEvent> finished;
    if (IsGuildBossDungeon()) finished = MakeGuildBossFinished();
    else if (IsMazeDungeon()) finished = MakeMazeFinished();
    else if (IsPvPDungeon()) finished = MakePvPFinished();
    else {
        finished = std::make_shared<NormalDungeonFinishedEvent>();
        finished->ExitScreen = room->ExitScreen;
        finished->ContinuesUsed = ContinuesUsed;
    }
    finished->BattleId = BattleId;
    finished->DungeonId = DungeonData.Id;
    finished->Won = room->Won;
    finished->GiveUp = room->GiveUp;
    finished->Restart = room->Restart;
    finished->TutorialStage = Game.Player().GetTutorialStage();
    // The event shares the rewards object with the battle, so a later change to it shows in both.
    finished->DungeonRewards = DungeonRewards;
    Events.Post(std::move(finished), typeid(RoomFinishedEvent));
}

}
