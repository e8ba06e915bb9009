/*
 * Runs the player's turn as a coroutine that pauses while no action is queued. Begin settles what
 * is left over from earlier turns; then one loop waits for the deal, and a second one plays hands
 * until one is finished or no live monster remains. Each pass offers the possible moves, takes one
 * action and passes it through DispatchAction to the matching HandleAction. The handlers answer
 * through flags such as deal, NewHand, GiveUp and Won, which the loops check afterwards.
 */
#include "engine/battle/player_turn.h"

#include "engine/battle/battle_engine.h"
#include "engine/battle/battle_hero.h"
#include "engine/battle/battle_monster.h"
#include "engine/battle/room.h"
#include "engine/config/dungeon_data.h"
#include "engine/foundation/unit_flags.h"
#include "engine/game/game.h"
#include "protocol/messages.h"

#include <typeinfo>

namespace Qor::Engine {

PlayerTurn::PlayerTurn(BattleEngine& battle, Room& room, Deck& deck, Deck& tutorialDeck, Deck& overrideDeck, const QorNoise& noise)
    : battle(battle), room(room), deck(deck), tutorialDeck(tutorialDeck), overrideDeck(overrideDeck), random(noise) {}

RelativePartySize PlayerTurn::PartySize() const {
    return PartySizesToRelative(int32_t(battle.Heroes().size()), int32_t(room.LiveMonsters().size()));
}

Routine PlayerTurn::PlayerTurnRoutine() {
    Begin();
    if (PartyFell()) co_return;

    // Abilities and items may be used before the deal, so the loop goes round until a DealAction
    // sets the flag or no monster is left, not even an unspawned one.
    while (!deal && !room.LiveAndUnspawnedMonsterObjects().empty()) {
        OfferMoves(true);
        battle.Game.Dispatcher.Send(Pb::Messages::C2S_BattlePing());
        while (battle.ActionQueue.empty()) co_yield Nothing;
        auto action = battle.TakeAction();
        if ((DispatchAction(*action) && (GiveUp || Restart)) || PartyFell()) co_return;
    }
    if (!room.Data.PostDrawSlideId.IsEmpty()) {
        auto slide = std::make_shared<BattleSlideEvent>();
        slide->SlideId = room.Data.PostDrawSlideId;
        battle.Events.Post(std::move(slide));
    }

    // Makes the first pass below deal. Later an ability can raise the flag again to get another
    // hand within the same turn.
    NewHand = true;
    while (true) {
        if (NewHand && !room.LiveMonsters().empty()) Deal();
        if (finished || room.LiveMonsters().empty()) break;
        OfferMoves(false);
        while (battle.ActionQueue.empty()) co_yield Nothing;
        auto action = battle.TakeAction();
        if (DispatchAction(*action)) {
            // A fresh hand is dealt at once, ahead of the death checks below. If the party fell,
            // the checks still run and the turn ends after them.
            if (NewHand && !PartyFell()) continue;
            if (GiveUp || Restart || Won) co_return;
        }
        for (auto& id : room.MonsterIds())
            if (auto died = room.TryGetMonster(id)->CheckDeath()) battle.Events.Post(std::move(died));
        if (PartyFell()) co_return;                                         // by what a dying monster did, for instance
    }
    // Reached only when the loop ends normally; the early returns leave the hand as it was.
    Hand = {};
}

bool PlayerTurn::PartyFell() const { return battle.Events.LiveState.GetCombinedHealth() < 1; }

void PlayerTurn::Begin() {
    HeroAbilitiesUsed.clear();
    deal = false;
    // Taken before the turn index goes up, since UpdateActorStatuses needs the state from before
    // this turn.
    auto before = battle.State();
    auto begun = std::make_shared<PlayerTurnEvent>();
    begun->TurnIndex = battle.Events.LiveState.GetTurnIndex() + 1;
    battle.Events.SilentPost(std::move(begun));
    // What ends now ends after all that came before: the monsters' turn, or what they did on arrival.
    std::type_index turn = typeid(PostOpponentTurnEvent), arrival = typeid(RoomEnteredEvent);
    for (auto& change : battle.UpdateActorStatuses(before, Hand, turn)) battle.Events.Post(change, arrival);
    for (auto& change : battle.UpdateShields(turn)) battle.Events.Post(change, arrival);
    // The list is emptied before its entries run, so a skill that is delayed anew meanwhile lands
    // in the new list and not in the one being walked.
    for (auto& activation : std::exchange(battle.DelayedSkills, {})) ActivateDelayedSkills(activation);
    for (auto* hero : battle.HeroObjects()) hero->BeforeTurn();
    // This can bring the party down, which is why the routine checks for that right after Begin.
    DoSpecialSkillDamages();
}

void PlayerTurn::Deal() {
    NewHand = false;
    Hand = {};
    for (int card = 0; card < 2; card++) DrawCard(true, false, Elements::None);
    auto dealt = std::make_shared<CardsDealtEvent>();
    // Copied after both draws, so the event shows the complete hand.
    dealt->InitialHand = Hand;
    dealt->HeroStrengthsUpdatedEventNew = UpdateStrengths({});
    dealt->PrerequisiteEvents = {typeid(SpellCastEvent)};
    battle.Events.Post(std::move(dealt));
    battle.Events.Post(std::make_shared<PostCardsDealtEvent>());
    // Clears what the previous hand left behind; otherwise the routine would leave its loop right
    // after dealing.
    finished = false;
}

// Items are offered only before the deal, hit and stand only after it. Giving up is in neither
// list, yet DispatchAction accepts it in both phases.
void PlayerTurn::OfferMoves(bool dealing) {
    battle.CheckMonsterImmunities();
    auto moves = std::make_shared<PlayerActionEvent>();
    if (dealing) {
        moves->Actions = {typeid(DealAction), typeid(UseItemAction), typeid(UseSpecialAbilityAction), typeid(UseComboAbilityAction),
                          typeid(CheatWinRoomAction)};
        moves->PrerequisiteEvents = {typeid(RoomEnteredEvent), typeid(PostOpponentTurnEvent), typeid(SpellCastEvent)};
    } else {
        moves->Actions = {typeid(HitAction), typeid(StandAction), typeid(UseSpecialAbilityAction), typeid(UseComboAbilityAction),
                          typeid(CheatBlackjackAction), typeid(CheatWinRoomAction), typeid(CheatAceAction)};
        moves->PrerequisiteEvents = {typeid(CardsDealtEvent), typeid(CardDrawnEvent), typeid(SpellCastEvent), typeid(HitCardEvent)};
    }
    moves->CanDeal = dealing;
    moves->CanHit = !dealing;
    moves->CombinedHeroStatuses = battle.GetCombinedHeroStatuses();
    battle.Events.Post(std::move(moves));
}

template<class... Moves>
static bool HandOver(PlayerTurn& turn, const BattleAction& action) {
    auto handle = [&]<class Move>(std::type_identity<Move>) {
        // Compares the exact class, which makes the cast below valid; a class derived from a
        // listed move would not match. The fold stops at the first match and gives false if there
        // is none.
        if (typeid(action) != typeid(Move)) return false;
        turn.HandleAction(static_cast<const Move&>(action));
        return true;
    };
    return (handle(std::type_identity<Moves>()) || ...);
}

// Moves for another room or a fallen party are dropped: they count as taken.
bool PlayerTurn::DispatchAction(const BattleAction& action) {
    if (action.RoomIndex != battle.CurrentRoomIndex || PartyFell()) return true;
    // A new kind of action needs an entry here as well as its HandleAction overload, or it is
    // never handed over.
    return HandOver<DealAction, HitAction, StandAction, UseSpecialAbilityAction, UseComboAbilityAction, UseItemAction, GiveUpDungeonAction,
                    CheatBlackjackAction, CheatAceAction, CheatWinRoomAction>(*this, action);
}

}
