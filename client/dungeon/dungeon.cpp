/*
 * Builds a corridor of equal stretches along Z, with rooms in their middles, and rails through
 * them for the camera. The rails carry callbacks: as the camera passes a node they lead back into
 * Pass, which switches stretches on and off through Enter and triggers the animators waiting for
 * that node. Jumps call no nodes, so Jump calls Enter itself. PlaceRooms depends on the display
 * and on the camera's pitch and runs again when either changes.
 */
#include "client/dungeon/dungeon.h"

#include "art/corridor.h"
#include "client/dungeon/camera_shake.h"
#include "client/shell/client_handler.h"
#include "client/shell/loading_bar.h"
#include "core/log.h"
#include "engine/game/game_exts.h"
#include "engine/game/metagame.h"
#include "platform/content/animator.h"
#include "platform/content/content.h"
#include "platform/ui/screen.h"

namespace Qor::Client {

using namespace Platform;
using Art::Corridor, Art::SceneSettings;

static constexpr auto builtInScene = "Dungeon/StoneTile";
static constexpr float eyeHeight = 3, roomPlace = Corridor::Length / 2;
static constexpr float tableHeight = 0.45f;                                 // of the display; the dungeon is seen above it
static constexpr float tallTableHeight = tableHeight * (1 - Screen::TallMarginShare);
static constexpr float view = 60, tallView = view * 1.18f;                  // degrees

Dungeon::Dungeon(Object& place) : place(place) {
    // The display may change before Build has run; PlaceRooms returns then, since there is no
    // camera.
    place.World().The<Screen>().Resized.Add<&Dungeon::PlaceRooms>(*this);
}

static Vec3 ToVec3(const std::vector<float>& steps) {
    if (steps.size() != 3) throw std::invalid_argument("Three steps are expected.");
    return {steps[0], steps[1], steps[2]};
}

void Node::SetPosition(const std::vector<float>& steps) { Position = ToVec3(steps); }
void Node::SetForwardTangent(const std::vector<float>& steps) { ForwardTangent = ToVec3(steps); }

void AnimatorNodeEvent::Execute() {
    if (auto clips = Get<Animator>()) clips->SetTrigger(triggerName);
}

// Steps the opening by hand, one step a frame, to pass its progress to the loading bar. A failure
// is logged and goes no further, so the caller carries on and MakeScene can fall back to the
// built-in scene. The bundle's name is taken by value because the routine outlives the call.
Routine OpenScenes(ClientHandler& hub, std::string bundle) {
    if (bundle.empty() || !hub.OpenBundle) co_return;
    auto message = hub.Game.Metagame().GetLocalization("loading.loading");
    try {
        for (auto opening = hub.OpenBundle(bundle); opening.Step();) {
            auto yielded = opening.Take();
            if (auto* progress = std::get_if<Progress>(&yielded)) hub.LoadingBar->Show(message, progress->Part);
            co_yield Nothing;
        }
    } catch (...) {
        Platform::LogCaught("The content bundle " + bundle);
    }
}

// The order matters: the rails read the stretches and count the rooms, and the rooms are placed by
// the camera's rotation. Enter(0) is called by hand because SetPath counts the first node as
// passed already.
void Dungeon::Build(const std::string& sceneId, int32_t roomCount) {
    MakeScene("Dungeon/" + sceneId, size_t(roomCount) + 1);                   // one more is seen behind the last room
    PlaceGate();
    MakeCamera();
    for (int32_t i = 0; i < roomCount; i++) rooms.push_back(place.World().The<Content>().Make("Dungeon/Room", place));
    camera->SetPath(LayRails());
    camera->PitchChanged.Add<&Dungeon::PlaceRooms>(*this);
    PlaceRooms();
    Enter(0);
}

// The scene as its bundle has it, and its last stretch again and again until there are enough.
void Dungeon::MakeScene(const std::string& id, size_t stretchCount) {
    auto& content = place.World().The<Content>();
    bool known = content.Has(id);
    if (!known) ClientLog.Error("There is no scene '{0}'", id);
    scene = content.Make(known ? id : builtInScene, place.World().Workshop);
    for (auto& corridor : scene->AllInChildren<Corridor>(true)) stretches.push_back(corridor->Owner());
    // Three rooms need four stretches: a scene that brings two gets its last one copied twice, and
    // a scene without a corridor starts from the built-in one.
    while (stretches.size() < stretchCount) {
        auto& workshop = place.World().Workshop;
        stretches.push_back(stretches.empty() ? content.Make(builtInScene, workshop) : content.Copy(*stretches.back(), workshop));
    }
    scene->SetParent(place);
    for (size_t i = 0; i < stretches.size(); i++) {
        stretches[i]->SetActive(false);
        if (!stretches[i]->IsBelow(*scene)) stretches[i]->SetParent(*scene);        // its light is there
        stretches[i]->SetLocalPosition({0, 0, float(i) * Corridor::Length});
    }
}

// The gate of a fort stands across the way, before its defenders.
void Dungeon::PlaceGate() {
    auto gate = place.Search("Gate");
    if (!gate) return;
    gate->SetLocalScale(Vec3(1, 1, 1) * CanvasUnit);
    gate->SetLocalPosition({0, 4, 12});
}

void Dungeon::MakeCamera() {
    camera = scene->InChildren<BezierCamera>(true);
    if (!camera) camera = place.AddChild("DungeonCamera").Add<BezierCamera>();
    auto& eye = camera->Owner().AddChild("Eye");                                      // shakes while the rails go on
    eye.Add<CameraShake>();
    auto& space = eye.Add<SpaceCamera>();
    auto settings = scene->InChildren<SceneSettings>(true);
    if (!settings) settings = scene->Add<SceneSettings>();
    space.Fog = settings->FogColor;
    space.FogStart = settings->FogStartDistance;
    space.FogEnd = settings->FogEndDistance;
    space.Glow = settings->Glow;
}

std::vector<RailNode> Dungeon::LayRails() {
    std::vector<RailNode> path;
    for (size_t i = 0; i < rooms.size(); i++) std::ranges::move(RailsOf(i), std::back_inserter(path));
    return path;
}

std::vector<RailNode> Dungeon::RailsOf(size_t stretch) {
    // Node 2 of a stretch and node 0 of the next are 2 units apart; two tangents of 0.6 fit in
    // there, two of 4 would overlap.
    static constexpr float end = 1, bend = 4, bendAtJoint = 0.3f * 2 * end;  // more would lead the camera back and forth there
    std::vector<RailNode> path;
    Vec3 begin(0, 0, float(stretch) * Corridor::Length);
    float places[] = {end, roomPlace, Corridor::Length - end};
    for (int32_t node = 0; node < 3; node++) {
        Vec3 ahead(0, 0, node == 2 ? bendAtJoint : bend), back(0, 0, node == 0 ? -bendAtJoint : -bend);
        Vec3 at = begin + Vec3(0, eyeHeight, places[node]);
        path.push_back({{at, ahead, back}, node == 1, 0, [this, stretch, node] { Pass(stretch, node); }});
    }
    for (auto& node : stretches[stretch]->AllInChildren<Node>(true)) {
        Vec3 at = begin + node->Position, ahead = node->ForwardTangent;
        // The backward tangent mirrors the forward one, so the path runs through the node without
        // a kink.
        path.push_back({{at, ahead, ahead * -1}, false, node->Speed, [node] { Pass(*node); }});
    }
    // SetPath takes the nodes in the order given, so those of the scene have to be sorted in among
    // the three fixed ones; at equal Z the fixed ones stay first.
    std::ranges::stable_sort(path, {}, [](auto& node) { return node.Position.Z; });
    return path;
}

void Dungeon::Pass(size_t stretch, int32_t node) {
    if (node == 0) Enter(stretch);
    // Events below a Node are left out here, as that node's own callback executes them.
    for (auto& event : stretches[stretch]->AllInChildren<AnimatorNodeEvent>())
        if (event->Node == node && !event->Owner().InParents<Node>()) event->Execute();
}

void Dungeon::Pass(const Node& node) {
    for (auto& event : node.Owner().AllInChildren<AnimatorNodeEvent>()) event->Execute();
}

// Only what the camera can see from anywhere in this stretch is there.
void Dungeon::Enter(size_t stretch) {
    static constexpr size_t ahead = 2;
    // Enter(3) leaves stretches 3, 4 and 5 active and switches off the rest, also those already
    // behind.
    for (size_t i = 0; i < stretches.size(); i++) stretches[i]->SetActive(i >= stretch && i <= stretch + ahead);
}

// Monsters stand where the camera sees them in their own size when it has arrived.
void Dungeon::PlaceRooms() {
    if (!camera) return;
    auto& world = place.World();
    auto& eye = *camera->Owner().InChildren<SpaceCamera>(true);
    auto& screen = world.The<Screen>();
    float table = screen.IsTall() ? tallTableHeight : tableHeight;
    eye.View = {{0, table}, {1, 1 - table}};
    eye.FieldOfView = screen.IsTall() ? tallView : view;
    for (size_t i = 0; i < rooms.size(); i++) {
        Vec3 at(0, eyeHeight, float(i) * Corridor::Length + roomPlace);
        // RotationAt answers with the pitch fully replaced, so the rooms stand right for the end
        // of the turn while the camera is still easing into it.
        Quat rotation = camera->RotationAt(at);
        rooms[i]->SetLocalScale(Vec3(1, 1, 1) * CanvasUnit);
        // The room covers the part of the display above the table: 0.55 of its height unless the
        // display is tall.
        rooms[i]->SetSize(screen.CanvasSize() * Vec2(1, 1 - table));
        rooms[i]->SetRotation(rotation);
        rooms[i]->SetPosition(at + rotation * Vec3(0, 0, eye.CanvasDistance()));
    }
}

Object& Dungeon::Room(int32_t index) const { return *rooms.at(size_t(index)); }

void Dungeon::Jump(bool ahead) {
    if (ahead) camera->JumpToNextRoom();
    else camera->JumpToPrevRoom();
    // A room in stretch 2 lies 2.5 lengths from the beginning, and cutting off the fraction gives
    // 2.
    Enter(size_t(camera->Owner().Position().Z / Corridor::Length));
}

Running Dungeon::GoOn() {
    if (auto gate = place.Search("Gate"))
        if (auto clips = gate->Get<Animator>()) clips->SetTrigger("Open");
    return camera->MoveToNextRoom();
}

void Dungeon::Shake(float seconds, float amount) { camera->Owner().InChildren<CameraShake>()->Shake(seconds, amount); }

}
