#pragma once

#include "core/routine.h"
#include "engine/foundation/noise.h"
#include "engine/game/rule_engine.h"

namespace Qor::Engine {

// Summoning heroes: drawn at once from the player's noise, shown when the server has answered.
class SummonEngine : public RuleEngine {
public:
    explicit SummonEngine(Engine::Metagame& metagame);

    void SetHighlightedRareSummons(const std::vector<std::shared_ptr<Pb::Game::HighlightedRareSummon>>& summons);
    const HighlightedSummonData* CheckActiveHighlightedRareSummon();        // null when none is running
    Routine ProcessAction(const SummonAction& action);
    Routine SummonResponse(const Engine::SummonResponse& action);
    static SummonDataId GetSummonIdFromElement(Elements element);
    int32_t GetSummonCost(SummonType type, int32_t amount = 1) const;

    // A hero of one element for points of a shop, whose price has been taken; false, and nothing taken or given, without a summon
    // of that element. Ask CanSummonElement before taking the price.
    bool CanSummonElement(Elements element) const;
    bool OnSummonHeroSuccessGuildShopElement(std::optional<std::string> stateBefore, Elements element, const Econ& econ);
    bool OnSummonHeroSuccessPvPShopElement(std::optional<std::string> stateBefore, Elements element, const Econ& econ);
    void SelectRandomSummonHighlightId(int64_t time);
private:
    RandomState random;
};

}
