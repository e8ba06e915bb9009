#pragma once

#include "platform/ui/input_field.h"

namespace Qor::Client {

// A field that tells when it is touched, and when that happens while somebody already writes in it.
class SubmitInputField : public Platform::InputField {
public:
    Platform::Signal<> OnClick, OnClickDone;
    void OnPointerClick(Platform::PointerEvent& event) override {
        InputField::OnPointerClick(event);
        bool isFirst = std::exchange(firstClick, false);
        OnClick();
        if (!isFirst) OnClickDone();
    }
    void OnDeselect() override {
        InputField::OnDeselect();
        firstClick = true;
    }
private:
    bool firstClick = true;                                                 // since it got the focus
};

}
