#pragma once

#include "platform/scene/component.h"
#include "platform/scene/object.h"
#include "platform/scene/signal.h"
#include "platform/ui/button.h"

namespace Qor::Client {

// A page and its button.
class Tab : public Platform::Component {
public:
    std::string Id;
    Platform::Ref<Platform::Button> TabButton;
};

class TabManager : public Platform::Component {
public:
    Platform::Signal<Tab&> OnTabChange;                                     // also when the open tab is opened again
    void SetTabs(std::vector<Platform::Ref<Tab>> pages);                    // pages made by code
    Platform::Ref<Tab> CurrentTab() const;
    int32_t CurrentTabIndex() const;                                        // -1 before the first
    void OpenTab(int32_t index);                                            // hidden: when next shown
};

}
