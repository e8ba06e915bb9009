/*
 * Declares the vocabulary and the interface for reporting what players do and what they gain or
 * spend. A caller describes a booking with a Currency, made by one of its factory methods, and an
 * Econ for its origin, and passes both to an IMetricsTracker; progress, challenges and equipment
 * have methods of their own. The tracker's methods do nothing unless a derived class overrides
 * them, so the base class itself can serve as a tracker that reports nothing. TrackingScope runs a
 * callback at the end of a block, which closes the group of reports made inside it.
 */
#pragma once

#include "engine/foundation/enums.h"
#include "engine/foundation/ids.h"
#include "engine/fwd.h"

#include <functional>
#include <optional>
#include <string>
#include <utility>

namespace Qor::Engine {

struct IClock;

// The names are what the reports carry.
ENUM(TrackingSource, int32_t, none, quest, battle, system, challenge, pvp, raid, card_menu, crafting_menu, rune_menu, hub, guild,
     guild_shop, pvp_shop, portal_key_menu, shop, friends, portal_events, fort_menu, titan, pvp_menu, superior_hero_menu, maze_shop, maze,
     daily_boost, daily_quest)
ENUM(TargetCategory, int32_t, none, card, rune, challenge_type, quest, pvp_season, pvp_league, raid, challenge, activity_ui, chest, potion,
     scroll, iap, summon, rune_stone, portal_key, portal_event, fort_level, rune_craft_type, login_reward, chaos_titan, guild,
     carousel_event, maze_shop_item, hero_piece, maze_event, maze_level, maze_section, dynamic_event, voucher_source, daily_quest)
ENUM(TrackingInstance, int32_t, collect_quest_rewards, dungeon_finished, battle_enter, hero_evolve, fuse_heroes, craft_item,
     timer_chest_open, free_chest_open, grand_chest_open, star_chest_open, craft_scroll, fuse_request_donate, fuse_request_collect,
     fuse_request_create, create_guild, buy_guild_shop_hero, guild_shop_element_summon, buy_guild_shop_rune, buy_guild_shop_item,
     guild_boss_milestone_rewards, guild_boss_rewards, sell_hero, upgrade_skill, craft_rune, tune_rune, upgrade_rune_bonus,
     reset_rune_bonus, reset_rune, reset_rune_modifications, level_up_rune, dismantle_runes, dismantle_equipped_runes, collect_honor,
     unlock_portal_event, pvp_season_rewards, pvp_league_unlock_rewards, pvp_milestone_rewards, buy_pvp_shop_hero, pvp_shop_element_summon,
     buy_pvp_shop_rune, buy_pvp_shop_item, buy_pvp_shop_rune_stone, buy_pvp_shop_portal_key, claim_or_buy_daily_reward, claim_portal_keys,
     use_currency, shop_purchase_unclaimed, daily_gems, free_honor_summon, free_rare_summon, quest_progress_delayed, shop_purchase,
     fuse_tutorial_heroes_and_gold, revive, use_potion, equip_rune, unequip_rune, assign_heroes_to_party, assign_heroes_to_pvp_party,
     upgrade_pvp_fort, shop_chest_open, chest_timer_boost, party_size_boost, craft_hero, craft_random_hero, buy_guild_shop_hero_piece,
     buy_pvp_shop_hero_piece, craft_superior_hero, awaken_hero_skill, revert_awaken_hero_skill, accept_awaken_hero_skill, watch_video_ad,
     maze_shop_refresh, maze_shop_purchase, maze_restart, chest_enchant, dynamic_event_purchase, voucher_claim, claim_daily_boost_rewards)
ENUM(BattleType, int32_t, Attack, Defence)
ENUM(MetricsInitState, int32_t, Uninitialized, Initializing, Initialized, InitializationFailed)
namespace Funnels {
ENUM(FTUE, int32_t, tv_ftue_start, ftue_assets_downloaded, ftue_tutorial_dungeon, ftue_initial_hero_selection, ftue_initial_hero_selected,
     ftue_tutorial_dungeons_finished, ftue_player_created, tv_ftue_end)
ENUM(ChestEnchant, int32_t, enchant_ad_offered, enchant_ad_launched)
ENUM(DungeonExtraCardAd, int32_t, dung_extra_ad_offered, dung_extra_ad_launched)
}

// What a booking belongs to: where it came from, what was done, to what.
struct Econ {
    // A brace list fills the fields in this order. Action and Target are both strings, so swapping
    // them still compiles and shows up just in the reports. The default none in Source and
    // Category stands for what the caller left out.
    TrackingSource Source = TrackingSource::none;
    std::string Action;
    std::string Target;
    TargetCategory Category = TargetCategory::none;
};

// What a booking is about, as the reports name it, with the details that some currencies carry.
struct Currency {
    // Has to stay first, since factories such as Gold() fill it by position. Others, such as
    // OneRune, name their fields, and C++ accepts those only in the order of declaration.
    std::string Name;
    int32_t FreeAmount = 0, PaidAmount = 0;                                 // gems
    // Optional, so that a level of 0 differs from no level. OneRune sets both; the other factories
    // leave them empty.
    std::optional<int32_t> RuneLevel, RuneQuality;
    // Set together by Cards and CardsGeneric, along with ObjectId, which then holds the id of the
    // hero and not that of its kind.
    std::optional<int32_t> CardLevel, CardRank;
    std::string ObjectId;

