/*
 * Fills a protocol row through its table of fields, builds the engine's record from it, prints the
 * record as text, and repeats this with one field altered at a time; a field whose alteration
 * leaves the text unchanged counts as unread. Print and Derived turn a record into text, Set and
 * SetText write into a row by offset, and Subject hides the two types behind function pointers so
 * that one loop serves all cases. RowMaker first finds texts that the text fields accept, then
 * UnreadFields compares the rows, and the test holds the outcome against the names listed for the
 * record.
 */
#include "engine/config/ability_data.h"
#include "engine/config/chest_data.h"
#include "engine/config/dungeon_data.h"
#include "engine/config/event_data.h"
#include "engine/config/globals.h"
#include "engine/config/hero_data.h"
#include "engine/config/monster_data.h"
#include "engine/config/offer_data.h"
#include "engine/config/product_data.h"
#include "engine/config/pvp_data.h"
#include "engine/config/quest_data.h"
#include "engine/config/reward_data.h"
#include "engine/config/rune_data.h"
#include "engine/config/tutorial_data.h"
#include "protocol/config.h"
#include "protocol/game.h"

#include <gmock/gmock.h>

// Every field of every row reaches its record: changing any one of them changes the record, except those that are listed with
// a reason.
using namespace Qor;
using namespace Qor::Engine;

