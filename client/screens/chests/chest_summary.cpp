#include "client/screens/chests/chest_summary.h"

#include "client/screens/heroes/hero_info.h"
#include "client/screens/menu/dialogs.h"
#include "client/screens/meta_client.h"
#include "client/shell/back_keys.h"
#include "client/shell/client_handler.h"
#include "client/shell/scene_tools.h"
#include "client/ui/tap.h"
#include "client/visuals/hero_layout.h"
#include "client/visuals/info_client.h"
#include "engine/game/metagame.h"
#include "engine/player/hero_collection.h"
#include "engine/player/player.h"
#include "engine/player/rune.h"
#include "engine/rules/heroes/fusion_engine.h"
#include "engine/rules/runes/rune_engine.h"
#include "platform/content/animator.h"
#include "platform/content/content.h"
#include "platform/scene/view.h"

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
    bool IsChosen = false;                                                  // to be sold
};

struct ChestSummary::Parts : View {
    Link<Object> Items{*this, "Items"}, Buttons{*this, "SellUI"}, SellHint{*this, "SellHint"};
    Link<Text> SellHeroCount{*this, "SellHeroCount"}, SellText{*this, "SellButton/Text"};
    Link<Animator> SellClips{*this, "SellButton"};
    Link<Button> Hurry{*this, "Hurry"}, Sell{*this, "SellButton"}, Cancel{*this, "CancelSellButton"}, Claim{*this, "ClaimButton"};
};

ChestSummary::ChestSummary(MetaClient& client, Object& panel) : meta(client), metagame(meta.Hub.Game.Metagame()), parts(std::make_unique<Parts>()) {
    parts->Bind(panel);
    OnTap(*parts->Sell, [this] { Sell(); });
    OnTap(*parts->Cancel, [this] { EndSelling(); });
    OnTap(*parts->Hurry, [this] { Touch(); }, "");
    OnTap(*parts->Claim, [this] { Touch(); });
    meta.Hub.BackKeys->Add(*parts->Claim, 100);
}
ChestSummary::~ChestSummary() = default;

Routine ChestSummary::Show(std::vector<ChestFind> finds) {
    constexpr float next = 0.2f, readable = 0.25f;
    DespawnChildren(*parts->Items);
    cards.clear();
    isSelling = touched = false;
    parts->Root().SetActive(true);
    parts->Buttons->SetActive(false);
    parts->Hurry->Owner().SetActive(true);
    Refresh();
    for (auto& find : finds) Add(std::move(find));
    Refresh();
    for (auto& card : cards) {
        card->Root().SetActive(true);
        card->Clips->SetTrigger("Show");
        if (!touched) co_yield WaitSeconds(next);                           // a touch brings the others at once
    }
    co_yield WaitSeconds(readable);
    parts->Buttons->SetActive(true);
    parts->Hurry->Owner().SetActive(false);
    touched = false;
    while (!touched) {
        co_yield Nothing;
        if (isSelling) touched = false;
    }
}

void ChestSummary::Hide() { parts->Root().SetActive(false); }

void ChestSummary::Add(ChestFind find) {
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
}

bool ChestSummary::IsGone(const ChestFind& find) const {
    auto& player = metagame.Player;
    if (!find.Hero.IsEmpty()) return !player.HeroCollection().HasHero(find.Hero);
    return !find.Rune.IsEmpty() && std::ranges::none_of(player.Runes(), [&](auto& rune) { return rune->Id() == find.Rune; });
}

bool ChestSummary::CanSell(const ChestFind& find) const {
    if (!find.Hero.IsEmpty()) return metagame.FusionEngine->CanSellHero(find.Hero);
    return !find.Rune.IsEmpty() && !IsGone(find);
}

void ChestSummary::TouchCard(Card& card) {
    auto& find = card.Find;
    if (!find.Event.empty()) return meta.Hub.InfoClient->InstantiateInfo(InfoDataId("DynamicEventCurrencyUsed"), card.Root(), {find.Event}, {0, 25});
    if (!isSelling) {
        if (!find.Hero.IsEmpty()) meta.HeroInfo->OpenHeroInfo(find.Hero);
        return;
    }
    card.IsChosen = !card.IsChosen && CanSell(find);
    Refresh();
}

// --- selling ---

void ChestSummary::BeginSelling() {
    isSelling = true;
    for (auto& card : cards) card->IsChosen = CanSell(card->Find);
    Refresh();
}

void ChestSummary::EndSelling() {
    isSelling = false;
    for (auto& card : cards) card->IsChosen = false;
    Refresh();
}

void ChestSummary::Sell() {
    if (!isSelling) return BeginSelling();
    std::vector<HeroId> heroes;
    std::vector<RuneId> runes;
    for (auto& card : cards) {
        if (!card->IsChosen) continue;
        if (!card->Find.Hero.IsEmpty()) heroes.push_back(card->Find.Hero);
        else runes.push_back(card->Find.Rune);
    }
    RewardData gain;
    bool hasBroken = metagame.RuneEngine->TryDismantleRunes(runes, {.RequireConfirmation = false, .SendEvents = false, .Reward = &gain});
    auto gold = metagame.FusionEngine->TrySellHeroes(heroes);
    gain.Gold += gold.value_or(0);
    if (gold || hasBroken) meta.Dialogs->SendRewardNotification(gain);
    if (hasBroken) meta.RuneChanged(RuneId());
    EndSelling();
    meta.Hub.RefreshPlayerStats();
}

void ChestSummary::Refresh() {
    int32_t heroes = 0, runes = 0;
    bool canSell = false;
    for (auto& card : cards) {
        canSell |= CanSell(card->Find);
        if (card->IsChosen) (card->Find.Hero.IsEmpty() ? runes : heroes)++;
        card->Chosen->SetActive(card->IsChosen);
        card->Sold->SetActive(IsGone(card->Find));
    }
    int32_t total = heroes + runes;
    auto sell = metagame.GetLocalization("button.sell");
    parts->SellText->SetText(total > 0 ? Format("{0} {1}", sell, total) : sell);
    parts->Sell->Owner().SetActive(isSelling || canSell);
    parts->SellClips->SetBool("Selling", isSelling);
    parts->Cancel->Owner().SetActive(isSelling);
    parts->Claim->Owner().SetActive(!isSelling);
    parts->SellHint->SetActive(isSelling && total == 0);
    parts->SellHeroCount->Owner().SetActive(isSelling && total > 0);
    parts->SellHeroCount->SetText(Format(metagame.GetLocalization("chestsummary.sellcount"), heroes, runes));
}

}
