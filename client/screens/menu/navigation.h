#pragma once

#include "client/screens/client_base.h"
#include "client/shell/holds.h"
#include "platform/scene/signal.h"

namespace Qor::Client {

// The five pages of the main menu, each a MainMenuPage.
class Navigation : public ClientBase {
public:
    explicit Navigation(MetaClient& client);
    ~Navigation() override;

    void OpenTab(int32_t tab);                                              // hidden: when next shown
    int32_t CurrentTab() const;                                             // -1 before the first
    bool Shows(int32_t tab) const;                                          // that page is open and no other screen is current
    Hold KeepPage(bool buttonsToo = true);                                  // the player stays on this page; false: only swiping is off
    void ShowNavigation(bool main);                                         // the main bar, or the heroes page's own
private:
    struct Parts;
    void OnTabChange(const std::string& tab);
    void Prepare(const std::string& tab);
    void RefreshHolds();
    const std::unique_ptr<Parts> parts;
    Holds kept, swipingOff;
    std::string last;                                                       // the page opened last
};

}
