#pragma once

#include "client/screens/client_base.h"
#include "engine/foundation/ids.h"

namespace Qor::Client {

struct HeroRecipe;

// All heroes of the world, and pieces that become those one lacks.
class HeroCodex : public ClientBase {
public:
    explicit HeroCodex(MetaClient& client);
    ~HeroCodex() override;
    static void RegisterTypes(Platform::Types& types);

    void OpenHeroCodex();
    void OpenHeroCodexCraftingTab();
private:
    struct Parts;
    void Close();
    int32_t CountCraftable() const;                                         // heroes for which there are pieces and gold
    void RefreshPieces();
    void Refresh();                                                         // the open tab
    void Craft(const HeroRecipe& recipe);
    void ShowCraftResult(const Engine::HeroDataId& hero);
    const std::unique_ptr<Parts> parts;
};

}
