// Somebody who does whatever the rules let him do, through months of the clock: random_player [steps [first seed [seeds]]].
// Each of his visits is repeated by a second login from the state before it, as the server does it: every request has to
// change the player in the same way, to the byte. The run ends at the first exception, lock or difference, and tells the seed.
#include "bench/random_player/actions.h"
#include "core/format.h"
#include "engine/rules/events/event_engine.h"
#include "engine/rules/heroes/party_engine.h"
#include "protocol/compare.h"
#include "sandbox/game_data.h"

#include <gtest/gtest.h>

#include <chrono>
#include <iostream>

using namespace Qor;
using namespace Qor::Engine;

namespace {

class RandomPlayer {
public:
    explicit RandomPlayer(int32_t seed)
        : noise(Format("player {0}", seed)), game(std::make_unique<PlayedGame>(world, NewAccount())) {}

    void Play(int32_t count) {
        while (step < count) Visit();
    }
    void TellLastSteps() const {
        for (size_t i = steps.size() > 25 ? steps.size() - 25 : 0; i < steps.size(); i++) std::cerr << "  " << steps[i] << "\n";
    }
    std::map<std::string, int32_t> Counts, Requests;
private:
    Account NewAccount() {
        return {Sandbox::PlayerBytes("veteran"), Sandbox::Neighbours(Sandbox::NeighboursBytes(), *world.Config), {}};
    }

