/*
 * Keeps the player's picks of heroes and runes for a sale and answers questions about them: what
 * they bring, and whether the sale may go through. Touch alone adds picks, and it asks CanSell
 * first. The answers are worked out anew from the list at each call, so no total has to be kept in
 * step. Nothing is sold here.
 */
#include "client/screens/heroes/sale_choice.h"

#include "core/format.h"
#include "engine/config/rune_data.h"
#include "engine/game/metagame.h"
#include "engine/player/hero.h"
#include "engine/player/hero_collection.h"
#include "engine/player/player.h"
#include "engine/player/rune.h"
#include "engine/rules/heroes/fusion_engine.h"
#include "engine/rules/heroes/hero_engine.h"

#include <algorithm>

namespace Qor::Client {

using namespace Engine;

bool SaleChoice::CanSell(const Item& item) const {
    auto* hero = std::get_if<HeroId>(&item);
    // A rune needs only to be still owned; for a hero the fusion engine decides.
    return hero ? metagame.FusionEngine->CanSellHero(*hero) : !IsGone(item);
}

bool SaleChoice::IsGone(const Item& item) const {
    auto& player = metagame.Player;
    if (auto* hero = std::get_if<HeroId>(&item)) return !player.HeroCollection().HasHero(*hero);
    return std::ranges::none_of(player.Runes(), [&](auto& rune) { return rune->Id() == std::get<RuneId>(item); });
}

bool SaleChoice::Has(const Item& item) const { return std::ranges::count(chosen, item) > 0; }

void SaleChoice::Touch(const Item& item) {
    // Erasing comes first, so an item that has become unsellable can still be put back.
    if (std::erase(chosen, item) == 0 && CanSell(item)) chosen.push_back(item);
}

template<class Id>
static std::vector<Id> AllOf(const std::vector<SaleChoice::Item>& items) {
    std::vector<Id> ids;
    for (auto& item : items)
        if (auto* id = std::get_if<Id>(&item)) ids.push_back(*id);
    return ids;
}

std::vector<HeroId> SaleChoice::Heroes() const { return AllOf<HeroId>(chosen); }
std::vector<RuneId> SaleChoice::Runes() const { return AllOf<RuneId>(chosen); }

int32_t SaleChoice::Gold() const {
    // Ids that are no longer found add no gold.
    int32_t gold = 0;
    for (auto& id : Heroes())
        if (auto* hero = metagame.HeroEngine->TryGetHero(id)) gold += hero->SellPrice();
    for (auto& id : Runes())
        if (auto rune = metagame.Player.GetCollectedRune(id)) gold += rune->RuneRarityGlobals().DisenchantGoldGain;
    return gold;
}

bool SaleChoice::LeavesTooFew() const {
    constexpr int32_t haveToStay = 2;
    auto leaving = int32_t(Heroes().size());
    // Runes don't count. With 5 collected heroes, 3 picks leave 2 and pass; 4 leave 1, too few.
    return leaving > 0 && metagame.Player.HeroCollection().CollectedHeroCount() - leaving < haveToStay;
}

std::string SaleChoice::Action() const {
    auto sell = metagame.GetLocalization("button.sell");
    return chosen.empty() ? sell : Format("{0} {1}", sell, chosen.size());
}

}
