#pragma once

#include "client/screens/chests/chest_finds.h"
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
    void EndSelling();
    struct Parts;                                                           // of the screen's "Summary"
private:
    struct Card;
    void Add(ChestFind find);
    void TouchCard(Card& card);
    void BeginSelling();
    void Sell();
    void Refresh();
    bool CanSell(const ChestFind& find) const;
    bool IsGone(const ChestFind& find) const;                               // sold, or used up

    MetaClient& meta;
    Engine::Metagame& metagame;
    const std::unique_ptr<Parts> parts;
    std::vector<std::unique_ptr<Card>> cards;
    bool isSelling = false, touched = false;
};

}
