/*
 * Turns the guild's members into Friends whose heroes can be lent. The work is put off until
 * somebody asks for the sorted ids, and done once for each record that SetGuildState stores.
 */
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/game/metagame.h"
#include "engine/player/friend.h"
#include "engine/player/player.h"
#include "engine/rules/guild/friend_engine.h"
#include "engine/rules/guild/guild_engine.h"

namespace Qor::Engine {

bool GuildEngine::IsGuildFriendAvailable(const FriendId& member) const {
    // Two limits hold together: one on all loans, one on each member. With a maximum of 50, the
    // fiftieth loan is still possible, and after it no member is available.
    return player.GetGuildBossReinforcementsUsed() < conf.globals->GuildMaxMemberCount && !player.IsGuildReinforcementUsed(member);
}

void GuildEngine::RefreshReinforcements() {
    // Needs a guild; GetSortedGuildReinforcementIds makes sure of that before calling.
    for (auto& member : guildState->Members) {
        FriendId id(member->PlayerId.Get());
        if (id == player.Id()) continue;
        auto& lender = reinforcements[id];
        // A Friend made earlier is refreshed in place, so pointers to it stay good.
        if (!lender) lender = std::make_unique<Friend>(id);
        lender->Refresh(FriendStatus::Reinforcement, metagame.FriendEngine->FirstOrDefaultPlayerInfo(id.StringValue()).get(), metagame);
    }
    reinforcementsRefreshed = true;
}

// Who has left the guild is kept, since his hero may be in the party already, but not offered.
std::vector<FriendId> GuildEngine::GetSortedGuildReinforcementIds() {
    if (!guildState) return {};
    if (!reinforcementsRefreshed) RefreshReinforcements();
    std::vector<const Friend*> lenders;
    for (auto& [id, lender] : reinforcements)
        if (IsGuildMember(id.StringValue())) lenders.push_back(lender.get());
    return metagame.FriendEngine->BestFirst(std::move(lenders), [this](const Friend& lender) { return IsGuildFriendAvailable(lender.Id); });
}

}
