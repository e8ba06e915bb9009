// Turns the schema into plain structs with a table of their fields. Runs as a plug-in of protoc at build time; the game itself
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

std::string Replace(std::string text, const std::string& from, const std::string& to) {
    for (size_t at = 0; (at = text.find(from, at)) != text.npos; at += to.size()) text.replace(at, from.size(), to);
    return text;
}

std::string CppName(const std::string& fullName) { return "::" + Replace(fullName, ".", "::"); }

std::string ValueType(const FieldDescriptor& field) {
    switch (field.type()) {
    case FieldDescriptor::TYPE_INT32: return "int32_t";
    case FieldDescriptor::TYPE_INT64: return "int64_t";
    case FieldDescriptor::TYPE_BOOL: return "bool";
    case FieldDescriptor::TYPE_FLOAT: return "float";
    case FieldDescriptor::TYPE_STRING: return field.is_repeated() ? "std::string" : "::Qor::Pb::Text";
    case FieldDescriptor::TYPE_BYTES: return field.is_repeated() ? "std::string" : "::Qor::Pb::Bytes";
    case FieldDescriptor::TYPE_ENUM: return CppName(field.enum_type()->full_name());
    case FieldDescriptor::TYPE_MESSAGE: return "std::shared_ptr<" + CppName(field.message_type()->full_name()) + ">";
    default: GOOGLE_LOG(FATAL) << "no form for " << field.full_name(); return "";
    }
}

std::string Kind(const FieldDescriptor& field) {
    switch (field.type()) {
    case FieldDescriptor::TYPE_INT32: return "Int32";
    case FieldDescriptor::TYPE_INT64: return "Int64";
    case FieldDescriptor::TYPE_BOOL: return "Bool";
    case FieldDescriptor::TYPE_FLOAT: return "Float";
    case FieldDescriptor::TYPE_STRING: return "Text";
    case FieldDescriptor::TYPE_BYTES: return "Bytes";
    case FieldDescriptor::TYPE_ENUM: return "Enum";
    default: return "Record";
    }
}

// The schema puts the enumeration's name in front of its members, as protobuf asks for; the program does without.
std::string Members(const EnumDescriptor& type) {
    std::string text;
    int next = 0;
    for (int i = 0; i < type.value_count(); i++) {
        auto& value = *type.value(i);
        text += (i ? ", " : "") + value.name().substr(type.name().size() + 1);
        if (value.number() != next) text += " = " + std::to_string(value.number());
        next = value.number() + 1;
    }
    return text;
}

void PrintEnum(io::Printer& out, const EnumDescriptor& type, bool nested) {
    out.Print("enum class $name$ : int32_t { $members$ };\n", "name", type.name(), "members", Members(type));
    out.Print("$friend$constexpr std::string_view MembersText($name$) { return \"$members$\"; }\n", "friend", nested ? "friend " : "", "name",
              type.name(), "members", Members(type));
}

void PrintRecord(io::Printer& out, const Descriptor& type) {
    out.Print("struct $name$ {\n", "name", type.name());
    out.Indent();
    for (int i = 0; i < type.enum_type_count(); i++) PrintEnum(out, *type.enum_type(i), true);
    for (int i = 0; i < type.nested_type_count(); i++) PrintRecord(out, *type.nested_type(i));
    if (type.options().HasExtension(qor::id))
        out.Print("static constexpr uint32_t MessageId = $id$u;\n", "id", std::to_string(type.options().GetExtension(qor::id)));
    for (int i = 0; i < type.field_count(); i++) {
        auto& field = *type.field(i);
        auto value = ValueType(field);
        if (field.is_repeated()) value = "std::vector<" + value + ">";
        bool zero = !field.is_repeated() && (field.cpp_type() != FieldDescriptor::CPPTYPE_STRING) && (field.cpp_type() != FieldDescriptor::CPPTYPE_MESSAGE);
        out.Print("$type$ $name$$zero$;\n", "type", value, "name", field.name(), "zero", zero ? "{}" : "");
    }
    out.Print("static const ::Qor::Pb::RecordInfo& RecordTable();\n");
    out.Outdent();
    out.Print("};\n");
}

void PrintTable(io::Printer& out, const Descriptor& type) {
    for (int i = 0; i < type.nested_type_count(); i++) PrintTable(out, *type.nested_type(i));
    auto name = CppName(type.full_name());
    out.Print("const RecordInfo& $name$::RecordTable() {\n", "name", name.substr(2));
    out.Indent();
    if (type.field_count()) out.Print("static const FieldInfo fields[] = {\n");
    for (int i = 0; i < type.field_count(); i++) {
        auto& field = *type.field(i);
        std::string ops = field.type() == FieldDescriptor::TYPE_MESSAGE ? "&RecordOps<" + CppName(field.message_type()->full_name()) + ">" : "nullptr";
        out.Print("    {\"$field$\", $number$, Kind::$kind$, $repeated$, $packed$, offsetof($name$, $field$), $ops$},\n", "field", field.name(), "number",
                  std::to_string(field.number()), "kind", Kind(field), "repeated", field.is_repeated() ? "true" : "false", "packed",
                  field.is_packed() ? "true" : "false", "name", name, "ops", ops);
    }
    if (type.field_count()) out.Print("};\n");
    out.Print("static const RecordInfo info{\"$full$\", $fields$, $id$};\nreturn info;\n", "full", type.full_name(), "fields",
              type.field_count() ? "fields" : "{}", "id",
              type.options().HasExtension(qor::id) ? std::to_string(type.options().GetExtension(qor::id)) + "u" : "0");
    out.Outdent();
    out.Print("}\n");
}

