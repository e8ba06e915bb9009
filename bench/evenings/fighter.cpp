/*
 * Answers a battle's question for the next move with one action message, reading the battle and
 * changing nothing in it. NextMove handles a forfeit first and then splits by manner. One who
 * thinks gets a fresh Thinker, which fixes its target when it is built and then chooses between
 * potion and deal, or between drawing, casting and standing. The other manner follows the client's
 * own rules for drawing and casting and aims at the battle's automatic target.
 */
#include "bench/evenings/fighter.h"

#include "client/battle/auto_play.h"
#include "engine/battle/battle_engine.h"
#include "engine/battle/battle_hero.h"
#include "engine/battle/player_turn.h"
#include "engine/battle/room.h"
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/hero_data.h"
#include "engine/config/monster_data.h"
#include "engine/config/rune_data.h"
#include "engine/foundation/arithmetic.h"
#include "engine/game/metagame.h"
#include "engine/messages/battle_actions.h"
#include "engine/player/player.h"

#include <algorithm>
#include <ranges>
#include <tuple>

using namespace Qor;
using namespace Qor::Engine;

// The hero is both the one who casts and the target hero. The two abilities have message classes
// of their own, so the lambda is a template that fills the same fields in either.
static std::shared_ptr<BattleAction> Cast(const BattleHeroId& hero, bool isCombo, const BattleMonsterId& target) {
    auto aim = [&]<class Action>(std::shared_ptr<Action> action) -> std::shared_ptr<BattleAction> {
        action->HeroId = action->TargetHeroId = hero;
        action->MonsterId = target;
        return action;
    };
    return isCombo ? aim(std::make_shared<UseComboAbilityAction>()) : aim(std::make_shared<UseSpecialAbilityAction>());
}

static std::shared_ptr<BattleAction> Stand(const BattleMonsterId& target) {
    auto stand = std::make_shared<StandAction>();
    stand->MonsterId = target;
    return stand;
}

namespace {

class Thinker {
public:
    // The target is chosen from the battle during construction, so the battle must stay declared
    // before the target below. Battle and hand are only referred to and have to outlive the
    // Thinker.
    Thinker(const BattleEngine& battle, const Hand& hand) : battle(battle), hand(hand), target(ChooseTarget()) {}

    std::shared_ptr<BattleAction> BeforeTheDeal() const {
        auto heals = [&](const ItemDataId& id) { return !id.IsEmpty() && battle.Conf.items.At(id).HealAmount > 0; };
        auto& potions = battle.Metagame.Player.EquippedItems();
        // The empty check comes first, so that an empty slot is never looked up among the items.
        // The first healing potion in carrying order is taken, not the strongest.
        if (auto potion = std::ranges::find_if(potions, heals); potion != potions.end() && Health() < 0.55f) return Drink(*potion);
        return std::make_shared<DealAction>();
    }
    std::shared_ptr<BattleAction> WithTheHand() const {
        // At the limit or above it, drawing is not considered. Below it the average after one more
        // card must be strictly higher, so a tie keeps the hand.
        if (hand.BestValue() < Hand::Limit && WorthAfterDrawing() > Worth(hand)) return std::make_shared<HitAction>();
        // The first hero with a ready and helpful ability casts, his combo ability before his
        // special one. One action goes out for each question, so another cast waits for the next.
        for (auto* hero : battle.HeroObjects()) {
            constexpr auto ready = AbilityUseState::ReadyToUse;
            if (hero->GetComboAbilityUseState(hand) == ready && Helps(*hero->ComboAbility.Data)) return Cast(hero->Id, true, target);
            if (hero->GetSpecialAbilityUseState(hand) == ready && Helps(*hero->Ability.Data)) return Cast(hero->Id, false, target);
        }
        return Stand(target);
    }
private:
    static std::shared_ptr<BattleAction> Drink(const ItemDataId& item) {
        auto use = std::make_shared<UseItemAction>();
        use->ItemId = item;
        return use;
    }
    float Health() const { return battle.State().GetCombinedHealthPct(); }

