/*
 * Checks the codec against protoc as an independent implementation. The record types are handled
 * through a table of their description, size, constructor and destructor, so one loop can fill,
 * write and read them without naming a type. The position in that table, counted from 1, is also
 * the field number in the generated schema and in the bytes, and this ties the parts together. The
 * test needs protoc on the search path and a working directory that contains protocol/schema.
 */
#include "protocol/messages.h"
#include "tests/protocol/random_record.h"
#include "tests/support/fresh_folder.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <fstream>
#include <sstream>

namespace Qor::Pb {
namespace {

class Folder {
public:
    std::string Path() const { return path / ""; }
    // The stream is a temporary that closes at the end of the statement, so the file is complete
    // before protoc opens it.
    void Write(const std::string& name, std::string_view bytes) const { std::ofstream(path / name, std::ios::binary) << bytes; }
    std::string Read(const std::string& name) const {
        std::stringstream bytes;
        bytes << std::ifstream(path / name, std::ios::binary).rdbuf();
        return bytes.str();
    }
private:
    FreshFolder path;
};

struct RecordType {
    const RecordInfo& Info;
    size_t Size;
    // Builds the record in memory that the caller provides, of at least Size bytes. Destroy ends
    // the record's life but does not free that memory.
    void (*Construct)(void* place);
    void (*Destroy)(void* record);
};
std::vector<RecordType> AllRecords() {
    std::vector<RecordType> all;
    auto add = [&]<class... R>(TypeList<R...>) {
        (all.push_back(
             {R::RecordTable(), sizeof(R), [](void* place) { new (place) R; }, [](void* record) { static_cast<R*>(record)->~R(); }}),
         ...);
    };
    add(Game::Records());
    add(Config::Records());
    add(Messages::Records());
    return all;
}

// Far cheaper to compile for hundreds of types than a shared_ptr for each.
class AnyRecord {
public:
    explicit AnyRecord(const RecordType& type) : type(type), memory(new char[type.Size]) { type.Construct(memory.get()); }
    ~AnyRecord() { type.Destroy(memory.get()); }
    void* Get() { return memory.get(); }
    std::string Write() {
        std::string bytes;
        WriteRecord(Get(), type.Info, bytes);
        return bytes;
    }
private:
    // Only a reference, so the list of types must outlive the record and must not grow meanwhile.
    const RecordType& type;
    std::unique_ptr<char[]> memory;
};

// Puts the lowest seven bits first and marks each byte but the last with 0x80: 300 becomes ac 02.
void AppendVarint(std::string& bytes, size_t value) {
    for (; value >= 0x80; value >>= 7) bytes += char(value | 0x80);
    bytes += char(value);
}
// Moves at behind the number. Running out of bytes within it throws, by way of at().
size_t TakeVarint(const std::string& bytes, size_t& at) {
    size_t value = 0, shift = 0;
    for (; uint8_t(bytes.at(at)) >= 0x80; shift += 7) value |= size_t(bytes[at++] & 0x7f) << shift;
    return value | size_t(bytes[at++]) << shift;
}

// One message with a field for each kind of record holds random ones. protoc turns it into text and back into bytes.
TEST(Peer, ReadsWhatWeWriteAndTheOtherWayRound) {
    auto types = AllRecords();
    EXPECT_GE(types.size(), 483u);
    std::string schema =
        "syntax = \"proto3\";\nimport \"messages.proto\";\nimport \"config.proto\";\nimport \"game.proto\";\nmessage All {\n";
    std::string ours;
    std::vector<std::string> bodies;
    RandomRecord random(3);
    for (auto& type : types) {
        AnyRecord record(type);
        random.Fill(record.Get(), type.Info);
        bodies.push_back(record.Write());
        // The body has just been added, so the size is its field number, starting at 1. The 2 is
        // the wire type for content with a length in front.
        AppendVarint(ours, bodies.size() << 3 | 2);
        AppendVarint(ours, bodies.back().size());
        ours += bodies.back();
        schema += Format("  optional .{0} f{1} = {1};\n", type.Info.FullName, bodies.size());
    }

    Folder folder;
    folder.Write("all.proto", schema + "}\n");
    folder.Write("ours", ours);
    constexpr auto protoc = "protoc --proto_path=protocol/schema --proto_path={0} all.proto --{1}=All < {0}/{2} > {0}/{3}";
    ASSERT_EQ(std::system(Format(protoc, folder.Path(), "decode", "ours", "text").c_str()), 0);
    ASSERT_EQ(std::system(Format(protoc, folder.Path(), "encode", "text", "theirs").c_str()), 0);

    auto theirs = folder.Read("theirs");
    size_t at = 0;
    for (size_t i = 0; i < types.size(); i++) {
        // protoc writes the fields by ascending number, so they come back in the order of the
        // types.
        ASSERT_EQ(TakeVarint(theirs, at), (i + 1) << 3 | 2);
        size_t size = TakeVarint(theirs, at);
        AnyRecord record(types[i]);
        ReadRecord(record.Get(), types[i].Info, std::string_view(theirs).substr(at, size));
        // protoc's own bytes may differ, since it leaves out plain numbers that are 0. So they are
        // read and written again by our codec before the comparison.
        EXPECT_TRUE(record.Write() == bodies[i]) << types[i].Info.FullName;
        at += size;
    }
    EXPECT_EQ(at, theirs.size());
}

}
}
