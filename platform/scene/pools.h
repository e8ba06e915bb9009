#pragma once

#include "core/ordered_map.h"
#include "platform/scene/world.h"

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace Qor::Platform {

// Who makes objects from content; the content files fill it in.
struct Templates {
    explicit Templates(World&) {}
    std::function<Object&(std::string_view id, Object& parent)> Make;       // std::invalid_argument when there is no such template
    std::function<Object&(const Object& original, Object& parent)> Copy;
};

// A component that must forget its last use when its object comes out of a pool again.
struct ISpawned {
    virtual ~ISpawned() = default;
    virtual void OnSpawned() = 0;
};

// Objects that are shown again and again, kept switched off in between.
class Pool {
public:
    Pool(World& world, std::string name);
    ~Pool();                                                                // with what it holds; who has the others destroys them
    // Serves the name with copies of a template, some of them made now or spread over the next frames. Does nothing for a
    // name that it serves already; one that was never added is the template "Pool/Name".
    void Add(const std::string& name, std::string templateId, int preload = 0, int frames = 1);
    bool Has(const std::string& name) const { return kinds.Contains(name); }
    Object& Spawn(const std::string& name) { return Spawn(name, *holder); }
    Object& Spawn(const std::string& name, Object& parent);                 // switched on, as new
    bool IsSpawned(const Object& object) const;
    bool Despawn(Object& object);                                           // false when it is not from here or back already
private:
    struct Kind {
        std::string TemplateId;
        std::vector<Ref<Object>> Idle;
    };
    struct Origin;
    Origin* OriginOf(const Object& object) const;
    Object& Make(const std::string& templateName);
    Routine Preload(std::string templateName, int count, int frames);
    World& world;
    std::string name;
    Ref<Object> holder;
    OrderedMap<std::string, Kind> kinds;
};

// The pools of a world, World().The<Pools>(): pools["Effects"].Spawn("RewardSparks").
class Pools {
public:
    explicit Pools(World& world) : world(world) {}
    Pool& operator[](const std::string& name);                              // made when first mentioned
    Pool* Find(const std::string& name) { return pools.Find(name); }
    void Destroy(const std::string& name) { pools.Erase(name); }
private:
    World& world;
    OrderedMap<std::string, Pool> pools;
};

// Remembers the pool that its object came from and the pooled objects nested in it, so that one call returns them all.
class PooledInstance : public Component {
public:
    std::string PoolName;
    Ref<PooledInstance> ParentInstance;

    void Init(std::string poolName);
    void Init(std::string poolName, PooledInstance& parent);
    void AddNestedInstance(PooledInstance& instance) { nestedInstances.push_back(instance); }
    void Despawn();                                                         // what is nested goes first; without its pool it is destroyed
    void RemoveComponents();                                                // those that only one use has added
    void LeaveParent();
private:
    std::vector<Ref<PooledInstance>> nestedInstances;
};

}
