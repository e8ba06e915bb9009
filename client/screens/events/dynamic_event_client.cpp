/*
 * Shows the running and announced events as a list, with an offer highlight, an offers panel and a
 * panel for one event that holds either its quests or its goods. The event engine is asked again
 * at each redraw, so what stays here is the id of the open event in selected, empty while no event
 * is open, and the filled rows. Enabling the screen fills the list, a tap on a running event opens
 * its panel, and RefreshTimers rewrites the countdowns and rebuilds when an event starts or ends.
 * A purchase goes from the card through a question to Buy, then redraws the panel.
 */
#include "client/screens/events/dynamic_event_client.h"

#include "client/screens/chests/rewards.h"
#include "client/screens/chests/voucher_reward.h"
#include "client/screens/heroes/hero_info.h"
#include "client/screens/meta_client.h"
#include "client/screens/shop/shop_client.h"
#include "client/screens/web_picture.h"
#include "client/shell/action_blocker.h"
#include "client/shell/client_handler.h"
#include "client/shell/notification.h"
#include "client/shell/notification_handler.h"
#include "client/shell/scene_tools.h"
#include "client/shell/ui_screen.h"
#include "client/ui/lists/rows.h"
#include "client/ui/tap.h"
#include "client/ui/widgets/progress_bar.h"
#include "client/visuals/effect_handler.h"
#include "client/visuals/info_client.h"
#include "client/visuals/marker_manager.h"
#include "client/visuals/texts.h"
#include "core/log.h"
#include "engine/config/event_data.h"
#include "engine/config/product_data.h"
#include "engine/foundation/str.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/player/player.h"
#include "engine/rules/events/dynamic_event_engine.h"
#include "engine/rules/shop/offer_engine.h"
#include "platform/audio/audio.h"
#include "platform/content/animator.h"
#include "protocol/game.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

static constexpr auto Bonus = "bonus";                                      // the quest of completing all others

// One event in the list. Show fills either the preview, for an event yet to start, or the time,
// count and progress of a running one; ShowTime later rewrites just the two time texts.
struct DynamicEventClient::Row : ViewOf<DynamicEventClient::Row> {
    static inline const Strings Of{"DynamicEventListItem"};
    Link<Text> Title{*this, "Title"}, QuestCount{*this, "QuestCount"}, Timer{*this, "Timer/Timer"}, PreviewText{*this, "PreviewText"};
    Link<Image> Picture{*this, "Image"};
    Link<Object> Time{*this, "Timer"}, PreviewPanel{*this, "PreviewPanel"}, ProgressPanel{*this, "ProgressPanel"}, Placeholder{*this, "Placeholder"};
    Link<ProgressBar> Progress{*this, "ProgressBar"};
    Link<Button> Touch{*this, ""};
};

struct DynamicEventClient::Quest : ViewOf<DynamicEventClient::Quest> {
    static inline const Strings Of{"DynamicEventQuestItem"};
    Link<Text> Description{*this, "Description"};
    Link<ProgressBar> Progress{*this, "ProgressBar"};
    Link<Object> Rewards{*this, "Rewards"}, Completed{*this, "CompletedMarker"}, Crown{*this, "BonusMarker"};
    Link<VisibilityGroup> All{*this, ""};
};

// One card of an event's shop. Unlike Row and Quest it is not kept in Rows: ShowShop makes the
// cards anew at each redraw, and this view of a card lives just as long as it takes to fill it.
struct DynamicEventClient::Item : ViewOf<DynamicEventClient::Item> {
    static inline const Strings Of{"EventShopUILayout"};
    Link<Text> Name{*this, "Name"}, Amount{*this, "Amount"}, Limit{*this, "limitText"}, Price{*this, "PriceText"};
    Link<Image> Icon{*this, "Icon"}, Currency{*this, "Currency"};
    Link<Object> Claimed{*this, "claimedOverlay"};
    Link<Button> Card{*this, ""}, BuyButton{*this, "BuyButton"};
};

