/*
 * Runs the panel in which the player chooses heroes to give up for the training of another.
 * Opening it sets target, the list's callbacks change chosen, and each change redraws the list and
 * the forecast of experience, level and price. Confirming passes both to the rules, and what they
 * return goes to the result screen. An empty target means that the panel is closed, and closing
 * clears both, so nothing chosen is carried over to the next hero.
 */
#include "client/screens/heroes/fusion_client.h"

#include "client/screens/heroes/hero_collection_list.h"
#include "client/screens/heroes/hero_info.h"
#include "client/screens/heroes/sacrifice_panel.h"
#include "client/screens/menu/dialogs.h"
#include "client/screens/meta_client.h"
#include "client/screens/options/tutorial_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/ui_screen.h"
#include "client/ui/tap.h"
#include "client/ui/widgets/panel.h"
#include "client/ui/widgets/progress_bar.h"
#include "client/visuals/colors.h"
#include "client/visuals/hero_handler.h"
#include "client/visuals/hero_layout_callbacks.h"
#include "engine/config/hero_data.h"
#include "engine/foundation/str.h"
#include "engine/game/metagame.h"
#include "engine/player/hero.h"
#include "engine/player/hero_collection.h"
#include "engine/player/player.h"
#include "engine/rules/arena/pvp_engine.h"
#include "engine/rules/heroes/fusion_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/heroes/party_engine.h"
#include "engine/rules/heroes/sacrifices.h"
#include "platform/scene/view.h"
#include "platform/ui/button.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

struct FusionClient::Parts : ViewOf<FusionClient::Parts> {
    static inline const Strings Of{"Screens/HeroInfo"};
    Link<Button> LevelUpButton{*this, "LevelUpButton"}, CloseButton{*this, "FusePanel/CloseButton"}, FusionButton{*this, "FusionButton"};
    Link<Panel> FusePanel{*this, "FusePanel"};
    Link<HeroCollectionList> SacrificeHeroes{*this, "SacrificeHeroes"};
    Link<Object> Target{*this, "FusePanel/Target"}, Price{*this, "FusePrice"};
    Link<ProgressBar> Experience{*this, "FusePanel/ExperienceMeter"}, AddedExperience{*this, "AddedExperienceMeter"};
    Link<Text> CurrentLevel{*this, "CurrentLevelFuse"}, MaxLevel{*this, "MaxLevelFuse"}, Gain{*this, "FusePanel/ExperienceGain"},
        NewLevel{*this, "FusePanel/NewLevel"},
        Requirement{*this, "ExperienceRequirement"}, Gold{*this, "FuseGold"}, Unavailable{*this, "FusePanel/FuseUnavailable"};
};

FusionClient::FusionClient(MetaClient& client) : ClientBase(client, ScreenType::HeroInfo), parts(Bound<Parts>()), result(meta) {
    OnTap(*parts->LevelUpButton, [this] {
        meta.TutorialClient->NextSlideOnAction("");
        OpenFusePanel();
    });
    OnTap(*parts->FusionButton, [this] { TryFusion(); });
    OnBack(*parts->CloseButton, 300, [this] { CloseFusePanel(); });
    // Another tab or another screen closes the panel too, so target can't outlive the details it
    // was taken from.
    meta.HeroInfo->TabOpened.Add(*this, [this](auto&) { CloseFusePanel(); });
    screen->Disabled.Add(*this, [this] { CloseFusePanel(); });
    meta.HeroesChanged.Add(*this, [this] {
        // With the panel closed there is no hero to train, and the list is left alone until
        // InitList sets it up again.
        if (!target.IsEmpty()) parts->SacrificeHeroes->Refresh();
    });
}
FusionClient::~FusionClient() = default;

bool FusionClient::IsFusionSacrifice(const HeroId& hero) const { return std::ranges::count(chosen, hero) > 0; }

// --- the panel ---

void FusionClient::OpenFusePanel() {
    target = meta.HeroInfo->CurrentHeroId();
    // Without open details there is nobody to train, and GetHero below needs a real id.
    if (target.IsEmpty()) return;
    parts->FusePanel->Show();
    hub.HeroHandler->ShowFace(*parts->Target, metagame.HeroEngine->GetHero(target).HeroDataId);
    InitList();
    RefreshFusionStats();
    meta.TutorialClient->NextSlideOnAction("AddFuseTarget");
}

void FusionClient::CloseFusePanel() {
    parts->FusePanel->Hide();
    target = {};
    chosen.clear();
}

void FusionClient::InitList() {
    auto callbacks = std::make_shared<HeroLayoutCallbacks_hero>(metagame);
    callbacks->GetElementState = [this](auto& id) { return IsFusionSacrifice(AsHero(id)) ? ElementStates::Selected : ElementStates::Normal; };
    callbacks->IsPartyMember = [](auto&) { return false; };
    callbacks->IsInUse = [this](auto& id) { return !WhatHolds(meta, AsHero(id), false).empty(); };
    callbacks->GetInUseText = [this](auto& id) { return InUseText(AsHero(id)); };
    callbacks->OnClick = [this](auto& id, auto&) { Choose(AsHero(id)); };
    // The list calls this when it wants its heroes, so target is read at that moment, and a hero
    // is not offered as material for himself.
    auto others = [this] {
        auto heroes = player.HeroCollection().CollectedHeroes();
        std::erase(heroes, target);
        return heroes;
    };
    parts->SacrificeHeroes->Init({.GetHeroes = others, .Callbacks = std::move(callbacks), .AddEmpties = true});
}

