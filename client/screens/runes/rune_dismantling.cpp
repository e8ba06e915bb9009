/*
 * Runs the mode in which runes are picked and then dismantled together. The state is the list of
 * picked ids and whether the mode is on. Toggle, Begin and End change it and then call Show, which
 * redraws the whole bar from that state and raises Changed last. Listeners can then ask IsOn and
 * Has for their own display.
 */
#include "client/screens/runes/rune_dismantling.h"

#include "client/screens/meta_client.h"
#include "client/screens/runes/dismantle_dialogs.h"
#include "client/screens/runes/rune_details.h"
#include "client/shell/back_keys.h"
#include "client/shell/client_handler.h"
#include "client/ui/tap.h"
#include "core/log.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/rules/runes/rune_engine.h"
#include "platform/content/animator.h"
#include "platform/scene/view.h"
#include "platform/ui/button.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

struct RuneDismantling::Parts : ViewOf<RuneDismantling::Parts> {
    static inline const Strings Of{"Menu/RuneDismantling"};
    Link<Animator> Bar{*this, ""};
    Link<Object> Hint{*this, "DismantleHint"}, Gain{*this, "ShardGain"}, RuneShards{*this, "RuneShardGain"},
        SoulShards{*this, "SoulShardGain"};
    Link<Text> Count{*this, "RuneCount"};
    Link<Button> Pick{*this, "PickButton"}, Dismantle{*this, "DismantleButton"}, Cancel{*this, "CancelButton"};
};

RuneDismantling::RuneDismantling(MetaClient& client, Object& bar, Manner manner)
    : meta(client), parts(std::make_unique<Parts>()), manner(std::move(manner)) {
    parts->Bind(bar);
    OnTap(*parts->Pick, [this] { Begin(); });
    OnTap(*parts->Dismantle, [this] { Dismantle(); });
    OnTap(*parts->Cancel, [this] { End(); });
    // The member is meant here, because the parameter of the same name has been moved from.
    meta.Hub.BackKeys->Add(*parts->Cancel, this->manner.BackPriority);
    // Brings the bar into its switched-off look before anyone can listen to Changed.
    Show();
}
RuneDismantling::~RuneDismantling() = default;

bool RuneDismantling::Has(const RuneId& rune) const { return std::ranges::find(picked, rune) != picked.end(); }

void RuneDismantling::Toggle(const RuneId& rune) {
    // The erase returns how many ids it removed; zero means that the rune was not picked yet, so
    // it is added.
    if (std::erase(picked, rune) == 0) picked.push_back(rune);
    Show();
}

void RuneDismantling::Begin() {
    isOn = true;
    Show();
}

void RuneDismantling::End() {
    // Without this check, a call while the mode is off would raise Changed for nothing.
    if (!isOn) return;
    isOn = false;
    picked.clear();
    Show();
}

void RuneDismantling::Dismantle() {
    ClientLog.Debug("Dismantling {0} runes", picked.size());
    meta.Hub.Game.Metagame().RuneEngine->TryDismantleRunes(picked, {});     // asks first
    // Otherwise the mode and the picks stay until the owner calls End.
    if (manner.EndsWithRequest) End();
}

void RuneDismantling::Show() {
    parts->Bar->SetBool("On", isOn);
    parts->Cancel->Owner().SetActive(isOn);
    parts->Hint->SetActive(isOn && picked.empty());
    parts->Gain->SetActive(isOn && !picked.empty());
    parts->Dismantle->Owner().GetOrAdd<VisibilityGroup>().Gray = picked.empty();
    parts->Count->SetText(Format("{0}{1}", manner.Label, picked.size()));
    for (auto [type, part] : {std::pair(RuneShardType::Rune, &*parts->RuneShards), {RuneShardType::Soul, &*parts->SoulShards}}) {
        auto shards = DismantlingShards(meta.Hub.Game.Player(), picked, type);
        // A kind that none of the picked runes yields is hidden instead of showing "0 - 0".
        part->SetActive(shards.Most > 0);
        part->Search("Amount")->GetOrAdd<Text>().SetText(Format("{0} - {1}", shards.Least, shards.Most));
    }
    // Raised after the bar is up to date, and also when the mode begins or ends.
    Changed();
}

}
