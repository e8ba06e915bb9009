/*
 * Runs the tab where a hero evolves into its next form by giving up others. TakeHero follows the
 * hero details and hands that hero's materials to the sacrifice panel, Show draws levels, prices
 * and preview, and ShowReason tells what still stands in the way. TryEvolve asks before anyone is
 * given up, and Evolve passes the chosen ones to the rules and shows the result on success. isOpen
 * tells whether this tab is in front; hero is kept across tabs until the screen is disabled.
 */
#include "client/screens/heroes/evolve_client.h"

#include "client/screens/heroes/fusion_client.h"
#include "client/screens/heroes/hero_info.h"
#include "client/screens/heroes/sacrifice_panel.h"
#include "client/screens/meta_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/scene_tools.h"
#include "client/shell/ui_screen.h"
#include "client/ui/tap.h"
#include "client/visuals/colors.h"
#include "client/visuals/hero_handler.h"
#include "client/visuals/marker_manager.h"
#include "engine/config/config.h"
#include "engine/config/hero_data.h"
#include "engine/foundation/str.h"
#include "engine/game/metagame.h"
#include "engine/player/hero.h"
#include "engine/player/player.h"
#include "engine/rules/heroes/evolution_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "platform/content/animator.h"
#include "platform/scene/view.h"
#include "platform/ui/button.h"
#include "platform/ui/text.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

struct EvolveClient::Parts : ViewOf<EvolveClient::Parts> {
    static inline const Strings Of{"Screens/HeroInfo"};
    struct Growth {                                                         // what it is now, and what it will be
        // The links are registered with the outer view, so their paths start there:
        // EvolvePage/MaxLevel leads to EvolvePage/MaxLevel/OldValue and its neighbours.
        Growth(View& view, const std::string& name) : Old(view, name + "/OldValue"), New(view, name + "/NewValue"), Arrow(view, name + "/Arrow") {}
        Link<Text> Old, New;
        Link<Object> Arrow;
        void Show(int32_t now, std::optional<int32_t> then) const {
            Old->SetText(now);
            // Without a value to come, the new number and the arrow are hidden and only the
            // present one stays.
            New->Owner().SetActive(then.has_value());
            Arrow->SetActive(then.has_value());
            if (then) New->SetText(*then);
        }
    };
    Link<Animator> Stage{*this, "Background"};
    Link<Object> Preview{*this, "PreviewHeroPortrait"}, PreviewArrow{*this, "PreviewArrow"}, MaterialSlots{*this, "EvolvePage/MaterialSlots"},
        Panel{*this, "EvolveSacrificePanel"}, LevelReady{*this, "LevelReady"}, Cost{*this, "EvolveCost"}, Currencies{*this, "EvolvePage/EvolveCurrencies"},
        Unavailable{*this, "EvolveUnavailable"}, StartsAnew{*this, "StartsAnew"};
    Link<Text> CurrentLevel{*this, "CurrentLevelEvolve"}, MaxLevelNow{*this, "MaxLevelEvolve"}, Gold{*this, "EvolveGold"},
        CurrencyCost{*this, "EvolveCurrencyCost"}, PremiumCost{*this, "PremiumEvolveCurrencyCost"}, Basic{*this, "EvolveCurrencies/Basic"},
        Premium{*this, "EvolveCurrencies/Premium"}, Reason{*this, "EvolveUnavailable"};
    Growth MaxLevel{*this, "EvolvePage/MaxLevel"}, PartySize{*this, "EvolvePage/PartySize"};
    Link<Button> EvolveButton{*this, "EvolveButton"};
};

