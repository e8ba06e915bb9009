/*
 * Fills the events screen: a calendar of the week, a list of rows for active events and portals,
 * and a panel with the dungeons of one of them. RefreshEventList rebuilds the list; a tap on an
 * event or an unlocked portal goes through Open, which remembers its id and has
 * RefreshDungeonPanel draw it. While the panel is up, one of openEvent and openPortal is set and
 * the other is empty; ClosePanel empties both. RefreshTimers redraws the times and compares
 * shownDay and shownEntries with fresh values to decide what must be rebuilt.
 */
#include "client/screens/events/event_client.h"

#include "client/screens/guild/guild_boss_menu.h"
#include "client/screens/heroes/reinforcements.h"
#include "client/screens/map/dungeon_client.h"
#include "client/screens/map/dungeon_entry.h"
#include "client/screens/map/dungeon_selector.h"
#include "client/screens/meta_client.h"
#include "client/shell/action_blocker.h"
#include "client/shell/client_handler.h"
#include "client/shell/main_menu_page.h"
#include "client/shell/notification.h"
#include "client/shell/notification_handler.h"
#include "client/shell/ui_screen.h"
#include "client/ui/lists/u_scroll_list.h"
#include "client/ui/tap.h"
#include "client/visuals/info_client.h"
#include "client/visuals/marker_manager.h"
#include "client/visuals/texts.h"
#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/config/event_data.h"
#include "engine/config/globals.h"
#include "engine/config/hero_data.h"
#include "engine/foundation/clock.h"
#include "engine/foundation/language.h"
#include "engine/game/game_exts.h"
#include "engine/game/metagame.h"
#include "engine/player/player.h"
#include "engine/rules/chests/voucher_engine.h"
#include "engine/rules/events/event_engine.h"
#include "engine/rules/guild/guild_boss_engine.h"
#include "engine/rules/map/dungeon_engine.h"
#include "engine/rules/map/simulation_engine.h"
#include "platform/audio/audio.h"
#include "platform/content/animator.h"
#include "platform/content/content.h"
#include "platform/scene/view.h"
#include "platform/ui/text.h"

#include <list>

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

// One of the three ids is set by the method that adds the row, and the other two stay empty.
// ShowTime tells the kinds apart by that, so a new kind of row needs its own id and a branch
// there.
struct EventClient::Row : ViewOf<EventClient::Row> {
    static inline const Strings Of{"Menu/Events/Event"};
    Link<Text> Title{*this, "Title"}, Description{*this, "Description"}, Timer{*this, "Time/Timer"}, KeyCost{*this, "PortalKeyCost"};
    Link<Object> Time{*this, "Time"}, KeyPrice{*this, "PortalKeyPrice"}, Lock{*this, "PortalEventLock"};
    Link<Image> Picture{*this, "Picture"}, KeyIcon{*this, "PortalKeyIcon"};
    Link<Button> Touch{*this, ""}, Unlock{*this, "PortalEventUnlockButton"};
    EventDataId Event;
    PortalEventDataId Portal;
    GuildBossEventDataId GuildBoss;
};

struct EventClient::Parts : ViewOf<EventClient::Parts> {
    static inline const Strings Of{"Screens/Events"};
    Link<Button> CloseButton{*this, "CloseButton"}, BackButton{*this, "BackButton"}, BuyEntries{*this, "BuyEntriesButton"};
    Link<Object> Days{*this, "Days"}, NoEvents{*this, "NoEvents"}, DungeonPanel{*this, "DungeonPanel"},
        Entries{*this, "Entries"}, TimeTop{*this, "EventInfo/timer"};
    Link<UScrollList> EventList{*this, "EventList"}, DungeonList{*this, "DungeonList"};
    Link<Text> Title{*this, "EventInfo/Title"}, Description{*this, "EventInfo/Description"}, Timer{*this, "TimeTop"}, EntriesText{*this, "EntriesText"},
        EntriesCost{*this, "EntriesCost"};
    Link<Image> Picture{*this, "EventPicture"};
    // A list rather than a vector, because AddRow hands out references and the unlock handlers in
    // AddPortal keep them: adding further rows must not move the earlier ones.
    std::list<Row> Rows;
};

