#pragma once

#include <chrono>

namespace Qor::Client {

// For work that fills several frames: "if (budget.IsSpent()) co_yield Nothing;" lets each frame do as much as it has time for.
class FrameBudget {
public:
    bool IsSpent() {
        auto now = std::chrono::steady_clock::now();
        if (begin == std::chrono::steady_clock::time_point()) begin = now;
        if (now - begin < Most) return false;
        begin = {};
        return true;
    }
private:
    static constexpr auto Most = std::chrono::milliseconds(8);
    std::chrono::steady_clock::time_point begin;
};

}
