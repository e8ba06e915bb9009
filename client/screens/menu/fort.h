#pragma once

#include "client/screens/client_base.h"

namespace Qor::Client {

// The defence party.
class Fort : public ClientBase {
public:
    explicit Fort(MetaClient& meta);
    ~Fort() override;
    static void RegisterTypes(Platform::Types& types);

    void InitPvPHeroCollection();                                           // its list is built anew, hidden when next shown
    bool EditingPvPParty() const;
    bool IsSlotEmpty(int32_t index) const;
    void ShowPartyCost(bool exceeded);                                      // plays it on the party's size
private:
    struct Parts;
    const std::unique_ptr<Parts> parts;
};

}
