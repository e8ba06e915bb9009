// Turns the schema into plain structs, each with a table of its fields. Runs as a plug-in of protoc at build time; the game itself
// does not link the protobuf library.
#include "qor.pb.h"

#include <google/protobuf/compiler/code_generator.h>
#include <google/protobuf/compiler/plugin.h>
#include <google/protobuf/descriptor.h>
#include <google/protobuf/io/printer.h>
#include <google/protobuf/io/zero_copy_stream.h>

#include <functional>
#include <memory>
#include <set>
#include <string>
#include <vector>

using namespace google::protobuf;

namespace {

// From must not be empty, or the loop would never end. The search goes on behind what was put in,
// so a replacement that contains the text it replaces isn't matched again.
std::string Replace(std::string text, const std::string& from, const std::string& to) {
    for (size_t at = 0; (at = text.find(from, at)) != text.npos; at += to.size()) text.replace(at, from.size(), to);
    return text;
}

// Always the full name: many fields are named like a type.
std::string CppName(const std::string& fullName) { return "::" + Replace(fullName, ".", "::"); }

bool HoldsRecords(const FieldDescriptor& field) { return field.type() == FieldDescriptor::TYPE_MESSAGE; }
// By the C++ type, which is the same for string and bytes, so both are covered.
bool HoldsTexts(const FieldDescriptor& field) { return field.cpp_type() == FieldDescriptor::CPPTYPE_STRING; }

struct Form {
    std::string Kind, Type;
};
// Kind becomes a member of Pb::Kind in the table, Type is the type of a single element in the
// struct. A lone text has to know whether it is set, hence Text; in a list an element is there or
// it isn't, so a std::string will do. Types not named here, such as double or uint32, are refused
// by an exception that Generate turns into an error of protoc.
Form FormOf(const FieldDescriptor& field) {
    switch (field.type()) {
    case FieldDescriptor::TYPE_INT32:
        return {"Int32", "int32_t"};
    case FieldDescriptor::TYPE_INT64:
        return {"Int64", "int64_t"};
    case FieldDescriptor::TYPE_BOOL:
        return {"Bool", "bool"};
    case FieldDescriptor::TYPE_FLOAT:
        return {"Float", "float"};
    case FieldDescriptor::TYPE_STRING:
        return {"Text", field.is_repeated() ? "std::string" : "::Qor::Pb::Text"};
    case FieldDescriptor::TYPE_BYTES:
        return {"Bytes", field.is_repeated() ? "std::string" : "::Qor::Pb::Bytes"};
    case FieldDescriptor::TYPE_ENUM:
        return {"Enum", CppName(field.enum_type()->full_name())};
    case FieldDescriptor::TYPE_MESSAGE:
        // A shared_ptr can be declared for a type that is only named so far, so records may hold
        // one another, or themselves, in any order.
        return {"Record", "std::shared_ptr<" + CppName(field.message_type()->full_name()) + ">"};
    default:
        throw std::invalid_argument(field.full_name() + " has a type that records do not use");
    }
}

// Empty for a type without an id. PrintRecord then leaves out the constant, and the table's
// initializer ends in a comma, so that RecordInfo keeps its default of 0.
std::string MessageId(const Descriptor& type) {
    return type.options().HasExtension(qor::id) ? std::to_string(type.options().GetExtension(qor::id)) + "u" : "";
}

// --- headers ---

// The schema puts the enumeration's name in front of its members, as protobuf asks for; the program does without.
std::string Members(const EnumDescriptor& type) {
    std::string text;
    int next = 0;
    for (int i = 0; i < type.value_count(); i++) {
        auto& value = *type.value(i);
        // The prefix is cut off by its length and not compared: Color_Red in Color gives Red. Each
        // value must carry the enumeration's name and one more character.
        text += (i ? ", " : "") + value.name().substr(type.name().size() + 1);
        // A number is written only where counting on from the previous member would miss it: 0, 1,
        // 5, 6 gives A, B, C = 5, D.
        if (value.number() != next) text += " = " + std::to_string(value.number());
        next = value.number() + 1;
    }
    return text;
}

// The same list goes into the enumeration and into the string of MembersText, so the two can't
// drift apart. Inside a struct, MembersText has to be a friend: that makes it a free function,
// found through its argument, where otherwise it would be a member that needs an object.
void PrintEnum(io::Printer& out, const EnumDescriptor& type) {
    out.Print("enum class $name$ : int32_t { $members$ };\n"
              "$friend$constexpr std::string_view MembersText($name$) { return \"$members$\"; }\n",
              "name", type.name(), "members", Members(type), "friend", type.containing_type() ? "friend " : "");
}

void PrintRecord(io::Printer& out, const Descriptor& type) {
    out.Print("struct $name$ {\n", "name", type.name());
    out.Indent();
    // Nested types come before the fields, which can only use what is declared above them, and
    // enumerations before the nested records that may hold them.
    for (int i = 0; i < type.enum_type_count(); i++) PrintEnum(out, *type.enum_type(i));
    for (int i = 0; i < type.nested_type_count(); i++) PrintRecord(out, *type.nested_type(i));
    if (auto id = MessageId(type); !id.empty()) out.Print("static constexpr uint32_t MessageId = $id$;\n", "id", id);
    for (int i = 0; i < type.field_count(); i++) {
        auto& field = *type.field(i);
        // Numbers, bools and enumerations get braces so that they start at zero, as in int32_t
        // level{}; lists, texts and pointers start out empty by themselves.
        const char* form = field.is_repeated()                        ? "std::vector<$type$> $name$;\n"
                           : HoldsRecords(field) || HoldsTexts(field) ? "$type$ $name$;\n"
                                                                      : "$type$ $name${};\n";
        out.Print(form, "type", FormOf(field).Type, "name", field.name());
    }
    out.Print("static const ::Qor::Pb::RecordInfo& RecordTable();\n");
    out.Outdent();
    out.Print("};\n");
}

// A record that uses another one's nested types comes after it.
std::vector<const Descriptor*> InOrderOfUse(const FileDescriptor& file) {
    // Only nested types force an order, since they can't be declared outside their owner. If A
    // comes first in the schema but has a field of type B.Kind, the result is B, A.
    std::vector<const Descriptor*> ordered;
    std::set<const Descriptor*> seen;
    std::function<void(const Descriptor*)> add, addOwners;
    add = [&](const Descriptor* type) {
        while (type->containing_type()) type = type->containing_type();
        // Records of other files come with their headers. Marking a type as seen before looking
        // into it ends the recursion when two records use each other's nested types, or one uses
        // its own; no order would suit the former.
        if (type->file() != &file || !seen.insert(type).second) return;
        addOwners(type);
        ordered.push_back(type);
    };
    addOwners = [&](const Descriptor* type) {
        for (int i = 0; i < type->nested_type_count(); i++) addOwners(type->nested_type(i));
        for (int i = 0; i < type->field_count(); i++) {
            auto* record = type->field(i)->message_type();
            auto* enumeration = type->field(i)->enum_type();
            // A type at the top has no owner and needs nothing here: records are named ahead in
            // the _fwd header, and enumerations are printed before all records.
            if (auto* owner = record ? record->containing_type() : enumeration ? enumeration->containing_type() : nullptr) add(owner);
        }
    };
    for (int i = 0; i < file.message_type_count(); i++) add(file.message_type(i));
    return ordered;
}

// Records as a list of types, for those who do something for each.
void PrintList(io::Printer& out, const FileDescriptor& file, const std::string& list, const std::string& prefix) {
    // An empty prefix takes every record. When none matches, the list isn't declared at all, so a
    // file without requests has no Requests.
    std::string names;
    for (int i = 0; i < file.message_type_count(); i++)
        if (auto& name = file.message_type(i)->name(); name.starts_with(prefix)) names += (names.empty() ? "" : ", ") + name;
    if (!names.empty()) out.Print("using $list$ = TypeList<$names$>;\n", "list", list, "names", names);
}

// --- tables ---

void PrintTable(io::Printer& out, const Descriptor& type) {
    for (int i = 0; i < type.nested_type_count(); i++) PrintTable(out, *type.nested_type(i));
    auto name = CppName(type.full_name());
    out.Print("const RecordInfo& $name$::RecordTable() {\n", "name", name.substr(2));
    out.Indent();
    // C++ has no arrays of length zero, so a record without fields gets no array, and {} as its
    // empty span further down.
    if (type.field_count()) out.Print("static constexpr FieldInfo fields[] = {\n");
    for (int i = 0; i < type.field_count(); i++) {
        auto& field = *type.field(i);
        out.Print("  {\"$field$\", $number$, Kind::$kind$, offsetof($name$, $field$)", "field", field.name(), "number",
                  std::to_string(field.number()), "kind", FormOf(field).Kind, "name", name);
        // These are positional arguments of FieldInfo's constructor, whose defaults serve plain
        // fields: level = 3 ends after its offset. Whoever needs a later argument must write those
        // before it, so a lone record has false, false ahead of its access, and an enumeration
        // also a nullptr in place of it.
        if (field.is_repeated() || HoldsRecords(field) || field.enum_type())
            out.Print(", $list$, $packed$", "list", field.is_repeated() ? "true" : "false", "packed", field.is_packed() ? "true" : "false");
        if (HoldsRecords(field))
            out.Print(", &$access$<$type$>", "access", field.is_repeated() ? "RecordList" : "OneRecord", "type",
                      CppName(field.message_type()->full_name()));
        if (field.enum_type()) out.Print(", nullptr, &EnumName<$type$>", "type", CppName(field.enum_type()->full_name()));
        out.Print("},\n");
    }
    if (type.field_count()) out.Print("};\n");
    // The info's span points into the array, which therefore has to be static as well. With both
    // constexpr, the table is ready before the program runs.
    out.Print("static constexpr RecordInfo info{\"$full$\", $fields$, $id$};\nreturn info;\n", "full", type.full_name(), "fields",
              type.field_count() ? "fields" : "{}", "id", MessageId(type));
    out.Outdent();
    out.Print("}\n");
}

// Called by protoc for a schema file, it writes three others: config.proto gives config_fwd.h with
// the names, config.h with the structs and config.cpp with the tables. An exception from FormOf
// becomes the error text, and any error text makes Generate fail.
class Generator : public compiler::CodeGenerator {
    // Without this protoc refuses a proto3 schema that has optional fields.
    uint64_t GetSupportedFeatures() const override { return FEATURE_PROTO3_OPTIONAL; }