EventClient::EventClient(MetaClient& client) : ClientBase(client, ScreenType::Events), parts(Bound<Parts>()) {
    OnBack(*parts->CloseButton, 200, [this] {
        if (screens.CurrentScreen() == ScreenType::Map) screens.DisableWindow();
        else screens.GoToScreen(ScreenType::Map);
        meta.SetActivityUI("campaign_hub");
    });
    OnBack(*parts->BackButton, 250, [this] {
        ClosePanel();
        RefreshEventList();
    });
    // ClosePanel has to come first. RefreshEventList leaves the list alone while the panel is
    // active and its event still runs, so the list would stay stale.
    screen->Enabled.Add(*this, [this] {
        ClosePanel();
        RefreshEventList();
    });
    hub.MarkerManager->Add("Events", [this] { return CountNews(); });
}
EventClient::~EventClient() = default;

// Events that have begun since the player looked last, and portals that are open.
int32_t EventClient::CountNews() const {
    auto& events = *metagame.EventEngine;
    // A player who has never looked has a time of 0 or less, and then every active event counts.
    // Otherwise the start decides: with a last look at 1000, an event begun at 1500 is new and one
    // begun at 900 is not.
    auto isNew = [&, seen = player.EventsLastViewed()](auto& id) { return seen <= 0 || seen < events.GetEventRange(id).Start; };
    auto isOpen = [&](auto& id) { return events.IsPortalEventUnlocked(id); };
    int64_t count = events.EventsUnlocked() ? std::ranges::count_if(events.GetActiveEvents(), isNew) : 0;
    if (player.PortalEventsUnlocked()) count += std::ranges::count_if(events.GetActivePortalKeyEvents(), isOpen);
    return int32_t(count);
}

// Forgets the selected dungeon too, so the next panel opens with none highlighted. Code that reads
// the open event or portal must check that the panel is still active after this may have run.
void EventClient::ClosePanel() {
    parts->DungeonPanel->SetActive(false);
    openEvent = {};
    openPortal = {};
    selected = {};
}

// --- the week ---

static constexpr std::string_view DayNames[] = {"Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday", "Sunday"};
// The input counts from Sunday as 0: Sunday gives (0 + 6) % 7 = 6 and Monday (1 + 6) % 7 = 0,
// which are their places in DayNames.
static int32_t DayIndex(DayOfWeek day) { return (int32_t(day) + 6) % 7; }   // weeks begin with Monday
int32_t EventClient::Today() const { return DayIndex(DateOf(GameTime(game.Clock.Time(), conf.globals->UtcOffset)).DayOfWeek); }

void EventClient::ShowCalendar() {
    // The drawn day is kept so that RefreshTimers can notice when the date has moved on.
    int32_t today = shownDay = Today();
    auto locale = GetActiveLocale(game.Callbacks.Language());
    for (int32_t i = 0; i < int32_t(std::min(parts->Days->ChildCount(), std::size(DayNames))); i++) {
        auto& day = parts->Days->Child(size_t(i));
        // A day has two sets of parts, one for today and one for the other days; exactly one set
        // is switched on.
        for (auto [part, isSeen] : {std::pair("BGSelected", i == today), {"DateSelected", i == today}, {"BGNormal", i != today}, {"Date", i != today}})
            day.Search(part)->SetActive(isSeen);
        auto name = Localized(Format("day.{0}", DayNames[size_t(i)]));
        // Goes back from Monday as 0 to Sunday as 0: Monday is (0 + 1) % 7 = 1 and Sunday (6 + 1)
        // % 7 = 0.
        day.Search("Date")->GetOrAdd<Text>().SetText(ShortDayName((i + 1) % 7, locale));
        auto image = metagame.EventEngine->GetEventCalendarImage(i);
        day.Search("Image")->SetActive(!image.empty());
        day.Search("Image")->GetOrAdd<Image>().Sprite = image;
        // The text of the day is put together when it is tapped, not when the calendar is drawn,
        // so it follows the event ranges of that moment.
        OnTap(day.GetOrAdd<Button>(), [this, i, name, place = Ref<Object>(day)] {
            hub.InfoClient->InstantiateInfo(InfoDataId("Events.Day"), *place, {name, CalendarInfo(i)});
        });
    }
}

