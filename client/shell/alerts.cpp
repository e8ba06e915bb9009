#include "client/shell/alerts.h"

#include "platform/content/content.h"
#include "platform/scene/view.h"
#include "platform/ui/button.h"
#include "platform/ui/native_alert_dialog.h"
#include "platform/ui/text.h"

namespace Qor::Client {

using namespace Platform;

struct AlertView : View {
    Link<Text> Title{*this, "Title"}, Description{*this, "Description"}, ButtonText{*this, "OkButton/Text"};
    Link<Button> OkButton{*this, "OkButton"};
};

void ShowAlertsOn(Object& canvas) {
    canvas.World().The<NativeAlertDialog>().Show = [canvas = Ref(canvas)](auto& alert, auto dismissed) {
        AlertView view;
        view.Bind(canvas->World().The<Content>().Make("Notifications/Middle_Ok", *canvas));
        view.Title->SetText(alert.title);
        view.Description->SetText(alert.message);
        view.ButtonText->SetText(alert.button);
        view.OkButton->OnClick.Add(*view.OkButton, [box = Ref(view.Root()), dismissed] {
            box->Destroy();
            dismissed();
        });
    };
}

}
