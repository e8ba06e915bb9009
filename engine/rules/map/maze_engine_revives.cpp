/*
 * Lets a player ask the guild to bring back a dead maze hero, lets members donate items towards
 * it, and revives the hero once enough heal has come in. The records live in reviveRequests, which
 * local calls change at once and messages from the server replace or extend. A request goes from
 * TryRequestHeroRevive through donations to TryClaimHeroRevive, which ends it by setting Claimed.
 * If the server turns a new request down, the result handler undoes the local record and the
 * cooldown from sentReviveRequest and previousMazeReviveLastRequested.
 */
#include "core/log.h"
#include "core/plain_text.h"
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/hero_data.h"
#include "engine/config/rune_data.h"
#include "engine/foundation/clock.h"
#include "engine/foundation/str.h"
#include "engine/game/metagame.h"
#include "engine/messages/actions.h"
#include "engine/messages/game_events.h"
#include "engine/player/hero.h"
#include "engine/player/hero_collection.h"
#include "engine/player/player.h"
#include "engine/player/records.h"
#include "engine/rules/guild/friend_engine.h"
#include "engine/rules/guild/guild_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/map/maze_engine.h"
#include "protocol/messages.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace Qor::Engine {

using Request = Pb::Game::MazeReviveRequest;
using RequestState = Request::RequestState;

// --- requests ---

std::vector<std::shared_ptr<Request>> MazeEngine::GetReviveRequests() const {
    auto maze = GetCurrentMazeId();
    std::vector<std::shared_ptr<Request>> open;
    // Requests from earlier mazes, claimed ones and those of players who have left the guild stay
    // in reviveRequests, so they are filtered out on each call.
    for (auto& request : reviveRequests)
        if (request->MazeId == maze.StringValue() && request->Status == RequestState::InProgress &&
            metagame.GuildEngine->IsGuildMember(request->RequesterId))
            open.push_back(request);
    return open;
}

// The player's own request, or null. There is at most one to find, because TryRequestHeroRevive
// refuses while one is active. The pointer is the record in the list itself, so changing it
// changes the list.
std::shared_ptr<Request> MazeEngine::GetActiveReviveRequest() const {
    if (!metagame.GuildEngine->IsGuildMember()) return nullptr;
    auto maze = GetCurrentMazeId();
    auto own = player.Id();
    for (auto& request : reviveRequests)
        if (request->RequesterId == own.StringValue() && request->MazeId == maze.StringValue() &&
            request->Status == RequestState::InProgress)
            return request;
    return nullptr;
}

// Donations are added whole, so the sum may pass the goal: 120 of 100 counts as completed.
bool MazeEngine::IsReviveRequestCompleted(const Request& request) { return request.ReceivedHeal >= request.RequiredHeal; }

bool MazeEngine::IsReviving(const HeroId& hero) const {
    auto request = GetActiveReviveRequest();
    return request && request->HeroId == hero.StringValue();
}

// IsReviving has to come first: it proves that there is an active request before the pointer is
// dereferenced.
bool MazeEngine::IsRevived(const HeroId& hero) const { return IsReviving(hero) && IsReviveRequestCompleted(*GetActiveReviveRequest()); }

// Received heal first, then required heal. A hero without an active request gives {0, 0}, so check
// before dividing.
std::pair<int32_t, int32_t> MazeEngine::ReviveProgress(const HeroId& hero) const {
    if (!IsReviving(hero)) return {0, 0};
    auto request = GetActiveReviveRequest();
    return {request->ReceivedHeal, request->RequiredHeal};
}

// By the stars that the kind has before it evolves.
int32_t MazeEngine::HeroReviveHealRequired(const HeroDataId& hero) const {
    auto& globals = *conf.heroGlobals;
    const int32_t required[] = {globals.OneStarReviveHealRequired,  globals.TwoStarReviveHealRequired,  globals.ThreeStarReviveHealRequired,
                                globals.FourStarReviveHealRequired, globals.FiveStarReviveHealRequired, globals.SixStarReviveHealRequired};
    int32_t stars = conf.heroes.At(hero).Stars;
    // Guards the array below, where one star is index 0 and six stars index 5.
    if (stars < 1 || stars > 6) throw std::logic_error(Format("HeroReviveHealRequired not implemented for {0} star heroes!", stars));
    return required[stars - 1];
}

void MazeEngine::RefuseWithWayToGuild() {
    auto refusal = Info("Maze.RequestRevive.NotGuildMember");
    refusal->Calls = {[this] { Post(std::make_shared<GoToGuildEvent>()); }};
    Post(refusal);
}

// --- asking the guild ---