// Info and Progression are both buttons that Explain binds. ShowQuests uses Info, while ShowShop
// hides it and lets the balance in Progression give the explanation.
struct DynamicEventClient::Parts : ViewOf<DynamicEventClient::Parts> {
    static inline const Strings Of{"Screens/DynamicEvents"};
    Link<Button> ScreenBackground{*this, "ScreenBackground"}, OfferHighlight{*this, "OfferHighlight"}, QuestBackground{*this, "QuestPanel/Background"},
        OfferBackground{*this, "OfferPanel/Background"}, Info{*this, "Info"}, Progression{*this, "Progression"};
    Link<UScrollList> EventList{*this, "EventList"}, QuestList{*this, "QuestList"};
    Link<Text> OfferName{*this, "OfferHighlight/Name"}, OfferTimer{*this, "OfferHighlight/Timer"}, PanelName{*this, "OfferPanel/Name"},
        PanelDescription{*this, "OfferPanel/Description"}, PanelTimer{*this, "OfferPanel/Timer"};
    Link<Image> OfferImage{*this, "OfferHighlight/Image"}, PanelImage{*this, "OfferPanel/Image"};
    Link<Object> OfferPlaceholder{*this, "OfferHighlight/ImagePlaceholder"}, PanelPlaceholder{*this, "OfferPanel/ImagePlaceholder"},
        OfferPanel{*this, "OfferPanel"}, OfferList{*this, "OfferList"}, QuestPanel{*this, "QuestPanel"}, ShopList{*this, "ShopList"},
        NoEvents{*this, "NoEvents"};
    Link<WexlScrollRect> ShopScroll{*this, "ShopScroll"};
    Link<Text> EventTitle{*this, "EventTitle"}, EventDescription{*this, "EventDescription"}, EventTimer{*this, "EventTimer"},
        Balance{*this, "ProgressionText"};
    Link<Image> EventImage{*this, "EventImage"}, BalanceIcon{*this, "Progression/Icon"};
    Link<Object> EventPlaceholder{*this, "EventImagePlaceholder"};
    // Keyed by event id and by quest id. RefreshTimers walks Events to find the id that belongs to
    // each row.
    Rows<std::string, Row> Events;
    Rows<std::string, Quest> Quests;
};

// Binds the handlers that last as long as the client. Nothing is filled here; that waits for the
// screen to be enabled.
DynamicEventClient::DynamicEventClient(MetaClient& client) : ClientBase(client, ScreenType::DynamicEvents), parts(Bound<Parts>()) {
    OnBack(*parts->ScreenBackground, 275, [this] {
        meta.SetActivityUI("campaign_hub");
        hub.MarkerManager->RefreshAllMarkers();
        screens.DisableWindow();
    });
    // The list is redrawn on the way back, since purchases or progress made while the panel was
    // open can change the counts in its rows.
    OnBack(*parts->QuestBackground, 280, [this] {
        CloseQuestPanel();
        RefreshEvents();
    });
    OnBack(*parts->OfferBackground, 285, [this] {
        parts->OfferPanel->SetActive(false);
        RefreshEvents();
    });
    OnTap(*parts->OfferHighlight, [this] { OpenOffersPanel(); });
    // The marker counts running events not yet seen, and gives 0 while the feature is locked.
    // RefreshEvents lowers the count by marking those events as seen.
    hub.MarkerManager->Add("DynamicEvents", [this] {
        if (!metagame.DynamicEventEngine->DynamicEventsUnlocked()) return 0;
        return int32_t(std::ranges::count_if(metagame.DynamicEventEngine->GetActiveEvents(), [this](auto& event) { return IsNew(event->Id); }));
    });
    screen->Enabled.Add(*this, [this] { RefreshEvents(); });
    // Closes both panels on leaving, so that the next visit starts at the list and no selected
    // event is left behind.
    screen->Disabled.Add(*this, [this] {
        CloseQuestPanel();
        parts->OfferPanel->SetActive(false);
    });
}
DynamicEventClient::~DynamicEventClient() = default;

// Needs no refresh of its own: going to the screen enables it, and the Enabled handler fills the
// list.
void DynamicEventClient::OpenDynamicEventsScreen() {
    meta.SetActivityUI("dynamic_events_hub");
    screens.GoToScreen(ScreenType::DynamicEvents);
}

// Falls back to the list when the open event has ended or can no longer be found. Closing comes
// first, so that selected is already empty when the list is rebuilt.
void DynamicEventClient::Restart() {
    CloseQuestPanel();
    RefreshEvents();
}

