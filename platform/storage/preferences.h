#pragma once

#include <cstdint>
#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <variant>

namespace Qor::Platform {

// Texts and numbers by key that outlast the program. They are kept in memory; Save, and the end of the object, write the file
// when something has changed. What a damaged file still shows is kept, so the game starts whatever happened to it.
class Preferences {
public:
    explicit Preferences(std::filesystem::path file);
    Preferences(const Preferences&) = delete;
    ~Preferences() { Save(); }

    bool Has(const std::string& key) const { return entries.contains(key); }
    std::string GetString(const std::string& key, const std::string& otherwise = "") const { return Get(key, otherwise); }
    int32_t GetInt(const std::string& key, int32_t otherwise = 0) const { return Get(key, otherwise); }
    void SetString(const std::string& key, std::string value) { Set(key, std::move(value)); }
    void SetInt(const std::string& key, int32_t value) { Set(key, value); }
    void Delete(const std::string& key) { changed |= entries.erase(key) > 0; }
    void Save();                                                            // a file that cannot be written is logged and tried again
private:
    using Entry = std::variant<std::string, int32_t>;

    template<class T>
    T Get(const std::string& key, const T& otherwise) const {               // the other kind of value counts as absent
        auto found = entries.find(key);
        auto* value = found == entries.end() ? nullptr : std::get_if<T>(&found->second);
        return value ? *value : otherwise;
    }
    void Set(const std::string& key, Entry value) {
        auto [entry, added] = entries.try_emplace(key);
        changed |= added || entry->second != value;
        entry->second = std::move(value);
    }

    bool ReadEntry(std::string_view line);

    std::filesystem::path file;
    std::map<std::string, Entry> entries;
    bool changed = false;
};

}
