#pragma once

#include <cstdint>
#include <initializer_list>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Qor::Engine {

// An immutable set of texts such as Actors=bm0=Health=35: a path of keys, each with "=" behind it, and a value. A change gives
// a new tree that shares with the old one whatever is not on the way to the changed key, so that a copy costs nothing.
//
// Keys may contain anything: "%" and "=" in them are escaped. Raw prefixes are whole paths as they stand.
class StrTree {
public:
    StrTree();                                                              // empty
    static StrTree CreateRaw(std::string_view text);
    static StrTree Create(std::string_view key, std::string_view value);

    StrTree Subtree(std::string_view key) const { return RawSubtree(ToKey(key)); }     // what stands below a key
    StrTree RawSubtree(std::string_view prefix) const;
    StrTree ReplaceRaw(std::string_view prefix, const StrTree& subtree) const;         // in place of all that begins with the prefix
    StrTree RemoveRaw(std::string_view prefix) const { return ReplaceRaw(prefix, StrTree()); }
    StrTree Union(const StrTree& other) const;

    bool IsEmpty() const;
    bool ContainsKey(std::string_view key) const { return !Subtree(key).IsEmpty(); }
    std::vector<std::string> Values() const;                                // in the order of their bytes
    std::optional<std::string> SingleValue(std::string_view prefix) const;  // absent unless exactly one follows the prefix
    int32_t GetIntValue(std::string_view key) const;                        // throws when there isn't exactly one

    // Of the shape: the same texts may be divided differently among the nodes.
    friend bool operator==(const StrTree& a, const StrTree& b);
    int32_t GetHashCode() const;

    static std::string ToKey(std::string_view text);                        // escaped, with "=" behind it
    static std::string PathOf(std::initializer_list<std::string_view> keys);        // the raw prefix of keys that need no escape
    static int32_t ToInt(std::string_view value);                           // its digits, negative after a leading minus
private:
    struct Node;
    class Builder;
    using Link = std::shared_ptr<const Node>;
    explicit StrTree(Link root) : root(std::move(root)) {}
    static const Link& EmptyNode();
    static const Link& EndNode();                                           // a text ends here
    struct Place;
    Place Find(std::string_view prefix) const;
    static Link Replace(const Node& node, std::string_view prefix, const Link& subtree);
    static void Collect(const Node& node, std::string& path, std::vector<std::string>& values);

    Link root;
};

}
