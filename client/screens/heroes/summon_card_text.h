#pragma once

#include "core/routine.h"
#include "platform/scene/component.h"
#include "platform/scene/geometry.h"

#include <string>
#include <string_view>
#include <vector>

namespace Qor::Client {

// A word that appears letter by letter, each with its own sparks and smoke. All letters are copies of its child "0".
class SetSummonCardText : public Platform::Component {
public:
    void SetText(std::string_view text, Platform::Color color, std::string rarity);
private:
    Routine TriggerLetters(std::string rarity);
    std::vector<Platform::Ref<Platform::Object>> letters;                   // as many as the longest text so far had
};

}
