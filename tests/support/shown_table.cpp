/*
 * Reads back what the battle's widgets display and compares it with what the rules and their state
 * say, collecting one sentence for each value that differs. Run takes the player's hand first,
 * then goes through hand, party, heroes, monsters and counters. Each of these steps sets the
 * owner's prefix before it calls the Expect helpers, which put it in front of their messages. The
 * findings gather in a set, so they come out sorted and a repeated message counts once.
 */
#include "tests/support/shown_table.h"

#include "client/battle/battle_hero.h"
#include "client/battle/battle_monster.h"
#include "client/battle/battle_screen_view.h"
#include "client/battle/board.h"
#include "client/battle/game_card.h"
#include "client/battle/loot_counters.h"
#include "client/battle/monster_field.h"
#include "client/visuals/icons.h"
#include "engine/battle/battle_engine.h"
#include "engine/battle/battle_hero.h"
#include "engine/battle/battle_monster.h"
#include "engine/battle/dungeon_rewards.h"
#include "engine/battle/player_turn.h"
#include "engine/battle/room.h"
#include "engine/foundation/unit_flags.h"

using namespace Qor;
using namespace Qor::Client;
using namespace Qor::Engine;
using Platform::Image;
using Platform::Object;

namespace {

// Good for a single Run. The rules are held by reference but the state by value, so no frame
// should pass between construction and Run, or the two could speak of different moments.
class Comparison {
public:
    explicit Comparison(const BattleClient& battle) : battle(battle), rules(battle.Rules()), state(rules.State()) {}

    std::set<std::string> Run() {
        // CompareHand and CompareHero both use the hand, so it is fetched before them. Without a
        // room or a player's turn a default Hand stands in.
        hand = rules.Room() && rules.Room()->PlayerTurn() ? rules.Room()->PlayerTurn()->Hand : Hand();
        CompareHand();
        CompareParty();
        for (auto& id : rules.Heroes()) CompareHero(id);
        CompareMonsters();
        CompareCounters();
        // A member is not moved on return by itself; without std::move the set would be copied.
        // Afterwards this object is spent.
        return std::move(wrong);
    }
private:
    // With the prefix "party's " a mismatch reads like "party's health: 90 instead of 100".
    void Expect(std::string_view what, const std::string& shown, const std::string& real) {
        if (shown != real) wrong.insert(Format("{0}{1}: {2} instead of {3}", whose, what, shown, real));
    }
    // Bools come here too, by conversion, so a wrong light reads "1 instead of 0".
    void Expect(std::string_view what, int32_t shown, int32_t real) { Expect(what, Format("{0}", shown), Format("{0}", real)); }

    // --- parts ---

