/*
 * Tries to raise a rune's level, once or in a series, and plays what became of each try. Begin
 * starts the chain: Try verifies the connection and sends the request, the resulting event goes to
 * PlayResults, and after a failure with tries left that calls Try again. The count triesLeft is
 * above zero only in a series, so zero stands both for a single try and for a series that was
 * stopped. The chain ends in EndSeries, which enables the buttons that Try disabled.
 */
#include "client/screens/runes/rune_level_up.h"

#include "client/screens/meta_client.h"
#include "client/screens/runes/rune_details.h"
#include "client/screens/runes/rune_pictures.h"
#include "client/shell/action_blocker.h"
#include "client/shell/client_handler.h"
#include "client/shell/ui_screen.h"
#include "client/ui/tap.h"
#include "client/visuals/info_client.h"
#include "client/visuals/texts.h"
#include "core/log.h"
#include "engine/foundation/str.h"
#include "engine/game/metagame.h"
#include "engine/messages/game_events.h"
#include "engine/player/player.h"
#include "engine/player/rune.h"
#include "engine/rules/options/account_engine.h"
#include "engine/rules/runes/rune_engine.h"
#include "platform/content/animator.h"
#include "platform/scene/view.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

static constexpr int32_t TriesOfSeries = 10;

struct RuneLevelUp::Parts : ViewOf<RuneLevelUp::Parts> {
    static inline const Strings Of{"RuneUpgrade/LevelUp"};
    Link<Object> Image{*this, "RuneImage"}, Arrow{*this, "RuneLevelArrow"}, Costs{*this, "UpgradeCosts"}, ShardCost{*this, "ShardCost"},
        MainArrow{*this, "Bonus01/Arrow"};
    Link<Text> Level{*this, "RuneLevel"}, NextLevel{*this, "RuneNextLevel"}, GoldCost{*this, "GoldCost/Text"},
        Shards{*this, "ShardCost/Text"}, SuccessRate{*this, "SuccessRate/Text"}, RuneShards{*this, "RuneShards"}, SoulShards{*this, "SoulShards"},
        NextMainBonus{*this, "Bonus01/NewValue"}, TriesLeft{*this, "UpgradesRemaining"};
    Link<Platform::Image> ShardIcon{*this, "ShardCost/Icon"};
    Link<InfoButton> ShardInfo{*this, "ShardCost"};
    Links<Object> Bonuses{*this, "Bonus0*"};
    Link<Animator> Circle{*this, "UpgradeCircle"}, Content{*this, ""};
    Link<Button> Once{*this, "UpgradeButton"}, Series{*this, "Upgrade10Button"}, Stop{*this, "StopUpgradeButton"};
};

RuneLevelUp::RuneLevelUp(MetaClient& client) : RuneUpgradeTab(client), parts(std::make_unique<Parts>()) {
    parts->Bind(*screen->Owner().Search("LevelUpPage"));
    OnTap(*parts->Once, [this] { Begin(0); });
    OnTap(*parts->Series, [this] { Begin(TriesOfSeries); });
    OnTap(*parts->Stop, [this] { EndAfterThisTry(); });
}
RuneLevelUp::~RuneLevelUp() = default;

// --- tries ---

void RuneLevelUp::Begin(int32_t tries) {
    if (IsPlaying()) return;
    if (!CurrentRune()) return ClientLog.Warning("Attempted to upgrade rune without selected rune existing");
    SetTriesLeft(tries);
    Try(hub.ActionBlocker->Until());
}

void RuneLevelUp::Try(Action whenVerified) {
    // Remembered before the check, because the player may stop while it runs. With 7 left,
    // inSeries is true; after a stop, send finds 0 and gives up without a request. A single try
    // has 0 from the start and must still be sent.
    bool inSeries = triesLeft > 0;
    auto send = [this, whenVerified, inSeries] {
        whenVerified();
        auto rune = CurrentRune();
        if (!rune || (inSeries && triesLeft < 1)) return EndSeries();       // stopped meanwhile
        // Begin only refuses while a result is playing. Between request and result nothing plays
        // yet, so these flags are what hold back a second tap.
        parts->Once->Interactable = parts->Series->Interactable = false;
        metagame.RuneEngine->TryLevelUpRune(rune->Id());                    // what became of it is told by an event
    };
    metagame.AccountEngine->VerifyServerConnectionAndDoAction(send, [this] { EndSeries(); });
}

void RuneLevelUp::SetTriesLeft(int32_t count) {
    triesLeft = count;
    parts->TriesLeft->SetText(Format(Localized("word.triesremaining"), count));
    ShowButtons();
}

void RuneLevelUp::EndSeries() {
    SetTriesLeft(0);
    // Clear may lead here in the middle of an animation; the buttons then stay disabled until
    // PlayResults has let go of playing and calls EndSeries again.
    parts->Once->Interactable = parts->Series->Interactable = !IsPlaying();
}

