#include "client/screens/chests/chest_opening.h"

#include "client/screens/menu/chest_slots.h"
#include "client/screens/menu/navigation.h"
#include "client/screens/meta_client.h"
#include "client/screens/options/tutorial_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/scene_tools.h"
#include "client/shell/ui_screen.h"
#include "client/ui/tap.h"
#include "client/visuals/hero_handler.h"
#include "engine/config/chest_data.h"
#include "engine/config/hero_data.h"
#include "engine/config/reward_data.h"
#include "engine/config/rune_data.h"
#include "engine/player/chest.h"
#include "engine/player/hero.h"
#include "engine/player/player.h"
#include "engine/player/rune.h"
#include "engine/rules/chests/inventory_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "platform/audio/audio.h"
#include "platform/content/animator.h"
#include "platform/content/content.h"
#include "platform/scene/view.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

struct ChestOpening::Parts : View {
    static inline const Strings Of{"Screens/ChestOpening"};
    Link<Button> Background{*this, "Background"}, Claim{*this, "ClaimButton"}, Sell{*this, "SellButton"};
    Link<Animator> Content{*this, "Content"};
    Link<Image> ChestIcon{*this, "ChestIcon"}, Icon{*this, "Prefab/Icon"}, SummaryChest{*this, "Summary/Chest"};
    Link<Object> ContentPart{*this, "Content"}, Item{*this, "Item"}, ItemGlow{*this, "ItemGlow"}, Rarity{*this, "CardBack"}, Left{*this, "ItemsLeftPanel"},
        Summary{*this, "Summary"}, Items{*this, "Summary/Items"};
    Link<Text> Name{*this, "ItemName"}, Count{*this, "Prefab/Count"}, ItemsLeft{*this, "ItemsLeft"};
};

void ChestOpening::RegisterTypes(Types& types) { types.AddView<Parts>(); }
ChestOpening::ChestOpening(MetaClient& meta) : ClientBase(meta, ScreenType::ChestOpening), parts(Bound<Parts>()) {
    OnTap(*parts->Background, [this] { Next(); }, "");
    OnBack(*parts->Claim, 100, [this] { Close(); });
    parts->Sell->Owner().SetActive(false);
}
ChestOpening::~ChestOpening() = default;

bool ChestOpening::Begin() { return !std::exchange(opening, true); }

void ChestOpening::OpenChest(const ChestId& chest, ScreenType backScreen, int32_t tabIndex) {
    metagame.InventoryEngine->OpenTimerChest(chest, backScreen, tabIndex, [this] {
        Cancel();
        hub.RefreshPlayerStats();
        meta.ChestSlots->ForceRefreshTimerChests();
    });
}

void ChestOpening::PostChestOpenTutorials(const ChestId& id) {
    auto& slide = metagame.InventoryEngine->GetChest(id).ChestData.PostOpenTutorialId;
    if (!slide.IsEmpty()) meta.TutorialClient->OpenMainMenuSlide(slide);
}

// --- the finds ---

