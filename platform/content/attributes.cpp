/*
 * Turns the text of element attributes into changes to a PlannedPart. One table pairs an attribute
 * name with its reader and the kinds of elements it is for; the small functions above it parse a
 * value and throw when it does not fit. Plain values are stored in the part at once, while those
 * for a Panel or Container are parsed now and kept as functions that set them later. A bad value
 * thus fails while the part is being planned, not when the kept function runs.
 */
#include "platform/content/attributes.h"

#include <algorithm>

namespace Qor::Platform {

using Part = PlannedPart;
using Chars = std::string_view;

// `counts` lists the allowed amounts of numbers, so a caller may index up to the amount that it
// asked for without another check.
static std::vector<float> ReadNumbers(std::string_view text, std::initializer_list<size_t> counts) {
    std::vector<float> numbers;
    ReadText(text, numbers);
    if (!std::ranges::count(counts, numbers.size())) throw std::invalid_argument(Format("'{0}' has too many or too few numbers.", text));
    return numbers;
}

float ReadNumber(std::string_view text) { return ReadNumbers(text, {1})[0]; }

// Left top right bottom, or sides and top-and-bottom, or all alike.
static Edges ReadEdges(std::string_view text) {
    // "4 8" gives 4 at the left and right and 8 at the top and bottom. With a single number front
    // and back are the same, so it goes to all four sides.
    auto n = ReadNumbers(text, {1, 2, 4});
    if (n.size() == 4) return {n[0], n[1], n[2], n[3]};
    return {n.front(), n.back(), n.front(), n.back()};
}

// "auto" is the default Length. "50%" loses its sign and becomes Length::Percent(50), so the
// percentage is passed on as written and not as 0.5.
static Length ReadLength(std::string_view text) {
    if (text == "auto") return {};
    if (text.ends_with('%')) return Length::Percent(ReadNumber(text.substr(0, text.size() - 1)));
    return ReadNumber(text);
}

static Dock ReadDock(std::string_view text) {
    Dock dock = Dock::None;
    for (auto& word : Words(text)) {
        // Sides are written small in content, while the members of Dock begin with a capital; the
        // two lie 32 apart in ASCII. "top left" becomes Top | Left, and "Top" is refused.
        if (word[0] < 'a' || word[0] > 'z') throw std::invalid_argument(Format("'{0}' is no side.", word));
        word[0] = char(word[0] - 32);
        dock |= ParseMember<Dock>(word);
    }
    return dock;
}

// Texts stand at the left and in the middle unless told otherwise.
static Dock ReadTextAlign(std::string_view text) {
    Dock align = ReadDock(text);
    // Each direction is filled in by itself: "top" becomes Top | Left, and "right" becomes Right |
    // Middle.
    if (!HasAny(align, Dock::Left | Dock::Center | Dock::Right)) align |= Dock::Left;
    if (!HasAny(align, Dock::Top | Dock::Middle | Dock::Bottom)) align |= Dock::Middle;
    return align;
}

static float ReadScale(std::string_view text) {
    float scale = ReadNumber(text);
    // Written as a negation so that NaN, for which the comparison is false, is refused too.
    if (!(scale > 0)) throw std::invalid_argument("it must be above 0");
    return scale;
}

static float ReadFill(std::string_view text) {
    float fill = ReadNumber(text);
    if (!(fill >= 0 && fill <= 1)) throw std::invalid_argument("it must lie between 0 and 1");
    return fill;
}

static std::function<void(Panel&)> ReadBack(std::string_view text) {
    auto colors = Read<std::vector<Color>>(text);
    // A single colour is both front and back, which gives the panel the same top and bottom.
    if (colors.empty() || colors.size() > 2) throw std::invalid_argument(Format("'{0}' is not one or two colours.", text));
    return [top = colors.front(), bottom = colors.back()](Panel& panel) { panel.Top = top, panel.Bottom = bottom; };
}

static std::function<void(Panel&)> ReadBorder(std::string_view text) {
    auto words = Words(text);
    if (words.empty() || words.size() > 2) throw std::invalid_argument(Format("'{0}' is not a colour and a width.", text));
    // Without a width the panel keeps the one that it has when the function runs.
    auto width = words.size() == 2 ? std::optional(ReadNumber(words[1])) : std::nullopt;
    return [color = Color::Parse(words[0]), width](Panel& panel) { panel.Border = color, panel.BorderWidth = width.value_or(panel.BorderWidth); };
}

// The member is a template argument, so one function serves Radius, Shadow and Lip.
template<auto Member>
static std::function<void(Panel&)> ReadPanel(std::string_view text) {
    return [value = ReadNumber(text)](Panel& panel) { panel.*Member = value; };
}

// Wraps a setter of Container with its finished argument; the template argument names the setter,
// and T follows from the value.
template<auto Set, class T>
static std::function<void(Container&)> OnContainer(T value) {
    return [value](Container& container) { (container.*Set)(value); };
}

const std::vector<Attribute>& Attributes() {
    static const std::vector<std::string_view> containers{"row", "col", "grid"};
    // "align" stands here twice, for containers and for texts, so a name alone does not settle the
    // entry: a search must ask IsOn as well. The lambdas capture nothing, as Read is a plain
    // function pointer.
    static const std::vector<Attribute> attributes{
        {"active",  [](Part& part, Chars text) { part.Active = Read<bool>(text); }, {}},
        {"layer",   [](Part& part, Chars text) { part.Layer = ParseMember<Layer>(text); }, {}},
        {"alpha",   [](Part& part, Chars text) { part.Alpha = ReadNumber(text); }, {}},
        {"mask",    [](Part& part, Chars text) { part.Masks = Read<bool>(text); }, {}},
        {"fade",    [](Part& part, Chars text) { part.Fade = ReadNumber(text); }, {}},
        {"gray",    [](Part& part, Chars text) { part.Gray = Read<bool>(text); }, {}},
        {"scale",   [](Part& part, Chars text) { part.Place.Scale = ReadScale(text); }, {}},
        {"w",       [](Part& part, Chars text) { part.Place.W = ReadLength(text); }, {}},
        {"h",       [](Part& part, Chars text) { part.Place.H = ReadLength(text); }, {}},
        {"grow",    [](Part& part, Chars text) { part.Place.Grow = ReadNumber(text); }, {}},
        {"dock",    [](Part& part, Chars text) { part.Place.Dock = ReadDock(text); }, {}},
        {"inset",   [](Part& part, Chars text) { part.Place.Inset = ReadEdges(text); }, {}},
        {"back",    [](Part& part, Chars text) { part.Panel.push_back(ReadBack(text)); }, {}},
        {"border",  [](Part& part, Chars text) { part.Panel.push_back(ReadBorder(text)); }, {}},
        {"radius",  [](Part& part, Chars text) { part.Panel.push_back(ReadPanel<&Panel::Radius>(text)); }, {}},
        {"shadow",  [](Part& part, Chars text) { part.Panel.push_back(ReadPanel<&Panel::Shadow>(text)); }, {}},
        {"lip",     [](Part& part, Chars text) { part.Panel.push_back(ReadPanel<&Panel::Lip>(text)); }, {}},
        {"pad",     [](Part& part, Chars text) { part.Container.push_back(OnContainer<&Container::SetPadding>(ReadEdges(text))); }, containers},
        {"gap",     [](Part& part, Chars text) { part.Container.push_back(OnContainer<&Container::SetSpacing>(Read<Vec2>(text))); }, containers},
        {"align",   [](Part& part, Chars text) { part.Container.push_back(OnContainer<&Container::SetAlign>(ReadDock(text))); }, containers},
        {"cols",    [](Part& part, Chars text) { part.Container.push_back(OnContainer<&Container::SetColumns>(Read<int32_t>(text))); }, {"grid"}},
        {"wrap",    [](Part& part, Chars text) { part.Container.push_back(OnContainer<&Container::SetWraps>(Read<bool>(text))); },
         {"row"}},
        {"align",   [](Part& part, Chars text) { part.Style.Align = ReadTextAlign(text); }, {"text"}},
        {"text",    [](Part& part, Chars text) { part.Text = text; }, {"text"}},
        {"lines",   [](Part& part, Chars text) { part.Style.Lines = Read<int32_t>(text); }, {"text"}},
        {"font",    [](Part& part, Chars text) { part.Style.Font = Read<Font>(text); }, {"text"}},
        {"outline", [](Part& part, Chars text) { part.Outline = Read<bool>(text); }, {"text"}},
        {"color",   [](Part& part, Chars text) { part.Color = Color::Parse(text); }, {"text", "image"}},
        {"sprite",  [](Part& part, Chars text) { part.Sprite = text; }, {"image"}},
        {"fill",    [](Part& part, Chars text) { part.Fill = ReadFill(text); }, {"image"}},
        {"shine",   [](Part& part, Chars text) { part.Shine = Read<bool>(text); }, {"image"}},
    };
    return attributes;
}

bool Attribute::IsOn(std::string_view kind) const { return On.empty() || std::ranges::count(On, kind); }

}