// --- the list ---

static std::string SeenKey(const std::string& event) { return "dynamic_event_seen-" + event; }
// An event counts as seen once a number above 0 is stored under its key. A missing entry reads as
// "0" and unreadable text also falls back to 0, so both count as new.
bool DynamicEventClient::IsNew(const std::string& event) const {
    return TryParseNumber<int64_t>(meta.LoadLocalString(SeenKey(event), "0")).value_or(0) <= 0;
}

// Rebuilds the list and the offer highlight, then marks the running events as seen. It does
// nothing while the screen is inactive, so an event is not marked as seen without the list being
// on show.
void DynamicEventClient::RefreshEvents() {
    if (!screen->IsActive()) return;
    auto& rules = *metagame.DynamicEventEngine;
    auto events = rules.GetActiveEvents(true);
    auto isAnnounced = [this](auto& event) { return !event->IsActive(game.Clock.Time(), false); };
    // False sorts before true, so running events precede announced ones, and within each group the
    // earliest end comes first. Running events ending at 500 and 400 and an announced one ending
    // at 300 give 400, 500, 300.
    std::ranges::stable_sort(events, {}, [&](auto& event) { return std::pair(isAnnounced(event), event->EndTimeMs); });
    std::vector<std::string> ids;
    for (auto& event : events) ids.push_back(event->Id);
    parts->NoEvents->SetActive(ids.empty());
    parts->Events.Fill(*parts->EventList, ids, [this](auto& id, Row& row) { Show(id, row); });
    ShowOffer();
    // This asks for the same events as the marker does, without the announced ones, so an event
    // that was merely previewed still counts as new once it starts.
    for (auto& event : rules.GetActiveEvents()) {
        if (!IsNew(event->Id)) continue;
        // Has to be stored before the markers are refreshed, as their count reads it back through
        // IsNew. The stored time itself is not used beyond being above 0.
        meta.SaveLocalString(SeenKey(event->Id), Format("{0}", game.Clock.Time()));
        hub.MarkerManager->RefreshAllMarkers("DynamicEvents");
    }
}

// Fills one row of the list from the current rules. The row is left as it is when the event can no
// longer be found.
void DynamicEventClient::Show(const std::string& id, Row& row) {
    ClientLog.Debug("RefreshDynamicEventLayout {0}", id);
    auto& rules = *metagame.DynamicEventEngine;
    auto event = rules.TryGetEvent(id);
    if (!event) return;
    // Each type other than Normal is treated as a shop, here and in RefreshQuestPanel.
    bool isRunning = event->IsActive(game.Clock.Time(), false), isShop = event->Type != DynamicEventType::Normal;
    row.Title->SetText(event->Title);
    row.Placeholder->GetOrAdd<Image>().Sprite = id + "_Illustration";
    ShowWebPicture(meta, *row.Picture, *row.Placeholder, event->ButtonImageUrl);
    row.PreviewPanel->SetActive(!isRunning);
    row.ProgressPanel->SetActive(isRunning && !isShop);
    // The count is shown for both kinds of event: goods still to be had in a shop, quests
    // otherwise.
    row.QuestCount->Owner().SetActive(isRunning);
    row.Time->SetActive(isRunning);
    if (isShop) {
        // Only a count of exactly 0 means sold out, the same test that ShowItem uses for its
        // overlay.
        auto isLeft = [&](auto& item) { return rules.GetEventItemAvailableCount(id, item.Id) != 0; };
        row.QuestCount->SetText(Format(Localized("dynamicevent.shopcount"), std::ranges::count_if(event->ShopItems, isLeft)));
    } else {
        auto isDone = [&](auto& quest) { return rules.IsQuestCompleted(id, quest.Id); };
        // A completed bonus quest fills the bar whatever the single quests say. With a QuestCount
        // of 8 and 3 quests done the bar shows 3 of 8, but 8 of 8 once the bonus is completed.
        int64_t done = rules.IsBonusQuestCompleted(id) ? event->QuestCount : std::ranges::count_if(event->Quests, isDone);
        row.QuestCount->SetText(Format(Localized("word.quests"), event->QuestCount));
        row.Progress->UseText = true;
        // The goal is kept at 1 or more, so an event with a QuestCount of 0 does not hand the bar
        // a goal of zero.
        row.Progress->SetInstant(float(done), float(std::max(event->QuestCount, 1)), 0);
    }
    ShowTime(id, row);
    // The tap keeps the state from the moment of filling, so the row of an announced event opens
    // nothing until RefreshTimers notices the start and has the list refilled.
    OnTap(*row.Touch, [this, id, isRunning] { if (isRunning) OpenQuestPanel(id); });
}

