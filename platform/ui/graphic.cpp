#include "platform/ui/graphic.h"

namespace Qor::Platform {

int32_t DrawingLayer::Rank() const {
    static constexpr std::string_view layers[] = {"Background", "Default", "Foreground", "Foreground - overlay"};
    auto* found = std::ranges::find(layers, SortingLayer);
    return found == std::end(layers) ? 1 : int32_t(found - layers);
}

}
