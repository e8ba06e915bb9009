#pragma once

#include "client/screens/menu/navigation.h"
#include "client/shell/action_blocker.h"
#include "tests/support/played_battle.h"

// The ways to all screens, by taps from the main menu. What begins with "?" is touched only when it is there; "<Panel" goes back
// while that is open.
struct TourStop {
    std::string Player, Name;                                                       // screen type, and the tab where there are several
    std::vector<std::string> Taps;
};
const std::vector<TourStop>& WholeTour();

struct Tour : PlayedBattle {
    const std::string Player;
    explicit Tour(const std::string& player) : PlayedBattle(player), Player(player) {}
    void TestBody() override {}

    // What went wrong at this stop; empty when it was reached and the way back worked. A folder gets its picture.
    std::string Visit(const TourStop& stop, const std::string& folder) {
        std::string last;
        try {
            for (auto& tap : stop.Taps) {
                if (tap.starts_with("<")) {
                    auto panel = Stage.World.Root.Search(tap.substr(1));
                    if (panel && panel->Active()) Stage.PressBack();
                    Settle();
                    continue;
                }
                bool isOptional = tap.starts_with("?");
                last = tap.substr(isOptional);
                if (isOptional && !CanTap(last)) continue;
                Stage.Tap(last);
                Settle();
            }
        } catch (const std::exception& error) {
            auto why = Qor::Format("{0}: no way at {1}: {2}", stop.Name, last, error.what());
            GoBack();
            return why;
        }
        if (!folder.empty()) Stage.SavePicture(folder + "/" + stop.Name + ".png");
        auto lines = Stage.Log.Take();
        if (!GoBack()) return stop.Name + ": no way back from " + Place();
        return lines.empty() ? "" : stop.Name + ": " + lines.front();
    }
private:
    void Settle() {
        Stage.Run(1.2);
        Stage.RunUntil([&] { return !Hub->ScreenHandler->ScreenChangeInProgress() && !Hub->ActionBlocker->IsOn(); }, 10);
        for (int slides = 0; slides < 5 && CanTap("Tutorials/OKButton"); slides++) {
            Stage.Tap("Tutorials/OKButton");
            Stage.Run(0.5);
        }
        Hub->ThrowFailure();
    }
    std::string Place() const { return Qor::Format("{0}, {1}", Hub->ScreenHandler->CurrentScreen(), Hub->ScreenHandler->CurrentWindowScreen()); }
    bool IsHome() const {
        auto& screens = *Hub->ScreenHandler;
        return screens.CurrentScreen() == Qor::Engine::ScreenType::MainMenuNavigation && screens.CurrentWindowScreen() == Qor::Engine::ScreenType::None &&
               Meta().Navigation->CurrentTab() == 2 && Hub->NotificationHandler->ActiveCount() == 0;
    }
    Qor::Client::MetaClient& Meta() const { return *Hub->MetaClient; }
    bool GoBack() {
        for (int presses = 0; presses < 12 && !IsHome(); presses++) {
            if (CanTap("Notifications/OkButton")) Stage.Tap("Notifications/OkButton");      // news that has to be read
            else Stage.PressBack();
            Stage.Run(0.8);
        }
        return IsHome();
    }
};
