#pragma once

#include "client/battle/battle_client.h"
#include "engine/foundation/enums.h"

namespace Qor::Client {

// The player's moves: buttons, touches of figures, speed, autoplay. It alone switches the buttons.
class BattleControls : public BattlePart {
public:
    explicit BattleControls(BattleClient& battle);
    ~BattleControls() override;

    int32_t Open(bool canDeal, bool canHit);                                // the player's move begins; the result is its number
    void Lock();                                                            // hit and stand can't be touched
    void SetInteractable(bool value);                                       // all three
    void Hide();                                                            // all three, before the first room
    void HideDeal();
    bool CanAct() const { return canAct; }
    bool Awaits(int32_t move) const { return canAct && move == moves; }     // nobody has made it, by hand or by itself
    bool Send(std::shared_ptr<Engine::BattleAction> action);                // if the player may act: adds the room, sends, locks
    bool Cast(const Engine::BattleHeroId& hero, bool combo);                // likewise, at the present target

    void CheatBlackJack();                                                  // for developers' buttons
    void CheatAce(Engine::Elements element);
    void CheatWinRoom();

    void Touch(const Engine::BattleHeroId& hero);                           // of a figure
    void Touch(const Engine::BattleMonsterId& monster);
    Engine::BattleMonsterId StruckInsteadOf(const Engine::BattleMonsterId& monster) const;         // itself, unless another draws all blows

    // auto_play.cpp
    void EnableAutoPlay();
    void DisableAutoPlay();
    void ExecuteAutoPlay();                                                 // plays one move, if the player may
    void AllowAutoPlay(bool allow);                                         // its button is there
private:
    void Deal();
    void Hit();
    void Stand();
    void SetSpeed(int32_t value);

    Hold awake;                                                             // nobody touches a display while the battle plays itself
    bool canAct = false, canDeal = false, canHit = false;                   // the last two as the rules last said
    int32_t speed = 1, moves = 0;
};

}
