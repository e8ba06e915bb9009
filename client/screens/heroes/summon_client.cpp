/*
 * Shows summoned heroes as face-down cards and turns them over one at a time. ShowSummon lays out
 * the cards and starts ShowCards, which lets them appear, allows touches and then waits until all
 * are turned; ShowCard does without that routine. A touch goes through Touch to TurnOver, whose
 * routine Reveal plays the turn and shows the hero; FinishReveal ends it, whether it ran out or
 * was skipped. The pointer turning marks the card in between, and rarity keeps its rank for
 * sounds, texts and the right to skip.
 */
#include "client/screens/heroes/summon_client.h"

#include "client/screens/heroes/summon_card_text.h"
#include "client/screens/menu/navigation.h"
#include "client/screens/meta_client.h"
#include "client/screens/options/tutorial_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/main_menu_page.h"
#include "client/shell/menu_mix.h"
#include "client/shell/power_manager.h"
#include "client/shell/scene_tools.h"
#include "client/shell/ui_screen.h"
#include "client/ui/tap.h"
#include "client/visuals/colors.h"
#include "client/visuals/hero_handler.h"
#include "client/visuals/hero_layout_callbacks.h"
#include "client/visuals/hero_stars.h"
#include "engine/config/hero_data.h"
#include "engine/foundation/clock.h"
#include "engine/foundation/noise.h"
#include "engine/foundation/str.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/player/hero.h"
#include "engine/player/player.h"
#include "platform/audio/audio.h"
#include "platform/content/animator.h"
#include "platform/content/content.h"
#include "platform/scene/view.h"
#include "platform/ui/button.h"
#include "platform/ui/text.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

constexpr size_t CardsInRow = 3;
constexpr char CardTone[] = "SummonCardTone";

struct SummonClient::Parts : ViewOf<SummonClient::Parts> {
    static inline const Strings Of{"Screens/HeroSummon"};
    Link<Object> SingleCardArea{*this, "SingleCardArea"}, SingleCard{*this, "SingleCardArea/Content"}, CardArea{*this, "CardArea"},
        BottomPanel{*this, "BottomPanel"}, SellUI{*this, "SellUI"}, Reveal{*this, "Reveal"}, Stage{*this, "Reveal/Background"},
        Stars{*this, "Reveal/HeroStars"}, ContinueHint{*this, "ContinueHint"};
    Links<Object> Rows{*this, "Row*"};
    Link<Button> BackButton{*this, "BackButton"}, ScreenButton{*this, "ScreenButton"};
    Link<Text> Title{*this, "Title"}, HeroName{*this, "Reveal/HeroName"},
        HeroDescription{*this, "Reveal/HeroDescription"};
    Link<SetSummonCardText> RarityText{*this, "RarityText"};
    Link<Animator> Clips{*this, "Reveal"}, Portal{*this, "Portal"};
};

// Taps, the routine Reveal and the pointer turning hold a card's address, so cards live in a
// std::list, where adding one doesn't move the others.
struct SummonClient::Card : ViewOf<SummonClient::Card> {
    static inline const Strings Of{"SummonCard"};
    Link<Button> Back{*this, ""};
    Link<Animator> Clips{*this, ""};
    Link<DrawingLayer> Layer{*this, ""};
    Link<Object> Front{*this, "CardFront"};
    HeroId Hero;
    Ref<HeroLayout> Layout;
    bool IsTurned = false;
};

void SummonClient::RegisterTypes(Types& types) {
    types.Add<SetSummonCardText>("SetSummonCardText");
}

SummonClient::SummonClient(MetaClient& client)
    : ClientBase(client, ScreenType::HeroSummon), parts(Bound<Parts>()), sale(meta, screen->Owner(), [this] { ShowSale(); }) {
    OnBack(*parts->BackButton, 100, [this] { Exit(); });
    OnTap(*parts->ScreenButton, [this] { SkipReveal(); }, "");
    // Leaving by any way has to stop the routines, since ShowCards waits for as long as a card
    // lies face down, and to bring back the menu's music, which Open has turned down.
    screen->Disabled.Add(*this, [this] {                                    // also when a hero's details led elsewhere
        for (auto* routine : {&presentation, &reveal, &rarityText}) routine->Stop();
        ongoingSummon = canTouch = false;
        auto& audio = world.The<Audio>();
        audio.Fade("UITinkle", 0, 0.15f, true);
        audio.Fade("SummonLoop", 0, 0);
        audio.Playlist(MainMusic).FadeTo(1, 3);
        audio.Stop(CardTone);
    });
}
SummonClient::~SummonClient() = default;