bool MazeEngine::TryRequestHeroRevive(const HeroId& hero, std::function<void()> callback, bool force) {
    // Runs twice for one request. Without force it ends by posting a question and returns false;
    // the question's call comes back with force set and passes all checks again, as the maze, the
    // hero or the cooldown may have changed meanwhile. Only the forced pass can return true.
    EngineLog.Debug("TryRequestHeroRevive: {0}", hero);
    auto refuse = [&](std::string_view notification, std::vector<Value> variables = {}) {
        Refuse(notification, std::move(variables));
        return false;
    };
    if (!IsCurrentMazeValid()) return refuse("Maze.NoActiveMaze");
    if (!metagame.GuildEngine->IsGuildMember()) {
        RefuseWithWayToGuild();
        return false;
    }
    auto maze = GetCurrentMazeId();
    // More than the time limit has to be left; exactly the limit is already too late.
    if (SecondsUntilMazeEnd(maze) <= conf.globals->MazeEndBattleTimeLimit) return refuse("Maze.EndingOrEnded");
    if (!player.HeroCollection().HasHero(hero)) return refuse("Maze.RequestRevive.HeroNotOwned");
    if (!IsDead(hero)) return refuse("Maze.RequestRevive.HeroNotDead");
    if (GetActiveReviveRequest()) return refuse("Maze.RequestRevive.ActiveRequest");
    int32_t hours = conf.globals->MazeReviveRequestCooldownHours;
    // With a cooldown of 20 hours and a request 5 hours ago, 15 hours are left and the player is
    // told so.
    if (int64_t left = hours * HourMs - (clock.Time() - player.MazeReviveLastRequested()); left > 0) {
        std::string text;
        return refuse("Maze.RequestRevive.Cooldown",
                      {Str::AppendFormatToTime(text, metagame, int32_t(left / 1000), true, false, Str::TimeFormat::TwoSignificant)});
    }
    // Still holds when the server has replaced the list meanwhile and the check for an active
    // request no longer sees the one being sent.
    if (sentReviveRequest) return refuse("Maze.RequestRevive.Sending");
    auto& data = metagame.HeroEngine->GetHero(hero);
    if (!force) {
        auto question = Info("Maze.RequestRevive", {hours, data.Name()});
        // Copies the hero id and the callback, since the references passed in may be gone when the
        // question is answered.
        question->Calls = {[=, this] { TryRequestHeroRevive(hero, callback, true); }};
        Post(question);
        return false;
    }

    auto before = player.StateBefore();
    auto request = std::make_shared<Request>();
    request->CreatedAt = Now();
    request->MazeId = maze.StringValue();
    request->RequesterId = player.Id().StringValue();
    request->HeroId = hero.StringValue();
    request->HeroDataId = data.HeroDataId.StringValue();
    request->RequiredHeal = HeroReviveHealRequired(data.HeroDataId);
    // Has to be read before the next line overwrites it; a refusal by the server restores this
    // time.
    previousMazeReviveLastRequested = player.MazeReviveLastRequested();
    player.MarkMazeReviveLastRequested();
    // The list and sentReviveRequest share one object, which lets the result handler find it again
    // by pointer.
    reviveRequests.push_back(request);
    sentReviveRequest = request;
    SendChange(std::move(before),
               Pb::Messages::C2S_MazeReviveRequest{.GuildId = metagame.GuildEngine->GetGuildId(), .Request = request, .Time = Now()});
    // Called as soon as the request is sent, without waiting for the server's result.
    callback();
    return true;
}

void MazeEngine::Handle(const MazeReviveRequestResultAction& action) {
    using Result = Pb::Messages::S2C_MazeReviveRequestResult::ResultCode;
    auto result = Result(action.Result);
    EngineLog.Debug("HandleReviveRequestResult: {0}", result);
    // Cleared whatever the result, or the player could not send another request.
    auto refused = std::exchange(sentReviveRequest, nullptr);
    if (result == Result::Success) return;
    auto before = player.StateBefore();
    // Gives the player the old cooldown back, so a refused request does not cost the waiting time.
    player.SetMazeReviveLastRequested(previousMazeReviveLastRequested);
    std::erase(reviveRequests, refused);                                    // others may have arrived since
    SendChange(std::move(before),
               Pb::Messages::C2S_MazeReviveRequestFail{.LastReviveRequested = CreateTimestamp(previousMazeReviveLastRequested)});
    Post(std::make_shared<GuildFeedUpdatedEvent>());
    // Other failure codes are rolled back without a notification.
    if (result == Result::NotMember) RefuseWithWayToGuild();
    if (result == Result::MazeNotActive) Refuse("Maze.EndingOrEnded");
    if (result == Result::NotAllowed) Refuse("Maze.RequestRevive.NotAllowed");
}

// --- helping a member ---

