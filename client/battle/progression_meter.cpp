/*
 * Builds a row of beads, one for each room, and marks how far the party has come. Init must run
 * before SetIndicatorPosition, which finds the beads by their order in the row, counted from 0.
 */
#include "client/battle/progression_meter.h"

#include "client/battle/battle_screen_view.h"
#include "client/shell/scene_tools.h"
#include "core/format.h"
#include "engine/foundation/localization.h"
#include "platform/content/content.h"

namespace Qor::Client {

using namespace Platform;

ProgressionMeter::ProgressionMeter(BattleClient& battle) : BattlePart(battle) {}
ProgressionMeter::~ProgressionMeter() = default;

void ProgressionMeter::Init(int32_t rooms) {
    static constexpr float room = 300, bead = 24, longest = 26;             // of the row; of a bead; the way to the next
    auto& row = *screen.BattleProgression;
    DespawnChildren(row);
    // Beads and ways share the width of the row. 5 rooms would leave 36, cut to 26; 10 rooms leave
    // 6; 13 leave less than nothing, and the ways are hidden.
    float way = std::min(longest, room / float(std::max(rooms, 1)) - bead);
    for (int32_t i = 0; i < rooms; i++) {
        auto& marker = world.The<Content>().Make("Battle/Room", row);
        marker.Search("Way")->SetActive(i > 0 && way > 0);
        marker.Search("Way")->SetW(way);
        marker.Search("Boss")->SetActive(i == rooms - 1);
    }
    SetIndicatorPosition(0, 0);
}

void ProgressionMeter::SetIndicatorPosition(int32_t startMarker, float progress) {
    // The mark jumps halfway: from bead 1 a progress of 0.4 stays at 1, and 0.5 gives 2.
    int32_t here = startMarker + (progress < 0.5f ? 0 : 1), index = 0;
    for (auto& marker : screen.BattleProgression->Children()) {
        auto& clips = marker->GetOrAdd<Animator>();
        clips.SetBool("Reached", index <= here);
        clips.SetBool("Here", index == here);
        index++;
    }
}

void ProgressionMeter::Announce(int32_t room) {
    auto& title = world.The<Content>().Make("Battle/RoomTitle", screen.TopEffects);
    title.Search("Text")->GetOrAdd<Text>().SetText(Format("{0} {1}/{2}", Engine::GetLocalization("word.battle"), room, battle.Shown.Rooms));
}

}
