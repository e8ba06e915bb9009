/*
 * Works out the order of a maze's sections, their elements and rewards, and how far the player has
 * come in them. Nothing is cached: the order is derived from the maze's data on each call to
 * GetMazeSections, and progress from the player's counter for each section. CurrentPlace combines
 * the two, and the current section, the current dungeon and the state of a dungeon follow from it.
 */
#include "core/format.h"
#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/foundation/arithmetic.h"
#include "engine/foundation/unit_flags.h"
#include "engine/player/player.h"
#include "engine/rules/map/maze_engine.h"
#include "protocol/game.h"

#include <algorithm>

namespace Qor::Engine {

// --- what a maze consists of ---

// Some sections keep their places; the others trade theirs, in the same way for every player.
std::vector<const SectionData*> MazeEngine::GetMazeSections(const MazeDataId& maze) const {
    auto& data = GetMazeData(maze);
    std::vector<const SectionData*> sections, moving;
    for (size_t i = 0; i < data.SectionIds.size(); i++) {
        auto* section = &conf.sections.At(data.SectionIds[i]);
        // ShuffleSections needs an entry for each section id; a shorter list throws here.
        bool moves = data.ShuffleSections.at(i);
        if (moves) moving.push_back(section);
        sections.push_back(moves ? nullptr : section);
    }
    // The seed comes from the maze alone, so repeated calls agree. Indices into the sections
    // depend on that.
    QorNoise(data.RandomSeed)["sections"].Shuffle(moving);
    // Fills the gaps in turn. If B and D move in A B C D and are shuffled to D B, the result is A
    // D C B. There are as many gaps as moving sections, so next stays in range.
    auto next = moving.begin();
    for (auto& section : sections)
        if (!section) section = *next++;
    return sections;
}

static std::vector<Elements> ParseMazeElements(const std::string& text) {
    std::vector<Elements> elements;
    if (!text.empty())
        for (auto part : Split(text, '-')) elements.push_back(ParseEnum<Elements>(part));
    return elements;
}

// Two drawn ones, unless several are configured.
std::vector<Elements> MazeEngine::GetMazeElements(const MazeDataId& maze, int32_t section) const {
    auto& data = GetMazeData(maze);
    // A negative section turns into a huge number here and falls through to the draw. A single
    // configured element is not enough either and is ignored.
    if (size_t(section) < data.Elements.size())
        if (auto elements = ParseMazeElements(data.Elements[size_t(section)]); elements.size() > 1) return elements;
    // The seed joins both numbers as text: RandomSeed 12 and section 3 give "123". The two draws
    // are separate and may pick the same element.
    auto noise = QorNoise(Format("{0}{1}", data.RandomSeed, section))["element"];
    return {noise[0].PickOne(MainElements), noise[1].PickOne(MainElements)};
}

const MazeRewardData& MazeEngine::GetMazeRewards(const MazeDataId& maze, int32_t section) const {
    return conf.mazeRewards.At(GetMazeData(maze).RewardTiers.at(size_t(section)));
}

// Gives -1 for a dungeon that is not in the section.
static int32_t IndexOf(const SectionData& section, const DungeonId& dungeon) {
    auto& ids = section.DungeonIds;
    auto found = std::ranges::find(ids, dungeon);
    return found == ids.end() ? -1 : int32_t(found - ids.begin());
}

SectionDataId MazeEngine::GetDungeonSectionId(const MazeDataId& maze, const DungeonId& dungeon) const {
    for (auto* section : GetMazeSections(maze))
        if (IndexOf(*section, dungeon) >= 0) return section->Id;
    return SectionDataId();
}

// The place after shuffling, not the one in the maze's configuration; -1 if the maze lacks the
// section.
int32_t MazeEngine::GetSectionIndex(const MazeDataId& maze, const SectionDataId& section) const {
    auto sections = GetMazeSections(maze);
    auto found = std::ranges::find(sections, section, &SectionData::Id);
    return found == sections.end() ? -1 : int32_t(found - sections.begin());
}

std::pair<int32_t, int32_t> MazeEngine::GetSectionAndDungeonIndex(int32_t dungeonsCompleted) const {
    // Finds the last completed dungeon, counted from zero. With sections of 3 and 4 dungeons, 3
    // completed give {0, 2} and 5 give {1, 1}. None completed gives {0, -1}, and more than 7 give
    // {2, 0}, one past the last section.
    int32_t index = 0;
    for (auto* section : GetMazeSections(GetCurrentMazeId())) {
        int32_t count = int32_t(section->DungeonIds.size());
        if (dungeonsCompleted <= count) return {index, dungeonsCompleted - 1};
        dungeonsCompleted -= count;
        index++;
    }
    return {index, 0};
}

// --- how far the player has come ---

int32_t MazeEngine::SectionCurrentDungeonIndex(const SectionDataId& section) const {
    return player.GetSectionState(section)->CurrentDungeonIndex;
}

void MazeEngine::IncrementSectionCurrentDungeonIndex(const SectionDataId& section) { player.IncrementSectionCurrentDungeonIndex(section); }

MazeEngine::Place MazeEngine::CurrentPlace() const {
    Place place;
    // Stops at the first unfinished section. With sections of 3 and 4 dungeons and counters 3 and
    // 2, the place is section 1, dungeon 2, global index 5. When all are finished it stays at the
    // last section, with a dungeon index past its end. Without sections, Section keeps its
    // default, which callers test for null.
    int32_t index = 0, before = 0;
    for (auto* section : GetMazeSections(GetCurrentMazeId())) {
        int32_t count = int32_t(section->DungeonIds.size()), dungeon = SectionCurrentDungeonIndex(section->Id);
        bool done = dungeon >= count;
        place = {section, index++, dungeon, before + (done ? count : dungeon)};
        if (!done) break;
        before += count;
    }
    return place;
}

SectionDataId MazeEngine::CurrentMazeSectionId() const {
    auto place = CurrentPlace();
    return place.Section ? place.Section->Id : SectionDataId();
}

DungeonId MazeEngine::CurrentMazeDungeonId() const {
    auto place = CurrentPlace();
    // In a finished maze the index lies past the end, and the last dungeon is given instead.
    return place.Section ? AtOrLast(place.Section->DungeonIds, place.DungeonIndex) : DungeonId();
}

int32_t MazeEngine::GetCurrentGlobalDungeonIndex() const { return CurrentPlace().GlobalIndex; }

DungeonState MazeEngine::GetDungeonState(const MazeDataId& maze, const DungeonId& dungeon) const {
    auto* section = conf.sections.Find(GetDungeonSectionId(maze, dungeon));
    if (!section) return DungeonState::Locked;
    // Pairs compare by section first, then by dungeon. If the player is at {1, 2}, then {0, 5} and
    // {1, 1} are completed, {1, 2} is open and {2, 0} locked.
    std::pair current(GetSectionIndex(maze, CurrentMazeSectionId()), CurrentPlace().DungeonIndex);
    std::pair asked(GetSectionIndex(maze, section->Id), IndexOf(*section, dungeon));
    if (asked < current) return DungeonState::Completed;
    return asked == current ? DungeonState::Open : DungeonState::Locked;
}

}
