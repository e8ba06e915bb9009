#pragma once

#include "platform/ui/input_field.h"
#include "tests/support/played_battle.h"

#include <random>
#include <set>

// Somebody who touches whatever there is, by chance, for as long as a test wants.
struct RandomFinger : PlayedBattle {
    static constexpr const char* Players[] = {"champion", "veteran", "apprentice", "new"};
    explicit RandomFinger(uint32_t seed) : PlayedBattle(Players[seed % 4]), isNew(seed % 4 == 3), began(World.Clock.Now), random(seed) {}

    void TestBody() override {}
    struct Failure { std::string What, History; };
    std::optional<Failure> Play(int steps) {                                // nothing: all went well
        try {
            if (isNew) Stage.RunUntil([&] { return Hub->IsRunning; }, 20);      // his game begins with a story
            else Begin();
            for (int step = 0; step < steps; step++) {
                if (Chance(3)) Disturb();
                else Touch();
                Stage.Run(std::uniform_real_distribution(0.05, 0.8)(random));
                Hub->ThrowFailure();
                if (auto line = FirstUnexpected(); !line.empty()) return Failure{line, History()};
                if (!WaitForSomething()) return Failure{"nothing can be touched at " + Place(), History()};
            }
        } catch (const std::exception& error) {
            return Failure{error.what(), History()};
        }
        return {};
    }
    std::string Place() const {
        auto& screens = *Hub->ScreenHandler;
        return Qor::Format("{0}, window {1}; {2}", screens.CurrentScreen(), screens.CurrentWindowScreen(), Hub->BattleClient ? State() : "no battle");
    }
    std::set<std::string> Seen;                                             // screens and windows
    int64_t Days() const { return (World.Clock.Now - began) / dayMilliseconds; }
private:
    static constexpr int64_t dayMilliseconds = 86'400'000;
    bool Chance(int percent) { return std::uniform_int_distribution(0, 99)(random) < percent; }
    // Time goes by, the game is out of sight for a while, or answers come late.
    void Disturb() {
        switch (std::uniform_int_distribution(0, 2)(random)) {
            case 0:
                history.push_back("time");
                World.Clock.Now += std::uniform_int_distribution<int64_t>(1000, 3 * dayMilliseconds)(random);
                return;
            case 1:
                history.push_back("pause");
                Stage.World.Paused(true);
                World.Clock.Now += std::uniform_int_distribution<int64_t>(1000, dayMilliseconds / 4)(random);
                return Stage.World.Paused(false);
            default:
                history.push_back(LineIsDown ? "line is back" : "line breaks");
                LineIsDown = !LineIsDown;
        }
    }
    using Object = Qor::Platform::Object;
    void Collect(Object& object, std::vector<Object*>& found) const {
        for (auto& child : object.Children()) {
            if (!child->ActiveSelf()) continue;
            auto* button = child->TryGet<Qor::Platform::Button>();
            if (button && button->IsInteractable() && Stage.IsWithinReach(*child)) found.push_back(child.Get());
            Collect(*child, found);
        }
    }
    std::vector<Object*> Touchable() const {
        std::vector<Object*> found;
        Collect(Stage.World.Root, found);
        return found;
    }
    bool WaitForSomething() {
        if (auto field = Stage.World.Root.Search("PlayerNameInput"); field && field->Active()) return true;     // there he writes
        for (int halfSeconds = 0; halfSeconds < 80; halfSeconds++) {
            if (!Touchable().empty()) return true;
            Stage.Run(0.5);
            if (halfSeconds > 10) LineIsDown = false;                       // he waits for the server
        }
        return false;
    }
    void Touch() {
        Seen.insert(Qor::Format("{0}", Hub->ScreenHandler->CurrentScreen()));
        Seen.insert(Qor::Format("{0}", Hub->ScreenHandler->CurrentWindowScreen()));
        auto field = Stage.World.Root.Search("PlayerNameInput");
        if (field && field->Active()) {
            auto& name = *field->Get<Qor::Platform::InputField>();
            name.SetText("Mira");
            name.OnEndEdit(name.GetText());
        }
        int chance = std::uniform_int_distribution(0, 99)(random);
        if (chance < 8) {
            history.push_back("back");
            return Stage.PressBack();
        }
        auto all = Touchable();
        if (all.empty()) return;
        auto& object = *all[std::uniform_int_distribution<size_t>(0, all.size() - 1)(random)];
        history.push_back(object.Path());
        if (chance < 14) return Stage.Drag(object, {{0, chance % 2 ? 300.0f : -300.0f}});
        Stage.Tap(object);
    }
    std::string FirstUnexpected() {
        for (auto& line : Stage.Log.Take())
            if (!line.starts_with("Before the failure")) return line;
        return "";
    }
    std::string History() const {
        std::string last;
        for (size_t i = history.size() > 25 ? history.size() - 25 : 0; i < history.size(); i++) last += "\n  " + history[i];
        return last;
    }
    const bool isNew;
    const int64_t began;
    std::mt19937 random;
    std::vector<std::string> history;
};
