/*
 * Small components that fit an object's size, position or scale to its children, to a linked
 * object or to the screen. Some follow along in Update or LateUpdate, comparing before they write
 * where a needless change is to be avoided; others act once when they start or are enabled and do
 * not notice later changes. They share no state, so each can be used alone.
 */
#include "client/ui/lists/layout_behaviours.h"

#include "client/shell/scene_tools.h"
#include "platform/ui/screen.h"

namespace Qor::Client {

using namespace Platform;

void FitToChildren::Update() {
    float height = 0;
    // Inactive children count towards the height, unlike in PositionChildren.
    for (auto& child : Owner().Children()) height += GetTrueSize(*child).Y;
    if (Vec2 size = Owner().Size(); size.Y != height) Owner().SetSize({size.X, height});
}

void PositionChildren::Update() {
    float y = 0;
    for (auto& child : Owner().Children()) {
        if (!child->ActiveSelf()) continue;
        if (Vec2 place{child->AnchoredPosition().X, y}; place != child->AnchoredPosition()) child->SetAnchoredPosition(place);
        // Downwards is negative: heights of 50 and 30 with Spacing 10 put three children at 0, -60
        // and -100.
        y -= GetTrueSize(*child).Y + Spacing;
    }
}

void ForceStayPosition::LateUpdate() { Owner().SetPosition({Position.X, Position.Y, ForceZ ? Depth : Owner().Position().Z}); }

Extent LayoutElementFitter::Measure(int axis) {
    if (!Target) return {};
    // Remembers what the layout was told. Update compares the target with it and reports a change
    // in each frame until the layout has measured again.
    measured[axis] = Target->Size()[axis];
    return {measured[axis], measured[axis]};
}

void LayoutElementFitter::Update() {
    if (Target && Target->Size() != measured) World().The<Layout>().Changed(Owner());
}

void LinkPosition::LateUpdate() {
    if (!Link) return;
    // Anchor is a fraction of the linked rectangle, so 0.5 on both axes means its middle.
    // LateUpdate runs after the Updates that may move the link.
    Vec3 there = Link->ToWorld(Link->Rect().Min + Anchor * Link->Size()), own = Owner().Position();
    Owner().SetPosition({X ? there.X : own.X, Y ? there.Y : own.Y, own.Z});
    Vec3 around = Scale && Link->Parent() ? Link->Parent()->LocalScale() : Vec3();
    // Undoes the scale around the link: 2 becomes 0.5. A zero on one of the axes cannot be
    // inverted, and the own scale then stays.
    if (around.X != 0 && around.Y != 0 && around.Z != 0) Owner().SetLocalScale({1 / around.X, 1 / around.Y, 1 / around.Z});
}

void LinkSize::LateUpdate() {
    if (!Link) return;
    Vec2 size = Link->Size(), own = Owner().Size();
    // An axis that is not linked cannot make it small. While the link is too small, the last size
    // is kept.
    bool isSmall = (X && size.X < MinimumSize) || (Y && size.Y < MinimumSize);
    Enable(Get<VisibilityGroup>(), !isSmall, false, false);
    Vec2 wanted{X ? size.X + Offset.X : own.X, Y ? size.Y + Offset.Y : own.Y};
    if (!isSmall && wanted != own) Owner().SetSize(wanted);
}

void PreserveAspect::OnEnable() {
    Vec2 size = Owner().Size();
    // The chosen side is used for both, which makes the object square.
    float side = RespectAxis == RespectedAxis::Horizontal ? size.X : size.Y;
    Owner().SetSize({side, side});
}

void ScaleChildrenToGridSize::Start() {
    auto grid = Get<Container>();
    auto cells = int32_t(Owner().ChildCount());
    if (!grid || cells == 0) return;
    // Rounds up: seven cells in three columns need three rows. With a height of 320, spacing 10
    // and no padding, each cell becomes 100 high.
    int32_t columns = std::max(grid->Columns(), 1), rows = (cells + columns - 1) / columns;
    float room = Owner().Size().Y - grid->Padding().Top - grid->Padding().Bottom - float(rows - 1) * grid->Spacing().Y;
    for (auto& child : Owner().Children()) child->SetH(room / float(rows));
}

void TallScreenSafeArea::Start() {
    float margin = World().The<Screen>().TallMargin();
    if (margin == 0) return;
    struct Ends { int32_t Top, Bottom; };                                   // how the distance from each changes
    // Indexed by Type, so the rows must stay in the order of its values. The first one moves the
    // object up by the margin: less inset at the top, more at the bottom.
    static constexpr Ends ends[] = {{-1, 1}, {1, -1}, {1, 1}, {0, 1}, {1, 0}};
    auto place = Owner().Place();
    // Added to the present inset; a second run would add the margin again.
    place.Inset.Top += margin * float(ends[size_t(Type)].Top);
    place.Inset.Bottom += margin * float(ends[size_t(Type)].Bottom);
    Owner().SetPlace(place);
}

}
