/*
 * Holds two groups of events: those described by config rows, for dungeons, portals and guild
 * bosses, and those that the server sends with times of their own. The first group keeps ids and
 * looks up names and descriptions from them on each call, while liveops and dynamic events store
 * texts that were chosen for one locale when they were built. The server's events answer IsActive
 * for a time in milliseconds that the caller passes in, and they compare equal by Id alone.
 */
#pragma once

#include "engine/config/read.h"
#include "engine/config/reward_data.h"
#include "engine/foundation/clock.h"
#include "engine/foundation/localization.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Qor::Engine {

// Dungeons that are open at certain times; GetEventRange tells when.
struct EventData {
    EventData() = default;
    explicit EventData(const Pb::Config::EventData& row);
    // The dates stay plain strings here. Unlike ConfigEventData, this struct makes no DateRange of
    // them, so it can't answer by itself whether the event is on.
    ROW_FIELDS((EventDataId) Id, (std::vector<DungeonId>) DungeonIds, (bool) Weekly, (std::string) StartDate, (std::string) EndDate,
        (EventButtonLayout) Layout, (int32_t) Entries, (int32_t) GemEntries, (std::vector<int32_t>) GemEntryCosts,
        (std::vector<int32_t>) DungeonUnlockRanks)
    std::string TemplateId;
    // An Id of volcano gives the key event.volcano.name, so a renamed id needs new text keys as
    // well.
    std::string Name() const { return GetLocalization(Format("event.{0}.name", Id)); }
    std::string Description() const { return GetLocalization(Format("event.{0}.desc", Id)); }
    std::string CalendarInfo() const { return GetLocalization(Format("event.{0}.calendarinfo", Id)); }
};

// Dungeons that keys open for a while.
struct PortalEventData {
    PortalEventData() = default;
    explicit PortalEventData(const Pb::Config::PortalEventData& row);
    // TimeOpen must be multiplied by 60000 before it is added to a time in milliseconds: 30
    // minutes are 1800000.
    ROW_FIELDS((PortalEventDataId) Id, (std::vector<DungeonId>) DungeonIds, (PortalKeyDataId) KeyId, (int32_t) KeysRequired,
        (int64_t) TimeOpen, (bool) Active, (int32_t) Entries, (int32_t) GemEntries, (std::vector<int32_t>) GemEntryCosts,
        (std::vector<int32_t>) DungeonUnlockRanks)                          // the time is in minutes
    std::string TemplateId;
    // This prefix has a capital E, while the keys of PortalKeyData begin with portalkey in small
    // letters. The texts must use the same spelling.
    std::string Name() const { return GetLocalization(Format("portalEvent.{0}.name", Id)); }
};

struct PortalKeyData {
    PortalKeyData() = default;
    explicit PortalKeyData(const Pb::Config::PortalKeyData& row);
    // Time has 32 bits. Widen it to int64_t before turning it into milliseconds, since 35792
    // minutes times 60000 no longer fits in an int32_t.
    ROW_FIELDS((PortalKeyDataId) Id, (std::string) IconId, (int32_t) Time)                     // minutes
    std::string Name() const { return GetLocalization(Format("portalkey.{0}.name", Id)); }
    std::string Description() const { return GetLocalization(Format("portalkey.{0}.desc", Id)); }
};

// A boss that a whole guild fights. Rewards for the player and for the guild begin at the levels of the lists beside them.
struct GuildBossEventData {
    GuildBossEventData() = default;
    explicit GuildBossEventData(const Pb::Config::GuildBossEventData& row);
    // The type is written Engine::DungeonId because the field has the same name and would
    // otherwise hide it inside the struct.
    ROW_FIELDS((GuildBossEventDataId) Id, (Engine::DungeonId) DungeonId, (std::string) StartDate, (std::string) EndDate,
        (EventButtonLayout) Layout, (std::vector<MonsterDataId>) MonsterIds, (float) StatMultiplier,
        (std::vector<int32_t>) PersonalTierLevels, (std::vector<GuildBossRewardDataId>) PersonalRewardTiers,
        (std::vector<int32_t>) GuildRewardTierLevels, (std::vector<GuildBossRewardDataId>) GuildRewardTiers, (HeroDataId) RewardHeroId,
        (std::vector<int32_t>) RewardHeroTiers, (std::vector<ItemDataId>) Tier3ItemIds, (std::vector<ItemDataId>) Tier6ItemIds,
        (std::vector<ItemDataId>) Tier10ItemIds, (std::vector<ItemDataId>) Tier21ItemIds, (std::vector<ItemDataId>) Tier28ItemIds,
        (std::vector<ItemDataId>) Tier35ItemIds, (std::vector<ItemDataId>) Tier43ItemIds, (std::vector<ItemDataId>) Tier50ItemIds)
    std::string TemplateId;
    std::string Name() const { return GetLocalization(Format("guildBossEvent.{0}.name", Id)); }
    std::string Description() const { return GetLocalization(Format("guildBossEvent.{0}.desc", Id)); }
    std::string RewardDescription() const { return GetLocalization(Format("guildBossEvent.{0}.rewardDesc", Id)); }
    std::string SecondaryRewardDescription() const { return GetLocalization(Format("guildBossEvent.{0}.secRewardDesc", Id)); }
};

