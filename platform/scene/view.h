#pragma once

#include "platform/scene/world.h"

#include <string>
#include <string_view>
#include <vector>

namespace Qor::Platform {

enum OptionalPart { Optional };

// What plays an object's clips.
struct ITriggers {
    virtual ~ITriggers() = default;
    virtual void SetTrigger(std::string_view name) = 0;
    virtual Yielded Play(std::string_view name) { SetTrigger(name); return Nothing; }   // co_yield clips.Play("Die"): until they have ended
    virtual bool Makes(std::string_view trigger, std::string_view call) const = 0;      // a clip of that trigger makes the call; "": there is one
};

// How code holds the parts of something made from content:
//   struct MonsterView : ViewOf<MonsterView> {
//       static inline const Strings Of{"Heroes/UILayouts/BattleMonsterLargeUILayoutPrefab"};      // the templates it fits
//       Link<Object>      Portrait{*this, "HeroPortrait"};                 // by name or "Parent/Name"; "" is the root
//       Link<ProgressBar> Health{*this, "HealthBar", Optional};            // may be missing: if (view.Health) ...
//       Links<Button>     Abilities{*this, "Ability*", Optional};          // all of that name, in their order
//       Cue               Attack{*this, "Attack"};                         // a trigger: view.Attack.Go(), or co_yield view.Attack.Play()
//       Cue               Die{*this, "Die", "BattleMonster.TriggerDeath"}; // its clip must also make this call
//   };
// What is missing, or destroyed later, is logged once and replaced by a spare that nobody sees, so a link can always be used.
class View {
public:
    View() = default;
    View(const View&) = delete;
    View& operator=(const View&) = delete;
    virtual ~View() = default;
    void Bind(Object& object);                                              // again whenever parts were added
    Object& Root() const { return *root; }
    explicit operator bool() const { return bool(root); }                   // bound to something that still exists
private:
    friend class LinkBase;
    std::vector<class LinkBase*> links;
    Ref<Object> root, spares;
};

// A view that makes itself known: the test "Content" binds it to each of the templates that it names in Of.
struct KnownView {
    std::string Name;
    std::vector<std::string> Of;
    std::unique_ptr<View> (*Make)();
};
std::vector<KnownView (*)()>& KnownViews();

template<class Own, class Base = View>
struct ViewOf : Base {
    ViewOf() { static_cast<void>(&isKnown); }
private:
    static KnownView Known() { return {TypeName(typeid(Own)), Own::Of, []() -> std::unique_ptr<View> { return std::make_unique<Own>(); }}; }
    static inline const bool isKnown = (KnownViews().push_back(&Known), true);
};

class LinkBase {
public:
    LinkBase(const LinkBase&) = delete;
    LinkBase& operator=(const LinkBase&) = delete;
protected:
    LinkBase(View& view, std::string name, bool optional) : view(view), name(std::move(name)), optional(optional) { view.links.push_back(this); }
    virtual ~LinkBase();
    std::vector<Ref<Object>> FindAll() const;                               // by a name that may end in *
    void ReportMissing(std::string_view what) const;
    Object& Spare() const;
    View& view;
    std::string name;
    bool optional;
private:
    friend class View;
    virtual void Find() = 0;
    mutable Ref<Object> spare;
};

template<class T>
class Link : public LinkBase {
public:
    Link(View& view, std::string name) : LinkBase(view, std::move(name), false) {}
    Link(View& view, std::string name, OptionalPart) : LinkBase(view, std::move(name), true) {}
    explicit operator bool() const { return bool(part); }
    T& operator*() const {
        if (auto* own = part.Get()) return *own;
        if constexpr (std::same_as<T, Object>) return Spare();
        else return Spare().template GetOrAdd<T>();
    }
    T* operator->() const { return &**this; }
    operator T&() const { return **this; }
private:
    void Find() override {
        part = {};
        auto object = name.empty() ? Ref<Object>(view.Root()) : view.Root().Search(name);
        if constexpr (std::same_as<T, Object>) part = object;
        else if (object) part = object->template Get<T>();
        if (!part && !optional) ReportMissing(TypeName(typeid(T)));
    }
    Ref<T> part;
};

template<class T>
class Links : public LinkBase {
public:
    Links(View& view, std::string name) : LinkBase(view, std::move(name), false) {}
    Links(View& view, std::string name, OptionalPart) : LinkBase(view, std::move(name), true) {}
    size_t size() const { return parts.size(); }
    auto begin() const { return parts.begin(); }
    auto end() const { return parts.end(); }
    T& operator[](size_t index) const {                                     // a spare beyond the last
        if (index < parts.size() && parts[index]) return *parts[index];
        if constexpr (std::same_as<T, Object>) return Spare();
        else return Spare().template GetOrAdd<T>();
    }
private:
    void Find() override {
        parts.clear();
        for (auto& object : FindAll()) {
            if constexpr (std::same_as<T, Object>) parts.push_back(object);
            else if (auto part = object->template Get<T>()) parts.push_back(part);
        }
        if (parts.empty() && !optional) ReportMissing(TypeName(typeid(T)));
    }
    std::vector<Ref<T>> parts;
};

class Cue : public LinkBase {
public:
    Cue(View& view, std::string trigger, std::string call = "") : LinkBase(view, std::move(trigger), false), call(std::move(call)) {}
    void Go() const { static_cast<void>(Play()); }                          // without such a clip it makes the call itself
    Yielded Play() const;                                                   // until the clip has ended, or its object has gone
private:
    void Find() override;
    std::string call;
};

}
