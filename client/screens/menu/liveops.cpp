/*
 * Shows the active events of the OfferEngine as pages to slide through. Build makes a page, a dot
 * and a tab for each event, and RefreshTimers counts them down and has them rebuilt, or the screen
 * closed, when one is over. When an event was seen is kept as a local string under its id, and the
 * marker, the event list and the choice of what opens by itself all read it from there. Events the
 * player hasn't seen reach the screen through the MenuQueue, the others by a call of
 * OpenLiveopsScreen.
 */
#include "client/screens/menu/liveops.h"

#include "client/screens/menu/client_link_handler.h"
#include "client/screens/menu/liveops_event_list.h"
#include "client/screens/menu/menu_queue.h"
#include "client/screens/meta_client.h"
#include "client/screens/shop/shop_client.h"
#include "client/screens/web_picture.h"
#include "client/shell/action_blocker.h"
#include "client/shell/client_handler.h"
#include "client/shell/main_menu_page.h"
#include "client/shell/notification_handler.h"
#include "client/shell/scene_tools.h"
#include "client/shell/ui_screen.h"
#include "client/ui/tap.h"
#include "client/ui/widgets/tabs.h"
#include "client/visuals/marker_manager.h"
#include "client/visuals/texts.h"
#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/event_data.h"
#include "engine/config/globals.h"
#include "engine/config/product_data.h"
#include "engine/foundation/clock.h"
#include "engine/game/callbacks.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/game/metrics.h"
#include "engine/player/player.h"
#include "engine/rules/options/account_engine.h"
#include "engine/rules/shop/offer_engine.h"
#include "platform/content/content.h"
#include "platform/scene/view.h"
#include "platform/ui/text.h"

#include <list>

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

// Lives only while AddPage fills it. The objects stay in the scene, and of the links just the
// Timer is kept, in Parts::Shown.
struct Liveops::EventPage : ViewOf<Liveops::EventPage> {
    static inline const Strings Of{"LiveopsEventLayout"};
    Link<Text> Title{*this, "EventTitle"}, Description{*this, "EventDescription"}, Timer{*this, "EventTimer"};
    Link<Image> Background{*this, "EventBackground"};
    Link<Object> Placeholder{*this, "EventBackgroundPlaceholder"};
    Link<Button> Go{*this, "EventButton"};
};

// Used for each layout other than Event; the product cards go into its OfferList.
struct Liveops::OfferPage : ViewOf<Liveops::OfferPage> {
    static inline const Strings Of{"LiveopsOfferLayout"};
    Link<Text> Title{*this, "OfferTitle"}, Description{*this, "OfferDescription"}, Timer{*this, "OfferTimer"};
    Link<Image> Header{*this, "OfferHeader"};
    Link<Object> Placeholder{*this, "OfferHeaderPlaceholder"}, Offers{*this, "OfferList"};
};

struct Liveops::Parts : ViewOf<Liveops::Parts> {
    static inline const Strings Of{"Screens/Liveops"};
    Link<Button> CloseButton{*this, "CloseButton"};
    Link<SlideTabManager> Tabs{*this, "TabScreens"};
    Link<Object> Pages{*this, "TabScreens/Content"}, Dots{*this, "TabButtons"};
    // What RefreshTimers needs of a page: the event to ask about and the text to write to.
    struct Page {
        std::string Event;
        Ref<Text> Timer;
    };
    std::vector<Page> Shown;
};

void Liveops::RegisterTypes(Types& types) {
    LiveopsEventList::RegisterTypes(types);
}

Liveops::Liveops(MetaClient& client) : ClientBase(client, ScreenType::Liveops), parts(Bound<Parts>()) {
    OnBack(*parts->CloseButton, 275, [this] { Close(); });
    hub.MarkerManager->Add("LiveopsEvents", [this] {
        if (!metagame.AccountEngine->LiveopsEventsUnlocked()) return 0;
        // Counts events without a stored time, whatever their popup frequency, so one that never
        // opens by itself is marked, too. The cast gives both returns the same type, which the
        // lambda's deduced result requires.
        return int32_t(std::ranges::count_if(metagame.OfferEngine->GetActiveLiveOpsEvents(), [this](auto& event) { return LastSeen(event->Id) <= 0; }));
    });
}
Liveops::~Liveops() = default;

