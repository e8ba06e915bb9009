#pragma once

#include "client/screens/client_base.h"

namespace Qor::Client {

class MazeClient : public ClientBase {
public:
    explicit MazeClient(MetaClient& meta);
    ~MazeClient() override;
    static void RegisterTypes(Platform::Types& types);

    void OpenMazeScreen();                                                  // or the rules say why not
    void RefreshLeaderboardTab();
    void RefreshStatsTab();
private:
    struct Parts;
    const std::unique_ptr<Parts> parts;
};

}
