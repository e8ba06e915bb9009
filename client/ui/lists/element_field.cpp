/*
 * Scales figures to their share of a field's width and sets them side by side in a centred row. An
 * entry pairs an object with the FieldElement found in it, if there is one. Adding or removing an
 * object leaves the others where they are until Reposition runs, which SetSize calls with factor
 * 1. Reposition drops dead entries, sizes the rest and then spaces the active ones by their new
 * widths, so sizing has to come first.
 */
#include "client/ui/lists/element_field.h"

#include "platform/scene/pools.h"

#include <algorithm>
#include <cmath>

namespace Qor::Client {

using namespace Platform;

void ElementField::Init(float maxWidth) {
    MaxWidth = maxWidth;
    // The list is emptied before the objects go, so nothing that runs meanwhile finds them in it.
    for (auto& [object, element] : std::exchange(entries, {})) {
        if (!object) continue;
        if (auto pooled = object->Get<PooledInstance>()) pooled->Despawn();
        else object->Destroy();
    }
}

void ElementField::AddElement(Object& element) {
    element.SetParent(Owner());
    element.SetAnchors({0.5f, 0}, {0.5f, 0});
    element.SetAnchoredPosition({});
    entries.push_back({element, element.InChildren<FieldElement>(true)});
}

void ElementField::RemoveElement(Object& element) {
    std::erase_if(entries, [&](const Entry& entry) { return entry.Object == &element; });
}

void ElementField::SetSize(int32_t value) {
    size = value;
    Reposition(1);
}

void ElementField::Reposition(float sizeFactor) {
    std::erase_if(entries, [](const Entry& entry) { return !entry.Object; });
    std::vector<Object*> row;
    for (auto& [object, element] : entries)
        if (object->ActiveSelf()) row.push_back(&*object);
    if (row.empty()) return;

    for (auto& [object, element] : entries) {
        if (!element) continue;
        // With 100 units across 600, an element of 30 becomes 180 wide; drawn 200 wide, it is
        // scaled by 0.9. Inactive ones are sized, too.
        float width = std::nearbyint(float(element->Size()) * (MaxWidth / float(size) * sizeFactor));
        float scale = width / element->OriginalWidth;
        object->SetSize({width, scale * element->OriginalHeight});
        element->Owner().SetLocalScale({scale, scale, scale});
    }

    auto width = [&](size_t i) { return row[i]->Size().X; };
    auto edge = [&](size_t i) { return std::max(0.0f, width(i) / 2 - MinDistFromEdge); };
    auto gap = [&](size_t i) { return std::max(0.0f, (width(i) + width(i + 1)) / 2 - MinDistBetweenElements); };
    size_t last = row.size() - 1;
    float sum = width(last), gaps = 0;
    for (size_t i = 0; i < last; i++) sum += width(i), gaps += gap(i);

    float free = 0, squeeze = 1;                                            // between two; what is left of all above the least distances
    if (sum <= MaxWidth) free = (MaxWidth - sum) / float(row.size() + 1);
    else if (float above = edge(0) + edge(last) + gaps; above > 0)
        squeeze = std::max(0.0f, (MaxWidth - float(last) * MinDistBetweenElements - 2 * MinDistFromEdge) / above);

    float span = 2 * MinDistFromEdge + squeeze * (edge(0) + edge(last) + gaps) + float(last) * (MinDistBetweenElements + free);
    // The middle of the first one; in that example span is 600 and x begins at -217.5, then grows
    // by 145 to 217.5.
    float x = MinDistFromEdge - span / 2 + squeeze * edge(0);
    for (size_t i = 0; i <= last; i++) {
        row[i]->SetAnchoredPosition({x, row[i]->AnchoredPosition().Y});
        if (i < last) x += MinDistBetweenElements + free + squeeze * gap(i);
    }
}

}
