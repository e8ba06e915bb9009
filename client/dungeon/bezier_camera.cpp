#include "client/dungeon/bezier_camera.h"

#include "client/missing.h"

namespace Qor::Client {

Platform::Running BezierCamera::MoveToNextRoom() { return Missing(); }
float BezierCamera::Progress() const { return Missing(); }
void BezierCamera::SetPitch(std::optional<float> degrees) { Missing(); }

}
