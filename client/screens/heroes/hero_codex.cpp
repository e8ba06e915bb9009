/*
 * Shows the codex heroes, flagging those the player lacks, and on a second tab turns pieces and
 * gold into heroes. Every tab change leads to Refresh, which redraws the owned count and then only
 * the list behind the open tab. A craft begins with a tapped recipe, passes to the craft engine
 * and comes back through a callback that shows the result panel, then redraws the tab and the
 * player's stats. The marker registered in the constructor is counted from pieces and gold alone,
 * whichever tab is open.
 */
#include "client/screens/heroes/hero_codex.h"

#include "client/screens/heroes/hero_crafting_list.h"
#include "client/screens/heroes/hero_data_list.h"
#include "client/screens/heroes/hero_info.h"
#include "client/screens/meta_client.h"
#include "client/shell/action_blocker.h"
#include "client/shell/client_handler.h"
#include "client/shell/scene_tools.h"
#include "client/shell/ui_screen.h"
#include "client/ui/tap.h"
#include "client/ui/widgets/panel.h"
#include "client/ui/widgets/tabs.h"
#include "client/visuals/colors.h"
#include "client/visuals/hero_handler.h"
#include "client/visuals/hero_layout_callbacks.h"
#include "client/visuals/hero_stars.h"
#include "client/visuals/info_client.h"
#include "client/visuals/marker_manager.h"
#include "engine/config/config.h"
#include "engine/config/hero_data.h"
#include "engine/foundation/unit_flags.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/player/player.h"
#include "engine/rules/heroes/craft_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "platform/audio/audio.h"
#include "platform/scene/view.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

struct HeroCodex::Parts : ViewOf<HeroCodex::Parts> {
    static inline const Strings Of{"Screens/HeroCodex"};
    Link<Button> CloseButton{*this, "CloseButton"}, ResultGround{*this, "HeroCraftResult/Background"},
        CloseResult{*this, "HeroCraftResult/CloseResult"};
    Link<TabManager> Tabs{*this, "TabManager"};
    Link<Text> HeroCount{*this, "HeroCount"}, ResultName{*this, "HeroCraftResult/Name"}, ResultRarity{*this, "HeroCraftResult/RarityText"};
    Link<HeroDataList> Heroes{*this, "HeroList"};
    Link<HeroCraftingList> Recipes{*this, "HeroCraftList"};
    Links<Object> Pieces{*this, "HeroPieces/*"};
    Link<Panel> Result{*this, "HeroCraftResult"};
    Link<Object> ResultStars{*this, "HeroCraftResult/Stars"}, ResultCard{*this, "HeroCraftResult/HeroCard"},
        Particles{*this, "HeroCraftResult/RarityParticles"};
};

void HeroCodex::RegisterTypes(Types& types) {
    HeroCraftingList::RegisterTypes(types);
}

HeroCodex::HeroCodex(MetaClient& client) : ClientBase(client, ScreenType::HeroCodex), parts(Bound<Parts>()) {
    OnBack(*parts->CloseButton, 100, [this] { Close(); });
    // Background and button hide just the result panel; the codex itself stays open beneath it.
    for (auto* button : {&*parts->ResultGround, &*parts->CloseResult}) OnBack(*button, 300, [this] { parts->Result->Hide(); });
    parts->Tabs->OnTabChange.Add(*this, [this](Tab&) { Refresh(); });

    auto callbacks = std::make_shared<HeroLayoutCallbacks_herodata>(metagame);
    callbacks->IsStarsActive = callbacks->IsElementActive = [](auto&) { return true; };
    // The cards' "in use" state is borrowed here to mark heroes the player does not own, so the
    // result is negated.
    callbacks->IsInUse = [this](auto& id) { return !player.CodexIsHeroOwned(AsKind(id)); };
    callbacks->OnClick = [this](auto& id, auto&) {
        meta.HeroInfo->OpenHeroInfo(AsKind(id), {.ShowAvailability = true, .Faded = !player.CodexIsHeroOwned(AsKind(id))});
    };
    parts->Heroes->Init([this] { return metagame.CodexHeroes(); }, {}, callbacks, {});
    hub.MarkerManager->Add("Codex", [this] { return CountCraftable(); });
}
HeroCodex::~HeroCodex() = default;

void HeroCodex::OpenHeroCodex() {
    parts->Tabs->OpenTab("Codex");
    screens.GoToScreen(screen->ScreenType);
}
void HeroCodex::OpenHeroCodexCraftingTab() {
    parts->Tabs->OpenTab("HeroCraft");
    screens.GoToScreen(screen->ScreenType);
}
void HeroCodex::Close() {
    screens.DisableScreen(screen->ScreenType);
    meta.SetActivityUI("hub");
}

// --- the tabs ---

