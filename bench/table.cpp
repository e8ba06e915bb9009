// Compares the table with the rules in many battles of all kinds: table [battles] [first seed]. Prints what it showed otherwise.
#include "tests/support/watched_battle.h"

#include <iostream>

int main(int count, char** arguments) {
    int battles = count > 1 ? std::atoi(arguments[1]) : 1000, wrong = 0, looks = 0;
    uint32_t first = count > 2 ? uint32_t(std::atoi(arguments[2])) : 0;
    for (uint32_t seed = first; seed < first + uint32_t(battles); seed++) {
        auto& kind = BattleKinds::All[seed / 2 % std::size(BattleKinds::All)];         // each as it is, then wild
        WatchedBattle battle(seed, kind);
        looks += battle.Looks;
        wrong += !battle.Wrong.empty();
        for (auto& line : battle.Wrong) std::cout << kind.Name << ", seed " << seed << ": " << line << "\n";
    }
    std::cout << looks << " looks in " << battles << " battles, " << wrong << " with something wrong\n";
    return wrong > 0;
}
