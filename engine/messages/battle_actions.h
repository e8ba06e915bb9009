#pragma once

#include "engine/foundation/enums.h"
#include "engine/messages/event.h"

namespace Qor::Engine {

// The player's moves in a battle.
struct DealAction : BattleAction {};
struct HitAction : BattleAction {};
struct StandAction : BattleAction { FIELDS((BattleMonsterId) MonsterId) };
struct UseSpecialAbilityAction : BattleAction { FIELDS((BattleHeroId) HeroId, (BattleMonsterId) MonsterId, (BattleHeroId) TargetHeroId) };
struct UseComboAbilityAction : BattleAction { FIELDS((BattleHeroId) HeroId, (BattleMonsterId) MonsterId, (BattleHeroId) TargetHeroId) };
struct UseItemAction : BattleAction { FIELDS((BattleHeroId) TargetHeroId, (ItemDataId) ItemId) };
struct GiveUpDungeonAction : BattleAction {
    GiveUpDungeonAction() { ExitScreen = ScreenType::MainMenuNavigation; }
    FIELDS((ScreenType) ExitScreen)
};

// After the party has fallen.
struct ContinueAction : BattleAction {};
struct ForfeitAction : BattleAction {};

// For developers: draw the card that makes 21, draw an ace, win the room.
struct CheatBlackjackAction : BattleAction {};
struct CheatAceAction : BattleAction { FIELDS((Elements) Element) };
struct CheatWinRoomAction : BattleAction {};

}
