#pragma once

#include "client/fwd.h"
#include "client/ui/lists/dynamic_scroll_list.h"
#include "engine/foundation/ids.h"

namespace Qor::Client {

class RuneList : public DynamicScrollList {
public:
    // Taps, and which rows are highlighted.
    void Init(std::function<void(RuneElement&)> onClick, std::function<bool(const Engine::RuneId&)> isMarked);
    Client::RuneFilter* RuneFilter() const;                                 // its filter panel, if it has one
    // Which runes are shown.
    void SetRuneSetStat(Engine::RuneSetStat set);
    void SetRuneRarity(Engine::RuneRarity rarity);
    void SetRuneQuality(Engine::RuneQuality quality);
    void SetRuneLevel(int32_t level);
    void AddExcludeId(const Engine::RuneId& rune);
    void ClearExcludeIds();
    // Runes that are gone stay visible until their animation.
    void AddSacrifices(std::vector<std::shared_ptr<const Engine::Rune>> runes);
    void TriggerSacrifices(float delay);
    void ClearTriggeredSacrifices();
    bool Populate() override;
};

}
