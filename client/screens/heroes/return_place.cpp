/*
 * Remembers where a hero's details were opened and leads back there, in a routine that waits for
 * each change of screen.
 */
#include "client/screens/heroes/return_place.h"

#include "client/screens/arena/fort.h"
#include "client/screens/heroes/hero_collection.h"
#include "client/screens/heroes/hero_info.h"
#include "client/screens/menu/navigation.h"
#include "client/screens/meta_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/main_menu_page.h"
#include "client/shell/screen_handler.h"

namespace Qor::Client {

using namespace Engine;

// The fort is asked for first, since it is a window and the tab alone wouldn't tell of it.
ReturnPlace PresentPlace(MetaClient& meta) {
    if (meta.Hub.ScreenHandler->IsWindowOpen(ScreenType::Fort)) return {ScreenType::Fort, MainMenuPage::Arena};
    int32_t page = meta.Navigation->CurrentTab();
    return {page == MainMenuPage::Heroes ? ScreenType::HeroCollection : ScreenType::MainMenuNavigation, page};
}

// Takes the place and the hero by value, because the routine goes on after ReturnTo's references
// may be gone.
static Routine Return(MetaClient& meta, ReturnPlace place, HeroId hero) {
    auto& screens = *meta.Hub.ScreenHandler;
    meta.Navigation->OpenTab(place.Tab);                                    // which looks as it did
    co_yield screens.GoToScreen(ScreenType::MainMenuNavigation).Wait();
    meta.HeroCollection->InitHeroCollection();
    meta.HeroesChanged();
    // Other places are reached by their tab alone. An empty hero opens no details.
    if (place.Screen == ScreenType::Fort) co_yield screens.GoToScreen(ScreenType::Fort).Wait();
    if (!hero.IsEmpty()) meta.HeroInfo->OpenHeroInfo(hero, {.ShowAdvancedTabs = true, .ShowAvailability = true});
}

void ReturnTo(MetaClient& meta, const ReturnPlace& place, const HeroId& hero) { meta.Hub.Start("ReturnTo", Return(meta, place, hero)); }

}