// Joins the texts of the weekly events that cover the given day, counted from Monday as 0; events
// without a text are left out. An event that starts on Friday (4) and lasts 2 days is listed for
// Friday (4 - 4 = 0) and Saturday (5 - 4 = 1), but not for Sunday, where 2 is no longer below 2.
// The result is empty when nothing fits.
std::string EventClient::CalendarInfo(int32_t day) const {
    std::string info;
    for (auto& [id, event] : conf.events) {
        auto text = event.CalendarInfo();
        if (!event.Weekly || text.empty()) continue;
        auto range = metagame.EventEngine->GetEventRange(id);
        int32_t since = day - DayIndex(DateOf(range.Start).DayOfWeek);
        if (since >= 0 && since < range.Days()) info += (info.empty() ? "" : ",\n") + text;
    }
    return info;
}

// --- the list ---

void EventClient::RefreshEventList() {
    if (!screen->IsActive()) return;
    // An open panel holds the rebuild back as long as its event or portal lasts, so the player is
    // not thrown out of it. Once that is over, the panel closes and the list is drawn anew.
    if (parts->DungeonPanel->ActiveSelf()) {
        if (!IsOpenOver()) return;
        ClosePanel();
    }
    ShowCalendar();
    // Comes before the markers are refreshed, because CountNews compares the event starts with the
    // time of the last look.
    metagame.VoucherEngine->MarkEventsViewed();
    hub.MarkerManager->RefreshAllMarkers();
    parts->EventList->Clear();
    parts->Rows.clear();
    for (auto& id : metagame.EventEngine->GetActiveEvents()) AddEvent(id);
    for (auto& id : metagame.EventEngine->GetActivePortalKeyEvents()) AddPortal(id);
    parts->EventList->ResetPosition({1, 1});
    parts->NoEvents->SetActive(parts->Rows.empty());
}

// Makes a row from the template of the event if the content has one, or else from the common
// layout, and takes the picture from the first dungeon. No dungeons, or an unknown first one,
// leave the picture empty. The caller sets the id and the tap. The returned reference holds until
// RefreshEventList clears the rows.
EventClient::Row& EventClient::AddRow(const std::string& templateId, const std::string& name, const std::string& description,
                                      const std::vector<DungeonId>& dungeons) {
    auto& content = world.The<Content>();
    auto own = "Menu/Events/" + templateId;
    auto& object = content.Make(content.Has(own) ? own : Row::Of.front(), world.Workshop);
    auto& row = parts->Rows.emplace_back();
    row.Bind(object);
    row.Title->SetText(name);
    row.Description->SetText(description);
    auto* first = dungeons.empty() ? nullptr : metagame.DungeonEngine->GetDungeon(dungeons.front());
    row.Picture->Sprite = first ? first->Data->IllustrationId : "";
    parts->EventList->Add(object);
    return row;
}

void EventClient::AddEvent(const EventDataId& id) {
    auto& event = conf.events.At(id);
    auto& row = AddRow(event.TemplateId, event.Name(), event.Description(), event.DungeonIds);
    row.Event = id;
    OnTap(*row.Touch, [this, id] { Open(id, {}); });
    ShowTime(row);
}

void EventClient::AddPortal(const PortalEventDataId& id) {
    auto& event = conf.portalEvents.At(id);
    auto& row = AddRow(event.TemplateId, event.Name(), metagame.EventEngine->PortalEventDescription(event), event.DungeonIds);
    row.Portal = id;
    row.KeyIcon->Sprite = conf.portalKeys.At(event.KeyId).IconId;
    // A TimeOpen of 0 or less means the portal has no time limit once unlocked, so the button
    // names no duration, and ShowTime shows no timer for it.
    row.Unlock->Owner().InChildren<Text>(true)->SetText(event.TimeOpen <= 0 ? Localized("portalkeys.event.unlock")
                                                                            : Format(Localized("portalkeys.event.unlockfor"), event.TimeOpen));
    // A locked portal does not open its panel; the touch then just refreshes the key markers.
    OnTap(*row.Touch, [this, id] {
        if (metagame.EventEngine->IsPortalEventUnlocked(id)) Open({}, id);
        hub.MarkerManager->RefreshAllMarkers("PortalKeys");
    });
    row.Lock->SetActive(!metagame.EventEngine->IsPortalEventUnlocked(id));
    OnTap(*row.Unlock, [this, id, &row] {
        // The answer may come after the list has been rebuilt, and then the captured row reference
        // is dead. The Ref to its object tells: it must be tested before row is used.
        metagame.EventEngine->TryUnlockPortalEvent(id, [this, place = Ref<Object>(row.Root()), &row] {
            world.The<Audio>().Play("UIPortalUnlock");
            hub.MarkerManager->RefreshAllMarkers("Events");                  // the map counts open portals
            if (!place) return RefreshEventList();                          // the question took so long that the row is another
            row.Lock->GetOrAdd<Animator>().SetTrigger("Unlock");
            // Drawn at once so that the key price and the unlock button disappear and the timer
            // starts without waiting for the next RefreshTimers.
            ShowTime(row);
        });
        hub.MarkerManager->RefreshAllMarkers("PortalKeys");
    });
    ShowTime(row);
}

