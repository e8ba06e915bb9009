#pragma once

#include "engine/foundation/ids.h"
#include "protocol/game.h"

#include <algorithm>
#include <concepts>
#include <memory>
#include <string>
#include <type_traits>
#include <vector>

// How the rules look into the records of the player's state.
namespace Qor::Engine {

inline std::shared_ptr<Pb::Game::Timestamp> CreateTimestamp(int64_t time) {
    auto timestamp = std::make_shared<Pb::Game::Timestamp>();
    timestamp->MillisecondsSinceEpoch = time;
    return timestamp;
}
inline int64_t TimeOf(const std::shared_ptr<Pb::Game::Timestamp>& timestamp) { return timestamp ? timestamp->MillisecondsSinceEpoch : 0; }

// --- lists of records: of several with one key the first counts. Keys are ids, texts or members of an enumeration ---

template<class Key>
decltype(auto) KeyInRecord(const Key& key) {
    if constexpr (std::derived_from<Key, QorId>)
        return (key.StringValue());
    else
        return (key);
}

template<class Field, class Key>
bool HasKey(const Field& field, const Key& key) {
    if constexpr (std::is_enum_v<Field>)
        return field == Field(key);
    else
        return field.Get() == KeyInRecord(key);
}

template<class R, class Field, class Key>
std::shared_ptr<R> FindRecord(const std::vector<std::shared_ptr<R>>& list, Field R::*field, const Key& key) {
    for (auto& record : list)
        if (HasKey((*record).*field, key)) return record;
    return nullptr;
}

template<class R, class Field, class Key>
R& AddRecord(std::vector<std::shared_ptr<R>>& list, Field R::*field, const Key& key) {
    auto& record = *list.emplace_back(std::make_shared<R>());
    record.*field = Field(KeyInRecord(key));
    return record;
}

template<class R, class Field, class Key>
R& FindOrAddRecord(std::vector<std::shared_ptr<R>>& list, Field R::*field, const Key& key) {
    auto found = FindRecord(list, field, key);
    return found ? *found : AddRecord(list, field, key);
}

template<class R, class Field, class Key>
void EraseRecords(std::vector<std::shared_ptr<R>>& list, Field R::*field, const Key& key) {
    std::erase_if(list, [&](auto& record) { return HasKey((*record).*field, key); });
}

// A field of a record that may be missing, which counts as zero.
template<class R, class T>
T ValueOf(const std::shared_ptr<R>& record, T R::*field) {
    return record ? (*record).*field : T();
}

// --- lists of ids ---

inline bool ContainsId(const std::vector<std::string>& list, const QorId& id) {
    return std::ranges::find(list, id.StringValue()) != list.end();
}
inline void AddIdOnce(std::vector<std::string>& list, const QorId& id) {
    if (!ContainsId(list, id)) list.push_back(id.StringValue());
}

}
