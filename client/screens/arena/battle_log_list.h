/*
 * A scroll list of PvP battles, where each row is drawn from one shared history record, one side
 * of the battle at a time.
 */
#pragma once

#include "client/fwd.h"
#include "client/ui/lists/dynamic_scroll_list.h"
#include "client/ui/lists/template_rows.h"
#include "protocol/fwd.h"

namespace Qor::Client {

struct BattleLogRow;

class BattleLogList : public DynamicScrollList {
public:
    BattleLogList();
    // Defined out of line, since BattleLogRow is only forward declared here and destroying the
    // rows needs it whole.
    ~BattleLogList() override;
    static void RegisterTypes(Platform::Types& types);

    bool Attacks = true, Defences = true;                                   // which battles it shows: the player's, and those on his defence
    void Init();
    bool Populate() override;
private:
    using Battle = std::shared_ptr<Pb::Game::PvPHistory>;
    void Show(const Battle& battle, BattleLogRow& row);
    void ShowSide(const Pb::Game::PvPHistoryPlayer& side, BattleLogRow& row, const std::string& name);

    const std::unique_ptr<TemplateRows<Battle, BattleLogRow>> rows;
    ClientHandler* hub = nullptr;
};

}