// Public, as RefreshEventList does not call it: a rebuild clears this row with the others and adds
// events and portals alone. The row opens the guild boss menu instead of the dungeon panel.
void EventClient::AddGuildBoss(const GuildBossEventDataId& id) {
    auto& event = conf.guildBossEvents.At(id);
    auto& row = AddRow(event.TemplateId, event.Name(), event.Description(), {event.DungeonId});
    row.GuildBoss = id;
    OnTap(*row.Touch, [this] { meta.GuildBossMenu->OpenGuildBossMenu(); });
    ShowTime(row);
}

// Draws the time of a row and tells whether it may stay. An event or guild boss outside its range
// returns false before anything is drawn. A portal always returns true, since a locked one stays
// in the list with its key price and unlock button in place of the timer.
bool EventClient::ShowTime(Row& row) const {
    int64_t left = 0;
    bool isLocked = false, hasTime = true, showSeconds = true;
    if (row.Portal.IsEmpty()) {
        auto range = row.GuildBoss.IsEmpty() ? metagame.EventEngine->GetEventRange(row.Event)
                                             : metagame.GuildBossEngine->GetGuildBossEventRange(row.GuildBoss);
        if (!range.IsWithinRange(game.Clock.Time())) return false;
        // The clock counts milliseconds and the formatter takes seconds: 90500 left become 90.
        left = (range.End - game.Clock.Time()) / 1000;
    } else {
        auto& event = conf.portalEvents.At(row.Portal);
        isLocked = !metagame.EventEngine->IsPortalEventUnlocked(row.Portal);
        hasTime = !isLocked && event.TimeOpen > 0;
        left = metagame.EventEngine->PortalEventSecondsUnlocked(row.Portal);
        showSeconds = false;
        row.KeyCost->SetText(Format("{0}/{1}", player.GetPortalKeyCount(event.KeyId), event.KeysRequired));
    }
    for (auto* part : {&*row.KeyPrice, &row.Unlock->Owner()}) part->SetActive(isLocked);
    row.Time->SetActive(hasTime);
    // The seconds are cut to the largest int32_t before the cast, so a very distant end cannot
    // wrap to a negative time.
    row.Timer->SetText(Format("{0} {1}", Localized("events.closesin"),
                              FormatToTime(metagame, int32_t(std::min<int64_t>(left, INT32_MAX)), showSeconds, false, Str::TimeFormat::TwoSignificant)));
    return true;
}

void EventClient::RefreshTimers() {
    bool isOver = shownDay != Today();
    // The |= does not stop at the first row that is over, so the remaining rows get their new
    // times as well. The rebuild waits until after the loop because it clears the list being
    // walked.
    for (auto& row : parts->Rows) isOver |= !ShowTime(row);
    // While a panel holds the rebuild back, shownDay keeps its old value, so a change of day is
    // found again at each call until the list can be drawn.
    if (isOver) RefreshEventList();
    // Asked after the rebuild, which may have closed the panel. EntriesLeft would then look up an
    // empty portal id.
    if (!parts->DungeonPanel->ActiveSelf()) return;
    ShowTimeLeft();
    if (shownEntries != EntriesLeft()) RefreshDungeonPanel();              // a new day brings new runs
}

// --- the dungeons of one ---

bool EventClient::IsOpenOver() const {
    auto& rules = *metagame.EventEngine;
    // An empty openEvent means that a portal is open. A portal is over when it is locked again, an
    // event when the clock leaves its range.
    return openEvent.IsEmpty() ? !rules.IsPortalEventUnlocked(openPortal) : !rules.GetEventRange(openEvent).IsWithinRange(game.Clock.Time());
}

// Callers pass one id and leave the other empty; the rest of the panel code relies on that.
void EventClient::Open(const EventDataId& event, const PortalEventDataId& portal) {
    openEvent = event;
    openPortal = portal;
    parts->DungeonPanel->SetActive(true);
    RefreshDungeonPanel();
    parts->DungeonList->ResetPosition({1, 1});
}

