#pragma once

#include "client/shell/notification.h"
#include "client/shell/share.h"
#include "engine/battle/battle_hero.h"
#include "tests/support/belongings.h"
#include "tests/support/tour.h"

#include <atomic>
#include <iostream>
#include <set>

#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

// Hasty fingers. Wherever somebody is, the whole program is copied for each button, and each copy makes one gesture: a tap, a second
// one soon after, the back key after it, another button at the same time, or with the answer lost. What he had before and after is
// compared with what he could read. Prints a line for everything that he would complain about.

// --- what all copies know of each other ---

struct Explored {
    std::atomic<int> Gestures, Complaints;
    std::atomic<uint8_t> Tried[1 << 24];                                    // by a hash of place, button and gesture
    bool IsNew(const std::string& what) { return !Tried[std::hash<std::string>()(what) % std::size(Tried)].exchange(1); }
};
inline Explored& AllExplored =
    *static_cast<Explored*>(mmap(nullptr, sizeof(Explored), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0));

template<class Work>
void InACopy(std::vector<pid_t>& copies, Work work) {
    constexpr size_t most = 6;                                              // at the same time, of one process
    if (copies.size() == most) {
        waitpid(copies.front(), nullptr, 0);
        copies.erase(copies.begin());
    }
    std::cout.flush();
    pid_t copy = fork();
    if (copy) return copies.push_back(copy);
    work();
    std::cout.flush();
    _exit(0);
}

// --- one gesture ---

struct Gesture {
    const char* Name;
    double SecondTapAfter = 0, BackAfter = 0;                               // seconds; 0: not at all
    bool WithNeighbour = false, AnswerIsLost = false;
};
inline constexpr Gesture Gestures[]{
    {"a tap"},
    {"two taps at once", 0.05},
    {"two taps, 0.2 s apart", 0.2},
    {"two taps, 0.4 s apart", 0.4},
    {"two taps, 0.7 s apart", 0.7},
    {"a tap, then the back key", 0, 0.5},
    {"a tap and the next button with it", 0, 0, true},
    {"a tap whose answer gets lost", 0, 0, false, true},
};

struct Explorer : Tour {
    using Tour::Tour;
    using Object = Qor::Platform::Object;

