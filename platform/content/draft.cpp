/*
 * Reads content XML into drafts: trees of parts with their settings, components and clips. AddFile
 * stores styles and definitions without reading what is inside a definition; Get does that when an
 * id is first asked for, so files may refer to each other in any order, and keeps the result. An
 * element passes through Start, Dress, Fill and DressParts in turn, and Start goes back to Get
 * when the element uses another template. Mistakes are reported with file and line, and reading
 * goes on. Add all files first, as a draft that is ready does not see later ones.
 */
#include "platform/content/draft.h"

#include "core/log.h"

#include <algorithm>

namespace Qor::Platform {

// These tags become the Kind of a draft. They are refused as ids, and offered as suggestions for a
// mistyped element.
static constexpr std::string_view builtIn[] = {"box", "row", "col", "grid", "text", "image"};
static bool IsBuiltIn(std::string_view tag) { return std::ranges::count(builtIn, tag) > 0; }

// --- reports ------------------------------------------------------------------------------------------------------------

void ContentErrors::Add(Line line, std::string_view text) {
    auto report = Format("{0}:{1}: {2}", line.File, line.Number, text);
    // The same line can be read many times, through "each" or through several ids that fit one
    // pattern, but its report is logged and kept once.
    if (!known.insert(report).second) return;
    ClientLog.Error("{0}", report);
    errors.push_back(std::move(report));
}

// How many letters must be added, taken away or changed.
static size_t Distance(std::string_view a, std::string_view b) {
    // One row of the edit distance table is enough: before step i, row[k] is the distance between
    // the first i letters of a and the first k of b. `corner` saves the value diagonally above
    // before it is overwritten.
    std::vector<size_t> row(b.size() + 1);
    for (size_t i = 0; i < row.size(); i++) row[i] = i;
    for (size_t i = 0; i < a.size(); i++) {
        size_t corner = std::exchange(row[0], i + 1);
        for (size_t k = 0; k < b.size(); k++) {
            // Setting bit 32 makes capital and small letters equal.
            size_t changed = corner + ((a[i] | 32) != (b[k] | 32));
            corner = row[k + 1];
            // By now row[k] belongs to the new row and `corner` to the old one, so the three stand
            // for a changed, an added and a removed letter.
            row[k + 1] = std::min({changed, row[k] + 1, corner + 1});
        }
    }
    return row.back();
}

std::string MaybeMeant(std::string_view name, const std::vector<std::string_view>& known) {
    // "colour" has six letters, so this starts at 4 and up to three changes are accepted; "color"
    // is one away. On a tie the earlier name stays.
    size_t least = name.size() / 2 + 1;                                     // further away it is no slip of the pen
    std::string_view nearest;
    for (auto own : known)
        if (size_t distance = Distance(name, own); distance < least) least = distance, nearest = own;
    return nearest.empty() ? "" : Format(" (\"{0}\"?)", nearest);
}

// --- drafts -------------------------------------------------------------------------------------------------------------

void Draft::Set(Setting setting) {
    // A setting of the same name is replaced whole, with its source and line, but keeps its place
    // in the list.
    auto old = std::ranges::find(Settings, setting.Name, &Setting::Name);
    if (old == Settings.end())
        Settings.push_back(std::move(setting));
    else
        *old = std::move(setting);
}

const Setting* Draft::Find(std::string_view name) const {
    auto own = std::ranges::find(Settings, name, &Setting::Name);
    return own == Settings.end() ? nullptr : &*own;
}

// The same rule as for objects: a name with dots is also found by what follows the last one.
static bool IsNamed(const Draft& draft, std::string_view name) {
    // "Title" finds "Shop.Title", whereas a name that has a dot itself must be equal.
    return draft.Name == name || (name.find('.') == name.npos && draft.Name.ends_with("." + std::string(name)));
}

// Goes level by level, so of two parts with the same name the one nearer to this draft is found.
// The draft itself is not compared. `level` grows during the loop, hence the index.
Draft* Draft::Search(std::string_view name) {
    std::vector<Draft*> level{this};
    for (size_t i = 0; i < level.size(); i++)
        for (auto& child : level[i]->Children) {
            if (IsNamed(child, name)) return &child;
            level.push_back(&child);
        }
    return nullptr;
}

Draft* Draft::FindSlot() {
    for (auto& child : Children) {
        if (child.FromTemplate && !child.Slot) continue;                    // its slot is its own affair
        // The inner slot comes first: when a used template is itself marked as the slot, children
        // go into the slot inside it, and into its root only if there is none.
        if (auto* inner = child.FindSlot()) return inner;
        if (child.Slot) return &child;
    }
    return nullptr;
}

// --- files --------------------------------------------------------------------------------------------------------------

void Drafts::AddFile(std::string name, std::string_view xml) {
    auto& file = files.emplace_back();
    file.Name = std::move(name);
    for (size_t i = 0; i < xml.size(); i++)
        if (xml[i] == '\n') file.LineStarts.push_back(ptrdiff_t(i) + 1);
    auto result = file.Document.load_buffer(xml.data(), xml.size());
    auto lineAt = [&](ptrdiff_t offset) {
        return Line{file.Name, int(std::ranges::upper_bound(file.LineStarts, offset) - file.LineStarts.begin()) + 1};
    };
    // pugixml keeps what it had parsed before a syntax error, so reading goes on with that.
    if (!result) errors.Add(lineAt(result.offset), result.description());
    Scope scope{&file, {}, {}};
    auto root = file.Document.child("content");
    if (!root) return errors.Add({file.Name, 1}, "the file has no <content>");
    for (auto element : root.children()) {
        if (element.type() == pugi::node_pcdata)
            errors.Add(LineOf(scope, element), Format("stray text \"{0}\"", TrimBlanks(element.value())));
        if (element.type() != pugi::node_element) continue;
        if (element.name() == std::string_view("style"))
            AddStyle(element, scope);
        else
            ForEach(element, scope, [&](const Scope& inner) { AddDefinition(element, inner); });
    }
}

Line Drafts::LineOf(const Scope& scope, pugi::xml_node element) const {
    auto& starts = scope.File->LineStarts;
    // An element has an empty value, so the search gives npos, and npos + 1 adds 0. For the text
    // "\n  x" it gives 3, and adding 4 moves the offset past the line end, onto the line of the x.
    ptrdiff_t offset = element.offset_debug() +
                       ptrdiff_t(std::string_view(element.value()).find_first_not_of(" \t\r\n") + 1); // texts start with line ends
    return {scope.File->Name, int(std::ranges::upper_bound(starts, offset) - starts.begin()) + 1};
}

void Drafts::AddDefinition(pugi::xml_node element, const Scope& scope) {
    auto id = ValueOf(element.attribute("id"), scope);
    if (id.empty()) return errors.Add(LineOf(scope, element), Format("<{0}> has no id", element.name()));
    auto& table = id.find('*') == id.npos ? definitions : patterns;
    // The first definition of an id stays, and a built-in tag counts as taken. The scope is stored
    // because the element is read later, when the loop of its "each" is long over.
    bool isNew = !IsBuiltIn(id) && table.try_emplace(id, Definition{element, scope, id}).second;
    if (!isNew) errors.Add(LineOf(scope, element), Format("the id \"{0}\" is taken", id));
}

void Drafts::AddStyle(pugi::xml_node element, const Scope& scope) {
    std::string name = element.attribute("name").value();
    auto settings = SettingsOf(element, scope);
    // The name belongs to the style itself; left in, it would become a setting of the elements
    // that the style dresses.
    std::erase_if(settings, [](const Setting& setting) { return setting.Name == "name"; });
    for (auto& setting : settings) setting.Source = Setting::From::Style;
    if (name.empty())
        errors.Add(LineOf(scope, element), "a style has no name");
    else if (!styles.try_emplace(name, std::move(settings)).second)
        errors.Add(LineOf(scope, element), Format("the style \"{0}\" is there already", name));
}

// Exact ids first, then the longest pattern that fits.
Drafts::Found Drafts::FindDefinition(std::string_view id) const {
    if (auto own = definitions.find(id); own != definitions.end()) return {&own->second, {}};
    Found longest{nullptr, {}};
    for (auto& [pattern, definition] : patterns) {
        size_t star = pattern.find('*');
        auto before = std::string_view(pattern).substr(0, star), after = std::string_view(pattern).substr(star + 1);
        if (id.size() <= before.size() + after.size() || !id.starts_with(before) || !id.ends_with(after)) continue;
        if (longest.Definition && longest.Definition->Id.size() >= pattern.size()) continue;
        longest = {&definition, std::string(id.substr(star, id.size() - before.size() - after.size()))};
    }
    return longest;
}

Strings Drafts::Ids() const {
    Strings ids;
    for (auto* table : {&definitions, &patterns})
        for (auto& [id, definition] : *table) ids.push_back(id);
    return ids;
}

const Draft* Drafts::Get(std::string_view id) {
    if (auto own = ready.find(id); own != ready.end()) return &own->second;
    auto [definition, fitted] = FindDefinition(id);
    if (!definition) return nullptr;
    Scope scope = definition->In;
    if (!fitted.empty()) scope.Fitted = fitted;
    // `opened` holds the templates that are being read right now, one within the other. Start
    // looks there to stop a template that contains itself, directly or through others.
    opened.emplace_back(id);
    Draft draft = Read(definition->Element, scope, true);
    opened.pop_back();
    if (!definition->Element.attribute("name")) draft.Name = id.substr(id.rfind('/') + 1); // npos + 1 is 0
    return &ready.emplace(id, std::move(draft)).first->second;
}

// --- elements -----------------------------------------------------------------------------------------------------------

static void Replace(std::string& text, std::string_view sign, const std::optional<std::string>& word) {
    if (!word) return;
    // The search goes on behind the inserted word; otherwise a word that contains the sign would
    // be replaced without end.
    for (size_t at = 0; (at = text.find(sign, at)) != text.npos; at += word->size()) text.replace(at, sign.size(), *word);
}

// A missing attribute gives empty text. Where the scope has no word for a sign, the sign stays in
// the text.
std::string Drafts::ValueOf(pugi::xml_attribute attribute, const Scope& scope) const {
    std::string value = attribute.value();
    Replace(value, "{}", scope.Word);
    Replace(value, "{*}", scope.Fitted);
    return value;
}

template<class Use>
void Drafts::ForEach(pugi::xml_node element, const Scope& scope, Use use) const {
    auto each = element.attribute("each");
    if (!each) return use(scope);
    Scope inner = scope;
    // The list itself is filled in from the outer scope, so loops can nest: with "1" as the outer
    // word, "a{} b{}" gives a1 and b1.
    for (auto& word : Words(ValueOf(each, scope))) {
        inner.Word = word;
        use(inner);
    }
}

// What joins elements is no setting of their objects.
static bool IsForLoader(std::string_view attribute) {
    static constexpr std::string_view names[] = {"each", "id", "from", "slot"};
    return std::ranges::count(names, attribute) > 0;
}

// Signs are replaced here, so whoever takes these settings gets finished text and needs no scope.
// The line kept is that of the element, not of the single attribute.
std::vector<Setting> Drafts::SettingsOf(pugi::xml_node element, const Scope& scope) const {
    std::vector<Setting> settings;
    for (auto attribute : element.attributes())
        if (!IsForLoader(attribute.name()))
            settings.push_back(
                {attribute.name(), ValueOf(attribute, scope), Setting::From::Element, LineOf(scope, element), element.name()});
    return settings;
}

Draft Drafts::Read(pugi::xml_node element, const Scope& scope, bool defines) {
    Draft draft = Start(element, scope);
    // Looked up before Fill, as the children may bring a slot of their own and this must be the
    // one from the template.
    Draft* inherited = defines ? draft.FindSlot() : nullptr;
    Dress(draft, element, scope);
    Fill(draft, element, scope);
    DressParts(draft, element, scope);
    if (inherited) {                                                        // a slot of its own takes the place of its template's
        // With the old mark taken off, FindSlot tells whether the definition brought another slot,
        // even one within the old one. If not, the mark goes back, and users of this template fill
        // the inherited slot.
        inherited->Slot = false;
        if (!draft.FindSlot()) inherited->Slot = true;
    }
    draft.FromTemplate &= !defines;
    if (!defines) draft.Slot = element.attribute("slot").as_bool();
    return draft;
}

Draft Drafts::Start(pugi::xml_node element, const Scope& scope) {
    std::string tag = element.name();
    Draft draft;
    if (IsBuiltIn(tag)) {
        draft.Kind = tag;
        // A style named like a built-in tag dresses every element with that tag. BareElement tells
        // its settings from those of a style that was asked for by name.
        if (auto own = styles.find(tag); own != styles.end()) draft.Settings = own->second;
        for (auto& setting : draft.Settings) setting.Source = Setting::From::BareElement;
    } else {
        bool uses = tag == "use";
        auto id = uses ? ValueOf(element.attribute("from"), scope) : tag;
        bool inside = std::ranges::count(opened, id) > 0;
        // Get is not called for a template that is still being read, as that would recurse without
        // end. After either error the draft has no kind, but the rest of the element is still read
        // into it. `draft` is a copy, so changes do not reach the template.
        if (auto* own = inside ? nullptr : Get(id)) {
            draft = *own;
            draft.FromTemplate = true;
        } else if (inside)
            errors.Add(LineOf(scope, element), Format("the template \"{0}\" is inside itself", id));
        else {
            // An element name cannot contain a slash, so ids with one are suggested only to "use",
            // which takes its id from an attribute.
            std::vector<std::string_view> known;
            for (auto& [other, definition] : definitions)
                if (uses || other.find('/') == other.npos) known.push_back(other);
            if (!uses) known.insert(known.end(), std::begin(builtIn), std::end(builtIn));
            errors.Add(LineOf(scope, element),
                       Format(uses ? "there is no template \"{0}\"{1}" : "there is no element <{0}>{1}", id, MaybeMeant(id, known)));
        }
    }
    if (draft.Name.empty()) draft.Name = tag;
    // Overwrites the line copied from the template: the draft now stands where it is used.
    draft.At = LineOf(scope, element);
    return draft;
}

// On any element but a text, the text is that of the part "Text"; on any but an image, the fill is that of the part "Bar".
static bool IsForPart(std::string_view attribute, const Draft& draft) {
    return (attribute == "text" && draft.Kind != "text") || (attribute == "fill" && draft.Kind != "image");
}

void Drafts::Dress(Draft& draft, pugi::xml_node element, const Scope& scope) {
    bool changes = element.name() == std::string_view("set");
    auto apply = [&](const Setting& setting) {
        if (setting.Name == "size")
            for (auto* side : {"w", "h"}) {
                Setting own = setting;
                own.Name = side;
                draft.Set(std::move(own));
            }
        else if (!IsForPart(setting.Name, draft))
            draft.Set(setting);
    };
    auto settings = SettingsOf(element, scope);
    // Styles go first and the element's own attributes after them, so attributes win wherever
    // "style" is written. Among attributes the later one wins: size="40" w="60" gives w 60 and h
    // 40, but with w in front both are 40.
    for (auto& setting : settings) {
        if (setting.Name != "style") continue;
        for (auto& word : Words(setting.Value)) {
            if (auto style = styles.find(word); style != styles.end())
                std::ranges::for_each(style->second, apply);
            else {
                std::vector<std::string_view> known;
                for (auto& [name, own] : styles) known.push_back(name);
                errors.Add(setting.At, Format("there is no style \"{0}\"{1}", word, MaybeMeant(word, known)));
            }
        }
    }
    for (auto& setting : settings) {
        if (setting.Name == "name") {
            // In a "set" the name tells which part is meant, so a new name has to come from "as".
            if (!changes) draft.Name = setting.Value;
        } else if (changes && setting.Name == "as")
            draft.Name = setting.Value;
        else if (setting.Name != "style")
            apply(setting);
    }
}

void Drafts::Fill(Draft& draft, pugi::xml_node element, const Scope& scope) {
    // Found once, before children are added, so a child marked as slot does not take in the
    // siblings that follow it.
    Draft* slot = draft.FindSlot();
    for (auto child : element.children()) {
        std::string_view tag = child.name();
        if (child.type() == pugi::node_pcdata || child.type() == pugi::node_cdata)
            errors.Add(LineOf(scope, child), Format("stray text \"{0}\"", TrimBlanks(child.value())));
        if (child.type() != pugi::node_element) continue;
        ForEach(child, scope, [&](const Scope& inner) {
            if (tag[0] >= 'A' && tag[0] <= 'Z') return AddComponent(draft, child, inner);
            if (tag == "clip") return AddClip(draft, child, inner);
            // This works on the parts that exist by now: those of the template and those written
            // above it.
            if (tag == "set") return ChangePart(draft, child, inner);
            Draft own = Read(child, inner, false);
            // A docked child goes into the draft itself instead of the slot. Find also sees a dock
            // that came from a style or a template, as the child is fully read by now.
            auto& place = slot && !own.Find("dock") ? *slot : draft;
            place.Children.push_back(std::move(own));
        });
    }
}

void Drafts::DressParts(Draft& draft, pugi::xml_node element, const Scope& scope) {
    // Runs after Fill, so a "Text" or "Bar" written among the children is found too. A missing
    // "Text" is made, but a "Bar" must exist and be an image.
    for (auto& setting : SettingsOf(element, scope)) {
        if (!IsForPart(setting.Name, draft)) continue;
        bool isText = setting.Name == "text";
        Draft* part = draft.Search(isText ? "Text" : "Bar");
        if (!part && isText) part = &AddText(draft, setting.At);
        if (part && (isText || part->Kind == "image")) part->Set(setting);
        else errors.Add(setting.At, Format("<{0}> has no part \"Bar\" to fill", setting.Element));
    }
}

Draft& Drafts::AddText(Draft& draft, Line line) {
    // The new text goes where other children would go, and starts with the same style as a text
    // element that is written out.
    Draft* slot = draft.FindSlot();
    auto& text = (slot ? slot : &draft)->Children.emplace_back();
    text.Kind = "text";
    text.Name = "Text";
    text.At = line;
    if (auto style = styles.find("text"); style != styles.end()) text.Settings = style->second;
    for (auto& setting : text.Settings) setting.Source = Setting::From::BareElement;
    return text;
}

void Drafts::ChangePart(Draft& draft, pugi::xml_node element, const Scope& scope) {
    auto name = ValueOf(element.attribute("name"), scope);
    Draft* part = draft.Search(name);
    if (!part) return errors.Add(LineOf(scope, element), Format("there is no part \"{0}\" to change", name));
    // The same steps as in Read, but without Start, so the part keeps its kind and whatever is not
    // set anew. Children, components and clips inside the "set" go to this part.
    Dress(*part, element, scope);
    Fill(*part, element, scope);
    DressParts(*part, element, scope);
}

// A component takes the place of one that it derives from; one that is there already only changes its fields.
void Drafts::AddComponent(Draft& draft, pugi::xml_node element, const Scope& scope) {
    Line line = LineOf(scope, element);
    auto* type = types.Find(element.name());
    if (!type) {
        std::vector<std::string_view> known;
        for (auto& [name, own] : types.All()) known.push_back(name);
        return errors.Add(line, Format("there is no component <{0}>{1}", element.name(), MaybeMeant(element.name(), known)));
    }
    if (element.first_child()) errors.Add(line, Format("the component <{0}> has no content", element.name()));
    // Types related in either direction share one entry. A derived type written later takes over
    // the entry with its fields; a base type written later leaves the derived one in place and
    // only sets fields on it.
    auto own = std::ranges::find_if(draft.Components,
                                    [&](auto& other) { return other.Type->DerivesFrom(*type) || type->DerivesFrom(*other.Type); });
    if (own == draft.Components.end()) own = draft.Components.insert(own, {type, {}, line});
    if (type->DerivesFrom(*own->Type)) own->Type = type;
    for (auto& field : SettingsOf(element, scope)) {
        std::erase_if(own->Fields, [&](const Setting& other) { return other.Name == field.Name; });
        own->Fields.push_back(std::move(field));
    }
}

void Drafts::AddClip(Draft& draft, pugi::xml_node element, const Scope& scope) {
    // Put behind the clips that were copied from a template; it replaces none of them, even with
    // equal settings.
    auto& clip = draft.Clips.emplace_back(DraftClip{SettingsOf(element, scope), {}, LineOf(scope, element)});
    for (auto child : element.children()) {
        if (child.name() == std::string_view("call"))
            clip.Calls.push_back({SettingsOf(child, scope), LineOf(scope, child)});
        else if (child.type() != pugi::node_comment)
            errors.Add(LineOf(scope, child), "a clip holds only calls");
    }
}

}
