/*
 * Fills the skills tab of the hero window and runs the panel where an ability is raised with
 * scrolls. Opened and HeroesChanged lead to Refresh, which draws the leader skill, the hero's own
 * ability, the combo ability and the partners for it. OpenUpgrade notes in isUpgradeCombo which of
 * the two abilities is meant, and RefreshUpgrade and Upgrade go by that. The hero is not kept here
 * but asked of HeroInfo each time, so the tab follows whatever the window shows.
 */
#include "client/screens/heroes/hero_skills.h"

#include "client/screens/heroes/hero_info.h"
#include "client/screens/meta_client.h"
#include "client/screens/options/tutorial_client.h"
#include "client/shell/back_keys.h"
#include "client/shell/client_handler.h"
#include "client/shell/scene_tools.h"
#include "client/shell/ui_screen.h"
#include "client/ui/tap.h"
#include "client/ui/widgets/panel.h"
#include "client/visuals/combo_heroes.h"
#include "client/visuals/hero_handler.h"
#include "client/visuals/info_client.h"
#include "client/visuals/texts.h"
#include "engine/config/ability_data.h"
#include "engine/config/config.h"
#include "engine/config/hero_data.h"
#include "engine/foundation/str.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/player/hero.h"
#include "engine/player/player.h"
#include "engine/player/rune.h"
#include "engine/rules/heroes/fusion_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "platform/audio/audio.h"
#include "platform/content/animator.h"
#include "platform/content/content.h"
#include "platform/scene/view.h"
#include "platform/ui/text.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

// One layout serves all three rows, so the paths are relative to the row that it is bound to.
struct HeroSkills::Skill : ViewOf<HeroSkills::Skill> {
    static inline const Strings Of{"Heroes/SkillRow"};
    Link<InfoButton> Info{*this, "SkillIcon"};
    Link<Image> Icon{*this, "SkillIcon/Icon"};
    Link<Text> Number{*this, "SkillIcon/Number"}, Name{*this, "SkillName"}, Level{*this, "SkillLevel"}, Description{*this, "SkillDescription"};
    Link<Button> Upgrade{*this, "UpgradeButton"};
};

struct HeroSkills::Parts : ViewOf<HeroSkills::Parts> {
    static inline const Strings Of{"Screens/HeroInfo"};
    Link<Object> LeaderRow{*this, "LeaderSkill"}, AbilityRow{*this, "AbilitySkill"}, ComboRow{*this, "ComboAbility"}, PartnerRow{*this, "ComboAbility/Heroes"};
    Links<Object> Partners{*this, "ComboAbility/Heroes/Hero*"};
    // These are bound one by one in the constructor, each to its own row, because their child
    // names are the same in every row.
    Skill Leader, Ability, Combo;

    Link<Panel> UpgradePanel{*this, "SkillUpgradePanel"};
    Link<Animator> UpgradeClips{*this, "SkillUpgradePanel"};
    Link<Button> Background{*this, "SkillUpgradeBackground"}, Close{*this, "SkillUpgradePanel/CloseButton"}, ScrollInfoButton{*this, "ScrollInfoButton"},
        UpgradeButton{*this, "SkillUpgradePanel/UpgradeButton"};
    Link<Object> ScrollInfo{*this, "ScrollInfo"}, NextLevelPanel{*this, "NextLevelPanel"};
    Link<Image> Icon{*this, "SkillUpgradePanel/SkillIcon/Icon"}, OpenArrow{*this, "OpenArrow"}, ScrollIcon{*this, "ScrollIcon"},
        CostIcon{*this, "SkillUpgradePanel/UpgradeButton/Icon"};
    Link<Text> Name{*this, "SkillUpgradePanel/SkillName"}, Description{*this, "SkillUpgradePanel/SkillDescription"},
        CurrentLevel{*this, "CurrentUpgradeSkillLevel"}, NextLevel{*this, "NextUpgradeSkillLevel"}, NextDescription{*this, "NextLevelDescription"},
        ScrollName{*this, "ScrollName"}, Scrolls{*this, "CurrentScrolls"}, Cost{*this, "SkillUpgradePanel/UpgradeButton/Cost"};
};

