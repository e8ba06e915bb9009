#pragma once

#include "client/screens/client_base.h"
#include "engine/foundation/ids.h"

#include <vector>

namespace Qor::Client {

// The shop's way to new heroes: what a summon costs, and whom it features.
class SummonTab : public ClientBase {
public:
    explicit SummonTab(MetaClient& client);
    ~SummonTab() override;

    void RefreshPlayer() override;                                          // also while hidden: it settles whom the next summons feature
    void RefreshTimers() override;
private:
    struct Parts;
    struct Price;
    int32_t AffordableHonorSummons() const;                                 // that one touch buys
    int32_t CountAffordable(bool soft, bool hard, int32_t amount) const;    // for badges
    void Summon(Engine::SummonType type, bool free, int32_t amount);

    // --- whom it features: pages, of which the one without a hero is the picture that the server names ---
    void RefreshHighlight();
    void ShowHighlight(const Engine::HighlightedSummonData& summon);
    void ShowPicture(const Engine::HighlightedSummonData& summon);
    void ShowHero(const Engine::HeroDataId& hero);
    void TurnPage(int32_t step);

    const std::unique_ptr<Parts> parts;
    std::vector<Engine::HeroDataId> pages;
    int32_t page = 0;
    Engine::HeroDataId shownHero;                                           // whose figure stands there
    bool isHighlighted = false;                                             // by a summon of the server's
};

}
