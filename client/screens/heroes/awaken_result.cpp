/*
 * Shows a newly awakened skill beside the one it replaced and lets the player keep it or go back.
 * Open stores the attempt in shown, and Accept and Revert pass it to the awaken engine, so it has
 * to stay set until one of them is done. Close then empties it and disables the screen.
 */
#include "client/screens/heroes/awaken_result.h"

#include "client/screens/heroes/awaken_skill_list.h"
#include "client/screens/meta_client.h"
#include "client/shell/back_keys.h"
#include "client/shell/client_handler.h"
#include "client/shell/scene_tools.h"
#include "client/shell/ui_screen.h"
#include "client/ui/tap.h"
#include "client/visuals/colors.h"
#include "engine/config/ability_data.h"
#include "engine/config/config.h"
#include "engine/game/metagame.h"
#include "engine/player/hero.h"
#include "engine/rules/heroes/awaken_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "platform/scene/view.h"
#include "platform/ui/button.h"
#include "platform/ui/text.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

// Bound twice, to the new and to the old skill's subtree, so the same child names serve both.
struct AwakenResult::SkillParts : View {
    Link<Text> Name{*this, "Name"}, Description{*this, "Description"}, Rank{*this, "Rank"}, PartyCostChange{*this, "PartyCostChange"};
    Link<Image> SkillArea{*this, "SkillArea"};
    Link<Object> Icon{*this, "Icon"};
};

struct AwakenResult::Parts : ViewOf<AwakenResult::Parts> {
    static inline const Strings Of{"Screens/AwakenResult"};
    Link<Text> Title{*this, "Title"};
    Link<Object> NewSkill{*this, "NewSkill"}, OldSkillInfo{*this, "OldSkillInfo"}, OldSkill{*this, "OldSkill"};
    Link<Button> RevertButton{*this, "RevertButton"}, AcceptButton{*this, "AcceptButton"};
    SkillParts New, Old;
};

AwakenResult::AwakenResult(MetaClient& client) : ClientBase(client, ScreenType::AwakenResult), parts(Bound<Parts>()) {
    parts->New.Bind(*parts->NewSkill);
    parts->Old.Bind(*parts->OldSkill);
    OnBack(*parts->AcceptButton, 275, [this] { Accept(); });
    OnTap(*parts->RevertButton, [this] { Revert(); }, "");
}
AwakenResult::~AwakenResult() = default;

void AwakenResult::Open(const AwakenAttempt& attempt) {
    auto& rules = *metagame.AwakenEngine;
    // Leaves the screen and the stored attempt untouched unless the slot holds a freshly awakened
    // skill.
    if (rules.HeroAwakenStatus(attempt.Hero, attempt.Slot) != AwakenStatus::Awakened) return;
    shown = attempt;
    hub.BackKeys->LetRead(screen->Owner());                                 // it keeps the new skill, and the old one is gone
    screens.GoToScreen(ScreenType::AwakenResult);
    parts->Title->SetText(Localized("awaken.result.title"));
    if (auto skill = metagame.HeroEngine->GetHero(attempt.Hero).GetAwakenSkillData(attempt.Slot)) Show(parts->New, *skill);

    auto replaced = rules.TryGetHeroAwakenPreviousSkill(attempt.Hero, attempt.Slot);
    // A first awakening replaces nothing; old then stays null, and both the old skill and the way
    // back are hidden.
    auto* ranks = replaced ? conf.awakenSkillDatas.Find(replaced->Id) : nullptr;
    auto old = ranks ? ranks->at(size_t(replaced->Rank)) : nullptr;
    parts->OldSkillInfo->SetActive(old != nullptr);
    parts->RevertButton->Owner().SetActive(old != nullptr);
    if (old) Show(parts->Old, *old);
}

void AwakenResult::Show(SkillParts& view, const AwakenSkillData& skill) {
    view.Name->SetText(skill.Name());
    view.Description->SetText(skill.Description());
    view.Rank->SetText(skill.RankName());
    view.Rank->Color = GetAwakenRankTextColor(skill.Rank);
    // Negative numbers bring their own sign, so only the others get a plus: 2 reads +2, 0 reads +0
    // and -1 stays -1.
    view.PartyCostChange->SetText(Format(Localized("awaken.partycost"), Format("{0}{1}", skill.PartySize >= 0 ? "+" : "", skill.PartySize)));
    view.SkillArea->Color = GetAwakenRankBgColor(skill.Rank);
    // The icon is added as a child, so without this the icons of earlier openings would pile up.
    DespawnChildren(*view.Icon);
    InstantiateAwakenSkillIcon(*view.Icon, skill.IconId, skill.Rank);
}

void AwakenResult::Accept() {
    // With no attempt stored there is nothing to accept, and the screen just closes.
    if (!shown.Hero.IsEmpty()) metagame.AwakenEngine->TryAcceptAwakenHeroSkill(shown.Hero, shown.Slot, shown.TrackingInstance);
    Close();
}

void AwakenResult::Revert() {
    // When the engine refuses, the screen is filled again from its present state. The copy keeps
    // the argument apart from shown, which Open overwrites.
    if (!metagame.AwakenEngine->TryRevertAwakenHeroSkill(shown.Hero, shown.TrackingInstance)) return Open(AwakenAttempt(shown));
    Close();
    meta.HeroesChanged();
}

void AwakenResult::Close() {
    // Forgets the attempt, so a later Accept cannot repeat it. Callers must be done with shown by
    // now.
    shown = {};
    screens.DisableScreen(screen->ScreenType);
}

}
