/*
 * Shows the player's turn: the choice between deal and hit, the cards that follow, tutorial slides
 * and used items. The card handlers first put the new hand into battle.Shown, then let board and
 * deck move the cards. Events carried inside another are awaited where the next step depends on
 * them, and otherwise started to run alongside. With auto play on, the handler of
 * PlayerActionEvent also makes the move itself after a pause.
 */
#include "client/battle/player_turn_events.h"

#include "client/battle/ability_menu.h"
#include "client/battle/battle_controls.h"
#include "client/battle/battle_hero.h"
#include "client/battle/battle_items.h"
#include "client/battle/battle_monster.h"
#include "client/battle/board.h"
#include "client/battle/damage_preview.h"
#include "client/battle/deck.h"
#include "client/battle/hero_field.h"
#include "client/battle/monster_info.h"
#include "client/battle/party_bars.h"
#include "client/battle/skill_sounds.h"
#include "client/screens/meta_client.h"
#include "client/screens/options/tutorial_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/event_pump.h"
#include "engine/battle/battle_engine.h"
#include "engine/game/metagame.h"
#include "engine/messages/battle_events.h"
#include "engine/rules/map/dungeon_engine.h"

namespace Qor::Client {

using namespace Engine;

static constexpr float nextEventAfter = 0.25f;                              // cards go on flying meanwhile

PlayerTurnEvents::PlayerTurnEvents(BattleClient& battle) : BattlePart(battle) {}

// --- the player's choice --------------------------------------------------------------------------------------------------

Routine PlayerTurnEvents::HandleEvent(const PlayerActionEvent& event) {
    bool canAct = event.CanDeal || event.CanHit;
    // Kept so that Awaits can tell, after the pause below, whether this very choice is still open.
    int32_t move = battle.BattleControls->Open(event.CanDeal, event.CanHit);
    if (canAct) ShowTarget();
    // Being able to deal means that no hand is on the table: the last one is forgotten, heroes and
    // preview go back to rest, and items are offered. In every other case the items are hidden.
    if (event.CanDeal) {
        battle.Shown.Hand = {};
        battle.Deck->ForgetHand();
        battle.BattleItems->Show();
        battle.DamagePreview->Reset();
        battle.HeroField->Deactivate();
        battle.AbilityMenu->EnableSkillUi();
    } else battle.BattleItems->Hide();
    battle.DamagePreview->Advise();
    battle.MonsterInfo->RefreshNoTargetInfo(event.CanHit);
    for (auto& id : rules.LiveMonsters()) battle.Monster(id).RefreshWillDoAbilityOnNextTurn(rules.WillMonsterDoAbilityOnNextTurn(id));
    battle.PartyBars->RefreshPlayerStatusIcons(event.CombinedHeroStatuses);
    battle.HeroField->RefreshAbilities(canAct);
    battle.AbilityMenu->Refresh();                                          // it may have been opened just before the last move was made
    if (!battle.Shown.AutoPlay || !canAct) co_return;
    co_yield WaitSeconds(1);
    // Both are asked again, because in the second that has passed auto play may have been switched
    // off, for instance by the pause menu or a slide.
    if (!battle.Shown.AutoPlay || !battle.BattleControls->Awaits(move)) co_return;          // it has been made meanwhile
    battle.ShowState();
    battle.BattleControls->ExecuteAutoPlay();
}

// Whoever draws all blows is shown as aimed at; the player's own choice remains for afterwards.
void PlayerTurnEvents::ShowTarget() {
    // If the player chose B while A draws all blows, the window shows A, but Shown.Target is B
    // again at the end.
    auto chosen = battle.Shown.Target, struck = battle.BattleControls->StruckInsteadOf(chosen);
    // The window already belongs to this monster, so its panel only has to be shown.
    if (struck == battle.MonsterInfo->Monster()) return battle.MonsterInfo->ShowPanel();
    battle.MonsterInfo->ShowMonsterInfo(struck, true);
    // Put back afterwards, so that the monster shown does not take the place of the player's
    // choice.
    if (struck != chosen) battle.Shown.Target = chosen;
}

Routine PlayerTurnEvents::HandleEvent(const BattleSlideEvent& event) {
    auto& slide = event.SlideId.StringValue();
    auto isFinished = [&](const char* dungeon) { return rules.Metagame.DungeonEngine->HasFinished(DungeonId(dungeon)); };
    // Slides of the story are skipped once the dungeon named beside them has been finished.
    bool isKnown = ((slide == "storyAmelia1" || slide == "storyAmelia5" || slide == "storyAmeliaBoss1") && isFinished("dung4")) ||
                   (slide == "storyMyrna1" && isFinished("dung8"));
    // The order matters: a known slide must not reach OpenSlide at all. An opened slide is given
    // the calls; if none opens, they are made at the end of this handler instead.
    if (!isKnown && hub.MetaClient->TutorialClient->OpenSlide(event.SlideId, event.EnableCalls, event.DisableCalls)) {
        battle.BattleControls->DisableAutoPlay();
        if (slide == "SkillReady") rules.FillSkillEnergy();
        if (event.HideHeroes)
            for (auto& id : rules.Heroes()) battle.Hero(id).HideDecorations();
        co_return;
    }
    for (auto* calls : {&event.EnableCalls, &event.DisableCalls})           // the rules wait for these
        for (auto& call : *calls) call();
}

// --- cards ----------------------------------------------------------------------------------------------------------------

Routine PlayerTurnEvents::HandleEvent(const CardsDealtEvent& event) {
    // Board, total and heroes are cleared before the deck deals, so that the new cards meet
    // nothing of the old hand. The deal itself is not awaited; the handler ends after a quarter of
    // a second while cards are still on their way.
    battle.Shown.Hand = event.InitialHand;
    hub.MetaClient->TutorialClient->NextSlideOnAction("");
    battle.Board->Clear();
    battle.PartyBars->ResetMana();
    battle.Board->ResetSupercharge();
    battle.HeroField->Deactivate();
    battle.BattleControls->HideDeal();
    battle.BattleItems->Hide();
    battle.Deck->Deal(event.InitialHand, event.HeroStrengthsUpdatedEventNew);
    co_yield WaitSeconds(nextEventAfter);
}

Routine PlayerTurnEvents::HandleEvent(const PostCardsDealtEvent& event) {
    battle.Deck->HeroActiveSoundPitch = 0.5f;
    battle.SkillSounds->FadeBlows(1, 0.1f);
    co_return;
}

Routine PlayerTurnEvents::HandleEvent(const HitCardEvent& event) {
    hub.MetaClient->TutorialClient->NextSlideOnAction("");
    // An overcharge must wait until the drawn card has arrived, or the cards would burst without
    // it. A plain hit only starts the card and lets the next event come a quarter of a second
    // later.
    if (event.OverchargeEvent) {
        co_await battle.Show(event.CardDrawnEvent);
        co_await battle.Show(event.OverchargeEvent);
    } else {
        battle.Start(battle.Show(event.CardDrawnEvent));
        co_yield WaitSeconds(nextEventAfter);
    }
}

Routine PlayerTurnEvents::HandleEvent(const CardDrawnEvent& event) {
    battle.Shown.Hand = event.Hand;
    battle.Board->EndSupercharge();
    // Tokens, statuses and awakened skills come from the card, so they start only when it has been
    // played out. They then run side by side, and this handler ends without waiting for them.
    co_yield battle.Deck->Hit(event.Hand, event.HeroStrengthsUpdatedEventNew, event.DeactivateEvents).Wait();
    battle.Start(battle.ShowAll(event.HeroTokensAddedEvents));
    battle.Start(battle.ShowAll(event.HeroComboTokensAddedEvents));
    battle.Start(battle.ShowAll(event.HeroStatusChangeEvents));
    battle.Start(battle.ShowAll(event.AwakenHandCondSkillActivatedEvents));
}

Routine PlayerTurnEvents::HandleEvent(const OverchargeEvent& event) {
    // The pause is tied to this local, so it must stay alive across the wait at the end of the
    // routine.
    auto hold = hub.EventPump->Pause();                                     // nothing comes between until the cards have burst
    battle.Deck->StopDrawing();
    battle.Start(battle.ShowAll(event.HeroTokensAddedEvents));
    battle.Start(battle.ShowAll(event.HeroComboTokensAddedEvents));
    // Handed to the board, which calls it in the course of the overcharge, so heroes and preview
    // stay as they are until then.
    auto burst = [this] {
        battle.HeroField->Deactivate();
        for (auto& id : rules.Heroes()) battle.Hero(id).SetNonActive(true);
        battle.HeroField->RefreshAbilities(false);
        battle.DamagePreview->Reset();
        battle.MonsterInfo->RefreshNoTargetInfo(false);                     // there is nothing to aim for any more
    };
    co_yield battle.Board->Overcharge(burst).Wait();
}

// The whole hand is replaced: the old one is forgotten and cleared away before the new one is
// dealt. Unlike the first deal, this one is awaited to its end.
Routine PlayerTurnEvents::HandleEvent(const HandChangedEvent& event) {
    battle.Shown.Hand = event.Hand;
    battle.Deck->ForgetHand();
    battle.Board->EndSupercharge();
    battle.Board->Clear();
    battle.HeroField->Deactivate();
    co_yield battle.Deck->Deal(event.Hand, event.HeroStrengthsUpdatedEventNew).Wait();
}

// --- items ----------------------------------------------------------------------------------------------------------------

Routine PlayerTurnEvents::HandleEvent(const ItemUsedEvent& event) {
    // The stack and the menu change at once. The effects on the heroes are only started, so this
    // handler ends before they do.
    battle.BattleItems->DecreaseStackCount(event.ItemId);
    battle.BattleItems->HideUseMenu();
    battle.Start(battle.ShowAll(event.ItemAppliedToHeroEvents));
    co_return;
}

Routine PlayerTurnEvents::HandleEvent(const ItemAppliedToHeroEvent& event) {
    // The four effects start in this order, removal before addition, but none waits for the one
    // before it.
    battle.Start(battle.Show(event.HeroRemoveStatusEvent));
    battle.Start(battle.ShowAll(event.HeroAddStatusEvents));
    battle.Start(battle.Show(event.HeroHealedEvent));
    battle.Start(battle.Show(event.HeroTokensAddedEvent));
    co_return;
}

}
