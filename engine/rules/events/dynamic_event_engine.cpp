/*
 * Keeps the live events and the player's points in them, and answers questions about times, quests
 * and balances. A server action is dispatched to the Handle overload for its type; init and update
 * swap both lists in Replace and then post an event. Whether a quest is completed is not stored
 * but worked out on each call from the points earned and the quests claimed. Purchases and daily
 * rewards work on the same two lists.
 */
#include "engine/rules/events/dynamic_event_engine.h"

#include "core/dispatch.h"
#include "engine/config/config.h"
#include "engine/config/event_data.h"
#include "engine/config/pushed.h"
#include "engine/config/tutorial_data.h"
#include "engine/foundation/clock.h"
#include "engine/foundation/language.h"
#include "engine/messages/actions.h"
#include "engine/messages/game_events.h"
#include "engine/player/player.h"
#include "engine/player/records.h"

#include <algorithm>
#include <limits>

namespace Qor::Engine {

using EventPoints = Pb::Game::DynamicEventPoints;
using QuestPoints = Pb::Game::QuestPoints;

// --- what the server tells ---

Routine DynamicEventEngine::HandleDynamicEvent(const DynamicEventAction& action) {
    // The return type names the call to Handle, so the lambda can't be called with an action type
    // that has no Handle overload. A new action needs only its overload, provided that AllActions
    // lists it.
    Dispatch(AllActions(), action, [&](const auto& own) -> decltype(Handle(own)) { Handle(own); });
    co_return;
}

void DynamicEventEngine::Handle(const DynamicEventInitAction& action) {
    Replace(action.Events, action.PlayerEventPoints);
    // Posted after Replace, so that whoever reacts to it reads the new events and points.
    Post(std::make_shared<DynamicEventsInitEvent>());
}

void DynamicEventEngine::Handle(const DynamicEventUpdateAction& action) {
    Replace(action.Events, action.PlayerEventPoints);
    Post(std::make_shared<DynamicEventsUpdateEvent>());
}

void DynamicEventEngine::Replace(const std::vector<std::shared_ptr<Pb::Game::DynamicEvent>>& newEvents,
                                 const std::vector<std::shared_ptr<EventPoints>>& points) {
    events.clear();
    // Texts are built for the language active now.
    for (auto& event : BuildPushed<DynamicEventData>(newEvents, GetActiveLocale(callbacks.Language()))) events.push_back(event);
    playerEventPoints = points;
    // Has to come last, since it compares the new events with the new points.
    RequestNewDailyRewards();
}

// --- events ---

std::vector<std::shared_ptr<const DynamicEventData>> DynamicEventEngine::GetActiveEvents(bool preview) const {
    std::vector<std::shared_ptr<const DynamicEventData>> active;
    std::ranges::copy_if(events, std::back_inserter(active), [&](auto& event) { return event->IsActive(clock.Time(), preview); });
    return active;
}

std::shared_ptr<const DynamicEventData> DynamicEventEngine::TryGetEvent(const std::string& event) const {
    return FindById(events, event);
}

int32_t DynamicEventEngine::SecondsUntilEventStart(const std::string& id) const {
    auto event = TryGetEvent(id);
    // An unknown event, or one without a start time, seems infinitely far away. The counterpart
    // below gives 0 in the same cases, as if the event were over.
    return event && event->StartTimeMs != 0 ? SecondsBetween(clock.Time(), event->StartTimeMs) : std::numeric_limits<int32_t>::max();
}

int32_t DynamicEventEngine::SecondsUntilEventEnd(const std::string& id) const {
    auto event = TryGetEvent(id);
    return event && event->EndTimeMs != 0 ? SecondsBetween(clock.Time(), event->EndTimeMs) : 0;
}

int32_t DynamicEventEngine::DynamicEventsUnlockRank() const { return conf.tutorialGlobals->DynamicEventsUnlockRank; }
bool DynamicEventEngine::DynamicEventsUnlocked() const { return player.Level() >= DynamicEventsUnlockRank(); }
bool DynamicEventEngine::LiveopsIsEventOffer(const std::string& liveopsEvent) const { return TryGetEvent(liveopsEvent) != nullptr; }

// --- quests ---

static const DynamicEventQuestData* FindQuest(const DynamicEventData& event, const std::string& quest) {
    // The pointer leads into the event's own list, so callers must hold the event for as long as
    // they use it.
    auto found = std::ranges::find(event.Quests, quest, &DynamicEventQuestData::Id);
    return found == event.Quests.end() ? nullptr : &*found;
}

static int64_t AmountOf(const std::vector<std::shared_ptr<QuestPoints>>& list, const std::string& points) {
    return ValueOf(FindRecord(list, &QuestPoints::PointsId, points), &QuestPoints::Amount);
}

bool DynamicEventEngine::IsQuestCompleted(const std::string& event, const std::string& quest) const {
    // The name "bonus" is taken here, before the list of quests is looked at. Counting for the
    // bonus calls IsListedQuestCompleted directly, so a listed quest of that name can't lead back
    // here in an endless loop.
    return quest == "bonus" ? IsBonusQuestCompleted(event) : IsListedQuestCompleted(event, quest);
}

bool DynamicEventEngine::IsListedQuestCompleted(const std::string& eventId, const std::string& questId) const {
    auto event = TryGetEvent(eventId);
    auto own = FindPoints(eventId);
    if (!event || !own) return false;
    // A claimed quest stays completed whatever the points say, even if the event no longer lists
    // it.
    if (std::ranges::find(own->ClaimedQuests, questId) != own->ClaimedQuests.end()) return true;
    auto* quest = FindQuest(*event, questId);
    // Compares the points earned, not those left, so spending in the shop never undoes a quest.
    // The record itself must exist: a quest that costs 0 is not completed before the player has a
    // record of its points.
    return quest && FindRecord(own->Points, &QuestPoints::PointsId, quest->PointsId) &&
           AmountOf(own->Points, quest->PointsId) >= quest->CompletionCost;
}

int32_t DynamicEventEngine::GetQuestProgress(const std::string& eventId, const std::string& questId) const {
    if (questId == "bonus") return GetBonusQuestProgress(eventId);
    auto event = TryGetEvent(eventId);
    auto own = FindPoints(eventId);
    auto* quest = event ? FindQuest(*event, questId) : nullptr;
    if (!quest || !own) return 0;
    bool claimed = std::ranges::find(own->ClaimedQuests, questId) != own->ClaimedQuests.end();
    // Claimed quests show their full cost, others the points earned, which are not capped: at a
    // cost of 100 and 140 points it is 140 before the claim and 100 after.
    return claimed ? quest->CompletionCost : int32_t(AmountOf(own->Points, quest->PointsId));
}

bool DynamicEventEngine::IsBonusQuestCompleted(const std::string& eventId) const {
    auto event = TryGetEvent(eventId);
    // An event with three quests needs all three; one without quests counts as completed, since 0
    // equals 0.
    return event && size_t(GetBonusQuestProgress(eventId)) == event->Quests.size();
}

int32_t DynamicEventEngine::GetBonusQuestProgress(const std::string& eventId) const {
    auto event = TryGetEvent(eventId);
    if (!event) return 0;
    return int32_t(std::ranges::count_if(event->Quests, [&](auto& quest) { return IsListedQuestCompleted(eventId, quest.Id); }));
}

// --- points ---

std::shared_ptr<EventPoints> DynamicEventEngine::FindPoints(const std::string& event) const {
    return FindRecord(playerEventPoints, &EventPoints::EventId, event);
}

EventPoints& DynamicEventEngine::PointsOf(const std::string& event) {
    if (auto known = FindPoints(event)) return *known;
    // The list owns the new record, so the reference holds only until Replace swaps the list.
    auto& added = AddRecord(playerEventPoints, &EventPoints::EventId, event);
    added.LastUpdated = clock.Time();
    return added;
}

int32_t DynamicEventEngine::GetAvailableEventPoints(const std::string& event, const std::string& points) const {
    auto own = FindPoints(event);
    if (!own || !FindRecord(own->Points, &QuestPoints::PointsId, points)) return 0;
    // Earned and spent points are kept apart, and the balance is their difference: 500 earned and
    // 200 used leave 300.
    return int32_t(AmountOf(own->Points, points)) - int32_t(AmountOf(own->UsedPoints, points));
}

// Comes with a voucher or a purchase, whose request tells the server.
void DynamicEventEngine::GiveEventPoints(const std::string& event, const std::string& points, int64_t amount) {
    // Raises the earned points, and with them the progress of quests that count the same points.
    FindOrAddRecord(PointsOf(event).Points, &QuestPoints::PointsId, points).Amount += amount;
}

}
