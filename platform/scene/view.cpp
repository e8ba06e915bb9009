/*
 * Fills the links of a view from the tree under its root and makes up for what is missing. Bind
 * stores the root and the place for spares before it lets each link find its parts, since both the
 * search and a later Spare read them from the view.
 */
#include "platform/scene/view.h"

#include "core/log.h"

namespace Qor::Platform {

std::vector<KnownView (*)()>& KnownViews() {
    // Built at the first call, so views in other files can register during static initialisation
    // in whatever order that runs.
    static std::vector<KnownView (*)()> views;
    return views;
}

void View::Bind(Object& object) {
    root = object;
    spares = object.World().Spares;
    for (auto* link : links) link->Find();
}

LinkBase::~LinkBase() {
    if (spare) spare->Destroy();
}

void LinkBase::ReportMissing(std::string_view what) const {
    ClientLog.Error("{0}: {1} finds no {2} named '{3}'", view.Root().Path(), TypeName(typeid(view)), what, name);
}

Object& LinkBase::Spare() const {
    if (!spare) spare = view.spares->AddChild(name);
    return *spare;
}

// 'Row/Ability*' searches below Row for names that begin with Ability. Each match comes before the
// matches below it, and Row itself is not tested.
std::vector<Ref<Object>> LinkBase::FindAll() const {
    auto slash = name.rfind('/');
    auto parent = slash == name.npos ? Ref<Object>(view.Root()) : view.Root().Search(std::string_view(name).substr(0, slash));
    if (!parent) return {};
    auto last = name.substr(slash + 1);                                     // npos + 1 is 0
    bool open = last.ends_with('*');
    if (open) last.pop_back();
    std::vector<Ref<Object>> found;
    auto visit = [&](auto& self, Object& object) -> void {
        for (auto& child : object.Children()) {
            if (open ? child->Name.starts_with(last) : child->IsNamed(last)) found.push_back(child);
            self(self, *child);
        }
    };
    visit(visit, *parent);
    return found;
}

void Cue::Find() {
    auto* clips = view.Root().TryGet<ITriggers>();
    if (clips && clips->Makes(name, call)) return;
    if (call.empty()) ClientLog.Error("{0}: there is no clip '{1}'", view.Root().Path(), name);
    else ClientLog.Error("{0}: no clip '{1}' makes the call {2}", view.Root().Path(), name, call);
}

Yielded Cue::Play() const {
    if (!view) return SoftYield();
    auto& root = view.Root();
    auto* clips = root.TryGet<ITriggers>();
    bool made = call.empty() || (clips && clips->Makes(name, call));
    Yielded ended = SoftYield();
    if (clips) ended = clips->Play(name);
    // The clip is started first if the object can play one; the call is made here just when no
    // clip makes it.
    if (!made) root.World().Types.ReadCall(call)(root);
    return ended;
}

}
