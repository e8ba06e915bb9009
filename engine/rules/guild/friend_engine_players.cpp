/*
 * Lets the player follow and unfollow others, and answers what is publicly known of somebody. A
 * follow passes a check, then changes the player's state, sends that change to the server and
 * posts an event. What is known of others lies in playerInfos: FetchPlayerInfo only asks,
 * UpdatePlayerInfos stores, and the getters read without asking. For the player himself,
 * TryGetPlayerInfo puts an info together from the engines instead.
 */
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/foundation/clock.h"
#include "engine/game/metagame.h"
#include "engine/messages/actions.h"
#include "engine/messages/game_events.h"
#include "engine/player/friend.h"
#include "engine/player/hero.h"
#include "engine/player/player.h"
#include "engine/rules/arena/pvp_engine.h"
#include "engine/rules/guild/friend_engine.h"
#include "engine/rules/guild/guild_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/heroes/party_engine.h"
#include "protocol/messages.h"

namespace Qor::Engine {

// --- following ---

bool FriendEngine::CanFollowPlayer(const PlayerId& id) const {
    return id != player.Id() && player.FollowedPlayerCount() < conf.globals->FollowMaxCount && !player.IsFollowingPlayer(id);
}

// The event is posted for a refusal too, so that the caller need not announce it; only a success
// is tracked and sent.
bool FriendEngine::TryFollowPlayer(const PlayerId& id) {
    auto followed = std::make_shared<FollowPlayerEvent>();
    followed->PlayerId = id;
    followed->Success = CanFollowPlayer(id);
    followed->ReasonId = followed->Success ? "Follow.Success" : "Follow.Limit";
    if (followed->Success) {
        callbacks.Metrics().TrackSocialPlayer("follow_player", id.StringValue());
        // Taken before FollowPlayer alters the player, since SendChange is handed the state from
        // before the change.
        auto before = player.StateBefore();
        player.FollowPlayer(id);
        SendChange(std::move(before), Pb::Messages::C2S_FollowPlayer{.PlayerId = id.StringValue()});
    }
    Post(followed);
    return followed->Success;
}

bool FriendEngine::TryUnfollowPlayer(const PlayerId& id) {
    // Unlike a refused follow, this ends without an event.
    if (!player.IsFollowingPlayer(id)) return false;
    callbacks.Metrics().TrackSocialPlayer("unfollow_player", id.StringValue());
    auto before = player.StateBefore();
    player.UnfollowPlayer(id);
    SendChange(std::move(before), Pb::Messages::C2S_UnfollowPlayer{.PlayerId = id.StringValue()});
    auto unfollowed = std::make_shared<UnfollowPlayerEvent>();
    unfollowed->PlayerId = id;
    Post(unfollowed);
    return true;
}

// A link of somebody who recommends the game.
Routine FriendEngine::FollowPlayerRoutine(const FollowPlayerAction& action) {
    PlayerId id(action.PlayerId);
    // An empty id, the player's own and somebody already followed are dropped silently here. So a
    // link leads to the "Follow.Limit" event only when the limit is really reached.
    if (!id.IsEmpty() && id != player.Id() && !player.IsFollowingPlayer(id)) TryFollowPlayer(id);
    co_yield Nothing;
}

// --- what is known of players ---

std::shared_ptr<Pb::Game::PublicPlayerInfo> FriendEngine::FirstOrDefaultPlayerInfo(const std::string& player) const {
    auto found = playerInfos.find(player);
    return found == playerInfos.end() ? nullptr : found->second;
}

void FriendEngine::FetchPlayerInfo(const std::string& player) { dispatcher.Send(Pb::Messages::C2S_GetPlayerInfo{.PlayerIds = {player}}); }

Routine FriendEngine::UpdatePlayerInfos(const PlayerInfoUpdateAction& action) {
    // A newer info replaces the one under the same id; whoever holds the older pointer keeps the
    // older info.
    for (auto& info : action.Players) playerInfos[info->PlayerId.Get()] = info;
    co_yield std::make_shared<PlayerInfoReceivedEvent>();
}

const Hero& FriendEngine::PublicLeader() {
    auto& parties = metagame.PartyEngine->Parties();
    if (auto* leader = parties.empty() ? nullptr : metagame.HeroEngine->TryGetHero(parties[0].Leader())) return *leader;
    // Only the id outlives the temporary Friend, and later calls look up that same hero instead of
    // building another. The party's leader is tried first on each call, so the substitute gives
    // way as soon as there is one.
    if (substituteLeader.IsEmpty())
        substituteLeader = Friend(FriendId(), conf.globals->DummyReinforcementHeroIds.at(0), metagame).HeroId;
    return metagame.HeroEngine->GetHero(substituteLeader);
}

std::shared_ptr<Pb::Game::PublicPlayerInfo> FriendEngine::TryGetPlayerInfo(const std::string& id) {
    if (id != player.Id().StringValue()) return FirstOrDefaultPlayerInfo(id);
    auto& guild = *metagame.GuildEngine;
    auto& leader = PublicLeader();
    // Made anew on each call and not put into playerInfos, so it is a snapshot that does not
    // follow later changes.
    auto own = std::make_shared<Pb::Game::PublicPlayerInfo>();
    own->PlayerId = id;
    own->Name = player.Name();
    own->LastActive = clock.Time();
    own->Rank = player.Level();
    own->LeaderHeroDataId = leader.HeroDataId.StringValue();
    own->LeaderHeroLevel = leader.Level;
    own->LeaderHeroAbilityLevel = leader.AbilityLevel();
    own->LeaderHeroComboAbilityLevel = leader.ComboAbilityLevel();
    own->GuildId = guild.GetGuildId();
    own->GuildName = guild.GuildState() ? guild.GuildState()->Name.Get() : "";
    own->GuildIcons = guild.GetGuildIcons();
    own->GuildDonationCount = player.GuildDonationCount();
    own->PvpFortLevel = player.PvPFortLevel();
    own->PvpTrophies = metagame.PvPEngine->PvPTrophies();
    own->PvpSeason = metagame.PvPEngine->PvPSeasonId().StringValue();
    own->BetaPlayer = player.BetaPlayer();
    return own;
}

// The count begins anew on Monday, but only when the player comes back.
int32_t FriendEngine::ClampedDonationCount(const Pb::Game::PublicPlayerInfo& player) const {
    constexpr int64_t week = 7 * DayMs;
    // The distance is absolute, so a LastActive one hour ahead of the clock counts as one hour
    // away. On Wednesday noon the week is 60 hours old: somebody last seen 30 hours ago keeps his
    // count, after 70 hours it is 0.
    int64_t now = clock.Time(), away = std::abs(now - player.LastActive);
    return away > week || away > now - StartOfWeek(now, DayOfWeek::Monday) ? 0 : player.GuildDonationCount;
}

}
