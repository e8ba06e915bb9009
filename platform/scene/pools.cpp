/*
 * Reuses objects made from templates: Spawn takes an idle one or makes it, resets it and switches
 * it on, and Despawn switches it off and parks it under the pool's holder. An Origin component on
 * each made object records its pool, its template and the state to restore, and its Out flag tells
 * whether the object is in use. PooledInstance adds a tree of uses on top, whose Despawn returns
 * the nested objects before its own.
 */
#include "platform/scene/pools.h"

#include "core/log.h"

#include <algorithm>

namespace Qor::Platform {

// What an object from a pool was like when it was made.
struct Pool::Origin : Component {
    Ref<Object> Holder;
    std::string TemplateName, ObjectName;
    Quat Rotation;
    Vec3 Scale;
    bool Out = false;
};

Pool::Pool(World& world, std::string name) : world(world), name(name), holder(world.Root.AddChild("Pool " + name)) {}

Pool::~Pool() {
    if (holder) holder->Destroy();
}

void Pool::Add(const std::string& templateName, std::string templateId, int preload, int frames) {
    if (Has(templateName)) return;
    kinds[templateName].TemplateId = std::move(templateId);
    // Owned by the holder, so the routine, which uses this pool, ends when the pool destroys it.
    // Its first step runs at once: with frames at 1 everything is made before Add returns.
    if (preload > 0) world.Coroutines.Start("Preload " + name, Preload(templateName, preload, std::max(frames, 1)), *holder);
}

Routine Pool::Preload(std::string templateName, int count, int frames) {
    for (int frame = 0, ready = 0; frame < frames; frame++) {
        if (frame > 0) co_yield Nothing;
        // A count of 10 over 4 frames gives totals of 2, 5, 7 and 10; the last is the full count
        // whatever the rounding.
        for (int wanted = count * (frame + 1) / frames; ready < wanted; ready++) kinds.At(templateName).Idle.push_back(Make(templateName));
    }
}

Object& Pool::Make(const std::string& templateName) {
    auto& make = world.The<Templates>().Make;
    if (!make) throw std::logic_error("Nobody makes objects from templates.");
    auto& object = make(kinds.At(templateName).TemplateId, world.Workshop);
    auto& origin = object.Add<Origin>();
    origin.Holder = holder;
    origin.TemplateName = templateName;
    origin.ObjectName = object.Name;
    origin.Rotation = object.LocalRotation();
    origin.Scale = object.LocalScale();
    object.SetActive(false);
    object.SetParent(*holder);
    return object;
}

Object& Pool::Spawn(const std::string& templateName, Object& parent) {
    if (!Has(templateName)) Add(templateName, name + "/" + templateName);
    auto& idle = kinds.At(templateName).Idle;
    Ref<Object> object;
    while (!object && !idle.empty()) {                                      // some may have been destroyed
        object = idle.back();
        idle.pop_back();
    }
    if (!object) object = Make(templateName);
    auto& origin = *object->Get<Origin>();
    origin.Out = true;
    object->Name = origin.ObjectName;
    object->SetLocalRotation(origin.Rotation);
    object->SetLocalScale(origin.Scale);
    object->Pose = nullptr;
    // Assigns the same value, but setting the place hands an object that code had positioned back
    // to layout.
    object->SetPlace(object->Place());
    object->SetParent(parent);
    // The object is still switched off here, hence true: without it the search would return
    // nothing.
    for (auto& component : object->AllInChildren<ISpawned>(true)) component->OnSpawned();
    object->SetActive(true);
    return *object;
}

Pool::Origin* Pool::OriginOf(const Object& object) const {
    auto* origin = object.TryGet<Origin>();
    return origin && origin->Holder == holder && !object.IsDestroyed() ? origin : nullptr;
}

bool Pool::IsSpawned(const Object& object) const {
    auto* origin = OriginOf(object);
    return origin && origin->Out;
}

bool Pool::Despawn(Object& object) {
    // A second call ends here, so one object cannot stand twice in Idle and be spawned for two
    // users.
    if (!IsSpawned(object)) return false;
    auto& origin = *OriginOf(object);
    origin.Out = false;
    // Otherwise the parent would still list it and could despawn it during its next use.
    if (auto* instance = object.TryGet<PooledInstance>()) instance->LeaveParent();
    object.SetActive(false);
    object.SetParent(*holder);
    kinds.At(origin.TemplateName).Idle.push_back(object);
    return true;
}

Pool& Pools::operator[](const std::string& name) {
    if (auto* pool = pools.Find(name)) return *pool;
    return pools.Add(name, world, name);
}

// --- PooledInstance ---------------------------------------------------------------------------------------------------

void PooledInstance::Init(std::string poolName) {
    PoolName = std::move(poolName);
    nestedInstances.clear();
}

void PooledInstance::Init(std::string poolName, PooledInstance& parent) {
    Init(std::move(poolName));
    LeaveParent();
    ParentInstance = parent;
    parent.AddNestedInstance(*this);
}

void PooledInstance::LeaveParent() {
    if (ParentInstance) std::erase(ParentInstance->nestedInstances, Ref<PooledInstance>(this));
    ParentInstance = nullptr;
}

void PooledInstance::Despawn() {
    static constexpr auto gone = "Attempted to remove component from a destroyed gameobject";
    if (IsDestroyed()) return ClientLog.Warning(gone);
    LeaveParent();
    // The list is emptied first, because each nested Despawn calls LeaveParent, which erases from
    // it and would disturb this loop.
    for (auto& nested : std::exchange(nestedInstances, {})) {
        if (nested) nested->Despawn();
        else ClientLog.Warning(gone);
    }
    RemoveComponents();
    auto* pool = World().The<Pools>().Find(PoolName);
    // An object that the pool does not take, for instance one made elsewhere, is destroyed as
    // well.
    if (!pool || !pool->Despawn(Owner())) Owner().Destroy();
}

void PooledInstance::RemoveComponents() {
    auto* actor = World().Types.Find("BattleActor");                        // battles add it to a card for one fight
    if (auto* component = actor ? actor->On(Owner()) : nullptr) component->Destroy();
}

}
