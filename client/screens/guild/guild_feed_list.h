#pragma once

#include "client/ui/lists/dynamic_scroll_list.h"

namespace Qor::Client {

// A row of the feed, sorted or found by player.
class FeedElement : public Platform::Component {
public:
    std::string Id, PlayerId;
    int32_t Priority = 0;
    int64_t TimeStamp = 0;
};

class GuildFeedList : public DynamicScrollList {
public:
    bool ChatOnly = false;
    void Init();
    void ResetPosition();                                                   // back to its start
    bool Populate() override;
};

}
