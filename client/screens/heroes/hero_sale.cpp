/*
 * Runs a sale over the finds that a screen is showing. Begin turns the mode on and touches every
 * find, taps then change single ones, Ask opens a dialog that leads to Sell, and End clears the
 * choice and leaves the mode. The state is isOn and Choice; whatever changes them here finishes in
 * Refresh, which sets the buttons from both and then calls the owner back.
 */
#include "client/screens/heroes/hero_sale.h"

#include "client/screens/heroes/hero_info.h"
#include "client/screens/menu/dialogs.h"
#include "client/screens/meta_client.h"
#include "client/shell/client_handler.h"
#include "client/ui/tap.h"
#include "client/visuals/hero_layout_callbacks.h"
#include "core/format.h"
#include "engine/config/reward_data.h"
#include "engine/game/metagame.h"
#include "engine/rules/heroes/fusion_engine.h"
#include "engine/rules/runes/rune_engine.h"
#include "platform/scene/view.h"
#include "platform/ui/button.h"
#include "platform/ui/text.h"

#include <algorithm>

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

struct HeroSale::Parts : ViewOf<HeroSale::Parts> {
    static inline const Strings Of{"Screens/HeroSummon", "Screens/DungeonReward", "Screens/ChestOpening"};
    Link<Object> Hint{*this, "SellHint"}, Gain{*this, "Gain"};
    Link<Text> Count{*this, "SellHeroCount"}, Gold{*this, "SellGain"}, Action{*this, "ConfirmSellButton/Text"};
    Link<Button> Sell{*this, "SellButton"}, Confirm{*this, "ConfirmSellButton"}, Cancel{*this, "CancelSellButton"};
};

// The parameter has been moved from once the body runs; the member of the same name is the one
// that Refresh calls. It is called unchecked, so the owner must pass a function that is not empty.
HeroSale::HeroSale(MetaClient& client, Object& place, std::function<void()> changed)
    : ClientBase(client), Choice(metagame), parts(std::make_unique<Parts>()), changed(std::move(changed)) {
    parts->Bind(place);
    OnTap(*parts->Sell, [this] { Begin(); }, "");
    OnTap(*parts->Confirm, [this] { Ask(); }, "");
    OnBack(*parts->Cancel, 200, [this] { End(); });
    meta.HeroesChanged.Add(*this, [this] { Refresh(); });                   // one of them may be a favourite by now
}
HeroSale::~HeroSale() = default;

// The callbacks hold this, so cards that use them must not outlive the sale. A sold hero is
// reported as in use, and only the text tells the two apart.
std::shared_ptr<HeroLayoutCallbacks> HeroSale::Cards() {
    auto callbacks = std::make_shared<HeroLayoutCallbacks_hero>(metagame);
    auto isSold = [this](auto& id) { return Choice.IsGone(AsHero(id)); };
    callbacks->GetElementState = [this](auto& id) { return Choice.Has(AsHero(id)) ? ElementStates::Selected : ElementStates::Normal; };
    callbacks->IsInUse = isSold;
    callbacks->GetInUseText = [this, isSold](auto& id) { return Localized(isSold(id) ? "herolayout.sold" : "herolayout.inuse"); };
    callbacks->GetPartyText = [this](auto&) { return Localized("herolayout.party"); };
    callbacks->OnClick = [this](auto& id, auto&) { Touch(AsHero(id)); };
    return callbacks;
}

// Outside a sale a tap on a hero opens his details, while a find of another type does nothing.
void HeroSale::Touch(const SaleChoice::Item& find) {
    if (isOn) {
        Choice.Touch(find);
        Refresh();
    } else if (auto* hero = std::get_if<HeroId>(&find)) meta.HeroInfo->OpenHeroInfo(*hero, {.ShowAvailability = true});
}

bool HeroSale::IsPossible() const {
    return std::ranges::any_of(Finds, [this](auto& find) { return Choice.CanSell(find); });
}

// Counts on the empty choice that End leaves, since each find gets the same Touch as a tap would
// give it.
void HeroSale::Begin() {
    isOn = true;
    for (auto& find : Finds) Choice.Touch(find);
    Refresh();
}

void HeroSale::Ask() {
    meta.Dialogs->AskToGiveAway(Choice.Heroes(), [this] { Sell(); }, Choice.Runes());
}

// Both engine calls read Choice, so End, which clears it, must come after them. Gold from heroes
// is added to what the runes gave: 300 and 500 make one notice of 800. An empty gold adds nothing,
// but broken runes alone still bring the notice.
void HeroSale::Sell() {
    RewardData gain;
    bool hasBroken = metagame.RuneEngine->TryDismantleRunes(Choice.Runes(),
                                                            {.RequireConfirmation = false, .SendEvents = false, .Reward = &gain});
    auto gold = metagame.FusionEngine->TrySellHeroes(Choice.Heroes());
    gain.Gold += gold.value_or(0);
    if (gold || hasBroken) meta.Dialogs->SendRewardNotification(gain);
    if (hasBroken) meta.RuneChanged(RuneId());
    End();
    hub.RefreshPlayerStats();
}

void HeroSale::End() {
    isOn = false;
    Choice.Clear();
    Refresh();
}

void HeroSale::Refresh() {
    size_t count = Choice.Count(), heroes = Choice.Heroes().size();
    parts->Sell->Owner().SetActive(!isOn && IsPossible());
    parts->Confirm->Owner().SetActive(isOn);
    parts->Confirm->Interactable = count > 0 && !Choice.LeavesTooFew();
    parts->Action->SetText(Choice.Action());
    parts->Cancel->Owner().SetActive(isOn);
    parts->Hint->SetActive(isOn && count == 0);
    parts->Count->Owner().SetActive(isOn && count > 0);
    // Too few heroes left takes precedence over the numbers. Otherwise a choice of one sort shows
    // one number, and a mixed one shows both: 5 finds with 3 heroes give 3 and 2.
    parts->Count->SetText(Choice.LeavesTooFew() ? Localized("herocollection.toofew")
                          : heroes == 0 || heroes == count
                              ? Format(Localized("herocollection.sellcount"), count)
                              : Format(Localized("chestsummary.sellcount"), heroes, count - heroes));
    parts->Gain->SetActive(isOn && count > 0 && !Choice.LeavesTooFew());
    parts->Gold->SetText(Choice.Gold());
    // The owner's function must not call Refresh or End, as either would lead straight back here
    // without end.
    changed();
}

}
