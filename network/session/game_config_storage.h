#pragma once

#include "platform/storage/preferences.h"
#include "protocol/codec.h"

#include <filesystem>
#include <memory>

namespace Qor::Network {

// Keeps the configuration and the texts, each under an id, as the server compressed them, so that it need not send them at every
// login. An entry counts only while its hash is among the preferences.
class GameConfigStorage {
public:
    GameConfigStorage(Platform::Preferences& preferences, std::filesystem::path folder)
        : preferences(preferences), folder(std::move(folder)) {}

    std::string GetStoredHash(std::string_view id) const;                   // empty when there is none
    void Store(std::string_view id, std::string_view hash, std::string_view compressed);
    void Delete(std::string_view id);
    template<class Record>
    std::shared_ptr<Record> TryLoad(std::string_view id, std::string_view expectedHash) {      // null, and forgotten, when it is no good
        auto record = std::make_shared<Record>();
        if (Load(id, record.get(), Record::RecordTable()) && record->Hash == expectedHash) return record;
        Delete(id);
        return nullptr;
    }
private:
    bool Load(std::string_view id, void* record, const Pb::RecordInfo& info) const;
    std::filesystem::path GetTargetFile(std::string_view id) const;

    Platform::Preferences& preferences;
    std::filesystem::path folder;
};

}