// --- the result ---

void SummonClient::Open() {
    ongoingSummon = true;
    meta.TutorialClient->NextSlideOnAction("");
    screens.GoToScreen(ScreenType::HeroSummon, {.Force = true, .Instant = true});
    auto& audio = world.The<Audio>();
    audio.Fade("UITinkle", 0, 0);
    audio.Playlist(MainMusic).FadeTo(0.2f, 0.5f);
    audio.Play("Summon", {.Variation = "Start"});

    sale.End();
    screens.DisableOverlays();
    presentation.Stop();
}

void SummonClient::ShowSummon(std::vector<HeroId> heroes) {
    Open();
    // Seeded with the present time, so a card's place says nothing of the hero's place in the
    // answer.
    QorNoise(Format("{0}", game.Clock.MillisecondsSinceEpoch())).Shuffle(heroes);
    LayOut(heroes);
    presentation = world.Coroutines.Start("MultiSummon", ShowCards(), *this);
}

void SummonClient::LayOut(const std::vector<HeroId>& heroes) {
    // Reveal holds a reference to its card and turning points to one, so both go before the cards
    // are cleared.
    reveal.Stop();
    rarityText.Stop();
    turning = nullptr;
    cards.clear();
    canTouch = isCharacterSeen = false;
    bool isAlone = heroes.size() <= 1;
    for (auto* part : {&parts->BottomPanel, &parts->SellUI, &parts->Reveal}) (*part)->SetActive(false);
    parts->ScreenButton->Owner().SetActive(false);
    parts->Title->SetText(Localized("summon.turn"));
    parts->SingleCardArea->SetActive(isAlone);
    parts->CardArea->SetActive(!isAlone);
    DespawnChildren(*parts->SingleCard);
    for (size_t row = 0; row < parts->Rows.size(); row++) {
        DespawnChildren(parts->Rows[row]);
        // 10 heroes give 10 / 3 + 1 = 4 active rows, the last with one card. The screen must bring
        // enough rows, as the loop below picks them by i / 3.
        parts->Rows[row].SetActive(row < heroes.size() / CardsInRow + 1);
    }
    sale.Finds.assign(heroes.begin(), heroes.end());
    auto callbacks = sale.Cards();
    callbacks->IsLevelActive = [](auto&) { return false; };
    // The layout reports a hero's id, not a card, so the card is looked up. This click and the tap
    // on the card's back below both end in Touch.
    callbacks->OnClick = [this](auto& id, auto&) {
        auto card = std::ranges::find(cards, AsHero(id), &Card::Hero);
        if (card != cards.end()) Touch(*card);
    };
    for (size_t i = 0; i < heroes.size(); i++) {
        auto& card = cards.emplace_back();
        card.Hero = heroes[i];
        card.Bind(world.The<Content>().Make(Card::Of.front(), isAlone ? *parts->SingleCard : parts->Rows[i / CardsInRow]));
        card.Layout = hub.HeroHandler->InstantiateMenuHeroLayoutSmall();
        card.Layout->Owner().SetParent(*card.Front);
        ScaleToParent(card.Layout->Owner());
        card.Layout->ResetHeroLayoutSmall(card.Hero, metagame.HeroEngine->GetHero(card.Hero).HeroDataId, true, callbacks);
        OnTap(*card.Back, [this, &card] { Touch(card); }, "");
    }
}

