#pragma once

#include "client/ui/lists/page_counter_main.h"
#include "client/ui/lists/u_scroll_list.h"
#include "platform/content/animator.h"

namespace Qor::Client {

ENUM(SnappingType, int32_t, NEAREST, THRESHOLD)

// What becomes of things on their way from one end of a place to the other: "0.7 1 0.7"
class WayCurves {
public:
    void SetScaleCurve(const std::string& text) { scale.emplace(text, 1.0f); }
    void SetPositionCurve(const std::string& text) { aside.emplace(text, 1.0f); }
    void SetRotationCurve(const std::string& text) { turn.emplace(text, 1.0f); }
    void SetRotationAxisCoefficients(const std::vector<float>& xyz);        // 0 0 -1: clockwise; 0 1 0 turns them like doors
    void SetSortingCurve(const std::string& text) { sorting.emplace(text, 1.0f); }         // who has more lies on top
protected:
    bool HasOrder() const { return sorting.has_value(); }
    static float FromMiddle(const Object& place, const Object& item, int axis);         // positive to the right or upwards
    void Shape(const Object& place, const std::vector<Ref<Object>>& items, int axis) const;
private:
    std::optional<Platform::ClipCurve> scale, aside, turn, sorting;
    Platform::Vec3 axes{0, 0, -1};
};

// A row of figures that comes to rest with one of them in the middle.
class SnapList : public UScrollList, public WayCurves {
public:
    bool SnapToItems = true;                                                // else it stops anywhere
    SnappingType SnapType = SnappingType::NEAREST;                          // THRESHOLD: a short drag already leads to the next one
    float SnapSpeed = 1;
    float VelocitySnapThreshold = 0;                                        // faster, it runs on first; 0: it never does
    std::string SnapSound;
    Ref<PageCounterMain> PageCounter;
    Platform::Signal<Object&> OnSnapItem;                                   // another item is on its way to the middle
    void SetThreshold(float value) { threshold = std::clamp(value, 0.0f, 1.0f); }

    void AddItem(Object& item) { Add(item); }
    void Add(Object& item) override;
    void Reset() { Clear(); }                                               // destroys the items
    void CenterToItem(Object& item);
    void CenterToItem(int32_t index);                                       // the last one when there are fewer
    void Snap();
    int32_t GetIndex(const Object& item) const;                             // -1: none of its items
    Ref<Object> NearestItem() const;                                        // to the middle; none in an empty list

    void OnEnable() override;
    void Update() override;
    void LateUpdate() override;
    void OnPotentialDrag(PointerEvent& event) override;
    void OnScroll(PointerEvent& event) override;
protected:
    bool IsPressed() const { return touched; }
private:
    float FromMiddle(const Object& item) const { return WayCurves::FromMiddle(Owner(), item, MainAxis()); }
    Ref<Object> Neighbour(const Object& item, int32_t step) const;
    Ref<Object> BeyondThreshold(Object& nearest) const;
    void LeaveRoomAtTheEnds();
    void Glide();

    float threshold = 0.5f;
    Ref<Object> chosen;                                                     // the last one that was told
    Ref<Object> gliding;                                                    // on its way
    Ref<Object> pressed;                                                    // in the middle when a finger came
    bool touched = false, runsOn = false;
    Platform::Rect shapedAt;                                                // where the content was, and its size
};

}
