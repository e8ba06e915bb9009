/*
 * Shows one hero's skills, traits and statuses, and casts a skill when its panel is touched. The
 * member hero doubles as the open flag: Open sets it, Hide empties it, and Refresh does nothing
 * while it is empty. Refresh packs each of the two skills into a Skill value and passes it to
 * ShowSkill, which fills a panel and leaves a copy of the value with the tap handler for Use. Use
 * then either casts through BattleControls or explains why the skill can't be used. What is shown
 * is as old as the last Refresh.
 */
#include "client/battle/ability_menu.h"

#include "client/battle/battle_chat.h"
#include "client/battle/battle_controls.h"
#include "client/battle/battle_items.h"
#include "client/battle/battle_screen_view.h"
#include "client/battle/hero_field.h"
#include "client/screens/meta_client.h"
#include "client/screens/options/tutorial_client.h"
#include "client/shell/back_keys.h"
#include "client/shell/client_handler.h"
#include "client/shell/scene_tools.h"
#include "client/ui/tap.h"
#include "client/visuals/combo_heroes.h"
#include "client/visuals/hero_handler.h"
#include "client/visuals/info_client.h"
#include "client/visuals/texts.h"
#include "engine/battle/battle_engine.h"
#include "engine/battle/battle_hero.h"
#include "engine/config/config.h"
#include "engine/config/hero_data.h"
#include "engine/config/notification_data.h"
#include "engine/foundation/unit_flags.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "platform/content/content.h"

