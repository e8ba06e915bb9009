/*
 * Pairs each compressed file with a hash in the preferences. Store writes both, and TryLoad reads
 * the file through Load and compares the hash within the record.
 */
#include "network/session/game_config_storage.h"

#include "core/log.h"
#include "core/zlib_helper.h"
#include "platform/storage/files.h"

namespace Qor::Network {

static std::string CreateHashKey(std::string_view id) { return Format("cfg_hash_{0}", id); }

std::filesystem::path GameConfigStorage::GetTargetFile(std::string_view id) const { return folder / Format("config_{0}", id); }

std::string GameConfigStorage::GetStoredHash(std::string_view id) const { return preferences.GetString(CreateHashKey(id)); }

void GameConfigStorage::Store(std::string_view id, std::string_view hash, std::string_view compressed) {
    try {
        // File before hash, so that no hash is announced for contents that were never written.
        Platform::ReplaceFile(GetTargetFile(id), compressed);
        preferences.SetString(CreateHashKey(id), std::string(hash));
    } catch (const std::exception& error) {
        NetworkLog.Exception(error);
        // The file may already be replaced, so the old hash must not vouch for it.
        Delete(id);
    }
}

// The file itself stays behind until a Store replaces it.
void GameConfigStorage::Delete(std::string_view id) { preferences.Delete(CreateHashKey(id)); }

bool GameConfigStorage::Load(std::string_view id, void* record, const Pb::RecordInfo& info) const {
    try {
        auto compressed = Platform::ReadFile(GetTargetFile(id));
        if (compressed) Pb::ReadRecord(record, info, InflateWhole(*compressed));
        return compressed.has_value();
    } catch (const std::exception& error) {
        NetworkLog.Exception(error);
        return false;
    }
}

}