EvolveClient::EvolveClient(MetaClient& client)
    : ClientBase(client, ScreenType::HeroInfo), parts(Bound<Parts>()),
      sacrifices(std::make_unique<SacrificePanel>(meta, *parts->Panel, *parts->MaterialSlots, SacrificeUse::Evolution,
                                                  [this](auto& other, auto& material, bool inUseIsValid) {
                                                      return MayGo(other, material.Type, inUseIsValid);
                                                  })),
      result(meta) {
    OnTap(*parts->EvolveButton, [this] { TryEvolve(); });
    // Each change among the sacrifices can complete or break the set, so the reason is worked out
    // again.
    sacrifices->Changed.Add(*this, [this] { ShowReason(); });
    sacrifices->Closed.Add(*this, [this] { ShowReason(); });
    auto& info = *meta.HeroInfo;
    info.Opened.Add(*this, [this] { TakeHero(); });
    info.TabOpened.Add(*this, [this](auto& tab) {
        if (tab != "Evolve") return Leave();
        // Set before Show, because RefreshPlayer inside it does nothing while the tab counts as
        // closed.
        isOpen = true;
        Show();
    });
    screen->Disabled.Add(*this, [this] {
        Leave();
        // Forgotten so that TakeHero sees a change even if the same hero is opened next, and gives
        // the panel its materials again.
        hero = {};
        sacrifices->SetMaterials({});                                       // whoever was chosen is free again
    });
    meta.HeroesChanged.Add(*this, [this] {
        if (isOpen) Show();
    });
    // The marker asks about the hero in the details, not the field here, and also counts
    // sacrifices that are in use elsewhere.
    hub.MarkerManager->Add("Evolve", [this] {
        auto mayGo = [this](auto& other, auto type) { return MayGo(other, type, true); };
        return int32_t(metagame.HeroEngine->HeroEvolveAvailable(meta.HeroInfo->CurrentHeroId(), mayGo));
    });
}
EvolveClient::~EvolveClient() = default;

bool EvolveClient::MayGo(const HeroId& other, HeroSacrificeType type, bool inUseIsValid) const {
    // The hero can't be given up for himself, and one already set aside for a fusion isn't offered
    // twice. Both hold even where being in use is allowed.
    if (other == meta.HeroInfo->CurrentHeroId() || meta.FusionClient->IsFusionSacrifice(other)) return false;
    if (!metagame.HeroEngine->IsValidSacrifice(other, type)) return false;
    return inUseIsValid || WhatHolds(meta, other, false).empty();
}

void EvolveClient::TakeHero() {
    auto& shown = meta.HeroInfo->CurrentHeroId();
    // The same hero keeps the sacrifices already chosen; setting the materials anew would drop
    // them.
    if (shown == hero) return;
    hero = shown;
    sacrifices->SetMaterials(hero.IsEmpty() ? std::vector<HeroSacrificeData>() : metagame.HeroEngine->GetHero(hero).HeroData().EvolveMaterials);
    hub.MarkerManager->RefreshAllMarkers("Evolve");
    if (isOpen) Show();
}

// --- the tab ---

void EvolveClient::Show() {
    if (hero.IsEmpty()) return;
    auto& own = metagame.HeroEngine->GetHero(hero);
    auto nextId = own.TryGetNextFormData();
    // Null at the final form. From here on next stands for whether there is anything to evolve to,
    // and everything about the future form hangs on it.
    auto* next = nextId ? &conf.heroes.At(*nextId) : nullptr;
    parts->CurrentLevel->SetText(own.Level);
    parts->MaxLevelNow->SetText(Format("/{0}", own.GetMaxLevel()));
    for (auto* text : {&parts->CurrentLevel, &parts->MaxLevelNow}) (*text)->Color = next ? AmountColor(own.IsMaxLevel()) : Color();
    parts->LevelReady->SetActive(next && own.IsMaxLevel());
    parts->StartsAnew->SetActive(next);
    // The coming limit is that of the same hero with one star more: at 3 stars it is asked for 4.
    parts->MaxLevel.Show(own.GetMaxLevel(), next ? std::optional(own.GetMaxLevel(own.HeroData().Stars + 1)) : std::nullopt);
    parts->PartySize.Show(own.Cost(), next ? std::optional(next->Cost) : std::nullopt);
    ShowPrices(own, next);
    ShowReason();
    RefreshPlayer();

    parts->Stage->SetBool("Evolving", next);
    parts->Preview->SetActive(next);
    parts->PreviewArrow->SetActive(next);
    if (next) hub.HeroHandler->ShowFigure(*parts->Preview, next->Id);
}