void HeroCodex::Refresh() {
    auto tab = parts->Tabs->CurrentTab();
    // OpenHeroCodex and OpenHeroCodexCraftingTab pick the tab before they go to the screen, so a
    // tab can change while the screen is inactive; such a change draws nothing.
    if (!tab || !screen->IsActive()) return;
    parts->HeroCount->SetText(Format("{0}/{1}", metagame.HeroEngine->GetCodexHeroOwnedCount(), metagame.HeroEngine->GetCodexHeroTotalCount()));
    // Every tab but HeroCraft shows the hero list. The recipes are set up again at each refresh,
    // since a craft changes the pieces and gold they depend on.
    if (tab->Owner().Name != "HeroCraft") return parts->Heroes->Refresh();
    parts->Recipes->Init([this](auto& recipe) { Craft(recipe); });
    RefreshPieces();
}

void HeroCodex::RefreshPieces() {
    for (int32_t stars = 1; stars <= 5; stars++)
        for (auto& piece : parts->Pieces) {
            // Pieces are matched by object name, not by position, so their order in the scene is
            // free and an object with another name stays untouched.
            if (piece->Name != NameOf(Rarity(stars))) continue;
            // Refreshes repeat, and GetOrAdd reuses the button from the last one instead of
            // stacking a second.
            auto& info = piece->GetOrAdd<InfoButton>();
            info.InfoId = InfoDataId("HeroPiece.Universal");
            info.DescriptionVariables = {Localized(Format("rarity.{0}", Rarity(stars)))};
            piece->Search("PieceCount")->GetOrAdd<Text>().SetText(player.HeroUniversalPieceCount(stars));
        }
}

// --- crafting ---

int32_t HeroCodex::CountCraftable() const {
    auto& rules = *metagame.CraftEngine;
    int32_t count = 0;
    auto add = [&](const HeroCraftData* recipe, int32_t own, int32_t usable) {
        // The null test must come first, as the lookups below may find no recipe. A recipe adds
        // one however often it could be crafted, and each is held against the full gold: with 1000
        // gold, two recipes of 1000 each count as 2. With a PieceCount of 50, own 10 and usable 60
        // pass, but own 0 fails even with usable 60.
        count += recipe && own > 0 && usable >= recipe->PieceCount && player.Gold() >= recipe->GoldCost;
    };
    for (auto& hero : rules.GetCraftableHeroIds()) add(&rules.GetHeroCraftDataByHeroId(hero), player.HeroPieceRawCount(hero), player.HeroPieceCount(hero));
    for (int32_t stars = 1; stars <= 6; stars++) {
        add(rules.TryGetRandomHeroCraft(stars), player.HeroRandomPieceRawCount(stars), player.HeroRandomPieceCount(stars));
        for (auto element : MainElements)
            add(rules.TryGetRandomHeroCraft(stars, element), player.HeroRandomPieceRawCount(stars, element), player.HeroRandomPieceCount(stars, element));
    }
    return count;
}

void HeroCodex::Craft(const HeroRecipe& recipe) {
    // One callback serves all three kinds of craft, so their results are shown in the same way.
    auto done = hub.ActionBlocker->Until([this](const HeroDataId& hero) {
        ShowCraftResult(hero);
        Refresh();
        hub.RefreshPlayerStats();
    });
    auto& rules = *metagame.CraftEngine;
    // A named hero goes first, then an element with stars, then stars alone. Crafting a named hero
    // reports no id back, so the id is copied into the callback, which then does not depend on the
    // recipe outliving this call.
    bool isAccepted = !recipe.Hero.IsEmpty() ? rules.TryCraftHero(recipe.Hero, [done, hero = recipe.Hero] { done(hero); })
                      : recipe.Element     ? rules.TryCraftRandomHero(recipe.Stars, *recipe.Element, done)
                                           : rules.TryCraftRandomHero(recipe.Stars, done);
    if (isAccepted) return;                                                 // the rules say why not
    // An accepted craft leaves the redraw to the callback above; a refused one has to do it here.
    Refresh();
    hub.RefreshPlayerStats();
}

void HeroCodex::ShowCraftResult(const HeroDataId& id) {
    auto& hero = conf.heroes.At(id);
    // The star count is cast straight to the rarity, which then picks the text, the colour and the
    // particles.
    auto rarity = Rarity(hero.Stars);
    world.The<Audio>().Play("UIReward", {.Variation = "TinkerResult"});
    parts->Result->Show();
    parts->ResultName->SetText(hero.Name());
    parts->ResultRarity->SetText(Localized(Format("rarity.{0}", rarity)));
    parts->ResultRarity->Color = GetHeroRarityColor(rarity);
    RefreshStars(*parts->ResultStars, hero.Stars, 6);
    ShowMember(*parts->Particles, rarity);

    auto callbacks = std::make_shared<HeroLayoutCallbacks_herodata>(metagame);
    callbacks->IsElementActive = [](auto&) { return true; };
    auto card = hub.HeroHandler->InstantiateMenuHeroLayoutSmall();
    // The card shows a kind of hero and not one the player owns, so the same id serves as item and
    // as kind.
    card->ResetHeroLayoutSmall(id, id, false, callbacks);
    // The old card must go before the new one is attached, or the new one would be despawned with
    // it.
    DespawnChildren(*parts->ResultCard);
    card->Owner().SetParent(*parts->ResultCard);
}

}
