#include "sandbox/neighbours.h"

#include "core/format.h"

#include <algorithm>

// Live events: what the player earns and buys there comes as letters.
namespace Qor::Sandbox {

using namespace Pb::Messages;
using namespace Pb::Game;

// Live events come back a day after they are over. Their own times count from the first day of the small game.
static void BringBack(Pb::Game::DynamicEvent& event) {
    constexpr int64_t firstDay = 1'767'268'800'000;                         // 2026-01-01 12:00
    int64_t length = event.End - (event.PreviewStart != 0 ? event.PreviewStart : event.Start), later = firstDay;
    while (event.End + later <= Now()) later += length + Day;
    for (auto* time : {&event.PreviewStart, &event.Start, &event.End}) *time += *time == 0 ? 0 : later;
}

// With what the player has bought there, unless the event has begun anew since.
S2C_DynamicEventInit Neighbours::LiveEvents() const {
    auto news = Find<S2C_DynamicEventInit>();
    for (auto& event : news.Events) {
        BringBack(*event);
        for (auto& own : news.PlayerEventPoints)
            for (auto& kept : live.PlayerEventPoints)
                if (own->EventId == event->Id && kept->EventId == event->Id && kept->LastUpdated >= event->Start) own = kept;
    }
    return news;
}

template<class Record>
static Record& FindOrAdd(std::vector<std::shared_ptr<Record>>& list, Pb::Text Record::*id, const Pb::Text& value) {
    for (auto& known : list)
        if ((*known).*id == value) return *known;
    auto& added = *list.emplace_back(std::make_shared<Record>());
    added.*id = value;
    return added;
}

static void NotePurchase(DynamicEventPoints& own, const DynamicEventShopItem& item) {
    FindOrAdd(own.UsedPoints, &QuestPoints::PointsId, item.PointsId).Amount += item.Cost;
    FindOrAdd(own.BoughtItems, &DynamicEventShopItemBought::Id, item.Id).Count++;
    own.LastUpdated = Now();
}

// What was bought at an event comes as a letter.
Answers Neighbours::Take(const C2S_DynamicEventBuyItem& request, const PlayerState&) {
    for (auto& event : live.Events)
        for (auto& item : event->Data->ShopItems) {
            if (event->Id != request.EventId || item->Id != request.ItemId || !item->Reward) continue;
            WriteLetter(*item->Reward, Format("{0} {1} {2}", event->Id.Get(), item->Id.Get(), Now()), item->Localizations.at(0)->Name);
            for (auto& own : live.PlayerEventPoints)
                if (own->EventId == event->Id) NotePurchase(*own, *item);
        }
    return Say(vouchers);
}

void Neighbours::WriteLetter(const Voucher& reward, std::string id, const Pb::Text& message) {
    auto letter = std::make_shared<Voucher>(reward);
    letter->Id = std::move(id);
    letter->Message = message;
    letter->Created = At(Now());
    vouchers.Vouchers.push_back(std::move(letter));
}

S2C_DynamicEventUpdate Neighbours::EventNews() const { return {.Events = live.Events, .PlayerEventPoints = live.PlayerEventPoints}; }

// --- points out of chests ---

std::vector<std::shared_ptr<DynamicEventPointsReward>> Neighbours::FindPoints() {
    std::vector<std::shared_ptr<DynamicEventPointsReward>> found;
    for (auto& event : live.Events) {
        if (Now() < event->Start || Now() >= event->End || event->Data->ChestPointRewards.empty()) continue;
        found.push_back(std::make_shared<DynamicEventPointsReward>(
            DynamicEventPointsReward{.EventId = event->Id, .Points = event->Data->ChestPointRewards}));
        auto& own = FindOrAdd(live.PlayerEventPoints, &DynamicEventPoints::EventId, event->Id);
        for (auto& points : event->Data->ChestPointRewards) FindOrAdd(own.Points, &QuestPoints::PointsId, points->PointsId).Amount += points->Amount;
        own.LastUpdated = Now();
        RewardQuests(*event, own);
    }
    return found;
}

void Neighbours::RewardQuests(const DynamicEvent& event, DynamicEventPoints& own) {
    auto& quests = event.Data->Quests;
    auto pay = [&](const std::string& quest, const Voucher& reward, const Pb::Text& message) {
        if (std::ranges::count(own.ClaimedQuests, quest)) return;
        own.ClaimedQuests.push_back(quest);
        WriteLetter(reward, Format("{0} {1} {2}", event.Id.Get(), quest, event.Start), message);
    };
    for (auto& quest : quests)
        if (FindOrAdd(own.Points, &QuestPoints::PointsId, quest->PointsId).Amount >= quest->CompletionCost)
            pay(quest->QuestId.Get(), *quest->Reward, quest->Localizations.at(0)->Description);
    bool isAll = std::ranges::all_of(quests, [&](auto& quest) { return std::ranges::count(own.ClaimedQuests, quest->QuestId.Get()) > 0; });
    if (isAll && event.Data->BonusQuest) pay("bonus", *event.Data->BonusQuest, event.Data->Localizations.at(0)->BonusQuestDescription);
}

template<class Response>
Answers Neighbours::AnswerWithPoints(Response response) {
    response.DynamicEventPoints = FindPoints();
    return response.DynamicEventPoints.empty() ? Say(response) : Say(response, EventNews(), vouchers);
}
Answers Neighbours::Take(const C2S_TimerChestOpen& request, const PlayerState&) {
    return AnswerWithPoints(S2C_TimerChestOpenResponse{.ChestId = request.ChestId});
}
Answers Neighbours::Take(const C2S_FreeChestClaim&, const PlayerState&) {
    auto answers = AnswerWithPoints(S2C_FreeChestClaimResponse());
    std::ranges::move(CountTask(Pb::Config::DailyQuestData::DailyTaskType::OpenFreeChest), std::back_inserter(answers));
    return answers;
}
Answers Neighbours::Take(const C2S_GrandChestClaim&, const PlayerState&) { return AnswerWithPoints(S2C_GrandChestClaimResponse()); }

// --- a gift a day ---

Answers Neighbours::Take(const C2S_DynamicEventCreateDailyReward& request, const PlayerState&) {
    for (auto& event : live.Events) {
        if (event->Id != request.EventId || !event->Data->DailyReward) continue;
        WriteLetter(*event->Data->DailyReward->Reward, Format("{0} {1}", event->Id.Get(), Now()), event->Data->Localizations.at(0)->Title);
        FindOrAdd(live.PlayerEventPoints, &DynamicEventPoints::EventId, event->Id).DailyRewardLastCreated = Now();
    }
    return Say(EventNews(), vouchers);
}

}
