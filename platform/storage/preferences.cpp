#include "platform/storage/preferences.h"

#include "core/log.h"
#include "platform/storage/files.h"

namespace Qor::Platform {

namespace {

// One entry a line: "text" or "number", its key and its value, with tabs between them. Damage to the file costs only the
// lines that it touches.
constexpr std::string_view Plain = "\\\t\n", Escapes = "\\tn";

std::string Escaped(std::string_view text) {
    std::string escaped;
    for (char c : text) {
        auto place = Plain.find(c);
        if (place != Plain.npos) escaped += '\\';
        escaped += place == Plain.npos ? c : Escapes[place];
    }
    return escaped;
}

std::string Unescaped(std::string_view text) {
    std::string plain;
    for (size_t i = 0; i < text.size(); i++) {
        auto place = text[i] == '\\' && i + 1 < text.size() ? Escapes.find(text[i + 1]) : Escapes.npos;
        plain += place == Escapes.npos ? text[i] : Plain[place];
        if (place != Escapes.npos) i++;
    }
    return plain;
}

}

Preferences::Preferences(std::filesystem::path path) : file(std::move(path)) {
    auto text = ReadFile(file).value_or("");
    for (size_t start = 0; start < text.size();) {
        auto end = std::min(text.find('\n', start), text.size());
        if (!ReadEntry(std::string_view(text).substr(start, end - start))) ClientLog.Error("A line of the preferences is damaged.");
        start = end + 1;
    }
}

bool Preferences::ReadEntry(std::string_view line) {
    auto afterKind = line.find('\t'), afterKey = line.find('\t', afterKind + 1);
    if (afterKind == line.npos || afterKey == line.npos) return false;
    auto kind = line.substr(0, afterKind), value = line.substr(afterKey + 1);
    auto number = TryParseNumber<int32_t>(value);
    if (kind != "text" && (kind != "number" || !number)) return false;
    auto& entry = entries[Unescaped(line.substr(afterKind + 1, afterKey - afterKind - 1))];
    if (kind == "text") entry = Unescaped(value);
    else entry = *number;
    return true;
}

void Preferences::Save() {
    if (!changed) return;
    std::string text;
    for (auto& [key, entry] : entries) {
        auto* value = std::get_if<std::string>(&entry);
        text += (value ? "text\t" : "number\t") + Escaped(key) + '\t';
        text += value ? Escaped(*value) : std::to_string(std::get<int32_t>(entry));
        text += '\n';
    }
    try {
        ReplaceFile(file, text);
        changed = false;
    } catch (const std::exception& error) {
        ClientLog.Error("Preferences could not be saved: {0}", error.what());
    }
}

}
