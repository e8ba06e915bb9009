/*
 * Binds the objects of the battle table to typed members by their paths, so that the battle's
 * parts share one set of links instead of searching the scene themselves. It holds no logic; a
 * renamed object in the layout needs the same change in its path here.
 */
#pragma once

#include "client/battle/party_bars.h"
#include "client/battle/shield_bar.h"
#include "client/battle/status_row.h"
#include "platform/content/animator.h"
#include "platform/scene/view.h"
#include "platform/ui/button.h"

namespace Qor::Client {

// The parts of the table. Each thing uses its own; what only one of them needs in detail, it binds itself.
class BattleScreenView : public Platform::View {
public:
    static inline const Platform::Strings Of{"Battle/Table"};
    template<class T> using Link = Platform::Link<T>;

    Link<Platform::Animator> BattleScreen{*this, "BattleScreen"};           // shakes
    Link<Object> MonsterField{*this, "OpponentField/MonsterField"};
    // Board puts its transition effects under this object, made when first asked for.
    Link<Object> Transitions{*this, "Transitions"};

    // Cards hang under CardCircle, and the places of the fan are local to it. The height of
    // CardField decides how flat the fan must lie.
    Link<Object> CardField{*this, "CardField"}, CardCircle{*this, "CardCircle"}, Deck{*this, "CardField/Deck"};
    Link<Object> HeroField{*this, "HeroField"};
    // Board also drives an animator on this bar's object, with the triggers Overcharge,
    // Supercharge and Idle.
    Link<ProgressBar> ManaBar{*this, "Mana Progress Bar"};
    Link<EventProgressBar> HealthBar{*this, "Health Progress Bar"};
    Link<ShieldBar> ArmourBar{*this, "ArmourBar"};
    Link<StatusRow> StatusIcons{*this, "PartyRow/StatusIcons"};
    Link<Platform::VisibilityGroup> CardButtons{*this, "CardButtons"};
    Link<Platform::Button> StandButton{*this, "StandButton"}, HitButton{*this, "HitButton"}, DealButton{*this, "DealButton/Button"};

    Link<Object> BattleProgression{*this, "BattleProgression"};
    Link<Platform::Button> MenuButton{*this, "MenuButton/Button"}, ChatButton{*this, "ChatButton"};
    Link<Object> AutoPlay{*this, "AutoPlay"}, SpeedArrows{*this, "SpeedButton/Arrows"};
    // As their paths show, both buttons for automatic play are children of the AutoPlay object, so
    // switching that object off takes them away too.
    Link<Platform::Button> SpeedButton{*this, "SpeedButton"}, AutoPlayButton{*this, "AutoPlay/Button"};
    Link<Platform::Button> AutoPlayDisableButton{*this, "AutoPlay/DisableButton"};

    Link<Object> EffectPanel{*this, "EffectPanel"}, TopEffects{*this, "TopEffects"};        // above all that stands there
    Link<Object> FeedbackTexts{*this, "FeedbackTexts"}, OverlayEffects{*this, "OverlayEffects"};
    Link<Object> SpecialAbilityEffects{*this, "SpecialAbilityEffects"};

    Link<Object> FreeTop{*this, "MonsterInfoRectNoStats"}, MonsterInfo{*this, "MonsterInfo"}, NoTargetInfo{*this, "NoTargetInfo"};
    Link<Object> Chat{*this, "Chat"};
    Link<Object> SpecialAbilityMenu{*this, "SpecialAbilityMenu"}, ItemField{*this, "ItemField"}, ItemUseMenu{*this, "ItemUseMenu"};
};

}
