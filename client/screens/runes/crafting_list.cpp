/*
 * Fills the workshop's lists with what can be crafted. Init finds the hub and refreshes; Populate
 * lets the derived class turn each recipe that the rules allow into a CraftingItem, and Show
 * writes such an item into a row. The row's button runs the item's Craft, which asks the rules,
 * shows a result on success and ends in Finish, where list and player stats are drawn anew.
 * Everything but the construction needs the hub, so Init has to come first.
 */
#include "client/screens/runes/crafting_list.h"

#include "client/screens/meta_client.h"
#include "client/screens/runes/workshop.h"
#include "client/shell/client_handler.h"
#include "client/ui/tap.h"
#include "client/visuals/colors.h"
#include "client/visuals/texts.h"
#include "engine/config/config.h"
#include "engine/config/rune_data.h"
#include "engine/foundation/unit_flags.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/player/player.h"
#include "engine/rules/chests/inventory_engine.h"
#include "platform/ui/button.h"
#include "platform/ui/graphic.h"
#include "platform/ui/text.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

struct CraftingRow : ViewOf<CraftingRow> {
    static inline const Strings Of{"Menu/ItemCraftingLayout"};
    Link<Text> Name{*this, "Name"}, Description{*this, "Description"}, CraftingCost{*this, "CraftingCost"};
    Link<Image> Icon{*this, "Icon"};
    Links<Object> Materials{*this, "Materials/Material*"};
    Link<Button> CraftButton{*this, "CraftButton"};
};

// CraftingList itself is missing here because it is abstract: AddRecipes has no body there.
void CraftingList::RegisterTypes(Types& types) {
    types.Add<PotionCraftingList>("PotionCraftingList");
    types.Add<ScrollCraftingList>("ScrollCraftingList");
}

CraftingList::CraftingList()
    : rows(std::make_unique<TemplateRows<CraftingItem, CraftingRow>>(*this, [this](auto& item, auto& row, int32_t) { Show(item, row); })) {
    rows->Subject = [](auto& item) { return item.Name; };
}
// Defined here, where CraftingRow is complete; the header merely declares it, and destroying the
// rows needs the whole type.
CraftingList::~CraftingList() = default;

void CraftingList::Init() {
    // Set before the refresh, since Populate adds nothing without it.
    hub = ClientHandler::Of(World());
    ScrollRect().ResetPosition();
    Refresh();
}

bool CraftingList::Populate() {
    // The list may be asked to fill itself before Init has run; AddRecipes would then go through a
    // null hub.
    if (!hub) return false;
    AddRecipes();
    return true;
}

void CraftingList::Add(CraftingItem item, int64_t sortPriority) { AddItem(*rows, std::move(item), sortPriority); }

// Runs after a failed craft too, so the row shows the counts and the gold as they now stand.
void CraftingList::Finish() {
    Refresh();
    hub->RefreshPlayerStats();
}

void CraftingList::Show(const CraftingItem& item, CraftingRow& row) const {
    row.Name->SetText(item.Name);
    row.Description->SetText(item.Description);
    row.CraftingCost->SetText(PriceText(item.Cost, hub->Game.Player().Gold()));
    row.Icon->Sprite = item.Icon;
    // Goes over the slots of the row, not over the materials: with three slots and two materials
    // the third is switched off, and materials beyond the last slot are not shown.
    for (size_t i = 0; i < row.Materials.size(); i++) {
        auto& slot = row.Materials[i];
        slot.SetActive(i < item.Materials.size());
        if (i >= item.Materials.size()) continue;
        auto& material = item.Materials[i];
        auto& amount = slot.Search("Amount")->GetOrAdd<Text>();
        // Owned before needed: "2/3" means one is missing, and AmountColor then gets false.
        amount.SetText(Format("{0}/{1}", material.Count, material.RequiredCount));
        amount.Color = AmountColor(material.Count >= material.RequiredCount);
        slot.Search("Icon")->GetOrAdd<Image>().Sprite = material.Icon;
    }
    // The button isn't blocked when gold or material is short; the Try call inside Craft decides.
    OnTap(*row.CraftButton, item.Craft, "");
}

// --- potions ---

void PotionCraftingList::AddRecipes() {
    auto& rules = *hub->Game.Metagame().InventoryEngine;
    auto& player = hub->Game.Player();
    for (auto& id : rules.AllItems()) {
        if (!rules.CanCraftItem(id)) continue;
        auto& data = hub->Game.Configs().items.At(id);
        CraftingItem item{.Name = data.Name(), .Description = data.Description(), .Icon = id.StringValue(),
                          .Count = player.GetItemCount(id), .Cost = data.CraftingCost};
        // Materials and counts are two lists that belong together by position. The shorter one
        // sets the end, so three materials with two counts give two entries instead of a read past
        // the end.
        for (size_t i = 0; i < std::min(data.MaterialRequirements.size(), data.MaterialCounts.size()); i++) {
            auto& material = data.MaterialRequirements[i];                  // it may have no record of its own
            item.Materials.push_back({.Icon = material.StringValue(), .Count = player.GetItemCount(material),
                                      .RequiredCount = data.MaterialCounts[i]});
        }
        // The id is copied into the call, which runs long after this loop is over.
        item.Craft = [this, id] {
            if (hub->Game.Metagame().InventoryEngine->TryCraftItem(id)) hub->MetaClient->Workshop->ShowCraftResult(id);
            Finish();
        };
        Add(std::move(item));
    }
}

// --- scrolls ---

CraftingItem ScrollCraftingList::Describe(ScrollType type, Elements element) const {
    auto& texts = hub->Game.Metagame();
    auto name = texts.GetLocalization(Format("element.{0}", element));
    // Two fillings in a row: the scroll's type goes into the key, then the element's name into the
    // text found under that key.
    auto text = [&](std::string_view key) { return Format(texts.GetLocalization(Format(key, type)), name); };
    // Serves for the scroll to be made as well as for its materials, so Cost, RequiredCount and
    // Craft keep their defaults until the caller sets them.
    return {.Name = text("tinkerer.scrolls.{0}.name"),
            .Description = text("tinkerer.scrolls.{0}.description"),
            .Icon = Format("Scroll_{0}_{1}", type, element),
            .Count = hub->Game.Player().GetScrollCount(type, element)};
}

void ScrollCraftingList::AddRecipes() {
    auto& rules = *hub->Game.Metagame().InventoryEngine;
    for (auto type : {ScrollType::Skill, ScrollType::Royal, ScrollType::Divine, ScrollType::Combo}) {
        if (!rules.CanCraftScroll(type)) continue;
        auto& data = hub->Game.Configs().scrolls.At(type);
        // One row per element, with cost and materials from the single record of the scroll type.
        for (auto element : MainElements) {
            auto item = Describe(type, element);
            item.Cost = data.CraftingCost;
            for (size_t i = 0; i < std::min(data.MaterialRequirements.size(), data.MaterialCounts.size()); i++) {
                // A scroll is made of other types of scroll of its own element, which is why the
                // material is described with the same element.
                item.Materials.push_back(Describe(data.MaterialRequirements[i], element));
                // Describe left this at 0, and the row would otherwise ask for none.
                item.Materials.back().RequiredCount = data.MaterialCounts[i];
            }
            item.Craft = [this, type, element] {
                if (hub->Game.Metagame().InventoryEngine->TryCraftScroll(type, element))
                    hub->MetaClient->Workshop->ShowCraftResult(type, element);
                Finish();
            };
            Add(std::move(item));
        }
    }
}

}
