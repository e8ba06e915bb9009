#pragma once

#include "client/battle/battle_client.h"

namespace Qor::Client {

// What each skill sounds like.
class SkillSounds : public BattlePart {
public:
    explicit SkillSounds(BattleClient& battle);
    ~SkillSounds() override;

    void PlaySkillImpactSound(const std::string& id);
    bool LongHealHasEnded() const;                                          // it was played, and is over
};

}
