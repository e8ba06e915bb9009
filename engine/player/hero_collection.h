#pragma once

#include "engine/foundation/ids.h"
#include "engine/foundation/metrics.h"
#include "engine/foundation/unit_flags.h"
#include "engine/fwd.h"

#include <unordered_map>
#include <vector>

namespace Qor::Engine {

// The heroes that the player owns, by id and in the order in which they came. The heroes themselves stand in the hero engine's
// table, where a sold one stays.
class HeroCollection {
public:
    HeroCollection(QorGame& game, Player& player, Pb::Game::HeroCollectionState& state);

    const std::vector<HeroId>& CollectedHeroes() const { return collectedHeroes; }
    void SetCollectedHeroes(std::vector<HeroId> heroes);
    int32_t CollectedHeroCount() const { return int32_t(collectedHeroes.size()); }
    std::vector<HeroId> GetCollectedHeroes(const HeroDataId& kind) const;
    int32_t GetCollectedHeroCount(const HeroDataId& kind) const;
    bool HasHero(const HeroId& hero) const;
    bool HasHero(const HeroDataId& kind) const;
    int64_t UpdateTimeStamp() const { return timeStamp; }                   // when the list last changed

    int32_t CollectionLimit() const { return collectionLimit; }             // kept by the rules that add heroes, not here
    void SetCollectionLimit(int32_t limit) { collectionLimit = limit; }
    int32_t GetCollectionLimitIncrease() const;
    void RefreshCollectionLimit();
    void IncreaseCollectionLimit(int32_t amount);
    void ResetCollectionLimit();

    bool CollectHero(const HeroId& hero, HeroSource source);
    void RemoveHero(const HeroId& hero, const Econ& econ);

    void Serialize();
    void LoadCollectedHeroes();
    void LoadDefaultHeroes();
private:
    QorGame& game;
    Player& player;
    Pb::Game::HeroCollectionState& state;
    std::vector<HeroId> collectedHeroes;
    int64_t timeStamp = 0;
    mutable std::unordered_map<HeroDataId, int32_t> collectedHeroCountCache;
    int32_t collectionLimit = 0;
};

}
