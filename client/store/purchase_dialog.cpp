#include "client/store/purchase_dialog.h"

#include "client/shell/alerts.h"

namespace Qor::Client {

void AskForPurchasesOn(Platform::Object& canvas, LocalBilling& billing) {
    billing.Ask = [canvas = Platform::Ref(canvas)](const std::string& question, auto answer) {
        ShowDialog(*canvas, "Notifications/Middle_YesNo", "Purchase", question,
                   {{"YesButton", [answer] { answer(true); }}, {"NoButton", [answer] { answer(false); }}});
    };
}

}
