#pragma once

#include "core/ordered_map.h"
#include "core/routine.h"
#include "engine/game/rule_engine.h"
#include "protocol/game.h"

#include <optional>
#include <set>
#include <unordered_map>

namespace Qor::Engine {

// Guilds by their ids, the best first, and the place of the player's own as the server counts it.
struct GuildRanking {
    std::vector<std::string> Guilds;
    int32_t OwnRank = 0;
};

// The player's guild, what is known of others, and what members and leaders may do. The server has the last word: what a leader
// changes here shows at once, until the next record of the guild replaces it.
class GuildEngine : public RuleEngine {
public:
    explicit GuildEngine(Engine::Metagame& metagame);
    ~GuildEngine();

    // --- the own guild; without one the answers are empty ---
    const std::shared_ptr<Pb::Game::GuildState>& GuildState() const { return guildState; }             // null without a guild
    void SetGuildState(std::shared_ptr<Pb::Game::GuildState> guild);
    std::string GetGuildId() const;
    bool IsGuildMember() const { return guildState != nullptr; }
    bool IsGuildMember(const std::string& player) const;
    bool IsGuildLeader() const;
    bool IsGuildLeader(const std::string& player) const;
    std::vector<std::shared_ptr<Pb::Game::GuildMember>> Members() const;
    int32_t GetGuildMemberCount() const;
    int32_t GetGuildScore() const;                                          // the sum of its members' levels
    int32_t GetGuildTrophies() const;                                       // of the present PvP season
    int32_t GuildOnlineMembers = 0;
    std::shared_ptr<Pb::Game::PublicGuildState> GetGuildPublicState();      // made from what is known when the server has not told it
    const std::vector<std::shared_ptr<Pb::Game::GuildFeedEntry>>& GuildFeed() const { return feed; }

    // --- other guilds: null when not known yet, and then the server is asked, as it is for what is old ---
    std::shared_ptr<Pb::Game::GuildState> TryGetGuildInfo(const std::string& guild);
    void LoadGuildInfo(const std::string& guild);
    std::shared_ptr<Pb::Game::PublicGuildState> TryGetPublicGuildInfo(const std::string& guild);
    void LoadPublicGuildInfo(const std::string& guild);
    void UpdatePublicGuildState(std::shared_ptr<Pb::Game::PublicGuildState> guild);
    std::vector<std::string> UpdatePublicGuildStates(const std::vector<std::shared_ptr<Pb::Game::PublicGuildState>>& guilds);  // their ids
    void AwaitPublicGuildStates(const std::vector<std::string>& guilds);    // one answer will have them: ask for none alone
    std::vector<std::string> GuildSuggestions;
    GuildRanking GuildLeaderboard, GuildPvPLeaderboard;
    void LoadGuildLeaderBoard();
    void LoadGuildPvPLeaderboard();

    // --- what has been asked for, and not answered yet ---
    bool IsAwaitingGuild() const { return askedForGuildAt.has_value(); }    // a place in one, or its own: nobody founds another meanwhile
    bool IsGuildOverdue() const;                                            // the answer got lost: only a new login shows whether there is one
    bool MayAskForGuild() const;                                            // a place costs nothing: also when the answer seems to be lost
    bool HasAnsweredJoinRequest(const std::string& player) const { return answeredJoinRequests.contains(player); }

    // --- members and leaders (guild_engine_members.cpp) ---
    bool CanCreateGuild() const;
    GuildNameValid IsGuildNameValid(const std::string& name) const;
    struct NewGuild {
        std::string Name, Description, Location;
        std::vector<int32_t> Icons;
        Pb::Game::GuildType Type{};
        int32_t RankRequirement = 0;
    };
    bool GuildCreate(const NewGuild& guild);
    void JoinGuild(std::string guild);
    bool TrySendGuildJoinRequest(const std::string& guild, const std::string& message);
    void ApproveGuildJoinRequest(const std::string& player);
    void DenyGuildJoinRequest(const std::string& player);
    void LeaveGuild();
    void GuildChat(const std::string& message);
    // These may get a text of the very records that they change, so they keep their own.
    void KickPlayer(std::string player);
    void PromotePlayer(std::string player);
    void DemotePlayer(std::string player);

