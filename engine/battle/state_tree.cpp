/*
 * Keeps a set of texts as a tree in which common beginnings are stored once, with a key and its
 * value joined by an equals sign. Finished nodes are never changed: every operation builds new
 * ones through Builder and shares the rest, so copies of a tree are cheap. Builder puts the edges
 * in order, joins those that begin alike and computes the hash from the children's hashes, which
 * is why children are finished before their parents. Find serves the lookups, Replace the changes.
 */
#include "engine/battle/state_tree.h"

#include "core/format.h"

#include <algorithm>
#include <stdexcept>

namespace Qor::Engine {

// Edges begin with different bytes and are in the order of those. None leads to an empty node.
struct StrTree::Node {
    struct Edge {
        std::string Label;
        Link Child;
    };
    bool HasEnd = false;                                                    // a text ends here
    std::vector<Edge> Edges;
    // Set by Builder::Finish alone; a node made by hand has 0 here.
    int32_t Hash = 0;

    bool IsEmpty() const { return !HasEnd && Edges.empty(); }
};

// Stops at the end of the shorter text: TurnIndex and Token share 1 byte.
static size_t MatchLength(std::string_view a, std::string_view b) {
    return size_t(std::ranges::mismatch(a, b).in1 - a.begin());
}

// --- hash of a node: of its labels and of its children's hashes ---

static int32_t Mingle(int32_t value) {
    int32_t product = value * 69069;
    // The shift works on a signed number and so brings copies of the sign bit down; unsigned
    // arithmetic would give other hashes.
    return product ^ (product >> 17);
}

static int32_t HashOf(std::string_view label, int32_t child) {
    int32_t hash = Mingle(int32_t(label.size()));
    // Without the cast, bytes from 128 up would count as negative where char is signed.
    for (char byte : label) hash = hash * 287 + uint8_t(byte);
    return Mingle(hash + child);
}

// --- building nodes ---

// Takes edges in any order, also overlapping ones and such that lead nowhere.
class StrTree::Builder {
public:
    void Add(std::string_view label, const Link& child) {
        // An edge needs a first byte, so with an empty label the child's content joins this node
        // directly.
        if (label.empty()) Merge(*child);
        else node.Edges.push_back({std::string(label), child});
    }
    void Merge(const Node& other) {
        node.HasEnd |= other.HasEnd;
        node.Edges.insert(node.Edges.end(), other.Edges.begin(), other.Edges.end());
    }
    // Moves the node out, so a builder is good for one Finish. The hash depends on the order of
    // the edges and must come after Tidy.
    Link Finish() {
        if (!IsTidy()) Tidy();
        int32_t hash = node.HasEnd ? 0x01234567 : 0x07654321;
        for (auto& edge : node.Edges) hash = Mingle(hash + HashOf(edge.Label, edge.Child->Hash));
        node.Hash = Mingle(hash);
        return std::make_shared<const Node>(std::move(node));
    }
private:
    // Compared as unsigned, as std::string compares its bytes; otherwise the sort in Tidy and the
    // check in IsTidy would disagree.
    static uint8_t FirstByte(const Node::Edge& edge) { return uint8_t(edge.Label[0]); }
    bool IsTidy() const {
        auto& edges = node.Edges;
        return std::ranges::none_of(edges, [](auto& edge) { return edge.Child->IsEmpty(); })
            && std::ranges::adjacent_find(edges, std::greater_equal(), FirstByte) == edges.end();
    }
    // Edges that begin alike become one, as far as they go together.
    void Tidy() {
        // Sorting brings edges with the same first byte next to each other, so each group is one
        // unbroken run.
        std::ranges::sort(node.Edges, {}, &Node::Edge::Label);
        std::vector<Node::Edge> tidy;
        for (auto first = node.Edges.begin(); first != node.Edges.end();) {
            auto last = std::find_if(first, node.Edges.end(), [&](auto& edge) { return FirstByte(edge) != FirstByte(*first); });
            if (last - first > 1) {
                // At least 1, since the whole group shares its first byte. Labels ab and ac become
                // a, with b and c below it; two equal labels leave empty rests, and their children
                // are merged.
                size_t common = first->Label.size();
                for (auto edge = first; edge != last; ++edge) common = std::min(common, MatchLength(first->Label, edge->Label));
                Builder together;
                for (auto edge = first; edge != last; ++edge) together.Add(std::string_view(edge->Label).substr(common), edge->Child);
                *first = {first->Label.substr(0, common), together.Finish()};
            }
            // Only now, since a joined edge may turn out to lead nowhere as well.
            if (!first->Child->IsEmpty()) tidy.push_back(std::move(*first));
            first = last;
        }
        node.Edges = std::move(tidy);
    }
    Node node;
};

const StrTree::Link& StrTree::EmptyNode() {
    static const Link empty = Builder().Finish();
    return empty;
}

const StrTree::Link& StrTree::EndNode() {
    static const Link end = [] {
        // Goes through a builder so that the node gets its hash.
        Node ending;
        ending.HasEnd = true;
        Builder builder;
        builder.Merge(ending);
        return builder.Finish();
    }();
    return end;
}

StrTree::StrTree() : root(EmptyNode()) {}

StrTree StrTree::CreateRaw(std::string_view text) {
    Builder builder;
    builder.Add(text, EndNode());
    return StrTree(builder.Finish());
}

StrTree StrTree::Create(std::string_view key, std::string_view value) { return CreateRaw(ToKey(key) + std::string(value)); }

StrTree StrTree::Union(const StrTree& other) const {
    Builder builder;
    builder.Merge(*root);
    builder.Merge(*other.root);
    return StrTree(builder.Finish());
}

// --- finding ---

// Where a prefix leads: to a node, or into the label before it.
struct StrTree::Place {
    Link Node;
    std::string_view Rest;                                                  // of the label, which comes before the node
};

StrTree::Place StrTree::Find(std::string_view prefix) const {
    const Link* node = &root;
    while (!prefix.empty()) {
        // One byte is enough to choose, since no two edges begin alike.
        auto edge = std::ranges::find((*node)->Edges, prefix[0], [](auto& edge) { return edge.Label[0]; });
        if (edge == (*node)->Edges.end()) return {EmptyNode(), {}};
        size_t match = MatchLength(edge->Label, prefix);
        // The prefix ends within this label or right at its end: Turn in TurnIndex=3 leaves the
        // rest Index=3.
        if (match == prefix.size()) return {edge->Child, std::string_view(edge->Label).substr(match)};
        if (match < edge->Label.size()) return {EmptyNode(), {}};
        prefix.remove_prefix(match);
        node = &edge->Child;
    }
    return {*node, {}};
}

StrTree StrTree::RawSubtree(std::string_view prefix) const {
    auto place = Find(prefix);
    if (place.Rest.empty()) return StrTree(std::move(place.Node));
    // No node begins in the middle of a label, so a new one is made with the rest as its edge.
    Builder builder;
    builder.Add(place.Rest, place.Node);
    return StrTree(builder.Finish());
}

std::optional<std::string> StrTree::SingleValue(std::string_view prefix) const {
    auto place = Find(prefix);
    if (!place.Rest.empty()) return std::string(place.Rest);
    auto& edges = place.Node->Edges;
    // There must be exactly one way on, an end or an edge. A prefix that isn't found leads to the
    // empty node, which has none.
    if (edges.size() + place.Node->HasEnd != 1) return std::nullopt;
    return edges.empty() ? "" : edges[0].Label;
}

int32_t StrTree::GetIntValue(std::string_view key) const {
    auto value = SingleValue(ToKey(key));
    if (!value) throw std::logic_error(Format("strtree value not found for key {0}", key));
    return ToInt(*value);
}

// --- changing ---

StrTree::Link StrTree::Replace(const Node& node, std::string_view prefix, const Link& subtree) {
    if (prefix.empty()) return subtree;
    Builder builder;
    if (node.HasEnd) builder.Add("", EndNode());
    bool placed = false;
    for (auto& edge : node.Edges) {
        size_t match = MatchLength(edge.Label, prefix);
        if (match == edge.Label.size()) {
            builder.Add(edge.Label, Replace(*edge.Child, prefix.substr(match), subtree));
            // Kept if it parts from the prefix early. A label that goes on beyond the prefix is
            // left out: for TurnIndex= the old TurnIndex=3 goes, and the new value takes its place
            // below.
            placed = true;
        } else if (match < prefix.size()) builder.Add(edge.Label, edge.Child);
    }
    // The prefix may overlap a kept label; Tidy then splits the two where they part.
    if (!placed) builder.Add(prefix, subtree);
    return builder.Finish();
}

StrTree StrTree::ReplaceRaw(std::string_view prefix, const StrTree& subtree) const { return StrTree(Replace(*root, prefix, subtree.root)); }

// --- the whole ---

void StrTree::Collect(const Node& node, std::string& path, std::vector<std::string>& values) {
    // An end comes before the longer texts, and edges are in byte order, so the values come out
    // sorted.
    if (node.HasEnd) values.push_back(path);
    for (auto& edge : node.Edges) {
        path += edge.Label;
        Collect(*edge.Child, path, values);
        path.resize(path.size() - edge.Label.size());
    }
}

std::vector<std::string> StrTree::Values() const {
    std::vector<std::string> values;
    std::string path;
    Collect(*root, path, values);
    return values;
}

bool StrTree::IsEmpty() const { return root->IsEmpty(); }
int32_t StrTree::GetHashCode() const { return root->Hash; }

bool operator==(const StrTree& a, const StrTree& b) {
    auto equal = [](auto& equal, const StrTree::Link& a, const StrTree::Link& b) -> bool {
        // Shared nodes are equal at once and different hashes settle most other cases; equal
        // hashes prove nothing, so labels and children are still compared.
        return a == b || (a->Hash == b->Hash && a->HasEnd == b->HasEnd
                          && std::ranges::equal(a->Edges, b->Edges, [&](auto& x, auto& y) { return x.Label == y.Label && equal(equal, x.Child, y.Child); }));
    };
    return equal(equal, a.root, b.root);
}

// The percent sign is escaped too, or a key that contains %3D would look like one with an equals
// sign: a=b becomes a%3Db=.
std::string StrTree::ToKey(std::string_view text) {
    std::string key;
    for (char byte : text) {
        if (byte == '%') key += "%25";
        else if (byte == '=') key += "%3D";
        else key += byte;
    }
    return key += '=';
}

// Keys go in unescaped, so they must contain neither a percent nor an equals sign to match what
// ToKey makes.
std::string StrTree::PathOf(std::initializer_list<std::string_view> keys) {
    std::string path;
    for (auto key : keys) (path += key) += '=';
    return path;
}

int32_t StrTree::ToInt(std::string_view value) {
    int32_t number = 0;
    for (char byte : value)
        if (byte >= '0' && byte <= '9') number = number * 10 + (byte - '0');
    // The loop passes over the minus sign, so -12 is read as 12 and negated here. An empty value
    // throws.
    return value.at(0) == '-' ? -number : number;
}

}