    static Currency Gems(int32_t freeAmount, int32_t paidAmount);
    static Currency Gold();
    static Currency Honor();
    static Currency GuildPoints();
    static Currency PvpPoints();
    static Currency MazePoints();
    static Currency LootTickets();
    static Currency GrandChestKeys();
    static Currency FreeSummons();
    static Currency FreeRareSummons();
    static Currency OneRune(const Rune& rune);
    static Currency Runes();
    static Currency RuneShards(RuneShardType type);
    static Currency RuneStones(RuneStone stone);
    static Currency RuneSymbols(RuneSetStat symbol);
    static Currency RuneEssences(RuneEssence essence);
    static Currency TimerChests();
    static Currency Cards(const HeroDataId& kind, const HeroId& hero, int32_t level, int32_t rank);
    static Currency CardsGeneric(const HeroId& hero, int32_t level, int32_t rank);
    static Currency Potions(const ItemDataId& item);
    static Currency Scrolls(ScrollType type, Elements element);
    static Currency PortalKeys(const PortalKeyDataId& key);
    static Currency HeroPieces(const HeroDataId& kind);
    static Currency HeroPiecesUniversal(int32_t stars);
    static Currency HeroPiecesRandom(int32_t stars);
    static Currency HeroPiecesRandom(int32_t stars, Elements element);
    static Currency HeroPiecesGeneric();
    static Currency AwakenSkills(const AwakenSkillDataId& skill, AwakenRank rank);
    static Currency Energy();
    static Currency EvolveCurrency();
    static Currency PremiumEvolveCurrency();
};

// A step forward: the minor part is experience or a count, the major part a level or a stage.
struct Advancement {
    // The first of a pair is the change, the second the standing it leads to. Both come from the
    // caller and are not checked against each other: for 30 gained and 130 afterwards, Minor is 30
    // and MinorBalance 130.
    int32_t Minor = 0, MinorBalance = 0;
    int32_t Major = 0, MajorBalance = 0;
};

struct Challenge {
    BattleType Type = BattleType::Attack;
    int32_t BattleId = 0;
    std::string ChallengeType;
    std::string Target;                                                     // dungeon, guild boss event or maze
    TargetCategory Category = TargetCategory::challenge;
    // Empty where a challenge has no such level or index, which keeps a maze dungeon index of 0
    // distinct from none.
    std::optional<int32_t> Rating;                                          // guild boss level or maze dungeon index
    int32_t PlayerRank = 0, PartyPower = 0;
    std::string PvpOpponentId;
};
// A default value can stand for a challenge without a cost, but then the balances read 0 as well,
// whatever the player holds.
struct ChallengeCost {
    int32_t Energy = 0, EnergyBalance = 0;
    int32_t ChaosEnergy = 0, ChaosEnergyBalance = 0;
};
struct ChallengeResult {
    bool IsWin = false;
    // Nothing here adds up the counts: TurnsTaken isn't derived from the three beside it, so a
    // caller has to fill each of them.
    int32_t TurnsTaken = 0, Turns21 = 0, TurnsAbove21 = 0, TurnsBelow21 = 0;
    int32_t TotalValueAbove21 = 0, TotalValueBelow21 = 0;
};

struct EquippedHero {
    // The type is written with its namespace because the field has the same name. Unqualified,
    // HeroDataId would change its meaning inside the struct, which C++ forbids.
    Engine::HeroDataId HeroDataId;
    Engine::HeroId HeroId;
    int32_t Level = 0, Stars = 0;
};

#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-parameter"                         // operations do nothing by default, their arguments have names

// Through which the whole game reports what the player does and what enters or leaves the economy. Reporting never fails.
struct IMetricsTracker {
    // Lets an implementation be destroyed through a pointer to this interface. As the methods
    // below are not pure, a derived method whose parameters differ slightly compiles as a new one,
    // and the empty default keeps being called; writing override turns that into an error.
    virtual ~IMetricsTracker() = default;
    virtual MetricsInitState InitState() const { return MetricsInitState::Uninitialized; }
    virtual void Init(bool enable, const std::string& apiEndpoint) {}
    virtual void Tick() {}
    virtual void SetDeveloperPlayerId(const std::string&) {}
    virtual void SetPlayerRankForTracking(int32_t) {}
    virtual void SetPlayerGuildForTracking(const std::string&) {}
    // Comes by reference, so an implementation that keeps the clock relies on it living at least
    // as long as the tracker uses it.
    virtual void SetClock(const IClock&) {}

