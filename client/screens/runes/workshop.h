#pragma once

#include "client/screens/client_base.h"
#include "core/routine.h"
#include "engine/foundation/ids.h"

#include <vector>

namespace Qor::Engine { enum class TinkererSpeechType : int32_t; }

namespace Qor::Client {

// The workshop: potions, scrolls and runes are made here.
class Workshop : public ClientBase {
public:
    explicit Workshop(MetaClient& client);
    ~Workshop() override;
    static void RegisterTypes(Platform::Types& types);

    void OpenTinkerer();
    void RefreshActiveTinkererTab();                                        // opens it anew, without what has slid in
    void PlayTinkererUnlock();                                              // unlocks its button in the main menu
    // Window and tune card for each rune that is still in the works; ends when the player has kept them all, or has left.
    Routine ShowTuning(std::vector<Engine::RuneId> runes);
    void CloseTinkererRuneCard();                                           // after runes were dismantled
    void ShowCraftResult(const Engine::ItemDataId& item);
    void ShowCraftResult(Engine::ScrollType type, Engine::Elements element);
    void RefreshPlayer() override;
private:
    struct Parts;
    struct MenuParts;
    void Leave();
    void OpenTab(const std::string& tab);
    void OpenPotions();
    void ClosePotions(bool markViewed);
    void OpenScrolls();
    void Speak(Engine::TinkererSpeechType type);
    void ShowResult(const std::string& name, const std::string& icon, int32_t stars);

    const std::unique_ptr<Parts> parts;
    const std::unique_ptr<MenuParts> menu;
    std::unique_ptr<class RuneTuning> tuning;
    std::unique_ptr<class RuneCrafting> crafting;
    std::unique_ptr<class RuneInventory> runes;
};

}
