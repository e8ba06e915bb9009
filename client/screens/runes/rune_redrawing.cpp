/*
 * A tap on a bonus row toggles its index in a list, and the button hands those indices, or in the
 * other mode the whole rune, to the rules engine. What can be checked here is checked first and
 * answered with a notification; a reset asks in a dialog before it is sent. The callback from
 * Answer leads to ShowDrawn, which takes the list, tells other screens of the change and starts
 * the clip of the base class. When the clip ends, the base class calls Show again, and the new
 * bonuses appear.
 */
#include "client/screens/runes/rune_redrawing.h"

#include "client/screens/menu/dialogs.h"
#include "client/screens/meta_client.h"
#include "client/screens/runes/rune_pictures.h"
#include "client/shell/action_blocker.h"
#include "client/shell/client_handler.h"
#include "client/shell/notification_handler.h"
#include "client/shell/ui_screen.h"
#include "client/ui/tap.h"
#include "client/visuals/texts.h"
#include "engine/game/metagame.h"
#include "engine/player/player.h"
#include "engine/player/rune.h"
#include "engine/rules/runes/rune_engine.h"
#include "platform/content/animator.h"
#include "platform/scene/view.h"
#include "platform/ui/button.h"
#include "platform/ui/graphic.h"
#include "platform/ui/text.h"

#include <algorithm>
#include <numeric>

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

// Both pages are bound with this one view. The optional links may be absent from a page, so Show
// touches them only when single bonuses are chosen.
struct RuneRedrawing::Parts : ViewOf<RuneRedrawing::Parts> {
    static inline const Strings Of{"RuneUpgrade/Convert", "RuneUpgrade/Reset"};
    Link<Object> Image{*this, "RuneImage"}, Costs{*this, "Costs"};
    Link<Object> SelectBonusesTip{*this, "SelectBonusesTip", Optional}, NoBonuses{*this, "NoBonuses", Optional};
    Link<Text> ModificationsLeft{*this, "ModificationsLeft"}, Gold{*this, "GoldCost/Text"}, Stones{*this, "StoneCost/Text"},
        Alchemical{*this, "AlchemicalStoneCount/Text"}, Spiritual{*this, "SpiritualStoneCount/Text"};
    Link<Text> Modifications{*this, "ModificationCost/Text", Optional};
    Links<Object> Bonuses{*this, "Bonus0*"};
    Link<Animator> Circle{*this, "Circle"};
    Link<Button> Go{*this, "GoButton"};
};

struct RuneRedrawing::Choice : ViewOf<RuneRedrawing::Choice> {
    static inline const Strings Of{"RuneUpgrade/Bonus"};
    Link<Object> Select{*this, "Select"}, Selected{*this, "Selected"}, SelectedBG{*this, "SelectedBG"};
};

// Row 0 holds the main bonus, which can't be drawn anew, so the taps start at row 1 and are
// shifted by one: a tap on row 3 toggles index 2. For a reset the rows get no tap.
RuneRedrawing::RuneRedrawing(MetaClient& client, const std::string& page, bool all)
    : RuneUpgradeTab(client), parts(std::make_unique<Parts>()), all(all) {
    parts->Bind(*screen->Owner().Search(page));
    OnTap(*parts->Go, [this] { Draw(); });
    for (size_t i = 1; i < parts->Bonuses.size() && !all; i++)
        OnTap(parts->Bonuses[i].GetOrAdd<Button>(), [this, i] { Choose(int32_t(i) - 1); }, "");
}
RuneRedrawing::~RuneRedrawing() = default;

// The number of erased entries tells whether the index was chosen: zero means that it wasn't, so
// it is appended. While a result is shown the tap is ignored, as a refresh would reveal the new
// bonuses before the clip has ended.
void RuneRedrawing::Choose(int32_t index) {
    if (IsShowingResult()) return;
    if (std::erase(chosen, index) == 0) chosen.push_back(index);
    world.The<Input>().Renew(parts->Go->Owner());
    Refresh();
}

// --- how it looks ---

Object& RuneRedrawing::BonusRow(size_t index) { return parts->Bonuses[index]; }

