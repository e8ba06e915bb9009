#pragma once

#include "client/screens/client_base.h"
#include "core/routine.h"
#include "engine/foundation/ids.h"

namespace Qor::Client {

class Workshop : public ClientBase {
public:
    explicit Workshop(MetaClient& meta);
    ~Workshop() override;
    static void RegisterTypes(Platform::Types& types);

    void OpenTinkerer();
    void PlayTinkererUnlock();                                              // unlocks its button in the main menu
    // window and tune card; ends when the rune is no longer in the works
    Routine ShowTuning(Engine::RuneId rune);
    void CloseTinkererRuneCard();                                           // after runes were dismantled
private:
    struct Parts;
    const std::unique_ptr<Parts> parts;
};

}
