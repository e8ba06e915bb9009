#pragma once

#include "client/screens/client_base.h"
#include "client/screens/menu/party_cards.h"
#include "client/shell/holds.h"
#include "engine/foundation/ids.h"
#include "platform/scene/routines.h"

#include <functional>
#include <vector>

namespace Qor::Client {

// The player's parties: choosing among them, on the heroes page and before a battle, and changing them on the heroes page.
class PartyEditor : public ClientBase {
public:
    explicit PartyEditor(MetaClient& client);
    ~PartyEditor() override;

    Engine::PartyType Type() const { return type; }                         // whose parties are shown and changed
    void SetType(Engine::PartyType type);
    bool EditingParty() const { return editing; }
    void OpenPartyEdit();                                                   // also from the choice before a battle
    bool ConfirmParty();                                                    // ends the edit; false: refused, it goes on
    void Finish();                                                          // the same, and goes on with the way into a battle
    void ChangePartyTab(int32_t index, bool savePartySelection);            // shows another party
    void Touch(const Engine::HeroId& hero, bool isPartyClick);              // into the party under edit, or out of it
    void ShowPartyCost(bool exceeded);                                      // plays it on the party's size
    Platform::Running LoadParty();                                          // redraws the party as soon as the screen stands
    void RefreshMeter(const std::string& meter, int32_t value, int32_t maxValue, float minLength);          // a bar, where the page has one of that name
    // Puts a hero's card into a slot.
    void InstantiatePartyHero(Platform::Object& parent, std::vector<Platform::Ref<Platform::Object>>& cards, const Engine::HeroId& hero,
                              int32_t index, std::shared_ptr<HeroLayoutCallbacks> callbacks, bool specificSlots, bool forcePvp);
private:
    struct Choice;
    struct Parts;
    void Wire(Choice& choice);
    void Refresh();
    void RefreshChoice(Choice& choice);
    void RefreshStats();
    bool LeavesSomebodyBehind() const;                                      // the first time: alone a hero is beaten
    std::shared_ptr<HeroLayoutCallbacks> Callbacks();
    void FillEmptySlot(int32_t index);                                      // with the last one removed

    const std::unique_ptr<Parts> parts;
    Engine::PartyType type = Engine::PartyType::Normal;
    PartyCards cards;
    std::vector<Engine::HeroId> removed;                                    // by a tap on their card, the latest last
    Hold page;                                                              // the player stays while a party is changed
    bool editing = false;
};

// A number for each element; those without attack are pale.
void ShowAttack(Platform::Object& row, const std::function<int32_t(Engine::Elements)>& total);

}
