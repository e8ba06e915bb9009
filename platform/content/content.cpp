/*
 * Makes objects from XML templates in stages: AddFile hands the text to Drafts, the first Make of
 * an id turns its draft into a Plan, and later calls use that Plan again. Mistakes in the content
 * are gathered in one list, while asking for an unknown id is an exception. Add files before
 * making what depends on them, as a Plan is not built anew.
 */
#include "platform/content/content.h"

#include "platform/audio/audio.h"
#include "platform/audio/interface_sounds.h"
#include "platform/content/plan.h"
#include "platform/draw/picture_store.h"
#include "platform/storage/files.h"

#include <algorithm>

namespace Qor::Platform {

// Errors stands before Drafts because members are constructed in this order and Drafts is handed
// it.
struct Content::Files {
    explicit Files(const Types& types) : Drafts(types, Errors) {}
    ContentErrors Errors;
    Platform::Drafts Drafts;
    std::map<std::string, Plan, std::less<>> Plans;
};

Content::Content(World& world) : world(world), files(std::make_unique<Files>(world.Types)) {
    RegisterClipTypes(world.Types);
    RegisterSoundTypes(world.Types);
    auto& templates = world.The<Templates>();
    // Both functions hold `this`, so they may be called only while this Content lives.
    templates.Make = [this](std::string_view id, Object& parent) -> Object& { return Make(id, parent); };
    templates.Copy = [this](const Object& original, Object& parent) -> Object& { return Copy(original, parent); };
}

// Defaulted here, where Files is complete, as unique_ptr needs that to delete it.
Content::~Content() = default;

void Content::AddFolder(const std::filesystem::path& folder) {
    std::vector<std::filesystem::path> found;
    for (auto& entry : std::filesystem::recursive_directory_iterator(folder))
        if (entry.path().extension() == ".xml") found.push_back(entry.path());
    std::ranges::sort(found);                                               // reports come in the same order everywhere
    // Of two definitions with the same id the first one added stays, so the sorted order decides
    // that too.
    for (auto& file : found) AddFile(std::filesystem::relative(file, folder), ReadFile(file).value_or(""));
    world.The<PictureStore>().AddFolder(folder);
    world.The<Audio>().AddFolder(folder);
}

void Content::AddFile(std::string name, std::string_view xml) { files->Drafts.AddFile(std::move(name), xml); }
bool Content::Has(std::string_view id) const { return files->Drafts.Has(id); }
Strings Content::Ids() const { return files->Drafts.Ids(); }
const Strings& Content::Errors() const { return files->Errors.All(); }

Object& Content::Make(std::string_view id, Object& parent) {
    auto plan = files->Plans.find(id);
    if (plan == files->Plans.end()) {
        auto* draft = files->Drafts.Get(id);
        if (!draft) throw std::invalid_argument(Format("There is no template '{0}'.", id));
        plan = files->Plans.try_emplace(std::string(id), world.Types, files->Errors, *draft).first;
    }
    return plan->second.Make(parent);
}

Object& Content::Copy(const Object& original, Object& parent) {
    if (!original.Lines) throw std::invalid_argument(Format("'{0}' was not made from content.", original.Path()));
    return original.Lines->Plan->Copy(*original.Lines, parent);
}

const Strings& Content::Check() {
    for (auto& id : Ids()) Make(id, world.Workshop).Destroy();
    return Errors();
}

}
