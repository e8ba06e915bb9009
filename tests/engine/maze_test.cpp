/*
 * Checks a maze run from its opening to its end: the order of sections, the filling of rooms,
 * restarts, parties, and the guild's help with revives and rewards. Most tests call Start first
 * and then work on one game through two engines, one for the run and one for editing parties.
 * Server messages come in through Game.Do. Game.Told hands over the events so far and empties the
 * list, so it is often called just to clear it. ExpectRepeatable follows an action already run on
 * Game and takes a lambda that performs it on the game it is given.
 */
#include "engine/rules/map/maze_engine.h"

#include "core/plain_text.h"
#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/config/globals.h"
#include "engine/config/monster_data.h"
#include "engine/messages/actions.h"
#include "engine/messages/game_events.h"
#include "engine/player/records.h"
#include "engine/rules/guild/guild_engine.h"
#include "engine/rules/heroes/party_engine.h"
#include "tests/support/replay.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Engine;
using namespace Qor::Pb::Messages;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

const MazeDataId maze1("maze1");

// The run of the sandbox's maze: five sections of three dungeons, and the veteran's heroes h1 to h13.
struct MazeTest : testing::Test {
    TestGame Game;
    MazeEngine& Maze = *Game.Metagame().MazeEngine;
    PartyEngine& Parties = *Game.Metagame().PartyEngine;

    // A failed ASSERT leaves this helper but not the test that called it, which then goes on
    // without a maze. Told clears the events of the start, so that later checks see just their
    // own.
    void Start() {
        ASSERT_TRUE(Maze.ValidateOrStartMaze());
        Game.Told();
    }
    void Add(const std::vector<const char*>& heroes) {
        for (auto* hero : heroes) EXPECT_TRUE(Parties.TryAddToParty(PartyType::Maze, HeroId(hero))) << hero;
    }
    // Edits whichever party is current. The edit has to be opened before heroes are added, and
    // confirming it sends the parties to the server. The first hero takes the first slot, the
    // leader's, without whom the confirmation would fail.
    void MakeParty(const std::vector<const char*>& heroes) {
        Parties.BeginPartyEdit(PartyType::Maze);
        Add(heroes);
        ASSERT_TRUE(Parties.ConfirmParty(PartyType::Maze));
        Game.Told();
    }
    std::string Heroes(size_t party) {
        std::string text;
        // An empty slot adds a lone space, so h3 and h4 in a party of five read "h3 h4" and four
        // spaces.
        for (auto& hero : Maze.Parties().at(party)) text += hero.StringValue() + " ";
        return text;
    }
};

// --- sections ---

TEST_F(MazeTest, SectionsTradePlacesForEveryoneAlike) {
    auto& data = Game.Config().mazes.At(maze1);
    data.RandomSeed = "abc";
    data.Elements = {"", "Fire"};
    data.SectionIds.clear();
    for (auto* id : {"A", "B", "C", "D", "E"}) {
        data.SectionIds.emplace_back(id);
        Game.Config().sections.Add(SectionDataId(id)).Id = SectionDataId(id);
    }
    // Sets one flag for each of the five places and reads the sections again, so the order must
    // follow the flags as they now stand and not an earlier result.
    auto order = [&](std::vector<bool> moving) {
        data.ShuffleSections = std::move(moving);
        std::string text;
        for (auto* section : Maze.GetMazeSections(maze1)) text += section->Id.StringValue();
        return text;
    };
    EXPECT_EQ(order({true, true, true, true, true}), "AEBCD");
    // B and D stay in places 1 and 3, whose flags are false, while A, C and E trade the other
    // three.
    EXPECT_EQ(order({true, false, true, false, true}), "EBADC");
    // Without a usable entry a place gets a pair that differs from place to place: 0 has an empty
    // text, 1 a single element, and 3 lies past the end of the list.
    EXPECT_THAT(Maze.GetMazeElements(maze1, 0), ElementsAre(Elements::Fire, Elements::Dark));
    EXPECT_THAT(Maze.GetMazeElements(maze1, 1), ElementsAre(Elements::Dark, Elements::Fire));       // a single one doesn't count
    EXPECT_THAT(Maze.GetMazeElements(maze1, 3), ElementsAre(Elements::Light, Elements::Light));
    data.Elements[0] = "Water-Dark-Nature";
    EXPECT_THAT(Maze.GetMazeElements(maze1, 0), ElementsAre(Elements::Water, Elements::Dark, Elements::Nature));
}

