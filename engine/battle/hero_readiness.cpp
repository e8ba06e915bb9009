/*
 * Decides whether a hero may use his special ability or combo, gives the reason when he may not,
 * and finds the partners of a combo. The CanUse methods answer yes or no, while the UseState
 * methods go through the obstacles in a fixed order and return the first that applies. Combos rest
 * on groups of hero kinds: a combo is possible when each group has a member in the party that
 * passes a given test. FindComboCasters then names one caster per group for the cast.
 */
#include "engine/battle/battle_engine.h"
#include "engine/battle/units.h"
#include "engine/config/config.h"
#include "engine/config/hero_data.h"

#include <algorithm>

namespace Qor::Engine {

// Names an ability in the list of those used this turn.
std::string BattleHero::GetAbilityStringIdentifier() const { return Format("{0}-{1}", Id, Ability.Id); }
std::string BattleHero::GetComboAbilityStringIdentifier() const { return Format("{0}-{1}", Id, ComboAbility.Id); }

// Hindrance lists the same three statuses with their reasons, so a change here has to be made
// there too.
static constexpr ActorStatus helpless = ActorStatus::Cursed | ActorStatus::Stunned | ActorStatus::Frozen;

bool BattleHero::CanUse(const std::string& identifier, const Hand& hand) const {
    return !battle.LiveMonsters().empty() && !std::ranges::count(battle.HeroAbilitiesUsed(), identifier) && !Has(helpless) && hand.BestValue() <= Hand::Limit;
}

// An ace would take a hand of 21 beyond it, and nothing would end that hand.
static bool Overdraws(const AbilityData* ability, const Hand& hand) {
    return ability && ability->Ace != Elements::None && hand.BestValue() == Hand::Limit;
}

bool BattleHero::CanUseSpecialAbility(const Hand& hand) const {
    return CanUse(GetAbilityStringIdentifier(), hand) && HasEnoughTokens() && !Overdraws(Ability.Data, hand);
}
// Overdrawing is left out because this also runs for partners; CanUseCombo tests it for the combo
// that is actually cast.
bool BattleHero::CanUseComboAbility(const Hand& hand) const { return CanUse(GetComboAbilityStringIdentifier(), hand) && HasEnoughComboTokens(); }

// The reason that statuses give, among those that hold for the test.
template<class Test>
static std::optional<AbilityUseState> Hindrance(Test&& holds) {
    // The order is the priority: a hero both cursed and stunned is reported as cursed.
    for (auto [status, state] : {std::pair(ActorStatus::Cursed, AbilityUseState::Cursed), {ActorStatus::Frozen, AbilityUseState::Frozen},
                                 {ActorStatus::Stunned, AbilityUseState::Stunned}})
        if (holds(status)) return state;
    return std::nullopt;
}

// What forbids an ability whose unit is ready.
std::optional<AbilityUseState> BattleHero::CardHindrance(const AbilityData* ability, const std::string& identifier, const Hand& hand) const {
    // Matches HeroCast::Run, which does nothing for such an ability when the hand is empty.
    if (ability && hand.CardCount() == 0 && ability->IsCardSwapSkill()) return AbilityUseState::CannotManipulateCardsBeforeDeal;
    if (Overdraws(ability, hand)) return AbilityUseState::Already21;
    if (std::ranges::count(battle.HeroAbilitiesUsed(), identifier)) return AbilityUseState::AlreadyUsedThisTurn;
    return std::nullopt;
}

AbilityUseState BattleHero::GetSpecialAbilityUseState(const Hand& hand) const {
    // Comes first, as the later reasons make sense only for a hero who has an ability.
    if (IsNoAbility(Ability.Id)) return AbilityUseState::NotAvailable;
    if (battle.LiveMonsters().empty()) return AbilityUseState::RoomFinished;
    if (!HasEnoughTokens()) return AbilityUseState::NotEnoughTokens;
    if (auto hindrance = Hindrance([&](ActorStatus status) { return Has(status); })) return *hindrance;
    return CardHindrance(Ability.Data, GetAbilityStringIdentifier(), hand).value_or(AbilityUseState::ReadyToUse);
}

// --- partners of a combo: each group is a place that one of several kinds of heroes can fill ---

static std::vector<const std::vector<HeroDataId>*> GroupsOf(const AbilityData& combo) {
    std::vector<const std::vector<HeroDataId>*> groups;
    // Empty groups are left out, since no hero could ever fill them and the combo would always
    // fail. The pointers lead into the ability's own data and don't outlive it.
    for (auto* group : {&combo.ComboHeroes, &combo.ComboHeroes2, &combo.ComboHeroes3, &combo.ComboHeroes4})
        if (!group->empty()) groups.push_back(group);
    return groups;
}

template<class Test>
bool BattleHero::TestComboHeroes(Test&& test) const {
    // Keeps the lookup below from being asked for an ability that doesn't exist.
    if (IsNoAbility(ComboAbility.Id)) return false;
    auto party = battle.HeroObjects();
    // Nobody is marked as taken, so one hero may fill several groups.
    return std::ranges::all_of(GroupsOf(battle.Conf.abilities.At(ComboAbility.Id)), [&](auto* group) {
        return std::ranges::any_of(party, [&](BattleHero* hero) { return std::ranges::count(*group, hero->HeroData.Id) && test(*hero); });
    });
}

bool BattleHero::HasUsableCombo() const { return TestComboHeroes([](auto&) { return true; }); }

bool BattleHero::CanUseCombo(const Hand& hand) const {
    // Each partner is tested for his own tokens, statuses and use this turn, not for those of this
    // hero.
    return CanUseComboAbility(hand) && !Overdraws(ComboAbility.Data, hand) &&
           TestComboHeroes([&](const BattleHero& hero) { return hero.CanUseComboAbility(hand); });
}

AbilityUseState BattleHero::GetComboAbilityUseState(const Hand& hand) const {
    if (IsNoAbility(ComboAbility.Id)) return AbilityUseState::NotAvailable;
    if (!HasUsableCombo()) return AbilityUseState::NotAllHeroesAvailable;
    if (!HasEnoughComboTokens()) return AbilityUseState::NotEnoughTokens;
    // A status hinders if this hero has it or if some group has no member free of it. One cursed
    // member does no harm while another of the same group is not cursed.
    auto hinders = [&](ActorStatus status) { return Has(status) || !TestComboHeroes([&](const BattleHero& hero) { return !hero.Has(status); }); };
    if (auto hindrance = Hindrance(hinders)) return *hindrance;
    if (auto hindrance = CardHindrance(ComboAbility.Data, GetComboAbilityStringIdentifier(), hand)) return *hindrance;
    // What is left over lies with the partners, such as missing tokens, or a group whose two
    // members are held by different statuses.
    return CanUseCombo(hand) ? AbilityUseState::ReadyToUse : AbilityUseState::NotAllHeroesReady;
}

// This hero where it fits, else the first other one that has the tokens.
BattleHeroId BattleHero::FindComboCasterId(const std::vector<HeroDataId>& group) const {
    // His tokens are not tested here; UseComboAbility has done so before the search.
    if (std::ranges::count(group, HeroData.Id)) return Id;
    for (auto* hero : battle.HeroObjects())
        if (hero != this && hero->HasEnoughComboTokens() && std::ranges::count(group, hero->HeroData.Id)) return hero->Id;
    return {};
}

std::vector<BattleHeroId> BattleHero::FindComboCasters() const {
    std::vector<BattleHeroId> casters;
    // A group that nobody can fill adds no caster, so the list may be shorter than the number of
    // groups.
    for (auto* group : GroupsOf(battle.Conf.abilities.At(ComboAbility.Id)))
        if (auto caster = FindComboCasterId(*group); !caster.IsEmpty()) casters.push_back(caster);
    return casters;
}

}
