/*
 * Takes actions off the game's queue one at a time and hands each to the engine that handles its
 * type. MetagameRoutine waits for an action, passing on posted events meanwhile, then removes the
 * front one and asks Handle for a routine. Handle walks a fixed table, and the first handler that
 * returns a non-empty Routine wins, so the order of the table matters where action types derive
 * from one another. The handlers get the action by reference, so it has to outlive the routine
 * made for it.
 */
#include "core/log.h"
#include "core/type_name.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/messages/actions.h"
#include "engine/rules/arena/pvp_engine.h"
#include "engine/rules/chests/inventory_engine.h"
#include "engine/rules/chests/voucher_engine.h"
#include "engine/rules/events/config_event_engine.h"
#include "engine/rules/events/daily_quest_engine.h"
#include "engine/rules/events/dynamic_event_engine.h"
#include "engine/rules/events/liveops_event_engine.h"
#include "engine/rules/guild/friend_engine.h"
#include "engine/rules/guild/guild_boss_engine.h"
#include "engine/rules/guild/guild_engine.h"
#include "engine/rules/guild/guild_fuse_engine.h"
#include "engine/rules/heroes/awaken_engine.h"
#include "engine/rules/heroes/craft_engine.h"
#include "engine/rules/heroes/party_engine.h"
#include "engine/rules/heroes/summon_engine.h"
#include "engine/rules/map/dungeon_engine.h"
#include "engine/rules/map/maze_engine.h"
#include "engine/rules/map/maze_shop_engine.h"
#include "engine/rules/map/simulation_engine.h"
#include "engine/rules/options/account_engine.h"
#include "engine/rules/runes/rune_engine.h"
#include "engine/rules/shop/shop_engine.h"