void EvolveClient::ShowPrices(const Hero& own, bool canEvolve) {
    // Only the final form turns the button off. With too low a level or missing sacrifices it can
    // still be touched.
    parts->EvolveButton->Interactable = canEvolve;
    parts->Cost->SetActive(canEvolve);
    // A price of 0 hides its whole entry, so a hero who costs gold alone shows just the gold.
    for (auto [text, price] : {std::pair(&parts->Gold, own.EvolveCost()), {&parts->CurrencyCost, own.EvolveCurrencyCost()},
                               {&parts->PremiumCost, own.PremiumEvolveCurrencyCost()}}) {
        (*text)->Owner().Parent()->SetActive(price > 0);                    // with its picture
        (*text)->SetText(Str::FormatAbbreviateNumber(price, metagame));
    }
}

void EvolveClient::ShowReason() {
    if (hero.IsEmpty()) return;
    auto& own = metagame.HeroEngine->GetHero(hero);
    // Called before the reason is chosen, since it also redraws the slots, which is needed even
    // when the level is what is missing.
    bool isComplete = sacrifices->RefreshSlots();
    // The first obstacle wins, from the one that can't be helped to the easiest. A hero below his
    // top level with no sacrifices is told about the level; at the top level, about the materials.
    auto* reason = !own.TryGetNextFormData() ? "evolve.finalform" : !own.IsMaxLevel() ? "evolve.insufficientlevel" : !isComplete ? "evolve.nomaterials" : "";
    parts->Unavailable->SetActive(*reason);
    parts->EvolveButton->Owner().GetOrAdd<VisibilityGroup>().Gray = *reason;    // and still says why, when touched
    if (*reason) parts->Reason->SetText(Localized(reason));
}

void EvolveClient::RefreshPlayer() {
    if (!isOpen) return;
    parts->Currencies->SetActive(metagame.IsFeatureEnabled("EvolveCurrency"));
    parts->Basic->SetText(Str::FormatAbbreviateNumber(player.EvolveCurrency(), metagame));
    parts->Premium->SetText(Str::FormatAbbreviateNumber(player.PremiumEvolveCurrency(), metagame));
}

void EvolveClient::Leave() {
    // Leaving the tab and then the screen calls this twice; the second time there is nothing left
    // to close.
    if (!std::exchange(isOpen, false)) return;
    sacrifices->Close(true);
    parts->Stage->SetBool("Evolving", false);
    parts->Preview->SetActive(false);
    parts->PreviewArrow->SetActive(false);
    // The figure was put there by Show and is put there again on return, so it isn't kept while
    // hidden.
    DespawnChildren(*parts->Preview);
}

void EvolveClient::TryEvolve() {
    if (hero.IsEmpty()) return;
    // Below the top level there is no question about sacrifices; the try goes straight to the
    // rules.
    if (!metagame.HeroEngine->GetHero(hero).IsMaxLevel()) return Evolve();
    sacrifices->AskToGiveUp([this, asked = hero] {
        if (hero == asked) Evolve();                                        // or he was led away from the question
    });
}

void EvolveClient::Evolve() {
    // Read before the try, since the hero has another form afterwards and the result needs the old
    // one beside it.
    auto former = metagame.HeroEngine->GetHero(hero).HeroDataId;
    // Hero and place are held by value, as the player may have turned to another hero by the time
    // the answer comes.
    auto evolved = [this, own = hero, former, place = PresentPlace(meta)] {
        result.Show(own, former, place);
        meta.HeroesChanged();
        hub.RefreshPlayerStats();
    };
    metagame.EvolutionEngine->TryEvolve(hero, sacrifices->Chosen(), std::move(evolved));       // or the rules say why not
}

}
