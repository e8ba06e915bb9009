/*
 * Draws cards into the hand and works out what a changed hand means for the heroes. PickCard is
 * the full step: DrawCard takes the card, wakes or stills heroes and triggers the draw skills,
 * then UpdateStrengths compares old and new hand, and last the awakened skills fire. ElementSwap
 * changes cards already held and reports strengths the same way. The hand is replaced by a new
 * value at each change, so a copy taken beforehand stays valid for comparing.
 */
#include "engine/battle/battle_engine.h"
#include "engine/battle/player_turn.h"
#include "engine/battle/units.h"
#include "engine/config/config.h"
#include "engine/config/hero_data.h"

#include <algorithm>

namespace Qor::Engine {

// --- drawing ---

// The card that makes 21.
static Card Joker(const Hand& hand) {
    // A hand worth 13 gets a card of 8. Both values of the card are the same, and having no
    // element it can wake heroes only through the 21 itself.
    int32_t missing = Hand::Limit - hand.BestValue();
    return Card(missing, missing, Elements::None, "Joker");
}

// The order is a matter of precedence: joker, asked ace, tutorial deck, override deck, and the
// shuffled deck only when both prepared ones are used up. The joker and the ace are made on the
// spot and leave the decks as they are.
Card PlayerTurn::TakeCard(bool forceBlackjack, Elements ace) {
    if (forceBlackjack) return Joker(Hand);
    if (ace != Elements::None) return Card(11, 1, ace, "A", "1");
    for (auto* prepared : {&tutorialDeck, &overrideDeck})
        if (prepared->CardsLeft() > 0) return prepared->Pick();
    return deck.Pick();
}

SharedList<DeactivateEvent> PlayerTurn::DrawCard(bool isCombo, bool forceBlackjack, Elements ace, Card* drawn) {
    // Shuffles before the draw, even if the card then comes from elsewhere. With a limit of 10 it
    // happens at 9 cards left; the minimum of 1 makes sure that an empty deck is shuffled even
    // when the limit is 0.
    if (deck.CardsLeft() < std::max(1, battle.Conf.globals->ReshuffleLimit)) deck.Shuffle(random.Next());
    auto card = TakeCard(forceBlackjack, ace);
    // Must come before the next line, which moves the card into the hand.
    if (drawn) *drawn = card;
    Hand = Hand.AddCard(std::move(card), isCombo);
    // Above 21 the heroes stay as they were and no draw skill fires. The empty list says nothing
    // was deactivated.
    if (Hand.BestValue() > Hand::Limit) return {};
    auto deactivated = ActivateHeroes();
    TriggerDrawSkills();
    return deactivated;
}

// Heroes act whose elements the hand holds, and everybody does at 21.
SharedList<DeactivateEvent> PlayerTurn::ActivateHeroes() {
    SharedList<DeactivateEvent> deactivated;
    for (auto* hero : battle.HeroObjects()) {
        bool acts = Hand.BestValue() == Hand::Limit || HasAny(hero->Elements(), Hand.Elements());
        // Only a hero whose state differs from the wanted one is touched, so nobody is activated
        // twice as the hand grows.
        if (acts == battle.Events.LiveState.GetHeroCanAct(hero->Id)) continue;
        if (acts) hero->Activate();
        else {
            hero->Inactivate();
            deactivated.push_back(About<DeactivateEvent>(hero->Id));
        }
    }
    return deactivated;
}

void PlayerTurn::TriggerDrawSkills() {
    SkillData::Moment moment;
    // One trigger is set for each draw: at 21 it is Draw21 in place of DrawCard.
    moment.Activating = Hand.BestValue() == Hand::Limit ? TriggerCondition::Draw21 : TriggerCondition::DrawCard;
    moment.Cards = &Hand;
    // Read once before the loop, so a heal for the first hero doesn't alter the health condition
    // for the next one.
    moment.Health = battle.Events.LiveState.GetCombinedHealthPct();
    for (auto* hero : battle.HeroObjects()) {
        moment.PartySize = PartySize();
        auto applies = [&](const SkillDataId& id) { return battle.GetSkill(id).AppliesTo(hero->Elements(), hero->HeroData.Traits, moment); };
        // The two skills are tested separately. If leader and friend bring the same one, it is
        // activated twice for the hero, once in each role.
        if (applies(battle.Setup.LeaderSkill)) ActivateSkill(battle.Setup.LeaderSkill, *hero, true, {});
        if (applies(battle.Setup.ReinforcementSkill)) ActivateSkill(battle.Setup.ReinforcementSkill, *hero, false, {});
    }
}

std::shared_ptr<CardDrawnEvent> PlayerTurn::PickCard(bool isCombo, bool forceBlackjack, Elements ace) {
    auto previous = Hand;
    auto drawn = std::make_shared<CardDrawnEvent>();
    drawn->DeactivateEvents = DrawCard(isCombo, forceBlackjack, ace, &drawn->Card);
    drawn->HeroStrengthsUpdatedEventNew = UpdateStrengths(previous);
    // Comes after UpdateStrengths, so boosts granted here aren't yet in the strengths that this
    // event reports. A hand above 21 wakes no skill.
    if (Hand.BestValue() <= Hand::Limit) FireAwakenSkills(previous, *drawn);
    drawn->Hand = Hand;
    return drawn;
}

// --- awakened skills that the hand wakes ---

void PlayerTurn::FireAwakenSkills(const Engine::Hand& previous, CardDrawnEvent& drawn) {
    for (auto* owner : battle.HeroObjects())
        for (auto& skill : owner->AwakenSkills) {
            // The previous hand goes into the test along with the new one, so a condition can
            // depend on what this card changed.
            if (!BattleEngine::TestAwakenSkillHandCond(*skill, Hand, previous)) continue;
            // A party skill reaches every hero but still makes one event, under its owner's id,
            // with the heroes reached listed in TargetIds.
            auto targets = skill->Range == AwakenSkillRange::Party ? battle.HeroObjects() : std::vector{owner};
            auto activated = About<AwakenHandCondSkillActivatedEvent>(owner->Id);
            activated->SkillData = skill;
            activated->Hand = Hand;
            for (auto* target : targets) {
                ApplyAwakenSkill(*skill, *target, drawn);
                activated->TargetIds.push_back(target->Id);
            }
            drawn.AwakenHandCondSkillActivatedEvents.push_back(std::move(activated));
        }
}

void PlayerTurn::ApplyAwakenSkill(const AwakenSkillData& skill, BattleHero& hero, CardDrawnEvent& drawn) {
    if (skill.SkillEnergy > 0) {
        auto [tokens, comboTokens] = hero.AddTokens(skill.SkillEnergy, true);
        AddIfAny(drawn.HeroTokensAddedEvents, std::move(tokens));
        AddIfAny(drawn.HeroComboTokensAddedEvents, std::move(comboTokens));
    }
    // Energy needs no duration and has been given by now; the boosts below can't do without one.
    if (skill.Duration <= 0) return;
    for (auto& stat : AllStats) {
        // AllStats pairs the skill's boost field with the status that raises the same stat, so a
        // new stat there is covered without a change here.
        int32_t boost = skill.*stat.AwakenBoost;
        if (boost <= 0) continue;
        if (auto change = hero.ApplyStatusWithTrait(stat.Boosted, {.Turns = skill.Duration, .Value = boost}, Hand)) {
            // The change is posted silently and is also kept in the card's event, which needs its
            // own reference; hence the copy here and the move below.
            battle.Events.SilentPost(change);
            drawn.HeroStatusChangeEvents.push_back(std::move(change));
        }
    }
}

// --- changing cards ---

std::shared_ptr<HandChangedEvent> PlayerTurn::ElementSwap(ElementSwapPosition position, Elements from, Elements to) {
    if (Hand.CardCount() == 0) return nullptr;
    auto previous = Hand;
    // With four cards, Left covers 0 to 0, Right 3 to 3, and other positions 0 to 3.
    int32_t first = position == ElementSwapPosition::Right ? Hand.CardCount() - 1 : 0;
    int32_t last = position == ElementSwapPosition::Left ? 0 : Hand.CardCount() - 1;
    for (int32_t i = first; i <= last; i++) {
        auto card = Hand.GetCard(i);
        // A card without an element, such as the joker, shares no flag even with All. Any together
        // with All therefore takes it explicitly.
        if (!HasAny(card.Elements, from) && !(position == ElementSwapPosition::Any && from == Elements::All)) continue;
        card.Elements = to;
        Hand = Hand.SetCard(i, std::move(card));
    }
    // At 21 everybody acts whatever the elements are, so a swap can't wake or still anybody.
    if (Hand.BestValue() < Hand::Limit)
        for (auto* hero : battle.HeroObjects()) {
            bool acted = HasAny(hero->Elements(), previous.Elements()), acts = HasAny(hero->Elements(), Hand.Elements());
            if (acted && !acts) hero->Inactivate();
            if (!acted && acts) hero->Activate();
        }
    auto changed = std::make_shared<HandChangedEvent>();
    changed->Hand = Hand;
    changed->HeroStrengthsUpdatedEventNew = UpdateStrengths(previous);
    changed->PrerequisiteEvents = {typeid(SuperCastEvent), typeid(ComboCastEvent), typeid(SpellCastEvent)};
    return changed;
}

// --- what the hand is worth to each hero ---

std::shared_ptr<HeroStrengthsUpdatedEventNew> PlayerTurn::UpdateStrengths(const Engine::Hand& previous) const {
    // The lists of the event run in parallel: entry i of each belongs to HeroIds[i]. A hero whose
    // strength is below 1 with the new hand gets no entry in any of them.
    auto update = std::make_shared<HeroStrengthsUpdatedEventNew>();
    update->BattleState = std::make_shared<BattleState>(battle.State());
    auto strengthOf = [&](const BattleHero& hero, const Engine::Hand& hand) {
        int32_t strength = hero.GetPlainMeleeAttackStrength(hand) + hero.GetMeleeComboBonus(hand) + hero.GetMeleeElementBonus(hand);
        return hero.BoostStrength(battle.Events.LiveState, {}, strength, hero.Elements());
    };
    auto multiplierOf = [&](const BattleHero& hero, const Engine::Hand& hand) {
        // The multipliers are percentages. With 200 for the cards, 150 for the combo and 120 for
        // the element it is 200 * (150 + 120 - 100) / 100 = 340, and a supercharge of 2 makes 680.
        // The supercharge comes after the division, so it multiplies the rounded result.
        int32_t supercharge = hand.BestValue() == Hand::Limit ? battle.Conf.globals->SuperchargeMultiplier : 1;
        int32_t cards = BattleHero::GetManaMultiplier(hand.BestValue());
        return supercharge * (cards * (hero.GetMeleeComboMultiplier(hand) + hero.GetMeleeElementMultiplier(hand) - 100) / 100);
    };
    for (auto* hero : battle.HeroObjects()) {
        int32_t strength = strengthOf(*hero, Hand);
        if (strength < 1) continue;
        update->HeroIds.push_back(hero->Id);
        // True only when this change of hand made the area attack possible, not while it merely
        // stays so.
        update->AreaActivated.push_back(hero->CanDoAreaAttack(Hand) && !hero->CanDoAreaAttack(previous));
        update->PrevMultiplier.push_back(multiplierOf(*hero, previous));
        update->Multiplier.push_back(multiplierOf(*hero, Hand));
        update->PrevStrength.push_back(strengthOf(*hero, previous));
        update->Strength.push_back(strength);
    }
    return update;
}

}
