#include "client/screens/heroes/hero_info.h"

#include "client/screens/heroes/hero_collection.h"
#include "client/screens/heroes/hero_find_client.h"
#include "client/screens/meta_client.h"
#include "client/screens/options/tutorial_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/scene_tools.h"
#include "client/shell/ui_screen.h"
#include "client/ui/tap.h"
#include "client/ui/widgets/progress_bar.h"
#include "client/ui/widgets/tabs.h"
#include "client/visuals/client_utils.h"
#include "client/visuals/hero_handler.h"
#include "client/visuals/hero_stars.h"
#include "engine/config/ability_data.h"
#include "engine/config/hero_data.h"
#include "engine/player/hero.h"
#include "engine/player/hero_collection.h"
#include "engine/player/player.h"
#include "engine/rules/heroes/hero_engine.h"
#include "platform/scene/view.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

struct HeroInfo::Parts : View {
    static inline const Strings Of{"Screens/HeroInfo"};
    Link<Button> CloseButton{*this, "CloseButton"}, Favorite{*this, "Favorite"}, Previous{*this, "Previous"}, Next{*this, "Next"}, Find{*this, "FindHeroButton"},
        LevelUp{*this, "LevelUpButton"};
    Link<Object> Figure{*this, "HeroPortrait"}, TabBar{*this, "TabManager"}, Stars{*this, "Stars"}, Leader{*this, "LeaderSkill"}, Ability{*this, "AbilitySkill"},
        Combo{*this, "ComboAbility"};
    Link<TabManager> Tabs{*this, "TabManager"};
    Link<Image> Element{*this, "ElementIcon"}, HeroTypeIcon{*this, "HeroTypeIcon"};
    Link<Text> ElementName{*this, "ElementName"}, HeroType{*this, "HeroType"}, PartyCost{*this, "PartyCost"}, Name{*this, "HeroName"}, CurrentLevel{*this, "CurrentLevel"},
        Level{*this, "HeroLevel"}, MaxLevel{*this, "MaxLevel"}, Description{*this, "HeroDescription"};
    Link<ProgressBar> Experience{*this, "ExperienceMeter"};
    Link<Text> Power{*this, "Power"}, Health{*this, "Health"}, Attack{*this, "Attack"}, Defence{*this, "Defence"}, Recovery{*this, "Recovery"},
        Piercing{*this, "Piercing"}, CriticalChance{*this, "CriticalChance"}, CriticalDamage{*this, "CriticalDamage"}, Accuracy{*this, "Accuracy"},
        Dodge{*this, "Dodge"}, Reflect{*this, "Reflect"}, Leech{*this, "Leech"}, Destroy{*this, "Destroy"};
};

void HeroInfo::RegisterTypes(Types& types) { types.AddView<Parts>(); }

HeroInfo::HeroInfo(MetaClient& meta) : ClientBase(meta, ScreenType::HeroInfo), parts(Bound<Parts>()) {
    OnBack(*parts->CloseButton, 100, [this] { CloseHeroInfo(true); });
    OnTap(*parts->Previous, [this] { Turn(-1); });
    OnTap(*parts->Next, [this] { Turn(1); });
    OnTap(*parts->Favorite, [this] {
        if (current.IsEmpty()) return;
        metagame.HeroEngine->SetHeroFavorite(current);
        this->meta.HeroCollection->RefreshCards();
    });
    parts->Tabs->OnTabChange.Add(*this, [this](Tab& tab) {
        this->meta.TutorialClient->NextSlideOnAction("");
        TabOpened(tab.Owner().Name);
    });
}
HeroInfo::~HeroInfo() = default;

void HeroInfo::OpenHeroInfo(const HeroId& id, HeroInfoManner how) {
    auto* hero = metagame.HeroEngine->TryGetHero(id);
    if (!hero) return;
    manner = how;
    current = id;
    Show(*hero);
    meta.HeroCollection->MarkHeroSeen(id);
}

void HeroInfo::OpenHeroInfo(const HeroDataId& kind, HeroInfoManner how) {
    if (!conf.heroes.Contains(kind)) return;
    manner = how;
    current = {};
    Show(Hero::CreatePvPHero(conf, kind, 1, 1, 1));                         // as it begins
}

void HeroInfo::CloseHeroInfo(bool) {
    screens.DisableScreen(ScreenType::HeroInfo);
    Closed();
}

void HeroInfo::Turn(int32_t step) {
    auto heroes = player.HeroCollection().CollectedHeroes();
    auto own = std::ranges::find(heroes, current);
    if (own == heroes.end()) return;
    auto count = int32_t(heroes.size());
    OpenHeroInfo(heroes[size_t((int32_t(own - heroes.begin()) + step + count) % count)], manner);
}

