#pragma once

#include "client/fwd.h"
#include "engine/foundation/ids.h"
#include "platform/scene/signal.h"

#include <memory>
#include <vector>

namespace Qor::Client {

// The bar below a list of runes: the player picks some of them, sees what they would give, and takes them apart together.
class RuneDismantling : public Platform::Living {
public:
    struct Manner {
        std::string Label;                                                  // in front of their number
        int32_t BackPriority = 0;                                           // of the button that ends the picking
        bool EndsWithRequest = false;                                       // else with its result, which somebody else sees
    };
    RuneDismantling(MetaClient& client, Platform::Object& bar, Manner manner);
    ~RuneDismantling() override;

    Platform::Signal<> Changed;                                             // other runes are picked
    bool IsOn() const { return isOn; }
    bool Has(const Engine::RuneId& rune) const;
    void Toggle(const Engine::RuneId& rune);
    void Begin();
    void End();
private:
    struct Parts;
    void Dismantle();
    void Show();
    MetaClient& meta;
    const std::unique_ptr<Parts> parts;
    const Manner manner;
    std::vector<Engine::RuneId> picked;                                     // in the order of the touches
    bool isOn = false;
};

}
