#pragma once

#include "platform/scene/object.h"

#include <functional>
#include <initializer_list>
#include <string>
#include <string_view>

namespace Qor::Client {

// A button of a dialog's template, and what follows when it has closed the dialog.
struct Answer {
    std::string Button;
    std::function<void()> Call;
};

// Makes a dialog from a template such as "Notifications/Middle_YesNo", above everything on this canvas. Its last answer declines:
// the back key gives it.
Platform::Object& ShowDialog(Platform::Object& canvas, std::string_view id, const std::string& title, const std::string& description,
                             std::initializer_list<Answer> answers);

// Alerts that need no screen are drawn above everything on this canvas.
void ShowAlertsOn(Platform::Object& canvas);

}
