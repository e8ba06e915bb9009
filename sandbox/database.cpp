/*
 * Keeps one record as a blob in the only row of an SQLite table. The constructor calls Open until
 * it has the file to itself, or gives up; Open sets the connection up, checks the file and makes
 * the table. Reading, writing and completing are single statements, and all statements go through
 * Run, which turns a failure into a DatabaseError by way of ErrorOf.
 */
#include "sandbox/database.h"

#include "core/format.h"

#include <chrono>
#include <memory>
#include <random>
#include <thread>

#include <sqlite3.h>

namespace Qor::Sandbox {

// Stored in the file as user_version. A new file has 0 there and passes; a higher number than this
// one is refused.
static constexpr int CurrentVersion = 1;

// Asks the connection about its latest failure, so it must be called before anything else uses or
// closes that connection.
static DatabaseError ErrorOf(sqlite3* database, const std::filesystem::path& file) {
    using enum DatabaseError::Cause;
    int code = sqlite3_errcode(database);
    if (sqlite3_db_readonly(database, "main") == 1) code = SQLITE_READONLY; // else it tells of the lock that it didn't get
    switch (code) {
    case SQLITE_FULL:
        return {Other, "The disk is full. Nothing is lost: make some room, then go on."};
    case SQLITE_CANTOPEN:
    case SQLITE_READONLY:
    case SQLITE_PERM:
        return {Other, Format("{0} can't be written. Nothing is lost: allow it, then go on.", file.string())};
    case SQLITE_BUSY:
        return {InUse, "The game is open already. Close it first."};
    case SQLITE_CORRUPT:
    case SQLITE_NOTADB:
        return {Damaged, Format("{0} is damaged.", file.string())};
    default:
        return {Other, Format("{0} can't be used: {1}.", file.string(), sqlite3_errmsg(database))};
    }
}

// Of two that begin at once each may get half of the lock, and neither the whole. Whoever comes back first then finds it free.
Database::Database(const std::filesystem::path& file) : file(file) {
    constexpr int attempts = 8;
    // Pauses of random length keep two programs from colliding again in step. Seven pauses at
    // most, so some 350 ms in all.
    std::uniform_int_distribution pause(1, 50);
    std::random_device random;
    for (int attempt = 1;; attempt++)
        try {
            Open();
            return;
        } catch (const DatabaseError& error) {
            if (error.Why != DatabaseError::Cause::InUse || attempt == attempts) throw;
            std::this_thread::sleep_for(std::chrono::milliseconds(pause(random)));
        }
}

void Database::Open() {
    std::error_code ignored;                                                // SQLite says it when the folder can't be made
    if (!file.empty()) std::filesystem::create_directories(file.parent_path(), ignored);
    try {
        if (sqlite3_open(file.empty() ? ":memory:" : file.c_str(), &database) != SQLITE_OK) throw ErrorOf(database, file);
        // Has to come before WAL is first used: SQLite then keeps its lock until the connection
        // closes, and needs no shared memory beside the file.
        Run("PRAGMA locking_mode = EXCLUSIVE");
        Run("PRAGMA journal_mode = WAL");
        Run("PRAGMA synchronous = NORMAL");
        if (auto found = Run("PRAGMA quick_check"); found != "ok") throw DatabaseError(DatabaseError::Cause::Damaged, found);
        // Run gives the number as text, such as "1".
        if (std::stoi(Run("PRAGMA user_version")) > CurrentVersion)
            throw DatabaseError(DatabaseError::Cause::Other, Format("{0} is of a newer version of the game.", file.string()));
        Run("CREATE TABLE IF NOT EXISTS world (id INTEGER PRIMARY KEY, record BLOB NOT NULL)");
        Run(Format("PRAGMA user_version = {0}", CurrentVersion).c_str());
    } catch (...) {
        // The destructor doesn't run when the constructor throws, and SQLite usually hands out a
        // connection even if opening failed. The error has copied its text by now.
        sqlite3_close(database);
        throw;
    }
}

Database::~Database() { sqlite3_close(database); }

// Takes one step only, so further rows are ignored. The value is bound without a copy, which is
// fine as the statement ends before Run returns.
std::string Database::Run(const char* sql, std::optional<std::string_view> value) const {
    sqlite3_stmt* prepared = nullptr;
    int result = sqlite3_prepare_v2(database, sql, -1, &prepared, nullptr);
    std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)> statement(prepared, sqlite3_finalize);
    if (result == SQLITE_OK && value) result = sqlite3_bind_blob64(prepared, 1, value->data(), value->size(), SQLITE_STATIC);
    if (result == SQLITE_OK) result = sqlite3_step(prepared);
    // No row at all, as when Read finds the table still empty.
    if (result == SQLITE_DONE) return "";
    if (result != SQLITE_ROW) throw ErrorOf(database, file);
    auto* first = static_cast<const char*>(sqlite3_column_blob(prepared, 0));
    return {first, first + sqlite3_column_bytes(prepared, 0)};
}

std::string Database::Read() const { return Run("SELECT record FROM world"); }
// Leaving WAL moves the log's content into the file and removes the log.
void Database::Complete() { Run("PRAGMA journal_mode = DELETE"); }
// The id is always 1, so a write replaces the row, and Read needs no condition.
void Database::Write(std::string_view record) { Run("INSERT OR REPLACE INTO world VALUES (1, ?)", record); }

}
