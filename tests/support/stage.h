#pragma once

#include "platform/ui/input.h"
#include "platform/ui/screen.h"
#include "platform/ui/onlooker.h"
#include "tests/support/log_lines.h"
#include "tests/support/print.h"

#include <functional>
#include <string>
#include <string_view>
#include <vector>

// A scene without a window: frames as long as a test wants, a finger, and what a player would read. Objects are named by their
// plain name or "Parent/Name" ("DungeonSelector/CloseButton"); the nearest to the root counts; for a tap, the nearest that is seen.
class Stage {
public:
    explicit Stage(Qor::Platform::Vec2 pixels = Qor::Platform::Screen::Least);
    LogLines Log;
    Qor::Platform::World World;
    Qor::Platform::Object& Canvas;

    void Frame(double seconds = 1.0 / 60) { World.Frame(seconds); }
    void Run(double seconds);                                               // in frames of a sixtieth
    bool RunUntil(const std::function<bool()>& condition, double seconds = 10);      // at most so long; false when it never came true

    Qor::Platform::Object& At(std::string_view name) const;                 // std::invalid_argument when there is none
    void Tap(std::string_view name);                                        // once it rests; std::logic_error when something else lies in front
    // Touches the middle of the object, passes each of the points in canvas units from there, and lets go at the last.
    void Drag(std::string_view name, const std::vector<Qor::Platform::Vec2>& path, double secondsEach = 0.1);
    void Tap(const Qor::Platform::Object& object);                          // at its middle, whatever lies there, once that rests
    void TapTwice(std::string_view name, double secondsApart = 0.1) { TapTwice(ToTouch(name), secondsApart); }
    void TapTwice(const Qor::Platform::Object& object, double secondsApart = 0.1);    // the second time at the same place, whatever has come there
    void TapAt(Qor::Platform::Vec2 point);                                  // in pixels from the lower left corner
    void Drag(const Qor::Platform::Object& object, const std::vector<Qor::Platform::Vec2>& path, double secondsEach = 0.1);
    bool IsWithinReach(const Qor::Platform::Object& object) const { return eyes.IsWithinReach(object); }
    void PressBack();

    using ReadText = Qor::Platform::Onlooker::ReadText;
    std::vector<ReadText> Texts() const { return eyes.Texts(); }           // all that can be seen, by name; in dialogs by "Dungeon.Death/Title"
    std::string TextOf(std::string_view name) const;                        // empty when it cannot be seen
    void SavePicture(const std::string& file);                              // what can be seen now, as a PNG
private:
    Qor::Platform::Vec2 Rest(const Qor::Platform::Object& object);          // until a person can have seen it there; its middle
    Qor::Platform::Object& ToTouch(std::string_view name) const;
    Qor::Platform::Input& input;
    Qor::Platform::Screen& screen;
    Qor::Platform::Onlooker eyes{World};
};
