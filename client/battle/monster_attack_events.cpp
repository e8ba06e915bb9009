/*
 * Plays what monsters do to the party: plain attacks, counterattacks, skills and abilities. Attack
 * and the ability damage handler turn the parallel lists of an event into wounds, and ShowWounds
 * shows them hero by hero before it flashes and shakes the screen for their sum. Steps that are
 * started run alongside the rest, while awaited ones hold back what follows. ShowWounds only marks
 * the loss of health; where TakeLoss is called, it comes after that.
 */
#include "client/battle/monster_attack_events.h"

#include "client/battle/battle_hero.h"
#include "client/battle/battle_monster.h"
#include "client/battle/battle_music.h"
#include "client/battle/battle_screen_view.h"
#include "client/battle/party_events.h"
#include "client/battle/skill_sounds.h"
#include "client/dungeon/dungeon.h"
#include "client/shell/client_handler.h"
#include "client/shell/scene_tools.h"
#include "client/visuals/colors.h"
#include "client/visuals/effect_handler.h"
#include "engine/battle/battle_engine.h"
#include "engine/config/ability_data.h"
#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/config/monster_data.h"
#include "engine/foundation/arithmetic.h"
#include "engine/foundation/unit_flags.h"
#include "engine/game/metagame.h"
#include "engine/messages/battle_events.h"
#include "platform/audio/audio.h"
#include "platform/content/content.h"

