/*
 * Lets the player step through the choices for each layer of a guild emblem. The arrows change the
 * preview kept by the rules, and Refresh redraws everything from it.
 */
#include "client/screens/guild/emblem_editor.h"

#include "client/ui/tap.h"
#include "client/visuals/icons.h"
#include "engine/player/friend.h"
#include "engine/rules/guild/guild_engine.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

void EmblemEditor::Open(GuildEngine& rules) {
    for (int32_t layer = 0; auto& slot : slots) {
        // The tap handler copies layer, so each slot keeps its own number, but holds rules by
        // reference: rules must outlive the handlers.
        auto turn = [&](const char* button, void (GuildEngine::*step)(int32_t)) {
            OnTap(slot->Search(button)->GetOrAdd<Button>(), [this, &rules, step, layer] {
                (rules.*step)(layer);
                Refresh(rules);
            });
        };
        turn("LeftButton", &GuildEngine::GuildIconSelectPrevious);
        turn("RightButton", &GuildEngine::GuildIconSelectNext);
        layer++;
    }
    Root().SetActive(true);
    Refresh(rules);
}

void EmblemEditor::Refresh(const GuildEngine& rules) {
    RefreshGuildIcons(*preview, rules.GuildIconPreviews);
    for (size_t layer = 0; layer < slots.size(); layer++) RefreshGuildIcon(*slots[layer].Search("Icon"), layer, rules.GuildIconPreviews);
}

}
