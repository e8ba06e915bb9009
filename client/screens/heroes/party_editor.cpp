#include "client/screens/heroes/party_editor.h"

#include "client/missing.h"
#include "platform/scene/view.h"

namespace Qor::Client {

struct PartyEditor::Parts : Platform::View {};
void PartyEditor::RegisterTypes(Platform::Types&) {}
PartyEditor::PartyEditor(MetaClient& meta) : ClientBase(meta,
                         Engine::ScreenType::HeroCollection) {}
PartyEditor::~PartyEditor() = default;
bool PartyEditor::EditingParty() const { return Missing(); }
bool PartyEditor::ConfirmParty(bool showSellButton) { return Missing(); }
void PartyEditor::ChangePartyTab(int32_t index, bool savePartySelection) { Missing(); }
void PartyEditor::OpenPartyEdit(bool keepNavigationState) { Missing(); }
void PartyEditor::ShowPartyCost(bool exceeded) { Missing(); }
Platform::Running PartyEditor::LoadParty() { return Missing(); }
void PartyEditor::InstantiatePartyHero(Platform::Object& parent, std::vector<Platform::Ref<Platform::Object>>& cards,
                                       const Engine::HeroId& hero, int32_t index, std::shared_ptr<HeroLayoutCallbacks> callbacks,
                                       bool specificSlots, bool forcePvp) { Missing(); }
void PartyEditor::AddEmptySlotHandler(Platform::Object& partySlots, int32_t index) { Missing(); }
void PartyEditor::SetAttackPowerStat(Engine::Elements element, bool pvp) { Missing(); }
Platform::Ref<Platform::Object> PartyEditor::LeaderCard() const { return Missing(); }

}
