#include "client/battle/battle_music.h"

#include "client/missing.h"

namespace Qor::Client {

BattleMusic::BattleMusic(BattleClient& battle) : BattlePart(battle) {}
BattleMusic::~BattleMusic() = default;
void BattleMusic::SelectDungeonMusic(int32_t room, Engine::RoomType type) { Missing(); }
void BattleMusic::HandleRoomEnteredSoundEvents(int32_t room, Engine::RoomType type) { Missing(); }
void BattleMusic::StopMusic(const Engine::BaseDungeonFinishedEvent& event) { Missing(); }

}