// For an event, runs bought by the player are added to the configured ones: 3 configured, 1 bought
// and 2 used leave 2. Portals have no bought runs.
int32_t EventClient::EntriesLeft() const {
    if (openEvent.IsEmpty()) return conf.portalEvents.At(openPortal).Entries - metagame.EventEngine->PortalEventEntryCount(openPortal);
    return conf.events.At(openEvent).Entries + player.EventEntriesBought(openEvent) - player.EventEntryCount(openEvent);
}

// Copies the text from the row in the list, so ShowTime must have drawn that row first, as
// RefreshTimers does. Without a matching row the time is hidden.
void EventClient::ShowTimeLeft() {                                          // as its row has it
    auto row = std::ranges::find_if(parts->Rows, [this](auto& row) { return row.Event == openEvent && row.Portal == openPortal; });
    parts->TimeTop->SetActive(row != parts->Rows.end() && row->Time->ActiveSelf());
    if (row != parts->Rows.end()) parts->Timer->SetText(row->Timer->GetText());
}

void EventClient::RefreshDungeonPanel() {
    auto& rules = *metagame.EventEngine;
    auto show = [this](const std::string& name, const std::string& description, const std::vector<DungeonId>& dungeons) {
        parts->Title->SetText(name);
        parts->Description->SetText(description);
        auto* first = dungeons.empty() ? nullptr : metagame.DungeonEngine->GetDungeon(dungeons.front());
        parts->Picture->Sprite = first ? first->Data->IllustrationId : "";
    };
    // Must run before ShowDungeons, which builds its rows from the dungeons' current state.
    rules.RefreshEventDungeonLocks();
    ShowTimeLeft();
    // Hidden first, because the button comes back only for an event with limited runs, gem entries
    // and a price from the rules; portals never show it.
    parts->BuyEntries->Owner().SetActive(false);
    if (!openEvent.IsEmpty()) {
        auto& event = conf.events.At(openEvent);
        show(event.Name(), event.Description(), event.DungeonIds);
        // The total includes bought runs, so 3 configured and 1 bought show as "2/4" when 2 are
        // left. A total of 0 hides the counter.
        ShowEntries(event.Entries > 0 ? event.Entries + player.EventEntriesBought(openEvent) : 0);
        auto price = event.Entries > 0 && event.GemEntries > 0 ? rules.CanBuyExtraEntry(openEvent) : std::nullopt;
        parts->BuyEntries->Owner().SetActive(price.has_value());
        if (price) {
            parts->EntriesCost->SetText(*price);
            // Takes its own copy of the id, since openEvent may have been emptied or changed by
            // the time the player confirms.
            auto buy = [this, id = openEvent] { GameExts::ShopBuyEventEntry(game, id, {}, false); };
            OnTap(*parts->BuyEntries, [this, price, buy] {
                hub.NotificationHandler->Send(NotificationDataId("BuyEventEntry"), {.Variables = {*price}, .Calls = {buy}});
            });
        }
        ShowDungeons(event.DungeonIds, event.DungeonUnlockRanks, event.Entries > 0);
    } else if (!openPortal.IsEmpty()) {
        auto& event = conf.portalEvents.At(openPortal);
        show(event.Name(), metagame.EventEngine->PortalEventDescription(event), event.DungeonIds);
        ShowEntries(event.Entries);
        ShowDungeons(event.DungeonIds, event.DungeonUnlockRanks, event.Entries > 0);
    }
}

void EventClient::ShowEntries(int32_t all) {
    shownEntries = EntriesLeft();
    parts->Entries->SetActive(all > 0);
    parts->EntriesText->SetText(Format("{0}/{1}", shownEntries, all));
}

