/*
 * Holds the player's guild, its feed and the heroes lent by its members, and declares the actions
 * on them. One shared pointer decides membership: while guildState is null the player has no
 * guild, and the id and the icon previews fall back to empty values. Calls by the interface come
 * in through the plain methods, while the routines near the end each take an action that brings
 * news from the server.
 */
#pragma once

#include "core/ordered_map.h"
#include "core/routine.h"
#include "engine/game/rule_engine.h"
#include "protocol/game.h"

namespace Qor::Engine {

// The player's guild, what is known of others, and what members and leaders may do.
class GuildEngine : public RuleEngine {
public:
    explicit GuildEngine(Engine::Metagame& metagame);
    // Defined in the source file, where Friend is complete, as the owning pointers in
    // reinforcements require.
    ~GuildEngine();

    // Returns a reference to the member itself, so it shows another guild, or null, after
    // SetGuildState. Copy the pointer to keep hold of one state.
    const std::shared_ptr<Pb::Game::GuildState>& GuildState() const { return guildState; }             // null without a guild
    // Passing null ends the membership as far as IsGuildMember and GetGuildId can tell. The icon
    // previews are not touched and keep their old values until they are reset.
    void SetGuildState(std::shared_ptr<Pb::Game::GuildState> guild);
    std::string GetGuildId() const;                                         // empty without a guild
    // A copy apart from the guild's own icons, so editing it leaves the guild state as it is;
    // ResetGuildIconPreviews drops the edits.
    std::vector<int32_t> GuildIconPreviews;                                 // the emblem being edited
    void ResetGuildIconPreviews();
    // Tells only whether a guild state is set; it does not search the list of members.
    bool IsGuildMember() const { return guildState != nullptr; }
    bool IsGuildMember(const std::string& player) const;
    bool IsGuildLeader() const;
    bool IsGuildLeader(const std::string& player) const;
    int32_t GetGuildMemberCount() const;
    int32_t GetGuildScore() const;
    int32_t GetGuildTrophies() const;
    std::shared_ptr<Pb::Game::GuildState> TryGetGuildInfo(const std::string& guild);        // asks the server when it is not known
    void LoadGuildInfo(const std::string& guild);
    std::shared_ptr<Pb::Game::PublicGuildState> TryGetPublicGuildInfo(const std::string& guild);
    void UpdatePublicGuildState(std::shared_ptr<Pb::Game::PublicGuildState> guild);
    // Refers to the live list, so iterators into it may become invalid when the feed changes.
    const std::vector<std::shared_ptr<Pb::Game::GuildFeedEntry>>& GuildFeed() const { return feed; }

    // --- members and leaders (guild_engine_members.cpp) ---
    bool CanCreateGuild() const;
    GuildNameValid IsGuildNameValid(const std::string& name) const;
    // Bundles the choices for GuildCreate. Left untouched, the texts and the icons are empty, the
    // type is the enumeration's zero value and the rank requirement is 0.
    struct NewGuild {
        std::string Name, Description, Location;
        std::vector<int32_t> Icons;
        Pb::Game::GuildType Type{};
        int32_t RankRequirement = 0;
    };
    bool GuildCreate(const NewGuild& guild);
    void JoinGuild(const std::string& guild);
    bool TrySendGuildJoinRequest(const std::string& guild, const std::string& message);
    void ApproveGuildJoinRequest(const std::string& player);
    void DenyGuildJoinRequest(const std::string& player);
    void LeaveGuild();
    void GuildChat(const std::string& message);
    void KickPlayer(const std::string& player);
    void PromotePlayer(const std::string& player);
    void DemotePlayer(const std::string& player);
    void SetGuildDescription(const std::string& description);
    void SetGuildLocation(const std::string& location);
    void SetGuildType(Pb::Game::GuildType type);
    void SetGuildRankRequirement(int32_t rank);

    // --- leaderboards and lent heroes (guild_engine_leaderboard.cpp) ---
    OrderedMap<FriendId, std::unique_ptr<Friend>>& GuildReinforcements() { return reinforcements; }
    std::vector<FriendId> GetSortedGuildReinforcementIds();
    bool IsGuildFriendAvailable(const FriendId& member) const;
    void LoadGuildLeaderBoard();
    void LoadGuildPvPLeaderboard();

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
    // Shared with whoever supplied it, so a change made through another pointer to the same state
    // is seen here too.
    std::shared_ptr<Pb::Game::GuildState> guildState;
    std::vector<std::shared_ptr<Pb::Game::GuildFeedEntry>> feed;
    // Owns the friends: removing an entry deletes its Friend, and plain pointers to it then
    // dangle.
    OrderedMap<FriendId, std::unique_ptr<Friend>> reinforcements;
};

}
