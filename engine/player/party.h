#pragma once

#include "engine/foundation/ids.h"
#include "engine/fwd.h"

#include <cstdint>
#include <limits>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace Qor::Engine {

// Hero slots, of which the first one leads; an empty id is a free slot. Copies share their slots: party editing works on a
// copy and shows in the original. Health, leader skill and lock belong to each copy.
class Party {
public:
    static constexpr int32_t NotMeasured = std::numeric_limits<int32_t>::max();

    Party(Metagame& metagame, std::vector<HeroId> heroes);
    Party EditCopy() const;                                                 // the same slots, with health and lock as in a new party
    Party DetachedCopy() const;                                             // slots of its own

    int32_t Health = NotMeasured;                                           // what is left of it in the maze
    int32_t MaxHealth = 0;
    bool Locked = false;
    SkillDataId LeaderSkill;

    const std::vector<HeroId>& Heroes() const { return *heroes; }
    auto begin() const { return heroes->begin(); }
    auto end() const { return heroes->end(); }
    HeroId Leader() const;
    void Set(std::vector<HeroId> heroes);
    void Set(int32_t index, const HeroId& hero);
    void Remove(int32_t index);
    void Remove(const HeroId& hero);
    bool Contains(const HeroId& hero) const;
    int32_t IndexOf(const HeroId& hero) const;                              // -1 when it is not there
    bool IsEmpty() const;
    int32_t Cost() const;
    std::optional<int32_t> TryGetFreeSlot() const;
    bool HeroCostFits(const HeroId& hero) const;
    struct ForcedLeader {
        HeroId Leader;
        int32_t PreviousIndex;
    };
    std::optional<ForcedLeader> ForcePartyLeader();                         // moves a hero into an empty first slot
    void RefreshLeaderSkill();
    std::string ToString() const;
private:
    std::span<const HeroId> CountedSlots() const;
    bool IsTaken(const HeroId& hero) const;

    Metagame* metagame;
    std::shared_ptr<std::vector<HeroId>> heroes;
};

}
