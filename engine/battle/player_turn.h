#pragma once

#include "core/ordered_map.h"
#include "core/routine.h"
#include "engine/battle/battle_hero.h"
#include "engine/foundation/enums.h"
#include "engine/foundation/hand.h"
#include "engine/foundation/ids.h"
#include "engine/foundation/noise.h"
#include "engine/fwd.h"
#include "engine/messages/battle_actions.h"
#include "engine/messages/battle_events.h"

#include <memory>
#include <optional>
#include <string>
#include <typeindex>
#include <utility>
#include <vector>

namespace Qor::Engine {

struct DelayedSkillActivation;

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
    std::shared_ptr<HandChangedEvent> ElementSwap(ElementSwapPosition position, Elements from, Elements to);   // null for an empty hand

    // --- targets (turn_abilities.cpp) ---
    BattleMonsterId GetAutoTargetMonsterId() const;
    BattleMonsterId GetTargetMonsterId(const BattleMonsterId& asked) const;

    // --- moves; DispatchAction picks the one for the action's class, and each ignores what doesn't fit the hand ---
    void HandleAction(const DealAction&) { deal = true; }
    void HandleAction(const HitAction& action);                             // turn_stand.cpp
    void HandleAction(const StandAction& action);
    void HandleAction(const UseSpecialAbilityAction& action);               // turn_abilities.cpp
    void HandleAction(const UseComboAbilityAction& action);
    void HandleAction(const UseItemAction& action);
    void HandleAction(const GiveUpDungeonAction& action);
    void HandleAction(const CheatBlackjackAction& action);
    void HandleAction(const CheatAceAction& action);
    void HandleAction(const CheatWinRoomAction& action);
private:
    bool PartyFell() const;
    void Begin();
    void Deal();
    bool IsHandOpen() const { return Hand.CardCount() > 1 && Hand.BestValue() <= Hand::Limit; }        // dealt, and not overdrawn
    void OfferMoves(bool dealing);
    RelativePartySize PartySize() const;

    SharedList<DeactivateEvent> DrawCard(bool isCombo, bool forceBlackjack, Elements ace, Card* drawn = nullptr);
    Card TakeCard(bool forceBlackjack, Elements ace);
    SharedList<DeactivateEvent> ActivateHeroes();
    void TriggerDrawSkills();
    void FireAwakenSkills(const Engine::Hand& previous, CardDrawnEvent& drawn);
    void ApplyAwakenSkill(const AwakenSkillData& skill, BattleHero& hero, CardDrawnEvent& drawn);
    std::shared_ptr<HeroStrengthsUpdatedEventNew> UpdateStrengths(const Engine::Hand& previous) const;

    std::pair<SharedList<HeroTokensAddedEvent>, SharedList<HeroComboTokensAddedEvent>> IncrementTokens(bool success);
    void StrikeAll(const BattleMonsterId& asked, StandEvent& stand);
    std::shared_ptr<MonsterAttackEvent> ReflectCounter(BattleMonster& monster, const StandEvent& stand);
    std::shared_ptr<MonsterAttackEvent> PvPLeaderCounter(const StandEvent& stand);

    struct AbilityTargets;
    AbilityTargets GetTargets(const BattleHeroId& hero, const BattleMonsterId& monster, Elements elements, SpellType type) const;
    BattleHero::Targets ChooseTargets(const BattleHeroId& hero, const BattleMonsterId& monster, const AbilityData& ability) const;
    std::vector<BattleMonster*> ChooseAreaMonsters(const BattleMonsterId& center, Elements elements) const;

    // --- skills of the leader and the friend, statuses that hurt or heal (turn_skills.cpp) ---
    using Prerequisite = std::optional<std::type_index>;
    void ActivateSkill(const SkillDataId& skill, BattleHero& hero, bool leader, Prerequisite prerequisite);
    void ActivateSkillStack(const SkillDataId& skill);
    void ResetSkillStack(const SkillDataId& skill);
    void ActivateDelayedSkills(const DelayedSkillActivation& activation);
    void DoSpecialSkillDamages();
    std::shared_ptr<PeriodicDamageEvent> SufferStatuses(SharedList<HeroStatusChangeEvent>& changes);

    BattleEngine& battle;
    Room& room;
    Deck &deck, &tutorialDeck, &overrideDeck;
    RandomState random;
    bool finished = false, deal = false;
    StandBlows blows;
};

}
