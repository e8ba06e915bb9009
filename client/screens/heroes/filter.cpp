/*
 * Runs the common course of a filter panel: a reset or a load ends in OnFilterDataChange, which
 * tells the listeners, saves and redraws, in that order.
 */
#include "client/screens/heroes/filter.h"

#include "client/shell/client_handler.h"
#include "client/ui/tap.h"
#include "platform/ui/button.h"

#include <utility>

namespace Qor::Client {

void Filter::OnEnable() {
    if (ResetButton) OnTap(*ResetButton, [this] { ResetFilter(); }, "");
    Refresh();
    Tell();
}

void Filter::ResetFilter() {
    ResetFilterData();
    OnFilterDataChange();
}

void Filter::LoadFilters() {
    // The first load saves a reset before it reads, so older choices are overwritten; later loads
    // find what was saved since.
    if (!std::exchange(filterInitialized, true)) ResetFilter();
    LoadFilterData();
    OnFilterDataChange();
}

void Filter::OnFilterDataChange() {
    Tell();
    SaveFilters();
    Refresh();
}

void Filter::Refresh() {
    if (ActiveAndEnabled()) RefreshInternal();                              // else when the panel is opened
}

void Filter::Tell() {
    onChange();
    onChangeFilter(*this);
}

Client::MetaClient& Filter::Meta() const { return *ClientHandler::Of(World())->MetaClient; }

}