std::string Liveops::ShownEvent() const { return parts->Tabs->CurrentTab() ? parts->Tabs->CurrentTab()->Id : ""; }

void Liveops::Close() {
    meta.SetActivityUI("hub");
    screens.DisableWindow();
}

bool Liveops::OpenLiveopsScreen(const std::string& eventId) {
    metagame.OfferEngine->RefreshLiveopsEvents();                           // their offers may have come later than they
    auto events = metagame.OfferEngine->GetActiveLiveOpsEvents();
    // From here on there is at least one event, which front() below relies on.
    if (events.empty() || !metagame.AccountEngine->LiveopsEventsUnlocked()) {
        hub.NotificationHandler->Send(NotificationDataId("Liveops.NoActiveEvents"));
        return false;
    }
    Build();
    screens.GoToScreen(ScreenType::Liveops, {.Force = true});
    // Build has refreshed the timers already, but that does nothing while the window is closed, so
    // it is repeated once the screen is there.
    RefreshTimers();
    meta.SetActivityUI("carousel");
    // Refers either to the argument or into events, which lives until the end of the method.
    auto& shown = eventId.empty() ? events.front()->Id : eventId;
    auto event = metagame.OfferEngine->GetLiveopsEvent(shown);
    // With an unknown id the screen is open by now, but no tab was chosen and nothing is reported
    // to the metrics.
    if (!event) return false;
    parts->Tabs->OpenTab(shown);
    auto& metrics = game.Callbacks.Metrics();
    metrics.TrackActivityUICarouselEvent(shown);
    // Takes the same filtered list as the cards, so only offers that have a card are reported.
    for (auto& offer : OffersOf(*event))
        metrics.TrackActivityUIOffer(NameOf(offer->Group), "", offer->OfferType, offer->OfferName);
    return true;
}

// --- the pages ---

void Liveops::RefreshLiveopsScreens() {
    // A closed screen needs nothing, as it is built anew when it opens.
    if (screens.IsWindowOpen(ScreenType::Liveops)) Build();
}

void Liveops::Build() {
    // Has to be read before the tabs are replaced, to return to the same page at the end.
    auto open = ShownEvent();
    DespawnChildren(*parts->Pages);
    DespawnChildren(*parts->Dots);
    // The timers in it belong to the pages just removed.
    parts->Shown.clear();
    std::vector<Ref<Tab>> tabs;
    for (auto& event : metagame.OfferEngine->GetActiveLiveOpsEvents()) {
        AddPage(*event);
        MarkSeen(event->Id);                                                // all of them: they turn by themselves
        auto& dot = world.The<Content>().Make("Liveops/Dot", *parts->Dots);
        auto& tab = dot.GetOrAdd<Tab>();
        tab.Id = event->Id;
        tab.TabButton = dot.GetOrAdd<Button>();
        // AddPage has put this event's page at the end, so the last child is the one that goes
        // with this dot.
        tab.Page = parts->Pages->Child(parts->Pages->ChildCount() - 1);
        tabs.push_back(tab);
    }
    parts->Tabs->SetTabs(std::move(tabs));
    if (!open.empty()) parts->Tabs->OpenTab(open);
    // Otherwise the new pages would show the text of their template until the next refresh.
    RefreshTimers();
}

