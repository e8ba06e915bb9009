// What content files can name in every scene.
#include "core/log.h"
#include "platform/scene/object_pool.h"
#include "platform/scene/pools.h"

namespace Qor::Platform {

using ObjectCall = std::function<void(Object&)>;

static std::string ArgumentAt(const Strings& arguments, size_t index, std::string otherwise) {
    return index < arguments.size() ? arguments[index] : otherwise;
}

// Climbs parent by parent and refuses an object without a parent, so a call cannot reach the top
// of a tree. In A/B/C with A on top, one level up from C gives B, while two levels end at A and
// give null after the error line.
static Object* Above(Object& object, int levels) {
    auto* above = &object;
    for (; above && levels > 0; levels--) above = above->Parent();
    if (!above || !above->Parent()) {
        ClientLog.Error("{0}: Ran out of parent levels!", object.Path());
        return nullptr;
    }
    return above;
}

static ObjectCall DestroySelf(const Strings& arguments) {                   // DestroySelf [levels up]
    // The number is parsed while the call is read, so a bad one throws then and not when the call
    // runs.
    return [levels = ParseNumber<int>(ArgumentAt(arguments, 0, "0"))](Object& object) {
        auto* own = Above(object, levels);
        if (!own) return;
        own->SetActive(false);
        if (auto pooled = own->Get<PooledInstance>()) pooled->Despawn();
        else own->Destroy();
    };
}

static ObjectCall DisableSelf(const Strings& arguments) {                   // DisableSelf [levels up]
    return [levels = ParseNumber<int>(ArgumentAt(arguments, 0, "0"))](Object& object) {
        if (auto* own = Above(object, levels)) own->SetActive(false);
    };
}

static ObjectCall ChildSetActive(const Strings& arguments) {                // ChildSetActive name [0 or 1]
    if (arguments.empty()) throw std::invalid_argument("ChildSetActive needs the name of a child.");
    // A missing second argument counts as 1; a text other than 0 or 1 throws here, before there is
    // a call to run.
    bool active = true;
    ReadText(ArgumentAt(arguments, 1, "1"), active);
    // The name is captured as a copy, since the argument list is only borrowed and may be gone
    // when the call runs.
    return [name = arguments[0], active](Object& object) {
        if (auto child = object.Search(name)) child->SetActive(active);
        else ClientLog.Error("{0}: there is no '{1}' to switch", object.Path(), name);
    };
}

void RegisterSceneTypes(Types& t) {
    t.Add<PooledInstance>("PooledInstance");
    t.Add<ObjectPool>("ObjectPool");
    t.AddCall("DestroySelf", DestroySelf);
    t.AddCall("DisableSelf", DisableSelf);
    t.AddCall("ChildSetActive", ChildSetActive);
}

}
