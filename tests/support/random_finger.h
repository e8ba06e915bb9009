/*
 * Plays the whole client with random touches, keys, waits and disturbances, and finds out whether
 * the program stays usable and honest about what the player owns. Play repeats one step: wait
 * until something can be touched, check what the previous step led to, act once, then let some
 * frames pass. The checks throw, and Try turns that into a Failure with the latest actions. They
 * share touchedAt, left and the times counted in played, which the actions set and the checks
 * read. GoOn is meant to follow Play, to show that the state left behind is no dead end.
 */
#pragma once

#include "client/battle/battle_client.h"
#include "client/game/screen_player.h"
#include "client/screens/heroes/fusion_client.h"
#include "client/shell/action_blocker.h"
#include "client/shell/notification_handler.h"
#include "engine/battle/battle_engine.h"
#include "engine/player/hero_collection.h"
#include "platform/ui/button.h"
#include "platform/ui/input_field.h"
#include "platform/ui/screen.h"
#include "tests/support/belongings.h"
#include "tests/support/log_lines.h"
#include "tests/support/print.h"
#include "tests/support/started_program.h"

#include <random>
#include <set>
#include <thread>

// Somebody who touches whatever there is, by chance, for as long as a test wants. Days go by meanwhile, the line breaks, and the
// program is closed and started again.
struct RandomFinger : StartedProgram {
    static constexpr const char* Players[] = {"champion", "veteran", "apprentice", "new"};
    // The seed picks the player as well as the draws: 5 % 4 is 1, so seed 5 plays the veteran.
    explicit RandomFinger(uint32_t seed) : random(seed) { Start(Players[seed % 4]); }

    // The empty body makes this fixture a complete class, so a test can create one itself with a
    // seed of its choice.
    void TestBody() override {}
    struct Failure { std::string What, History; };
    using Outcome = std::optional<Failure>;                                 // nothing: all went well
    Outcome Play(int steps) {
        return Try([&] {
            for (int step = 0; step < steps; step++) {
                bool canTouch = WaitForSomething();
                // The log is looked at before canTouch, because an unexpected line tells more
                // about the cause than the fact that nothing can be touched.
                if (auto line = FirstUnexpected(); !line.empty()) throw std::runtime_error(line);
                if (!canTouch) throw std::runtime_error("nothing can be touched at " + Place());
                ExpectWhatHeLeft();
                ExpectNothingUnnamed();
                ExpectQuestions();
                if (Client->Quits()) Close();
                else if (Chance(4)) Disturb();
                else Touch();
                Run(std::uniform_real_distribution(0.05, 0.8)(random));
            }
            // The last touch is not compared with anything, and answers are quick again, so that
            // GoOn starts without a leftover delay.
            touchedAt.reset();
            Latency = 0;
        });
    }
    // Whatever he has done, somebody careful finds the way on: through the tutorial, and through another dungeon.
    Outcome GoOn() {
        return Try([&] {
            // Patience is counted in played time: 1800 seconds at 30 frames a second are 54,000
            // frames, however fast the machine gets through them.
            constexpr double patience = 1800, frame = 1.0 / 30;
            Qor::Client::ScreenPlayer careful(*Client, [&](const std::string& line) { history.push_back(line); });
            for (double seconds = 0; !careful.IsDone(); seconds += frame) {
                Frame(frame);
                careful.Look(frame);
                // Frames run faster than real time, but the server needs real time for a login.
                // Without this pause the 1800 seconds could be used up before it has answered.
                if (!Client->Hub().MetaClient) std::this_thread::sleep_for(std::chrono::milliseconds(1));      // the server answers
                if (seconds > patience) throw std::runtime_error("nobody finds a way on from " + Place());
            }
        });
    }
    std::set<std::string> Seen;                                             // screens and windows
    int64_t Days() const { return (Now - began) / dayMilliseconds; }
    int Starts = 1;                                                         // of the program
private:
    static constexpr int64_t dayMilliseconds = 86'400'000;
    using Object = Qor::Platform::Object;
    // A check anywhere below Play or GoOn can give up by throwing a std::exception. It ends the
    // run at that point, so the history still ends with the action that led there.
    template<class Work>
    Outcome Try(Work work) {
        try {
            work();
        } catch (const std::exception& error) {
            return Failure{error.what(), History()};
        }
        return {};
    }
    // The lower bound is one second, so most must be at least 1000.
    int64_t Time(int64_t most) { return std::uniform_int_distribution<int64_t>(1000, most)(random); }
    bool Chance(int percent) { return std::uniform_int_distribution(0, 99)(random) < percent; }
    Qor::Platform::World& World() { return Client->Device.World; }
    Qor::Platform::Input& Input() { return World().The<Qor::Platform::Input>(); }
    void Run(double seconds) {
        // Whole frames are played, so a rest counts as one more: 0.05 seconds take two frames.
        // ExpectAnswers looks after each of them, and thus this can throw.
        for (constexpr double frame = 1.0 / 30; seconds > 0; seconds -= frame) {
            Frame(frame);
            played += frame;
            ExpectAnswers(frame);
        }
    }

