/*
 * Keeps the live events coming round and pays out what the player gets there. LiveEvents moves the
 * told events to their present round, and PointsAt gives the player's record for that round.
 * Points go through GivePoints, which adds them and lets RewardQuests pay the quests they
 * complete, while purchases and daily gifts go straight to WriteLetter. The rewards end up as
 * letters in Vouchers.
 */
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
    // A round goes from the preview, or from the start without one, to the end. With a start on
    // day 1, an end on day 3 and no preview, the period is 3 days: on day 5 the event runs from
    // day 4 to day 6.
    int64_t length = event.End - (event.PreviewStart != 0 ? event.PreviewStart : event.Start), later = firstDay;
    while (event.End + later <= Now()) later += length + Day;
    // A time of 0 stays 0, so an event without a preview doesn't gain one. Since firstDay is added
    // here, the same event may pass through only once.
    for (auto* time : {&event.PreviewStart, &event.Start, &event.End}) *time += *time == 0 ? 0 : later;
}

// For whoever has learned to play.
std::vector<std::shared_ptr<DynamicEvent>> Neighbours::LiveEvents(const PlayerState& player) const {
    if (!HasLearned(player)) return {};
    auto events = Find<S2C_DynamicEventInit>().Events;
    for (auto& event : events) BringBack(*event);
    return events;
}

// Anew when the event has begun again since.
DynamicEventPoints& Neighbours::PointsAt(const DynamicEvent& event) {
    auto& own = *FindOrAdd(EventPoints, &DynamicEventPoints::EventId, event.Id);
    // In the preview the record is dated at the start itself. Dated now, it would count as older
    // than the start and be emptied at the next call.
    int64_t latest = std::max(event.Start, Now());                          // a wrong clock may have shown a later day
    // A date in the future is pulled back, otherwise the rounds up to that day would take over the
    // old record.
    own.LastUpdated = std::min(own.LastUpdated, latest);
    if (own.LastUpdated < event.Start) own = {.EventId = event.Id, .LastUpdated = latest};
    return own;
}

template<class News>
News Neighbours::TellEvents(const PlayerState& player) {
    News news{.Events = LiveEvents(player)};
    for (auto& event : news.Events) news.PlayerEventPoints.push_back(std::make_shared<DynamicEventPoints>(PointsAt(*event)));
    return news;
}
// The template is defined in this source file, so others can link to this form only because it is
// instantiated here.
template S2C_DynamicEventInit Neighbours::TellEvents(const PlayerState& player);

// What is spent is counted apart and Points stay as they are, so buying something doesn't set back
// a quest.
static void NotePurchase(DynamicEventPoints& own, const DynamicEventShopItem& item) {
    FindOrAdd(own.UsedPoints, &QuestPoints::PointsId, item.PointsId)->Amount += item.Cost;
    FindOrAdd(own.BoughtItems, &DynamicEventShopItemBought::Id, item.Id)->Count++;
}

static auto TitlesOf(const auto& localizations, auto title) {
    std::vector<std::shared_ptr<VoucherL10N>> titles;
    for (auto& own : localizations)
        titles.push_back(std::make_shared<VoucherL10N>(VoucherL10N{.Language = own->Lang, .Title = (*own).*title}));
    return titles;
}

// What was bought at an event comes as a letter.
Answers Neighbours::Take(const C2S_DynamicEventBuyItem& request, const PlayerState& player) {
    for (auto& event : LiveEvents(player))
        for (auto& item : event->Data->ShopItems) {
            if (event->Id != request.EventId || item->Id != request.ItemId || !item->Reward) continue;
            auto titles = TitlesOf(item->Localizations, &DynamicEventShopLocalization::Name);
            // The time in the id tells the letters apart when the same item is bought again.
            WriteLetter(*event, *item->Reward, Format("{0} {1} {2}", event->Id.Get(), item->Id.Get(), Now()), std::move(titles));
            NotePurchase(PointsAt(*event), *item);
        }
    return Say(S2C_Vouchers{.Vouchers = Vouchers});
}

// titles needs at least one language, otherwise at(0) throws, and it is read there before it is
// moved away. The reward is copied, so the event's own data stays unchanged. A daily gift already
// bears the event's title and gets no second line.
void Neighbours::WriteLetter(const DynamicEvent& from, const Voucher& reward, std::string id, Titles titles) {
    for (auto& words : titles)                                              // where it comes from, unless its title says so
        for (auto& event : from.Data->Localizations)
            if (event->Lang == words->Language && event->Title != words->Title) words->Message = event->Title;
    auto letter = std::make_shared<Voucher>(reward);
    letter->Id = std::move(id);
    letter->Message = titles.at(0)->Title;
    letter->LocalizedMessage = std::move(titles);
    letter->Created = At(Now());
    Vouchers.push_back(std::move(letter));
}

