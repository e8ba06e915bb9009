#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <variant>

namespace Qor::Platform {

// Texts and numbers by key that outlast the program. They are kept in memory; Save, and the end of the object, write the file
// anew when something has changed. SaveChanges only adds to it what has changed, which is quick enough for every frame and
// outlasts the program, but perhaps not a device that loses its power. What a damaged file still shows is kept, so the game starts
// whatever happened to it.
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
    void Delete(const std::string& key) {
        if (entries.erase(key) > 0) changed.insert(key);
    }
    void Save();                                                            // a file that cannot be written is logged and tried again
    void SaveChanges();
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
        if (added || entry->second != value) changed.insert(key);
        entry->second = std::move(value);
    }

    bool ReadEntry(std::string_view line);
    std::string LineOf(const std::string& key) const;
    void Write(const std::function<void()>& write);

    std::filesystem::path file;
    std::map<std::string, Entry> entries;
    std::set<std::string> changed;                                          // keys that the file does not know yet, or still has
    size_t appended = 0;                                                    // bytes that make others in the file superfluous, about
    bool isWhole = false;                                                   // the file ends with a whole line
    bool isFailing = false;                                                 // only Save tries again
};

}
