/*
 * Declares the PvP season screen and keeps its view details out of the header.
 */
#pragma once

#include "client/screens/client_base.h"
#include "engine/foundation/ids.h"
#include "platform/scene/routines.h"

namespace Qor::Client {

class PvPSeason : public ClientBase {
public:
    explicit PvPSeason(MetaClient& meta);
    ~PvPSeason() override;
    static void RegisterTypes(Platform::Types& types);

    // ends when the league's reward has been claimed
    Platform::Running SendPvPLeagueUnlockNotification(const Engine::PvPSeasonDataId& season, const Engine::PvPLeagueDataId& league);
private:
    struct Parts;
    // Parts is incomplete here, which is why the destructor is defined in the source file.
    const std::unique_ptr<Parts> parts;
};

}
