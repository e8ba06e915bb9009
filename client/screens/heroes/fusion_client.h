#pragma once

#include "client/screens/client_base.h"
#include "client/screens/heroes/fusion_result.h"

namespace Qor::Client {

// The panel in which a hero is trained: others give him their experience, and are gone.
class FusionClient : public ClientBase {
public:
    explicit FusionClient(MetaClient& client);
    ~FusionClient() override;

    void OpenFusePanel();                                                   // for the hero whose details are open
    bool IsFusionSacrifice(const Engine::HeroId& hero) const;               // chosen in the open panel
    void ShowFusionResults(const Engine::HeroFuseData& fusion) { result.Show(fusion); }
private:
    struct Parts;
    void CloseFusePanel();
    void InitList();
    std::string InUseText(const Engine::HeroId& hero) const;
    void Choose(const Engine::HeroId& hero);
    void Add(const Engine::HeroId& hero);
    void RefreshFusionStats();
    int32_t ExperienceOfChosen() const;                                     // without the luck that the rules add
    void TryFusion();
    void Fuse();

    const std::unique_ptr<Parts> parts;
    FusionResult result;
    Engine::HeroId target;
    std::vector<Engine::HeroId> chosen;
};

}
