/*
 * Moves its object along curves cut from one path at the rooms, and turns it towards a point ahead
 * of the room it is bound for. MoveToNextRoom sets moving and starts a routine that lasts as long
 * as this flag. The travel itself happens in LateUpdate: Go advances the distance, sets the speed
 * for the next frame and calls the nodes passed, then Follow brings the object there and detects
 * arrival. The index current names the curve ahead and equals the number of curves when the last
 * room is reached.
 */
#include "client/dungeon/bezier_camera.h"

#include "platform/scene/world.h"
#include "platform/ui/screen.h"

#include <algorithm>
#include <numbers>

namespace Qor::Client {

using namespace Platform;

static constexpr float changeRate = 2.5f;                                   // to another speed: part of the way in a second
static constexpr float slowest = 0.1f;                                      // of its speed
static constexpr float lookDistance = 15, lookDown = 0.12f;
static constexpr float tallPitch = -4;
static constexpr float pitchDelay = 1.4f, pitchTime = 1.2f;

static Vec3 Towards(Vec3 from, Vec3 to, float farthest) {
    Vec3 way = to - from;
    float length = way.Length();
    // This also covers a length of zero, which must not reach the division.
    return length <= farthest ? to : from + way * (farthest / length);
}

static Vec3 LookedAt(Vec3 from) { return from + Vec3(0, -lookDown, 1) * lookDistance; }

void BezierCamera::SetPath(std::vector<RailNode> path) {
    curves.clear();
    std::vector<RailNode> nodes;
    for (auto& node : path) {
        nodes.push_back(node);
        if (!node.IsRoom) continue;
        std::vector<BezierNode> points(nodes.begin(), nodes.end());
        // The room ends this curve and begins the next, so it goes into both; nodes behind the
        // last room belong to no curve.
        curves.push_back({std::exchange(nodes, {node}), Bezier(std::move(points))});
    }
    cruising = 0;
    if (!curves.empty()) Stand(0, 0);
    passed = 1;                                                             // it stands at the first
}

void BezierCamera::Stand(size_t curve, float place) {
    Owner().SetPosition(curves[curve].Rails.GetPoint(place));
    current = curve + size_t(place);
    passed = 0;
    distance = part = speed = 0;
    moving = false;
    Look(lookDistance * 10);
}

void BezierCamera::JumpToNextRoom() {
    if (current < curves.size()) Stand(current, 1);
}

void BezierCamera::JumpToPrevRoom() {
    // Standing at a stop it goes a whole curve back; once under way the distance is above 0 and it
    // returns to the beginning of this one.
    if (distance == 0 && current > 0) current--;
    if (current < curves.size()) Stand(current, 0);
}

Running BezierCamera::MoveToNextRoom() {
    if (current >= curves.size()) return {};
    moving = true;
    part = 0;
    return Coroutines().Start("MoveToNextRoom", Travelling());
}

Routine BezierCamera::Travelling() {
    while (moving) co_yield Nothing;
}

void BezierCamera::LateUpdate() {
    if (moving && !stopped) Go();
    else if (pitch) Look(0);
}

float BezierCamera::CruisingSpeed(size_t node) const {
    auto& nodes = curves[current].Nodes;
    return node + 1 < nodes.size() && nodes[node + 1].Speed > 0.01f ? nodes[node + 1].Speed : GlobalCameraSpeed;
}

float BezierCamera::Ease() const {
    float left = std::max(curves[current].Rails.Length() - distance, 0.0f), part = 1;
    if (distance < StartDistance) part = acceleration ? acceleration->At(distance / StartDistance) : std::sqrt(distance / StartDistance);
    else if (left < StopDistance) part = deceleration ? deceleration->At(1 - left / StopDistance) : std::sqrt(left / StopDistance);
    // With the square root alone the speed at distance 0 would be 0 and the camera would not set
    // out. Half a unit into a StartDistance of 2 the root gives 0.5, and so 0.55 of the cruising
    // speed.
    return slowest + (1 - slowest) * part;
}

void BezierCamera::Go() {
    auto& curve = curves[current];
    float seconds = Time().Delta;
    distance += seconds * speed;
    part = curve.Rails.PartAt(distance);
    size_t node = curve.Rails.GetNodeIndexAtPoint(part);
    cruising += (CruisingSpeed(node) - cruising) * std::min(seconds * changeRate, 1.0f);
    speed = Ease() * cruising;
    // The last node of a curve is not called here, as node is the beginning of a segment; a room
    // is called as the first node of the next curve.
    while (passed <= node)                                                  // several in a long frame
        if (auto& call = curve.Nodes[passed++].Passed) call();
    Follow(seconds * speed);
}

// It has arrived when it stands where the rails end, not when it could have been there.
void BezierCamera::Follow(float farthest) {
    static constexpr float near = 0.003f;
    auto& curve = curves[current];
    Vec3 aim = curve.Rails.GetPoint(part), before = Owner().Position();
    Owner().SetPosition(Towards(before, aim, farthest));
    bool arrived = distance >= curve.Rails.Length() && (aim - before).Length() <= std::max(farthest, near);
    if (!arrived) return Look(farthest * 2);
    Owner().SetPosition(curve.Nodes.back().Position);
    Look(lookDistance * 10);
    current++;
    passed = 0;
    distance = speed = 0;
    moving = !StopAtRooms && current < curves.size();
}

// --- where it looks -------------------------------------------------------------------------------------------------------

Quat BezierCamera::Turned(Vec3 direction, float replaced) const {
    Vec3 angles = Quat::Looking(direction).ToEuler();
    // Halfway from 350 to a pitch of 10 must be 0 and not 180, so angles above 180 are counted
    // from below zero.
    if (angles.X > 180) angles.X -= 360;
    angles.X = (angles.X + (World().The<Screen>().IsTall() ? tallPitch : 0)) * (1 - replaced) + pitch.value_or(0) * replaced;
    return Quat::Euler(angles);
}

Quat BezierCamera::RotationAt(Vec3 room) const { return Turned(LookedAt(room) - room, pitch ? 1 : 0); }

void BezierCamera::SetPitch(std::optional<float> degrees) {
    pitch = degrees;
    pitchSince = Time().Now + pitchDelay;
    Look(0);
    PitchChanged();
}

void BezierCamera::Look(float farthest) {
    if (current < curves.size()) lookingAt = Towards(lookingAt, LookedAt(curves[current].Nodes.back().Position), farthest);
    // Stays 0 until pitchSince, then rises to 1 within pitchTime. The cosine below softens both
    // ends: a quarter of the time gives about 0.15 of the turn.
    float replaced = pitch ? std::clamp(float(Time().Now - pitchSince) / pitchTime, 0.0f, 1.0f) : 0;
    Owner().SetRotation(Turned(lookingAt - Owner().Position(), (1 - std::cos(replaced * std::numbers::pi_v<float>)) / 2));
}

}
