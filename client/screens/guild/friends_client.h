#pragma once

#include "client/screens/client_base.h"

#include <string>

namespace Qor::Client {

// The guild page: the feed with its chat, friends, and how the guilds stand.
class FriendsClient : public ClientBase {
public:
    explicit FriendsClient(MetaClient& client);
    ~FriendsClient() override;
    static void RegisterTypes(Platform::Types& types);

    void ShowPage();                                                        // its tab opens
    // feed, members and friends are filled anew at the next update
    void RefreshLists();
    void RefreshFeedMenu(bool refreshFeed);                                 // the guild's header; true: the feed begins anew, too
    void RefreshFriendsMenu(bool feed);                                     // counts; true: the lists, too
    void RefreshGuildLeaderboard();
    // filters and sends; nothing when no text is left
    void PostGuildChatMessage(const std::string& message, bool refreshLists);
    GuildFeedList& Feed() const;
    void RefreshTimers() override;
    void RefreshPlayer() override;
private:
    struct Parts;
    void Open(const std::string& tab);
    void BeginFeed();
    void RefreshChatPanel();
    void RefreshCreation();                                                 // whether a guild may be founded
    void SendChat();
    void Invite();
    int32_t CountInviters() const;                                          // who ask to be a friend
    int32_t CountGifts() const;

    const std::unique_ptr<Parts> parts;
    std::string openTab;
    bool isFeedNew = true;                                                  // it begins anew when it is next seen
};

}
