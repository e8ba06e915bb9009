#pragma once

#include "core/format.h"
#include "platform/ui/text.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace Qor::Client {

// One text, in all text parts of an object: those that content lists, or all below it.
class TextProxy : public Platform::Component {
public:
    std::vector<Platform::Ref<Platform::Text>> Texts;
    void SetText(std::string text);
    const std::string& Text() const { return currentText; }
    void SetColor(Platform::Color color);
    Platform::Color Color() const { return currentColor; }
    void SetTexts(const std::string& text);                                 // only shown: Text() and Color() stay
    void SetColors(Platform::Color color);
    void Awake() override;
private:
    std::string currentText;                                                // at first that of the first part
    Platform::Color currentColor;
};

// Gives a text one of the colours that content lists.
class TextColor : public Platform::Component {
public:
    Platform::Ref<Platform::Text> Text;                                     // else that of its object
    std::vector<Platform::Color> colors{Platform::Color()};
    // At once, or after the delay; with a time to fade the old colour runs into the new one. The latest call counts.
    void SetColor(int32_t index, float delay = 0, float fadeTime = -1);
    void OnEnable() override;
private:
    struct Change {
        int32_t Index;
        float Delay, FadeTime;
    };
    Platform::Color At(int32_t index) const;
    void Put(Platform::Color color);
    void Show(int32_t index);
    void Begin();
    Routine MakeChange();

    int32_t shown = 0;
    std::optional<Change> waiting;
    bool isChanging = false, isFading = false;
};

// A text written anew with every tick.
class TextRefresher : public Platform::Component {
public:
    Platform::Ref<Platform::Text> Text;                                     // else that of its object
    std::string Format = "{0}";
    void Set(std::function<std::string()> newParameter) { Set("{0}", std::move(newParameter)); }
    void Set(std::string newFormat, std::function<std::string()> newParameter);
    void OnEnable() override;
    void OnDisable() override;
private:
    void Refresh();
    std::function<std::string()> parameter = [] { return ""; };
};

// Calls with every tick while the condition is not what it was when it was set.
class CallbackRefresher : public Platform::Component {
public:
    void Set(std::function<bool()> condition, std::function<void()> call);
    void OnEnable() override;
    void OnDisable() override;
private:
    void Refresh();
    bool before = false;
    std::function<bool()> condition;
    std::function<void()> call;
};

}