Routine SummonClient::ShowCards() {
    Hold awake = world.The<PowerManager>().SustainState(WakeState::Active);
    auto& audio = world.The<Audio>();
    bool isAlone = cards.size() <= 1;
    audio.Refill(CardTone);
    if (isAlone) {
        audio.Fade("SummonLoop", 1, 0);
        for (auto* variation : {"SummonLoop1", "SummonLoop2", "SummonLoop3"}) audio.Play("SummonLoop", {.Delay = 3, .Variation = variation});
    }
    constexpr float cardDelay = 0.1f, entrance = 4;                         // seconds from one card to the next, and of many together
    for (auto& card : cards) {
        if (&card != &cards.front()) co_yield WaitSeconds(cardDelay);
        Appear(card);
        if (!isAlone) audio.Play(CardTone);
    }
    auto* entry = isAlone ? "Single" : "Multi";
    audio.Play("Summon", {.Delay = isAlone ? 3.25f : 2.8f, .Variation = entry});
    parts->Portal->SetTrigger(entry);
    // Allowed before the long wait, so the player needn't sit through the entrance of many cards;
    // the first touch cuts it short in EndEntrance.
    canTouch = true;
    if (!isAlone) {
        co_yield WaitSeconds(entrance);
        audio.Refill(CardTone);
    }
    while (!IsDone()) co_yield Nothing;
    auto who = isAlone && !cards.empty() ? metagame.HeroEngine->GetHero(cards.front().Hero).HeroData().Name() : "";
    parts->Title->SetText(Format(Localized(isAlone ? "summon.result" : "summon.results"), who));
    sale.Refresh();
}

// A card counts as turned from the start of its turn, so without the look at turning the last one
// would be done before its hero is seen. No cards at all count as done.
bool SummonClient::IsDone() const { return !turning && std::ranges::all_of(cards, &Card::IsTurned); }

void SummonClient::ShowSale() {
    // Until all cards are turned the panels stay as LayOut or ShowCard set them; the cards are
    // refreshed in any case.
    if (IsDone()) {
        parts->SellUI->SetActive(sale.IsOn() || sale.IsPossible());
        parts->BottomPanel->SetActive(!sale.IsOn());
    }
    for (auto& card : cards)
        if (card.Layout) card.Layout->Refresh();
}

void SummonClient::Appear(Card& card) { card.Clips->SetController(NameOf(metagame.HeroEngine->GetHero(card.Hero).Rarity())); }

// No routine waits for the turn here: the bottom panel is there from the start, and the title
// stays as LayOut set it.
void SummonClient::ShowCard(const HeroId& hero) {
    Open();
    LayOut({hero});
    Appear(cards.front());
    parts->BottomPanel->SetActive(true);
    canTouch = true;
}

void SummonClient::Exit() {
    if (sale.IsOn()) return;
    ongoingSummon = canTouch = false;
    world.The<Audio>().Play("UITransition", {.Volume = 0.4f, .Variation = "Short"});
    meta.Navigation->ShowNavigation(true);
    meta.Navigation->OpenTab(MainMenuPage::Shop);                           // for the next one
    screens.GoToScreen(ScreenType::MainMenuNavigation, {.Force = true});
}

// --- turning cards over ---

void SummonClient::Touch(Card& card) {
    if (!canTouch) return;
    // While a card turns, a touch is first a wish to skip. If the hero is not yet seen and another
    // card is touched, the skip goes straight on to that card; otherwise it only ends the reveal.
    // For a legend SkipReveal refuses, and the touch is lost.
    if (turning) {
        // Worked out before SkipReveal, which clears both isCharacterSeen and turning.
        bool isImpatient = isCharacterSeen || turning == &card;             // and aims at no other card
        if (!SkipReveal() || isImpatient) return;
    }
    world.The<Audio>().Play("SummonWrapper");
    // Asked before TurnOver marks a card as turned, so it holds until the first one is turned and
    // not after.
    if (std::ranges::none_of(cards, &Card::IsTurned)) EndEntrance();
    if (card.IsTurned) sale.Touch(card.Hero);
    else TurnOver(card);
}

void SummonClient::EndEntrance() {
    auto& audio = world.The<Audio>();
    audio.Fade("SummonLoop", 0, 0.3f);
    if (!parts->Portal->Playing()) return;
    audio.Stop("Summon");                                                   // its chord and its light would fall into the turning
    parts->Portal->SetTrigger("Rest");
}

void SummonClient::TurnOver(Card& card) {
    // Set before the rest: PlayTurn, Reveal and SkipReveal go by this member, not by the card.
    rarity = metagame.HeroEngine->GetHero(card.Hero).Rarity();
    card.IsTurned = true;
    turning = &card;
    card.Layer->Order = 1;                                                  // it grows over its neighbours
    parts->ScreenButton->Owner().SetActive(true);
    PlayTurn();
    reveal = world.Coroutines.Start("Reveal", Reveal(card), *this);
}

