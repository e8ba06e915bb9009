/*
 * Fills the tables of the game's rules from one configuration message and answers questions about
 * them. The constructor first builds the single records, then the tables row by row, then clears
 * dates that can't be read, and last makes the two card lists from the finished deck table.
 * Overloads of Build choose the way of storing by the type of the target: a single record, a keyed
 * table or a plain list. Products go through AddProduct both here and when offers arrive later, so
 * that the list and the lookup stay in step.
 */
#include "engine/config/config.h"

#include "core/log.h"
#include "engine/config/ability_data.h"
#include "engine/config/chest_data.h"
#include "engine/config/dungeon_data.h"
#include "engine/config/event_data.h"
#include "engine/config/globals.h"
#include "engine/config/hero_data.h"
#include "engine/config/monster_data.h"
#include "engine/config/notification_data.h"
#include "engine/config/offer_data.h"
#include "engine/config/product_data.h"
#include "engine/config/pushed.h"
#include "engine/config/pvp_data.h"
#include "engine/config/quest_data.h"
#include "engine/config/reward_data.h"
#include "engine/config/rune_data.h"
#include "engine/config/tutorial_data.h"
#include "engine/foundation/str.h"
#include "protocol/config.h"

namespace Qor::Engine {

namespace {

// The builders dereference the entries without a test, so a list must not hold null pointers.
template<class Row>
using Rows = std::vector<std::shared_ptr<Row>>;

// For records that the game can't do without. A missing row ends the construction of QorConfig
// with std::invalid_argument, so the queries below can dereference heroGlobals without a test.
// RecordTable is reached through the type, as there is no row to ask.
template<class Data, class Row>
void Build(std::unique_ptr<Data>& record, const std::shared_ptr<Row>& row) {
    if (!row) throw std::invalid_argument(Format("The configuration has no {0}.", Row::RecordTable().FullName));
    record = std::make_unique<Data>(*row);
}

// The two forms of Add let one Build serve tables of plain records and tables of shared pointers.
// The second is the more specialized template, so the compiler prefers it when the table holds
// std::shared_ptr.
template<class Key, class Data, class Row>
void Add(OrderedMap<Key, Data>& table, const Key& key, const Row& row) {
    table.Add(key, row);
}
template<class Key, class Data, class Row>
void Add(OrderedMap<Key, std::shared_ptr<Data>>& table, const Key& key, const Row& row) {
    table.Add(key, std::make_shared<Data>(row));
}

// A record for each row, in their order, by the field that tells them apart. A key that comes twice is an error.
template<class Key, class Data, class Row, class Field = decltype(std::declval<Row>().Id)>
void Build(OrderedMap<Key, Data>& table, const Rows<Row>& rows, Field Row::*id) {
    for (auto& row : rows) {
        Key key{};
        // Converts the field of the row to the key type of the table, so the same loop serves ids,
        // enums and numbers.
        Read(key, (*row).*id);
        Add(table, key, *row);
    }
}
// The usual case, where the field Id is the key. Rows that are told apart by Level, Day, Tier or
// the like pass that member to the other form.
template<class Key, class Data, class Row>
void Build(OrderedMap<Key, Data>& table, const Rows<Row>& rows) {
    Build(table, rows, &Row::Id);
}

// A list has no key, so repeated rows are all kept, in the order in which they come.
template<class Data, class Row>
void Build(std::vector<Data>& list, const Rows<Row>& rows) {
    for (auto& row : rows) list.emplace_back(*row);
}

// Several rewards under one key, the lowest rank first.
template<class Key, class Data, class Row, class Field>
void BuildGroups(OrderedMap<Key, std::vector<Data>>& table, const Rows<Row>& rows, Field Row::*id) {
    for (auto& row : rows) {
        // Built before the search because the search compares its RewardRank; it is then moved
        // into its place.
        Data reward(*row);
        // The first row of a key starts an empty group. Keys may therefore repeat here, which they
        // may not in Build.
        auto& group = table[Key(((*row).*id).Get())];
        // upper_bound finds the place after all rewards of the same rank, so equal ranks keep the
        // order of their rows. Rows of rank 2, 1, 2 end as 1, 2, 2, with the first 2 still before
        // the second.
        auto place = std::upper_bound(group.begin(), group.end(), reward, [](auto& a, auto& b) { return a.RewardRank < b.RewardRank; });
        group.insert(place, std::move(reward));
    }
}

// A row with a date that can't be read has none, and so is never active.
template<class Key>
void ForgetUnreadable(const Key& row, std::initializer_list<std::string*> dates, bool weekly = false) {
    try {
        // Each date is tried alone, as both start and end of a range, and the result is dropped:
        // the call serves to make a bad date throw.
        for (auto* date : dates) GetEventRange(*date, *date, weekly, 0);
    } catch (const FormatError& error) {
        EngineLog.Error("{0} is never active: {1}", row, error.what());
        // One bad date clears all the dates passed for the row, so a good start is not left beside
        // a lost end. Other rows are not touched, and an exception that is not a FormatError still
        // ends the construction.
        for (auto* date : dates) date->clear();
    }
}

// Appends count equal cards; a count of zero or less appends none.
void AddCards(std::vector<Card>& cards, const DeckData& data, int32_t count) {
    for (int32_t i = 0; i < count; i++) cards.emplace_back(data.Value, data.AltValue, data.Elements, data.Label, data.AltLabel);
}

}

QorConfig::QorConfig(const Pb::Config::GameConfig& config) {
    Build(globals, config.Globals);
    Build(tutorialGlobals, config.TutorialGlobals);
    Build(heroGlobals, config.HeroGlobals);
    Build(guildShopData, config.GuildShopData);
    Build(pvpShopData, config.PvpShopData);
    Build(runeGlobals, config.RuneGlobals);

    // Must be filled before the end of the constructor, where both card lists are made from it.
    Build(deckdata, config.Decks);
    Build(monsters, config.Monsters);
    Build(abilities, config.Abilities);
    Build(skills, config.Skills);
    for (auto& row : config.Traits) traits.Add(ParseMember<Traits>(row->Id.Get()), *row); // a trait has a name
    Build(specialSkills, config.SpecialSkills);
    Build(evolveTracks, config.EvolveTracks);
    Build(rooms, config.Rooms);
    Build(heroes, config.Heroes);
    Build(dungeons, config.Dungeons);
    Build(worlds, config.Worlds);
    Build(areas, config.Areas);
    Build(items, config.Items);
    Build(runes, config.Runes);
    Build(runeRarityGlobals, config.RuneRarityGlobals);
    Build(runeQualityGlobals, config.RuneQualityGlobals);
    Build(runeMainBonuses, config.RuneMainBonuses);
    Build(runeSecondaryBonuses, config.RuneSecondaryBonuses);
    Build(runeSets, config.RuneSets);
    // Progression is keyed by level, so the member to use is named in place of Id.
    Build(playerLevelProgression, config.PlayerLevelProgression, &Pb::Config::PlayerLevelProgressionData::Level);
    Build(heroLevelProgression, config.HeroLevelProgression, &Pb::Config::HeroLevelProgressionData::Level);
    // The key is put in lower case, so a lookup must lower its name as well. Two ids that differ
    // only in letter case become the same key. The record itself is built from the unchanged row.
    for (auto& row : config.Notifications) // found in any letter case
        notifications.Add(NotificationDataId(Str::ToLowerInvariant(row->Id.Get())), std::make_shared<NotificationData>(*row));
    Build(localNotifications, config.LocalNotifications);
    Build(heroSellTracks, config.HeroSellTracks, &Pb::Config::HeroSellTrackData::Level);
    Build(heroCustomSellTracks, config.HeroCustomSellTracks);
    Build(shop, config.Shop);
    for (auto& row : config.Products) AddProduct(std::make_shared<ProductData>(*row));
    Build(summon, config.Summon);
    Build(summonPools, config.SummonPools);
    Build(lootChances, config.LootChances);
    Build(playerDefenceDatas, config.PlayerDefences, &Pb::Config::PlayerDefenceData::Defence);
    Build(heroAlignmentDatas, config.HeroAlignments);
    Build(tutorialSlideDatas, config.TutorialSlides);
    Build(achievements, config.Achievements);
    Build(events, config.Events);
    Build(infos, config.Infos);
    Build(tips, config.Tips);
    Build(chests, config.Chests);
    Build(chestPools, config.ChestPools);
    Build(guildBossEvents, config.GuildBossEvents);
    Build(guildBossRewards, config.GuildBossRewards);
    Build(portalEvents, config.PortalEvents);
    Build(portalKeys, config.PortalKeys);
    Build(pvpLeagues, config.PvpLeagues);
    Build(pvpSeasons, config.PvpSeasons);
    Build(pvpRewards, config.PvpRewards);
    Build(pvpFort, config.PvpFort);
    Build(dailyRewardMonths, config.DailyRewardMonths);
    Build(dailyRewards, config.DailyRewards, &Pb::Config::DailyRewardData::Day);
    Build(scrolls, config.Scrolls, &Pb::Config::ScrollData::Type);
    Build(heroCraftDatas, config.HeroCraftDatas);
    Build(superiorHeroDatas, config.SuperiorHeroDatas);
    Build(videoAds, config.VideoAds);
    Build(monsterPools, config.MonsterPools);
    Build(mazes, config.Mazes);
    Build(sections, config.Sections);
    Build(mazeMonsterMultipliers, config.MazeMonsterMultipliers, &Pb::Config::MazeMonsterMultiplierData::Section);
    Build(mazeRewards, config.MazeRewards, &Pb::Config::MazeRewardData::Tier);
    Build(heroCaptureLootDatas, config.HeroCaptureLoots);
    Build(dailyQuestBatches, config.DailyQuestBatches);
    // Rows may come in any order. The sort is stable, so batches of the same index stay in the
    // order of their rows.
    std::stable_sort(dailyQuestBatches.begin(), dailyQuestBatches.end(), [](auto& a, auto& b) { return a.Index < b.Index; });
    Build(dailyQuests, config.DailyQuests);
    BuildGroups(dailyQuestRewards, config.DailyQuestRewards, &Pb::Config::DailyQuestReward::QuestId);
    Build(rewards, config.Rewards);
    Build(dailyBoosts, config.DailyBoosts);
    BuildGroups(dailyBoostRewards, config.DailyBoostRewards, &Pb::Config::DailyBoostReward::BoostId);
    Build(mazeShopItems, config.MazeShopItems);
    for (auto& row : config.AwakenSkills) AddAwakenSkill(*row);
    Build(recDatas, config.RecDatas);
    // The key joins the type and both elements, so the direction from source to target matters.
    // Set is used here and not Add, so a later row for the same three replaces the earlier one.
    for (auto& row : config.AttackEffectiveness)
        effectivenessDatas.Set({row->Type, ParseEnum<Elements>(row->SourceElement.Get()), ParseEnum<Elements>(row->TargetElement.Get())},
                               ParseEnum<AttackEffectiveness>(row->Effectiveness.Get()));

    // Works on the finished records, since the message is const and is left as it came.
    for (auto& [id, event] : events) ForgetUnreadable(id, {&event.StartDate, &event.EndDate}, event.Weekly);
    for (auto& [id, month] : dailyRewardMonths) ForgetUnreadable(id, {&month.StartDate});
    for (auto& [id, event] : guildBossEvents) ForgetUnreadable(id, {&event.StartDate, &event.EndDate});
    for (auto& [id, season] : pvpSeasons) ForgetUnreadable(id, {&season.EndDate});

    // Each deck row gives Count copies of its card to the whole deck.
    for (auto& [number, data] : deckdata) AddCards(cards, data, data.Count);
    // TutorialDeck lists keys of deckdata in dealing order. One card is added for each entry, so a
    // number that stands there twice gives two cards.
    for (int32_t number : tutorialGlobals->TutorialDeck) AddCards(tutorialCards, deckdata.At(number), 1);
}

// Defined here, where the record types are complete: the header has them from fwd.h, and
// std::unique_ptr needs the full type to delete its object.
QorConfig::~QorConfig() = default;

// The three ranks of a skill stand together; a pool names each skill once.
void QorConfig::AddAwakenSkill(const Pb::Config::AwakenSkillData& row) {
    auto skill = std::make_shared<const AwakenSkillData>(row);
    // The rank is the index into an array of three, so ranks 0 to 2 fit and at throws
    // std::out_of_range for others. A rank without a row keeps a null pointer, and a second row
    // for the same id and rank replaces the first.
    awakenSkillDatas[skill->Id].at(size_t(skill->Rank)) = skill;
    auto& pool = awakenSkillPools[skill->PoolId];
    // The rows for the ranks of one skill share its id, so without this search a skill with three
    // ranks would stand in its pool three times. The order is that of first appearance.
    if (std::find(pool.begin(), pool.end(), skill->Id) == pool.end()) pool.push_back(skill->Id);
}

// --- products ---

void QorConfig::AddProduct(std::shared_ptr<ProductData> product) {
    // The test must come before Set, after which the id is always found. For a repeated id the
    // list keeps its first object, while lookups give the newest.
    if (!productsById.Contains(product->Id)) Products.push_back(product);
    productsById.Set(product->Id, product);
}

std::vector<std::shared_ptr<ProductData>> QorConfig::AddOffers(const std::vector<std::shared_ptr<Pb::Config::Product>>& products,
                                                               std::string_view locale) {
    auto offers = BuildPushed<ProductData>(products, locale);
    for (auto& offer : offers) {
        // Checked before AddProduct, which would make it true for every offer. Two offers of the
        // same id in one batch also give the warning, as the first is already added when the
        // second is checked.
        if (productsById.Contains(offer->Id))
            ShopLog.Warning("Replacing existing product with dynamic offer with the same ID: {0}", offer->Id);
        AddProduct(offer);
        ShopLog.Debug("Added {0} {1}", offer->Group, offer->Id);
    }
    return offers;
}

std::shared_ptr<ProductData> QorConfig::TryGetProduct(const ProductId& product) const {
    auto found = productsById.Find(product);
    return found ? *found : nullptr;
}

std::vector<std::shared_ptr<ProductData>> QorConfig::ProductsOrderedById() const {
    // Sorts a copy of the pointers, so Products keeps its order of addition while the products
    // themselves are shared.
    auto ordered = Products;
    std::sort(ordered.begin(), ordered.end(), [](auto& a, auto& b) { return a->Id < b->Id; });
    return ordered;
}

// --- queries ---

bool QorConfig::HeroExists(const HeroDataId& hero) const { return heroes.Contains(hero); }

// An evolve material stays at level 1 whatever its stars; for other heroes the stars decide.
int32_t QorConfig::GetMaxLevelForHero(const HeroDataId& hero) const {
    auto& data = heroes.At(hero);
    return data.IsEvolveMaterial ? 1 : GetMaxLevelForHero(data.Stars);
}

int32_t QorConfig::GetMaxLevelForHero(int32_t stars) const {
    const HeroGlobalData& hero = *heroGlobals;
    const int32_t levels[] = {hero.OneStarMaxLevel,  hero.TwoStarMaxLevel,  hero.ThreeStarMaxLevel,
                              hero.FourStarMaxLevel, hero.FiveStarMaxLevel, hero.SixStarMaxLevel};
    // Stars count from 1 and the array from 0, so 3 stars read levels[2]. Outside 1 to 6 the
    // answer is 1, which keeps the index in range.
    return stars >= 1 && stars <= 6 ? levels[stars - 1] : 1;
}

int32_t QorConfig::GetPvpPointsForEnemyStars(int32_t stars) const {
    const HeroGlobalData& hero = *heroGlobals;
    const int32_t points[] = {hero.OneStarPvpPoints,  hero.TwoStarPvpPoints,  hero.ThreeStarPvpPoints,
                              hero.FourStarPvpPoints, hero.FiveStarPvpPoints, hero.SixStarPvpPoints};
    // Stars outside 2 to 6 take the points of one star: 4 reads points[3], while 0 and 7 both read
    // points[0].
    return points[stars >= 2 && stars <= 6 ? stars - 1 : 0];
}

// A name in square brackets is a pool's; any other is a monster's first.
std::vector<MonsterDataId> QorConfig::GetMonsterPoolMonsterIds(const MonsterDataId& monster) const {
    std::string_view name = monster.StringValue();
    // The first and the last character are cut off, so "[forest]" becomes "forest". A lone "["
    // gives an empty name. A bracketed name is never looked up among the monsters.
    if (name.starts_with('['))
        name = name.size() > 1 ? name.substr(1, name.size() - 2) : "";
    else if (monsters.Contains(monster))
        return {monster};
    // Also reached by a name without brackets that is no monster, so a pool can be named either
    // way unless a monster has the same id.
    if (auto pool = monsterPools.Find(MonsterPoolDataId(name))) return pool->MonsterIds;
    EngineLog.Error("Unrecognized monsterPoolId=\"{0}\"", name);
    return {};
}

std::vector<MonsterDataId> QorConfig::GetMonsterPoolMonsterIds(const std::vector<MonsterDataId>& names) const {
    std::vector<MonsterDataId> ids;
    for (auto& name : names) {
        // Results are joined in the order of the names and repeats are kept, so a monster named
        // twice is there twice. An unknown name is logged and adds nothing.
        auto members = GetMonsterPoolMonsterIds(name);
        ids.insert(ids.end(), members.begin(), members.end());
    }
    return ids;
}

}
