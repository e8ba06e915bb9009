#pragma once

#include "core/routine.h"
#include "engine/foundation/noise.h"
#include "engine/game/rule_engine.h"

namespace Qor::Engine {

// Summoning heroes: drawn at once from the player's noise, shown when the server has answered.
class SummonEngine : public RuleEngine {
public:
    explicit SummonEngine(Engine::Metagame& metagame);
    ~SummonEngine();

    void SetHighlightedRareSummons(const std::vector<std::shared_ptr<Pb::Game::HighlightedRareSummon>>& summons);
    const HighlightedSummonData* CheckActiveHighlightedRareSummon();        // null when none is running
    Routine ProcessAction(const SummonAction& action);
    Routine SummonResponse(const Engine::SummonResponse& action);
    bool AwaitsAnswer() const { return bool(eventWaitingForServer); }
    static SummonDataId GetSummonIdFromElement(Elements element);
    int32_t GetSummonCost(SummonType type, int32_t amount = 1) const;       // -1 when it has no price

    // A hero of one element for points of a shop, whose price has been taken; false, and nothing taken or given, without a summon
    // of that element. Ask CanSummonElement before taking the price.
    bool CanSummonElement(Elements element) const;
    bool OnSummonHeroSuccessGuildShopElement(std::optional<std::string> stateBefore, Elements element, const Econ& econ);
    bool OnSummonHeroSuccessPvPShopElement(std::optional<std::string> stateBefore, Elements element, const Econ& econ);
    void SelectRandomSummonHighlightId(int64_t time);
private:
    bool CanSummon(const SummonDataId& summon, int32_t amount) const;
    bool TryUseFreeSummons(SummonType type, int32_t amount, const Econ& econ);
    void OnSummonHeroSuccess(SummonType type, bool free, std::optional<std::string> stateBefore, int32_t amount, const Econ& econ);
    void OnSummonHeroFailed() const;
    template<class Request>
    bool SummonAndSend(std::optional<std::string> stateBefore, const SummonDataId& summon, int32_t amount, const Econ& econ,
                       Request request);

    // --- the draws (summon_engine_draws.cpp) ---
    struct Call;
    struct Highlight;
    bool SummonHeroes(const SummonDataId& summon, int32_t amount, const Econ& econ, int64_t time, bool isRareSummon);
    std::string SummonOne(Call& call, bool isBundleDraw);                   // what came of it, for the log
    Highlight DrawHighlight(const Call& call, const QorNoise& noise);
    HeroDataId GetRandomHighlightHero(const QorNoise& noise, const HeroDataId& firstForm, const std::vector<int32_t>& formChances) const;
    int32_t PoolWithKarma(const SummonData& summon, int32_t pool) const;    // or a better one that is due
    int32_t LevelOfRareSummon(int32_t stars, const QorNoise& noise) const;
    void GrantHero(Call& call, const HeroDataId& kind, const QorNoise& noise);
    void SelectRandomSummonHighlightId(int64_t time, std::vector<HeroDataId> heroes);

    std::vector<std::shared_ptr<HighlightedSummonData>> highlightedSummons;
    std::shared_ptr<HighlightedSummonData> currentHighlightedSummon;
    std::shared_ptr<SummonEvent> eventWaitingForServer;
};

}