Routine SummonClient::Reveal(Card& card) {
    auto turn = Format("{0}Flip", rarity);
    // SkipReveal may stop the routine at either wait, so the hero may not have been shown yet;
    // FinishReveal has to cope with both.
    co_yield card.Clips->Play(turn);
    card.Layer->Order = 0;
    ShowCharacter(metagame.HeroEngine->GetHero(card.Hero));
    co_yield parts->Clips->Play(NameOf(rarity));
    FinishReveal();
}

void SummonClient::ShowCharacter(const Hero& hero) {
    isCharacterSeen = true;
    parts->RarityText->Owner().SetActive(false);
    parts->Reveal->SetActive(true);
    // Must agree with SkipReveal, which refuses above Epic: the hint belongs only where a tap
    // helps.
    parts->ContinueHint->SetShown(rarity < Rarity::Legendary);
    hub.HeroHandler->ShowOnStage(*parts->Stage, hero.HeroDataId);
    parts->HeroName->SetText(hero.Name());
    parts->HeroDescription->SetText(hero.Description());
    RefreshStars(*parts->Stars, hero.HeroData().Stars, metagame.HeroEngine->GetHeroMaxStars(hero.HeroDataId));
    rarityText = world.Coroutines.Start("RarityText", WriteRarity(), *this);
}

Routine SummonClient::WriteRarity() {
    float pause = rarity >= Rarity::Epic ? 0.5f : 0.05f;
    co_yield WaitSeconds(pause);
    parts->RarityText->Owner().SetActive(true);
    parts->RarityText->SetText(Str::ToUpper(Localized(Format("rarity.{0}", rarity))), GetHeroRarityColor(rarity), NameOf(rarity));
}

void SummonClient::PlayTurn() const {
    auto& audio = world.The<Audio>();
    bool isAlone = cards.size() == 1, isEpic = rarity == Rarity::Epic, isLegend = rarity > Rarity::Epic;
    float rise = isLegend ? (isAlone ? 1.5f : 2.1f) : isEpic ? (isAlone ? 0.8f : 0.6f) : (isAlone ? 0.2f : 1.0f);
    // Undoes the fade to 0 with which SkipReveal silences this sound; without it the next turn
    // would lack it.
    audio.Fade("UITransition", 1, 0);
    if (isAlone) audio.Play("UITransition", {.Volume = 0.6f, .Delay = rise, .Pitch = 1.2f, .Variation = "Long"});
    else audio.Play("UITransition", {.Delay = rise, .Pitch = 0.9f, .Variation = "Short"});
    if (!isEpic && !isLegend) {
        audio.Play("Summon", {.Delay = 1.1f, .Variation = "Show"});
        return;
    }
    audio.Play("UIReward", {.Delay = 0.3f, .Variation = "Epic"});
    if (isLegend) audio.Play("Summon", {.Delay = 1.2f, .Variation = "Legendary"});
    audio.Play("HeroEvolveResult", {.Delay = isEpic ? 1.75f : isAlone ? 3.1f : 2.6f});
}

bool SummonClient::SkipReveal() {
    if (!turning || rarity > Rarity::Epic) return false;
    reveal.Stop();
    auto& audio = world.The<Audio>();
    audio.Stop("HeroEvolveResult");
    audio.Stop("Summon");
    audio.Fade("UITransition", 0, 1, true);
    FinishReveal();
    return true;
}

void SummonClient::FinishReveal() {
    // Otherwise the rarity's name could still appear after the reveal has closed.
    rarityText.Stop();
    // A skip during the flip comes before the panel has opened, and then there is nothing to
    // close.
    if (std::exchange(isCharacterSeen, false)) parts->Clips->SetTrigger("Close");
    parts->ScreenButton->Owner().SetActive(false);
    // Clearing turning lets IsDone become true after the last card, which ends the wait in
    // ShowCards. The layer's order is reset here too, for a skip during the flip.
    if (auto* card = std::exchange(turning, nullptr)) {
        card->Layer->Order = 0;
        card->Clips->SetBool("Finish", true);
        card->Layout->Refresh();
    }
    auto& audio = world.The<Audio>();
    audio.Play("Summon", {.Variation = "ToCard"});
    // Several cards answer with the tone of their entrance; a lone one gets a tinkle, which the
    // handler of Disabled fades out.
    if (cards.size() != 1) {
        audio.Play(CardTone, {.Volume = 0.8f});
        return;
    }
    audio.Play("UITinkle");
    audio.Fade("UITinkle", 0.5f, 0.2f);
}

}
