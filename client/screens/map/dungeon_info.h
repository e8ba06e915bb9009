#pragma once

#include "client/screens/client_base.h"

namespace Qor::Client {

class DungeonInfo : public ClientBase {
public:
    explicit DungeonInfo(MetaClient& meta);
    ~DungeonInfo() override;
    static void RegisterTypes(Platform::Types& types);

    void OpenWithAreaSelected(const Engine::Dungeon& dungeon, Action back = {});         // the map with this dungeon; nothing when locked
private:
    struct Parts;
    const std::unique_ptr<Parts> parts;
};

}