    // --- settings and emblem (guild_engine_settings.cpp) ---
    static std::string GetGuildTypeLocalization(Pb::Game::GuildType type);
    std::vector<int32_t> GetGuildRankRequirements() const;                  // the levels that a leader may require
    void SetGuildDescription(const std::string& description);
    void SetGuildLocation(const std::string& location);
    void SetGuildType(Pb::Game::GuildType type);
    void SetGuildRankRequirement(int32_t rank);
    // An emblem has a background and a sign, each a number in its list of pictures.
    static std::vector<std::string> GetAvailableGuildIconIds(int32_t position);
    std::vector<int32_t> GetGuildIcons() const;
    void SetGuildIcon(int32_t position, int32_t number);                    // tells nobody
    std::vector<int32_t> GuildIconPreviews;                                 // the emblem being edited
    void SetGuildIconPreview(int32_t position, int32_t number);
    void GuildIconSelectNext(int32_t position);
    void GuildIconSelectPrevious(int32_t position);
    void ResetGuildIconPreviews();
    void ConfirmGuildIcon();

    // --- members who lend a hero against the guild's boss (guild_engine_reinforcements.cpp) ---
    OrderedMap<FriendId, std::unique_ptr<Friend>>& GuildReinforcements() { return reinforcements; }    // those who have left too
    std::vector<FriendId> GetSortedGuildReinforcementIds();
    bool IsGuildFriendAvailable(const FriendId& member) const;

    // --- what the server tells (guild_engine_updates.cpp) ---
    Routine GuildInfoReceived(const GuildInfoReceivedAction& action);
    Routine GuildPublicInfoReceived(const GuildPublicInfoReceivedAction& action);
    Routine GuildStateUpdated(const GuildStateChangedAction& action);
    Routine GuildCreated(const GuildCreatedAction& action);
    Routine GuildJoined(const GuildJoinAction& action);
    Routine GuildLeft(const GuildLeaveAction& action);
    Routine GuildUpdated(const GuildUpdateAction& action);
    Routine GuildKickedPlayer(const GuildKickAction& action);
    Routine GuildSuggestionsUpdate(const GuildSuggestionsAction& action);
    Routine GuildKickedFrom(const GuildKickedFromAction& action);
    Routine GuildFeedInitialized(const GuildInitFeedAction& action);
    Routine GuildFeedUpdated(const GuildFeedUpdateAction& action);
    Routine GuildPresenceUpdated(const GuildPresenceAction& action);
    Routine GuildLeaderboardUpdated(const GuildLeaderboardUpdatedAction& action);
    Routine GuildPvPLeaderboardUpdated(const GuildPvPLeaderboardUpdatedAction& action);
    Routine GuildJoinRequestResponse(const GuildJoinRequestAction& action);
    Routine GuildJoinRequestApproveResponse(const GuildJoinRequestApproveAction& action);
    Routine GuildJoinRequestDenyResponse(const GuildJoinRequestDenyAction& action);
private:
    // A record of a guild, and until when the server need not be asked for it again.
    template<class Guild>
    struct Known {
        std::shared_ptr<Guild> State;
        int64_t ValidUntil = 0;
    };
    static constexpr int64_t validWhileAsked = 5'000, validOnceReceived = 600'000;     // milliseconds
    void ForgetGuild();
    void ForgetHelpers();
    void TrackGuild(const std::string& action, const std::string& player) const;
    bool RequireLeader() const;
    template<class Setting, class T>
    void Change(Setting Pb::Game::GuildState::*setting, const T& value);
    void SendGuildUpdate();
    void RefreshReinforcements();
    template<class Result>
    void RefuseAny(std::string_view family, Result result, std::initializer_list<Result> told) const;

    std::shared_ptr<Pb::Game::GuildState> guildState;
    std::optional<int64_t> askedForGuildAt;
    std::set<std::string> answeredJoinRequests;                             // by who asked
    std::vector<std::shared_ptr<Pb::Game::GuildFeedEntry>> feed;
    std::unordered_map<std::string, Known<Pb::Game::GuildState>> guildStates;
    std::unordered_map<std::string, Known<Pb::Game::PublicGuildState>> publicGuildStates;
    OrderedMap<FriendId, std::unique_ptr<Friend>> reinforcements;
    bool reinforcementsRefreshed = false;                                   // since the guild's last record
};

}
