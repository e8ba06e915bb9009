#pragma once

#include "client/screens/client_base.h"
#include "engine/foundation/enums.h"
#include "protocol/fwd.h"

#include <string>

namespace Qor::Client {

// A guild's own page, and the letter to one that asks for it. The leaders change theirs here.
class GuildInfo : public ClientBase {
public:
    explicit GuildInfo(MetaClient& meta);
    ~GuildInfo() override;
    static void RegisterTypes(Platform::Types& types);

    void OpenGuildInfoPanel(std::shared_ptr<const Pb::Game::PublicGuildState> guild);    // not during a screen change
    void OpenGuildInfoPanel();                                              // the player's own
    void RefreshCurrentGuildInfo();                                         // whatever is known of it now
    void JoinGuild(const std::string& guild);

    void OpenGuildSendJoinRequestScreen(const std::string& guild);          // empty: the player writes its id
    void RefreshGuildSendJoinRequestScreenIfOpen(const std::string& guild); // its name has come
    void HandleGuildJoinResponse(int32_t result);
    void HandleGuildJoinRequestResponse(int32_t result);
private:
    struct Parts;
    const std::unique_ptr<Parts> parts;
    std::shared_ptr<const Pb::Game::PublicGuildState> shown;                // null while it is closed
};

}
