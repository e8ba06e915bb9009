#pragma once

#include "core/routine.h"
#include "platform/scene/world.h"

#include <cstdint>
#include <filesystem>
#include <fstream>
#include <list>
#include <memory>
#include <string>
#include <vector>

namespace Qor::Network {

// The file of a content bundle: a number of files, each found without reading the others. It begins with "QORB" and the length
// of its table; the table has the length and text of each name and the length of each file, and the files follow in its order.
// Lengths of names have two bytes, the others four, the highest first.
class BundleFile {
public:
    struct Entry {
        std::filesystem::path Name;
        int64_t Start = 0;
        uint32_t Length = 0;
    };
    explicit BundleFile(const std::filesystem::path& file);                 // throws when it is none, or not whole
    const std::vector<Entry>& Entries() const { return entries; }
    std::string Read(const Entry& entry);
private:
    std::string Take(int64_t start, size_t length);
    std::ifstream stream;                                                   // stays open, so a newer bundle may take its place
    std::vector<Entry> entries;
};

// The bundles that a world has opened, World().The<ContentBundles>(). What they hold is then found as if it had come with the
// program: the templates of their XML files, and their pictures.
class ContentBundles {
public:
    explicit ContentBundles(Platform::World& world) : world(world) {}
    bool IsLoaded(const std::string& name) const;
    // Yields Progress and ends when everything can be used. Throws when the file is no good.
    Routine Load(std::string name, std::filesystem::path file);
private:
    struct Bundle {
        std::string Name;
        std::shared_ptr<BundleFile> File;
        size_t Added = 0;                                                   // of its entries
    };
    void Add(const Bundle& bundle, const BundleFile::Entry& entry);

    Platform::World& world;
    std::list<Bundle> bundles;
};

}