    bool Generate(const FileDescriptor* file, const std::string&, compiler::GeneratorContext* context, std::string* error) const override {
        auto base = file->name().substr(0, file->name().rfind('.'));
        try {
            Write(*context, base + "_fwd.h", [&](io::Printer& out) { PrintNames(out, *file); });
            Write(*context, base + ".h", [&](io::Printer& out) { PrintHeader(out, *file); });
            Write(*context, base + ".cpp", [&](io::Printer& out) { PrintSource(out, *file, base); });
        } catch (std::invalid_argument& refused) {
            *error = refused.what();
        }
        return error->empty();
    }

    static void Write(compiler::GeneratorContext& context, const std::string& name, const std::function<void(io::Printer&)>& print) {
        std::unique_ptr<io::ZeroCopyOutputStream> file(context.Open(name));
        // Declared after the stream and so destroyed before it: the printer hands back the unused
        // rest of its buffer to the stream when it goes.
        io::Printer out(file.get(), '$');
        print(out);
    }

    static void PrintNames(io::Printer& out, const FileDescriptor& file) {
        out.Print("#pragma once\n\n#include \"core/dispatch.h\"\n\nnamespace $space$ {\n", "space", Replace(file.package(), ".", "::"));
        // Only the outer records; nested ones can't be named ahead of their owner.
        for (int i = 0; i < file.message_type_count(); i++) out.Print("struct $name$;\n", "name", file.message_type(i)->name());
        PrintList(out, file, "Records", "");
        PrintList(out, file, "Requests", "C2S_");
        PrintList(out, file, "ServerMessages", "S2C_");
        out.Print("}\n");
    }

