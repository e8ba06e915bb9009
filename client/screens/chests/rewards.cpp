/*
 * Turns a reward into a flat list of items in display order and draws them into slots. Listing
 * does the first half within its constructor, and ItemsOf hands out the result. ShowItems then
 * reuses the slots of a layout or makes new ones, and ShowItem fills each with picture, amount and
 * touch. RewardIconSelect shares ItemsOf, ShowPicture and Caption but brings slots of its own.
 * Amounts below 1 yield no item, so the code that draws meets only positive counts from here.
 */
#include "client/screens/chests/rewards.h"

#include "client/screens/chests/chest_graphics.h"
#include "client/screens/chests/reward_icon_select.h"
#include "client/screens/heroes/hero_info.h"
#include "client/screens/meta_client.h"
#include "client/screens/runes/rune_pictures.h"
#include "client/shell/client_handler.h"
#include "client/shell/scene_tools.h"
#include "client/ui/tap.h"
#include "client/visuals/colors.h"
#include "client/visuals/hero_handler.h"
#include "client/visuals/info_client.h"
#include "core/log.h"
#include "engine/config/chest_data.h"
#include "engine/config/config.h"
#include "engine/config/event_data.h"
#include "engine/config/hero_data.h"
#include "engine/config/notification_data.h"
#include "engine/config/rune_data.h"
#include "engine/foundation/arithmetic.h"
#include "engine/foundation/str.h"
#include "engine/game/metagame.h"
#include "engine/rules/chests/reward_engine.h"
#include "engine/rules/events/dynamic_event_engine.h"
#include "engine/rules/heroes/sacrifices.h"
#include "platform/content/content.h"
#include "platform/ui/text.h"
#include "protocol/game.h"

#include <limits>

namespace Qor::Client {

using namespace Engine;
using namespace Platform;
using Kind = decltype(RewardItem::Kind);

Rewards::Rewards(MetaClient& client) : ClientBase(client) {}
Rewards::~Rewards() = default;

// --- what a reward consists of, in the order in which it is shown ---

class Rewards::Listing {
public:
    // The order of the calls is the order of display. It also sets the elements of scrolls that
    // name none, because materials in AddHeroes move nextElement on. With elements A and B and one
    // kind of material, the first such scroll is B when heroes come first, but A when they come
    // last.
    Listing(const Metagame& metagame, const RewardData& reward, const RewardItemOptions& options)
        : metagame(metagame), conf(metagame.Conf), reward(reward), options(options),
          elements(!options.Elements.empty() ? options.Elements : !reward.Elements.empty() ? reward.Elements : std::vector{Elements::Fire}) {
        if (options.PrioritizeHeroes) AddHeroes();
        AddEventPoints();
        AddCurrencies();
        AddEquipment();
        AddSummonsAndMoney();
        AddItems();
        if (!options.PrioritizeHeroes) AddHeroes();
        if (auto* chest = conf.chests.Find(reward.ChestId)) Add(Kind::Other, ChestPicture(chest->GraphicId, chest->IconId), 1, "Chest", true);
        Add(Kind::Experience, "Experience", reward.Experience, "");
    }
    std::vector<RewardItem> Items;
private:
    // The reference points into Items and holds only until the next Add, so callers set their
    // extra fields at once.
    RewardItem& Add(Kind kind, std::string sprite, int64_t count, std::string info, bool isPieces = false) {
        // Takes what callers write to an item that is not listed, so they need not ask whether the
        // count was below 1; it is emptied each time.
        static RewardItem nothing;
        if (count < 1) return nothing = {};
        return Items.emplace_back(RewardItem{.Kind = kind, .Sprite = std::move(sprite), .Count = count, .IsPieces = isPieces, .Info = std::move(info)});
    }
    Elements OpenElement() const { return elements[nextElement % elements.size()]; }

