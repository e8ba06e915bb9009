/*
 * Reads content bundles and hands their entries to the world. BundleFile checks the table against
 * the size of the file before anything is used. ContentBundles::Load then adds entry after entry,
 * yielding between portions: XML is read at once, while a picture gets a function that reads it on
 * demand and shares the open BundleFile.
 */
#include "network/content/content_bundles.h"

#include "core/bytes.h"
#include "platform/content/content.h"
#include "platform/draw/picture_store.h"

#include <algorithm>

namespace Qor::Network {

static constexpr std::string_view Mark = "QORB";
static constexpr size_t ReadEachStep = 256 << 10;                           // bytes of XML; a few milliseconds

BundleFile::BundleFile(const std::filesystem::path& file) : stream(file, std::ios::binary) {
    auto beginning = Take(0, Mark.size() + 4);
    ByteReader head(beginning);
    if (head.Take(Mark.size()) != Mark) throw std::runtime_error("This is no content bundle.");
    auto tableLength = head.BigEndian<uint32_t>();
    // The files begin behind mark, length and table: a table of 100 bytes puts the first at 8 +
    // 100 = 108.
    auto size = int64_t(std::filesystem::file_size(file)), start = int64_t(head.Position()) + tableLength;
    if (start > size) throw std::runtime_error("The content bundle is cut off.");
    auto table = Take(int64_t(head.Position()), tableLength);
    for (ByteReader reader(table); reader.Left() > 0;) {
        std::string name(reader.Take(reader.BigEndian<uint16_t>()));
        auto& entry = entries.emplace_back(Entry{name, start, reader.BigEndian<uint32_t>()});
        start += entry.Length;
    }
    // Bytes left over at the end are refused just like missing ones.
    if (start != size) throw std::runtime_error("The content bundle is cut off.");
}

std::string BundleFile::Read(const Entry& entry) { return Take(entry.Start, entry.Length); }

std::string BundleFile::Take(int64_t start, size_t length) {
    std::string bytes(length, 0);
    // The stream is shared by later reads; without this, one that failed would make the following
    // ones fail too.
    stream.clear();
    stream.seekg(start);
    stream.read(bytes.data(), std::streamsize(length));
    if (!stream) throw std::runtime_error("The content bundle cannot be read.");
    return bytes;
}

bool ContentBundles::IsLoaded(const std::string& name) const {
    return std::ranges::any_of(bundles, [&](auto& bundle) { return bundle.Name == name && bundle.Added == bundle.File->Entries().size(); });
}

Routine ContentBundles::Load(std::string name, std::filesystem::path file) {
    // In that case the work goes on in the file opened then, and the path given now is not used.
    auto bundle = std::ranges::find(bundles, name, &Bundle::Name);          // there when somebody has begun and given up
    // A list keeps this iterator valid when another bundle is inserted between two steps. If
    // opening throws, nothing is inserted.
    if (bundle == bundles.end()) bundle = bundles.insert(bundle, {name, std::make_shared<BundleFile>(file)});
    auto& entries = bundle->File->Entries();
    size_t readBytes = 0;
    while (bundle->Added < entries.size()) {
        auto& entry = entries[bundle->Added++];
        Add(*bundle, entry);
        // Pictures are not read here and do not count. XML files of 200 and 100 KB yield after the
        // second.
        if (entry.Name.extension() == ".xml") readBytes += entry.Length;
        if (readBytes < ReadEachStep) continue;
        readBytes = 0;
        Progress progress(float(bundle->Added) / float(entries.size()));
        co_yield progress;
    }
}

// A picture is known by its stem alone: "Cards/CardBack.png" is found as "CardBack".
void ContentBundles::Add(const Bundle& bundle, const BundleFile::Entry& entry) {
    if (entry.Name.extension() == ".xml")
        world.The<Platform::Content>().AddFile(bundle.Name / entry.Name, bundle.File->Read(entry));
    else
        world.The<Platform::PictureStore>().Add(entry.Name.stem(), [file = bundle.File, entry] { return file->Read(entry); });
}

}
