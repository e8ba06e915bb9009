/*
 * Declares a scroll list that can mix three kinds of rows about people, each kind drawn by its own
 * template and switched on by its own flag.
 */
#pragma once

#include "client/fwd.h"
#include "client/ui/lists/dynamic_scroll_list.h"
#include "client/ui/lists/template_rows.h"
#include "engine/foundation/ids.h"
#include "protocol/fwd.h"

namespace Qor::Client {

// Friends, who would like to become one, and whom the player follows; content says which of them. It stands on a <longlist>.
class FriendList : public DynamicScrollList {
public:
    FriendList();
    ~FriendList() override;
    static void RegisterTypes(Platform::Types& types);

    // Read in Populate, so a change shows only when the list is next filled.
    bool Friends = false, FriendRequests = false, Following = false;
    void Init() { Refresh(); }
    bool Populate() override;
private:
    struct Row;
    struct RequestRow;
    void ShowFriend(const Engine::FriendId& id, Row& row);
    void ShowRequest(const Engine::FriendId& id, RequestRow& row);
    void ShowFollowed(const Engine::PlayerId& id, Row& row);
    void ShowPerson(const Engine::Friend& person, Row& row);
    void LeadToPlayer(Platform::Button& button, const std::string& player, const std::string& sound = "UITap");
    std::string LastOnline(int64_t seconds) const;

    ClientHandler& Hub() const;
    // The callbacks of these templates capture the list, which therefore owns them. Row and
    // RequestRow are incomplete here, which is why constructor and destructor stand in the .cpp.
    const std::unique_ptr<TemplateRows<Engine::FriendId, Row>> friends;
    const std::unique_ptr<TemplateRows<Engine::FriendId, RequestRow>> requests;
    const std::unique_ptr<TemplateRows<Engine::PlayerId, Row>> followed;
};

}
