/*
 * Shows one hero in detail: either one of the player's own, held in `current`, or a mere kind from
 * the configuration, held in `kind`. The OpenHeroInfo methods set these and the manner, then Open
 * brings up the screen, draws it and opens a tab. CurrentHeroDataId settles which of the two
 * counts, and the drawing methods take a missing own hero as the sign to show the values of the
 * kind. While the screen is active, HeroesChanged draws it again. Targeted offers can follow when
 * it closes, held back by a cooldown that is stored locally.
 */
#include "client/screens/heroes/hero_info.h"

#include "client/screens/heroes/hero_collection.h"
#include "client/screens/heroes/hero_find_client.h"
#include "client/screens/heroes/hero_stats.h"
#include "client/screens/meta_client.h"
#include "client/screens/options/tutorial_client.h"
#include "client/screens/shop/shop_offers.h"
#include "client/shell/client_handler.h"
#include "client/shell/notification_handler.h"
#include "client/shell/ui_screen.h"
#include "client/ui/lists/snap_list.h"
#include "client/ui/tap.h"
#include "client/ui/widgets/fader.h"
#include "client/ui/widgets/progress_bar.h"
#include "client/ui/widgets/tabs.h"
#include "client/visuals/hero_handler.h"
#include "client/visuals/hero_layout.h"
#include "client/visuals/hero_stars.h"
#include "client/visuals/icons.h"
#include "client/visuals/info_client.h"
#include "client/visuals/marker_manager.h"
#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/hero_data.h"
#include "engine/config/product_data.h"
#include "engine/foundation/str.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/player/hero.h"
#include "engine/player/hero_collection.h"
#include "engine/player/player.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/heroes/sacrifices.h"
#include "engine/rules/options/account_engine.h"
#include "engine/rules/shop/offer_engine.h"
#include "platform/content/animator.h"
#include "platform/scene/view.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

// Under this key lies the time of the last offer popup that came by itself, in milliseconds since
// the epoch. ShowHeroTargetedOffers writes it and MayOffer reads it.
static const std::string OffersSeen = "hero_targeted_offers_popup_seen";

struct HeroInfo::Parts : ViewOf<HeroInfo::Parts> {
    static inline const Strings Of{"Screens/HeroInfo"};
    Link<Button> CloseButton{*this, "CloseButton"}, Previous{*this, "Previous"}, Next{*this, "Next"}, Find{*this, "FindHeroButton"},
        LevelUp{*this, "LevelUpButton"}, Offers{*this, "OffersButton"}, Favorite{*this, "Favorite"};
    // This is the same object as the Favorite button, linked a second time for its animation.
    Link<Animator> FavoriteLook{*this, "Favorite"};
    Link<Object> Figure{*this, "HeroPortrait"}, Stars{*this, "Stars"}, Traits{*this, "TraitIcons"},
        FuseUnavailable{*this, "Growth/FuseUnavailable"}, Runes{*this, "TabManager/Runes"}, Evolve{*this, "TabManager/Evolve"},
        CardType{*this, "CardType"}, HeroLevel{*this, "HeroLevel"}, Growth{*this, "Growth"};
    Link<TabManager> Tabs{*this, "TabManager"};
    Link<Fader> Ground{*this, "Grounds"};
    Link<InfoButton> ElementInfo{*this, "ElementInfo"}, Alignment{*this, "Alignment"};
    Link<Image> Element{*this, "ElementIcon"}, HeroTypeIcon{*this, "HeroTypeIcon"}, CardTypeIcon{*this, "CardTypeIcon"};
    Link<Text> ElementName{*this, "ElementName"}, HeroType{*this, "HeroType"}, PartyCost{*this, "PartyCost"}, Name{*this, "HeroName"},
        Index{*this, "HeroIndex"}, Level{*this, "CurrentLevel"}, MaxLevel{*this, "HeroMaxLevel"}, Power{*this, "Power"},
        Description{*this, "HeroDescription"}, CardTypeTitle{*this, "CardTypeTitle"}, CardTypeDescription{*this, "CardTypeDescription"};
    Link<ProgressBar> Experience{*this, "ExperienceMeter"};
    Links<Object> Stats{*this, "Stats/Stat*"};                              // named after their stats
};

