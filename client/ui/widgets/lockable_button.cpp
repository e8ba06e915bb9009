/*
 * Decides what is open to the player and makes buttons and panels follow. IsOpenFor is the common
 * test; panel and lockable button ask it in their Refresh and store the outcome in active flags
 * and Interactable, so a level gained meanwhile shows only at the next Refresh. The other buttons
 * wrap the handlers of the base class with a delay, signals or animator flags.
 */
#include "client/ui/widgets/lockable_button.h"

#include "client/shell/client_handler.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/player/player.h"
#include "engine/rules/map/dungeon_engine.h"
#include "platform/content/animator.h"
#include "platform/scene/world.h"

namespace Qor::Client {

using Platform::PointerEvent;

bool IsOpenFor(Platform::World& world, int32_t rank, const std::string& dungeonId) {
    auto* hub = ClientHandler::Of(world);
    if (!hub || !hub->MetaClient) return true;                              // before the login nothing is locked
    auto& metagame = hub->Game.Metagame();
    // Both conditions must hold. With rank 5, level 4 is locked at once, while level 5 goes on to
    // the dungeon.
    if (rank > 0 && metagame.Player.Level() < rank) return false;
    if (dungeonId.empty()) return true;
    auto* dungeon = metagame.DungeonEngine->TryGetDungeon(Engine::DungeonId(dungeonId));
    // A dungeon that isn't found counts as locked.
    return dungeon && dungeon->IsFinished();
}

void LockedPanel::Refresh() {
    bool isLocked = IsLocked();
    for (auto& child : Owner().Children()) child->SetActive(isLocked);
}

void LockableButton::SetLocked(bool value) {
    locked = value;
    Refresh();
}

// Either reason is enough, so SetLocked(false) doesn't open what the level or the dungeon still
// shuts.
bool LockableButton::IsLocked() const { return locked || !IsOpenFor(World(), UnlockRank, UnlockDungeonId); }

void LockableButton::Refresh() {
    Interactable = !IsLocked();
    if (LockOverlay) LockOverlay->SetActive(!Interactable);
}

void DelayedButton::OnEnable() {
    Button::OnEnable();
    appeared = World().Time.Now;
}

void DelayedButton::OnPointerClick(PointerEvent& event) {
    // With a Delay of 0.5 and an appearance at 10, clicks before 10.5 are dropped, not kept for
    // later.
    if (!DelayEnabled || World().Time.Now >= appeared + double(Delay)) Button::OnPointerClick(event);
}

// --- the finger ---------------------------------------------------------------------------------------------------------

void EventButton::OnPointerDown(PointerEvent& event) {
    Button::OnPointerDown(event);
    // Listeners are told after the button's own handling, and whether or not it is Interactable.
    onPointerDown(event);
}

void EventButton::OnPointerUp(PointerEvent& event) {
    Button::OnPointerUp(event);
    onPointerUp(event);
}

void WexlButton::Show(std::string_view name, bool value) {
    if (auto clips = Get<Platform::Animator>()) clips->SetBool(name, value);
}

// Set in every frame, because Interactable can be changed from outside without a call to this
// class.
void WexlButton::Update() { Show("ElementDisabled", !Interactable); }

void WexlButton::OnPointerDown(PointerEvent& event) {
    if (!Interactable) return;
    Button::OnPointerDown(event);
    Show("PointerDown", true);
    Show("PointerOnElement", true);
}

void WexlButton::OnPointerUp(PointerEvent& event) {
    // Not tied to Interactable, unlike the press: a button switched off while held must still lose
    // its "PointerDown".
    Button::OnPointerUp(event);
    Show("PointerDown", false);
}

void WexlButton::OnPointerEnter(PointerEvent& event) {
    if (!Interactable) return;
    Button::OnPointerEnter(event);
    Show("PointerOnElement", true);
}

// One that was only passed over stays as it is.
void WexlButton::OnPointerExit(PointerEvent& event) {
    Button::OnPointerExit(event);
    auto clips = Get<Platform::Animator>();
    // Leaving during a press clears the flag; after the release "PointerDown" is already false and
    // it stays.
    if (clips && clips->GetBool("PointerDown")) clips->SetBool("PointerOnElement", false);
}

}