// The rows must be bound before the taps are set, since the upgrade buttons are reached through
// them.
HeroSkills::HeroSkills(MetaClient& client) : ClientBase(client, ScreenType::HeroInfo), parts(Bound<Parts>()) {
    parts->Leader.Bind(*parts->LeaderRow);
    parts->Ability.Bind(*parts->AbilityRow);
    parts->Combo.Bind(*parts->ComboRow);
    OnTap(*parts->Ability.Upgrade, [this] { OpenUpgrade(false); });
    OnTap(*parts->Combo.Upgrade, [this] { OpenUpgrade(true); });
    // The close button and the background share this, so both ways out also tell the tutorial that
    // the player has acted.
    auto close = [this] {
        parts->UpgradePanel->Hide();
        meta.TutorialClient->NextSlideOnAction("");
    };
    OnBack(*parts->Close, 300, close);
    OnTap(*parts->Background, close);
    OnTap(*parts->ScrollInfoButton, [this] {
        // The arrow is set from the state after the switch: Up while the table is open, Down while
        // it is folded.
        parts->ScrollInfo->SetActive(!parts->ScrollInfo->ActiveSelf());
        parts->OpenArrow->Sprite = parts->ScrollInfo->ActiveSelf() ? "Up" : "Down";
    });
    OnTap(*parts->UpgradeButton, [this] { Upgrade(); });
    meta.HeroInfo->Opened.Add(*this, [this] { Refresh(); });
    // The panel lies over this tab, so it goes when a tab opens. This does not count as an action
    // for the tutorial, unlike closing it by hand.
    meta.HeroInfo->TabOpened.Add(*this, [this](const std::string&) { parts->UpgradePanel->Hide(); });
    meta.HeroesChanged.Add(*this, [this] {
        // Heroes can change while the window is away. Nothing is lost by skipping that, as Opened
        // fills the tab at the next visit.
        if (!screen->IsActive()) return;
        Refresh();
        if (parts->UpgradePanel->IsShown()) RefreshUpgrade();
    });
}
HeroSkills::~HeroSkills() = default;

// A kind of hero has its skills at the first level.
const AbilityData* HeroSkills::Ability(bool isCombo) const {
    auto kind = meta.HeroInfo->CurrentHeroDataId();
    auto& own = conf.heroes.At(kind).Abilities;
    // Only the first entry of the kind's list counts as its own ability; the combo ability comes
    // from the engine instead. An empty list is checked first, as front needs an entry.
    auto* ability = isCombo ? metagame.HeroEngine->GetHeroComboAbility(kind) : own.empty() ? nullptr : conf.abilities.Find(own.front());
    // A record called None is turned into null, so callers have a single test for a missing
    // ability.
    return ability && ability->Id != AbilityDataId("None") ? ability : nullptr;
}

// Without a hero of the player's the level is 1, which still gives the descriptions a level to
// work with.
int32_t HeroSkills::Level(bool isCombo) const {
    auto* hero = metagame.HeroEngine->TryGetHero(meta.HeroInfo->CurrentHeroId());
    return !hero ? 1 : isCombo ? hero->ComboAbilityLevel() : hero->AbilityLevel();
}

// --- the tab -------------------------------------------------------------------------------------------------------------

void HeroSkills::Refresh() {
    // The leader skill comes from another table and has no level, so it is drawn here and not by
    // ShowSkill. Each field is set even without a skill, otherwise the last hero's texts would
    // remain.
    auto& kind = conf.heroes.At(meta.HeroInfo->CurrentHeroDataId());
    auto* leader = conf.skills.Find(kind.LeaderSkill);
    parts->Leader.Icon->Sprite = leader ? leader->IconId : "";
    parts->Leader.Number->SetText(leader && leader->IconNumber > 0 ? Str::ToRomanNumeral(leader->IconNumber) : "");
    parts->Leader.Name->SetText(leader ? leader->Name() : Localized("heroinfo.noskill.name"));
    parts->Leader.Level->SetText(leader ? Localized("heroinfo.asleader") : "");
    parts->Leader.Description->SetText(leader ? leader->Description() : Localized("heroinfo.noleaderskill.description"));
    ShowSkill(parts->Ability, false);
    ShowSkill(parts->Combo, true);
    ShowPartners();
}

