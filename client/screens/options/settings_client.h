#pragma once

#include "client/screens/client_base.h"
#include "engine/foundation/enums.h"
#include "platform/scene/signal.h"

#include <functional>
#include <string>
#include <utility>
#include <variant>
#include <vector>

namespace Qor::Client {

// The settings window; during a battle it is the pause menu.
class SettingsClient : public ClientBase {
public:
    explicit SettingsClient(MetaClient& client);
    ~SettingsClient() override;

    bool AdvancedFiltering = false;                                         // lists of heroes show their filter buttons
    Platform::Signal<> AdvancedFilteringChanged;
    void Open();                                                            // from the main menu
    void OpenPauseMenu(const Engine::DungeonData& dungeon, const std::string& room);     // the same window during a battle
    void ClosePauseMenu();                                                  // the battle is over, whatever is open there
    void CloseGame();                                                       // asks while a battle can be lost, but not twice
    void LaunchFeedback(const std::string& text);                           // the help desk, with the player's data

    using SupportData = std::vector<std::pair<std::string, std::variant<std::string, std::vector<std::string>>>>;
    void GetSupportMeta(std::function<void(SupportData)> answer);           // that data, and who the player is
private:
    struct Parts;
    void Open(bool isPause);
    void Close();
    void Refresh(bool isSignedIn);
    void RefreshLanguages();
    void ChooseLanguage(int32_t index);

    void ApplySound();                                                      // shown, heard and kept
    void SetAdvancedFiltering(bool isOn);
    void SignInOrOut();
    void ShowAchievements();
    void ShowCredits(bool isOn);

    void GiveUp(Engine::ScreenType exit);                                   // after a question
    void LeaveRoom();                                                       // what lies there still comes along
    void LaunchSupport();
    void SendSupportData();                                                 // settings_support.cpp
    SupportData CollectSupportData() const;
    std::vector<std::string> SupportTags() const;

    const std::unique_ptr<Parts> parts;
    Platform::Ref<Notification> question;                                   // whether to give up
    double askedAt = 0;                                                     // whether to close the game
    bool isSfxMuted = false, isMusicMuted = false, isPause = false;
};

}
