/*
 * Declares a client whose Play is a routine that takes a finished dungeon's event and the history
 * of a PvP battle, both shared and read-only.
 */
#pragma once

#include "client/screens/client_base.h"
#include "core/routine.h"
#include "protocol/fwd.h"

namespace Qor::Client {

class PvPResult : public ClientBase {
public:
    explicit PvPResult(MetaClient& meta);
    ~PvPResult() override;
    static void RegisterTypes(Platform::Types& types);

    Routine Play(std::shared_ptr<const Engine::BaseDungeonFinishedEvent> event, std::shared_ptr<const Pb::Game::PvPHistory> battle);
private:
    struct Parts;
    const std::unique_ptr<Parts> parts;
};

}
