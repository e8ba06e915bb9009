#include "client/store/purchase_dialog.h"

#include "platform/content/content.h"
#include "platform/scene/view.h"
#include "platform/ui/button.h"
#include "platform/ui/text.h"

namespace Qor::Client {

using namespace Platform;

namespace {
struct PurchaseView : View {
    Link<Text> Title{*this, "Title"}, Description{*this, "Description"};
    Link<Button> YesButton{*this, "YesButton"}, NoButton{*this, "NoButton"};
};
}

void AskForPurchasesOn(Object& canvas, LocalBilling& billing) {
    billing.Ask = [canvas = Ref(canvas)](const std::string& question, auto answer) {
        PurchaseView view;
        view.Bind(canvas->World().The<Content>().Make("Notifications/Middle_YesNo", *canvas));
        view.Title->SetText("Purchase");
        view.Description->SetText(question);
        auto answerWith = [&](Button& button, bool isBought) {
            button.OnClick.Add(button, [box = Ref(view.Root()), answer, isBought] {
                box->Destroy();
                answer(isBought);
            });
        };
        answerWith(*view.YesButton, true);
        answerWith(*view.NoButton, false);
    };
}

}
