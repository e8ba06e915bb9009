#pragma once

#include "client/screens/client_base.h"
#include "engine/foundation/ids.h"

namespace Qor::Client {

class ChestOpening : public ClientBase {
public:
    explicit ChestOpening(MetaClient& meta);
    ~ChestOpening() override;
    static void RegisterTypes(Platform::Types& types);

    // before every request to open a chest; false: one is being opened
    bool Begin();
    void Cancel();                                                          // the request has failed
    void OpenChest(const Engine::ChestId& chest, Engine::ScreenType backScreen, int32_t tabIndex);
    void PostChestOpenTutorials(const Engine::ChestId& chest);              // the slide that follows this chest
    void DisableChestSummarySell();                                         // ends the summary's sell mode
private:
    struct Parts;
    const std::unique_ptr<Parts> parts;
};

}