    // --- what happens to him ---

    void Disturb() {
        // Remembered for ExpectAnswers, which puts up with blocked touches for a while after a
        // disturbance.
        disturbedAt = played;
        switch (std::uniform_int_distribution(0, 4)(random)) {
            case 0:
                history.push_back("time");
                Now += Time(3 * dayMilliseconds);
                return;
            case 1:
                history.push_back("pause");
                // The clock jumps by up to six hours between pausing and going on. No frame runs
                // in between, so the client meets the whole gap at once when it wakes.
                World().Paused(true);
                Now += Time(dayMilliseconds / 4);
                return World().Paused(false);
            case 2: return BreakLine();
            case 3:
                // Drawn a second time, this ends the delay instead of choosing another, so slow
                // and quick stretches take turns.
                Latency = Latency > 0 ? 0 : Time(4000);
                return history.push_back(Qor::Format("answers take {0} ms", Latency));
            default: return Close();
        }
    }
    void BreakLine() {
        static constexpr const char* points[]{"auth", "C2S_Reconnect", "S2C_Reconnected", "S2C_Acknowledge", "S2C_HeartBeat"};
        auto* point = points[random() % std::size(points)];
        history.push_back(Qor::Format("line breaks at {0}", point));
        // The restart comes first, so that the fault goes into the script of the server that runs
        // from then on.
        if (Chance(50)) StartServerAgain();
        Server->Script().Faults.emplace(point, Qor::Sandbox::Fault::Drop);
    }
    void Close() {                                                          // and comes back up to two weeks later
        history.push_back("closed");
        // Belongings are noted only when the server knows everything, since what it has not heard
        // of yet may rightly be gone after a restart. If the login had not finished, an earlier
        // note stays and is compared later.
        if (Client->Hub().MetaClient && Client->ServerKnows()) left = Belongings(Player().State());
        if (Chance(50)) StartServerAgain();
        StartAgain();
        Starts++;
        Now += Time(14 * dayMilliseconds);
    }
    void ExpectWhatHeLeft() {                                               // what the server knew is there when he comes back
        if (!left || !Client->Hub().MetaClient) return;
        // Taking the note out of left makes this a single comparison per closing. Play calls it
        // before the next action, so he cannot have spent anything himself by then.
        auto lost = std::exchange(left, {})->LostIn(Belongings(Player().State()));
        if (!lost.empty()) throw std::runtime_error(Qor::Format("{0} {1} are lost since he closed the program.", lost[0].Amount, lost[0].What));
    }
    void ExpectNothingUnnamed() {
        // The glance is used up even when there is no login to compare with. Otherwise a later
        // step would hold it against changes that have nothing to do with that touch.
        auto before = std::exchange(touchedAt, {});
        if (!before || !Client->Hub().MetaClient) return;
        if (auto unnamed = before->Unnamed(Player().State()); !unnamed.empty()) throw std::runtime_error(unnamed.front());
    }

