#pragma once

#include "core/format.h"
#include "platform/scene/component.h"
#include "platform/ui/graphic.h"

namespace Qor::Client {

// One text, in all text parts of an object.
class TextProxy : public Platform::Component {
public:
    void SetText(std::string text);
    const std::string& Text() const;
    void SetColor(Platform::Color color);
};

class TextColor : public Platform::Component {
public:
    void SetColor(int32_t index, float delay = 0, float fadeTime = -1);     // one of the colours that content lists
};

// A text written anew with every tick.
class TextRefresher : public Platform::Component {
public:
    void Set(std::string format, std::function<std::string()> text);
};

// Calls when the condition turns.
class CallbackRefresher : public Platform::Component {
public:
    void Set(std::function<bool()> condition, std::function<void()> call);
};

}