HeroInfo::HeroInfo(MetaClient& client) : ClientBase(client, ScreenType::HeroInfo), parts(Bound<Parts>()) {
    OnBack(*parts->CloseButton, 200, [this] { CloseHeroInfo(true); });
    OnTap(*parts->Previous, [this] { Turn(-1); });
    OnTap(*parts->Next, [this] { Turn(1); });
    OnTap(*parts->Favorite, [this] { SwitchFavorite(); });
    OnTap(*parts->Offers, [this] {
        // The screen closes only if there was an offer to show. It closes with false, so that
        // closing doesn't bring up offers a second time.
        if (ShowHeroTargetedOffers(true)) CloseHeroInfo(false);
    });
    OnTap(*parts->Find, [this] { meta.HeroFindClient->OpenHeroFind(CurrentHeroDataId()); });
    parts->Tabs->OnTabChange.Add(*this, [this](Tab& tab) { OnTabChange(tab.Owner().Name); });
    screen->Disabled.Add(*this, [this] { Closed(); });
    meta.HeroesChanged.Add(*this, [this] {
        // While inactive it needs no redrawing, as Open refreshes it anyway.
        if (screen->IsActive()) Refresh();
    });
    // The counts for the markers read `current` and `manner` at the time they are asked, not at
    // the time they are added. A hero that isn't owned counts 0, and so does a screen without the
    // advanced tabs.
    auto countSkills = [this] {
        if (!manner.ShowAdvancedTabs || !player.HeroCollection().HasHero(current)) return 0;
        auto& rules = *metagame.HeroEngine;
        return rules.GetHeroAvailableSkillUpgradeCount(current) + rules.GetHeroAvailableComboSkillUpgradeCount(current);
    };
    hub.MarkerManager->Add("SkillUpgrades", countSkills);
    hub.MarkerManager->Add("RuneSlots", [this] {
        return manner.ShowAdvancedTabs && player.HeroCollection().HasHero(current) ? metagame.HeroEngine->GetHeroAvailableRuneSlotCount(current) : 0;
    });
}
HeroInfo::~HeroInfo() = default;

// --- opening and closing ---

void HeroInfo::OpenHeroInfo(const HeroId& id, HeroInfoManner how) {
    // An id without a hero changes nothing: what the screen showed before stays.
    if (!metagame.HeroEngine->TryGetHero(id)) return;
    meta.HeroCollection->MarkHeroSeen(id);
    SetCurrentHeroId(id);
    manner = how;
    Open();
}

void HeroInfo::OpenHeroInfo(const HeroDataId& id, HeroInfoManner how) {
    if (!conf.heroes.Contains(id)) return;
    // The own hero must be cleared, because CurrentHeroDataId prefers it and would go on giving
    // the last one instead of this kind.
    current = {};
    kind = id;
    manner = how;
    Open();
}

void HeroInfo::Explain(const HeroDataId& id, Object& card, HeroInfoManner how) {
    // Covered means that this window is open but another one is in front of it.
    bool isCovered = screens.IsWindowOpen(screen->ScreenType) && screens.CurrentWindowScreen() != screen->ScreenType;
    if (!card.IsBelow(hub.DialogCanvas) && !isCovered) return OpenHeroInfo(id, how);       // else the hero below would be gone
    auto* hero = conf.heroes.Find(id);
    // The small info has just the name and the rarity, and is attached to the card. For an unknown
    // hero nothing appears.
    if (hero) hub.InfoClient->InstantiateInfo(InfoDataId("HeroSmallInfo"), card, {hero->Name(), LocalizedRarity(hero->Stars)});
}

// Turn also comes through here while the screen is showing, and passes the index of the open tab
// so that the player stays on it.
void HeroInfo::Open(int32_t tab) {
    ClientLog.Debug("Open hero Info: {0} - {1}", current, kind);
    meta.TutorialClient->CheckRankDependentUnlocks();
    screens.GoToScreen(ScreenType::HeroInfo, {.Force = true});
    hub.HeroHandler->ShowFigure(*parts->Figure, CurrentHeroDataId(), manner.Faded ? Color{0.3f, 0.3f, 0.3f, 1} : Color{});
    CenterHeroList();
    Refresh();
    Opened();
    // Refresh sets the owner's buttons by the tab that was open until now. Opening the tab last
    // lets OnTabChange settle them for the new one.
    parts->Tabs->OpenTab(tab);
}

void HeroInfo::SetCurrentHeroId(const HeroId& id) {
    current = id;
    // An own hero replaces the kind. An empty id leaves the kind alone, so a screen that shows a
    // mere kind keeps it.
    if (!id.IsEmpty()) kind = {};
}

