#pragma once

#include "platform/scene/types.h"

#include <list>
#include <map>
#include <memory>
#include <pugixml.hpp>
#include <set>
#include <string>
#include <string_view>
#include <vector>

// How content files become objects: drafts join the lines of an element with those of the templates that it uses; plans
// (plan.h) are drafts whose values have been read, from which any number of copies can be made.
namespace Qor::Platform {

// A line of a content file, for reports.
struct Line {
    std::string_view File;
    int Number = 0;
};

// Collects what is wrong with the files; the same fault of a line only once.
class ContentErrors {
public:
    void Add(Line line, std::string_view text);
    const Strings& All() const { return errors; }
private:
    Strings errors;
    std::set<std::string, std::less<>> known;
};
std::string MaybeMeant(std::string_view name, const std::vector<std::string_view>& known); // " ("color"?)", or nothing

struct Setting {
    enum class From : uint8_t { BareElement, Style, Element };
    std::string Name, Value;
    From Source;
    Line At;
    std::string_view Element;                                               // as the file writes it
};

struct DraftComponent {
    const ComponentType* Type;
    std::vector<Setting> Fields;
    Line At;
};
struct DraftClip {
    std::vector<Setting> Settings;
    struct Call {
        std::vector<Setting> Settings;
        Line At;
    };
    std::vector<Call> Calls;
    Line At;
};

// An object as the files describe it, with everything that its templates say.
struct Draft {
    std::string Kind = "box";                                               // box, row, col, grid, text or image
    std::string Name;
    std::vector<Setting> Settings;
    std::vector<DraftComponent> Components;
    std::vector<DraftClip> Clips;
    std::list<Draft> Children;
    bool Slot = false;                                                      // takes what users of the template add
    bool FromTemplate = false;                                              // has parts, and maybe a slot, of its own
    Line At;

    void Set(Setting setting);                                              // in the place of an older one
    const Setting* Find(std::string_view name) const;
    Draft* Search(std::string_view name);                                   // below it, nearest level first
    Draft* FindSlot();
};

// All content files. Templates are put together when they are first asked for.
class Drafts {
public:
    Drafts(const Types& types, ContentErrors& errors) : types(types), errors(errors) {}
    void AddFile(std::string name, std::string_view xml);
    bool Has(std::string_view id) const { return FindDefinition(id).Definition != nullptr; }
    const Draft* Get(std::string_view id);                                  // null when there is none
    Strings Ids() const;                                                    // and patterns, which serve themselves as a sample
private:
    struct File {
        std::string Name;
        std::vector<ptrdiff_t> LineStarts;
        pugi::xml_document Document;
    };
    // What {} and {*} stand for.
    struct Scope {
        const Drafts::File* File;
        std::optional<std::string> Word, Fitted;
    };
    struct Definition {
        pugi::xml_node Element;
        Scope In;
        std::string Id;
    };
    struct Found {
        const Drafts::Definition* Definition;
        std::string Fitted;                                                 // by the star of a pattern
    };
    Line LineOf(const Scope& scope, pugi::xml_node element) const;
    void AddDefinition(pugi::xml_node element, const Scope& scope);
    void AddStyle(pugi::xml_node element, const Scope& scope);
    Found FindDefinition(std::string_view id) const;
    template<class Use>
    void ForEach(pugi::xml_node element, const Scope& scope, Use use) const;
    std::string ValueOf(pugi::xml_attribute attribute, const Scope& scope) const;
    std::vector<Setting> SettingsOf(pugi::xml_node element, const Scope& scope) const;

    Draft Read(pugi::xml_node element, const Scope& scope, bool defines);
    Draft Start(pugi::xml_node element, const Scope& scope);                // what its tag or template gives
    void Dress(Draft& draft, pugi::xml_node element, const Scope& scope);   // its attributes
    void Fill(Draft& draft, pugi::xml_node element, const Scope& scope);    // its children
    void AddComponent(Draft& draft, pugi::xml_node element, const Scope& scope);
    void AddClip(Draft& draft, pugi::xml_node element, const Scope& scope);
    void ChangePart(Draft& draft, pugi::xml_node element, const Scope& scope);
    void DressParts(Draft& draft, pugi::xml_node element, const Scope& scope); // attributes that are those of a part
    Draft& AddText(Draft& draft, Line line);

    const Types& types;
    ContentErrors& errors;
    std::list<File> files;
    std::map<std::string, Definition, std::less<>> definitions, patterns;
    std::map<std::string, std::vector<Setting>, std::less<>> styles;
    std::map<std::string, Draft, std::less<>> ready;
    Strings opened;                                                         // the templates being put together
};

}