TEST_F(MazeTest, DungeonsOpenOneAfterAnother) {
    Start();
    auto sections = Maze.GetMazeSections(maze1);
    auto look = [&] {
        std::string states;
        for (auto* section : sections)
            for (auto& dungeon : section->DungeonIds) {
                auto state = Maze.GetDungeonState(maze1, dungeon);
                states += state == DungeonState::Completed ? 'c' : state == DungeonState::Open ? 'o' : '.';
            }
        return Format("{0} {1} {2}", states, Maze.GetCurrentGlobalDungeonIndex(), Maze.CurrentMazeDungeonId());
    };
    // The current section is asked for anew in each round, because it changes after three
    // dungeons.
    auto win = [&](int32_t dungeons) {
        while (dungeons-- > 0) Maze.IncrementSectionCurrentDungeonIndex(Maze.CurrentMazeSectionId());
    };
    EXPECT_EQ(look(), "o.............. 0 maze1x1");
    EXPECT_FALSE(Maze.RestartAvailable());
    win(4);
    EXPECT_EQ(look(), Format("cccco.......... 4 {0}", sections[1]->DungeonIds[1]));
    EXPECT_TRUE(Maze.RestartAvailable());
    win(11);
    EXPECT_EQ(look(), "ccccccccccccccc 15 maze5x3");
    // Leads from the number of completed dungeons to the place of the last completed one: 4 means
    // index 3, which is section 1, dungeon 0. None completed gives dungeon -1, and 16 runs on into
    // section 5, past the last of the maze.
    const std::pair<int32_t, std::pair<int32_t, int32_t>> places[] = {{0, {0, -1}}, {3, {0, 2}}, {4, {1, 0}}, {15, {4, 2}}, {16, {5, 0}}};
    for (auto& [completed, place] : places) EXPECT_EQ(Maze.GetSectionAndDungeonIndex(completed), place) << completed;
}

// --- monsters ---

