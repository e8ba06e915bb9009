/*
 * Turns words from content files into values and calls, and keeps the component types that they
 * may name. Append enters a type under its name and its C++ type and links it to its base, which
 * must be registered earlier. ReadCall looks names up there and parses the arguments at once, so a
 * wrong text throws when it is read. The BoundCall that results looks for its receiver each time
 * it runs, and what is thrown while the call is made is logged.
 */
#include "platform/scene/types.h"

#include "core/log.h"
#include "platform/scene/world.h"

namespace Qor::Platform {

Strings Words(std::string_view text) {
    Strings words;
    for (size_t start = 0; (start = text.find_first_not_of(" \t\r\n", start)) != text.npos;) {
        // After the last word there may be no blank; the search then gives npos, which the minimum
        // turns into the end of the text.
        size_t end = std::min(text.find_first_of(" \t\r\n", start), text.size());
        words.emplace_back(text.substr(start, end - start));
        start = end;
    }
    return words;
}

void ReadText(std::string_view text, std::string& value) { value = text; }

void ReadText(std::string_view text, bool& value) {
    if (text != "0" && text != "1") throw std::invalid_argument(Format("'{0}' is neither 0 nor 1.", text));
    value = text == "1";
}

void ReadText(std::string_view text, Color& value) { value = Color::Parse(text); }

void ReadText(std::string_view text, Vec2& value) {
    std::vector<float> numbers;
    ReadText(text, numbers);
    if (numbers.empty() || numbers.size() > 2) throw std::invalid_argument(Format("'{0}' is not one or two numbers.", text));
    // A single number fills both axes: '5' gives 5, 5 and '5 7' gives 5, 7.
    value = {numbers.front(), numbers.back()};
}

bool ComponentType::DerivesFrom(const ComponentType& other) const {
    for (auto* type = this; type; type = type->Base)
        if (type == &other) return true;
    return false;
}

std::vector<std::string_view> ComponentType::FieldNames() const {
    std::vector<std::string_view> names;
    // Own fields come before those of the base, the order in which FindField searches too.
    for (auto* type = this; type; type = type->Base)
        for (auto& field : type->fields) names.push_back(field.Name);
    return names;
}

ComponentType& Types::Append(std::string name, const std::type_info& type, const std::type_info& base) {
    auto [entry, isNew] = byName.try_emplace(name);
    if (!isNew || byType.contains(type)) throw std::invalid_argument(Format("The component {0} is registered twice.", name));
    // Pointers to entries stay good because a std::map does not move its elements when others are
    // added.
    byType[type] = &entry->second;
    entry->second.Name = std::move(name);
    entry->second.Type = &type;
    if (base != typeid(Component)) {
        entry->second.Base = Find(base);
        if (!entry->second.Base) throw std::logic_error(Format("{0} must be registered before {1}.", TypeName(base), entry->second.Name));
    }
    return entry->second;
}

// A later call of the same name replaces the earlier one, whereas Append throws for a component.
void Types::AddCall(std::string name, std::function<std::function<void(Object&)>(const Strings&)> read) { calls[std::move(name)] = std::move(read); }

const ComponentType* Types::Find(std::string_view name) const {
    auto found = byName.find(name);
    return found == byName.end() ? nullptr : &found->second;
}

const ComponentType* Types::Find(const std::type_info& type) const {
    auto found = byType.find(type);
    return found == byType.end() ? nullptr : found->second;
}

BoundCall Types::ReadCall(std::string_view text) const {
    auto words = Words(text);
    if (words.empty()) throw std::invalid_argument("A call has no name.");
    Strings arguments(words.begin() + 1, words.end());
    BoundCall bound;
    bound.Text = text;
    auto dot = words[0].find('.');
    if (dot == std::string::npos) {
        auto free = calls.find(words[0]);
        if (free == calls.end()) throw std::invalid_argument(Format("There is no call '{0}'.", words[0]));
        // The cast holds because Receiver gives the object itself when type is null; whoever uses
        // Make must pass such a receiver.
        bound.apply = [call = free->second(arguments)](Living& receiver) { call(static_cast<Object&>(receiver)); };
        return bound;
    }
    // 'Tab.Open 3' gives the type Tab, the call Open and the argument 3.
    bound.type = Find(std::string_view(words[0]).substr(0, dot));
    if (!bound.type) throw std::invalid_argument(Format("There is no component '{0}'.", words[0].substr(0, dot)));
    auto* call = bound.type->FindCall(std::string_view(words[0]).substr(dot + 1));
    if (!call) throw std::invalid_argument(Format("{0} has no call '{1}'.", bound.type->Name, words[0].substr(dot + 1)));
    bound.apply = [apply = call->Read(arguments)](Living& receiver) { apply(static_cast<Component&>(receiver)); };
    return bound;
}

Ref<Living> BoundCall::Receiver(Object& from) const {
    if (!type) return from;
    for (auto* object = &from; object; object = object->Parent())
        if (auto* component = type->On(*object)) return component;
    return from.World().Controller(*type);
}

void BoundCall::operator()(Object& from) const {
    auto receiver = Receiver(from);
    if (!receiver) return ClientLog.Error("{0}: nobody takes the call {1}", from.Path(), Text);
    try {
        Make(*receiver);
    } catch (...) { LogCaught(from.Path() + ", " + Text); }
}

}
