/*
 * Fills the shop's summon tab and sends its requests. RefreshPlayer sets buttons, amounts and
 * costs from the player's free summons and money, and ends in RefreshHighlight. That settles the
 * pages: those of a highlighted summon when the summon engine has one, else the single hero of the
 * player's current highlight. The page list, the page index and shownHero carry this choice to the
 * paging buttons, the Info button and the timers. A tap on a summon button ends in Summon, which
 * turns it away while another summon is pending or ongoing.
 */
#include "client/screens/shop/summon_tab.h"

#include "client/screens/heroes/hero_info.h"
#include "client/screens/heroes/summon_client.h"
#include "client/screens/meta_client.h"
#include "client/screens/shop/shop_client.h"
#include "client/shell/action_blocker.h"
#include "client/shell/client_handler.h"
#include "client/shell/scene_tools.h"
#include "client/shell/ui_screen.h"
#include "client/ui/tap.h"
#include "client/ui/widgets/tabs.h"
#include "client/visuals/hero_handler.h"
#include "client/visuals/marker_manager.h"
#include "engine/config/config.h"
#include "engine/config/hero_data.h"
#include "engine/config/offer_data.h"
#include "engine/game/game_exts.h"
#include "engine/game/metagame.h"
#include "engine/player/player.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/heroes/summon_engine.h"
#include "engine/rules/map/dungeon_engine.h"
#include "platform/content/animator.h"
#include "platform/scene/view.h"
#include "platform/ui/text.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

constexpr int32_t BundleSize = 10;

// The four buttons of a summon: one hero or several, for a price or free.
struct SummonTab::Price {
    struct Way {
        // Both links hang on one name: for the free rare bundle it is "Summon10RareFree", which
        // finds "Summon10RareFreeButton" and "Summon10RareFreeAmount".
        Way(View& view, const std::string& name) : Touch(view, name + "Button"), Amount(view, name + "Amount") {}
        Link<Button> Touch;
        Link<Text> Amount;
        void Show(bool isShown, int32_t amount) const {
            Touch->Owner().SetActive(isShown);
            Amount->SetText(Format("{0}x", amount));
        }
        void Stress(bool isMain) const { Touch->Owner().GetOrAdd<Animator>().SetBool("Main", isMain); }
    };
    Price(View& view, const std::string& name)
        : One(view, "Summon" + name), Many(view, "Summon10" + name), OneFree(view, "Summon" + name + "Free"), ManyFree(view, "Summon10" + name + "Free"),
          OneCost(view, "Summon" + name + "Cost"), ManyCost(view, "Summon10" + name + "Cost"), Description(view, "Summon" + name + "Description") {}
    Way One, Many, OneFree, ManyFree;
    Link<Text> OneCost, ManyCost, Description;
};

struct SummonTab::Parts : ViewOf<SummonTab::Parts> {
    static inline const Strings Of{"Pages/Shop"};
    Link<TabManager> Tabs{*this, "TabManager"};
    Price Rare{*this, "Rare"}, Honor{*this, "Honor"};
    Link<Image> Picture{*this, "HighlightRareSummonsImage"};
    Link<Object> Portrait{*this, "HighlightHeroPortrait"};
    Link<Text> HeroName{*this, "HighlightHeroName"};
    Link<Button> Info{*this, "HighlightHeroInfoButton"}, Next{*this, "NextHighlightHeroButton"}, Previous{*this, "PreviousHighlightHeroButton"};
    // Bears the same name as the button of Honor.Many, so the badge belongs to the paid bundle.
    Link<Marker> HonorBadge{*this, "Summon10HonorButton"};
};

SummonTab::SummonTab(MetaClient& client) : ClientBase(client, ScreenType::Shop), parts(Bound<Parts>()) {
    // The amount is a function, called at the tap and not here, because the player's money and
    // free summons change after the wiring.
    auto wire = [this](const Price::Way& way, SummonType type, bool free, std::function<int32_t()> amount) {
        OnTap(*way.Touch, [this, type, free, amount = std::move(amount)] { Summon(type, free, amount()); });
    };
    auto one = [] { return 1; };
    wire(parts->Rare.OneFree, SummonType::Hard, true, one);
    // With 3 free summons one tap asks for 3, with 14 it asks for 10.
    wire(parts->Rare.ManyFree, SummonType::Hard, true, [this] { return std::min(BundleSize, player.FreeRareSummons()); });
    wire(parts->Rare.One, SummonType::Hard, false, one);
    wire(parts->Rare.Many, SummonType::Hard, false, [] { return BundleSize; });
    wire(parts->Honor.OneFree, SummonType::Soft, true, one);
    wire(parts->Honor.ManyFree, SummonType::Soft, true, [this] { return std::min(BundleSize, player.FreeSummons()); });
    wire(parts->Honor.One, SummonType::Soft, false, one);
    // RefreshPlayer writes the same function's result on this button, so label and request agree
    // as long as honor and price stay as they were.
    wire(parts->Honor.Many, SummonType::Soft, false, [this] { return AffordableHonorSummons(); });
    OnTap(*parts->Next, [this] { TurnPage(1); });
    OnTap(*parts->Previous, [this] { TurnPage(-1); });
    OnTap(*parts->Info, [this] {
        if (!shownHero.IsEmpty()) meta.HeroInfo->OpenHeroInfo(shownHero, {.ShowAvailability = true});
    });
    parts->Tabs->OnTabChange.Add(*this, [this](Tab& tab) {
        if (tab.Owner().Name == "Summon") RefreshPlayer();
    });
    screen->Disabled.Add(*this, [this] {                                    // whoever summons, also for points, comes back for more
        auto tab = parts->Tabs->CurrentTab();
        if (meta.SummonClient->ongoingSummon && tab) parts->Tabs->OpenTab(tab->Id);
    });
    hub.MarkerManager->Add("Summon", [this] { return CountAffordable(true, true, 1); });
}
// Defined here because unique_ptr needs the complete Parts to delete it, and the header only
// declares that type.
SummonTab::~SummonTab() = default;

