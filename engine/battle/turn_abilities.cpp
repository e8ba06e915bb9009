/*
 * Picks whom a move hits and carries out the moves that use an ability or an item, leave the
 * dungeon or cheat. The ability and item handlers first check the move against the party, the hand
 * and what is held, and return without a change when it doesn't fit. Ability moves then go through
 * ChooseTargets, which asks GetTargets for the primary and, where it differs, the secondary spell
 * type. Monsters are looked up among the live ones for each move, so an id of a dead monster leads
 * to another target. Giving up and winning only set flags on the turn.
 */
#include "engine/battle/battle_engine.h"
#include "engine/battle/battle_monster.h"
#include "engine/battle/player_turn.h"
#include "engine/battle/room.h"
#include "engine/config/config.h"
#include "engine/config/rune_data.h"
#include "engine/foundation/unit_flags.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/player/player.h"
#include "engine/rules/events/achievement_engine.h"
#include "protocol/messages.h"

#include <algorithm>

namespace Qor::Engine {

// --- whom a move is aimed at ---

BattleMonsterId PlayerTurn::GetAutoTargetMonsterId() const {
    // The first live monster that isn't hidden. If all of them hide, the first live one is taken
    // after all; the id is empty only when none is live.
    auto live = room.LiveMonsters();
    for (auto& monster : live)
        if (!HasAny(battle.Events.LiveState.GetActorStatus(monster), ActorStatus::Hidden)) return monster;
    return live.empty() ? BattleMonsterId() : live[0];
}

// Somebody who taunts draws every attack; else it is the one asked for, while it lives.
BattleMonsterId PlayerTurn::GetTargetMonsterId(const BattleMonsterId& asked) const {
    auto live = room.LiveMonsters();
    bool isThere = std::ranges::count(live, asked) > 0;
    auto has = [&](const BattleMonsterId& monster, ActorStatus status) { return HasAny(battle.Events.LiveState.GetActorStatus(monster), status); };
    // A taunter that was asked for is taken at once, even if it hides or another taunter stands
    // before it. The loop below passes over hidden taunters.
    if (isThere && has(asked, ActorStatus::Taunting)) return asked;
    for (auto& monster : live)
        if (has(monster, ActorStatus::Taunting) && !has(monster, ActorStatus::Hidden)) return monster;
    // Without a taunter the one asked for is taken even if it is hidden; only the automatic choice
    // avoids hidden ones.
    return isThere ? asked : GetAutoTargetMonsterId();
}

// The target and its neighbours, as far as they have one of the elements.
std::vector<BattleMonster*> PlayerTurn::ChooseAreaMonsters(const BattleMonsterId& asked, Elements elements) const {
    auto live = room.LiveMonsterObjects();
    auto center = std::ranges::find(live, GetTargetMonsterId(asked), &BattleMonster::Id);
    // With nobody live the target id is empty and nothing matches it.
    if (center == live.end()) return {};
    // Neighbours are those next to it in the list of live monsters. With three live, the middle
    // one as center gives all three, the first one only the first two.
    std::vector<BattleMonster*> area(center == live.begin() ? center : center - 1, std::min(center + 2, live.end()));
    // The center is tested like its neighbours, so the area may lack the very monster that was
    // asked for, or be empty.
    std::erase_if(area, [&](auto* monster) { return !HasAny(battle.Events.LiveState.GetMonsterElements(monster->Id), elements); });
    return area;
}

// Either list may be empty. The pointers are to objects that the battle and the room hold.
struct PlayerTurn::AbilityTargets {
    std::vector<BattleHero*> Heroes;
    std::vector<BattleMonster*> Monsters;
};

// Offensive types take monsters and stop there, except OffDefArea, which goes on to heroes as
// well. Support gets no heroes. Types that get as far as the heroes take the whole matching party
// for an area, else the one named hero, or nobody when none is named.
PlayerTurn::AbilityTargets PlayerTurn::GetTargets(const BattleHeroId& hero, const BattleMonsterId& monster, Elements elements, SpellType type) const {
    AbilityTargets targets;
    if (IsOffensive(type)) {
        // The elements narrow areas only; a single target is taken whatever its elements are.
        if (IsArea(type)) targets.Monsters = ChooseAreaMonsters(monster, elements);
        else if (auto* target = room.TryGetMonster(GetTargetMonsterId(monster))) targets.Monsters = {target};
    }
    if (type == SpellType::Support || (IsOffensive(type) && type != SpellType::OffDefArea)) return targets;
    if (IsArea(type)) {
        targets.Heroes = battle.HeroObjects();
        std::erase_if(targets.Heroes, [&](auto* other) { return !HasAny(other->Elements(), elements); });
    } else if (!hero.IsEmpty()) targets.Heroes = {&battle.GetHero(hero)};
    return targets;
}

// Moves come from outside: they may name somebody who isn't in the party.
static bool IsInParty(const BattleEngine& battle, const BattleHeroId& hero) { return std::ranges::count(battle.Heroes(), hero) > 0; }
// A move may name no target hero at all. One that is named must be in the party, because GetHero
// is called with it later.
static bool IsTarget(const BattleEngine& battle, const BattleHeroId& hero) { return hero.IsEmpty() || IsInParty(battle, hero); }

// --- abilities ---

void PlayerTurn::HandleAction(const UseSpecialAbilityAction& action) {
    if (!IsInParty(battle, action.HeroId) || !IsTarget(battle, action.TargetHeroId)) return;
    auto& hero = battle.GetHero(action.HeroId);
    auto* ability = hero.Ability.Data;
    if (!ability || !hero.CanUseSpecialAbility(Hand)) return;
    // The random number is drawn only after the checks, so a refused move doesn't advance the
    // turn's sequence.
    hero.UseSingleSpecialAbility(Hand, ChooseTargets(action.TargetHeroId, action.MonsterId, *ability), random.Next());
    HeroAbilitiesUsed.push_back(hero.GetAbilityStringIdentifier());
}

void PlayerTurn::HandleAction(const UseComboAbilityAction& action) {
    if (!IsInParty(battle, action.HeroId) || !IsTarget(battle, action.TargetHeroId)) return;
    auto& hero = battle.GetHero(action.HeroId);
    auto* ability = hero.ComboAbility.Data;
    if (!ability || !hero.CanUseCombo(Hand)) return;
    auto casters = hero.UseComboAbility(Hand, ChooseTargets(action.TargetHeroId, action.MonsterId, *ability), random.Next());
    HeroAbilitiesUsed.push_back(hero.GetComboAbilityStringIdentifier());
    // The heroes returned by the combo are recorded behind the one who started it, each under the
    // identifier of its own combo ability.
    for (auto& caster : casters) HeroAbilitiesUsed.push_back(battle.GetHero(caster).GetComboAbilityStringIdentifier());
}

// Both effects use the same TargetElements. When there is no secondary type, or it equals the
// primary one, the secondary lists are copies of the primary ones rather than empty.
BattleHero::Targets PlayerTurn::ChooseTargets(const BattleHeroId& hero, const BattleMonsterId& monster, const AbilityData& ability) const {
    auto primary = GetTargets(hero, monster, ability.TargetElements, ability.Type);
    bool hasOthers = ability.SecondaryType != SpellType::None && ability.SecondaryType != ability.Type;
    auto secondary = hasOthers ? GetTargets(hero, monster, ability.TargetElements, ability.SecondaryType) : primary;
    return {.Monsters = primary.Monsters, .SecondaryMonsters = secondary.Monsters, .Heroes = primary.Heroes, .SecondaryHeroes = secondary.Heroes};
}

// --- items, before the deal ---

void PlayerTurn::HandleAction(const UseItemAction& action) {
    auto& player = battle.Metagame.Player;
    // A second tap on the last one comes too late.
    bool isHeld = player.GetEquippedItemCount(action.ItemId) > 0 && battle.Conf.items.Contains(action.ItemId);
    if (Hand.CardCount() > 0 || !isHeld || !IsTarget(battle, action.TargetHeroId)) return;
    auto& item = battle.Conf.items.At(action.ItemId);
    auto targets = battle.HeroObjects();
    // An area item goes to the heroes who have one of its elements; any other goes to the named
    // hero or, when none is named, to the first of the party.
    if (item.Type == ItemType::Area) std::erase_if(targets, [&](auto* hero) { return !HasAny(hero->Elements(), item.Elements); });
    else targets = {action.TargetHeroId.IsEmpty() ? targets.at(0) : &battle.GetHero(action.TargetHeroId)};
    // One hero who can take the item is enough. ApplyItem is then called on all the targets, and a
    // single item is used up.
    if (std::ranges::none_of(targets, [&](auto* hero) { return hero->CanApplyItem(item); })) return;

    // Must be taken before the item is applied and removed, since SendChange pairs this earlier
    // state with the request.
    auto before = player.StateBefore();
    auto used = std::make_shared<ItemUsedEvent>();
    used->ItemId = action.ItemId;
    for (auto* hero : targets) used->ItemAppliedToHeroEvents.push_back(hero->ApplyItem(item));
    {
        // The scope ends before the request is built, so that just the removal and the metric run
        // under use_potion. The count reported is read after the removal.
        auto scope = battle.Game.Callbacks.UseTrackingInstance(TrackingInstance::use_potion, battle.BattleId);
        player.RemoveEquippedItem(action.ItemId);
        battle.Game.Callbacks.Metrics().TrackEconSink(Currency::Potions(action.ItemId), 1, player.GetItemCount(action.ItemId),
                                                      {TrackingSource::battle, "used_consumable"});
    }
    Pb::Messages::C2S_ItemUsed request;
    request.ItemId = action.ItemId.StringValue();
    battle.SendChange(std::move(before), std::move(request));
    battle.Metagame.AchievementEngine->ProgressAllValid("ItemSpender", 1, TrackingSource::battle, "use_item");
    battle.Events.Post(std::move(used));
}

// --- leaving, and what developers may do ---

void PlayerTurn::HandleAction(const GiveUpDungeonAction& action) {
    // A stand or a hand above 21 sets finished too; GiveUp beside it tells the two endings apart.
    finished = GiveUp = true;
    ExitScreen = action.ExitScreen;
}

void PlayerTurn::HandleAction(const CheatBlackjackAction&) {
    if (IsHandOpen()) battle.Events.Post(PickCard(true, true));
}

void PlayerTurn::HandleAction(const CheatAceAction& action) {
    // An ace counts 11 or 1, so it fits below 21. On a 21 without a soft ace even 1 would be too
    // much, hence nothing happens there.
    if (IsHandOpen() && Hand.BestValue() != Hand::Limit) battle.Events.Post(PickCard(true, false, action.Element));
}

void PlayerTurn::HandleAction(const CheatWinRoomAction&) { finished = Won = true; }

}
