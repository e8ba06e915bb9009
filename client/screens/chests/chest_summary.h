#pragma once

#include "client/screens/chests/chest_finds.h"
#include "client/screens/heroes/hero_sale.h"
#include "core/routine.h"
#include "platform/scene/ref.h"

#include <memory>
#include <vector>

namespace Qor::Client {

// All that was in a chest. Its heroes and runes can be sold at once.
class ChestSummary : public Platform::Living {
public:
    ChestSummary(MetaClient& client, Platform::Object& panel);
    ~ChestSummary() override;

    Routine Show(std::vector<ChestFind> finds);                             // until the player has seen enough
    void Hide();
    void Touch() { touched = true; }                                        // what a touch beside the finds does
    void EndSelling() { sale.End(); }
    struct Parts;                                                           // of the screen's "Summary"
private:
    struct Card;
    void Add(ChestFind find);
    void TouchCard(const Card& card);
    void Refresh();

    MetaClient& meta;
    const std::unique_ptr<Parts> parts;
    std::vector<std::unique_ptr<Card>> cards;
    HeroSale sale;
    bool touched = false;
};

}
