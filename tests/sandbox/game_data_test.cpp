/*
 * Checks that the sandbox's game data fit together and make a game that can be played. Some tests
 * read the written config and look up columns by name through the record tables; others load it
 * into a TestGame and ask the game's own rules; a few play real battles to the end. Most loops go
 * on after a failure and name the row, so one run shows the rows that need work. Nothing is shared
 * between the tests but the two lookup helpers and the list of references, so their order doesn't
 * matter.
 */
#include "client/battle/auto_play.h"
#include "core/format.h"
#include "engine/battle/battle_monster.h"
#include "engine/battle/units.h"
#include "engine/config/chest_data.h"
#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/config/event_data.h"
#include "engine/config/globals.h"
#include "engine/config/hero_data.h"
#include "engine/config/monster_data.h"
#include "engine/config/product_data.h"
#include "engine/config/quest_data.h"
#include "engine/config/rune_data.h"
#include "engine/player/hero.h"
#include "engine/rules/chests/inventory_engine.h"
#include "engine/rules/guild/guild_boss_engine.h"
#include "engine/rules/heroes/awaken_engine.h"
#include "engine/rules/heroes/hero_search_engine.h"
#include "engine/rules/heroes/party_engine.h"
#include "engine/rules/map/dungeon_engine.h"
#include "engine/rules/map/dungeon_monsters.h"
#include "engine/rules/map/maze_engine.h"
#include "protocol/codec.h"
#include "protocol/config.h"
#include "protocol/messages.h"
#include "sandbox/game_data.h"
#include "tests/support/battle_run.h"
#include "tests/support/game_run.h"

#include <gmock/gmock.h>

#include <map>
#include <ranges>
#include <regex>
#include <set>
#include <string>
#include <vector>

using namespace Qor;
using namespace Qor::Engine;
using Texts = std::vector<std::string>;

// Throws instead of returning nothing, so a misspelt name in the list of references ends the test
// with the name in the message.
static const Pb::FieldInfo& Field(const Pb::RecordInfo& record, std::string_view name) {
    for (auto& field : record.Fields)
        if (field.Name == name) return field;
    throw std::invalid_argument(Format("{0} has no field {1}", record.FullName, name));
}

// The texts of a field in all rows of a table, empty ones left out.
static Texts Column(const Pb::Config::GameConfig& game, std::string_view table, std::string_view column) {
    // Finds the list by its offset in the config and each value by its offset in the row, so one
    // function serves any table. The column must be of texts: its kind is not checked before the
    // cast.
    auto& rows = Field(game.RecordTable(), table);
    auto& field = Field(rows.Record->Info(), column);
    auto list = reinterpret_cast<const char*>(&game) + rows.Offset;
    Texts found;
    for (size_t i = 0; i < rows.Record->Size(list); i++) {
        auto value = static_cast<const char*>(rows.Record->At(list, i)) + field.Offset;
        // A single text and a list of texts are stored as different types. Both become a list
        // here, so the caller need not know which it was.
        auto texts = field.Repeated ? *reinterpret_cast<const Texts*>(value) : Texts{*reinterpret_cast<const Pb::Text*>(value)};
        found.insert(found.end(), texts.begin(), texts.end());
    }
    // An empty text means that the row refers to nothing, which is allowed and must not count as
    // an unknown id.
    std::erase(found, "");
    return found;
}

