#pragma once

#include "client/screens/client_base.h"
#include "engine/foundation/ids.h"

namespace Qor::Client {

// The runes tab of a hero.
class HeroRunes : public ClientBase {
public:
    explicit HeroRunes(MetaClient& meta);
    ~HeroRunes() override;
    static void RegisterTypes(Platform::Types& types);

    void BindRune(const Engine::RuneId& rune, bool setActivated, bool playAnimations);           // shows a rune in its slot
    void UnbindRune(int32_t slot, bool playAnimations);
    void OpenRunePanel(const Engine::RuneId& rune);
    void CloseRunePanel();
    void DisableRuneDismantle();
private:
    struct Parts;
    const std::unique_ptr<Parts> parts;
};

}
