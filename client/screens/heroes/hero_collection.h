#pragma once

#include "client/screens/client_base.h"
#include "client/screens/heroes/sale_choice.h"
#include "client/shell/holds.h"
#include "engine/foundation/ids.h"

#include <vector>

namespace Qor::Client {

// The heroes page: all heroes, and the party above them. It also sells heroes, and leads into the first battle.
class HeroCollection : public ClientBase {
public:
    explicit HeroCollection(MetaClient& client);
    ~HeroCollection() override;
    static void RegisterTypes(Platform::Types& types);

    void GoToHeroCollection();                                              // newcomers find the way into their first battle there
    void ShowPage();                                                        // its tab opens
    void LeavePage();                                                       // back to the plain list
    void InitHeroCollection();                                              // begins anew, at its top; the fort's list, too
    void RefreshHeroCollection();                                           // heroes came or went under the player's eyes: it keeps its place
    void MarkHeroSeen(const Engine::HeroId& hero);
    bool IsNew(const Engine::HeroId& hero) const;
    void HandleHeroClick(const Engine::HeroId& hero, bool isPartyClick);    // a tap on a hero's card
    std::vector<Engine::HeroId> ShownHeroes() const;                        // as filtered and sorted by the player
    std::shared_ptr<HeroLayoutCallbacks> OwnCards() const;                  // what all cards of own heroes tell: chosen for sale, can be improved
    std::string CountText() const;                                          // how many heroes there are, and may be
    void RefreshCards();                                                    // each asks again what it shows
    void ShowTools();                                                       // the buttons for what the player is doing
    bool SellingHeroes() const { return selling; }
    bool IsChosenForSale(const Engine::HeroId& hero) const { return sale.Has(hero); }
    bool IsInUse(const Engine::HeroId& hero) const;                         // neither to be sold nor to join the party under edit
    std::string InUseText(const Engine::HeroId& hero) const;
    std::string PartyText(const Engine::HeroId& hero) const;                // in which party a member is
    void EnableHeroSellButton();                                            // after the sale's answer
    void DisableHeroSell();                                                 // it succeeded
    Platform::Ref<Platform::Object> InstantiateCollectionHero(const Engine::HeroId& hero);       // a loose card, marked when for sale
    struct MoreRoom {
        int32_t Purchases, Gems, Places;
    };
    MoreRoom RoomToBuy() const;                                             // at least one step, and enough for the heroes there are
    bool LeadsToBattle() const;                                             // the player's first: no way leads elsewhere until then
private:
    struct Parts;
    void FillList();
    void ShowCount();
    std::shared_ptr<HeroLayoutCallbacks> Callbacks();
    void AskForMoreRoom();
    void HandleMazeHeroClick(const Engine::HeroId& hero);
    void EnableHeroSell();
    void AskToSell();
    void Sell();
    void RefreshSale();

    const std::unique_ptr<Parts> parts;
    SaleChoice sale;
    std::vector<Engine::HeroId> unseen;                                     // new ones keep their mark while the player is here
    Hold page;                                                              // no other page before the first battle
    bool selling = false, isSaleSent = false, isShown = false;
};

}
