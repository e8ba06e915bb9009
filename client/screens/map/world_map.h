#pragma once

#include "client/screens/client_base.h"
#include "core/routine.h"

namespace Qor::Client {

class WorldMap : public ClientBase {
public:
    explicit WorldMap(MetaClient& meta);
    ~WorldMap() override;
    static void RegisterTypes(Platform::Types& types);

    void OpenMapDefaults();                                                 // opens the panels for what is selected
    void SetMapScrolling(bool enabled);
    Routine PlayWorld(std::string trigger);                                 // waits until the world is visible, then triggers its clip
private:
    struct Parts;
    const std::unique_ptr<Parts> parts;
};

}
