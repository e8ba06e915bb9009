#pragma once

#include "engine/fwd.h"
#include "platform/scene/view.h"
#include "platform/ui/button.h"

namespace Qor::Client {

// The panel in which a guild's emblem is put together: a cloth, and a sign or none. The rules keep the choice as a preview.
struct EmblemEditor : Platform::ViewOf<EmblemEditor> {
    static inline const Platform::Strings Of{"Guild/EmblemEditor"};
    Platform::Link<Platform::Button> Background{*this, "Background"}, Confirm{*this, "ConfirmIconButton"};

    void Open(Engine::GuildEngine& rules);
    void Close() { Root().SetActive(false); }
private:
    void Refresh(const Engine::GuildEngine& rules);
    Platform::Link<Platform::Object> preview{*this, "PreviewIcons"};
    Platform::Links<Platform::Object> slots{*this, "Slot*"};
};

}
