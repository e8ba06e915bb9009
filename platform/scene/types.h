#pragma once

#include "platform/scene/object.h"

#include <functional>
#include <map>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <tuple>
#include <typeindex>
#include <unordered_map>
#include <vector>

namespace Qor::Platform {

using Strings = std::vector<std::string>;
Strings Words(std::string_view text);                                       // what stands between blanks

// How texts of content files become values; any failure is an exception.
void ReadText(std::string_view text, std::string& value);
void ReadText(std::string_view text, bool& value);                          // 0 or 1
void ReadText(std::string_view text, Color& value);
void ReadText(std::string_view text, Vec2& value);
template<class T>
    requires std::is_arithmetic_v<T>
void ReadText(std::string_view text, T& value) { value = ParseNumber<T>(text); }
template<NamedEnum T>
void ReadText(std::string_view text, T& value) {
    if constexpr (FlagsEnum<T>) value = ParseFlags<T>(Words(text));
    else value = ParseMember<T>(text);
}
template<class T>
void ReadText(std::string_view text, std::vector<T>& values) {
    values.clear();
    for (auto& word : Words(text)) {
        T value{};
        ReadText(word, value);
        values.push_back(std::move(value));
    }
}

template<class T> struct ReferenceTo { using Type = void; };                // no reference
template<class T> struct ReferenceTo<Ref<T>> { using Type = T; };
template<class T> struct ReferenceTo<std::vector<Ref<T>>> { using Type = T; };

template<class T>
Ref<T> PartOf(Object& object) {                                             // the object itself, or its component T; std::invalid_argument
    if constexpr (std::same_as<T, Object>) return object;
    else {
        if (auto* found = object.TryGet<T>()) return found;
        throw std::invalid_argument(Format("'{0}' has no {1}.", object.Name, TypeName(typeid(T))));
    }
}

// What content files may say about a kind of component.
class ComponentType {
public:
    using Apply = std::function<void(Component&)>;
    struct Field {
        std::string Name;
        bool IsReference = false;                                           // then the text names one object, or several
        std::function<Apply(std::string_view text)> Read;                   // reads once what is then put into many copies
        std::function<void(Component&, std::span<Object* const>)> Point;    // for references
    };
    struct Call {
        std::string Name;
        std::function<Apply(const Strings& arguments)> Read;
    };
    struct Curve {
        std::string Name;
        std::function<void(Component&, float)> Set;
    };

    std::string Name;
    const std::type_info* Type = nullptr;
    const ComponentType* Base = nullptr;                                    // whose fields, calls and curves it has too
    Strings Needed;                                                         // added when missing
    std::function<std::unique_ptr<Component>()> Make;
    std::function<Component*(const Object&)> On;                            // the object's component of this type or a derived one, or null

