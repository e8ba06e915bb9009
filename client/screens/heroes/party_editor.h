#pragma once

#include "client/screens/client_base.h"
#include "client/shell/holds.h"
#include "engine/foundation/ids.h"
#include "platform/scene/routines.h"

namespace Qor::Client {

// The parties on the heroes page.
class PartyEditor : public ClientBase {
public:
    explicit PartyEditor(MetaClient& meta);
    ~PartyEditor() override;
    static void RegisterTypes(Platform::Types& types);

    bool EditingParty() const { return editing; }
    bool ConfirmParty(bool showSellButton);                                 // ends the edit; false: refused, it goes on
    void ChangePartyTab(int32_t index, bool savePartySelection);            // shows another party
    void OpenPartyEdit(bool keepNavigationState);
    void Touch(const Engine::HeroId& hero, bool isPartyClick);              // into the party, or out of it
    void ShowPartyCost(bool exceeded);                                      // plays it on the party's size
    Platform::Running LoadParty();                                          // redraws the party as soon as the screen stands
    // Puts a hero's card into a slot.
    void InstantiatePartyHero(Platform::Object& parent, std::vector<Platform::Ref<Platform::Object>>& cards, const Engine::HeroId& hero,
                              int32_t index, std::shared_ptr<HeroLayoutCallbacks> callbacks, bool specificSlots, bool forcePvp);
    void AddEmptySlotHandler(Platform::Object& partySlots, int32_t index);  // a tap on the empty slot brings the last removed hero
    void SetAttackPowerStat(Engine::Elements element, bool pvp);            // one number of the attack row
    Platform::Ref<Platform::Object> LeaderCard() const;                     // the card in the first slot; none when empty
private:
    struct Parts;
    void Refresh();
    void RefreshTabs();
    void RefreshStats();
    std::shared_ptr<HeroLayoutCallbacks> Callbacks();
    const std::unique_ptr<Parts> parts;
    std::vector<Platform::Ref<Platform::Object>> cards;                     // one for each slot
    std::vector<Engine::HeroId> shown;                                      // whose they are
    std::vector<Engine::HeroId> removed;                                    // by a tap on their card, the latest last
    Hold page;                                                              // the player stays while a party is changed
    bool editing = false;
};

}