// Each text in this column of the table must be the Id of a row in the target table. A new column
// that names rows elsewhere needs an entry below to be checked.
struct Reference {
    const char *Table, *Column, *Target;
};
static const Reference references[] = {
    {"Heroes", "LeaderSkill", "Skills"}, {"Heroes", "Abilities", "Abilities"}, {"Heroes", "ComboAbilities", "Abilities"},
    {"Heroes", "NextForm", "Heroes"}, {"Heroes", "PreviousForm", "Heroes"}, {"Heroes", "EvolveCostTrack", "EvolveTracks"},
    {"Heroes", "CustomSellTrackId", "HeroCustomSellTracks"}, {"Heroes", "CaptureLootId", "HeroCaptureLoots"},
    {"Abilities", "ComboHeroes", "Heroes"}, {"Monsters", "CaptureId", "Heroes"}, {"Monsters", "Ability", "Abilities"},
    {"Monsters", "AchievementIds", "Achievements"}, {"MonsterPools", "MonsterIds", "Monsters"}, {"Rooms", "DefinedMonsters", "Monsters"},
    {"Rooms", "TutorialSlideId", "TutorialSlides"}, {"Dungeons", "Rooms", "Rooms"}, {"Dungeons", "NextDungeonId", "Dungeons"},
    {"Dungeons", "RareMonsters", "Monsters"}, {"Dungeons", "CommonChestId", "Chests"},
    {"Dungeons", "RareChestId", "Chests"}, {"Dungeons", "EpicChestId", "Chests"}, {"Dungeons", "LegendaryChestId", "Chests"},
    {"Dungeons", "OneTimeChestId", "Chests"}, {"Worlds", "AreaIds", "Areas"}, {"Areas", "DungeonIds", "Dungeons"},
    {"Areas", "NightmareDungeonIds", "Dungeons"}, {"Areas", "HellDungeonIds", "Dungeons"}, {"Mazes", "SectionIds", "Sections"},
    {"Sections", "DungeonIds", "Dungeons"}, {"Sections", "BossIds", "Monsters"}, {"Events", "DungeonIds", "Dungeons"},
    {"PortalEvents", "DungeonIds", "Dungeons"}, {"PortalEvents", "KeyId", "PortalKeys"}, {"GuildBossEvents", "DungeonId", "Dungeons"},
    {"GuildBossEvents", "MonsterIds", "Monsters"}, {"GuildBossEvents", "PersonalRewardTiers", "GuildBossRewards"},
    {"GuildBossEvents", "GuildRewardTiers", "GuildBossRewards"}, {"GuildBossEvents", "RewardHeroId", "Heroes"},
    {"Chests", "CommonPools", "ChestPools"}, {"Chests", "RarePools", "ChestPools"}, {"Chests", "AdPool", "ChestPools"},
    {"ChestPools", "Items", "Items"}, {"ChestPools", "Heroes", "Heroes"}, {"Summon", "Pools", "SummonPools"},
    {"Summon", "FirstPool", "SummonPools"}, {"Summon", "BundlePools", "SummonPools"}, {"Summon", "HighlightHeroIds", "Heroes"},
    {"SummonPools", "HeroIds", "Heroes"}, {"HeroCraftDatas", "HeroIds", "Heroes"}, {"SuperiorHeroDatas", "Id", "Heroes"},
    {"Items", "MaterialRequirements", "Items"}, {"Products", "RewardChest", "Chests"}, {"Products", "RewardHeroes", "Heroes"},
    {"Products", "NotificationId", "Notifications"}, {"Achievements", "PrequisiteIds", "Achievements"},
    {"Achievements", "NextAchievementId", "Achievements"}, {"DailyQuestBatches", "QuestIds", "DailyQuests"},
    {"DailyQuestBatches", "CompleteAllQuest", "DailyQuests"}, {"DailyQuestBatches", "BoostIds", "DailyBoosts"},
    {"DailyQuestRewards", "RewardId", "Rewards"}, {"DailyBoostRewards", "RewardId", "Rewards"},
    {"DailyRewards", "ElementHeroIds", "Heroes"}, {"DailyRewardMonths", "HeroId", "Heroes"}, {"PvpLeagues", "CommonChestId", "Chests"},
    {"PlayerLevelProgression", "FreeChestId", "Chests"}, {"PlayerLevelProgression", "GrandChestId", "Chests"}};

TEST(GameData, EveryReferenceLeadsToARow) {
    auto game = Pb::Read<Pb::Config::GameConfig>(Sandbox::GameConfigBytes());
    for (auto& [table, column, target] : references) {
        auto ids = Column(game, target, "Id");
        std::set<std::string> known(ids.begin(), ids.end());
        // The set drops repeated ids, so a difference in size means that two rows share one.
        EXPECT_EQ(known.size(), ids.size()) << target << " has an id twice";
        auto named = Column(game, table, column);
        // A column without any value would pass the loop below unseen.
        EXPECT_FALSE(named.empty()) << table << "." << column << " is never used";
        for (auto& id : named) EXPECT_TRUE(known.contains(id)) << table << "." << column << " names " << id;
    }
    auto pools = Column(game, "MonsterPools", "Id");
    // A room writes one more character before and after the pool's id, and these are cut off:
    // "[abc]" would become "abc".
    for (auto& pool : Column(game, "Rooms", "MonsterPool")) EXPECT_THAT(pools, testing::Contains(pool.substr(1, pool.size() - 2)));
}