Routine RuneLevelUp::PlayResults(UpgradeRuneEvent event) {
    // Bad luck has its own reason and goes on below; any other failure ends the series without an
    // animation.
    if (!event.Success && event.ReasonId != "Rune_Upgrade_Failed") {        // refused
        EndSeries();
        co_return;
    }
    auto isPlaying = playing.Take();
    // Counted when the result arrives, not when the request is sent: a series of 10 shows 9 during
    // its first animation. The condition keeps a single try at 0.
    if (triesLeft > 0) SetTriesLeft(triesLeft - 1);
    hub.RefreshPlayerStats();
    ShowShards();
    PlaySound("RuneUp", "Start");
    if (event.Success) PlaySound("RuneAccept", "", 1.8f);
    PlaySound("RuneUp", event.Success ? "Success" : "Fail", event.Success ? 2.5f : 1.8f);
    std::string outcome = event.Success ? "Success" : "Fail";
    co_yield parts->Circle->Play(outcome);

    Refresh();
    if (event.Success) {
        PlaySound("RuneUpGlow");
        PraiseBonuses(event);
        TellChange(event.RuneId);                                           // the player may have left this tab meanwhile
    }
    // Let go first, or EndSeries would still see a playing result and leave the buttons disabled.
    isPlaying = {};
    if (event.Success || triesLeft < 1 || !CurrentRune()) EndSeries();
    else Try([] {});                                                        // the player may stop at any time
}

void RuneLevelUp::PraiseBonuses(const UpgradeRuneEvent& event) {
    auto praise = [this](size_t row, std::string_view trigger) { BonusRow(row).GetOrAdd<Animator>().SetTrigger(trigger); };
    praise(0, "BonusUpgraded");
    if (event.GotNewSecondaryBonus) {
        parts->Content->SetTrigger("SecondaryBonus");
        // Row 0 is the main bonus, so the secondary bonuses start at row 1. The new one is taken
        // to be the last: with three secondary bonuses its row is 3.
        if (auto rune = CurrentRune()) praise(rune->SecondaryBonuses.size(), "GotBonus");
        PlaySound("RuneUpBonus");
        return;
    }
    // These indices count from 0, so index 0 means row 1; negative ones are skipped.
    for (int32_t index : event.IncreasedSecondaryIndices)
        if (index >= 0) praise(size_t(index) + 1, "BonusUpgraded");
}

// --- how it looks ---

Object& RuneLevelUp::BonusRow(size_t index) { return parts->Bonuses[index]; }

void RuneLevelUp::Show(Rune& rune) {
    bool canGrow = rune.CanUpgrade();
    meta.RunePictures->InstantiateRuneImage(*parts->Image, rune);
    meta.RunePictures->RefreshBonuses({parts->Bonuses.begin(), parts->Bonuses.end()}, rune, true);
    parts->Level->SetText(canGrow ? Format("{0}", rune.Level) : Format("{0} {1}", rune.Level, Localized("word.max")));
    parts->NextLevel->SetText(rune.Level + 1);
    // At the highest level there is no next value to ask for, so the level is capped; the text is
    // hidden below anyway.
    parts->NextMainBonus->SetText(FormatBonus(rune.MainBonusLevelValue(std::min(rune.Level + 1, Rune::MaxLevel)), rune.MainBonusType()));
    for (auto* part : {&*parts->Arrow, &parts->NextLevel->Owner(), &*parts->Costs, &*parts->MainArrow, &parts->NextMainBonus->Owner()})
        part->SetActive(canGrow);
    parts->Circle->SetTrigger("Idle");
    ShowButtons();
    ShowShards();
    if (canGrow) ShowCosts(rune);
}

void RuneLevelUp::ShowButtons() {
    // Without a rune, both start buttons are hidden. In a series the single button stays visible,
    // while stop takes the place of the series button.
    auto rune = CurrentRune();
    bool canGrow = rune && rune->CanUpgrade(), inSeries = triesLeft > 0;
    parts->Once->Owner().SetActive(canGrow);
    parts->Series->Owner().SetActive(canGrow && !inSeries);
    parts->Stop->Owner().SetActive(inSeries);
    parts->TriesLeft->Owner().SetActive(inSeries);
}

void RuneLevelUp::ShowShards() {
    ShowOwnedShards(player, *parts->RuneShards, *parts->SoulShards);
}

void RuneLevelUp::ShowCosts(const Rune& rune) {
    int32_t gold = rune.UpgradeGoldRequirement(), shards = rune.UpgradeShardRequirement();
    auto price = Str::FormatAbbreviateNumber(gold, metagame);
    // The full amounts are compared, not the shortened text; having exactly the price is enough.
    parts->GoldCost->SetText(player.Gold() < gold ? InAmountColor(false, price) : price);
    auto type = rune.UpgradeShardType();
    parts->ShardCost->SetActive(shards > 0);
    parts->Shards->SetText(PriceText(shards, player.GetRuneShardCount(type)));
    parts->ShardIcon->Sprite = type == RuneShardType::Soul ? "SoulShard" : "WaterShard";
    parts->ShardInfo->SetInfoId(type == RuneShardType::Soul ? "Rune.UpgradeCost.SoulShard" : "Rune.UpgradeCost.RuneShard");
    parts->SuccessRate->SetText(Format("{0}%", rune.UpgradeSuccessRate()));
}

}
