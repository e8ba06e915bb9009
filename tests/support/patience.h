#pragma once

#include <ctime>

// How long a test waits for what should come: far longer than it takes, since only what never comes needs an end. What counts is the
// time that this program has worked, so a busy machine makes nobody impatient.
class Patience {
public:
    bool IsOver() const { return std::clock() - begin > Seconds * CLOCKS_PER_SEC; }
private:
    static constexpr std::clock_t Seconds = 180;
    std::clock_t begin = std::clock();
};
