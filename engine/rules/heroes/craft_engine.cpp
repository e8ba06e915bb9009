/*
 * Turns hero pieces, or whole heroes given up at the altar, into new heroes of level 1. The
 * recipes come from the config. Each TryCraft call makes all its checks before it touches
 * anything, then notes the player's state, takes the costs, rewards the hero and sends the
 * request. The results of the consuming calls aren't looked at, so the checks have to cover every
 * cost. The callback waits in PendingServer for the matching response; a refused craft drops it
 * without calling it.
 */
#include "engine/rules/heroes/craft_engine.h"

#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/hero_data.h"
#include "engine/config/tutorial_data.h"
#include "engine/game/metagame.h"
#include "engine/messages/actions.h"
#include "engine/player/hero_collection.h"
#include "engine/player/player.h"
#include "engine/player/records.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/heroes/sacrifices.h"
#include "engine/rules/waiting.h"
#include "protocol/messages.h"

namespace Qor::Engine {

// --- recipes ---

std::vector<HeroDataId> CraftEngine::GetCraftableHeroIds() const {
    std::vector<HeroDataId> heroes;
    // The config mixes recipes for one certain hero with recipes for a random one, and only the
    // former are asked for their HeroId.
    for (auto& [id, recipe] : conf.heroCraftDatas)
        if (recipe.IsSingleHeroCraft(conf)) heroes.push_back(recipe.HeroId(conf));
    return heroes;
}

// Null when the config has no such recipe, whereas TryCraftRandomHero needs it to exist.
const HeroCraftData* CraftEngine::TryGetRandomHeroCraft(int32_t stars) const {
    return conf.heroCraftDatas.Find(HeroCraftData::GetIdForStarLevel(stars));
}
const HeroCraftData* CraftEngine::TryGetRandomHeroCraft(int32_t stars, Elements element) const {
    return conf.heroCraftDatas.Find(HeroCraftData::GetIdForElement(element, stars));
}

// Has to search, since the recipes are keyed by their own ids and not by hero. A hero without one
// throws, so TryCraftHero should get a kind that GetCraftableHeroIds lists.
const HeroCraftData& CraftEngine::GetHeroCraftDataByHeroId(const HeroDataId& hero) const {
    for (auto& [id, recipe] : conf.heroCraftDatas)
        if (recipe.IsSingleHeroCraft(conf) && recipe.HeroId(conf) == hero) return recipe;
    throw std::out_of_range(Format("There is no recipe for the hero '{0}'.", hero));
}

// Pieces that fit any hero don't count here.
bool CraftEngine::HasHeroPiecesForCrafting(const CraftDataId& id) const {
    EngineLog.Debug("HasHeroPiecesForCrafting? {0}", id);
    auto& recipe = conf.heroCraftDatas.At(id);
    if (recipe.IsSingleHeroCraft(conf)) {
        int32_t pieces = player.HeroPieceRawCount(recipe.HeroId(conf));
        EngineLog.Debug("HeroPieceRawCount: {0}", pieces);
        // One piece is enough for a yes, even if the recipe wants 30, so this doesn't tell whether
        // TryCraftHero would succeed.
        return pieces > 0;
    }
    auto stars = recipe.StarLevel();
    // Comes before the test for stars alone, because a recipe for an element has a star level too
    // and would otherwise be judged by the pieces without an element.
    if (stars && recipe.Element()) return player.HeroRandomPieceRawCount(*stars, *recipe.Element()) > 0;
    if (stars) return player.HeroRandomPieceRawCount(*stars) > 0;
    EngineLog.Error("Don't know how to evaluate piece count for HeroCraftData {0}", id);
    return false;
}

bool CraftEngine::HasRoomForHero() const {
    // Strictly greater: with 100 heroes and a limit of 100 there is no place for one more.
    return player.HeroCollection().CollectionLimit() > player.HeroCollection().CollectedHeroCount();
}

// --- heroes from pieces ---

bool CraftEngine::TryCraftHero(const HeroDataId& hero, std::function<void()> callback) {
    auto& recipe = GetHeroCraftDataByHeroId(hero);
    int32_t pieces = player.HeroPieceCount(hero);
    std::vector<Value> aboutPieces{recipe.HeroName(conf), recipe.PieceCount, pieces};
    // The comma runs Refuse and then returns false, whatever Refuse gives back. Gold comes first,
    // so a player short of both gold and pieces hears only about the gold.
    if (player.Gold() < recipe.GoldCost) return Refuse("NotEnoughGold", {recipe.GoldCost, player.Gold()}), false;
    if (pieces < recipe.PieceCount) return Refuse("NotEnoughHeroPieces", aboutPieces), false;
    if (!HasRoomForHero()) return Refuse("Summon_MaximumHeroes", aboutPieces), false;

    auto scope = callbacks.UseTrackingInstance(TrackingInstance::craft_hero);
    // Stands after the last refusal and before the first cost, so that SendChange gets the state
    // without any part of this craft.
    auto before = player.StateBefore();
    Econ econ{TrackingSource::crafting_menu, "craft_hero", hero.StringValue(), TargetCategory::card};
    player.TryConsumeGold(recipe.GoldCost, econ);
    player.TryConsumeHeroPiece(hero, recipe.PieceCount, econ);
    metagame.HeroEngine->RewardHero(hero, 1, HeroSource::Craft, econ);
    Pb::Messages::C2S_CraftHero request;
    request.HeroId = hero.StringValue();
    SendChange(std::move(before), std::move(request));
    metagame.PendingServer.CraftHeroAction = std::move(callback);
    return true;
}

bool CraftEngine::TryCraftRandomHero(int32_t stars, std::function<void(HeroDataId)> callback) {
    return TryCraftRandomHero(conf.heroCraftDatas.At(HeroCraftData::GetIdForStarLevel(stars)), stars, {}, std::move(callback));
}
bool CraftEngine::TryCraftRandomHero(int32_t stars, Elements element, std::function<void(HeroDataId)> callback) {
    return TryCraftRandomHero(conf.heroCraftDatas.At(HeroCraftData::GetIdForElement(element, stars)), stars, element, std::move(callback));
}

// The request carries the time that the draw depends on.
bool CraftEngine::TryCraftRandomHero(const HeroCraftData& recipe, int32_t stars, std::optional<Elements> element,
                                     std::function<void(HeroDataId)> callback) {
    int32_t pieces = element ? player.HeroRandomPieceCount(stars, *element) : player.HeroRandomPieceCount(stars);
    if (player.Gold() < recipe.GoldCost) return Refuse("NotEnoughGold", {recipe.GoldCost, player.Gold()}), false;
    if (pieces < recipe.PieceCount) {
        if (element)
            Refuse("NotEnoughRandomElementHeroPieces", {LocalizedRarity(stars), LocalizedElement(*element), recipe.PieceCount, pieces});
        else
            Refuse("NotEnoughRandomHeroPieces", {LocalizedRarity(stars), recipe.PieceCount, pieces});
        return false;
    }
    if (!HasRoomForHero()) return Refuse("Summon_MaximumHeroes"), false;
    // PickOne needs something to pick from. An empty recipe is a mistake in the config, so it is
    // logged and not shown to the player, who hasn't paid anything yet.
    if (recipe.HeroIds.empty()) {
        EngineLog.Error("The recipe {0} makes no heroes.", recipe.Id);
        return false;
    }

    auto scope = callbacks.UseTrackingInstance(TrackingInstance::craft_random_hero);
    auto before = player.StateBefore();
    // Read once for both the draw and the request. A second reading could be later, and the
    // request would then carry a time that leads to another hero.
    int64_t time = clock.Time();
    Econ econ{TrackingSource::crafting_menu, "craft_hero", recipe.Id.StringValue(), TargetCategory::card};
    player.TryConsumeGold(recipe.GoldCost, econ);
    if (element)
        player.TryConsumeRandomHeroPiece(stars, *element, recipe.PieceCount, econ);
    else
        player.TryConsumeRandomHeroPiece(stars, recipe.PieceCount, econ);
    auto& hero = metagame.NewPlayerNoise()[recipe.Id][std::to_string(time)].PickOne(recipe.HeroIds);
    metagame.HeroEngine->RewardHero(hero, 1, HeroSource::Craft, econ);
    Pb::Messages::C2S_CraftRandomHero request;
    request.Stars = stars;
    request.Time = CreateTimestamp(time);
    // An empty name marks the recipe that goes by stars alone.
    request.Element = element ? NameOf(*element) : "";
    SendChange(std::move(before), std::move(request));
    metagame.PendingServer.CraftRandomHeroAction = std::move(callback);
    return true;
}

// --- superior heroes at the altar ---

static std::vector<HeroDataId> SuperiorHeroes(const QorConfig& conf, bool active) {
    std::vector<HeroDataId> heroes;
    // Active alone splits the heroes between the two lists, so none is both available and a
    // mystery.
    for (auto& [id, hero] : conf.superiorHeroDatas)
        if (hero.Active == active && conf.HeroExists(id)) heroes.push_back(id);        // some may be announced before anybody knows them
    return heroes;
}
std::vector<HeroDataId> CraftEngine::GetAvailableSuperiorHeroes() const { return SuperiorHeroes(conf, true); }
std::vector<HeroDataId> CraftEngine::GetMysterySuperiorHeroes() const { return SuperiorHeroes(conf, false); }
int32_t CraftEngine::SuperiorHeroesUnlockRank() const { return conf.tutorialGlobals->SuperiorHeroesUnlockRank; }

bool CraftEngine::TryCraftSuperiorHero(const HeroDataId& hero, const SacrificeGroups& sacrifices, std::function<void()> callback) {
    auto& recipe = conf.superiorHeroDatas.At(hero);
    // GetMysterySuperiorHeroes lists heroes whose recipes exist but aren't active, so finding a
    // recipe isn't enough to craft it.
    if (!recipe.Active) return Refuse("SuperiorHeroes.NotActive"), false;
    if (player.Gold() < recipe.GoldCost) return Refuse("NotEnoughGold"), false;
    if (player.EvolveCurrency() < recipe.EvolveCurrencyCost) return Refuse("NotEnoughEvolveCurrency"), false;
    if (player.PremiumEvolveCurrency() < recipe.PremiumEvolveCurrencyCost) return Refuse("NotEnoughPremiumEvolveCurrency"), false;
    // The last argument is empty because the altar makes a new hero, so there is no existing one
    // to name.
    if (auto refusal = WhyNotSacrifices(metagame, recipe.Materials, sacrifices, SacrificeUse::Altar, HeroId()))
        return Refuse(refusal->Notification, refusal->Variables), false;

    auto scope = callbacks.UseTrackingInstance(TrackingInstance::craft_superior_hero);
    auto before = player.StateBefore();
    Econ econ{TrackingSource::superior_hero_menu, "craft_superior_hero", hero.StringValue(), TargetCategory::card};
    player.TryConsumeGold(recipe.GoldCost, econ);
    player.TryConsumeEvolveCurrency(recipe.EvolveCurrencyCost, econ);
    player.TryConsumePremiumEvolveCurrency(recipe.PremiumEvolveCurrencyCost, econ);
    for (auto& group : sacrifices)
        for (auto& sacrifice : group) player.HeroCollection().RemoveHero(sacrifice, econ);
    metagame.HeroEngine->RewardHero(hero, 1, HeroSource::Craft, econ);
    Pb::Messages::C2S_CraftSuperiorHero request;
    request.HeroId = hero.StringValue();
    request.Sacrifices = SacrificesForServer(sacrifices);
    SendChange(std::move(before), std::move(request));
    metagame.PendingServer.CraftSuperiorHeroAction = std::move(callback);
    return true;
}

// --- the server's answers ---

Routine CraftEngine::CraftHeroResponse(const Engine::CraftHeroResponse&) {
    TellWaiting(metagame.PendingServer.CraftHeroAction);
    co_return;
}
Routine CraftEngine::CraftRandomHeroResponse(const Engine::CraftRandomHeroResponse& action) {
    // Passes on the hero that the server names, not the one that was drawn locally when the
    // request was sent.
    TellWaiting(metagame.PendingServer.CraftRandomHeroAction, action.HeroDataId);
    co_return;
}
Routine CraftEngine::CraftSuperiorHeroResponse(const Engine::CraftSuperiorHeroResponse&) {
    TellWaiting(metagame.PendingServer.CraftSuperiorHeroAction);
    co_return;
}

}
