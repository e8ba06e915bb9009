#pragma once

#include "client/ui/lists/dynamic_ui_list.h"
#include "platform/content/content.h"
#include "platform/scene/view.h"

namespace Qor::Client {

// The rows of a long list, each a copy of Row's template. Row is a View:
//   TemplateRows<PlayerId, Row> players{*this, [this](const PlayerId& id, Row& row, int32_t index) { … }};
// and in Populate: AddItem(players, id);
// A view that fits several templates says which, after the function.
template<class Row>
struct RowOf : Platform::Component {
    Row View;
};

template<class Item, class Row>
struct TemplateRows : ItemClass<Item, RowOf<Row>> {
    TemplateRows(Platform::Component& list, std::function<void(const Item&, Row&, int32_t index)> fit, std::string id = Row::Of.front()) {
        this->Instantiate = [&list, id = std::move(id)] {
            auto& object = list.World().template The<Platform::Content>().Make(id, list.World().Workshop);
            auto& row = object.template GetOrAdd<RowOf<Row>>();
            row.View.Bind(object);
            return Ref<RowOf<Row>>(row);
        };
        this->Configure = [fit = std::move(fit)](RowOf<Row>& row, const Item& item, int32_t index) { fit(item, row.View, index); };
        this->Destroy = [](RowOf<Row>& row) { row.Owner().Destroy(); };
    }
};

}
