#pragma once

#include "client/screens/client_base.h"
#include "engine/foundation/ids.h"

#include <string>
#include <vector>

namespace Qor::Client {

// A chest opens: its finds one after the other, then all of them.
class ChestOpening : public ClientBase {
public:
    explicit ChestOpening(MetaClient& meta);
    ~ChestOpening() override;
    static void RegisterTypes(Platform::Types& types);

    // before every request to open a chest; false: one is being opened
    bool Begin();
    void Cancel() { opening = false; }                                      // the request has failed
    void OpenChest(const Engine::ChestId& chest, Engine::ScreenType backScreen, int32_t tabIndex);       // asks the rules for a timer chest
    void Show(const Engine::ChestId& chest, Engine::ScreenType backScreen, int32_t tabIndex);            // the rules have opened it
    void PostChestOpenTutorials(const Engine::ChestId& chest);              // the slide that follows this chest
    void DisableChestSummarySell() {}                                       // ends the summary's sell mode
private:
    struct Parts;
    struct Find {
        std::string Sprite, Name;
        int32_t Count = 1;
        std::string Rarity = "Common";
    };
    std::vector<Find> FindsOf(const Engine::Chest& chest) const;
    void Next();
    void ShowSummary();
    void Close();
    const std::unique_ptr<Parts> parts;
    std::vector<Find> finds;
    size_t seen = 0;
    double shownAt = 0;
    Engine::ScreenType back = Engine::ScreenType::MainMenuNavigation;
    int32_t backTab = 2;
    bool opening = false;
};

}
