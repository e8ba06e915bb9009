/*
 * Shows the heroes' strike in order: the table is cleared, the blows fall, monsters die, and those
 * that can strike back. Deactivations and new tokens run beside the blows, while blows, deaths and
 * counterattacks are each awaited. At the end the tutorial is moved on, and mana, board and hand
 * are reset for what follows.
 */
#include "client/battle/stand_events.h"

#include "client/battle/board.h"
#include "client/battle/deck.h"
#include "client/battle/monster_attack_events.h"
#include "client/battle/monster_field.h"
#include "client/battle/party_bars.h"
#include "client/screens/meta_client.h"
#include "client/screens/options/tutorial_client.h"
#include "client/shell/client_handler.h"
#include "engine/messages/battle_events.h"
#include "platform/audio/audio.h"
#include "platform/scene/world.h"

namespace Qor::Client {

using namespace Engine;

StandEvents::StandEvents(BattleClient& battle) : BattlePart(battle) {}

Routine StandEvents::HandleEvent(const StandEvent& event) {
    // A local of the coroutine, so it lives across all the waits below.
    auto hold = battle.HoldEvents();                                        // until the blows have been shown
    battle.MonsterField->ForgetShieldIcons();
    battle.Deck->StopDrawing();
    battle.Deck->ForgetHand();
    battle.Board->EndSupercharge();
    battle.Board->Clear();
    battle.Start(battle.ShowAll(event.DeactivateEvents));                   // beside: nobody waits for these
    battle.Start(battle.ShowAll(event.HeroTokensAddedEvents, 0, 0.6f));
    battle.Start(battle.ShowAll(event.HeroComboTokensAddedEvents, 0, 0.6f));
    co_await battle.ShowAll(event.UseMeleeEvents, 0.4f);
    // Heard after the blows, and only if the strike brought neither kind of token.
    if (event.HeroTokensAddedEvents.empty() && event.HeroComboTokensAddedEvents.empty())
        world.The<Platform::Audio>().Play("TurnResult", {.Delay = 0.2f, .Variation = "Fold"});
    // The pause belongs to the deaths: without any, no time is lost here.
    if (!event.MonsterDiedEvents.empty()) {
        co_yield WaitSeconds(0.3f);
        co_await battle.ShowAll(event.MonsterDiedEvents, 0.3f);
    }
    if (!event.CounterAttackEvents.empty()) {
        co_yield WaitSeconds(0.4f);
        // Each counterattack is shown by MonsterAttackEvents; the lambda must live until ShowAll
        // is done, which the co_await sees to.
        auto counter = [this](auto attack) { return battle.MonsterAttackEvents->CounterAttack(attack); };
        co_await battle.ShowAll(event.CounterAttackEvents, 0.2f, 0, counter);
    }
    co_yield WaitSeconds(0.3f);
    hub.MetaClient->TutorialClient->NextSlideOnAction("");
    hub.MetaClient->TutorialClient->NextSlideOnAction("TargetMonster");     // he has struck somebody, and may soon have no choice left
    battle.PartyBars->ResetMana();
    battle.Board->Clear();
    battle.Deck->ForgetHand();
}

}
