#pragma once

#include <filesystem>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>

struct sqlite3;

namespace Qor::Sandbox {

// What stands in the way of a file, in words for whoever plays.
struct DatabaseError : std::runtime_error {
    enum class Cause { Other, Damaged, InUse };
    DatabaseError(Cause why, const std::string& text) : std::runtime_error(text), Why(why) {}
    Cause Why;
};

// One record in an SQLite file, which nobody else can open meanwhile. Each write is a transaction: it happens whole or not at all,
// and once it returns, it outlasts the program, however that ends. It doesn't wait for the disk, so a machine that loses its power
// may forget the last moments.
class Database {
public:
    explicit Database(const std::filesystem::path& file);                   // in memory without one
    Database(const Database&) = delete;
    ~Database();

    std::string Read() const;                                               // empty as long as nothing was written
    void Write(std::string_view record);
    void Complete();                                                        // the file has it all, and may be moved; else part is beside it
private:
    void Open();
    std::string Run(const char* sql, std::optional<std::string_view> value = {}) const;       // gives the first value of the first row

    std::filesystem::path file;
    sqlite3* database = nullptr;
};

}
