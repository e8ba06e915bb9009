#include "client/screens/heroes/hero_sale.h"

#include "client/screens/heroes/hero_info.h"
#include "client/screens/menu/dialogs.h"
#include "client/screens/meta_client.h"
#include "client/ui/tap.h"
#include "client/visuals/hero_layout_callbacks.h"
#include "core/format.h"
#include "engine/config/reward_data.h"
#include "engine/game/metagame.h"
#include "engine/player/hero_collection.h"
#include "engine/player/player.h"
#include "engine/rules/heroes/fusion_engine.h"
#include "platform/content/animator.h"
#include "platform/scene/view.h"
#include "platform/ui/button.h"
#include "platform/ui/text.h"

#include <algorithm>

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

struct HeroSale::Parts : ViewOf<HeroSale::Parts> {
    static inline const Strings Of{"Screens/HeroSummon", "Screens/DungeonReward"};
    Link<Object> Hint{*this, "SellHint"};
    Link<Text> Count{*this, "SellHeroCount"}, Action{*this, "SellButton/Text"};
    Link<Button> Sell{*this, "SellButton"}, Cancel{*this, "CancelSellButton"};
    Link<Animator> Clips{*this, "SellButton"};
};

HeroSale::HeroSale(MetaClient& client, Object& place, std::function<void()> changed)
    : ClientBase(client), parts(std::make_unique<Parts>()), changed(std::move(changed)) {
    parts->Bind(place);
    OnTap(*parts->Sell, [this] { Sell(); }, "");
    OnTap(*parts->Cancel, [this] { End(); }, "");
}
HeroSale::~HeroSale() = default;

std::shared_ptr<HeroLayoutCallbacks> HeroSale::Cards() {
    auto callbacks = std::make_shared<HeroLayoutCallbacks_hero>(metagame);
    auto isSold = [this](auto& id) { return !player.HeroCollection().HasHero(AsHero(id)); };
    callbacks->GetElementState = [this](auto& id) { return std::ranges::count(chosen, AsHero(id)) ? ElementStates::Selected : ElementStates::Normal; };
    callbacks->IsInUse = isSold;
    callbacks->GetInUseText = [this, isSold](auto& id) { return Localized(isSold(id) ? "herolayout.sold" : "herolayout.inuse"); };
    callbacks->GetPartyText = [this](auto&) { return Localized("herolayout.party"); };
    callbacks->OnClick = [this](auto& id, auto&) { Touch(AsHero(id)); };
    return callbacks;
}

void HeroSale::Touch(const HeroId& hero) {
    if (!isOn) return meta.HeroInfo->OpenHeroInfo(hero, {.ShowAvailability = true});
    if (std::erase(chosen, hero) == 0 && metagame.FusionEngine->CanSellHero(hero)) chosen.push_back(hero);
    Refresh();
}

bool HeroSale::IsPossible() const {
    return std::ranges::any_of(Heroes, [this](auto& hero) { return metagame.FusionEngine->CanSellHero(hero); });
}

void HeroSale::Sell() {
    if (!isOn) {
        isOn = true;
        std::ranges::copy_if(Heroes, std::back_inserter(chosen), [this](auto& hero) { return metagame.FusionEngine->CanSellHero(hero); });
        return Refresh();
    }
    if (auto gold = metagame.FusionEngine->TrySellHeroes(chosen)) {
        RewardData gain;
        gain.Gold = *gold;
        meta.Dialogs->SendRewardNotification(gain);
    }
    End();
}

void HeroSale::End() {
    isOn = false;
    chosen.clear();
    Refresh();
}

void HeroSale::Refresh() {
    auto count = chosen.size();
    parts->Sell->Owner().SetActive(isOn || IsPossible());
    parts->Clips->SetBool("Selling", isOn);
    parts->Action->SetText(count ? Format("{0} {1}", Localized("button.sell"), count) : Localized("button.sell"));
    parts->Cancel->Owner().SetActive(isOn);
    parts->Hint->SetActive(isOn && count == 0);
    parts->Count->Owner().SetActive(isOn && count > 0);
    parts->Count->SetText(Format(Localized("herocollection.sellcount"), count));
    changed();
}

}
