/*
 * Shows one rune that still has a crafting state, and lets the player tune it repeatedly or keep
 * it. Open and Refresh fill the card from the player's data; Tune sends a try to the rules, and
 * PlayResult shows the outcome some time after it is known. Because the card can pass to another
 * rune during those waits, the routines carry their own rune id and compare it with the shown one
 * before they touch the card. A hold on the results blocks further tries during the suspense and
 * also cuts short a bar that is still filling.
 */
#include "client/screens/runes/rune_tuning.h"

#include "client/screens/meta_client.h"
#include "client/screens/runes/rune_details.h"
#include "client/screens/runes/rune_pictures.h"
#include "client/shell/client_handler.h"
#include "client/ui/tap.h"
#include "client/ui/widgets/panel.h"
#include "client/ui/widgets/progress_bar.h"
#include "client/visuals/colors.h"
#include "client/visuals/info_client.h"
#include "client/visuals/texts.h"
#include "engine/config/rune_data.h"
#include "engine/game/metagame.h"
#include "engine/player/player.h"
#include "engine/player/rune.h"
#include "engine/rules/runes/rune_engine.h"
#include "platform/audio/audio.h"
#include "platform/content/animator.h"
#include "protocol/game.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

static constexpr int32_t mostTunes = 10;

struct RuneTuning::Parts : ViewOf<RuneTuning::Parts> {
    static inline const Strings Of{"Screens/Tinkerer"};
    Link<Panel> Card{*this, "TuneCard"};
    Link<Object> Meter{*this, "TuneCard/TuneMeter"}, Preview{*this, "TuneCard/RunePreview"}, Effect{*this, "TuneChargeBar/Effect"};
    Link<Animator> Clips{*this, "TuneCard"};
    Link<Text> Rarity{*this, "TuneCard/Rarity"}, NextQuality{*this, "TuneCard/NextQuality"}, Limit{*this, "TuneCard/TuneLimit"},
        Cost{*this, "TuneCard/Cost"};
    Link<ProgressBar> Charge{*this, "TuneChargeBar"};
    Link<Button> Tune{*this, "TuneButton"}, Accept{*this, "AcceptButton"};
    RuneCard Rune;
};

RuneTuning::RuneTuning(MetaClient& client) : ClientBase(client, ScreenType::Tinkerer), parts(Bound<Parts>()) {
    parts->Rune.Bind(parts->Card->Owner());
    OnTap(*parts->Tune, [this] { Tune(); });
    OnTap(*parts->Accept, [this] { Keep(); });
}
RuneTuning::~RuneTuning() = default;

// Both must be there: a rune that is kept has no crafting state left to tune. Refresh reads both
// without a check, so its callers ask here first.
bool RuneTuning::Waits(const RuneId& rune) const { return player.GetCollectedRune(rune) && player.GetRuneCraftingState(rune); }

void RuneTuning::Open(const RuneId& rune, bool isNew) {
    if (!Waits(rune)) return;
    shown = rune;
    // The card is filled before it is shown, so the previous rune is not seen on it.
    Refresh(true);
    parts->Card->Show();
    if (!isNew) return;
    world.The<Audio>().Play("RuneCraft");
    parts->Clips->SetTrigger("ShowResult");
}

// Without updateCharge the bar keeps its old charge, which PlayResult needs after a failure so
// that the growth can be played later.
void RuneTuning::Refresh(bool updateCharge) {
    auto rune = player.GetCollectedRune(shown);
    int32_t tunes = player.GetRuneCraftingState(shown)->TimesTuned;
    // Either bound ends the tuning: after nine tries a tenth is possible, after ten none is, and a
    // Masterwork rune can't be tuned even if tries are left.
    bool canTune = tunes < mostTunes && rune->Quality < RuneQuality::Masterwork;
    parts->Rune.Show(meta, *rune);
    parts->Rarity->SetText(Localized(Format("rarity.{0}", rune->Rarity)));
    parts->Rarity->Color = GetRuneRarityColor(rune->Rarity);
    parts->Limit->SetText(Format("{0}/{1}", tunes, mostTunes));
    parts->Effect->SetActive(false);
    parts->Meter->SetActive(canTune);
    parts->Tune->Owner().SetActive(canTune);
    // The steps below would look for a quality beyond Masterwork, or show a price for a try that
    // can't be made.
    if (!canTune) return;
    ShowNextQuality(*rune);
    int32_t cost = metagame.RuneEngine->RuneTuneCost(shown);
    parts->Cost->SetText(PriceText(cost, player.Gems()));
    if (updateCharge)
        parts->Charge->SetInstant(float(player.GetRuneCraftingState(shown)->TuneCharge),
                                  float(metagame.RuneEngine->RuneTuneMaxCharge(shown)), 0);
}

