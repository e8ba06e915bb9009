/*
 * Puts its own sink in place of the log's, collects the texts and restores the former sink at its
 * end, so nested ones must end in reverse order.
 */
#pragma once

#include "core/log.h"

#include <string>
#include <utility>
#include <vector>

// What is logged while it exists, instead of on standard error.
struct LogLines : std::vector<std::string> {
    LogLines() { Qor::LogSink = [this](Qor::LogLevel, std::string_view, std::string_view text) { emplace_back(text); }; }
    ~LogLines() { Qor::LogSink = std::move(before); }
    LogLines(const LogLines&) = delete;
    LogLines& operator=(const LogLines&) = delete;
    std::vector<std::string> Take() { return std::exchange(static_cast<std::vector<std::string>&>(*this), {}); }
private:
    // Initialized before the constructor's body, which replaces the sink.
    std::function<void(Qor::LogLevel, std::string_view, std::string_view)> before = std::move(Qor::LogSink);
};