// Rebuilds the list of dungeons, with the unlock ranks matched by position. An unknown dungeon is
// skipped without shifting the ranks of those after it, and a dungeon beyond the end of ranks
// shows 0.
void EventClient::ShowDungeons(const std::vector<DungeonId>& dungeons, const std::vector<int32_t>& ranks, bool allowSimulations) {
    parts->DungeonList->Clear();
    for (size_t i = 0; i < dungeons.size(); i++) {
        auto& id = dungeons[i];
        auto* dungeon = metagame.DungeonEngine->GetDungeon(id);
        if (!dungeon) continue;
        auto& row = meta.DungeonSelector->InstantiateDungeonLayout(*dungeon, allowSimulations);
        if (auto rank = row.Search("Locked/RankUnlock")) {
            rank->SetActive(true);
            rank->GetOrAdd<Text>().SetText(Format("{0} {1}", Localized("word.rank"), i < ranks.size() ? ranks[i] : 0));
        }
        OnTap(row.GetOrAdd<Button>(), [this, id] {
            auto* touched = metagame.DungeonEngine->GetDungeon(id);
            // The state is read again at the tap, since it may have changed after the row was
            // made. A second tap on the selected dungeon does nothing, which spares a rebuild.
            if (touched->State == DungeonState::Locked || touched->InAccessible || selected == id) return;
            selected = id;
            ClientLog.Debug("Selecting {0}", id);
            RefreshDungeonPanel();
        });
        OnTap(row.Search("GoButton")->GetOrAdd<Button>(), [this, id] { Enter(id); });
        OnTap(row.Search("SimulateButton")->GetOrAdd<Button>(), [this, id] { Simulate(id); });
        row.GetOrAdd<Animator>().SetBool("Selected", selected == id);
        parts->DungeonList->Add(row);
    }
}

void EventClient::Enter(const DungeonId& id) {
    auto* dungeon = metagame.DungeonEngine->GetDungeon(id);
    // HasEntriesOrAsks stands last because it opens a dialog when no runs are left; a dungeon that
    // cannot be entered anyway must not lead to that question.
    if (dungeon->State == DungeonState::Locked || dungeon->InAccessible || dungeon->Data->IsGuildBossDungeon || !HasEntriesOrAsks(id, false)) return;
    ChooseParty(id);
}

void EventClient::ChooseParty(const DungeonId& id) {
    meta.Reinforcements->GoToReinforcements(id, ScreenType::Events);
}

void EventClient::Simulate(const DungeonId& id) {
    auto* dungeon = metagame.DungeonEngine->GetDungeon(id);
    if (dungeon->State == DungeonState::Locked || dungeon->InAccessible || !HasEntriesOrAsks(id, true)) return;
    metagame.SimulationEngine->TrySimulateDungeon(id, hub.ActionBlocker->Until(), ScreenType::Events);
}

bool EventClient::CheckTimerChestFreeSlots(const DungeonId& id) {
    return meta.DungeonEntry->CheckTimerChestFreeSlots(NotificationDataId("ChestSlotsFull"), [this, id] { ChooseParty(id); });
}
// Two checks in a row: if the player goes on despite the heroes, the chest slots are checked next,
// and that check carries its own way on to ChooseParty. The callback goes on directly only when
// the chest check returns true.
bool EventClient::CheckHeroCollectionFreeSlots(const DungeonId& id) {
    return meta.DungeonEntry->CheckHeroCollectionFreeSlots([this, id] {
        if (CheckTimerChestFreeSlots(id)) ChooseParty(id);
    });
}

// Walks up from level 1 and skips levels without a progression row. With energy limits of 20, 22
// and 24 for the first three levels, a dungeon that costs 23 gives 3.
int32_t EventClient::GetDungeonUnlockRank(const Engine::Dungeon& dungeon) const {
    for (int32_t level = 1; level <= metagame.GetPlayerMaxLevel(); level++)
        if (auto* row = conf.playerLevelProgression.Find(level); row && row->MaxEnergy >= dungeon.Data->EnergyCost) return level;
    return -1;
}

// True lets the caller go on. Otherwise the player gets a dialog, with an offer to buy a run if
// the rules name a price, and the caller must stop. The purchase is given the dungeon rather than
// an event id, along with whether a simulation was wanted.
bool EventClient::HasEntriesOrAsks(const DungeonId& dungeon, bool simulation) {
    auto& rules = *metagame.EventEngine;
    if (rules.HasEnoughEventEntries(dungeon)) return true;
    Ref<Notification> dialog;
    if (auto price = rules.CanBuyExtraEntry(dungeon)) {
        auto buy = [this, dungeon, simulation] { GameExts::ShopBuyEventEntry(game, {}, dungeon, simulation); };
        dialog = hub.NotificationHandler->Send(NotificationDataId("Dungeon.NoEventEntriesLeft.Buy"), {.Variables = {*price}, .Calls = {buy}});
    } else dialog = hub.NotificationHandler->Send(NotificationDataId("Dungeon.NoEventEntriesLeft"));
    // Send may yield no dialog, hence the test before it is changed.
    if (dialog) dialog->HideOnBackgroundClick = true;
    return false;
}

}