void Liveops::AddPage(const LiveopsEventData& event) {
    auto& content = world.The<Content>();
    if (event.Layout == LiveopsLayout::Event) {
        EventPage page;
        page.Bind(content.Make(EventPage::Of.front(), *parts->Pages));
        page.Title->SetText(event.Title);
        page.Description->SetText(event.Description);
        ShowWebPicture(meta, *page.Background, *page.Placeholder, event.BackgroundImage);
        // An announcement without a link leads nowhere and gets no button.
        page.Go->Owner().SetActive(!event.InternalLink.empty());
        page.Go->Owner().InChildren<Text>(true)->SetText(event.ButtonText);
        // The link is copied, because the tap comes long after the reference to the event has
        // ended.
        OnTap(*page.Go, [this, link = event.InternalLink] { meta.ClientLinkHandler->TryHandle(link); });
        return parts->Shown.push_back({event.Id, &*page.Timer});
    }
    OfferPage page;
    page.Bind(content.Make(OfferPage::Of.front(), *parts->Pages));
    page.Title->SetText(event.Title);
    page.Description->SetText(event.Description);
    ShowWebPicture(meta, *page.Header, *page.Placeholder, event.BackgroundImage);
    ShowOffers(event, *page.Offers);
    parts->Shown.push_back({event.Id, &*page.Timer});
}

std::vector<Product> Liveops::OffersOf(const LiveopsEventData& event) const {
    auto offers = metagame.OfferEngine->GetActiveCarouselOffers(event.Id);
    if (event.Layout != LiveopsLayout::SmallOffers) return offers;          // the large ones stay until their event ends
    // Small offers vanish one by one as they are bought or run out; the log tells which of the two
    // it was.
    std::erase_if(offers, [this](auto& offer) {
        if (metagame.OfferEngine->IsOfferActive(*offer)) return false;
        ShopLog.Debug(player.IsOfferLimitFull(offer->Id) ? "LIVEOPS: Skipping purchased offer {0}" : "LIVEOPS: Skipping non-active offer {0}", offer->Id);
        return true;
    });
    return offers;
}

void Liveops::ShowOffers(const LiveopsEventData& event, Object& list) {
    bool isSmall = event.Layout == LiveopsLayout::SmallOffers;
    for (auto& product : OffersOf(event)) {
        // Small cards lead to the details first, normal ones straight to buying.
        auto& card = meta.ShopClient->InstantiateShopProduct(*product, isSmall ? ShopBuyActionType::Info : ShopBuyActionType::Buy,
                                                             isSmall ? OfferLayout::Small : OfferLayout::Normal);
        card.SetParent(list);
    }
}

void Liveops::RefreshTimers() {
    if (!screens.IsWindowOpen(ScreenType::Liveops)) return;
    // Only noted in the loop and acted on after it, because a rebuild clears Shown while the loop
    // would still be running over it.
    bool isOver = false;
    for (auto& [event, timer] : parts->Shown) {
        int32_t left = metagame.OfferEngine->SecondsUntilLiveopsEventEnd(event);
        if (!timer) continue;
        // Hides the timer's parent, so that what surrounds the text goes with it.
        timer->Owner().Parent()->SetActive(left > 0);
        timer->SetText(FormatToTime(metagame, left, true, false, Str::TimeFormat::Full));
        // At 0 and -1 the timer is merely hidden; from -2 on the event counts as over.
        isOver |= left <= -2;
    }
    if (!isOver) return;
    // Must come before the rebuild: Build calls RefreshTimers again, and an ended event still on
    // the list would lead back here over and over.
    metagame.OfferEngine->RefreshLiveopsEvents();                           // nobody else takes it off the list
    if (!metagame.OfferEngine->GetActiveLiveOpsEvents().empty()) return RefreshLiveopsScreens();
    Close();
    hub.NotificationHandler->Send(NotificationDataId("Liveops.NoActiveEvents"));
}

// --- what the player has seen ---

static std::string SeenNewsKey(const std::string& event) { return "liveops_event_seen-" + event; }

int64_t Liveops::LastSeen(const std::string& event) const {
    // A missing or unreadable entry gives 0, the same as never seen.
    return TryParseNumber<int64_t>(meta.LoadLocalString(SeenNewsKey(event), "0")).value_or(0);
}

