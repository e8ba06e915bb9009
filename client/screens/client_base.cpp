/*
 * Gives the screen controllers their common ground: references to the parts of the client and the
 * rules, a check whether their screen is in view, and helpers to find views, start routines and
 * wire buttons. A controller built with ScreenType::None has a null screen, which the methods here
 * allow for.
 */
#include "client/screens/client_base.h"

#include "client/screens/meta_client.h"
#include "client/shell/back_keys.h"
#include "client/shell/client_handler.h"
#include "client/shell/ui_screen.h"
#include "client/ui/tap.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "platform/ui/button.h"

namespace Qor::Client {

using namespace Engine;

// Members are initialized in the order of their declaration, and later ones build on earlier ones:
// hub on meta, game on hub, metagame on game. Reordering them in the class would read references
// that are not yet bound.
ClientBase::ClientBase(Client::MetaClient& client, ScreenType type)
    : meta(client), hub(meta.Hub), world(hub.World), screens(*hub.ScreenHandler), game(hub.Game), metagame(game.Metagame()), player(game.Player()),
      conf(game.Configs()), screen(type == ScreenType::None ? nullptr : &screens.Screen(type)) {
    if (screen) screen->Enabled.Add(*this, [this] { RefreshTimers(); });
}

bool ClientBase::IsSeen() const {
    if (!screen) return true;
    if (!screen->IsActive() || !screen->Owner().Active()) return false;
    auto& host = screen->Host();
    // An active window can still lie behind another one, so it must also be the current window.
    return !host.IsWindow || screens.CurrentWindowScreen() == host.ScreenType;
}

// Without a name this is the controller's own screen, otherwise a part below "Overlays". A part
// that is not found throws, since a reference cannot be null.
Platform::Object& ClientBase::Place(std::string_view overlay) const {
    if (overlay.empty() && screen) return screen->Owner();
    if (auto found = hub.UI.Search(Format("Overlays/{0}", overlay))) return *found;
    throw std::logic_error(Format("The interface has no part \"{0}\"", std::string(overlay)));
}

void ClientBase::Start(std::string name, Routine routine) { hub.Start(std::move(name), std::move(routine)); }
std::string ClientBase::Localized(std::string_view key) const { return metagame.GetLocalization(key); }

void ClientBase::OnBack(Platform::Button& button, int32_t priority, std::function<void()> call) {
    OnTap(button, std::move(call));
    hub.BackKeys->Add(button, priority);
}

}
