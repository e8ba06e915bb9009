/*
 * Builds products and shop records from configuration rows and pushed messages. The product
 * constructors build on one another: the one for a row fills the rewards, the pushed one delegates
 * to it and adds texts, and the one for offers copies a finished product and gives it a group and
 * times. Texts are resolved when they are asked for. The tests for offers and subscriptions read
 * Group, so a copy can answer differently from its source.
 */
#include "engine/config/product_data.h"

#include "engine/config/pushed.h"
#include "protocol/config.h"
#include "protocol/game.h"

namespace Qor::Engine {

// --- products ---

static void ReadRuneMaterial(ProductData& product, std::string_view type, int32_t count) {
    // Shards are summed, while symbols and essences are merged by Type. A type of any other form
    // adds nothing.
    if (type == "shard_rune")
        product.RewardRuneShards += count;
    else if (type == "shard_soul")
        product.RewardSoulShards += count;
    else if (type.starts_with("symbol"))
        AddMerged(product.RewardRuneSymbols, RuneSymbolData(type, count), &RuneSymbolData::Type);
    else if (type.starts_with("essence"))
        AddMerged(product.RewardRuneEssences, RuneEssenceData(type, count), &RuneEssenceData::Type);
}

ProductData::ProductData(const Pb::Config::ProductConfig& row)
    : RewardPvPEnergy(row.RewardPvpEnergy), VisualIdIsURL(row.VisualId.Get().starts_with("http")), PackTemplateId(row.PackPrefabId) {
    ReadRow(row);
    // Element and Type together tell scrolls apart, so a row that lists the same pair twice yields
    // one entry.
    for (auto& scroll : row.RewardScrolls)
        AddMerged(RewardScrolls, ScrollRewardData(scroll->Type.Get(), scroll->Count), &ScrollRewardData::Element, &ScrollRewardData::Type);
    for (auto& material : row.RewardRuneMaterials) ReadRuneMaterial(*this, material->Type.Get(), material->Count);
    for (auto& key : row.RewardKeys) AddMerged(RewardPortalKeys, {PortalKeyDataId(key->Type), key->Count}, &PortalKeyRewardData::Type);
    // Items are kept as listed, without merging.
    for (auto& item : row.RewardItems) RewardItems.push_back({ItemDataId(item->Type), item->Count});
}

ProductData::ProductData(const Pb::Config::Product& product, std::string_view locale) : ProductData(Required(product.Config)) {
    for (auto& texts : product.Localizations) {
        if (texts->Locale != locale && texts->Locale != English) continue;
        // When the locale is English itself, the texts land in own, and english stays empty.
        auto& brought = texts->Locale == locale ? own : english;
        brought.Name = texts->Name.Get();
        // An empty description stays unset, so that TextOf goes on to the game's own text. The
        // name above is stored even when empty.
        if (!texts->Description.Get().empty()) brought.Description = texts->Description.Get();
        if (!texts->SecondaryDescription.Get().empty()) brought.SecondaryDescription = texts->SecondaryDescription.Get();
    }
}

ProductData::ProductData(const ProductData& source, ProductGroup group, std::string startDate, std::string endDate,
                         std::shared_ptr<const IInAppProduct> inAppProduct)
    : ProductData(source) {
    Group = group;
    StartDate = std::move(startDate);
    EndDate = std::move(endDate);
    // 0 stands for no end date.
    EndTimeMillis = EndDate.empty() ? 0 : ParseDate(EndDate);
    InAppProduct = std::move(inAppProduct);
    CanBeStarted = Visible = true;
    ForcePopup = false;
    // These came along with the copy and describe the source, not the new offer.
    OfferType.clear();
    OfferName.clear();
}

// English comes last: the game itself may have the text in the player's language.
std::string ProductData::TextOf(std::optional<std::string> Texts::*text, std::string_view part) const {
    if (own.*text) return *(own.*text);
    auto key = Format("product.{0}.{1}", Id, part), known = GetLocalization(key);
    // Getting the key back means that the game has no text for it; then the pushed English one is
    // tried, and failing that the key itself is returned.
    return known == key ? (english.*text).value_or(key) : known;
}

bool ProductData::IsOffer() const {
    return Group == ProductGroup::Offer || Group == ProductGroup::ShopOffer || Group == ProductGroup::ShopOfferLarge ||
           Group == ProductGroup::HeroCardOffer;
}

bool ProductData::IsSubscription() const {
    // A subscription copied into an offer group no longer counts as one, though its Days and daily
    // gems are copied too.
    return Days > 0 && !IsOffer() && (DailyGemReward > 0 || RewardChestTimer || RewardPartySize > 0);
}

// --- shops ---

// Here an empty name is an error.
template<NamedEnum E>
static std::vector<E> ParseMembers(const std::vector<std::string>& names) {
    // Gives one member per name in the same order, so that entry i still goes with entry i of the
    // price list.
    std::vector<E> members;
    for (const std::string& name : names) members.push_back(ParseMember<E>(name));
    return members;
}

ShopData::ShopData(const Pb::Config::ShopData& row) { ReadRow(row); }

ShopElementData::ShopElementData(const Pb::Game::ShopElement& element) {
    ReadRow(element);
    // Set after ReadRow, which fills both times.
    Range = TryGetRange(StartTime, EndTime);
}

GuildShopData::GuildShopData(const Pb::Config::GuildShopData& row) : ElementSummons(ParseMembers<Elements>(row.ElementSummons)) {
    ReadRow(row);
    // Read one by one, because the row has these fields under other names.
    Read(RuneStats, row.RuneDataIds);
    Read(RuneSetStat, row.RuneSetDataId);
}

PvPShopData::PvPShopData(const Pb::Config::PvPShopData& row)
    : ElementSummons(ParseMembers<Elements>(row.ElementSummons)), RuneStones(ParseMembers<RuneStone>(row.RuneStones)),
      HeroPieces(ReadHeroPieces("PvPShopData", row.HeroPieces)) {
    ReadRow(row);
    Read(PortalKeyIds, row.PortalKeys);
}

MazeShopData::MazeShopData(const Pb::Config::MazeShopData& row) { ReadRow(row); }

}
