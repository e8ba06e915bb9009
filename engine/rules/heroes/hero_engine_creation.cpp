#include "core/log.h"
#include "engine/foundation/noise.h"
#include "engine/player/hero.h"
#include "engine/player/player.h"
#include "engine/rules/heroes/hero_engine.h"

// New heroes. The player's own are numbered, and their noise is that of the player and the number, so the server makes the same.
namespace Qor::Engine {

HeroId HeroEngine::CreateHero(const HeroDataId& kind, int32_t level) {
    auto id = Hero::CreateId(player.IncrementAndGetRunningHeroId());
    if (HasHero(id)) {
        EngineLog.Error("Trying to reward a new hero, but hero id was already used {0}", id);
        return HeroId();
    }
    Add(Hero::CreatePlayerHero(conf, id, kind, level, Hero::CreateNoise(player.Id(), id)));
    return id;
}

HeroId HeroEngine::CreateRewardHero(const HeroDataId& kind, int32_t level) {
    auto id = Hero::CreateId(player.IncrementAndGetRunningHeroId());
    Add(Hero::CreateRewardHero(conf, id, kind, level, Hero::CreateNoise(player.Id(), id)));
    return id;
}

HeroId HeroEngine::RewardHero(const HeroDataId& kind, int32_t level, HeroSource source, const Econ& econ) {
    auto id = CreateHero(kind, level);
    if (!id.IsEmpty()) player.CollectHero(GetHero(id), source, econ);
    return id;
}

// A hero from a chest was numbered when the chest was filled, and keeps its id.
HeroId HeroEngine::ClaimRewardedHero(const HeroId& reward, HeroSource source, const Econ& econ) {
    auto& rewarded = GetHero(reward);
    if (!rewarded.IsReward) {
        EngineLog.Error("Trying to create a hero based on reward, but source hero wasn't flagged as a reward {0}", reward);
        return HeroId();
    }
    auto id = source == HeroSource::Chest ? reward : Hero::CreateId(player.IncrementAndGetRunningHeroId());
    if (source != HeroSource::Chest && HasHero(id)) {
        EngineLog.Error("Trying to create player hero based on reward hero, but a hero was already created with given running id {0}", id);
        return HeroId();
    }
    player.CollectHero(Add(Hero::CreatePlayerHero(conf, id, rewarded)), source, econ);
    return id;
}

}