    static std::string TextOf(const Object& text) { return text.Active() ? text.Get<Platform::Text>()->GetText() : ""; }
    // Rounds to whole thousandths, so that tiny differences between floats don't count: 0.3334 and
    // one third both give 333. The added half rounds properly only for parts that are not
    // negative.
    static int32_t Thousandths(float part) { return int32_t(part * 1000 + 0.5f); }
    // A hidden bar counts as 0. The expected part comes from the bar's own RatioOf, so this checks
    // the numbers behind the bar and not that formula.
    void ExpectShield(std::string_view what, const ShieldBar& bar, int32_t shield, int32_t most) {
        auto lost = bar.Owner().Search("Lost"), left = bar.Owner().Search("Left");      // what a strike would take still counts
        float shown = !bar.Owner().ActiveSelf() ? 0 : (lost->ActiveSelf() ? lost : left)->Get<Image>()->Fill();
        Expect(what, Thousandths(shown), Thousandths(ShieldBar::RatioOf(shield, most)));
    }
    void ExpectCharge(std::string_view what, const AbilityCharge& badge, int32_t tokens, int32_t needed, bool isReady) {
        // A hidden badge is not compared at all, and a requirement below 1 must leave here, before
        // the division by it.
        if (!badge.Owner().ActiveSelf() || needed < 1) return;
        float charge = badge.Owner().Search("iconGlow")->Get<Image>()->Fill();
        // Surplus tokens count as full: 7 of 5 expects 1000, while 2 of 5 expects 400.
        Expect(what, Thousandths(charge), Thousandths(std::min(float(tokens) / float(needed), 1.0f)));
        Expect(Format("{0}, ready", what), badge.Owner().Search("Ready")->ActiveSelf(), isReady);
    }
    // Compares only the direction: boosts of 5 and 25 both give 1, a negative one gives -1. If
    // both signs were lit they would cancel to 0.
    void ExpectBoost(std::string_view what, const AbilityCharge& badge, int32_t boost) {
        if (!badge.Owner().ActiveSelf()) return;
        int32_t shown = int32_t(badge.Owner().Search("Better")->ActiveSelf()) - int32_t(badge.Owner().Search("Worse")->ActiveSelf());
        Expect(what, shown, (boost > 0) - (boost < 0));
    }
    static std::string Join(const std::set<std::string>& all) {
        std::string text;
        for (auto& one : all) text += (text.empty() ? "" : " ") + one;
        return text.empty() ? "none" : text;
    }
    // Each sign with the turns that it tells.
    void ExpectStatuses(const StatusRow& row, const BattleActorId& actor, ActorStatus statuses) {
        // As sets, the order of the signs in the row does not matter, and two equal signs count as
        // one.
        std::set<std::string> shown, real;
        for (auto& sign : row.Owner().Children()) shown.insert(sign->Search("Icon")->Get<Image>()->Sprite + TextOf(*sign->Search("Turns")));
        // Hidden statuses are taken out of the expected side only, so a sign that shows one is
        // reported.
        for (auto status : Enumerate(statuses & ~ActorStatus::HiddenStatuses)) {
            // An empty actor stands for the whole party, whose time comes from GetMaxStatusLeft.
            auto time = actor.IsEmpty() ? rules.GetMaxStatusLeft(status) : rules.GetStatusLeft(actor, status);
            // 999 turns left are expected as a number; 1000 or more, or a status without total
            // turns, as a bare icon.
            bool isCounted = time.TotalTurns > 0 && time.TurnsLeft < 1000;
            real.insert(NameOf(status) + "StatusIcon" + (isCounted ? Format("{0}", time.TurnsLeft) : ""));
        }
        Expect("statuses", Join(shown), Join(real));
    }
    // Looks only for these three statuses among the active effects, by the beginning of the
    // effect's name. Several effects for one status collapse into one entry, and other effects are
    // ignored.
    void ExpectAuras(const Object& figure, ActorStatus statuses) {
        static constexpr auto auras = ActorStatus::Frozen | ActorStatus::Stunned | ActorStatus::Taunting;
        std::set<std::string> shown, real;
        for (auto& effect : figure.Search("Effects")->Children())
            for (auto aura : Enumerate(auras))
                if (effect->Active() && effect->Name.starts_with(NameOf(aura))) shown.insert(NameOf(aura));
        for (auto aura : Enumerate(statuses & auras)) real.insert(NameOf(aura));
        Expect("auras", Join(shown), Join(real));
    }

    // --- the table ---

    void CompareHand() {
        whose = "";
        std::string shown, real;
        // The hand is compared as a string and not as a set, so order and duplicates count. An
        // empty place on the board adds "gone" and so shows up as a mismatch.
        for (auto& card : battle.Board->Cards()) shown += card ? card->Card.Label + " " : "gone ";
        for (auto& card : hand.Cards()) real += card.Label + " ";
        Expect("hand", shown, real);
        // With no cards the label is left unchecked, whatever it says.
        if (hand.CardCount() > 0) Expect("hand's value", TextOf(battle.Screen().ManaBar->Text()->Owner()), Format("{0}", hand.BestValue()));
    }

    void CompareParty() {
        whose = "party's ";
        auto& screen = battle.Screen();
        Expect("health", TextOf(screen.HealthBar->Text()->Owner()), Format("{0}", state.GetCombinedHealth()));
        Expect("health bar", Thousandths(screen.HealthBar->FillBar()->Fill()), Thousandths(state.GetCombinedHealthPct()));
        ExpectShield("shield", screen.ArmourBar, state.GetShield(), state.GetMaxShield());
        auto statuses = rules.GetCombinedHeroStatuses();
        ExpectStatuses(screen.StatusIcons, {}, statuses);
        auto& light = *screen.HealthBar->Get<Platform::Animator>();
        // Compares lights that should be off as well as those that should be on, so one left
        // burning is reported.
        for (auto status : Enumerate(ActorStatus::All))
            if (AffectsAllHeroesAtOnce(status)) Expect(NameOf(status), light.GetBool(NameOf(status)), HasAny(statuses, status));
        // This light follows the amount of shield and not a status.
        Expect("armour", light.GetBool("Armour"), state.GetShield() > 0);
    }

