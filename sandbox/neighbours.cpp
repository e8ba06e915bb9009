#include "sandbox/neighbours.h"

#include "sandbox/requests.h"

#include <algorithm>
#include <chrono>
#include <iterator>
#include <utility>

namespace Qor::Sandbox {

using namespace Pb::Game;
using namespace Pb::Messages;

static int64_t RealTime() { return std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::system_clock::now().time_since_epoch()).count(); }
std::function<int64_t()> Now = RealTime;
std::shared_ptr<Timestamp> At(int64_t time) { return std::make_shared<Timestamp>(Timestamp{.MillisecondsSinceEpoch = time}); }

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
      people(Find<S2C_PvPLeaderboardResponse>().Entries), quests(Find<S2C_DailyQuestsInit>()), vouchers(Find<S2C_Vouchers>()) {
    quests.DailyQuestsLastRefreshed = At(Now());
    for (auto& letter : vouchers.Vouchers) letter->Created = At(Now() - 60 * Minute);
    if (Find(player)) self = player;
    for (auto& person : people)
        if (person->GuildId.Get().empty()) friends.push_back(person->PlayerId);
    auto take = [&](auto& list) {                                           // somebody who is no friend yet
        if (friends.size() < 3) return;
        list.push_back(friends.back());
        friends.pop_back();
    };
    take(invited);
    take(invitations);
    BeginSeason();
    if (self.empty()) return;
    bossRewards = Find<S2C_GuildBossUnclaimedRewards>();
    SetGuild(FindGuild(Find(self)->GuildId.Get()), self);
}

template<class Record>
static std::shared_ptr<Record> Copied(const std::shared_ptr<Record>& record) {
    return record ? std::make_shared<Record>(Pb::Read<Record>(Pb::Write(*record))) : nullptr;
}
template<class Record>
static Record Copied(const Record& record) { return Pb::Read<Record>(Pb::Write(record)); }

Neighbours Neighbours::Copy() const {
    Neighbours others = *this;
    auto detach = [](auto&... records) { ((records = Copied(records)), ...); };
    detach(others.Guild, others.season, others.lastSeason, others.fuse, others.revives, others.mazeRewards, others.quests, others.live);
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
            .Trophies = season ? season->Trophies : 0,
            .FortLevel = player.PvpFortLevel};
}

Answers Neighbours::Greet() {
    isPlaying = false;
    return Say(quests);
}

Answers Neighbours::Take(const C2S_GameStarted&, const PlayerState& player) {
    if (people.empty()) return {};
    isPlaying = true;
    ChangeSeason();
    C2S_GetPlayerInfo everybody;
    for (auto& person : people) everybody.PlayerIds.push_back(person->PlayerId);
    auto answers = Take(everybody, player);
    auto add = [&](Answers more) { std::ranges::move(more, std::back_inserter(answers)); };
    add(Say(Friendships(), S2C_GuildSuggestions{.SuggestedGuilds = AllGuilds()}, Arena(player)));
    if (Guild) add(GuildBoard());
    if (player.TutorialStage.Get() == "Intro") add(Say(quests = {.DailyQuestsLastRefreshed = At(Now())}));          // nothing is done yet
    if (player.TutorialStage.Get() != "Finished") return answers;
    live = LiveEvents();
    add(Say(Find<S2C_TargetGroups>(), Find<S2C_ProductList>(), Find<S2C_ShopElements>(), Find<S2C_HeroCardOffers>(),
            Find<S2C_HighlightedRareSummons>(), Find<S2C_LiveopsEvents>(), live, Find<S2C_GlobalInbox>(), vouchers));
    return answers;
}

// --- quests and vouchers ---

using Task = Pb::Config::DailyQuestData::DailyTaskType;

// The client asks once too often: at its start it doesn't know the quests yet.
Answers Neighbours::Take(const C2S_DailyQuestsRefresh&, const PlayerState&) {
    if (Now() / Day == quests.DailyQuestsLastRefreshed->MillisecondsSinceEpoch / Day) return {};
    quests = {.DailyQuestsLastRefreshed = At(Now())};
    return Say(quests);
}