    void AddEventPoints() {
        for (auto& points : reward.DynamicEventPoints)
            if (auto event = metagame.DynamicEventEngine->TryGetEvent(points->EventId))
                for (auto& record : points->Points)
                    Add(Kind::EventPoints, event->CurrencyIcon.empty() ? "EventShopIcon1" : event->CurrencyIcon, record->Amount, "DynamicEventCurrencyUsed")
                        .InfoValues = {event->Title};
    }
    void AddCurrencies() {
        Add(Kind::Gems, "Gems", reward.Gems, "GemsUsed");
        Add(Kind::Other, "EvolveCurrency", reward.EvolveCurrency, "EvolveCurrencyUsed");
        Add(Kind::Other, "PremiumEvolveCurrency", reward.PremiumEvolveCurrency, "PremiumEvolveCurrencyUsed");
        Add(Kind::PvPPoints, "GoldMedal", reward.PvPPoints, "PvpPointsUsed");
        Add(Kind::GuildPoints, "Guild", reward.GuildPoints, "GuildPointsUsed");
        Add(Kind::MazePoints, "DarkToken", reward.MazePoints, "MazePointsUsed");
        Add(Kind::LootTicket, "Ticket", reward.LootTickets, "LootTicketsUsed");
        Add(Kind::RuneShards, "WaterShard", reward.RuneShards, "RuneShardsUsed");
        Add(Kind::SoulShards, "SoulShard", reward.SoulShards, "SoulShardsUsed");
    }
    void AddEquipment() {
        for (auto& [stone, count] : reward.RuneStones) Add(Kind::RuneStone, Format("RuneStone_{0}", stone), count, Format("{0}StoneUsed", stone));
        for (auto& [set, count] : reward.RuneSymbols)
            if (auto* data = conf.runeSets.Find(set)) Add(Kind::Other, Format("RuneIcon{0}", set), count, "RuneSymbolUsed").Color = ToColor(data->ColorValues);
        for (auto& [essence, count] : reward.RuneEssences) Add(Kind::Other, "WhiteEssence", count, "RuneEssenceUsed").Color = EssenceToColor(essence);
        for (auto& [key, count] : reward.PortalKeys)
            if (auto* data = conf.portalKeys.Find(key)) Add(Kind::PortalKey, data->IconId, count, "PortalKeysUsed");
        // The counts lead: a type or element missing from its shorter list gets the default.
        for (size_t i = 0; i < reward.ScrollCounts.size(); i++) {           // the defaults are those of RewardEngine
            auto type = AtOr(reward.ScrollTypes, i, ScrollType::Skill);
            auto element = AtOr(reward.ScrollElements, i, OpenElement());
            Add(Kind::Scroll, Format("Scroll_{0}_{1}", type, element), reward.ScrollCounts[i], "Scrolls", true);
            // Only a scroll without an element of its own uses up one of the open ones. Three
            // scrolls with the single element X, and A and B open, come out as X, A, B.
            if (i >= reward.ScrollElements.size()) nextElement++;
        }
        for (size_t i = 0; i < reward.RuneCounts.size(); i++)
            Add(Kind::Rune, "", reward.RuneCounts[i], "Runes", true).Rune = {AtOr(reward.RuneRarities, i, RuneRarity::Epic),
                                                                             AtOr(reward.RuneQualities, i, RuneQuality::Normal),
                                                                             AtOr(reward.RuneSets, i, RuneSetStat::All)};
    }
    void AddSummonsAndMoney() {
        Add(Kind::RareSummon, "RareSummon", reward.RareSummons, "RareSummon", true);
        Add(Kind::HonorSummon, "HonorSummon", reward.HonorSummons, "HonorSummon", true);
        Add(Kind::Other, "GoldKey", reward.GrandChestKeys, "GrandKey", true);
        Add(Kind::Gold, "Gold", reward.Gold, "GoldUsed");
        Add(Kind::Honor, "Honor", reward.Honor, "HonorUsed");
        Add(Kind::Energy, "Energy", reward.Energy, "PlayerEnergy");
        Add(Kind::GuildBossEnergy, "ChaosEnergy", reward.GuildBossEnergy, "ChaosEnergy");
        Add(Kind::PvPEnergy, "PvPEnergy", reward.PvPEnergy, "PvPEnergy");
    }
    void AddItems() {
        OrderedMap<ItemDataId, int32_t> counts;
        // Repeats become one item with a count: X, Y, X gives 2 of X and 1 of Y.
        for (auto& item : reward.Items) counts[item]++;
        // The sprite is the item's id, from which Caption finds the name again.
        for (auto& [item, count] : counts) Add(Kind::Item, item.StringValue(), count, "");
    }