// If the own hero no longer exists, the answer falls back to the kind. SetCurrentHeroId has
// emptied that, so the result is empty and Refresh draws nothing.
HeroDataId HeroInfo::CurrentHeroDataId() const {
    auto* hero = current.IsEmpty() ? nullptr : metagame.HeroEngine->TryGetHero(current);
    return hero ? hero->HeroDataId : kind;
}

void HeroInfo::Turn(int32_t step) {
    auto heroes = meta.HeroCollection->ShownHeroes();
    std::erase_if(heroes, [this](auto& hero) { return !player.HeroCollection().HasHero(hero); });     // the list may wait until it is seen
    // The current hero may be missing from the shown list, for instance through a filter. Turning
    // then goes through the whole collection.
    if (std::ranges::count(heroes, current) == 0) heroes = player.HeroCollection().CollectedHeroes();
    auto own = std::ranges::find(heroes, current);
    // This also stops an empty list, for which the remainder below would divide by zero.
    if (own == heroes.end()) return;
    auto count = int32_t(heroes.size());
    // The count is added because the remainder of a negative number is negative in C++. With 5
    // heroes, a step of -1 from place 0 gives (0 - 1 + 5) % 5 = 4, and a step of 1 from place 4
    // gives 10 % 5 = 0.
    current = heroes[size_t((int32_t(own - heroes.begin()) + step + count) % count)];
    meta.HeroCollection->MarkHeroSeen(current);
    Open(parts->Tabs->CurrentTabIndex());
}

void HeroInfo::CloseHeroInfo(bool showOffers) {
    screens.DisableScreen(ScreenType::HeroInfo);
    // A mere kind brings up no offers here, and an own hero does so only when the cooldown is
    // over.
    if (showOffers && !current.IsEmpty() && MayOffer()) ShowHeroTargetedOffers(false);
}

void HeroInfo::OnTabChange(const std::string& tab) {
    bool isInfo = tab == "Info";
    if (!isInfo) meta.TutorialClient->NextSlideOnAction("");
    // Both buttons are hidden first, whatever the tab. On the Info tab ShowOwnersButtons then
    // brings back those that apply.
    parts->Favorite->Owner().SetActive(false);
    parts->Offers->Owner().SetActive(false);
    if (isInfo) ShowOwnersButtons();
    TabOpened(tab);
}

// --- what it shows ---

void HeroInfo::Refresh() {
    if (CurrentHeroDataId().IsEmpty()) return;
    ShowFrame();
    ShowLevel();
    ShowStats();
    // While no tab is open, the screen counts as showing Info.
    if (auto tab = parts->Tabs->CurrentTab(); !tab || tab->Owner().Name == "Info") ShowOwnersButtons();
    // The counts depend on the hero and the manner, so the markers are asked again whenever the
    // screen is redrawn.
    hub.MarkerManager->RefreshAllMarkers("SkillUpgrades");
    hub.MarkerManager->RefreshAllMarkers("RuneSlots");
}

// Name, stars and traits come from the kind, while cost and alignment come from the own hero if
// there is one. If a hero has several elements, the first one decides the ground, the icon and the
// texts.
void HeroInfo::ShowFrame() {
    auto& data = conf.heroes.At(CurrentHeroDataId());
    auto* hero = metagame.HeroEngine->TryGetHero(current);
    auto element = First(data.Elements);
    parts->Runes->SetActive(manner.ShowAdvancedTabs);
    parts->Evolve->SetActive(manner.ShowAdvancedTabs);
    parts->Ground->FadeTo(Format("{0}", element));
    parts->Name->SetText(data.Name());
    parts->Index->SetText(Format("#{0}", Str::ExtraZeroString(data.Index, 2)));
    parts->PartyCost->SetText(hero ? hero->Cost() : data.Cost);
    RefreshStars(*parts->Stars, data.Stars, metagame.HeroEngine->GetHeroMaxStars(data.Id));
    // The exchange stores the new traits and gives back the old ones for comparison. The icons are
    // thus built again only when the traits differ, not at each refresh.
    if (std::exchange(shownTraits, data.Traits) != data.Traits) hub.HeroHandler->InstantiateTraits(*parts->Traits, data.Traits);

    parts->Element->Sprite = ElementIcon(element);
    parts->ElementName->SetText(Localized(Format("element.{0}", element)));
    parts->ElementInfo->InfoId = InfoDataId(Format("Element.{0}", element));
    // Without an own hero the neutral alignment just fills the texts, as the alignment is then
    // hidden below.
    auto& alignment = hero ? hero->AlignmentData() : conf.heroAlignmentDatas.At(Hero::NeutralAlignment);
    // Neutral stays hidden until alignments are unlocked; any other alignment shows even before
    // that.
    bool isKnown = metagame.AccountEngine->HeroAlignmentUnlocked() || alignment.Id != Hero::NeutralAlignment;
    parts->Alignment->Owner().SetActive(hero && isKnown);
    parts->HeroType->SetText(alignment.Name());
    parts->HeroTypeIcon->Sprite = alignment.Type;
    ExplainAlignment(*parts->Alignment, alignment.Id);
}