bool MazeEngine::TryDonateToReviveRequest(const PlayerId& requester, const ItemDataId& item) {
    // Returns without a notification here, unlike the refusals below.
    if (!metagame.GuildEngine->IsGuildMember()) return false;
    auto refuse = [&](std::string_view notification) {
        Refuse(notification);
        return false;
    };
    if (item.IsEmpty()) return refuse("Maze.ReviveDonate.NoItem");
    int32_t count = player.GetItemCount(item);
    if (count < 1) return refuse("Maze.ReviveDonate.NotEnoughItems");
    // Equipped items are part of the count: with 3 owned and 3 equipped none is free to give.
    if (count - player.GetEquippedItemCount(item) < 1) return refuse("Maze.ReviveDonate.ItemsEquipped");
    auto own = player.Id();
    if (requester == own) return refuse("Maze.ReviveDonate.OwnRequest");
    // Searches only open requests of the current maze by guild members, so an ended or claimed one
    // is not found.
    auto request = FindRecord(GetReviveRequests(), &Request::RequesterId, requester);
    if (!request) return refuse("Maze.ReviveDonate.NoRequest");
    // Each player can give one item per request.
    if (FindRecord(request->Donations, &Pb::Game::MazeReviveDonation::DonatorId, own)) return refuse("Maze.ReviveDonate.AlreadyDonated");

    auto before = player.StateBefore();
    auto& data = conf.items.At(item);
    player.RemoveItem(item);
    player.GiveGuildPoints(data.MazeReviveGuildPoints, {TrackingSource::guild, "revive_donate"});
    auto donation = std::make_shared<Pb::Game::MazeReviveDonation>();
    donation->DonatorId = own.StringValue();
    donation->ItemId = item.StringValue();
    request->Donations.push_back(donation);
    // Counted at once. An update from the server replaces the whole record instead of adding to
    // it, so this heal is not counted twice.
    request->ReceivedHeal += data.MazeReviveHeal;
    Pb::Messages::C2S_MazeReviveDonate sent;
    sent.GuildId = metagame.GuildEngine->GetGuildId();
    sent.RequesterId = requester.StringValue();
    sent.Donation = donation;
    SendChange(std::move(before), std::move(sent));
    return true;
}

// --- the hero comes back ---

bool MazeEngine::TryClaimHeroRevive() {
    auto refuse = [&](std::string_view notification, std::vector<Value> variables = {}) {
        Refuse(notification, std::move(variables));
        return false;
    };
    if (!metagame.GuildEngine->IsGuildMember()) return refuse("Maze.ReviveClaim.NotInGuild");
    auto request = GetActiveReviveRequest();
    if (!request) return refuse("Maze.ReviveClaim.NoRequest");
    if (!IsReviveRequestCompleted(*request)) {
        // Keeps the division below from a divisor of zero.
        if (request->RequiredHeal < 1) return false;
        // Rounded down, so that 199 of 200 heal shows 99 percent and not 100.
        return refuse("Maze.ReviveProgress", {double(std::floor(float(request->ReceivedHeal) / float(request->RequiredHeal) * 100))});
    }
    HeroId hero(request->HeroId.Get());
    // The hero may have left the collection since the request was made.
    if (!player.HeroCollection().HasHero(hero)) return refuse("Maze.ReviveClaim.InvalidHero");
    auto before = player.StateBefore();
    player.SetMazeHeroesAlive({hero});
    // From here on GetActiveReviveRequest passes over the record, so it cannot be claimed again.
    request->Status = RequestState::Claimed;
    SendChange(std::move(before), Pb::Messages::C2S_MazeReviveClaim{.GuildId = metagame.GuildEngine->GetGuildId()});
    return true;
}

// --- what the server tells ---

std::string MazeEngine::NameOfPlayer(const std::string& id) const {
    auto info = metagame.FriendEngine->TryGetPlayerInfo(id);
    return info ? AsPlainText(info->Name.Get()) : metagame.GetLocalization("word.unknown");
}

void MazeEngine::Handle(const MazeReviveRequestsInitAction& action) {
    // Replaces the whole list, local records included, and announces no donations.
    reviveRequests = action.Requests;
    Post(std::make_shared<GuildFeedUpdatedEvent>());
}

void MazeEngine::Handle(const MazeReviveRequestUpdateAction& action) {
    auto& update = action.Request;
    if (!update) return;
    auto maze = GetCurrentMazeId();
    // Matches by requester and maze, whatever the hero or status, and searches from the back. A
    // member's later request thus takes the place of the latest one known.
    auto known = std::find_if(reviveRequests.rbegin(), reviveRequests.rend(), [&](auto& request) {
        return request->RequesterId == update->RequesterId && request->MazeId == maze.StringValue();
    });
    if (known == reviveRequests.rend()) reviveRequests.push_back(update);
    else {
        // The former record is kept just long enough to tell how many donations the player already
        // knew: with 2 before and 5 now, the last three donors are announced.
        auto former = std::exchange(*known, update);
        if (update->RequesterId == player.Id().StringValue()) AnnounceDonations(*update, former->Donations.size());
    }
    Post(std::make_shared<GuildFeedUpdatedEvent>());
}

// Names as "first, second and third".
void MazeEngine::AnnounceDonations(const Request& request, size_t known) const {
    // Besides saving work, this makes sure that names is not empty when its last entry is taken
    // below.
    if (request.Donations.size() <= known) return;
    std::vector<std::string> names;
    for (size_t i = known; i < request.Donations.size(); i++) names.push_back(NameOfPlayer(request.Donations[i]->DonatorId));
    std::string last = std::move(names.back());
    names.pop_back();
    // A single name stands alone; the word for "and" is put only before the last of several.
    std::string text = names.empty() ? last : Str::Join(names) + Format(" {0} ", metagame.GetLocalization("word.and")) + last;
    Tell(IsReviveRequestCompleted(request) ? "Maze.ReviveDonationReceivedCompleted" : "Maze.ReviveDonationReceived", {text});
}

}
