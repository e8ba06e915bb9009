#pragma once

#include "client/screens/client_base.h"
#include "client/shell/holds.h"

#include <string>

namespace Qor::Client {

// The panel over the guild page in which the player founds a guild.
class GuildCreation : public ClientBase {
public:
    explicit GuildCreation(MetaClient& client);
    ~GuildCreation() override;

    void OpenCreateGuildPanel();                                            // unless the player has a guild or lacks the gold
    void CloseCreateGuildPanel();
    void RefreshTimers() override;
private:
    struct Parts;
    void Reset();
    void CheckGuildName(const std::string& name);
    void RefreshEmblem();
    void CreateGuild();

    const std::unique_ptr<Parts> parts;
    Hold page;                                                              // nobody leaves it by accident
};

}
