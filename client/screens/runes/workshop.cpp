/*
 * Runs the shop screen where potions, scrolls and runes are made, with an inventory for each and a
 * panel for what has just been made. Tab changes and refreshes both go through OpenTab, which sets
 * up the list of that tab and closes its inventory. Runes are left to three helpers: crafting and
 * inventory each report a rune by callback, and both callbacks open the tuning card. ShowTuning
 * leads the player through several unfinished runes in turn, and can bring up the shop by itself.
 */
#include "client/screens/runes/workshop.h"

#include "client/screens/heroes/hero_skills.h"
#include "client/screens/meta_client.h"
#include "client/screens/runes/crafting_list.h"
#include "client/screens/runes/inventory_list.h"
#include "client/screens/runes/rune_crafting.h"
#include "client/screens/runes/rune_inventory.h"
#include "client/screens/runes/rune_tuning.h"
#include "client/shell/client_handler.h"
#include "client/shell/menu_mix.h"
#include "client/shell/ui_screen.h"
#include "client/ui/tap.h"
#include "client/ui/widgets/panel.h"
#include "client/ui/widgets/tabs.h"
#include "client/ui/widgets/text_helpers.h"
#include "client/visuals/hero_stars.h"
#include "engine/config/config.h"
#include "engine/config/rune_data.h"
#include "engine/game/metagame.h"
#include "engine/player/player.h"
#include "engine/player/rune.h"
#include "engine/rules/chests/inventory_engine.h"
#include "platform/audio/audio.h"
#include "platform/content/animator.h"
#include "platform/scene/view.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

struct Workshop::Parts : ViewOf<Workshop::Parts> {
    static inline const Strings Of{"Screens/Tinkerer"};
    Link<Button> ScreenBackground{*this, "KeeperPanel/ScreenBackground"};
    Links<Button> SpeechBubbles{*this, "SpeechBubble"};                     // one beside what has just been made
    Link<TabManager> Tabs{*this, "TabManager"};
    Link<PotionCraftingList> Potions{*this, "PotionsList"};
    Link<ScrollCraftingList> Scrolls{*this, "ScrollsList"};
    Link<Button> PotionsButton{*this, "PotionsTab/InventoryButton"}, ScrollsButton{*this, "ScrollsTab/InventoryButton"},
        RunesButton{*this, "RunesTab/InventoryButton"};
    Link<Text> PotionsTotal{*this, "PotionsTab/TotalText"}, ScrollsTotal{*this, "ScrollsTab/TotalText"},
        RunesTotal{*this, "RunesTab/TotalText"};

    Link<Panel> PotionsInventory{*this, "PotionsInventory"}, ScrollsInventory{*this, "ScrollsInventory"};
    Link<Button> PotionsBackground{*this, "PotionsInventory/InventoryBG"}, PotionsClose{*this, "PotionsInventory/CloseButton"},
        ScrollsBackground{*this, "ScrollsInventory/InventoryBG"}, ScrollsClose{*this, "ScrollsInventory/CloseButton"};
    Link<InventoryList> Items{*this, "PotionsInventory/InventoryList"};

    Link<Panel> Result{*this, "CraftResult"};
    Link<Object> ResultStars{*this, "CraftResult/Stars"}, Particles{*this, "RarityParticles"};
    Link<Text> ResultName{*this, "CraftResult/Name"}, ResultRarity{*this, "CraftResult/Rarity"};
    Link<TextColor> ResultRarityColor{*this, "CraftResult/Rarity"};
    Link<Image> ResultIcon{*this, "CraftResult/Icon"};
    Link<Button> Dismiss{*this, "CraftResult/Dismiss"};
};

// This button lies on the main menu's page and not in the shop, so it has a view of its own that
// is bound to that screen.
struct Workshop::MenuParts : ViewOf<Workshop::MenuParts> {
    static inline const Strings Of{"Pages/MainMenu"};
    Link<Button> Button{*this, "TinkererButton"};
    Link<Animator> Clips{*this, "TinkererButton"};
};

void Workshop::RegisterTypes(Types& types) {
    CraftingList::RegisterTypes(types);
}

