#pragma once

#include "client/screens/client_base.h"
#include "client/shell/holds.h"
#include "engine/foundation/ids.h"

namespace Qor::Client {

// The card of a rune that was just made: the player keeps it as it is, or pays for a better one.
class RuneTuning : public ClientBase {
public:
    explicit RuneTuning(MetaClient& client);
    ~RuneTuning() override;

    void Open(const Engine::RuneId& rune, bool isNew);
    bool Waits(const Engine::RuneId& rune) const;                           // for the player to keep it
private:
    struct Parts;
    void Refresh(bool updateCharge);
    void ShowNextQuality(const Engine::Rune& rune);
    void Tune();
    void Keep();
    Routine PlayResult(Engine::RuneId rune, Engine::RuneModificationResult result);
    Routine FillCharge(Engine::RuneId rune);

    const std::unique_ptr<Parts> parts;
    Engine::RuneId shown;
    Holds results;                                                          // one is played: no tuning meanwhile
};

}