// Somebody who beats everybody goes wherever the map lets him, without a new login, and then opens what its stars are for.
TEST_F(GameRun, TheWholeMapCanBeWon) {
    // The data are changed before the game starts from them. Dungeons cost nothing and monsters
    // fall at a touch, so the test is about the way through the map and not about strength or
    // energy.
    for (auto& dungeon : World.Login->Config->Dungeons) dungeon->EnergyCost = 0;
    for (auto& monster : World.Login->Config->Monsters) {
        monster->Health = monster->AreaStrength = 1;
        monster->CaptureId = "";
    }
    ASSERT_TRUE(PollUntil<GameStartedEvent>());
    auto& map = *Game.Metagame().DungeonEngine;
    // Dungeons without an area are not on the map and are left out, here and in the check at the
    // end.
    auto isNext = [&](const DungeonId& id) {
        auto* dungeon = map.GetDungeon(id);
        return !dungeon->AreaId.IsEmpty() && dungeon->State == DungeonState::Open;
    };
    auto all = map.Dungeons();
    // The search starts at the front after each victory, because a dungeon that was closed before
    // may be open now. It ends when none is open, and relies on a won dungeon no longer being in
    // that state.
    for (auto next = all.begin(); (next = std::ranges::find_if(all, isNext)) != all.end();) {
        ASSERT_NO_FATAL_FAILURE(Enter(next->StringValue().c_str()));
        auto finished = PollUntil<NormalDungeonFinishedEvent>();
        ASSERT_TRUE(finished && finished->Won) << next->StringValue();
        Rest();
    }
    for (auto& id : all) EXPECT_TRUE(map.GetDungeon(id)->AreaId.IsEmpty() || map.HasFinished(id)) << id.StringValue();
    // Each entry of the list stands for one chest to open, in the order the rules give them out.
    // The id itself is used for the message alone.
    for (auto& chest : Game.Configs().globals->StarChestIds) EXPECT_TRUE(Game.Metagame().InventoryEngine->TryOpenStarChest()) << chest.StringValue();
}

// The results of the maze don't tell of anybody.
TEST(GameData, NobodyIsCaughtInTheMaze) {
    TestGame game;
    auto& conf = game.Config();
    // Looks at whoever may appear in a maze dungeon according to the rules, rather than at a
    // single battle.
    for (auto& [id, dungeon] : conf.dungeons)
        if (dungeon.IsMazeDungeon)
            for (auto& entry : GetMonstersInDungeon(conf, dungeon)) EXPECT_TRUE(conf.monsters.At(entry.Id)->CaptureId.IsEmpty()) << entry.Id.StringValue();
}

// Nobody heals between its doors.
TEST(GameData, WhomTheMazeOpensForWinsItsFirstHall) {
    // A GameRun is made here by hand, several in one test, and not by the test framework. It is a
    // test class all the same, so it needs a body, which is never run. The number makes the
    // players' states differ.
    struct Apprentice : GameRun {
        explicit Apprentice(int32_t number) : GameRun("apprentice", [=](auto& state) { state.RunningDungeonId = number; }) {}
        void TestBody() override {}
        bool Wins(const DungeonId& door) {
            Enter(door.StringValue().c_str());
            // Nothing is returned when the battle doesn't finish, and that counts as lost.
            auto finished = PollUntil<MazeDungeonFinishedEvent>();
            Rest();
            return finished && finished->Won;
        }
    };
    int32_t doors = 0;
    for (int32_t number = 1; number <= 5; number++) {
        Apprentice player(number);
        ASSERT_TRUE(player.PollUntil<GameStartedEvent>());
        auto& maze = *player.Game.Metagame().MazeEngine;
        ASSERT_TRUE(maze.ValidateOrStartMaze());
        // The party is set once for all three doors, so wounds from the first are still there at
        // the third.
        maze.SetPartyInternal(0, player.Game.Metagame().PartyEngine->GetCurrentParty(PartyType::Normal).Heroes(), true);
        // The condition plays the door, and the body counts it when it was won. The first defeat
        // ends the player's run, and the dungeon's id is asked for anew at each door.
        for (int32_t door = 0; door < 3 && player.Wins(maze.CurrentMazeDungeonId()); door++) doors++;
    }
    EXPECT_GT(doors, 10);                                                   // of 15: who uses no ability needs some luck at the third
}

