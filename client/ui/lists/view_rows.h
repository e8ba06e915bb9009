#pragma once

#include "client/ui/lists/dynamic_ui_list.h"
#include "platform/content/content.h"
#include "platform/scene/view.h"

namespace Qor::Client {

// The rows of this kind are copies of a template. The list fills each through its view: Show(row, item), or Show(row, item, index).
template<class List, class Row, class Source, class... Index>
void MakeRows(List& list, ItemClass<Source, Object>& kind, std::string templateId, void (List::*show)(Row&, const Source&, Index...)) {
    kind.Instantiate = [&list, id = std::move(templateId)] {
        return Ref<Object>(list.World().template The<Platform::Content>().Make(id, list.World().Workshop));
    };
    kind.Configure = [&list, show](Object& object, const Source& source, [[maybe_unused]] int32_t index) {
        Row row;
        row.Bind(object);
        (list.*show)(row, source, Index(index)...);
    };
    kind.Destroy = [](Object& object) { object.Destroy(); };
}

}
