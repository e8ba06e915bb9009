#pragma once

#include "client/screens/client_base.h"
#include "core/routine.h"
#include "platform/scene/routines.h"

namespace Qor::Client {

// What opens by itself in the main menu, one at a time, when the menu is free: the navigation stands, no window, dialog or slide is
// open or parked, nobody pauses dialogs, no party is under change, no request waits, and the tutorial is over.
class MenuQueue : public ClientBase {
public:
    explicit MenuQueue(MetaClient& client);
    ~MenuQueue() override;

    void Add(int32_t page, std::string name, Routine show);                 // a MainMenuPage; whether it still applies is asked inside show
private:
    struct Entry {
        int32_t Page;
        std::string Name;
        Routine Show;
    };
    bool IsFree() const;
    Routine ShowAll();
    std::vector<Entry> waiting;
    Platform::Running running;
};

}
