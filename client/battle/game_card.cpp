#include "client/battle/game_card.h"

namespace Qor::Client {

using namespace Platform;

static constexpr auto pool = "GameCards";
static constexpr float size = 0.7f;                                         // on the table

GameCard& GameCard::Spawn(Object& parent) {
    auto& cards = parent.World().The<Pools>()[pool];
    cards.Add("GameCardLayout", "GameCardLayout");
    auto& object = cards.Spawn("GameCardLayout", parent);
    object.GetOrAdd<PooledInstance>().Init(pool);
    auto& card = object.GetOrAdd<GameCard>();
    card.View.Bind(object);
    object.SetLocalScale({size, size, 1});
    return card;
}

void GameCard::OnSpawned() {
    Card = {};
    HandIndex = 0;
    if (!View) return;
    View.Back->SetActive(true);
    View.Front->SetActive(false);
    View.Info->SetActive(false);
}

void GameCard::Flip(const Engine::Hand& hand, int32_t index) {
    Card = hand.GetCard(index);
    HandIndex = index + 1;
    auto& faces = World().The<Pools>()["Deck"];
    auto& face = faces.Spawn("GameCard" + Card.Label, View.Graphics);
    face.GetOrAdd<PooledInstance>().Init("Deck", *Get<PooledInstance>());
    View.Value->SetText(Card.Label);
    View.AltValue->SetText(Card.AltLabel);
    View.Token->Sprite = NameOf(Card.Elements);
    View.Back->SetActive(false);
    View.Front->SetActive(true);
    View.Info->SetActive(true);
    if (std::ranges::count(hand.BestHand().CardsUsingAlt, index)) View.Alt.Go();
}

void GameCard::Despawn() { Get<PooledInstance>()->Despawn(); }

}
