/*
 * Keeps one sign for each visible status of a figure. Show compares the statuses with the signs it
 * has, removes those that ended, adds the new ones, and then lets Refresh write the turns left.
 * Refresh can also be called alone when only the time has changed.
 */
#include "client/battle/status_row.h"

#include "client/visuals/info_client.h"
#include "engine/battle/battle_engine.h"
#include "platform/content/content.h"
#include "platform/ui/text.h"

namespace Qor::Client {

using Engine::ActorStatus;

void StatusRow::Show(const Engine::BattleEngine& rules, const Engine::BattleActorId& actor, ActorStatus statuses) {
    statuses &= ~ActorStatus::HiddenStatuses;
    // The signs that remain keep their order, and new ones go to the end; that makes the row
    // follow the order of arrival.
    std::erase_if(signs, [&](auto& sign) {
        bool ended = !HasAny(statuses, sign.Status);
        if (ended && sign.Object) sign.Object->Destroy();
        return ended;
    });
    for (auto status : Enumerate(statuses)) {
        if (std::ranges::any_of(signs, [&](auto& sign) { return sign.Status == status; })) continue;
        auto& made = World().The<Platform::Content>().Make("Battle/Status", Owner());
        made.Search("Icon")->GetOrAdd<Platform::Image>().Sprite = NameOf(status) + "StatusIcon";
        made.GetOrAdd<InfoButton>().InfoId = Engine::InfoDataId("ActorStatus." + NameOf(status));
        signs.push_back({status, made});
    }
    Refresh(rules, actor);
}

void StatusRow::Refresh(const Engine::BattleEngine& rules, const Engine::BattleActorId& actor) {
    static constexpr int32_t lasting = 1000;
    for (auto& [status, object] : signs) {
        auto time = actor.IsEmpty() ? rules.GetMaxStatusLeft(status) : rules.GetStatusLeft(actor, status);
        if (!object) continue;
        bool isCounted = time.TotalTurns >= 1;                              // a shield without a status of its own isn't
        // With 2 of 4 turns left the text is "2" and the fill 0.5. From 1000 turns on no number is
        // shown. An uncounted status stays full, which also avoids dividing by 0.
        if (auto turns = object->Search("Turns"))
            turns->GetOrAdd<Platform::Text>().SetText(isCounted && time.TurnsLeft < lasting ? Format("{0}", time.TurnsLeft) : "");
        object->Search("Fill")->GetOrAdd<Platform::Image>().SetFill(isCounted ? float(time.TurnsLeft) / float(time.TotalTurns) : 1);
        if (isCounted) ExplainStatus(object->GetOrAdd<InfoButton>(), status, time.TurnsLeft, time.TotalTurns, time.Value);
    }
}

}