// Both callbacks open the same card. A rune that comes from crafting is announced as new, with
// sound and clip; one picked from the inventory is simply shown.
Workshop::Workshop(MetaClient& client)
    : ClientBase(client, ScreenType::Tinkerer), parts(Bound<Parts>()), menu(std::make_unique<MenuParts>()),
      tuning(std::make_unique<RuneTuning>(meta)),
      crafting(std::make_unique<RuneCrafting>(meta, [this](const RuneId& rune) { tuning->Open(rune, true); })),
      runes(std::make_unique<RuneInventory>(meta, [this](const RuneId& rune) { tuning->Open(rune, false); })) {
    menu->Bind(screens.Screen(ScreenType::MainMenu).Owner());
    screen->Enabled.Add(*this, [this] { EnterShop(world.The<Audio>(), "Tinker"); });
    screen->Disabled.Add(*this, [this] { LeaveShop(world.The<Audio>()); });
    OnBack(*parts->ScreenBackground, 100, [this] { Leave(); });
    parts->Tabs->OnTabChange.Add(*this, [this](Tab& tab) { OpenTab(tab.Id); });
    // What is said depends on the moment of the tap: while the result panel is shown, the words
    // are about the thing just made.
    for (auto& bubble : parts->SpeechBubbles)
        OnTap(*bubble, [this] { Speak(parts->Result->IsShown() ? TinkererSpeechType::Craft : TinkererSpeechType::Open); });
    OnTap(*parts->PotionsButton, [this] { OpenPotions(); });
    OnTap(*parts->ScrollsButton, [this] { OpenScrolls(); });
    OnTap(*parts->RunesButton, [this] { runes->Open(); });
    OnTap(*parts->PotionsBackground, [this] { ClosePotions(true); });
    // The button and the background both count as the player's own closing, so either one marks
    // the inventory as viewed.
    OnBack(*parts->PotionsClose, 110, [this] { ClosePotions(true); });
    OnTap(*parts->ScrollsBackground, [this] { parts->ScrollsInventory->Hide(); });
    OnBack(*parts->ScrollsClose, 110, [this] { parts->ScrollsInventory->Hide(); });
    OnBack(*parts->Dismiss, 130, [this] { parts->Result->Hide(); });
}
Workshop::~Workshop() = default;

// --- coming and going ---

void Workshop::OpenTinkerer() {
    // Inventories left open from the last visit are closed before the screen appears. The potions
    // are not marked as viewed, since the player didn't close them.
    ClosePotions(false);
    parts->ScrollsInventory->Hide();
    runes->Close();
    Speak(TinkererSpeechType::Open);
    screens.GoToScreen(ScreenType::Tinkerer);
}

void Workshop::Leave() {
    screens.DisableScreen(ScreenType::Tinkerer);
    runes->Close();
    meta.SetActivityUI("hub");
}

// An id other than Scrolls or Runes leads to the potions.
void Workshop::OpenTab(const std::string& tab) {
    if (tab == "Scrolls") {
        parts->Scrolls->Init();
        parts->ScrollsInventory->Hide();
    } else if (tab == "Runes") {
        crafting->OpenTab();
        runes->Close();
    } else {
        parts->Potions->Init();
        ClosePotions(false);
    }
}

void Workshop::RefreshActiveTinkererTab() {
    auto tab = parts->Tabs->CurrentTab();
    // This goes through OpenTab, so an inventory that is open over the tab is closed by a refresh,
    // too.
    if (tab && screens.IsWindowOpen(ScreenType::Tinkerer)) OpenTab(tab->Id);
}

void Workshop::RefreshPlayer() {
    int32_t potions = 0, scrolls = 0;
    // Equipped potions are left out: five owned with two equipped add three to the total.
    for (auto& item : player.UniqueItems()) potions += player.GetItemCount(item) - player.GetEquippedItemCount(item);
    // Four types with five elements each make twenty counts to add up.
    for (auto type : {ScrollType::Skill, ScrollType::Royal, ScrollType::Divine, ScrollType::Combo})
        for (int32_t element = 0; element < 5; element++) scrolls += player.GetScrollCount(type, element);
    parts->PotionsTotal->SetText(potions);
    parts->ScrollsTotal->SetText(scrolls);
    // Equipped runes don't count here, just as equipped potions don't.
    parts->RunesTotal->SetText(std::ranges::count_if(player.Runes(), [](auto& rune) { return !rune->IsEquipped(); }));
    runes->RefreshPlayer();
    // The totals are kept up to date even while the shop is closed, but the crafting page is
    // redrawn only when its window is open.
    if (screens.IsWindowOpen(ScreenType::Tinkerer)) crafting->Refresh();
}

void Workshop::PlayTinkererUnlock() {
    menu->Clips->SetBool("Unlock", true);
    hub.RefreshPlayerStats();
}