Answers Neighbours::Take(const C2S_DailyQuestClaim& request, const PlayerState&) {
    for (auto& quest : quests.DailyQuestStates)
        if (quest->Id == request.DailyQuestId.Get()) quest->Stage = DailyQuestState::QuestStage::Claimed;
    return CountTask(Task::CompleteAll);
}

Answers Neighbours::Take(const C2S_DungeonEnterPayment&, const PlayerState&) { return CountTask(Task::EnterDungeon); }
Answers Neighbours::Take(const C2S_HeroFusion&, const PlayerState&) { return CountTask(Task::LevelUpHero); }
Answers Neighbours::Take(const C2S_SummonHonor&, const PlayerState&) { return CountTask(Task::HonorSummon); }
Answers Neighbours::Take(const C2S_SummonHonorFree&, const PlayerState&) { return CountTask(Task::HonorSummon); }

Answers Neighbours::CountTask(Task task) {
    S2C_DailyQuestStatesUpdated news;
    for (auto& quest : config->DailyQuests) {
        if (quest->TaskType != task) continue;
        auto& states = quests.DailyQuestStates;
        auto known = std::ranges::find_if(states, [&](auto& state) { return state->Id == quest->Id; });
        if (known == states.end()) known = states.insert(known, std::make_shared<DailyQuestState>(DailyQuestState{.Id = quest->Id}));
        auto& state = **known;
        if (state.Stage != DailyQuestState::QuestStage::InProgress) continue;
        int32_t goal = task == Task::CompleteAll ? int32_t(config->DailyQuests.size()) - 1 : quest->TaskRequirement;
        state.Progression = state.Progression + 1;
        if (state.Progression >= goal) state.Stage = DailyQuestState::QuestStage::Completed;
        news.DailyQuestStates.push_back(*known);
    }
    return news.DailyQuestStates.empty() ? Answers() : Say(news);
}

Answers Neighbours::Take(const C2S_VoucherClaim& request, const PlayerState&) {
    std::erase_if(vouchers.Vouchers, [&](auto& voucher) { return voucher->Id == request.VoucherId.Get(); });
    return {};
}
Answers Neighbours::Take(const C2S_VoucherDismiss& request, const PlayerState& player) {
    return Take(C2S_VoucherClaim{.VoucherId = request.VoucherId}, player);
}

// --- friends ---

S2C_FriendsRefreshed Neighbours::Friendships() const {
    S2C_FriendsRefreshed list;
    list.FriendReceivedInvites.assign(invitations.begin(), invitations.end());
    list.FriendSentRequests.assign(invited.begin(), invited.end());
    for (auto& id : friends) {
        auto collected = honorCollected.find(id);
        bool isNew = collected == honorCollected.end() || collected->second + Day < Now();
        list.Friends.push_back(std::make_shared<FriendState>(FriendState{.PlayerId = id, .CollectableHonor = isNew ? 5 : 0}));
    }
    if (list.Friends.size() > 1) list.Friends.back()->CooldownUntil = Now() + 30 * Minute;  // has helped somebody else
    for (auto& person : people)
        if (!person->GuildId.Get().empty() && person->PlayerId != self) list.Reinforcements.push_back(person->PlayerId);
    return list;
}

std::shared_ptr<PublicPlayerInfo> Neighbours::InfoOf(const Person& person) const {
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
                                                               .PvpSeason = season ? season->SeasonId : Pb::Text(),
                                                               .PvpAlltimeHighestTrophies = person.Trophies});
}

Answers Neighbours::Take(const C2S_GetPlayerInfo& request, const PlayerState&) {
    S2C_GetPlayerInfo answer;
    for (auto& id : request.PlayerIds)
        if (auto* person = Find(id)) answer.Players.push_back(InfoOf(*person));
    return Say(answer);
}

Answers Neighbours::Take(const C2S_FriendsRefresh&, const PlayerState&) { return Say(Friendships()); }

