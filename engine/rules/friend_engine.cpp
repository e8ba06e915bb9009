/*
 * Creates and destroys the engine, and drops the list of collected honor when its time has run
 * out.
 */
#include "engine/rules/friend_engine.h"

#include "engine/player/friend.h"

namespace Qor::Engine {

FriendEngine::FriendEngine(Engine::Metagame& metagame) : RuleEngine(metagame) {}

FriendEngine::~FriendEngine() = default;

void FriendEngine::ForgetCollectedHonor() {
    if (clock.Time() >= honorCollectedFriendsValidUntil) honorCollectedFriends.clear();
}

}
