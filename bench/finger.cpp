// Somebody who touches whatever there is, through months of the clock: finger [steps [first seed [seeds]]].
// Ends at the first failure, screen without a way on, or line in the log that nobody expects, and tells the last touches before it.
#include "tests/support/random_finger.h"

#include <iostream>

int main(int count, char** arguments) {
    auto argument = [&](int index, int usual) { return count > index ? std::atoi(arguments[index]) : usual; };
    int steps = argument(1, 1000), first = argument(2, 1), seeds = argument(3, 8);
    std::set<std::string> seen;
    for (int seed = first; seed < first + seeds; seed++) {
        RandomFinger finger{uint32_t(seed)};
        auto failure = finger.Play(steps);
        if (!failure) failure = finger.GoOn();
        if (failure) {
            std::cerr << "Seed " << seed << ": " << failure->What << failure->History << "\n";
            return 1;
        }
        seen.merge(finger.Seen);
        std::cout << "Seed " << seed << ": " << steps << " touches in " << finger.Days() << " days, the program was started " << finger.Starts
                  << " times" << std::endl;
    }
    for (auto& place : seen) std::cout << place << " ";
    std::cout << "\n";
}
