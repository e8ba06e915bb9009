/*
 * Lets a hero gain, redraw, convert or strengthen skills slot by slot, at the cost of gold and one
 * other hero. The queries work out a slot's status and the kinds that fit it from the config's
 * pools and material lists, and TryAwakenHeroSkill relies on the same classification. That call
 * checks first, then changes the player's state locally, sends the change and keeps the callback
 * until AwakenHeroResponse runs it. A replaced skill waits in the hero's AwakenState, from where
 * TryRevertAwakenHeroSkill can bring it back until another change overwrites it.
 */
#include "engine/rules/heroes/awaken_engine.h"

#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/hero_data.h"
#include "engine/foundation/arithmetic.h"
#include "engine/game/metagame.h"
#include "engine/player/hero.h"
#include "engine/player/hero_collection.h"
#include "engine/player/player.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/heroes/party_engine.h"
#include "engine/rules/heroes/sacrifices.h"
#include "engine/rules/waiting.h"
#include "protocol/messages.h"

#include <algorithm>
#include <numeric>

namespace Qor::Engine {

static constexpr std::string_view comingSoon = "ComingSoon"; // the pool of a slot that has been announced

// --- slots and their pools ---

int32_t AwakenEngine::AwakenSkillStarRequirement(int32_t slot) { return slot >= 1 && slot <= 3 ? slot + 3 : 3; }
int32_t AwakenEngine::GetAwakenGoldCost(int32_t slot) const { return AtOrLast(conf.globals->AwakenGoldCosts, slot); }

// The first test that holds decides. Slot 2 needs five stars: a kind whose forms end at four is
// Unavailable, while one that can reach five but has four now is Locked, provided that the slot
// has a real pool.
AwakenStatus AwakenEngine::HeroAwakenStatus(const HeroId& id, int32_t slot) const {
    auto& hero = metagame.HeroEngine->GetHero(id);
    auto& kind = hero.HeroData();
    int32_t required = AwakenSkillStarRequirement(slot);
    if (metagame.HeroEngine->GetHeroMaxStars(kind.Id) < required) return AwakenStatus::Unavailable;
    if (kind.AwakenSkillPool(slot).empty()) return AwakenStatus::None;
    if (kind.AwakenSkillPool(slot) == comingSoon) return AwakenStatus::ComingSoon;
    if (kind.Stars < required) return AwakenStatus::Locked;
    return hero.GetAwakenSkillState(slot) ? AwakenStatus::Awakened : AwakenStatus::Empty;
}

std::string AwakenEngine::GetHeroAwakenSkillPool(const HeroId& hero, int32_t slot) const {
    auto& pool = metagame.HeroEngine->GetHero(hero).HeroData().AwakenSkillPool(slot);
    return pool == comingSoon ? "" : pool;
}

const std::vector<AwakenSkillDataId>* AwakenEngine::GetAwakenSkillPool(const std::string& pool) const {
    // The pointer leads into the config, so a caller must copy the list before changing it, as
    // Candidates does.
    if (auto* skills = conf.awakenSkillPools.Find(pool)) return skills;
    for (auto& [name, skills] : conf.awakenSkillPools) EngineLog.Error("{0}", name);
    EngineLog.Error("Failed to get AwakenSkillPool with id {0}! Listed available pools above...", pool);
    return nullptr;
}

std::string AwakenEngine::GetAwakenSkillPoolName(const std::string& pool) {
    return GetLocalization(Format("awakenskillpool.{0}.name", pool));
}
std::string AwakenEngine::GetAwakenSkillPoolDescription(const std::string& pool) {
    return GetLocalization(Format("awakenskillpool.{0}.desc", pool));
}

std::optional<AwakenEngine::AwakenSkill> AwakenEngine::TryGetHeroAwakenPreviousSkill(const HeroId& id, int32_t slot) const {
    if (id.IsEmpty() || slot < 0) return std::nullopt;
    auto& state = metagame.HeroEngine->GetHero(id).AwakenState;
    if (!state || !state->Previous || state->PreviousSlot != slot) return std::nullopt;
    return AwakenSkill{AwakenSkillDataId(state->Previous->Id.Get()), AwakenRank(state->Previous->Rank)};
}

int32_t AwakenEngine::CountAwakenSkills(const AwakenSkillDataId& skill, AwakenRank rank) const {
    int32_t count = 0;
    for (auto& id : player.HeroCollection().CollectedHeroes())
        for (int32_t slot = 0; slot < Hero::AwakenSlots; slot++) {
            auto& hero = metagame.HeroEngine->GetHero(id);
            // The state is asked first, so an empty slot never counts, whatever id and rank it
            // reports. Each match adds 1, so a hero with the skill in two slots counts twice.
            count += hero.GetAwakenSkillState(slot) && hero.GetAwakenSkillId(slot) == skill && hero.GetAwakenSkillRank(slot) == rank;
        }
    return count;
}

// --- who may be given up for a skill: the hero's own kind, or materials, of which there is one for each slot ---

using MaterialList = std::vector<HeroDataId> Globals::*;

static std::optional<HeroDataId> MaterialFor(const QorConfig& conf, MaterialList list, int32_t stars) {
    auto& materials = (*conf.globals).*list;
    // Entries line up with slots: 4, 5 and 6 stars give 1, 2 and 3, any other number gives 0. This
    // mirrors AwakenSkillStarRequirement, where slot 2 asks for 5 stars and so comes back to entry
    // 2.
    size_t index = stars >= 4 && stars <= 6 ? size_t(stars - 3) : 0;
    // A list that is too short and an unset entry both mean that the slot has no such material.
    return index < materials.size() && !materials[index].IsEmpty() ? std::optional(materials[index]) : std::nullopt;
}

std::optional<HeroDataId> AwakenEngine::TryGetAwakenMaterialId(int32_t stars) const {
    return MaterialFor(conf, &Globals::AwakenMaterialIds, stars);
}
std::optional<HeroDataId> AwakenEngine::TryGetAwakenConvertId(int32_t stars) const {
    return MaterialFor(conf, &Globals::AwakenConvertIds, stars);
}
std::optional<HeroDataId> AwakenEngine::TryGetAwakenReinforceId(int32_t stars) const {
    return MaterialFor(conf, &Globals::AwakenReinforceIds, stars);
}
std::optional<HeroDataId> AwakenEngine::TryGetAwakenReinforceId(int32_t stars, AwakenRank rank) const {
    if (rank == AwakenRank::Bronze) return std::nullopt;
    return MaterialFor(conf, rank == AwakenRank::Silver ? &Globals::AwakenReinforceSilverIds : &Globals::AwakenReinforceGoldIds, stars);
}

std::optional<HeroDataId> AwakenEngine::TryGetAwakenSelfSacrificeId(const HeroDataId& kind, int32_t stars) const {
    // Wants exactly this many stars, not at least: a hero that has since reached 6 stars still
    // needs the 4-star form of its kind for slot 1.
    for (auto& form : metagame.HeroEngine->GetHeroAllForms(kind, false))
        if (conf.heroes.At(form).Stars == stars) return form;
    return std::nullopt;
}

AwakenSacrificeType AwakenEngine::GetAwakenSacrificeType(const HeroDataId& target, int32_t slot, const HeroDataId& sacrifice,
                                                         bool allowInvalidRarity) const {
    // The order matters: the first list that accepts the sacrifice names its type, so a kind that
    // stands in several lists counts for the earliest.
    static constexpr std::pair<MaterialList, AwakenSacrificeType> uses[] = {
        {&Globals::AwakenMaterialIds, AwakenSacrificeType::Normal},
        {&Globals::AwakenConvertIds, AwakenSacrificeType::Convert},
        {&Globals::AwakenReinforceIds, AwakenSacrificeType::Reinforce},
        {&Globals::AwakenReinforceSilverIds, AwakenSacrificeType::ReinforceSilver},
        {&Globals::AwakenReinforceGoldIds, AwakenSacrificeType::ReinforceGold},
    };
    // Without this an empty id could match an unset entry of a list when wrong rarities are
    // allowed.
    if (sacrifice.IsEmpty()) return AwakenSacrificeType::Invalid;
    int32_t stars = AwakenSkillStarRequirement(slot);
    auto forms = metagame.HeroEngine->GetHeroAllForms(target, false);
    bool isOwnKind = std::ranges::find(forms, sacrifice) != forms.end();
    for (auto& [list, type] : uses) {
        bool isNormal = type == AwakenSacrificeType::Normal;
        if (MaterialFor(conf, list, stars) == sacrifice || (isNormal && TryGetAwakenSelfSacrificeId(target, stars) == sacrifice))
            return type;
        auto& materials = (*conf.globals).*list;
        // Of the right sort, but with the wrong stars: for slot 1 a material meant for 5 stars is
        // in the list without being the entry for 4. It is told apart as InvalidRarity only if the
        // caller asked for that.
        bool isOfUse = std::ranges::find(materials, sacrifice) != materials.end() || (isNormal && isOwnKind);
        if (allowInvalidRarity && isOfUse) return AwakenSacrificeType::InvalidRarity;
    }
    return AwakenSacrificeType::Invalid;
}

// Judges by kind, slot and rank alone. Ownership, gold, favourites and parties are left to
// WhyNotAwaken, so a yes here doesn't mean that the awakening will go through.
bool AwakenEngine::IsHeroValidAwakenSacrifice(const HeroId& target, int32_t slot, const HeroId& sacrifice, AwakenAllowances invalid) const {
    auto& heroes = *metagame.HeroEngine;
    auto rank = heroes.GetHero(target).GetAwakenSkillRank(slot);
    auto type = GetAwakenSacrificeType(heroes.GetHero(target).HeroDataId, slot, heroes.GetHero(sacrifice).HeroDataId, invalid.Rarity);
    if (type == AwakenSacrificeType::Invalid) return false;
    if (type == AwakenSacrificeType::InvalidRarity) return invalid.Rarity;
    // A normal sacrifice draws both skill and rank anew, so the present rank doesn't matter.
    if (type == AwakenSacrificeType::Normal) return true;
    // Converting and reinforcing work on a skill that is already there. Without one the Status
    // allowance alone decides, and the rank isn't looked at.
    if (HeroAwakenStatus(target, slot) != AwakenStatus::Awakened) return invalid.Status;
    // Convert keeps the rank, so it is never too high; Reinforce and ReinforceGold have nothing
    // left to raise at Gold.
    bool tooHigh = type == AwakenSacrificeType::ReinforceSilver ? rank == AwakenRank::Silver
                                                                : type != AwakenSacrificeType::Convert && rank == AwakenRank::Gold;
    return !tooHigh || invalid.Rank;
}

// Suggests a kind to offer, of which the player may own none: with nothing at hand it still names
// one to show, or an empty id if the config has none. Check AwakenMaterialsOwned before relying on
// it.
std::pair<HeroDataId, AwakenSacrificeType> AwakenEngine::FirstValidAwakenSacrificeType(const HeroId& target, int32_t slot) const {
    if (target.IsEmpty() || slot < 0) return {HeroDataId(), AwakenSacrificeType::Invalid};
    auto& hero = metagame.HeroEngine->GetHero(target);
    int32_t stars = AwakenSkillStarRequirement(slot);
    auto isOwned = [&](const std::optional<HeroDataId>& kind) { return kind && AwakenMaterialsOwned(target, *kind) > 0; };

    auto material = TryGetAwakenMaterialId(stars), self = TryGetAwakenSelfSacrificeId(hero.HeroDataId, stars);
    if (isOwned(material)) return {*material, AwakenSacrificeType::Normal};
    if (isOwned(self)) return {*self, AwakenSacrificeType::Normal};
    // An empty slot takes only a normal sacrifice, so the search ends here even if reinforcing or
    // converting heroes are owned.
    if (!hero.GetAwakenSkillState(slot)) return {material.value_or(HeroDataId()), AwakenSacrificeType::Normal};
    const std::pair<std::optional<HeroDataId>, AwakenSacrificeType> others[] = {
        {TryGetAwakenReinforceId(stars), AwakenSacrificeType::Reinforce},
        {TryGetAwakenReinforceId(stars, AwakenRank::Gold), AwakenSacrificeType::ReinforceGold},
        {TryGetAwakenReinforceId(stars, AwakenRank::Silver), AwakenSacrificeType::ReinforceSilver},
        {TryGetAwakenConvertId(stars), AwakenSacrificeType::Convert},
    };
    for (auto& [kind, type] : others)
        if (isOwned(kind)) return {*kind, type};
    return {self ? *self : material.value_or(HeroDataId()), AwakenSacrificeType::Normal};
}

int32_t AwakenEngine::AwakenMaterialsOwned(const HeroId& hero, const HeroDataId& material) const {
    auto others = player.HeroCollection().GetCollectedHeroes(material);
    // The hero may be of the wanted kind itself but can't be its own sacrifice: with three of the
    // kind, the hero among them, the answer is 2.
    return int32_t(std::ranges::count_if(others, [&](auto& other) { return other != hero; }));
}

// Gives 1 or 0, however many materials are owned, so the sum in the other overload is a number of
// slots. A skill at Gold gives 0, although a normal sacrifice could still redraw it.
int32_t AwakenEngine::GetHeroAvailableAwakenSkillCount(const HeroId& hero, int32_t slot) const {
    auto status = HeroAwakenStatus(hero, slot);
    bool canRise = status == AwakenStatus::Awakened && metagame.HeroEngine->GetHero(hero).GetAwakenSkillRank(slot) < AwakenRank::Gold;
    return (status == AwakenStatus::Empty || canRise) && AwakenMaterialsOwned(hero, FirstValidAwakenSacrificeType(hero, slot).first) > 0;
}

int32_t AwakenEngine::GetHeroAvailableAwakenSkillCount(const HeroId& hero) const {
    int32_t count = 0;
    for (int32_t slot = 0; !hero.IsEmpty() && slot < Hero::AwakenSlots; slot++) count += GetHeroAvailableAwakenSkillCount(hero, slot);
    return count;
}

// --- awakening ---

std::vector<AwakenSkillDataId> AwakenEngine::Candidates(const Hero& hero, int32_t slot) const {
    auto* pool = GetAwakenSkillPool(hero.HeroData().AwakenSkillPool(slot));
    if (!pool) return {};
    // A copy, because the erase below must not touch the config's own pool. With the current skill
    // gone a redraw can't give it again, and a pool of just that skill leaves nothing.
    auto skills = *pool;
    std::erase(skills, hero.GetAwakenSkillId(slot));
    return skills;
}

std::string_view AwakenEngine::WhyNotAwaken(const Hero& hero, int32_t slot, const HeroId& sacrifice) const {
    if (player.Gold() < GetAwakenGoldCost(slot)) return "NotEnoughGold";
    if (sacrifice.IsEmpty()) return "Awaken.NoSacrifice";
    if (!player.HeroCollection().HasHero(sacrifice)) return "Awaken.SacrificeNotOwned";
    // Ownership is checked before this lookup, since GetHero throws for an unknown id and also
    // knows heroes that aren't the player's.
    auto& offered = metagame.HeroEngine->GetHero(sacrifice);
    auto& parties = *metagame.PartyEngine;
    if (sacrifice == hero.Id || offered.IsFavorite || IsInAnyParty(metagame, sacrifice) || parties.IsInLockedParty(sacrifice) ||
        parties.IsReviving(sacrifice))
        return "Awaken.InvalidSacrifice";

    bool isEmpty = !hero.GetAwakenSkillState(slot);
    auto rank = hero.GetAwakenSkillRank(slot);
    switch (auto type = GetAwakenSacrificeType(hero.HeroDataId, slot, offered.HeroDataId)) {
    case AwakenSacrificeType::Convert:
        if (isEmpty) return "Awaken.Convert.Empty";
        [[fallthrough]];
    case AwakenSacrificeType::Normal:
        // Nothing is left to draw when the pool is unknown or holds only the current skill.
        // Refusing here keeps ApplySacrifice from picking out of an empty list.
        return Candidates(hero, slot).empty() ? "Awaken.InvalidSacrifice" : "";
    case AwakenSacrificeType::ReinforceSilver:
    case AwakenSacrificeType::ReinforceGold:
    case AwakenSacrificeType::Reinforce:
        if (isEmpty) return "Awaken.Reinforce.Empty";
        // A rank equal to what the material gives is refused too: silver material needs a skill
        // below Silver, the other two need one below Gold.
        return rank < (type == AwakenSacrificeType::ReinforceSilver ? AwakenRank::Silver : AwakenRank::Gold)
                   ? ""
                   : "Awaken.Reinforce.TooHighRank";
    default:
        return "Awaken.InvalidSacrifice";
    }
}

// Slots count from 0, the fields from 1. This returns the field itself, so writing through it
// changes the state. Any index but 0 and 1 gives Slot3, so the slot must have been checked before.
static std::shared_ptr<Pb::Game::AwakenSkillState>& SkillIn(Pb::Game::AwakenState& state, int32_t slot) {
    return slot == 0 ? state.Slot1 : slot == 1 ? state.Slot2 : state.Slot3;
}

// A new or converted skill replaces one that can be had back until the next change. Reinforcing ends that.
void AwakenEngine::ApplySacrifice(Hero& hero, int32_t slot, AwakenSacrificeType type, const QorNoise& noise) {
    auto skill = hero.GetAwakenSkillId(slot);
    auto rank = hero.GetAwakenSkillRank(slot);
    bool isNewSkill = type == AwakenSacrificeType::Normal || type == AwakenSacrificeType::Convert;
    // Has to be drawn before the slot is overwritten below, because Candidates leaves out the
    // skill that it holds now. Convert changes only this and keeps the rank.
    if (isNewSkill) skill = noise.PickOne(Candidates(hero, slot));
    if (type == AwakenSacrificeType::Normal) {
        auto& chances = conf.globals->AwakenRankChances;
        // The chances are weights and needn't add up to 100: with 6, 3 and 1 the total is 10. The
        // bucket's index becomes the rank, so the list must follow the order of AwakenRank. A
        // redraw may end below the old rank.
        rank = AwakenRank(noise.GetBucket(std::accumulate(chances.begin(), chances.end(), 0), chances));
    }
    // WhyNotAwaken has already refused a skill at Gold, so this step can't go past it.
    if (type == AwakenSacrificeType::Reinforce) rank = AwakenRank(int32_t(rank) + 1);
    if (type == AwakenSacrificeType::ReinforceSilver) rank = AwakenRank::Silver;
    if (type == AwakenSacrificeType::ReinforceGold) rank = AwakenRank::Gold;

    if (!hero.AwakenState) hero.AwakenState = std::make_shared<Pb::Game::AwakenState>();
    // A new object and not a change in place: the old one may live on as Previous and has to keep
    // its id and rank.
    auto awakened = std::make_shared<Pb::Game::AwakenSkillState>();
    awakened->Id = skill.StringValue();
    awakened->Rank = Pb::Game::AwakenSkillState::AwakenRank(rank);
    auto replaced = std::exchange(SkillIn(*hero.AwakenState, slot), std::move(awakened));
    // If the slot was empty, replaced is null and there is nothing to go back to. There is one
    // Previous for the hero, not one for each slot: after a change in slot 0 and then in slot 1,
    // the old skill of slot 0 is out of reach.
    hero.AwakenState->Previous = isNewSkill ? std::move(replaced) : nullptr;
    hero.AwakenState->PreviousSlot = isNewSkill ? slot : -1;
}

bool AwakenEngine::TryAwakenHeroSkill(const HeroId& id, int32_t slot, const HeroId& sacrifice, int32_t trackingInstance,
                                      std::function<void(bool)> callback) {
    auto& hero = metagame.HeroEngine->GetHero(id);
    auto status = HeroAwakenStatus(id, slot);
    bool isOpen = status == AwakenStatus::Empty || status == AwakenStatus::Awakened;
    // A slot that isn't open fails without a notification, while a reason from WhyNotAwaken is
    // shown. Either way the callback hears false before the method returns.
    auto refusal = isOpen ? WhyNotAwaken(hero, slot, sacrifice) : "";
    if (!refusal.empty()) Refuse(refusal);
    if (!isOpen || !refusal.empty()) {
        if (callback) callback(false);
        return false;
    }

    auto scope = callbacks.UseTrackingInstance(TrackingInstance::awaken_hero_skill, trackingInstance);
    // Has to be taken before the gold, the sacrifice and the skill change, because SendChange gets
    // it as the state from before.
    auto before = player.StateBefore();
    callbacks.Metrics().TrackActivity("awaken", std::to_string(slot + 1));
    Econ econ{TrackingSource::card_menu, "card_awaken", hero.HeroDataId.StringValue(), TargetCategory::card};
    auto type = GetAwakenSacrificeType(hero.HeroDataId, slot, metagame.HeroEngine->GetHero(sacrifice).HeroDataId);
    player.TryConsumeGold(GetAwakenGoldCost(slot), econ);
    player.HeroCollection().RemoveHero(sacrifice, econ);
    // The draw is keyed by hero, slot and sacrifice, the same three values that the request names.
    // The drawn skill and rank aren't sent.
    ApplySacrifice(hero, slot, type, metagame.NewPlayerNoise()[id]["awaken"][slot][sacrifice]);

    Pb::Messages::C2S_AwakenHeroSkill request;
    request.HeroId = id.StringValue();
    request.Slot = slot;
    request.SacrificeId = sacrifice.StringValue();
    SendChange(std::move(before), std::move(request));
    metagame.PendingServer.AwakenHeroAction = std::move(callback);
    return true;
}

Routine AwakenEngine::AwakenHeroResponse(const Engine::AwakenHeroResponse&) {
    TellWaiting(metagame.PendingServer.AwakenHeroAction, true);
    co_return;
}

// --- keeping the new skill, or taking the old one back ---

bool AwakenEngine::TryRevertAwakenHeroSkill(const HeroId& id, int32_t trackingInstance) {
    auto& state = metagame.HeroEngine->GetHero(id).AwakenState;
    // There is nothing to take back after a first skill in an empty slot, after reinforcing, or
    // after an earlier revert. The call then fails without a notification.
    if (!state || !state->Previous || state->PreviousSlot < 0) return false;
    auto scope = callbacks.UseTrackingInstance(TrackingInstance::revert_awaken_hero_skill, trackingInstance);
    auto before = player.StateBefore();
    callbacks.Metrics().TrackActivity("awaken_reject", std::to_string(state->PreviousSlot + 1));
    SkillIn(*state, state->PreviousSlot) = std::exchange(state->Previous, nullptr);
    // Reset only now, since the metric and the line above still needed the slot.
    state->PreviousSlot = -1;
    Pb::Messages::C2S_AwakenHeroSkillRevert request;
    request.HeroId = id.StringValue();
    SendChange(std::move(before), std::move(request));
    return true;
}

// Only reported: the old skill can still be taken back.
bool AwakenEngine::TryAcceptAwakenHeroSkill(const HeroId& id, int32_t slot, int32_t trackingInstance) {
    auto& hero = metagame.HeroEngine->GetHero(id);
    if (!hero.AwakenState) return false;
    auto scope = callbacks.UseTrackingInstance(TrackingInstance::accept_awaken_hero_skill, trackingInstance);
    auto& metrics = callbacks.Metrics();
    metrics.TrackActivity("awaken_accept", std::to_string(slot + 1));
    Econ econ{TrackingSource::card_menu, "card_awaken", hero.HeroDataId.StringValue(), TargetCategory::card};
    if (hero.GetAwakenSkillState(slot)) {
        AwakenSkill accepted{hero.GetAwakenSkillId(slot), hero.GetAwakenSkillRank(slot)};
        // The new skill is already in its slot, so this count includes it. For the replaced one
        // below, the count is what remains without it.
        metrics.TrackEconSource(Currency::AwakenSkills(accepted.Id, accepted.Rank), 1, CountAwakenSkills(accepted.Id, accepted.Rank), econ);
    }
    if (auto replaced = TryGetHeroAwakenPreviousSkill(id, slot))
        metrics.TrackEconSink(Currency::AwakenSkills(replaced->Id, replaced->Rank), 1, CountAwakenSkills(replaced->Id, replaced->Rank),
                              econ);
    return true;
}

}
