#pragma once

#include "client/fwd.h"
#include "client/ui/lists/dynamic_scroll_list.h"
#include "client/ui/lists/template_rows.h"
#include "engine/foundation/ids.h"

namespace Qor::Client {

// Heroes to borrow: of friends and strangers, or of the guild. A touch takes one along or gives it back.
class ReinforcementList : public DynamicScrollList {
public:
    ReinforcementList();
    ~ReinforcementList() override;
    static void RegisterTypes(Platform::Types& types);
    void Init(bool fromGuild);
    bool Populate() override;
private:
    struct Row;
    void Show(Row& row, const Engine::FriendId& id);
    void ShowSkills(Row& row, const Engine::Friend& lender);
    void Choose(const Engine::FriendId& id);
    bool IsAvailable(const Engine::FriendId& id) const;

    ClientHandler* hub = nullptr;                                           // from the first Init on
    bool isGuild = false;
    const std::unique_ptr<TemplateRows<Engine::FriendId, Row>> lenders;
};

}
