#pragma once

#include "platform/ui/button.h"
#include "platform/ui/text.h"

namespace Qor::Platform {

// One line that the player writes. Enter or a touch elsewhere ends the editing, the back key takes it back.
class InputField : public Selectable, public IPointerClick, public IFocus {
public:
    enum class Keyboard : uint8_t { None, Open, Done, Cancelled };          // of the present or the last editing

    Ref<Text> TextPart;
    Ref<Object> Placeholder;                                                // seen while nothing is written
    Signal<const std::string&> OnChange;
    Signal<const std::string&> OnEndEdit;                                   // not told when the editing was taken back
    Signal<const std::string&> OnKeyboardDone;                              // finished with Enter: once for each text
    const std::string& GetText() const { return text; }
    void SetText(std::string value, bool notify = true);
    Keyboard KeyboardState() const { return keyboard; }

    void Awake() override { Refresh(); }
    void OnDisable() override;
    void OnPointerClick(PointerEvent&) override {}
    void OnSelect() override;
    void OnDeselect() override;
    void OnText(std::string_view typed) override;
    bool OnKey(Key key) override;
private:
    void Finish(Keyboard result);
    void Edited();
    void Refresh();
    std::string text, before;
    size_t caret = 0;
    Keyboard keyboard = Keyboard::None;
};

}