TEST_F(MazeTest, RoomsAreFilledAlikeForEveryone) {
    auto& conf = Game.Config();
    struct Kind {
        const char* Id;
        Elements Element;
        int32_t Level, Size, Health;
    };
    for (auto& kind : {Kind{"f1", Elements::Fire, 5, 2, 1000}, {"f2", Elements::Fire, 5, 3, 500}, {"w1", Elements::Water, 4, 2, 800},
                       {"n1", Elements::Nature, 1, 1, 100}, {"b1", Elements::Fire, 10, 5, 3000}, {"b2", Elements::Dark, 10, 4, 4000}}) {
        auto monster = std::make_shared<MonsterData>();
        monster->Id = MonsterDataId(kind.Id);
        monster->Elements = {kind.Element};
        monster->Level = kind.Level;
        monster->Size = kind.Size;
        monster->Health = kind.Health;
        conf.monsters.Add(monster->Id, monster);
    }
    // Returns a reference, since the last room is changed further down and the change must reach
    // the config the engine reads.
    auto addRoom = [&](const char* id, std::vector<MonsterDataId> pool, int32_t level, int32_t enemies) -> RoomData& {
        auto& room = conf.rooms.Add(RoomDataId(id));
        room.MonsterPool = std::move(pool);
        room.MaxLevel = level;
        room.MaxEnemies = enemies;
        return room;
    };
    MonsterDataId f1("f1"), f2("f2"), w1("w1"), n1("n1");
    addRoom("first", {f1, f2, w1, n1}, 14, 4);
    auto& last = addRoom("last", {f1, w1}, 30, 3);
    DungeonId id("mz1");
    auto& dungeon = conf.dungeons.Add(id);
    dungeon.Id = id;
    dungeon.Rooms = {RoomDataId("first"), RoomDataId("last")};

    auto& maze = conf.mazes.At(maze1);
    maze.RandomSeed = "abc";
    maze.Elements = {"Fire-Water"};
    maze.ShuffleSections = {false};
    maze.SectionIds.resize(1);
    // mz1 stands second in its section, and its monsters get the second value of the multiplier
    // lists below: w1 has 800 * 0.7 = 560 health, the boss b1 3000 * 1.1 = 3300.
    conf.sections.At(maze.SectionIds[0]).DungeonIds = {DungeonId("dung1"), id};
    auto& multiplier = conf.mazeMonsterMultipliers.At(1);
    for (auto* usual : {&multiplier.HealthMultipliers, &multiplier.AreaStrengthMultipliers, &multiplier.DefenceMultipliers})
        *usual = {1, 0.7f};
    for (auto* ofBosses : {&multiplier.BossHealthMultipliers, &multiplier.BossAreaStrengthMultipliers, &multiplier.BossDefenceMultipliers})
        *ofBosses = {1, 1.1f};

    auto fill = [&](int32_t room) {
        // The noise is made anew for each fill, so that a fill doesn't continue the draws of the
        // one before it. Overrides runs parallel to Monsters and holds the multiplied health.
        auto filled = Maze.CreateMazeMonsters(MazeEngine::CreateMazeNoise(maze, dungeon), dungeon, room);
        std::string text;
        for (size_t i = 0; i < filled.Monsters.size(); i++)
            text += Format("{0} {1} ", filled.Monsters[i].Monster, filled.Overrides.at(i)->Health);
        return text;
    };
    // Levels 4 + 5 + 4 make 13, within the room's 14, and three monsters are within its 4. n1 is
    // of Nature, which the maze's Fire-Water lacks, and it appears in none of these fills although
    // it is in the pool.
    EXPECT_EQ(fill(0), "w1 560 f2 350 w1 560 ");
    last.DefinedMonsters = {MonsterDataId("b1")};
    EXPECT_EQ(fill(1), "b1 3300 w1 560 ");
    last.DefinedMonsters = {MonsterDataId("b2")};
    // Defined once, b2 still comes twice, and nobody from the pool joins in.
    EXPECT_EQ(fill(1), "b2 4400 b2 4400 ");

    // bosses of the dungeon's own, of whom one comes with his minions
    dungeon.OverrideDefinedMonsters = {MonsterDataId("b1")};
    dungeon.OverrideMonsterPool = {n1, w1};
    // The dungeon's bosses show up in the last of its two rooms, so room 0 is filled from the
    // override pool alone. In room 1, b1 replaces b2, whom the room itself still defines.
    EXPECT_EQ(fill(0), "w1 560 w1 560 w1 560 ");
    EXPECT_EQ(fill(1), "b1 3300 ");
    // Without this the dungeon's own boss comes alone; with it two w1 join him, which makes the
    // three enemies the room allows.
    dungeon.OverrideAllowMinions = true;
    EXPECT_EQ(fill(1), "b1 3300 w1 560 w1 560 ");
}

// --- a run ---

TEST_F(MazeTest, StartsAreSpreadWhenItOpens) {
    auto& globals = *Game.Config().globals;
    globals.MazeStartTimeLimit = 60;
    // Opened five seconds ago: StartDateMs and Now count milliseconds, while Pass takes seconds.
    // The first try comes too early within the 60 seconds over which starts are spread, so it is
    // refused and sends nothing. A minute later the wait is over for certain.
    Game.Config().mazes.At(maze1).StartDateMs = Game.Clock.Now - 5000;
    Game.Told();
    EXPECT_FALSE(Maze.ValidateOrStartMaze());
    EXPECT_THAT(Game.Told(), ElementsAre("Maze.ProcessingStart"));
    EXPECT_TRUE(Maze.StartingMaze());
    Game.Clock.Pass(60);
    EXPECT_TRUE(Maze.ValidateOrStartMaze());
    EXPECT_EQ(Game.Requests.Last<C2S_MazeStartNew>().MazeId, "maze1");
    EXPECT_EQ(Game.Requests.All.size(), 1u);
    EXPECT_TRUE(Maze.ValidateOrStartMaze());                                // it goes on
    EXPECT_EQ(Game.Requests.All.size(), 1u);
    ExpectRepeatable(Game, [](TestGame& server) { server.Metagame().MazeEngine->ValidateOrStartMaze(); });

    Game.Config().mazes.At(maze1).EndDateMs = Game.Clock.Now;
    // The moment of the end still belongs to the maze; one millisecond later it is over.
    EXPECT_EQ(Maze.GetCurrentMazeId(), maze1);                              // to the end
    Game.Clock.Now++;
    EXPECT_FALSE(Maze.ValidateOrStartMaze());
    EXPECT_THAT(Game.Told(), ElementsAre("Maze.NoActiveMaze"));
}

