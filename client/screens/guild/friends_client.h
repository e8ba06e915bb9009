#pragma once

#include "client/screens/client_base.h"

namespace Qor::Client {

// The guild page.
class FriendsClient : public ClientBase {
public:
    explicit FriendsClient(MetaClient& meta);
    ~FriendsClient() override;
    static void RegisterTypes(Platform::Types& types);

    void ShowPage();                                                        // its tab opens
    // feed, members and friends are filled anew at the next update
    void RefreshLists();
    void RefreshFriendsMenu(bool feed);                                     // counts; true: the lists, too
    // filters and sends; nothing when no text is left
    void PostGuildChatMessage(const std::string& message, bool refreshLists);
private:
    struct Parts;
    const std::unique_ptr<Parts> parts;
};

}
