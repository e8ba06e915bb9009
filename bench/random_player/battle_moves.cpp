/*
 * Makes one move in the running battle. MakeBattleMove draws a kind, then has Aim fill a move at
 * random or takes one from Client::NextMove, stamps it with the current room and sends it. The
 * name goes back into the step's report.
 */
#include "bench/random_player/actions.h"
#include "engine/battle/battle_engine.h"
#include "tests/support/auto_player.h"

using namespace Qor;
using namespace Qor::Engine;

template<class Move>
static std::shared_ptr<Move> Aim(Turn& turn, const BattleEngine& battle) {
    auto move = std::make_shared<Move>();
    auto monsters = battle.LiveMonsters();
    if constexpr (requires { move->HeroId; }) move->HeroId = turn.Pick(battle.Heroes());
    if constexpr (requires { move->TargetHeroId; }) move->TargetHeroId = turn.Pick(battle.Heroes());
    // Without a living monster the move keeps its default MonsterId and is still sent, while an
    // empty hero list ends the step.
    if constexpr (requires { move->MonsterId; })
        if (!monsters.empty()) move->MonsterId = turn.Pick(monsters);
    return move;
}

// Mostly a careful player, so that he gets somewhere.
const char* MakeBattleMove(Turn& turn) {
    auto& battle = *turn.Game.BattleEngine();
    auto asked = turn.Played.Asked;
    std::shared_ptr<BattleAction> move;
    const char* name = "play a card";
    // Seventy draws of a hundred, 30 to 99, go to NextMove. Until the tutorial is finished a 22
    // doesn't give up but falls through to standing.
    int32_t kind = turn.Below(100);
    if (kind < 12)
        name = "use an ability", move = Aim<UseSpecialAbilityAction>(turn, battle);
    else if (kind < 18)
        name = "use a combo", move = Aim<UseComboAbilityAction>(turn, battle);
    else if (kind < 22) {
        auto item = Aim<UseItemAction>(turn, battle);
        item->ItemId = turn.Pick(turn.Player.EquippedItems());
        name = "use an item", move = item;
    } else if (kind == 22 && turn.Player.GetTutorialStage() == TutorialStage::Finished)
        name = "give up", move = std::make_shared<GiveUpDungeonAction>();
    else if (kind == 23)
        name = "go on", move = std::make_shared<ContinueAction>();
    else if (kind < 30)
        name = "stand", move = Aim<StandAction>(turn, battle);
    else
        move = Client::NextMove(battle, *asked);
    if (!move) return "wait";
    move->RoomIndex = battle.CurrentRoomIndex;
    battle.SendAction(std::move(move));
    return name;
}