namespace Qor::Client {

using namespace Engine;
using Platform::Animator;
using Platform::Image;
using Platform::Object;

// The view has to be bound first, since the tap and the back key are attached to a button that is
// reached through it.
AbilityMenu::AbilityMenu(BattleClient& battle) : BattlePart(battle) {
    view.Bind(screen.SpecialAbilityMenu);
    OnTap(view.CloseButton, [this] { Hide(); });
    hub.BackKeys->Add(view.CloseButton, 200);
}
AbilityMenu::~AbilityMenu() = default;

// An id other than the open one switches the menu over without a Hide in between, so Open must
// replace all that the former hero left on screen.
void AbilityMenu::Toggle(const BattleHeroId& newHero) { newHero == hero ? Hide() : Open(newHero); }

// Not while the table still shows a room that the rules have left.
void AbilityMenu::Open(const BattleHeroId& newHero) {
    hub.InfoClient->CloseCurrentInfo();
    // Info popups are already closed here, even when the menu is refused. With the rules in room 3
    // and the table at room 2, 3 > 2 returns, and autoplay and a menu that is already open stay as
    // they are.
    if (!isEnabled || rules.CurrentRoomIndex > battle.Shown.RoomIndex) return;
    battle.BattleControls->DisableAutoPlay();
    if (battle.BattleChat->IsOpen()) battle.BattleChat->Toggle();           // it would lie over the menu
    // To be set before Refresh, which reads the hero from this member, as do the methods that it
    // calls.
    hero = newHero;
    if (rules.GetHero(hero).HasEnoughTokens()) hub.MetaClient->TutorialClient->NextSlideOnAction("SkillReady");
    Refresh();
    view.Root().SetActive(true);
    battle.HeroField->Select(hero);
}

void AbilityMenu::Hide() {
    hub.InfoClient->CloseCurrentInfo();
    // Takes the old id and empties the member in one step, so a second Hide stops here. A call
    // while the menu is closed therefore leaves the selection in the hero field alone.
    if (std::exchange(hero, {}).IsEmpty()) return;
    view.Root().SetActive(false);
    battle.HeroField->Select({});
}

void AbilityMenu::DisableSkillUi() {
    isEnabled = false;
    Hide();
}

void AbilityMenu::Refresh() {
    if (hero.IsEmpty()) return;
    auto& unit = rules.GetHero(hero);
    auto& hand = battle.Shown.Hand;
    auto state = rules.State();
    // Tokens come from the rules' current state, but the use state is asked for the hand on the
    // table, which may lag behind the rules.
    Skill ability{unit.Ability, unit.GetSpecialAbilityUseState(hand), state.GetHeroTokenCount(hero), false};
    Skill combo{unit.ComboAbility, unit.GetComboAbilityUseState(hand), state.GetHeroComboTokenCount(hero), true};
    view.HeroName->SetText(unit.HeroData.Name());
    ShowSkill(view.Ability, ability);
    ShowSkill(view.Combo, combo);
    view.NoSkill->SetActive(ability.State == AbilityUseState::NotAvailable && combo.State == AbilityUseState::NotAvailable);
    ShowTraits();
    ShowStatuses();
}

// --- what the hero can do -------------------------------------------------------------------------------------------------

static const char* LookOf(AbilityUseState state) {
    // The result is the name of a child in the skill panel, so these strings have to match the
    // names in the scene.
    switch (state) {
    case AbilityUseState::NotEnoughTokens: return "Charging";
    case AbilityUseState::NotAvailable:
    case AbilityUseState::RoomFinished:
    case AbilityUseState::NotAllHeroesAvailable: return "Disabled";
    default: return "Active";                                               // a touch uses it, or tells why not
    }
}

void AbilityMenu::ShowSkill(Object& panel, const Skill& skill) {
    auto* data = skill.Ability.Data;
    // Data is null for a hero without this skill. The panel is then hidden, and the next line
    // returns before data is dereferenced.
    panel.SetActive(data && skill.State != AbilityUseState::NotAvailable);
    if (!panel.ActiveSelf()) return;
    std::string look = LookOf(skill.State);
    // Each look is a child with its own set of parts. Only the chosen one is bound and filled
    // below, so the others keep old texts until it is their turn.
    for (auto& child : panel.Children()) child->SetActive(child->Name == look);
    SkillView parts;
    parts.Bind(*panel.Search(look));

    bool isUsable = skill.State != AbilityUseState::NotAllHeroesAvailable;
    // With 5 needed and 3 tokens, missing is 2 and the text names 2 turns; with 7 tokens it is -2
    // and the text stays empty. While partners are lacking it is forced to 0, so that no countdown
    // appears.
    int32_t needed = skill.Ability.TokenRequirement, missing = isUsable ? needed - skill.Tokens : 0;
    parts.Turns->SetText(missing >= 1 ? Format("{0} {1}", missing, rules.Metagame.GetLocalization("battle.turns")) : "");
    // 2 missing of 5 fill 1 - 2/5 = 0.6, and surplus tokens are clamped to 1. A requirement below
    // 1 counts as full, which also keeps it out of the division.
    parts.Fill->SetFill(!isUsable ? 0 : needed < 1 ? 1 : std::clamp(1 - float(missing) / float(needed), 0.0f, 1.0f));
    parts.Icon->Sprite = data->IconId;
    parts.Name->SetText(data->Name());
    parts.Description->SetText(FormatAbilityDescription(rules.Metagame, *data, skill.Ability.Level));
    parts.Cooldown->SetText(needed);
    if (skill.IsCombo) ShowPartners(parts, *data);
    if (look != "Active") return;
    parts.Root().GetOrAdd<Animator>().SetBool("Ready", skill.State == AbilityUseState::ReadyToUse);
    // The handler holds a copy of skill, so a touch is judged by the state at the last Refresh and
    // not by the state at the time of the touch.
    OnTap(parts.Root().GetOrAdd<Platform::Button>(), [this, skill] { Use(skill); });
}

void AbilityMenu::Use(const Skill& skill) {
    // Only the Active look has a handler, so the states that arrive here are those that LookOf
    // leaves to its default. The state's name picks the info text; if the configs have none under
    // it, a general text receives the name as its argument.
    if (skill.State != AbilityUseState::ReadyToUse) {
        auto reason = NameOf(skill.State);
        InfoDataId info("Skill." + reason);
        auto& place = skill.IsCombo ? view.Combo : view.Ability;
        if (hub.Game.Configs().infos.Find(info)) return hub.InfoClient->InstantiateInfo(info, place);
        return hub.InfoClient->InstantiateInfo(InfoDataId("Skill.UnknownFailure"), place, {reason});
    }
    // A refused cast leaves the menu open. Hide has to come after Cast, because it empties the
    // hero that Cast is given.
    if (!battle.BattleControls->Cast(hero, skill.IsCombo)) return;
    battle.BattleItems->Hide();
    Hide();
}

// --- with whom ------------------------------------------------------------------------------------------------------------

// Of each group that the hero isn't in: who of the party is ready, else who is there, else the first of them.
void AbilityMenu::ShowPartners(const SkillView& parts, const AbilityData& combo) {
    auto& own = rules.GetHero(hero).HeroData.Id;
    Object* place = &*parts.Partner;
    // Refresh comes here again and again, so the cards of the last pass must go before new ones
    // are made.
    for (auto* row : {&parts.Partner, &parts.OtherPartners}) DespawnChildren(*row);
    for (auto& group : ComboGroups(rules.Metagame, combo, own)) {
        // A group that contains the hero is already met by the hero and needs no card. Skipping
        // empty groups also lets front() be called below.
        if (group.empty() || std::ranges::count(group, own)) continue;
        const Engine::BattleHero* partner = nullptr;
        for (auto* member : rules.HeroObjects()) {
            if (!std::ranges::count(group, member->HeroData.Id)) continue;
            // Overwritten by each member found until one is ready. If none is, the last one in
            // party order stays.
            partner = member;
            if (member->HasEnoughComboTokens()) break;
        }
        auto state = !partner                          ? ElementStates::NotAvailable
                     : partner->HasEnoughComboTokens() ? ElementStates::Highlighted
                                                       : ElementStates::Charging;
        auto& data = partner ? partner->HeroData : rules.Conf.heroes.At(group.front());
        auto& card = world.The<Platform::Content>().Make("Battle/Partner", *place);
        ShowMember(*card.Search("Face"), First(data.Elements));
        ShowMember(*card.Search("States"), state);
        card.Search("Portrait")->GetOrAdd<Image>().Sprite = Format("{0}_Portrait", PortraitOf(rules.Metagame, data.Id));
        // The first card goes to the Partner row, and all later ones to OtherPartners.
        place = &*parts.OtherPartners;
    }
}

// --- what the hero is -----------------------------------------------------------------------------------------------------

void AbilityMenu::ShowTraits() {
    auto traits = Enumerate(rules.GetHero(hero).HeroData.Traits);
    for (size_t i = 0; i < view.Traits.size(); i++) {
        auto& slot = view.Traits[i];
        // The scene fixes the number of slots: spare ones are hidden, and traits beyond the last
        // slot are not shown.
        slot.SetActive(i < traits.size());
        if (i >= traits.size()) continue;
        slot.Search("Icon")->GetOrAdd<Image>().Sprite = Format("{0}TraitIcon", traits[i]);
        slot.GetOrAdd<InfoButton>().InfoId = InfoDataId(Format("Traits.{0}", traits[i]));
    }
}

// What befalls the party as a whole stands at its health bar.
void AbilityMenu::ShowStatuses() {
    auto statuses = Enumerate(rules.State().GetActorStatus(hero) & ~ActorStatus::HiddenStatuses);
    std::erase_if(statuses, [](auto status) { return AffectsAllHeroesAtOnce(status) || status == ActorStatus::Healing; });
    for (size_t i = 0; i < view.Statuses.size(); i++) {
        auto& slot = view.Statuses[i];
        slot.SetActive(i < statuses.size());
        if (i >= statuses.size()) continue;
        auto time = rules.GetStatusLeft(hero, statuses[i]);
        slot.Search("Icon")->GetOrAdd<Image>().Sprite = Format("{0}StatusIcon", statuses[i]);
        // 2 turns left of 4 fill half. A total below 1 shows a full ring and avoids dividing by
        // zero.
        slot.Search("Fill")->GetOrAdd<Image>().SetFill(time.TotalTurns < 1 ? 1 : float(time.TurnsLeft) / float(time.TotalTurns));
        auto& info = slot.GetOrAdd<InfoButton>();
        // Set anew on each pass, because a slot belongs to a position and not to a status: when
        // the first status ends, the second moves into its place.
        info.InfoId = InfoDataId(Format("ActorStatus.{0}", statuses[i]));
        if (time.TurnsLeft >= 1) ExplainStatus(info, statuses[i], time.TurnsLeft, time.TotalTurns, time.Value);
    }
}

}
