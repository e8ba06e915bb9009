/*
 * Turns the contents of a chest into a flat list of finds with stars, name, count and picture. The
 * constructor of Finds adds kind after kind, drops what has less than one star and sorts by
 * rarity. FindsIn then appends the event points, which have 0 stars and therefore must come after
 * both steps. Things whose configuration, hero or event cannot be found are mostly passed over
 * without a trace, so the list can be shorter than the chest.
 */
#include "client/screens/chests/chest_finds.h"

#include "client/screens/runes/rune_pictures.h"
#include "client/visuals/colors.h"
#include "engine/config/config.h"
#include "engine/config/event_data.h"
#include "engine/config/globals.h"
#include "engine/config/hero_data.h"
#include "engine/config/rune_data.h"
#include "engine/foundation/unit_flags.h"
#include "engine/game/metagame.h"
#include "engine/player/chest.h"
#include "engine/player/hero.h"
#include "engine/player/rune.h"
#include "engine/rules/events/dynamic_event_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/heroes/sacrifices.h"

#include <numeric>

namespace Qor::Client {

using namespace Engine;

namespace {

constexpr int32_t rarest = 6;

// Adds what there is in the order of its kinds; the rarity then decides.
class Finds {
public:
    Finds(const Metagame& metagame, const Chest& chest) : metagame(metagame), conf(metagame.Conf), globals(*conf.globals), chest(chest) {
        AddMoney();
        // The two types of shards are added in separate passes, so that soul shards come after
        // items and runes of the same rarity.
        for (auto& [type, count] : chest.RuneShards)
            if (type == RuneShardType::Rune) Add(Tier(count, globals.RuneShardRarityLimits), Text("chest.itemtitle.runeshards"), Times(count), "WaterShard");
        // Items need 1 to 5 stars to be listed; unlike the tiers of shards and essences, their
        // stars are not clamped into the range.
        for (auto& id : chest.Items)
            if (auto* item = conf.items.Find(id); item && item->Stars >= 1 && item->Stars < rarest) Add(item->Stars, item->Name(), Times(1), id.StringValue());
        for (auto& rune : chest.Runes) AddRune(*rune);
        for (auto& [type, count] : chest.RuneShards)
            if (type == RuneShardType::Soul) Add(Tier(count, globals.SoulShardRarityLimits), Text("chest.itemtitle.soulshards"), Times(count), "SoulShard");
        for (auto& [type, element] : chest.Scrolls)
            Add(int32_t(ScrollRarity(type)), Format(Text("word.scroll"), Text(Format("scrolls.{0}", type))), Times(1),
                Format("Scroll_{0}_{1}", type, element));
        // The sprite is white and gets its colour from the essence, through the reference that Add
        // returns.
        for (auto& [essence, count] : chest.Essences)
            Add(Tier(count, globals.RuneEssenceRarityLimits), Format(Text("runeessence.name"), Text(Format("runeessences.{0}", essence))),
                Times(count), "WhiteEssence")
                .Picture.Color = EssenceToColor(essence);
        AddSummons();
        for (auto& piece : chest.HeroPieces) AddPiece(piece);
        for (auto& id : chest.Heroes) AddHero(id);
        // This concerns runes, scrolls and heroes, whose stars are cast straight from a rarity.
        // Tiers and pieces are clamped to at least 1 and cannot fall out here.
        std::erase_if(List, [](auto& find) { return find.Stars < 1; });
        // The sort is stable, so the order of adding decides among equals: gold with 1 star, rune
        // shards with 3 and gems with 3 come out in just this order.
        std::ranges::stable_sort(List, {}, &ChestFind::Stars);
    }

    // Amounts are summed per reward in 64 bits: entries of 30 and 20 become one find of x50. Two
    // rewards of the same event stay two finds. The name of the event in Event marks the find as
    // points.
    void AddEventPoints(const EventPoints& rewards) {
        for (auto& reward : rewards) {
            auto event = metagame.DynamicEventEngine->TryGetEvent(reward->EventId);
            if (!event) continue;
            int64_t amount = 0;
            for (auto& points : reward->Points) amount += points->Amount;
            auto name = Format(Text("dynamicevent.currency"), event->Title);
            Add(0, name, Times(amount), event->CurrencyIcon.empty() ? "EventShopIcon1" : event->CurrencyIcon).Event = event->Title;
        }
    }
    std::vector<ChestFind> List;
private:
    std::string Text(std::string_view key) const { return metagame.GetLocalization(key); }
    static std::string Times(int64_t count) { return Format("x{0}", count); }
    static std::string Plus(int32_t amount) { return Format("+{0}", amount); }
    // Whatever star the limits give is forced into 1 to 6, so a small amount is still listed and a
    // huge one does not go beyond the rarest.
    static int32_t Tier(int32_t amount, const std::vector<int32_t>& limits) { return std::clamp(RewardData::LimitStar(amount, limits), 1, rarest); }
    // The reference points into List and holds only until the next Add, which may move the
    // elements. Callers finish their changes before they add again.
    ChestFind& Add(int32_t stars, std::string name, std::string count, std::string sprite) {
        return List.emplace_back(ChestFind{.Stars = stars, .Name = std::move(name), .Count = std::move(count), .Picture = {.Sprite = std::move(sprite)}});
    }