bool Liveops::IsSeen(const LiveopsEventData& event) const {
    int64_t seen = LastSeen(event.Id), now = game.Clock.Time();
    switch (event.PopupFrequency) {
        case LiveopsPopupFrequency::Never: return true;
        // A full day since the stored time, not a change of date: seen at 10:00, the event is due
        // again at 10:00 the next day. One never seen has 0 stored and is due at once.
        case LiveopsPopupFrequency::Daily: return now < seen + DayMs;
        case LiveopsPopupFrequency::Weekly: return now < seen + 7 * DayMs;
        default: return seen > 0;
    }
}

void Liveops::MarkSeen(const std::string& id) {
    auto event = metagame.OfferEngine->GetLiveopsEvent(id);
    // While the span runs the stored time stays, so a Daily event seen at 10:00 and again at 18:00
    // is still due at 10:00 the next day. The check for a stored time lets events of frequency
    // Never be written once, which clears their marker.
    if (!event || (LastSeen(id) > 0 && IsSeen(*event))) return;             // what never opens by itself counts as seen from the start
    meta.SaveLocalString(SeenNewsKey(id), Format("{0}", game.Clock.Time()));
    // After saving, as the marker counts by the stored times.
    hub.MarkerManager->RefreshAllMarkers("LiveopsEvents");
}

std::string Liveops::Today() const {
    // The day changes by the game's UtcOffset, not by the device's clock. The text is only
    // compared for equality, so the numbers need no padding.
    auto date = DateOf(GameTime(game.Clock.Time(), conf.globals->UtcOffset));
    return Format("{0}-{1}-{2}", date.Year, date.Month, date.Day);
}

static constexpr auto ShownKey = "liveops_events_shown";
void Liveops::Restart() {
    metagame.OfferEngine->RefreshLiveopsEvents();
    // An empty entry equals no day, so the check in FindUnseen no longer holds the events back.
    meta.SaveLocalString(ShownKey, "");
    TryShowUnseenLiveopsEvents();
}

std::string Liveops::FindUnseen() const {
    auto events = metagame.OfferEngine->GetActiveLiveOpsEvents();
    // The same day and the same number of events: after 3 were shown, a fourth makes it look again
    // today. shownCount starts at -1, which no size equals, so the first look after a start isn't
    // held back by this.
    bool wasShown = meta.LoadLocalString(ShownKey) == Today() && int32_t(events.size()) == shownCount;
    if (wasShown || !metagame.AccountEngine->LiveopsEventsUnlocked()) return "";
    // Sorts its own copy, highest priority first; events of equal priority keep their order.
    std::ranges::stable_sort(events, std::greater(), [](auto& event) { return event->Priority; });
    auto unseen = std::ranges::find_if(events, [this](auto& event) { return !IsSeen(*event); });
    return unseen == events.end() ? "" : (*unseen)->Id;
}

void Liveops::TryShowUnseenLiveopsEvents() {
    if (screens.IsWindowOpen(ScreenType::Liveops)) return RefreshLiveopsScreens();
    // Remembers the number even when nothing opens, so that a later change in it is noticed.
    if (FindUnseen().empty()) shownCount = int32_t(metagame.OfferEngine->GetActiveLiveOpsEvents().size());
    else meta.MenuQueue->Add(MainMenuPage::Main, "News", ShowUnseen());
}

Routine Liveops::ShowUnseen() {
    // Looked up again, since the player may have opened the event, or it may have ended, while
    // this waited in the queue.
    auto event = FindUnseen();
    shownCount = int32_t(metagame.OfferEngine->GetActiveLiveOpsEvents().size());
    if (event.empty() || !OpenLiveopsScreen(event)) co_return;
    // Only a screen that really opened uses up the day.
    meta.SaveLocalString(ShownKey, Today());
    // The block lasts as long as this variable, which the coroutine holds until the wait below is
    // over.
    auto untilSeen = hub.ActionBlocker->Block();                            // nobody asked for it: touches were meant for what was there
    co_yield WaitSeconds(0.85f);
}

}
