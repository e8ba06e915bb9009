/*
 * Turns queued reports of pointer and keys into calls on the handlers of objects, once a frame. A
 * press goes through Begin, moves through Continue and the release through Finish; they share one
 * Touch, which records what was entered, pressed, dragged and may be clicked. A click counts only
 * for what has been in view long enough to be meant, which IsKnown reads from the touch maps that
 * Remember keeps. Text and keys go to the selected object instead.
 */
#include "platform/ui/input.h"

#include "platform/ui/button.h"
#include "platform/ui/screen.h"
#include "platform/ui/scroll_view.h"
#include "platform/ui/touch_map.h"

#include <ranges>

namespace Qor::Platform {

static constexpr float dragThreshold = 8;                                   // canvas units that a finger may tremble
static constexpr double surprise = 0.25;                                    // seconds in which nobody can have seen and meant what is new
static constexpr double settling = 0.05;                                    // what glides must have stood for as long

struct Input::Past {
    struct Moment {
        double Time;
        TouchMap Map;
    };
    std::deque<Moment> Moments;                                             // the first is a little older than a surprise
};

Input::Input(World& world) : world(world), past(std::make_shared<Past>()) {
    world.Pointer.Add([this] { RunFrame(); });
}

// --- what lies under a point --------------------------------------------------------------------------------------------

std::vector<Ref<Object>> Input::HitsAt(Vec2 position) const {
    std::vector<Ref<Object>> hits;
    TouchMap map(world, position);
    for (auto* spot : map.At(position)) hits.push_back(spot->Object);
    return hits;
}

void Input::Remember() {
    constexpr double interval = 0.05;                                       // seconds: no need to know every frame
    double now = world.Time.Unscaled;
    // The first moment is dropped once the second is old enough by itself, so one from before the
    // surprise remains as proof. At time 10 with maps of 9.68, 9.74 and 9.80, the first goes and
    // 9.74 stays.
    auto& moments = past->Moments;
    if (moments.empty() || now - moments.back().Time >= interval) moments.push_back({now, TouchMap(world)});
    while (moments.size() > 1 && moments[1].Time <= now - surprise) moments.pop_front();
    std::erase_if(renewed, [now](auto& one) { return !one.first || one.second <= now - surprise; });
}

// For content that changes in place, which the touch maps alone need not show. What lies below the
// object counts as new for the time of a surprise, and a touch already down there no longer
// clicks, though its handler is still told of the release.
void Input::Renew(Object& shown) {
    auto isThere = [&](auto& clicked) { return clicked && clicked->IsBelow(shown); };
    renewed.push_back({shown, world.Time.Unscaled});
    if (isThere(lastClick.Clicked)) IgnoreSecondTap();
    if (touch && isThere(touch->Clicked)) touch->Clicked = {};              // it was meant for what was there
}

// Goes through the spots from the front. Those that hide nothing are passed over, and the first
// that hides ends the search.
static bool LayInFront(const TouchMap& map, Vec2 position, const Object& clicked) {
    if (!map.Answered(clicked)) return false;                               // what could not be used yet was not meant
    for (auto* spot : map.At(position)) {
        if (spot->Object && Input::HandlerOf<IPointerClick>(spot->Object) == &clicked) return true;
        if (spot->Hides) return false;
    }
    return false;
}

bool Input::IsAtRest(Vec2 position) const {
    auto hits = HitsAt(position);
    auto clicked = hits.empty() ? Ref<Object>() : HandlerOf<IPointerClick>(hits[0]);
    return !clicked || IsMeant(*clicked, position);
}

bool Input::IsKnown(const Object& clicked, Vec2 position) const {
    // The order matters: an awaited button may be used at once, even if it was just renewed, and a
    // list moved by the finger holds no surprise unless it was renewed.
    if (auto* button = clicked.TryGet<Selectable>(); button && button->IsAwaited) return true;
    double now = world.Time.Unscaled;
    if (std::ranges::any_of(renewed, [&](auto& one) { return one.first && clicked.IsBelow(*one.first); })) return false;
    if (auto view = clicked.InParents<ScrollView>(); view && now - view->MovedByFinger() < surprise) return true;
    // Walks back from the newest map for as long as the object was in front, and since ends as the
    // oldest time of that unbroken run. At time 10, a run back to 9.70 is known, one back to 9.85
    // is not.
    double since = now;
    std::optional<Vec2> later;
    for (auto& [time, map] : std::views::reverse(past->Moments)) {
        if (!LayInFront(map, position, clicked)) {
            auto place = map.MiddleOf(clicked);
            // An object that glided here was seen coming, so its way counts too. Two maps in a row
            // with the same place elsewhere mean that it stood there, which ends the run, as does
            // a place elsewhere within the settling time.
            bool isOnItsWay = place && place != later && LayInFront(map, *place, clicked);   // and has not stood elsewhere
            if (!isOnItsWay || time > now - settling) break;
            later = place;
        }
        since = time;
    }
    return since <= now - surprise;
}

// --- touches ------------------------------------------------------------------------------------------------------------

void Input::Queue(Report report) {
    // Moves in a row shrink to the last one. Nothing is lost, because Continue takes Delta from
    // the position it handled before.
    bool goesOn = report.What == Kind::Move && !reports.empty() && reports.back().What == Kind::Move;
    if (goesOn) reports.back() = std::move(report);
    else reports.push_back(std::move(report));
}

void Input::RunFrame() {
    released.clear();
    hasBegun = false;
    Remember();
    // The queue is emptied before it is worked through, so what a handler queues waits for the
    // next frame and does not disturb the loop.
    for (auto& report : std::exchange(reports, {})) Handle(report);
}

void Input::Handle(const Report& report) {
    switch (report.What) {
    case Kind::Press: return Begin(report.Position);
    case Kind::Move: return Continue(report.Position);
    // The last stretch counts as a move first: it may still become a drag and so take the click
    // away.
    case Kind::Release: return Continue(report.Position), Finish(report.Position, true);
    case Kind::Wheel: {
        auto hits = HitsAt(report.Position);
        PointerEvent event{.Position = report.Position, .PressPosition = report.Position, .Scroll = report.Scroll};
        if (auto receiver = hits.empty() ? Ref<Object>() : HandlerOf<IScrollWheel>(hits[0])) Tell<IScrollWheel>(*receiver, event);
        return;
    }
    case Kind::Text: return TellFocus([&](IFocus& focus) { focus.OnText(report.Text); });
    case Kind::KeyDown: return KeyDown(report.Pressed);
    case Kind::KeyUp: return KeyUp(report.Pressed);
    }
}

void Input::Begin(Vec2 position) {
    Finish(position, false);                                                // should the end of the last one be missing
    auto hits = HitsAt(position);
    Ref<Object> front = hits.empty() ? Ref<Object>() : hits[0];
    touch = std::make_shared<Touch>();
    hasBegun = true;
    auto own = touch;                                                       // a handler may reset it
    own->Event.Position = own->Event.PressPosition = position;
    Enter(front);
    // A second tap in the same place leaves the focus alone unless it hits something that takes
    // focus.
    if (auto focus = HandlerOf<IFocus>(front); focus || !IsSecondTap(position)) Select(focus);
    own->Dragged = HandlerOf<IDrag>(front);
    // What is not meant gets neither press nor click, but dragging still works, so a list that has
    // just appeared can be scrolled.
    if (auto clicked = HandlerOf<IPointerClick>(front); !clicked || IsMeant(*clicked, position)) {
        own->Clicked = clicked;
        own->Pressed = HandlerOf<IPointerDown>(front);
    }
    // Without a handler for the press, the clicked object stands in, so that Continue can tell a
    // button from the list it lies on.
    if (own->Pressed) Tell<IPointerDown>(*own->Pressed, own->Event);
    else own->Pressed = own->Clicked;
    if (own->Dragged && touch == own) Tell<IPotentialDrag>(*own->Dragged, own->Event);
}

void Input::Continue(Vec2 position) {
    auto own = touch;
    if (!own || own->Event.Position == position) return;
    auto& event = own->Event;
    event.Delta = position - event.Position;
    event.Position = position;
    if (!event.Dragging) {
        auto hits = HitsAt(position);
        Enter(hits.empty() ? Ref<Object>() : hits[0]);
        Vec2 moved = position - event.PressPosition;
        // The scale turns canvas units into those of the position: at a scale of 2 the finger may
        // move 16.
        if (!own->Dragged || touch != own || moved.Length() < dragThreshold * world.The<Screen>().Scale()) return;
        event.Dragging = true;
        event.Delta = moved;                                                // all of it, so the direction is clear
        if (own->Pressed != own->Dragged) {                                 // a button on a list: it is the list that is meant
            own->Clicked = {};
            // Taken out of the touch before the call, so Finish does not report the same release
            // again.
            if (auto pressed = std::exchange(own->Pressed, {})) Tell<IPointerUp>(*pressed, event);
        }
        if (own->Dragged) Tell<IBeginDrag>(*own->Dragged, event);
    }
    if (own->Dragged && touch == own) Tell<IDrag>(*own->Dragged, event);
}

// Ends the touch in a fixed order: release, click, end of the drag, then leaving what was entered.
// Without clicks it breaks the touch off, as Reset and a new press do.
void Input::Finish(Vec2 position, bool clicks) {
    auto own = touch;
    if (!own) return;
    auto clicked = std::exchange(own->Clicked, {});
    if (auto pressed = std::exchange(own->Pressed, {})) Tell<IPointerUp>(*pressed, own->Event);
    if (clicks && clicked) {
        auto& screen = world.The<Screen>();
        auto isInFrontAt = [&](Vec2 point) {
            auto hits = HitsAt(point);
            return !hits.empty() && HandlerOf<IPointerClick>(hits[0]) == clicked;
        };
        bool rested = (position - own->Event.PressPosition).Length() < dragThreshold * screen.Scale();
        auto middle = [&] { return screen.PixelsOf(clicked->Layer(), clicked->ToWorld(clicked->Rect().Center())); };
        if (isInFrontAt(position) || (rested && isInFrontAt(middle()))) {       // the layout may have moved it away from under the finger
            // Noted before the handler runs, so that a Renew from inside it already finds this
            // click and can guard against a second tap.
            lastClick = {clicked, position, world.Time.Unscaled};
            Tell<IPointerClick>(*clicked, own->Event);
        }
    }
    if (auto dragged = std::exchange(own->Dragged, {}); dragged && own->Event.Dragging) Tell<IEndDrag>(*dragged, own->Event);
    // A handler may have ended this touch or begun another, which must not be cleared here.
    if (touch != own) return;
    Enter({});
    touch = {};
}

bool Input::IsSecondTap(Vec2 position) const {
    constexpr float fingertip = 40;                                         // canvas units
    return lastClick.Time >= 0 && world.Time.Unscaled - lastClick.Time < lastClick.Guarded &&
           (position - lastClick.Position).Length() < fingertip * world.The<Screen>().Scale();
}

// The second tap of a quick pair counts only on the object of the first. If that tap closed a
// window, the button that was beneath it is not hit.
bool Input::IsMeant(const Object& clicked, Vec2 position) const {
    return (!IsSecondTap(position) || lastClick.Clicked == &clicked) && IsKnown(clicked, position);
}

// Needs a touch. Compares the chain from the front object up to its root with the one before:
// moving between two buttons of one list tells just the buttons, first the exit, then the enter,
// while their common parents hear nothing.
void Input::Enter(Ref<Object> front) {
    auto own = touch;
    std::vector<Ref<Object>> now;
    for (auto* object = front.Get(); object; object = object->Parent()) now.push_back(object);
    auto before = std::exchange(own->Entered, now);
    for (auto& object : before)
        if (object && !std::ranges::count(now, object)) Tell<IPointerExit>(*object, own->Event);
    for (auto& object : now)
        if (object && !std::ranges::count(before, object)) Tell<IPointerEnter>(*object, own->Event);
}

void Input::Reset() {
    reports.clear();
    down.clear();
    released.clear();
    if (touch) Finish(touch->Event.Position, false);
}

// --- focus and keys -------------------------------------------------------------------------------------------------------

template<class Call>
void Input::TellFocus(Call call) {
    if (!selected) return;
    for (auto& focus : selected->GetAll<IFocus>()) {
        // An exception is logged here, so the other focus components still get the call.
        try {
            call(*focus);
        } catch (...) { LogCaught("The focus"); }
    }
}

void Input::Select(Ref<Object> object) {
    if (selected == object) return;
    // Nothing is selected while the old object hears of its loss, so text or keys sent meanwhile
    // do not reach it.
    auto before = std::exchange(selected, {});
    if (before)
        for (auto& focus : before->GetAll<IFocus>()) focus->OnDeselect();
    selected = object;
    TellFocus([](IFocus& focus) { focus.OnSelect(); });
}

void Input::KeyDown(Key key) {
    if (!std::ranges::count(down, key)) down.push_back(key);
    bool used = false;
    TellFocus([&](IFocus& focus) { used |= focus.OnKey(key); });
    // A key that the focus has used is remembered until it goes up, and KeyUp then keeps it out of
    // released. The back key that closes a dropdown is thus not reported as released as well.
    if (used) taken.push_back(key);
}

void Input::KeyUp(Key key) {
    std::erase(down, key);
    if (std::erase(taken, key) == 0) released.push_back(key);
}

}