// Nobody saves up for what never comes.
TEST(GameData, WhateverIsAskedForIsGivenSomewhere) {
    TestGame game;
    auto& conf = game.Config();
    auto& inventory = *game.Metagame().InventoryEngine;
    auto gives = [](bool given, const std::string& what) { EXPECT_TRUE(given) << "Nothing gives " << what; };
    // Takes the chance and the list as pointers to members, so the same search serves items and
    // scrolls. A pool that lists something but has a chance of 0 for its kind doesn't give it.
    auto areInChests = [&](int32_t ChestPoolData::*chance, auto list, const auto& what) {
        return std::ranges::any_of(conf.chestPools, [&](auto& pool) { return pool.second.*chance > 0 && std::ranges::count(pool.second.*list, what) > 0; });
    };
    for (auto& [id, item] : conf.items)
        gives(inventory.CanCraftItem(id) || areInChests(&ChestPoolData::ItemChance, &ChestPoolData::Items, id), id.StringValue());
    for (auto& [type, scroll] : conf.scrolls)
        gives(inventory.CanCraftScroll(type) || areInChests(&ChestPoolData::ScrollChance, &ChestPoolData::ScrollTypeRange, int32_t(type)),
              Format("{0} scrolls", type));
    for (auto& [id, portal] : conf.portalEvents) gives(conf.portalKeys.At(portal.KeyId).Time > 0, portal.KeyId.StringValue());

    // Gathers the heroes that recipes and awakenings ask for. A set, because many recipes want the
    // same one and one message for it is enough.
    std::set<HeroDataId> asked;
    for (auto& [id, hero] : conf.heroes)
        for (auto& material : hero.EvolveMaterials) asked.insert(material.HeroDataId);
    for (auto& [id, recipe] : conf.superiorHeroDatas)
        for (auto& material : recipe.Materials) asked.insert(material.HeroDataId);
    // Such a material names no particular hero, so there is no source to look for.
    asked.erase(HeroDataId());                                              // somebody of a star count
    for (auto list : {&Globals::AllHeroIds, &Globals::AwakenMaterialIds, &Globals::AwakenConvertIds, &Globals::AwakenReinforceIds,
                      &Globals::AwakenReinforceSilverIds, &Globals::AwakenReinforceGoldIds})
        for (auto& hero : *conf.globals.*list) asked.insert(hero);
    for (auto& hero : asked) gives(!game.Metagame().HeroSearchEngine->FindHeroSources(hero).empty(), hero.StringValue());

    int32_t moondust = 0, stardust = 0;                                     // left by monsters in place of a hero
    for (auto& [id, monster] : conf.monsters) {
        auto* hero = conf.heroes.Find(monster->CaptureId);
        auto* loot = hero ? conf.heroCaptureLootDatas.Find(hero->CaptureLootId) : nullptr;
        // Monsters that leave no hero, or a hero without loot, add nothing.
        if (!loot) continue;
        moondust += loot->EvolveCurrencyChance;
        stardust += loot->PremiumEvolveCurrencyChance;
    }
    // The sums only tell whether at least one monster has a chance at all; their size means
    // nothing.
    gives(moondust > 0, "moondust");
    gives(stardust > 0, "stardust");

    // The server's offers have to be added before the pieces are gathered, because products may
    // give pieces as well.
    conf.AddOffers(Pb::Read<Pb::Messages::S2C_ProductList>(Sandbox::Messages().at("S2C_ProductList")).Products, "EN");
    std::vector<HeroPieceRewards> pieces{conf.guildShopData->HeroPieces, conf.pvpShopData->HeroPieces};
    for (auto& [id, item] : conf.mazeShopItems) pieces.push_back(item.HeroPieces);
    for (auto& [id, pool] : conf.chestPools) pieces.push_back(pool.HeroPieces);
    for (auto& product : conf.Products) pieces.push_back(product->RewardHeroPieces);
    // Here the question is turned round: whatever is given must be of use. Universal pieces fit by
    // themselves, others need a craft row with their name.
    for (auto& piece : std::views::join(pieces))
        EXPECT_TRUE(piece->Type == HeroPieceType::Universal || conf.heroCraftDatas.Contains(CraftDataId(piece->RawPieceString)))
            << "Nothing is made of pieces of " << piece->RawPieceString;
}

