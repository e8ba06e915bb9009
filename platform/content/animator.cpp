/*
 * Moves parts along the curves of clips and makes the calls that clips hold at certain seconds.
 * Triggers and values start clips as runs, which Advance carries on, once for each time that
 * ClipQueue is run, until they reach their length, are started anew or are disabled; loops have no
 * end of their own. Calls are not made on the spot: Owe puts them into the queue, whose Run
 * advances the animators first and makes the calls afterwards. A run that is cut short still owes
 * the rest of its calls.
 */
#include "platform/content/animator.h"

#include "core/log.h"

#include <algorithm>

namespace Qor::Platform {

// --- curves -------------------------------------------------------------------------------------------------------------

// Values without a second spread evenly between those that have one; the first lies at the start, the last at the end.
ClipCurve::ClipCurve(std::string_view text, float length) {
    // Cannot be mistaken for a written second, as those below 0 are refused.
    static constexpr float open = -1;
    for (auto& word : Words(text)) {
        size_t at = word.find('@');
        float second = at == word.npos ? open : ParseNumber<float>(std::string_view(word).substr(at + 1));
        // Put as a negation so that a second which is not a number is refused too.
        if (at != word.npos && !(second >= 0 && second <= length))
            throw std::invalid_argument(Format("{0} lies outside of the clip.", word));
        points.push_back({second, ParseNumber<float>(std::string_view(word).substr(0, at))});
    }
    if (points.empty()) throw std::invalid_argument("A curve has no values.");
    // A single value is front and back at once. It gets second 0 here, and the curve is the same
    // everywhere.
    if (points.front().Second == open) points.front().Second = 0;
    if (points.back().Second == open) points.back().Second = length;
    for (size_t i = 1, before = 0; i < points.size(); i++) {
        if (points[i].Second == open) continue;
        if (points[i].Second < points[before].Second) throw std::invalid_argument("The seconds of a curve must grow.");
        // The values "0 1 2@1 5" with a length of 2 lie at 0, 0.5, 1 and 2: the open one is
        // halfway between its fixed neighbours.
        for (size_t k = before + 1; k < i; k++)
            points[k].Second = points[before].Second + (points[i].Second - points[before].Second) * float(k - before) / float(i - before);
        before = i;
    }
}

float ClipCurve::At(float second) const {
    // Strictly later, so the point before is never at the same second as next and the division
    // below is not by zero. Two points at one second make a jump, and the later one counts from
    // there on.
    auto next = std::ranges::find_if(points, [&](const Point& point) { return point.Second > second; });
    if (next == points.end()) return points.back().Value;
    if (next == points.begin()) return next->Value;
    auto& before = next[-1];
    float part = (second - before.Second) / (next->Second - before.Second);
    // A quarter of the way gives 0.0625 * 2.5, about 0.16 of the difference; half the way gives
    // exactly half.
    return before.Value + (next->Value - before.Value) * part * part * (3 - 2 * part); // starts and ends slowly
}

Clip::Set PoseSetter(std::string_view curve) {
    static const std::pair<std::string_view, void (*)(Pose&, float)> setters[] = {
        {"x", [](Pose& pose, float value) { pose.Offset.X = value; }},  {"y", [](Pose& pose, float value) { pose.Offset.Y = value; }},
        {"scale", [](Pose& pose, float value) { pose.Scale = value; }}, {"alpha", [](Pose& pose, float value) { pose.Alpha = value; }},
        {"turn", [](Pose& pose, float value) { pose.Turn = value; }},
    };
    for (auto [name, set] : setters)
        if (name == curve)
            return [set = set](Object& part, float value) {
                if (!part.Pose) part.Pose = std::make_unique<Pose>();
                set(*part.Pose, value);
            };
    // An unknown name gives an empty function, which must not be called.
    return {};
}

// --- the animator -------------------------------------------------------------------------------------------------------

void Animator::Add(std::shared_ptr<const Clip> clip, Object& part) { clips.push_back({std::move(clip), part}); }

void Animator::SetTrigger(std::string_view name) {
    for (size_t i = 0; i < clips.size(); i++)
        if (std::ranges::count(clips[i].Clip->On, name)) Start(i, name);
}

// The trigger has to be set first, because Ended only waits for runs that exist already.
Yielded Animator::Play(std::string_view name) {
    SetTrigger(name);
    return Ended(name);
}

Yielded Animator::Ended(std::string_view trigger) {
    auto ended = std::make_shared<bool>(false);
    // Holds no object, only a deleter. The runs share it, and when the last of them is destroyed
    // the flag is set. If no run took a copy, that happens on return, and the wait is over at
    // once. Loops are left out, as they would keep it waiting.
    std::shared_ptr<void> last(nullptr, [ended](void*) { *ended = true; }); // when all runs have let go of it
    for (auto& run : runs)
        if (run.Trigger == trigger && !clips[run.Number].Clip->Loop) run.Waiting.push_back(last);
    return WaitFor{ended};
}

void Animator::Start(size_t number, std::string_view trigger) {
    auto clip = clips[number].Clip;
    // A disabled animator shows nothing, but the calls of the clip still count: all are owed at
    // once and no run is made. OnEnable restores what values have to show.
    if (!ActiveAndEnabled()) {
        size_t first = 0;
        return Owe(number, first, clip->Length);
    }
    auto old = std::ranges::find(runs, number, &Run::Number);
    if (old != runs.end()) {
        // The calls that the old run had not reached are owed before those of the new one.
        Owe(number, old->NextCall, clip->Length);
        runs.erase(old);
    }
    Run run{number, std::string(trigger), 0, 0, World().Time.Frame, std::vector<bool>(clip->Tracks.size()), {}};
    // Calls at second 0 are due now, and Begin takes the run away afterwards. Advance passes over
    // the run in this frame.
    Owe(number, run.NextCall, 0);
    for (auto& change : Begin(std::move(run))) change();
}

// Shows a clip as if it had been played before: a loop from its start, any other at its end. All
// calls count as made, so none is owed; a loop makes them again from its second round.
void Animator::Restore(size_t number, std::string_view trigger) {
    auto clip = clips[number].Clip;
    float second = clip->Loop ? 0 : clip->Length;
    Run run{number, std::string(trigger), second, clip->Calls.size(), World().Time.Frame, std::vector<bool>(clip->Tracks.size()), {}};
    for (auto& change : Begin(std::move(run))) change();
}

// It takes over the curves that it shares with others.
std::vector<Animator::Change> Animator::Begin(Run run) {
    // The new run is not in the list yet and cannot take curves from itself. The others lose only
    // the tracks of the same name on the same part, and go on with the rest and with their calls.
    auto& own = clips[run.Number];
    for (auto& other : runs) {
        if (clips[other.Number].Part != own.Part) continue;
        auto& tracks = clips[other.Number].Clip->Tracks;
        for (size_t i = 0; i < tracks.size(); i++)
            if (std::ranges::count(own.Clip->Tracks, tracks[i].Name, &Clip::Track::Name)) other.Lost[i] = true;
    }
    std::vector<Change> changes;
    Collect(run, changes);
    // A restored clip at its end and a clip of length 0 only make their changes. A loop of length
    // 0 in the list would never leave the while in Advance.
    if (run.Second < own.Clip->Length) {
        runs.push_back(std::move(run));
        World().The<ClipQueue>().Add(*this);
    }
    return changes;
}

// What values have done to its parts was lost while it was hidden.
void Animator::OnEnable() {
    for (size_t i = 0; i < clips.size(); i++) {
        auto& conditions = clips[i].Clip->While;
        // The first condition that holds is enough, and its text becomes the trigger of the run.
        auto condition = std::ranges::find_if(conditions, [&](auto& own) { return own.Holds(GetInt(own.Name)); });
        if (condition != conditions.end()) Restore(i, condition->Text);
    }
    // Comes after the restoring, so that clips started here take over the curves they share with
    // restored ones.
    SetTrigger("start");
}

// Moves next past the calls up to and including this second, so asking again for the same second
// owes nothing twice. It stops at the first later call and so needs them ordered by their seconds.
void Animator::Owe(size_t number, size_t& next, float second) {
    auto& clip = clips[number].Clip;
    for (; next < clip->Calls.size() && clip->Calls[next].Second <= second; next++)
        World().The<ClipQueue>().Owe(Owner(), clip, clip->Calls[next]);
}

void Animator::Collect(const Run& run, std::vector<Change>& changes) const {
    auto& own = clips[run.Number];
    for (size_t i = 0; i < own.Clip->Tracks.size(); i++)
        if (!run.Lost[i]) changes.push_back({own.Clip, &own.Clip->Tracks[i], own.Part, run.Second});
}

void Animator::Change::operator()() const {
    if (!Part) return;
    // What one change throws is logged here, so that the changes after it are still made.
    try {
        Track->Put(*Part, Track->Curve.At(Second));
    } catch (...) {
        LogCaught(Part->Path() + ", " + Track->Name);
    }
}

void Animator::Advance(float seconds, int64_t frame) {
    std::vector<Change> changes;                                            // made last, since they may start other clips
    for (auto& run : runs) {
        // A run begun in this frame has shown its first values already and moves from the next
        // frame on.
        if (run.StartedIn == frame) continue;
        auto& clip = *clips[run.Number].Clip;
        run.Second += seconds * Speed;
        // A long frame may pass several rounds, each with its calls: with a length of 2, second
        // 1.5 and a step of 3, 4.5 is reached, two rounds are completed and 0.5 is left.
        while (clip.Loop && run.Second >= clip.Length) {
            Owe(run.Number, run.NextCall, clip.Length);
            run.Second -= clip.Length;
            run.NextCall = 0;
        }
        // Lands exactly on the end, so that the last values are collected before the run is
        // removed below.
        run.Second = std::min(run.Second, clip.Length);
        Owe(run.Number, run.NextCall, run.Second);
        Collect(run, changes);
    }
    // Destroying a run also lets go of what Ended waits for.
    std::erase_if(runs, [&](const Run& run) { return !clips[run.Number].Clip->Loop && run.Second >= clips[run.Number].Clip->Length; });
    for (auto& change : changes) change();
}

void Animator::OnDisable() {
    // The list is emptied first. Loops owe only what is left of their present round.
    for (auto& run : std::exchange(runs, {})) Owe(run.Number, run.NextCall, clips[run.Number].Clip->Length);
    for (auto& clip : clips)
        if (clip.Part) clip.Part->Pose = nullptr;
}

bool Animator::Playing(std::string_view trigger) const { return std::ranges::count(runs, trigger, &Run::Trigger) > 0; }

bool Animator::Makes(std::string_view trigger, std::string_view call) const {
    return std::ranges::any_of(clips, [&](const Own& own) {
        // Without a call the question is only whether the trigger starts a clip at all.
        return std::ranges::count(own.Clip->On, trigger) &&
               (call.empty() || std::ranges::any_of(own.Clip->Calls, [&](auto& made) { return made.Make.Text == call; }));
    });
}

// --- values -------------------------------------------------------------------------------------------------------------

Condition::Condition(std::string_view text) : Text(text) {
    // "!level>3" gives Opposite, the name level and an Above of 3. Text keeps the whole, as it
    // serves as the trigger of clips that the condition starts.
    Opposite = text.starts_with('!');
    if (Opposite) text.remove_prefix(1);
    size_t sign = text.find('>');
    Comparing = sign != text.npos;
    if (Comparing) Above = ParseNumber<int32_t>(text.substr(sign + 1));
    Name = TrimBlanks(text.substr(0, sign));
    if (Name.empty()) throw std::invalid_argument("A condition names no value.");
}

void Animator::ShowWhile(Condition condition, Object& part) {
    part.SetShown(condition.Holds(GetInt(condition.Name)));
    shown.emplace_back(std::move(condition), part);
}

// Starts no clips and returns the value before, by which SetInt sees what has changed. A name not
// used before counts as 0, as it does in GetInt.
int32_t Animator::Put(std::string_view name, int32_t value) {
    auto own = std::ranges::find(values, name, [](auto& entry) -> std::string_view { return entry.first; });
    if (own == values.end()) own = values.emplace(own, name, 0);
    for (auto& [condition, part] : shown)
        if (condition.Name == name && part) part->SetShown(condition.Holds(value));
    return std::exchange(own->second, value);
}

void Animator::SetInt(std::string_view name, int32_t value) {
    int32_t before = Put(name, value);
    // Only a condition that begins to hold starts its clip: with "level>3" a step from 2 to 5
    // does, one from 5 to 6 does not.
    auto begins = [&](const Condition& condition) { return condition.Name == name && condition.Holds(value) && !condition.Holds(before); };
    for (size_t i = 0; i < clips.size(); i++) {
        auto condition = std::ranges::find_if(clips[i].Clip->While, begins);
        if (condition != clips[i].Clip->While.end()) Start(i, condition->Text);
    }
}

int32_t Animator::GetInt(std::string_view name) const {
    for (auto& [own, value] : values)
        if (own == name) return value;
    return 0;
}

void Animator::SetController(const std::string& name) {
    if (!controller.empty()) SetBool(controller, false);
    controller = name;
    SetBool(name, true);
}

void Animator::OnSpawned() {
    World().The<ClipQueue>().Forget(Owner());
    controller.clear();
    // Put and not SetInt, so the shown parts follow but no clip starts. The old list is taken out
    // first because Put adds the names to values again.
    for (auto& [name, value] : std::exchange(values, {})) Put(name, 0);
}

// --- calls --------------------------------------------------------------------------------------------------------------

ClipQueue::ClipQueue(World& world) : world(world) {
    world.Clips.Add([this] { Run(); });
}

void ClipQueue::Add(Animator& animator) {
    // The flag keeps an animator from being in the list twice, and so from advancing twice in a
    // frame.
    if (!std::exchange(animator.queued, true)) playing.push_back(animator);
}

// Who takes a call is settled now: when it is made, the object may be gone.
void ClipQueue::Owe(Object& from, const std::shared_ptr<const Clip>& clip, const Clip::Call& call) {
    auto receiver = call.Make.Receiver(from);
    if (!receiver) return ClientLog.Error("{0}: nobody takes the call {1}", from.Path(), call.Make.Text);
    auto* component = dynamic_cast<Component*>(receiver.Get());
    // A call is the object's own when its receiver is one of its components or no component at
    // all. Forget drops just those; calls that go to other objects are still made.
    owed.push_back({clip, &call, receiver, from.Id(), !component || &component->Owner() == &from});
}

void ClipQueue::Forget(const Object& from) {
    std::erase_if(owed, [&](const Owed& call) { return call.Own && call.From == from.Id(); });
}

void ClipQueue::Run() {
    static constexpr int mostCalls = 10000;                                 // in a frame, should clips start each other for ever
    // The list is taken out, since animators that go on, or are started meanwhile, are added to a
    // new one for the next time.
    for (auto& animator : std::exchange(playing, {})) {
        if (!animator) continue;
        // Cleared before Advance, so that a clip started during it can queue the animator again.
        animator->queued = false;
        animator->Advance(world.Time.Delta, world.Time.Frame);
        // Asked again, as the changes made in Advance may have destroyed it.
        if (animator && !animator->runs.empty()) Add(*animator);
    }
    for (int i = 0; i < mostCalls && !owed.empty(); i++) {
        // Taken out before it is made, because the call may itself add to the queue or remove from
        // it. What it adds is made in this same loop; beyond the limit it waits for the next Run.
        Owed call = std::move(owed.front());
        owed.pop_front();
        if (!call.Receiver) continue;
        try {
            call.Call->Make.Make(*call.Receiver);
        } catch (...) {
            LogCaught(call.Call->Make.Text);
        }
    }
}

void RegisterClipTypes(Types& t) {
    auto nearest = [](Object& object) -> Animator& { return *object.InParents<Animator>(true); };
    t.Add<Animator>("Animator").Field("Speed", &Animator::Speed);
    t.AddCall("SetTrigger", [=](const Strings& arguments) {                 // SetTrigger name
        // The arguments are checked here, when the call is built; the function returned only
        // carries the name to the nearest animator.
        if (arguments.size() != 1) throw std::invalid_argument("SetTrigger needs the name of a trigger.");
        return [=, name = arguments[0]](Object& object) { nearest(object).SetTrigger(name); };
    });
    t.AddCall("SetBool", [=](const Strings& arguments) {                    // SetBool name [0 or 1]
        if (arguments.empty() || arguments.size() > 2) throw std::invalid_argument("SetBool needs the name of a value.");
        // The name alone switches the value on.
        bool value = true;
        if (arguments.size() == 2) ReadText(arguments[1], value);
        return [=, name = arguments[0]](Object& object) { nearest(object).SetBool(name, value); };
    });
}

}