static std::string TimeLeft(const ILocalization& texts, int32_t seconds) { return FormatToTime(texts, seconds, true, false, Str::TimeFormat::Full); }

// Writes both texts whatever the state of the event; Show decides which of them is visible.
void DynamicEventClient::ShowTime(const std::string& id, Row& row) {
    auto& rules = *metagame.DynamicEventEngine;
    auto untilStart = FormatToTime(metagame, rules.SecondsUntilEventStart(id), true, false, Str::TimeFormat::TwoSignificant);
    row.Timer->SetText(TimeLeft(metagame, rules.SecondsUntilEventEnd(id)));
    row.PreviewText->SetText(Format(Localized("dynamicevent.starttime"), untilStart));
}

// Rewrites the countdowns in place and rebuilds only when an event has crossed its start or end,
// which spares the list a refill at every call.
void DynamicEventClient::RefreshTimers() {
    if (!screens.IsWindowOpen(ScreenType::DynamicEvents)) return;
    auto& rules = *metagame.DynamicEventEngine;
    bool hasChanged = false;
    for (auto& [id, row] : parts->Events) {
        // A running event also has less than 1 second until its start, so the start counts as a
        // change only while the row still shows its preview. Without that test each running event
        // would ask for a rebuild at every call.
        hasChanged |= rules.SecondsUntilEventEnd(id) < 1 || (rules.SecondsUntilEventStart(id) < 1 && row.PreviewPanel->ActiveSelf());
        ShowTime(id, row);
    }
    if (!selected.empty()) {
        int32_t left = rules.SecondsUntilEventEnd(selected);
        parts->EventTimer->SetText(TimeLeft(metagame, left));
        // The open event is over. Restart already rebuilds the list and the offer highlight, so
        // the rest of this pass is skipped.
        if (left < 1) return Restart();
    }
    if (auto offers = metagame.OfferEngine->TryGetActiveDynamicEventOffers()) {
        int32_t left = metagame.OfferEngine->SecondsUntilLiveopsEventEnd(offers->first->Id);
        // The highlight and the panel show the same event, so one remaining time serves both.
        for (auto* timer : {&*parts->OfferTimer, &*parts->PanelTimer}) {
            if (left >= 1) timer->SetText(TimeLeft(metagame, left));
            timer->Owner().Parent()->SetActive(!timer->GetText().empty());  // some have no end
        }
    }
    // While the rows are still being filled the rebuild is put off. Nothing is lost by that, since
    // hasChanged is worked out afresh from the rows at the next call.
    if (hasChanged && !parts->Events.IsFilling()) RefreshEvents();
}

// --- offers ---

void DynamicEventClient::ShowOffer() {
    // The result pairs the offer event with its products. The highlight needs just the event and
    // is hidden when there is none.
    auto offers = metagame.OfferEngine->TryGetActiveDynamicEventOffers();
    parts->OfferHighlight->Owner().SetActive(offers.has_value());
    if (!offers) return;
    parts->OfferName->SetText(offers->first->Title);
    ShowWebPicture(meta, *parts->OfferImage, *parts->OfferPlaceholder, offers->first->ThumbnailImage);
}

// Builds the panel from the offers as they are at the tap, not as they were when the highlight was
// drawn.
void DynamicEventClient::OpenOffersPanel() {
    auto offers = metagame.OfferEngine->TryGetActiveDynamicEventOffers();
    if (!offers) return RefreshEvents();                                    // all are bought, or have ended
    parts->OfferPanel->SetActive(true);
    auto& event = *offers->first;
    parts->PanelName->SetText(event.Title);
    parts->PanelDescription->SetText(event.Description);
    ShowWebPicture(meta, *parts->PanelImage, *parts->PanelPlaceholder, event.BackgroundImage);
    DespawnChildren(*parts->OfferList);
    for (auto& product : offers->second)
        meta.ShopClient->InstantiateShopProduct(*product, ShopBuyActionType::Buy, OfferLayout::DynamicEvent).SetParent(*parts->OfferList);
    parts->OfferList->InParents<WexlScrollRect>(true)->ResetPositionInstant();
    // Fills the panel's countdown at once instead of leaving it until the next timer pass.
    RefreshTimers();
}