// The rules count points and steps, but only the server's records begin them.
TEST(GameData, PointsAndFeatsHaveABeginning) {
    for (auto& event : Pb::Read<Pb::Messages::S2C_DynamicEventInit>(Sandbox::Messages().at("S2C_DynamicEventInit")).Events) {
        // Gems don't come from the event's chests, so they count as given from the start. What
        // quests and shop ask for beyond that must be among the chests' points.
        std::set<std::string> given{"gems"}, asked;
        for (auto& points : event->Data->ChestPointRewards) given.insert(points->PointsId);
        for (auto& quest : event->Data->Quests) asked.insert(quest->PointsId);
        for (auto& item : event->Data->ShopItems) asked.insert(item->PointsId);
        for (auto& points : asked) EXPECT_TRUE(given.contains(points)) << "Nothing gives " << points;
    }
    std::set<std::string> begun;
    for (auto& feat : Pb::Read<Pb::Game::PlayerState>(Sandbox::PlayerBytes("new")).Achievements) begun.insert(feat->AchievementId);
    TestGame game;
    // Feats with a prerequisite are left out, as are those of other types. A persistent one
    // without any must be in the new player's record from the beginning.
    for (auto& [id, feat] : game.Config().achievements)
        if (feat.Type == AchievementType::Persistent && feat.PrequisiteIds.empty())
            EXPECT_TRUE(begun.contains(id.StringValue())) << "Nobody begins " << id.StringValue();
}

// Whoever pays with his keys is told of one end: the time or the runs.
TEST(GameData, PortalsCloseAsTheirQuestionSays) {
    auto game = Pb::Read<Pb::Config::GameConfig>(Sandbox::GameConfigBytes());
    // Compares two truths, so exactly one of them must hold. A portal with 60 for the time and 0
    // entries passes; one with both or with neither fails.
    for (auto& portal : game.PortalEvents) EXPECT_NE(portal->TimeOpen > 0, portal->Entries > 0) << portal->Id.Get();
}

TEST(GameData, EveryLevelOfARuneAddsSomething) {
    TestGame game;
    for (auto& [id, bonus] : game.Config().runeMainBonuses)
        for (auto* values : {&bonus.Star1, &bonus.Star2, &bonus.Star3, &bonus.Star4, &bonus.Star5, &bonus.Star6})
            EXPECT_EQ(std::ranges::adjacent_find(*values, std::greater_equal()), values->end()) << id.StringValue();
}

TEST(GameData, AnAceLeavesRoomForAnotherCard) {
    TestGame game;
    // The label has to exist among the cards, since the result of the search is used unchecked.
    auto card = [&](const char* label) { return *std::ranges::find(game.Config().cards, label, &Card::Label); };
    EXPECT_TRUE(Client::DrawsByItself(Hand({card("A"), card("4")}, 0))) << "automatic play stands at 15";
}

TEST(GameData, PoisonTakesAFewPercent) {
    TestGame game;
    for (auto& [id, ability] : game.Config().abilities)
        if (HasAny(ability.StateAdd, ActorStatus::Poisoned)) EXPECT_LE(GetStateDamageForAbility(ability, {1000, 1000, 1000}), 10) << id.StringValue();
}

TEST(GameData, AbilitiesTellWhatMayFail) {
    TestGame game;
    for (auto& [id, ability] : game.Config().abilities)
        if (ability.StateAdd != ActorStatus::None && ability.StateProb < 100)
            EXPECT_THAT(ability.Description(), testing::HasSubstr(Format("{0}%", ability.StateProb))) << id.StringValue();
}

TEST(GameData, ABossWearsItsScales) {
    EnteredBattle entered({"Boss1"});
    auto boss = entered.Battle.AllMonsters().at(0);
    auto state = entered.Battle.State();
    // Compared at the start of the battle, before any blow. With 1000 health the shield has to be
    // above 100.
    EXPECT_GT(state.GetMonsterShield(boss), state.GetMonsterMaxHealth(boss) / 10) << "a scratch breaks it";
}

