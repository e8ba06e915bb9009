#include "client/battle/board.h"

#include "client/missing.h"
#include "platform/scene/object.h"

namespace Qor::Client {

Board::Board(BattleClient& battle) : BattlePart(battle) {}
Board::~Board() = default;
void Board::Clear() { Missing(); }
void Board::ClearAtOnce() { Missing(); }
Platform::Running Board::Overcharge(Action burst) { return Missing(); }
void Board::EndSupercharge() { Missing(); }
void Board::ResetSupercharge() { Missing(); }
void Board::PlayBattleTransition(const std::string& id) { Missing(); }
Platform::Object& Board::CardField() const { return Missing().In(world); }
Platform::Object& Board::EffectPanel() const { return Missing().In(world); }
Platform::Object& Board::FeedbackTexts() const { return Missing().In(world); }
Platform::Object& Board::SpecialAbilityEffects() const { return Missing().In(world); }

}
