/*
 * Checks how QorConfig turns rows into tables, lists and lookups. Apart from two tests that read
 * the sandbox's bytes, each test takes the rows of EmptyConfig, adds or changes some, builds a
 * QorConfig from them and compares the result with what the rows imply. The rows have to be
 * complete before the build, because the checks look at the built config alone. Bad data shows up
 * during the build, either as an exception or as a log line, so a LogLines meant to catch build
 * messages has to exist before the config does.
 */
#include "engine/battle/units.h"
#include "engine/config/ability_data.h"
#include "engine/config/chest_data.h"
#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/config/event_data.h"
#include "engine/config/hero_data.h"
#include "engine/config/monster_data.h"
#include "engine/config/notification_data.h"
#include "engine/config/offer_data.h"
#include "engine/config/product_data.h"
#include "engine/config/pvp_data.h"
#include "engine/config/quest_data.h"
#include "engine/config/reward_data.h"
#include "engine/config/rune_data.h"
#include "engine/config/tutorial_data.h"
#include "protocol/codec.h"
#include "sandbox/game_data.h"
#include "tests/support/config_rows.h"
#include "tests/support/log_lines.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Engine;
using Pb::Config::GameConfig;
using testing::ElementsAre;

namespace {

// Works for a table that iterates as pairs of key and data and whose key Format can print. A space
// follows each key, the last one too, so the expected strings end in a space.
template<class Table>
std::string Keys(const Table& table) {
    std::string keys;
    for (auto& [key, data] : table) keys += Format("{0} ", key);
    return keys;
}

// The price stands beside the id because ids can repeat: gems2:1 and gems2:3 are two rows of the
// same product, and the id alone would not tell which one a list holds.
std::string Ids(const std::vector<std::shared_ptr<ProductData>>& products) {
    std::string ids;
    for (auto& product : products) ids += Format("{0}:{1} ", product->Id, product->PriceGems);
    return ids;
}

// hero9, hero10, hero2 is neither alphabetical nor numerical order, so a table that sorted its
// keys in either way would fail here.
TEST(Config, TablesKeepTheOrderOfTheirRows) {
    auto rows = EmptyConfig();
    for (auto id : {"hero9", "hero10", "hero2"}) AddRow(rows.Heroes, id);
    for (auto id : {"dung2", "dung1"}) AddRow(rows.Dungeons, id);
    AddRow(rows.Traits, "Undead");
    AddRow(rows.Traits, "Armored, Flying");
    // An empty name is allowed for a special skill and becomes the key None. For a trait it ends
    // the build, as WhatIsNotSoundEndsTheBuild shows.
    AddRow(rows.SpecialSkills, "");
    AddRow(rows.Notifications, "NotEnoughGold");
    for (int32_t level : {2, 1}) AddRow(rows.HeroLevelProgression).Level = level;
    for (int32_t index : {3, 1, 2}) AddRow(rows.DailyQuestBatches).Index = index;

    QorConfig conf(rows);
    EXPECT_EQ(Keys(conf.heroes), "hero9 hero10 hero2 ");
    EXPECT_EQ(Keys(conf.dungeons), "dung2 dung1 ");
    EXPECT_EQ(Keys(conf.traits), "Undead Armored, Flying ");
    EXPECT_EQ(Keys(conf.specialSkills), "None ");
    // The key is in lower case while the Id inside the data keeps the spelling of the row. This is
    // also why "Gold" and "gold" count as the same notification.
    EXPECT_EQ(Keys(conf.notifications), "notenoughgold ");
    EXPECT_EQ(conf.notifications.At(NotificationDataId("notenoughgold"))->Id.StringValue(), "NotEnoughGold");
    EXPECT_EQ(Keys(conf.heroLevelProgression), "2 1 ");
    // Batches are the exception to row order: they are sorted by Index, so rows 3, 1, 2 come out
    // as 1, 2, 3.
    std::vector<int32_t> batches;
    for (auto& batch : conf.dailyQuestBatches) batches.push_back(batch.Index);
    EXPECT_THAT(batches, ElementsAre(1, 2, 3));
}

// Rows 1 and 2, whose fields all say so.
template<class T>
void Fill(void* row, const Pb::FieldInfo& field, T value) {
    *reinterpret_cast<T*>(static_cast<char*>(row) + field.Offset) = std::move(value);
}

// Finds the fields through the record's own description, so it works for a row type it knows
// nothing about. Repeated fields and fields of other kinds keep the values that Add gave them.
void AddTwoRows(void* list, const Pb::RecordAccess& rows) {
    // Both numbers are needed: tables such as heroes refuse an id that comes twice, and a table
    // that groups its rows by an id still ends up with two entries, because the two rows differ in
    // it.
    for (int32_t number : {1, 2}) {
        void* row = rows.Add(list);
        for (auto& field : rows.Info().Fields) {
            // The test of Kind picks the type that Fill writes at the field's offset. A type that
            // does not match the field would overwrite memory of another shape, so a further kind
            // needs its own line with its own type.
            if (!field.Repeated && field.Kind == Pb::Kind::Text) Fill(row, field, Pb::Text(std::to_string(number)));
            if (!field.Repeated && field.Kind == Pb::Kind::Int32) Fill(row, field, number);
        }
    }
}

// Compares the lists that GameConfig declares with the tables written out below. A new repeated
// field lands in lists by itself, so the test fails until the config has a table for it and a line
// is added here.
TEST(Config, EveryListFillsItsTable) {
    auto rows = EmptyConfig();
    std::vector<std::string_view> lists;
    for (auto& field : GameConfig::RecordTable().Fields) {
        if (!field.Repeated || field.Name == std::string_view("AssetBundles")) continue; // those are known to the client
        AddTwoRows(reinterpret_cast<char*>(&rows) + field.Offset, *field.Record);
        lists.push_back(field.Name);
    }
    // Has to come before conf, since the lines are logged while the config is being built.
    LogLines log;
    QorConfig conf(rows);
    // The text fields hold "1" and "2", which are no dates. Four tables read dates, and each
    // complains once per row in row order, which makes eight lines.
    auto first = "1 is never active: '1' is not a date.", second = "2 is never active: '2' is not a date.";
    EXPECT_THAT(log.Take(), ElementsAre(first, second, first, second, first, second, first, second));  // events, months, bosses, seasons
    // A date that cannot be read is left empty, but the row itself stays: both of these tables
    // still have to count two entries below.
    EXPECT_EQ(conf.guildBossEvents.At(GuildBossEventDataId("1")).StartDate, "");
    EXPECT_EQ(conf.pvpSeasons.At(PvPSeasonDataId("1")).EndDate, "");
    // The names on the left must be spelled like the fields of GameConfig, as they are compared
    // with lists. The members on the right can be named differently, as with Decks and deckdata.
    const std::pair<std::string_view, size_t> tables[] = {
        {"Worlds", conf.worlds.Size()},
        {"Areas", conf.areas.Size()},
        {"Dungeons", conf.dungeons.Size()},
        {"Rooms", conf.rooms.Size()},
        {"Mazes", conf.mazes.Size()},
        {"MazeShopItems", conf.mazeShopItems.Size()},
        {"MazeRewards", conf.mazeRewards.Size()},
        {"MazeMonsterMultipliers", conf.mazeMonsterMultipliers.Size()},
        {"Sections", conf.sections.Size()},
        {"Heroes", conf.heroes.Size()},
        {"Monsters", conf.monsters.Size()},
        {"MonsterPools", conf.monsterPools.Size()},
        {"Abilities", conf.abilities.Size()},
        {"Items", conf.items.Size()},
        {"Skills", conf.skills.Size()},
        {"Traits", conf.traits.Size()},
        {"SpecialSkills", conf.specialSkills.Size()},
        {"EvolveTracks", conf.evolveTracks.Size()},
        {"Decks", conf.deckdata.Size()},
        {"PlayerLevelProgression", conf.playerLevelProgression.Size()},
        {"HeroLevelProgression", conf.heroLevelProgression.Size()},
        {"Notifications", conf.notifications.Size()},
        {"LocalNotifications", conf.localNotifications.Size()},
        {"HeroSellTracks", conf.heroSellTracks.Size()},
        {"HeroCustomSellTracks", conf.heroCustomSellTracks.Size()},
        {"Shop", conf.shop.Size()},
        {"Summon", conf.summon.Size()},
        {"SummonPools", conf.summonPools.Size()},
        {"LootChances", conf.lootChances.Size()},
        {"Runes", conf.runes.Size()},
        {"RuneRarityGlobals", conf.runeRarityGlobals.Size()},
        {"RuneQualityGlobals", conf.runeQualityGlobals.Size()},
        {"RuneMainBonuses", conf.runeMainBonuses.Size()},
        {"RuneSecondaryBonuses", conf.runeSecondaryBonuses.Size()},
        {"RuneSets", conf.runeSets.Size()},
        {"HeroAlignments", conf.heroAlignmentDatas.Size()},
        {"PlayerDefences", conf.playerDefenceDatas.Size()},
        {"AttackEffectiveness", conf.effectivenessDatas.Size()},
        {"TutorialSlides", conf.tutorialSlideDatas.Size()},
        {"Achievements", conf.achievements.Size()},
        {"Events", conf.events.Size()},
        {"Infos", conf.infos.Size()},
        {"Tips", conf.tips.Size()},
        {"Chests", conf.chests.Size()},
        {"ChestPools", conf.chestPools.Size()},
        {"GuildBossEvents", conf.guildBossEvents.Size()},
        {"GuildBossRewards", conf.guildBossRewards.Size()},
        {"PortalEvents", conf.portalEvents.Size()},
        {"PortalKeys", conf.portalKeys.Size()},
        {"PvpLeagues", conf.pvpLeagues.Size()},
        {"PvpSeasons", conf.pvpSeasons.Size()},
        {"PvpRewards", conf.pvpRewards.Size()},
        {"DailyRewardMonths", conf.dailyRewardMonths.Size()},
        {"DailyRewards", conf.dailyRewards.Size()},
        {"PvpFort", conf.pvpFort.size()},
        {"RecDatas", conf.recDatas.size()},
        {"Scrolls", conf.scrolls.Size()},
        {"HeroCraftDatas", conf.heroCraftDatas.Size()},
        {"SuperiorHeroDatas", conf.superiorHeroDatas.Size()},
        {"AwakenSkills", conf.awakenSkillDatas.Size()},
        {"VideoAds", conf.videoAds.Size()},
        {"DailyQuestBatches", conf.dailyQuestBatches.size()},
        {"DailyQuests", conf.dailyQuests.Size()},
        {"DailyQuestRewards", conf.dailyQuestRewards.Size()},
        {"Rewards", conf.rewards.Size()},
        {"DailyBoosts", conf.dailyBoosts.Size()},
        {"DailyBoostRewards", conf.dailyBoostRewards.Size()},
        {"HeroCaptureLoots", conf.heroCaptureLootDatas.Size()},
        {"Products", conf.Products.size()},
    };
    // Only a table with exactly two entries counts as filled. One that lost a row, or took one too
    // many, is missing here, and the failure then shows the name of its list.
    std::vector<std::string_view> filled;
    for (auto [list, size] : tables)
        if (size == 2) filled.push_back(list);
    EXPECT_THAT(filled, testing::UnorderedElementsAreArray(lists));
}

// Uses the sandbox's real data, so a failure here points to the data as much as to the code. The
// first loop checks that each ability a hero names has a row of its own.
TEST(Config, TheSmallGameIsSound) {
    QorConfig conf(Pb::Read<GameConfig>(Sandbox::GameConfigBytes()));
    for (auto& [id, hero] : conf.heroes)
        for (auto& ability : hero.Abilities) EXPECT_TRUE(conf.abilities.Contains(ability)) << id.StringValue();

    // The modifier is a percentage applied in whole numbers: a Masterwork[1] of 15 with a modifier
    // of 150 gives 2250 / 100 = 22. That result must stay below the last Star6 value of the
    // matching main bonus.
    int32_t most = conf.runeRarityGlobals.At(RuneRarity::Deity).SecondaryBonusValueModifier;
    for (auto& [id, bonus] : conf.runeSecondaryBonuses) {
        // The id of a secondary bonus is that of its main bonus plus one character, so cutting the
        // last one gives the key for runeMainBonuses. The id must not be empty, as pop_back needs
        // a character to remove.
        auto main = id.StringValue();
        main.pop_back();                                                    // the hidden rank
        EXPECT_LT(bonus.Masterwork[1] * most / 100, conf.runeMainBonuses.At(RuneMainBonusDataId(main)).Star6.back()) << id.StringValue();
    }
}

TEST(Config, AHigherAwakeningGivesMoreToEveryHerosChances) {
    QorConfig conf(Pb::Read<GameConfig>(Sandbox::GameConfigBytes()));
    for (auto& [hero, data] : conf.heroes) {
        // The boost is passed as a pointer to member, so one check serves both critical chance and
        // dodge. It reads ranks 0, 1 and 2 without testing for null, so a skill with a boost needs
        // all three ranks in the sandbox's data.
        auto grows = [&](auto& ranks, auto boost, int32_t own) {
            auto gain = [&](size_t rank) { return Share(*ranks[rank], (*ranks[rank]).*boost, own); };
            // A first rank with a boost below 1 passes at once, since such a skill does not raise
            // this chance. Otherwise the gain must rise strictly: shares of 2, 3, 3 would fail,
            // because the last rank would then bring the hero nothing more.
            return (*ranks[0]).*boost < 1 || (gain(0) < gain(1) && gain(1) < gain(2));
        };
        for (auto& [id, ranks] : conf.awakenSkillDatas) {
            EXPECT_TRUE(grows(ranks, &AwakenSkillData::CriticalChanceBoost, data.CriticalChance)) << id.StringValue();
            EXPECT_TRUE(grows(ranks, &AwakenSkillData::DodgeBoost, data.DodgeChance)) << id.StringValue();
        }
    }
}

TEST(Config, WhatIsNotSoundEndsTheBuild) {
    // Each entry names a fault and holds the change that causes it. Some differ from accepted rows
    // by very little: "fire" fails where "Fire" is an element, and card 7 fails because no row of
    // Decks has that id.
    const std::pair<const char*, std::function<void(GameConfig&)>> faults[] = {
        {"no globals", [](auto& rows) { rows.Globals = nullptr; }},
        {"a hero twice", [](auto& rows) { AddRow(rows.Heroes, "hero1"), AddRow(rows.Heroes, "hero1"); }},
        {"a dialog twice, in another letter case",
         [](auto& rows) { AddRow(rows.Notifications, "Gold"), AddRow(rows.Notifications, "gold"); }},
        {"a trait without a name", [](auto& rows) { AddRow(rows.Traits, ""); }},
        {"an element of another letter case", [](auto& rows) { AddRow(rows.Heroes, "hero1").Elements = {"fire"}; }},
        {"an awaken rank that does not exist", [](auto& rows) { AddRow(rows.AwakenSkills, "awaken1").Rank = "3"; }},
        {"a card of the tutorial that does not exist", [](auto& rows) { rows.TutorialGlobals->TutorialDeck = {7}; }},
        {"a rune symbol without an amount", [](auto& rows) { AddRow(rows.Rewards, "r1").RuneSymbols = {"Attack"}; }},
        {"a piece of fire without stars", [](auto& rows) { AddRow(rows.Rewards, "r1").HeroPieces = {"fireball_2"}; }},
    };
    for (auto& [what, spoil] : faults) {
        // Fresh rows for each fault keep one from hiding behind another.
        auto rows = EmptyConfig();
        // Building the unspoiled rows first shows that the exception below comes from the fault
        // and not from EmptyConfig. If this line threw, the test would fail.
        QorConfig sound(rows);
        spoil(rows);
        EXPECT_THROW(QorConfig conf(rows), std::exception) << what;
    }
}

// The rewards are sorted by rank, and equal ranks keep the order of their rows: 2a, 1b, 2c becomes
// b, a, c. An unstable sort could swap a and c.
TEST(Config, RewardsOfAQuestStandByRank) {
    auto rows = EmptyConfig();
    const std::pair<int32_t, const char*> rewards[] = {{2, "a"}, {1, "b"}, {2, "c"}};
    for (auto [rank, reward] : rewards) {
        auto& row = AddRow(rows.DailyQuestRewards);
        row.QuestId = "quest1", row.RewardRank = rank, row.RewardId = reward;
    }
    QorConfig conf(rows);
    std::string order;
    for (auto& reward : conf.dailyQuestRewards.At(DailyQuestDataId("quest1"))) order += reward.RewardId.StringValue();
    EXPECT_EQ(order, "bac");
}

TEST(Config, RanksOfAnAwakenSkillStandTogether) {
    auto rows = EmptyConfig();
    // The first entry spells out std::pair because the bare braces after it give the compiler no
    // type to deduce.
    for (auto [id, rank] : {std::pair{"ruthless", "Gold"}, {"swift", "Bronze"}, {"swift", "Silver"}}) {
        auto& row = AddRow(rows.AwakenSkills, id);
        row.PoolId = "attack", row.Rank = rank;
    }
    QorConfig conf(rows);
    auto& ruthless = conf.awakenSkillDatas.At(AwakenSkillDataId("ruthless"));
    // A skill has one slot per rank, with Gold at index 2. Ranks without a row stay null, so code
    // that reads a slot must test it first.
    EXPECT_FALSE(ruthless[0] || ruthless[1]);
    EXPECT_EQ(ruthless[2]->Rank, AwakenRank::Gold);
    // The pool names each skill once, although swift has two rows, and follows the order in which
    // the skills first appear.
    EXPECT_THAT(conf.awakenSkillPools.At("attack"), ElementsAre(AwakenSkillDataId("ruthless"), AwakenSkillDataId("swift")));
}

// A deck row becomes Count copies of its card, in row order rather than by Id: two copies of
// "two", none of "none" and one "ace".
TEST(Config, DecksHoldACardForEachCount) {
    auto rows = EmptyConfig();
    const std::tuple<int32_t, int32_t, const char*> decks[] = {{5, 2, "two"}, {1, 0, "none"}, {3, 1, "ace"}};
    for (auto [id, count, label] : decks) {
        auto& row = AddRow(rows.Decks);
        row.Id = id, row.Count = count, row.Label = label;
    }
    // The tutorial deck lists card ids and ignores Count, so card 1 appears although its count is
    // 0, and card 3 appears twice although its count is 1.
    rows.TutorialGlobals->TutorialDeck = {3, 1, 3};
    QorConfig conf(rows);
    auto labels = [](auto& cards) {
        std::string text;
        for (auto& card : cards) text += card.Label + ' ';
        return text;
    };
    EXPECT_EQ(labels(conf.cards), "two two ace ");
    EXPECT_EQ(labels(conf.tutorialCards), "ace none ace ");
}

// Both rows have the same type, source and target. Here the later row replaces the earlier one,
// whereas a hero that comes twice ends the build.
TEST(Config, TheLastRowTellsWhatAnAttackDoes) {
    auto rows = EmptyConfig();
    for (auto effect : {"Good", "Bad"}) {
        auto& row = AddRow(rows.AttackEffectiveness);
        row.Type = "HeroAttack", row.SourceElement = "Fire", row.TargetElement = "Water", row.Effectiveness = effect;
    }
    QorConfig conf(rows);
    EXPECT_EQ(conf.effectivenessDatas.At({"HeroAttack", Elements::Fire, Elements::Water}), AttackEffectiveness::Bad);
    // The pair of elements has a direction: Fire against Water says nothing about Water against
    // Fire, and a combination without a row throws instead of giving a default.
    EXPECT_THROW(conf.effectivenessDatas.At({"HeroAttack", Elements::Water, Elements::Fire}), std::out_of_range);
}

// The id, price and group sit in the nested Config, which has to be created before they can be
// set. A bare Product without it is one of the rejected cases below.
std::shared_ptr<Pb::Config::Product> Offer(const char* id, int32_t price, const char* group = "Offer") {
    auto offer = std::make_shared<Pb::Config::Product>();
    offer->Config = std::make_shared<Pb::Config::ProductConfig>();
    offer->Config->Id = id, offer->Config->PriceGems = price, offer->Config->Group = group;
    return offer;
}

// An id that comes twice is kept in two ways: the lookup by id gives the last product, here price
// 3, while the Products list keeps the first, price 1, in its original place.
TEST(Config, LookupsGiveTheNewestProductAndListsTheFirst) {
    auto rows = EmptyConfig();
    AddRow(rows.Products, "gems2").PriceGems = 1;
    AddRow(rows.Products, "gems1").PriceGems = 2;
    AddRow(rows.Products, "gems2").PriceGems = 3;
    QorConfig conf(rows);
    EXPECT_EQ(conf.GetProduct(ProductId("gems2"))->PriceGems, 3);

    LogLines log;
    // The Enabled flags outlive this test, so they are switched off again right after the call
    // whose lines are wanted.
    EngineLog.Enabled = ShopLog.Enabled = true;
    conf.AddOffers({Offer("gems1", 4), Offer("bad", 5, "NoSuchGroup"), std::make_shared<Pb::Config::Product>(), Offer("boost", 6)}, "EN");
    EngineLog.Enabled = ShopLog.Enabled = false;
    // The offer with an unknown group and the one without Config are reported and skipped, the
    // latter under an empty id. The two others still go in, so one bad offer does not stop the
    // rest.
    EXPECT_THAT(log.Take(), ElementsAre(testing::HasSubstr("'bad'"), testing::HasSubstr("''"),
                                        "Replacing existing product with dynamic offer with the same ID: gems1", "Added Offer gems1",
                                        "Added Offer boost"));
    EXPECT_EQ(conf.TryGetProduct(ProductId("gems1"))->PriceGems, 4);
    EXPECT_EQ(conf.TryGetProduct(ProductId("bad")), nullptr);
    // The offer for gems1 changes only what the lookup gives, so the list still shows price 2.
    // boost is a new id and is appended at the end.
    EXPECT_EQ(Ids(conf.Products), "gems2:1 gems1:2 boost:6 ");
    EXPECT_EQ(Ids(conf.ProductsOrderedById()), "boost:6 gems1:2 gems2:1 ");
}

// "pool" is both a monster and a pool. The bare name means the monster and the name in brackets
// means the pool; a bare name that is no monster, such as "others", is tried as a pool. Members
// are returned as written: bat and cat have no monster row.
TEST(Config, MonstersComeFromPools) {
    auto rows = EmptyConfig();
    AddRow(rows.Monsters, "rat");
    AddRow(rows.Monsters, "pool");
    AddRow(rows.MonsterPools, "pool").MonsterIds = {"rat", "bat"};
    AddRow(rows.MonsterPools, "others").MonsterIds = {"cat"};
    QorConfig conf(rows);
    auto members = [&](const char* name) {
        std::string text;
        for (auto& id : conf.GetMonsterPoolMonsterIds(MonsterDataId(name))) text += id.StringValue() + ' ';
        return text;
    };
    const std::pair<const char*, const char*> cases[] = {
        {"rat", "rat "}, {"pool", "pool "}, {"[pool]", "rat bat "}, {"others", "cat "}, {"nobody", ""}, {"[", ""}, {"[]", ""},
    };
    // An unknown name gives an empty list and a log line, not an exception. "[" and "[]" both come
    // down to an empty pool id.
    LogLines log;
    for (auto [name, expected] : cases) EXPECT_EQ(members(name), expected) << name;
    EXPECT_THAT(log.Take(),
                ElementsAre("Unrecognized monsterPoolId=\"nobody\"", "Unrecognized monsterPoolId=\"\"", "Unrecognized monsterPoolId=\"\""));
    // Several names are joined into one list: cat from others, then rat and bat from the pool,
    // which makes three.
    EXPECT_EQ(conf.GetMonsterPoolMonsterIds({MonsterDataId("others"), MonsterDataId("[pool]")}).size(), 3u);
}

// Each star count has its own level and points, so two mixed-up cases would show.
TEST(Config, StarsDecideLevelsAndPoints) {
    auto rows = EmptyConfig();
    auto& hero = *rows.HeroGlobals;
    hero.OneStarMaxLevel = 10, hero.TwoStarMaxLevel = 20, hero.ThreeStarMaxLevel = 30, hero.FourStarMaxLevel = 40,
    hero.FiveStarMaxLevel = 50;
    hero.SixStarMaxLevel = 60;
    hero.OneStarPvpPoints = 1, hero.TwoStarPvpPoints = 2, hero.ThreeStarPvpPoints = 3, hero.FourStarPvpPoints = 4,
    hero.FiveStarPvpPoints = 5;
    hero.SixStarPvpPoints = 6;
    AddRow(rows.Heroes, "hero1").Stars = 4;
    auto& material = AddRow(rows.Heroes, "material");
    material.Stars = 4, material.IsEvolveMaterial = true;
    QorConfig conf(rows);
    std::vector<int32_t> levels, points;
    // Runs one step past both ends of the range 1 to 6. Star counts of 0 and 7 have no setting and
    // give 1 for levels and points alike.
    for (int32_t stars = 0; stars <= 7; stars++)
        levels.push_back(conf.GetMaxLevelForHero(stars)), points.push_back(conf.GetPvpPointsForEnemyStars(stars));
    EXPECT_THAT(levels, ElementsAre(1, 10, 20, 30, 40, 50, 60, 1));
    EXPECT_THAT(points, ElementsAre(1, 1, 2, 3, 4, 5, 6, 1));
    EXPECT_EQ(conf.GetMaxLevelForHero(HeroDataId("hero1")), 40);
    // An evolve material stays at level 1 whatever its stars; hero1, with the same four stars,
    // reaches 40.
    EXPECT_EQ(conf.GetMaxLevelForHero(HeroDataId("material")), 1);
    EXPECT_THROW(conf.GetMaxLevelForHero(HeroDataId("Hero1")), std::out_of_range);
}

}
