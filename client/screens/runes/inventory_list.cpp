/*
 * Fills a scrolling list with the items that the player holds, one row for an item id, in a large
 * layout with texts or a small one. Awake hands the list three callbacks that make, fill and
 * destroy a row. Init stores what to do on a tap and which items to mark, and until it has run
 * Populate refuses to add anything. Populate then picks the ids, and Fill draws one row from the
 * player's counts and the item's config.
 */
#include "client/screens/runes/inventory_list.h"

#include "client/shell/client_handler.h"
#include "client/ui/tap.h"
#include "engine/config/config.h"
#include "engine/config/rune_data.h"
#include "engine/game/game.h"
#include "engine/player/player.h"
#include "platform/content/content.h"
#include "platform/scene/view.h"
#include "platform/ui/button.h"
#include "platform/ui/text.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

// The parts that both layouts have. Fill binds it to a row of either kind and tests Heal, which
// may be absent.
struct InventoryList::SmallRow : ViewOf<InventoryList::SmallRow> {
    static inline const Strings Of{"Menu/InventoryItem", "Menu/InventorySmallItem"};
    Link<Image> Icon{*this, "Icon"};
    Link<Text> Count{*this, "Count"}, Heal{*this, "Heal", Optional};
    Link<Object> SelectedOverlay{*this, "SelectedOverlay"};
    Link<Button> Touch{*this, ""};
};

struct InventoryList::LargeRow : ViewOf<InventoryList::LargeRow> {
    static inline const Strings Of{"Menu/InventoryItem"};
    Link<Text> Name{*this, "Name"}, Description{*this, "Description"};
    Link<Object> IsNew{*this, "IsNew"};
};

void InventoryList::RegisterTypes(Types& types) {
    types.Add<InventoryList>("InventoryList")
        .Field("ShowEquipped", &InventoryList::ShowEquipped)
        .Field("LargeLayout", &InventoryList::LargeLayout)
        .Field("EmptyComponent", &InventoryList::EmptyComponent);
}

void InventoryList::Awake() {
    DynamicScrollList::Awake();
    // The layout is chosen when a row is made, and Fill reads LargeLayout again to decide whether
    // to bind LargeRow. The two must agree, so set it before the first row is made.
    rows.Instantiate = [this] {
        return Ref<Object>(World().The<Platform::Content>().Make(SmallRow::Of[LargeLayout ? 0 : 1], World().Workshop));
    };
    rows.Configure = [this](Object& row, const ItemDataId& id, int32_t) { Fill(row, id); };
    rows.Destroy = [](Object& row) { row.Destroy(); };
}

void InventoryList::Init(std::function<void(const ItemDataId&)> newOnPick, std::function<bool(const ItemDataId&)> newIsMarked) {
    // std::exchange returns the old flag, so the callbacks are stored on the first call and later
    // arguments are dropped. The flag is already true when Refresh runs.
    if (!std::exchange(isReady, true)) {
        onPick = std::move(newOnPick);
        isMarked = std::move(newIsMarked);
    }
    Refresh();
}

bool InventoryList::Populate() {
    if (!isReady) return false;
    auto& game = ClientHandler::Of(World())->Game;
    for (auto& id : game.Player().UniqueItems()) {
        auto* item = game.Configs().items.Find(id);
        // Ids without a config entry are skipped, so Fill can use At. The count includes equipped
        // copies: with 3 held and 3 equipped the row stays, and shows 0.
        if (item && game.Player().GetItemCount(id) > 0) AddItem(rows, id, int64_t(item->Stars) + item->MazeReviveHeal);
    }
    return true;
}

void InventoryList::Fill(Object& object, const ItemDataId& id) {
    auto& game = ClientHandler::Of(World())->Game;
    int32_t equipped = game.Player().GetEquippedItemCount(id);
    SmallRow row;
    row.Bind(object);
    row.Icon->Sprite = id.StringValue();
    row.Count->SetText(game.Player().GetItemCount(id) - equipped);
    // An empty std::function throws when called, hence the test of isMarked before its use.
    row.SelectedOverlay->SetActive((ShowEquipped && equipped > 0) || (isMarked && isMarked(id)));
    // Cleared first, or a row that is filled again would keep its old handler and one tap would
    // pick twice. The new handler copies the id, because the reference may be gone by the time of
    // the tap.
    row.Touch->OnClick.Clear();
    if (onPick) OnTap(*row.Touch, [this, id] { onPick(id); });
    auto& item = game.Configs().items.At(id);
    if (row.Heal) row.Heal->SetText(item.MazeReviveHeal);
    if (!LargeLayout) return;
    LargeRow texts;
    texts.Bind(object);
    texts.Name->SetText(item.Name());
    texts.Description->SetText(item.Description());
    texts.IsNew->SetActive(!game.Player().IsItemViewed(id));
}

}
