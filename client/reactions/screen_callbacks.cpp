#include "client/reactions/screen_callbacks.h"

#include "client/shell/client_handler.h"
#include "client/shell/screen_handler.h"

namespace Qor::Client {

bool ScreenCallbacks::IsRunning() const { return Hub && Hub->IsRunning; }
Engine::ScreenType ScreenCallbacks::CurrentScreen() const { return Hub ? Hub->ScreenHandler->CurrentScreen() : Engine::ScreenType::None; }
const Engine::DebugSettings& ScreenCallbacks::DebugSettings() const { return Hub ? Hub->DebugSettings : EngineCallbacks::DebugSettings(); }

}
