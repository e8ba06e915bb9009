#pragma once

#include "client/ui/lists/dynamic_layout_group.h"
#include "platform/scene/types.h"

#include <any>
#include <functional>
#include <memory>
#include <string>
#include <unordered_map>

namespace Qor::Client {

using Platform::Object;
using Platform::Rect;
using Platform::Ref;

// A kind of row: how it is made, filled with an item and disposed of. Rows of different kinds are never exchanged.
struct IItemClass {
    virtual ~IItemClass() = default;
    virtual Ref<Object> Instantiate2() = 0;
    virtual void Configure2(Object& row, const std::any& source, int32_t index) = 0;
    virtual void Destroy2(Object& row) = 0;
    virtual bool IsSame(const std::any& a, const std::any& b) const = 0;
    virtual bool IsAboutSame(const std::any& a, const std::any& b) const = 0;      // to whoever touches its row
    virtual std::string Show(const std::any& source) const = 0;
};

template<class TSource, class TComponent>
struct ItemClass : IItemClass {
    std::function<Ref<TComponent>()> Instantiate;
    std::function<void(TComponent&, const TSource&, int32_t)> Configure;
    std::function<void(TComponent&)> Destroy;
    std::function<std::string(const TSource&)> Subject;                     // whom or what it is about, if it comes anew; else itself

    Ref<Object> Instantiate2() override {
        auto made = Instantiate();
        if constexpr (std::same_as<TComponent, Object>) return made;
        else return made->Owner();
    }
    void Configure2(Object& row, const std::any& source, int32_t index) override {
        Configure(*Platform::PartOf<TComponent>(row), std::any_cast<const TSource&>(source), index);
    }
    void Destroy2(Object& row) override { Destroy(*Platform::PartOf<TComponent>(row)); }
    bool IsSame(const std::any& a, const std::any& b) const override {
        return std::any_cast<const TSource&>(a) == std::any_cast<const TSource&>(b);
    }
    bool IsAboutSame(const std::any& a, const std::any& b) const override {
        return Subject ? Subject(std::any_cast<const TSource&>(a)) == Subject(std::any_cast<const TSource&>(b)) : IsSame(a, b);
    }
    std::string Show(const std::any& source) const override {
        if constexpr (std::is_constructible_v<Value, const TSource&>) return Value(std::any_cast<const TSource&>(source)).ToString();
        else return TypeName(typeid(TSource));
    }
};

// Every scrolling record list: it knows all its items, sorted, but has rows only for those in view. What leaves the view gives
// its row to the next item of the same kind.
class DynamicUiListBase2 : public Platform::Component {
public:
    Ref<DynamicLayoutGroup> Content;
    Ref<Object> ViewportRect;
    Ref<Object> LoadingComponent;                                           // seen while the data is not there yet
    Ref<Object> EmptyComponent;                                             // seen while there is no item
    bool GroupByType = false;

    class Element : public IDynamicLayoutElement {
    public:
        struct AxisData {
            float minSize = -1, prefSize = -1, flexSize = 0;                // -1: never measured
            float pos = 0, size = 0;
            bool isSet = false;                                             // the layout has placed it
        };
        IItemClass* itemClass = nullptr;
        Ref<Object> instance;                                               // the row that it holds
        std::any source;
        bool isVisible = false;                                             // and its row shows it
        int64_t sortPriority = 0;
        Value sortKey;
        int32_t origIndex = 0;                                              // in the order of adding
        std::array<AxisData, 2> axisData;
        DynamicUiListBase2* parent = nullptr;

        Platform::Rect rect() const;                                        // from the content's lower left corner
        bool isSet() const { return axisData[0].isSet && axisData[1].isSet; }
        bool Overlaps(const Platform::Rect& viewport) const;
        int32_t CompareTo(const Element& other) const;

        float GetMinSize(int axis) override { return Measured(axis, &AxisData::minSize); }
        float GetPreferredSize(int axis) override { return Measured(axis, &AxisData::prefSize); }
        float GetFlexibleSize(int axis) override;
        float GetCurrentPosition(int axis) const override { return axisData[size_t(axis)].pos; }
        float GetCurrentSize(int axis) const override { return axisData[size_t(axis)].size; }
        void SetPositionAndSize(int axis, float pos, float size) override;
    private:
        friend DynamicUiListBase2;
        struct Guess { std::array<float, 2> Min{-1, -1}, Pref{-1, -1}; };   // of all elements of a kind: the first size measured
        float Measured(int axis, float AxisData::*size);
        Guess* guess = nullptr;
    };
    using ElementList = std::vector<std::unique_ptr<Element>>;

    void Update() override { RunUpdate(); }
    void LateUpdate() override;
    void OnDestroy() override;
    virtual void RawAddItem(IItemClass& itemClass, std::any item, int64_t sortPriority, Value sortKey);
    virtual bool Populate() = 0;                                            // adds the items; false while they are not available
    virtual void DoPopulate();
    virtual void DoRefresh();
    virtual void Refresh() { needrefresh = true; }                          // when the data has changed

    const ElementList& GetElements() const { return elements; }             // in their order
    void SetElements(ElementList list);
    void ForceUpdate() { RunUpdate(); }
    Object& RectContent() const { return Content->Owner(); }
    void DebugCheck();                                                      // warns when the data has changed without a refresh

    // Only once the layout has placed it. By the item, or by its index in the order of adding.
    template<class T>
    const Element* TryGetItemElement(const T& needle) const {
        return FindPlaced([&](const Element& element) {
            auto* own = std::any_cast<T>(&element.source);
            return own && *own == needle;
        });
    }
    const Element* TryGetIndexElement(int32_t index) const;
    template<class T>
    std::optional<Platform::Rect> TryGetItemPosition(const T& needle) const { return PositionOf(TryGetItemElement(needle)); }
    std::optional<Platform::Rect> TryGetIndexPosition(int32_t index) const { return PositionOf(TryGetIndexElement(index)); }
protected:
    template<class TSource, class TComponent>
    void AddItem(ItemClass<TSource, TComponent>& itemClass, std::type_identity_t<TSource> item, int64_t sortPriority = 0,
                 Value sortKey = {}) {
        RawAddItem(itemClass, std::any(std::move(item)), sortPriority, std::move(sortKey));
    }
    void RunUpdate();
private:
    template<class Condition>
    const Element* FindPlaced(Condition condition) const {
        for (auto& element : elements)
            if (element->isSet() && condition(*element)) return element.get();
        return nullptr;
    }
    static std::optional<Platform::Rect> PositionOf(const Element* element);
    void ChoosePivot();
    void HandToLayout();
    void UpdateList();
    void Show(Element& element, int32_t index);
    Ref<Object> TakeFreeRow(const IItemClass& itemClass);
    void Migrate();
    std::string ShowDiff(const ElementList& before, const ElementList& now) const;

    std::unordered_map<const IItemClass*, Element::Guess> guesses;
    ElementList elements, oldElements;
    bool needrefresh = false, listChanged = false, handed = false;          // handed: the layout has these elements
    Vec2 prevPos;
};

}
