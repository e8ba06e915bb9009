#include "sandbox/neighbours.h"

#include "core/format.h"
#include "sandbox/requests.h"

#include <algorithm>
#include <chrono>
#include <ctime>
#include <iterator>
#include <stdexcept>
#include <utility>

namespace Qor::Sandbox {

using namespace Pb::Game;
using namespace Pb::Messages;
using Pb::Kept::Order;

static int64_t RealTime() {
    using namespace std::chrono;
    return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}
std::function<int64_t()> Now = RealTime;
std::shared_ptr<Timestamp> At(int64_t time) { return std::make_shared<Timestamp>(Timestamp{.MillisecondsSinceEpoch = time}); }
std::string AsDate(int64_t time) {
    char text[20];
    time_t seconds = time / 1000;
    strftime(text, sizeof text, "%F %T", gmtime(&seconds));
    return text;
}

Answers First(Answers first, Answers then) {
    std::ranges::move(then, std::back_inserter(first));
    return first;
}

std::string_view Neighbours::Record(uint32_t messageId) const {
    auto found = messages->find(MessageName(messageId));
    return found == messages->end() ? std::string_view() : found->second;
}

void Neighbours::FromNow(int64_t& time) { time += time < 0 ? Now() : 0; }
void Neighbours::FromNow(const std::shared_ptr<Timestamp>& time) {
    if (time) FromNow(time->MillisecondsSinceEpoch);
}

Neighbours::Neighbours(Messages messages, const Pb::Config::GameConfig& config, std::string_view player)
    : messages(std::make_shared<const Messages>(std::move(messages))), config(std::make_shared<const Pb::Config::GameConfig>(config)),
      people(Find<S2C_PvPLeaderboardResponse>().Entries) {
    Quests = Find<S2C_DailyQuestsInit>().DailyQuestStates;
    QuestsRefreshed = Now();
    Vouchers = Find<S2C_Vouchers>().Vouchers;
    for (auto& letter : Vouchers) letter->Created = At(Now() - 60 * Minute);
    MazeRewards = Find<S2C_MazeGuildRewardsInit>().Rewards;
    for (auto& reward : MazeRewards) FromNow(reward->CreatedAt);
    for (auto& person : people)
        if (person->GuildId.Get().empty()) Friends.push_back(person->PlayerId);
    auto take = [&](auto& list) {                                           // somebody who is no friend yet
        if (Friends.size() < 3) return;
        list.push_back(Friends.back());
        Friends.pop_back();
    };
    take(Invited);
    take(Invitations);
    if (Friends.size() > 1) With(Friends.back()).CooldownUntil = Now() + 30 * Minute;       // has helped somebody else
    if (auto* own = Find(player)) {
        SetGuild(FindGuild(own->GuildId.Get()));
        EventPoints = Find<S2C_DynamicEventInit>().PlayerEventPoints;
        for (auto& points : EventPoints) points->LastUpdated = Now();
        self = player;                                                      // from now on he is where he goes
    }
    BeginSeason();
}

void Neighbours::Recall(const Memory& memory) { static_cast<Memory&>(*this) = Pb::Read<Memory>(Pb::Write(memory)); }

Neighbours Neighbours::Copy() const {
    Neighbours others = *this;
    others.Recall(*this);
    return others;
}

const PvPPlayerInfo* Neighbours::Find(std::string_view id) const {
    auto found = std::ranges::find_if(people, [&](auto& person) { return person->PlayerId == id; });
    return found == people.end() ? nullptr : found->get();
}

PvPPlayerInfo Neighbours::Self(const PlayerState& player) const {
    return {.PlayerId = player.Id,
            .Name = player.Name,
            .Rank = player.Rank,
            .Trophies = Season() ? Season()->Trophies : 0,
            .FortLevel = player.PvpFortLevel};
}

PvPPlayerInfo Neighbours::Today(Person person) const {
    if (IsInGuild(person.PlayerId.Get())) person.GuildId = Guild->Id, person.GuildName = Guild->Name, person.GuildIcons = Guild->Icons;
    else if (Guild && Guild->Id == person.GuildId) person.GuildId = person.GuildName = "", person.GuildIcons.clear();
    return person;
}

// The game looks for news to all players when it has started, and then only once a minute.
Answers Neighbours::Greet(const PlayerState& player) {
    IsPlaying = false;
    BeginDay();
    return HasLearned(player) ? Say(QuestsOfToday(), NewsToAll()) : Say(QuestsOfToday());
}

static void Limit(int64_t& time, int64_t ahead = 0) { time = std::min(time, Now() + ahead); }

static void LimitTimes(void* record, const Pb::RecordInfo& info) {
    if (&info == &Timestamp::RecordTable()) return Limit(static_cast<Timestamp*>(record)->MillisecondsSinceEpoch);
    for (auto& field : info.Fields) {
        auto* value = ValueIn(record, field);
        for (size_t i = 0; field.Record && i < field.Record->Size(value); i++)
            LimitTimes(const_cast<void*>(field.Record->At(value, i)), field.Record->Info());
    }
}

// What a wrong clock has put ahead has just happened. Only new goods in the maze's shop are still to come.
void Neighbours::ForgetFuture(PlayerState& player) {
    auto shop = std::exchange(player.MazeShopState, nullptr);
    LimitTimes(&player, PlayerState::RecordTable());
    if (shop && shop->NextFreeRefreshAt)
        Limit(shop->NextFreeRefreshAt->MillisecondsSinceEpoch, config->Globals->MazeShopFreeRefreshInterval * Second);
    player.MazeShopState = std::move(shop);
    std::chrono::year_month_day today(std::chrono::sys_days(std::chrono::days(Now() / Day)));
    if (auto& gifts = player.DailyReward) gifts->LastClaimedOnDay = std::min(gifts->LastClaimedOnDay, int32_t(unsigned(today.day())));

    for (auto& friendship : Friendships) {
        Limit(friendship->HonorCollected);
        Limit(friendship->CooldownUntil, config->Globals->FriendCooldownMinutes * Minute);
    }
    for (auto& entry : Feed) Limit(entry->Timestamp);
    auto limitAll = [](auto& records) {
        for (auto& record : records) LimitTimes(record.get(), record->RecordTable());
    };
    limitAll(FuseRequests), limitAll(ReviveRequests);
    limitAll(Vouchers), limitAll(Attacks), limitAll(Defences);              // else they count as new until then
    for (auto& points : EventPoints) Limit(points->DailyRewardLastCreated);
    for (auto* time : {&LetterSent, &BoostClaimed, &QuestsRefreshed, &MazeDoorsSince}) Limit(*time);
    Limit(NextRaid, 30 * Minute);
    if (auto* season = Season(); season && season->NextOpponentRefreshReset)
        Limit(season->NextOpponentRefreshReset->MillisecondsSinceEpoch, Day);
}

// What lasts until Monday begins again then, as whoever plays should see an end. What is from Monday is never old.
template<class Record>
static std::vector<std::shared_ptr<Record>> UntilMonday(std::vector<std::shared_ptr<Record>> list) {
    using namespace std::chrono;
    sys_days tomorrow(days(Now() / Day + 1));
    int64_t next = (tomorrow + (Monday - weekday(tomorrow))).time_since_epoch().count() * Day;
    for (auto& record : list) {
        if (record->StartTime == "Monday") record->StartTime = AsDate(next - 7 * Day);
        if (record->EndTime == "Monday") record->EndTime = AsDate(next);
    }
    return list;
}

Answers Neighbours::Take(const C2S_GameStarted&, const PlayerState& player) {
    if (people.empty()) return {};
    IsPlaying = true;
    ChangeSeason();
    auto answers = TellPeople();
    auto add = [&](Answers more) { std::ranges::move(more, std::back_inserter(answers)); };
    if (player.TutorialStage.Get() == "Intro") {
        Quests.clear();                                                     // nothing is done yet
        for (auto& id : Friends) With(id).HonorCollected = Now();           // nor has he helped anybody
        add(Say(QuestsOfToday()));
    }
    add(Say(TellFriends(), S2C_GuildSuggestions{.SuggestedGuilds = AllGuilds()}, Arena(player), S2C_ConfigEvents()));
    if (Guild) add(GuildBoard(player));
    if (!BossRewards.empty()) add(Take(C2S_GuildBossGetUnclaimedRewards(), player));
    add(TellNews(player));
    return answers;
}

Answers Neighbours::Take(const C2S_ChangeTutorialStage&, const PlayerState& player) { return TellNews(player); }

S2C_GlobalInbox Neighbours::NewsToAll() const { return {.Inbox = UntilMonday(Find<S2C_GlobalInbox>().Inbox)}; }

// For whoever has learned to play, from that moment on.
Answers Neighbours::TellNews(const PlayerState& player) {
    if (!HasLearned(player)) return {};
    auto news = UntilMonday(Find<S2C_LiveopsEvents>().Events);
    for (auto& event : LiveEvents(player))                                  // its offers end with it
        for (auto& offers : news)
            if (offers->Id == event->Id) offers->StartTime = AsDate(event->Start), offers->EndTime = AsDate(event->End);
    return Say(Find<S2C_TargetGroups>(), Find<S2C_ProductList>(),
               S2C_ShopElements{.Elements = UntilMonday(Find<S2C_ShopElements>().Elements)},
               S2C_HeroCardOffers{.HeroCardOffers = UntilMonday(Find<S2C_HeroCardOffers>().HeroCardOffers)},
               S2C_HighlightedRareSummons{.Summons = UntilMonday(Find<S2C_HighlightedRareSummons>().Summons)},
               S2C_LiveopsEvents{.Events = news}, TellEvents<S2C_DynamicEventInit>(player),
               NewsToAll(), S2C_Vouchers{.Vouchers = Vouchers});
}

// --- quests and vouchers ---

using Task = Pb::Config::DailyQuestData::DailyTaskType;

void Neighbours::BeginDay() {
    if (Now() / Day <= QuestsRefreshed / Day) return;
    Quests.clear();
    BoostIndex = 0;
    QuestsRefreshed = Now();
    std::ranges::move(std::exchange(Invited, {}), std::back_inserter(Friends));     // who was asked has said yes by now
}

S2C_DailyQuestsInit Neighbours::QuestsOfToday() const {
    return {.DailyQuestStates = Quests,
            .DailyQuestsLastRefreshed = At(QuestsRefreshed),
            .DailyBoostIndex = BoostIndex,
            .DailyBoostLastClaimed = At(BoostClaimed)};
}

// The client asks once too often: at its start it doesn't know the quests yet. Who plays on into a new day hears of its offers, too.
Answers Neighbours::Take(const C2S_DailyQuestsRefresh&, const PlayerState& player) {
    if (Now() / Day <= QuestsRefreshed / Day) return {};
    BeginDay();
    return First(Say(QuestsOfToday()), TellNews(player));
}

Answers Neighbours::Take(const C2S_DailyQuestCheatReset&, const PlayerState&) {
    Quests.clear();
    return Say(QuestsOfToday());
}
Answers Neighbours::Take(const C2S_DailyQuestCheatStates& request, const PlayerState&) {
    for (auto& state : request.DailyQuestStates) *FindOrAdd(Quests, &DailyQuestState::Id, state->Id) = *state;
    return Say(S2C_DailyQuestStatesUpdated{.DailyQuestStates = request.DailyQuestStates});
}

Answers Neighbours::Take(const C2S_DailyQuestClaim& request, const PlayerState&) {
    for (auto& quest : Quests)
        if (quest->Id == request.DailyQuestId.Get()) quest->Stage = DailyQuestState::QuestStage::Claimed;
    return CountTask(Task::CompleteAll);
}

Answers Neighbours::Take(const C2S_DailyBoostClaim&, const PlayerState&) {
    BoostIndex++;
    BoostClaimed = Now();
    return {};
}

Answers Neighbours::Take(const C2S_DungeonEnterPayment&, const PlayerState&) { return CountTask(Task::EnterDungeon); }
Answers Neighbours::Take(const C2S_HeroFusion&, const PlayerState&) { return CountTask(Task::LevelUpHero); }
Answers Neighbours::Take(const C2S_SummonHonor&, const PlayerState&) { return CountTask(Task::HonorSummon); }
Answers Neighbours::Take(const C2S_SummonHonorFree&, const PlayerState&) { return CountTask(Task::HonorSummon); }

Answers Neighbours::CountTask(Task task) {
    S2C_DailyQuestStatesUpdated news;
    for (auto& quest : config->DailyQuests) {
        if (quest->TaskType != task) continue;
        auto& known = FindOrAdd(Quests, &DailyQuestState::Id, quest->Id);
        auto& state = *known;
        if (state.Stage != DailyQuestState::QuestStage::InProgress) continue;
        int32_t goal = task == Task::CompleteAll ? int32_t(config->DailyQuests.size()) - 1 : quest->TaskRequirement;
        state.Progression = state.Progression + 1;
        if (state.Progression >= goal) state.Stage = DailyQuestState::QuestStage::Completed;
        news.DailyQuestStates.push_back(known);
    }
    return news.DailyQuestStates.empty() ? Answers() : Say(news);
}

Answers Neighbours::Take(const C2S_VoucherClaim& request, const PlayerState& player) {
    auto letter = std::ranges::find_if(Vouchers, [&](auto& known) { return known->Id == request.VoucherId.Get(); });
    if (letter == Vouchers.end()) return {};
    auto points = (*letter)->DynamicEventPoints;
    Vouchers.erase(letter);
    return GivePoints(points, player);
}
Answers Neighbours::Take(const C2S_VoucherDismiss& request, const PlayerState&) {
    std::erase_if(Vouchers, [&](auto& letter) { return letter->Id == request.VoucherId.Get(); });
    return {};
}

// --- purchases: each is claimed once, however often it is validated ---

Answers Neighbours::Take(const C2S_InAppValidatePurchase& request, const PlayerState&) {
    using enum S2C_InAppValidatePurchaseResult::ResultCode;
    if (!request.Purchase) throw std::runtime_error("A purchase without a receipt");
    auto& order = *FindOrAdd(Orders, &Order::Id, request.Purchase->TransactionId);
    order.ProductId = request.Purchase->ProductId;
    return Say(S2C_InAppValidatePurchaseResult{.TransactionId = order.Id, .Result = order.Claimed ? Claimed : Success});
}

Answers Neighbours::Take(const C2S_InAppPurchaseClaim& request, const PlayerState& player) {
    using enum S2C_InAppPurchaseClaimResult::ResultCode;
    auto& order = *FindOrAdd(Orders, &Order::Id, request.TransactionId);
    if (std::exchange(order.Claimed, true)) return Say(S2C_InAppPurchaseClaimResult{.TransactionId = order.Id, .Result = Failed});
    return First(Say(S2C_InAppPurchaseClaimResult{.TransactionId = order.Id, .Result = Success}),
                 GivePoints(PointsOf(order.ProductId), player));
}

Neighbours::PointsRewards Neighbours::PointsOf(const std::string& product) const {
    auto products = config->Products;
    for (auto& offer : Find<S2C_ProductList>().Products) products.push_back(offer->Config);
    auto bought = std::ranges::find_if(products, [&](auto& known) { return known->Id == product; });
    return bought == products.end() ? PointsRewards() : (*bought)->DynamicEventPoints;
}

// --- friends ---

Pb::Kept::Friendship& Neighbours::With(const std::string& friendId) {
    return *FindOrAdd(Friendships, &Pb::Kept::Friendship::FriendId, friendId);
}

S2C_FriendsRefreshed Neighbours::TellFriends() {
    S2C_FriendsRefreshed list;
    list.FriendReceivedInvites.assign(Invitations.begin(), Invitations.end());
    list.FriendSentRequests.assign(Invited.begin(), Invited.end());
    for (auto& id : Friends) {
        auto& known = With(id);
        list.Friends.push_back(std::make_shared<FriendState>(
            FriendState{.PlayerId = id, .CooldownUntil = known.CooldownUntil, .CollectableHonor = known.HonorCollected / Day < Now() / Day ? 5 : 0}));
    }
    for (auto& person : people)
        if (!person->GuildId.Get().empty() && person->PlayerId != self) list.Reinforcements.push_back(person->PlayerId);
    return list;
}

std::shared_ptr<PublicPlayerInfo> Neighbours::InfoOf(const Person& known) const {
    auto person = Today(known);
    auto& leader = *person.Heroes.at(0);
    return std::make_shared<PublicPlayerInfo>(PublicPlayerInfo{.PlayerId = person.PlayerId,
                                                               .Name = person.Name,
                                                               .LastActive = Now() - 5 * Minute,
                                                               .Rank = person.Rank,
                                                               .LeaderHeroDataId = leader.DataId,
                                                               .LeaderHeroLevel = leader.Level,
                                                               .LeaderHeroAbilityLevel = leader.AbilityLevel,
                                                               .LeaderHeroComboAbilityLevel = leader.ComboAbilityLevel,
                                                               .PvpFortLevel = person.FortLevel,
                                                               .GuildId = person.GuildId,
                                                               .GuildName = person.GuildName,
                                                               .GuildIcons = person.GuildIcons,
                                                               .LeaderHeroAlignmentId = leader.AlignmentId,
                                                               .PvpTrophies = person.Trophies,
                                                               .PvpSeason = Season() ? Season()->SeasonId : Pb::Text(),
                                                               .PvpAlltimeHighestTrophies = person.Trophies});
}

Answers Neighbours::Take(const C2S_GetPlayerInfo& request, const PlayerState&) {
    S2C_GetPlayerInfo answer;
    for (auto& id : request.PlayerIds)
        if (auto* person = Find(id)) answer.Players.push_back(InfoOf(*person));
    return Say(answer);
}

Answers Neighbours::TellPeople() const {
    S2C_GetPlayerInfo everybody;
    for (auto& person : people) everybody.Players.push_back(InfoOf(*person));
    return Say(everybody);
}

Answers Neighbours::Take(const C2S_FriendsRefresh&, const PlayerState&) { return Say(TellFriends()); }

Answers Neighbours::Take(const C2S_FriendsInvite& request, const PlayerState&) {
    if (std::ranges::count(Friends, request.FriendId.Get()))
        return Say(S2C_FriendsInviteResult{.FriendId = request.FriendId, .Result = S2C_FriendsInviteResult::ResultCode::AlreadyFriend});
    Friends.push_back(request.FriendId);
    for (auto* list : {&Invitations, &Invited}) std::erase(*list, request.FriendId.Get());
    With(request.FriendId).HonorCollected = Now();
    return Say(S2C_FriendsInviteResult{.FriendId = request.FriendId, .Result = S2C_FriendsInviteResult::ResultCode::Success},
               TellFriends());
}

Answers Neighbours::Take(const C2S_FriendsAccept& request, const PlayerState&) {
    if (!std::ranges::count(Friends, request.FriendId.Get())) Friends.push_back(request.FriendId);
    std::erase(Invitations, request.FriendId.Get());
    With(request.FriendId).HonorCollected = Now();
    return Say(TellFriends());
}

Answers Neighbours::Take(const C2S_FriendsRemove& request, const PlayerState&) {
    for (auto* list : {&Friends, &Invitations, &Invited}) std::erase(*list, request.FriendId.Get());
    return Say(TellFriends());
}

Answers Neighbours::Take(const C2S_FriendsCollectHonor& request, const PlayerState&) {
    for (auto& id : request.FriendIds) With(id).HonorCollected = Now();
    return {};
}

Answers Neighbours::Take(const C2S_FriendsUse& request, const PlayerState&) {
    With(request.FriendId).CooldownUntil = Now() + config->Globals->FriendCooldownMinutes * Minute;
    return Say(TellFriends());
}

// --- the maze ---

// The others come two doors further each, in its first hours; the player stands where he has come himself.
Answers Neighbours::Take(const C2S_MazeLeaderboard& request, const PlayerState& player) {
    auto board = std::make_shared<MazeLeaderboard>(MazeLeaderboard{.MazeId = request.MazeId});
    auto maze = std::ranges::find_if(config->Mazes, [&](auto& data) { return data->Id == request.MazeId.Get(); });
    int64_t opened = maze == config->Mazes.end() ? 0 : (*maze)->StartDateMs;
    bool isInside = player.CurrentMazeState && player.CurrentMazeState->MazeId == request.MazeId.Get();       // not in a former one
    int32_t own = isInside ? player.CurrentMazeState->MaxDungeonsCompleted : 0;
    auto enter = [&](const Pb::Text& who, int32_t completed, int64_t since) {
        auto* person = who == player.Id ? nullptr : Find(who.Get());        // the game knows its own player best
        int32_t rank = int32_t(board->Entries.size()) + 1;
        board->Entries.push_back(std::make_shared<MazeLeaderboardEntry>(
            MazeLeaderboardEntry{.Rank = rank, .PlayerId = who, .DungeonsCompleted = completed,
                                 .CompletionTime = int32_t(since / 1000), .Info = person ? InfoOf(*person) : nullptr}));
    };
    int32_t completed = 14, ownRank = -1;
    auto enterPlayer = [&] {
        ownRank = int32_t(board->Entries.size());
        enter(player.Id, own, MazeDoorsSince);
    };
    for (auto& person : people) {
        int64_t since = opened + (14 - completed) * 30 * Minute;
        if (person->PlayerId == player.Id.Get() || completed < 1 || since > Now()) continue;
        if (ownRank < 0 && own > completed) enterPlayer();
        enter(person->PlayerId, completed, since);
        completed -= 2;
    }
    if (ownRank < 0 && own > 0) enterPlayer();
    return Say(S2C_MazeLeaderboard{.Leaderboard = board, .OwnRank = ownRank});
}

Answers Neighbours::Take(const C2S_MazeSectionStats& request, const PlayerState&) {
    auto stats = std::make_shared<MazeStats>(MazeStats{.MazeId = request.MazeId, .SectionId = request.SectionId});
    for (int32_t uses = 16; auto& person : people) {
        auto& hero = person->Heroes.at(0)->DataId;
        if (uses < 1 || std::ranges::any_of(stats->Entries, [&](auto& entry) { return entry->HeroDataId == hero; })) continue;
        stats->Entries.push_back(std::make_shared<MazeStatsEntry>(MazeStatsEntry{.UseCount = uses, .HeroDataId = hero}));
        stats->TotalHeroesUsed += uses;
        uses -= 3;
    }
    return Say(S2C_MazeSectionStats{.Stats = stats});
}

// Somebody heals the hero at once.
Answers Neighbours::Take(const C2S_MazeReviveRequest& request, const PlayerState&) {
    if (!request.Request || people.empty()) return Say(S2C_MazeReviveRequestResult{});
    auto healed = std::make_shared<MazeReviveRequest>(*request.Request);
    healed->ReceivedHeal = healed->RequiredHeal;
    healed->Donations = {std::make_shared<MazeReviveDonation>(MazeReviveDonation{.DonatorId = people.back()->PlayerId, .ItemId = "HealLarge"})};
    std::erase_if(ReviveRequests, [&](auto& old) { return old->RequesterId == healed->RequesterId; });
    ReviveRequests.push_back(healed);
    return Say(S2C_MazeReviveRequestResult{}, S2C_MazeReviveRequestUpdate{.Request = healed});
}

Answers Neighbours::Take(const C2S_MazeReviveDonate& request, const PlayerState&) {
    auto wanted = std::ranges::find_if(ReviveRequests, [&](auto& known) { return known->RequesterId == request.RequesterId.Get(); });
    if (wanted == ReviveRequests.end() || !request.Donation) return {};
    (*wanted)->Donations.push_back(request.Donation);
    for (auto& item : config->Items)
        if (item->Id == request.Donation->ItemId.Get()) (*wanted)->ReceivedHeal += item->MazeReviveHeal;
    return Say(S2C_MazeReviveRequestUpdate{.Request = *wanted});
}

Answers Neighbours::Take(const C2S_MazeReviveClaim&, const PlayerState& player) {
    for (auto& request : ReviveRequests)
        if (request->RequesterId == player.Id.Get()) request->Status = MazeReviveRequest::RequestState::Claimed;
    return GuildCalls();
}
// Whoever begins anew has all his heroes back.
Answers Neighbours::Take(const C2S_MazeRestart&, const PlayerState& player) { return Take(C2S_MazeReviveClaim(), player); }

Answers Neighbours::Take(const C2S_MazeGuildRewardClaim& request, const PlayerState&) {
    std::erase_if(MazeRewards, [&](auto& reward) {
        return reward->RewarderId == request.RewarderId.Get() && reward->MazeId == request.MazeId.Get() &&
               reward->SectionId == request.SectionId.Get();
    });
    return {};
}

}