TEST_F(MazeTest, RestartsCostMoreEachTime) {
    Start();
    auto restart = [](TestGame& game) { game.Metagame().MazeEngine->RestartMaze([] {}); };
    int32_t gems = Game.Player().Gems();
    // Without a party or a finished dungeon a restart costs nothing and sends nothing; the one
    // request is that of the start.
    restart(Game);                                                          // nothing has changed yet
    EXPECT_EQ(Game.Requests.All.size(), 1u);
    // The price stops rising at 100. Each restart leaves an empty party behind, so a new one is
    // made in every round, and gems carries the running balance.
    for (int32_t price : {50, 100, 100}) {
        MakeParty({"h1", "h2"});
        Maze.IncrementSectionCurrentDungeonIndex(Maze.CurrentMazeSectionId());
        restart(Game);
        EXPECT_EQ(Game.Player().Gems(), gems -= price);
        EXPECT_EQ(Maze.CurrentMazeDungeonId(), DungeonId("maze1x1"));
        EXPECT_EQ(Heroes(0), "     ");
    }
    ExpectRepeatable(Game, restart);

    Maze.IncrementSectionCurrentDungeonIndex(Maze.CurrentMazeSectionId());
    // The dungeon just won would make a restart worth its price, but once the maze is over no gems
    // may be taken.
    Game.Config().mazes.At(maze1).EndDateMs = Game.Clock.Now - 1;           // while the question stood open
    restart(Game);
    EXPECT_EQ(Game.Player().Gems(), gems);
}

// --- parties ---