std::vector<ChestOpening::Find> ChestOpening::FindsOf(const Chest& chest) const {
    std::vector<Find> found;
    auto add = [&](std::string sprite, const char* name, int32_t count, const char* rarity = "Common") {
        if (count > 0) found.push_back({std::move(sprite), Localized(name), count, rarity});
    };
    add("Gold", "word.gold", chest.Gold);
    add("Honor", "word.honor", chest.Honor);
    add("GoldMedal", "word.pvppoints", chest.PvPPoints);
    add("Ticket", "word.loottickets", chest.LootTickets, "Uncommon");
    for (auto& item : chest.Items) found.push_back({item.StringValue(), conf.items.Contains(item) ? conf.items.At(item).Name() : "", 1, "Common"});
    for (auto& [type, element] : chest.Scrolls) found.push_back({Format("{0}Scroll", element), Localized("word.scroll"), 1, "Uncommon"});
    for (auto& [type, count] : chest.RuneShards) add("WaterShard", "word.runeshards", count, "Uncommon");
    for (auto& [essence, count] : chest.Essences) add(Format("{0}Essence", essence), "word.essence", count, "Rare");
    for (auto& rune : chest.Runes) found.push_back({Format("{0}Rune", rune->Rarity), Localized("word.rune"), 1, Format("{0}", rune->Rarity)});
    for (auto& piece : chest.HeroPieces)
        found.push_back({piece->HeroDataId.IsEmpty() ? "Piece" : Format("{0}_Portrait", PortraitOf(metagame, piece->HeroDataId)), Localized("word.heropieces"), piece->Count, "Rare"});
    add("HonorSummon", "word.honorsummons", chest.HonorSummons, "Rare");
    add("RareSummon", "word.raresummons", chest.RareSummons, "Epic");
    add("Gems", "word.gems", chest.Gems, "Epic");
    for (auto& id : chest.Heroes)
        if (auto* hero = metagame.HeroEngine->TryGetHero(id))
            found.push_back({Format("{0}_Portrait", PortraitOf(metagame, hero->HeroDataId)), hero->HeroData().Name(), 1, Format("{0}", hero->Rarity())});
    return found;
}

void ChestOpening::Show(const ChestId& id, ScreenType backScreen, int32_t tabIndex) {
    auto& chest = metagame.InventoryEngine->GetChest(id);
    finds = FindsOf(chest);
    seen = 0;
    back = backScreen;
    backTab = tabIndex;
    auto icon = metagame.InventoryEngine->GetChestIconId(id);
    parts->ChestIcon->Sprite = icon;
    parts->SummaryChest->Sprite = icon;
    parts->ContentPart->SetActive(true);
    parts->Summary->SetActive(false);
    parts->Item->SetActive(false);
    parts->ItemGlow->SetActive(false);
    parts->Left->SetActive(true);
    parts->ItemsLeft->SetText(Format("{0}", finds.size()));
    shownAt = world.Time.Now;
    screens.GoToScreen(ScreenType::ChestOpening, {.Force = true});
    parts->Content->SetTrigger("Open");
    world.The<Audio>().Play("ChestOpen");
}

void ChestOpening::Next() {
    constexpr double readable = 0.25;                                       // seconds: a double tap hides nothing
    if (parts->Summary->ActiveSelf() || world.Time.Now - shownAt < readable) return;
    shownAt = world.Time.Now;
    if (seen >= finds.size()) return ShowSummary();
    auto& find = finds[seen++];
    parts->Item->SetActive(false);
    parts->Item->SetActive(true);                                           // its clip begins anew
    parts->ItemGlow->SetActive(true);
    parts->Icon->Sprite = find.Sprite;
    parts->Name->SetText(find.Name);
    parts->Count->SetText(find.Count > 1 ? Format("{0}", find.Count) : "");
    for (auto& child : parts->Rarity->Children()) child->SetActive(child->Name == find.Rarity);
    parts->ItemsLeft->SetText(Format("{0}", finds.size() - seen));
    parts->Content->SetTrigger("Success");
    world.The<Audio>().Play("ChestItem");
}

void ChestOpening::ShowSummary() {
    parts->ContentPart->SetActive(false);
    parts->Summary->SetActive(true);
    DespawnChildren(*parts->Items);
    for (auto& find : finds) {
        auto& slot = world.The<Content>().Make("Menu/RewardSlot", *parts->Items);
        slot.Search("Icon")->GetOrAdd<Image>().Sprite = find.Sprite;
        slot.Search("Amount")->GetOrAdd<Text>().SetText(find.Count > 1 ? Format("{0}", find.Count) : "");
    }
}

void ChestOpening::Close() {
    if (!parts->Summary->ActiveSelf()) return Next();
    Cancel();
    screens.DisableWindows();
    hub.RefreshPlayerStats();
    meta.ChestSlots->ForceRefreshTimerChests();
    if (screens.CurrentScreen() == back) return;
    if (back == ScreenType::MainMenuNavigation) meta.Navigation->OpenTab(backTab);
    screens.GoToScreen(back);
}

}
