/*
 * Writes the time an offer has left into a label, and only when the number of seconds has changed.
 * Show takes the offer and writes at once; from then on Update does so while the label is on
 * display.
 */
#include "client/screens/shop/product_offer_end_timer.h"

#include "client/shell/client_handler.h"
#include "client/ui/widgets/display_helpers.h"
#include "client/visuals/texts.h"
#include "engine/config/product_data.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/rules/shop/offer_engine.h"

namespace Qor::Client {

using namespace Engine;

// Without a label the component stays off, as Update uses Text unchecked.
void ProductOfferEndTimer::Awake() { SetEnabled(bool(Text)); }

void ProductOfferEndTimer::Show(std::shared_ptr<const ProductData> offer) {
    product = std::move(offer);
    // The seconds are never below 0, so -1 forces the next Refresh to write.
    shownSeconds = -1;
    Refresh();
}

void ProductOfferEndTimer::Update() {
    if (product && IsOnDisplay(Text->Owner())) Refresh();                   // long lists hold many offers
}

void ProductOfferEndTimer::Refresh() {
    auto* hub = ClientHandler::Of(World());
    if (!product || !hub || !Text) return;
    auto& metagame = hub->Game.Metagame();
    int32_t seconds = std::max(metagame.OfferEngine->SecondsUntilOfferEnd(*product), 0);
    if (std::exchange(shownSeconds, seconds) == seconds) return;
    std::string time;
    Str::AppendFormatToTime(time, metagame, seconds, true, false, TimeFormat);
    Text->SetText(seconds < 1 ? InAmountColor(false, time) : time);
}

}
