#include "client/ui/widgets/lockable_button.h"

#include "client/shell/client_handler.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/player/player.h"
#include "engine/rules/map/dungeon_engine.h"
#include "platform/scene/world.h"

namespace Qor::Client {

void LockableButton::SetLocked(bool value) {
    locked = value;
    Refresh();
}

bool LockableButton::IsLocked() const {
    auto* hub = ClientHandler::Of(World());
    if (locked || !hub || !hub->MetaClient) return locked;                  // before the login nothing is locked
    auto& metagame = hub->Game.Metagame();
    if (UnlockRank > 0 && metagame.Player.Level() < UnlockRank) return true;
    if (UnlockDungeonId.empty()) return false;
    auto* dungeon = metagame.DungeonEngine->TryGetDungeon(Engine::DungeonId(UnlockDungeonId));
    return !dungeon || !dungeon->IsFinished();
}

void LockableButton::Refresh() {
    Interactable = !IsLocked();
    if (LockOverlay) LockOverlay->SetActive(!Interactable);
}

void DelayedButton::OnEnable() {
    Button::OnEnable();
    appeared = World().Time.Now;
}

void DelayedButton::OnPointerClick(Platform::PointerEvent& event) {
    if (World().Time.Now >= appeared + double(Delay)) Button::OnPointerClick(event);
}

}
