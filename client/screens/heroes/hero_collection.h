#pragma once

#include "client/screens/client_base.h"
#include "engine/foundation/ids.h"

namespace Qor::Client {

// The heroes page.
class HeroCollection : public ClientBase {
public:
    explicit HeroCollection(MetaClient& meta);
    ~HeroCollection() override;
    static void RegisterTypes(Platform::Types& types);

    void GoToHeroCollection();                                              // for the normal party
    void GoToTutorialBattle();                                              // with the tutorial's dungeon chosen and the battle button
    void GoToCachedHeroCollection();                                        // as it was last shown
    void Reset();                                                           // party type normal, sell panel shown
    void ShowPage();                                                        // its tab opens
    void LeavePage(bool toPvP);                                             // back to the plain list, ends an edit unless toPvP
    // heroes came or went: this list and the fort's are built anew
    void InitHeroCollection();
    void MarkHeroSeen(const Engine::HeroId& hero);
    bool IsNew(const Engine::HeroId& hero) const;
    void HandleHeroClick(const Engine::HeroId& hero, bool isPartyClick);    // a tap on a hero's card
    bool SellingHeroes() const;
    bool IsChosenForSale(const Engine::HeroId& hero) const;
    void EnableHeroSellButton();                                            // after the sale's answer
    void DisableHeroSell();                                                 // it succeeded
private:
    struct Parts;
    const std::unique_ptr<Parts> parts;
};

}
