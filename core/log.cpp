#include "core/log.h"

#include <iostream>

namespace Qor {

void WriteLog(LogLevel level, std::string_view area, std::string_view text) {
    if (LogSink) return LogSink(level, area, text);
    static constexpr std::string_view names[] = {"", "warning: ", "error: "};
    std::cerr << area << ": " << names[size_t(level)] << text << '\n';
}

}
