#pragma once

#include "core/ordered_map.h"
#include "platform/scene/world.h"

#include <string>
#include <string_view>
#include <vector>

// How a controller holds the parts of its screens: by keys such as "MainMenu.FreeChests.Area", the controller's prefix
// directly followed by the part's name or by a short alias.
namespace Qor::Client {

using CacheGroup = std::vector<Platform::Ref<Platform::Object>>;

class CacheBase {
public:
    virtual ~CacheBase() = default;
    virtual void Reset() = 0;
    virtual void AddCacheGroup(const std::string& key, CacheGroup group) = 0;       // the whole key, without a prefix
    void AddToCache(Platform::Object& object, std::string_view name, std::string_view prefix);      // whatever the object's own name is
    void TryAddToCache(Platform::Object& object, std::string_view name, std::string_view prefix);   // these only when it has the name
    void TryAddToCache(std::string_view objectName, Platform::Object& object, std::string_view name, std::string_view prefix);
    void TryAddToCache(std::string_view objectName, Platform::Object& object, std::string_view name, std::string_view key, std::string_view prefix);
protected:
    virtual void Add(std::string key, Platform::Object& object) = 0;
};

// What a screen says about itself, in its order. A key may repeat here.
class SerializedObjectCache : public CacheBase {
public:
    struct CachePair { std::string Key; Platform::Ref<Platform::Object> Object; };
    struct GroupCachePair { std::string Key; CacheGroup Objects; };
    std::vector<CachePair> CachePairs;
    std::vector<GroupCachePair> GroupCachePairs;

    void Reset() override;
    void AddCacheGroup(const std::string& key, CacheGroup group) override;
    OrderedMap<std::string, Platform::Ref<Platform::Object>> PairsToDictionary() const;     // std::invalid_argument for a repeated key, both
    OrderedMap<std::string, CacheGroup> GroupsToDictionary() const;
protected:
    void Add(std::string key, Platform::Object& object) override;
};

// On a screen's root: the parts below it whose names are keys, which is to say that they contain a dot.
class ObjectCacheInstance : public Platform::Component, public CacheBase {
public:
    SerializedObjectCache& SerializedCache();
    bool IsCacheEmpty();
    void Reset() override { SerializedCache().Reset(); }
    void AddCacheGroup(const std::string& key, CacheGroup group) override { SerializedCache().AddCacheGroup(key, std::move(group)); }
protected:
    void Add(std::string key, Platform::Object& object) override { SerializedCache().AddToCache(object, key, ""); }
private:
    SerializedObjectCache serializedCache;
    bool filled = false;
};

// The cache of one controller while the game runs; adding a key again fails with std::invalid_argument.
class ObjectCache : public CacheBase {
public:
    explicit ObjectCache(Platform::World& world) : world(world) {}
    ~ObjectCache();
    OrderedMap<std::string, Platform::Ref<Platform::Object>> Cache;
    OrderedMap<std::string, CacheGroup> GroupCache;

    void Reset() override;
    void AddCacheGroup(const std::string& key, CacheGroup group) override { GroupCache.Add(key, std::move(group)); }
    void DeserializeCache(const SerializedObjectCache& serialized);

    // A missing part is logged once and replaced by a spare one that nobody sees.
    Platform::Object& GetCachedObject(const std::string& key);
    template<class T>
    T& GetCachedObject(const std::string& key) {
        auto& object = GetCachedObject(key);
        if (auto* found = object.TryGet<T>()) return *found;
        return Missing(key, TypeName(typeid(T))).template GetOrAdd<T>();
    }
    Platform::Ref<Platform::Object> TryGetCachedObject(const std::string& key) const;
    const CacheGroup& GetGroupCache(const std::string& key) const { return GroupCache.At(key); }
    const CacheGroup* TryGetGroupCache(const std::string& key) const { return GroupCache.Find(key); }
protected:
    void Add(std::string key, Platform::Object& object) override { Cache.Add(key, object); }
private:
    Platform::Object& Missing(const std::string& key, const std::string& what);
    Platform::World& world;
    OrderedMap<std::string, Platform::Ref<Platform::Object>> spares;
};

// A cache as a stored asset.
struct ObjectCacheData {
    struct CacheKeyData { std::string Name, Key, Prefix; };
    std::vector<CacheKeyData> KeyDatas;
    std::vector<std::string> Keys;
    CacheGroup Objects;                                                     // beside their keys
    void Save(const OrderedMap<std::string, Platform::Ref<Platform::Object>>& map);
    OrderedMap<std::string, Platform::Ref<Platform::Object>> Load() const;
};

}