    static void PrintHeader(io::Printer& out, const FileDescriptor& file) {
        out.Print("#pragma once\n\n#include \"protocol/fwd.h\"\n#include \"protocol/record.h\"\n");
        // The id option that MessageId reads comes from qor.proto. It serves the generator alone,
        // so the structs don't include anything for it.
        for (int i = 0; i < file.dependency_count(); i++)
            if (auto& name = file.dependency(i)->name(); name != "qor.proto")
                out.Print("#include \"protocol/$name$.h\"\n", "name", Replace(name, ".proto", ""));
        out.Print("\nnamespace $space$ {\n", "space", Replace(file.package(), ".", "::"));
        // Records hold enumerations by value, so these have to be complete first.
        for (int i = 0; i < file.enum_type_count(); i++) PrintEnum(out, *file.enum_type(i));
        for (auto* type : InOrderOfUse(file)) PrintRecord(out, *type);
        out.Print("}\n");
    }

    static void PrintSource(io::Printer& out, const FileDescriptor& file, const std::string& base) {
        // The tables stand in Qor::Pb whatever the package is, so that RecordInfo, Kind and
        // OneRecord need no prefix. A package has to lie within that namespace, as C++ allows a
        // member to be defined only in a namespace around its class.
        out.Print("#include \"protocol/$name$.h\"\n\n#include <cstddef>\n\nnamespace Qor::Pb {\n", "name", base);
        for (int i = 0; i < file.message_type_count(); i++) PrintTable(out, *file.message_type(i));
        out.Print("}\n");
    }
};

}

// PluginMain reads protoc's request from standard input and answers on standard output, so nothing
// else may print there.
int main(int argc, char** argv) {
    Generator generator;
    return compiler::PluginMain(argc, argv, &generator);
}
