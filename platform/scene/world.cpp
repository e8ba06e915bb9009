/*
 * Runs a scene frame by frame: clocks move first, then posted calls, input, starts, updates,
 * routines, layout and drawing follow in a fixed order. Components wait in a queue for their start
 * and hold a slot in the list of updates. What is destroyed during a frame is freed at its end, so
 * raw pointers to it hold until then.
 */
#include "platform/scene/world.h"

namespace Qor::Platform {

void RegisterSceneTypes(Types& t);                                          // scene_types.cpp

World::World()
    : Coroutines(*this), Root(*new Object(*this, "", nullptr)), Workshop(*new Object(*this, "Workshop", nullptr)),
      Spares(*new Object(*this, "Spares", nullptr)) {
    RegisterSceneTypes(Types);
    Root.active = Spares.active = true;
    Workshop.activeSelf = false;
    Spares.OwnLayer = Layer::Offscreen;
}

World::~World() {
    Coroutines.StopAll();
    for (auto* top : {&Root, &Workshop, &Spares}) {
        for (auto& child : top->Children())
            if (child) child->Destroy();                                    // else another one has taken it along
        while (!top->components.empty()) top->components.back()->Destroy();
        FreeDestroyed();
    }
    Coroutines.StopAll();
    for (auto* top : {&Root, &Workshop, &Spares}) delete top;
    // Drops only the second reference to each part; made holds the other, so the parts end in the
    // loop below.
    parts.clear();
    while (!made.empty()) made.pop_back();                                  // the newest first
}

// Numbers are given out per type for the whole program, so a T has the same index in every world,
// and parts may have empty places.
size_t World::PartNumber() {
    static size_t last = 0;
    return last++;
}

void World::Frame(double seconds, std::optional<double> realNow) {
    if (inFrame) throw std::logic_error("A frame cannot run inside another.");
    inFrame = true;
    if (Time.CaptureRate > 0) seconds = 1.0 / Time.CaptureRate;
    Time.Frame++;
    Time.UnscaledDelta = float(seconds);
    // With a Scale of 0.5, a frame of 0.02 seconds gives a Delta of 0.01 and an UnscaledDelta of
    // 0.02.
    Time.Delta = float(seconds * Time.Scale);
    Time.Unscaled += seconds;
    Time.Now += seconds * Time.Scale;
    Time.Real = realNow.value_or(Time.Real + seconds);
    LayoutPending |= std::exchange(unsettled, false);
    RunPosted();
    Poll();
    Pointer();
    StartAndUpdate();
    Coroutines.RunDue(Platform::Coroutines::Moment::Update);
    Clips();
    LateUpdate();
    SettleLayout();
    Draw();
    Coroutines.RunDue(Platform::Coroutines::Moment::EndOfFrame);
    FreeDestroyed();
    inFrame = false;
}

void World::RunPosted() {
    for (auto count = posted.size(); count > 0; count--) {                  // what they post themselves comes in the next frame
        auto call = std::move(posted.front());
        posted.pop_front();
        try {
            call();
        } catch (...) { LogCaught("A queued call"); }
    }
}

// --- components -------------------------------------------------------------------------------------------------------

void World::Enlist(Component& component) {
    if (!component.started && !std::exchange(component.queued, true)) starting.push_back(&component);
    if (component.slot >= 0 || !(component.updates || component.lateUpdates)) return;
    component.slot = int(updating.size());
    updating.push_back(&component);
}

void World::Dismiss(Component& component) {
    // The place is emptied, not erased, as a loop may be running over the list and the other slots
    // must stay right.
    if (component.slot >= 0) updating[size_t(std::exchange(component.slot, -1))] = nullptr;
}

void World::StartAndUpdate() {
    // The size is read anew each time, so what is enlisted by a Start still starts in this frame.
    for (size_t i = 0; i < starting.size(); i++) {
        auto& component = *starting[i];
        component.queued = false;
        if (!component.running) continue;
        // Set before the call, so that enlisting again from within Start does not queue it a
        // second time.
        component.started = true;
        component.Call(&Component::Start);
    }
    starting.clear();
    for (size_t i = 0, count = updating.size(); i < count; i++)
        if (auto* component = updating[i]; component && component->started && component->updates) component->Call(&Component::Update);
}

void World::LateUpdate() {
    for (size_t i = 0, count = updating.size(); i < count; i++)
        if (auto* component = updating[i]; component && component->started && component->lateUpdates)
            component->Call(&Component::LateUpdate);
    size_t kept = 0;
    // [A, null, B] becomes [A, B], and the slot of B goes from 2 to 1. One that no longer wants
    // updates gets -1, so Enlist can take it again.
    for (auto* component : updating) {
        if (!component) continue;
        component->slot = component->updates || component->lateUpdates ? int(kept) : -1;
        if (component->slot >= 0) updating[kept++] = component;
    }
    updating.resize(kept);
}

// --- layout -----------------------------------------------------------------------------------------------------------

void World::Settle() {
    static constexpr int mostRounds = 8;
    settling = true;
    for (int round = 0; LayoutPending && round < mostRounds; round++) {
        // Cleared before the round, so that a change made during it asks for another.
        LayoutPending = false;
        layingOut = true;
        Layout();
        layingOut = false;
        ReportResized();
    }
    unsettled |= std::exchange(LayoutPending, false);                       // the rest in the next frame
    settling = false;
}

void World::ReportResized() {
    // What changes size during layout is told after it; during a report, the running loop reaches
    // it.
    if (layingOut || reporting) return;
    reporting = true;
    for (size_t i = 0; i < resized.size(); i++) {
        auto& object = *resized[i];
        for (size_t k = 0; k < object.components.size(); k++) {
            auto& component = *object.components[k];
            if (component.running) component.Call(&Component::OnRectChanged);
        }
    }
    resized.clear();
    reporting = false;
}

// --- the end of what was destroyed --------------------------------------------------------------------------------------

void World::FreeDestroyed() {
    for (auto& spare : Spares.Children())
        for (auto& child : spare->Children()) child->Destroy();
    Coroutines.DropOrphans();
    // Freed components must not stay in the queue. The assignment yields false, so its negation
    // always holds and only serves to clear queued.
    std::erase_if(starting, [](Component* component) { return !component->running && !(component->queued = false); });
    // Destructors may add to both lists, hence the swap and the loop. Components, declared later,
    // go before the objects of the same round.
    while (!destroyed.empty() || !ended.empty()) {
        auto objects = std::exchange(destroyed, {});
        auto components = std::exchange(ended, {});
    }
}

// --- search -----------------------------------------------------------------------------------------------------------

template<class Condition>
static Ref<Object> FindActive(const Object& root, Condition condition) {
    // Goes level by level, so a match nearer to the root wins. The root itself is not tested, and
    // nothing below an inactive object is looked at.
    std::vector<Object*> level;
    auto add = [&](const Object& parent) {
        for (size_t i = 0; i < parent.ChildCount(); i++)
            if (parent.Child(i).Active()) level.push_back(&parent.Child(i));
    };
    add(root);
    for (size_t i = 0; i < level.size(); i++) {
        if (condition(*level[i])) return level[i];
        add(*level[i]);
    }
    return {};
}

Ref<Object> World::Find(std::string_view name) const {
    if (name.starts_with('/')) return Root.Find(name.substr(1));
    return FindActive(Root, [&](const Object& object) { return object.IsNamed(name); });
}

Ref<Object> World::Tagged(std::string_view tag) const {
    return FindActive(Root, [&](const Object& object) { return object.Tag == tag; });
}

Ref<Component> World::Controller(const ComponentType& type) {
    auto& known = controllers[&type];
    // A miss is not remembered: an empty reference leads to a new search.
    if (known) return known;
    for (auto* object : Root.Subtree())
        if (auto* component = type.On(*object)) return known = component;
    return {};
}

}
