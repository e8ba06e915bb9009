#pragma once

#include "client/screens/client_base.h"
#include "client/screens/heroes/superior_hero_result.h"

namespace Qor::Client {

class SacrificePanel;

// The altar: heroes that can only be made, from others of the player's.
class SuperiorHeroes : public ClientBase {
public:
    explicit SuperiorHeroes(MetaClient& client);
    ~SuperiorHeroes() override;
    static void RegisterTypes(Platform::Types& types);

    void OpenSuperiorHeroScreen();                                          // with a recipe
    void RefreshPlayer() override;
private:
    struct Parts;
    struct Progress { int32_t Required = 0, Available = 0, Chosen = 0; };   // heroes for all materials together
    std::vector<Engine::HeroDataId> OfElement(std::vector<Engine::HeroDataId> heroes) const;
    void SetElementFilter(Engine::Elements element);
    void InitList();
    void Show(const Engine::HeroDataId& hero);
    void ShowHero();
    void ShowCosts();
    void ShowProgress();
    void Craft();

    bool IsValidSacrifice(const Engine::HeroId& hero, bool inUseIsValid) const;
    std::vector<Engine::HeroId> AvailableFor(const Engine::HeroSacrificeData& material) const;
    bool IsWithinReach(const Engine::HeroDataId& recipe) const;
    int32_t CountWithinReach(Engine::Elements element) const;
    Progress ProgressOf(const Engine::HeroDataId& recipe) const;
    int32_t CountTaken() const;

    const std::unique_ptr<Parts> parts;
    const std::unique_ptr<SacrificePanel> sacrifices;
    SuperiorHeroResult result;
    Engine::Elements element = Engine::Elements::All;                       // whose recipes are listed
    Engine::HeroDataId current;                                             // the recipe shown; empty: there is none
};

}
