#pragma once

#include "client/battle/battle_client.h"
#include "platform/audio/audio.h"

namespace Qor::Client {

// What each skill sounds like, and the voice of the titans.
class SkillSounds : public BattlePart {
public:
    explicit SkillSounds(BattleClient& battle) : BattlePart(battle) {}

    void PlaySkillImpactSound(const Engine::AbilityData& ability);          // by its own id, else by that of its effect
    bool LongHealHasEnded() const;                                          // it was played, and is over
    void FadeBlows(float volume, float seconds);                            // a dodge is heard over them
    void PlayTitan(const Engine::BattleMonsterId& monster, const std::string& variation, float delay);      // others are silent
private:
    Platform::Sound longHeal;
    bool wasHealing = false;
};

}
