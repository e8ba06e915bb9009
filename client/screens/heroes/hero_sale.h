#pragma once

#include "client/screens/client_base.h"
#include "client/screens/heroes/sale_choice.h"

#include <functional>
#include <memory>
#include <vector>

namespace Qor::Client {

// What has just been found is sold from where it lies: one button chooses all that can go, another sells what is still chosen.
class HeroSale : public ClientBase {
public:
    HeroSale(MetaClient& client, Platform::Object& place, std::function<void()> changed);    // where its buttons are
    ~HeroSale() override;

    std::vector<SaleChoice::Item> Finds;                                    // what can be chosen
    SaleChoice Choice;
    std::shared_ptr<HeroLayoutCallbacks> Cards();                           // of the heroes
    void Touch(const SaleChoice::Item& find);                               // chooses it or not; else the player looks at the hero
    void Refresh();
    void End();
    bool IsOn() const { return isOn; }
    bool IsPossible() const;
private:
    struct Parts;
    void Begin();
    void Ask();
    void Sell();
    const std::unique_ptr<Parts> parts;
    const std::function<void()> changed;
    bool isOn = false;
};

}
