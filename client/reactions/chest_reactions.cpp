#include "client/reactions/chest_reactions.h"

#include "client/missing.h"

namespace Qor::Client {

using namespace Engine;

void ChestReactions::HandleEvent(const VideoAdRewardedEvent& event) { Missing(); }
void ChestReactions::HandleEvent(const OpenChestEvent& event) { Missing(); }
void ChestReactions::HandleEvent(const OpenFreeChestEvent& event) { Missing(); }
void ChestReactions::HandleEvent(const OpenTimerChestEvent& event) { Missing(); }
void ChestReactions::HandleEvent(const OpenStarChestEvent& event) { Missing(); }
void ChestReactions::HandleEvent(const OpenGrandChestEvent& event) { Missing(); }
void ChestReactions::HandleEvent(const OpenShopChestEvent& event) { Missing(); }
void ChestReactions::HandleEvent(const OpenRewardChestEvent& event) { Missing(); }
void ChestReactions::HandleEvent(const UnlockChestEvent& event) { Missing(); }
void ChestReactions::HandleEvent(const UnlockTimerChestEvent& event) { Missing(); }
void ChestReactions::HandleEvent(const UnlockFreeChestEvent& event) { Missing(); }

}
