#include "client/dungeon/dungeon.h"

#include "client/dungeon/bezier_camera.h"
#include "client/missing.h"

namespace Qor::Client {

Dungeon::Dungeon(Platform::Object& place) : place(place) {}
Dungeon::~Dungeon() = default;
void Dungeon::Build(const std::string& scene, int32_t rooms) { Missing(); }
Platform::Object& Dungeon::Room(int32_t index) const { return Missing().In(place->World()); }
BezierCamera& Dungeon::Camera() const { return Missing().In(place->World()); }
Platform::Running Dungeon::EnterFort() { return Missing(); }
void Dungeon::Shake(float seconds, float amount) { Missing(); }

}
