#pragma once

#include "platform/scene/types.h"

#include <filesystem>
#include <memory>
#include <string>
#include <string_view>

namespace Qor::Platform {

class Plan;

// Makes objects from the XML files of content/, World().The<Content>(). docs/content.md tells how those are written. Components
// must be registered before; a template is put together when it is first used.
class Content {
public:
    explicit Content(World& world);
    ~Content();
    void AddFolder(const std::filesystem::path& folder);                    // all its XML files, pictures and sounds
    void AddFile(std::string name, std::string_view xml);

    bool Has(std::string_view id) const;
    Strings Ids() const;                                                    // of all templates
    Object& Make(std::string_view id, Object& parent);                      // std::invalid_argument when there is no such template
    Object& Copy(const Object& original, Object& parent);                   // anew from the same lines

    const Strings& Check();                                                 // makes everything once
    const Strings& Errors() const;                                          // "map.xml:12: <text> has no "colour" ("color"?)"
private:
    struct Files;
    World& world;
    std::unique_ptr<Files> files;
};

}
