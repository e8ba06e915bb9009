#pragma once

#include "client/screens/client_base.h"
#include "engine/foundation/ids.h"

namespace Qor::Client {

// The maze's window: the doors of a section, and tabs for its shop, the players' ranks and the heroes they use.
class MazeClient : public ClientBase {
public:
    explicit MazeClient(MetaClient& client);
    ~MazeClient() override;
    static void RegisterTypes(Platform::Types& types);

    void OpenMazeScreen();                                                  // or the rules say why not
    void RefreshLeaderboardTab();
    void RefreshStatsTab();
    void SetSection(int32_t section, bool refresh);                         // whose doors or heroes are shown
    void RefreshTimers() override;
private:
    struct Parts;
    void Close();
    void ShowTab();
    void ShowSections(Platform::Object& row);
    void RefreshMazeTab();
    void ShowDoors(const Engine::SectionData& viewed);
    void ShowRewards(int32_t index);
    void GoToDungeon(const Engine::DungeonId& dungeon);
    void AskToRestart();
    std::vector<const Engine::SectionData*> Sections() const;
    int32_t ViewedSection() const;                                          // a newer maze may be shorter

    const std::unique_ptr<Parts> parts;
    int32_t viewed = 0;                                                     // not always the one where the player is
};

}
