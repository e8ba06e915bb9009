#pragma once

#include "client/screens/client_base.h"

namespace Qor::Client {

class GuildCreation : public ClientBase {
public:
    explicit GuildCreation(MetaClient& meta);
    ~GuildCreation() override;
    static void RegisterTypes(Platform::Types& types);

    void OpenCreateGuildPanel();                                            // unless the player has a guild or lacks the gold
private:
    struct Parts;
    const std::unique_ptr<Parts> parts;
};

}
