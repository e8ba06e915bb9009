#include "client/ui/lists/grid_list.h"

namespace Qor::Client {

using namespace Platform;

void GridList::Awake() {
    UScrollList::Awake();
    ResetPositionOnEnable = true;
    DefaultResetPosition = {0, 1};
    if (!Content) return;
    auto& grid = Content->GetOrAdd<Container>();
    grid.Kind = ContainerKind::Grid;
    grid.SetColumns(std::max(ColumnCount, 1));
    grid.SetSpacing(Spacing);
}

void GridList::AddItem(Object& item) {
    if (ItemSize != Vec2()) {
        item.SetW(ItemSize.X);
        item.SetH(ItemSize.Y);
    }
    Add(item);
}

void GridList::ResetPosition(Vec2 target) {
    DefaultResetPosition = target;
    UScrollList::ResetPosition(target);
}

}
