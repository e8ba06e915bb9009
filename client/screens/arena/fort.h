#pragma once

#include "client/screens/client_base.h"
#include "client/screens/menu/party_cards.h"

namespace Qor::Client {

// How strong the defence stands, what the next wall costs, and who stands on it.
class Fort : public ClientBase {
public:
    explicit Fort(MetaClient& client);
    ~Fort() override;

    void OpenFortScreen();
    void InitPvPHeroCollection();                                           // its list is built anew, hidden when next shown
    bool EditingPvPParty() const { return editing; }
    void Touch(const Engine::HeroId& hero, bool isPartyClick);              // into the defence, or out of it
    void ShowPartyCost(bool exceeded);                                      // plays it on the party's size
    void RefreshParty();                                                    // the defence has changed
    void ShowDefence(PartyCards& cards, Platform::Object& places, bool showLevel) const;
private:
    struct Parts;
    void CloseFortScreen();
    void RefreshFortScreen();
    void ShowUpgrade();
    void ShowStats();
    void OpenPvPPartyEdit();
    bool ConfirmPvPParty();                                                 // false: refused, the edit goes on
    void SetEditing(bool value);
    void FillEmptySlot(int32_t index);
    void Leave();                                                           // however the window was closed
    std::shared_ptr<HeroLayoutCallbacks> ListCards() const;
    std::shared_ptr<HeroLayoutCallbacks> DefenderCards(bool showLevel) const;

    const std::unique_ptr<Parts> parts;
    PartyCards cards;
    std::vector<Engine::HeroId> removed;                                    // by a tap on their card, the latest last
    bool editing = false, isStale = true;
};

}
