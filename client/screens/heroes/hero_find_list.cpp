/*
 * Feeds a scroll list with the places found for a hero. Init stores results and callback before it
 * refreshes, since Populate and the rows read both; an item holds just an index into the results.
 */
#include "client/screens/heroes/hero_find_list.h"

#include "platform/content/content.h"

namespace Qor::Client {

HeroFindList::HeroFindList() {
    rows.Instantiate = [this] { return Ref<Object>(World().The<Platform::Content>().Make("FindHeroListItem", World().Workshop)); };
    rows.Configure = [this](Object& row, size_t place, int32_t) { configure(row, results[place]); };
    rows.Destroy = [](Object& row) { row.Destroy(); };
}

void HeroFindList::Init(std::vector<ClientHeroSearchResult> newResults, Configure configureItem) {
    results = std::move(newResults);
    configure = std::move(configureItem);
    ScrollRect().ResetPosition();                                           // the nearest place is seen first
    Refresh();
}

bool HeroFindList::Populate() {
    for (size_t i = 0; i < results.size(); i++) AddItem(rows, i);
    // Before Init has given a callback, this is false.
    return bool(configure);
}

}