void HeroInfo::RefreshRunesLock() { meta.TutorialClient->CheckRankDependentUnlocks(); }

// --- what it shows ---

void HeroInfo::Show(const Hero& hero) {
    auto& data = hero.HeroData();
    bool isOwned = !current.IsEmpty() && player.HeroCollection().HasHero(current);
    for (auto* button : {&*parts->Previous, &*parts->Next, &*parts->Favorite}) button->Owner().SetActive(isOwned);
    parts->LevelUp->Owner().SetActive(isOwned && manner.ShowAdvancedTabs);
    OnTap(*parts->Find, [this, kind = hero.HeroDataId] { meta.HeroFindClient->OpenHeroFind(kind); });
    hub.HeroHandler->ShowFigure(*parts->Figure, hero.HeroDataId);
    auto element = First(data.Elements);
    parts->Element->Sprite = ElementIcon(element);
    parts->ElementName->SetText(Localized(Format("element.{0}", element)));
    parts->HeroType->SetText(Localized(Format("rarity.{0}", hero.Rarity())));
    parts->HeroTypeIcon->Sprite = "Star";
    parts->PartyCost->SetText(Format("{0}", data.Cost));
    parts->Name->SetText(data.Name());
    parts->Description->SetText(data.Description());
    RefreshStars(*parts->Stars, data.Stars, data.Stars);
    ShowStats(hero);
    ShowSkills(hero);
    screens.GoToScreen(ScreenType::HeroInfo);
    Opened();
}

void HeroInfo::ShowStats(const Hero& hero) {
    parts->CurrentLevel->SetText(Format("{0} {1}", Localized("word.level"), hero.Level));
    parts->Level->SetText(Format("{0} {1}", Localized("word.level"), hero.Level));
    parts->MaxLevel->SetText(Format("/{0}", hero.GetMaxLevel()));
    parts->Experience->SetInstant(float(hero.Experience), float(std::max(hero.CurrentHeroProgressionData().ExperienceRequired, 1)), 0);
    parts->Power->SetText(Format("{0}", current.IsEmpty() ? metagame.HeroEngine->GetHeroPower(hero.HeroDataId) : metagame.HeroEngine->GetHeroPower(current)));
    for (auto [text, value] : {std::pair(&parts->Health, hero.Health()), {&parts->Attack, hero.Attack()}, {&parts->Defence, hero.Defence()},
                               {&parts->Recovery, hero.Recovery()}, {&parts->Piercing, hero.ArmorPenetration()}}) (*text)->SetText(Format("{0}", value));
    for (auto [text, value] : {std::pair(&parts->CriticalChance, hero.CriticalChance()), {&parts->CriticalDamage, hero.CriticalMult()},
                               {&parts->Accuracy, hero.Accuracy()}, {&parts->Dodge, hero.DodgeChance()}, {&parts->Reflect, hero.ReflectChance()},
                               {&parts->Leech, hero.LeechChance()}, {&parts->Destroy, hero.DestroyChance()}}) (*text)->SetText(Format("{0}%", value));
}

void HeroInfo::ShowSkills(const Hero& hero) {
    auto show = [](Object& row, const std::string& icon, const std::string& name, int32_t level, const std::string& description) {
        row.SetActive(!name.empty());
        row.Search("SkillIcon")->Search("Icon")->GetOrAdd<Image>().Sprite = icon;
        row.Search("SkillName")->GetOrAdd<Text>().SetText(name);
        row.Search("SkillLevel")->GetOrAdd<Text>().SetText(level > 0 ? Format("{0}", level) : "");
        row.Search("SkillDescription")->GetOrAdd<Text>().SetText(description);
        row.Search("UpgradeButton")->SetActive(false);
    };
    auto* leader = conf.skills.Find(hero.HeroData().LeaderSkill);
    show(*parts->Leader, leader ? leader->IconId : "", leader ? leader->Name() : "", 0, leader ? leader->Description() : "");
    bool hasAbility = !hero.AbilityId().IsEmpty(), hasCombo = hero.HasComboAbility();
    show(*parts->Ability, hasAbility ? hero.Ability().IconId : "", hasAbility ? hero.Ability().Name() : "", hero.AbilityLevel(),
         hasAbility ? FormatAbilityDescription(metagame, hero.Ability(), hero.AbilityLevel()) : "");
    show(*parts->Combo, hasCombo ? hero.ComboAbility().IconId : "", hasCombo ? hero.ComboAbility().Name() : "", hero.ComboAbilityLevel(),
         hasCombo ? FormatAbilityDescription(metagame, hero.ComboAbility(), hero.ComboAbilityLevel()) : "");
}

}