TEST_F(MazeTest, PartiesAreEditedAndDie) {
    Start();
    MakeParty({"h1", "h2"});
    auto sent = Game.Requests.Last<C2S_ConfirmMazeParty>();
    EXPECT_EQ(sent.EditedPartyIndex, 0);
    EXPECT_THAT(sent.Parties.at(0)->Party->Heroes, ElementsAre("h1", "h2", "", "", ""));

    // Two calls without an edit between them don't pile up parties. A new party that is confirmed
    // without heroes is dropped, and party 0 is the current one again.
    for (int touches = 0; touches < 2; touches++) Parties.CreateNewParty(PartyType::Maze);
    Parties.BeginPartyEdit(PartyType::Maze);                                // and nobody joins it
    EXPECT_TRUE(Parties.ConfirmParty(PartyType::Maze));
    EXPECT_EQ(Maze.CurrentPartyIndex(), 0);

    Parties.CreateNewParty(PartyType::Maze);
    EXPECT_EQ(Maze.CurrentPartyIndex(), 1);
    Parties.BeginPartyEdit(PartyType::Maze);
    EXPECT_FALSE(Parties.TryAddToParty(PartyType::Maze, HeroId("h2")));     // is in the other one
    Add({"h3", "h4"});
    ASSERT_TRUE(Parties.ConfirmParty(PartyType::Maze));
    EXPECT_EQ(Heroes(1), "h3 h4    ");
    EXPECT_EQ(Game.Requests.Last<C2S_ConfirmMazeParty>().SelectedPartyIndex, 1);

    Game.Told();                                                            // without a leader the edit goes on
    Parties.BeginPartyEdit(PartyType::Maze);
    // h3 holds the first slot, the leader's, and h4 doesn't move up by himself. ForcePartyLeader
    // puts him there, after which the same edit can be confirmed.
    Parties.TryRemoveFromParty(PartyType::Maze, HeroId("h3"));
    EXPECT_FALSE(Parties.ConfirmParty(PartyType::Maze));
    EXPECT_EQ(Game.Told().back(), "Party.NoLeader");
    Parties.ForcePartyLeader(PartyType::Maze);
    EXPECT_TRUE(Parties.ConfirmParty(PartyType::Maze));
    EXPECT_EQ(Heroes(1), "h4     ");

    Parties.BeginPartyEdit(PartyType::Maze);                                // emptied, it goes
    Parties.TryRemoveFromParty(PartyType::Maze, HeroId("h4"));
    EXPECT_TRUE(Parties.ConfirmParty(PartyType::Maze));
    EXPECT_EQ(Maze.Parties().size(), 1u);

    // No fight is needed to lose a party: SanitizeParties removes one without health and counts
    // its heroes as dead.
    Maze.Parties()[0].Health = 0;
    Maze.SanitizeParties();
    EXPECT_THAT(Maze.Parties(), IsEmpty());
    EXPECT_TRUE(Maze.IsDead(HeroId("h1")) && Maze.IsDead(HeroId("h2")));
    // h4 had left before the loss. The empty id filled the free slots of the lost party, so it
    // must not be taken for a dead hero.
    EXPECT_FALSE(Maze.IsDead(HeroId("h4")) || Maze.IsDead(HeroId()));
    EXPECT_FALSE(Parties.IsDead(HeroId("h1"), PartyType::Normal));
    // No party is left to edit, so an empty one is put in first; h1 is then refused because he is
    // dead.
    Maze.SetEmptyParty();
    Parties.BeginPartyEdit(PartyType::Maze);
    EXPECT_FALSE(Parties.TryAddToParty(PartyType::Maze, HeroId("h1")));
}

TEST_F(MazeTest, ANewPartyBeginsWithoutHeroes) {
    Start();
    MakeParty({"h1", "h2"});
    Parties.BeginPartyEdit(PartyType::Maze);
    Parties.TryRemoveFromParty(PartyType::Maze, HeroId("h1"));
    EXPECT_FALSE(Parties.ConfirmParty(PartyType::Maze));                    // and the player leaves it at that
    Parties.CreateNewParty(PartyType::Maze);
    MakeParty({"h3"});
    // The refused edit stays with party 0, which has lost h1 and so its leader, while h3 goes into
    // a party of his own.
    EXPECT_EQ(Heroes(0), " h2    ");
    EXPECT_EQ(Heroes(1), "h3     ");
}

TEST_F(MazeTest, ANewPartyThatIsRefusedCanBeGoneOnWith) {
    Start();
    MakeParty({"h1"});
    Parties.CreateNewParty(PartyType::Maze);
    Parties.BeginPartyEdit(PartyType::Maze);
    Parties.TryAddToParty(PartyType::Maze, HeroId("h2"), 1);
    EXPECT_FALSE(Parties.ConfirmParty(PartyType::Maze)) << "nobody leads it";
    EXPECT_THAT(Maze.CurrentParty().Heroes(), testing::Contains(HeroId("h2"))) << "the player still sees him";
    Parties.TryAddToParty(PartyType::Maze, HeroId("h3"), 0);
    ASSERT_TRUE(Parties.ConfirmParty(PartyType::Maze));
    EXPECT_EQ(Heroes(1), "h3 h2    ");
    // The refused attempt must not leave a party of its own behind: that of h1 and this one make
    // two.
    EXPECT_EQ(Maze.Parties().size(), 2u);
}