// --- what can be had ---

int32_t SummonTab::AffordableHonorSummons() const {
    int32_t price = metagame.SummonEngine->GetSummonCost(SummonType::Soft);
    // With a price of 100, 350 honor gives 3 and 5000 gives 10. With 50 it is still 2: the result
    // is what the button offers, not proof that the player can pay. A price below 1 never gets to
    // the division.
    return price < 1 ? 2 : std::clamp(player.Honor() / price, 2, BundleSize);
}

// Adds up free summons one by one, but paid ones in units of the given amount: if ten cost 900,
// then 2000 honor counts as 2, and 3 free summons make it 5. A price below 1 adds nothing, and a
// beginner gets 0 whatever he owns.
int32_t SummonTab::CountAffordable(bool soft, bool hard, int32_t amount) const {
    if (meta.IsBeginner()) return 0;
    auto affordable = [&](int32_t money, SummonType type, int32_t number) {
        int32_t price = metagame.SummonEngine->GetSummonCost(type, number);
        return price < 1 ? 0 : money / price;
    };
    int32_t count = 0;
    if (soft) count += player.FreeSummons() + affordable(player.Honor(), SummonType::Soft, amount);
    if (hard) count += player.FreeRareSummons() + affordable(player.Gems(), SummonType::Hard, std::min(amount, BundleSize));
    return count;
}

void SummonTab::Summon(SummonType type, bool free, int32_t amount) {
    auto& result = *meta.SummonClient;
    // Either one means that an earlier summon isn't over; a second tap would otherwise replace its
    // hold and send another request.
    if (result.PendingSummon || result.ongoingSummon) return;
    result.PendingSummon = hub.ActionBlocker->Block();                      // until the answer, whatever it is
    result.RefreshSummonInfo(type);
    GameExts::SummonHero(game, type, free, amount);
    meta.ShopClient->SetScrollable(true);
}

void SummonTab::RefreshPlayer() {
    auto cost = [this](SummonType type, int32_t amount = 1) { return Format("{0}", metagame.SummonEngine->GetSummonCost(type, amount)); };
    int32_t free = player.FreeRareSummons();
    // One free summon shows only the single free button, 2 to 9 only the free bundle, 10 or more
    // both.
    parts->Rare.OneFree.Show(free == 1 || free >= BundleSize, 1);
    parts->Rare.OneFree.Stress(free == 1);
    parts->Rare.ManyFree.Show(free > 1, free);
    parts->Rare.ManyFree.Stress(free > 1);
    // Kept because free is reused for honor below, where a free rare summon takes the stress away
    // from the honor buttons.
    bool hasFreeRare = free > 0;
    parts->Rare.One.Show(free < 1, 1);
    // The paid bundle stays beside the free buttons until the free summons fill a whole bundle: at
    // 9 it is there, at 10 it is gone.
    parts->Rare.Many.Show(free < BundleSize, BundleSize);
    parts->Rare.OneCost->SetText(cost(SummonType::Hard));
    parts->Rare.ManyCost->SetText(cost(SummonType::Hard, BundleSize));
    auto* featured = conf.heroes.Find(player.GetCurrentSummonHighlightId());
    parts->Rare.Description->SetText(Format(Localized("summon_rare_description"), featured ? featured->Name() : ""));

    free = player.FreeSummons();
    // Taken once for label, cost and badge, so that a button reading 3x also names the cost of 3.
    int32_t amount = AffordableHonorSummons();
    parts->Honor.OneFree.Show(free > 0, 1);
    parts->Honor.OneFree.Stress(free == 1 && !hasFreeRare);
    parts->Honor.One.Show(free < 1, 1);
    parts->Honor.ManyFree.Show(free > 1, free);
    parts->Honor.ManyFree.Stress(free > 1 && !hasFreeRare);
    parts->Honor.Many.Show(free < 2, amount);
    parts->Honor.OneCost->SetText(cost(SummonType::Soft));
    parts->Honor.ManyCost->SetText(cost(SummonType::Soft, amount));
    parts->Honor.Description->SetText(Format(Localized("summon_honor_description"), ""));
    // The bundle size is captured by value and holds until the next refresh, while honor and free
    // summons are read each time the function runs. From 2 free summons on the paid bundle is
    // hidden, and single summons are counted instead.
    parts->HonorBadge->SetCount([this, number = free > 1 ? 1 : amount] {
        return CountAffordable(true, false, number) - player.FreeSummons();          // those have a button of their own
    });
    // Has to come last: a highlighted summon replaces the rare description set above with its own.
    RefreshHighlight();
}

