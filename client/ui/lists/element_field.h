#pragma once

#include "platform/scene/component.h"
#include "platform/scene/object.h"

#include <vector>

namespace Qor::Client {

// On an element of a field, or on the part of it that grows and shrinks with it.
class FieldElement : public Platform::Component {
public:
    float OriginalWidth = 200, OriginalHeight = 200;                        // of the element as it was drawn
    int32_t Size() const { return size; }                                   // of the units that span a field
    void SetSize(int32_t value) { size = std::max(value, 1); }
private:
    int32_t size = 30;
};

// A row of figures, in the middle of its object: wide ones stand side by side as long as there is room, then they close up.
class ElementField : public Platform::Component {
public:
    float MaxWidth = 600;
    float MinDistBetweenElements = 90, MinDistFromEdge = 65;                // of their middles

    void Init(float maxWidth);                                              // empties it
    void AddElement(Platform::Object& element);
    void RemoveElement(Platform::Object& element);
    void Reposition(float sizeFactor);
    int32_t Size() const { return size; }                                   // units that span the field
    void SetSize(int32_t value);
private:
    struct Entry {
        Platform::Ref<Platform::Object> Object;
        Platform::Ref<FieldElement> Element;
    };
    int32_t size = 100;
    std::vector<Entry> entries;
};

}
