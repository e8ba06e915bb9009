/*
 * Lists the differences between two records of the same type as lines of text, each with the path
 * to the value. Diff starts a Comparison, which walks both records together by the table of
 * fields, goes into nested records and collects its lines in one list. Plain values are first
 * turned into Value lists, so that one routine can compare and print different kinds.
 */
#include "protocol/compare.h"

namespace Qor::Pb {
namespace {

using Values = std::vector<Value>;

// A single value becomes a list of one, so callers can treat both cases alike.
template<class T>
Values Numbers(const void* value, const FieldInfo& field) {
    if (!field.Repeated) return {*static_cast<const T*>(value)};
    auto& list = *static_cast<const std::vector<T>*>(value);
    return {list.begin(), list.end()};
}

// What a field holds, the values of its list or the one that it has; records and single bytes are compared elsewhere.
Values ValuesOf(const void* value, const FieldInfo& field) {
    switch (field.Kind) {
    case Kind::Int32: return Numbers<int32_t>(value, field);
    case Kind::Int64: return Numbers<int64_t>(value, field);
    case Kind::Bool: return Numbers<bool>(value, field);
    case Kind::Float: return Numbers<float>(value, field);
    case Kind::Enum: {
        auto names = Numbers<int32_t>(value, field);
        // Replaces the number with its name, so enumerations are compared and shown by name.
        for (auto& name : names) name = field.EnumName(*name.As<int32_t>());
        return names;
    }
    default:
        if (field.Repeated) return Numbers<std::string>(value, field);
        auto& text = *static_cast<const Text*>(value);
        return {text.IsSet() ? Value(text) : Value()};
    }
}

struct Comparison {
    std::vector<std::string> Lines;

    // Two nulls are equal and add nothing; a single null gives one line and no look at the fields.
    void Records(const void* a, const void* b, const RecordInfo& info, const std::string& prefix) {
        if (a && b)
            for (auto& field : info.Fields) Fields(ValueIn(a, field), ValueIn(b, field), field, prefix + field.Name);
        else if (a || b) Add(a ? "{0} a: {1} b: null" : "{0} a: null b: {1}", prefix, info.FullName);
    }
    // Records and single byte fields must be sorted out first, because ValuesOf can't handle them.
    // The last case may use x[0] and y[0], since a field that isn't repeated yields exactly one
    // value.
    void Fields(const void* a, const void* b, const FieldInfo& field, const std::string& path) {
        if (field.Kind == Kind::Record && !field.Repeated)
            Records(field.Record->At(a, 0), field.Record->At(b, 0), field.Record->Info(), Format("{0}.", field.Name));
        else if (field.Kind == Kind::Record) {
            if (!SameSize(field.Record->Size(a), field.Record->Size(b), path + ".count")) return;
            for (size_t i = 0; i < field.Record->Size(a); i++)
                Records(field.Record->At(a, i), field.Record->At(b, i), field.Record->Info(), Format("{0}[{1}].", path, i));
        } else if (field.Kind == Kind::Bytes && !field.Repeated) Arrays(*static_cast<const Bytes*>(a), *static_cast<const Bytes*>(b), path);
        else if (field.Repeated) Lists(ValuesOf(a, field), ValuesOf(b, field), path, ".count");
        else if (auto x = ValuesOf(a, field), y = ValuesOf(b, field); x != y) Add("{0} a: {1} b: {2}", path, x[0], y[0]);
    }
    void Arrays(const Bytes& a, const Bytes& b, const std::string& path) {
        auto values = [](const std::string& bytes) {
            // Read as unsigned, so bytes from 128 up aren't shown as negative.
            auto* first = reinterpret_cast<const uint8_t*>(bytes.data());
            return Values(first, first + bytes.size());
        };
        if (a.IsSet() && b.IsSet()) Lists(values(a), values(b), path, ".length");
        else if (a.IsSet()) Add("{0}.length a: {1} b: null", path, a.Get().size());
        else if (b.IsSet()) Add("{0}.length a: null b: {1}", path, b.Get().size());
    }
    // Lists of different sizes give just the size line. Comparing 1, 2 with 1, 5 adds one line,
    // for index 1; comparing 1, 2 with 1 adds only the sizes 2 and 1.
    void Lists(const Values& a, const Values& b, const std::string& path, const char* size) {
        if (!SameSize(a.size(), b.size(), path + size)) return;
        for (size_t i = 0; i < a.size(); i++)
            if (a[i] != b[i]) Add("{0}[{1}] a: {2} b: {3}", path, i, a[i], b[i]);
    }
    bool SameSize(size_t a, size_t b, const std::string& path) {
        if (a != b) Add("{0} a: {1} b: {2}", path, a, b);
        return a == b;
    }
    void Add(std::string_view format, const auto&... values) { Lines.push_back(Format(format, values...)); }
};

}

// An unset a equals nothing, not even an unset b.
bool CompareByteArray(const Bytes& a, const Bytes& b) { return a.IsSet() && a == b; }

// The prefix is put directly before the field names, so a separator has to be part of it. An empty
// result means that no difference was found.
std::vector<std::string> Diff(const void* a, const void* b, const RecordInfo& info, const std::string& prefix) {
    Comparison comparison;
    comparison.Records(a, b, info, prefix);
    return comparison.Lines;
}

}
