#include "client/battle/battle_controls.h"

#include "client/battle/ability_menu.h"
#include "client/battle/battle_items.h"
#include "client/battle/battle_screen_view.h"
#include "client/battle/damage_preview.h"
#include "client/battle/hero_field.h"
#include "client/battle/monster_info.h"
#include "client/shell/client_handler.h"
#include "client/shell/power_manager.h"
#include "client/ui/tap.h"
#include "client/visuals/info_client.h"
#include "engine/battle/battle_engine.h"
#include "engine/messages/battle_actions.h"
#include "platform/audio/audio.h"
#include "platform/ui/input.h"

namespace Qor::Client {

using namespace Engine;

BattleControls::BattleControls(BattleClient& battle) : BattlePart(battle) {
    auto onTap = [this](Platform::Button& button, void (BattleControls::*move)()) {
        OnTap(button, [this, move] {
            this->battle.AbilityMenu->Hide();
            DisableAutoPlay();
            world.The<Platform::Input>().DelaySecondTap();                  // after Deal it would strike, or draw more
            (this->*move)();
        });
        button.IsAwaited = true;
    };
    onTap(screen.DealButton, &BattleControls::Deal);
    onTap(screen.HitButton, &BattleControls::Hit);
    onTap(screen.StandButton, &BattleControls::Stand);
    OnTap(screen.AutoPlayButton, [this] { EnableAutoPlay(); });
    OnTap(screen.AutoPlayDisableButton, [this] { DisableAutoPlay(); });
    OnTap(screen.SpeedButton, [this] { SetSpeed(speed + 1); });
    DisableAutoPlay();
    SetSpeed(1);
    Hide();
}
BattleControls::~BattleControls() { world.The<PowerManager>().SetTimeScale(1); }

// --- buttons --------------------------------------------------------------------------------------------------------------

static bool CanSpoil(const Hand& hand) {                                    // could the next card make it worse?
    static constexpr int32_t highest = 10;                                  // an ace counts one then
    return hand.BestValue() + highest > Hand::Limit;
}

int32_t BattleControls::Open(bool mayDeal, bool mayHit) {
    canAct = mayDeal || mayHit;                                             // a fallen party only answers a question
    canDeal = mayDeal;
    canHit = mayHit;
    screen.DealButton->Owner().Parent()->SetActive(canDeal);
    screen.StandButton->Owner().SetActive(true);
    screen.StandButton->Interactable = canHit;
    screen.HitButton->Owner().SetActive(true);
    screen.HitButton->Interactable = canHit;
    screen.HitButton->IsAwaited = !CanSpoil(battle.Shown.Hand);             // a hasty second tap was meant for the hand before
    if (!screen.HitButton->IsAwaited) world.The<Platform::Input>().Renew(screen.HitButton->Owner());
    SetInteractable(true);
    return ++moves;
}

void BattleControls::Lock() {
    canAct = false;
    screen.StandButton->Interactable = screen.HitButton->Interactable = false;
    screen.HitButton->IsAwaited = false;                                    // a finger that comes down now was meant for this hand
}

void BattleControls::SetInteractable(bool value) { screen.CardButtons->Interactable = value; }

void BattleControls::Hide() {
    HideDeal();
    screen.StandButton->Owner().SetActive(false);
    screen.HitButton->Owner().SetActive(false);
}

void BattleControls::HideDeal() { screen.DealButton->Owner().Parent()->SetActive(false); }

// Beyond the highest it begins anew.
void BattleControls::SetSpeed(int32_t value) {
    static constexpr int32_t highest = 3;
    speed = value > highest ? 1 : value;
    world.The<PowerManager>().SetTimeScale(float(speed));
    int32_t number = 0;
    for (auto& arrow : screen.SpeedArrows->Children()) arrow->SetActive(number++ < speed);
}

// --- moves ----------------------------------------------------------------------------------------------------------------

bool BattleControls::Send(std::shared_ptr<BattleAction> action) {
    if (!canAct) return false;
    action->RoomIndex = battle.Shown.RoomIndex;
    rules.SendAction(std::move(action));
    Lock();
    hub.InfoClient->CloseCurrentInfo();
    return true;
}

bool BattleControls::Cast(const BattleHeroId& hero, bool combo) {
    auto cast = [&]<class Ability>(std::shared_ptr<Ability> action) {
        action->HeroId = action->TargetHeroId = hero;
        action->MonsterId = battle.Shown.Target;
        return Send(std::move(action));
    };
    return combo ? cast(std::make_shared<UseComboAbilityAction>()) : cast(std::make_shared<UseSpecialAbilityAction>());
}

void BattleControls::Deal() {
    if (!Send(std::make_shared<DealAction>())) return;
    HideDeal();
    battle.BattleItems->Hide();
}

void BattleControls::Hit() { Send(std::make_shared<HitAction>()); }

void BattleControls::Stand() {
    auto stand = std::make_shared<StandAction>();
    stand->MonsterId = battle.Shown.Target;
    if (!Send(std::move(stand))) return;
    battle.AbilityMenu->DisableSkillUi();
    battle.HeroField->RefreshAbilities(false);
    battle.MonsterInfo->HidePanel();
    battle.MonsterInfo->RefreshNoTargetInfo(false);
    world.The<Platform::Audio>().Stop("UIShuffle");
    battle.DamagePreview->Show(std::make_shared<BattleState>(rules.State()), battle.MonsterInfo->Monster());
}

void BattleControls::CheatBlackJack() { Send(std::make_shared<CheatBlackjackAction>()); }
void BattleControls::CheatWinRoom() { Send(std::make_shared<CheatWinRoomAction>()); }
void BattleControls::CheatAce(Elements element) {
    auto ace = std::make_shared<CheatAceAction>();
    ace->Element = element;
    Send(std::move(ace));
}

// --- touches of figures ---------------------------------------------------------------------------------------------------

void BattleControls::Touch(const BattleHeroId& hero) {
    world.The<Platform::Input>().IgnoreSecondTap();                         // it would take back what the first one did
    battle.Shown.Hero = hero;
    if (!battle.BattleItems->TryUseItem(hero)) battle.AbilityMenu->Toggle(hero);
}

// Nobody else can be aimed at while a monster taunts: it draws all blows, unless it hides.
BattleMonsterId BattleControls::StruckInsteadOf(const BattleMonsterId& monster) const {
    auto state = rules.State();
    auto has = [&](const BattleMonsterId& id, ActorStatus status) { return HasAny(state.GetActorStatus(id), status); };
    auto live = rules.LiveMonsters();
    auto taunting = std::ranges::find_if(live, [&](auto& id) { return has(id, ActorStatus::Taunting) && !has(id, ActorStatus::Hidden); });
    return taunting == live.end() || monster.IsEmpty() || has(monster, ActorStatus::Taunting) ? monster : *taunting;
}

void BattleControls::Touch(const BattleMonsterId& monster) {
    auto state = rules.State();
    if (state.GetMonsterHealth(monster) < 1 || HasAny(state.GetActorStatus(monster), ActorStatus::Hidden)) return;
    if (StruckInsteadOf(monster) != monster) return;
    bool isChosen = std::exchange(battle.Shown.Target, monster) == monster;
    if (!isChosen && battle.MonsterInfo->Monster() == monster) battle.MonsterInfo->HideMonsterInfo();     // untouched: it draws all blows
    battle.MonsterInfo->ShowMonsterInfo(monster, true);
}

}
