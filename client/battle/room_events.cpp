#include "client/battle/room_events.h"

#include "client/battle/battle_controls.h"
#include "client/battle/battle_monster.h"
#include "client/battle/board.h"
#include "client/battle/hero_field.h"
#include "client/battle/monster_field.h"
#include "client/battle/party_bars.h"
#include "client/dungeon/dungeon.h"
#include "client/shell/client_handler.h"
#include "client/shell/screen_handler.h"
#include "engine/battle/battle_engine.h"
#include "engine/foundation/battle_events.h"

namespace Qor::Client {

using namespace Engine;

RoomEvents::RoomEvents(BattleClient& battle) : BattlePart(battle) {}

Routine RoomEvents::HandleEvent(const PreRoomEnteredEvent& event) {
    battle.Board->Clear();
    battle.HeroField->Deactivate();
    battle.Shown.RoomIndex = event.RoomIndex;
    battle.Shown.Rooms = event.MaxRooms;
    battle.Shown.Target = {};
    battle.PartyBars->RefreshHealth(event.CombinedHealth);
    if (event.RoomIndex == 1) {
        battle.BattleControls->Hide();
        ScreenHandler::Manner manner;
        manner.Force = true;
        hub.ScreenHandler->DisableOverlay(OverlayTypes::Loading);
        co_yield hub.ScreenHandler->GoToScreen(ScreenType::Battle, manner).Wait();
    }
    auto filled = battle.MonsterField->Fill(event.RoomIndex - 1);
    co_yield battle.Dungeon->Camera().MoveToNextRoom().Wait();
    co_yield filled.Wait();
    auto state = rules.State();
    for (auto& id : std::vector(battle.MonsterField->Ids())) {
        if (!state.HasMonsterSpawned(id)) continue;
        battle.Monster(id).Appear();
        co_yield WaitSeconds(0.1f);
    }
}

Routine RoomEvents::HandleEvent(const RoomEnteredEvent& event) {
    battle.BattleControls->SetInteractable(true);
    co_return;
}

Routine RoomEvents::HandleEvent(const RoomFinishedEvent& event) {
    battle.Board->ClearAtOnce();
    if (!event.Final && !event.GiveUp && !event.Restart) battle.MonsterField->Clear();
    co_return;
}

}