// All messages of one direction, for those who dispatch by type.
void PrintMessages(io::Printer& out, const FileDescriptor& file, const std::string& list, const std::string& prefix) {
    std::string names;
    for (int i = 0; i < file.message_type_count(); i++)
        if (auto& name = file.message_type(i)->name(); name.starts_with(prefix)) names += (names.empty() ? "" : ", ") + name;
    if (!names.empty()) out.Print("using $list$ = TypeList<$names$>;\n", "list", list, "names", names);
}

class Generator : public compiler::CodeGenerator {
    uint64_t GetSupportedFeatures() const override { return FEATURE_PROTO3_OPTIONAL; }

    bool Generate(const FileDescriptor* file, const std::string&, compiler::GeneratorContext* context, std::string*) const override {
        auto base = file->name().substr(0, file->name().rfind('.'));
        auto space = Replace(file->package(), ".", "::");
        auto open = [&](const std::string& name) { return std::unique_ptr<io::ZeroCopyOutputStream>(context->Open(name)); };

        auto forward = open(base + "_fwd.h");
        io::Printer names(forward.get(), '$');
        names.Print("#pragma once\n\n#include \"core/dispatch.h\"\n\nnamespace $space$ {\n", "space", space);
        for (int i = 0; i < file->message_type_count(); i++) names.Print("struct $name$;\n", "name", file->message_type(i)->name());
        PrintMessages(names, *file, "Requests", "C2S_");
        PrintMessages(names, *file, "ServerMessages", "S2C_");
        names.Print("}\n");

        auto header = open(base + ".h");
        io::Printer out(header.get(), '$');
        out.Print("#pragma once\n\n#include \"protocol/record.h\"\n#include \"protocol/fwd.h\"\n");
        for (int i = 0; i < file->dependency_count(); i++)
            if (file->dependency(i)->name() != "qor.proto")
                out.Print("#include \"protocol/$name$.h\"\n", "name", Replace(file->dependency(i)->name(), ".proto", ""));
        out.Print("\nnamespace $space$ {\n", "space", space);
        for (int i = 0; i < file->enum_type_count(); i++) PrintEnum(out, *file->enum_type(i), false);
        for (auto* type : Ordered(*file)) PrintRecord(out, *type);
        out.Print("}\n");

        auto source = open(base + ".cpp");
        io::Printer tables(source.get(), '$');
        tables.Print("#include \"protocol/$name$.h\"\n\n#include <cstddef>\n\nnamespace Qor::Pb {\n", "name", base);
        for (int i = 0; i < file->message_type_count(); i++) PrintTable(tables, *file->message_type(i));
        tables.Print("const RecordInfo* const $name$Records[] = {\n", "name", base);
        for (int i = 0; i < file->message_type_count(); i++)
            tables.Print("    &$name$::RecordTable(),\n", "name", CppName(file->message_type(i)->full_name()));
        tables.Print("};\nconst std::span<const RecordInfo* const> $name$RecordList($name$Records);\n}\n", "name", base);
        return true;
    }

    // A record that uses another one's nested types comes after it.
    static std::vector<const Descriptor*> Ordered(const FileDescriptor& file) {
        std::vector<const Descriptor*> ordered;
        std::set<const Descriptor*> seen;
        std::function<void(const Descriptor*)> visit = [&](const Descriptor* type) {
            while (type->containing_type()) type = type->containing_type();
            if (type->file() != &file || !seen.insert(type).second) return;
            std::function<void(const Descriptor*)> users = [&](const Descriptor* user) {
                for (int i = 0; i < user->nested_type_count(); i++) users(user->nested_type(i));
                for (int i = 0; i < user->field_count(); i++) {
                    auto* field = user->field(i);
                    if (field->type() == FieldDescriptor::TYPE_MESSAGE && field->message_type()->containing_type()) visit(field->message_type());
                    if (field->type() == FieldDescriptor::TYPE_ENUM && field->enum_type()->containing_type()) visit(field->enum_type()->containing_type());
                }
            };
            users(type);
            ordered.push_back(type);
        };
        for (int i = 0; i < file.message_type_count(); i++) visit(file.message_type(i));
        return ordered;
    }
};

}

int main(int argc, char** argv) {
    Generator generator;
    return compiler::PluginMain(argc, argv, &generator);
}
