/*
 * Plays the game without a screen. Between dungeons the tutorial stage decides the next step, and
 * once the tutorial allows it the style's Depart chooses the way. During play, events are handed
 * to Answer, which sends the style's move to the running battle and takes the first choice of a
 * question.
 */
#include "tests/support/auto_player.h"

#include "engine/battle/battle_engine.h"
#include "engine/battle/player_turn.h"
#include "engine/battle/room.h"
#include "engine/game/game_exts.h"
#include "engine/game/metagame.h"
#include "engine/player/player.h"
#include "engine/rules/map/dungeon_engine.h"

#include <algorithm>

namespace Qor::Client {

using namespace Engine;

std::shared_ptr<BattleAction> NextMove(const BattleEngine& battle, const GameEvent& event) {
    auto* asked = dynamic_cast<const PlayerActionEvent*>(&event);
    if (!asked) return nullptr;
    std::shared_ptr<BattleAction> move;
    // Looked at first, since a forfeit may be offered while neither dealing nor drawing is
    // possible, and the next branch would then return null. After that, a hand worth 14 draws and
    // one worth 15 stands.
    if (std::ranges::find(asked->Actions, typeid(ForfeitAction)) != asked->Actions.end()) move = std::make_shared<ForfeitAction>();
    else if (!asked->CanDeal && !asked->CanHit) return nullptr;
    else if (asked->CanDeal) move = std::make_shared<DealAction>();
    else if (battle.Room()->PlayerTurn()->Hand.BestValue() < 15) move = std::make_shared<HitAction>();
    else move = std::make_shared<StandAction>();
    // Whatever the move is, it must name the room the battle is in now.
    move->RoomIndex = battle.CurrentRoomIndex;
    return move;
}

void EnterFurthestDungeon(QorGame& game) { game.TryEnterDungeon(game.Metagame().DungeonEngine->GetCurrentDungeonId()); }

void AutoPlayer::Next() {
    switch (game.Player().GetTutorialStage()) {
    case TutorialStage::Intro:
        return GameExts::StartTutorial(game);
    case TutorialStage::TutorialDungeon:                                    // the game enters it by itself
        return;
    case TutorialStage::InitialHeroSelection:
        return GameExts::SelectInitialHero(game, game.Metagame().CodexHeroes().at(0));
    case TutorialStage::PlayerCreation:
        return GameExts::CreatePlayer(game, "Wanderer");
    case TutorialStage::FirstDungeon:
        game.TryEnterDungeon(game.GetTutorialDungeonId());
        return;
    // The second dungeon is already left to the style, just as after the tutorial.
    case TutorialStage::SecondDungeon:
    case TutorialStage::Finished:
        style.Depart(game);
    }
}

void AutoPlayer::Answer(const GameEvent& event) {
    // There is no battle between dungeons, yet a question can still come then, so the two checks
    // don't depend on each other.
    if (auto& battle = game.BattleEngine())
        if (auto move = style.Move(*battle, event)) battle->SendAction(std::move(move));
    if (auto* question = dynamic_cast<const InfoEvent*>(&event); question && !question->Calls.empty()) question->Calls[0]();
}

}
