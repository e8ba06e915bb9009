#include "client/reactions/dungeon_reactions.h"

#include "client/battle/battle_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/event_pump.h"
#include "client/shell/loading_bar.h"
#include "client/shell/screen_handler.h"
#include "engine/foundation/battle_events.h"
#include "engine/foundation/game_events.h"
#include "platform/audio/audio.h"
#include "platform/scene/world.h"

namespace Qor::Client {

using namespace Engine;

// --- in -------------------------------------------------------------------------------------------------------------------

void DungeonReactions::HandleEvent(const DungeonEnteredEvent& event) {
    hub.EventPump->RunAfter("DungeonEntered", Enter(event.Battle, hub.EventPump->Pause()));
}

Routine DungeonReactions::Enter(std::shared_ptr<BattleEngine> battle, Hold polling) {
    hub.LoadingBar->SetMaximum(6);
    hub.LoadingBar->Message("Entering room...");
    co_yield hub.ScreenHandler->GoToScreen(ScreenType::Loading).Wait();
    hub.World.The<Platform::Audio>().BlendTo("Battle", 0.2f);
    hub.LoadingBar->Message("Creating Battle Client...");
    hub.BattleClient = hub.World.Root.AddChild("Battle").Add<BattleClient>();
    auto loading = hub.BattleClient->Init(hub, std::move(battle), std::move(polling));
    co_yield loading.Wait();
}

// --- out ------------------------------------------------------------------------------------------------------------------

void DungeonReactions::HandleEvent(const BaseDungeonFinishedEvent& event) {
    if (!event.Simulation) hub.EventPump->RunAfter("DungeonFinished", Leave());
}

Routine DungeonReactions::Leave() {
    if (hub.BattleClient) co_yield hub.BattleClient->Finish().Wait();
    hub.World.The<Platform::Audio>().BlendTo("Menu", 0.1f);
    co_yield hub.ScreenHandler->GoToScreen(ScreenType::MainMenuNavigation).Wait();
    if (hub.BattleClient) hub.BattleClient->Owner().Destroy();
}

}
