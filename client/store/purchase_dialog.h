#pragma once

#include "client/store/local_billing.h"
#include "platform/scene/object.h"

namespace Qor::Client {

// Asks on this canvas, above everything, whether to buy what the stand-in sells.
void AskForPurchasesOn(Platform::Object& canvas, LocalBilling& billing);

}
