/*
 * Files scene objects under text keys and finds them again. ObjectCacheInstance gathers the named
 * parts below its owner into a serialized list, which DeserializeCache copies into the maps of an
 * ObjectCache, where lookups happen. The list takes repeated keys, the maps don't.
 */
#include "client/shell/object_cache.h"

#include "core/log.h"

namespace Qor::Client {

using Platform::Object;
using Platform::Ref;

static constexpr std::string_view placeholderKey = "None";

// Prefix and name are joined without a separator, so the prefix brings its own dot: "Shop." and
// "Buy" give "Shop.Buy".
void CacheBase::AddToCache(Object& object, std::string_view name, std::string_view prefix) { Add(std::string(prefix).append(name), object); }

void CacheBase::TryAddToCache(Object& object, std::string_view name, std::string_view prefix) {
    if (object.IsNamed(name)) AddToCache(object, name, prefix);
}

void CacheBase::TryAddToCache(std::string_view objectName, Object& object, std::string_view name, std::string_view prefix) {
    TryAddToCache(objectName, object, name, name, prefix);
}

// Compares the given objectName, not the object's own, and files the object under the key instead
// of the name. A mismatch adds nothing and logs nothing.
void CacheBase::TryAddToCache(std::string_view objectName, Object& object, std::string_view name, std::string_view key, std::string_view prefix) {
    if (objectName == name) AddToCache(object, key, prefix);
}

// --- SerializedObjectCache, ObjectCacheInstance -----------------------------------------------------------------------

void SerializedObjectCache::Reset() {
    CachePairs.clear();
    GroupCachePairs.clear();
}

void SerializedObjectCache::Add(std::string key, Object& object) { CachePairs.push_back({std::move(key), object}); }
void SerializedObjectCache::AddCacheGroup(const std::string& key, CacheGroup group) { GroupCachePairs.push_back({key, std::move(group)}); }

OrderedMap<std::string, Ref<Object>> SerializedObjectCache::PairsToDictionary() const {
    OrderedMap<std::string, Ref<Object>> map;
    for (auto& [key, object] : CachePairs) map.Add(key, object);
    return map;
}

OrderedMap<std::string, CacheGroup> SerializedObjectCache::GroupsToDictionary() const {
    OrderedMap<std::string, CacheGroup> map;
    for (auto& [key, objects] : GroupCachePairs) map.Add(key, objects);
    return map;
}

// Goes depth first, a parent before its children, and also descends below parts without a dot. The
// parent passed in is not tested itself.
static void AddNamedParts(const Object& parent, SerializedObjectCache& cache) {
    for (size_t i = 0; i < parent.ChildCount(); i++) {
        auto& child = parent.Child(i);
        if (child.Name.find('.') != std::string::npos) cache.AddToCache(child, child.Name, "");
        AddNamedParts(child, cache);
    }
}

SerializedObjectCache& ObjectCacheInstance::SerializedCache() {
    // The parts are gathered once, on first use. Parts that appear later are not picked up, and a
    // Reset doesn't bring the gathering back.
    if (!std::exchange(filled, true)) AddNamedParts(Owner(), serializedCache);
    return serializedCache;
}

bool ObjectCacheInstance::IsCacheEmpty() { return SerializedCache().CachePairs.empty() && SerializedCache().GroupCachePairs.empty(); }

// --- ObjectCache ------------------------------------------------------------------------------------------------------

ObjectCache::~ObjectCache() {
    // The spares are children of the world's Spares object, so they would outlive this cache if
    // not destroyed here. Reset leaves them alone.
    for (auto& [key, spare] : spares)
        if (spare) spare->Destroy();
}

void ObjectCache::Reset() {
    Cache.Clear();
    GroupCache.Clear();
}

void ObjectCache::DeserializeCache(const SerializedObjectCache& serialized) {
    for (auto& [key, object] : serialized.CachePairs) {
        if (key == placeholderKey) continue;
        // The first object with a key wins and later ones are logged and dropped. A repeated group
        // key has no such check and makes Add throw.
        if (Cache.Contains(key)) ClientLog.Error("Object Cache already contains object with key {0}! Dublicates ahoy!", key);
        else Cache.Add(key, object);
    }
    for (auto& [key, objects] : serialized.GroupCachePairs) AddCacheGroup(key, objects);
}

Ref<Object> ObjectCache::TryGetCachedObject(const std::string& key) const {
    auto* found = Cache.Find(key);
    return found ? *found : nullptr;
}

Object& ObjectCache::GetCachedObject(const std::string& key) {
    if (auto found = TryGetCachedObject(key)) return *found;
    return Missing(key, "");
}

Object& ObjectCache::Missing(const std::string& key, const std::string& what) {
    // The first request creates an empty entry, which is then filled and logged. Later ones,
    // including a typed lookup that adds its component, get the same spare without another log.
    auto& spare = spares[key];
    if (!spare) {
        if (what.empty()) ClientLog.Error("Couldn't find a cached object with key {0}", key);
        else ClientLog.Error("The cached object with key {0} has no {1}", key, what);
        spare = world.Spares.AddChild(key);
    }
    return *spare;
}

void ObjectCacheData::Save(const OrderedMap<std::string, Ref<Object>>& map) {
    Keys.clear();
    Objects.clear();
    for (auto& [key, object] : map) {
        Keys.push_back(key);
        Objects.push_back(object);
    }
}

OrderedMap<std::string, Ref<Object>> ObjectCacheData::Load() const {
    OrderedMap<std::string, Ref<Object>> map;
    // Keys and objects belong together by index. With three keys and two objects, at(2) throws
    // std::out_of_range; surplus objects are ignored.
    for (size_t i = 0; i < Keys.size(); i++) map.Add(Keys[i], Objects.at(i));
    return map;
}

}
