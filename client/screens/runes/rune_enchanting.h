#pragma once

#include "client/screens/runes/rune_upgrade_tab.h"

namespace Qor::Client {

// Another rune is given up: for a better bonus, or, when the rune has borne all changes that it can, to let it begin anew.
class RuneEnchanting : public RuneUpgradeTab {
public:
    explicit RuneEnchanting(MetaClient& client);
    ~RuneEnchanting() override;
    void Open(const Engine::RuneId& rune) override;
protected:
    void Clear() override;
    void Show(Engine::Rune& rune) override;
    Platform::Object& BonusRow(size_t index) override;
private:
    struct Parts;
    struct BonusMarks;
    void ChooseBonus(int32_t index);
    void ChooseSacrifice(const Engine::RuneId& rune);
    void ShowCosts(const Engine::Rune& rune);
    void ShowBonuses(const Engine::Rune& rune);
    void ShowCandidates(const Engine::Rune& rune);
    void ShowSacrifice();
    int32_t Chance(const Engine::Rune& rune) const;                         // per cent
    void Enchant(Engine::Rune& rune);
    void GiveModificationsBack(Engine::Rune& rune);
    void Consume(std::shared_ptr<const Engine::Rune> gone, const Engine::Rune& rune, float delay);      // for this one

    const std::unique_ptr<Parts> parts;
    int32_t bonus = -1;                                                     // the chosen one
    Engine::RuneId sacrifice;
    Platform::Ref<Platform::Object> preview;                                // of the sacrifice
};

}
