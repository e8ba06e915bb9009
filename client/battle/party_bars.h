#pragma once

#include "client/battle/battle_client.h"
#include "client/ui/widgets/progress_bar.h"
#include "engine/foundation/enums.h"
#include "platform/scene/geometry.h"

namespace Qor::Client {

// Calls once, when its next fill has ended.
class EventProgressBar : public ProgressBar {
public:
    void OnceFilled(Action call) { filled = std::move(call); }
protected:
    void OnProgressFillFinish(bool) override {
        if (auto call = std::exchange(filled, nullptr)) call();
    }
private:
    Action filled;
};

// Health, mana, shield and statuses of the party.
class PartyBars : public BattlePart {
public:
    enum Part { Remains, Loss, Low };                                       // of the health bar, over its fill
    explicit PartyBars(BattleClient& battle);
    ~PartyBars() override;

    void Refresh();                                                         // health, shield and statuses, from the state
    void RefreshHealth(int32_t health);                                     // once it is there, it marks no loss any more
    int32_t StrikeOff(int32_t newHealth);                                   // from what was left after the blow before
    void RefreshMana(const Engine::Hand& hand);                             // the way to 21
    void ResetMana();
    ProgressBar& Health() const;                                            // for damage marks and awaited fills
    ShieldBar& Shield() const;
    Platform::Animator& Clips() const;                                      // of the health bar
    void RefreshPlayerStatusIcons(Engine::ActorStatus statuses);
    // a floating text over the cards
    void TriggerPlayerHealthBarText(const std::string& text, Platform::Color color, const std::string& amount = "");
private:
    void ShowTotal(int32_t total);
    int32_t left = 0;                                                       // health, after all blows that have been seen
};

}