    // As long as there is a quick line, the server answers at once.
    void ExpectAnswers(double seconds) {
        constexpr double patience = 6, untilTheLineIsBack = 30;
        // While a fault is still waiting or answers are slow, the disturbance counts as going on.
        // The 30 seconds begin only when both are over.
        if (!Server->Script().Faults.empty() || Latency > 0) disturbedAt = played;
        bool isBlocked = Client->Hub().ActionBlocker->IsOn() && played - disturbedAt > untilTheLineIsBack;
        // Counts only an unbroken stretch, as one free frame sets it back to zero. With the 30
        // seconds before it, touches must be blocked for about 36 played seconds before this
        // fails.
        blocked = isBlocked ? blocked + seconds : 0;
        if (blocked > 0.5) std::this_thread::sleep_for(std::chrono::milliseconds(10));                  // on a busy machine it needs some time
        if (blocked > patience) throw std::runtime_error(Qor::Format("Touches are blocked at {0}", Place()));
    }
    // A battle goes on, or asks for something.
    void ExpectQuestions() {
        constexpr double patience = 60;
        auto& hub = Client->Hub();
        auto& battle = hub.Game.BattleEngine();
        // Room and turn together show progress, as the turn number alone could be the same in two
        // rooms. Without a battle the pair is 0, 0.
        auto turn = battle ? std::pair(battle->CurrentRoomIndex, battle->State().GetTurnIndex()) : std::pair(0, 0);
        Qor::Platform::Onlooker eyes(World());
        // Outside a battle this is true at once, so askedAt keeps up with played and a new battle
        // starts with the full 60 seconds.
        bool isAsked = !hub.BattleClient || Qor::Client::NextTouch(*hub.BattleClient, eyes) || hub.NotificationHandler->ActiveCount() > 0 ||
                       hub.ScreenHandler->CurrentWindowScreen() != Qor::Engine::ScreenType::None;
        // While something is asked, lastTurn is not brought up to date. That does no harm, because
        // askedAt is set in either case.
        if (isAsked || std::exchange(lastTurn, turn) != turn) askedAt = played;
        if (played - askedAt > patience) throw std::runtime_error(Qor::Format("A battle asks for nothing at {0}", Place()));
    }

    // --- what he does ---

    std::vector<Object*> Touchable() { return Qor::Platform::Onlooker(World()).Touchable(); }
    bool WaitForSomething() {
        // Run plays half a second between two looks, so ExpectAnswers goes on checking and may
        // report blocked touches before the patience is over.
        for (Patience patience; !patience.IsOver(); Run(0.5))
            if (!Touchable().empty()) return true;
        return false;
    }
    // The list must not be empty, or size() - 1 would wrap around. Touches are counted by path, so
    // an object that is built anew under the same path keeps its count.
    Object& ChooseOf(const std::vector<Object*>& all) {                    // what is new attracts him
        Object* chosen = nullptr;
        for (int looks = 0; looks < 4; looks++) {
            auto* next = all[std::uniform_int_distribution<size_t>(0, all.size() - 1)(random)];
            // Of four draws the one touched least wins, and the earlier one on a tie. Counts of 3,
            // 0, 0 and 5 choose the second. The same object may be drawn more than once.
            if (!chosen || touched[next->Path()] < touched[chosen->Path()]) chosen = next;
        }
        touched[chosen->Path()]++;
        return *chosen;
    }
    // Touch adds this count to the glance's numbers, because the marks show on the heroes and not
    // as a figure that could be read.
    int64_t ChosenHeroes() const {                                          // to be given up for another: they wear a mark
        auto& fusion = Client->Hub().MetaClient->FusionClient;              // null while the login goes on
        auto isChosen = [&](auto& hero) { return fusion && fusion->IsFusionSacrifice(hero); };
        return std::ranges::count_if(Player().HeroCollection().CollectedHeroes(), isChosen);
    }
    Object& ChooseNext() {                                                  // in a battle he mostly plays on
        auto& battle = Client->Hub().BattleClient;
        // NextTouch may find nothing, and then he picks from everything touchable, as he does in
        // the other 40 percent.
        auto* move = battle && Chance(60) ? Qor::Client::NextTouch(*battle, Qor::Platform::Onlooker(World())) : nullptr;
        return move ? *move : ChooseOf(Touchable());
    }
    void Touch() {
        auto& screens = *Client->Hub().ScreenHandler;
        Seen.insert(Qor::Format("{0}", screens.CurrentScreen()));
        Seen.insert(Qor::Format("{0}", screens.CurrentWindowScreen()));
        // One draw decides the whole gesture: 0 to 7 press the back key, 8 to 10 drag up or down,
        // 11 to 13 drag sideways, and the rest just touch. Odd numbers move by +50 and even ones
        // by -50 in each of six frames, so 9 moves Y by 300 in all.
        int chance = std::uniform_int_distribution(0, 99)(random);
        if (Client->Hub().MetaClient) {
            // The glance has to be taken before the input, while the screen still shows what the
            // touch will do and the state is unchanged.
            touchedAt.emplace(Player().State(), Qor::Platform::Onlooker(World()));
            touchedAt->Numbers.insert(ChosenHeroes());
        }
        if (chance < 8) {
            if (touchedAt) touchedAt->Numbers.clear();                      // this key costs nothing, whatever can be read
            history.push_back("back");
            Input().PressKey(Qor::Platform::Key::Back);
            // A frame has to pass between pressing and releasing, or the world would never see the
            // key held down.
            Frame();
            return Input().ReleaseKey(Qor::Platform::Key::Back);
        }
        if (Touchable().empty()) return;
        auto& object = ChooseNext();
        if (touchedAt) touchedAt->Touch(object);
        if (object.Path().starts_with("/Interface/UrgentNotifications")) touchedAt.reset();        // a purchase goes on with what he wanted it for
        history.push_back(object.Path());
        bool takesText = object.TryGet<Qor::Platform::InputField>();        // it may go with the touch
        // The place is worked out before the first frame, since the object may be gone after it.
        // The second touch below uses the same place and hits whatever is there by then.
        auto at = Qor::Platform::Onlooker(World()).MiddleOf(object);
        Input().Press(at);
        Frame();
        for (int way = 0; chance < 14 && way < 6; way++) {
            (chance < 11 ? at.Y : at.X) += chance % 2 ? 50.0f : -50.0f;
            Input().Move(at);
            Frame();
        }
        Input().Release(at);
        if (takesText) return Write();
        if (!Chance(20)) return;
        history.push_back("again, at once");
        Frame();
        Input().Press(at);
        Frame();
        Input().Release(at);
    }
    void Write() {
        // These try an unfinished placeholder, markup, blanks, other scripts and a word too long
        // for most fields.
        static constexpr const char* texts[]{"Mira", "12", "{0} of {1", "<b><color=red>", "  ", "Grüße, 你好 🙂",
                                            "%s%n'; --", "wwwwwwwwwwwwwwwwwwwwwwwwwwwwwwwwwwwwwwwwwwwwwwwwwwwwwwwwwwww"};
        // Lets the release of the touch take effect first, so that the field is ready for the
        // text.
        Frame();
        Input().Type(texts[random() % std::size(texts)]);
        Input().PressKey(Qor::Platform::Key::Enter);
        Frame();
        Input().ReleaseKey(Qor::Platform::Key::Enter);
    }

