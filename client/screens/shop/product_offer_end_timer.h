/*
 * Declares a component that counts down to an offer's end in a label. Set Text before Awake, which
 * decides by it whether Update runs; Show may come again with another offer.
 */
#pragma once

#include "engine/foundation/str.h"
#include "engine/fwd.h"
#include "platform/ui/text.h"

#include <memory>

namespace Qor::Client {

// How long an offer still stands. Without a product it waits.
class ProductOfferEndTimer : public Platform::Component {
public:
    Platform::Ref<Platform::Text> Text;
    Engine::Str::TimeFormat TimeFormat = Engine::Str::TimeFormat::Full;

    void Show(std::shared_ptr<const Engine::ProductData> offer);
    void Refresh();
    void Awake() override;
    void Update() override;
private:
    std::shared_ptr<const Engine::ProductData> product;
    int32_t shownSeconds = -1;
};

}
