#pragma once

#include "client/screens/client_base.h"
#include "engine/foundation/ids.h"

namespace Qor::Client {

// What may be in a chest, and how it opens.
class ChestInfo : public ClientBase {
public:
    explicit ChestInfo(MetaClient& client);
    ~ChestInfo() override;

    void OpenChestInfoScreen(const Engine::ChestId& chest);                 // one that the player holds
    void OpenChestInfoScreen(const Engine::ChestDataId& chest, int32_t cost, Action buy);        // one of the shop
    void RefreshTimers() override;
private:
    struct Parts;
    void Show(const Engine::ChestData& data, const std::string& icon);
    void ShowDrops(const Engine::ChestData& data);
    void PointAt(Platform::Ref<Platform::Object> slot);
    void Open();
    void Watch();
    const std::unique_ptr<Parts> parts;
    Engine::ChestId shown;                                                  // empty for one of the shop
};

}