    const Field* FindField(std::string_view name) const { return FindIn(&ComponentType::fields, name); }
    const Call* FindCall(std::string_view name) const { return FindIn(&ComponentType::calls, name); }
    const Curve* FindCurve(std::string_view name) const { return FindIn(&ComponentType::curves, name); }
    bool DerivesFrom(const ComponentType& other) const;                     // also from itself
    std::vector<std::string_view> FieldNames() const;
private:
    template<class T> friend class TypeEntry;
    template<class Item>
    const Item* FindIn(std::vector<Item> ComponentType::*items, std::string_view name) const {
        for (auto* type = this; type; type = type->Base)
            for (auto& item : type->*items)
                if (item.Name == name) return &item;
        return nullptr;
    }
    std::vector<Field> fields;
    std::vector<Call> calls;
    std::vector<Curve> curves;
};

// A call that content makes, "Type.Method argument argument": it goes to that component on the object, else on the nearest
// parent, else to the scene's only one. Calls without a type are made on the object itself.
class BoundCall {
public:
    std::string Text;
    Ref<Living> Receiver(Object& from) const;                               // none when nobody can take it
    void Make(Living& receiver) const { apply(receiver); }
    void operator()(Object& from) const;                                    // an error line when nobody can take it
private:
    friend class Types;
    const ComponentType* type = nullptr;
    std::function<void(Living&)> apply;
};

template<class T>
class TypeEntry {
public:
    explicit TypeEntry(ComponentType& type) : type(type) {}
    TypeEntry& Needs(std::string name) {
        type.Needed.push_back(std::move(name));
        return *this;
    }
    template<class Member>
    TypeEntry& Field(std::string name, Member member) { return FieldOf(std::move(name), member); }     // data, or a setter
    template<class Member>
    TypeEntry& Curve(std::string name, Member member) {                     // a number, or a method that takes one
        type.curves.push_back({std::move(name), [member](Component& component, float value) { Put(component, member, value); }});
        return *this;
    }
    template<class C, class R, class... A>
    TypeEntry& Call(std::string name, R (C::*method)(A...)) {
        type.calls.push_back({std::move(name), [method](const Strings& texts) -> ComponentType::Apply {
            auto arguments = ReadArguments<std::remove_cvref_t<A>...>(texts);
            return [method, arguments](Component& component) {
                std::apply([&](auto&... values) { static_cast<void>((static_cast<T&>(component).*method)(values...)); }, arguments);
            };
        }});
        return *this;
    }
private:
    template<class Value, class C>
    TypeEntry& FieldOf(std::string name, Value C::*member) requires(!std::is_function_v<Value>) { return AddField<Value>(std::move(name), member); }
    template<class Value, class R, class C>
    TypeEntry& FieldOf(std::string name, R (C::*setter)(Value)) { return AddField<std::remove_cvref_t<Value>>(std::move(name), setter); }
    template<class Member, class Value>
    static void Put(Component& component, Member member, const Value& value) {
        if constexpr (std::is_member_object_pointer_v<Member>) static_cast<T&>(component).*member = value;
        else (static_cast<T&>(component).*member)(value);
    }
    template<class Value, class Member>
    TypeEntry& AddField(std::string name, Member member) {
        ComponentType::Field field{std::move(name)};
        using Target = typename ReferenceTo<Value>::Type;
        if constexpr (std::is_void_v<Target>) {
            field.Read = [member](std::string_view text) -> ComponentType::Apply {
                Value value{};
                ReadText(text, value);
                return [member, value](Component& component) { Put(component, member, value); };
            };
        } else {
            field.IsReference = true;
            field.Point = [member](Component& component, std::span<Object* const> targets) {
                if constexpr (std::same_as<Value, Ref<Target>>) {
                    if (targets.size() != 1) throw std::invalid_argument("One object is expected.");
                    Put(component, member, PartOf<Target>(*targets[0]));
                } else {
                    Value parts;
                    for (auto* target : targets) parts.push_back(PartOf<Target>(*target));
                    Put(component, member, parts);
                }
            };
        }
        type.fields.push_back(std::move(field));
        return *this;
    }
    template<class... A>
    static std::tuple<A...> ReadArguments(const Strings& texts) {
        if (texts.size() != sizeof...(A)) throw std::invalid_argument(Format("{0} arguments are expected.", sizeof...(A)));
        std::tuple<A...> arguments;
        size_t next = 0;
        std::apply([&](auto&... argument) { (ReadText(texts[next++], argument), ...); }, arguments);
        return arguments;
    }
    ComponentType& type;
};

// All that content files can name. Each folder has one function that registers its components:
//   void RegisterTabTypes(Types& t) {
//       t.Add<Tab>("Tab").Field("Id", &Tab::Id).Call("Open", &Tab::Open);
//       t.Add<ScreenTab, Tab>("ScreenTab").Field("ScreenType", &ScreenTab::ScreenType);       // keeps Tab's fields and calls
//   }
class Types {
public:
    template<class T, class Base = Component>
        requires std::derived_from<T, Base>
    TypeEntry<T> Add(std::string name) {
        auto& type = Append(std::move(name), typeid(T), typeid(Base));
        type.Make = [] { return std::make_unique<T>(); };
        type.On = [](const Object& object) -> Component* { return object.TryGet<T>(); };
        return TypeEntry<T>(type);
    }
    void AddCall(std::string name, std::function<std::function<void(Object&)>(const Strings& arguments)> read);   // one without a type

    const ComponentType* Find(std::string_view name) const;                 // null when there is none
    const ComponentType* Find(const std::type_info& type) const;
    const std::map<std::string, ComponentType, std::less<>>& All() const { return byName; }
    BoundCall ReadCall(std::string_view text) const;                        // std::invalid_argument says what is wrong
private:
    ComponentType& Append(std::string name, const std::type_info& type, const std::type_info& base);
    std::map<std::string, ComponentType, std::less<>> byName;
    std::unordered_map<std::type_index, const ComponentType*> byType;
    std::map<std::string, std::function<std::function<void(Object&)>(const Strings&)>, std::less<>> calls;
};

}
