#pragma once

#include "client/battle/battle_client.h"

namespace Qor::Client {

// The cards on the table, and what happens there at 21 and above.
class Board : public BattlePart {
public:
    explicit Board(BattleClient& battle);
    ~Board() override;

    void Clear();                                                           // they play their clip and go
    void ClearAtOnce();
    Platform::Running Overcharge(Action burst);                             // over 21: the cards burst, and the call is made
    void EndSupercharge();                                                  // fades out, nothing when there is none
    void ResetSupercharge();                                                // gone at once
    void PlayBattleTransition(const std::string& id);                       // "BossWarning" and the like

    Platform::Object& CardField() const;                                    // places for effects
    Platform::Object& EffectPanel() const;
    // for texts and for effects over the whole screen, to be handed to EffectHandler
    Platform::Object& FeedbackTexts() const;
    Platform::Object& SpecialAbilityEffects() const;
};

}
