/*
 * Hands each log line to LogSink if one is set, otherwise writes it to standard error; switches
 * and levels are not checked here.
 */
#include "core/log.h"

#include <chrono>
#include <iostream>

namespace Qor {

static std::string SecondsSinceStart() {
    // Set by the first call, so the first line written shows 0.00.
    static const auto start = std::chrono::steady_clock::now();
    return Format("{0:0.00}", std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
}

void WriteLog(LogLevel level, std::string_view area, std::string_view text) {
    if (LogSink) return LogSink(level, area, text);
    static constexpr std::string_view names[] = {"", "warning: ", "error: "};
    std::cerr << SecondsSinceStart() << ' ' << area << ": " << names[size_t(level)] << text << '\n';
}

}