    virtual void TrackSession(int32_t sessionId, const std::string& launchType) {}
    virtual void TrackFunnel(const std::string& step) {}
    virtual void TrackUserCreation(const std::string& name) {}

    // Gains and spendings have a method each, so the direction comes from the method called.
    // newBalance is the standing after the booking, not before it.
    virtual void TrackEconSource(const Currency&, int32_t amount, int32_t newBalance, const Econ&) {}
    virtual void TrackEconSink(const Currency&, int32_t amount, int32_t newBalance, const Econ&) {}

    // Arguments of the reporting methods may be temporaries, as the season id in
    // GameFlow::WaitForPvPResult is; an implementation that sends later has to copy what it needs.
    virtual void TrackProgressionCore(TrackingSource, const std::string& action, const Advancement&) {}
    virtual void TrackProgressionCard(TrackingSource, const std::string& action, const HeroDataId&, const Advancement&,
                                      const HeroId&, int32_t starAdvancement, int32_t starBalance) {}
    // Three overloads share this name and are told apart by the type of the id: achievement, daily
    // quest or daily boost. A derived class that overrides one of them hides the others for calls
    // through its own type, unless it brings them in with using.
    virtual void TrackProgressionQuest(TrackingSource, const std::string& action, const AchievementDataId&,
                                       int32_t increase, int32_t balance,
                                       AchievementStage before, AchievementStage after) {}
    virtual void TrackProgressionQuest(TrackingSource, const std::string& action, const DailyQuestDataId&,
                                       int32_t increase, int32_t balance,
                                       DailyQuestStage before, DailyQuestStage after) {}
    virtual void TrackProgressionQuest(TrackingSource, const std::string& action, const DailyBoostDataId&,
                                       int32_t newIndex) {}
    virtual void TrackProgressionCampaign(TrackingSource, const std::string& action, const DungeonId&, DungeonDifficulty,
                                          const Advancement&) {}
    virtual void TrackProgressionRune(TrackingSource, const std::string& action, const Rune&,
                                      int32_t advancement, int32_t balance) {}
    virtual void TrackProgressionChaosTitan(TrackingSource, const std::string& action, const GuildBossEventDataId&,
                                            const Advancement&) {}
    virtual void TrackProgressionMaze(TrackingSource, const std::string& action, const MazeDataId&, const Advancement&) {}
    virtual void TrackProgressionPvPFort(TrackingSource, const std::string& action, const PvPSeasonDataId&,
                                         int32_t fortLevel) {}
    // After a PvP attack, GameFlow passes the attacker's trophy change as advancement and the
    // trophies of the season as balance.
    virtual void TrackProgressionPvPTrophies(TrackingSource, const std::string& action, const PvPSeasonDataId&,
                                             int32_t advancement, int32_t balance) {}
    virtual void TrackProgressionPvPLeague(TrackingSource, const std::string& action, const PvPSeasonDataId&,
                                           int32_t advancement, int32_t balance) {}

