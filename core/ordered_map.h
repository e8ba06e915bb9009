/*
 * A table that pairs a list, which holds the elements in order, with a hash index from each key to
 * its place in that list. Lookups go through the index and walks through the list, so the
 * unspecified order of the hash table never shows. Both must hold the same keys, which is why
 * elements enter through Add and leave through Erase or Clear. Find is the lookup on which At, Set
 * and operator[] rest.
 */
#pragma once

#include "core/format.h"

#include <list>
#include <stdexcept>
#include <tuple>
#include <type_traits>
#include <unordered_map>
#include <utility>

namespace Qor {

struct KeyHash {
    template<class Key>
    size_t operator()(const Key& key) const { return std::hash<Key>()(key); }
    // std::hash does not cover pairs and tuples. The parts are hashed through this same operator,
    // so they may be nested.
    template<class A, class B>
    size_t operator()(const std::pair<A, B>& key) const { return (*this)(key.first) * 31 + (*this)(key.second); }
    template<class... T>
    size_t operator()(const std::tuple<T...>& key) const {
        // Order counts: parts that hash to 1, 2 and 3 give ((1 * 31) + 2) * 31 + 3 = 1026.
        return std::apply([&](const T&... part) { size_t hash = 0; ((hash = hash * 31 + (*this)(part)), ...); return hash; }, key);
    }
};

// The keyed table of the rules. It is walked in the order of insertion, which random draws depend on, and its elements
// never move, so a reference holds until the element is erased.
template<class Key, class T>
class OrderedMap {
public:
    using Element = std::pair<const Key, T>;

    OrderedMap() = default;
    // Moving a list keeps its iterators valid, so the moved index still points at the right
    // elements.
    OrderedMap(OrderedMap&&) = default;
    OrderedMap& operator=(OrderedMap&&) = default;
    // A member by member copy would leave the index pointing into the other table's list; adding
    // the elements anew builds an index of its own and keeps the order.
    OrderedMap(const OrderedMap& other) { for (auto& [key, value] : other) Add(key, value); }
    // The copy is complete before it is moved in, so assigning a table to itself works.
    OrderedMap& operator=(const OrderedMap& other) { return *this = OrderedMap(other); }

    auto begin() { return elements.begin(); }
    auto end() { return elements.end(); }
    auto begin() const { return elements.begin(); }
    auto end() const { return elements.end(); }
    size_t Size() const { return index.size(); }
    bool Empty() const { return index.empty(); }
    bool Contains(const Key& key) const { return index.contains(key); }

    T* Find(const Key& key) {                                               // null when there is none
        auto found = index.find(key);
        return found == index.end() ? nullptr : &found->second->second;
    }
    // The cast only shares the lookup; Find changes nothing.
    const T* Find(const Key& key) const { return const_cast<OrderedMap*>(this)->Find(key); }
    T& At(const Key& key) {                                                 // std::out_of_range, which names the key
        if (T* value = Find(key)) return *value;
        if constexpr (std::is_constructible_v<Value, const Key&>)
            throw std::out_of_range(Format("The key '{0}' is not in the table.", key));
        else throw std::out_of_range("The key is not in the table.");
    }
    const T& At(const Key& key) const { return const_cast<OrderedMap*>(this)->At(key); }

    template<class... Arguments>
    T& Add(const Key& key, Arguments&&... arguments) {                      // std::invalid_argument when it is there already
        if (Contains(key)) {
            if constexpr (std::is_constructible_v<Value, const Key&>)
                throw std::invalid_argument(Format("The key '{0}' has been added already.", key));
            else throw std::invalid_argument("The key has been added already.");
        }
        // Key and value are built in place, so T needs neither copy nor move. Without arguments
        // the value is T(), such as 0 for a number, which operator[] relies on.
        elements.emplace_back(std::piecewise_construct, std::forward_as_tuple(key),
                              std::forward_as_tuple(std::forward<Arguments>(arguments)...));
        index.emplace(key, std::prev(elements.end()));
        return elements.back().second;
    }
    T& Set(const Key& key, T value) {                                       // in its old place when it is there already
        if (T* old = Find(key)) return *old = std::move(value);
        return Add(key, std::move(value));
    }
    T& operator[](const Key& key) {                                         // made when missing
        T* value = Find(key);
        return value ? *value : Add(key);
    }
    bool Erase(const Key& key) {
        auto found = index.find(key);
        if (found == index.end()) return false;
        // The list element goes first, while the index still knows its place. The index entry is
        // then erased by iterator, since key may refer to the element just destroyed.
        elements.erase(found->second);
        index.erase(found);
        return true;
    }
    void Clear() {
        index.clear();
        elements.clear();
    }
private:
    std::list<Element> elements;
    std::unordered_map<Key, typename std::list<Element>::iterator, KeyHash> index;
};

}
