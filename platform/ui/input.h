#pragma once

#include "platform/scene/world.h"

#include <algorithm>

namespace Qor::Platform {

// What is known of a touch while it lasts. Points are pixels from the lower left corner of the display.
struct PointerEvent {
    Vec2 Position, PressPosition;
    Vec2 Delta;                                                             // since the last step of this touch
    Vec2 Scroll;                                                            // of a wheel, in canvas units; up is positive
    bool Dragging = false;
    bool Used = false;
    Vec2 In(const Object& object) const { return object.ToLocal(Position).XY(); }     // the position, as the object's rectangle counts
};

// A touch goes to the object in front, or to the nearest one above it with a component that handles this kind of event. All such
// components of that object get it, and nobody else. Entering and leaving is told to every object above as well.
struct IPointerHandler {
    virtual ~IPointerHandler() = default;
};
#define QOR_POINTER_HANDLER(Interface, Method)                                                                                             \
    struct Interface : virtual IPointerHandler {                                                                                           \
        virtual void Method(PointerEvent& event) = 0;                                                                                      \
        void Handle(PointerEvent& event) { Method(event); }                                                                                \
    };
QOR_POINTER_HANDLER(IPointerDown, OnPointerDown)
QOR_POINTER_HANDLER(IPointerUp, OnPointerUp)                                // to whom the press went
QOR_POINTER_HANDLER(IPointerClick, OnPointerClick)                          // pressed and released over the same object
QOR_POINTER_HANDLER(IPointerEnter, OnPointerEnter)
QOR_POINTER_HANDLER(IPointerExit, OnPointerExit)
QOR_POINTER_HANDLER(IPotentialDrag, OnPotentialDrag)                        // a press where a drag may begin
QOR_POINTER_HANDLER(IBeginDrag, OnBeginDrag)
QOR_POINTER_HANDLER(IDrag, OnDrag)
QOR_POINTER_HANDLER(IEndDrag, OnEndDrag)
QOR_POINTER_HANDLER(IScrollWheel, OnScroll)

ENUM(Key, uint8_t, Back, Enter, Backspace, Delete, Left, Right, Home, End, Space)

// A component that can have the focus: the last one pressed. It gets what is typed.
struct IFocus : virtual IPointerHandler {
    virtual void OnSelect() = 0;
    virtual void OnDeselect() = 0;
    virtual void OnText(std::string_view) {}
    virtual bool OnKey(Key) { return false; }                               // true: nobody else gets it
};

// Touches and keys of a world. One finger counts; a second one is not reported. What is clicked must have been in front under the
// finger for a moment: what has just come to light there, or moved there, isn't meant. Nor is anything else than before by the
// second click of a double tap.
class Input {
public:
    explicit Input(World& world);

    // From the window or a test; everything takes effect in the next frame, in its order.
    void Press(Vec2 position) { Queue({Kind::Press, position}); }
    void Move(Vec2 position) { Queue({Kind::Move, position}); }
    void Release(Vec2 position) { Queue({Kind::Release, position}); }
    void Wheel(Vec2 position, Vec2 scroll) { Queue({Kind::Wheel, position, scroll}); }
    void Type(std::string text) { Queue({.What = Kind::Text, .Text = std::move(text)}); }
    void PressKey(Key key) { Queue({.What = Kind::KeyDown, .Pressed = key}); }
    void ReleaseKey(Key key) { Queue({.What = Kind::KeyUp, .Pressed = key}); }

    std::vector<Ref<Object>> HitsAt(Vec2 position) const;                   // front first
    bool IsAtRest(Vec2 position) const;                                     // a click there would be taken as meant
    bool IsMeant(const Object& clicked, Vec2 position) const;               // by a click there: it hasn't just come
    bool IsTouched() const { return touch || hasBegun; }                    // also by a touch that is over before the frame is
    bool AnyKey() const { return !down.empty(); }
    bool WasReleased(Key key) const { return std::ranges::count(released, key) > 0; }    // in this frame
    void IgnoreSecondTap() { lastClick.Clicked = {}; }                      // what is clicked now means something else then
    void DelaySecondTap() { lastClick.Guarded = 0.85; }                     // who had to read before the first one is slower
    void ChangeMeaning(const Object& object) { if (lastClick.Clicked == &object) IgnoreSecondTap(); }      // of a click there
    void Renew(Object& shown);                                              // it shows something else from now on, to be read before a click
    void Reset();                                                           // forgets the present touch and keys: no click, no more drags
    void Select(Ref<Object> object);                                        // gives the focus to it, or takes it away
    Ref<Object> Selected() const { return selected; }

    // Hands an event to all components of one object that handle it, or to the nearest object above that has any.
    template<class Handler>
    static void Tell(const Object& object, PointerEvent& event);
    template<class Handler>
    static Ref<Object> HandlerOf(Ref<Object> object);
private:
    enum class Kind : uint8_t { Press, Move, Release, Wheel, Text, KeyDown, KeyUp };
    struct Report {
        Kind What;
        Vec2 Position, Scroll;
        std::string Text;
        Key Pressed = {};
    };
    struct Touch {
        PointerEvent Event;
        Ref<Object> Pressed, Clicked, Dragged;                              // who gets the release, the click and the drag
        std::vector<Ref<Object>> Entered;
    };
    struct Click {
        Ref<Object> Clicked;                                                // nobody when it has gone since
        Vec2 Position;
        double Time = -1, Guarded = 0.45;                                   // seconds in which a second one is part of it
    };
    void Queue(Report report);
    void RunFrame();
    void Handle(const Report& report);
    void Begin(Vec2 position);
    void Continue(Vec2 position);
    void Finish(Vec2 position, bool clicks);
    void Remember();
    bool IsSecondTap(Vec2 position) const;
    bool IsKnown(const Object& clicked, Vec2 position) const;
    void Enter(Ref<Object> front);
    void KeyDown(Key key);
    void KeyUp(Key key);
    template<class Call>
    void TellFocus(Call call);
    World& world;
    std::vector<Report> reports;
    std::vector<Key> down, taken, released;                                 // taken: by whoever has the focus
    std::shared_ptr<Touch> touch;
    bool hasBegun = false;                                                  // a touch, in this frame
    Click lastClick;
    std::vector<std::pair<Ref<Object>, double>> renewed;                    // in the last moments, and when
    struct Past;
    std::shared_ptr<Past> past;                                             // what lay where in the last moments
    Ref<Object> selected;
};

template<class Handler>
void Input::Tell(const Object& object, PointerEvent& event) {
    for (auto& handler : object.GetAll<Handler>()) {
        auto* component = dynamic_cast<Component*>(handler.Get());
        if (!component || !component->ActiveAndEnabled()) continue;
        try {
            handler->Handle(event);
        } catch (...) { LogCaught(object.Path()); }
    }
}

template<class Handler>
Ref<Object> Input::HandlerOf(Ref<Object> object) {
    for (auto* own = object.Get(); own; own = own->Parent())
        for (auto& handler : own->GetAll<Handler>())
            if (dynamic_cast<Component&>(*handler).ActiveAndEnabled()) return own;
    return {};
}

}