std::string FusionClient::InUseText(const HeroId& hero) const {
    auto reason = std::string(WhatHolds(meta, hero, false));
    // The reason becomes part of the text's key; a hero whom nothing holds gets the general key
    // "herolayout.inuse".
    return Localized(Format("herolayout.{0}", reason.empty() ? "inuse" : reason));
}

void FusionClient::Choose(const HeroId& hero) {
    // A tap works as a switch: erase returns 0 when the hero wasn't chosen, and only then is he
    // added.
    if (std::erase(chosen, hero) == 0) Add(hero);
    parts->SacrificeHeroes->Refresh();
    RefreshFusionStats();
}

void FusionClient::Add(const HeroId& hero) {
    // The rules judge the whole group, so the new one is tried in a copy, and chosen stays as it
    // was when they refuse.
    auto heroes = chosen;
    heroes.push_back(hero);
    if (!metagame.FusionEngine->CanFuse(target, heroes, true)) return;      // the rules say why
    chosen = std::move(heroes);
    meta.TutorialClient->NextSlideOnAction("AddFuseSacrifice");
    constexpr ptrdiff_t enough = 3;
    // Only heroes outside every party count for this step: of four chosen, two of them in a party,
    // two count, and the step waits for a third.
    if (std::ranges::count_if(chosen, [this](auto& id) { return !IsInAnyParty(metagame, id); }) >= enough)
        meta.TutorialClient->NextSlideOnAction("SelectSacrifices");
}

// --- what it will bring ---

int32_t FusionClient::ExperienceOfChosen() const {
    auto elements = metagame.HeroEngine->GetHero(target).Elements();
    int32_t sum = 0;
    for (auto& id : chosen) {
        auto& hero = metagame.HeroEngine->GetHero(id);
        // A donor who shares an element with the target gives half as much again. Fractions are
        // cut off for each donor, not for the sum: two such donors with 125 each give 187 + 187 =
        // 374, not 375.
        sum += int32_t((HasAny(elements, hero.Elements()) ? 1.5f : 1.0f) * float(hero.GetFusionExp()));
    }
    return sum;
}

void FusionClient::RefreshFusionStats() {
    if (target.IsEmpty()) return;
    auto& hero = metagame.HeroEngine->GetHero(target);
    // Gold has no part in this: a price above what the player owns only changes the color of the
    // sum further down.
    bool isMax = hero.IsMaxLevel(), canFuse = !isMax && !chosen.empty();
    int32_t required = hero.CurrentHeroProgressionData().ExperienceRequired, gain = ExperienceOfChosen(), total = hero.Experience + gain;
    int32_t price = metagame.FusionEngine->GetFuseCost(target, chosen);
    // A copy takes the experience, so the forecast leaves the player's hero as he is.
    auto grown = hero;
    grown.GiveExp(gain, hero.GetMaxLevel());                                // at least: luck may bring more
    auto highest = Format("<color=#ffff00ff>{0}</color>", Str::ToTitleCase(Localized("fuse.maxlevel")));
    parts->CurrentLevel->SetText(Format(isMax ? "<color=#ffff00ff>{0} {1}</color>" : "{0} {1}", Localized("word.level"), hero.Level));
    parts->MaxLevel->SetText(Format("/{0}", hero.GetMaxLevel()));
    parts->Gain->SetText(canFuse ? Format("+{0}", gain) : "");
    parts->NewLevel->Owner().Parent()->SetActive(canFuse && grown.Level > hero.Level);
    parts->NewLevel->SetText(Format("{0} {1}", Localized("word.level"), grown.Level));
    if (!isMax) parts->Experience->SetInstant(float(hero.Experience), float(required), 0);
    // The two meters share one scale: with 300 of 1000 and a gain of 450, the first stands at 300
    // and this one at 750. At the highest level both are hidden below.
    parts->AddedExperience->SetInstant(float(total), float(required), 0);
    for (auto* meter : {&parts->Experience, &parts->AddedExperience}) (*meter)->Owner().SetActive(!isMax);
    parts->Requirement->SetText(isMax ? highest : Format("{0}/{1}", total, required));
    parts->FusionButton->Owner().GetOrAdd<VisibilityGroup>().Gray = !canFuse;
    parts->Price->SetActive(canFuse);
    parts->Gold->SetText(price);
    parts->Gold->Color = player.Gold() < price ? AmountColor(false) : Color();
    parts->Unavailable->Owner().SetActive(!canFuse);
    parts->Unavailable->SetText(isMax ? highest : Localized("fuse.selectsacrifice"));
}

void FusionClient::TryFusion() {
    auto& heroes = *metagame.HeroEngine;
    // One chosen hero who could serve for an awakening is enough for the more specific warning.
    bool couldAwaken = std::ranges::any_of(chosen, [&](auto& id) { return heroes.HeroIsAwakenMaterial(heroes.GetHero(id).HeroDataId); });
    meta.Dialogs->AskToGiveAway(chosen, [this] { Fuse(); }, {}, couldAwaken ? "Fusion.SacrificeIsAwakenMaterial" : "Sacrifice.Dear");
}

void FusionClient::Fuse() {
    auto fusion = metagame.FusionEngine->TryFusion(target, chosen);
    // When the rules refuse, the panel stays open with the same choice.
    if (!fusion) return;
    meta.TutorialClient->NextSlideOnAction("");
    // The place to return to has to be taken while this screen is still open, and stored before
    // ShowFusionResults, because the result screen keeps its own copy of the data.
    auto place = PresentPlace(meta);
    fusion->ReturnScreen = place.Screen;
    fusion->ReturnScreenTab = place.Tab;
    ShowFusionResults(*fusion);
    meta.HeroesChanged();
    hub.RefreshPlayerStats();
}

}
