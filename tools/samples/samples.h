#pragma once

#include "platform/scene/world.h"

// The screens with made-up values, for whoever draws or shows them before the game fills them. They are no model for the game's own
// screens, which hold their parts by views: docs/screens.md.
namespace Qor::Samples {

void AddSamples(Platform::World& world);                                    // after the client's types and its content

// Shows "Loading", "Map" or "Battle" in place of the present sample.
void Show(Platform::World& world, std::string_view sample);

// Where the heroes are going.
struct Journey {
    explicit Journey(Platform::World&) {}
    std::string Element = "Dark";
};

// Closes when one of its buttons is touched, and then calls the answer with that button's name.
void Ask(Platform::World& world, std::string_view dialog, const std::string& title, const std::string& description,
         std::function<void(const std::string& button)> answer = {});

// Parts by name, below an object.
Platform::Object& At(const Platform::Object& root, std::string_view name);
void Write(const Platform::Object& root, std::string_view name, const std::string& text);
void Paint(const Platform::Object& root, std::string_view name, const std::string& sprite);
void OnTouch(const Platform::Object& root, std::string_view name, Platform::Living& owner, std::function<void()> call);

void RegisterMenuSamples(Platform::Types& types);
void RegisterBattleSample(Platform::Types& types);

}
