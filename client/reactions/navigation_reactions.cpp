#include "client/reactions/navigation_reactions.h"

#include "client/missing.h"

namespace Qor::Client {

using namespace Engine;

void NavigationReactions::HandleEvent(const TutorialEvent& event) { Missing(); }
void NavigationReactions::HandleEvent(const GoToMainMenuEvent& event) { Missing(); }
void NavigationReactions::HandleEvent(const GoToShopEvent& event) { Missing(); }
void NavigationReactions::HandleEvent(const GoToArenaEvent& event) { Missing(); }
void NavigationReactions::HandleEvent(const GoToGuildEvent& event) { Missing(); }
void NavigationReactions::HandleEvent(const GoToMapEvent& event) { Missing(); }
void NavigationReactions::HandleEvent(const GoToGuildBossEvent& event) { Missing(); }
void NavigationReactions::HandleEvent(const GoToMazeEvent& event) { Missing(); }
void NavigationReactions::HandleEvent(const GoToPortalEvent& event) { Missing(); }
void NavigationReactions::HandleEvent(const GoToChestEvent& event) { Missing(); }

}