    void AddHeroes() {
        OrderedMap<HeroDataId, int32_t> counts;
        for (auto& hero : reward.HeroIds) counts[hero]++;
        for (auto& [hero, count] : counts) AddHero(hero, count);

        auto& rules = *metagame.RewardEngine;
        // All materials share this first element, whatever nextElement has come to.
        auto element = elements.front();
        for (auto [rarity, count] : {std::pair(Rarity::Rare, reward.Star3ExpMaterials), {Rarity::Epic, reward.Star4ExpMaterials},
                                     {Rarity::Legendary, reward.Star5ExpMaterials}})
            AddMaterial(rules.GetExpMaterialId(rarity, element), count);
        for (auto [rarity, count] : {std::pair(Rarity::Epic, reward.Star4EvolveMaterials), {Rarity::Legendary, reward.Star5EvolveMaterials}})
            AddMaterial(rules.GetEvolveMaterialId(rarity, element), count);
        if (!options.RewardHero.IsEmpty()) AddHero(options.RewardHero, 1);
        for (auto& piece : reward.HeroPieceRewards) AddPiece(piece);
    }
    void AddHero(const HeroDataId& hero, int32_t count, Kind kind = Kind::Hero) {
        // A hero the config does not know gets no item; Caption relies on this when it looks the
        // name up with At.
        if (conf.heroes.Contains(hero)) Add(kind, "", count, "", true).Hero = hero;
    }
    void AddMaterial(const HeroDataId& hero, int32_t count) {
        // Listed as Other, so that RewardIconSelect gives a stack of materials one turn with its
        // number, not a turn for each.
        AddHero(hero, count, Kind::Other);
        if (count > 0) nextElement++;                                       // the scrolls go on from here
    }
    void AddPiece(const std::shared_ptr<const HeroPieceRewardData>& piece) {
        auto add = [&](std::string info, std::vector<Value> values) {
            auto& item = Add(Kind::HeroPiece, "", piece->Count, std::move(info));
            item.Piece = piece;
            item.InfoValues = std::move(values);
        };
        auto rarity = LocalizedRarity(piece->Stars);
        switch (piece->Type) {
            case HeroPieceType::Random: return add("HeroPiece.Random", {rarity});
            case HeroPieceType::Universal: return add("HeroPiece.Universal", {rarity});
            case HeroPieceType::RandomElement: return add("HeroPiece.Random.Element", {rarity, LocalizedElement(piece->Element)});
            case HeroPieceType::Hero:
                // An unknown hero adds nothing, whereas the types above need no hero to be
                // described.
                if (auto* hero = conf.heroes.Find(piece->HeroDataId)) add("HeroPiece.Specific", {hero->Name()});
        }
    }

