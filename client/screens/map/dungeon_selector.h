#pragma once

#include "client/screens/client_base.h"
#include "engine/foundation/ids.h"

namespace Qor::Client {

class DungeonSelector : public ClientBase {
public:
    explicit DungeonSelector(MetaClient& meta);
    ~DungeonSelector() override;
    static void RegisterTypes(Platform::Types& types);

    void SelectDungeon(const Engine::DungeonId& dungeon, Platform::Object& row);         // or deselects the selected one
    // a new row; the list that takes it wires the buttons
    Platform::Object& InstantiateDungeonLayout(const Engine::Dungeon& dungeon, bool allowSimulations);
private:
    struct Parts;
    const std::unique_ptr<Parts> parts;
};

}
