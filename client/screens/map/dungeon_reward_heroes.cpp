/*
 * Makes the card of a captured hero and lets the player sell heroes straight from the result. A
 * touch on a card opens the hero's info, or, while selling is on, changes whether that hero is in
 * chosenForSale. Changes of the choice or of the mode end in RefreshSale, which derives buttons,
 * texts and card states from selling, chosenForSale and heroes.
 */
#include "client/screens/heroes/hero_info.h"
#include "client/screens/map/dungeon_reward_view.h"
#include "client/screens/menu/dialogs.h"
#include "client/screens/meta_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/scene_tools.h"
#include "client/visuals/hero_handler.h"
#include "client/visuals/hero_layout_callbacks.h"
#include "engine/config/hero_data.h"
#include "engine/config/reward_data.h"
#include "engine/player/hero.h"
#include "engine/player/hero_collection.h"
#include "engine/player/player.h"
#include "engine/rules/heroes/fusion_engine.h"
#include "platform/content/content.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

Object& DungeonReward::AddHero(const HeroId& id) {
    auto& hero = metagame.HeroEngine->GetHero(id);
    auto& card = world.The<Content>().Make("RewardCard", *parts->Heroes);
    auto layout = hub.HeroHandler->InstantiateMenuHeroLayoutSmall();
    auto callbacks = std::make_shared<HeroLayoutCallbacks_hero>(metagame);
    auto isOwned = [this](const QorId& hero) { return player.HeroCollection().HasHero(HeroId(hero.StringValue())); };
    // The id is captured by value because the callbacks are used after this call has returned.
    // They read the choice and the collection when asked, so one card can answer differently
    // before and after a sale.
    callbacks->OnClick = [this, id](auto&, auto&) { TouchHero(id); };
    callbacks->GetElementState = [this, id](auto&) { return std::ranges::count(chosenForSale, id) ? ElementStates::Selected : ElementStates::Normal; };
    // The "in use" mark doubles as the "sold" mark: it is set once the hero has left the player's
    // collection.
    callbacks->IsInUse = [isOwned](auto& hero) { return !isOwned(hero); };
    callbacks->GetInUseText = [this, isOwned](auto& hero) { return Localized(isOwned(hero) ? "herolayout.inuse" : "herolayout.sold"); };
    layout->ResetHeroLayoutSmall(id, hero.HeroDataId, true, callbacks);
    layout->Owner().SetParent(*card.Search("HeroCard"));
    ScaleToParent(layout->Owner());
    ShowMember(*card.Search("Rarity"), hero.Rarity());
    heroes[id] = layout;
    return card;
}

void DungeonReward::TouchHero(const HeroId& id) {
    if (!selling) return meta.HeroInfo->OpenHeroInfo(id, {.ShowAvailability = true});
    // erase returns how many it removed, so a chosen hero is just taken out; only an unchosen one
    // goes on to the check and may be added.
    if (std::erase(chosenForSale, id) == 0 && metagame.FusionEngine->CanSellHero(id)) chosenForSale.push_back(id);
    RefreshSale();
}

// The first press chooses all that can be sold, the second sells those that are still chosen.
void DungeonReward::Sell() {
    if (!selling) return SetSelling(true);
    // Without a result there is no notification, but selling ends either way.
    if (auto gold = metagame.FusionEngine->TrySellHeroes(chosenForSale)) {
        RewardData gain;
        gain.Gold = *gold;
        meta.Dialogs->SendRewardNotification(gain);
    }
    SetSelling(false);
}

void DungeonReward::SetSelling(bool isOn) {
    selling = isOn;
    // Cleared in both directions, so that turning it on starts from all sellable heroes and
    // turning it off leaves nothing chosen.
    chosenForSale.clear();
    if (isOn)
        for (auto& [id, card] : heroes)
            if (metagame.FusionEngine->CanSellHero(id)) chosenForSale.push_back(id);
    RefreshSale();
}

void DungeonReward::RefreshSale() {
    size_t count = chosenForSale.size();
    bool canSell = std::ranges::any_of(heroes, [this](auto& hero) { return metagame.FusionEngine->CanSellHero(hero.first); });
    parts->SellButton->Owner().SetActive(selling || canSell);
    parts->SellButton->Owner().InChildren<Text>(true)->SetText(count ? Format("{0} {1}", Localized("button.sell"), count) : Localized("button.sell"));
    parts->CancelSellButton->Owner().SetActive(selling);
    parts->SellHint->SetActive(selling && count == 0);
    parts->SellHeroCount->Owner().SetActive(selling && count > 0);
    parts->SellHeroCount->SetText(Format(Localized("herocollection.sellcount"), count));
    // While the playback runs, the buttons are its own matter: ShowButtons brings them in.
    if (!playing) parts->Buttons->SetActive(!selling);
    for (auto& [id, card] : heroes)
        if (card) card->Refresh();
}

}