namespace Qor::Engine {

using Handler = std::function<Routine(Metagame&, const GameAction&)>;       // absent: not its action

// Wraps an engine's method as a table entry. Action is deduced from the method pointer, so the
// type an entry reacts to is the parameter type of its method; changing that parameter changes the
// dispatch without a change in the table. The engine pointer and the method must name the same
// class, or the deduction fails to compile.
template<class Engine, class Action>
static Handler On(std::unique_ptr<Engine> Metagame::*engine, Routine (Engine::*handle)(const Action&)) {
    // Captures the two member pointers by value, not an engine. The engine is looked up in the
    // Metagame at the time of the call, so the static table holds nothing that belongs to one
    // Metagame. The unique_ptr must be filled by then, as it is dereferenced without a test.
    return [=](Metagame& metagame, const GameAction& action) {
        // A pointer cast gives null for another type instead of throwing, and that null becomes
        // the empty Routine that sends Handle on to the next entry.
        auto* own = dynamic_cast<const Action*>(&action);
        return own ? ((*(metagame.*engine)).*handle)(*own) : Routine();
    };
}

// Actions that somebody else has read from the queue already.
static Routine NothingLeftToDo() { co_return; }
// Has to return a real coroutine with an empty body: a plain Routine() would mean not taken, and
// Handle would go through the rest of the table and log an error. PvPBattleStartResponseAction
// needs this because GameFlow::WaitForPvPBattle reads it in place and leaves it in the queue, from
// where it gets here later.
template<class Action>
static Routine Ignore(Metagame&, const GameAction& action) {
    return dynamic_cast<const Action*>(&action) ? NothingLeftToDo() : Routine();
}

// The first one that takes the action; a class also stands for those that derive from it.
static const std::vector<Handler>& Handlers() {
    using M = Metagame;
    // Built at the first call and shared afterwards. A handler for a derived action has to stand
    // above the one for its base: with the base first, a derived action passes the cast in that
    // entry and the search ends there.
    static const std::vector<Handler> handlers = {
        On(&M::FriendEngine, &FriendEngine::UpdateFriends),
        On(&M::FriendEngine, &FriendEngine::HandleFriendsInviteResult),
        On(&M::FriendEngine, &FriendEngine::HandleFriendsAcceptError),
        On(&M::FriendEngine, &FriendEngine::HandleFriendsRemoveError),
        On(&M::AccountEngine, &AccountEngine::CheckPlayerNameRoutine),
        On(&M::PartyEngine, &PartyEngine::AddReinforcementRoutine),
        On(&M::PartyEngine, &PartyEngine::RemoveReinforcementRoutine),
        On(&M::ShopEngine, &ShopEngine::ProcessAction),
        On(&M::SummonEngine, &SummonEngine::ProcessAction),
        On(&M::SummonEngine, &SummonEngine::SummonResponse),
        On(&M::InventoryEngine, &InventoryEngine::ProcessAction),
        On(&M::AccountEngine, &AccountEngine::ChangeNameRoutine),
        On(&M::AccountEngine, &AccountEngine::SelectInitialHeroRoutine),
        On(&M::AccountEngine, &AccountEngine::StartTutorialRoutine),
        On(&M::FriendEngine, &FriendEngine::HandleRemoveFriend),
        On(&M::AccountEngine, &AccountEngine::ExternalLocalAuthenticated),
        On(&M::AccountEngine, &AccountEngine::ExternalAuthenticationConfirmed),
        On(&M::AccountEngine, &AccountEngine::ExternalAuthenticationFailed),
        On(&M::AccountEngine, &AccountEngine::ExternalAuthenticationContinueExistingGame),
        On(&M::AccountEngine, &AccountEngine::ExternalLogout),
        On(&M::GuildEngine, &GuildEngine::GuildInfoReceived),
        On(&M::GuildEngine, &GuildEngine::GuildPublicInfoReceived),
        On(&M::GuildEngine, &GuildEngine::GuildStateUpdated),
        On(&M::GuildEngine, &GuildEngine::GuildCreated),
        On(&M::GuildEngine, &GuildEngine::GuildJoined),
        On(&M::GuildEngine, &GuildEngine::GuildLeft),
        On(&M::GuildEngine, &GuildEngine::GuildUpdated),
        On(&M::GuildEngine, &GuildEngine::GuildKickedPlayer),
        On(&M::GuildEngine, &GuildEngine::GuildSuggestionsUpdate),
        On(&M::GuildEngine, &GuildEngine::GuildKickedFrom),
        On(&M::GuildEngine, &GuildEngine::GuildFeedInitialized),
        On(&M::GuildEngine, &GuildEngine::GuildFeedUpdated),
        On(&M::GuildEngine, &GuildEngine::GuildPresenceUpdated),
        On(&M::GuildFuseEngine, &GuildFuseEngine::GuildFuseRequestsInitialized),
        On(&M::GuildFuseEngine, &GuildFuseEngine::GuildFuseRequestUpdated),
        On(&M::GuildEngine, &GuildEngine::GuildLeaderboardUpdated),
        On(&M::GuildEngine, &GuildEngine::GuildPvPLeaderboardUpdated),
        On(&M::GuildEngine, &GuildEngine::GuildJoinRequestResponse),
        On(&M::GuildEngine, &GuildEngine::GuildJoinRequestApproveResponse),
        On(&M::GuildEngine, &GuildEngine::GuildJoinRequestDenyResponse),
        On(&M::FriendEngine, &FriendEngine::UpdatePlayerInfos),
        On(&M::GuildBossEngine, &GuildBossEngine::UpdateGuildBossUnclaimedRewards),
        On(&M::GuildBossEngine, &GuildBossEngine::UpdateGuildBossInfo),
        On(&M::PvPEngine, &PvPEngine::PvPUpdateSeasonInfo),
        On(&M::PvPEngine, &PvPEngine::PvPSeasonFinish),
        On(&M::PvPEngine, &PvPEngine::PvPUpdateLeaderboard),
        On(&M::PvPEngine, &PvPEngine::PvPUpdateOpponents),
        Ignore<PvPBattleStartResponseAction>,
        On(&M::PvPEngine, &PvPEngine::PvPBattleResultResponseActionRoutine),
        On(&M::PvPEngine, &PvPEngine::PvPAttackedNotificationRoutine),
        On(&M::PvPEngine, &PvPEngine::PvPCheatTrophiesResponseRoutine),
        On(&M::VoucherEngine, &VoucherEngine::UpdateVouchers),
        On(&M::AccountEngine, &AccountEngine::ServerReconnected),
        On(&M::AccountEngine, &AccountEngine::GameStartedResponseRoutine),
        On(&M::LiveopsEventEngine, &LiveopsEventEngine::ProductsUpdated),
        On(&M::VoucherEngine, &VoucherEngine::UpdateGlobalInbox),
        On(&M::FriendEngine, &FriendEngine::FollowPlayerRoutine),
        On(&M::LiveopsEventEngine, &LiveopsEventEngine::UpdateLiveopsEvents),
        On(&M::ConfigEventEngine, &ConfigEventEngine::UpdateConfigEvents),
        On(&M::LiveopsEventEngine, &LiveopsEventEngine::SummonsUpdated),
        On(&M::LiveopsEventEngine, &LiveopsEventEngine::TargetGroupsUpdated),
        On(&M::LiveopsEventEngine, &LiveopsEventEngine::ShopElementsUpdated),
        On(&M::LiveopsEventEngine, &LiveopsEventEngine::HeroCardOffersUpdated),
        On(&M::MazeEngine, &MazeEngine::HandleMazeAction),
        On(&M::MazeShopEngine, &MazeShopEngine::HandleMazeShopEvent),
        On(&M::AccountEngine, &AccountEngine::VerifyServerConnectionResponse),
        On(&M::RuneEngine, &RuneEngine::CraftRuneResponse),
        On(&M::RuneEngine, &RuneEngine::ResetRuneBonusResponse),
        On(&M::RuneEngine, &RuneEngine::ResetRuneResponse),
        On(&M::SimulationEngine, &SimulationEngine::SimulateDungeonResponse),
        On(&M::CraftEngine, &CraftEngine::CraftSuperiorHeroResponse),
        On(&M::CraftEngine, &CraftEngine::CraftRandomHeroResponse),
        On(&M::CraftEngine, &CraftEngine::CraftHeroResponse),
        On(&M::DynamicEventEngine, &DynamicEventEngine::HandleDynamicEvent),
        On(&M::VoucherEngine, &VoucherEngine::VoucherClaimResponse),
        On(&M::AwakenEngine, &AwakenEngine::AwakenHeroResponse),
        On(&M::DailyQuestEngine, &DailyQuestEngine::DailyQuestsInit),
        On(&M::DailyQuestEngine, &DailyQuestEngine::DailyQuestStatesUpdated),
        On(&M::DailyQuestEngine, &DailyQuestEngine::DailyQuestClaimResponse),
        On(&M::DailyQuestEngine, &DailyQuestEngine::DailyBoostClaimResponse),
    };
    return handlers;
}

static Routine Handle(Metagame& metagame, const GameAction& action) {
    for (auto& handler : Handlers())
        if (auto routine = handler(metagame, action)) return routine;
    // For a reference to a polymorphic object typeid gives the type it really has, so the log
    // names the concrete action and not GameAction. The action is dropped after this, as it has
    // left the queue already.
    EngineLog.Error("Unhandled action {0}", TypeName(typeid(action)));
    return Routine();
}

// Deals with at most one action per run, so it has to be started again for the next. It can also
// end without an action, when a dungeon is current.
Routine Metagame::MetagameRoutine() {
    while (Game.ActionQueue.empty()) {
        auto posted = Events.GetEvents();
        for (auto& event : posted) co_yield event;
        // Tested after the events, so those fetched in this pass still go out before the routine
        // ends. An action that came in while they were yielded stays in the queue, because the
        // loop is left here before the queue is looked at again.
        if (!DungeonEngine->CurrentDungeonId.IsEmpty()) co_return;
        // Gives control back for this round; without it the loop would spin on an empty queue and
        // not let the caller run.
        co_yield Nothing;
    }
    auto action = Game.ActionQueue.front();                                 // lives until its handler has ended
    // Removed before the handler is called, so a handler that looks into the queue doesn't find
    // its own action there.
    Game.ActionQueue.pop_front();
    auto reaction = Handle(*this, *action);
    if (reaction) co_yield std::move(reaction);
}

}