    void CompareHero(const BattleHeroId& id) {
        whose = id.StringValue() + "'s ";
        auto& unit = rules.GetHero(id);
        auto& view = battle.Hero(id).View;
        int32_t tokens = state.GetHeroTokenCount(id), comboTokens = state.GetHeroComboTokenCount(id);
        // A hero's readiness is the rules' own answer, and for the combo it depends on the hand,
        // so a full glow does not imply it.
        ExpectCharge("charge", view.Ability, tokens, unit.Ability.TokenRequirement, unit.HasEnoughTokens());
        ExpectCharge("combo charge", view.Combo, comboTokens, unit.ComboAbility.TokenRequirement, unit.CanUseCombo(hand));
        ExpectBoost("ability's boost", view.Ability, rules.GetHeroAbilityBuff(id, hand));
        ExpectBoost("combo's boost", view.Combo, rules.GetHeroComboAbilityBuff(id, hand));
        auto statuses = state.GetActorStatus(id);
        // The reduced set serves the auras below as well as the row of signs.
        for (auto status : Enumerate(statuses))
            if (AffectsAllHeroesAtOnce(status)) statuses &= ~status;        // told by the party's bar
        ExpectStatuses(view.Statuses, id, statuses);
        ExpectAuras(battle.Hero(id).Owner(), statuses);
        int32_t strength = unit.BoostStrength(state, {}, unit.GetMeleeAttackStrength(hand), unit.Elements());
        // A hidden number counts as 0, so it is right for a hero without strength, while a
        // strength of 12 gives "0 instead of 12".
        Expect("strength", view.Strength->Owner().ActiveSelf() ? view.Strength->Number() : 0, strength);
        Expect("rest", view.Clips->GetBool("HasMana"), strength > 0);
    }

    void CompareMonsters() {
        whose = "";
        std::set<std::string> shown, real;
        for (auto& id : battle.MonsterField->Ids())
            if (auto& figure = battle.Monster(id); figure.Id() == id && figure.Owner().Active()) shown.insert(id.StringValue());
        for (auto& id : rules.LiveMonsters()) real.insert(id.StringValue());
        Expect("monsters", Join(shown), Join(real));
        // The details read a figure for each live monster, so they are compared only when the same
        // monsters stand on both sides.
        if (shown == real)
            for (auto& id : rules.LiveMonsters()) CompareMonster(id);
    }

    void CompareMonster(const BattleMonsterId& id) {
        whose = id.StringValue() + "'s ";
        auto& figure = battle.Monster(id);
        auto& bar = figure.Bar;
        Expect("health", TextOf(bar.Health->Text()->Owner()), Format("{0}", state.GetMonsterHealth(id)));
        // Health above the maximum still expects a full bar: 1.2 is cut to 1, which gives 1000.
        Expect("health bar", Thousandths(bar.Health->FillBar()->Fill()), Thousandths(std::min(state.GetMonsterHealthPct(id), 1.0f)));
        
        Expect("turns", bar.Turns->GetInt("Turns"), state.GetMonsterTurnsUntilAttack(id));
        Expect("element", bar.Element->Sprite, ElementIcon(state.GetMonsterElements(id)));
        ExpectShield("shield", bar.Shield, state.GetMonsterShield(id), state.GetMonsterMaxShield(id));
        if (rules.IsPvPDungeon())
            ExpectShield("fort's shield", bar.PvpShield, state.GetMonsterPvpShield(id), state.GetMonsterMaxPvpShield(id));
        int32_t needed = rules.GetMonster(id)->GetPvPAbilityTokenRequirement(), neededForCombo = rules.GetMonsterComboTokenRequirement(id);
        int32_t tokens = state.GetMonsterTokenCount(id), comboTokens = state.GetMonsterComboTokenCount(id);
        // Unlike a hero's, a monster's readiness is judged by its tokens alone.
        ExpectCharge("charge", bar.Ability, tokens, needed, tokens >= needed);
        ExpectCharge("combo charge", bar.Combo, comboTokens, neededForCombo, comboTokens >= neededForCombo);
        ExpectBoost("ability's boost", bar.Ability, rules.GetMonsterAbilityBuff(id));
        ExpectBoost("combo's boost", bar.Combo, rules.GetMonsterComboAbilityBuff(id));
        Expect("will cast", bar.SpellReady->ActiveSelf(), rules.WillMonsterDoAbilityOnNextTurn(id));
        auto statuses = state.GetActorStatus(id);
        ExpectAuras(figure.Owner(), statuses);
        // The row is expected to carry a sign for any shield above 0, even when the state's flags
        // don't include Shielded.
        if (state.GetMonsterShield(id) > 0) statuses |= ActorStatus::Shielded;
        ExpectStatuses(bar.Statuses, id, statuses);
    }

    void CompareCounters() {
        whose = "";
        if (!rules.IsPvPDungeon()) return;
        // A view made just for reading, bound to the root of the screen in use.
        LootCountersView counters;
        counters.Bind(battle.Screen().Root());
        Expect("damage done", counters.Progress->Number(), rules.DungeonRewards->PvpHeroDamageDonePercentage);
        Expect("points", counters.Points->Number(), rules.DungeonRewards->PvPPoints);
    }

    const BattleClient& battle;
    BattleEngine& rules;
    const BattleState state;
    Hand hand;
    // Begins every message; either empty or ending in "'s ". Each Compare method for a part of the
    // table sets it first, or its messages would name the previous owner.
    std::string whose;
    std::set<std::string> wrong;
};

}

std::set<std::string> WrongOn(const BattleClient& battle) { return Comparison(battle).Run(); }
