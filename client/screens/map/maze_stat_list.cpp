/*
 * Shows how often each hero was taken into a section of the maze, one row per hero. Init stores
 * the section and refreshes the list; Populate copies the engine's statistics into uses and adds
 * the rows, and Show draws a row from uses and the two totals. The totals must therefore be set
 * before a row is drawn.
 */
#include "client/screens/map/maze_stat_list.h"

#include "client/screens/heroes/hero_info.h"
#include "client/screens/meta_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/scene_tools.h"
#include "client/visuals/hero_handler.h"
#include "client/visuals/hero_layout_callbacks.h"
#include "engine/config/config.h"
#include "engine/config/hero_data.h"
#include "engine/foundation/str.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/rules/map/maze_engine.h"
#include "platform/scene/view.h"
#include "platform/ui/text.h"
#include "protocol/game.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

struct MazeStatRow : ViewOf<MazeStatRow> {
    static inline const Strings Of{"MazeStatLayout"};
    Link<Text> Rank{*this, "Rank"}, TopRank{*this, "TopRank"}, HeroName{*this, "HeroName"}, StatPercentage{*this, "StatPercentage"};
    Link<Object> HeroCard{*this, "HeroCard"};
    Link<Image> StatBar{*this, "StatBar/Bar"};
    Ref<HeroLayout> Card;
};

void RegisterMazeStatList(Types& types) {
    types.Add<MazeStatList>("MazeStatList").Field("EmptyComponent", &MazeStatList::EmptyComponent);
}

MazeStatList::MazeStatList()
    : rows(std::make_unique<TemplateRows<std::string, MazeStatRow>>(*this, [this](auto& hero, auto& row, int32_t index) { Show(hero, row, index); })) {}
MazeStatList::~MazeStatList() = default;

void MazeStatList::Init(const SectionDataId& id) {
    section = id;
    Refresh();
}

bool MazeStatList::Populate() {
    // Without a section or its statistics no rows are added, and the counts of the last successful
    // run stay as they are.
    if (section.IsEmpty()) return true;
    auto stats = ClientHandler::Of(World())->Game.Metagame().MazeEngine->GetStats(section);
    if (!stats) return true;
    uses.Clear();
    // Taken from the statistics and not summed up from the rows, so the shares shown may add up to
    // less than 100% when a hero is skipped below.
    totalHeroesUsed = stats->TotalHeroesUsed;
    maxUsed = 0;
    auto& heroes = ClientHandler::Of(World())->Game.Configs().heroes;
    for (auto& entry : stats->Entries) {
        if (!heroes.Contains(HeroDataId(entry->HeroDataId.Get()))) continue;  // the server may be ahead of this client
        uses[std::string(entry->HeroDataId)] = entry->UseCount;
        maxUsed = std::max(maxUsed, int32_t(entry->UseCount));
    }
    // The count goes in negated: 30 uses become -30, which is less than the -12 of 12 uses, so
    // ascending order puts the most used hero first.
    for (auto& [hero, count] : uses) AddItem(*rows, hero, -count);
    return true;
}

// 30 of 120 gives 0.25; a total of 0 gives 0 instead of a division by zero.
static float Part(int32_t count, int32_t all) { return all > 0 ? float(count) / float(all) : 0; }

void MazeStatList::Show(const std::string& hero, MazeStatRow& row, int32_t index) {
    auto& hub = *ClientHandler::Of(World());
    HeroDataId kind(hero);
    int32_t count = uses.At(hero);
    bool isFirst = index == 0;
    row.TopRank->Owner().SetActive(isFirst);
    row.TopRank->SetText("1");
    row.Rank->Owner().SetActive(!isFirst);
    row.Rank->SetText(index + 1);
    row.HeroName->SetText(hub.Game.Metagame().Conf.heroes.At(kind).Name());
    // The text and the bar have different scales. With 30 of 120 uses and a highest count of 60,
    // the text says 25% while the bar is half full.
    row.StatPercentage->SetText(Str::FormatDecimal(Part(count, totalHeroesUsed), "{0:P2}"));
    row.StatBar->SetFill(Part(count, maxUsed));
    row.StatBar->Color = isFirst ? Color{0.43f, 0.82f, 0.42f, 1} : Color{1, 0.82f, 0.36f, 1};
    // The card is made once per row and kept; ResetHeroLayoutSmall below gives it the current hero
    // each time.
    if (!row.Card) {
        row.Card = hub.HeroHandler->InstantiateMenuHeroLayoutSmall();
        row.Card->Owner().SetParent(*row.HeroCard);
        ScaleToParent(row.Card->Owner());
    }
    auto callbacks = std::make_shared<HeroLayoutCallbacks_herodata>(hub.Game.Metagame());
    callbacks->IsStarsActive = callbacks->IsElementActive = [](auto&) { return true; };
    callbacks->OnClick = [&hub, kind](auto&, auto&) { hub.MetaClient->HeroInfo->OpenHeroInfo(kind, {}); };
    row.Card->ResetHeroLayoutSmall(kind, kind, false, callbacks);
}

}