// --- points out of chests, letters and purchases ---

void Neighbours::GivePoints(const DynamicEvent& event, const std::vector<std::shared_ptr<QuestPoints>>& points) {
    auto& own = PointsAt(event);
    for (auto& found : points) FindOrAdd(own.Points, &QuestPoints::PointsId, found->PointsId)->Amount += found->Amount;
    RewardQuests(event, own);
}

Answers Neighbours::GivePoints(const PointsRewards& rewards, const PlayerState& player) {
    if (rewards.empty()) return {};
    for (auto& event : LiveEvents(player))
        for (auto& reward : rewards)
            if (reward->EventId == event->Id) GivePoints(*event, reward->Points);
    return Say(TellEvents<S2C_DynamicEventUpdate>(player), S2C_Vouchers{.Vouchers = Vouchers});
}

void Neighbours::RewardQuests(const DynamicEvent& event, DynamicEventPoints& own) {
    auto& quests = event.Data->Quests;
    // ClaimedQuests lets a quest pay once in a round. The event's start in the letter's id is the
    // same throughout the round and another in the next.
    auto pay = [&](const std::string& quest, const Voucher& reward, auto titles) {
        if (std::ranges::count(own.ClaimedQuests, quest)) return;
        own.ClaimedQuests.push_back(quest);
        WriteLetter(event, reward, Format("{0} {1} {2}", event.Id.Get(), quest, event.Start), std::move(titles));
    };
    for (auto& quest : quests)
        if (FindOrAdd(own.Points, &QuestPoints::PointsId, quest->PointsId)->Amount >= quest->CompletionCost)
            pay(quest->QuestId.Get(), *quest->Reward, TitlesOf(quest->Localizations, &DynamicEventQuestLocalization::Description));
    // Comes after the loop, so that quests paid just now count. For an event without quests all_of
    // is true, and the bonus is due with the first points. It is marked as claimed like a quest,
    // so no quest may have the id "bonus".
    bool isAll = std::ranges::all_of(quests, [&](auto& quest) { return std::ranges::count(own.ClaimedQuests, quest->QuestId.Get()) > 0; });
    if (isAll && event.Data->BonusQuest)
        pay("bonus", *event.Data->BonusQuest, TitlesOf(event.Data->Localizations, &DynamicEventLocalization::BonusQuestDescription));
}

// Chests give points while an event runs, not in its preview. The response isn't moved into Say,
// because GivePoints reads its list too.
template<class Response>
Answers Neighbours::AnswerWithPoints(Response response, const PlayerState& player) {
    for (auto& event : LiveEvents(player))
        if (auto& hidden = event->Data->ChestPointRewards; event->Start <= Now() && Now() < event->End && !hidden.empty())
            response.DynamicEventPoints.push_back(
                std::make_shared<DynamicEventPointsReward>(DynamicEventPointsReward{.EventId = event->Id, .Points = hidden}));
    return First(Say(response), GivePoints(response.DynamicEventPoints, player));
}
Answers Neighbours::Take(const C2S_TimerChestOpen& request, const PlayerState& player) {
    return AnswerWithPoints(S2C_TimerChestOpenResponse{.ChestId = request.ChestId}, player);
}
Answers Neighbours::Take(const C2S_FreeChestClaim&, const PlayerState& player) {
    return First(AnswerWithPoints(S2C_FreeChestClaimResponse(), player), CountTask(Pb::Config::DailyQuestData::DailyTaskType::OpenFreeChest));
}
Answers Neighbours::Take(const C2S_GrandChestClaim&, const PlayerState& player) {
    return AnswerWithPoints(S2C_GrandChestClaimResponse(), player);
}

// --- a gift a day ---

Answers Neighbours::Take(const C2S_DynamicEventCreateDailyReward& request, const PlayerState& player) {
    for (auto& event : LiveEvents(player)) {
        if (event->Id != request.EventId || !event->Data->DailyReward) continue;
        auto titles = TitlesOf(event->Data->Localizations, &DynamicEventLocalization::Title);
        WriteLetter(*event, *event->Data->DailyReward->Reward, Format("{0} {1}", event->Id.Get(), Now()), std::move(titles));
        // Noted before TellEvents below, so that the update carries the new time.
        PointsAt(*event).DailyRewardLastCreated = Now();
    }
    return Say(TellEvents<S2C_DynamicEventUpdate>(player), S2C_Vouchers{.Vouchers = Vouchers});
}

}
