/*
 * Lets the player pull a hero's card out of a snapping list and drop it on a target. The drag
 * scrolls the list until the finger leaves its rectangle; from then on a copy of the card follows
 * the finger. At the end the copy goes to the DragTarget under it, which keeps it or despawns it,
 * or is despawned at once where there is none.
 */
#include "client/ui/lists/dragable_list.h"

#include "client/shell/client_handler.h"
#include "client/shell/scene_tools.h"
#include "client/visuals/hero_handler.h"
#include "client/visuals/hero_layout_callbacks.h"
#include "core/log.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/player/hero.h"

namespace Qor::Client {

using namespace Platform;

static void GiveBack(Object& card) { DespawnAll(std::array{Ref<Object>(card)}); }

void DragableList::Update() {
    SnapList::Update();
    if (DragPanel) DragPanel->SetActive(CanDrag && IsPressed());
}

void DragableList::OnDisable() {
    // A drag cut off by hiding the list gets no other end, so its copy is given back here.
    Drop({});
    if (DragPanel) DragPanel->SetActive(false);
    SnapList::OnDisable();
}

void DragableList::OnPotentialDrag(PointerEvent& event) {
    SnapList::OnPotentialDrag(event);
    for (auto& hit : World().The<Input>().HitsAt(event.Position))
        for (auto& item : GetItems())
            if (hit->IsBelow(*item)) {
                candidate = item;
                return;
            }
}

void DragableList::OnDrag(PointerEvent& event) {
    // If PullOut finds no hero, copy stays empty: the list scrolls on and the next drag event
    // tries again.
    if (CanDrag && DragPanel && !copy && !Owner().Rect().Contains(event.In(Owner()))) PullOut();
    if (copy) copy->SetPosition({event.Position.X, event.Position.Y, copy->Position().Z});
    else SnapList::OnDrag(event);
}

void DragableList::PullOut() {
    if (!candidate) candidate = NearestItem();
    auto element = candidate ? candidate->InChildren<HeroElement>() : nullptr;
    auto* hub = ClientHandler::Of(World());
    auto* hero = element && hub ? hub->Game.Metagame().HeroEngine->TryGetHero(element->HeroId()) : nullptr;
    if (!hero) return;
    auto look = std::make_shared<HeroLayoutCallbacks_hero>(hub->Game.Metagame());
    look->IsPartyLeader = look->IsPartySizeActive = [](auto&) { return false; };
    auto card = hub->HeroHandler->InstantiateMenuHeroLayoutSmall();
    card->ResetHeroLayoutSmall(element->HeroId(), hero->HeroDataId, true, look);
    card->HeroElement->InitElement(element->Id, HeroElementFunctions::Collection);
    copy = card->Owner();
    copy->SetParent(*DragPanel);
    CenterToItem(*candidate);                                               // the list itself stands still now
}

void DragableList::OnEndDrag(PointerEvent& event) {
    SnapList::OnEndDrag(event);
    if (copy) Drop(TryGetObjectAtPosition<DragTarget>(World(), event));
}

void DragableList::Drop(Ref<DragTarget> target) {
    // From here on the copy belongs to the target or is gone, and a second Drop finds nothing to
    // give away.
    auto card = std::exchange(copy, {});
    if (!target) candidate = {};
    if (card) target ? target->AddItem(*card) : GiveBack(*card);
}

// --- where they go ------------------------------------------------------------------------------------------------------

void DragTarget::AddItem(Object& item) {
    // Read once, because a handler of OnAddItem may change CanAdd while the result must still fit
    // what was done with this item.
    bool isTaken = CanAdd;
    if (isTaken) {
        item.SetParent(Area());
        item.SetLocalPosition({});
        items.push_back(item);
        RefreshSpacing();
        OnAddItem(item);
    }
    OnAddItemResult(item, isTaken);
    // Comes last, so that the handlers of the result still see the refused item.
    if (!isTaken) GiveBack(item);
}

void DragTarget::RemoveItem(size_t index) {
    ClientLog.Debug("REMOVE LAST ITEM: {0}", int64_t(index));
    // The index must be in range, or at throws; an item that isn't held leads to the same end.
    auto card = items.at(index);
    items.erase(items.begin() + int64_t(index));
    if (card) GiveBack(*card);
    RefreshSpacing();
}

void DragTarget::RemoveItem(const Object& item) { RemoveItem(size_t(std::ranges::find(items, &item, &Ref<Object>::Get) - items.begin())); }

void DragTarget::Clear() {
    DespawnAll(std::exchange(items, {}));
    RefreshSpacing();
}

void DragTarget::RefreshSpacing() {
    // The spacing grows with the number of items: with Spacing at -10, one item gives 0 and four
    // give -30.
    if (auto row = Get<Container>(); row && row->Kind == ContainerKind::Row) row->SetSpacing({Spacing * (float(items.size()) - 1), 0});
}

void DragTarget::OnPointerClick(PointerEvent&) {
    // Items despawned elsewhere leave empty references, which would otherwise be taken for the
    // last item.
    std::erase_if(items, [](auto& item) { return !item; });
    if (items.empty()) return OnRemoveItemResult({}, false);
    auto last = items.back();
    bool isAsked = !OnRemoveItem.Empty() || !OnRemoveItemResult.Empty();
    OnRemoveItem(*last);
    OnRemoveItemResult(last, true);
    // With a handler on either event, the removal is left to it.
    if (!isAsked) RemoveLastItem();
}

}
