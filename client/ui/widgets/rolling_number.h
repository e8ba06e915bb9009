#pragma once

#include "platform/scene/component.h"
#include "platform/scene/routines.h"
#include "platform/ui/text.h"

#include <optional>
#include <string>
#include <vector>

namespace Qor::Client {

// A number that counts to its new value. New targets wait for the present one.
class RollingNumber : public Platform::Component {
public:
    std::string positiveTrigger = "PositiveBounce";                         // clip of a rise; "NegativeBounce" of a fall, "Reset" of a jump
    std::string Prefix, Suffix;
    bool Abbreviate = false;                                                // 120k
    bool HideOnLimit = true;
    int32_t HideLimit = 0;                                                  // it vanishes when it comes to rest here
    float RollTime = 0.5f;                                                  // seconds

    // Counts there; ends when it stands still. Switched off it shows the target at once.
    Platform::Running Roll(int32_t target, bool overrideQueue = false, std::optional<Platform::Color> color = {});
    void Reset(int32_t number);                                             // shows it at once, and nothing else waits
    void Hide();
    void RefreshNumber(float progress);                                     // of the way from where it started
    int32_t Number() const { return number; }
private:
    Routine RollAfter(Platform::Running before, int32_t target);
    void Stop();
    void Show();
    void Write(int32_t value);
    int32_t number = 0, from = 0, to = 0;
    std::vector<Platform::Running> rolls;                                   // the present one, and those that wait for it
};

}
