/*
 * Declares a scroll list that turns a section's hero statistics into ranked rows.
 */
#pragma once

#include "client/fwd.h"
#include "client/ui/lists/dynamic_scroll_list.h"
#include "client/ui/lists/template_rows.h"
#include "core/ordered_map.h"
#include "engine/foundation/ids.h"
#include "protocol/fwd.h"

namespace Qor::Client {

struct MazeStatRow;
void RegisterMazeStatList(Platform::Types& types);

// Which heroes the players take into a section of the maze.
class MazeStatList : public DynamicScrollList {
public:
    MazeStatList();
    ~MazeStatList() override;
    void Init(const Engine::SectionDataId& section);
    bool Populate() override;
private:
    void Show(const std::string& hero, MazeStatRow& row, int32_t index);
    const std::unique_ptr<TemplateRows<std::string, MazeStatRow>> rows;
    Engine::SectionDataId section;
    // Use count by hero id. Populate fills it before adding rows, because Show looks each hero up
    // here.
    OrderedMap<std::string, int32_t> uses;
    // The total behind the percentages, and the highest single count behind the bars.
    int32_t totalHeroesUsed = 0, maxUsed = 0;
};

}