    const Metagame& metagame;
    const QorConfig& conf;
    const RewardData& reward;
    const RewardItemOptions& options;
    // Never empty, as Fire stands in when neither the options nor the reward name one; front() and
    // the remainder in OpenElement need that.
    const std::vector<Elements> elements;                                   // where nobody names others, the reward's own
    size_t nextElement = 0;
};

// The listing holds references to the reward and the options, so it lives just for this line and
// only its items are handed out.
std::vector<RewardItem> Rewards::ItemsOf(const RewardData& reward, const RewardItemOptions& options) const { return Listing(metagame, reward, options).Items; }

// --- the slots ---

namespace {
struct MadeSlot : Component {};                                             // by code, and made anew each time
}

// Finds the slots a layout already has, or none, which tells ShowItems to make them. With Toggle
// they are the children of the place itself, otherwise they lie one level deeper.
std::vector<Ref<Object>> Rewards::SlotsIn(Object& items, const RewardItemOptions& options) const {
    std::vector<Ref<Object>> slots;
    if (options.RefreshType == RewardItemRefreshType::Instantiate) return slots;
    auto add = [&slots](const Ref<Object>& slot) {
        // Slots made by code are passed over, so a place filled that way before counts as empty
        // and is filled afresh. "Amount" is asked for because ShowItem writes to it without a
        // test.
        if (!slot->Get<MadeSlot>() && slot->Search("Amount")) slots.push_back(slot);
    };
    for (auto& child : items.Children()) {
        if (options.RefreshType == RewardItemRefreshType::Toggle) add(child);
        else
            for (auto& slot : child->Children()) add(slot);
    }
    // All are switched off first and ShowItems switches on the ones it needs: with 5 slots and 2
    // items the last three stay hidden, whatever they showed before.
    for (auto& slot : slots) slot->SetActive(false);
    return slots;
}

void Rewards::RefreshRewardItems(Object& items, const RewardData& reward, RewardItemOptions options) {
    ShowItems(items, ItemsOf(reward, options), options);
}

void Rewards::ShowItems(Object& place, const std::vector<RewardItem>& items, const RewardItemOptions& options) {
    if (options.InTwoLines) ShrinkToFit(place, items.size(), 3, 2);
    auto slots = SlotsIn(place, options);
    bool makesSlots = slots.empty();
    // Clears slots made for an earlier reward, which would otherwise stay beside the new ones.
    if (makesSlots) DespawnChildren(place);
    size_t next = 0;
    for (auto& item : items) {
        // Ready slots can run out, made ones cannot. With 4 slots and 7 items the first four are
        // shown and the loop ends at the fifth.
        if (!makesSlots && next == slots.size()) {
            if (!options.IgnoreTooMany) ClientLog.Warning("Reward Data {0} has too many total rewards({1})!", options.Id, next + 1);
            return;
        }
        auto& slot = makesSlots ? world.The<Content>().Make(options.RewardPrefab, place) : *slots[next];
        if (makesSlots) slot.GetOrAdd<MadeSlot>();
        next++;
        slot.SetActive(true);
        ShowItem(slot, item);
    }
}

void Rewards::ShowPicture(Object& icon, const RewardItem& item) {
    auto& image = icon.GetOrAdd<Image>();
    // Faces, runes and cards are children of the icon, so those of the item shown before must go
    // first; sprite and colour are simply overwritten.
    DespawnChildren(icon);
    image.Sprite = item.Sprite;
    image.Color = item.Color;
    if (!item.Hero.IsEmpty()) hub.HeroHandler->ShowFace(icon, item.Hero);
    if (item.Rune) {
        auto& rune = meta.RunePictures->InstantiateRune(item.Rune->Rarity, item.Rune->Quality, item.Rune->Set);
        rune.SetParent(icon);
        ScaleToParent(rune);
    }
    if (!item.Piece) return;
    constexpr float cardHeight = 150;
    auto& card = hub.HeroHandler->InstantiateHeroPieceLayout({item.Piece->Type, item.Piece->HeroDataId, item.Piece->Stars, item.Piece->Element})->Owner();
    auto place = card.Place();
    place.Dock = Dock::Center | Dock::Middle;
    // The card counts as 150 high, so an icon 75 high takes it at scale 0.5.
    place.Scale = icon.Place().H.Value / cardHeight;
    card.SetPlace(place);
    card.SetParent(icon);
}

std::string Rewards::Caption(const RewardItem& item) const {
    switch (item.Kind) {
        case Kind::Gold:
        case Kind::Gems:
        case Kind::Energy:
        case Kind::Honor:
        case Kind::Experience: return "";
        case Kind::Item:
            if (auto* data = conf.items.Find(ItemDataId(item.Sprite))) return data->Name();
            break;
        default: break;
    }
    if (!item.Hero.IsEmpty()) return conf.heroes.At(item.Hero).Name();
    // An info without an entry gives an empty caption instead of failing.
    auto* info = conf.infos.Find(InfoDataId(item.Info));
    return info ? FormatValues(info->Description(), item.InfoValues) : "";
}

std::string Rewards::Abbreviated(int64_t amount) const {                     // points of an event may be very many
    // The formatter in Str is given 32 bits, so 2,147,483,647 is the last amount it gets. Above
    // that, whole millions are written and the rest is cut off: 3,456,789,000 becomes 3456 and the
    // abbreviation.
    bool isLarge = amount > std::numeric_limits<int32_t>::max();
    return isLarge ? Format("{0}{1}", amount / 1'000'000, Localized("abbreviation.million")) : Str::FormatAbbreviateNumber(int32_t(amount), metagame);
}

void Rewards::ShowItem(Object& slot, const RewardItem& item) {
    ShowPicture(*slot.Search("Icon"), item);
    slot.Search("Amount")->GetOrAdd<Text>().SetText(item.IsPieces ? Format("x{0}", item.Count) : Abbreviated(item.Count));
    bool isHero = !item.Hero.IsEmpty();
    // A slot that already has a button goes on even with nothing to explain, since the old text
    // and tap must be taken off it.
    if (!isHero && item.Info.empty() && !slot.Get<InfoButton>()) return;    // a touch is for what lies below
    auto& touch = slot.GetOrAdd<InfoButton>();
    touch.OnClick.Clear();                                                  // the slot may have shown a hero
    touch.SetInfoId(item.Info);
    touch.DescriptionVariables = item.InfoValues;
    // Heroes are listed without an Info, so their tap opens the hero's own explanation instead.
    if (isHero) OnTap(touch, [this, hero = item.Hero, card = &slot] { meta.HeroInfo->Explain(hero, *card); }, "");
}

// The purchase flag stays false, so the small sound is played and no particles fly.
void Rewards::InstantiateRewardFx(const RewardData& reward) { meta.RewardIconSelect->Instantiate(reward); }

}
