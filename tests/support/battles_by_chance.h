/*
 * Plays battles with random moves to reach situations that a careful player wouldn't. A test
 * begins the stage, may call MakeWild to scramble abilities and monsters, enters a battle with
 * EnterAny and lets PlayOn step it to its end. All choices draw from one generator with a fixed
 * seed, so an added, removed or reordered draw changes every choice after it.
 */
#pragma once

#include "client/shell/power_manager.h"
#include "engine/battle/battle_hero.h"
#include "engine/battle/player_turn.h"
#include "engine/battle/units.h"
#include "engine/config/ability_data.h"
#include "engine/config/config.h"
#include "engine/config/monster_data.h"
#include "engine/messages/battle_actions.h"
#include "tests/support/battle_kinds.h"
#include "tests/support/played_battle.h"

#include <random>

#ifndef __has_feature
// Clang knows this test; for a compiler without it, it becomes 0 and Slowness 1.
#define __has_feature(feature) 0
#endif
inline constexpr int Slowness = __has_feature(address_sanitizer) ? 8 : 1;   // then every eighth battle must do

// Players who try everything, at the highest speed and on a slow device.
struct BattlesByChance : PlayedBattle {
    using PlayedBattle::PlayedBattle;
    std::minstd_rand Random{7};
    int Entered = 0;

    // The remainder runs from 0 to 99, so Chance(30) holds for 0 to 29, Chance(0) never and
    // Chance(100) always.
    bool Chance(int percent) { return int(Random() % 100) < percent; }
    std::vector<std::string> Dungeons() {
        std::vector<std::string> ids;
        // Counts through all dungeons, kept or not: with a Slowness of 8 those at 0, 8, 16 and so
        // on are taken.
        int number = 0;
        for (auto& [id, data] : Game.Configs().dungeons)
            if (number++ % Slowness == 0) ids.push_back(id.StringValue());
        return ids;
    }
    void Begin() {
        PlayedBattle::Begin();
        Stage.World.The<Qor::Client::PowerManager>().SetTimeScale(3);
    }
    bool EnterAny(const std::string& dungeon) {
        return EnterAny([&](auto& game) { return game.TryEnterDungeon(Qor::Engine::DungeonId(dungeon)); });
    }
    bool EnterAny(const Way& way) {
        const Qor::Engine::Econ econ{Qor::Engine::TrackingSource::shop, "buy", "thing", Qor::Engine::TargetCategory::iap};
        // Energy and gems are topped up before each attempt, so that many entries in a row don't
        // use them up. A refused entry keeps them but isn't counted in Entered.
        Game.Player().GiveEnergy(100, true, econ);
        Game.Player().GiveFreeGems(100, econ);
        if (!TryEnter(way)) return false;
        Stage.World.The<Qor::Client::PowerManager>().SetTimeScale(3);
        Entered++;
        return true;
    }
    void Send(std::shared_ptr<Qor::Engine::BattleAction> move) { Hub->BattleClient->BattleControls->Send(std::move(move)); }
    void Move() {
        // A chest comes before any random choice and uses no draw.
        if (CanOpenChest()) return TapMove();
        if (Chance(2)) return Send(std::make_shared<Qor::Engine::GiveUpDungeonAction>());
        auto& battle = *Game.BattleEngine();
        // The first hero who passes both tests casts, and the turn ends there. The draw comes
        // before the check of the ability, so it is used up even for a hero who couldn't cast.
        for (auto& id : battle.Heroes())
            if (Chance(30) && battle.GetHero(id).CanUseSpecialAbility(battle.Room()->PlayerTurn()->Hand)) {
                auto cast = std::make_shared<Qor::Engine::UseSpecialAbilityAction>();
                cast->HeroId = id;
                return Send(std::move(cast));
            }
        TapMove();
    }
    void Step() {
        // This dialog goes before a move. When paying is possible, about half the draws pay and
        // the rest cancel; otherwise it is always cancelled. Time moves on below in either case,
        // even if nothing could be tapped.
        if (CanTap("CancelButton"))                                         // the party has fallen
            Stage.Tap(Chance(50) && CanTap("UseCurrencyButton") ? "UseCurrencyButton" : "CancelButton");
        else if (CanMove()) Move();
        Stage.Frame(0.1);
    }
    // Whoever fights can do anything, and often does: more than any evening would bring.
    void MakeWild() {
        using namespace Qor;
        using namespace Qor::Engine;
        constexpr auto AllSkills = SpecialSkills(511);
        constexpr auto AllFlags = MonsterAbilityFlags(0x7ff);
        auto& conf = Game.Configs();
        // Picks one of the values Enumerate gives for the mask. Where two picks are joined below
        // they may coincide, which leaves just one.
        auto any = [&]<class Flags>(Flags of) {
            auto all = Enumerate(of);
            return all[Random() % all.size()];
        };
        // Filled by the first loop because the second hands these abilities to the monsters.
        // Entries that stand for no ability are neither changed nor handed out.
        std::vector<AbilityDataId> known;
        for (auto& [id, ability] : conf.abilities) {
            if (IsNoAbility(id)) continue;
            known.push_back(id);
            // From 1 to 4, so no requirement drops to nothing.
            for (auto& needed : ability.TokenRequirements) needed = int32_t(1 + Random() % 4);
            (Chance(80) ? ability.StateAdd : ability.StateRemove) = any(ActorStatus::All) | any(ActorStatus::All);
            ability.StateProb = 100;
            // From 0 to 7, so a duration of zero is tried as well.
            ability.StateDuration = int32_t(Random() % 8);
            ability.StateDamage = ability.StateHeal = ability.Barrier = 20;
            for (auto* mod : {&ability.AtkMod, &ability.DefMod, &ability.RecMod, &ability.DodgeMod, &ability.AccuracyMod})
                *mod = Chance(30) ? 25 : -25;
            // The other abilities keep the flags they had, as those without a new shield below
            // keep theirs.
            if (Chance(40)) ability.MonsterFlags = any(AllFlags);
            if (Chance(30)) ability.ShieldMin = ability.ShieldMax = 30;
        }
        for (auto& [id, monster] : conf.monsters) {
            // Both draws are independent, so a monster may get the same ability twice.
            monster->Ability = {known[Random() % known.size()], known[Random() % known.size()]};
            monster->SpecialSkills = any(AllSkills) | any(AllSkills);
            monster->SpecialProb = 60;
            monster->Regeneration = Chance(30) ? monster->Health / 10 : 0;
            monster->DrainStrength = monster->AreaStrength;
            monster->LeechChance = monster->ReflectChance = monster->DestroyChance = monster->DodgeChance = 20;
        }
    }
    bool PlayOn(const std::function<void()>& between = [] {}) {             // false: it never ended
        // The limit is 5000 frames of 0.1 each, 500 in all. The end is looked for before a step,
        // so a battle already over returns true without a move or a call of between.
        for (int frames = 0; frames < 5000; frames++) {
            if (IsOver()) return true;
            Step();
            between();
        }
        return false;
    }
};
