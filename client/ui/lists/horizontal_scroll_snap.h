#pragma once

#include "client/ui/lists/wexl_scroll_rect.h"

namespace Qor::Client {

// Pages that a finger turns. It stands on the object of a scroll view that scrolls sideways; each child of the view's content is
// a page as large as the view, and is switched on only while it can be seen.
class HorizontalScrollSnap : public Platform::Component, public Platform::IBeginDrag, public Platform::IEndDrag, public Platform::IScrollWheel {
public:
    int32_t StartingScreen = 1;                                             // shown whenever it is switched on; counted from 1
    float Speed = 10;
    // Parts of the way from the first page to the last
    float FastSwipeThreshold = 0.1f;                                        // a fast swipe is longer
    float SnapThreshold = 0.25f;                                            // from here on a slow drag turns the page
    int32_t FastSwipeTarget = 30;                                           // frames that a fast swipe takes at most

    Platform::Signal<int32_t, int32_t> OnStartSnap;                         // the page that comes, and the one where the last drag began
    Platform::Signal<int32_t> OnSnap;                                       // it has arrived

    void OpenScreen(int32_t page, bool instant, bool force);                // force: also when it is the present one
    void NextScreenCommand() { SnapTo(draggedPage + 1); }
    void PrevScreenCommand() { SnapTo(draggedPage - 1); }
    int32_t CurrentScreen() const { return PageAt(Position()); }
    int32_t Screens() const;

    void Awake() override;
    void OnEnable() override;
    void Update() override;
    void OnRectChanged() override;
    void OnBeginDrag(PointerEvent&) override;
    void OnEndDrag(PointerEvent&) override;
    void OnScroll(PointerEvent&) override;
private:
    float Position() const { return view->NormalizedPosition(0); }
    float PositionOf(int32_t page) const;
    int32_t PageAt(float position) const;
    void SetPosition(float position);
    void SnapTo(int32_t page);
    void Arrange();
    void ShowPages();

    Ref<WexlScrollRect> view;
    Ref<Platform::Object> arranged;                                         // the last page when all got their places
    int32_t target = 0;                                                     // where it stands or goes
    int32_t draggedPage = 0;                                                // where the last drag began
    float dragStart = 0;
    int32_t dragFrames = 0;
    bool snapping = false, dragging = false;
    bool settling = false;                                                  // after a jump the layout may still change
    bool wasEnabled = false;
    int32_t wanted = -1;                                                    // before it was first switched on
};

}
