#pragma once

#include "core/ordered_map.h"
#include "core/routine.h"
#include "engine/foundation/enums.h"
#include "engine/foundation/hand.h"
#include "engine/foundation/ids.h"
#include "engine/foundation/noise.h"
#include "engine/fwd.h"

#include <memory>
#include <string>
#include <typeindex>
#include <vector>

namespace Qor::Engine {

// How often each monster has been struck during one stand, and which ones a PvP shield covered when it began.
struct StandBlows {
    OrderedMap<BattleMonsterId, int32_t> Counts;
    std::vector<BattleMonsterId> ShieldedMonsters;
};

// The player's turn: deal, hit or stand, abilities and items, until the hand is over.
class PlayerTurn {
public:
    PlayerTurn(BattleEngine& battle, Room& room, Deck& deck, Deck& tutorialDeck, Deck& overrideDeck, const QorNoise& noise);

    Routine PlayerTurnRoutine();
    bool DispatchAction(const BattleAction& action);                        // whether somebody took it

    Engine::Hand Hand;
    bool Won = false, GiveUp = false, Restart = false;
    bool NewHand = false;                                                   // an ability asked for a fresh hand
    ScreenType ExitScreen = ScreenType::MainMenuNavigation;
    std::vector<std::string> HeroAbilitiesUsed;                             // each works once a turn

    // --- cards (turn_cards.cpp) ---
    std::shared_ptr<CardDrawnEvent> PickCard(bool isCombo, bool forceBlackjack = false, Elements ace = Elements::None);
    std::shared_ptr<HandChangedEvent> ElementSwap(ElementSwapPosition position, Elements from, Elements to);      // null for an empty hand

    // --- targets (turn_abilities.cpp) ---
    BattleMonsterId GetAutoTargetMonsterId() const;
    BattleMonsterId GetTargetMonsterId(const BattleMonsterId& asked) const;

    // --- moves; DispatchAction picks the one for the action's class ---
    void HandleAction(const DealAction& action);
    void HandleAction(const HitAction& action);
    void HandleAction(const StandAction& action);
    void HandleAction(const UseSpecialAbilityAction& action);
    void HandleAction(const UseComboAbilityAction& action);
    void HandleAction(const UseItemAction& action);
    void HandleAction(const GiveUpDungeonAction& action);
    void HandleAction(const CheatBlackjackAction& action);
    void HandleAction(const CheatAceAction& action);
    void HandleAction(const CheatWinRoomAction& action);
private:
    void DoSpecialSkillDamages();                                           // turn_skills.cpp, with the leader and friend skills

    BattleEngine& battle;
    Room& room;
    Deck &deck, &tutorialDeck, &overrideDeck;
    RandomState random;
    bool finished = false, deal = false;
    StandBlows blows;
};

}