    // From one quiet moment to the next.
    void Visit() {
        int32_t visit = step;
        world.Clock.Pass(1);                                                // what the last second has left for the next one
        game->Tell(game->Server.Others.Take(Pb::Messages::C2S_GameStarted(), game->Game.Player().State()));
        Greet(*game, visit);
        Account before = game->Server.Copy();
        before.State = game->Game.Player().SerializeToBytes();
        int64_t start = world.Clock.Now;
        do Take(*game, step++, true);
        while (!game->IsAtRest() && step < visit + 2000);
        if (!game->IsAtRest()) throw std::runtime_error("The player never gets out of it.");

        int64_t now = std::exchange(world.Clock.Now, start);
        auto server = Repeat(std::move(before), visit);
        if (noise["login"][visit].WithPercentage(10)) game = std::move(server);        // goes on from there
        server.reset();
        CurrentLocalization = &game->Game.Metagame();
        world.Clock.Now = now;
    }
    void Greet(PlayedGame& played, int32_t visit) {
        Turn turn(played, noise["news"][visit]);
        played.Game.Random = played.Game.Metagame().Random = RandomState(noise["device"][visit]);      // these draws the server takes as they come
        played.Game.Metagame().EventEngine->RefreshEventDungeonLocks();     // as screens do
        for (auto& news : ServerNews()) news.Take(turn);
        played.Settle();
        played.Dialogs.clear();
        played.Forget();
    }
    void Take(PlayedGame& played, int32_t number, bool isFirst) {
        Turn turn(played, noise[number]);
        const char* name = "";
        try {
            if (!played.Dialogs.empty() && turn.Chance(70)) name = AnswerDialog(turn);
            else if (played.Game.BattleEngine() && turn.Chance(95)) name = MakeBattleMove(turn);
            else if (turn.Chance(15)) name = "wait", world.Clock.Pass(turn.Pick(std::vector{5, 60, 1800, 4 * 3600, 86'400}));
            else {
                auto action = turn.Pick(MenuActions());
                name = action.Name;
                if (isFirst) steps.push_back(Format("{0} {1}", number, name));
                action.Take(turn);
            }
            if (isFirst) Counts[name]++;
        } catch (const Turn::NotPossible&) {}
        if (isFirst && !steps.empty() && !steps.back().ends_with(name)) steps.push_back(Format("{0} {1}", number, name));
        played.Settle(turn.Chance(90));
        for (auto& party : turn.Rules.PartyEngine->Parties())
            for (auto& hero : party)
                if (!hero.IsEmpty() && !turn.Player.HeroCollection().HasHero(hero)) throw std::runtime_error("Somebody who has left stays in a party: " + hero.StringValue());
    }
    static const char* AnswerDialog(Turn& turn) {
        auto dialog = std::move(turn.Played.Dialogs.back());
        turn.Played.Dialogs.pop_back();
        if (dialog.Name.starts_with("Dungeon.No") || dialog.Name == "Dungeon.MazePartyLock") turn.Played.IsDeparting = true;
        auto answer = size_t(turn.Below(std::max(2, int32_t(dialog.Calls.size()))));
        if (answer < dialog.Calls.size()) dialog.Calls[answer]();
        return "answer";
    }

    std::unique_ptr<PlayedGame> Repeat(Account before, int32_t visit) {
        auto state = Pb::Read<Pb::Game::PlayerState>(before.State);
        state.RunningDungeonId--;                                           // each login takes the next one
        auto wanted = std::exchange(before.State, Pb::Write(state));
        auto repeated = std::make_unique<PlayedGame>(world, std::move(before));
        auto& server = *repeated;
        Greet(server, visit);
        Compare("The login", wanted, server.Game.Player().SerializeToBytes());
        for (int32_t i = visit; i < step; i++) Take(server, i, false);

        auto ours = Changes(*game), theirs = Changes(server);
        for (size_t i = 0; i < std::max(ours.size(), theirs.size()); i++) {
            auto name = [&](auto& list) { return i < list.size() ? std::string(Pb::FindMessage(list[i]->MessageId)->FullName.substr(16)) : "nothing"; };
            if (name(ours) != name(theirs)) throw std::runtime_error(Format("{0} was sent, and {1} when it was repeated", name(ours), name(theirs)));
            Compare(name(ours), ours[i]->StateAfter, theirs[i]->StateAfter);
            Requests[name(ours)]++;
        }
        return repeated;
    }
    static std::vector<const SentRequests::Request*> Changes(const PlayedGame& played) {
        std::vector<const SentRequests::Request*> changes;
        for (auto& request : played.Requests.All)
            if (request.StateAfter.IsSet()) changes.push_back(&request);
        return changes;
    }
    // A text that is missing becomes an empty one when the state is read.
    static void Compare(const std::string& what, const std::string& first, const std::string& repeated) {
        auto ours = Pb::Read<Pb::Game::PlayerState>(first), theirs = Pb::Read<Pb::Game::PlayerState>(repeated);
        if (first == repeated || Pb::Write(ours) == Pb::Write(theirs)) return;
        std::string differences;
        for (auto& difference : Pb::Diff(&ours, &theirs)) differences += "\n  " + difference;
        throw std::runtime_error(what + " leads elsewhere when it is repeated:" + differences);
    }

    SmallGame world;
    QorNoise noise;
    std::unique_ptr<PlayedGame> game;
    int32_t step = 0;
    std::vector<std::string> steps;
};

}

int main(int argc, char** argv) {
    testing::GTEST_FLAG(throw_on_failure) = true;                           // what the test game's parts find fault with
    auto number = [&](int index, int32_t usual) { return argc > index ? ParseNumber<int32_t>(argv[index]) : usual; };
    int32_t steps = number(1, 1000), first = number(2, 1), seeds = number(3, 1);
    std::map<std::string, int32_t> counts, requests;
    for (int32_t seed = first; seed < first + seeds; seed++) {
        RandomPlayer player(seed);
        try {
            player.Play(steps);
        } catch (const std::exception& error) {
            std::cerr << "Player " << seed << ": " << error.what() << "\nafter\n";
            player.TellLastSteps();
            return 1;
        }
        for (auto& [name, count] : player.Counts) counts[name] += count;
        for (auto& [name, count] : player.Requests) requests[name] += count;
    }
    for (auto& [name, count] : counts) std::cout << count << " " << name << "\n";
    std::cout << "\nrequests repeated:\n";
    for (auto& [name, count] : requests) std::cout << count << " " << name << "\n";
}