void Workshop::Speak(TinkererSpeechType type) {
    // The words are drawn once, before the loop, so that the bubbles all say the same.
    auto words = metagame.GetRandomTinkererSpeech(type);
    for (auto& bubble : parts->SpeechBubbles) {
        bubble->Owner().Search("Text")->GetOrAdd<Text>().SetText(words);
        bubble->Get<Animator>()->SetTrigger("Update");
    }
}

// --- what the player has ---

void Workshop::OpenPotions() {
    parts->PotionsInventory->Show();
    parts->Items->Init({});
}

void Workshop::ClosePotions(bool markViewed) {
    parts->PotionsInventory->Hide();
    // The caller tells whether the player has closed it. When code closes it on opening the shop
    // or a tab, new items must not lose their mark unseen.
    if (markViewed) metagame.InventoryEngine->MarkInventoryViewed();
}

void Workshop::OpenScrolls() {
    parts->ScrollsInventory->Show();
    // The counts are read at each opening, so scrolls made or used since the last time are right.
    for (auto type : {ScrollType::Skill, ScrollType::Royal, ScrollType::Divine, ScrollType::Combo})
        RefreshScrollCounts(parts->ScrollsInventory->Owner(), type);
}

// --- what was made ---

void Workshop::ShowCraftResult(const ItemDataId& item) {
    auto& data = conf.items.At(item);
    // The item's id serves as the name of its picture, and its stars also decide the rarity that
    // is shown.
    ShowResult(data.Name(), item.StringValue(), data.Stars);
}

void Workshop::ShowCraftResult(ScrollType type, Elements element) {
    // The type's number is the index, so a new type needs an entry here, or the lookup would read
    // past the end.
    static constexpr Rarity rarities[] = {Rarity::None, Rarity::Rare, Rarity::Epic, Rarity::Legendary, Rarity::Legendary};        // by type
    auto name = Format(Localized("word.scroll"), Localized(Format("scrolls.{0}", type)));
    // The rarity's number is passed as the stars: type number 1 gives Rare, and ShowResult turns
    // that number back into the same rarity.
    ShowResult(name, Format("Scroll_{0}_{1}", type, element), int32_t(rarities[size_t(type)]));
}

void Workshop::ShowResult(const std::string& name, const std::string& icon, int32_t stars) {
    // The stars are read as a rarity, and its name then serves twice: as the end of the text key
    // and as the name of the glow to light.
    auto rarity = Format("{0}", Rarity(stars));
    world.The<Audio>().Play("UIReward", {.Variation = "TinkerResult"});
    parts->Result->Show();
    parts->ResultName->SetText(name);
    parts->ResultRarity->SetText(Localized(Format("rarity.{0}", rarity)));
    parts->ResultRarityColor->SetColor(stars);
    RefreshStars(*parts->ResultStars, stars, 6);
    parts->ResultIcon->Sprite = icon;
    // The children are matched by name. If none bears the rarity's name, no glow is lit.
    for (auto& glow : parts->Particles->Children()) glow->SetActive(glow->Name == rarity);
    Speak(TinkererSpeechType::Craft);
}

// --- runes ---

void Workshop::CloseTinkererRuneCard() { runes->CloseCard(); }

// The list is taken by value because the routine lives on after the call, and a caller may pass a
// temporary one.
Routine Workshop::ShowTuning(std::vector<RuneId> left) {
    for (auto& rune : left) {
        // A rune may have been kept or lost while an earlier one was on the card, so each is
        // tested when its turn comes.
        if (!tuning->Waits(rune)) continue;
        // The screen is changed only if the shop isn't in front already, so for the second rune
        // the player normally stays where he is.
        if (screens.CurrentWindowScreen() != ScreenType::Tinkerer) {
            Speak(TinkererSpeechType::Open);
            ScreenHandler::Manner atOnce{.Force = true, .Instant = true};
            screens.GoToScreen(ScreenType::Tinkerer, atOnce);
            while (screens.CurrentWindowScreen() != ScreenType::Tinkerer) co_yield Nothing;
            // The tab is opened after the wait, when the shop is really the current window.
            parts->Tabs->OpenTab(0);
        }
        // These runes were made earlier, so the card opens without the sound and clip of a new
        // one.
        tuning->Open(rune, false);
        // The card tells nothing back to this routine, so the rune's state is asked again after
        // each wait. Once the rune is kept, the next one takes its place on the same card.
        while (tuning->Waits(rune)) {
            // Leaving the shop ends the whole round, and the remaining runes are not forced on the
            // player.
            if (!screens.IsWindowOpen(ScreenType::Tinkerer)) co_return;     // all of them lie among the player's runes, too
            co_yield Nothing;
        }
    }
}

}