// Used for both the own and the combo ability. A missing ability overwrites each field with a
// blank or a substitute text, because the row may still show another hero's.
void HeroSkills::ShowSkill(Skill& row, bool isCombo) {
    auto* ability = Ability(isCombo);
    auto info = ability ? ability->Info() : "";
    row.Icon->Sprite = ability ? ability->IconId : "";
    // An icon number of 4 is shown as IV; zero or less leaves the place blank.
    row.Number->SetText(ability && ability->IconNumber > 0 ? Str::ToRomanNumeral(ability->IconNumber) : "");
    row.Name->SetText(ability ? ability->Name() : Localized("heroinfo.noskill.name"));
    row.Level->SetText(ability ? Format("{0}/{1}", Level(isCombo), ability->MaxLevel) : "");
    row.Description->SetText(ability    ? FormatAbilityDescription(metagame, *ability, Level(isCombo))
                             : isCombo ? Localized("heroinfo.nocomboskill.description")
                                       : Localized("heroinfo.noskill.description"));
    // Goes by the info text and not by the ability: an ability without such text gets the same
    // general explanation as a missing one.
    row.Info->InfoId = InfoDataId(!info.empty() ? "HeroAbility" : isCombo ? "ComboSkill" : "HeroAbilityDefault");
    row.Info->DescriptionVariables = {info};
    // The current id is empty while only a kind is shown, so the button appears only for a hero
    // with an id, and only if the window was opened with its advanced tabs.
    row.Upgrade->Owner().SetActive(ability && !meta.HeroInfo->CurrentHeroId().IsEmpty() && meta.HeroInfo->ShowAdvancedTabs());
    // At the highest level, such as 5 of 5, the button stays visible but cannot be pressed.
    row.Upgrade->Interactable = ability && Level(isCombo) < ability->MaxLevel;
}

// Who must fight beside the hero for his combo: one of each group but his own.
void HeroSkills::ShowPartners() {
    auto* combo = Ability(true);
    auto kind = meta.HeroInfo->CurrentHeroDataId();
    auto groups = combo ? ComboGroups(metagame, *combo, kind) : std::vector<std::vector<HeroDataId>>();
    // Empty groups must go as well, because ShowPartner takes the front of a group when the player
    // has none of its heroes.
    std::erase_if(groups, [&](auto& group) { return group.empty() || std::ranges::count(group, kind) > 0; });
    parts->PartnerRow->SetActive(!groups.empty());
    // Goes through the places and not the groups, so that places left from a hero with more
    // partners are switched off. With 3 places and 2 groups the third is hidden; groups beyond the
    // last place are not drawn.
    for (size_t i = 0; i < parts->Partners.size(); i++) {
        parts->Partners[i].SetActive(i < groups.size());
        if (i < groups.size()) ShowPartner(parts->Partners[i], groups[i]);
    }
}

void HeroSkills::ShowPartner(Object& place, const std::vector<HeroDataId>& group) {
    // Where availability does not matter, own stays empty, the first of the group stands for it,
    // and neither mark is shown. Where it matters, exactly one of the two marks is on.
    bool matters = meta.HeroInfo->ShowAvailability();
    auto own = matters ? OwnComboHero(metagame, group, false) : HeroDataId();
    auto& partner = conf.heroes.At(own.IsEmpty() ? group.front() : own);
    place.Search("Available")->SetActive(!own.IsEmpty());
    place.Search("Unavailable")->SetActive(matters && own.IsEmpty());
    auto& layout = *place.Search("Layout");
    DespawnChildren(layout);
    auto& face = world.The<Content>().Make("Menu/HeroFace", layout);
    // A partner may have several elements, but the face shows just one, so the first is taken.
    ShowMember(face, First(partner.Elements));
    face.Search("Portrait")->GetOrAdd<Image>().Sprite = Format("{0}_Portrait", PortraitOf(metagame, partner.Id));
    auto& info = face.GetOrAdd<InfoButton>();
    info.InfoId = InfoDataId("ComboHeroCard");
    info.PivotOffset = {0, 20};
}

// --- making a skill stronger ---------------------------------------------------------------------------------------------

void HeroSkills::OpenUpgrade(bool isCombo) {
    meta.TutorialClient->NextSlideOnAction("");
    // Must be set before RefreshUpgrade, which reads it to choose the ability, the scroll type and
    // the cost.
    isUpgradeCombo = isCombo;
    parts->ScrollInfo->SetActive(false);
    parts->OpenArrow->Sprite = "Down";
    RefreshUpgrade();
    parts->UpgradePanel->Show();
}

