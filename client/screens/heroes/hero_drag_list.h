#pragma once

#include "client/ui/lists/dragable_list.h"

namespace Qor::Client {

// Rows of heroes: first those of the party, then the others by rarity. Free places and the offer of more room stand at the end.
void SortPartyFirst(UScrollList& list);

class HeroDragList : public DragableList {
public:
    void SortInternal() override { SortPartyFirst(*this); }
};
class HeroScrollList : public SnapList {
public:
    void SortInternal() override { SortPartyFirst(*this); }
};

}