// --- whom it features ---

void SummonTab::RefreshTimers() {
    // A whole RefreshPlayer, since the rare description names this hero too. During a highlighted
    // summon shownHero follows the pages, so comparing it with the player's own highlight would
    // mean nothing.
    if (!isHighlighted && shownHero != player.GetCurrentSummonHighlightId()) RefreshPlayer();       // his day is over
}

void SummonTab::RefreshHighlight() {
    auto* summon = metagame.SummonEngine->CheckActiveHighlightedRareSummon();
    // The exchange gives the former state. Clearing shownHero makes the comparison below fail even
    // if the last page showed the very hero who is next, so the pages are built anew.
    if (std::exchange(isHighlighted, summon != nullptr) && !summon) shownHero = {};      // it has ended, with its pages
    if (summon) return ShowHighlight(*summon);
    auto hero = player.GetCurrentSummonHighlightId();
    // The same hero keeps his figure and page; only a change builds them again.
    if (hero.IsEmpty() || hero == shownHero) return;
    pages = {hero};
    page = 0;
    ShowHero(hero);
}

// Rebuilds the pages at each refresh but keeps the page index, so the player stays where he has
// turned to.
void SummonTab::ShowHighlight(const HighlightedSummonData& summon) {
    pages.clear();
    // The empty id stands for the picture. It has to be first, as ShowPicture takes the page after
    // it for the first hero.
    if (!summon.Image.empty()) pages.emplace_back();
    for (auto& hero : summon.HeroIds) {
        if (!conf.HeroExists(hero)) continue;                               // a newer game may know others
        auto grown = metagame.HeroEngine->GetMaxFormHeroDataId(hero);       // several forms of one hero look the same there
        if (!std::ranges::count(pages, grown)) pages.push_back(grown);
    }
    parts->Rare.Description->SetText(FormatValues(summon.Description, {}));
    // With neither a picture nor a known hero, whatever was shown before stays.
    if (pages.empty()) return;
    // The list may have become shorter since the last refresh: index 3 with three pages left goes
    // back to 0.
    if (page < 0 || page >= int32_t(pages.size())) page = 0;
    if (pages[size_t(page)].IsEmpty()) ShowPicture(summon);
    else ShowHero(pages[size_t(page)]);
}

void SummonTab::ShowPicture(const HighlightedSummonData& summon) {
    // A late picture goes through RefreshHighlight again, which shows the page that is open by
    // then, not necessarily this one.
    bool isLoaded = meta.TryLoadImageFromUrl(summon.Image, [this] { RefreshHighlight(); });
    parts->Picture->Sprite = summon.Image;
    parts->Picture->Owner().SetActive(isLoaded);
    parts->Portrait->SetActive(false);
    parts->HeroName->SetText(summon.Title);
    // The picture has no hero of its own, so Info opens the first one behind it; without heroes
    // the button is hidden.
    shownHero = pages.size() > 1 ? pages[1] : HeroDataId();
    parts->Info->Owner().SetActive(!shownHero.IsEmpty());
    // A picture with a single hero gets no arrows; Info already leads to him.
    for (auto* turn : {&parts->Next, &parts->Previous}) (*turn)->Owner().SetActive(pages.size() > 2);
}

void SummonTab::ShowHero(const HeroDataId& hero) {
    shownHero = hero;
    parts->Picture->Owner().SetActive(false);
    parts->Portrait->SetActive(true);
    hub.HeroHandler->ShowFigure(*parts->Portrait, hero);
    auto* kind = conf.heroes.Find(hero);
    parts->HeroName->SetText(kind ? kind->Name() : "");
    parts->Info->Owner().SetActive(true);
    for (auto* turn : {&parts->Next, &parts->Previous}) (*turn)->Owner().SetActive(pages.size() > 1);
}

void SummonTab::TurnPage(int32_t step) {
    if (!isHighlighted || pages.empty()) return;
    auto count = int32_t(pages.size());
    // Adding count keeps the remainder from turning negative: from page 0 of 4, a step of -1 gives
    // 3, and from page 3 a step of 1 gives 0.
    page = (page + step + count) % count;
    RefreshHighlight();
}

}
