#pragma once

#include "client/ui/lists/horizontal_scroll_snap.h"
#include "platform/scene/object.h"
#include "platform/scene/signal.h"
#include "platform/ui/button.h"

#include <string>
#include <vector>

namespace Qor::Client {

// One of several pages, and the button that opens it. Without a page it only tells that it is open.
class Tab : public Platform::Component {
public:
    std::string Id;                                                         // else the name of its object
    Platform::Ref<Platform::Button> TabButton;
    Platform::Ref<Platform::Object> Page;
    bool AlwaysActive = false;                                              // its page also stays on while another is open
    Platform::Signal<Tab&> OnOpen, OnClose;
    void SetOpen(bool value);
    void Mark(bool isChosen);                                               // its button stands out
    bool IsOpen() const { return isOpen; }
private:
    bool isOpen = false;
};

// A second page for a tab of the same pager, such as one more part of its screen: while one of both is open, the main tab stays so.
class ProxyScreenTab : public Tab {
public:
    Platform::Ref<Tab> MainScreenTab;
};

// Opens one tab at a time. Its tabs are the buttons below it, unless code makes others.
class TabManager : public Platform::Component {
public:
    int32_t DefaultTab = 0;
    bool Active = true;                                                     // buttons open their tabs
    Platform::Signal<Tab&> OnTabChange;                                     // also when the open tab is opened again

    void SetTabs(std::vector<Platform::Ref<Tab>> pages);                    // pages made by code
    const std::vector<Platform::Ref<Tab>>& Tabs() const { return tabs; }
    Platform::Ref<Tab> CurrentTab() const { return current; }
    int32_t CurrentTabIndex() const;                                        // -1 before the first
    void OpenTab(int32_t index);                                            // hidden: when next shown
    void OpenTab(std::string_view id);
    void Awake() override;
    void OnEnable() override;
protected:
    virtual void Show(Tab& tab, bool instant);
    void Tell();
    Platform::Ref<Tab> current;
private:
    std::vector<Platform::Ref<Tab>> tabs;
    int32_t asked = -1;                                                     // opens next time
};

// Its pages lie side by side, and a finger may turn them too. The new one is there while they move, the old one until they stand.
class SlideTabManager : public TabManager {
public:
    void Awake() override;
protected:
    void Show(Tab& tab, bool instant) override;
private:
    void OnStartSnap(int32_t index);
    void OnSnap(int32_t index);
    Platform::Ref<HorizontalScrollSnap> pages;
};

// Goes on to the next tab whenever nobody has touched anything for a while.
class TabAutoCycler : public Platform::Component {
public:
    Platform::Ref<Client::TabManager> TabManager;
    Platform::Ref<Platform::ScrollView> ScrollRect;                         // somebody reads there as long as it moves
    float Delay = 3;                                                        // seconds
    void Awake() override;
    void OnEnable() override { waited = 0; }
    void Update() override;
private:
    float waited = 0;
};

}
