/*
 * Turns a text with colour tags into coloured runs placed in a rectangle. Reading splits it once
 * into words, made of parts of one colour and measured at full size. Wrapping sets these words
 * into lines for a given room, and fitting tries smaller scales before it cuts what is left over
 * with dots. The component builds the words only when they are asked for and drops them when text
 * or style changes; its block is fitted again when the size of its object differs from the last.
 */
#include "platform/ui/text.h"

#include "core/plain_text.h"
#include "platform/draw/right_to_left.h"
#include "platform/scene/world.h"

#include <cmath>

namespace Qor::Platform {

static constexpr float leastScale = 0.7f, scaleStep = 0.05f;
static constexpr float tolerance = 0.01f;                                   // a text fits into the room that it was measured for

// --- tags -------------------------------------------------------------------------------------------------------------

static std::optional<Color> ColorNamed(std::string_view name) {
    static const std::pair<std::string_view, std::string_view> names[] = {
        {"aqua", "#0ff"},      {"black", "#000"},    {"blue", "#00f"},      {"brown", "#a52a2a"},   {"cyan", "#0ff"},
        {"darkblue", "#00a"},  {"fuchsia", "#f0f"},  {"gray", "#808080"},   {"green", "#008000"},   {"grey", "#808080"},
        {"lightblue", "#add8e6"}, {"lime", "#0f0"},  {"magenta", "#f0f"},   {"maroon", "#800000"},  {"navy", "#000080"},
        {"olive", "#808000"},  {"orange", "#ffa500"}, {"purple", "#800080"}, {"red", "#f00"},       {"silver", "#c0c0c0"},
        {"teal", "#008080"},   {"white", "#fff"},    {"yellow", "#ff0"},
    };
    // An unknown name stays as it is, so hex values pass straight to the parser.
    for (auto [known, value] : names)
        if (known == name) name = value;
    try {
        return Color::Parse(name);
    } catch (const std::invalid_argument&) { return {}; }
}

struct Tag {
    size_t Length = 0;                                                      // 0: none stands here
    std::optional<Platform::Color> Color;                                   // none: ends the last one
};

static Tag ReadTag(std::string_view text) {
    static constexpr std::string_view start = "<color=", end = "</color>";
    if (text.starts_with(end)) return {end.size(), {}};
    auto close = text.find('>');
    // What is not a complete tag with a readable colour gets length 0 and stays in the text as
    // ordinary characters.
    if (!text.starts_with(start) || close == text.npos) return {};
    auto name = text.substr(start.size(), close - start.size());
    if (name.size() > 1 && name.front() == '"' && name.back() == '"') name = name.substr(1, name.size() - 2);
    auto color = ColorNamed(name);
    return color ? Tag{close + 1, color} : Tag();
}

std::string WithoutTags(std::string_view text) {
    std::string plain;
    while (!text.empty()) {
        size_t skipped = text.starts_with(WordJoiner) ? WordJoiner.size() : ReadTag(text).Length;
        // Byte by byte, which keeps longer UTF-8 characters whole, as no byte inside them equals
        // the start of a tag.
        if (!skipped) plain += text.front(), skipped = 1;
        text.remove_prefix(skipped);
    }
    return plain;
}

// --- words ------------------------------------------------------------------------------------------------------------

WrittenText::WrittenText(std::string_view text, const TextStyle& style) : style(style), blankWidth(TextWidth(" ", style.Font)) {
    Read(JoinLetters(text));
    // Without a limit lines end only at line breaks, so this is the natural width.
    for (auto& line : Wrap(INFINITY)) width = std::max(width, line.Width);
    for (auto& word : words) widestWord = std::max(widestWord, word.Width);
}

// Lines may break after each of these. Arabic presentation forms, from 0xFB50 up, stay outside, as
// their words must not be torn apart.
static bool IsIdeograph(char32_t character) { return character >= 0x2E80 && character < 0xFB00; }

void WrittenText::Read(std::string_view text) {
    std::vector<Color> colors;
    std::string part;
    Word word;
    auto endPart = [&] {
        if (part.empty()) return;
        float partWidth = TextWidth(part, style.Font);
        word.Parts.push_back({std::exchange(part, {}), colors.empty() ? std::optional<Color>() : colors.back(), partWidth});
        word.Width += partWidth;
    };
    auto endWord = [&] {
        endPart();
        // With no parts yet, the word stays open and goes on gathering the blanks and line breaks
        // that come before its letters.
        if (!word.Parts.empty()) words.push_back(std::exchange(word, {}));
    };
    while (!text.empty()) {
        if (text.starts_with(WordJoiner)) {
            text.remove_prefix(WordJoiner.size());
        } else if (auto tag = ReadTag(text); tag.Length) {
            // The letters so far are closed before the colour changes; the word itself goes on, so
            // a tag inside it allows no line break.
            endPart();
            if (tag.Color) colors.push_back(*tag.Color);
            else if (!colors.empty()) colors.pop_back();
            text.remove_prefix(tag.Length);
        } else {
            auto rest = text;
            char32_t character = TakeCharacter(rest);
            auto bytes = text.substr(0, text.size() - rest.size());
            text = rest;
            if (character == '\n' && style.Lines == 1) character = ' ';     // has no other line to go to
            if (character == ' ' || character == '\n') endWord();
            // Blanks before a line break are forgotten; two before a letter give that word a Blank
            // of twice the blank's width.
            if (character == ' ') word.Blank += blankWidth;
            else if (character == '\n') word.NewLines++, word.Blank = 0;
            else if (character != '\r') part += bytes;
            if (IsIdeograph(character)) endWord();
        }
    }
    endWord();
    if (word.NewLines) words.push_back(std::move(word));                    // empty lines at the end
}

// --- lines ------------------------------------------------------------------------------------------------------------

void WrittenText::Line::Add(const Part& part) {
    Width += part.Width;
    // Parts of the same colour that meet are merged into one run.
    if (Parts.empty() || Parts.back().Color != part.Color) return Parts.push_back(part);
    Parts.back().Text += part.Text;
    Parts.back().Width += part.Width;
}

std::vector<WrittenText::Line> WrittenText::Wrap(float room) const {
    std::vector<Line> lines(1);
    auto add = [&](const Word& word) {
        lines.resize(lines.size() + size_t(word.NewLines));
        // In a room of 100, a line of 60 with a blank of 5 and a word of 40 makes 105: the word
        // starts a new line and its blank is dropped. The check for Width keeps a word from
        // leaving an empty line above it.
        if (lines.back().Width > 0 && lines.back().Width + word.Blank + word.Width > room + tolerance) lines.emplace_back();
        else if (word.Blank > 0 && !lines.back().Parts.empty())
            lines.back().Add({std::string(size_t(std::lround(word.Blank / blankWidth)), ' '), lines.back().Parts.back().Color, word.Blank});
        for (auto& part : word.Parts) lines.back().Add(part);
    };
    for (auto& word : words) {
        if (word.Width <= room + tolerance) add(word);
        else
            for (auto& piece : Chop(word, room)) add(piece);
    }
    return lines;
}

// A word that is wider than the room, broken between its characters.
std::vector<WrittenText::Word> WrittenText::Chop(const Word& word, float room) const {
    std::vector<Word> pieces(1);
    // Only the first piece carries the blanks and line breaks, so that the others follow without a
    // gap.
    pieces[0].Blank = word.Blank;
    pieces[0].NewLines = word.NewLines;
    for (auto& part : word.Parts)
        for (std::string_view rest = part.Text; !rest.empty();) {
            auto start = rest;
            TakeCharacter(rest);
            std::string character(start.substr(0, start.size() - rest.size()));
            float characterWidth = TextWidth(character, style.Font);
            // At least one character goes into a piece, however narrow the room, so none is left
            // empty.
            if (pieces.back().Width > 0 && pieces.back().Width + characterWidth > room) pieces.emplace_back();
            auto& piece = pieces.back();
            if (piece.Parts.empty() || piece.Parts.back().Color != part.Color) piece.Parts.push_back({{}, part.Color, 0});
            piece.Parts.back().Text += character;
            piece.Parts.back().Width += characterWidth;
            piece.Width += characterWidth;
        }
    return pieces;
}

// Keeps as much of the line's beginning as has room with three dots.
void WrittenText::Cut(Line& line, float room) const {
    static constexpr std::string_view dots = "\u2026";
    float dotsWidth = TextWidth(dots, style.Font);
    while (!line.Parts.empty() && line.Width + dotsWidth > room) {
        auto& last = line.Parts.back();
        line.Width -= last.Width;
        // With a room of 100, dots of 10 and parts of 70 and 40, the last part gets 100 - 10 - 70
        // = 20. A part of which nothing remains is removed and the one before it is cut.
        last.Text.resize(LengthThatFits(last.Text, style.Font, room - dotsWidth - line.Width));
        last.Width = TextWidth(last.Text, style.Font);
        line.Width += last.Width;
        if (!last.Text.empty()) break;
        line.Parts.pop_back();
    }
    line.Add({std::string(dots), line.Parts.empty() ? std::optional<Color>() : line.Parts.back().Color, dotsWidth});
}

float WrittenText::Height(float room) const {
    size_t lines = style.Lines == 1 ? 1 : Wrap(room).size();
    if (style.Lines > 0) lines = std::min(lines, size_t(style.Lines));
    return float(lines) * style.Font.Size * style.LineSpacing;
}

TextBlock WrittenText::Fit(Vec2 room) const {
    float height = style.Font.Size * style.LineSpacing;
    float scale = 1;
    auto lines = Wrap(style.Lines == 1 ? INFINITY : room.X);
    // Ends at the least scale at the latest, whether the text fits there or not; without a line
    // limit it may then run out of the room.
    while (scale > leastScale && !FitsAt(scale, lines, room)) {
        scale = std::max(scale - scaleStep, leastScale);
        // Words keep their full-size widths; the room grows instead: 100 at a scale of 0.8 holds
        // what measures 125.
        if (style.Lines != 1) lines = Wrap(room.X / scale);
    }
    if (style.Lines > 0 && lines.size() > size_t(style.Lines)) {
        lines.resize(size_t(style.Lines));
        Cut(lines.back(), room.X / scale);
    } else if (style.Lines == 1 && lines[0].Width * scale > room.X + tolerance) Cut(lines[0], room.X / scale);

    TextBlock block{{}, style.Font, height * scale, int32_t(lines.size())};
    block.Font.Size *= scale;
    float top = (room.Y - block.LineHeight * float(lines.size())) * AlignmentOf(style.Align, 1, 0.5f);
    for (auto& line : lines) {
        float left = (room.X - line.Width * scale) * AlignmentOf(style.Align, 0);
        for (auto& part : line.Parts) {
            // Turned into drawing order only here, as wrapping and cutting work from the beginning
            // in reading order.
            block.Runs.push_back({InDrawingOrder(part.Text), part.Color, left, top, part.Width * scale});
            left += part.Width * scale;
        }
        top += block.LineHeight;
    }
    return block;
}

bool WrittenText::FitsAt(float scale, const std::vector<Line>& lines, Vec2 room) const {
    float widest = style.Lines == 1 ? width : widestWord;                   // better small than broken
    if (widest * scale > room.X + tolerance) return false;
    // With a line limit only the number of lines decides; the height is not looked at.
    if (style.Lines > 0) return lines.size() <= size_t(style.Lines);
    return float(lines.size()) * style.Font.Size * style.LineSpacing * scale <= room.Y + tolerance;
}

// --- the component ------------------------------------------------------------------------------------------------------

void Text::SetText(std::string value) {
    // Equal text keeps the measured words and causes no new layout.
    if (text == value) return;
    text = std::move(value);
    Changed();
}

void Text::SetStyle(const TextStyle& value) {
    if (style == value) return;
    style = value;
    Changed();
}

void Text::Changed() {
    written = {};
    Repaint();
    if (IsAttached()) World().The<Layout>().Changed(Owner());
}

const WrittenText& Text::Written() const {
    if (!written) written = std::make_unique<WrittenText>(text, style);
    return *written;
}

const TextBlock& Text::Block() const {
    Vec2 size = Owner().Size();
    if (!block || blockSize != size) {
        block = Written().Fit(size);
        blockSize = size;
    }
    return *block;
}

// In a narrow place it can be as small as its widest word at the smallest size.
Extent Text::Measure(int axis) {
    if (text.empty()) return {};
    constexpr float longestWord = 6;                                        // in font sizes: a longer one is broken or cut before others give way
    // At size 20 a widest word of 150 asks for at least 105, one of 300 for 120 instead of 210.
    if (axis == 0) return {std::min(Written().WidestWord() * leastScale, longestWord * style.Font.Size), Written().Width()};
    // Depends on the object's present width, so the width has to be set before the height is
    // measured.
    float height = Written().Height(Owner().Size().X);
    return {height, height};
}

}