    void AddMoney() {
        if (chest.Gold > 0) Add(1, Text("word.gold"), Plus(chest.Gold), "Gold");
        if (chest.Honor > 0) Add(1, Text("word.honor"), Plus(chest.Honor), "Honor");
        if (chest.PvPPoints > 0) Add(1, Text("word.pvp_points"), Plus(chest.PvPPoints), "GoldMedal");
    }
    // Summons are listed singly, so three rare ones give three finds of x1, while tickets and gems
    // are one find with their whole amount.
    void AddSummons() {
        for (int32_t i = 0; i < chest.HonorSummons; i++) Add(2, Text("chest.itemtitle.freehonor"), Times(1), "HonorSummon");
        if (chest.LootTickets > 0) Add(3, Text("chest.itemtitle.lootticket"), Times(chest.LootTickets), "Ticket");
        if (chest.Gems > 0) Add(3, Text("word.gems"), Plus(chest.Gems), "Gems");
        for (int32_t i = 0; i < chest.RareSummons; i++) Add(3, Text("chest.itemtitle.freerare"), Times(1), "RareSummon");
    }
    void AddRune(const Rune& rune) {
        // The set is fetched without a check for absence, so each rune in a chest needs its set in
        // the configuration.
        auto& set = conf.runeSets.At(rune.RuneSetStat);
        auto& find = Add(int32_t(rune.Rarity), Format(Text("rune.name"), set.Name()), Times(1), "");
        find.Picture.Rune = {rune.Rarity, rune.Quality, rune.RuneSetStat};
        find.Rune = rune.Id();
        find.Bonus = FormatBonus(rune.MainBonusValue(), rune.MainBonusType());
        find.BonusIcon = NameOf(rune.MainBonusStat);
    }
    void AddHero(const HeroId& id) {
        // The chest holds only the id; rarity and name come from the hero itself, which must
        // already be known to HeroEngine or is left out.
        auto* hero = metagame.HeroEngine->TryGetHero(id);
        if (!hero) return;
        auto& find = Add(int32_t(hero->Rarity()), hero->HeroData().Name(), Times(1), "");
        find.Picture.Hero = hero->HeroDataId;
        find.Hero = id;
    }
    void AddPiece(const std::shared_ptr<const HeroPieceRewardData>& piece) {
        bool isOfHero = piece->Type == HeroPieceType::Hero;
        auto* hero = conf.heroes.Find(piece->HeroDataId);
        if (isOfHero && !hero) return;
        // A piece of a certain hero is as rare as that hero; the other types carry their own
        // stars. The early return above makes sure that hero is set when it is read.
        int32_t stars = isOfHero ? hero->Stars : piece->Stars;
        Add(std::clamp(stars, 1, rarest), PieceName(*piece), Times(piece->Count), "").Picture.Piece = piece;
    }
    std::string PieceName(const HeroPieceRewardData& piece) const {
        auto rarity = LocalizedRarity(piece.Stars);
        switch (piece.Type) {
            // Relies on AddPiece, which has already turned away pieces of unknown heroes.
            case HeroPieceType::Hero: return Format(Text("heropiece.specific"), conf.heroes.At(piece.HeroDataId).Name());
            case HeroPieceType::Random: return Format(Text("heropiece.random"), rarity);
            case HeroPieceType::Universal: return Format(Text("heropiece.universal"), rarity);
            case HeroPieceType::RandomElement: return Format(Text("heropiece.random.element"), rarity, LocalizedElement(piece.Element));
        }
        return "";
    }

    const Metagame& metagame;
    // Has to stay declared before globals: members are initialised in the order of declaration,
    // and globals is read out of conf.
    const QorConfig& conf;
    const Globals& globals;
    const Chest& chest;
};

}

std::vector<ChestFind> FindsIn(const Metagame& metagame, const Chest& chest, const EventPoints& points) {
    Finds finds(metagame, chest);
    finds.AddEventPoints(points);
    // A member is not moved on return by itself, so without the explicit move the whole list would
    // be copied.
    return std::move(finds.List);
}

}
