/*
 * Lists the places where a given hero can be had, for all kinds of source. FindHeroSources runs
 * one search after another, and each appends its own variant of HeroSourceInfo to a shared list,
 * so the order of calls is the order of the result. Most searches scan the config for the hero's
 * id; those for events, quests and offers ask their engines what is active now. Whole heroes and
 * hero pieces both count where rewards, shops or offers hold them. Nothing is cached, so each call
 * repeats the scans.
 */
#include "engine/rules/heroes/hero_search_engine.h"

#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/config/event_data.h"
#include "engine/config/globals.h"
#include "engine/config/hero_data.h"
#include "engine/config/monster_data.h"
#include "engine/config/offer_data.h"
#include "engine/config/product_data.h"
#include "engine/config/quest_data.h"
#include "engine/game/metagame.h"
#include "engine/player/player.h"
#include "engine/rules/chests/voucher_content.h"
#include "engine/rules/events/daily_quest_engine.h"
#include "engine/rules/events/dynamic_event_engine.h"
#include "engine/rules/events/event_engine.h"
#include "engine/rules/heroes/summon_engine.h"
#include "engine/rules/map/dungeon_monsters.h"
#include "engine/rules/shop/offer_engine.h"

#include <algorithm>
#include <set>

namespace Qor::Engine {

using Sources = std::vector<HeroSourceInfo>;

// The type is deduced from the list alone, so the value may be anything that converts to it.
template<class T>
static bool Contains(const std::vector<T>& list, const std::type_identity_t<T>& value) {
    return std::ranges::find(list, value) != list.end();
}

static bool HasPieceOf(const HeroPieceRewards& pieces, const HeroDataId& hero) {
    return std::ranges::any_of(pieces, [&](auto& piece) { return piece->HeroDataId == hero; });
}

// --- summons ---

static bool IsInPools(const QorConfig& conf, const HeroDataId& hero, const std::vector<SummonPoolDataId>& pools,
                      const std::vector<int32_t>& chances) {
    // Pools and chances are paired by index, and entries without a partner are ignored. A pool
    // with a chance of 0 can't yield the hero: with pools A and B and chances 0 and 30, only B is
    // searched.
    for (size_t i = 0; i < std::min(pools.size(), chances.size()); i++)
        if (auto* pool = conf.summonPools.Find(pools[i]); pool && chances[i] > 0 && Contains(pool->HeroIds, hero)) return true;
    return false;
}

static bool IsHighlighted(Metagame& metagame, const SummonData& summon, const HeroDataId& hero) {
    auto* active = metagame.SummonEngine->CheckActiveHighlightedRareSummon();
    // The highlight that is active for the game counts if this summon gives highlighted heroes a
    // chance. The player's own current highlight counts without that condition.
    return (active && summon.HighlightHeroChance > 0 && Contains(active->HeroIds, hero)) ||
           metagame.Player.GetCurrentSummonHighlightId() == hero;
}

// The first element that a shop summons with it.
static std::optional<Elements> ElementOf(const SummonData& summon, const std::vector<Elements>& elements) {
    for (auto element : elements)
        if (SummonEngine::GetSummonIdFromElement(element) == summon.Id) return element;
    return std::nullopt;
}

static void SearchSummon(Metagame& metagame, const SummonData& summon, const HeroDataId& hero, Sources& sources) {
    auto& conf = metagame.Conf;
    HeroSourceInfo::Summon found{summon.Id};
    bool inNormal = IsInPools(conf, hero, summon.Pools, summon.PoolChances);
    // This summon is tested before the normal pools are required, because a hero may come from its
    // bundle or highlight alone. The flags tell which of the three ways apply.
    if (summon.Id == conf.globals->HardSummonId) {
        bool inBundle = IsInPools(conf, hero, summon.BundlePools, summon.BundlePoolChances);
        bool highlighted = IsHighlighted(metagame, summon, hero);
        if (inNormal || inBundle || highlighted) sources.push_back({HeroSourceInfo::RareSummon{found, inNormal, inBundle, highlighted}});
    } else if (!inNormal) {
        // For the remaining summons the normal pools are the one way in.
        return;
    } else if (summon.Id == conf.globals->SoftSummonId) {
        sources.push_back({HeroSourceInfo::HonorSummon{found}});
    } else if (auto guild = ElementOf(summon, conf.guildShopData->ElementSummons)) {
        sources.push_back({HeroSourceInfo::GuildShopSummon{found, *guild}});
    } else if (auto glory = ElementOf(summon, conf.pvpShopData->ElementSummons)) {
        sources.push_back({HeroSourceInfo::GloryShopSummon{found, *glory}});
    } else {
        // The summon can yield the hero but matches no known place, so it's still listed rather
        // than dropped.
        sources.push_back({HeroSourceInfo::UnknownSummon{found}});
    }
}

static void SearchSummons(Metagame& metagame, const HeroDataId& hero, Sources& sources) {
    for (auto& [id, summon] : metagame.Conf.summon) SearchSummon(metagame, summon, hero, sources);
}

// --- dungeons ---

static std::vector<DungeonSource> ResolveDungeonSource(const Metagame& metagame, const DungeonId& dungeon) {
    // Each list of dungeons in an area stands for one difficulty, so a new difficulty needs just a
    // row here.
    static constexpr std::pair<std::vector<DungeonId> AreaData::*, DungeonDifficulty> difficulties[] = {
        {&AreaData::DungeonIds, DungeonDifficulty::Normal},
        {&AreaData::HellDungeonIds, DungeonDifficulty::Hell},
        {&AreaData::NightmareDungeonIds, DungeonDifficulty::Nightmare},
    };
    auto& conf = metagame.Conf;
    // A dungeon may be found in several places, and each becomes a source of its own.
    std::vector<DungeonSource> sources;
    for (auto& [id, area] : conf.areas)
        for (auto& [dungeons, difficulty] : difficulties)
            if (Contains(area.*dungeons, dungeon)) sources.push_back({DungeonSource::Story{id, difficulty}});
    // Story areas are listed as they stand, but events and portal events must also be active now.
    auto events = metagame.EventEngine->GetActiveEvents();
    for (auto& [id, event] : conf.events)
        if (Contains(events, id) && Contains(event.DungeonIds, dungeon)) sources.push_back({DungeonSource::Event{id}});
    auto portals = metagame.EventEngine->GetActivePortalKeyEvents();
    for (auto& [id, event] : conf.portalEvents)
        if (Contains(portals, id) && Contains(event.DungeonIds, dungeon)) sources.push_back({DungeonSource::PortalEvent{id}});
    // An empty list means that the dungeon can't be placed anywhere at present, and SearchDungeons
    // then leaves it out.
    return sources;
}

static void SearchDungeons(Metagame& metagame, const HeroDataId& hero, Sources& sources) {
    auto& conf = metagame.Conf;
    for (auto& [id, dungeon] : conf.dungeons) {
        // Both flags are gathered over all monsters before anything is added, so a dungeon with
        // the hero as normal and as rare monster gives one entry per place with both set, not two.
        bool isNormal = false, isRare = false;
        for (auto& monster : GetMonstersInDungeon(conf, dungeon)) {
            if (conf.monsters.At(monster.Id)->CaptureId != hero) continue;
            (monster.Type == DungeonMonsterType::Normal ? isNormal : isRare) = true;
        }
        if (!isNormal && !isRare) continue;
        for (auto& source : ResolveDungeonSource(metagame, id))
            sources.push_back({HeroSourceInfo::Dungeon{id, source, isNormal, isRare, false}});
    }
}

// --- live events, quests, shops ---

static void SearchDynamicEvents(Metagame& metagame, const HeroDataId& hero, Sources& sources) {
    for (auto& event : metagame.DynamicEventEngine->GetActiveEvents())
        for (auto& item : event->ShopItems) {
            // Items without a reward have nothing to read and must be skipped before the voucher
            // is opened.
            if (!item.Reward) continue;
            auto reward = ReadVoucher(*item.Reward, metagame.Conf);
            if (Contains(reward.Heroes, hero) || HasPieceOf(reward.HeroPieces, hero))
                sources.push_back({HeroSourceInfo::DynamicEvent{event->Id, item.Id}});
        }
}

static void SearchDailyQuests(Metagame& metagame, const HeroDataId& hero, Sources& sources) {
    auto& engine = *metagame.DailyQuestEngine;
    auto& batch = engine.GetCurrentDailyQuestBatch();
    // This is a copy, so adding the quest for completing all the others leaves the batch itself
    // unchanged.
    auto quests = batch.QuestIds;
    quests.push_back(batch.CompleteAllQuest);
    for (auto& id : quests) {
        auto* quest = metagame.Conf.dailyQuests.Find(id);
        // Ids that the config doesn't know are passed over, and so are quests whose requirements
        // the player doesn't meet.
        if (!quest || engine.GetDailyQuestStage(id) == DailyQuestStage::RequirementsNotMet) continue;
        auto reward = engine.GetDailyQuestReward(id);
        if (reward && (Contains(reward->HeroIds, hero) || HasPieceOf(reward->HeroPieceRewards, hero)))
            sources.push_back({HeroSourceInfo::DailyQuest{id, quest->Name()}});
    }
}

template<class Source, class Shop>
static void SearchShop(const Shop& shop, const HeroDataId& hero, Sources& sources) {
    // One entry is added per matching item, not one per shop: a hero sold twice whole and once in
    // pieces gives three.
    auto count = std::ranges::count(shop.HeroDataIds, hero);
    count += std::ranges::count_if(shop.HeroPieces, [&](auto& piece) { return piece->HeroDataId == hero; });
    for (; count > 0; count--) sources.push_back({Source()});
}

// --- crafting and evolution ---

static void SearchCrafting(const QorConfig& conf, const HeroDataId& hero, Sources& sources) {
    // The hero matches either as the id of the recipe or as one of the heroes it lists; the source
    // names the recipe in both cases.
    for (auto& [id, recipe] : conf.heroCraftDatas)
        if (id == hero || Contains(recipe.HeroIds, hero)) sources.push_back({HeroSourceInfo::Craft{id}});
}
static void SearchAltar(const QorConfig& conf, const HeroDataId& hero, Sources& sources) {
    if (conf.superiorHeroDatas.Contains(hero)) sources.push_back({HeroSourceInfo::Altar{hero}});
}
static void SearchEvolve(const QorConfig& conf, const HeroDataId& hero, Sources& sources) {
    // Just the form directly before the hero is named: with A leading to B and B to C, a search
    // for C finds B. Kinds with a negative index are left out.
    for (auto& [id, kind] : conf.heroes)
        if (kind.Index >= 0 && kind.NextForm == hero) sources.push_back({HeroSourceInfo::Evolve{id, kind.Name()}});
}

// --- offers ---

template<class Source>
static void SearchOffers(const OfferEngine::Offers& offers, const HeroDataId& hero, Sources& sources) {
    std::set<ProductId> found;                                              // the shop, news and hero cards may show the same one
    // The id is inserted only after the hero has matched, and the insertion reports whether it was
    // new, so a repeated offer is added once. The set lives for one call, so the same product
    // could still appear under both kinds of offer.
    for (auto& offer : offers)
        if ((Contains(offer->RewardHeroes, hero) || HasPieceOf(offer->RewardHeroPieces, hero)) && found.insert(offer->Id).second)
            sources.push_back({Source{offer->Id, offer->Name()}});
}

Sources HeroSearchEngine::FindHeroSources(const HeroDataId& hero) {
    Sources sources;
    SearchSummons(metagame, hero, sources);
    SearchDungeons(metagame, hero, sources);
    SearchDynamicEvents(metagame, hero, sources);
    SearchDailyQuests(metagame, hero, sources);
    SearchShop<HeroSourceInfo::GuildShop>(*conf.guildShopData, hero, sources);
    SearchShop<HeroSourceInfo::GloryShop>(*conf.pvpShopData, hero, sources);
    SearchCrafting(conf, hero, sources);
    SearchAltar(conf, hero, sources);
    SearchEvolve(conf, hero, sources);
    SearchOffers<HeroSourceInfo::Offer>(metagame.OfferEngine->GetActiveOffers(), hero, sources);
    // Offers of a dynamic event come as a pair with the list in second, and are skipped when no
    // such event is active.
    if (auto event = metagame.OfferEngine->TryGetActiveDynamicEventOffers())
        SearchOffers<HeroSourceInfo::DynamicEventOffer>(event->second, hero, sources);
    return sources;
}

}
