#pragma once

#include "engine/config/read.h"
#include "engine/config/reward_data.h"
#include "engine/config/rune_data.h"
#include "engine/foundation/clock.h"
#include "engine/foundation/localization.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Qor::Engine {

// Keys to a portal, as part of a product.
struct PortalKeyRewardData {
    PortalKeyDataId Type;
    int32_t Count = 0;
};

// A product that the platform's store sells, with the price as the store writes it for this player.
struct IInAppProduct {
    virtual ~IInAppProduct() = default;
    virtual double Price() const = 0;
    virtual std::string CurrencyCode() const = 0;
    virtual std::string FormattedPrice() const = 0;
    virtual const ProductData& Config() const = 0;
};

// Something that can be bought, with money or gems. Offers are made from products, each with a group and times of its own.
struct ProductData {
    ProductData() = default;
    explicit ProductData(const Pb::Config::ProductConfig& row);
    ProductData(const Pb::Config::Product& product, std::string_view locale);                          // pushed, with texts of its own
    ProductData(const ProductData& source, ProductGroup group, std::string startDate, std::string endDate,
                std::shared_ptr<const IInAppProduct> inAppProduct);         // offered for a while
    ROW_FIELDS((ProductId) Id, (ProductType) Type, (ProductGroup) Group, (std::string) AppleAppStoreProductId,
        (std::string) GooglePlayStoreProductId, (double) ReferencePriceUsd, (int32_t) PriceGems, (int32_t) PriceCredits,
        (int32_t) RewardGems, (int32_t) RewardCredits, (int32_t) RewardEnergy, (int32_t) RewardBossEnergy, (int32_t) RewardRareSummons,
        (std::vector<HeroDataId>) RewardHeroes, (ChestDataId) RewardChest, (bool) RewardChestTimer, (int32_t) RewardPartySize,
        (int32_t) RewardLootTickets, (std::vector<std::shared_ptr<Pb::Game::DynamicEventPointsReward>>) DynamicEventPoints,
        (HeroPieceRewards) RewardHeroPieces, (bool) Visible, (std::string) VisualId, (bool) HasOneTimeOffer, (int32_t) DailyGemReward,
        (int32_t) Days, (NotificationDataId) NotificationId, (std::string) PackGroupId, (int32_t) OfferDays, (std::string) OfferValue,
        (int32_t) ShopOfferLimit, (bool) CanBeStarted, (std::string) OfferType, (std::string) OfferName)
    int32_t RewardPvPEnergy = 0;
    std::vector<ScrollRewardData> RewardScrolls;                            // each kind once, as the four below
    int32_t RewardRuneShards = 0, RewardSoulShards = 0;
    std::vector<RuneEssenceData> RewardRuneEssences;
    std::vector<RuneSymbolData> RewardRuneSymbols;
    std::vector<PortalKeyRewardData> RewardPortalKeys;
    std::vector<RewardItemData> RewardItems;
    bool VisualIdIsURL = false;
    std::string PackTemplateId;

    // of an offer
    std::string StartDate, EndDate;
    int64_t EndTimeMillis = 0;
    std::shared_ptr<const IInAppProduct> InAppProduct;
    bool ForcePopup = false;                                                // it opens by itself; set by the rules of offers

    std::string Name() const { return TextOf(&Texts::Name, "name"); }
    std::string Description() const { return TextOf(&Texts::Description, "desc"); }
    std::string SecondaryDescription() const { return TextOf(&Texts::SecondaryDescription, "secDesc"); }
    bool IsOffer() const;
    bool IsSubscription() const;                                            // gives something for days
private:
    struct Texts {
        std::optional<std::string> Name, Description, SecondaryDescription;
    };
    std::string TextOf(std::optional<std::string> Texts::*text, std::string_view part) const;

    Texts own, english;                                                     // brought by a pushed product; own: in the player's language
};

// What an action costs, or what it gives in gems.
struct ShopData {
    ShopData() = default;
    explicit ShopData(const Pb::Config::ShopData& row);
    ROW_FIELDS((ShopDataId) Id, (int32_t) GemGain, (int32_t) GemCost, (int32_t) GoldCost, (int32_t) HonorCost)
    std::string Description() const { return GetLocalization(Format("shop.{0}.desc", Id)); }
};

// A place in the shop that shows offers.
struct ShopElementData {
    ShopElementData() = default;
    explicit ShopElementData(const Pb::Game::ShopElement& element);
    ROW_FIELDS((std::string) Id, (bool) Enabled, (std::vector<std::shared_ptr<Pb::Game::OfferEntry>>) Offers, (std::string) StartTime,
        (std::string) EndTime)
    std::optional<DateRange> Range;                                         // always, unless both times are given
    bool IsActive(int64_t now) const { return Enabled && (!Range || Range->IsWithinRange(now)); }
};

struct ActiveShopElement {
    explicit ActiveShopElement(const ShopElementData& element) : Id(element.Id) {}
    std::string Id, EntryId;
    bool IsSticky = false;
    std::vector<std::shared_ptr<const ProductData>> Offers;
};

// What the guild shop sells: lists of goods, each with its list of prices.
struct GuildShopData {
    GuildShopData() = default;
    explicit GuildShopData(const Pb::Config::GuildShopData& row);
    ROW_FIELDS((std::vector<HeroDataId>) HeroDataIds, (std::vector<int32_t>) HeroPrices, (std::vector<int32_t>) ElementSummonPrices,
        (std::vector<int32_t>) RunePrices, (std::vector<ItemDataId>) ItemDataIds, (std::vector<int32_t>) ItemPrices,
        (HeroPieceRewards) HeroPieces, (std::vector<int32_t>) HeroPiecePrices)
    std::vector<Elements> ElementSummons;
    std::vector<RuneStat> RuneStats;
    Engine::RuneSetStat RuneSetStat = Engine::RuneSetStat::Unknown;         // of all runes sold
};

// What the PvP shop sells: lists of goods, each with its lists of prices and of how many a season allows.
struct PvPShopData {
    PvPShopData() = default;
    explicit PvPShopData(const Pb::Config::PvPShopData& row);
    ROW_FIELDS((std::vector<HeroDataId>) HeroDataIds, (std::vector<int32_t>) HeroPrices, (std::vector<int32_t>) HeroSeasonLimits,
        (std::vector<int32_t>) ElementSummonPrices, (std::vector<int32_t>) ElementSummonSeasonLimits, (std::vector<ItemDataId>) ItemDataIds,
        (std::vector<int32_t>) ItemPrices, (std::vector<int32_t>) ItemSeasonLimits, (std::vector<int32_t>) RuneStonePrices,
        (std::vector<int32_t>) RuneStoneSeasonLimits, (std::vector<int32_t>) PortalKeyPrices, (std::vector<int32_t>) PortalKeySeasonLimits,
        (std::vector<int32_t>) HeroPiecePrices, (std::vector<int32_t>) HeroPieceSeasonLimits)
    std::vector<Elements> ElementSummons;
    std::vector<RuneStone> RuneStones;
    std::vector<PortalKeyDataId> PortalKeyIds;
    HeroPieceRewards HeroPieces;
};

// Something that the maze shop may stock.
struct MazeShopData {
    MazeShopData() = default;
    explicit MazeShopData(const Pb::Config::MazeShopData& row);
    ROW_FIELDS((MazeShopDataId) Id, (int32_t) Stars, (int32_t) Price, (int32_t) Chance, (std::vector<HeroDataId>) HeroDataIds,
        (HeroPieceRewards) HeroPieces)
};

}
