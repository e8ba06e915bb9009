#pragma once

#include "client/battle/battle_client.h"

namespace Qor::Client {

// How far the party has come in the dungeon: a bead for each room.
class ProgressionMeter : public BattlePart {
public:
    explicit ProgressionMeter(BattleClient& battle);
    ~ProgressionMeter() override;

    void Init(int32_t rooms);
    void SetIndicatorPosition(int32_t startMarker, float progress);         // on the way to the next one
    void Announce(int32_t room);                                            // its title, on the way there
};

}
