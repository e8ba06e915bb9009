/*
 * Keeps one player's state as a single record with a checksum in a database, and a spare copy
 * beside it. Change opens the database if need be, runs the change and saves; when the change or
 * the saving throws, Recall brings back what was last saved. That record is in kept, which Save
 * compares with and KeepSpare copies. Open takes the state from the database, else from the spare,
 * else from former files, and sets damaged databases aside on the way.
 */
#include "sandbox/world.h"

#include "core/bytes.h"
#include "core/log.h"

#include <algorithm>
#include <fstream>
#include <functional>
#include <iterator>
#include <system_error>
#include <vector>

#include <zlib.h>

namespace Qor::Sandbox {

using Cause = DatabaseError::Cause;
namespace fs = std::filesystem;

static std::string IdOf(std::string_view playerState) { return Pb::Read<Pb::Game::PlayerState>(playerState).Id; }

World::World(const GameData& data, const Pb::Config::GameConfig& config)
    : Neighbours(data.Messages, config, IdOf(data.NewPlayer)), folder(data.PlayersFolder) {
    if (!folder.empty()) file = folder / "world.db", spare = folder / "world-spare.db";
    // The blank state counts as saved. Otherwise the first Save would write a record without a
    // player, which OpenSound takes for damaged the next time.
    kept = Pack();
    try {
        Open();
    } catch (const DatabaseError& error) {
        if (error.Why == Cause::InUse) throw;
        NetworkLog.Exception(error);                                        // whoever logs in hears of it
    }
}

void World::Change(const std::function<void()>& change) {
    Open();
    try {
        change();
        Save(*database);
    } catch (...) {
        Recall(kept);
        throw;
    }
}

static std::string ChecksumOf(std::string_view bytes) {
    std::string checksum;
    AppendBigEndian(checksum, uint32_t(crc32_z(0, reinterpret_cast<const Bytef*>(bytes.data()), bytes.size())));
    return checksum;
}

// The checksum covers the record as it is written without one, so the old one is cleared first;
// left in, it would be counted too, and IsWhole would not agree.
std::string World::Pack() {
    Known.Memory = std::make_shared<Pb::Kept::Memory>(Neighbours);
    Known.Checksum.Clear();
    Known.Checksum = ChecksumOf(Pb::Write(Known));
    return Pb::Write(Known);
}

// Cuts off the checksum's field before counting: four bytes, one for the key and one for the
// length. Of a record of 106 bytes the first 100 are checked. A record without a checksum passes.
static bool IsWhole(std::string_view record, const std::string& checksum) {
    constexpr size_t keyAndLength = 2;                                      // the checksum is the last field
    return checksum.empty() || checksum == ChecksumOf(record.substr(0, record.size() - checksum.size() - keyAndLength));
}

void World::Save(Database& target) {
    auto record = Pack();
    if (record == kept) return;
    target.Write(record);
    // Only after Write: when that throws, kept is still the record that Change goes back to.
    kept = std::move(record);
}

void World::Recall(const std::string& record) {
    Known = Pb::Read<Pb::Kept::World>(record);
    Neighbours.Recall(*Known.Memory);
}

// --- opening ---

struct Opened {
    std::unique_ptr<Sandbox::Database> Database;
    std::string Record;                                                     // empty when there was none
};

static Opened OpenSound(const fs::path& file) {
    Opened opened{std::make_unique<Database>(file)};
    opened.Record = opened.Database->Read();
    if (opened.Record.empty()) return opened;
    // Whatever throws in here ends as Damaged, while errors from opening and reading above keep
    // their own cause.
    try {
        auto known = Pb::Read<Pb::Kept::World>(opened.Record);
        if (known.Memory && !IdOf(known.Player.Get()).empty() && IsWhole(opened.Record, known.Checksum)) return opened;
    } catch (const std::exception&) {}
    throw DatabaseError(Cause::Damaged, "It holds no player that can be read.");
}

// What can't be read is never written over.
static void SetAside(const fs::path& file) {
    auto nameOf = [&](int number) { return file.parent_path() / Format("damaged-{0}.db", number); };
    int number = 1;
    while (fs::exists(nameOf(number))) number++;
    std::error_code isStuck;                                                // then it is damaged at the next look, too
    // The second file goes along under the matching name, such as damaged-2.db and
    // damaged-2.db-wal; left behind, it would lie beside the new database.
    for (auto* part : {"", "-wal"}) fs::rename(file.native() + part, nameOf(number).native() + part, isStuck);
}

void World::Open() {
    if (database) return;
    bool isDamaged = false;
    Opened opened;
    try {
        opened = OpenSound(file);
    } catch (const DatabaseError& error) {
        if (error.Why != Cause::Damaged) throw;
        SetAside(file);
        isDamaged = true;
        opened = OpenSound(file);
    }
    // The record is empty after SetAside, too. A spare is only written for a player, so one beside
    // an empty database means that something was lost.
    if (!opened.Record.empty()) Recall(opened.Record);
    else if (fs::exists(spare)) isDamaged = true, RecallSpare();
    else isDamaged |= !TakeOverFormerFiles();
    Save(*opened.Database);
    // Last, so that a failed Save leaves the world closed and the next Open starts over.
    database = std::move(opened.Database);
    if (isDamaged)
        Warning = Format("What is left of it is kept in {0}. {1}", folder.string(),
                         HasPlayer() ? "You go on from the last state that can be read." : "You begin anew.");
    KeepSpare();
}

void World::RecallSpare() {
    try {
        if (auto record = OpenSound(spare).Record; !record.empty()) Recall(record);
    } catch (const DatabaseError& error) {
        if (error.Why != Cause::Damaged) throw;
        SetAside(spare);
    }
}

void World::Close() {
    if (database) KeepSpare();
    database.reset();
}

// For the day on which the database is damaged; nobody needs it to play.
void World::KeepSpare() const {
    if (file.empty() || !HasPlayer()) return;
    auto unfinished = folder / "unfinished.db";
    try {
        fs::remove(unfinished);
        Database copy(unfinished);
        copy.Write(kept);
        copy.Complete();
        // The new spare takes the old one's place only when it is complete; a failure before this
        // leaves the old one as it was.
        fs::rename(unfinished, spare);
    } catch (const std::exception& error) {
        NetworkLog.Exception(error);
        std::error_code ignored;
        for (auto* part : {"", "-wal"}) fs::remove(unfinished.native() + part, ignored);     // a full disk needs the room
    }
}

static std::string ReadWhole(const fs::path& file) {
    std::ifstream stream(file, std::ios::binary);
    return {std::istreambuf_iterator(stream), {}};
}

// Each device's player once had a file of his own. Whoever played last goes on. False when none of the files can be read.
bool World::TakeOverFormerFiles() {
    std::vector<fs::path> files;
    if (!folder.empty())
        for (auto& entry : fs::directory_iterator(folder))
            if (constexpr size_t sha1 = 40; entry.path().filename().native().size() == sha1) files.push_back(entry.path());
    // Newest first: the loop takes the first that reads and holds an Id, and leaves the others
    // where they are.
    std::ranges::sort(files, std::greater(), [](auto& former) { return fs::last_write_time(former); });
    for (auto& former : files) {
        auto state = ReadWhole(former);
        try {
            if (IdOf(state).empty()) continue;
        } catch (const std::exception&) {
            continue;
        }
        Known.Player = std::move(state);
        Known.InstalledAt = Now();
        std::ifstream orders(folder / "claimed-orders");
        for (std::string order; std::getline(orders, order);) FindOrAdd(Neighbours.Orders, &Pb::Kept::Order::Id, order)->Claimed = true;
        return true;
    }
    // No files at all is a plain beginning and gives true; with files of which none will do, Open
    // warns the player.
    return files.empty();
}

}
