#pragma once

#include "client/screens/client_base.h"
#include "engine/foundation/ids.h"
#include "protocol/fwd.h"

namespace Qor::Client {

// Somebody's card: who leads their party, what they have reached, where they belong.
class PlayerInfo : public ClientBase {
public:
    explicit PlayerInfo(MetaClient& client);
    ~PlayerInfo() override;

    void OpenPlayerInfo(const Engine::PlayerId& player);                    // filled now or when known
    void OpenPlayerInfo();                                                  // the player's own
    void RefreshPendingPlayerInfo();                                        // the awaited player became known
private:
    struct Parts;
    void Show(const Pb::Game::PublicPlayerInfo& info);
    std::string LastOnline(int64_t time) const;
    void ShowExperience(bool isOwn);
    void ShowArena(const Pb::Game::PublicPlayerInfo& info);
    void ShowGuild(const Pb::Game::PublicPlayerInfo& info);
    void ShowButtons(bool isOwn);
    void ShowLeader(const Pb::Game::PublicPlayerInfo& info);
    const std::unique_ptr<Parts> parts;
    Engine::PlayerId shown;
    bool isPending = false;
};

}