    virtual void TrackPurchase(const ProductData&, const IInAppProduct&, const std::string& skuId,
                               const std::string& transactionId) {}
    virtual void TrackChallenge(const Challenge&, const ChallengeCost&) {}
    virtual void TrackChallengeResult(const Challenge&, const ChallengeResult&) {}

    virtual void TrackEquipHeroForBattle(const EquippedHero&, const std::string& party, int32_t slot) {}
    virtual void TrackEquipHeroForBattlePvpDefence(const EquippedHero&, int32_t slot) {}
    virtual void TrackEquipHeroToParty(const EquippedHero&, const std::string& party, int32_t slot) {}
    virtual void TrackEquipHeroToMazeParty(const EquippedHero&, const std::string& party, int32_t slot) {}
    virtual void TrackEquipHeroToPvPParty(const EquippedHero&, int32_t slot) {}
    virtual void TrackEquipRune(const Rune&, const HeroId&) {}
    virtual void TrackEquipRuneRemove(const Rune&, const HeroId&) {}

    virtual void TrackActivity(const std::string& action, const std::string& target) {}
    virtual void TrackActivityUI(const std::string& target, const std::string& source) {}
    virtual void TrackActivityUIOffer(const std::string& target, const std::string& source,
                                      const std::string& offerType, const std::string& offerName) {}
    virtual void TrackActivityUICarouselEvent(const std::string& eventId) {}
    virtual void TrackSocialGuild(const std::string& action, const std::string& guildId,
                                  int32_t numGuildMembers, const std::string& targetPlayerId) {}
    virtual void TrackSocialChat(const std::string& guildId, int32_t numGuildMembers,
                                 int32_t messageLength) {}
    virtual void TrackSocialPlayer(const std::string& action, const std::string& targetPlayerId) {}
    virtual void TrackSocialShare(const std::string& contentType) {}
};

#pragma GCC diagnostic pop

// While one lives, the reports of an operation share one number. Ends with its scope, also by an exception.
class TrackingScope {
public:
    TrackingScope() = default;                                              // nothing to end
    explicit TrackingScope(std::function<void()> end) : end(std::move(end)) {}
    // Clears the source explicitly, because a moved-from std::function isn't guaranteed to be
    // empty; otherwise the callback could run twice.
    TrackingScope(TrackingScope&& other) noexcept : end(std::exchange(other.end, nullptr)) {}
    // Swaps, so the callback held before doesn't run here but when other is destroyed. When a new
    // scope is assigned over an old one, the new one has thus begun before the old one ends.
    TrackingScope& operator=(TrackingScope&& other) noexcept { std::swap(end, other.end); return *this; }
    // A destructor is noexcept by default, so a callback that throws would end the program.
    ~TrackingScope() { if (end) end(); }
private:
    std::function<void()> end;
};

}
