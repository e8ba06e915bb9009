#pragma once

#include "client/screens/client_base.h"
#include "client/screens/heroes/evolve_result.h"
#include "engine/foundation/ids.h"

namespace Qor::Client {

class SacrificePanel;

// The tab on which a hero evolves.
class EvolveClient : public ClientBase {
public:
    explicit EvolveClient(MetaClient& client);
    ~EvolveClient() override;
    void RefreshPlayer() override;
private:
    struct Parts;
    bool MayGo(const Engine::HeroId& hero, Engine::HeroSacrificeType type, bool inUseIsValid) const;
    void TakeHero();                                                        // the one whose details have been opened
    void Show();
    void ShowPrices(const Engine::Hero& hero, bool canEvolve);
    void ShowReason();                                                      // why it can't be
    void Leave();
    void TryEvolve();
    void Evolve();

    const std::unique_ptr<Parts> parts;
    const std::unique_ptr<SacrificePanel> sacrifices;
    EvolveResult result;
    Engine::HeroId hero;                                                    // whose materials are shown; empty while nobody's details are
    bool isOpen = false;
};

}
