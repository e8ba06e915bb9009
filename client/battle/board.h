#pragma once

#include "client/battle/battle_client.h"
#include "platform/scene/geometry.h"

#include <map>

namespace Qor::Client {

// The same call with its last value already given.
template<class Call, class Last>
auto ApplyLastParam(Call call, Last last) {
    return [call, last](const auto& first) { return call(first, last); };
}

// The cards on the table, and what happens there at 21 and above.
class Board : public BattlePart {
public:
    struct Slot {                                                           // of a card, seen from the middle of the fan
        Platform::Vec2 Place;
        float Turn = 0;
    };
    explicit Board(BattleClient& battle);
    ~Board() override;

    Platform::Running Add(GameCard& card);                                  // it flies to its place in the fan, and the others make room
    const std::vector<Platform::Ref<GameCard>>& Cards() const { return cards; }
    // one card alone, to wherever it shall lie
    Platform::Running MoveCardTowards(GameCard& card, Slot target, float size, float speed, float delay = 0);
    Platform::Vec2 GetNextCardPosition() const;                             // in a plain row
    void Clear();                                                           // they play their clip and go
    void ClearAtOnce();
    Platform::Running Overcharge(Action burst);                             // over 21: the call is made, and the cards burst
    void StartSupercharge();                                                // 21
    void EndSupercharge();                                                  // fades out, nothing when there is none
    void ResetSupercharge();                                                // gone at once
    void PlayBattleTransition(const std::string& id);                       // "FinalBossWarning" and the like
private:
    float AngleOf(size_t index) const;
    float Flatness() const;
    Slot SlotOf(size_t index) const;
    Platform::Animator& Rim() const;
    std::vector<Platform::Ref<GameCard>> TakeCards();
    Routine Arranging();
    Routine Moving(Platform::Ref<GameCard> card, Slot target, float size, float speed, float delay);
    Routine Using(std::vector<Platform::Ref<GameCard>> used);
    Routine Bursting(Action burst);
    Routine Leaping();
    Routine Fading();

    std::vector<Platform::Ref<GameCard>> cards;
    Platform::Running arranging, leaping;
    Platform::Ref<Platform::Animator> light;                                // behind the cards, at 21
    bool isSupercharged = false;
    std::map<std::string, Platform::Ref<Platform::Animator>> transitions;
};

}
