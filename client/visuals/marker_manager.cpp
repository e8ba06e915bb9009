/*
 * Keeps named counting functions and shows their results on markers. A marker uses its own
 * function if it has one, else it asks the manager by kind, and it counts again when enabled or
 * told to refresh.
 */
#include "client/visuals/marker_manager.h"

#include "client/shell/client_handler.h"
#include "platform/content/animator.h"
#include "platform/ui/text.h"

namespace Qor::Client {

void MarkerManager::Add(std::string kind, std::function<int32_t()> count, bool isDear) { kinds.Set(kind, {std::move(count), isDear}); }

int32_t MarkerManager::Count(const std::string& kind) const {
    auto* known = kinds.Find(kind);
    return known ? known->Count() : 0;
}

void MarkerManager::RefreshAllMarkers(const std::string& id) {
    for (auto& marker : hub.UI.AllInChildren<Marker>()) {
        auto* kind = kinds.Find(marker->CountedKind());
        // An empty id refreshes all but the dear kinds, including markers of no known kind. A
        // given id reaches each marker that lists it, dear or not.
        if (id.empty() ? !kind || !kind->IsDear : std::ranges::find(marker->Id, id) != marker->Id.end()) marker->Refresh();
    }
}

const std::string& Marker::CountedKind() const {
    return !Kind.empty() || Id.empty() ? Kind : Id.front();
}

void Marker::SetCount(std::function<int32_t()> newCount) {
    count = std::move(newCount);
    Refresh();
}

void Marker::OnEnable() {
    Refresh();
    auto* hub = ClientHandler::Of(World());
    // The others get Refresh and not OnEnable, so this cannot call itself again.
    if (RefreshAll && hub && !Id.empty()) hub->MarkerManager->RefreshAllMarkers(Id.front());
}

void Marker::Refresh() {
    auto* hub = ClientHandler::Of(World());
    // Without a MetaClient nothing is counted and the marker stays as it was.
    if (!hub || !hub->MetaClient) return;
    int32_t found = count ? count() : hub->MarkerManager->Count(CountedKind());
    if (MarkerObject) MarkerObject->SetActive(found > 0);
    if (MarkerText) MarkerText->SetText(found);
    // The animator's switch can follow another kind than the number shown; without a BooleanKind
    // it follows the same count.
    if (Animator && !BooleanKey.empty()) Animator->SetBool(BooleanKey, (BooleanKind.empty() ? found : hub->MarkerManager->Count(BooleanKind)) > 0);
}

}
