#pragma once

#include "client/ui/lists/u_scroll_list.h"

namespace Qor::Client {

// A row of a feed, sorted or found by player.
class FeedElement : public Platform::Component {
public:
    std::string Id, PlayerId;
    int32_t Priority = 0;
    int64_t TimeStamp = 0;
};

// A short feed: its rows are FeedElements that somebody has put there. Who has begun to read keeps the place.
class FeedList : public UScrollList {
public:
    bool DraggedAfterLastView = false;
    std::vector<Ref<FeedElement>> GetFeedItems() const;
    using UScrollList::ResetPosition;
    void ResetPosition(Vec2 target) override;
    void SortInternal() override;                                           // by priority and time; talk gets a header for each speaker
    void OnEnable() override;
    void OnBeginDrag(PointerEvent& event) override;
};

}
