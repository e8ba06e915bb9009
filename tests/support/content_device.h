/*
 * Answers questions about storage and permissions from fields that a test sets, and records what
 * is asked of the player instead of showing it. No question is answered by itself: the test calls
 * OnYes or OnNo of an entry in Questions when it likes.
 */
#pragma once

#include "network/content/asset_bundle_storage.h"

#include <functional>
#include <string>
#include <vector>

// A device whose storage is as large, and whose player as willing, as a test wants.
struct ContentDevice : Qor::Platform::DeviceStorage, Qor::Network::IStorageHub {
    std::string External;                                                   // none by itself
    int64_t InternalBytes = int64_t(1) << 30, ExternalBytes = 0;
    // Answering a question leaves IsAllowed as it is; a test that wants the permission granted
    // sets it as well.
    bool IsEmulated = false, IsAllowed = false;                             // permissions, and what the device answers when it is asked

    explicit ContentDevice(const std::filesystem::path& folder) : DeviceStorage(folder) {}
    std::string GetExternalDataPath() const override { return External; }
    int64_t GetAvailableInternalStorageSize() const override { return InternalBytes; }
    int64_t GetAvailableExternalStorageSize() const override { return ExternalBytes; }
    bool IsExternalStorageEmulated() const override { return IsEmulated; }
    bool CheckPermission(const std::string&) const override { return IsAllowed; }

    struct Question { std::string Text, No; std::function<void()> OnYes, OnNo; };
    // A callback that may ask again should be moved out before it is called, since a new entry can
    // move the old ones.
    std::vector<Question> Questions;
    std::vector<std::string> Stops;
    int Resets = 0;
    void SendPermissionNotification(const std::string&, const std::string& description, const std::string&, const std::string& no,
                                    std::function<void()> onYes, std::function<void()> onNo) override {
        Questions.push_back({description, no, std::move(onYes), std::move(onNo)});
    }
    void StopGame(const std::string&, const std::string& message, const std::string&) override { Stops.push_back(message); }
    void ResetClient() override { Resets++; }
};
