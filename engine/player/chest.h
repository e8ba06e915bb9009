#pragma once

#include "engine/foundation/clock.h"
#include "engine/foundation/enums.h"
#include "engine/foundation/ids.h"
#include "engine/fwd.h"

#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace Qor::Engine {

// A chest with its lock and, once it is opened, its content.
class Chest {
public:
    Chest(int32_t number, const Engine::ChestData& data);                   // empty, locked
    Chest(int32_t number, const Engine::ChestData& data, std::vector<int32_t> runeQualityChances, std::vector<RuneSetStat> runeSetStats,
          const IClock& clock);                                             // a new one
    Chest(int32_t number, const Engine::ChestData& data, SecondsTimer timer, Engine::ChestStatus status);      // restored

    const Engine::ChestData& ChestData;
    const int32_t IdNumber;
    ChestId Id() const { return ChestId::CreateFromInt(IdNumber); }
    std::optional<SecondsTimer> Timer;                                      // of a timer chest
    Engine::ChestStatus ChestStatus() const { return status; }
    void BeginUnlock();                                                     // the wait counts from here
    void Unlock() { status = Engine::ChestStatus::Unlocked; }
    std::string NameKey, Icon;
    std::vector<RuneSetStat> RuneSetStats;
    std::vector<int32_t> RuneQualityChances;

    // --- content ---
    int32_t Gold = 0, Honor = 0, Gems = 0, PvPPoints = 0, LootTickets = 0;
    int32_t HonorSummons = 0, RareSummons = 0;
    std::vector<ItemDataId> Items;
    std::vector<std::shared_ptr<Rune>> Runes;
    std::vector<std::pair<RuneShardType, int32_t>> RuneShards;
    std::vector<std::pair<ScrollType, Elements>> Scrolls;
    std::vector<std::pair<RuneEssence, int32_t>> Essences;
    std::vector<std::shared_ptr<const HeroPieceRewardData>> HeroPieces;
    std::vector<HeroId> Heroes;
    int32_t ContentCount() const;                                           // the cards that its opening shows
    std::string ToString(const Metagame& metagame) const;                   // all of it, for the log
private:
    Engine::ChestStatus status = Engine::ChestStatus::Locked;
};

}
