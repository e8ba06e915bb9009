#pragma once

#include "client/ui/lists/u_scroll_list.h"
#include "platform/content/content.h"
#include "platform/scene/view.h"

#include <list>

namespace Qor::Client {

// The rows of a short list, one copy of a template for each id. Filled again, new rows take the places of the old ones, all at once:
// beside what else the screen shows, an old one would be wrong.
template<class Id, class Row>
class Rows : public Platform::Living {
public:
    struct Entry {
        explicit Entry(const Id& key) : Key(key) {}
        const Id Key;
        Row View;
    };
    ~Rows() override { filling.Stop(); }

    void Fill(UScrollList& list, std::vector<Id> ids, std::function<void(const Id&, Row&)> fit) {       // a further row each frame
        filling.Stop();
        old.splice(old.begin(), rows);                                     // they stand before those still waiting to be replaced
        filling = list.World().Coroutines.Start("Rows", FillAll(list, std::move(ids), std::move(fit)), *this);
    }
    bool IsFilling() const { return bool(filling); }
    Row* Find(const Id& id) {
        for (auto& entry : rows)
            if (entry.Key == id) return &entry.View;
        return nullptr;
    }
    auto begin() { return rows.begin(); }
    auto end() { return rows.end(); }
private:

    Routine FillAll(Platform::Ref<UScrollList> list, std::vector<Id> ids, std::function<void(const Id&, Row&)> fit) {
        for (size_t i = 0; i < ids.size(); i++) {
            if (i > 0 && old.empty()) co_yield Nothing;
            if (!list) co_return;
            auto& object = list->World().template The<Platform::Content>().Make(Row::Of.front(), list->World().Workshop);
            auto& entry = rows.emplace_back(ids[i]);
            entry.View.Bind(object);
            fit(entry.Key, entry.View);
            list->Add(object);
            DropOld(*list, &object);
        }
        while (!old.empty()) DropOld(*list, nullptr);
    }
    void DropOld(UScrollList& list, Object* successor) {
        if (old.empty()) return;
        if (old.front().View) {
            auto& object = old.front().View.Root();
            if (successor) successor->SetSiblingIndex(object.SiblingIndex());
            list.Remove(object, true);
        }
        old.pop_front();
    }

    std::list<Entry> rows, old;
    Platform::Running filling;
};

}
