/*
 * Makes dialogs from templates, filling in the texts and tying each answer to its button. Native
 * alerts take the same way through ShowDialog, and only their button's label is set afterwards.
 */
#include "client/shell/alerts.h"

#include "client/shell/back_keys.h"
#include "client/shell/client_handler.h"
#include "platform/content/content.h"
#include "platform/scene/view.h"
#include "platform/ui/button.h"
#include "platform/ui/native_alert_dialog.h"
#include "platform/ui/text.h"

#include <list>

namespace Qor::Client {

using namespace Platform;

Object& ShowDialog(Object& canvas, std::string_view id, const std::string& title, const std::string& description,
                   std::initializer_list<Answer> answers) {
    auto& dialog = canvas.World().The<Content>().Make(id, canvas);
    View parts;
    Link<Text> titleText(parts, "Title"), descriptionText(parts, "Description");
    // The number of buttons varies, and a list leaves the earlier links in place while others are
    // added ahead of Bind.
    std::list<Link<Button>> buttons;
    for (auto& answer : answers) buttons.emplace_back(parts, answer.Button);
    parts.Bind(dialog);
    titleText->SetText(title);
    descriptionText->SetText(description);
    // Buttons and answers advance together, so the second button gets the second call. Each call
    // is copied, because the initializer list ends before any click.
    auto answer = answers.begin();
    for (auto& button : buttons)
        button->OnClick.Add(*button, [dialog = Ref(dialog), call = answer++->Call] {
            dialog->Destroy();
            call();
        });
    // Needs at least one answer, since back() on an empty list is undefined.
    if (auto* hub = ClientHandler::Of(canvas.World())) hub->BackKeys->Add(*buttons.back(), 500);
    canvas.World().The<Input>().DelaySecondTap();                           // it may pay, and is read first
    return dialog;
}

void ShowAlertsOn(Object& canvas) {
    canvas.World().The<NativeAlertDialog>().ShowWith([canvas = Ref(canvas)](auto& alert, auto dismissed) {
        View parts;
        Link<Text> label(parts, "OkButton/Text");
        parts.Bind(ShowDialog(*canvas, "Notifications/Middle_Ok", alert.title, alert.message, {{"OkButton", dismissed}}));
        label->SetText(alert.button);
    });
}

}
