#pragma once

#include "client/screens/client_base.h"

namespace Qor::Client {

class SettingsClient : public ClientBase {
public:
    explicit SettingsClient(MetaClient& meta);
    ~SettingsClient() override;
    static void RegisterTypes(Platform::Types& types);

    bool AdvancedFiltering = false;                                         // lists of heroes show their filter buttons
    Platform::Signal<> AdvancedFilteringChanged;
    void Open();                                                            // from the main menu
    void OpenPauseMenu(const Engine::DungeonData& dungeon, const std::string& room);     // the same window during a battle
    void LaunchFeedback(const std::string& text);                           // the help desk, with the player's data
private:
    struct Parts;
    const std::unique_ptr<Parts> parts;
};

}
