#pragma once

#include "platform/scene/pools.h"
#include "platform/scene/view.h"

#include <deque>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace Qor::Platform {

// A number that changes over a clip: "0 24@0.3 0" is a list of values, some of them with their second.
class ClipCurve {
public:
    ClipCurve(std::string_view text, float length);                         // std::invalid_argument when it does not read
    float At(float second) const;
private:
    struct Point {
        float Second, Value;
    };
    std::vector<Point> points;
};

// Holds for some values of an animator: "Selected" for all but 0, "!Selected" for 0, "Boost>1".
struct Condition {
    explicit Condition(std::string_view text);
    std::string Text, Name;
    int32_t Above = 0;
    bool Comparing = false, Opposite = false;
    bool Holds(int32_t value) const { return (Comparing ? value > Above : value != 0) != Opposite; }
};

// A short animation of one part of an object, with the calls that it makes. All objects made from the same lines share it.
struct Clip {
    using Set = std::function<void(Object& part, float value)>;
    struct Track {
        std::string Name;                                                   // x, y, scale, alpha, turn, or "Component.Curve"
        ClipCurve Curve;
        Set Put;
        const ComponentType* Of = nullptr;                                  // whose curve it is
    };
    struct Call {
        float Second;
        BoundCall Make;
    };
    Strings On;                                                             // its triggers
    std::vector<Condition> While;                                           // the same, as it starts when one of them begins to hold
    float Length = 0;                                                       // seconds of game time
    bool Loop = false;
    std::vector<Track> Tracks;
    std::vector<Call> Calls;                                                // in their order
};
Clip::Set PoseSetter(std::string_view curve);                               // empty when no pose has such a curve

// Plays the clips of its object. A trigger starts its clips at once, beside those already running; there are no states. Every
// call of a started clip is made, also when the object is hidden or destroyed before: flows wait for such calls.
class Animator : public Component, public ITriggers, public ISpawned {
public:
    float Speed = 1;

    void SetTrigger(std::string_view name) override;                        // on a hidden object it only makes the calls
    Yielded Play(std::string_view name) override;                           // SetTrigger, and until its clips have ended
    Yielded Ended(std::string_view trigger);                                // those playing now: also when started anew, hidden, destroyed
    bool Makes(std::string_view trigger, std::string_view call) const override;
    bool Playing(std::string_view trigger) const;
    bool Playing() const { return !runs.empty(); }

    // Values decide which parts are seen, and start clips when they change. They may be set while the object is hidden.
    void SetInt(std::string_view name, int32_t value);
    void SetBool(std::string_view name, bool value) { SetInt(name, value); }
    int32_t GetInt(std::string_view name) const;
    bool GetBool(std::string_view name) const { return GetInt(name) != 0; }
    void SetController(const std::string& name);                            // sets this value, and clears that of the last one

    void Add(std::shared_ptr<const Clip> clip, Object& part);
    void ShowWhile(Condition condition, Object& part);

    void OnEnable() override;
    void OnDisable() override;
    void OnSpawned() override;
private:
    friend class ClipQueue;
    struct Own {
        std::shared_ptr<const Platform::Clip> Clip;
        Ref<Object> Part;
    };
    struct Run {                                                            // a clip that plays
        size_t Number;                                                      // in clips
        std::string Trigger;
        float Second = 0;
        size_t NextCall = 0;
        int64_t StartedIn;                                                  // the frame
        std::vector<bool> Lost;                                             // curves that a later clip has taken over
        std::vector<std::shared_ptr<void>> Waiting;                         // go with the run
    };
    struct Change {                                                         // of what a part looks like
        std::shared_ptr<const Platform::Clip> Clip;                         // keeps the track
        const Platform::Clip::Track* Track;
        Ref<Object> Part;
        float Second;
        void operator()() const;
    };
    void Start(size_t number, std::string_view trigger);
    void Restore(size_t number, std::string_view trigger);                  // as if it had been played
    std::vector<Change> Begin(Run run);
    int32_t Put(std::string_view name, int32_t value);                      // returns the old one
    void Advance(float seconds, int64_t frame);
    void Collect(const Run& run, std::vector<Change>& changes) const;
    void Owe(size_t number, size_t& next, float second);                    // the calls of a clip up to that second
    std::vector<Own> clips;
    std::vector<Run> runs;                                                  // the latest last
    std::vector<std::pair<std::string, int32_t>> values;
    std::vector<std::pair<Condition, Ref<Object>>> shown;
    std::string controller;
    bool queued = false;
};

// The clips that play in a world, and the calls that they have still to make.
class ClipQueue {
public:
    explicit ClipQueue(World& world);
    void Add(Animator& animator);
    void Owe(Object& from, const std::shared_ptr<const Clip>& clip, const Clip::Call& call);
    void Forget(const Object& from);                                        // calls to its own components
private:
    struct Owed {
        std::shared_ptr<const Platform::Clip> Clip;                         // keeps the call
        const Platform::Clip::Call* Call;
        Ref<Living> Receiver;
        int32_t From;
        bool Own;
    };
    void Run();
    World& world;
    std::vector<Ref<Animator>> playing;
    std::deque<Owed> owed;
};

void RegisterClipTypes(Types& types);

}