// --- one event ---

void DynamicEventClient::OpenQuestPanel(const std::string& eventId) {
    // Has to be set before RefreshQuestPanel, which looks the event up by it, and RefreshTimers
    // follows the same id from here on.
    selected = eventId;
    parts->QuestPanel->SetActive(true);
    // The scroll positions are reset on opening and not in RefreshQuestPanel, so the redraw after
    // a purchase does not ask for a jump to the top.
    parts->QuestList->ResetPosition();
    parts->ShopScroll->ResetPosition();
    RefreshQuestPanel();
}

// Also called when no panel is open, by Restart and on leaving the screen, so it must stay
// harmless to repeat.
void DynamicEventClient::CloseQuestPanel() {
    selected.clear();
    parts->QuestPanel->SetActive(false);
    // Buy starts this sound with a delay, so without the stop it could still be heard after the
    // panel has closed.
    world.The<Audio>().Stop("UITransition");
}

// Redraws the panel for the selected event, on opening and after a purchase. An event that can no
// longer be found leads back to the list.
void DynamicEventClient::RefreshQuestPanel() {
    auto event = metagame.DynamicEventEngine->TryGetEvent(selected);
    if (!event) return Restart();
    parts->EventTitle->SetText(event->Title);
    parts->EventDescription->SetText(event->Description);
    parts->EventPlaceholder->GetOrAdd<Image>().Sprite = selected + "_Illustration";
    ShowWebPicture(meta, *parts->EventImage, *parts->EventPlaceholder, event->ImageUrl);
    bool isShop = event->Type != DynamicEventType::Normal;
    parts->QuestList->Owner().SetActive(!isShop);
    parts->ShopScroll->Owner().SetActive(isShop);
    // The balance is hidden for a shop without goods, because ShowShop takes the kind of points
    // from the first item.
    parts->Progression->Owner().SetActive(isShop && !event->ShopItems.empty());
    if (isShop) ShowShop(*event);
    else ShowQuests(*event);
    parts->EventTimer->SetText(TimeLeft(metagame, metagame.DynamicEventEngine->SecondsUntilEventEnd(selected)));
}

// Ties a button to its explanation. An event's own text wins and is passed as the value of a
// general info entry; otherwise the usual id is used. A gem shop without a text of its own
// therefore opens "DynamicEventGemInfo".
void DynamicEventClient::Explain(Button& button, const char* usual, const std::string& own) {
    InfoDataId id(own.empty() ? usual : "DynamicEventCustomInfo");
    OnTap(button, [this, id, own, place = &button.Owner()] { hub.InfoClient->InstantiateInfo(id, *place, {own}); });
}

void DynamicEventClient::ShowQuests(const DynamicEventData& event) {
    // The button is hidden when the event has no text, which is why no usual id needs to be given
    // below.
    parts->Info->Owner().SetActive(!event.Info.empty());
    Explain(*parts->Info, "", event.Info);
    auto& rules = *metagame.DynamicEventEngine;
    std::vector<std::string> ids;
    for (auto& quest : event.Quests) ids.push_back(quest.Id);
    // The bonus quest is not part of the event's quest list, so it is put in front here, unless a
    // listed quest already bears its id and would make the key a duplicate.
    if (event.BonusQuest && !std::ranges::count(ids, Bonus)) ids.insert(ids.begin(), Bonus);
    // Moves completed quests to the end and otherwise keeps the order. With a done and b, c and
    // the bonus open, the list reads bonus, b, c, a.
    std::ranges::stable_partition(ids, [&](auto& id) { return !rules.IsQuestCompleted(event.Id, id); });
    // The rows can still be filling after this method has returned, so they share a copy of the
    // event in place of a reference to the caller's.
    auto known = std::make_shared<const DynamicEventData>(event);
    parts->Quests.Fill(*parts->QuestList, ids, [this, known](auto& id, Quest& row) { ShowQuest(*known, id, row); });
}

