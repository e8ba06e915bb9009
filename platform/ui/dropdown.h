#pragma once

#include "platform/ui/button.h"
#include "platform/ui/text.h"

namespace Qor::Platform {

// Shows the chosen one of several options; a touch opens the list of all.
class Dropdown : public Selectable, public IPointerClick, public IFocus {
public:
    struct Option {
        std::string Text, Sprite;
    };
    Signal<int32_t> OnChange;
    const std::vector<Option>& Options() const { return options; }
    void SetOptions(std::vector<Option> value);
    int32_t Value() const { return value; }
    void SetValue(int32_t index, bool notify = true);                       // kept among the options
    void Show();
    void Hide();
    bool IsOpen() const { return bool(opened); }

    void Awake() override { Refresh(); }
    void OnDisable() override;
    void OnPointerClick(PointerEvent&) override;
    void OnSelect() override {}
    void OnDeselect() override {}
    bool OnKey(Key key) override;                                           // the back key closes the list
private:
    void Refresh();
    Object& AddList(Object& screen);
    void AddOption(Object& list, int32_t index);
    std::vector<Option> options;
    int32_t value = 0;
    Ref<Object> opened;                                                     // covers the whole canvas: a touch beside the list closes it
};

}
