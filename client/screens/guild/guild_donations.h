#pragma once

#include "client/screens/client_base.h"
#include "client/shell/holds.h"
#include "engine/foundation/ids.h"

#include <vector>

namespace Qor::Client {

// Members ask for help and give it: heroes for one who shall learn, draughts for one who has fallen. Both panels lie over the guild page.
class GuildDonations : public ClientBase {
public:
    explicit GuildDonations(MetaClient& client);
    ~GuildDonations() override;

    void OpenFuseRequestSelection();                                        // a hero for the player's own request
    void PostGuildFuseRequest();                                            // again, for the hero picked last
    void OpenHeroDonateSelection(const Engine::PlayerId& requester);
    void OpenReviveDonateSelection(const Engine::PlayerId& requester);
    void Close();                                                           // the donation or request is over
    void CloseFor(const Engine::PlayerId& helped);                          // unless somebody else is served meanwhile
private:
    struct HeroParts;
    struct ItemParts;
    void OpenHeroes(const Engine::PlayerId& newRequester);
    void FillHeroes();
    void Pick(const Engine::HeroId& hero);
    std::string InUse(const Engine::HeroId& hero) const;                    // why it can't be picked, as the last word of a text's key
    void RefreshHeroes();                                                   // who is picked, and what that brings
    void Request();
    void DonateHeroes();
    void ForgetTarget();                                                    // when it can't learn any more

    std::shared_ptr<Pb::Game::MazeReviveRequest> FindReviveRequest() const;
    void Pick(const Engine::ItemDataId& item);
    void RefreshItems();
    void DonateItem();
    void HoldPage(bool value);

    const std::unique_ptr<HeroParts> heroes;
    const std::unique_ptr<ItemParts> items;
    Hold page;
    Engine::PlayerId requester;                                             // whom the open panel serves
    Engine::HeroId target;                                                  // of the own request; stays picked for the next one
    std::vector<Engine::HeroId> donations;                                  // one at most
    Engine::ItemDataId item;
};

}