void DynamicEventClient::ShowQuest(const DynamicEventData& event, const std::string& id, Quest& row) {
    ClientLog.Debug("Refresh DynamicQuestEventLayout {0}", id);
    auto quest = std::ranges::find(event.Quests, id, &DynamicEventQuestData::Id);
    // An id that is not among the event's quests can only be the one ShowQuests added. From here
    // on quest must not be dereferenced for it.
    bool isBonus = quest == event.Quests.end();
    // The bonus asks for all the listed quests, so with 5 of them its cost is 5 and it counts as
    // completed at a progress of 5.
    int32_t cost = isBonus ? int32_t(event.Quests.size()) : quest->CompletionCost, progress = metagame.DynamicEventEngine->GetQuestProgress(event.Id, id);
    row.Description->SetText(isBonus ? event.BonusQuestDescription : quest->Description);
    row.Progress->UseText = true;
    row.Progress->SetInstant(float(progress), float(std::max(cost, 1)), 0);
    row.Completed->SetActive(progress >= cost);
    row.Crown->SetActive(isBonus);
    row.All->Alpha = progress >= cost ? 0.6f : 1;
    auto& voucher = isBonus ? event.BonusQuest : quest->Reward;
    if (voucher)
        meta.Rewards->RefreshRewardItems(*row.Rewards, VoucherRewardData(*voucher, conf),
                                         {.Id = "DynamicEventQuestRewards-" + id, .PrioritizeHeroes = true,
                                          .RewardPrefab = "DynamicEventRewardPrefab"});
}

// --- its goods ---

static std::string CurrencyOf(const DynamicEventData& event) {
    // Gem shops ignore the event's own icon; other events fall back to a standard one when they
    // name none. The balance, the cards and the question all take it from here, so they agree.
    if (event.Type == DynamicEventType::GemShop) return "Gem";
    return event.CurrencyIcon.empty() ? "EventShopIcon1" : event.CurrencyIcon;
}

// Rebuilds the balance and all the cards. Old cards are despawned first, so a handler that can run
// after a redraw must not rely on its card.
void DynamicEventClient::ShowShop(const DynamicEventData& event) {
    bool costsGems = event.Type == DynamicEventType::GemShop;
    parts->Info->Owner().SetActive(false);                                  // the purse tells it
    Explain(*parts->Progression, costsGems ? "DynamicEventGemInfo" : "DynamicEventCurrencyInfo", event.Info);
    DespawnChildren(*parts->ShopList);
    // Must stay ahead of the balance, since front() on an empty list is undefined.
    if (event.ShopItems.empty()) return;
    int32_t points = costsGems ? player.Gems() : metagame.DynamicEventEngine->GetAvailableEventPoints(event.Id, event.ShopItems.front().PointsId);
    parts->Balance->SetText(points);
    parts->BalanceIcon->Sprite = CurrencyOf(event);
    for (auto& item : event.ShopItems) {
        // The view ends with each pass of the loop while the spawned card stays in the list, so
        // handlers may capture the card but not row.
        Item row;
        row.Bind(world.The<Content>().Make(Item::Of.front(), *parts->ShopList));
        ShowItem(event, item, row);
    }
}

void DynamicEventClient::ShowItem(const DynamicEventData& event, const DynamicEventShopItemData& item, Item& row) {
    auto reward = item.Reward ? VoucherRewardData(*item.Reward, conf) : RewardData();
    auto contents = meta.Rewards->ItemsOf(reward);
    int32_t left = metagame.DynamicEventEngine->GetEventItemAvailableCount(event.Id, item.Id);
    row.Name->SetText(item.Name);
    if (!contents.empty()) {
        meta.Rewards->ShowPicture(row.Icon->Owner(), contents.front());
        OnTap(*row.Card, [this, first = contents.front(), card = &row.Root()] { ExplainItem(first, *card); });
    }
    // Uses the count of the first item to be displayed, or the reward's own first count when
    // nothing in it can be displayed.
    row.Amount->SetText(Format("x{0}", contents.empty() ? reward.GetFirstRewardCount() : contents.front().Count));
    row.Limit->SetText(item.Limit < 1 ? "" : Format(Localized("pvpshop.seasonlimit"), left));
    row.Price->SetText(item.Cost);
    row.Currency->Sprite = CurrencyOf(event);
    row.Claimed->SetActive(left == 0);
    // Cleared ahead of the return for sold-out goods, so that such a card is left without a
    // purchase tap.
    row.BuyButton->OnClick.Clear();
    if (left == 0) return;
    auto known = std::make_shared<const DynamicEventData>(event);
    // The question and the purchase can outlast this card, so the event and item are held as
    // copies, and the card as a Ref that Buy tests before use.
    OnTap(*row.BuyButton, [this, known, item, card = Ref<Object>(row.Root())] { AskToBuy(*known, item, card); });
}