void HeroSkills::RefreshUpgrade() {
    auto* ability = Ability(isUpgradeCombo);
    auto* hero = metagame.HeroEngine->TryGetHero(meta.HeroInfo->CurrentHeroId());
    // Leaves the panel as it was. Below this line both are used without further checks.
    if (!ability || !hero) return;
    int32_t level = Level(isUpgradeCombo);
    // Decides all that concerns the next level: at 3 of 5 the panel describes level 4, while at 5
    // of 5 it says Max and hides the next level.
    bool canGrow = level < ability->MaxLevel;
    parts->Icon->Sprite = ability->IconId;
    parts->Name->SetText(ability->Name());
    parts->Description->SetText(FormatAbilityDescription(metagame, *ability, level));
    parts->CurrentLevel->SetText(Format("{0} {1}", Localized("word.level"), level));
    parts->NextLevel->SetText(canGrow ? Format("{0} {1}", Localized("word.level"), level + 1) : "Max");
    parts->NextLevelPanel->SetActive(canGrow);
    if (canGrow) parts->NextDescription->SetText(FormatAbilityDescription(metagame, *ability, level + 1));

    auto type = isUpgradeCombo ? ScrollType::Combo : metagame.HeroEngine->GetHeroAbilityScrollType(hero->Id);
    auto element = Player::GetScrollElementFromIndex(Player::GetScrollElementIndex(hero->Elements()));      // Chaos has no scrolls of its own
    // Icon, name and count all use this converted element, so they speak of the same scroll even
    // if the hero's own element has none.
    auto scroll = Format("{0}Scroll", element);
    parts->ScrollIcon->Sprite = parts->CostIcon->Sprite = scroll;
    parts->ScrollName->SetText(Format(Localized(Format("tinkerer.scrolls.{0}.name", type)), Localized(Format("element.{0}", element))));
    int32_t owned = player.GetScrollCount(type, element);
    parts->Scrolls->SetText(owned);
    // Only the row of the type that is needed gets an element to mark. The others get None, which
    // also removes a mark left there by the ability shown before.
    for (auto kind : {ScrollType::Skill, ScrollType::Royal, ScrollType::Divine, ScrollType::Combo})
        RefreshScrollCounts(*parts->ScrollInfo, kind, kind == type ? element : Elements::None);
    int32_t cost = isUpgradeCombo ? hero->GetComboAbilityUpgradeScrollRequirement() : hero->GetAbilityUpgradeScrollRequirement();
    parts->Cost->SetText(canGrow ? Format("{0}", cost) : "Max");
    // Owning exactly the cost is enough: with a cost of 5, 4 scrolls turn the button gray and 5 do
    // not. Gray changes only the look, so a press still reaches Upgrade.
    parts->UpgradeButton->Owner().GetOrAdd<VisibilityGroup>().Gray = !canGrow || owned < cost;      // a touch says why
}

void HeroSkills::Upgrade() {
    if (parts->UpgradeClips->Playing("UpgradeSkill")) return;               // a double touch buys one level
    // The engine decides whether the level is bought, and the clip starts only on success; a
    // refusal is answered with a sound. Nothing is redrawn here, as the tab and the open panel
    // follow HeroesChanged.
    if (metagame.FusionEngine->UpgradeSkill(meta.HeroInfo->CurrentHeroId(), isUpgradeCombo)) parts->UpgradeClips->SetTrigger("UpgradeSkill");
    else world.The<Audio>().Play("UINotify", {.Delay = 0.04f, .Pitch = 2.0f});
}

// Expects a row named after the type with cells Scroll1 to Scroll5. A missing row, cell or
// highlight is passed over, so a table may hold only some of them.
void RefreshScrollCounts(Object& table, ScrollType type, Elements marked) {
    auto row = table.Search(NameOf(type));
    if (!row) return;
    auto& player = ClientHandler::Of(table.World())->Game.Player();
    // Three countings meet here: the index starts at 0, the cell names at 1, and the elements are
    // single bits. Index 2 is thus the cell Scroll3 and the element with value 4.
    for (int32_t i = 0; i < 5; i++) {
        auto cell = row->Search(Format("Scroll{0}", i + 1));
        if (!cell) continue;
        cell->InChildren<Text>(true)->SetText(player.GetScrollCount(type, i));
        if (auto mark = cell->Search("Highlight")) mark->SetActive(marked == Elements(1 << i));
    }
}

}
