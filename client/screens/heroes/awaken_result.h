#pragma once

#include "client/screens/client_base.h"
#include "engine/foundation/ids.h"

namespace Qor::Client {

// One request to awaken a skill. Everything reported about it carries its number.
struct AwakenAttempt {
    Engine::HeroId Hero;
    int32_t Slot = 0;
    int32_t TrackingInstance = 0;
};

// The awakened skill beside the one that it replaced: the player keeps it, or takes the old one back.
class AwakenResult : public ClientBase {
public:
    explicit AwakenResult(MetaClient& client);
    ~AwakenResult() override;

    void Open(const AwakenAttempt& attempt);                                // only when that slot has a skill
private:
    struct Parts;
    struct SkillParts;
    void Show(SkillParts& view, const Engine::AwakenSkillData& skill);
    void Accept();
    void Revert();
    void Close();
    const std::unique_ptr<Parts> parts;
    AwakenAttempt shown;                                                    // without a hero: nothing waits for an answer
};

}