TEST(GameData, AMonstersAbilityIsUsedAndNoStrongerThanItsBlow) {
    TestGame game;
    auto& conf = game.Config();
    for (auto& [id, monster] : conf.monsters)
        for (auto& ability : monster->Ability) {                            // every hero takes the damage, where a blow is shared
            // The product is the damage to a whole party. With four heroes an ability could do at
            // most 25 to each of them.
            EXPECT_LE(conf.abilities.At(ability).DamageMax * conf.globals->PartySize, 100) << id.StringValue();
            // With a chance of 0 the monster would have the ability and never use it.
            EXPECT_GT(monster->SpecialProb, 0) << id.StringValue();
        }
}

TEST(GameData, TheTitanGrowsALittleWithEachVictory) {
    TestGame game;
    auto& titan = *game.Metagame().GuildBossEngine;
    auto healthAt = [&](int32_t level) { return titan.GetCurrentGuildBossOverrideData(titan.GetActiveGuildBossEvent(), level)->Health; };
    // Starts at 2, as each level is measured against the one before. After 100 health the next
    // level must stay below 150.
    for (int32_t level = 2; level <= 50; level++)                           // where the last prize waits
        EXPECT_LT(healthAt(level), healthAt(level - 1) * 3 / 2) << level;
}

TEST(GameData, AGuildsPlaceCounts) {                                        // there are only a few
    TestGame game;
    auto& titan = *game.Metagame().GuildBossEngine;
    auto& event = game.Config().guildBossEvents.At(titan.GetActiveGuildBossEvent());
    // The places 0 and 1 must lead to different rewards. With so few guilds, wide steps would give
    // the same to all of them.
    EXPECT_NE(titan.GetGuildBossGuildRewardIndex(event, 0), titan.GetGuildBossGuildRewardIndex(event, 1));
}

TEST(GameData, AQuestsGoldGrowsALittleWithEachLevel) {
    TestGame game;
    auto& conf = game.Config();
    for (auto& [id, rewards] : conf.dailyQuestRewards)
        for (size_t i = 1; i < rewards.size(); i++)
            EXPECT_LE(conf.rewards.At(rewards[i].RewardId).Gold, 2 * conf.rewards.At(rewards[i - 1].RewardId).Gold) << rewards[i].RewardId.StringValue();
}

// The screen shows these stars for each skill, and refuses heroes with others.
TEST(GameData, AnAwakeningTakesWhoHasItsStars) {
    TestGame game;
    auto& conf = game.Config();
    for (auto list : {&Globals::AwakenMaterialIds, &Globals::AwakenConvertIds, &Globals::AwakenReinforceIds, &Globals::AwakenReinforceSilverIds,
                      &Globals::AwakenReinforceGoldIds})
        for (int32_t slot = 0; slot < Hero::AwakenSlots; slot++)
            EXPECT_EQ(conf.heroes.At((*conf.globals.*list).at(size_t(slot))).Stars, AwakenEngine::AwakenSkillStarRequirement(slot));
}

TEST(GameData, MonstersHaveADefenceToPierce) {
    // Two of the same kind, so that each blow meets an unhurt monster and the penetration is the
    // one difference between them. Without a defence to pierce, both wounds would be equal and the
    // test would fail.
    EnteredBattle entered({"FireGolem6", "FireGolem6"});
    auto wound = [&](size_t monster, int32_t penetration) {
        auto struck = entered.Battle.GetMonster(entered.Battle.AllMonsters().at(monster));
        return struck->ReceiveBlow({.Strength = 500, .ArmorPenetration = penetration})->BaseDamage;
    };
    EXPECT_LT(wound(0, 0), wound(1, 50));
}

// What monsters aim better is taken from every hero's dodging, of which an awakened skill gives 4 in a hundred.
TEST(GameData, DodgingAndAimingHelpInDungeons) {
    TestGame game;
    auto& monsters = game.Config().monsters;
    // The first check keeps the heroes' dodging worth its price, the second asks for at least one
    // monster that dodges, or else the heroes' aim would be of no use.
    for (auto& [id, monster] : monsters) EXPECT_EQ(monster->Accuracy, 0) << id.StringValue();
    EXPECT_TRUE(std::ranges::any_of(monsters, [](auto& entry) { return entry.second->DodgeChance > 0; })) << "Nobody has to be aimed at";
}

