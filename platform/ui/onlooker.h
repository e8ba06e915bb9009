#pragma once

#include "platform/ui/input.h"

#include <string>
#include <string_view>
#include <vector>

namespace Qor::Platform {

// What a person in front of the display sees and can touch, for whoever plays without one. Objects are named by their plain
// name or "Parent/Name" ("DungeonSelector/CloseButton"); the nearest to the root counts that is switched on.
class Onlooker {
public:
    explicit Onlooker(World& world) : world(world) {}

    Object* Find(std::string_view name) const;                              // null when it isn't there
    Vec2 MiddleOf(const Object& object) const;                              // in pixels
    bool IsWithinReach(const Object& object) const;                         // a finger at its middle would touch it
    std::vector<Object*> Touchable() const;                                 // all buttons and fields that would answer
    bool CanTap(std::string_view name) const;                               // a button that would answer
    void Tap(const Object& object) const;                                   // in the next frame

    struct ReadText { std::string Key, Text; bool operator==(const ReadText&) const = default; };
    std::vector<ReadText> Texts() const;                                    // all that can be seen, by name; in dialogs by "Dungeon.Death/Title"
private:
    World& world;
};

}
