#include "client/screens/guild/guild_feed_list.h"

#include "client/missing.h"

namespace Qor::Client {

void GuildFeedList::Init() { Missing(); }
void GuildFeedList::ResetPosition() { Missing(); }
bool GuildFeedList::Populate() { return Missing(); }

}