namespace Qor::Client {

using namespace Engine;

MonsterAttackEvents::MonsterAttackEvents(BattleClient& battle) : BattlePart(battle) {}

Engine::RoomType MonsterAttackEvents::RoomType() const {
    auto& rooms = rules.DungeonData.Rooms;
    // RoomIndex counts from 1 and is kept within the list before it becomes an index. With 5
    // rooms, 0 gives the first and 9 the last. The list needs at least one room, since the bounds
    // of clamp must be in order.
    auto index = size_t(std::clamp(battle.Shown.RoomIndex, 1, int32_t(rooms.size())) - 1);
    return rules.Conf.rooms.At(rooms.at(index)).Type;
}

// --- an attack ------------------------------------------------------------------------------------------------------------

void MonsterAttackEvents::Lunge(const BattleMonsterId& id) {
    auto& audio = world.The<Platform::Audio>();
    auto& monster = battle.Monster(id);
    bool isQuick = battle.Shown.AutoPlay;
    // This comes on top of the usual movement and sound below, which are played for the tutorial
    // boss as well.
    if (RoomType() == RoomType::TutorialBoss) {
        audio.Play("Story", {.Variation = "Tutorial1Death"});
        battle.BattleMusic->FadeOut(5);
    }
    // The guild boss is tested first, so its attack type doesn't matter: it always strikes with
    // its own sound.
    if (rules.GetMonsterData(id).Type == MonsterType::GuildBoss) {
        monster.Attack();
        battle.SkillSounds->PlayTitan(id, "Attack", isQuick ? 0.36f : 0.74f);
    } else if (rules.GetMonsterAttackType(id) == AttackType::Spell) {
        monster.Cast();
        audio.Play("MonsterAtkSpell");
    } else {
        monster.Attack();
        // The weapon is heard some time after the movement begins, and after half that time in
        // auto play.
        audio.Play("MonsterAtkWeapon", {.Delay = isQuick ? 0.3f : 0.6f});
    }
}

Routine MonsterAttackEvents::Attack(std::shared_ptr<const MonsterAttackEvent> attack, bool animated,
                                    std::shared_ptr<const MonsterUseSpecialSkillEvent> skill) {
    // The routine holds the shared pointer itself, so this reference stays good across all the
    // waits below.
    auto& event = *attack;
    if (animated) {
        Lunge(event.MonsterId);
        co_yield WaitSeconds(0.8f);                                         // until it hits
    }
    // The healing is started and not waited for, so it runs while the wounds appear.
    battle.Start(battle.ShowAll(SharedList<MonsterHealedEvent>{event.LeechHealEvent}, 0, 0.15f));
    std::vector<Wound> wounds;
    // The lists belong together by index: each must have an entry for every hero in HeroIds. The
    // elements and the reflection are the same for the whole attack.
    for (size_t i = 0; i < event.HeroIds.size(); i++)
        wounds.push_back({event.HeroIds[i], event.Damages[i], event.DestroyDamages[i], event.WasCritical[i], event.WasDodged[i], event.IsReflect,
                          event.Effectivenesses[i], event.AttackElements});
    // If a hero resisted death, the loss is marked down to 0 instead of the new health. The
    // resistance itself is shown last, after the shield.
    ShowWounds(wounds, event.HeroResistedDeathEvent ? 0 : event.NewCombinedHealth);
    if (skill) {
        world.The<Platform::Audio>().Play("MonsterAtkSkill");
        battle.Start(battle.Show(skill));
    }
    battle.Start(battle.ShowAll(event.CounterDamageEvents, 0.2f));
    // Only the shield change is awaited here. The wounds, the skill and the counter damage may
    // still be running when the routine goes on.
    co_await battle.Show(event.PlayerShieldChangedEvent);
    battle.Start(battle.Show(event.HeroResistedDeathEvent));
}

Routine MonsterAttackEvents::CounterAttack(std::shared_ptr<const MonsterAttackEvent> attack) {
    world.The<Platform::Audio>().Play("HeroAtkCounter");
    auto& monster = battle.Monster(attack->MonsterId).Owner();
    // The text is placed by the monster's size: with a height of 200 it is moved up by 70.
    FeedbackOptions options{.Parent = &*screen.FeedbackTexts,
                            .Color = GetElementColor(rules.State().GetMonsterElements(attack->MonsterId)),
                            .Offset = {0, monster.Size().Y / 2 - 30}};
    hub.EffectHandler->InstantiateFeedback(monster, FeedbackMessage::CriticalHit, rules.Metagame.GetLocalization("battle.counterattack"), options);
    co_await Attack(attack, true);
    // Attack has only marked the loss, so TakeLoss follows with the same final health once the
    // attack has been shown.
    co_await battle.PartyEvents->TakeLoss(attack->NewCombinedHealth);
}

// --- how it hurts ---------------------------------------------------------------------------------------------------------

void MonsterAttackEvents::ShowWounds(const std::vector<Wound>& wounds, int32_t newHealth) {
    static constexpr float between = 0.05f;
    int32_t total = 0;
    std::vector<Routine> shown;
    for (auto& wound : wounds) {
        // Summed here and not in ShowWound, because those routines are started and the flash below
        // needs the total at once.
        total += wound.Damage + wound.DestroyDamage;
        shown.push_back(ShowWound(wound));
    }
    battle.Start(battle.RunAll(std::move(shown), between));
    // If everything was dodged or no damage came through, the heroes still show their texts, but
    // the screen stays calm and no loss is marked.
    if (total <= 0) return;
    int32_t most = rules.State().GetCombinedMaxHealth();
    // The share of the party's full health. The lower bound of 1 keeps a maximum of 0 from being
    // divided by.
    FlashScreen(float(total) / float(std::max(most, 1)));
    battle.PartyEvents->ShowLoss(battle.PartyEvents->MarkLoss(newHealth));
    // Whole numbers are divided here: with a maximum of 1003 the limit is 200, so a total of 200
    // shakes and 199 doesn't.
    if (total < most / 5) return;                                          // only what really hurts shakes the table
    battle.Dungeon->Shake(0.35f, 0.1f);
    screen.BattleScreen->SetTrigger("Shake");
}

// The wound is taken by value, because the routine may still run when the caller's list is gone.
Routine MonsterAttackEvents::ShowWound(Wound wound) {
    auto& hero = battle.Hero(wound.Hero);
    auto& effects = *hub.EffectHandler;
    FeedbackOptions options{.Parent = &*screen.FeedbackTexts, .Offset = {0, 20}};
    // A dodge ends here, so the hero neither flinches nor gets a hit effect, and no number
    // appears.
    if (wound.IsDodged) {
        options.Color = {1, 0.9f, 0.2f, 1};
        effects.InstantiateFeedback(hero.Owner(), FeedbackMessage::HeroDamage, rules.Metagame.GetLocalization("battle.dodged_hit"), options);
        co_return;
    }
    hero.Damage();
    effects.InstantiateAbilityHitEffect(hero.Owner(), "Hero");
    // Grey marks a blow that was weakened by its element.
    if (wound.Effectiveness == AttackEffectiveness::Bad) options.Color = {0.5f, 0.5f, 0.5f, 1};
    options.Reflect = wound.IsReflected;
    options.Destroy = wound.DestroyDamage > 0;
    effects.InstantiateFeedback(hero.Owner(), FeedbackMessage::HeroDamage, TextOf(wound), options);
}

static std::string Tinted(Platform::Color color, int32_t amount) {
    // The leading space sets the bonus apart from the number before it.
    return Format(" <color={0}>+{1}</color>", ConvertToHexString(Readable(color)), amount);
}

// What the element and the destruction have added stands behind the plain blow.
std::string MonsterAttackEvents::TextOf(const Wound& wound) const {
    bool isStrong = wound.Effectiveness == AttackEffectiveness::Good;
    // Damage already contains the multiplier, so dividing takes it out again. If it were 1.5, a
    // damage of 31 would give 20 plain and 11 as the bonus: what the rounding cuts off goes to the
    // bonus, and the two still add up to 31.
    int32_t plain = isStrong ? int32_t(float(wound.Damage) / GetEffectivenessMultiplier(AttackEffectiveness::Good)) : wound.Damage;
    auto text = wound.IsCritical ? Format(rules.Metagame.GetLocalization("battle.critical_damage"), plain) : Format("{0}", plain);
    // Only a strong blow can get here, as otherwise plain equals the whole damage.
    if (wound.Damage > plain) text += Tinted(GetElementColor(wound.Elements), wound.Damage - plain);
    if (wound.DestroyDamage > 0) text += Tinted({1, 0, 0, 1}, wound.DestroyDamage);
    return text;
}

void MonsterAttackEvents::FlashScreen(float lost) {
    static constexpr float scratch = 0.35f, steepness = 4;
    static constexpr auto overlay = "Effects/AttackEffects/EnemyAttackScreenOverlayEffect";
    // Made at the first flash and kept, so later blows set off the same overlay again instead of
    // piling up new ones.
    if (!flash) flash = world.The<Platform::Content>().Make(overlay, screen.OverlayEffects);
    // Even a scratch is visible at 0.35. Losing 5 per cent gives 0.55, and from 16.25 per cent on
    // it is fully opaque.
    flash->GetOrAdd<Platform::VisibilityGroup>().Alpha = std::min(scratch + steepness * lost, 1.0f);
    if (auto clips = flash->Get<Platform::Animator>()) clips->SetTrigger("Flash");
}

// --- abilities and skills -------------------------------------------------------------------------------------------------

Routine MonsterAttackEvents::HandleEvent(const MonsterUseAbilityDamage& event) {
    co_yield WaitSeconds(0.4f);
    std::vector<Wound> wounds;
    // Ability damage carries neither effectiveness nor elements. Neutral makes TextOf show it as
    // one number, without a bonus split off.
    for (size_t i = 0; i < event.HeroIds.size(); i++)
        wounds.push_back({event.HeroIds[i], event.Damages[i], event.DestroyDamages[i], event.WasCritical[i], event.WasDodged[i], false,
                          AttackEffectiveness::Neutral, Elements::None});
    ShowWounds(wounds, event.NewCombinedHealth);
    co_yield WaitSeconds(0.2f);
    battle.Start(battle.Show(event.LeechHealEvent));
    co_await battle.Show(event.PlayerShieldChangedEvent);
    // Health follows only after the shield has been shown, and the counter damage starts after
    // both.
    co_await battle.PartyEvents->TakeLoss(event.NewCombinedHealth);
    battle.Start(battle.ShowAll(event.CounterDamageEvents, 0.2f));
    co_yield WaitSeconds(1);
}

Routine MonsterAttackEvents::HandleEvent(const MonsterUseSpecialSkillEvent& event) {
    battle.Monster(event.MonsterId).Cast();
    world.The<Platform::Audio>().Play("MonsterAtkSpecial");
    co_yield WaitSeconds(0.46f);
    // A skill that isn't configured goes without hit effects, but its drain and healing below are
    // still played.
    if (auto* skill = rules.Conf.specialSkills.Find(event.SpecialSkill)) {
        hub.EffectHandler->InstantiateAbilityHitEffect(battle.Monster(event.MonsterId).Owner(), skill->SelfHitEffectId);
        // A skill that strikes all heroes at once gets no effect on each single hero.
        if (!AffectsAllHeroesAtOnce(event.SpecialSkill))
            for (auto& id : event.TargetHeroIds) hub.EffectHandler->InstantiateAbilityHitEffect(battle.Hero(id).Owner(), skill->HitEffectId);
    }
    if (event.MonsterAttackEvent) {                                         // it drains them: first they lose, then it gains
        co_yield WaitSeconds(0.4f);
        // Not animated, because the monster has already made its casting movement above; a lunge
        // would be a second one.
        co_await Attack(event.MonsterAttackEvent, false);
        co_yield WaitSeconds(1.2f);
    }
    co_await battle.ShowAll(event.MonsterHealedEvents);
}

Routine MonsterAttackEvents::HandleEvent(const MonsterUseSpecialAbilityEvent& event) {
    // A copy, so that a single caster can be added without touching the event. From here on, one
    // monster and a combo go the same way.
    auto casters = event.ComboMonsters;
    bool isCombo = !casters.empty();
    if (!isCombo) casters.push_back(event.MonsterId);
    auto& audio = world.The<Platform::Audio>();
    for (auto& id : casters) {
        auto& monster = battle.Monster(id);
        monster.Cast();
        if (rules.GetMonsterData(id).Type != MonsterType::GuildBoss) audio.Play("MonsterAtkSkill");
        monster.RefreshTokens();
        // The ability has used up the tokens, so the count is set to 0. The 1 is just a
        // requirement to measure it against, not the real one.
        isCombo ? monster.SetComboTokens(0, 1) : monster.SetTokens(0, 1);
    }
    co_yield WaitSeconds(0.8f);

    if (auto* ability = rules.GetAbility(event.AbilityId)) {
        auto& effects = *hub.EffectHandler;
        audio.Play("MonsterAtkSkill");
        battle.SkillSounds->PlaySkillImpactSound(*ability);
        effects.InstantiateAbilityHitEffect(battle.Monster(event.MonsterId).Owner(), ability->MonsterCastHitEffectId);
        // Heroes get the arena effect if the ability has one, else the general effect. Monsters
        // always get the general one.
        auto& onHeroes = ability->PvpHitEffectId.empty() ? ability->HitEffectId : ability->PvpHitEffectId;
        for (auto& id : event.TargetHeroIds) effects.InstantiateAbilityHitEffect(battle.Hero(id).Owner(), onHeroes);
        for (auto& id : event.TargetMonsterIds) effects.InstantiateAbilityHitEffect(battle.Monster(id).Owner(), ability->HitEffectId);
        // With no target at all, the effect plays once over the card field, so that the ability is
        // still seen.
        if (event.TargetHeroIds.empty() && event.TargetMonsterIds.empty())
            effects.InstantiateAbilityHitEffect(screen.CardField, ability->HitEffectId);
    }
    // The results are started one after another and run side by side. Only the damage to the
    // heroes is awaited, so the others may outlast this routine.
    battle.Start(battle.Show(event.MonsterSummonedEvent));
    battle.Start(battle.ShowAll(event.MonsterHealedEvents));
    battle.Start(battle.ShowAll(event.MonsterDamagedEvents));
    battle.Start(battle.ShowAll(event.MonsterStatusChangeEvents));
    battle.Start(battle.ShowAll(event.MonsterShieldChangedEvents));
    battle.Start(battle.ShowAll(event.HeroStatusChangeEvents));
    battle.Start(battle.Show(event.PlayerShieldRemovedEvent));
    battle.Start(battle.Show(event.DrainLifeHealEvent));
    battle.Start(battle.ShowAll(event.MonsterTokensAddedEvents));
    battle.Start(battle.ShowAll(event.MonsterComboTokensAddedEvents));
    co_await battle.Show(event.HeroesDamagedEvent);
}

}
