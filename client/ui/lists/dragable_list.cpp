#include "client/ui/lists/dragable_list.h"

#include "client/shell/client_handler.h"
#include "client/shell/scene_tools.h"
#include "client/visuals/hero_handler.h"
#include "client/visuals/hero_layout_callbacks.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/player/hero.h"

namespace Qor::Client {

using namespace Platform;

static void GiveBack(Object& card) { DespawnAll(std::array{Ref<Object>(card)}); }

void DragableList::Start() {
    SnapList::Start();
    if (DragPanel) DragPanel->SetActive(false);
}

void DragableList::OnDisable() {
    Drop({});
    SnapList::OnDisable();
}

void DragableList::OnPotentialDrag(PointerEvent& event) {
    SnapList::OnPotentialDrag(event);
    candidate = NearestItem();
    for (auto& hit : World().The<Input>().HitsAt(event.Position))
        for (auto& item : GetItems())
            if (hit->IsBelow(*item)) {
                candidate = item;
                return;
            }
}

void DragableList::OnDrag(PointerEvent& event) {
    if (CanDrag && DragPanel && !copy && !Owner().Rect().Contains(event.In(Owner()))) PullOut();
    if (copy) copy->SetPosition({event.Position.X, event.Position.Y, copy->Position().Z});
    else SnapList::OnDrag(event);
}

void DragableList::PullOut() {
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
    DragPanel->SetActive(true);
    CenterToItem(*candidate);                                               // the list itself stands still now
}

void DragableList::OnEndDrag(PointerEvent& event) {
    SnapList::OnEndDrag(event);
    if (copy) Drop(TryGetObjectAtPosition<DragTarget>(World(), event));
}

void DragableList::Drop(Ref<DragTarget> target) {
    if (auto card = std::exchange(copy, {})) target ? target->AddItem(*card) : GiveBack(*card);
    if (DragPanel) DragPanel->SetActive(false);
}

// --- where they go ------------------------------------------------------------------------------------------------------

void DragTarget::AddItem(Object& item) {
    bool isTaken = CanAdd;
    if (isTaken) {
        item.SetParent(PositionArea ? *PositionArea : Owner());
        items.push_back(item);
        OnAddItem(item);
    }
    OnAddItemResult(item, isTaken);
    if (!isTaken) GiveBack(item);
}

void DragTarget::RemoveItem(Object& item) {
    if (std::erase(items, Ref<Object>(item)) > 0) GiveBack(item);
}

void DragTarget::Clear() { DespawnAll(std::exchange(items, {})); }

void DragTarget::OnPointerClick(PointerEvent&) {
    std::erase_if(items, [](auto& item) { return !item; });
    if (items.empty()) return;
    if (OnRemoveItem.Empty()) RemoveItem(*items.back());
    else OnRemoveItem(*items.back());
}

}