void HeroInfo::ShowLevel() {
    auto* hero = metagame.HeroEngine->TryGetHero(current);
    // A mere kind counts as fully grown: it has no experience bar, and its level-up button can't
    // be used.
    bool isGrown = !hero || hero->IsMaxLevel();
    auto level = Format("{0}", hero ? hero->Level : 1);
    // The colour marks an own hero at its highest level. The test for a hero keeps it off the 1
    // that stands for a mere kind.
    parts->Level->SetText(hero && isGrown ? Format("<color=#ffff00ff>{0}</color>", level) : level);
    parts->MaxLevel->SetText(Format("/{0}", hero ? hero->GetMaxLevel() : 1));
    parts->Experience->Owner().SetActive(!isGrown);
    // The lower bound of 1 keeps the full length of the bar from being zero.
    if (hero) parts->Experience->SetInstant(float(hero->Experience), float(std::max(hero->CurrentHeroProgressionData().ExperienceRequired, 1)), 0);
    for (auto* part : {&*parts->HeroLevel, &*parts->Growth, &parts->LevelUp->Owner()}) part->SetActive(manner.ShowAdvancedTabs);
    parts->LevelUp->Interactable = !isGrown;
    parts->FuseUnavailable->SetActive(isGrown);
    parts->Find->Owner().SetActive(metagame.IsFeatureEnabled("HeroFind_HeroInfo"));
}

void HeroInfo::ShowStats() {
    auto id = CurrentHeroDataId();
    auto* hero = metagame.HeroEngine->TryGetHero(current);
    for (auto& row : parts->Stats) {
        // The name of the object tells which stat it shows: what follows "Stat" must be the name
        // of a RuneStat. Renaming the object in the view therefore changes what is looked up here.
        auto stat = ParseMember<RuneStat>(row->Name.substr(std::string_view("Stat").size()));
        auto text = hero ? HeroStatText(metagame, *hero, stat) : HeroStatText(metagame, id, stat);
        // A stat without text hides its whole row.
        row->SetActive(!text.empty());
        row->Search("Value")->GetOrAdd<Text>().SetText(text);
    }
    auto& rules = *metagame.HeroEngine;
    auto power = Format(Localized("heroinfo.power"), hero ? rules.GetHeroPower(current) : rules.GetHeroPower(id));
    // For a mere kind, the power is followed in brackets by the word for level and the highest
    // level of that hero, such as "(Level 40)" if that is 40.
    parts->Power->SetText(hero ? power : Format("{0} ({1} {2})", power, Localized("word.level"), conf.GetMaxLevelForHero(id)));
    parts->Description->SetText(conf.heroes.At(id).Description());
    auto type = metagame.HeroEngine->GetHeroCardType(id);
    parts->CardType->SetActive(!type.empty());
    parts->CardTypeIcon->Sprite = CardTypeIcon(type);
    parts->CardTypeTitle->SetText(Localized(Format("heroinfo.cardtype.{0}.title", type)));
    parts->CardTypeDescription->SetText(Localized(Format("heroinfo.cardtype.{0}.desc", type)));
}

// --- for the player's own heroes ---

void HeroInfo::ShowOwnersButtons() {
    bool isOwn = player.HeroCollection().HasHero(current);
    for (auto* button : {&*parts->Previous, &*parts->Next, &*parts->Favorite}) button->Owner().SetActive(isOwn);
    // Hidden before the early return, so that the button of an earlier hero doesn't stay for one
    // who isn't owned.
    parts->Offers->Owner().SetActive(false);
    if (!isOwn) return;
    parts->FavoriteLook->SetBool("IsFavorite", metagame.HeroEngine->GetHero(current).IsFavorite);
    ShopLog.Debug("RefreshHeroTargetedOffers");
    parts->Offers->Owner().SetActive(!metagame.OfferEngine->TryGetHeroOffers(CurrentHeroDataId()).empty());
}

