/*
 * Keeps switched-off copies of an original object under a string id and hands them out instead of
 * making new ones. InitializePool creates the list and fills it; InstantiateOP takes the first
 * idle copy, switches it on and notes in instantiatedObjects which pool it belongs to. DestroyOP
 * reads that note to choose between returning the object and destroying it after the delay. Awake
 * must have run before copies are made, since they are parked below the object it creates.
 */
#include "platform/scene/object_pool.h"

#include "core/log.h"
#include "platform/scene/pools.h"

#include <algorithm>

namespace Qor::Platform {

void ObjectPool::InitializePool(Ref<Object> original, const std::string& objectId, int poolSize, int bufferSize) {
    static constexpr int defaultSize = 5;
    if (!original) return ClientLog.Error("Failed to initialize pool, object is null! Parameter: original");
    if (objectId.empty())
        return ClientLog.Error("Failed to initialize pool for object {0}, 'objectId' can't be null or empty! Parameter: objectId", original->Name);
    if (PoolExists(objectId))
        return ClientLog.Warning("Failed to initialize pool for object {0}, pool already exists for the Id '{1}'!", original->Name, objectId);
    if (poolSize < 1) {
        ClientLog.Warning("Can't initialize pool with size of {0}, using default size instead.", poolSize);
        poolSize = defaultSize;
    }
    // At least 1, because InstantiateOP refills an empty list by this number and then takes its
    // front.
    poolLists.Add(objectId, PoolList(original, std::max(1, bufferSize), {}));
    objectIds[original->Id()] = objectId;
    IncreasePoolSize(objectId, poolSize);
}

void ObjectPool::IncreasePoolSize(const std::string& objectId, int amount) {
    if (objectId.empty()) return ClientLog.Warning("Failed to increase pool size, objectId is null or empty!");
    auto* list = poolLists.Find(objectId);
    if (!list) return ClientLog.Warning("Failed to increase pool size, no object pool exists for the Id '{0}'!", objectId);
    // An idle copy is the model when there is one, so the pool can grow even if the original is
    // gone.
    Ref<Object> copied = list->Idle.empty() ? list->Original : list->Idle.front();
    auto name = copied->Name;
    for (int i = 0; i < amount; i++) {
        auto& copy = World().The<Templates>().Copy(*copied, World().Workshop);
        copy.Name = name;
        copy.SetActive(false);
        copy.SetParent(*pool);
        list->Idle.push_back(copy);
    }
}

Ref<Object> ObjectPool::InstantiateOP(std::string objectId, const Placement& placement) {
    // The replaced id is also the one recorded below, so the copy returns to the pool it was taken
    // from.
    if (objectId == "AbilityNoneHitEffect") objectId = "AbilityMeleeHitEffect";
    auto* list = poolLists.Find(objectId);
    if (!list) {
        ClientLog.Error("Failed to instantiate gameObject, no object pool with id '{0} could be found!", objectId);
        return {};
    }
    std::erase(list->Idle, nullptr);                                        // destroyed by somebody else
    if (list->Idle.empty()) IncreasePoolSize(objectId, list->BufferSize);
    auto object = list->Idle.front();
    list->Idle.erase(list->Idle.begin());
    object->SetActive(true);
    object->SetPosition(placement.Position);
    object->SetRotation(placement.Rotation);
    instantiatedObjects[object->Id()] = objectId;
    // With a BufferSize of 3 and 3 idle, taking one leaves 2, so 3 more are made; the next two
    // calls go from 5 to 4 and 3 without copying.
    if (int(list->Idle.size()) < list->BufferSize) IncreasePoolSize(objectId, list->BufferSize);
    return object;
}

Ref<Object> ObjectPool::InstantiateOP(const Object& original, const Placement& placement) {
    if (auto id = objectIds.find(original.Id()); id != objectIds.end()) return InstantiateOP(id->second, placement);
    ClientLog.Error("Failed to instantiate gameObject {0}, no pool id could be found. Make sure to initialize a pool for game objects before trying "
                    "to instantiating from an object pool!", original.Name);
    return {};
}

void ObjectPool::DestroyOP(Object& object, float delay) {
    Coroutines().Start("DestroyOP", instantiatedObjects.contains(object.Id()) ? Return(object, delay) : DestroyLater(object, delay));
}

Routine ObjectPool::Return(Ref<Object> object, float delay) {
    // Even a delay of 0 resumes in a later frame, so the object may be gone or returned by then.
    co_yield WaitSeconds(delay);
    if (!object) co_return;
    auto own = instantiatedObjects.find(object->Id());
    if (own == instantiatedObjects.end()) co_return;                        // is back already
    object->SetActive(false);
    object->SetParent(*pool);
    // Comes before the erase, which destroys the id that names the list.
    poolLists.At(own->second).Idle.push_back(object);
    instantiatedObjects.erase(own);
}

Routine ObjectPool::DestroyLater(Ref<Object> object, float delay) {
    co_yield WaitSeconds(delay);
    if (object) object->Destroy();
}

// Gives a copy of the idle list: no value means no such pool, an empty list that none is idle.
std::optional<ObjectPool::Objects> ObjectPool::GetPoolObjects(const std::string& objectId) const {
    auto* list = poolLists.Find(objectId);
    return list ? std::optional(list->Idle) : std::nullopt;
}

}
