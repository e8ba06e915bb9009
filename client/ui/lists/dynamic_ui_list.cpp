/*
 * Shows a long list with rows only for the elements in view. Populate fills the elements through
 * RawAddItem, they are sorted and handed to the layout as its children, and the layout writes
 * their places back through SetPositionAndSize. LateUpdate then gives a row to each element that
 * overlaps the viewport, reusing rows of the same item class that went out of view. The flags
 * needrefresh, handed and listChanged decide which of these steps an update has to run.
 */
#include "client/ui/lists/dynamic_ui_list.h"

#include "core/log.h"
#include "engine/foundation/str.h"
#include "platform/scene/world.h"
#include "platform/ui/input.h"

#include <algorithm>

namespace Qor::Client {

static constexpr float unknownSize = 80;                                    // of a kind of row that was never measured
static constexpr float scrollStep = 0.01f, layoutStep = 0.1f;               // smaller moves change nothing

// --- elements -----------------------------------------------------------------------------------------------------------

Rect DynamicUiListBase2::Element::rect() const {
    return {{axisData[0].pos, axisData[1].pos}, {axisData[0].size, axisData[1].size}};
}

bool DynamicUiListBase2::Element::Overlaps(const Platform::Rect& viewport) const {
    // An element that was never placed has no meaningful position, so it gets no row before the
    // layout has run.
    if (!isSet()) return false;
    for (size_t axis : {0, 1}) {
        auto& own = axisData[axis];
        // Merely touching an edge doesn't count as being in view.
        if (own.pos >= viewport.Max()[int(axis)] || own.pos + own.size <= viewport.Min[int(axis)]) return false;
    }
    return true;
}

static int32_t CompareKeys(const Value& a, const Value& b) {
    auto *textA = a.As<std::string>(), *textB = b.As<std::string>();
    if (textA && textB) return Engine::Str::Compare(*textA, *textB);
    return a.Get() < b.Get() ? -1 : b.Get() < a.Get() ? 1 : 0;              // one without a key comes first
}

int32_t DynamicUiListBase2::Element::CompareTo(const Element& other) const {
    if (sortPriority != other.sortPriority) return sortPriority < other.sortPriority ? -1 : 1;
    if (int32_t order = CompareKeys(sortKey, other.sortKey)) return order;
    // The order of adding settles what is left, so equal items keep their order although the sort
    // itself isn't stable.
    return origIndex < other.origIndex ? -1 : origIndex > other.origIndex;
}

// An active row is measured afresh. Without one the last known size counts, then the first size
// measured for the same item class, then unknownSize; a negative value means not measured yet. If
// the first row of a class came to 120, its unmeasured elements count as 120 until they have rows
// of their own.
float DynamicUiListBase2::Element::Measured(int axis, float AxisData::*size) {
    float& own = axisData[size_t(axis)].*size;
    bool isMin = size == &AxisData::minSize;
    if (auto* row = instance.Get(); row && row->ActiveSelf()) {
        auto extent = Platform::SizeOf(*row, axis);
        own = isMin ? extent.Min : extent.Natural;
    }
    float& usual = (isMin ? guess->Min : guess->Pref)[size_t(axis)];
    if (own >= 0 && usual < 0) usual = own;
    if (own >= 0) return own;
    return usual >= 0 ? usual : unknownSize;
}

float DynamicUiListBase2::Element::GetFlexibleSize(int axis) {
    float& own = axisData[size_t(axis)].flexSize;
    if (auto* row = instance.Get(); row && row->ActiveSelf()) own = row->Place().Grow;
    return own;
}

void DynamicUiListBase2::Element::SetPositionAndSize(int axis, float pos, float size) {
    auto& own = axisData[size_t(axis)];
    // Tells the next update to look again at who is in view. The first placing counts however
    // small it is, and later the changes of place and size are added: 0.06 and 0.06 are enough
    // together.
    if (!own.isSet || std::abs(pos - own.pos) + std::abs(size - own.size) > layoutStep) parent->listChanged = true;
    own.pos = pos;
    own.size = size;
    if (auto* row = instance.Get()) Platform::SetInset(*row, axis, pos, size);
    own.isSet = true;
}

// --- the items ------------------------------------------------------------------------------------------------------------

void DynamicUiListBase2::RawAddItem(IItemClass& itemClass, std::any item, int64_t sortPriority, Value sortKey) {
    // Each element has its own allocation, so sorting moves only the owners and the pointers in
    // the layout stay valid. The item class is kept by address and must outlive the element.
    auto& element = *elements.emplace_back(std::make_unique<Element>());
    element.parent = this;
    element.sortPriority = sortPriority;
    element.sortKey = std::move(sortKey);
    element.itemClass = &itemClass;
    element.source = std::move(item);
    element.guess = &guesses[&itemClass];
}

void DynamicUiListBase2::DoPopulate() {
    // The previous elements keep their rows in oldElements, for Migrate to take over or DebugCheck
    // to compare. The layout still points to them, so they must live until the new ones are handed
    // over.
    std::swap(elements, oldElements);
    elements.clear();
    handed = false;
    bool ready;
    try {
        ready = Populate();
    } catch (...) {                                                         // the list goes on showing what it had
        std::swap(elements, oldElements);
        oldElements.clear();
        throw;
    }
    if (LoadingComponent) {
        LoadingComponent->SetActive(!ready);
        RectContent().SetActive(ready);
    }
    // Numbered before sorting, since CompareTo falls back on this number and TryGetIndexElement
    // looks for it.
    for (size_t i = 0; i < elements.size(); i++) elements[i]->origIndex = int32_t(i);
    std::ranges::sort(elements, [](auto& a, auto& b) { return a->CompareTo(*b) < 0; });
    if (EmptyComponent) EmptyComponent->SetActive(elements.empty());
}

void DynamicUiListBase2::SetElements(ElementList list) {
    elements = std::move(list);
    HandToLayout();
}

void DynamicUiListBase2::DoRefresh() {
    // Cleared first, so a request made during Populate survives for the next update, and a
    // Populate that throws isn't repeated until somebody asks again.
    needrefresh = false;
    DoPopulate();
    Migrate();
    listChanged = true;
}

// Sizes and rows pass on by their place in the order, whatever item now stands there.
void DynamicUiListBase2::Migrate() {
    for (size_t i = 0; i < std::min(elements.size(), oldElements.size()); i++) {
        auto &element = *elements[i], &old = *oldElements[i];
        // A row of another class can't show this item; it stays with the old element and is
        // destroyed below.
        if (element.itemClass != old.itemClass) continue;
        // With the old places the elements can be shown at once, before the layout has run again.
        element.axisData = old.axisData;
        element.instance = std::exchange(old.instance, {});
        // Makes UpdateList call Show, which configures the inherited row for its new item; a row
        // still marked visible would be skipped and go on showing the old one.
        element.isVisible = false;
        bool isOther = element.instance && !element.itemClass->IsAboutSame(element.source, old.source);
        if (isOther) World().The<Platform::Input>().Renew(*element.instance);           // nobody approves whom he hasn't seen there
    }
    for (auto& old : oldElements)
        if (auto row = std::exchange(old->instance, {})) old->itemClass->Destroy2(*row);
}

// The index is that of adding, not the place after sorting.
const DynamicUiListBase2::Element* DynamicUiListBase2::TryGetIndexElement(int32_t index) const {
    return FindPlaced([&](const Element& element) { return element.origIndex == index; });
}

std::optional<Rect> DynamicUiListBase2::PositionOf(const Element* element) {
    return element ? std::optional(element->rect()) : std::nullopt;
}

// --- updates --------------------------------------------------------------------------------------------------------------

void DynamicUiListBase2::LateUpdate() {
    listChanged |= needrefresh;
    RunUpdate();
}

void DynamicUiListBase2::RunUpdate() {
    Vec2 position = RectContent().LocalPosition().XY();
    // prevPos changes only when the step is exceeded, so slow moves add up: three of 0.004 make
    // 0.012 and count.
    if ((position - prevPos).Length() > scrollStep) {
        listChanged = true;
        prevPos = position;
    } else if (!listChanged) return;
    // Has to come before the refresh, because Migrate clears the isVisible marks by which the
    // pivot is chosen.
    ChoosePivot();
    if (needrefresh) DoRefresh();
    if (!handed) HandToLayout();
    UpdateList();
    listChanged = false;
}

// In the space of the elements: from the content's lower left corner.
static Rect TransformViewport(const Object& viewport, const Object& content) {
    Rect own = viewport.Rect();
    Vec2 a = content.ToLocal(viewport.ToWorld(own.Min)).XY(), b = content.ToLocal(viewport.ToWorld(own.Max())).XY();
    // The corners may change sides on the way through world space, for instance under a rotation,
    // so they are sorted anew.
    Vec2 least{std::min(a.X, b.X), std::min(a.Y, b.Y)}, most{std::max(a.X, b.X), std::max(a.Y, b.Y)};
    // Local coordinates start at the pivot, those of the elements at the lower left corner. In a
    // content of height 1000 with its pivot at the top, a local -400 becomes 600.
    return {least + content.Pivot() * content.Size(), most - least};
}

static bool IsWhole(const Rect& row, const Rect& viewport) {
    Vec2 below = row.Min - viewport.Min, above = viewport.Max() - row.Max();
    // A row may stick out by less than 1 on each side and still counts as whole.
    return std::min({below.X, below.Y, above.X, above.Y}) > -1;
}

// One keeps its place while others change their size: the one in the middle of those in view, or the first, so that a list begins
// at its start.
void DynamicUiListBase2::ChoosePivot() {
    if (elements.empty()) return;
    if (elements.front()->isVisible && IsWhole(elements.front()->rect(), TransformViewport(*ViewportRect, RectContent()))) {
        Content->PivotingChild = 0;
        return;
    }
    auto isVisible = [](auto& element) { return element->isVisible; };
    auto left = std::ranges::count_if(elements, isVisible);
    for (size_t i = 0; i < elements.size(); i++) {
        // Each visible element takes 2 off the count, and the one that brings it to 0 or below is
        // the middle: of 5 it is the third (3, 1, -1), of 4 the second (2, 0). If none is visible,
        // the pivot stays as it was.
        if (!elements[i]->isVisible || (left -= 2) > 0) continue;
        Content->PivotingChild = int32_t(i);
        return;
    }
}

void DynamicUiListBase2::HandToLayout() {
    // Handed over in sorted order, so PivotingChild and the places in elements mean the same
    // child.
    std::vector<IDynamicLayoutElement*> children;
    children.reserve(elements.size());
    for (auto& element : elements) children.push_back(element.get());
    Content->SetChildren(children);
    handed = true;
}

void DynamicUiListBase2::UpdateList() {
    Rect viewport = TransformViewport(*ViewportRect, RectContent());
    for (auto& element : elements)
        if (!element->Overlaps(viewport)) element->isVisible = false;       // its row stays until another one needs it
    viewport = TransformViewport(*ViewportRect, RectContent());
    // The first pass marks the elements that have rows and are in view as visible. Only then may
    // the second pass hand out free rows, or it could take one from an element that is about to
    // show it.
    for (bool hasRow : {true, false})                                       // who has one keeps it, others take what is left
        for (size_t i = 0; i < elements.size(); i++) {
            auto& element = *elements[i];
            if (bool(element.instance) == hasRow && element.Overlaps(viewport) && !(hasRow && element.isVisible)) Show(element, int32_t(i));
        }
}

void DynamicUiListBase2::Show(Element& element, int32_t index) {
    // A row is created only if no hidden one of the same class is free, so the number of rows
    // follows what was in view at once, not the length of the list.
    if (!element.instance) element.instance = TakeFreeRow(*element.itemClass);
    if (!element.instance) element.instance = element.itemClass->Instantiate2();
    auto& row = *element.instance;
    row.SetActive(true);
    // Gets the place after sorting, which differs from origIndex when priorities or keys reorder
    // the items.
    element.itemClass->Configure2(row, element.source, index);
    if (row.Parent() != &RectContent()) row.SetParent(RectContent());
    element.isVisible = true;
    World().The<Platform::Layout>().Changed(RectContent());                 // its size is now that of a row
}

Ref<Object> DynamicUiListBase2::TakeFreeRow(const IItemClass& itemClass) {
    for (auto& element : elements)
        if (element->instance && !element->isVisible && element->itemClass == &itemClass) return std::exchange(element->instance, {});
    return {};
}

void DynamicUiListBase2::OnDestroy() {
    // The layout holds plain pointers to elements that this list owns, so it must let go of them
    // before they are destroyed.
    if (Content) Content->SetChildren({});
}

// --- the developer's check ------------------------------------------------------------------------------------------------

void DynamicUiListBase2::DebugCheck() {
    // Populates anew just to compare. Migrate isn't called, so the rows stay with the elements on
    // show, and the swap at the end puts those back.
    DoPopulate();
    bool same = std::ranges::equal(elements, oldElements, [](auto& a, auto& b) {
        return a->itemClass == b->itemClass && a->itemClass->IsSame(a->source, b->source);
    });
    if (!same)
        ClientLog.Warning("{0}, ({1}) contents changed, but not refresh()ed.\n{2}", Owner().Name, TypeName(typeid(*this)),
                          ShowDiff(oldElements, elements));
    std::swap(elements, oldElements);
}

std::string DynamicUiListBase2::ShowDiff(const ElementList& before, const ElementList& now) const {
    std::string text;
    auto show = [](const Element& element) { return element.itemClass->Show(element.source); };
    auto add = [&](std::string_view format, const auto&... items) { text += Format(format, text.empty() ? "" : ", ", items...); };
    // Compares place by place, so an insertion shows up in what follows it: A, B against X, A, B
    // gives "A->X, B->A, +B".
    for (size_t i = 0; i < std::max(before.size(), now.size()); i++) {
        if (i >= now.size()) add("{0}-{1}", show(*before[i]));
        else if (i >= before.size()) add("{0}+{1}", show(*now[i]));
        else if (before[i]->itemClass != now[i]->itemClass || !now[i]->itemClass->IsSame(before[i]->source, now[i]->source))
            add("{0}{1}->{2}", show(*before[i]), show(*now[i]));
    }
    return text;
}

}