// This can hide the offers button but doesn't bring it back; that is left to ShowOwnersButtons.
// The button is tested first, so the offers are looked up only while it is on.
void HeroInfo::RefreshTimers() {
    auto& offers = parts->Offers->Owner();
    if (offers.ActiveSelf() && metagame.OfferEngine->TryGetHeroOffers(CurrentHeroDataId()).empty()) offers.SetActive(false);      // they are over
}

void HeroInfo::SwitchFavorite() {
    metagame.HeroEngine->SetHeroFavorite(current);
    // This also reaches the handler from the constructor, which redraws the screen if it is
    // active.
    meta.HeroesChanged();
    // SetHeroFavorite is given no value, so the outcome is read back. The animation and the
    // message come only if the hero is now a favourite.
    if (!metagame.HeroEngine->GetHero(current).IsFavorite) return;
    parts->FavoriteLook->SetTrigger("Favorited");
    hub.NotificationHandler->Send(NotificationDataId("Hero.Favorited"));
}

bool HeroInfo::ShowHeroTargetedOffers(bool comesBack, bool force) {
    auto offers = metagame.OfferEngine->TryGetHeroOffers(CurrentHeroDataId());
    // Unless forced, only offers that are marked to pop up remain.
    std::erase_if(offers, [force](auto& offer) { return !force && !offer->ForcePopup; });
    if (offers.empty()) return false;
    // The id is copied, as `current` may be another hero by the time the offer is closed.
    auto reopen = [this, id = current] { OpenHeroInfo(id, {.ShowAdvancedTabs = true, .ShowAvailability = true}); };
    meta.ShopOffers->InstantiateNotificationOffer(offers, comesBack ? Action(reopen) : Action());
    // Only a popup without a way back starts the cooldown. Offers opened with the button leave the
    // stored time as it is.
    if (!comesBack) meta.SaveLocalString(OffersSeen, Format("{0}", game.Clock.MillisecondsSinceEpoch()));
    return true;
}

bool HeroInfo::MayOffer() const {
    // A missing or unreadable time counts as 0, so far back that any ordinary cooldown is over.
    auto last = TryParseNumber<int64_t>(meta.LoadLocalString(OffersSeen, "0")).value_or(0);
    // The cooldown is in seconds and the clock in milliseconds: 3600 makes 3,600,000. The cast
    // comes before the multiplication, so the product is worked out in 64 bits.
    return game.Clock.MillisecondsSinceEpoch() >= last + int64_t(conf.globals->OfferLinkedHeroCardsPopupCooldown) * 1000;
}

// --- the hero menu ---

Ref<SnapList> HeroInfo::HeroMenu() const {
    // Until the hero menu is initialized there is no list. The result is then empty, and callers
    // must test it.
    auto& menu = screens.Screen(ScreenType::HeroMenu);
    return menu.IsInitialized() ? menu.Owner().InChildren<SnapList>(true) : Ref<SnapList>();
}

void HeroInfo::CenterHeroList(const HeroId& hero) {
    auto list = HeroMenu();
    if (!list) return;
    for (auto& card : list->GetItems())
        if (card->GetOrAdd<HeroElement>().HeroId() == hero) list->CenterToItem(*card);
}

// Goes the other way from CenterHeroList: the card nearest in the menu decides the current hero.
// Only the name in the menu is written here; this screen isn't redrawn.
void HeroInfo::RefreshSelectedHero() {
    auto list = HeroMenu();
    auto card = list ? list->NearestItem() : Ref<Object>();
    if (!card) return;
    SetCurrentHeroId(card->GetOrAdd<HeroElement>().HeroId());
    if (auto name = screens.Screen(ScreenType::HeroMenu).Owner().Search("HeroName"))
        name->GetOrAdd<Text>().SetText(conf.heroes.At(CurrentHeroDataId()).Name());
}

void HeroInfo::RefreshAndCenterHeroInfo(const HeroId& hero) {
    // The hero is set first because Refresh reads it.
    SetCurrentHeroId(hero);
    Refresh();
    CenterHeroList();
}

void HeroInfo::SnapHeroInfo() {
    if (auto list = HeroMenu()) list->Snap();
}

}
