/*
 * Moves a scroll view from page to page and switches pages on as they come into sight. Positions
 * run from 0 at the first page to 1 at the last, and PositionOf and PageAt convert between them
 * and page numbers. Requests and finished drags go through SnapTo, which sets the target; Update
 * then approaches it frame by frame and signals the arrival. The flags snapping and dragging
 * decide who moves the view, so a drag cancels a running snap.
 */
#include "client/ui/lists/horizontal_scroll_snap.h"

#include "client/shell/power_manager.h"
#include "core/log.h"
#include "platform/ui/screen.h"

#include <cmath>

namespace Qor::Client {

using namespace Platform;

// In parts of the way from first to last page, not of one page.
static constexpr float arrived = 0.005f;

// --- pages and positions ------------------------------------------------------------------------------------------------

int32_t HorizontalScrollSnap::Screens() const { return view && view->Content ? int32_t(view->Content->ChildCount()) : 0; }

// Of five pages, page 2 lies at 0.5. A single page has no way to divide and stays at 0.
float HorizontalScrollSnap::PositionOf(int32_t page) const { return Screens() > 1 ? float(page) / float(Screens() - 1) : 0; }

int32_t HorizontalScrollSnap::PageAt(float position) const {
    // Rounds to the nearest page: 0.6 among five pages is 2.4, hence page 2. The clamp catches
    // positions beyond the ends, and its upper bound stays at 0 when there are no pages.
    return std::clamp(int32_t(std::nearbyint(position * float(Screens() - 1))), 0, std::max(Screens() - 1, 0));
}

void HorizontalScrollSnap::SetPosition(float position) {
    view->SetNormalizedPosition(0, position);
    view->StopMovement();
    ShowPages();
}

// Side by side, whatever size the view has. On a wide display they stand as far from each other as it is wide.
void HorizontalScrollSnap::Arrange() {
    auto pages = view->Content->Children();
    arranged = pages.empty() ? Ref<Object>() : pages.back();
    auto count = std::max(float(pages.size()), 1.0f);
    float width = std::min(Owner().Size().X, World().The<Screen>().CanvasSize().X);
    view->Content->SetRectangle({0, 0}, {count, 1}, {0, 0.5f}, {}, {});
    for (size_t i = 0; i < pages.size(); i++) {
        // Anchors are fractions of the content, which spans count views: with four pages the first
        // has its middle at 0.125.
        float middle = (float(i) + 0.5f) / count;
        pages[i]->SetRectangle({middle, 0}, {middle, 1}, {0.5f, 0.5f}, {}, {width, 0});
    }
}

void HorizontalScrollSnap::ShowPages() {
    float here = Position() * float(Screens() - 1);
    for (int32_t i = 0; i < Screens(); i++) {
        // At 1.4 pages 1 and 2 are on. The limit just below 1 keeps the neighbours off while a
        // page stands in its place. The target is on from the start of a snap, however far away it
        // is.
        bool inView = std::abs(here - float(i)) < 0.999f || (i == target && !dragging);
        view->Content->Child(size_t(i)).SetActive(inView);
    }
}

// --- life -----------------------------------------------------------------------------------------------------------------

void HorizontalScrollSnap::Awake() {
    view = Get<WexlScrollRect>();
    if (!view || !view->Content) return;
    Arrange();
    view->OnChange.Add(*this, [this](Vec2) { ShowPages(); });
}

void HorizontalScrollSnap::OnEnable() {
    if (Screens() == 0) return;
    snapping = dragging = settling = false;
    target = std::clamp(StartingScreen - 1, 0, Screens() - 1);
    SetPosition(PositionOf(target));
    // A page requested before the first enabling is opened once, here. The flag must be set before
    // the call, since OpenScreen would otherwise just store the request again.
    if (std::exchange(wasEnabled, true) || wanted < 0) return;
    OpenScreen(wanted, true, true);
}

void HorizontalScrollSnap::OpenScreen(int32_t page, bool instant, bool force) {
    ClientLog.Debug("Opening screen {0}, Instant: {1}, Force: {2}", page, instant, force);
    if (!wasEnabled) {
        wanted = std::max(page, 0);
        return;
    }
    page = std::clamp(page, 0, std::max(Screens() - 1, 0));
    // During a snap the request is compared with the target, as the current page is merely one
    // passed on the way.
    if (Screens() == 0 || (!force && page == (snapping ? target : CurrentScreen()))) return;
    SnapTo(page);
    if (!instant) return;
    snapping = false;
    // Update repeats the jump once. An instant opening still sends both signals, OnStartSnap from
    // SnapTo and OnSnap below.
    settling = true;
    SetPosition(PositionOf(page));
    OnSnap(page);
}

void HorizontalScrollSnap::SnapTo(int32_t page) {
    target = std::clamp(page, 0, std::max(Screens() - 1, 0));
    snapping = true;
    OnStartSnap(target, draggedPage);
}

// Makes the next Update arrange the pages for the new size.
void HorizontalScrollSnap::OnRectChanged() { arranged = nullptr; }

void HorizontalScrollSnap::Update() {
    if (Screens() == 0) return;
    // A different last child means that pages were added or removed at the end. After arranging,
    // the view returns to its target unless a snap or a finger is moving it.
    if (!arranged || arranged != &view->Content->Child(view->Content->ChildCount() - 1)) {
        Arrange();
        settling = !snapping && !dragging;
    }
    if (std::exchange(settling, false)) SetPosition(PositionOf(target));
    if (dragging) dragFrames++;
    if (!snapping) return;

    auto& power = World().The<PowerManager>();
    World().The<ClientSignals>().Ping("scrollsnap", WakeState::Active);
    if (power.WasSleeping()) return;                                        // the first frames are long: the move would be a jump
    // Covers a share of the remaining way: at Speed 10 a frame of 0.02 s takes a fifth of it. The
    // limit of 1 keeps a long frame from overshooting.
    float goal = PositionOf(target), position = std::lerp(Position(), goal, std::min(Speed * Time().UnscaledDelta, 1.0f));
    // The approach slows down and would not end by itself, so close to the goal it jumps there.
    // The flag is cleared before OnSnap, and a handler can start another snap.
    snapping = std::abs(goal - position) >= arrived;
    SetPosition(snapping ? position : goal);
    if (!snapping) OnSnap(target);
}

// --- by finger: the view moves the pages, and here they find their place afterwards ---------------------------------------

void HorizontalScrollSnap::OnBeginDrag(PointerEvent&) {
    if (Screens() == 0 || !view->IsDragged()) return;                       // it may not, or is meant for somebody else
    snapping = false;
    dragging = true;
    dragFrames = 0;
    dragStart = Position();
    draggedPage = CurrentScreen();
}

void HorizontalScrollSnap::OnEndDrag(PointerEvent&) {
    if (!std::exchange(dragging, false) || Screens() == 0) return;
    float moved = Position() - dragStart;
    // Nothing was moved, so the view goes back to its target and OnSnap comes without OnStartSnap.
    if (moved == 0 || !view->Horizontal) {
        SetPosition(PositionOf(target));
        return OnSnap(CurrentScreen());
    }
    int32_t direction = moved > 0 ? 1 : -1;
    // Among five pages neighbours are 0.25 apart. With the default values a drag of 0.12 turns the
    // page if it took 30 frames or fewer; a slower one returns to where it began. However long the
    // drag, it turns one page.
    bool isFast = dragFrames <= FastSwipeTarget && std::abs(moved) > FastSwipeThreshold;
    bool turns = isFast || std::abs(moved) >= SnapThreshold;
    SnapTo(turns ? draggedPage + direction : draggedPage);
}

// A wheel is for the lists on the pages, whose views tell this one of it, too.
void HorizontalScrollSnap::OnScroll(PointerEvent&) {
    if (Screens() > 0 && !snapping && !dragging) SetPosition(PositionOf(target));
}

}
