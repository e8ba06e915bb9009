/*
 * Brings one item to rest in the middle by moving the list's normalised position a part of the way
 * each frame. A press drops the running glide; once no touch is left, Snap either picks a target
 * at once or lets the list run on until it is slow enough. Each target goes through CenterToItem.
 * LateUpdate then shapes the items by their distance from the middle and lights the nearest one's
 * dot, but only after the content has moved or changed its size.
 */
#include "client/ui/lists/snap_list.h"

#include "client/shell/scene_tools.h"
#include "platform/audio/audio.h"
#include "platform/ui/graphic.h"

#include <cmath>

namespace Qor::Client {

using namespace Platform;

static constexpr float glideRate = 10;                                      // part of the way in a second
static constexpr float nearEnough = 1;                                      // units

// --- where the items are ------------------------------------------------------------------------------------------------

int32_t SnapList::GetIndex(const Object& item) const { return item.Parent() == Content.Get() ? int32_t(item.SiblingIndex()) : -1; }

Ref<Object> SnapList::NearestItem() const {
    auto items = GetItems();
    auto distance = [this](const Ref<Object>& item) { return std::abs(FromMiddle(*item)); };
    auto nearest = std::ranges::min_element(items, {}, distance);
    return nearest == items.end() ? Ref<Object>() : *nearest;
}

Ref<Object> SnapList::Neighbour(const Object& item, int32_t step) const {
    int32_t index = GetIndex(item) + step;
    if (index < 0 || index >= int32_t(Content->ChildCount())) return {};
    return Content->Child(size_t(index));
}

// --- to the middle --------------------------------------------------------------------------------------------------------

void SnapList::CenterToItem(int32_t index) {
    // An index too large ends at the last item, a negative one at the first: 9 in a list of 5
    // becomes 4.
    if (size_t count = Content->ChildCount()) CenterToItem(Content->Child(std::min(size_t(std::max(index, 0)), count - 1)));
}

void SnapList::CenterToItem(Object& item) {
    if (GetIndex(item) < 0) return;
    LetGo();
    runsOn = false;
    gliding = item;
    // The glide is set by now, so an item pulled off the middle returns there even if it was
    // chosen before; only the sound and the signal are left out.
    if (std::exchange(chosen, item) == &item) return;
    if (!SnapSound.empty()) World().The<Audio>().Play(SnapSound);
    OnSnapItem(item);
}

void SnapList::Glide() {
    int axis = MainAxis();
    float hidden = Content->Size()[axis] - Owner().Size()[axis], position = NormalizedPosition();
    // With 1000 units of content in a view of 400, 600 are hidden: an item 150 right of the middle
    // moves the position from 0.2 to 0.2 + 150 / 600 = 0.45. With nothing hidden the goal is the
    // present position, so the glide ends at once.
    float goal = hidden > nearEnough ? std::clamp(position + FromMiddle(*gliding) / hidden, 0.0f, 1.0f) : position;
    // At SnapSpeed 1 a frame of 0.016 s covers 16% of the rest; the cap keeps a long frame from
    // passing the goal.
    position = std::lerp(position, goal, std::min(glideRate * SnapSpeed * Time().Delta, 1.0f));
    bool isThere = std::abs(goal - position) * hidden <= nearEnough;
    SetNormalizedPosition(axis, isThere ? goal : position);
    if (isThere) gliding = nullptr;
}

void SnapList::Snap() {
    auto nearest = NearestItem();
    if (!nearest) return;
    // NEAREST leaves the choice to Update, which waits for the speed to drop; THRESHOLD decides
    // now, and looks at a neighbour only if the drag has not already changed the nearest item.
    if (SnapType == SnappingType::NEAREST) runsOn = SnapToItems;
    else CenterToItem(nearest == pressed ? *BeyondThreshold(*nearest) : *nearest);
}

// The one that the drag has brought nearer, when it is near enough; else the same.
Ref<Object> SnapList::BeyondThreshold(Object& nearest) const {
    float moved = FromMiddle(nearest);
    bool isBefore = (MainAxis() ? -moved : moved) > nearEnough;             // a column grows downwards
    auto next = Neighbour(nearest, isBefore ? -1 : 1);
    // Take a threshold of 0.25 and items 200 apart: moved by 70, the neighbour is 130 away and 2 *
    // 130 * 0.25 = 65 is within 70, so it is chosen. Moved by 60, the sum gives 70 and the old one
    // stays.
    return next && 2 * std::abs(FromMiddle(*next)) * threshold <= std::abs(moved) ? next : Ref<Object>(nearest);
}

// So the first and the last one reach the middle, too.
void SnapList::LeaveRoomAtTheEnds() {
    auto* row = ContentLayout(MainAxis() ? ContainerKind::Column : ContainerKind::Row);
    if (!row || Content->ChildCount() == 0) return;
    int axis = MainAxis();
    // An item of 100 in a view of 400 gets 150 beside it, one larger than the view gets 0.
    auto beside = [&](const Object& item) { return std::max((Owner().Size()[axis] - item.Size()[axis]) / 2, 0.0f); };
    float first = beside(Content->Child(0)), last = beside(Content->Child(Content->ChildCount() - 1));
    auto edges = row->Padding();
    (axis ? edges.Top : edges.Left) = first;
    (axis ? edges.Bottom : edges.Right) = last;
    row->SetPadding(edges);
}

void SnapList::OnEnable() {
    UScrollList::OnEnable();
    if (Content) Sort();
    if (Content && HasOrder()) Content->GetOrAdd<NearestOnTop>();
    shapedAt = {};
}

void SnapList::Update() {
    if (SnapToItems && Content) LeaveRoomAtTheEnds();
    UScrollList::Update();
    if (touched && !World().The<Input>().IsTouched()) {
        touched = false;
        if (!gliding) Snap();                                               // a click may just have led to one
    }
    bool isFast = VelocitySnapThreshold > 0 && Velocity.Length() > VelocitySnapThreshold;
    if (runsOn && !isFast)
        if (auto nearest = NearestItem()) CenterToItem(*nearest);
    if (gliding) Glide();
}

// A press on whatever stands in the list, also one that becomes a click.
void SnapList::OnPotentialDrag(PointerEvent& event) {
    UScrollList::OnPotentialDrag(event);
    if (!CanScroll) return;
    touched = true;
    runsOn = false;
    gliding = nullptr;
    pressed = NearestItem();
}

void SnapList::OnScroll(PointerEvent& event) {
    if (!SnapToItems) return UScrollList::OnScroll(event);
    // Counting from the item still on its way lets quick turns of the wheel add up, instead of
    // starting again from the nearest.
    auto from = gliding ? gliding : NearestItem();
    float wheel = event.Scroll.Y != 0 ? event.Scroll.Y : -event.Scroll.X;
    if (!CanScroll || !from || wheel == 0) return;
    if (auto next = Neighbour(*from, wheel > 0 ? -1 : 1)) CenterToItem(*next);
}

// --- how they look on their way ---------------------------------------------------------------------------------------------

void SnapList::Add(Object& item) {
    UScrollList::Add(item);
    // Makes the next LateUpdate shape the new item even if the content keeps its place and size.
    shapedAt = {};
}

void SnapList::LateUpdate() {
    UScrollList::LateUpdate();
    if (!Content) return;
    Platform::Rect at{Content->AnchoredPosition(), Content->Size()};
    if (std::exchange(shapedAt, at) == at) return;
    Shape(Owner(), GetItems(), MainAxis());
    if (!PageCounter) return;
    auto nearest = NearestItem();
    PageCounter->SetCounter(nearest ? GetIndex(*nearest) : 0);
}

float WayCurves::FromMiddle(const Object& place, const Object& item, int axis) {
    return (place.ToLocal(item.ToWorld(item.Rect().Center())).XY() - place.Rect().Center())[axis];
}

void WayCurves::SetRotationAxisCoefficients(const std::vector<float>& xyz) {
    if (xyz.size() != 3) throw std::invalid_argument("Three numbers are expected.");
    axes = {xyz[0], xyz[1], xyz[2]};
}

void WayCurves::Shape(const Object& place, const std::vector<Ref<Object>>& items, int axis) const {
    if (!scale && !aside && !turn && !sorting) return;
    for (auto& item : items) {
        if (!item) continue;
        float way = std::max(place.Size()[axis] + item->Size()[axis], 1.0f);
        // 0.5 is the middle, 0 and 1 are where the item has just left the view: with a view of 400
        // and an item of 100 the way is 500, so 250 to the right gives 1.
        float at = std::clamp(FromMiddle(place, *item, axis) / way + 0.5f, 0.0f, 1.0f);
        if (!item->Pose) item->Pose = std::make_unique<Pose>();
        if (scale) item->Pose->Scale = scale->At(at);
        if (turn) item->SetLocalRotation(Quat::Euler(axes * turn->At(at)));
        if (sorting) item->SetDepth(-sorting->At(at));
        if (aside) item->Pose->Offset[1 - axis] = aside->At(at);
    }
}

}
