#pragma once

#include "client/fwd.h"
#include "client/shell/main_menu_page.h"
#include "engine/foundation/enums.h"
#include "engine/foundation/ids.h"

namespace Qor::Client {

// From where a hero's details were opened. What became of the hero is shown on a screen of its own, and leads back there.
struct ReturnPlace {
    Engine::ScreenType Screen = Engine::ScreenType::HeroCollection;
    int32_t Tab = MainMenuPage::Heroes;
};
ReturnPlace PresentPlace(MetaClient& meta);
void ReturnTo(MetaClient& meta, const ReturnPlace& place, const Engine::HeroId& hero);       // and opens the hero's details again

}
