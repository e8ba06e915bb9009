/*
 * Runs a playing card through its life in the pool. Spawn fetches it face down, Flip gives it a
 * value and a face, the Show methods nest effects in it, and Despawn gives it back. As the same
 * objects are used again, OnSpawned wipes what the last use left behind.
 */
#include "client/battle/game_card.h"

#include "client/visuals/icons.h"

namespace Qor::Client {

using namespace Platform;
using Engine::Elements;

static constexpr auto cardPool = "GameCards", facesAndEffects = "Deck";
static constexpr float size = 0.7f;                                         // on the table

GameCard& GameCard::Spawn(Object& parent) {
    auto& cards = parent.World().The<Pools>()[cardPool];
    cards.Add("GameCardLayout", "GameCardLayout");
    auto& object = cards.Spawn("GameCardLayout", parent);
    object.GetOrAdd<PooledInstance>().Init(cardPool);
    auto& card = object.GetOrAdd<GameCard>();
    card.View.Bind(object);
    object.SetLocalScale({size, size, 1});
    return card;
}

void GameCard::OnSpawned() {
    Card = {};
    countsAlt = false;
    // The view is bound in Spawn, only after the pool has handed out the object; without it there
    // is nothing to reset.
    if (!View) return;
    View.Back->SetActive(true);
    View.Front->SetActive(false);
    View.Info->SetActive(false);
    View.Glow->SetActive(false);
}

Object& GameCard::SpawnNested(const std::string& name, Object& parent) {
    auto& object = World().The<Pools>()[facesAndEffects].Spawn(name, parent);
    // Ties the nested object to the card's own PooledInstance, which must exist by now; Spawn adds
    // it.
    object.GetOrAdd<PooledInstance>().Init(facesAndEffects, *Get<PooledInstance>());
    return object;
}

void GameCard::Despawn() { Get<PooledInstance>()->Despawn(); }

// --- its face -------------------------------------------------------------------------------------------------------------

void GameCard::Flip(const Engine::Hand& hand, int32_t index) {
    Card = hand.GetCard(index);
    SpawnNested("GameCard" + Card.Label, View.Graphics);
    View.Token->Sprite = ElementIcon(Card.Elements);
    View.Back->SetActive(false);
    View.Front->SetActive(true);
    View.Info->SetActive(true);
    // Has to be known before TurnValue, which picks the large label by it.
    countsAlt = std::ranges::count(hand.BestHand().CardsUsingAlt, index) > 0;
    TurnValue();
}

void GameCard::CountAtAltValue() {
    // Only the first call plays the clip, and the clip calls TurnValue, so the labels change in
    // the middle of the turn. A card already flipped at its other value stays as it is.
    if (!std::exchange(countsAlt, true)) View.Alt.Go();
}

// The value that counts is the large one.
void GameCard::TurnValue() {
    // With labels "1" and "11", a card counting at the other value shows a large "11" and a small
    // "1". Equal labels leave the small one blank.
    bool hasOther = Card.AltLabel != Card.Label;
    View.Value->SetText(countsAlt ? Card.AltLabel : Card.Label);
    View.AltValue->SetText(!hasOther ? "" : countsAlt ? Card.Label : Card.AltLabel);
}

// --- what it does ---------------------------------------------------------------------------------------------------------

static void ShowSides(const Object& glow, Elements element, bool isOfLightAndDarkness, const char* shape) {
    glow.Search("Left")->GetOrAdd<Image>().Sprite = NameOf(isOfLightAndDarkness ? Elements::Light : element) + shape;
    glow.Search("Right")->GetOrAdd<Image>().Sprite = NameOf(isOfLightAndDarkness ? Elements::Dark : element) + shape;
}

// Light and darkness belong together: where one of them glows, the other one does, too.
void GameCard::ShowGlow() {
    View.Glow->SetActive(true);
    auto element = First(Card.Elements);
    ShowSides(View.Glow, element, HasAny(element, Elements::Light | Elements::Dark), "Glow");
}

void GameCard::ShowCombo() {
    // The effect is renamed below so that this search finds it: a card sparks only once at a time.
    if (View.Effects->Search("Combo")) return;
    auto& effect = SpawnNested("GameCardComboEffect", View.Effects);
    effect.Name = "Combo";
    // Unlike the glow, this needs both elements on the card; one with light alone sparks in light
    // on both sides.
    ShowSides(effect, First(Card.Elements), HasAll(Card.Elements, Elements::Light | Elements::Dark), "SparkGlow");
}

// Not limited to one: each call nests another effect.
void GameCard::ShowActivation() { SpawnNested("GameCardActivatesEffect", View.Effects); }

}
