/*
 * Declares a tab that keeps the chosen craft type and rune set as its state, splits the display
 * into separate fill and show methods, and takes a callback that accepts a RuneId.
 */
#pragma once

#include "client/screens/client_base.h"
#include "engine/foundation/ids.h"

namespace Qor::Client {

// The workshop's tab for new runes: how fine, of which set, and what that takes.
class RuneCrafting : public ClientBase {
public:
    RuneCrafting(MetaClient& client, std::function<void(const Engine::RuneId&)> onCrafted);
    // Needs its definition where Parts is complete, because the unique_ptr cannot delete a type
    // that is only declared here.
    ~RuneCrafting() override;

    void OpenTab();
    void Refresh();
private:
    struct SetRow;
    struct Parts;
    int32_t CountCraftable(Engine::RuneCraftType type) const;
    std::string Colored(Engine::RuneRarity rarity) const;
    void Choose(Engine::RuneCraftType type, Engine::RuneSetStat set);
    void FillSets();
    void ShowChances();
    void ShowSet();
    void ShowResources();
    void ShowPreview();
    void Craft();

    const std::unique_ptr<Parts> parts;
    const std::function<void(const Engine::RuneId&)> onCrafted;
    Engine::RuneCraftType craftType = Engine::RuneCraftType::Mid;
    Engine::RuneSetStat chosenSet = Engine::RuneSetStat::Unknown;           // none
};

}
