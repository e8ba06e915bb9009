#pragma once

#include "client/shell/holds.h"
#include "platform/scene/ref.h"

#include <vector>

namespace Qor::Client {

// What the back key does: it presses the button that leads back from what is in front.
class BackKeys {
public:
    explicit BackKeys(ClientHandler& hub) : hub(hub) {}

    void Add(Platform::Button& button, int32_t priority);                   // the highest live one counts, among equals the first
    void Press();
    bool PressBest(const Platform::Object* inside);                         // the highest live one there, or anywhere; false without any
    void LetRead(Platform::Object& news);                                   // before the key answers it: it was meant for what was there
    Hold Pause() { return pauses.Take(); }                                  // the key answers dialogs only
    std::function<bool()> GoHome = [] { return false; };                    // to the main menu's main page; false when that is open
private:
    struct Entry {
        Platform::Ref<Platform::Button> Button;
        int32_t Priority;
    };

    ClientHandler& hub;
    Holds pauses;
    struct { Platform::Ref<Platform::Object> News; double Until = 0; } unread;
    std::vector<Entry> buttons;
};

}
