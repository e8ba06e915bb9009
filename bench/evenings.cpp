// How worth playing the small game is: evenings [how many [minutes]]. First somebody who has come far meets what waits for him, then
// many newcomers play their first evening; all of it once by itself and once by somebody who thinks.
#include "bench/evenings/evening.h"
#include "core/format.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <numeric>
#include <utility>

using namespace Qor;
using Diaries = std::vector<Diary>;

namespace {

struct Column {
    const char* Title;
    const char* Unit = "";
    int32_t Digits = 1;
};

void TellTitles(const char* rows, const std::vector<Column>& columns) {
    std::printf("  %-12s", rows);
    for (auto& column : columns) std::printf(" %8s", column.Title);
    std::printf("\n");
}

void TellRow(const std::string& title, const std::vector<Column>& columns, const std::vector<double>& values) {
    std::printf("  %-12s", title.c_str());
    // A unit takes one of the eight places, so columns with and without it stay in line: 45 with %
    // and no digits prints as five spaces and 45%. There must be a value for every column, in the
    // same order.
    for (size_t i = 0; auto& column : columns) std::printf(" %*.*f%s", *column.Unit ? 7 : 8, column.Digits, values[i++], column.Unit);
    std::printf("\n");
}

// Over all entries for which there is something to say.
template<class List, class Value>
double Average(const List& list, Value value) {
    double sum = 0;
    // std::invoke lets value be a function or a pointer to a member, such as &Fight::Hands. An
    // empty list gives 0 instead of a division by zero.
    for (auto& entry : list) sum += double(std::invoke(value, entry));
    return list.empty() ? 0 : sum / double(list.size());
}

// --- dungeons ---

const std::vector<Column> fightColumns = {{"entered"}, {"won", "%", 0}, {"new ones", "%", 0}, {"hands"},
                                          {"cast"},    {"great", "", 2}, {"potions", "", 2},   {"health", "%", 0}};

// The first figure is per evening, the rest are per fight, and the third looks only at dungeons
// not won before. 12 fights in 4 evenings, 9 of them won, give 3 entered and 75 % won. The order
// must be that of fightColumns, and evenings must not be 0.
std::vector<double> Judge(const std::vector<Fight>& fights, size_t evenings) {
    auto unknown = fights;
    std::erase_if(unknown, [](auto& fight) { return !fight.IsNew; });
    auto won = [](auto& fight) { return 100 * fight.Won; };
    return {double(fights.size()) / double(evenings),
            Average(fights, won),
            Average(unknown, won),
            Average(fights, &Fight::Hands),
            Average(fights, [](auto& fight) { return fight.Casts + fight.GreatCasts; }),
            Average(fights, &Fight::GreatCasts),
            Average(fights, &Fight::Items),
            Average(fights, [](auto& fight) { return 100 * fight.HealthLeft; })};
}

void TellFights(const Diaries& diaries) {
    TellTitles("", fightColumns);
    // Area 0 is what Evening::Enter gives a dungeon that no area of the map lists. An area without
    // fights gets no row.
    for (int32_t area = 0; area <= Diary::Nightmares; area++) {
        std::vector<Fight> fights;
        for (auto& diary : diaries)
            std::ranges::copy_if(diary.Fights, std::back_inserter(fights), [&](auto& fight) { return fight.Area == area; });
        auto title = area == 0 ? "the story" : area == Diary::Nightmares ? "nightmares" : Format("area {0}", area);
        if (!fights.empty()) TellRow(title, fightColumns, Judge(fights, diaries.size()));
    }
}

// --- what there is to find, to open and to save for ---

void TellTimes(const Diaries& diaries, int32_t minutes) {
    const std::vector<Column> columns = {{"chests"}, {"no place"}, {"opened"}, {"calls"}, {"evolved", "", 2}, {"finds"},
                                         {"unknown", "%", 0}, {"news"}, {"gold", "", 0}, {"gems", "", 0}, {"energy", "", 0}, {"idle"},
                                         {"power", "", 0}, {"level"}};
    constexpr int32_t step = 30;
    TellTitles("minutes", columns);
    // The last stretch is told whole even when the evening ends within it: 100 minutes give four
    // rows, the last from 90 to 120.
    for (int32_t from = 0; from < minutes; from += step) {
        auto isNow = [&](double minute) { return from <= minute && minute < from + step; };
        auto count = [&](auto list) {
            return Average(diaries, [&](auto& diary) { return std::ranges::count_if(diary.*list, isNow); });
        };
        // Finds and purses of all diaries are thrown together, so their averages are per entry,
        // and a diary with more entries in the stretch weighs more. The counts are per diary.
        std::vector<Find> finds;
        std::vector<Purse> purses;
        for (auto& diary : diaries) {
            std::ranges::copy_if(diary.Finds, std::back_inserter(finds), isNow, &Find::Minute);
            std::ranges::copy_if(diary.Purses, std::back_inserter(purses), isNow, &Purse::Minute);
        }
        TellRow(Format("{0} to {1}", from, from + step), columns,
                {count(&Diary::ChestsFound), count(&Diary::ChestsLost), count(&Diary::ChestsOpened), count(&Diary::Calls),
                 count(&Diary::Evolved), double(finds.size()) / double(diaries.size()),
                 Average(finds, [](auto& find) { return 100 * find.IsUnknown; }),
                 Average(diaries, [&](auto& diary) { return std::ranges::count_if(diary.Told, isNow, &News::Minute); }),
                 Average(purses, &Purse::Gold), Average(purses, &Purse::Gems), Average(purses, &Purse::Energy), 5 * count(&Diary::Idle),
                 Average(purses, &Purse::Power), Average(purses, &Purse::Level)});
    }
}

// --- who has come far ---

std::vector<Fight> MeetAgainAndAgain(SmallGame& world, const std::string& challenge, Manner manner, int32_t times) {
    constexpr int32_t doors = 15;                                           // of the maze, one after the other
    std::vector<Fight> fights;
    for (int32_t number = 1; number <= times; number++) {
        Evening evening(world, "champion", number, manner);
        int32_t left = challenge == "maze" ? doors : 1;
        // The maze goes on behind a won door, up to 15 fights in the same evening; elsewhere left
        // is 1, so one fight ends it whether won or lost.
        do fights.push_back(evening.Meet(challenge));
        while (fights.back().Won && --left > 0);
    }
    return fights;
}

void TellChallenges(SmallGame& world, Manner manner, int32_t times) {
    TellTitles("", fightColumns);
    // Judge gets the tries as evenings, so under "entered" the maze shows how many doors were
    // reached on average, and the others show 1.
    for (auto* challenge : {"arena", "titan", "maze", "gold_portal", "goldrush3", "dung27", "ndung6", "ndung12", "hdung1"})
        TellRow(challenge, fightColumns, Judge(MeetAgainAndAgain(world, challenge, manner, times), size_t(times)));
}

}

int main(int count, char** arguments) {
    int32_t evenings = count > 1 ? std::atoi(arguments[1]) : 100, minutes = count > 2 ? std::atoi(arguments[2]) : 120;
    SmallGame world;
    int64_t began = world.Clock.Now;
    for (auto [manner, title] : {std::pair(Manner::PlaysItself, "It plays itself"), {Manner::Thinks, "Somebody thinks"}}) {
        std::printf("%s, and has come far\n", title);
        // 100 evenings give 20 tries for each challenge, 10 give the least, 5.
        TellChallenges(world, manner, std::max(5, evenings / 5));
        Diaries diaries;
        for (int32_t number = 1; number <= evenings; number++) {
            // The evenings share the world's clock, which runs on while one is played. It is set
            // back before each newcomer, because an Evening takes its beginning from it.
            world.Clock.Now = began;
            diaries.push_back(Evening(world, "new", number, manner).Play(minutes));
        }
        std::printf("%s, from the first minute on\n", title);
        TellFights(diaries);
        TellTimes(diaries, minutes);
    }
}