// Adds an id to the common reward, so that the reward tiers of GuildBossEventData can refer to it.
struct GuildBossRewardData : RewardData {
    GuildBossRewardData() = default;
    explicit GuildBossRewardData(const Pb::Config::GuildBossRewardData& row);
    GuildBossRewardDataId Id;
};

// Rules that the server changes for a while.
struct ConfigEventData {
    ConfigEventData() = default;
    explicit ConfigEventData(const Pb::Game::ConfigEvent& event);
    ROW_FIELDS((std::string) Id, (bool) DoubleExp, (std::string) StartTime, (std::string) EndTime, (bool) HalfEnergyCost,
        (std::vector<int32_t>) FuseChances, (bool) TitanNeverHides, (std::vector<int32_t>) ChestRarities, (std::string) TargetGroupId)
    bool IsKeyPortalBonusDropRateActive = false;
    std::optional<DateRange> Range;                                         // always, unless both times are given
    // 0 means that there is no range, not that the event is over; IsActive is true at any time in
    // that case.
    int64_t EndTimeMillis() const { return Range ? Range->End : 0; }
    bool IsActive(int64_t now) const { return !Range || Range->IsWithinRange(now); }
    // Two copies of an event with different times or rules are still equal, so this finds an event
    // in a list but does not show whether it has changed.
    bool operator==(const ConfigEventData& other) const { return Id == other.Id; }
};

// An event that the carousel shows, with offers or a link.
struct LiveopsEventData {
    LiveopsEventData() = default;
    LiveopsEventData(const Pb::Game::LiveopsEvent& event, std::string_view locale);
    ROW_FIELDS((std::string) Id, (std::string) Type, (bool) Active, (std::string) BackgroundImage, (std::string) ThumbnailImage,
        (std::string) InternalLink, (std::string) StartTime, (std::string) EndTime, (int32_t) Priority,
        (std::vector<std::shared_ptr<Pb::Game::OfferEntry>>) Offers, (LiveopsPopupFrequency) PopupFrequency)
    std::string Title, Description, ButtonText;
    LiveopsLayout Layout = LiveopsLayout::Event;
    std::optional<DateRange> Range;                                         // always, unless both times are given
    int64_t EndTimeMillis() const { return Range ? Range->End : 0; }
    // Active can switch the event off even within its times. Without a range it is the only
    // condition.
    bool IsActive(int64_t now) const { return Active && (!Range || Range->IsWithinRange(now)); }
    bool operator==(const LiveopsEventData& other) const { return Id == other.Id; }
};

struct DynamicEventQuestData {
    DynamicEventQuestData() = default;
    DynamicEventQuestData(const Pb::Game::DynamicEventQuest& quest, std::string_view locale);
    // Id is not in this list because the message calls it QuestId; the constructor sets it.
    ROW_FIELDS((int32_t) CompletionCost, (std::string) PointsId, (std::shared_ptr<Pb::Game::Voucher>) Reward)
    std::string Id, Description;
    int32_t Priority = 0;                                                   // the first quest has 100, each next one less
    bool operator==(const DynamicEventQuestData& other) const { return Id == other.Id; }
};

// Something that a live event sells for its points.
struct DynamicEventShopItemData {
    DynamicEventShopItemData() = default;
    // The event's id arrives as a view and is copied into EventId, so an item does not depend on
    // the DynamicEventData that made it.
    DynamicEventShopItemData(std::string_view event, const Pb::Game::DynamicEventShopItem& item, std::string_view locale);
    ROW_FIELDS((std::string) Id, (std::string) PointsId, (int32_t) Cost, (std::shared_ptr<Pb::Game::Voucher>) Reward, (int32_t) Limit)
    std::string EventId, Name;
    int32_t Priority = 0;                                                   // as a quest's
    bool operator==(const DynamicEventShopItemData& other) const { return Id == other.Id; }
};

// A live event with points, quests that they complete and a shop that takes them.
struct DynamicEventData {
    DynamicEventData() = default;
    DynamicEventData(const Pb::Game::DynamicEvent& event, std::string_view locale);
    std::string Id;
    // PreviewTimeMs equals StartTimeMs when the message has no preview start above 0, so a preview
    // then begins with the event itself.
    int64_t StartTimeMs = 0, EndTimeMs = 0, PreviewTimeMs = 0;              // it is shown before it starts
    std::string Title, Description, Info, BonusQuestDescription, ImageUrl, ButtonImageUrl, CurrencyIcon;
    // Ownership is shared with the message that the event was built from, so a change to the
    // voucher would show in both.
    std::shared_ptr<Pb::Game::Voucher> BonusQuest;                          // for completing all quests; null when there is none
    std::shared_ptr<Pb::Game::DynamicEventDailyReward> DailyReward;
    std::vector<DynamicEventQuestData> Quests;
    int32_t QuestCount = 0;                                                 // with the bonus quest
    DynamicEventType Type = DynamicEventType::Normal;
    std::vector<DynamicEventShopItemData> ShopItems;
    // With a preview at 1000, a start at 5000 and an end at 9000, a time of 3000 is active for a
    // preview only. There is no "always" here: times left at 0 are taken as they are.
    bool IsActive(int64_t now, bool preview) const { return DateRange(preview ? PreviewTimeMs : StartTimeMs, EndTimeMs).IsWithinRange(now); }
    bool operator==(const DynamicEventData& other) const { return Id == other.Id; }
};

}
