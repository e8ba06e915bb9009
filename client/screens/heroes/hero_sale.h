#pragma once

#include "client/screens/client_base.h"
#include "engine/foundation/ids.h"

#include <functional>
#include <memory>
#include <vector>

namespace Qor::Client {

// Heroes that have just been found are sold from where they lie: the first press chooses all that can go, the second sells who is still chosen.
class HeroSale : public ClientBase {
public:
    HeroSale(MetaClient& client, Platform::Object& place, std::function<void()> changed);    // where its buttons are
    ~HeroSale() override;

    std::vector<Engine::HeroId> Heroes;                                     // who can be chosen
    std::shared_ptr<HeroLayoutCallbacks> Cards();                           // of theirs
    void Touch(const Engine::HeroId& hero);                                 // chooses him or not; else the player looks at him
    void Refresh();
    void End();
    bool IsOn() const { return isOn; }
    bool IsPossible() const;
private:
    struct Parts;
    void Sell();
    const std::unique_ptr<Parts> parts;
    const std::function<void()> changed;
    std::vector<Engine::HeroId> chosen;
    bool isOn = false;
};

}
