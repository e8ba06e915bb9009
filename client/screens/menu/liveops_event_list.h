#pragma once

#include "client/fwd.h"
#include "client/ui/lists/dynamic_scroll_list.h"
#include "client/ui/lists/template_rows.h"

namespace Qor::Client {

struct LiveopsEventRow;

// The news of the realm as a list: what is open, what is new, how long each lasts. A touch opens its page.
class LiveopsEventList : public DynamicScrollList {
public:
    LiveopsEventList();
    ~LiveopsEventList() override;
    static void RegisterTypes(Platform::Types& types);
    void Init();
    bool Populate() override;
private:
    using Event = std::shared_ptr<const Engine::LiveopsEventData>;
    void Show(const Event& event, LiveopsEventRow& row);
    const std::unique_ptr<TemplateRows<Event, LiveopsEventRow>> rows;
    ClientHandler* hub = nullptr;
};

}
