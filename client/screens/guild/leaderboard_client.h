#pragma once

#include "client/screens/client_base.h"

namespace Qor::Client {

// The window with the ranks of the guilds.
class LeaderboardClient : public ClientBase {
public:
    explicit LeaderboardClient(MetaClient& client);
    ~LeaderboardClient() override;
    static void RegisterTypes(Platform::Types& types);

    void RefreshTimers() override;
    void RefreshFriends();                                                  // one has come or gone
    void RefreshGuildLeaderboard(bool force);                               // else once for each time the window is shown
private:
    struct Parts;
    const std::unique_ptr<Parts> parts;
    bool isFilled = false;
};

}
