/*
 * Translates what the game reports into the event structs and hands each to Report with the name
 * of its kind, which is the one in Kinds without "_event". Small builders fill what related
 * reports share: Booking for currencies, Progress for advancement, Battle for challenges, Equipped
 * for parties and runes, Social for players and guilds. The methods then add what is their own.
 * Fields that are not set stay empty optionals and drop out of the JSON, so the helpers named
 * IfAny decide whether an empty value is left out.
 */
#include "client/analytics/metrics_tracker.h"
#include "engine/config/product_data.h"
#include "engine/foundation/str.h"
#include "engine/player/rune.h"

// What each report says.
namespace Qor::Client {

using namespace Engine;

static Word Unless(bool isAbsent, std::string text) { return isAbsent ? Word() : Word(std::move(text)); }
static Word IfAny(const std::string& text) { return Unless(text.empty(), text); }
static Word IfAny(TargetCategory category) { return Unless(category == TargetCategory::none, NameOf(category)); }
// Zero and negative amounts are left out, so this is not for fields where 0 says something;
// balances are therefore set directly.
static Number IfAny(int32_t amount) { return amount > 0 ? Number(amount) : Number(); }

// --- start ---

void WexlMetricsTrackerImpl::TrackSession(int32_t newSessionId, const std::string& launchType) {
    // Replaced before Report is called, so that the launch already belongs to the new session. An
    // empty launchType is still set below, but Validate refuses such an event.
    sessionId = newSessionId;
    Report("launch", LaunchEvent{.launch_type = launchType});
}
void WexlMetricsTrackerImpl::TrackFunnel(const std::string& step) { Report("funnel", FunnelEvent{.funnel_step = step}); }

// --- economy ---

static EconEvent Booking(const Currency& currency, int32_t amount, int32_t newBalance, const Econ& econ) {
    // Amount and balance are written even at 0, because Validate refuses an economy event without
    // them. The free and paid parts go through IfAny: with 50 paid and 0 free only the paid amount
    // appears. The card and rune values are passed on as the currency holds them.
    return {.source = NameOf(econ.Source),
            .action = econ.Action,
            .target = IfAny(econ.Target),
            .target_category = IfAny(econ.Category),
            .virtual_currency = currency.Name,
            .virtual_currency_amount = amount,
            .virtual_currency_free_amount = IfAny(currency.FreeAmount),
            .virtual_currency_paid_amount = IfAny(currency.PaidAmount),
            .virtual_currency_balance = newBalance,
            .c_rune_level = currency.RuneLevel,
            .c_rune_quality = currency.RuneQuality,
            .c_card_level = currency.CardLevel,
            .c_card_rank = currency.CardRank,
            .c_object_id = IfAny(currency.ObjectId)};
}

void WexlMetricsTrackerImpl::TrackEconSource(const Currency& currency, int32_t amount, int32_t newBalance, const Econ& econ) {
    Report("econ_source", Booking(currency, amount, newBalance, econ));
}
// The amount is not negated here: spending differs from income by the kind of the event, not by
// the sign.
void WexlMetricsTrackerImpl::TrackEconSink(const Currency& currency, int32_t amount, int32_t newBalance, const Econ& econ) {
    Report("econ_sink", Booking(currency, amount, newBalance, econ));
}

void WexlMetricsTrackerImpl::TrackPurchase(const ProductData& product, const IInAppProduct& inAppProduct, const std::string& skuId,
                                           const std::string& transactionId) {
    // The price goes out twice, as formatted text and as a number. Despite its name, price_locale
    // holds the currency code that belongs to the number. Offer type and name are absent when the
    // product has none.
    Report("purchase_client", PurchaseClientEvent{.displayed_price = inAppProduct.FormattedPrice(),
                                                  .price = inAppProduct.Price(),
                                                  .price_locale = inAppProduct.CurrencyCode(),
                                                  .iap_sku = skuId,
                                                  .receipt_id = transactionId,
                                                  .offer_type = IfAny(product.OfferType),
                                                  .offer_name = IfAny(product.OfferName),
                                                  .store = "google"});
}

// --- progress ---

static ProgressionEvent Progress(TrackingSource source, const std::string& action, const std::string& type, const QorId& target,
                                 TargetCategory category, int32_t advancement, int32_t balance) {
    // Fills only the major pair of numbers, so reports without a finer measure, such as those on
    // trophies or the fort, leave the minor fields out.
    return {.source = NameOf(source),
            .action = action,
            .target = target.StringValue(),
            .target_category = NameOf(category),
            .prog_type = type,
            .prog_major_advancement = advancement,
            .prog_major_balance = balance};
}
static ProgressionEvent Progress(TrackingSource source, const std::string& action, const std::string& type, const QorId& target,
                                 TargetCategory category, const Advancement& step) {
    auto event = Progress(source, action, type, target, category, step.Major, step.MajorBalance);
    event.prog_minor_advancement = step.Minor;
    event.prog_minor_balance = step.MinorBalance;
    return event;
}

void WexlMetricsTrackerImpl::TrackProgressionCore(TrackingSource source, const std::string& action, const Advancement& step) {
    auto event = Progress(source, action, "tv_core", QorId(), TargetCategory::none, step);
    // QorId() and none only satisfy the parameters. Without the two resets they would be written
    // as target and category, although this report names no target.
    event.target.reset();
    event.target_category.reset();
    Report("progression", event);
}
void WexlMetricsTrackerImpl::TrackProgressionCard(TrackingSource source, const std::string& action, const HeroDataId& kind,
                                                  const Advancement& step, const HeroId& hero, int32_t starAdvancement,
                                                  int32_t starBalance) {
    // The target names the kind of hero, c_object_id the single one, so two copies of the same
    // card can be told apart. Stars are counted in the evolve fields, apart from the minor and
    // major steps.
    auto event = Progress(source, action, "card", kind, TargetCategory::card, step);
    event.c_object_id = hero.StringValue();
    event.c_evolve_advancement = starAdvancement;
    event.c_evolve_balance = starBalance;
    Report("progression", event);
}

static int32_t MajorBalance(AchievementStage stage) {
    // The balance has a scale of its own, 2 when collected, 1 when completed and 0 for other
    // stages, and does not depend on the numbers behind the enum.
    return stage == AchievementStage::Collected ? 2 : stage == AchievementStage::Completed ? 1 : 0;
}
static int32_t MajorBalance(DailyQuestStage stage) {
    // Here the numbers of the enum itself go out for Completed and Claimed; every other stage
    // counts as 0. Renumbering DailyQuestStage would change what is reported.
    return stage == DailyQuestStage::Completed || stage == DailyQuestStage::Claimed ? int32_t(stage) : 0;
}

void WexlMetricsTrackerImpl::TrackProgressionQuest(TrackingSource source, const std::string& action, const AchievementDataId& achievement,
                                                   int32_t increase, int32_t balance, AchievementStage before, AchievementStage after) {
    // The difference of the stages is taken from the enum's numbers, unlike the balance after it.
    // It is 0 as long as the quest only gains progress: an increase of 3 to 10 within one stage
    // gives 3, 10, 0 and the balance of that stage.
    Report("progression", Progress(source, action, "quest", achievement, TargetCategory::quest,
                                   {increase, balance, int32_t(after) - int32_t(before), MajorBalance(after)}));
}
void WexlMetricsTrackerImpl::TrackProgressionQuest(TrackingSource source, const std::string& action, const DailyQuestDataId& quest,
                                                   int32_t increase, int32_t balance, DailyQuestStage before, DailyQuestStage after) {
    Report("progression", Progress(source, action, "daily_quest", quest, TargetCategory::daily_quest,
                                   {increase, balance, int32_t(after) - int32_t(before), MajorBalance(after)}));
}
void WexlMetricsTrackerImpl::TrackProgressionQuest(TrackingSource source, const std::string& action, const DailyBoostDataId& boost,
                                                   int32_t newIndex) {
    // A boost is told without a minor measure, so the first two numbers are 0; the third counts
    // one step and the fourth says where it led. The category is shared with the daily quests, so
    // only the type tells them apart.
    Report("progression", Progress(source, action, "daily_boost", boost, TargetCategory::daily_quest, {0, 0, 1, newIndex}));
}
void WexlMetricsTrackerImpl::TrackProgressionCampaign(TrackingSource source, const std::string& action, const DungeonId& dungeon,
                                                      DungeonDifficulty difficulty, const Advancement& step) {
    // The type carries the difficulty, so each one has its own progress. Lower case keeps it in
    // line with the other types, whatever case the difficulty is written in.
    auto type = Str::ToLowerInvariant(Format("campaign_{0}", difficulty));
    Report("progression", Progress(source, action, type, dungeon, TargetCategory::challenge, step));
}
void WexlMetricsTrackerImpl::TrackProgressionRune(TrackingSource source, const std::string& action, const Rune& rune, int32_t advancement,
                                                  int32_t balance) {
    // The target is the name that the rune also has as a currency, the same that Equipped uses, so
    // a rune's progress can be matched with its equipping.
    Report("progression",
           Progress(source, action, "rune", QorId(Currency::OneRune(rune).Name), TargetCategory::rune, advancement, balance));
}
void WexlMetricsTrackerImpl::TrackProgressionChaosTitan(TrackingSource source, const std::string& action, const GuildBossEventDataId& event,
                                                        const Advancement& step) {
    Report("progression", Progress(source, action, "raid", event, TargetCategory::raid, step));
}
void WexlMetricsTrackerImpl::TrackProgressionMaze(TrackingSource source, const std::string& action, const MazeDataId& maze,
                                                  const Advancement& step) {
    Report("progression", Progress(source, action, "maze", maze, TargetCategory::maze_event, step));
}
void WexlMetricsTrackerImpl::TrackProgressionPvPFort(TrackingSource source, const std::string& action, const PvPSeasonDataId& season,
                                                     int32_t fortLevel) {
    // The advancement is fixed at 1, so each call stands for a single level, and fortLevel is the
    // level reached by it.
    Report("progression", Progress(source, action, "pvp_fort", season, TargetCategory::pvp_season, 1, fortLevel));
}
void WexlMetricsTrackerImpl::TrackProgressionPvPTrophies(TrackingSource source, const std::string& action, const PvPSeasonDataId& season,
                                                         int32_t advancement, int32_t balance) {
    Report("progression", Progress(source, action, "pvp_trophies", season, TargetCategory::pvp_season, advancement, balance));
}
void WexlMetricsTrackerImpl::TrackProgressionPvPLeague(TrackingSource source, const std::string& action, const PvPSeasonDataId& season,
                                                       int32_t advancement, int32_t balance) {
    Report("progression", Progress(source, action, "pvp_league", season, TargetCategory::pvp_season, advancement, balance));
}

// --- battles ---

template<class Event>
static Event Battle(const Challenge& challenge) {
    // For a defence the action gets an ending while challenge_type stays bare: a type "pvp" would
    // give "pvp_defence" in the action only. The parentheses are needed, since + binds tighter
    // than == and ?:. The source is not set, so neither challenge event carries one.
    return {.action = challenge.ChallengeType + (challenge.Type == BattleType::Defence ? "_defence" : ""),
            .target = challenge.Target,
            .target_category = NameOf(challenge.Category),
            .challenge_type = challenge.ChallengeType,
            .c_battle_id = challenge.BattleId,
            .player_rating = challenge.PlayerRank,
            .c_player_minor_rating = challenge.PartyPower,
            .target_developer_player_id = IfAny(challenge.PvpOpponentId),
            .challenge_rating = challenge.Rating};
}

void WexlMetricsTrackerImpl::TrackChallenge(const Challenge& challenge, const ChallengeCost& cost) {
    auto event = Battle<ChallengeEvent>(challenge);
    // Set without IfAny, so a battle that cost nothing is told with 0 instead of a missing cost.
    event.c_energy_cost = cost.Energy;
    event.c_energy_balance = cost.EnergyBalance;
    event.c_chaos_energy_cost = cost.ChaosEnergy;
    event.c_chaos_energy_balance = cost.ChaosEnergyBalance;
    Report("challenge", event);
}
void WexlMetricsTrackerImpl::TrackChallengeResult(const Challenge& challenge, const ChallengeResult& result) {
    auto event = Battle<ChallengeResultEvent>(challenge);
    event.result_is_win = result.IsWin;
    event.c_turns_taken = result.TurnsTaken;
    event.c_turns_21 = result.Turns21;
    event.c_turns_below_21 = result.TurnsBelow21;
    event.c_turns_above_21 = result.TurnsAbove21;
    event.c_total_value_below_21 = result.TotalValueBelow21;
    event.c_total_value_above_21 = result.TotalValueAbove21;
    Report("challenge_result", event);
}

// --- parties and runes ---

static EquipEvent Equipped(const std::string& action, const EquippedHero& hero, const std::string& party, int32_t slot) {
    // Slots are reported from 1 on, so slot 0 becomes 1. The target is the kind of hero, and
    // c_object_id the hero itself.
    return {.action = action,
            .target = hero.HeroDataId.StringValue(),
            .target_category = NameOf(TargetCategory::card),
            .inventory = party,
            .inventory_type = "party",
            .inventory_slot = slot + 1,
            .c_card_level = hero.Level,
            .c_card_rank = hero.Stars,
            .c_object_id = hero.HeroId.StringValue()};
}
static EquipEvent Equipped(const std::string& action, const Rune& rune, const HeroId& hero) {
    // The hero takes the place of the party here: its id is the inventory and the slot comes from
    // the rune. On removal the rune must therefore still know the slot it was taken from.
    auto currency = Currency::OneRune(rune);
    return {.action = action,
            .target = currency.Name,
            .target_category = NameOf(TargetCategory::rune),
            .inventory = hero.StringValue(),
            .inventory_type = "card",
            .inventory_slot = rune.Slot + 1,
            .c_rune_level = currency.RuneLevel,
            .c_rune_quality = currency.RuneQuality};
}

void WexlMetricsTrackerImpl::TrackEquipHeroForBattle(const EquippedHero& hero, const std::string& party, int32_t slot) {
    Report("equip", Equipped("party_battle_comp", hero, party, slot));
}
void WexlMetricsTrackerImpl::TrackEquipHeroForBattlePvpDefence(const EquippedHero& hero, int32_t slot) {
    Report("equip", Equipped("party_battle_comp_defence", hero, "pvp_defence", slot));
}
void WexlMetricsTrackerImpl::TrackEquipHeroToParty(const EquippedHero& hero, const std::string& party, int32_t slot) {
    Report("equip", Equipped("party_comp", hero, party, slot));
}
void WexlMetricsTrackerImpl::TrackEquipHeroToMazeParty(const EquippedHero& hero, const std::string& party, int32_t slot) {
    Report("equip", Equipped("maze_party_comp", hero, party, slot));
}
void WexlMetricsTrackerImpl::TrackEquipHeroToPvPParty(const EquippedHero& hero, int32_t slot) {
    Report("equip", Equipped("pvp_party_comp", hero, "pvp_party", slot));
}
void WexlMetricsTrackerImpl::TrackEquipRune(const Rune& rune, const HeroId& hero) { Report("equip", Equipped("rune_equip", rune, hero)); }
void WexlMetricsTrackerImpl::TrackEquipRuneRemove(const Rune& rune, const HeroId& hero) {
    Report("equip", Equipped("rune_remove", rune, hero));
}

// --- activities ---

void WexlMetricsTrackerImpl::TrackActivity(const std::string& action, const std::string& target) {
    Report("activity", ActivityEvent{.action = action, .target = IfAny(target)});
}
void WexlMetricsTrackerImpl::TrackActivityUI(const std::string& target, const std::string& source) {
    // Empty offer texts turn into absent fields through IfAny, so a plain activity carries no
    // trace of an offer.
    TrackActivityUIOffer(target, source, "", "");
}
void WexlMetricsTrackerImpl::TrackActivityUIOffer(const std::string& target, const std::string& source, const std::string& offerType,
                                                  const std::string& offerName) {
    Report("activity_ui", ActivityUiEvent{.source = IfAny(source),
                                          .action = "activity_ui",
                                          .target = target,
                                          .target_category = NameOf(TargetCategory::activity_ui),
                                          .offer_type = IfAny(offerType),
                                          .offer_name = IfAny(offerName)});
}
void WexlMetricsTrackerImpl::TrackActivityUICarouselEvent(const std::string& eventId) {
    Report("activity_ui",
           ActivityUiEvent{.action = "activity_ui", .target = eventId, .target_category = NameOf(TargetCategory::carousel_event)});
}

static ActivitySocialEvent Social(const std::string& type) { return {.action = type, .social_type = type}; }
static ActivitySocialEvent SocialGuild(const std::string& type, const std::string& guildId) {
    return {.action = type, .target = guildId, .target_category = NameOf(TargetCategory::guild), .social_type = type};
}

void WexlMetricsTrackerImpl::TrackSocialGuild(const std::string& action, const std::string& guildId, int32_t numGuildMembers,
                                              const std::string& targetPlayerId) {
    auto event = SocialGuild(action, guildId);
    // A negative count is left out, while 0 is kept; IfAny would drop both.
    if (numGuildMembers >= 0) event.c_socialgroup_membership = numGuildMembers;
    event.social_target_player_id = IfAny(targetPlayerId);
    Report("activity_social", event);
}
void WexlMetricsTrackerImpl::TrackSocialChat(const std::string& guildId, int32_t, int32_t messageLength) {
    auto event = SocialGuild("chat", guildId);
    // Only the length of the message is reported, not its text.
    event.social_value = messageLength;
    Report("activity_social", event);
}
void WexlMetricsTrackerImpl::TrackSocialPlayer(const std::string& action, const std::string& targetPlayerId) {
    auto event = Social(action);
    // Set without IfAny, because this report is about another player: the field is there even if
    // the id is empty.
    event.social_target_player_id = targetPlayerId;
    Report("activity_social", event);
}
void WexlMetricsTrackerImpl::TrackSocialShare(const std::string& contentType) {
    Report("activity_social", Social(Format("share_{0}", contentType)));
}

}
