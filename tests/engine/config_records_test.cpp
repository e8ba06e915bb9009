/*
 * Checks what the config records work out beyond copying their rows: keys and numbers of their
 * texts, parsed ids and counts, joined rewards, bounds of tiers and times, and the choice of a
 * language. The tests stand apart from each other, and most run a table of inputs with expected
 * results, naming the failing input. What they share is global: a Texts object installs itself as
 * the current localization while it lives, and the log switches are turned on just around the code
 * whose messages a LogLines object collects. A test that left either of them set would affect the
 * ones after it.
 */
#include "engine/config/ability_data.h"
#include "engine/config/chest_data.h"
#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/config/event_data.h"
#include "engine/config/hero_data.h"
#include "engine/config/offer_data.h"
#include "engine/config/product_data.h"
#include "engine/config/pvp_data.h"
#include "engine/config/quest_data.h"
#include "engine/config/reward_data.h"
#include "engine/config/rune_data.h"
#include "engine/config/tutorial_data.h"
#include "protocol/game.h"
#include "tests/support/config_rows.h"
#include "tests/support/log_lines.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Engine;
using testing::ElementsAre;

namespace {

// In milliseconds: 24 * 60 * 60 * 1000.
constexpr int64_t OneDay = 86'400'000;

// Installs itself as the global localization for as long as it lives. The destructor resets that
// to nullptr rather than to an earlier one, so two of these must not be nested. A record read
// while none is installed is expected to give its bare key.
struct Texts : ILocalization { // of one language; others are their keys
    Texts(std::initializer_list<std::pair<const std::string, std::string>> texts) : texts(texts) { CurrentLocalization = this; }
    ~Texts() override { CurrentLocalization = nullptr; }
    std::string GetLocalization(std::string_view key) const override {
        auto found = texts.find(std::string(key));
        // Returning the key for a missing text lets a wrong key show up in the compared string.
        return found == texts.end() ? std::string(key) : found->second;
    }
    std::map<std::string, std::string> texts;
};

template<class Record>
Record With(const char* id) {
    Record record;
    // Taking the type from the member lets this serve records with different id types. Apart from
    // the id, the record keeps its default values.
    record.Id = decltype(record.Id)(id);
    return record;
}

TEST(ConfigRecords, TextsAreLookedUpByTheIdWheneverTheyAreRead) {
    auto league = With<PvPLeagueData>("l1");
    auto dungeon = With<DungeonData>("d1");
    auto area = With<AreaData>("a1");
    auto event = With<EventData>("e1");
    auto boss = With<GuildBossEventData>("b1");
    auto boost = With<DailyBoostData>("boost1");
    DailyQuestBatch batch;
    batch.Index = 3;
    Pb::Config::AwakenSkillData awakenRow;
    // The id and the rank are given with capitals, while the keys expected below have them in
    // lower case.
    awakenRow.Id = "Ruthless", awakenRow.Rank = "Silver";
    AwakenSkillData awaken(awakenRow);
    // No Texts object lives yet, so each call gives its key. The prefixes differ in their use of
    // capitals, as in "heroAlignment" beside "awakenskill", and have to match exactly. A daily
    // boost reads "desc" or "claimdesc" depending on whether its argument is 1 or 0.
    const std::pair<std::string, std::string> keys[] = {
        {With<HeroData>("h1").Name(), "hero.h1.name"},
        {With<HeroData>("h1").Description(), "hero.h1.desc"},
        {With<HeroAlignmentData>("ha1").Name(), "heroAlignment.ha1.name"},
        {awaken.Name(), "awakenskill.ruthless.silver.name"},
        {awaken.Description(), "awakenskill.ruthless.silver.desc"},
        {awaken.RankName(), "awakenrank.silver"},
        {area.Name(), "area.a1.name"},
        {area.Description(), "area.a1.desc"},
        {area.ChestName(), "area.a1.chestname"},
        {dungeon.Name(), "dungeon.d1.name"},
        {dungeon.Description(), "dungeon.d1.desc"},
        {dungeon.ChestTitle(), "dungeon.d1.chesttitle"},
        {With<RoomData>("r1").Name(), "room.r1.name"},
        {With<SectionData>("s1").Name(), "section.s1.name"},
        {With<SectionData>("s1").Description(), "section.s1.desc"},
        {With<MazeData>("m1").Name(), "maze.m1.name"},
        {With<MazeData>("m1").Description(), "maze.m1.desc"},
        {With<ChestData>("c1").Title(), "chest.c1.title"},
        {With<ChestData>("c1").Description(), "chest.c1.description"},
        {With<ItemData>("i1").Name(), "item.i1.name"},
        {With<ItemData>("i1").Description(), "item.i1.desc"},
        {With<TutorialSlideData>("t1").Description(), "tutorialSlide.t1.desc"},
        {TutorialGlobals().HeroSelectionDescription(2), "tutorial.heroselection2"},
        {With<LocalNotificationData>("n1").Title(), "localNotification.n1.title"},
        {With<LocalNotificationData>("n1").Body(), "localNotification.n1.body"},
        {With<TipData>("t1").Description(), "tip.t1.desc"},
        {With<ProductData>("p1").Name(), "product.p1.name"},
        {With<ProductData>("p1").Description(), "product.p1.desc"},
        {With<ProductData>("p1").SecondaryDescription(), "product.p1.secDesc"},
        {With<ShopData>("s1").Description(), "shop.s1.desc"},
        {event.Name(), "event.e1.name"},
        {event.Description(), "event.e1.desc"},
        {event.CalendarInfo(), "event.e1.calendarinfo"},
        {With<PortalEventData>("p1").Name(), "portalEvent.p1.name"},
        {With<PortalKeyData>("k1").Name(), "portalkey.k1.name"},
        {With<PortalKeyData>("k1").Description(), "portalkey.k1.desc"},
        {boss.Name(), "guildBossEvent.b1.name"},
        {boss.Description(), "guildBossEvent.b1.desc"},
        {boss.RewardDescription(), "guildBossEvent.b1.rewardDesc"},
        {boss.SecondaryRewardDescription(), "guildBossEvent.b1.secRewardDesc"},
        {league.Name(), "pvpLeague.l1.name"},
        {league.MainLeagueName(), "pvpLeague.l1.mainleaguename"},
        {league.ChestName(), "pvpLeague.l1.chestname"},
        {With<PvPSeasonData>("s1").Name(), "pvpSeason.s1.name"},
        {With<PvPSeasonData>("s1").Description(), "pvpSeason.s1.description"},
        {With<AchievementData>("a1").Name(), "achievement.a1.name"},
        {batch.CompleteAllDescription(), "dailyquestbatch.3.completealldesc"},
        {With<DailyQuestData>("q1").Name(), "dailyquest.q1.name"},
        {boost.Name(), "dailyboost.boost1.name"},
        {boost.Description(1), "dailyboost.boost1.desc"},
        {boost.Description(0), "dailyboost.boost1.claimdesc"},
    };
    for (auto& [text, key] : keys) EXPECT_EQ(text, key);

    // The hero exists before the texts do. A name stored when the record was made would still be
    // the key here, so Name() has to look it up at each call.
    auto hero = With<HeroData>("h1");
    Texts texts{{"hero.h1.name", "Ember"}};
    EXPECT_EQ(hero.Name(), "Ember");
}

// --- heroes ---

TEST(ConfigRecords, TextsNameWhatAnEvolutionConsumes) {
    struct Case {
        const char* Text;
        HeroSacrificeType Type;
        int32_t Stars;
        Elements Element;
        const char* Hero;
    };
    // A known word followed by a number gives the kind and the stars. "chaos4" and "universal4"
    // have no such word, so the whole text becomes the id of a hero and the stars stay at 1. Fire
    // is what Element holds when the text names no element.
    const Case cases[] = {
        {"random3", HeroSacrificeType::Random, 3, Elements::Fire, ""},
        {"light5", HeroSacrificeType::Element, 5, Elements::Light, ""},
        {"chaos4", HeroSacrificeType::Hero, 1, Elements::Fire, "chaos4"},
        {"universal4", HeroSacrificeType::Hero, 1, Elements::Fire, "universal4"},
    };
    for (auto& [text, type, stars, element, hero] : cases) {
        auto data = HeroSacrificeData::ParseFromSheetValue(text, 2);
        EXPECT_EQ(std::tuple(data.Type, data.Stars, data.Element, data.HeroDataId, data.Count),
                  std::tuple(type, stars, element, HeroDataId(hero), 2))
            << text;
    }

    Pb::Config::HeroData row;
    // There are three ids but two counts, and two materials are expected: an id without a count is
    // left out.
    row.Id = "h1", row.EvolveMaterialIds = {"h2", "fire4", "h3"}, row.EvolveMaterialCounts = {1, 2};
    HeroData hero(row);
    EXPECT_EQ(hero.EvolveMaterials.size(), 2u);
    // The row sets no portrait, so the hero's own id stands in for it.
    EXPECT_EQ(hero.PortraitId, hero.Id);

    // The switch has to be on while the record is built, since the messages come from its
    // constructor.
    EngineLog.Enabled = true;
    LogLines log;
    Pb::Config::SuperiorHeroData altar;
    // "h1" has no count and "h2_x" has one that is not a number, so both are reported and dropped.
    // "fire4_2_9" is kept, its third part being of no effect, which leaves one material.
    altar.MaterialIds = {"h1", "fire4_2_9", "h2_x"};
    EXPECT_EQ(SuperiorHeroData(altar).Materials.size(), 1u);
    EngineLog.Enabled = false;
    EXPECT_THAT(log.Take(), ElementsAre("SuperiorHeroData has invalid MaterialId string 'h1' at index 0",
                                        "SuperiorHeroData has invalid MaterialId count 'x' at index 2"));
}

TEST(ConfigRecords, IdsOfRecipesTellWhatTheyMake) {
    // An element at the start is enough to give the element, so "lighthouse" is Light, but without
    // a number after it there are no stars. A number counts as stars after an element or after
    // "random"; in "hero12" it follows neither and gives nothing.
    const std::tuple<const char*, std::optional<Elements>, std::optional<int32_t>> cases[] = {
        {"fire4", Elements::Fire, 4}, {"random5", {}, 5}, {"randomly", {}, {}}, {"hero12", {}, {}}, {"lighthouse", Elements::Light, {}},
    };
    for (auto& [id, element, stars] : cases) {
        auto recipe = With<HeroCraftData>(id);
        EXPECT_EQ(recipe.Element(), element) << id;
        EXPECT_EQ(recipe.StarLevel(), stars) << id;
    }
    // The way back: these build the ids that Element() and StarLevel() take apart.
    EXPECT_EQ(HeroCraftData::GetIdForElement(Elements::Water, 5).StringValue(), "water5");
    EXPECT_EQ(HeroCraftData::GetIdForStarLevel(4).StringValue(), "random4");
}

// --- skills ---

TEST(ConfigRecords, DescriptionsShowTheirNumbers) {
    // The first three keys are set as DescriptionKey below, while the alignment derives its key
    // from its id.
    Texts texts{
        {"a", "{Duration} {Duration+1} {AtkMult} {AtkBoost} {AtkDecrease} {LeechBoost} {Barrier} {Unknown}"},
        {"s", "{Duration} {CritBoost} {CritMult} {CounterMult} {ExtraMult} {LeechBoost}"},
        {"w", "{CriticalMultBoost} {CriticalMultMult} {DeckBoostCards} {StrengthMult}"},
        {"heroAlignment.ha2.desc", "{0} {1} {2} {3}"},
    };
    AbilityData ability;
    // A duration of 5 shows as 2, and {Duration+1} adds one to that result. An AtkMod of -50 gives
    // the factor 1 - 50/100 = 0.5, the boost -50 and the decrease 50. A placeholder that the
    // record does not know stays in the text.
    ability.DescriptionKey = "a", ability.StateDuration = 5, ability.AtkMod = -50, ability.LeechMod = 7, ability.Barrier = 3;
    EXPECT_EQ(ability.Description(), "2 3 0.5 -50 50 7 3 {Unknown}");
    SkillData skill;
    // CritMult is 1 + 25/100 = 1.25, but CounterMult is the bare share, 40/100 = 0.4. No leech
    // boost is set, and its placeholder is expected to remain as written.
    skill.DescriptionKey = "s", skill.Duration = 3, skill.BaseCritBoost = 25, skill.CounterAmount = 40, skill.ExtraValue = 10;
    EXPECT_EQ(skill.Description(), "1 25 1.25 0.4 1.1 {LeechBoost}");
    AwakenSkillData awaken;
    // {DeckBoostCards} shows how many cards there are, 2, and not their values 10 and 11.
    awaken.DescriptionKey = "w", awaken.CriticalMultBoost = 20, awaken.DeckBoostCards = {10, 11}, awaken.StrengthBoost = 5;
    EXPECT_EQ(awaken.Description(), "20 1.2 2 1.05");
    auto alignment = With<HeroAlignmentData>("ha2");
    // Each value is a percentage shown as its distance from 100: 110 gives 10, 90.5 gives -9.5,
    // and 0 gives -100.
    alignment.Health = 110, alignment.Attack = 90.5f, alignment.Defence = 100, alignment.Recovery = 0;
    EXPECT_EQ(alignment.Description(), "10 -9.5 0 -100");
}

TEST(ConfigRecords, BoostsFollowHealthAndStacks) {
    SkillData skill;
    skill.StackBoosts = {5, 10, 15}, skill.StackBoosts2 = {};
    // Each case starts from a boost of 30. HpLinear multiplies by health and cuts off the
    // fraction: 30 * 0.33 = 9.9 gives 9. HpReverseLinear multiplies by the missing health: 30 *
    // 0.75 = 22.5 gives 22. Stack ignores the 30 and takes the entry for the number of stacks: 0
    // stacks give 0, 1 gives 5, and 5 stacks go past the list and stay at its last entry, 15. An
    // empty list gives 0.
    const std::tuple<BoostModifier, float, int32_t, int32_t> cases[] = {
        {BoostModifier::None, 0.5f, 0, 30},     {BoostModifier::HpCentering, 0.5f, 0, 30}, {BoostModifier::HpLinear, 0.5f, 0, 15},
        {BoostModifier::HpLinear, 0.33f, 0, 9}, {BoostModifier::HpReverseLinear, 1, 0, 0}, {BoostModifier::HpReverseLinear, 0.25f, 0, 22},
        {BoostModifier::Stack, 1, 0, 0},        {BoostModifier::Stack, 1, 1, 5},           {BoostModifier::Stack, 1, 5, 15},
        {BoostModifier::Stack2, 1, 2, 0},
    };
    for (auto [modifier, health, stacks, boost] : cases)
        EXPECT_EQ(skill.CalcBoost(30, modifier, health, stacks), boost) << NameOf(modifier);
}

TEST(ConfigRecords, SkillsApplyInTheirMoment) {
    auto fire = [](int32_t value) { return Card(value, value, Elements::Fire, "f"); };
    auto dark = [](int32_t value) { return Card(value, value, Elements::Dark, "d"); };
    // Of the two cards in fire21 just one is Fire, so that hand shows that a single card of the
    // element is enough for TriggerElements.
    const Hand fire21({fire(10), dark(11)}), dark21({dark(10), dark(11)}), fire20({fire(10), fire(10)});
    using Moment = SkillData::Moment;
    using Condition = TriggerCondition;
    using Size = RelativePartySize;
    struct Case {
        const char* What;
        std::function<void(SkillData&)> Set;
        Moment Now;
        bool Applies;
    };
    auto on21 = [](SkillData& skill) { skill.TriggerCondition = Condition::Draw21; };
    auto onFire21 = [](SkillData& skill) { skill.TriggerCondition = Condition::Draw21, skill.TriggerElements = Elements::Fire; };
    auto below = [](SkillData& skill) { skill.HPBelow = 50; };
    auto above = [](SkillData& skill) { skill.HPAbove = 50; };
    auto smaller = [](SkillData& skill) { skill.RelativePartySize = Size::EnemySmaller; };
    // Health is a share while the bounds are percentages, and both bounds include their own value:
    // 0.5 passes HPBelow = 50 as well as HPAbove = 50. A party size that the moment leaves open
    // does not rule a skill out, but a missing hand does rule out a skill that waits for 21. One
    // shared trait is enough, as with Undead | Flying against Flying.
    const Case cases[] = {
        {"always", [](auto&) {}, {}, true},
        {"a standing skill at a draw", [](auto&) {}, {Condition::DrawCard, &fire20}, false},
        {"21", on21, {Condition::Draw21, &dark21}, true},
        {"20", on21, {Condition::Draw21, &fire20}, false},
        {"no cards", on21, {Condition::Draw21}, false},
        {"21 with fire", onFire21, {Condition::Draw21, &fire21}, true},
        {"21 without fire", onFire21, {Condition::Draw21, &dark21}, false},
        {"at the upper bound", below, {.Health = 0.5f}, true},
        {"above it", below, {.Health = 0.51f}, false},
        {"at the lower bound", above, {.Health = 0.5f}, true},
        {"below it", above, {.Health = 0.49f}, false},
        {"size not known", smaller, {}, true},
        {"size right", smaller, {.PartySize = Size::EnemySmaller}, true},
        {"size wrong", smaller, {.PartySize = Size::EnemyLarger}, false},
        {"element wrong", [](auto& skill) { skill.Elements = Elements::Dark; }, {}, false},
        {"trait wrong", [](auto& skill) { skill.Traits = Traits::Undead; }, {}, false},
        {"trait right", [](auto& skill) { skill.Traits = Traits::Undead | Traits::Flying; }, {}, true},
    };
    for (auto& [what, set, now, applies] : cases) {
        SkillData skill;
        set(skill);
        EXPECT_EQ(skill.AppliesTo(Elements::Fire | Elements::Water, Traits::Flying, now), applies) << what;
    }
    // Without a moment a skill that has a trigger does not apply. The second case of the table is
    // the reverse: a skill without a trigger stays out of a draw.
    SkillData triggered;
    triggered.TriggerCondition = Condition::DrawCard;
    EXPECT_FALSE(triggered.AppliesTo(Elements::Fire, Traits::None));
}

// --- rewards ---

TEST(ConfigRecords, TextsNameHeroPieces) {
    struct Case {
        const char* Text;
        HeroPieceType Type;
        int32_t Stars;
        Elements Element;
        int32_t Count, MaxCount;
    };
    // The parts are the kind with its stars, the count, and a highest count that may be absent.
    // One that is not a number, as in "random4_2_z", reads as 0 and does not spoil the piece.
    // "hero7" is no known kind, so it is a hero's id and its 7 is not taken for stars.
    const Case cases[] = {
        {"fire5_3", HeroPieceType::RandomElement, 5, Elements::Fire, 3, 0},
        {"random4_2_6", HeroPieceType::Random, 4, Elements::All, 2, 6},
        {"random4_2_z", HeroPieceType::Random, 4, Elements::All, 2, 0},
        {"universal3_1", HeroPieceType::Universal, 3, Elements::All, 1, 0},
        {"hero7_9", HeroPieceType::Hero, 1, Elements::All, 9, 0},
    };
    for (auto& [text, type, stars, element, count, maxCount] : cases) {
        // The copy is needed because the parsed list is a temporary that ends with this statement.
        // The second argument asks for the highest count to be read.
        auto piece = *ParseHeroPieceRewards({text}, true).at(0);
        EXPECT_EQ(std::tuple(piece.Type, piece.Stars, piece.Element, piece.Count, piece.MaxCount),
                  std::tuple(type, stars, element, count, maxCount))
            << text;
        EXPECT_EQ(piece.HeroDataId.IsEmpty(), type != HeroPieceType::Hero) << text;
        // Without that argument the highest count stays 0, even for "random4_2_6".
        EXPECT_EQ(ParseHeroPieceRewards({text}).at(0)->MaxCount, 0) << text;
    }
    EXPECT_EQ(ParseHeroPieceRewards({"fire5_3"}).at(0)->PieceString(), "fire5_3");

    EngineLog.Enabled = true;
    LogLines log;
    // "hero7" lacks a count, and in "hero_x_2" the second part is taken as the count, so the 2
    // does not help. Both are logged and left out of the list.
    EXPECT_TRUE(ParseHeroPieceRewards({"hero7", "hero_x_2"}).empty());
    EngineLog.Enabled = false;
    EXPECT_THAT(log.Take(), ElementsAre("Invalid HeroPiece string 'hero7'", "Invalid HeroPiece count 'x' in hero_x_2"));
    // The text starts with an element, but "ball" stands where the stars belong. This throws,
    // unlike a bad count, which is merely logged.
    EXPECT_THROW(ParseHeroPieceRewards({"fireball_2"}), FormatError);
}

TEST(ConfigRecords, TextsNameScrolls) {
    // "earth" is the word for Nature, while "nature" is not recognized and ends as Dark. A type
    // that is out of range or not a number becomes Skill, yet 0 is kept as it is. Without an
    // underscore the element is not read either: "water" gives Fire.
    const std::tuple<const char*, ScrollType, Elements> cases[] = {
        {"earth_2", ScrollType::Royal, Elements::Nature}, {"nature_2", ScrollType::Royal, Elements::Dark},
        {"fire_9", ScrollType::Skill, Elements::Fire},    {"light_x", ScrollType::Skill, Elements::Light},
        {"water", ScrollType::Skill, Elements::Fire},     {"water_0", ScrollType(0), Elements::Water},
    };
    for (auto [text, type, element] : cases) {
        ScrollRewardData scroll(text, 1);
        EXPECT_EQ(std::tuple(scroll.Type, scroll.Element), std::tuple(type, element)) << text;
    }
}

TEST(ConfigRecords, TheFirstContentStandsForAReward) {
    auto rows = EmptyConfig();
    // The stars of an amount are the number of limits it reaches: 5 soul shards reach 1 and 5 and
    // give 2, and 99 essences pass both of theirs and also give 2. The rows have to be complete
    // before QorConfig is built from them.
    rows.Globals->SoulShardRarityLimits = {1, 5, 10}, rows.Globals->RuneEssenceRarityLimits = {1, 5};
    AddRow(rows.Heroes, "h1").Stars = 4;
    AddRow(rows.Items, "i1").Stars = 2;
    QorConfig conf(rows);

    struct Case {
        const char* What;
        std::function<void(RewardData&)> Set;
        int32_t Stars, Count;
    };
    // An order of precedence decides when a reward holds several things: 5 gems come before 9
    // honor, and soul shards before loot tickets. Heroes and pieces of a certain hero take their
    // stars from the config, here 4 for h1, whereas "random3_8" brings its own. For heroes and
    // items the count is the length of the list.
    const Case cases[] = {
        {"nothing", [](auto&) {}, 1, 0},
        {"gems before honor", [](auto& r) { r.Honor = 9, r.Gems = 5; }, 3, 5},
        {"soul shards", [](auto& r) { r.SoulShards = 5, r.LootTickets = 1; }, 2, 5},
        {"heroes",
         [](auto& r) {
             r.HeroIds = {HeroDataId("h1"), HeroDataId("h1")};
         },
         4, 2},
        {"pieces of a hero", [](auto& r) { r.HeroPieceRewards = ParseHeroPieceRewards({"h1_7"}); }, 4, 7},
        {"pieces of any hero", [](auto& r) { r.HeroPieceRewards = ParseHeroPieceRewards({"random3_8"}); }, 3, 8},
        {"items", [](auto& r) { r.Items = {ItemDataId("i1")}; }, 2, 1},
        {"scrolls", [](auto& r) { r.ScrollTypes = {ScrollType::Royal}, r.ScrollCounts = {6}; }, 4, 6},
        {"runes", [](auto& r) { r.RuneRarities = {RuneRarity::Epic}, r.RuneCounts = {2}; }, 4, 2},
        {"stones", [](auto& r) { r.RuneStones.Add(RuneStone::Spiritual, 3); }, 6, 3},
        {"essences", [](auto& r) { r.RuneEssences.Add(RuneEssence::Blue, 99); }, 2, 99},
        {"portal keys", [](auto& r) { r.PortalKeys.Add(PortalKeyDataId("k1"), 4); }, 5, 4},
        {"evolve currency", [](auto& r) { r.EvolveCurrency = 7; }, 1, 7},
        {"event points", [](auto& r) { r.DynamicEventPoints = {std::make_shared<Pb::Game::DynamicEventPointsReward>()}; }, 3, 1},
    };
    for (auto& [what, set, stars, count] : cases) {
        RewardData reward;
        set(reward);
        EXPECT_EQ(reward.GetFirstRewardStar(conf), stars) << what;
        EXPECT_EQ(reward.GetFirstRewardCount(), count) << what;
    }
}

TEST(ConfigRecords, CertainCardsOfAChest) {
    ChestData chest;
    EXPECT_EQ(chest.CardMin(), 0);
    // Seven of these chances are 100, but CardMin is 5, so not every certain chance counts as a
    // certain card. The common chance of 40 is not certain and adds nothing.
    chest.CommonChances = {100, 100, 40}, chest.GoldChance = 100, chest.RareChances = {100}, chest.RareSummonChances = {100};
    chest.GemChance = 100, chest.HonorSummonChances = {100};
    EXPECT_EQ(chest.RareCardMin(), 2);
    EXPECT_EQ(chest.CardMin(), 5);
    // A chance of 99 no longer guarantees its card, which takes the minimum from 5 to 4.
    chest.GoldChance = 99;
    EXPECT_EQ(chest.CardMin(), 4);
    EXPECT_EQ(LootChanceData().ToString(),
              "[LootChanceData: Nothing = 0, Rune = 0, Item = 0, Money = 0, Chest = 0, RuneChances = 0,0,0,0,0,0]");
}

// --- products and offers ---

template<class Row>
std::vector<std::shared_ptr<Row>> Parts(std::initializer_list<std::pair<const char*, int32_t>> parts) {
    std::vector<std::shared_ptr<Row>> rows;
    for (auto [type, count] : parts) {
        // The reference stays valid while the vector grows, because the row itself lives behind a
        // shared_ptr.
        auto& row = *rows.emplace_back(std::make_shared<Row>());
        row.Type = type, row.Count = count;
    }
    return rows;
}

TEST(ConfigRecords, ProductsJoinWhatIsOfOneKind) {
    Pb::Config::ProductConfig row;
    // Scrolls of one type are added up and keep the place of their first entry: fire gives 2 + 3 =
    // 5, then water 1. Keys are joined in the same way, but items are not, so two potions remain
    // two entries of 1.
    row.RewardScrolls = Parts<Pb::Config::RewardScroll>({{"fire_1", 2}, {"water_1", 1}, {"fire_1", 3}});
    row.RewardKeys = Parts<Pb::Config::RewardKey>({{"gold", 1}, {"gold", 1}});
    row.RewardItems = Parts<Pb::Config::RewardItem>({{"potion", 1}, {"potion", 1}});
    // The prefixes are matched by case: "Shard_rune" is passed over without a message, leaving 5 +
    // 3 = 8 rune shards. "essence_Red" is reported as invalid, yet its 2 still joins the 3 of
    // "essence_red" to make 5.
    row.RewardRuneMaterials = Parts<Pb::Config::RewardRuneMaterial>({{"shard_rune", 5},
                                                                     {"shard_soul", 2},
                                                                     {"shard_rune", 3},
                                                                     {"Shard_rune", 9},
                                                                     {"symbol_critchance", 1},
                                                                     {"symbol_dodge", 1},
                                                                     {"symbol_critchance", 4},
                                                                     {"essence_white", 1},
                                                                     {"essence_Red", 2},
                                                                     {"essence_red", 3}});
    LogLines log;
    ShopLog.Enabled = true;
    ProductData product(row);
    ShopLog.Enabled = false;
    EXPECT_THAT(log.Take(), ElementsAre("Invalid rune essence type essence_Red"));
    EXPECT_EQ(product.RewardRuneShards, 8);
    EXPECT_EQ(product.RewardSoulShards, 2);
    auto counts = [](auto& list) {
        std::string text;
        for (auto& entry : list) text += Format("{0} ", entry.Count);
        return text;
    };
    EXPECT_EQ(counts(product.RewardScrolls), "5 1 ");
    EXPECT_EQ(counts(product.RewardPortalKeys), "2 ");
    EXPECT_EQ(counts(product.RewardItems), "1 1 ");
    EXPECT_EQ(counts(product.RewardRuneSymbols), "5 1 ");
    EXPECT_EQ(counts(product.RewardRuneEssences), "1 5 ");
}

TEST(ConfigRecords, PushedProductsBringTheirTexts) {
    Pb::Config::Product pushed;
    pushed.Config = std::make_shared<Pb::Config::ProductConfig>();
    pushed.Config->Id = "p1", pushed.Config->OfferType = "weekend", pushed.Config->PriceGems = 5;
    // The second French entry has empty texts. It empties the name, but the description set by the
    // first one remains.
    for (auto [locale, name, description] : {std::tuple("FR", "Un", "Premier"), {"EN", "One", "First"}, {"FR", "", ""}}) {
        auto& texts = *pushed.Localizations.emplace_back(std::make_shared<Pb::Config::ProductLocalization>());
        texts.Locale = locale, texts.Name = name, texts.Description = description;
    }
    ProductData french(pushed, "FR");
    EXPECT_EQ(french.Name(), "");
    EXPECT_EQ(french.Description(), "Premier");
    EXPECT_EQ(french.SecondaryDescription(), "product.p1.secDesc");
    EXPECT_EQ(ProductData(pushed, "DE").Name(), "One");

    // An offer made from a product takes over its texts and its price but not its OfferType. An
    // empty end date gives an end of 0, and one that cannot be read throws.
    ProductData offer(french, ProductGroup::ShopOffer, "2017-03-05", "2017-03-06", nullptr);
    EXPECT_TRUE(offer.IsOffer() && offer.Visible && offer.CanBeStarted);
    EXPECT_EQ(offer.EndTimeMillis, ParseDate("2017-03-06"));
    EXPECT_EQ(offer.Description(), "Premier");
    EXPECT_EQ(offer.PriceGems, 5);
    EXPECT_EQ(offer.OfferType, "");
    EXPECT_EQ(ProductData(french, ProductGroup::Chests, "", "", nullptr).EndTimeMillis, 0);
    EXPECT_THROW(ProductData(french, ProductGroup::Offer, "", "soon", nullptr), FormatError);

    // Once the game has a text for the key, that text comes before the pushed English one that
    // "DE" fell back to above.
    Texts german{{"product.p1.name", "Eins"}};
    EXPECT_EQ(ProductData(pushed, "DE").Name(), "Eins");
}

TEST(ConfigRecords, SpendingFallsIntoTiers) {
    // T1 is exactly 0 cents, T2 runs from 1 to 499, and T8 starts at 50000 with no upper bound.
    // "None" and an unknown name such as "whale" match in the cases tried here.
    const std::tuple<const char*, int32_t, bool> cases[] = {
        {"T1", 0, true},      {"T1", 1, false},    {"T2", 1, true},       {"T2", 499, true},       {"T2", 500, false},
        {"T8", 49999, false}, {"T8", 50000, true}, {"T8", 1 << 30, true}, {"None", 1000000, true}, {"whale", 0, true},
    };
    for (auto [tier, cents, matches] : cases) EXPECT_EQ(LTVTier::CreateFromString(tier).IsMatch(cents), matches) << tier << ' ' << cents;
}

TEST(ConfigRecords, TargetGroupsHaveOpenAndClosedBounds) {
    TargetGroupData anybody;
    // Without bounds even an odd age matches: the cohort here starts five days after the current
    // time of 0.
    EXPECT_TRUE(anybody.IsRankMatch(0) && anybody.IsCohortMatch(5 * OneDay, 0) && anybody.IsSpendingMatch(7) &&
                anybody.IsPlayerIdMatch(PlayerId("p")));
    Pb::Game::TargetGroup row;
    // Both rank bounds are inclusive. Ages are counted in whole days, so one millisecond short of
    // three days is still two: too young for a minimum of 3, but within a maximum of 2. Spending
    // needs just one of the listed tiers, and 100 cents fall into T2, which is not listed.
    row.RankMin = 5, row.RankMax = 10, row.CohortAgeMin = 3, row.DaysSinceLoginMax = 2, row.SpendingTiers = {"T1", "T3"},
    row.PlayerIds = {"p1"};
    TargetGroupData group(row);
    std::string ranks;
    for (int32_t rank : {4, 5, 10, 11}) ranks += group.IsRankMatch(rank) ? '+' : '-';
    EXPECT_EQ(ranks, "-++-");
    EXPECT_FALSE(group.IsCohortMatch(0, 3 * OneDay - 1));
    EXPECT_TRUE(group.IsCohortMatch(0, 3 * OneDay));
    EXPECT_TRUE(group.IsDaysSinceLoginMatch(0, 3 * OneDay - 1));
    EXPECT_FALSE(group.IsDaysSinceLoginMatch(0, 3 * OneDay));
    EXPECT_TRUE(group.IsSpendingMatch(0) && group.IsSpendingMatch(500));
    EXPECT_FALSE(group.IsSpendingMatch(100));
    EXPECT_FALSE(group.IsPlayerIdMatch(PlayerId("p2")));
}

// --- events and messages that the server pushes ---

template<class Texts, class List>
Texts& Localize(List& list, const char* locale) {
    // Texts is the template parameter here and hides the localization class of that name. The
    // returned reference stays valid as the list grows, so callers can go on filling the entry.
    auto& texts = *list.emplace_back(std::make_shared<Texts>());
    // The pushed rows do not agree on the name of the language field; some have Lang and others
    // Locale.
    if constexpr (requires { texts.Lang; })
        texts.Lang = locale;
    else
        texts.Locale = locale;
    return texts;
}

TEST(ConfigRecords, LiveEventsFallBackToEnglish) {
    Pb::Game::DynamicEvent event;
    event.Start = 10, event.End = 20, event.PreviewStart = 5;
    // An event without its data cannot be built, whereas data without any localization is accepted
    // and gets a placeholder text.
    EXPECT_THROW(DynamicEventData(event, "FR"), std::invalid_argument);
    event.Data = std::make_shared<Pb::Game::DynamicEventData>();
    EXPECT_EQ(DynamicEventData(event, "FR").Description, "Localization not found");

    auto& english = Localize<Pb::Game::DynamicEventLocalization>(event.Data->Localizations, "EN");
    english.Title = "Hunt", english.ImgUrl = "en.png", english.ButtonImgUrl = "en-button.png";
    auto& french = Localize<Pb::Game::DynamicEventLocalization>(event.Data->Localizations, "FR");
    french.Title = "Chasse", french.ButtonImgUrl = "fr-button.png";
    event.Data->BonusQuest = std::make_shared<Pb::Game::Voucher>();
    event.Data->Quests = {std::make_shared<Pb::Game::DynamicEventQuest>(), std::make_shared<Pb::Game::DynamicEventQuest>()};
    event.Data->ShopItems = {std::make_shared<Pb::Game::DynamicEventShopItem>()};

    DynamicEventData data(event, "FR");
    EXPECT_EQ(data.Title, "Chasse");
    // The two pictures are chosen together by ImgUrl. The French entry has none, so its own button
    // picture is passed over as well; once ImgUrl is set below, the French button is used.
    EXPECT_EQ(data.ImageUrl + ' ' + data.ButtonImageUrl, "en.png en-button.png");
    EXPECT_EQ(DynamicEventData(event, "DE").Title, "Hunt");
    french.ImgUrl = "fr.png";
    EXPECT_EQ(DynamicEventData(event, "FR").ButtonImageUrl, "fr-button.png");
    // The bonus quest counts along with the two ordinary ones. Priorities fall from 100 by
    // position in the list.
    EXPECT_EQ(data.QuestCount, 3);
    EXPECT_EQ(data.Quests[0].Priority, 100);
    EXPECT_EQ(data.Quests[1].Priority, 99);
    EXPECT_EQ(data.ShopItems[0].Name, "Localization not found");
    // The second argument lets the preview count, which moves the beginning from 10 to 5. The
    // beginning is included and the end, 20, is not.
    EXPECT_TRUE(data.IsActive(5, true) && data.IsActive(10, false));
    EXPECT_FALSE(data.IsActive(9, false) || data.IsActive(20, false) || data.IsActive(20, true));
}

TEST(ConfigRecords, CarouselEventsKnowTheirLayoutAndTime) {
    Pb::Game::LiveopsEvent event;
    event.Active = true, event.CarouselOfferLayout = "Small", event.StartTime = "2017-03-05";
    Localize<Pb::Game::LiveopsEventLocalization>(event.Localizations, "EN").Title = "Sale";
    event.Localizations[0]->Description = "Half price";
    LiveopsEventData open(event, "FR");
    // The row asks for "Small", but without offers the layout is Event.
    EXPECT_EQ(open.Layout, LiveopsLayout::Event);
    EXPECT_EQ(open.PopupFrequency, LiveopsPopupFrequency::Once);
    // For French the English description is used, while the title stays empty.
    EXPECT_EQ(open.Title + open.Description, "Half price");
    EXPECT_TRUE(open.IsActive(0)); // without an end it has no time

    event.Offers = {std::make_shared<Pb::Game::OfferEntry>()};
    event.EndTime = "2017-03-06";
    LiveopsEventData timed(event, "EN");
    EXPECT_EQ(timed.Layout, LiveopsLayout::SmallOffers);
    EXPECT_EQ(timed.Title, "Sale");
    EXPECT_EQ(timed.EndTimeMillis(), ParseDate("2017-03-06"));
    EXPECT_TRUE(timed.IsActive(ParseDate("2017-03-05")));
    EXPECT_FALSE(timed.IsActive(ParseDate("2017-03-06")));
    // The layout name is matched by case: "small" is not "Small" and gives the large one.
    event.CarouselOfferLayout = "small";
    EXPECT_EQ(LiveopsEventData(event, "EN").Layout, LiveopsLayout::LargeOffers);

    Pb::Game::HighlightedRareSummon summon;
    summon.Active = true, summon.StartTime = "2017-03-05";
    HighlightedSummonData endless(summon, "EN");
    // Unlike a carousel event, a highlighted summon without an end is not active, even at its
    // start.
    EXPECT_FALSE(endless.IsActiveNow(ParseDate("2017-03-05")));
    EXPECT_TRUE(endless.GetFirstHero().IsEmpty());
}

TEST(ConfigRecords, InboxMessagesSpeakOneLanguage) {
    Pb::Game::InboxMessage message;
    message.Active = true;
    // German comes twice, and the later entry wins. French is absent and falls back to English.
    for (auto [locale, title] : {std::pair("EN", "Hello"), {"DE", "Hallo"}, {"DE", "Servus"}})
        Localize<Pb::Game::LocalizedInboxMessage>(message.Localizations, locale).Title = title;
    EXPECT_EQ(InboxMessageData(message, "FR").Title, "Hello");
    EXPECT_EQ(InboxMessageData(message, "DE").Title, "Servus");
    EXPECT_TRUE(InboxMessageData(message, "DE").IsActive(0));
    // The month comes first: "3/5/2017" is the fifth of March.
    message.StartTime = "3/5/2017 10:00";
    InboxMessageData dated(message, "DE");
    EXPECT_EQ(dated.StartDate, "2017-03-05");
    EXPECT_FALSE(dated.IsActive(dated.Start - 1));
}

TEST(ConfigRecords, TwoGemAmountsAreARange) {
    for (auto gems : {std::vector<int32_t>{3}, {3, 5}, {3, 5, 7}}) {
        Pb::Config::VideoAdData row;
        row.RewardGems = gems;
        VideoAdData ad(row);
        // Exactly two amounts make a range. With one or with three, both bounds stay 0.
        EXPECT_EQ(std::pair(ad.RewardGemsMin, ad.RewardGemsMax), gems.size() == 2 ? std::pair(3, 5) : std::pair(0, 0));
    }
}

}