Answers Neighbours::Take(const C2S_FriendsInvite& request, const PlayerState&) {
    if (std::ranges::count(friends, request.FriendId.Get()))
        return Say(S2C_FriendsInviteResult{.FriendId = request.FriendId, .Result = S2C_FriendsInviteResult::ResultCode::AlreadyFriend});
    friends.push_back(request.FriendId);
    return Say(S2C_FriendsInviteResult{.FriendId = request.FriendId, .Result = S2C_FriendsInviteResult::ResultCode::Success},
               Friendships());
}

Answers Neighbours::Take(const C2S_FriendsAccept& request, const PlayerState&) {
    if (!std::ranges::count(friends, request.FriendId.Get())) friends.push_back(request.FriendId);
    std::erase(invitations, request.FriendId.Get());
    honorCollected[request.FriendId] = Now();
    return Say(Friendships());
}

Answers Neighbours::Take(const C2S_FriendsRemove& request, const PlayerState&) {
    for (auto* list : {&friends, &invitations, &invited}) std::erase(*list, request.FriendId.Get());
    return Say(Friendships());
}

Answers Neighbours::Take(const C2S_FriendsCollectHonor& request, const PlayerState&) {
    for (auto& id : request.FriendIds) honorCollected[id] = Now();
    return {};
}

// --- the maze ---

// The others came two doors further each; the player stands where he has come himself.
Answers Neighbours::Take(const C2S_MazeLeaderboard& request, const PlayerState& player) {
    auto board = std::make_shared<MazeLeaderboard>(MazeLeaderboard{.MazeId = request.MazeId});
    int32_t own = player.CurrentMazeState ? player.CurrentMazeState->MaxDungeonsCompleted : 0;
    auto enter = [&](const Pb::Text& who, int32_t completed) {
        auto* person = Find(who.Get());
        int32_t rank = int32_t(board->Entries.size()) + 1;
        board->Entries.push_back(std::make_shared<MazeLeaderboardEntry>(
            MazeLeaderboardEntry{.Rank = rank, .PlayerId = who, .DungeonsCompleted = completed,
                                 .CompletionTime = int32_t(Now() / 1000) - rank * 3600, .Info = person ? InfoOf(*person) : nullptr}));
    };
    int32_t completed = 14, ownRank = -1;
    auto enterPlayer = [&] {
        ownRank = int32_t(board->Entries.size());
        enter(player.Id, own);
    };
    for (auto& person : people) {
        if (person->PlayerId == player.Id.Get() || completed < 1) continue;
        if (ownRank < 0 && own > completed) enterPlayer();
        enter(person->PlayerId, completed);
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
    auto healed = Copied(request.Request);
    healed->ReceivedHeal = healed->RequiredHeal;
    healed->Donations = {std::make_shared<MazeReviveDonation>(MazeReviveDonation{.DonatorId = people.back()->PlayerId, .ItemId = "HealLarge"})};
    revives.Requests.push_back(healed);
    return Say(S2C_MazeReviveRequestResult{}, S2C_MazeReviveRequestUpdate{.Request = healed});
}

Answers Neighbours::Take(const C2S_MazeReviveDonate& request, const PlayerState&) {
    auto wanted = std::ranges::find_if(revives.Requests, [&](auto& known) { return known->RequesterId == request.RequesterId.Get(); });
    if (wanted == revives.Requests.end() || !request.Donation) return {};
    (*wanted)->Donations.push_back(request.Donation);
    for (auto& item : config->Items)
        if (item->Id == request.Donation->ItemId.Get()) (*wanted)->ReceivedHeal += item->MazeReviveHeal;
    return Say(S2C_MazeReviveRequestUpdate{.Request = *wanted});
}

Answers Neighbours::Take(const C2S_MazeReviveClaim&, const PlayerState& player) {
    for (auto& request : revives.Requests)
        if (request->RequesterId == player.Id.Get()) request->Status = MazeReviveRequest::RequestState::Claimed;
    return {};
}

Answers Neighbours::Take(const C2S_MazeGuildRewardClaim& request, const PlayerState&) {
    std::erase_if(mazeRewards.Rewards, [&](auto& reward) {
        return reward->RewarderId == request.RewarderId.Get() && reward->MazeId == request.MazeId.Get() && reward->SectionId == request.SectionId.Get();
    });
    return {};
}

}
