/*
 * Keeps entries in memory and stores them as a file of lines, to which changes are added until it
 * is written anew. Loading replays the lines in order, so the last whole one for a key holds. The
 * keys in changed say what still has to reach the file, and appended says roughly how much of it
 * is out of date; together they decide between adding and rewriting.
 */
#include "platform/storage/preferences.h"

#include "core/log.h"
#include "platform/storage/files.h"

namespace Qor::Platform {

namespace {

// One entry a line: "text" or "number", its key and its value, with tabs between them. Later lines replace earlier ones, and "gone"
// removes the entry. Damage to the file costs only the lines that it touches.
constexpr std::string_view Plain = "\\\t\n", Escapes = "\\tn";
constexpr size_t MostAppended = 8 << 20;                                       // then the file is written anew

// A tab in a value becomes a backslash and a t, so that it is not taken for a separator.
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
        // A backslash at the end, or before an unknown letter, stays as it is.
        auto place = text[i] == '\\' && i + 1 < text.size() ? Escapes.find(text[i + 1]) : Escapes.npos;
        plain += place == Escapes.npos ? text[i] : Plain[place];
        if (place != Escapes.npos) i++;
    }
    return plain;
}

std::string Line(std::string_view kind, const std::string& key, std::string_view value) {
    return Format("{0}\t{1}\t{2}\n", kind, Escaped(key), Escaped(value));
}

}

Preferences::Preferences(std::filesystem::path path) : file(std::move(path)) {
    auto text = ReadFile(file).value_or("");
    // False for a missing or empty file too, so the first SaveChanges writes it anew instead of
    // adding to it.
    isWhole = text.ends_with('\n');
    for (size_t start = 0; start < text.size();) {
        auto end = std::min(text.find('\n', start), text.size());
        if (!ReadEntry(std::string_view(text).substr(start, end - start))) ClientLog.Error("A line of the preferences is damaged.");
        start = end + 1;
    }
    if (appended > 0) Save();                                                 // the last run did not come to its end
}

bool Preferences::ReadEntry(std::string_view line) {
    auto afterKind = line.find('\t'), afterKey = line.find('\t', afterKind + 1);
    if (afterKind == line.npos || afterKey == line.npos) return false;
    auto kind = line.substr(0, afterKind), value = line.substr(afterKey + 1);
    auto key = Unescaped(line.substr(afterKind + 1, afterKey - afterKind - 1));
    if (entries.contains(key)) appended += line.size();
    if (kind == "gone") return entries.erase(key), true;
    auto number = TryParseNumber<int32_t>(value);
    if (kind != "text" && (kind != "number" || !number)) return false;
    if (kind == "text") entries[key] = Unescaped(value);
    else entries[key] = *number;
    return true;
}

std::string Preferences::LineOf(const std::string& key) const {
    auto entry = entries.find(key);
    // A key in changed but not in entries was deleted.
    if (entry == entries.end()) return Line("gone", key, "");
    if (auto* text = std::get_if<std::string>(&entry->second)) return Line("text", key, *text);
    return Line("number", key, std::to_string(std::get<int32_t>(entry->second)));
}

void Preferences::Save() {
    if (changed.empty() && appended == 0) return;
    std::string text;
    for (auto& [key, entry] : entries) text += LineOf(key);
    Write([&] { ReplaceFile(file, text); });
    // Kept after a failure, so that the next Save tries again.
    if (!isFailing) appended = 0;
}

void Preferences::SaveChanges() {
    if (changed.empty() || isFailing) return;
    // Lines added after a broken end would run into it.
    if (!isWhole || appended > MostAppended) return Save();
    std::string text;
    for (auto& key : changed) text += LineOf(key);
    Write([&] { AddToFile(file, text); });
    // No longer 0, so the Save at the end writes the file anew though changed is empty.
    appended += text.size();
}

void Preferences::Write(const std::function<void()>& write) {
    try {
        write();
        isWhole = true;
        isFailing = false;
        changed.clear();
    } catch (const std::exception& error) {
        // A failed write may have left half a line. The keys stay in changed for the next Save.
        isWhole = false;
        isFailing = true;
        ClientLog.Error("Preferences could not be saved: {0}", error.what());
    }
}

}
