/*
 * Keeps the targeted monster and fills the panel that describes it. ShowMonsterInfo chooses
 * between Target and Untarget. Target stores the id first, because the methods that draw elements,
 * skills, resistances and preview read it from the member instead of taking it as an argument. The
 * id is also held in battle.Shown.Target, which decides whether the hint to choose a target may
 * appear, so both must be considered when either changes.
 */
#include "client/battle/monster_info.h"

#include "client/battle/battle_hero.h"
#include "client/battle/battle_items.h"
#include "client/battle/battle_monster.h"
#include "client/battle/battle_screen_view.h"
#include "client/battle/damage_preview.h"
#include "client/battle/monster_field.h"
#include "client/screens/meta_client.h"
#include "client/screens/options/tutorial_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/scene_tools.h"
#include "client/visuals/hero_handler.h"
#include "client/visuals/icons.h"
#include "client/visuals/info_client.h"
#include "client/visuals/texts.h"
#include "engine/battle/battle_engine.h"
#include "engine/battle/units.h"
#include "engine/config/ability_data.h"
#include "engine/config/config.h"
#include "engine/config/monster_data.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/player/player.h"
#include "platform/content/content.h"

namespace Qor::Client {

using namespace Engine;

MonsterInfo::MonsterInfo(BattleClient& battle) : BattlePart(battle) {
    view.Bind(screen.MonsterInfo);
    if (!rules.IsGuildBossDungeon() && !rules.IsMazeDungeon()) return;
    // In these two kinds of dungeon both panels move to another parent, and the hint goes along
    // because it takes the info panel's place when nothing is targeted.
    for (auto* panel : {&screen.MonsterInfo, &screen.NoTargetInfo}) (*panel)->SetParent(screen.FreeTop);
}
MonsterInfo::~MonsterInfo() = default;

// --- whom the heroes strike -----------------------------------------------------------------------------------------------

void MonsterInfo::ShowMonsterInfo(const BattleMonsterId& chosen, bool showTargetInfo) {
    hub.InfoClient->CloseCurrentInfo();
    auto live = rules.LiveMonsters();
    // Choosing the current target again counts as no target, which is how a second touch releases
    // it. An id that isn't among the living does the same.
    bool isTarget = chosen != monster && std::ranges::count(live, chosen);
    if (live.empty()) screen.NoTargetInfo->SetActive(false);
    if (!isTarget) {
        Untarget();
        // Untarget has to run first: the hint is shown only if battle.Shown.Target is already
        // empty.
        return RefreshNoTargetInfo(showTargetInfo);
    }
    Target(chosen);
    if (showTargetInfo) battle.BattleItems->Fold();
    SetPanel(showTargetInfo);
}

void MonsterInfo::Target(const BattleMonsterId& chosen) {
    monster = battle.Shown.Target = chosen;
    view.Name->SetText(rules.GetMonsterData(monster).Name());
    RefreshElements();
    ShowSkills();
    ShowResistances();
    // Comes after both skills and resistances, since it counts the icons of both rows.
    FitSigns();
    Preview();
    auto& figure = battle.Monster(monster).Owner();
    // One ring is moved from target to target. If it has gone together with the monster it stood
    // on, the reference is empty and a new one is made.
    if (indicator) indicator->SetParent(figure);
    else indicator = world.The<Platform::Content>().Make("Monsters/Global/TargetIndicatorPrefab", figure);
    indicator->SetSiblingIndex(0);                                          // the ring lies behind its feet
    battle.MonsterField->PutMonsterInFront(monster);
    screen.NoTargetInfo->SetActive(false);
    hub.MetaClient->TutorialClient->NextSlideOnAction("TargetMonster");
}

void MonsterInfo::Untarget() {
    // This empties the member, so the Preview below is asked for no monster at all.
    HideMonsterInfo();
    battle.Shown.Target = {};
    Preview();
    RefreshEffectivenessInfo({});
    RemoveTargetIndicator();
}

// The preview gets its own copy of the battle state, which stays as it is while the fight changes
// the real one.
void MonsterInfo::Preview() { battle.DamagePreview->Show(std::make_shared<const BattleState>(rules.State()), monster); }

// Leaves battle.Shown.Target and the ring alone; only Untarget clears everything.
void MonsterInfo::HideMonsterInfo() {
    HidePanel();
    monster = {};
}

void MonsterInfo::RemoveTargetIndicator() {
    // The member is emptied before the ring is destroyed, so a second call finds nothing and does
    // no harm.
    if (auto old = std::exchange(indicator, nullptr)) old->Destroy();
}

// Whoever is still being shown how to fight gets no hints beside that, and against a single monster there is nothing to choose.
void MonsterInfo::RefreshNoTargetInfo(bool show) {
    bool isLearning = hub.Game.Player().GetTutorialStage() == TutorialStage::TutorialDungeon;
    screen.NoTargetInfo->SetActive(show && battle.Shown.Target.IsEmpty() && !isLearning && rules.LiveMonsters().size() > 1);
}

void MonsterInfo::RefreshElements() {
    ShowElements();
    RefreshEffectivenessInfo(monster);
}

void MonsterInfo::RefreshEffectivenessInfo(const BattleMonsterId& against) {
    for (auto& id : rules.Heroes()) battle.Hero(id).RefreshEffectiveness(against);
}

// --- what it is -----------------------------------------------------------------------------------------------------------

void MonsterInfo::ShowElements() {
    auto& elements = rules.GetMonsterData(monster).Elements;
    bool hasSeveral = elements.size() > 1;
    view.Element->Owner().SetActive(!hasSeveral);
    view.Elements->SetActive(hasSeveral);
    // Read from the battle state instead of the monster's data, so that an element changed during
    // the fight is shown.
    view.Element->Sprite = ElementIcon(rules.State().GetMonsterElements(monster));
    // Past this point there are at least two elements, which makes the two index accesses below
    // valid.
    if (!hasSeveral) return;
    view.First->Sprite = ElementIcon(elements[0]);
    view.Second->Sprite = ElementIcon(elements[1]);
}

void MonsterInfo::ShowSkills() {
    auto& data = rules.GetMonsterData(monster);
    hub.HeroHandler->InstantiateTraits(view.Skills, data.Traits);
    auto skills = data.SpecialSkills;
    // Regeneration is a number in the data, not one of the skill flags. Adding the flag here gives
    // it an icon like the others.
    if (data.Regeneration >= 1) skills |= SpecialSkills::Regeneration;
    for (auto skill : Enumerate(skills)) InstantiateSkillIcon(skill, view.Skills);
    for (auto& ability : data.Ability) ShowAbility(ability, 0);
    if (!rules.IsPvPDungeon()) return;
    ShowAbility(data.PvpAbility, data.PvpAbilityLevel);
    // A combo ability is shown only if the monster needs at least one combo token for it.
    if (rules.GetMonsterComboTokenRequirement(monster) >= 1) ShowAbility(data.PvpComboAbility, data.PvpComboAbilityLevel);
}

void MonsterInfo::ShowAbility(const AbilityDataId& id, int32_t level) {
    auto* ability = IsNoAbility(id) ? nullptr : rules.GetAbility(id);
    // Covers both a missing id and an id for which the rules have no ability; neither gets an
    // icon.
    if (!ability) return;
    auto& info = InstantiateSkillIcon(ability->IconId, view.Skills).GetOrAdd<InfoButton>();
    info.InfoId = InfoDataId("Ability.Description");
    info.DescriptionVariables = {FormatAbilityDescription(rules.Metagame, *ability, level)};
}

void MonsterInfo::ShowResistances() {
    DespawnChildren(view.Resistances);
    auto& data = rules.GetMonsterData(monster);
    auto statuses = data.StatusResistance;
    // What its traits block is merged into its own resistances. As these are flags, a status that
    // comes from both still gets a single icon.
    for (Traits trait : Enumerate(data.Traits)) statuses |= rules.Conf.traits.At(trait).BlockStates;
    for (auto status : Enumerate(statuses)) InstantiateStatusIcon(status, view.Resistances, true);
}

// All of them stand between the buttons, however many there are.
void MonsterInfo::FitSigns() {
    static constexpr float usual = 0.76f, fitting = 11;
    for (auto* row : {&view.Skills, &view.Resistances}) {
        auto place = (*row)->Place();
        // Both rows share one scale, taken from their total. Up to 11 icons keep 0.76; with 8
        // skills and 6 resistances it is 0.76 * 11 / 14, about 0.6. Without any icons the
        // floating-point division gives infinity, and the minimum keeps it at 1.
        place.Scale = usual * std::min(1.0f, fitting / float(view.Skills->ChildCount() + view.Resistances->ChildCount()));
        (*row)->SetPlace(place);
    }
}

}
