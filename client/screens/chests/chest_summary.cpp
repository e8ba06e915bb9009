/*
 * Lays out the finds of a chest as cards and lets the player choose heroes and runes among them
 * for sale. Show builds the cards hidden, brings them in one by one and ends at a touch made while
 * no sale is on. Add lists what can be sold in the HeroSale, TouchCard passes touches on to it,
 * and Refresh, given to it as a callback, marks the cards.
 */
#include "client/screens/chests/chest_summary.h"

#include "client/screens/meta_client.h"
#include "client/shell/back_keys.h"
#include "client/shell/client_handler.h"
#include "client/shell/scene_tools.h"
#include "client/ui/tap.h"
#include "client/visuals/hero_layout.h"
#include "client/visuals/info_client.h"
#include "platform/content/animator.h"
#include "platform/content/content.h"
#include "platform/scene/view.h"
#include "platform/ui/text.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

struct ChestSummary::Card : ViewOf<ChestSummary::Card> {
    static inline const Strings Of{"Menu/ChestItemLayout"};
    Link<Button> Touch{*this, ""};
    Link<Animator> Clips{*this, ""};
    Link<Object> CardBack{*this, "CardBack"}, RuneInfo{*this, "RuneInfo"}, ExtraOverlay{*this, "ExtraOverlay"},
        Chosen{*this, "Chosen"}, Sold{*this, "Sold"};
    Link<Text> Count{*this, "Count"}, RuneBonus{*this, "RuneInfo/Text"};
    Link<Image> RuneIcon{*this, "RuneInfo/Icon"};
    ChestFind Find;
};

struct ChestSummary::Parts : View {
    Link<Object> Items{*this, "Items"}, Buttons{*this, "SellUI"};
    Link<Button> Hurry{*this, "Hurry"}, Claim{*this, "ClaimButton"};
};

ChestSummary::ChestSummary(MetaClient& client, Object& panel)
    : meta(client), parts(std::make_unique<Parts>()), sale(client, panel, [this] { Refresh(); }) {
    parts->Bind(panel);
    OnTap(*parts->Hurry, [this] { Touch(); }, "");
    OnTap(*parts->Claim, [this] { Touch(); });
    meta.Hub.BackKeys->Add(*parts->Claim, 100);
}
ChestSummary::~ChestSummary() = default;

Routine ChestSummary::Show(std::vector<ChestFind> finds) {
    constexpr float next = 0.2f, readable = 0.25f;
    DespawnChildren(*parts->Items);
    cards.clear();
    // Add fills this list anew; what was left of the last chest could otherwise still be sold.
    sale.Finds.clear();
    touched = false;
    parts->Root().SetActive(true);
    parts->Buttons->SetActive(false);
    // Catches touches while the cards come in; the buttons take over once all are there.
    parts->Hurry->Owner().SetActive(true);
    for (auto& find : finds) Add(std::move(find));
    sale.End();
    for (auto& card : cards) {
        card->Root().SetActive(true);
        card->Clips->SetTrigger("Show");
        if (!touched) co_yield WaitSeconds(next);                           // a touch brings the others at once
    }
    co_yield WaitSeconds(readable);
    parts->Buttons->SetActive(true);
    parts->Hurry->Owner().SetActive(false);
    // The touch that hurried the cards along must not close the summary as well.
    touched = false;
    while (!touched) {
        co_yield Nothing;
        // Touches during a sale are thrown away, so the summary stays until the sale is over.
        if (sale.IsOn()) touched = false;
    }
}

void ChestSummary::Hide() { parts->Root().SetActive(false); }

// The one place that decides what can be sold: a hero, else a rune, else nothing, as for gold.
// Add, TouchCard and Refresh all ask it, so they agree.
static std::optional<SaleChoice::Item> AsSold(const ChestFind& find) {
    if (!find.Hero.IsEmpty()) return find.Hero;
    return find.Rune.IsEmpty() ? std::optional<SaleChoice::Item>() : find.Rune;
}

void ChestSummary::Add(ChestFind find) {
    // Each card is allocated on its own, so its address holds when the vector grows; the tap
    // handler below keeps a reference to it.
    auto& card = *cards.emplace_back(std::make_unique<Card>());
    card.Bind(meta.Hub.World.The<Content>().Make(Card::Of.front(), *parts->Items));
    card.Root().SetActive(false);
    card.Find = std::move(find);
    card.Count->SetText(card.Find.Count);
    card.RuneInfo->SetActive(!card.Find.Bonus.empty());
    card.RuneBonus->SetText(card.Find.Bonus);
    card.RuneIcon->Sprite = card.Find.BonusIcon;
    card.ExtraOverlay->SetActive(card.Find.IsExtra);
    ShowMember(*card.CardBack, Rarity(card.Find.Stars));
    meta.Rewards->ShowPicture(*card.Root().Search("Icon"), card.Find.Picture);
    OnTap(*card.Touch, [this, &card] { TouchCard(card); });
    if (auto sold = AsSold(card.Find)) sale.Finds.push_back(*sold);
}

void ChestSummary::TouchCard(const Card& card) {
    auto& find = card.Find;
    // Heroes and runes belong to the sale. Of the rest, only finds of an event have an explanation
    // to show.
    if (auto sold = AsSold(find)) return sale.Touch(*sold);
    if (find.Event.empty()) return;
    meta.Hub.InfoClient->InstantiateInfo(InfoDataId("DynamicEventCurrencyUsed"), card.Root(), {find.Event}, {0, 25});
}

void ChestSummary::Refresh() {
    for (auto& card : cards) {
        auto sold = AsSold(card->Find);
        card->Chosen->SetActive(sold && sale.Choice.Has(*sold));
        card->Sold->SetActive(sold && sale.Choice.IsGone(*sold));
    }
    // Claim would do nothing during a sale, as Show discards the touch.
    parts->Claim->Owner().SetActive(!sale.IsOn());
}

}
