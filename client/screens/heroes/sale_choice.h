#pragma once

#include "client/fwd.h"
#include "engine/foundation/ids.h"

#include <string>
#include <variant>
#include <vector>

namespace Qor::Client {

// What the player wants to sell: his own heroes and runes.
class SaleChoice {
public:
    using Item = std::variant<Engine::HeroId, Engine::RuneId>;
    explicit SaleChoice(Engine::Metagame& metagame) : metagame(metagame) {}

    bool CanSell(const Item& item) const;
    bool IsGone(const Item& item) const;                                    // sold, or used up
    bool Has(const Item& item) const;
    void Touch(const Item& item);                                           // takes it, or puts it back
    void Clear() { chosen.clear(); }
    size_t Count() const { return chosen.size(); }
    bool LeavesTooFew() const;                                              // so nobody of them can be sold
    std::vector<Engine::HeroId> Heroes() const;
    std::vector<Engine::RuneId> Runes() const;
    int32_t Gold() const;                                                   // that they bring
    std::string Action() const;                                             // of the button that sells: "Sell 3"
private:
    Engine::Metagame& metagame;
    std::vector<Item> chosen;
};

}