TEST_F(MazeTest, APartyOfAnotherMazeIsANewOne) {
    Start();
    MakeParty({"h1"});
    Parties.CreateNewParty(PartyType::Maze);
    MakeParty({"h2"});
    Parties.BeginPartyEdit(PartyType::Maze);
    // The open edit belongs to a party from before the reset, so what is confirmed later must not
    // be matched to it. The second round resets while a new party is still unconfirmed, and h3
    // must nevertheless end up in a party of his own.
    Maze.ResetMaze();                                                       // while the editor is open
    MakeParty({"h1"});
    Maze.BeginPartyEdit(Maze.Parties()[0]);
    Parties.CreateNewParty(PartyType::Maze);
    Parties.BeginPartyEdit(PartyType::Maze);
    Add({"h3"});
    Maze.ResetMaze();
    ASSERT_TRUE(Parties.ConfirmParty(PartyType::Maze));
    EXPECT_EQ(Heroes(Maze.Parties().size() - 1), "h3     ");
}

TEST_F(MazeTest, EditsAreRepeatable) {
    auto edit = [](TestGame& game) {
        auto& parties = *game.Metagame().PartyEngine;
        // Loading is part of the edit, so that a game handed in by ExpectRepeatable also has its
        // parties loaded before the edit opens.
        game.Metagame().MazeEngine->LoadParties();
        parties.BeginPartyEdit(PartyType::Maze);
        parties.TryAddToParty(PartyType::Maze, HeroId("h6"));
        EXPECT_TRUE(parties.ConfirmParty(PartyType::Maze));
    };
    Start();
    edit(Game);
    ExpectRepeatable(Game, edit);
}

// --- what the guild does ---

std::shared_ptr<Pb::Game::GuildState> MakeOwls() {
    // Made afresh on each call, so that two games don't share one guild state. The veteran is the
    // player himself.
    auto guild = std::make_shared<Pb::Game::GuildState>();
    guild->Id = "owls";
    for (auto* id : {"veteran", "p2", "p3"}) AddRecord(guild->Members, &Pb::Game::GuildMember::PlayerId, id);
    return guild;
}

struct MazeGuildTest : MazeTest {
    MazeGuildTest() { Game.Metagame().GuildEngine->SetGuildState(MakeOwls()); }

    void LoseParty() {                                                      // of h1 and h2
        Start();
        MakeParty({"h1", "h2"});
        // The order matters: the party is sanitized while its health is 0, then an empty one takes
        // its place, and saving comes last so that it covers both changes.
        Maze.Parties()[0].Health = 0;
        Maze.SanitizeParties();
        Maze.SetEmptyParty();
        Maze.SaveParties();
    }
    static std::shared_ptr<Pb::Game::MazeReviveRequest> Ask(const char* member, int32_t received = 0) {
        auto request = std::make_shared<Pb::Game::MazeReviveRequest>();
        request->MazeId = "maze1";
        request->RequesterId = member;
        // Twice what one HealLarge gives, so a single gift leaves the request open.
        request->RequiredHeal = 3000;
        request->ReceivedHeal = received;
        return request;
    }
    void Update(std::shared_ptr<Pb::Game::MazeReviveRequest> request) {
        MazeReviveRequestUpdateAction update;
        update.Request = std::move(request);
        Game.Do(update);
    }
    void Answer(S2C_MazeReviveRequestResult::ResultCode result) {
        MazeReviveRequestResultAction answer;
        answer.Result = int32_t(result);
        Game.Do(answer);
    }
};