// Heroes open their own screen. Other rewards get an info at the card, where the kind Item builds
// its id from the sprite, so a sprite "X" gives "Potions X". An empty id shows nothing.
void DynamicEventClient::ExplainItem(const RewardItem& item, Object& card) {
    if (!item.Hero.IsEmpty()) return meta.HeroInfo->OpenHeroInfo(item.Hero, {.ShowAvailability = true});
    auto info = item.Kind == RewardItem::Kind::Item ? "Potions " + item.Sprite : item.Info;
    if (!info.empty()) hub.InfoClient->InstantiateInfo(InfoDataId(info), card, item.InfoValues);
}

void DynamicEventClient::AskToBuy(const DynamicEventData& event, const DynamicEventShopItemData& item, Ref<Object> card) {
    NotificationDataId question(event.Type == DynamicEventType::GemShop ? "DynamicEvent.GemShop.Confirmation" : "DynamicEvent.Shop.Confirmation");
    // Carries ids and not the event's data, so that Buy looks the event up again when the player
    // agrees.
    auto buy = [this, id = event.Id, item = item.Id, card] { Buy(id, item, card); };
    auto dialog = hub.NotificationHandler->Send(question, {.Variables = {item.Name, item.Cost}, .Calls = {buy},
                                                           .Texts = {{"YesButton", Format("{0}", item.Cost)}}});
    if (!dialog) return;
    // The icon and the reward area are optional in the dialog: each is filled only if it is found.
    if (auto icon = dialog->Owner().Search("CurrencyIcon")) icon->GetOrAdd<Image>().Sprite = CurrencyOf(event);
    auto body = item.Reward ? dialog->Owner().Search("Rewards") : nullptr;
    if (body) meta.Rewards->RefreshRewardItems(*body, VoucherRewardData(*item.Reward, conf), {.Id = "EventShopConfirmationReward-", .PrioritizeHeroes = true});
}

void DynamicEventClient::Buy(const std::string& event, const std::string& item, Ref<Object> card) {
    auto known = metagame.DynamicEventEngine->TryGetEvent(event);
    if (!known || !known->IsActive(game.Clock.Time(), false)) {             // it has ended while the player was asked
        hub.NotificationHandler->Send(NotificationDataId("Liveops.NoActiveEvents"));
        return Restart();
    }
    // The outcome arrives through a callback, by which time the panel may be closed or the card
    // gone; both are checked inside.
    metagame.DynamicEventEngine->TryBuyEventItem(event, item, hub.ActionBlocker->Until([this, card](bool success) {
        if (success) {
            auto& audio = world.The<Audio>();
            audio.Play("UIMapStar");
            audio.Play("UITransition", {.Delay = 1.3f, .Variation = "Light"});
            parts->Progression->Owner().GetOrAdd<Animator>().SetTrigger("bounce");
            // The effect starts from the card, or from the shop's scroll area if the card has been
            // despawned. It has to start before RefreshQuestPanel below, which removes the cards,
            // and its parent is the dialog canvas for the same reason.
            auto& from = card ? *card : parts->ShopScroll->Owner();
            hub.EffectHandler->InstantiateEffect(from, Effect::Other, "EventShopLetter", {.Parent = &hub.DialogCanvas});
        }
        // Done after a failure as well as a success, so the displayed stats and the panel are
        // drawn again from the current state either way.
        hub.RefreshPlayerStats();
        if (screen->IsActive()) RefreshQuestPanel();
    }));
}

}
