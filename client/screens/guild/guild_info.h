#pragma once

#include "client/screens/client_base.h"
#include "protocol/fwd.h"

namespace Qor::Client {

class GuildInfo : public ClientBase {
public:
    explicit GuildInfo(MetaClient& meta);
    ~GuildInfo() override;
    static void RegisterTypes(Platform::Types& types);

    void OpenGuildInfoPanel(std::shared_ptr<const Pb::Game::PublicGuildState> guild);    // not during a screen change
private:
    struct Parts;
    const std::unique_ptr<Parts> parts;
};

}