    // --- what is told of it ---

    std::string Place() const {
        auto& hub = Client->Hub();
        // There is no screen handler this early, so nothing below could be asked.
        if (!hub.ScreenHandler) return "the login";
        return Qor::Format("{0}, window {1}{2}{3}; {4}", hub.ScreenHandler->CurrentScreen(), hub.ScreenHandler->CurrentWindowScreen(),
                           hub.ActionBlocker->IsOn() ? ", waiting for an answer" : "", Client->ServerKnows() ? "" : ", the server does not know all",
                           hub.BattleClient ? hub.BattleClient->DescribeEvents() : "no battle");
    }
    std::string FirstUnexpected() {
        constexpr std::string_view late = " : activeTransaction ";          // a purchase is answered after he closed the program, or twice
        // Taking the lines empties the log, so each is judged once. An empty result means that
        // neither the log nor the server has anything to say.
        for (auto& line : log.Take())
            if (!line.starts_with("Before the failure") && line.find(late) == line.npos) return line;
        auto& complaint = Server->Script().Complaint;
        return complaint.empty() ? "" : "The server complains: " + complaint;
    }
    std::string History() const {
        std::string last;
        // With 30 entries this starts at 5 and tells the last 25. The comparison comes before the
        // subtraction because an unsigned size would wrap around.
        for (size_t i = history.size() > 25 ? history.size() - 25 : 0; i < history.size(); i++) last += "\n  " + history[i];
        return last;
    }
    LogLines log;
    const int64_t began = Now;
    std::optional<Belongings> left;                                         // when he closed the program
    std::optional<Glance> touchedAt;                                        // before the last touch
    // Starting at -100 puts the last disturbance more than 30 seconds back, so blocked touches
    // count from the first frame.
    double played = 0, disturbedAt = -100, blocked = 0, askedAt = 0;        // seconds
    std::pair<int32_t, int32_t> lastTurn;                                   // a battle's room and turn
    std::mt19937 random;
    std::map<std::string, int> touched;
    std::vector<std::string> history;
};
