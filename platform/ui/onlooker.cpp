/*
 * Looks at a world and touches it as a player would: it finds objects by name, tells whether a
 * touch would reach them, taps them and reads the texts in view. Finding goes by the object tree,
 * reach by what Input reports at the middle of an object, and taps pass through Input's queue like
 * real ones.
 */
#include "platform/ui/onlooker.h"

#include "platform/ui/button.h"
#include "platform/ui/screen.h"
#include "platform/ui/text.h"

namespace Qor::Platform {

// What cannot be seen is passed over, so that the row with the open button is found among many.
static Object* FindSeen(const Object& from, std::string_view path) {
    // Each step of a path may lie at any depth below the one before: "Row/Open" finds an Open
    // anywhere inside a Row.
    size_t step = path.find('/');
    auto name = path.substr(0, step);
    std::vector<const Object*> level{&from};
    // Searches level by level, so the nearest match wins. The list grows during the loop, hence
    // the index.
    for (size_t i = 0; i < level.size(); i++)
        for (auto& child : level[i]->Children()) {
            if (!child->ActiveSelf() || !child->Shown()) continue;
            if (child->IsNamed(name)) {
                auto* found = step == path.npos ? child.Get() : FindSeen(*child, path.substr(step + 1));
                if (found) return found;
            }
            // A match without the rest of the path is searched like any other object, and later
            // ones of that name get their turn.
            level.push_back(child.Get());
        }
    return nullptr;
}

Object* Onlooker::Find(std::string_view name) const { return FindSeen(world.Root, name); }

Vec2 Onlooker::MiddleOf(const Object& object) const {
    return world.The<Screen>().PixelsOf(object.Layer(), object.ToWorld(object.Rect().Center()));
}

bool Onlooker::IsWithinReach(const Object& object) const {
    auto hits = world.The<Input>().HitsAt(MiddleOf(object));
    // The foremost object must be on the same branch: a label on a button doesn't block it, a
    // window from another branch does.
    return !hits.empty() && (hits[0]->IsBelow(object) || object.IsBelow(*hits[0]));
}

std::vector<Object*> Onlooker::Touchable() const {
    std::vector<Object*> found;
    auto collect = [&](auto& self, const Object& object) -> void {
        for (auto& child : object.Children()) {
            if (!child->ActiveSelf()) continue;
            auto* answers = child->TryGet<Selectable>();
            // One that doesn't answer is left out, but its children are still looked at.
            if (answers && answers->IsInteractable() && IsWithinReach(*child)) found.push_back(child.Get());
            self(self, *child);
        }
    };
    collect(collect, world.Root);
    return found;
}

bool Onlooker::CanTap(std::string_view name) const {
    auto* object = Find(name);
    auto* button = object ? object->TryGet<Button>() : nullptr;
    return button && button->IsInteractable() && IsWithinReach(*object) &&
           world.The<Input>().IsMeant(*object, MiddleOf(*object));
}

void Onlooker::Tap(const Object& object) const {
    auto& input = world.The<Input>();
    // Both are only queued, so nothing happens before the next frame. Whether the tap can arrive
    // isn't checked here; CanTap tells.
    input.Press(MiddleOf(object));
    input.Release(MiddleOf(object));
}

// --- texts ---

static std::string KeyOf(const Object& object) {
    if (object.Name.find('.') != std::string::npos) return object.Name;
    // A Label somewhere below "Shop.Title" becomes "Shop.Title/Label"; the levels between are
    // dropped.
    for (auto* above = object.Parent(); above; above = above->Parent())
        if (above->Name.find('.') != std::string::npos) return above->Name + "/" + object.Name;
    return object.Name;
}

static Rect BoundsOf(const Object& object) {
    Rect own = object.Rect();
    Vec2 a = object.ToWorld(own.Min).XY(), b = object.ToWorld(own.Max()).XY();
    // Sorted, because a mirrored object swaps its corners.
    Vec2 least{std::min(a.X, b.X), std::min(a.Y, b.Y)}, most{std::max(a.X, b.X), std::max(a.Y, b.Y)};
    return {least, most - least};
}

static bool IsCutOff(const Visible& visible) {
    Rect own = BoundsOf(*visible.Object);
    for (auto* mask = visible.Mask; mask; mask = mask->Mask) {
        Rect window = BoundsOf(*mask->Object);
        // Only what lies wholly outside a mask is cut off. With a window from 0 to 100, a text
        // from 90 to 150 still counts, one starting at 100 doesn't.
        if (own.Max().X <= window.Min.X || own.Min.X >= window.Max().X || own.Max().Y <= window.Min.Y || own.Min.Y >= window.Max().Y) return true;
    }
    return false;
}

std::vector<Onlooker::ReadText> Onlooker::Texts() const {
    std::vector<ReadText> texts;
    for (auto* visible : VisibleObjects(world.Root)) {
        auto* text = visible->Object->TryGet<Text>();
        if (text && text->ActiveAndEnabled() && visible->Alpha > 0 && !text->GetText().empty() && !IsCutOff(*visible))
            texts.push_back({KeyOf(*visible->Object), WithoutTags(text->GetText())});
    }
    return texts;
}

}
