#pragma once

#include "platform/scene/object.h"
#include "platform/ui/button.h"

#include <string>

namespace Qor::Client {

bool IsOpenFor(Platform::World& world, int32_t rank, const std::string& dungeon);          // the player's level, and a finished dungeon; none: 0, ""

// Its children cover what the player may not use yet. It looks anew whenever it appears.
class LockedPanel : public Platform::Component {
public:
    int32_t UnlockRank = 0;
    std::string UnlockDungeonId;
    bool IsLocked() const { return !IsOpenFor(World(), UnlockRank, UnlockDungeonId); }
    void Refresh();
    void OnEnable() override { Refresh(); }
};

// A button that opens with a player level, with a finished dungeon, or when code says so. It looks anew whenever it appears.
class LockableButton : public Platform::Button {
public:
    Platform::Ref<Platform::Object> LockOverlay;                            // seen while it is locked
    int32_t UnlockRank = 0;
    std::string UnlockDungeonId;

    void SetLocked(bool value);                                             // shut by code, whatever the player's level
    bool IsLocked() const;
    void OnEnable() override { Refresh(); }
private:
    void Refresh();
    bool locked = false;
};

// Does nothing for a while after it has appeared.
class DelayedButton : public Platform::Button {
public:
    float Delay = 0;                                                        // seconds of game time
    bool DelayEnabled = true;
    void OnEnable() override;
    void OnPointerClick(Platform::PointerEvent& event) override;
private:
    double appeared = 0;
};

// Tells when a finger comes and goes.
class EventButton : public Platform::Button {
public:
    Platform::Signal<Platform::PointerEvent&> onPointerDown, onPointerUp;
    void OnPointerDown(Platform::PointerEvent& event) override;
    void OnPointerUp(Platform::PointerEvent& event) override;
};

// Its clips follow the finger: "PointerDown", "PointerOnElement", "ElementDisabled".
class WexlButton : public Platform::Button {
public:
    void Update() override;
    void OnPointerDown(Platform::PointerEvent& event) override;
    void OnPointerUp(Platform::PointerEvent& event) override;
    void OnPointerEnter(Platform::PointerEvent& event) override;
    void OnPointerExit(Platform::PointerEvent& event) override;
private:
    void Show(std::string_view name, bool value);
};

}
