#pragma once

#include "client/fwd.h"
#include "client/ui/lists/dynamic_scroll_list.h"
#include "client/ui/lists/template_rows.h"
#include "protocol/fwd.h"

namespace Qor::Client {

// The members of the guild whose page is open, the best first. Leaders rule the others of their own. It stands on a <longlist>.
class PlayerList : public DynamicScrollList {
public:
    PlayerList();
    ~PlayerList() override;
    static void RegisterTypes(Platform::Types& types);

    void Init(bool mayOpenPlayers);                                         // a touch leads to who it is
    bool Populate() override;
private:
    using Member = std::shared_ptr<Pb::Game::GuildMember>;
    struct Row;
    void Show(const Member& member, Row& row, int32_t index);
    void ShowCommands(Row& row, const std::string& player, const std::string& name, bool isRuled);

    ClientHandler& Hub() const;
    const std::unique_ptr<TemplateRows<Member, Row>> rows;
    bool allowPlayerInfo = false;
};

}