void RuneRedrawing::Show(Rune& rune) {
    meta.RunePictures->InstantiateRuneImage(*parts->Image, rune);
    meta.RunePictures->RefreshBonuses({parts->Bonuses.begin(), parts->Bonuses.end()}, rune, false);
    // Secondary bonus i stands in row i + 1, so the page needs at least one row more than the rune
    // has secondary bonuses.
    for (size_t i = 0; i < rune.SecondaryBonuses.size() && !all; i++) {
        bool isChosen = std::ranges::find(chosen, int32_t(i)) != chosen.end();
        Choice choice;
        choice.Bind(parts->Bonuses[i + 1]);
        choice.Select->SetActive(true);
        choice.Selected->SetActive(isChosen);
        choice.SelectedBG->SetActive(isChosen);
    }
    // A reset counts as one modification however many bonuses it changes, while each chosen bonus
    // counts for itself: three chosen ones show three times the gold and three stones.
    int32_t count = all ? 1 : int32_t(chosen.size()), left = ModificationsLeft(rune);
    int32_t alchemical = player.RuneStoneCount(RuneStone::Alchemical), spiritual = player.RuneStoneCount(RuneStone::Spiritual);
    parts->Go->Owner().GetOrAdd<VisibilityGroup>().Gray = all ? rune.SecondaryBonuses.empty() : chosen.empty();
    if (!all) {
        parts->SelectBonusesTip->SetActive(chosen.empty());
        parts->NoBonuses->SetActive(rune.SecondaryBonuses.empty());
        parts->Costs->SetActive(!chosen.empty());
        parts->Modifications->SetText(PriceText(count, left));
    }
    parts->ModificationsLeft->SetText(left);
    // The count is widened before the multiplication, so that the product is made in 64 bits.
    parts->Gold->SetText(PriceText(int64_t(count) * rune.ModificationGoldCost(), player.Gold()));
    parts->Stones->SetText(PriceText(count, all ? spiritual : alchemical));
    parts->Alchemical->SetText(alchemical);
    parts->Spiritual->SetText(spiritual);
}

// --- drawing ---

void RuneRedrawing::Draw() {
    auto rune = CurrentRune();
    if (!rune || IsShowingResult()) return;
    if (rune->SecondaryBonuses.empty()) hub.NotificationHandler->Send(NotificationDataId("Rune.Convert.NoBonuses"));
    else if (all) {
        // The id is copied because the dialog may be answered after this method has returned.
        // Answer is called inside the lambda, so the action blocker comes into play only once the
        // reset goes ahead.
        auto reset = [this, id = rune->Id()] { metagame.RuneEngine->TryResetRune(id, Answer()); };
        bool hasStone = player.RuneStoneCount(RuneStone::Spiritual) > 0;    // else the rules say what is missing
        meta.Dialogs->AskToUseUp(hasStone ? rune->Id() : RuneId(), reset, "Rune.Reset");
    } else DrawChosen(*rune);
}

void RuneRedrawing::DrawChosen(const Rune& rune) {
    auto ask = [this](std::string_view id, std::vector<Value> variables = {}) {
        hub.NotificationHandler->Send(NotificationDataId(id), {.Variables = std::move(variables)});
    };
    int32_t left = ModificationsLeft(rune), count = int32_t(chosen.size());
    if (count == 0) return ask("Rune.Convert.SelectBonuses");
    // The limit is checked against the whole choice before the first request: with two
    // modifications left and three chosen, none is sent.
    if (left < count) return ask("Rune.ModificationLimitWarning", {left, count});
    auto whenAnswered = Answer();
    auto isDrawn = [&](int32_t index) {
        return metagame.RuneEngine->TryResetRuneBonus(rune.Id(), index, whenAnswered) == RuneModificationResult::Success;
    };
    // The search is run for its side effect: it sends the requests in the order of the taps and
    // stops at the first refusal. With 2, 0, 1 chosen and 0 refused, 1 is not sent and the list
    // shrinks to 2. If the very first is refused, the choice stays whole for another try.
    auto refused = std::ranges::find_if_not(chosen, isDrawn);
    if (refused != chosen.begin()) chosen.erase(refused, chosen.end());     // what was drawn before stays so, and is shown
}

// The rules keep it only when they have drawn.
std::function<void(RuneModificationResult)> RuneRedrawing::Answer() {
    return hub.ActionBlocker->Until([this](RuneModificationResult) { ShowDrawn(); });
}

void RuneRedrawing::ShowDrawn() {
    auto rune = CurrentRune();
    // The page may have been closed, or the rune lost, while the answer was on its way.
    if (!rune) return;
    // The choice is emptied before the page is redrawn, so no row stays marked, while the indices
    // live on for the result.
    auto changed = std::exchange(chosen, {});
    if (all) {
        // After a reset each secondary bonus stands out: three of them give the indices 0, 1 and
        // 2.
        changed.resize(rune->SecondaryBonuses.size());
        std::iota(changed.begin(), changed.end(), 0);
    }
    PlaySound("RuneConvert");
    PlaySound("RuneUp", "Success", 1.5f);
    TellChange(rune->Id());
    // This comes last, since opening the tab anew would stop a result that is already running.
    ShowResult(*parts->Go, *parts->Circle, "Success", std::move(changed));
}

}
