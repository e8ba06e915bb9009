#pragma once

#include "protocol/codec.h"
#include "protocol/config.h"
#include "protocol/kept.h"
#include "protocol/messages.h"

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Qor::Sandbox {

struct ServerMessage {
    uint32_t Id;
    std::string Record;
};
using Answers = std::vector<ServerMessage>;

template<class... Messages>
Answers Say(const Messages&... messages) { return {{Messages::MessageId, Pb::Write(messages)}...}; }
Answers First(Answers first, Answers then);

template<class Record>
std::shared_ptr<Record>& FindOrAdd(std::vector<std::shared_ptr<Record>>& list, Pb::Text Record::*id, const std::string& value) {
    for (auto& known : list)
        if ((*known).*id == value) return known;
    auto& added = list.emplace_back(std::make_shared<Record>());
    (*added).*id = value;
    return added;
}

std::shared_ptr<Pb::Game::Timestamp> At(int64_t time);
std::string AsDate(int64_t time);                                          // as the configuration and news write it
extern std::function<int64_t()> Now;                                        // the server's clock; a test puts its own here
constexpr int64_t Second = 1'000, Minute = 60 * Second, Day = 24 * 60 * Minute;

// The other players of the small game, and how one player stands with them: friends, a guild, the arena. They answer every
// request in the player's favour. They bring the news, too: offers, events, vouchers. A player who is one of them himself begins
// with their guild, and with things that have happened while he was away. Whatever they remember is in the record that they are:
// it outlasts the server, and what this class adds to it does not.
class Neighbours : public Pb::Kept::Memory {
public:
    using PlayerState = Pb::Game::PlayerState;
    using Messages = std::map<std::string, std::string>;                    // what there is to tell, by the names of messages; may be empty
    Neighbours(Messages messages, const Pb::Config::GameConfig& config, std::string_view player = "");
    Neighbours Copy() const;                                                // with records of its own
    void Recall(const Pb::Kept::Memory& memory);                          // in place of all that they know

    void ForgetFuture(PlayerState& player);                                 // nobody waits for days that only a wrong clock has shown
    Answers Meet(const PlayerState& player);                                // as he is now; his guild hears of it
    Answers Greet(const PlayerState& player);                               // before the game starts
    Answers LiveOn(const PlayerState& player);                              // what they do while the player is there; asked again and again
    Answers Raid(const PlayerState& player);                                // the defence is attacked, when it is time for that
    Answers Take(const Pb::Messages::C2S_GameStarted&, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_ChangeTutorialStage&, const PlayerState& player);

    Answers Take(const Pb::Messages::C2S_GetPlayerInfo& request, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_FriendsRefresh&, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_FriendsInvite& request, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_FriendsAccept& request, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_FriendsRemove& request, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_FriendsCollectHonor& request, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_FriendsUse& request, const PlayerState& player);

    Answers Take(const Pb::Messages::C2S_GuildInfo& request, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_GuildPublicInfo& request, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_GuildLeaderboard&, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_PvPGuildLeaderboard&, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_GuildCreate& request, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_GuildJoin& request, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_GuildJoinRequest& request, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_GuildLeave& request, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_GuildUpdate& request, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_GuildKick& request, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_GuildPromote& request, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_GuildDemote& request, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_GuildJoinRequestApprove& request, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_GuildJoinRequestDeny& request, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_GuildChat& request, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_GuildFuseRequest& request, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_GuildFuseDonate& request, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_GuildFuseCollect&, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_GuildBossInfo& request, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_GuildBossHiding& request, const PlayerState&);
    Answers Take(const Pb::Messages::C2S_GuildBossGetUnclaimedRewards&, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_GuildBossClaimReward&, const PlayerState& player);

    Answers Take(const Pb::Messages::C2S_PvPRefreshOpponents&, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_PvPBattleStart& request, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_PvPBattleResult& request, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_PvPLeaderboard&, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_PvPSeasonFinish&, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_PvPSeasonClaimRewards&, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_PvPLeagueClaimRewards& request, const PlayerState& player);

    Answers Take(const Pb::Messages::C2S_MazeLeaderboard& request, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_MazeSectionStats& request, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_MazeReviveRequest& request, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_MazeReviveDonate& request, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_MazeReviveClaim&, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_MazeRestart&, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_MazeGuildRewardClaim& request, const PlayerState& player);

    Answers Take(const Pb::Messages::C2S_DailyQuestsRefresh&, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_DailyQuestCheatReset&, const PlayerState&);
    Answers Take(const Pb::Messages::C2S_DailyQuestCheatStates& request, const PlayerState&);
    Answers Take(const Pb::Messages::C2S_DailyQuestClaim& request, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_DailyBoostClaim& request, const PlayerState&);
    Answers Take(const Pb::Messages::C2S_DungeonEnterPayment&, const PlayerState&);
    Answers Take(const Pb::Messages::C2S_HeroFusion&, const PlayerState&);
    Answers Take(const Pb::Messages::C2S_SummonHonor&, const PlayerState&);
    Answers Take(const Pb::Messages::C2S_SummonHonorFree&, const PlayerState&);
    Answers Take(const Pb::Messages::C2S_VoucherClaim& request, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_VoucherDismiss& request, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_InAppValidatePurchase& request, const PlayerState&);
    Answers Take(const Pb::Messages::C2S_InAppPurchaseClaim& request, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_DynamicEventBuyItem& request, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_DynamicEventCreateDailyReward& request, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_TimerChestOpen& request, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_FreeChestClaim&, const PlayerState& player);
    Answers Take(const Pb::Messages::C2S_GrandChestClaim&, const PlayerState& player);
private:
    template<class Record>
    static void Add(std::vector<Record>& log, Record news) {                // of what has happened the last is enough
        constexpr size_t most = 100;
        if (log.size() >= most) log.erase(log.begin());
        log.push_back(std::move(news));
    }
    using Person = Pb::Game::PvPPlayerInfo;
    using GuildState = Pb::Game::GuildState;
    std::string_view Record(uint32_t messageId) const;                      // what there is to tell; empty without
    template<class Message> Message Find() const { return Pb::Read<Message>(Record(Message::MessageId)); }
    static void FromNow(int64_t& time);                                     // as times below zero count there
    static void FromNow(const std::shared_ptr<Pb::Game::Timestamp>& time);
    const Person* Find(std::string_view id) const;
    Person Self(const PlayerState& player) const;
    Person Today(Person person) const;                                      // with the guild that he is in now
    std::shared_ptr<Pb::Game::PublicPlayerInfo> InfoOf(const Person& person) const;
    Answers TellPeople() const;                                             // their guilds and trophies may be others now
    Pb::Kept::Friendship& With(const std::string& friendId);
    Pb::Messages::S2C_FriendsRefreshed TellFriends();

    static bool HasLearned(const PlayerState& player) { return player.TutorialStage.Get() == "Finished"; }      // to play
    Answers TellNews(const PlayerState& player);                            // offers, events, letters
    Pb::Messages::S2C_GlobalInbox NewsToAll() const;

    using Event = Pb::Game::DynamicEvent;
    using PointsRewards = std::vector<std::shared_ptr<Pb::Game::DynamicEventPointsReward>>;
    std::vector<std::shared_ptr<Event>> LiveEvents(const PlayerState& player) const;
    Pb::Game::DynamicEventPoints& PointsAt(const Event& event);             // what the player has there
    template<class News> News TellEvents(const PlayerState& player);
    void GivePoints(const Event& event, const std::vector<std::shared_ptr<Pb::Game::QuestPoints>>& points);
    Answers GivePoints(const PointsRewards& rewards, const PlayerState& player);
    PointsRewards PointsOf(const std::string& product) const;
    template<class Response> Answers AnswerWithPoints(Response response, const PlayerState& player);
    void RewardQuests(const Event& event, Pb::Game::DynamicEventPoints& own);
    using Titles = std::vector<std::shared_ptr<Pb::Game::VoucherL10N>>;     // one for each language
    void WriteLetter(const Pb::Game::DynamicEvent& from, const Pb::Game::Voucher& reward, std::string id, Titles titles);

    std::shared_ptr<GuildState> FindGuild(std::string_view id) const;       // null when there is none
    std::shared_ptr<Pb::Game::PublicGuildState> PublicGuild(const GuildState& guild) const;
    std::vector<std::shared_ptr<Pb::Game::PublicGuildState>> AllGuilds() const;
    std::pair<std::vector<std::shared_ptr<Pb::Game::PublicGuildState>>, int32_t> RankedBy(int32_t Pb::Game::PublicGuildState::*score) const;
    int32_t VictoriesOf(const Person& person) const;                        // over the titan that is there now
    std::shared_ptr<Pb::Game::GuildMember> Member(const Person& person, int64_t joined, int32_t victories) const;
    bool IsInGuild(std::string_view playerId) const;                        // the player's
    void SetGuild(std::shared_ptr<GuildState> guild);
    void EnterGuild(std::shared_ptr<GuildState> guild, const PlayerState& player);
    void CallFromMaze();
    Answers GuildBoard(const PlayerState& player);
    Answers GuildCalls() const;                                             // for help, and who is there
    Answers Announce(Pb::Game::GuildFeedEntryType type, const PlayerState& player, const Pb::Text& other = {}, const Pb::Text& message = {});
    Answers AnnounceMember(Pb::Game::GuildFeedEntryType type, const PlayerState& player, const Pb::Text& other);

    void BeginDay();                                                        // with new quests, when it is one
    Pb::Messages::S2C_DailyQuestsInit QuestsOfToday() const;
    Answers CountTask(Pb::Config::DailyQuestData::DailyTaskType task);      // for the quests of the day
    Answers ReadLetter(const PlayerState& player);
    Answers HelpPlayer(const PlayerState& player);
    Answers AskForHelp(const PlayerState& player);
    Answers SpeakUp(const PlayerState& player);
    std::vector<const Person*> OtherMembers(const PlayerState& player) const;

    void BeginSeason();
    std::string RunningSeason() const;                                      // by the calendar; may be none
    void ChangeSeason();
    Pb::Game::PvPSeason* Season() const;                                    // the running one; null where the calendar has none
    void FindOpponents();
    Pb::Messages::S2C_PvPInfo Arena(const PlayerState& player) const;
    Person Fighter(const PlayerState& player, const std::shared_ptr<Pb::Game::PartyState>& party) const;
    Person Attacker(const PlayerState& player) const;
    int32_t TrophyChange(int32_t trophies, int32_t opponent, bool won) const;
    void MoveTrophies(int32_t change);

    std::shared_ptr<const Messages> messages;
    std::shared_ptr<const Pb::Config::GameConfig> config;
    std::vector<std::shared_ptr<Person>> people;
    std::string self;                                                       // the player, when he is one of them
};

}
