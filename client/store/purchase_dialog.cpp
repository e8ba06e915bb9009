/*
 * Shows the purchase question as a dialog with two buttons that share one answer object. Pressing
 * either tells the billing what was chosen; if the last holder of the object goes without a press,
 * its destructor says no.
 */
#include "client/store/purchase_dialog.h"

#include "client/shell/alerts.h"
#include "engine/foundation/localization.h"

namespace Qor::Client {

// Answers once. A question that goes with its screen has been declined.
class PurchaseAnswer {
public:
    explicit PurchaseAnswer(std::function<void(bool)> tell) : tell(std::move(tell)) {}
    ~PurchaseAnswer() { Give(false); }
    void Give(bool isBought) {
        // Emptying tell before the call makes a second press, or the destructor after a press, do
        // nothing.
        if (auto call = std::exchange(tell, nullptr)) call(isBought);
    }
private:
    std::function<void(bool)> tell;
};

void AskForPurchasesOn(Platform::Object& canvas, LocalBilling& billing) {
    billing.Ask = [canvas = Platform::Ref(canvas)](const std::string& question, auto tell) {
        auto answer = std::make_shared<PurchaseAnswer>(std::move(tell));
        ShowDialog(*canvas, "Notifications/Middle_YesNo", Engine::GetLocalization("device.purchase.title"), question,
                   {{"YesButton", [answer] { answer->Give(true); }}, {"NoButton", [answer] { answer->Give(false); }}});
    };
}

}