    // Whoever strikes next and falls first.
    BattleMonsterId ChooseTarget() const {
        auto monsters = battle.LiveMonsters();
        auto state = battle.State();
        // Tuples compare turns first and health second: of (2, 50), (1, 300) and (1, 120) the last
        // is chosen.
        auto order = [&](auto& id) { return std::tuple(state.GetMonsterTurnsUntilAttack(id), state.GetMonsterHealth(id)); };
        auto first = std::ranges::min_element(monsters, {}, order);
        return first == monsters.end() ? BattleMonsterId() : *first;
    }

    bool Helps(const AbilityData& ability) const {
        auto strikesNext = [&](auto& id) { return battle.State().GetMonsterTurnsUntilAttack(id) <= 1; };
        bool isThreatened = std::ranges::any_of(battle.LiveMonsters(), strikesNext);
        // Healing is judged before shields, so an ability with both depends on health alone. One
        // with neither passes at once.
        if (ability.HealMax > 0) return Health() < 0.7f;
        return ability.ShieldMax == 0 || (isThreatened && battle.State().GetShield() == 0);
    }

    // What the bar shows: the blows of all who are awake.
    double Worth(const Hand& cards) const {
        if (cards.BestValue() > Hand::Limit || target.IsEmpty()) return 0;
        auto& globals = *battle.Conf.globals;
        double worth = 0;
        for (auto* hero : battle.HeroObjects()) {
            // Below the limit a hero counts only if he shares an element with the cards; at
            // exactly the limit everybody does.
            if (cards.BestValue() < Hand::Limit && !HasAny(hero->Elements(), cards.Elements())) continue;
            int32_t ofElement = cards.GetElementCount(hero->Elements());
            double strength = double(hero->Base.Attack) * BattleHero::GetManaMultiplier(cards.BestValue());
            // Both bonuses contain the base of 100, so one base is taken off: 150 and 120 give
            // 170, not 270.
            strength *= AtOrLast(globals.ComboMultipliers, cards.ComboCount()) + AtOrLast(globals.ElementMultipliers, ofElement) - 100;
            strength *= GetEffectivenessMultiplier(battle.GetHeroAttackEffectiveness(hero->Id, target));
            if (ofElement >= globals.ElementCardsForAreaAttack) strength *= double(battle.LiveMonsters().size());
            worth += strength;
        }
        if (cards.BestValue() == Hand::Limit) worth *= globals.SuperchargeMultiplier;
        // The cap makes hands that are already strong enough equal, so drawing on for more gains
        // nothing.
        return std::min(worth / 10'000, Needed());
    }

    // More than that brings nothing.
    double Needed() const {
        double health = 0;
        auto state = battle.State();
        for (auto& id : battle.LiveMonsters())
            health += state.GetMonsterHealth(id) + state.GetMonsterPvpShield(id) + battle.GetMonsterData(id).Defence;
        // Living monsters with 150 in health, shields and defence together put the cap at 180.
        return 1.2 * health;
    }

    double WorthAfterDrawing() const {
        double worth = 0;
        auto& deck = battle.Conf.deckdata;
        // Each card of the configured deck weighs the same, whatever has been drawn. A card that
        // goes over the limit adds 0: worths of 0, 200, 300 and 100 average 150.
        for (auto& [id, card] : deck) worth += Worth(hand.AddCard(Card(card.Value, card.AltValue, card.Elements, ""), true));
        return worth / double(deck.Size());
    }

    const BattleEngine& battle;
    const Hand& hand;
    const BattleMonsterId target;
};

}

std::shared_ptr<BattleAction> NextMove(Manner manner, const BattleEngine& battle, const PlayerActionEvent& asked) {
    // The hand is fetched before any decision, so a room with a player turn must exist even when
    // nothing is dealt yet.
    auto& hand = battle.Room()->PlayerTurn()->Hand;
    auto target = battle.AutoTargetMonsterId();
    if (std::ranges::count(asked.Actions, typeid(ForfeitAction))) return std::make_shared<ForfeitAction>();
    if (manner == Manner::Thinks) return asked.CanDeal ? Thinker(battle, hand).BeforeTheDeal() : Thinker(battle, hand).WithTheHand();
    if (asked.CanDeal) return std::make_shared<DealAction>();
    if (Client::DrawsByItself(hand)) return std::make_shared<HitAction>();
    if (auto cast = Client::FindAutomaticCast(battle, hand)) return Cast(cast->Hero, cast->IsCombo, target);
    return Stand(target);
}