namespace {

// --- a record as text ---

// What a record derives from its row, beside the fields that it takes over by name.
template<class Data>
auto Derived(const Data&) {
    // The overloads below win over this template, so a record without one adds nothing. They have
    // to stand above Print: the records live in another namespace, so an overload declared after
    // Print would not be found from inside it and this empty tuple would be taken silently.
    return std::tuple();
}
auto Derived(const HeroSacrificeData& d) { return std::tie(d.HeroDataId, d.Type, d.Stars, d.Count, d.Element); }
auto Derived(const ScrollRewardData& d) { return std::tie(d.Type, d.Element, d.Count); }
auto Derived(const RuneEssenceData& d) { return std::tie(d.Type, d.Count); }
auto Derived(const RuneSymbolData& d) { return std::tie(d.Type, d.Count); }
auto Derived(const PortalKeyRewardData& d) { return std::tie(d.Type, d.Count); }
auto Derived(const RewardItemData& d) { return std::tie(d.Id, d.Count); }
auto Derived(const DateRange& d) { return std::tie(d.Start, d.End); }
auto Derived(const HeroData& d) { return std::tie(d.EvolveMaterials, d.IsGoldMaterial); }
auto Derived(const SuperiorHeroData& d) { return std::tie(d.Materials); }
auto Derived(const AbilityData& d) { return std::tie(d.OverrideScrollType); }
auto Derived(const SkillData& d) {
    return std::tie(d.BaseAtkBoost, d.BaseDefBoost, d.BaseRecBoost, d.BaseDodgeBoost, d.BaseAccuracyBoost, d.BaseCritChanceBoost,
                    d.BaseCritBoost, d.BaseReflectBoost, d.BaseDestroyBoost, d.BaseLeechBoost, d.BaseHealAmount, d.HPAbove, d.HPBelow,
                    d.SpecialFlags);
}
auto Derived(const MazeMonsterMultiplierData& d) {
    return std::tie(d.SectionIndex, d.HealthMultipliers, d.AreaStrengthMultipliers, d.DefenceMultipliers, d.BossHealthMultipliers,
                    d.BossAreaStrengthMultipliers, d.BossDefenceMultipliers);
}
auto Derived(const ChestPoolData& d) { return std::tie(d.HeroPieces); }
auto Derived(const RuneSetData& d) { return std::tie(d.Stat); }
auto Derived(const RuneData& d) { return std::tie(d.BonusStat); }
auto Derived(const DungeonData& d) { return std::tie(d.RuneSetStats); }
auto Derived(const SectionData& d) { return std::tie(d.Traits); }
auto Derived(const MazeData& d) { return std::tie(d.RandomSeed); }
auto Derived(const Globals& d) {
    return std::tie(d.DrainLifeConversionMH, d.DrainLifeConversionHM, d.DungeonContinueGemCostGB, d.FeaturePvPEnabled);
}
auto Derived(const TutorialGlobals& d) { return std::tie(d.PvPUnlockRank); }
auto Derived(const TutorialSlideData& d) { return std::tie(d.TemplateId, d.SpeechBubbleTemplate, d.DialogueTemplate); }
auto Derived(const ProductData& d) {
    return std::tuple(d.RewardPvPEnergy, d.RewardScrolls, d.RewardRuneShards, d.RewardSoulShards, d.RewardRuneEssences, d.RewardRuneSymbols,
                      d.RewardPortalKeys, d.RewardItems, d.VisualIdIsURL, d.PackTemplateId);
}
auto Derived(const ShopElementData& d) { return std::tie(d.Range); }
auto Derived(const GuildShopData& d) { return std::tie(d.ElementSummons, d.RuneStats, d.RuneSetStat); }
auto Derived(const PvPShopData& d) { return std::tie(d.ElementSummons, d.RuneStones, d.PortalKeyIds, d.HeroPieces); }
auto Derived(const HeroCardOfferData& d) { return std::tie(d.HeroIds, d.Range); }
auto Derived(const HighlightedSummonData& d) { return std::tie(d.Title, d.Description, d.Range); }
auto Derived(const TargetGroupData& d) {
    // LTVTiers holds pointers, so the ids are copied out. The list is local, hence the tuple by
    // value: std::tie would return a reference to a dead vector.
    std::vector<std::string> tiers;
    for (auto* tier : d.LTVTiers) tiers.emplace_back(tier->Id);
    return std::tuple(tiers);
}
auto Derived(const EventData& d) { return std::tie(d.TemplateId); }
auto Derived(const PortalEventData& d) { return std::tie(d.TemplateId); }
auto Derived(const GuildBossEventData& d) { return std::tie(d.TemplateId); }
auto Derived(const ConfigEventData& d) { return std::tie(d.IsKeyPortalBonusDropRateActive, d.Range); }
auto Derived(const LiveopsEventData& d) { return std::tie(d.Title, d.Description, d.ButtonText, d.Layout, d.Range); }
auto Derived(const DynamicEventQuestData& d) { return std::tie(d.Id, d.Description); }
auto Derived(const DynamicEventData& d) {
    return std::tie(d.Id, d.StartTimeMs, d.EndTimeMs, d.PreviewTimeMs, d.Title, d.Description, d.Info, d.BonusQuestDescription, d.ImageUrl,
                    d.ButtonImageUrl, d.CurrencyIcon, d.BonusQuest, d.DailyReward, d.Quests, d.QuestCount, d.Type, d.ShopItems);
}
auto Derived(const DailyQuestData& d) { return std::tie(d.ConfiguredRequirement); }
auto Derived(const VideoAdData& d) { return std::tie(d.RewardGemsMin, d.RewardGemsMax); }
auto Derived(const InboxMessageData& d) {
    return std::tie(d.Title, d.Description, d.ButtonText, d.ImageUrl, d.LinkUrl, d.LinkInternal, d.StartDate, d.Start, d.End, d.Enabled);
}
auto Derived(const PvPLeagueData& d) { return std::tie(d.ExperienceReward); }
auto Derived(const RewardData& d) {
    return std::tie(d.RewardId, d.Gold, d.Gems, d.Honor, d.Experience, d.Energy, d.GuildBossEnergy, d.PvPEnergy, d.PvPPoints, d.GuildPoints,
                    d.MazePoints, d.GrandChestKeys, d.LootTickets, d.HonorSummons, d.RareSummons, d.Items, d.ScrollCounts, d.ScrollTypes,
                    d.RuneCounts, d.RuneRarities, d.RuneQualities, d.RuneSets, d.RuneShards, d.SoulShards, d.RuneEssences, d.RuneSymbols,
                    d.HeroIds, d.Star3ExpMaterials, d.Star4ExpMaterials, d.Star5ExpMaterials, d.Star4EvolveMaterials,
                    d.Star5EvolveMaterials, d.ChestId, d.HeroPieceRewards, d.Elements);
}
// For a type derived from RewardData the unconstrained template would beat the conversion to the
// base; the constraint makes this one win instead. The cast picks the RewardData overload, and the
// record's own Id follows.
template<std::derived_from<RewardData> Data>
auto Derived(const Data& d) {
    return std::tuple_cat(Derived(static_cast<const RewardData&>(d)), std::tie(d.Id));
}

// Appends a value and, by recursion, its parts. A type takes the first branch that fits, so the
// order is a rule: whatever Value accepts is printed whole before the checks for pointers and
// ranges could take it apart. A type that reaches the end without its own Derived overload prints
// nothing but the mark, and its changes would go unseen.
template<class T>
void Print(std::string& text, const T& value) {
    // The mark keeps neighbours apart: 1 and 23 give "|1|23", while 12 and 3 give "|12|3". It also
    // means that the text of a built record is never empty, which BuildWith relies on.
    text += '|';
    auto printAll = [&](const auto&... values) { (Print(text, values), ...); };
    // A protocol row kept inside a record prints as the bare word "record", so its presence shows
    // but a change within it does not.
    if constexpr (requires { value.RawPieceString; })
        printAll(value.RawPieceString, value.Count, value.MaxCount);
    else if constexpr (requires { T::RecordTable(); })
        text += "record";
    else if constexpr (requires { value.Visit([](auto, auto&) {}); }) {
        value.Visit([&](auto, auto& field) { Print(text, field); });
        std::apply(printAll, Derived(value));
    } else if constexpr (std::is_constructible_v<Value, const T&>)
        text += Value(value).ToString();
    else if constexpr (requires { *value; })
        value ? Print(text, *value) : void(text += "none");
    else if constexpr (requires { value.begin(); })
        for (const auto& entry : value) Print(text, entry);
    else if constexpr (requires { value.first; })
        printAll(value.first, value.second);
    else
        std::apply(printAll, Derived(value));
}

// --- rows with something in every field ---

// Texts that ids, pieces with a count, enumerations and spending tiers read, each with another one of its kind.
constexpr std::pair<const char*, const char*> samples[] = {{"1_1", "2_2"}, {"1", "2"}, {"T1", "T2"}};
// For fields whose names end in "Time". The two lie a day apart, so the change shows even where a
// record keeps just the day.
constexpr std::pair<const char*, const char*> dates = {"2017-03-05", "2017-03-06"};

// Treats the bytes at the field's offset as a T, unchecked: row must be the start of the row type
// whose table holds the field, and T the member's real type, a std::vector for a repeated one.
template<class T>
T& Field(void* row, const Pb::FieldInfo& field) {
    return *reinterpret_cast<T*>(static_cast<char*>(row) + field.Offset);
}

template<class T>
void SetNumber(void* row, const Pb::FieldInfo& field, int32_t number) {
    if (field.Repeated)
        Field<std::vector<T>>(row, field) = {T(number)};
    else
        Field<T>(row, field) = T(number);
}

void SetText(void* row, const Pb::FieldInfo& field, const char* text) {
    if (field.Repeated)
        Field<std::vector<std::string>>(row, field) = {text};
    else
        Field<Pb::Text>(row, field) = text;
}

// Writes the usual value for 1 and the altered one for 2. A text field would fall into the default
// case and be overwritten as an int32_t, so callers have to keep texts out and use SetText.
void Set(void* row, const Pb::FieldInfo& field, int32_t number) {
    switch (field.Kind) {
    case Pb::Kind::Int64:
        return SetNumber<int64_t>(row, field, number);
    case Pb::Kind::Float:
        return SetNumber<float>(row, field, number);
    case Pb::Kind::Bool:
        // 1 becomes false and 2 true. Without the subtraction both would turn into true, and no
        // change of a bool could show.
        return SetNumber<bool>(row, field, number - 1);
    case Pb::Kind::Record: // 1 is a record or none of a list, 2 the other way round
        if (field.Repeated && number == 2) field.Record->Add(&Field<char>(row, field));
        if (!field.Repeated && number == 1) field.Record->Add(&Field<char>(row, field));
        return;
    default:
        return SetNumber<int32_t>(row, field, number);
    }
}

// Erases both types so that one table can hold all cases. The shared_ptr<void> from MakeRow still
// destroys the row as its real type. Build casts the pointer back unchecked, so the row must come
// from MakeRow of the same Subject.
struct Subject {
    const Pb::RecordInfo& Row;
    std::shared_ptr<void> (*MakeRow)();
    std::string (*Build)(const void* row); // the record as text
};

// Each pair of types gets one Subject with static lifetime, so the references that RowMaker and
// the cases keep stay valid. The lambdas capture nothing, which lets them convert to plain
// function pointers.
template<class Data, class Row>
const Subject SubjectOf{Row::RecordTable(), [] { return std::static_pointer_cast<void>(std::make_shared<Row>()); },
                        [](const void* row) {
                            std::string text;
                            if constexpr (std::is_constructible_v<Data, const Row&>)
                                Print(text, Data(*static_cast<const Row*>(row)));
                            else
                                Print(text, Data(*static_cast<const Row*>(row), "EN"));
                            return text;
                        }};

// A row with something in every field, except one field that has something else.
class RowMaker {
public:
    // Settles the texts in the order of the table. While a field is tried, those before it hold
    // their chosen texts; those after it are not in the map yet and stay as MakeRow left them.
    explicit RowMaker(const Subject& subject) : subject(subject) {
        for (auto& field : subject.Row.Fields)
            if (field.Kind == Pb::Kind::Text) ChooseTexts(field);
    }
    // Works on a fresh row at each call. The changed field is compared by address, so it has to
    // point into the subject's own table; nullptr gives the usual row.
    std::string BuildWith(const Pb::FieldInfo* changed) const { // empty when the row is not sound
        auto row = subject.MakeRow();
        for (auto& field : subject.Row.Fields)
            if (field.Kind != Pb::Kind::Text) Set(row.get(), field, &field == changed ? 2 : 1);
        for (auto& [field, pair] : texts) SetText(row.get(), *field, field == changed ? pair.second : pair.first);
        // A record that rejects its row by throwing gives "", which no built record yields, so
        // ChooseTexts can tell that a sample does not fit.
        try {
            return subject.Build(row.get());
        } catch (const std::exception&) {
            return "";
        }
    }
private:
    void ChooseTexts(const Pb::FieldInfo& field) {
        // The reference points into the map, so a sample assigned to it is at once what BuildWith
        // writes into the row.
        auto& pair = texts[&field] = dates;
        if (std::string_view(field.Name).ends_with("Time")) return;
        for (auto& sample : samples) {
            pair = sample;
            // A sample fits when both of its texts build a record and the two records differ.
            auto first = BuildWith(nullptr), second = BuildWith(&field);
            if (!first.empty() && !second.empty() && first != second) return;
        }
        // No sample made a difference. The first pair is put back without checking that it builds;
        // if it throws, every later BuildWith(nullptr) comes out empty, which UnreadFields
        // reports.
        pair = samples[0];
    }
    const Subject& subject;
    std::map<const Pb::FieldInfo*, std::pair<const char*, const char*>> texts;
};

// The fields whose change the record does not show.
std::vector<std::string> UnreadFields(const Subject& subject) {
    RowMaker rows(subject);
    auto usual = rows.BuildWith(nullptr);
    // An empty text means that the usual row was rejected, and the comparison below would then say
    // nothing.
    EXPECT_NE(usual, "");
    std::vector<std::string> unread;
    // An altered row that makes the record throw gives "", which differs from the usual text, so a
    // field that is checked but not kept counts as read.
    for (auto& field : subject.Row.Fields)
        if (rows.BuildWith(&field) == usual) unread.push_back(field.Name);
    return unread;
}

TEST(ConfigFields, EveryFieldOfARowReachesItsRecord) {
    struct Case {
        const char* Record;
        const Subject& Built;
        std::vector<std::string> Unread;
    };
// For a record and a row of the same name in Pb::Config. The remaining arguments are the fields
// expected to stay unread; without them the list is empty.
#define READ(Data, ...)                                                                                                                    \
    {                                                                                                                                      \
#Data, SubjectOf < Data, Pb::Config::Data>, { __VA_ARGS__ }                                                                        \
    }
#define PUSHED(Data, Row, ...)                                                                                                             \
    {                                                                                                                                      \
#Data, SubjectOf < Data, Pb::Game::Row>, { __VA_ARGS__ }                                                                           \
    }
    // names and descriptions come from the texts of the player's language
    const Case cases[] = {
        READ(AbilityData),
        READ(SkillData),
        READ(SpecialSkillData),
        READ(AwakenSkillData, "Name", "Description"),
        READ(TraitData),
        READ(ChestData, "Rarity", "DynamicEventPointPercentage"), // the server's
        READ(ChestPoolData),
        READ(LootChanceData),
        READ(WorldData),
        READ(AreaData),
        READ(DungeonData, "ChestTitle", "RuneRarities"),
        READ(RoomData, "Name"),
        READ(SectionData, "AllowMinions"),
        READ(MazeData),
        READ(MazeRewardData),
        READ(EventData, "CalendarInfo", "StartDateMs", "EndDateMs"), // dates are read from their texts
        READ(PortalEventData),
        READ(PortalKeyData),
        READ(GuildBossEventData, "RewardDescription", "SecondaryRewardDescription", "StartDateMs", "EndDateMs"),
        READ(GuildBossRewardData),
        READ(Globals, "FakeFriendHeroes", "OmniataEnabled"),
        READ(HeroData, "Name"),
        {"HeroGlobalData", SubjectOf<HeroGlobalData, Pb::Config::HeroGlobals>, {}},
        READ(HeroLevelProgressionData),
        READ(PlayerLevelProgressionData),
        READ(HeroAlignmentData),
        READ(HeroSellTrackData),
        READ(HeroCustomSellTrackData),
        READ(EvolveCostTrackData),
        READ(HeroCaptureLootData),
        READ(HeroCraftData),
        READ(SuperiorHeroData),
        READ(MonsterData),
        READ(MonsterPoolData),
        READ(MazeMonsterMultiplierData),
        READ(PlayerDefenceData),
        READ(DeckData),
        READ(SummonData),
        READ(SummonPoolData),
        {"ProductData",
         SubjectOf<ProductData, Pb::Config::ProductConfig>,
         {"StartDate",
          "EndDate",
          "OfferUnlockDungeon",
          "RewardRuneMaterials",
          "OfferUnlockRank",
          "StartDateMs",
          "EndDateMs",
          "OfferUnlockHeroesAcquired",
          "OfferUnlockHeroesMaxLevel",
          "RewardScrollsOld",
          "OfferMaxRank",
          "OfferLtvTier",
          "OfferMaxDungeon",
          "OfferUnlockCohortAge",
          "OfferMaxCohortAge",
          "OfferUnlockDaysSinceLogin",
          "OfferMaxDaysSinceLogin",
          "OfferLtvTiers",
          "LinkedHeroCards",
          "LinkedHeroCardsForcePopup"}}, // target groups decide about offers
        READ(ShopData),
        READ(GuildShopData),
        READ(PvPShopData),
        READ(MazeShopData),
        READ(PvPFortData, "MaxLevel"),
        READ(PvPLeagueData, "NextSeasonLeague", "ChestName", "MaxDefences", "MaxMatchmakingDefences", "HighestLeague"),
        READ(PvPRewardData),
        READ(PvPSeasonData, "EndDateMs", "StartDateMs", "PreviousSeasonId"),
        READ(AchievementData),
        READ(DailyQuestBatch),
        READ(DailyQuestData, "TaskParameters", "PlayerRankRequirement", "DungeonCompletedRequirement"),
        READ(DailyQuestReward),
        READ(DailyBoostReward),
        READ(DailyBoostData),
        READ(VideoAdData, "RewardGems"), // only two of them are a range
        READ(RewardData),
        READ(RuneGlobalData),
        READ(RuneGlobalRarityData),
        READ(RuneGlobalQualityData, "Id"), // the table's key alone
        READ(RuneMainBonusData),
        READ(RuneSecondaryBonusData),
        READ(RuneSetData),
        READ(RuneData, "Name", "Description"),
        READ(ItemData, "Name"),
        READ(ScrollData),
        READ(TutorialGlobals, "HeroSelectionDescription1", "HeroSelectionDescription2", "HeroSelectionDescription3",
             "DailyQuestsUnlockRank"),
        READ(TutorialSlideData),
        READ(LocalNotificationData, "Title", "Body"),
        READ(TipData),
        READ(RecData),
        READ(DailyRewardData),
        READ(DailyRewardMonthData, "StartDateMs"),
        PUSHED(ShopElementData, ShopElement, "Priority"),
        PUSHED(HeroCardOfferData, HeroCardOffer, "Priority"),
        PUSHED(HighlightedSummonData, HighlightedRareSummon, "Localizations", "Priority"), // empty texts
        PUSHED(TargetGroupData, TargetGroup),
        PUSHED(ConfigEventData, ConfigEvent, "Priority"),
        PUSHED(LiveopsEventData, LiveopsEvent, "OfferIds", "Localizations", "CarouselOfferLayout"), // nothing but Small
        PUSHED(DynamicEventData, DynamicEvent),
        PUSHED(DynamicEventQuestData, DynamicEventQuest, "Localizations"),
        PUSHED(InboxMessageData, InboxMessage, "Localizations", "StartDate", "EndDate"),
    };
    // The match is exact in both directions: a new field that its record does not read fails the
    // case, and so does a listed field that has come to be read.
    for (auto& [record, subject, unread] : cases) EXPECT_THAT(UnreadFields(subject), testing::UnorderedElementsAreArray(unread)) << record;
}

}
