/*
 * Dresses a corridor as it awakes: the mesh comes from a list shared through the world, built with
 * Mason only when theme and light are new, and torches are then set along both sides.
 */
#include "art/corridor.h"

#include "art/mason.h"
#include "platform/scene/pools.h"

#include <algorithm>

namespace Qor::Art {

using namespace Platform;

// Stretches of a theme are all alike in the same light, and much work.
struct BuiltStretches {
    struct Stretch {
        std::string Theme;
        SceneLight Light;
        std::shared_ptr<const Mesh> Mesh;
    };
    explicit BuiltStretches(World&) {}
    std::vector<Stretch> All;
};

void Corridor::Awake() {
    auto settings = Owner().InParents<SceneSettings>(true);
    // Only the SceneLight part is copied, so fog and glow never force another mesh.
    SceneLight light = settings ? *settings : SceneLight();
    auto& built = World().The<BuiltStretches>().All;
    auto known = std::ranges::find_if(built, [&](auto& stretch) { return stretch.Theme == Theme && stretch.Light == light; });
    // insert returns the new element's place, so known stays valid even if the vector moves.
    if (known == built.end())
        known = built.insert(known, {Theme, light, std::make_shared<Platform::Mesh>(Mason(PictureName(Theme), light).Build())});
    Mesh = known->Mesh;
    if (Torch.empty()) return;
    for (float z = firstLamp; z < Length; z += lampDistance)
        for (float side : {-1.0f, 1.0f}) {
            auto& torch = World().The<Templates>().Make(Torch, Owner());
            torch.SetLocalScale(Vec3(1, 1, 1) * CanvasUnit);
            torch.SetLocalPosition({side * lampAside, lampHeight + 0.35f, z});
        }
}

}
