#include "platform/ui/input.h"

#include "platform/ui/graphic.h"
#include "platform/ui/screen.h"

namespace Qor::Platform {

static constexpr float dragThreshold = 8;                                   // canvas units that a finger may tremble

Input::Input(World& world) : world(world) {
    world.Pointer.Add([this] { RunFrame(); });
}

// --- what lies under a point --------------------------------------------------------------------------------------------

static bool StopsTouches(const Object& object) {
    for (auto& component : object.Components()) {
        if (!component->Enabled()) continue;
        if (typeid(*component) == typeid(Panel)) return true;
        if (auto* graphic = dynamic_cast<Graphic*>(component.get()); graphic && graphic->Hittable) return true;
        if (dynamic_cast<IPointerHandler*>(component.get())) return true;
    }
    return false;
}

// Twice the area of the triangle: positive when the point lies to the left of the way from a to b.
static float SideOf(Vec2 a, Vec2 b, Vec2 point) { return (b.X - a.X) * (point.Y - a.Y) - (b.Y - a.Y) * (point.X - a.X); }

// Whether the point lies in the object's rectangle as it is seen.
static bool Covers(const Screen& screen, const Visible& visible, Vec2 point) {
    Rect rect = visible.Object->Rect();
    if (rect.Size.X <= 0 || rect.Size.Y <= 0) return false;
    Vec2 corners[] = {rect.Min, {rect.Max().X, rect.Min.Y}, rect.Max(), {rect.Min.X, rect.Max().Y}};
    for (auto& corner : corners) corner = screen.PixelsOf(visible.Layer, visible.Place.At(corner));
    float turn = SideOf(corners[0], corners[1], corners[2]);                // negative for what is seen from behind
    for (int i = 0; i < 4; i++)
        if (SideOf(corners[i], corners[(i + 1) % 4], point) * turn < 0) return false;
    return turn != 0;
}

static bool InHole(const Screen& screen, const VisibleObjects& objects, const Visible& visible, Vec2 point) {
    auto* hole = visible.Object->TryGet<Hole>();
    auto* around = hole ? hole->Seen(objects) : nullptr;
    return around && Covers(screen, *around, point);
}

std::vector<Ref<Object>> Input::HitsAt(Vec2 position) const {
    auto& screen = world.The<Screen>();
    std::unordered_map<const Visible*, bool> masks;
    auto inMasks = [&](auto& self, const Visible* mask) -> bool {
        if (!mask) return true;
        auto [known, isNew] = masks.try_emplace(mask, true);
        if (isNew) known->second = Covers(screen, *mask, position) && self(self, mask->Mask);
        return masks[mask];
    };
    std::vector<Ref<Object>> hits;
    VisibleObjects objects(world.Root);
    for (auto* visible : objects)
        if (visible->Touchable && visible->Layer != Layer::Offscreen && Covers(screen, *visible, position) &&
            inMasks(inMasks, visible->Mask) && StopsTouches(*visible->Object) && !InHole(screen, objects, *visible, position))
            hits.push_back(visible->Object);
    std::ranges::reverse(hits);
    return hits;
}

// --- touches ------------------------------------------------------------------------------------------------------------

void Input::Queue(Report report) {
    bool goesOn = report.What == Kind::Move && !reports.empty() && reports.back().What == Kind::Move;
    if (goesOn) reports.back() = std::move(report);
    else reports.push_back(std::move(report));
}

void Input::RunFrame() {
    released.clear();
    for (auto& report : std::exchange(reports, {})) Handle(report);
}

void Input::Handle(const Report& report) {
    switch (report.What) {
    case Kind::Press: return Begin(report.Position);
    case Kind::Move: return Continue(report.Position);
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
    auto own = touch;                                                       // a handler may reset it
    own->Event.Position = own->Event.PressPosition = position;
    Enter(front);
    Select(HandlerOf<IFocus>(front));
    own->Dragged = HandlerOf<IDrag>(front);
    if (auto clicked = HandlerOf<IPointerClick>(front); !clicked || IsMeant(*clicked, position)) {
        own->Clicked = clicked;
        own->Pressed = HandlerOf<IPointerDown>(front);
    }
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
        if (!own->Dragged || touch != own || moved.Length() < dragThreshold * world.The<Screen>().Scale()) return;
        event.Dragging = true;
        event.Delta = moved;                                                // all of it, so the direction is clear
        if (own->Pressed != own->Dragged) {                                 // a button on a list: it is the list that is meant
            own->Clicked = {};
            if (auto pressed = std::exchange(own->Pressed, {})) Tell<IPointerUp>(*pressed, event);
        }
        if (own->Dragged) Tell<IBeginDrag>(*own->Dragged, event);
    }
    if (own->Dragged && touch == own) Tell<IDrag>(*own->Dragged, event);
}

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
            lastClick = {clicked->Path(), position, world.Time.Unscaled};
            Tell<IPointerClick>(*clicked, own->Event);
        }
    }
    if (auto dragged = std::exchange(own->Dragged, {}); dragged && own->Event.Dragging) Tell<IEndDrag>(*dragged, own->Event);
    if (touch != own) return;
    Enter({});
    touch = {};
}

bool Input::IsMeant(const Object& clicked, Vec2 position) const {
    constexpr double doubleTap = 0.35;                                      // seconds
    constexpr float fingertip = 40;                                         // canvas units
    bool isSecond = lastClick.Time >= 0 && world.Time.Unscaled - lastClick.Time < doubleTap &&
                    (position - lastClick.Position).Length() < fingertip * world.The<Screen>().Scale();
    return !isSecond || clicked.Path() == lastClick.Path;
}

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
        try {
            call(*focus);
        } catch (...) { LogCaught("The focus"); }
    }
}

void Input::Select(Ref<Object> object) {
    if (selected == object) return;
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
    if (used) taken.push_back(key);
}

void Input::KeyUp(Key key) {
    std::erase(down, key);
    if (std::erase(taken, key) == 0) released.push_back(key);
}

}
