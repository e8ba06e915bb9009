#pragma once

#include "engine/foundation/enums.h"
#include "engine/foundation/ids.h"
#include "engine/fwd.h"
#include "engine/game/metrics.h"

#include <memory>
#include <vector>

namespace Qor::Engine {

// The heroes that the player owns, by id and in the order in which they came. The heroes themselves stand in the hero engine's
// table, where a sold one stays. How many there may be is the business of the rules that add them.
class HeroCollection {
public:
    HeroCollection(QorGame& game, Player& player, Pb::Game::HeroCollectionState& state);

    std::vector<HeroId> CollectedHeroes() const { return collectedHeroes; } // a copy: heroes may come and go while it is walked
    void SetCollectedHeroes(std::vector<HeroId> heroes);
    int32_t CollectedHeroCount() const { return int32_t(collectedHeroes.size()); }
    std::vector<HeroId> GetCollectedHeroes(const HeroDataId& kind) const;
    int32_t GetCollectedHeroCount(const HeroDataId& kind) const;
    bool HasHero(const HeroId& hero) const;
    bool HasHero(const HeroDataId& kind) const { return GetCollectedHeroCount(kind) > 0; }
    int64_t UpdateTimeStamp() const { return timeStamp; }                   // when the list last changed

    int32_t CollectionLimit() const { return collectionLimit; }
    int32_t GetCollectionLimitIncrease() const;                             // what one purchase adds
    void RefreshCollectionLimit();
    void IncreaseCollectionLimit(int32_t purchases);
    void ResetCollectionLimit();

    bool CollectHero(const HeroId& hero, HeroSource source);
    void RemoveHero(const HeroId& hero, const Econ& econ);

    void Serialize();                                                       // into the player's record
    void LoadDefaultHeroes();                                               // those that come with the first one
private:
    bool IsOfKind(const HeroId& hero, const HeroDataId& kind) const;
    void LoadCollectedHeroes();
    void Replace(std::vector<HeroId> heroes);
    void AnnounceChange() const;

    QorGame& game;
    Player& player;
    Pb::Game::HeroCollectionState& state;
    std::vector<HeroId> collectedHeroes;
    std::vector<std::shared_ptr<Pb::Game::HeroesMapEntry>> unknownHeroes;   // kept for a game that knows their kind
    int64_t timeStamp = 0;
    int32_t collectionLimit = 0;
};

}
