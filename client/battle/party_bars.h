#pragma once

#include "client/battle/battle_client.h"
#include "engine/foundation/enums.h"
#include "platform/scene/geometry.h"

namespace Qor::Client {

// Health, mana, shield and statuses of the party.
class PartyBars : public BattlePart {
public:
    explicit PartyBars(BattleClient& battle);
    ~PartyBars() override;

    void RefreshHealth(int32_t health);
    void ResetMana();
    ProgressBar& Health() const;                                            // for damage marks and awaited fills
    ShieldBar& Shield() const;
    void RefreshPlayerStatusIcons(Engine::ActorStatus statuses);
    // a floating text over the cards
    void TriggerPlayerHealthBarText(const std::string& text, Platform::Color color, const std::string& amount = "");
};

}
