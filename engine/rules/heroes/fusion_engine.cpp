/*
 * Feeds heroes to another for experience, sells heroes for gold and raises skill levels with
 * scrolls. The three share one pattern: check, take the player's state, change player and heroes,
 * then send a request together with that earlier state; a refused action sends nothing. CanFuse
 * joins the separate checks on target and sacrifices into one Judgement, which TryFusion acts on.
 * Heroes are looked up in HeroEngine but owned through the player's collection, so a hero removed
 * from the collection can still be read.
 */
#include "engine/rules/heroes/fusion_engine.h"

#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/event_data.h"
#include "engine/config/globals.h"
#include "engine/config/hero_data.h"
#include "engine/foundation/str.h"
#include "engine/game/metagame.h"
#include "engine/messages/game_events.h"
#include "engine/player/hero.h"
#include "engine/player/hero_collection.h"
#include "engine/player/player.h"
#include "engine/rules/events/achievement_engine.h"
#include "engine/rules/events/config_event_engine.h"
#include "engine/rules/guild/guild_fuse_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/heroes/party_engine.h"
#include "engine/rules/heroes/sacrifices.h"
#include "protocol/messages.h"

#include <algorithm>
#include <array>

namespace Qor::Engine {

static std::vector<std::string> Texts(const std::vector<HeroId>& heroes) {
    std::vector<std::string> texts;
    for (auto& hero : heroes) texts.push_back(hero.StringValue());
    return texts;
}

// --- selling ---

bool FusionEngine::CanSellHero(const HeroId& hero) const {
    // Ownership is tested first because GetHero throws for an id it doesn't know.
    auto& parties = *metagame.PartyEngine;
    return player.HeroCollection().HasHero(hero) && !IsInAnyParty(metagame, hero) && !parties.IsInLockedParty(hero) &&
           !metagame.HeroEngine->GetHero(hero).IsFavorite && metagame.GuildFuseEngine->GuildFuseRequestHeroId() != hero &&
           !parties.IsReviving(hero);
}

// Heroes that can't be sold and repeated ids are dropped quietly, and the rest are sold. An empty
// result means that nothing was sold; the event is posted in either case.
std::optional<int32_t> FusionEngine::TrySellHeroes(const std::vector<HeroId>& heroes) {
    std::vector<HeroId> sellable;
    for (auto& hero : heroes)
        if (CanSellHero(hero) && std::ranges::find(sellable, hero) == sellable.end()) sellable.push_back(hero);

    std::optional<int32_t> gold;
    if (heroes.empty()) {
        EngineLog.Debug("No heroes selected to sell!");
    } else if (sellable.empty()) {
        EngineLog.Debug("Couldn't sell any of the selected heroes!");
    } else if (player.HeroCollection().CollectedHeroCount() - int32_t(sellable.size()) < 2) {
        // Two heroes have to remain, or the whole sale is refused rather than cut short: of 10
        // collected, 8 can go, but 9 would leave only 1.
        EngineLog.Debug("Can't sell all of the heroes!");
    } else {
        // One state and one request cover the whole sale, which is why SellHero itself sends
        // nothing.
        auto before = player.StateBefore();
        gold = 0;
        for (auto& hero : sellable) *gold += SellHero(hero);
        EngineLog.Debug("Successfully sold {0} out of {1} selected heroes for {2} gold!", sellable.size(), heroes.size(), *gold);
        Pb::Messages::C2S_SellHeroes request;
        request.HeroIds = Texts(sellable);
        request.GoldGained = *gold;
        SendChange(std::move(before), std::move(request));
    }
    auto result = std::make_shared<SellHeroesEvent>();
    result->Success = gold.has_value();
    Post(result);
    return gold;
}

// Neither checks nor sends: TrySellHeroes does both around it, and another caller has to do the
// same. The hero is still read after RemoveHero, which relies on HeroEngine keeping sold heroes.
int32_t FusionEngine::SellHero(const HeroId& id) {
    auto scope = callbacks.UseTrackingInstance(TrackingInstance::sell_hero);
    auto& hero = metagame.HeroEngine->GetHero(id);
    int32_t price = hero.SellPrice();
    Econ econ{TrackingSource::card_menu, "card_sell", hero.HeroDataId.StringValue(), TargetCategory::card};
    player.HeroCollection().RemoveHero(id, econ);
    player.GiveGold(price, econ);
    for (auto& family : {std::string("SellHero"), Format("SellHero-{0}-", hero.HeroDataId)})
        metagame.AchievementEngine->ProgressAllValid(family, 1, econ.Source, econ.Action);
    return price;
}

// --- skills ---

bool FusionEngine::UpgradeSkill(const HeroId& id, bool combo) {
    // One path serves both skills, with combo choosing the ability, the scroll and the level that
    // is raised. The event is posted for refusals too, with a reason and its id.
    auto& heroes = *metagame.HeroEngine;
    auto& hero = heroes.GetHero(id);
    auto result = std::make_shared<SkillUpgradeEvent>();
    result->HeroId = id;
    // A hero without a combo ability counts as being at its highest level, so it is turned away
    // here.
    if (combo ? heroes.GetHeroComboAbilityIsMaxLevel(id) : heroes.GetHeroAbilityIsMaxLevel(id)) {
        result->Reason = "Skill already at max level";
        result->ReasonId = "MaxSkillLevel";
    } else {
        auto scroll = combo ? ScrollType::Combo : heroes.GetHeroAbilityScrollType(id);
        // Read before the level goes up, since the scrolls are consumed afterwards and must be
        // those asked for at the old level.
        int32_t needed = combo ? hero.GetComboAbilityUpgradeScrollRequirement() : hero.GetAbilityUpgradeScrollRequirement();
        // Scrolls are counted by type and by the hero's elements; exactly the needed number is
        // enough.
        if (player.GetScrollCount(scroll, hero.Elements()) < needed) {
            Refuse("NotEnoughScrolls", {GetLocalization("scrolls." + Str::ToLowerInvariant(NameOf(scroll)))});
            result->Reason = Format("Not enough {0} scrolls to upgrade skill", scroll);
            result->ReasonId = "NotEnoughScrolls";
        } else {
            auto scope = callbacks.UseTrackingInstance(TrackingInstance::upgrade_skill);
            Econ econ{TrackingSource::card_menu, "upgrade_skill", hero.HeroDataId.StringValue(), TargetCategory::card};
            auto before = player.StateBefore();
            if (combo)
                hero.SetComboAbilityLevel(hero.ComboAbilityLevel() + 1);
            else
                hero.SetAbilityLevel(hero.AbilityLevel() + 1);
            player.ConsumeScroll(scroll, hero.Elements(), needed, econ);
            callbacks.Metrics().TrackActivity("character_progression", "");
            Pb::Messages::C2S_SkillUpgrade request;
            request.HeroId = id.StringValue();
            request.Combo = combo;
            SendChange(std::move(before), std::move(request));
            metagame.AchievementEngine->ProgressAllValid("SkillUpgrade", 1, econ.Source, econ.Action);
            result->Success = true;
        }
    }
    EngineLog.Debug("Upgraded skill");
    Post(result);
    return result->Success;
}

// --- whether heroes can be fused ---

static FusionEngine::Judgement No(std::string reason, std::string reasonId = "", std::shared_ptr<InfoEvent> notification = nullptr) {
    // A refusal without a notification reaches only the log, even when the caller asked for the
    // player to be told.
    return {false, std::move(reasonId), std::move(reason), std::move(notification)};
}

// The target's level counts again for each sacrifice: level 10 fed with levels 1 and 5 costs (11 +
// 15) * 100 = 2600. GetHero throws for unknown ids, so check the heroes first.
int32_t FusionEngine::GetFuseCost(const HeroId& target, const std::vector<HeroId>& sacrifices) const {
    int32_t cost = 0;
    for (auto& sacrifice : sacrifices)
        cost += (metagame.HeroEngine->GetHero(target).Level + metagame.HeroEngine->GetHero(sacrifice).Level) * 100;
    return cost;
}

// An empty Judgement means yes, as Allowed starts out true.
FusionEngine::Judgement FusionEngine::IsValidFuseTarget(const HeroId& target) const {
    if (!player.HeroCollection().HasHero(target)) return No("Need target hero for fusion!", "NotEnoughHeroes", Info("Fusion_NoTargetHero"));
    if (metagame.HeroEngine->GetHero(target).IsMaxLevel()) return No("Hero already at max level.", "MaxLevel", Info("Fusion_MaxLevel"));
    return {};
}

// The same six conditions as in CanSellHero, but with a text for each; the first that applies is
// returned.
FusionEngine::Judgement FusionEngine::IsValidFuseSacrifice(const HeroId& sacrifice) const {
    auto& parties = *metagame.PartyEngine;
    if (!player.HeroCollection().HasHero(sacrifice)) return No("One of the heroes used in fusion is null!");
    if (metagame.GuildFuseEngine->GuildFuseRequestHeroId() == sacrifice) return No("Already part of fuse request!");
    if (IsInAnyParty(metagame, sacrifice)) return No("Can't add party member for fusion!");
    if (metagame.HeroEngine->GetHero(sacrifice).IsFavorite) return No("Can't add favorite hero for fusion!");
    if (parties.IsInLockedParty(sacrifice)) return No("Can't add locked hero for fusion!");
    if (parties.IsReviving(sacrifice)) return No("Can't add reviving hero for fusion!");
    return {};
}

// The order matters: the price comes last because GetFuseCost needs heroes that are known to
// exist, and the first failure decides what the player reads.
FusionEngine::Judgement FusionEngine::CanFuse(const HeroId& target, const std::vector<HeroId>& sacrifices) const {
    if (auto judgement = IsValidFuseTarget(target); !judgement) return judgement;
    for (auto& sacrifice : sacrifices) {
        if (sacrifice == target) return No("Already added as target hero!");
        if (auto judgement = IsValidFuseSacrifice(sacrifice); !judgement) return judgement;
    }
    int32_t limit = conf.globals->MaxFusionSacrifices;
    if (int32_t(sacrifices.size()) > limit)
        return No("Maximum number of heroes selected for fusion!", "", Info("Fusion.MaxSacrifices", {limit}));
    // Compares the list with itself, which stays cheap because its length has just been limited.
    for (auto& sacrifice : sacrifices)
        if (std::ranges::count(sacrifices, sacrifice) > 1) return No("Already added for fusion!");
    // An empty list passes the loops above untouched, so it needs this test of its own.
    if (sacrifices.empty()) return No("Need at least one hero to fuse with!", "NotEnoughHeroes", Info("Fusion_NotEnoughHeroes"));
    // The player is told the difference: a cost of 2600 with 2000 held gives 600. A difference of
    // zero or less passes.
    int32_t missingGold = GetFuseCost(target, sacrifices) - player.Gold();
    if (missingGold > 0) return No("", "", Info("Fusion_NotEnoughGold", {missingGold}));
    return {};
}

bool FusionEngine::CanFuse(const HeroId& target, const std::vector<HeroId>& sacrifices, bool notifyWhyNot) const {
    // Without notifyWhyNot this is a silent test, fit for asking repeatedly.
    auto judgement = CanFuse(target, sacrifices);
    if (notifyWhyNot && judgement.Notification) Post(judgement.Notification);
    if (notifyWhyNot && !judgement) EngineLog.Debug("Can't fuse: {0} {1}", judgement.ReasonId, judgement.Reason);
    return judgement.Allowed;
}

// --- fusion ---

// Per cent for a multiplier of 1, 1.5 and 2.
static std::array<int32_t, 3> MultiplierChances(const ConfigEventData* frenzy) {
    // The usual chances when no event is active; otherwise the first three of the event, in the
    // same order.
    if (!frenzy) return {60, 30, 10};
    return {frenzy->FuseChances.at(0), frenzy->FuseChances.at(1), frenzy->FuseChances.at(2)};
}

// The draw depends on the player's noise, the target's id and a key such as "12.3400" for level 12
// with 3400 experience. Asking twice or changing the sacrifices therefore doesn't draw anew, and
// TryFusion must ask before it gives the experience.
float FusionEngine::GetRandomSuccessMultiplier(const HeroId& target) const {
    auto& hero = metagame.HeroEngine->GetHero(target);
    auto chances = MultiplierChances(metagame.ConfigEventEngine->GetActiveFusionFrenzyEvent());
    // Per cent become parts of 10000, the range of the draw: 60, 30 and 10 turn into 6000, 3000
    // and 1000.
    for (auto& chance : chances) chance *= 100;
    auto noise = metagame.NewPlayerNoise()[target][Format("{0}.{1}", hero.Level, hero.Experience)];
    switch (noise.GetBucket(10000, chances)) {
    case 1:
        return 1.5f;
    case 2:
        return 2;
    default:
        return 1;
    }
}

// One shared element is enough for half as much again. The fraction is dropped for each sacrifice:
// 101 becomes 151.5 and counts as 151.
static int32_t ExperienceFor(const Hero& target, const Hero& sacrifice) {
    float share = HasAny(target.Elements(), sacrifice.Elements()) ? 1.5f : 1;
    return int32_t(float(sacrifice.GetFusionExp()) * share);
}

// Single achievements for reaching a level.
static void ProgressLevelAchievements(AchievementEngine& achievements, int32_t level, int32_t previousLevel, const Econ& econ) {
    // Counts only targets crossed by this gain, so a milestone isn't repeated by later fusions.
    // Going from 38 to 61 passes 40 and 60 and progresses PowerPlay03 to PowerPlay06; starting at
    // 60 would no longer count for 60.
    static constexpr std::pair<const char*, int32_t> milestones[] = {
        {"PowerPlay01", 20}, {"PowerPlay02", 30}, {"PowerPlay03", 40}, {"PowerPlay04", 60}, {"PowerPlay05", 60},
        {"PowerPlay06", 60}, {"PowerPlay07", 80}, {"PowerPlay08", 80}, {"PowerPlay09", 80}, {"PowerPlay10", 100},
    };
    for (auto& [achievement, target] : milestones)
        if (level >= target && previousLevel < target) achievements.Progress(AchievementDataId(achievement), 1, econ.Source, econ.Action);
}

std::optional<HeroFuseData> FusionEngine::TryFusion(const HeroId& targetId, const std::vector<HeroId>& sacrifices) {
    // Tells the player why not, and returns before anything has changed.
    if (!CanFuse(targetId, sacrifices, true)) return std::nullopt;

    auto& target = metagame.HeroEngine->GetHero(targetId);
    auto& achievements = *metagame.AchievementEngine;
    auto before = player.StateBefore();
    auto scope = callbacks.UseTrackingInstance(TrackingInstance::fuse_heroes);
    Econ econ{TrackingSource::card_menu, "card_experience", target.HeroDataId.StringValue(), TargetCategory::card};
    // Paid before the experience is given, because the price depends on the target's present
    // level.
    if (!player.TryConsumeGold(GetFuseCost(targetId, sacrifices), econ)) return std::nullopt;

    HeroFuseData fused;
    fused.HeroId = targetId;
    fused.ConsumeHeroIds = sacrifices;
    // The starting experience and the multiplier both have to be read before GiveExp changes the
    // target.
    fused.InitialExperience = target.Experience;
    fused.SuccessMultiplier = GetRandomSuccessMultiplier(targetId);
    int32_t experience = 0, previousLevel = target.Level;
    for (auto& sacrifice : sacrifices) experience += ExperienceFor(target, metagame.HeroEngine->GetHero(sacrifice));
    // The multiplier applies to the sum, and the fraction is dropped once more: 151 + 100 = 251,
    // times 1.5, gives 376.
    fused.ExperienceGained = int32_t(float(experience) * fused.SuccessMultiplier);
    fused.LevelsGained = target.GiveExp(fused.ExperienceGained, target.GetMaxLevel());

    auto& kind = target.HeroData();
    Advancement progress{fused.ExperienceGained, target.Experience, fused.LevelsGained, target.Level};
    callbacks.Metrics().TrackProgressionCard(econ.Source, econ.Action, kind.Id, progress, targetId, 0, kind.Stars);
    callbacks.Metrics().TrackActivity("character_progression", "");
    // Progress is the number of levels, not one per fusion, so a small meal that gains no level
    // adds 0.
    achievements.ProgressAllValid("Upgrade", fused.LevelsGained, econ.Source, econ.Action);
    achievements.ProgressAllValid("Trainer", fused.LevelsGained, econ.Source, econ.Action);
    for (auto trait : GetFlags(kind.Traits))
        achievements.ProgressAllValid(Format("TrainerTrait{0}", trait), fused.LevelsGained, econ.Source, econ.Action);
    ProgressLevelAchievements(achievements, target.Level, previousLevel, econ);

    // CanFuse has ruled out repeated ids and the target itself, so each hero is counted and
    // removed once.
    for (auto& sacrifice : sacrifices) {
        auto& consumed = metagame.HeroEngine->GetHero(sacrifice).HeroData();
        EngineLog.Debug("sacrificehero {0}", sacrifice);
        achievements.ProgressAllValid("SacrificeHero", 1, econ.Source, econ.Action);
        achievements.ProgressAllValid(Format("SacrificeHero-{0}-", consumed.Id), 1, econ.Source, econ.Action);
        // Experience monsters count for two further families, the second by stars: one of 3 stars
        // progresses Sacrifice3Ghost.
        if (consumed.IsExpMonster) {
            achievements.ProgressAllValid("SacrificeExpMaterial", 1, econ.Source, econ.Action);
            achievements.ProgressAllValid(Format("Sacrifice{0}Ghost", consumed.Stars), 1, econ.Source, econ.Action);
        }
        player.HeroCollection().RemoveHero(sacrifice, econ);
    }

    Pb::Messages::C2S_HeroFusion request;
    request.HeroId = targetId.StringValue();
    request.SacrificeIds = Texts(sacrifices);
    // Asks for the same event that GetRandomSuccessMultiplier takes its chances from. The
    // request's own fields hold ids only, neither the multiplier nor the experience.
    if (auto* frenzy = metagame.ConfigEventEngine->GetActiveFusionFrenzyEvent()) request.ConfigEventId = frenzy->Id;
    SendChange(std::move(before), std::move(request));
    return fused;
}

}
