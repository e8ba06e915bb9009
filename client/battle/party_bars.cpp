/*
 * Draws the party's health, shield, hand total and statuses into widgets of the battle screen.
 * Refresh reads health, shield and statuses from the rules' state, while the other methods take
 * their values from whoever shows an event. Health is kept twice: the bar shows what has been
 * drawn so far, and the number left counts blows that the bar has yet to follow. RefreshHealth
 * brings both to the same value again.
 */
#include "client/battle/party_bars.h"

#include "client/battle/battle_screen_view.h"
#include "client/battle/board.h"
#include "client/battle/game_card.h"
#include "client/battle/status_row.h"
#include "engine/battle/battle_engine.h"
#include "engine/foundation/unit_flags.h"
#include "platform/content/content.h"

namespace Qor::Client {

using namespace Platform;
using Engine::ActorStatus;

PartyBars::PartyBars(BattleClient& battle) : BattlePart(battle) {}
PartyBars::~PartyBars() = default;

ProgressBar& PartyBars::Health() const { return screen.HealthBar; }
ShieldBar& PartyBars::Shield() const { return screen.ArmourBar; }

Animator& PartyBars::Clips() const { return screen.HealthBar->Owner().GetOrAdd<Animator>(); }

void PartyBars::Refresh() {
    auto state = rules.State();
    auto statuses = rules.GetCombinedHeroStatuses();
    RefreshHealth(state.GetCombinedHealth());
    Shield().SetFillAmount(ShieldBar::RatioOf(state.GetShield(), state.GetMaxShield()));
    Clips().SetBool("Armour", state.GetShield() > 0);
    // Each of these flags is set to true or false, so a status that has ended is switched off here
    // as well.
    for (auto status : Enumerate(ActorStatus::All))
        if (AffectsAllHeroesAtOnce(status)) Clips().SetBool(NameOf(status), HasAny(statuses, status));
    RefreshPlayerStatusIcons(statuses);
}

// Blows are counted from the one before, not from the bar. With 50 left, a new health of 30 gives
// 20, and a following -5 gives 30, since health is cut off at 0.
int32_t PartyBars::StrikeOff(int32_t newHealth) {
    int32_t before = std::exchange(left, std::max(newHealth, 0));
    return before - left;
}

void PartyBars::RefreshHealth(int32_t health) {
    left = health;
    static constexpr float low = 0.2f;
    auto& bar = *screen.HealthBar;
    auto hideMarks = [&bar] {
        bar.HideSubBar(Remains);
        bar.HideSubBar(Loss);
    };
    // Handed over before the fill is set, so that it is in place whenever the fill ends. A later
    // call replaces one that is still pending.
    bar.OnceFilled(hideMarks);
    auto most = float(rules.State().GetCombinedMaxHealth());
    bar.SetFillAmount(float(health), most);
    // With a maximum of 200 the mark shows from 1 to 40 health, and is hidden at 0 and from 41 on.
    if (health > 0 && float(health) <= low * most) bar.SetSubBarFill(Low, float(health), most);
    else bar.HideSubBar(Low);
}

// --- mana -----------------------------------------------------------------------------------------------------------------

void PartyBars::ShowTotal(int32_t total) {
    auto& clips = screen.ManaBar->Owner().GetOrAdd<Animator>();
    if (total > 0) screen.ManaBar->Text()->SetText(total);
    // The animator's Hand still holds the total shown before, so this line and the next must come
    // before SetInt.
    if (total > 0 && total != clips.GetInt("Hand")) clips.SetTrigger("Change");
    bool wasFull = clips.GetInt("Hand") >= Engine::Hand::Limit;
    clips.SetInt("Hand", total);
    if (total == 0 && wasFull) screen.ManaBar->SetInstant(0, 1, 0);         // gold and red would turn blue while they drain
    screen.ManaBar->SetFillAmount(float(total), float(Engine::Hand::Limit), true, total == 0 || total > Engine::Hand::Limit);
}

void PartyBars::RefreshMana(const Engine::Hand& hand) {
    ShowTotal(hand.BestValue());
    auto& cards = battle.Board->Cards();
    // An index past the cards on the board, or a place without a card, is passed over.
    for (auto index : hand.BestHand().CardsUsingAlt)
        if (size_t(index) < cards.size() && cards[size_t(index)]) cards[size_t(index)]->CountAtAltValue();
}

void PartyBars::ResetMana() {
    ShowTotal(0);
    screen.ManaBar->Owner().GetOrAdd<Animator>().SetTrigger("Idle");
}

// --- statuses -------------------------------------------------------------------------------------------------------------

void PartyBars::RefreshPlayerStatusIcons(ActorStatus statuses) { screen.StatusIcons->Show(rules, {}, statuses); }

void PartyBars::TriggerPlayerHealthBarText(const std::string& text, Color color, const std::string& amount) {
    auto& shown = world.The<Content>().Make("Effects/FeedbackEffects/FeedbackMessages/PlayerHealthBarText", screen.TopEffects);
    auto& cards = *screen.CardField;
    shown.SetPosition(cards.ToWorld(cards.Rect().Center()));
    auto write = [color](Object& object, const std::string& words) {
        auto& line = object.GetOrAdd<Text>();
        line.SetText(words);
        line.Color = color;
    };
    write(shown, text);
    // Written even when the amount is empty, so that no text of the template stays in view.
    write(*shown.Search("Amount"), amount);
}

}
