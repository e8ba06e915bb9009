#pragma once

#include "platform/draw/font.h"
#include "platform/ui/graphic.h"
#include "platform/ui/layout.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Qor::Platform {

struct TextStyle {
    Platform::Font Font;
    Dock Align = Dock::Left | Dock::Middle;                                 // what names no side of an axis keeps these
    int32_t Lines = 0;                                                      // at most; one never wraps, 0 is no limit
    float LineSpacing = LineHeight;                                         // in font sizes
    bool operator==(const TextStyle&) const = default;
};

// A text broken into lines: what the renderer writes.
struct TextRun {
    std::string Text;
    std::optional<Platform::Color> Color;                                   // else that of the whole text
    float Left, Top, Width;                                                 // from the rectangle's upper left corner
};
struct TextBlock {
    std::vector<TextRun> Runs;
    Platform::Font Font;                                                    // smaller than asked for when there was no room
    float LineHeight = 0;
    int32_t Lines = 0;
};

// Colour tags in a text: <color=#ff8000>, <color=yellow>, </color>. Other tags are shown as they stand.
std::string WithoutTags(std::string_view text);                             // as it reads

// A text with the widths of its words.
class WrittenText {
public:
    WrittenText(std::string_view text, const TextStyle& style);
    float Width() const { return width; }                                   // without wrapping
    float WidestWord() const { return widestWord; }
    float Height(float room) const;                                         // wrapped to that width
    TextBlock Fit(Vec2 room) const;                                         // shrinks to 70 % at most, then cuts
private:
    struct Part {
        std::string Text;
        std::optional<Platform::Color> Color;
        float Width = 0;
    };
    struct Word {
        std::vector<Part> Parts;                                            // of different colours
        float Width = 0;
        float Blank = 0;                                                    // in front of it
        int32_t NewLines = 0;                                               // in front of it
    };
    struct Line {
        std::vector<Part> Parts;
        float Width = 0;
        void Add(const Part& part);
    };
    void Read(std::string_view text);
    std::vector<Line> Wrap(float room) const;
    std::vector<Word> Chop(const Word& word, float room) const;
    void Cut(Line& line, float room) const;
    bool FitsAt(float scale, const std::vector<Line>& lines, Vec2 room) const;
    TextStyle style;
    std::vector<Word> words;
    float blankWidth = 0, width = 0, widestWord = 0;
};

class Text : public Graphic, public ILayout {
public:
    const std::string& GetText() const { return text; }
    void SetText(std::string value);
    template<std::integral T>
    void SetText(T number) { SetText(Format("{0}", number)); }
    const TextStyle& Style() const { return style; }
    void SetStyle(const TextStyle& value);
    bool Outline = false;
    const TextBlock& Block() const;                                         // for its present rectangle
    void Repaint() override { block.reset(); }

    Extent Measure(int axis) override;
    bool HeightFollowsWidth() const override { return style.Lines != 1; }
private:
    void Changed();
    const WrittenText& Written() const;
    std::string text;
    TextStyle style;
    mutable std::unique_ptr<WrittenText> written;
    mutable std::optional<TextBlock> block;
    mutable Vec2 blockSize;
};

}