void RuneTuning::ShowNextQuality(const Rune& rune) {
    // The qualities are taken as consecutive numbers. Refresh comes here only while the quality is
    // below Masterwork, so there is a next one.
    auto next = RuneQuality(int32_t(rune.Quality) + 1);
    parts->NextQuality->SetText(Localized(Format("quality.{0}", next)));
    // The picture is built with the present quality, and then its mark alone is changed to the
    // next one.
    auto& mark = meta.RunePictures->InstantiateRuneImage(*parts->Preview, rune).Search("RuneQuality")->GetOrAdd<Image>();
    mark.SetEnabled(next != RuneQuality::Normal);                           // which has none
    mark.Sprite = Format("RuneQuality_{0}", next);
}

// --- what the player does ---

void RuneTuning::Keep() {
    if (!Waits(shown)) return parts->Card->Hide();                          // it was taken apart, or the card is going already
    // The rune is finished before RuneChanged is told, so that whoever redraws it reads the kept
    // state.
    metagame.RuneEngine->RuneFinish(shown);
    world.The<Input>().DelaySecondTap();                                    // what makes the next one lies behind this button
    world.The<Audio>().Play("RuneAccept");
    parts->Card->Hide();
    meta.RuneChanged(shown);                                                // lists behind the card still show it as it was
}

void RuneTuning::Tune() {
    if (results.Any()) return;
    // The rune is copied into the callback, because the card may show another one by the time the
    // connection is verified.
    hub.VerifyServerConnectionAndDoAction([this, rune = shown] {
        metagame.RuneEngine->TryTuneRune(rune, [this](RuneId tuned, RuneModificationResult result) {
            Start("PlayTuneResultRoutine", PlayResult(tuned, result));
        });
    });
    world.The<Audio>().Play("RuneTune", {.Variation = "Start"});
}

// The rules have decided already. A success is seen after two seconds; a failure then fills the bar, and the next try may begin.
Routine RuneTuning::PlayResult(RuneId rune, RuneModificationResult result) {
    static constexpr float suspense = 2, pause = 1.25f;
    // The hold lasts through the suspense, and meanwhile Tune returns at once. It is given back by
    // hand below, as this routine goes on after a failure.
    auto playing = results.Take();
    parts->Tune->Interactable = false;                                      // the next price is seen before it is paid
    if (result == RuneModificationResult::Fail || result == RuneModificationResult::Success) {
        bool isSuccess = result == RuneModificationResult::Success;
        parts->Clips->SetTrigger(isSuccess ? "TuneSuccess" : "TuneFail");
        world.The<Audio>().Play("RuneTune", {.Delay = suspense, .Variation = isSuccess ? "Success" : "Fail"});
    }
    // When a requirement is missing nothing was tried, so there is no suspense and the button is
    // free again at once.
    if (result != RuneModificationResult::RequirementFail) co_yield WaitSeconds(suspense);
    playing = {};
    parts->Tune->Interactable = true;
    hub.RefreshPlayerStats();
    if (shown != rune || !Waits(rune)) co_return;                           // kept in the meantime; the card may have the next one
    // After a success the bar jumps to its new charge. After a failure it stays for now: the
    // outcome is seen at 2 seconds, and the bar starts to fill at 3.25.
    Refresh(result == RuneModificationResult::Success);
    if (result != RuneModificationResult::Fail) co_return;
    co_yield WaitSeconds(pause);
    bool isNextOnItsWay = results.Any();                                    // the charge would tell what becomes of it
    if (shown == rune && Waits(rune) && !isNextOnItsWay) co_await FillCharge(rune);
}

Routine RuneTuning::FillCharge(RuneId rune) {
    auto& audio = world.The<Audio>();
    // Both numbers are read before the first wait, since the rune may be kept during the filling
    // and its crafting state be gone at the end.
    auto charge = float(player.GetRuneCraftingState(rune)->TuneCharge), most = float(metagame.RuneEngine->RuneTuneMaxCharge(rune));
    parts->Effect->SetActive(true);
    audio.Play("PvPBarFill");
    audio.Play("UITinkle");
    // The filling runs as a routine of its own, so that the loop below can leave it when the next
    // result begins or the bar is no longer active.
    auto filling = hub.Start("FillProgressBarRoutine", parts->Charge->FillProgressBarRoutine(charge, most, false, 0));
    while (filling && !results.Any() && parts->Charge->ActiveAndEnabled()) co_yield Nothing;
    // Still running here means that it was interrupted, so it is stopped and its effects are put
    // out by hand.
    if (filling) {
        filling.Stop();
        parts->Charge->SetFilling(false);
        parts->Effect->SetActive(false);
    }
    audio.Stop("PvPBarFill");
    audio.Stop("UITinkle");
    // Whether the filling ended or was cut short, the bar lands on the exact charge, unless the
    // card has moved on to another rune.
    if (shown == rune) parts->Charge->SetInstant(charge, most, 0);
}

}
