#pragma once

#include "client/screens/client_base.h"
#include "engine/foundation/ids.h"

namespace Qor::Client {

// Who lives in the chosen dungeon, and who can be caught there.
class DungeonInfo : public ClientBase {
public:
    explicit DungeonInfo(MetaClient& client);
    ~DungeonInfo() override;
    static void RegisterTypes(Platform::Types& types);

    void Open(const Engine::DungeonId& dungeon);
    void Close();                                                           // nothing is chosen then
    void OpenWithAreaSelected(const Engine::Dungeon& dungeon, Action back = {});         // the map with this dungeon; nothing when locked
private:
    struct Parts;
    void AddMonster(const Engine::MonsterDataId& monster, Platform::Object& place, bool isRare);
    const std::unique_ptr<Parts> parts;
};

}