TEST_F(MazeGuildTest, RevivesTheDead) {
    LoseParty();
    // With true as the last argument the request goes out. Without it the call returns false for a
    // dead hero, and the player is just told Maze.RequestRevive.
    auto ask = [](TestGame& game) { return game.Metagame().MazeEngine->TryRequestHeroRevive(HeroId("h1"), [] {}, true); };
    EXPECT_FALSE(Maze.TryRequestHeroRevive(HeroId("h3"), [] {}));
    EXPECT_FALSE(Maze.TryRequestHeroRevive(HeroId("h1"), [] {}));
    EXPECT_THAT(Game.Told(), ElementsAre("Maze.RequestRevive.HeroNotDead", "Maze.RequestRevive"));
    ASSERT_TRUE(ask(Game));
    ExpectRepeatable(Game, [&](TestGame& server) {
        server.Metagame().GuildEngine->SetGuildState(MakeOwls());
        ask(server);
    });
    int32_t required = Game.Requests.Last<C2S_MazeReviveRequest>().Request->RequiredHeal;
    EXPECT_EQ(required, Maze.HeroReviveHealRequired(HeroDataId("FireBrakka3")));
    Answer(S2C_MazeReviveRequestResult::ResultCode::Success);

    // 53 percent of the need: enough to report progress, but not to claim the hero.
    auto helped = Ask("veteran", required * 53 / 100);
    helped->HeroId = "h1";
    helped->RequiredHeal = required;
    AddRecord(helped->Donations, &Pb::Game::MazeReviveDonation::DonatorId, "p2");
    Game.Told();
    Update(helped);
    EXPECT_FALSE(Maze.TryClaimHeroRevive());
    EXPECT_THAT(Game.Told(), ElementsAre("Maze.ReviveDonationReceived", "GuildFeedUpdatedEvent", "Maze.ReviveProgress"));
    // The engine holds this same object, so raising the sum here completes the request without
    // another Update.
    helped->ReceivedHeal = required;
    EXPECT_TRUE(Maze.IsRevived(HeroId("h1")));
    EXPECT_TRUE(Maze.TryClaimHeroRevive());
    // The claim was made on this same object, so it is set back to in progress before the replay
    // passes it to another game.
    helped->Status = Pb::Game::MazeReviveRequest::RequestState::InProgress;
    ExpectRepeatable(Game, [&](TestGame& server) {
        server.Metagame().GuildEngine->SetGuildState(MakeOwls());
        MazeReviveRequestUpdateAction update;
        update.Request = helped;
        server.Do(update);
        server.Metagame().MazeEngine->TryClaimHeroRevive();
    });
    EXPECT_FALSE(Maze.IsDead(HeroId("h1")));
    EXPECT_TRUE(Maze.IsDead(HeroId("h2")));
    EXPECT_FALSE(Maze.IsReviving(HeroId("h1")));
    Game.Told();
    EXPECT_FALSE(Maze.TryRequestHeroRevive(HeroId("h2"), [] {}));
    EXPECT_THAT(Game.Told(), ElementsAre("Maze.RequestRevive.Cooldown"));
    // Eight hours end the cooldown. The answer is still false, but it now comes with
    // Maze.RequestRevive, as it did before the first request.
    Game.Clock.Pass(8 * 3600);
    EXPECT_FALSE(Maze.TryRequestHeroRevive(HeroId("h2"), [] {}));
    EXPECT_THAT(Game.Told(), ElementsAre("Maze.RequestRevive"));
}

// A refused request is taken back, but not that of a member who has asked since.
TEST_F(MazeGuildTest, TakesBackARefusedRequest) {
    LoseParty();
    ASSERT_TRUE(Maze.TryRequestHeroRevive(HeroId("h1"), [] {}, true));
    Update(Ask("p2"));
    Game.Told();
    Answer(S2C_MazeReviveRequestResult::ResultCode::NotAllowed);
    EXPECT_THAT(Game.Told(), ElementsAre("GuildFeedUpdatedEvent", "Maze.RequestRevive.NotAllowed"));
    ASSERT_EQ(Maze.GetReviveRequests().size(), 1u);
    EXPECT_EQ(Maze.GetReviveRequests()[0]->RequesterId, "p2");
    // 0 takes back the time of the refused request, so no cooldown holds and h1 can be asked for
    // again at once.
    EXPECT_EQ(Game.Requests.Last<C2S_MazeReviveRequestFail>().LastReviveRequested->MillisecondsSinceEpoch, 0);
    EXPECT_TRUE(Maze.TryRequestHeroRevive(HeroId("h1"), [] {}, true));
}

