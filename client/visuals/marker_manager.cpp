#include "client/visuals/marker_manager.h"

#include "client/shell/client_handler.h"
#include "platform/content/animator.h"
#include "platform/ui/text.h"

namespace Qor::Client {

void MarkerManager::Add(std::string kind, std::function<int32_t()> count) { counts.Set(kind, std::move(count)); }

int32_t MarkerManager::Count(const std::string& kind) const {
    auto* count = counts.Find(kind);
    return count ? (*count)() : 0;
}

void MarkerManager::RefreshAllMarkers(const std::string& id) {
    for (auto& marker : hub.UI.AllInChildren<Marker>())
        if (id.empty() || marker->Id == id) marker->Refresh();
}

void Marker::SetCount(std::function<int32_t()> newCount) {
    count = std::move(newCount);
    Refresh();
}

void Marker::Refresh() {
    auto* hub = ClientHandler::Of(World());
    if (!hub || !hub->MetaClient) return;
    int32_t found = count ? count() : hub->MarkerManager->Count(Kind.empty() ? Id : Kind);
    if (MarkerObject) MarkerObject->SetActive(found > 0);
    if (MarkerText) MarkerText->SetText(Format("{0}", found));
    if (Animator && !BooleanKey.empty()) Animator->SetBool(BooleanKey, found > 0);
}

}
