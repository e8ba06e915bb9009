#pragma once

#include "client/battle/battle_client.h"
#include "core/ordered_map.h"
#include "platform/scene/geometry.h"

namespace Qor::Client {

class ElementField;

// All monsters of a room.
class MonsterField : public BattlePart {
public:
    explicit MonsterField(BattleClient& battle);
    ~MonsterField() override;

    Platform::Running Fill(int32_t room);                                   // makes them, hidden until they appear; rooms count from 0
    void Clear();                                                           // after a room
    void Remove(const Engine::BattleMonsterId& monster);                    // it has died
    BattleMonster& Find(const Engine::BattleMonsterId& monster) const;      // or a stand-in that nobody sees
    const std::vector<Engine::BattleMonsterId>& Ids() const;                // of this room, the dead included
    Platform::Vec3 PlaceOf(const Engine::BattleMonsterId& monster) const;   // on the interface; the room's middle for the dead
    Platform::Object& ItemField() const;                                    // the room's place for hit effects
    void RefreshMonsterTokens(const Engine::BattleMonsterId& monster);      // from the state
    void RefreshMonsterStatusProgress(const Engine::BattleMonsterId& monster);
    void PutBehind(const Engine::BattleMonsterId& monster, const Engine::BattleMonsterId& other);      // at its place
    void PutMonsterInFront(const Engine::BattleMonsterId& monster);
    void ShowShieldIcon(const Engine::BattleMonsterId& monster, float left);        // it has blocked a blow, where its health ends now: once,
    void ForgetShieldIcons() { shieldIconShown.clear(); }                   // until all may show it again
private:
    static BattleMonster& Bind(Platform::Object& figure);
    BattleMonster& Make(const Engine::BattleMonsterId& monster) const;
    Routine Filling(int32_t index);
    void Arrange(ElementField& row);
    void ChooseSizes(size_t sideBySide);
    void ArrangeTouchAreas();
    Platform::Ref<Platform::Object> room;
    std::vector<Engine::BattleMonsterId> ids, shieldIconShown;
    OrderedMap<Engine::BattleMonsterId, Platform::Ref<BattleMonster>> monsters;
    Platform::Ref<BattleMonster> standIn;
};

}