TEST_F(MazeGuildTest, PotionsHelpMembersOnce) {
    Start();
    const PlayerId p2("p2"), own("veteran");
    const ItemDataId potion("HealLarge");
    auto give = [&](const PlayerId& to, const ItemDataId& item) {
        bool given = Maze.TryDonateToReviveRequest(to, item);
        auto told = Game.Told();
        // Gives the last thing the player was told on a refusal, which tells the reasons apart.
        return given ? "given" : told.empty() ? "" : told.back();
    };
    Update(Ask("p2"));
    Game.Told();
    int32_t points = Game.Player().GuildPoints();
    EXPECT_EQ(give(p2, ItemDataId()), "Maze.ReviveDonate.NoItem");
    EXPECT_EQ(give(p2, ItemDataId("Rage")), "Maze.ReviveDonate.NotEnoughItems");
    EXPECT_EQ(give(own, potion), "Maze.ReviveDonate.OwnRequest");
    EXPECT_EQ(give(PlayerId("p3"), potion), "Maze.ReviveDonate.NoRequest");
    EXPECT_EQ(give(p2, potion), "given");
    EXPECT_EQ(Game.Player().GuildPoints(), points + 5);
    EXPECT_EQ(Game.Player().GetItemCount(potion), 9);
    EXPECT_EQ(Maze.GetReviveRequests()[0]->ReceivedHeal, 1500);
    // With 1500 of 3000 the request is still open; what is refused is a second gift from the same
    // member.
    EXPECT_EQ(give(p2, potion), "Maze.ReviveDonate.AlreadyDonated");
    ExpectRepeatable(Game, [&](TestGame& server) {
        server.Metagame().GuildEngine->SetGuildState(MakeOwls());
        MazeReviveRequestUpdateAction update;
        // A new request, as the one above already carries the veteran's donation.
        update.Request = Ask("p2");
        server.Do(update);
        server.Metagame().MazeEngine->TryDonateToReviveRequest(p2, potion);
    });
}

TEST_F(MazeGuildTest, RewardsOfASectionAreForAllMembers) {
    auto reward = [](const char* section) {
        MazeGuildRewardUpdateAction update;
        update.Reward = std::make_shared<Pb::Game::MazeGuildReward>();
        update.Reward->MazeId = "maze1";
        update.Reward->SectionId = section;
        update.Reward->RewarderId = "p2";
        update.Reward->MemberIds = {"p3", "veteran"};
        return update;
    };
    auto claim = [](TestGame& game) {
        return game.Metagame().MazeEngine->TryClaimMazeGuildReward(PlayerId("p2"), MazeDataId("maze1"), SectionDataId("section1"));
    };
    auto rewarder = std::make_shared<Pb::Game::PublicPlayerInfo>();
    rewarder->PlayerId = "p2";
    // A member's name may carry markup, and it has to reach the event as plain text.
    rewarder->Name = "<size=200>Eve";
    PlayerInfoUpdateAction known;
    known.Players = {rewarder};
    Game.Do(known);
    Game.Told();
    Game.Do(reward("section1"));
    EXPECT_EQ(Format("{0}", Game.Last<InfoEvent>()->DescriptionVariables.at(0)), AsPlainText(rewarder->Name.Get()));
    Game.Do(reward("section5"));
    Game.Do(reward("section5"));                                            // known already
    EXPECT_THAT(Game.Told(), ElementsAre("Maze.GuildRewardReceived", "GuildFeedUpdatedEvent", "Maze.GuildRewardReceived",
                                         "GuildFeedUpdatedEvent", "GuildFeedUpdatedEvent"));
    Game.Do(reward("section of an older maze"));                            // nobody can take it any more
    // Both rewards come from p2 and share one bundle, while the one for the unknown section is in
    // none.
    ASSERT_EQ(Maze.GetBundledGuildRewards().size(), 1u);
    EXPECT_EQ(Maze.GetBundledGuildRewards()[0].size(), 2u);
    int32_t gems = Game.Player().Gems(), points = Game.Player().MazePoints();
    EXPECT_TRUE(claim(Game));
    EXPECT_EQ(Game.Player().Gems(), gems + 5);
    EXPECT_EQ(Game.Player().MazePoints(), points + 10);
    EXPECT_FALSE(claim(Game));
    // The reward of section1 is used up by the claim, which leaves that of section5.
    EXPECT_EQ(Maze.GetGuildRewards().size(), 1u);
    ExpectRepeatable(Game, [&](TestGame& server) {
        server.Metagame().GuildEngine->SetGuildState(MakeOwls());
        server.Do(reward("section1"));
        claim(server);
    });
}

}
