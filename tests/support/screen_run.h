/*
 * Runs the real client on a stage without a server, with answers that come from the small game.
 * Each frame of the stage moves the game's clock, starts the coroutines the rules asked for and
 * then lets Answer deal with what was sent. A test creates the run, calls Begin to reach the main
 * menu, and goes on through Stage, Hub and Meta.
 */
#pragma once

#include "client/game/types.h"
#include "client/screens/meta_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/event_pump.h"
#include "client/shell/screen_handler.h"
#include "platform/audio/audio.h"
#include "platform/content/content.h"
#include "platform/net/network.h"
#include "platform/storage/preferences.h"
#include "tests/support/answered_run.h"
#include "tests/support/fresh_folder.h"
#include "tests/support/stage.h"

// The client of one login on a stage, with the small game behind it. The game's clock goes on with the frames.
struct ScreenRun : AnsweredRun {
    FreshFolder Folder;
    Qor::Platform::NetworkAccess Network;
    Qor::Platform::Preferences Preferences{Folder / "preferences"};
    // Shared by all runs and read when Stage is built, so a test has to set it beforehand, and it
    // stays for later runs.
    static inline Qor::Platform::Vec2 Display = Qor::Platform::Screen::Least;
    ::Stage Stage{Display};
    // Declared after the stage, the preferences and the network it is given, so it is destroyed
    // before them.
    std::unique_ptr<Qor::Client::ClientHandler> Hub;

    explicit ScreenRun(const std::string& player = "veteran", const PlayerChange& change = {}) : AnsweredRun(player, change) {
        Qor::Client::RegisterClientTypes(Stage.World);
        Stage.World.The<Qor::Platform::Content>().AddFolder("content");
        Stage.World.Poll.Add([this] {
            // Rounded to whole milliseconds: a frame of 0.0333 seconds adds 33. The unscaled time
            // is used, so slowed or hurried animations do not change the game's clock.
            World.Clock.Now += int64_t(double(Stage.World.Time.UnscaledDelta) * 1000 + 0.5);
            // The list is emptied before the routines start, so one that asks for another does not
            // disturb the loop.
            for (auto& routine : std::exchange(World.Callbacks.Started, {})) Stage.World.Coroutines.Start("Beside the rules", std::move(routine));
            Answer();
        });
        Stage.World.The<Qor::Platform::Audio>().Played.Add([](auto& group, auto& options) {            // no name is misspelt
            auto file = "content/sounds/" + group + (options.Variation.empty() ? "" : "/" + options.Variation);
            EXPECT_TRUE(std::filesystem::exists(file) || std::filesystem::exists(file + ".ogg")) << file;
        });
        Hub = std::make_unique<Qor::Client::ClientHandler>(Qor::Client::HubNeeds{Stage.World, Game, Preferences, Network});
        // Set only now, because it looks into Hub, which is empty until the line above.
        World.Callbacks.Screen = [this] { return Hub->ScreenHandler->CurrentScreen(); };
        Hub->EventPump->Now = [] { return std::chrono::steady_clock::time_point(); };                   // a busy machine changes nothing
    }

    bool KnowsTheNews = true;                                               // else it opens by itself in the main menu
    void Begin() {                                                          // until the main menu is there
        // The marks for news are saved through Meta, so it has to exist, and they must be there
        // before the main menu looks for them.
        Stage.RunUntil([&] { return Hub->MetaClient != nullptr; });
        constexpr auto farAhead = "9000000000000";
        for (auto* news : {"fair", "sale"})
            if (KnowsTheNews) Meta().SaveLocalString(std::string("liveops_event_seen-") + news, farAhead);
        auto isThere = [&] {
            // Asked on each try, so a failed login shows its own error instead of a main menu that
            // never came.
            Hub->ThrowFailure();
            return Hub->IsRunning && Hub->ScreenHandler->CurrentScreen() == Qor::Engine::ScreenType::MainMenuNavigation &&
                   !Hub->ScreenHandler->ScreenChangeInProgress();
        };
        ASSERT_TRUE(Stage.RunUntil(isThere, 20)) << "The main menu never came.";
    }
    Qor::Client::MetaClient& Meta() { return *Hub->MetaClient; }
};
