#include "client/reactions/dungeon_reactions.h"

#include "client/missing.h"

namespace Qor::Client {

using namespace Engine;

void DungeonReactions::HandleEvent(const DungeonEnteredEvent& event) { Missing(); }
void DungeonReactions::HandleEvent(const GuildBossDungeonEnteredEvent& event) { Missing(); }
void DungeonReactions::HandleEvent(const MazeDungeonEnteredEvent& event) { Missing(); }
void DungeonReactions::HandleEvent(const BaseDungeonFinishedEvent& event) { Missing(); }

}