// The chances of forms count by stars. Whoever has none for his own comes only as he is listed.
TEST(GameData, HighlightedHeroesComeInSeveralForms) {
    auto game = Pb::Read<Pb::Config::GameConfig>(Sandbox::GameConfigBytes());
    // Serves the config's summons and those in the server's message, which have the same two lists
    // under different names.
    auto check = [&](auto& ids, auto& chances) {
        for (auto& hero : game.Heroes)
            if (std::ranges::count(ids, hero->Id.Get())) {
                // A highlighted hero must be listed in his first form, since the chances decide
                // about the later ones.
                EXPECT_EQ(hero->PreviousForm, "") << hero->Id.Get();
                // Stars count from 1 and the list from 0, so a hero of three stars needs a chance
                // above 0 at index 2. A list that is too short throws.
                EXPECT_GT(chances.at(size_t(hero->Stars) - 1), 0) << hero->Id.Get();
            }
    };
    for (auto& summon : game.Summon) check(summon->HighlightHeroIds, summon->HighlightFormChances);
    auto ofServer = Sandbox::Messages().at("S2C_HighlightedRareSummons");
    for (auto& summon : Pb::Read<Pb::Messages::S2C_HighlightedRareSummons>(ofServer).Summons) check(summon->HeroIds, summon->FormChances);
}

TEST(GameData, WhatIsShownHasAText) {
    auto game = Pb::Read<Pb::Config::GameConfig>(Sandbox::GameConfigBytes());
    std::set<std::string> keys;
    // An insertion that adds nothing means that the key was there before, so this also finds keys
    // that are given twice.
    for (auto& row : Pb::Read<Pb::Config::L10N>(Sandbox::TextsBytes()).Data) EXPECT_TRUE(keys.insert(row->Key).second) << row->Key.Get();
    for (auto [table, key] : {std::pair("Heroes", "hero.{0}.name"), {"Monsters", "monster.{0}.name"}, {"Dungeons", "dungeon.{0}.name"},
                              {"Areas", "area.{0}.name"}, {"Abilities", "ability.{0}.desc"}, {"Skills", "skill.{0}.desc"},
                              {"Items", "item.{0}.name"}, {"Chests", "chest.{0}.title"}, {"Achievements", "achievement.{0}.desc"},
                              {"DailyQuests", "dailyquest.{0}.desc"}, {"Products", "product.{0}.name"},
                              {"Notifications", "notification.{0}.title"}, {"Notifications", "notification.{0}.desc"}})
        for (auto& id : Column(game, table, "Id")) {
            std::string wanted = Format(key, id);
            // Ids may have capitals, but the keys of the texts are in small letters: the hero
            // "Aldis" needs "hero.aldis.name".
            std::ranges::transform(wanted, wanted.begin(), [](char c) { return char(std::tolower(c)); });
            EXPECT_TRUE(keys.contains(wanted)) << wanted;
        }
}

TEST(GameData, TranslationsLeaveAPlaceForEachValue) {
    auto placesIn = [](const std::string& text) {
        // A set, because a translation may put the values in another order or name one twice. What
        // counts is that the same ones occur.
        std::set<std::string> places;
        // Takes the name after an opening brace, with or without a dollar sign before it. "{0} of
        // ${total}" gives "0" and "total". It is built once, since building a regex is slow.
        static const std::regex place(R"(\$?\{(\w+))");
        for (std::sregex_iterator found(text.begin(), text.end(), place), end; found != end; ++found) places.insert((*found)[1]);
        return places;
    };
    std::map<std::string, std::string> english;
    for (auto& row : Pb::Read<Pb::Config::L10N>(Sandbox::TextsBytes()).Data) english[row->Key] = row->Value;
    for (auto& [locale, texts] : Sandbox::Translations())
        for (auto& row : Pb::Read<Pb::Config::L10N>(texts).Data)
            if (auto own = english.find(row->Key); own != english.end())
                EXPECT_EQ(placesIn(row->Value), placesIn(own->second)) << locale << " " << row->Value.Get();
}