    void Explore(const std::string& way, int depth) {
        auto buttons = eyes.Touchable();
        std::vector<pid_t> copies;
        std::string place = PlaceNow();
        for (size_t i = 0; i < buttons.size(); i++)
            for (auto& gesture : Gestures) {
                bool mayLeadOn = &gesture == Gestures && depth > 1;
                auto what = Qor::Format("{0}|{1}|{2}|{3}", place, buttons[i]->Path(), gesture.Name, mayLeadOn ? depth : 1);
                if (!AllExplored.IsNew(what)) continue;
                AllExplored.Gestures++;
                InACopy(copies, [&] {
                    auto next = Qor::Format("{0} > {1}", way, buttons[i]->Path());
                    try {
                        Make(gesture, *buttons[i], *buttons[(i + 1) % buttons.size()], next);
                    } catch (const std::exception& error) {
                        Complain(next, gesture, error.what());
                    }
                    if (mayLeadOn && PlaceNow() != place && MayGoOn()) Explore(next, depth - 1);
                });
            }
        for (auto copy : copies) waitpid(copy, nullptr, 0);
    }
    // To the end of a battle, and tries everything out at each of its moments.
    void FightOn(const std::string& way, int depth) {
        std::set<std::string> known;
        fight = way;
        for (int moves = 0; moves < 300; moves++) {
            if (!Stage.RunUntil([&] { return IsAsked(); }, 40)) throw std::runtime_error("The battle asks for nothing: " + State());
            Stage.Run(0.5);
            if (known.insert(PlaceNow()).second) Explore(PlaceNow(), depth);
            if (IsOver()) return;
            if (moves % 5 == 4) Game.BattleEngine()->FillSkillEnergy();     // which is a moment of its own
            MoveOn();
        }
        throw std::runtime_error("The battle never ends.");
    }
private:
    bool IsAsked() const {
        bool hasWindow = Hub->ScreenHandler->CurrentWindowScreen() != Qor::Engine::ScreenType::None;
        return IsOver() || CanMove() || Hub->NotificationHandler->IsAsking() || hasWindow;
    }
    void MoveOn() {
        for (auto* answer : {"UseCurrencyButton", "NoButton", "CancelButton", "OkButton"})          // the party has fallen
            if (eyes.CanTap(answer) && (answer != std::string("UseCurrencyButton") || falls++ == 0)) return Stage.Tap(answer);
        if (CanMove()) TapMove();
    }
    void Make(const Gesture& gesture, Object& button, Object& neighbour, const std::string& way) {
        isTold = false;
        Hub->ActionBlocker->OnPatienceEnds = [&] { isTold = true; };
        if (gesture.AnswerIsLost) OnTheWay = [lost = false](auto&) mutable { return std::exchange(lost, true); };
        auto& share = Stage.World.The<Qor::Client::Share>();
        share.Folder = Folder / Qor::Format("{0}", getpid());
        std::filesystem::create_directory(share.Folder);

        auto at = eyes.MiddleOf(button);
        auto before = Look(), first = before;
        before.Touch(button);
        Touch(at);
        if (gesture.WithNeighbour) Touch(eyes.MiddleOf(neighbour));
        if (gesture.SecondTapAfter > 0) {
            constexpr double readingTime = 0.25;                            // what has come since then he cannot have read
            double unread = std::min(gesture.SecondTapAfter, readingTime);
            Stage.Run(gesture.SecondTapAfter - unread);
            auto between = Look();
            Stage.Run(unread);
            if (gesture.SecondTapAfter > unread) {
                Judge(before, way, gesture);
                before = between;
            }
            Touch(at);
        }
        bool goesBack = gesture.BackAfter > 0;
        if (goesBack) {
            Stage.Run(gesture.BackAfter);
            Judge(before, way, gesture);
            before = Look();
            Stage.PressBack();
        }
        for (int looks = 0; looks < 6; looks++) {                           // what goes on costing names each price
            if (goesBack) before.Numbers.clear();                           // this key costs nothing, whatever can be read
            Stage.Run(0.5);
            Judge(before, way, gesture);
            before = Look();
        }
        if (!WaitForSomething(gesture.AnswerIsLost ? 25 : 6) && !isTold) Complain(way, gesture, "nothing leads on: " + State());
        if (isTold) {                                                       // he begins anew with what the server has
            auto kept = Qor::Pb::Read<Qor::Pb::Game::PlayerState>(ServerState);
            for (auto& complaint : first.Unnamed(kept)) Complain(way, gesture, complaint);
        }
        for (auto& line : Stage.Log.Take()) Complain(way, gesture, line);
        auto stale = gesture.AnswerIsLost ? "" : Stale();                   // some news is shown with its answer
        if (!stale.empty()) Complain(way, gesture, stale);
    }
    void Touch(Qor::Platform::Vec2 at) {
        auto& input = Stage.World.The<Qor::Platform::Input>();
        input.Press(at);
        Stage.Frame();
        input.Release(at);
        Stage.Frame();
    }
    bool MayGoOn() const { return Hub->BattleClient ? IsAsked() : !eyes.Touchable().empty(); }
    bool WaitForSomething(double seconds) {
        constexpr double longestTurn = 30;
        for (int panels = 0; panels < 3 && Hub->BattleClient; panels++) {   // one may lie over the table
            if (Stage.RunUntil([&] { return MayGoOn(); }, longestTurn)) return true;
            Stage.PressBack();
        }
        return Stage.RunUntil([&] { return MayGoOn(); }, seconds);
    }

    // --- what he says to it ---

    Glance Look() const { return {Game.Player().State(), eyes}; }
    void Judge(const Glance& before, const std::string& way, const Gesture& gesture) {
        Hub->ThrowFailure();
        for (auto& complaint : before.Unnamed(Game.Player().State())) Complain(way, gesture, complaint);
    }
    void Complain(const std::string& way, const Gesture& gesture, const std::string& why) {
        AllExplored.Complaints++;
        auto line = Qor::Format("{0}: {1}: {2}\n", way, gesture.Name, why);
        if (write(STDOUT_FILENO, line.data(), line.size()) < 0) std::abort();                   // whole, whoever else writes
    }
    std::string PlaceNow() const {
        auto& screens = *Hub->ScreenHandler;
        std::string dialogs;
        for (auto& dialog : Stage.World.Root.AllInChildren<Qor::Client::Notification>())
            if (!dialog->IsClosing()) dialogs += " " + dialog->Data().Id.StringValue();
        auto who = Qor::Format("{0} {1} {2}", Player, Game.Player().GetTutorialStage(), fight);
        return Qor::Format("{0} {1} {2}{3}{4}", who, screens.CurrentScreen(), screens.CurrentWindowScreen(), dialogs, Moment());
    }
    std::string Moment() const {                                            // of a battle
        if (!Hub->BattleClient || !Game.BattleEngine()) return "";
        if (CanOpenChest()) return " at a chest";
        auto& shown = Hub->BattleClient->Shown;
        bool canCast = false;
        for (auto* hero : Game.BattleEngine()->HeroObjects()) canCast |= hero->CanUseSpecialAbility(shown.Hand);
        return Qor::Format("{0}{1}{2}", shown.Hand.CardCount() > 0 ? " with a hand" : " before the cards", canCast ? " and an ability" : "",
                      shown.RoomIndex == shown.Rooms ? " in the last room" : "");
    }
    bool isTold = false;                                                    // that no answer comes
    std::string fight;                                                      // empty outside
    int falls = 0;
};
