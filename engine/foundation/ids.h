#pragma once

#include <compare>
#include <concepts>
#include <cstdint>
#include <functional>
#include <stdexcept>
#include <string>
#include <string_view>

namespace Qor::Engine {

// Names a configuration record, something the player owns or an actor in a battle. The kind of an id tells the reader and
// the compiler what the text points into; equality, order and hash are the text's alone, also between kinds.
class QorId {
public:
    QorId() = default;                                                      // no id: the empty text
    explicit QorId(std::string text) : text(std::move(text)) {}
    explicit QorId(std::string_view text) : text(text) {}
    explicit QorId(const char* text) : text(text ? text : throw std::invalid_argument("null id not allowed")) {}

    const std::string& StringValue() const { return text; }
    const std::string& ToString() const { return text; }
    std::string StringValueToLower() const;
    bool IsEmpty() const { return text.empty(); }

    friend bool operator==(const QorId& a, const QorId& b) { return a.text == b.text; }
    friend std::strong_ordering operator<=>(const QorId& a, const QorId& b) { return a.text <=> b.text; }
private:
    std::string text;
};

#define QOR_ID(Kind, Base)                                                                                                                 \
    struct Kind : Base {                                                                                                                   \
        using Base::Base;                                                                                                                  \
    };

// A hero that the player owns, or one made for a single purpose.
struct HeroId : QorId {
    using QorId::QorId;
    static HeroId CreateUnique(std::string_view prefix);                    // prefix, hyphen, random UUID
};

// A chest that the player holds.
struct ChestId : QorId {
    using QorId::QorId;
    static ChestId CreateFromInt(int32_t number);                           // chest3
};

QOR_ID(BattleActorId, QorId)
QOR_ID(PlayerId, QorId)
QOR_ID(AbilityDataId, QorId)
QOR_ID(AchievementDataId, QorId)
QOR_ID(AreaDataId, QorId)
QOR_ID(AwakenSkillDataId, QorId)
QOR_ID(BattleHeroId, BattleActorId)
QOR_ID(BattleMonsterId, BattleActorId)
QOR_ID(ChestDataId, QorId)
QOR_ID(ChestPoolDataId, QorId)
QOR_ID(CraftDataId, QorId)
QOR_ID(DailyBoostDataId, QorId)
QOR_ID(DailyQuestDataId, QorId)
QOR_ID(DailyRewardMonthDataId, QorId)
QOR_ID(DungeonId, QorId)
QOR_ID(EventDataId, QorId)
QOR_ID(EvolveCostTrackDataId, QorId)
QOR_ID(FriendId, PlayerId)
QOR_ID(GuildBossEventDataId, QorId)
QOR_ID(GuildBossRewardDataId, QorId)
QOR_ID(HeroAlignmentDataId, QorId)
QOR_ID(HeroCaptureLootDataId, QorId)
QOR_ID(HeroCustomSellTrackDataId, QorId)
QOR_ID(HeroDataId, QorId)
QOR_ID(InfoDataId, QorId)
QOR_ID(ItemDataId, QorId)
QOR_ID(LocalizationKey, QorId)
QOR_ID(LocalNotificationDataId, QorId)
QOR_ID(LootChanceDataId, QorId)
QOR_ID(MazeDataId, QorId)
QOR_ID(MazeShopDataId, QorId)
QOR_ID(MonsterDataId, QorId)
QOR_ID(MonsterPoolDataId, QorId)
QOR_ID(NotificationDataId, QorId)
QOR_ID(PortalEventDataId, QorId)
QOR_ID(PortalKeyDataId, QorId)
QOR_ID(ProductId, QorId)
QOR_ID(PvPLeagueDataId, QorId)
QOR_ID(PvPRewardDataId, QorId)
QOR_ID(PvPSeasonDataId, QorId)
QOR_ID(RewardDataId, QorId)
QOR_ID(RoomDataId, QorId)
QOR_ID(RuneDataId, QorId)
QOR_ID(RuneGlobalDataId, QorId)
QOR_ID(RuneId, QorId)
QOR_ID(RuneMainBonusDataId, QorId)
QOR_ID(RuneSecondaryBonusDataId, QorId)
QOR_ID(RuneSetDataId, QorId)
QOR_ID(RuneShardId, QorId)
QOR_ID(SectionDataId, QorId)
QOR_ID(ShopDataId, QorId)
QOR_ID(SkillDataId, QorId)
QOR_ID(SummonDataId, QorId)
QOR_ID(SummonPoolDataId, QorId)
QOR_ID(TipDataId, QorId)
QOR_ID(TutorialSlideDataId, QorId)
QOR_ID(WorldDataId, QorId)

// Shorter ids first, those of equal length in the order of the player's language.
struct HeroDataIdComparer {
    bool operator()(const HeroDataId& a, const HeroDataId& b) const;
};

}

template<std::derived_from<Qor::Engine::QorId> Id>
struct std::hash<Id> {
    size_t operator()(const Id& id) const { return std::hash<std::string>()(id.StringValue()); }
};
