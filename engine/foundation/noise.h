#pragma once

#include "engine/foundation/ids.h"

#include <cstdint>
#include <iterator>
#include <ranges>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

namespace Qor::Engine {

// A node in a tree of random numbers, of which each depends on nothing but its seed's text. The server repeats every draw
// from the same seeds, so what a draw reads, and in which order, never changes.
class QorNoise {
public:
    explicit QorNoise(std::string seed) : seed(std::move(seed)) {}

    uint32_t Value() const;                                                 // hashes the seed on every call
    QorNoise operator[](std::string_view name) const;                       // seed.name
    QorNoise operator[](const QorId& id) const { return (*this)[id.StringValue()]; }
    QorNoise operator[](int32_t index) const;                               // seed[index]
    std::string ToString() const;

    int32_t Below(int32_t max) const;                                       // 0 to max - 1
    int32_t Between(int32_t min, int32_t max) const;                        // min to max - 1, or min when the two are equal
    bool WithPercentage(int32_t percentage) const { return Below(100) < percentage; }
    bool WithChanceOf(int32_t chances, int32_t max) const { return Below(max) < chances; }

    // The bucket that a number below max falls into, each being as wide as its count; counts.size() when it lies beyond them.
    int32_t GetBucket(int32_t max, std::span<const int32_t> counts) const;

    // From a list that stays a reference to the element, from a temporary one the element itself.
    template<class List>
    auto PickOne(List&& list) const -> std::conditional_t<std::is_lvalue_reference_v<List>, std::ranges::range_reference_t<List>,
                                                          std::ranges::range_value_t<List>> {
        return *std::next(std::begin(list), PickIndex(std::size_t(std::distance(std::begin(list), std::end(list)))));
    }

    // The elements in a drawn order.
    template<class List>
    std::vector<std::ranges::range_value_t<List>> Permute(const List& list) const {
        std::vector<std::ranges::range_value_t<List>> permuted(std::begin(list), std::end(list));
        for (int32_t i = 1; i < int32_t(permuted.size()); i++) std::swap(permuted[size_t(i)], permuted[size_t((*this)[i].Below(i + 1))]);
        return permuted;
    }

    // Reorders the list itself; other children than Permute, so another order.
    template<class T>
    void Shuffle(std::vector<T>& list) const {
        for (int32_t first = 0, left = int32_t(list.size()); left > 1; first++, left--)
            std::swap(list[size_t(first)], list[size_t(first + (*this)[left].Below(left))]);
    }
private:
    int32_t PickIndex(size_t count) const;

    std::string seed;
};

// The children [0], [1], [2] … of a noise, one for each draw.
class RandomState {
public:
    explicit RandomState(QorNoise noise, int32_t index = 0) : noise(std::move(noise)), index(index) {}
    QorNoise Next() { return noise[index++]; }
private:
    QorNoise noise;
    int32_t index;
};

}
