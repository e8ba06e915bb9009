#pragma once

#include "tests/support/battles_by_chance.h"
#include "tests/support/shown_table.h"

#include <set>

// A champion's battle, whose table is compared with the rules whenever it rests.
struct WatchedBattle : BattlesByChance {
    std::set<std::string> Wrong;                                            // what it showed otherwise, and whatever else went wrong
    int Looks = 0;

    WatchedBattle(uint32_t seed, const BattleKind& kind)
        : BattlesByChance("champion", [seed](auto& player) { player.RunningDungeonId = int32_t(seed); }) {       // other cards for each
        Random.seed(seed + 1);                                              // 0 and 1 are the same to it
        Begin();
        Stage.Run(1);                                                       // the rivals come last
        if (seed % 2) MakeWild();
        if (!EnterAny(kind.Enter)) Wrong.insert("It was never entered: " + State());
        else if (!PlayOn([this] { Look(); })) Wrong.insert("It hangs: " + State());
        for (auto& line : Stage.Log.Take()) Wrong.insert(line);
    }
    void TestBody() override {}
private:
    bool Rests() const { return Hub->BattleClient && !Hub->BattleClient->IsShowing() && CanMove() && !CanOpenChest(); }
    void Look() {
        if (!Rests()) return;
        if (Chance(5)) Game.BattleEngine()->FillSkillEnergy();
        for (int frames = 0; frames < 12; frames++) Stage.Frame(0.1);       // until every bar has arrived
        if (!Rests()) return;
        Looks++;
        Wrong.merge(WrongOn(*Hub->BattleClient));
    }
};
