#pragma once

#include "core/format.h"

#include <exception>
#include <functional>
#include <string_view>

namespace Qor {

enum class LogLevel { Debug, Warning, Error };

// Where log lines go: standard error, unless a test or a crash reporter takes them.
inline std::function<void(LogLevel level, std::string_view area, std::string_view text)> LogSink;
void WriteLog(LogLevel level, std::string_view area, std::string_view text);

// One area of the program. Debug and Warning appear only while the area's switch is on, Error always does; so do the warnings
// of an area that always warns.
// Tokens, device ids and receipts are never logged.
class Logger {
public:
    constexpr explicit Logger(const char* area, bool alwaysWarns = false) : area(area), alwaysWarns(alwaysWarns) {}
    bool Enabled = false;

    template<class... Values>
    void Debug(std::string_view format, const Values&... values) const {
        if (Enabled) WriteLog(LogLevel::Debug, area, Format(format, values...));
    }
    template<class... Values>
    void Warning(std::string_view format, const Values&... values) const {
        if (Enabled || alwaysWarns) WriteLog(LogLevel::Warning, area, Format(format, values...));
    }
    template<class... Values>
    void Error(std::string_view format, const Values&... values) const {
        WriteLog(LogLevel::Error, area, Format(format, values...));
    }
    void Exception(const std::exception& error) const { WriteLog(LogLevel::Error, area, error.what()); }
private:
    const char* area;
    bool alwaysWarns;
};

inline Logger EngineLog("Engine"), BattleLog("Battle"), ShopLog("Shop"), AnalyticsLog("Analytics", true), AssetLog("Asset", true),
    NetworkLog("Network"), ClientLog("Client", true);

}
