/*
 * Keeps one of several tabs open and tells listeners when the choice changes. A tap, OpenTab or
 * OnEnable leads to the virtual Show, which in the plain manager closes the old tab and opens the
 * new one at once. The sliding manager passes Show on to its pager, whose signals then open the
 * new page when movement starts and close the others when it ends. The cycler calls OpenTab when
 * its wait runs out.
 */
#include "client/ui/widgets/tabs.h"

#include "client/ui/tap.h"
#include "platform/content/animator.h"
#include "platform/scene/world.h"

namespace Qor::Client {

using namespace Platform;

void Tab::Mark(bool isChosen) {
    if (auto clips = TabButton ? TabButton->Owner().Get<Animator>() : nullptr) clips->SetBool("Selected", isChosen);
}

void Tab::SetOpen(bool value) {
    isOpen = value;
    if (Page) Page->SetActive(value || AlwaysActive);
    Mark(value);
    (value ? OnOpen : OnClose)(*this);
}

void TabManager::Awake() {
    // Tabs set by code, or found by an earlier call, are kept.
    if (!tabs.empty()) return;
    std::vector<Ref<Tab>> found;
    for (auto& child : Owner().Children())
        if (auto button = child->Get<Button>()) {
            auto& tab = child->GetOrAdd<Tab>();
            if (!tab.TabButton) tab.TabButton = button;
            found.push_back(tab);
        }
    SetTabs(std::move(found));
    // SetTabs may already have opened a tab and used up asked. Without this, the coming OnEnable
    // would go back to DefaultTab.
    if (current) asked = CurrentTabIndex();                                 // it is switched on right after this
}

void TabManager::SetTabs(std::vector<Ref<Tab>> pages) {
    tabs = std::move(pages);
    current = nullptr;
    for (auto& tab : tabs) {
        if (tab->Id.empty()) tab->Id = tab->Owner().Name;
        if (tab->Page) tab->Page->SetActive(tab->AlwaysActive);
        if (!tab->TabButton) continue;
        OnTap(*tab->TabButton, [this, tab] {
            if (Active && tab) Show(*tab, false);
        });
    }
    if (Owner().Active()) OnEnable();
}

int32_t TabManager::CurrentTabIndex() const {
    auto found = std::ranges::find(tabs, current);
    return !current || found == tabs.end() ? -1 : int32_t(found - tabs.begin());
}

void TabManager::OpenTab(int32_t index) {
    // An index that does not fit yet is kept too. OnEnable brings it into range: 7 with three tabs
    // opens the last, a negative one opens DefaultTab.
    if (index < 0 || index >= int32_t(tabs.size()) || !Owner().Active()) asked = index;
    else Show(*tabs[size_t(index)], false);
}

void TabManager::OpenTab(std::string_view id) {
    // Named with its class so that the override in SlideTabManager does not run and connect its
    // handlers a second time.
    TabManager::Awake();                                                    // its screen may never have been shown
    for (size_t i = 0; i < tabs.size(); i++)
        if (tabs[i]->Id == id) return OpenTab(int32_t(i));
}

void TabManager::OnEnable() {
    if (tabs.empty()) return;
    int32_t index = std::clamp(asked >= 0 ? asked : DefaultTab, 0, int32_t(tabs.size()) - 1);
    asked = -1;
    Show(*tabs[size_t(index)], true);
}

void TabManager::Show(Tab& tab, bool) {
    if (current != &tab) {
        if (current) current->SetOpen(false);
        // Changed between the two calls: listeners to OnClose still see the old tab as current,
        // those to OnOpen the new one.
        current = tab;
        tab.SetOpen(true);
    }
    Tell();
}

void TabManager::Tell() {
    if (current) OnTabChange(*current);
}

// --- pages side by side ------------------------------------------------------------------------------------------------

void SlideTabManager::Awake() {
    // The pager is not known yet, so a tab opened in here goes through the plain Show.
    TabManager::Awake();
    pages = Owner().Get<HorizontalScrollSnap>();
    if (!pages) return;
    pages->OnStartSnap.Add(*this, [this](int32_t index, int32_t) { OnStartSnap(index); });
    pages->OnSnap.Add(*this, [this](int32_t index) { OnSnap(index); });
}

void SlideTabManager::Show(Tab& tab, bool instant) {
    auto found = std::ranges::find(Tabs(), Ref<Tab>(tab));
    if (pages && found != Tabs().end()) pages->OpenScreen(int32_t(found - Tabs().begin()), instant, instant);
    else TabManager::Show(tab, instant);
}

static Ref<Tab> MainTabOf(Tab& tab) {
    auto* proxy = dynamic_cast<ProxyScreenTab*>(&tab);
    return proxy ? proxy->MainScreenTab : Ref<Tab>();
}

void SlideTabManager::OnStartSnap(int32_t index) {
    if (index >= int32_t(Tabs().size())) return;
    auto tab = Tabs()[size_t(index)];
    if (tab == current) return;
    if (current) current->Mark(false);
    current = tab;
    if (auto main = MainTabOf(*tab)) {
        if (!main->IsOpen()) main->SetOpen(true);
        // SetOpen has marked the main tab. The mark is removed before the new tab sets its own, so
        // a button shared by both ends up marked.
        main->Mark(false);
    }
    tab->SetOpen(true);
}

void SlideTabManager::OnSnap(int32_t index) {
    if (index >= int32_t(Tabs().size())) return;
    // All tabs are checked, since quick swipes can leave several open before the pages rest.
    for (auto& tab : Tabs())
        if (tab != current && tab->IsOpen() && tab != MainTabOf(*current)) tab->SetOpen(false);
    Tell();
}

// --- by itself ---------------------------------------------------------------------------------------------------------

void TabAutoCycler::Awake() {
    if (TabManager) TabManager->OnTabChange.Add(*this, [this](Tab&) { waited = 0; });
    if (ScrollRect) ScrollRect->OnChange.Add(*this, [this](Vec2) { waited = 0; });
}

void TabAutoCycler::Update() {
    if (!TabManager || TabManager->Tabs().empty()) return;
    if (World().The<Input>().IsTouched()) waited = 0;
    waited += World().Time.Delta;
    if (waited < Delay) return;
    // After the last tab comes the first: with three tabs, (2 + 1) % 3 is 0. With none open, -1
    // leads to 0 as well.
    TabManager->OpenTab((TabManager->CurrentTabIndex() + 1) % int32_t(TabManager->Tabs().size()));
    // Reset here too, because a sliding manager tells of the change only once its pages rest, and
    // until then every frame would ask for another tab.
    waited = 0;
}

}
