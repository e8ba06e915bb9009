/*
 * Declares a component that keeps a list of idle copies for each string id and tracks by object id
 * which copies are out. Callers find it through Instance and set up a pool under an id. They then
 * take copies by that id or by the original, and give them back through DestroyOP.
 */
#pragma once

#include "core/ordered_map.h"
#include "platform/scene/world.h"

#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

namespace Qor::Platform {

// Pools of switched-off copies of any object, refilled in steps.
class ObjectPool : public Component {
public:
    using Objects = std::vector<Ref<Object>>;
    struct Placement { Vec3 Position; Quat Rotation; };

    // False when the world has none; one on a switched-off object is found too.
    static Ref<ObjectPool> Instance(Platform::World& world) { return world.Root.InChildren<ObjectPool>(true); }

    void Awake() override { pool = World().Root.AddChild("Object Pool"); }
    void InitializePool(Ref<Object> original, const std::string& objectId, int poolSize, int bufferSize);
    void IncreasePoolSize(const std::string& objectId, int amount);
    Ref<Object> InstantiateOP(std::string objectId, const Placement& placement = {});
    Ref<Object> InstantiateOP(const Object& original, const Placement& placement = {});
    void DestroyOP(Object& object, float delay);
    bool PoolExists(const std::string& objectId) const { return poolLists.Contains(objectId); }
    std::optional<Objects> GetPoolObjects(const std::string& objectId) const;
private:
    struct PoolList {
        Ref<Object> Original;
        int BufferSize;
        Objects Idle;
    };
    Routine Return(Ref<Object> object, float delay);
    static Routine DestroyLater(Ref<Object> object, float delay);
    Ref<Object> pool;
    OrderedMap<std::string, PoolList> poolLists;
    // The first maps an original to its pool, the second a copy that is out to the pool it returns
    // to.
    std::unordered_map<int32_t, std::string> objectIds, instantiatedObjects;        // by object id
};

}
