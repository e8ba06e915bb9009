// Somebody who does whatever the rules let him do, through months of the clock: random_player [steps [first seed [seeds]]].
// Each of his visits is repeated by a second login from the state before it, as the server does it: every request has to change
// the player in the same way, to the byte. The run ends at the first exception, lock or difference, and tells the way there.
#include "bench/random_player/actions.h"
#include "core/format.h"
#include "engine/player/records.h"
#include "engine/rules/events/event_engine.h"
#include "protocol/compare.h"
#include "protocol/config.h"
#include "sandbox/game_data.h"
#include "tests/support/auto_player.h"

#include <gtest/gtest.h>

#include <iostream>

using namespace Qor;
using namespace Qor::Engine;

// The rows again and again, each for so many days and the last of them for nothing.
template<class Row>
static void Split(std::vector<std::shared_ptr<Row>>& rows, int64_t days) {
    constexpr int64_t Day = 86'400'000;
    auto first = rows.at(0);
    rows.clear();
    int64_t start = TestClock().Now / Day * Day - 3 * Day;
    for (int number = 1; number < 40; number++, start += days * Day) {
        auto& row = *rows.emplace_back(std::make_shared<Row>(*first));
        auto date = [](int64_t time) { return DateOf(time).ToString() + " 00:00:00"; };
        if (number > 1) row.Id = Format("{0}-{1}", first->Id, number);
        row.EndDate = date(start + (days - 1) * Day);
        if constexpr (requires { row.StartDate; }) row.StartDate = date(start);
        if constexpr (requires { row.StartDateMs; }) row.StartDateMs = start, row.EndDateMs = start + (days - 1) * Day;
    }
}

namespace {

// Whatever takes months comes in days, and in all its ways.
struct HurriedGame : SmallGame {
    HurriedGame() {
        for (auto& portal : Config->PortalEvents)
            if (portal->Id == "gold_portal") portal->Entries = 0, portal->TimeOpen = 120;      // the other one is closed by its runs
        Split(Config->Mazes, 9);
        Split(Config->PvpSeasons, 14);
        Split(Config->GuildBossEvents, 7);
    }
};

struct Counts : std::map<std::string, int32_t> {
    void Tell(const char* title) const {
        std::cout << title;
        for (const char* between = " "; auto& [name, count] : *this) std::cout << std::exchange(between, ", ") << count << " " << name;
        std::cout << "\n";
    }
};

class RandomPlayer {
public:
    RandomPlayer(int32_t seed, Counts& actions, Counts& requests)
        : noise(Format("player {0}", seed)), game(std::make_unique<PlayedGame>(world, NewAccount(seed))), actions(actions),
          requests(requests) {}

    void Play(size_t count) {
        while (steps.size() < count) Visit();
    }
    std::string LastSteps() const {
        std::string text;
        for (size_t i = steps.size() > 25 ? steps.size() - 25 : 0; i < steps.size(); i++) text += Format("\n  {0} {1}", i, steps[i]);
        return text;
    }
private:
    // Every fourth is new to the game; the others have come differently far.
    Account NewAccount(int32_t seed) const {
        auto state = Pb::Read<Pb::Game::PlayerState>(Sandbox::PlayerBytes(seed % 4 ? "veteran" : "new"));
        if (seed % 4 == 1) {
            state.DungeonProgression.clear();
            for (auto& area : world.Config->Areas)
                for (auto& id : area->DungeonIds)
                    if (noise["way"].Below(100) > int32_t(state.DungeonProgression.size()))
                        AddRecord(state.DungeonProgression, &Pb::Game::DungeonProgressionState::DungeonId, id).DungeonState =
                            Pb::Game::DungeonProgressionState::ProgressionState::Completed;
        }
        auto messages = Sandbox::Messages();
        for (auto* name : {"S2C_ProductList", "S2C_HighlightedRareSummons", "S2C_DynamicEventInit"})
            messages.erase(name); // a device remembers them from one visit to the next
        return {Pb::Write(state), Sandbox::Neighbours(messages, *world.Config)};
    }

    // From one quiet moment to the next.
    void Visit() {
        constexpr size_t patience = 2000;
        size_t first = steps.size();
        world.Clock.Pass(1); // what the last second has left for the next one
        auto& others = game->Server.Others;
        game->Tell(others.Take(Pb::Messages::C2S_GameStarted(), game->Game.Player().State())); // what a login brings
        if (others.Guild) game->Tell(Sandbox::Say(Pb::Messages::S2C_GuildStateChanged{.GuildState = others.Guild}));
        Greet(*game, first);
        Account before = game->Server.Copy();
        before.State = game->Game.Player().SerializeToBytes();
        int64_t start = world.Clock.Now;
        do {
            steps.emplace_back("...");
            steps.back() = Step(*game, steps.size() - 1);
            actions[steps.back().substr(0, steps.back().find(':'))]++;
        } while (!game->IsAtRest() && steps.size() < first + patience);
        if (!game->IsAtRest()) throw std::runtime_error("The player never gets out of it.");

        int64_t end = std::exchange(world.Clock.Now, start);
        auto server = Repeat(std::move(before), first);
        if (noise["login"][int32_t(first)].WithPercentage(10)) game = std::move(server); // he goes on from there
        server.reset();
        CurrentLocalization = &game->Game.Metagame();
        world.Clock.Now = end;
    }

