#include "client/battle/battle_controls.h"

#include "client/battle/battle_screen_view.h"
#include "client/missing.h"
#include "client/ui/tap.h"
#include "engine/battle/battle_engine.h"
#include "engine/foundation/battle_actions.h"

namespace Qor::Client {

using namespace Engine;

BattleControls::BattleControls(BattleClient& battle) : BattlePart(battle) {
    OnTouch<DealAction>(screen.DealButton);
    OnTouch<HitAction>(screen.HitButton);
    OnTouch<StandAction>(screen.StandButton);
    Hide();
}
BattleControls::~BattleControls() { world.Time.Scale = 1; }

template<class Move>
void BattleControls::OnTouch(Platform::Button& button) {
    OnTap(button, [this] {
        auto move = std::make_shared<Move>();
        if constexpr (std::same_as<Move, StandAction>) move->MonsterId = battle.Shown.Target;
        Send(std::move(move));
    });
}

void BattleControls::Open(bool canDeal, bool canHit) {
    canAct = true;
    screen.DealButton->Owner().Parent()->SetActive(canDeal);
    screen.StandButton->Owner().SetActive(true);
    screen.StandButton->Interactable = !canDeal;
    screen.HitButton->Owner().SetActive(true);
    screen.HitButton->Interactable = canHit;
}

void BattleControls::Lock() {
    canAct = false;
    screen.StandButton->Interactable = screen.HitButton->Interactable = false;
}

void BattleControls::SetInteractable(bool value) { screen.CardButtons->Interactable = value; }

void BattleControls::Hide() {
    HideDeal();
    screen.StandButton->Owner().SetActive(false);
    screen.HitButton->Owner().SetActive(false);
}

void BattleControls::HideDeal() { screen.DealButton->Owner().Parent()->SetActive(false); }

bool BattleControls::CanAct() const { return canAct; }

bool BattleControls::Send(std::shared_ptr<BattleAction> action) {
    if (!canAct) return false;
    action->RoomIndex = battle.Shown.RoomIndex;
    rules.SendAction(std::move(action));
    Lock();
    return true;
}

void BattleControls::Touch(const BattleHeroId& hero) { battle.Shown.Hero = hero; }
void BattleControls::Touch(const BattleMonsterId& monster) { battle.Shown.Target = monster; }

void BattleControls::DisableAutoPlay() { Missing(); }
void BattleControls::ExecuteAutoPlay(bool canDeal, bool canHit) { Missing(); }
void BattleControls::AllowAutoPlay(bool allow) { Missing(); }

}
