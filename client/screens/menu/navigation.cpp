/*
 * Turns the buttons of the main bar into tabs and prepares each page as it opens. A tab change
 * arrives at OnTabChange, which does what every page needs and then passes to Prepare for the
 * page's own work. Other screens can bind the player to a page through KeepPage; the holds given
 * out are counted in two groups, and RefreshHolds turns them into what may be tapped or swiped.
 */
#include "client/screens/menu/navigation.h"

#include "client/screens/arena/pvp_menu.h"
#include "client/screens/events/achievement_client.h"
#include "client/screens/guild/friends_client.h"
#include "client/screens/heroes/hero_collection.h"
#include "client/screens/heroes/party_editor.h"
#include "client/screens/heroes/reinforcements.h"
#include "client/screens/menu/chest_slots.h"
#include "client/screens/menu/liveops.h"
#include "client/screens/menu/main_menu.h"
#include "client/screens/menu/player_bar.h"
#include "client/screens/meta_client.h"
#include "client/screens/options/tutorial_client.h"
#include "client/screens/shop/shop_client.h"
#include "client/shell/back_keys.h"
#include "client/shell/client_handler.h"
#include "client/shell/client_signals.h"
#include "client/shell/main_menu_page.h"
#include "client/shell/notification_handler.h"
#include "client/shell/ui_screen.h"
#include "client/ui/lists/wexl_scroll_rect.h"
#include "client/ui/widgets/tabs.h"
#include "client/visuals/marker_manager.h"
#include "engine/game/game_exts.h"
#include "engine/game/metagame.h"
#include "engine/rules/shop/offer_engine.h"
#include "platform/scene/view.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

struct Navigation::Parts : ViewOf<Navigation::Parts> {
    static inline const Strings Of{"Screens/MainMenuNavigation"};
    Link<SlideTabManager> Screens{*this, "Screens"};
    Link<Object> Navigation{*this, "Navigation"};
};

Navigation::Navigation(MetaClient& client) : ClientBase(client, ScreenType::MainMenuNavigation), parts(Bound<Parts>()) {
    std::vector<Ref<Tab>> pages;
    // Children without a button are passed over. The others become tabs in their order in the
    // view, and their names become the ids that OnTabChange and Prepare compare, such as "Heroes"
    // or "PVP"; renaming one there breaks those tests.
    for (auto& child : parts->Navigation->Children()) {
        auto button = child->Get<Button>();
        if (!button) continue;
        auto& tab = child->GetOrAdd<Tab>();
        tab.Id = child->Name;
        tab.TabButton = button;
        pages.push_back(tab);
    }
    parts->Screens->DefaultTab = MainMenuPage::Main;
    parts->Screens->SetTabs(std::move(pages));
    parts->Screens->OnTabChange.Add(*this, [this](Tab& tab) { OnTabChange(tab.Id); });
    screen->Enabled.Add(*this, [this] {
        GameExts::ShopCheckSubscriptions(game);
        meta.PvPMenu->RefreshMainMenuLeaderboards(true);
        meta.MainMenu->RefreshDynamicEventButton();
    });
    // Returns true when the press has been used up. On the shop page with nothing over it, no
    // party in change and no hold, the first press opens Main and gives true; the next one finds
    // Main open and gives false.
    hub.BackKeys->GoHome = [this] {
        bool mayBeCovered = kept.Any() || CurrentTab() != MainMenuPage::Main;
        if (mayBeCovered && hub.BackKeys->PressBest(&parts->Screens->Owner())) return true;    // what lies over the page closes first
        if (meta.PartyEditor->EditingParty()) {
            meta.PartyEditor->Finish();
            return true;
        }
        if (CurrentTab() == MainMenuPage::Main) return false;
        // Under a hold the page stays, yet the press still counts as used.
        if (!kept.Any()) OpenTab(MainMenuPage::Main);
        return true;
    };
}
Navigation::~Navigation() = default;

void Navigation::OpenTab(int32_t tab) { parts->Screens->OpenTab(tab); }
int32_t Navigation::CurrentTab() const { return parts->Screens->CurrentTabIndex(); }
bool Navigation::Shows(int32_t tab) const { return CurrentTab() == tab && screens.CurrentScreen() == ScreenType::MainMenuNavigation; }

Hold Navigation::KeepPage(bool buttonsToo) {
    struct Kept {
        Hold Own;
        Ref<Client::Navigation> Page;
        // The own hold is let go by hand first, because members die only after this body has run
        // and RefreshHolds would still count it. Page is tested since the navigation may be gone
        // before the last hold.
        ~Kept() {
            Own = {};
            if (Page) Page->RefreshHolds();
        }
    };
    // The returned Hold owns this object, so the page is freed when the last owner drops it.
    auto page = std::make_shared<Kept>((buttonsToo ? kept : swipingOff).Take(), *this);
    RefreshHolds();
    return Hold(std::move(page));
}

// A full hold stops tabs and swiping, the lesser one swiping alone. When both are held and the
// full one ends, the buttons work again but swiping stays off.
void Navigation::RefreshHolds() {
    parts->Screens->Active = !kept.Any();
    parts->Screens->Owner().Get<WexlScrollRect>()->CanScroll = !kept.Any() && !swipingOff.Any();
}

void Navigation::ShowNavigation(bool main) { parts->Navigation->SetActive(main); }

void Navigation::OnTabChange(const std::string& tab) {
    screens.MenuTab = CurrentTab();
    bool tellsItself = tab == "Shop" || tab == "Guild";                       // by the tab that is open there
    if (hub.IsRunning && !tellsItself) meta.SetActivityUI(MetaClient::TabIdToActivityUI(tab));
    if (hub.IsRunning) meta.PlayerBar->RefreshTimers();
    hub.NotificationHandler->ShowPending();
    world.The<ClientSignals>().ProcessTouch();
    hub.MarkerManager->RefreshAllMarkers("Feed");
    hub.MarkerManager->RefreshAllMarkers("SuperiorHeroes");
    // Needs the page that was left, so it must run before last is overwritten below.
    if (last == "Heroes" && tab != "Heroes") meta.HeroCollection->LeavePage();
    last = tab;
    if (!hub.IsRunning && tab == "Main") return;                            // the first screen comes by itself
    Prepare(tab);
}

// Heroes returns early: it keeps its own bar, and a party may still be in change there. Each other
// page first confirms the party, leaves the reinforcements and brings the main bar back. Main has
// no test of its own; it is the last branch, which would also take an unknown id.
void Navigation::Prepare(const std::string& tab) {
    auto tell = [this](std::string_view action) { meta.TutorialClient->NextSlideOnAction(action); };
    if (tab == "Heroes") {
        meta.HeroCollection->ShowPage();
        return tell("GoToHeroCollection");
    }
    meta.PartyEditor->ConfirmParty();
    meta.Reinforcements->Leave();
    ShowNavigation(true);
    if (tab == "PVP") {
        meta.PvPMenu->ShowPage();
        tell("GoToFortTab");
    } else if (tab == "Shop") {
        meta.ShopClient->ShowPage();
    } else if (tab == "Guild") {
        meta.FriendsClient->ShowPage();
    } else {
        meta.ChestSlots->ShowCollectedKeys();
        tell("GoToMainMenu");
        // Offers are brought up to date before the shop's products and the markers are refreshed,
        // so that both can draw on the new ones.
        metagame.OfferEngine->UpdateOffers();
        meta.ShopClient->RefreshProducts();
        hub.MarkerManager->RefreshAllMarkers();
        meta.Liveops->TryShowUnseenLiveopsEvents();
        meta.TutorialClient->SendOnwards();
    }
}

}
