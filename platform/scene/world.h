#pragma once

#include "platform/scene/object.h"
#include "platform/scene/routines.h"
#include "platform/scene/signal.h"
#include "platform/scene/types.h"

#include <deque>
#include <functional>
#include <memory>
#include <optional>
#include <unordered_map>
#include <vector>

namespace Qor::Platform {

// The clocks of a world, set from outside by each frame.
struct Time {
    double Now = 0, Unscaled = 0, Real = 0;                                 // game time; the same without the scale; the device's time
    float Delta = 0, UnscaledDelta = 0;                                     // of this frame
    float Scale = 1;                                                        // of game time
    int CaptureRate = 0;                                                    // while pictures are recorded: frames in a second, however long they take
    int64_t Frame = 0;
};

// A scene with its objects, clocks and routines. Nothing is shared between two worlds.
class World {
    int32_t lastId = 0;                                                     // of an object; first, as the scene's roots take theirs from it
public:
    World();
    ~World();
    World(const World&) = delete;
    World& operator=(const World&) = delete;

    Platform::Time Time;
    Platform::Types Types;                                                  // first, so that it outlives the objects
    Platform::Coroutines Coroutines;
    Object& Root;                                                           // what hangs below it is the scene
    Object& Workshop;                                                       // switched off: things are built here, then moved to their place
    Object& Spares;                                                         // switched on, never seen: stand-ins for missing parts

    // One frame after the given time. Real time passes alike unless it is given.
    void Frame(double seconds, std::optional<double> realNow = {});

    // The steps of a frame that others fill, in this order. Components update and routines go on between Pointer and Clips,
    // late updates come after Clips.
    Signal<> Poll, Pointer, Clips, Layout, Draw;
    Signal<bool> Paused, Focused;                                           // the window's or device's

    void Post(std::function<void()> call) { posted.push_back(std::move(call)); }      // at the start of the next frame

    // Layout is asked for a round, and again while LayoutPending is set. Whatever reads a rectangle settles it first.
    std::function<void(Object&)> LayoutChanged;                             // its place, children, switches or size have changed
    bool LayoutPending = false;
    void SettleLayout() { if (LayoutPending && !settling) Settle(); }

    // The one T of this world, made with T(World&) when it is first asked for.
    template<class T>
    T& The() {
        static const size_t number = PartNumber();
        if (number >= parts.size()) parts.resize(number + 1);
        if (!parts[number]) {
            auto part = std::make_shared<T>(*this);
            parts[number] = part;
            made.push_back(std::move(part));
        }
        return *static_cast<T*>(parts[number].get());
    }

    Ref<Object> Find(std::string_view name) const;                          // an active object of that name, or an absolute "/Path/To/It"
    Ref<Object> Tagged(std::string_view tag) const;                         // an active object
    Ref<Component> Controller(const ComponentType& type);                   // the scene's only one of that type, switched on or not
private:
    friend class Object;
    friend class Component;
    static size_t PartNumber();
    void Settle();
    void ReportResized();
    void RunPosted();
    void Enlist(Component& component);
    void Dismiss(Component& component);
    void StartAndUpdate();
    void LateUpdate();
    void FreeDestroyed();

    bool inFrame = false, settling = false, layingOut = false, reporting = false, unsettled = false;
    std::deque<std::function<void()>> posted;
    std::vector<Component*> starting, updating;                             // the second with gaps for those that have gone
    std::vector<Object*> resized;
    std::unordered_map<const ComponentType*, Ref<Component>> controllers;
    std::vector<std::unique_ptr<Object>> destroyed;
    std::vector<std::unique_ptr<Component>> ended;
    std::vector<std::shared_ptr<void>> parts, made;
};

}