    // Both logins begin with the same news, and with what screens and logins catch up on.
    void Greet(PlayedGame& played, size_t visit) const {
        Turn turn(played, noise["news"][int32_t(visit)]);
        played.Game.Random = turn.Rules.Random = RandomState(noise["device"][int32_t(visit)]); // the server takes these draws as they come
        turn.Rules.EventEngine->RefreshEventDungeonLocks();
        for (auto& news : ServerNews()) news.Take(turn);
        played.Settle();
        played.Forget();
        if (!played.IsAtRest()) throw std::runtime_error("The player can't come back.");
    }

    // What was done, and what it led to.
    std::string Step(PlayedGame& played, size_t number) {
        Turn turn(played, noise[int32_t(number)]);
        std::string name = "nothing";
        try {
            if (!played.Dialogs.empty() && turn.Chance(70))
                name = AnswerDialog(turn);
            else if (played.Game.BattleEngine() && turn.Chance(95))
                name = MakeBattleMove(turn);
            else if (IsInTutorial(turn))
                name = "follow the tutorial", Client::AutoPlayer(turn.Game, {}).Next();
            else if (turn.Chance(15))
                name = "wait", world.Clock.Pass(turn.Pick(std::vector{5, 60, 1800, 4 * 3600, 25 * 3600}));
            else {
                auto action = turn.Pick(MenuActions());
                action.Take(turn);
                name = action.Name;
            }
        } catch (const Turn::NotPossible&) {}
        played.Settle(turn.Chance(90)); // the server may be slow
        name += Format(": {0} requests", Changes(played).size());
        for (auto& dialog : played.Dialogs) name += ", " + dialog.Name;
        return name;
    }
    static bool IsInTutorial(const Turn& turn) {
        auto stage = turn.Player.GetTutorialStage();
        return stage != TutorialStage::Finished && stage != TutorialStage::SecondDungeon;
    }
    static std::string AnswerDialog(Turn& turn) {
        auto dialog = std::move(turn.Played.Dialogs.back());
        turn.Played.Dialogs.pop_back();
        if (dialog.Name.starts_with("Dungeon.No") || dialog.Name == "Dungeon.MazePartyLock") turn.Played.IsDeparting = true;
        auto answer = size_t(turn.Below(std::max(2, int32_t(dialog.Calls.size()))));
        bool isForThisLogin = dialog.Name == "Friends.Invite" && answer == 1; // a refusal, which the server's view knows nothing of
        if (answer < dialog.Calls.size() && !isForThisLogin) dialog.Calls[answer]();
        return "answer";
    }

    // --- the server's view ---

    std::unique_ptr<PlayedGame> Repeat(Account before, size_t first) {
        auto state = Pb::Read<Pb::Game::PlayerState>(before.State);
        state.RunningDungeonId--; // each login takes the next one
        auto wanted = std::exchange(before.State, Pb::Write(state));
        auto server = std::make_unique<PlayedGame>(world, std::move(before));
        Greet(*server, first);
        Compare("The login", wanted, server->Game.Player().SerializeToBytes());

        std::string parting; // where the two went apart, if a request is different
        for (size_t i = first; i < steps.size(); i++)
            if (auto repeated = Step(*server, i); repeated != steps[i] && parting.empty())
                parting = Format(" since step {0}: {1} | {2}", i, steps[i], repeated);
        auto ours = Changes(*game), theirs = Changes(*server);
        auto name = [](auto& list, size_t i) {
            return i < list.size() ? std::string(Pb::FindMessage(list[i]->MessageId)->FullName.substr(16)) : "nothing";
        };
        for (size_t i = 0; i < std::max(ours.size(), theirs.size()); i++) {
            if (name(ours, i) != name(theirs, i))
                throw std::runtime_error(Format("{0} was sent, and {1} when it was repeated{2}", name(ours, i), name(theirs, i), parting));
            Compare(name(ours, i) + parting, ours[i]->StateAfter, theirs[i]->StateAfter);
            requests[name(ours, i)]++;
        }
        return server;
    }
    static std::vector<const SentRequests::Request*> Changes(const PlayedGame& played) {
        std::vector<const SentRequests::Request*> changes;
        for (auto& request : played.Requests.All)
            if (request.StateAfter.IsSet()) changes.push_back(&request);
        return changes;
    }
    // A text that is missing becomes an empty one when the state is read.
    static void Compare(const std::string& what, const std::string& first, const std::string& repeated) {
        if (first == repeated) return;
        auto ours = Pb::Read<Pb::Game::PlayerState>(first), theirs = Pb::Read<Pb::Game::PlayerState>(repeated);
        if (Pb::Write(ours) == Pb::Write(theirs)) return;
        std::string differences;
        for (auto& difference : Pb::Diff(&ours, &theirs)) differences += "\n  " + difference;
        throw std::runtime_error(what + " leads elsewhere when it is repeated:" + differences);
    }

    SmallGame world;
    QorNoise noise;
    std::unique_ptr<PlayedGame> game;
    std::vector<std::string> steps;
    Counts &actions, &requests;
};

}

int main(int argc, char** argv) {
    testing::GTEST_FLAG(throw_on_failure) = true; // what the test game's parts find fault with
    auto number = [&](int index, int32_t usual) { return argc > index ? ParseNumber<int32_t>(argv[index]) : usual; };
    int32_t count = number(1, 1000), first = number(2, 1), seeds = number(3, 1);
    Counts actions, requests;
    for (int32_t seed = first; seed < first + seeds; seed++) {
        RandomPlayer player(seed, actions, requests);
        try {
            player.Play(size_t(count));
        } catch (const std::exception& error) {
            std::cerr << "Player " << seed << ": " << error.what() << "\nafter" << player.LastSteps() << "\n";
            return 1;
        }
    }
    actions.Tell("Done:");
    requests.Tell("Repeated:");
}
