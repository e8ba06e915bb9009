#pragma once

#include "sandbox/database.h"
#include "sandbox/neighbours.h"
#include "sandbox/server.h"

#include <filesystem>
#include <functional>
#include <memory>
#include <string>

namespace Qor::Sandbox {

// One player with all that the server knows of him, kept in a folder. Whoever opens it goes on as this player.
class World {
public:
    World(const GameData& data, const Pb::Config::GameConfig& config);      // DatabaseError while somebody else plays in it

    void Open();                                                            // unless it is; a DatabaseError says what stands in the way
    void Close();
    // What the change does is kept before this returns. When that fails, nothing has changed, and the exception says why.
    void Change(const std::function<void()>& change);

    Pb::Kept::World Known;                                                  // its Memory is that of the neighbours
    Sandbox::Neighbours Neighbours;
    std::string Warning;                                                    // what the player has to know before he goes on
    bool HasPlayer() const { return !Known.Player.Get().empty(); }
private:
    std::string Pack();                                                     // all that is known, with its checksum
    void Save(Database& target);
    void Recall(const std::string& record);
    void RecallSpare();
    void KeepSpare() const;
    bool TakeOverFormerFiles();

    std::filesystem::path folder, file, spare;                          // empty: only in memory
    std::unique_ptr<Database> database;
    std::string kept;                                                       // as it is in the database
};

}
