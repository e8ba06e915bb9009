/*
 * Handles hero donations within the guild from the player's side: asking for them, giving them,
 * collecting them, and counting them per week. The list of requests is filled from server records
 * by CreateOrUpdateFuseRequest, and the other methods reach an entry through FindFuseRequest.
 * Posting adds nothing to that list; the player's own request shows up once the server's record
 * arrives. Donating and collecting change the player at once and then report it, handing
 * SendChange a state taken before the first change. The preview methods and Donate share the same
 * arithmetic, so what is shown beforehand matches what is paid.
 */
#include "engine/rules/guild/guild_fuse_engine.h"

#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/hero_data.h"
#include "engine/foundation/clock.h"
#include "engine/game/metagame.h"
#include "engine/messages/actions.h"
#include "engine/messages/game_events.h"
#include "engine/player/friend.h"
#include "engine/player/hero.h"
#include "engine/player/hero_collection.h"
#include "engine/player/player.h"
#include "engine/player/records.h"
#include "engine/rules/events/achievement_engine.h"
#include "engine/rules/guild/guild_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/heroes/sacrifices.h"
#include "protocol/messages.h"

namespace Qor::Engine {

GuildFuseEngine::GuildFuseEngine(Engine::Metagame& metagame) : RuleEngine(metagame) {}

GuildFuseEngine::~GuildFuseEngine() = default;

// --- requests ---

std::shared_ptr<FuseRequest> GuildFuseEngine::FindFuseRequest(const PlayerId& requester) const {
    // The projection reads RequesterId through each shared pointer, so the list must hold no null
    // entries. The first match is the only one, because CreateOrUpdateFuseRequest updates or
    // replaces a member's known entry instead of adding a second.
    auto found = std::ranges::find(requests, requester, &FuseRequest::RequesterId);
    return found == requests.end() ? nullptr : *found;
}

HeroId GuildFuseEngine::GuildFuseRequestHeroId() const {
    auto own = FindFuseRequest(player.Id());
    return own ? own->HeroId : HeroId();
}

// Completion is not looked at: an entry leaves the list only by collecting, by a newer record of
// the same member, by a fresh list or by ForgetFuseRequests.
bool GuildFuseEngine::HasActiveFuseRequest() const { return FindFuseRequest(player.Id()) != nullptr; }

int64_t GuildFuseEngine::MilliSecondsUntilNextGuildFuseRequest() const {
    int64_t last = player.GuildFuseLastRequested();
    // Without a recorded time there is nothing to wait for.
    if (last <= 0) return 0;
    // With a cooldown of 60 minutes and a request made 45 minutes ago, 15 minutes remain, which is
    // 900000. Once the cooldown is over the difference turns negative and is raised to 0.
    return std::max<int64_t>(0, last + conf.globals->GuildFuseRequestCooldownMinutes * MinuteMs - clock.Time());
}

void GuildFuseEngine::GuildFuseRequestPost(const HeroId& heroId) {
    auto& guild = *metagame.GuildEngine;
    auto own = FindFuseRequest(player.Id());
    // The player's own request blocks a new one only while it is incomplete.
    if (heroId.IsEmpty() || !guild.IsGuildMember() || (own && !own->IsComplete(conf, clock))) return;
    if (MilliSecondsUntilNextGuildFuseRequest() > 0) return;

    auto scope = callbacks.UseTrackingInstance(TrackingInstance::fuse_request_create);
    callbacks.Metrics().TrackSocialGuild("fuse_request_create", guild.GetGuildId(), guild.GetGuildMemberCount(), "");
    auto& hero = metagame.HeroEngine->GetHero(heroId);
    // Must come before MarkFuseLastRequested, which already changes the player.
    auto before = player.StateBefore();
    player.MarkFuseLastRequested(0);
    Pb::Messages::C2S_GuildFuseRequest request;
    request.GuildId = guild.GetGuildId();
    request.HeroId = heroId.StringValue();
    request.HeroDataId = hero.HeroDataId.StringValue();
    request.HeroLevel = hero.Level;
    // The target comes from the player's progression at this moment and travels with the request;
    // donors later read it from the request, not from their own progression.
    request.RequiredExperience = player.CurrentPlayerProgressionData().GuildFuseRequestExpLimit;
    request.Time = Now();
    SendChange(std::move(before), std::move(request));
    Post(std::make_shared<GuildFuseRequestEvent>());
}

// --- what a donation brings ---

int32_t GuildFuseEngine::DonatedExperience(const FuseRequest& request, const std::vector<HeroId>& heroes) const {
    // If the data of the hero to be fed is not found, no donated hero counts as related and each
    // gives its plain experience.
    auto* fed = conf.heroes.Find(request.HeroDataId);
    int32_t experience = 0;
    for (auto& id : heroes) {
        auto& hero = metagame.HeroEngine->GetHero(id);
        bool related = fed && HasAny(hero.Elements(), fed->Elements);
        // The fraction is cut off for each hero, not for the sum: two related heroes worth 75 each
        // give 112 + 112 = 224, not 225.
        experience += int32_t((related ? 1.5f : 1.0f) * float(hero.GetFusionExp()));
    }
    return experience;
}

int32_t GuildFuseEngine::GuildFuseRequestDonatedExp(const PlayerId& requester, const std::vector<HeroId>& heroes) const {
    auto request = FindFuseRequest(requester);
    return request ? DonatedExperience(*request, heroes) : 0;
}

int32_t GuildFuseEngine::GuildFuseRequestDonationSellPrice(const std::vector<HeroId>& heroes) const {
    int32_t gold = 0;
    // Donate pays out through this same sum, so it must run while the heroes can still be looked
    // up.
    for (auto& hero : heroes) gold += metagame.HeroEngine->GetHero(hero).SellPrice();
    return gold;
}

int32_t GuildFuseEngine::GetHeroBaseGuildPoints(int32_t stars) const {
    auto& globals = *conf.globals;
    switch (stars) {
    case 2: return globals.GuildFuse2StarBaseGuildPoints;
    case 3: return globals.GuildFuse3StarBaseGuildPoints;
    case 4: return globals.GuildFuse4StarBaseGuildPoints;
    // Any count other than 2, 3 or 4 is paid as one star.
    default: return globals.GuildFuse1StarBaseGuildPoints;
    }
}

int32_t GuildFuseEngine::GuildPoints(const std::vector<HeroId>& heroes, int32_t experience, int32_t requiredExperience) const {
    int32_t points = 0, experienceForPoint = conf.globals->GuildFuseGuildPointExpRequirement;
    for (auto& hero : heroes) points += GetHeroBaseGuildPoints(metagame.HeroEngine->GetHero(hero).HeroData().Stars);
    // Experience beyond the whole requirement earns no points, and the division drops the
    // remainder. With 1250 experience, a requirement of 1000 and 300 per point, the heroes' base
    // points grow by 1000 / 300 = 3. A configured 0 switches this part off and avoids dividing by
    // zero.
    return experienceForPoint == 0 ? points : points + std::min(experience, requiredExperience) / experienceForPoint;
}

int32_t GuildFuseEngine::GuildFuseRequestDonationGuildPoints(const PlayerId& requester, const std::vector<HeroId>& heroes) const {
    auto request = FindFuseRequest(requester);
    // Without a request only the base points of the heroes remain, as both experience values are
    // 0.
    return request ? GuildPoints(heroes, DonatedExperience(*request, heroes), request->RequiredExperience) : GuildPoints(heroes, 0, 0);
}

// --- donating ---

bool GuildFuseEngine::IsLargeDonation(const PlayerId& requester, const std::vector<HeroId>& heroes) const {
    auto request = FindFuseRequest(requester);
    // Compares with one and a half times what is still missing, counted as at least 100 so that a
    // nearly full request does not raise the question for small gifts. With 1000 required and 400
    // received, 600 are missing and 900 is large; with 20 missing, the limit is 150.
    return request && float(DonatedExperience(*request, heroes)) >=
                          float(std::max(100, request->RequiredExperience - request->DonatedExperience)) * 1.5f;
}

bool GuildFuseEngine::GuildFuseRequestDonate(const PlayerId& requester, const std::vector<HeroId>& heroes, bool force) {
    auto request = FindFuseRequest(requester);
    // A hero must still belong to the player and be in no party. One that fails this stops the
    // whole donation, not just its own part.
    auto isFree = [&](const HeroId& hero) { return player.HeroCollection().HasHero(hero) && !IsInAnyParty(metagame, hero); };
    if (heroes.empty() || !request || !std::ranges::all_of(heroes, isFree)) return false;      // the question may be answered late
    // A member can give to the same request once only; this is tested before completion, so a
    // donor who returns to a full request is told that he has already donated.
    bool donated = std::ranges::find(request->DonatorIds, player.Id()) != request->DonatorIds.end();
    if (donated) Refuse("Guild.FuseRequest.AlreadyDonated");
    else if (request->IsComplete(conf, clock)) Refuse("Guild.FuseRequest.AlreadyCompleted");
    else if (metagame.GuildEngine->IsGuildMember()) {
        if (!force && IsLargeDonation(requester, heroes)) {
            auto question = Info("Guild.FuseRequest.LargeDonation");
            std::string names;
            for (auto& hero : heroes) names += metagame.HeroEngine->GetHero(hero).Name() + "\n";
            question->DescriptionVariables = {names};
            // The answer comes after this call has returned, so the lambda copies the requester
            // and the heroes instead of keeping references. It runs every check again and looks
            // the request up anew; only the question is skipped. The engine itself is held by a
            // plain pointer and must outlive the question.
            question->Calls.push_back([=, this] { GuildFuseRequestDonate(requester, heroes, true); });
            Post(question);
            return false;
        }
        Donate(*request, heroes);
    }
    return true;
}

void GuildFuseEngine::Donate(FuseRequest& request, const std::vector<HeroId>& heroes) {
    const Econ econ{TrackingSource::guild, "donate"};
    auto& guild = *metagame.GuildEngine;
    auto scope = std::make_optional(callbacks.UseTrackingInstance(TrackingInstance::fuse_request_donate));
    // Has to precede the loop below, which takes the heroes away from the player.
    auto before = player.StateBefore();
    callbacks.Metrics().TrackSocialGuild("fuse_request_donate", guild.GetGuildId(), guild.GetGuildMemberCount(),
                                         request.RequesterId.StringValue());

    Pb::Messages::C2S_GuildFuseDonate donate;
    donate.Donation = std::make_shared<Pb::Game::GuildFuseDonation>();
    donate.Donation->DonatorId = player.Id().StringValue();
    // Experience, gold and points are all worked out before the loop, because each looks the
    // heroes up by id and the loop removes them.
    donate.Donation->DonatedExperience = DonatedExperience(request, heroes);
    auto donated = std::make_shared<GuildFuseDonateEvent>();
    donated->RequesterId = request.RequesterId;
    donated->Gold = GuildFuseRequestDonationSellPrice(heroes);
    donated->GuildPoints = GuildPoints(heroes, donate.Donation->DonatedExperience, request.RequiredExperience);
    for (auto& id : heroes) {
        auto& hero = metagame.HeroEngine->GetHero(id);
        auto& record = *donate.Donation->DonatedHeroes.emplace_back(std::make_shared<Pb::Game::GuildFuseDonatedHero>());
        record.HeroDataId = hero.HeroDataId.StringValue();
        record.HeroLevel = hero.Level;
        donate.HeroIds.push_back(id.StringValue());
        // Comes last in the loop, since the record above still reads the hero's data id and level.
        player.HeroCollection().RemoveHero(id, econ);
    }
    player.GiveGuildPoints(donated->GuildPoints, econ);
    player.GiveGold(donated->Gold, econ);
    // Counts donations, not heroes: giving three heroes at once adds 1 here, while the achievement
    // below advances by 3.
    player.SetGuildDonationCount(player.GuildDonationCount() + 1);
    // Entered locally so that a second donation is refused without waiting for the server's next
    // record.
    request.DonatorIds.push_back(player.Id());                              // what it has received by now comes from the server

    donate.GuildId = guild.GetGuildId();
    donate.RequesterId = request.RequesterId.StringValue();
    donate.RequiredExperience = request.RequiredExperience;
    donate.Time = Now();
    SendChange(std::move(before), std::move(donate));
    Post(donated);
    // Ends the tracking of the donation before the achievements advance, so that their progress is
    // not tracked as part of it. This is why the scope sits in an optional.
    scope.reset();
    metagame.AchievementEngine->ProgressAllValid("Donate", int32_t(heroes.size()), econ.Source, econ.Action);
}

// --- collecting ---

void GuildFuseEngine::GiveDonatedExperience(const FuseRequest& request, Hero& hero, HeroFuseData& data) {
    // The hero's maximum level is passed as the limit. This must run before the advancement below
    // is built, which reports the experience and level that result.
    data.LevelsGained = hero.GiveExp(data.ExperienceGained, hero.GetMaxLevel());
    for (auto& donated : request.DonatedHeroes) {
        // The two lists run in parallel: the same index gives the data id and the level of one
        // donated hero.
        data.ConsumeHeroDataIds.push_back(donated.HeroDataId);
        data.ConsumeHeroLevels.push_back(donated.HeroLevel);
    }
    Advancement advancement{data.ExperienceGained, hero.Experience, data.LevelsGained, hero.Level};
    callbacks.Metrics().TrackProgressionCard(TrackingSource::guild, "donation_accept", hero.HeroDataId, advancement, hero.Id, 0,
                                             hero.HeroData().Stars);
    callbacks.Metrics().TrackActivity("character_progression", "");
}

std::optional<HeroFuseData> GuildFuseEngine::GuildFuseRequestCollect() {
    auto request = FindFuseRequest(player.Id());
    // An empty result also comes back further down when the hero no longer exists, although the
    // request is then closed all the same.
    if (!request || !request->IsComplete(conf, clock)) return std::nullopt;
    auto before = player.StateBefore();
    auto scope = callbacks.UseTrackingInstance(TrackingInstance::fuse_request_collect);
    std::optional<HeroFuseData> data;
    if (auto* hero = metagame.HeroEngine->TryGetHero(request->HeroId)) {    // unless it was sold in an earlier session
        data.emplace();
        data->HeroId = hero->Id;
        // Read before GiveDonatedExperience changes the hero, so that the result holds the
        // starting point.
        data->InitialExperience = hero->Experience;
        data->ExperienceGained = request->DonatedExperience;
        data->ReturnScreen = ScreenType::MainMenuNavigation;
        data->ReturnScreenTab = 4;                                          // the guild's
        if (data->ExperienceGained > 0) GiveDonatedExperience(*request, *hero, *data);
        data->SuccessMultiplier = metagame.FusionEngine->GetRandomSuccessMultiplier(hero->Id);         // for the show alone
    }
    // The local shared pointer is a copy, so it keeps the request alive and stays a valid value to
    // compare with while the list shifts. This runs with or without the hero; otherwise the
    // request would stay collectable here.
    std::erase(requests, request);
    SendChange(std::move(before), Pb::Messages::C2S_GuildFuseCollect{.GuildId = metagame.GuildEngine->GetGuildId()});
    return data;
}

// --- what the server tells ---

std::shared_ptr<FuseRequest> GuildFuseEngine::CreateOrUpdateFuseRequest(const Pb::Game::GuildFuseRequest& record) {
    auto known = FindFuseRequest(PlayerId(record.RequesterId.Get()));
    // A record with the same or an earlier creation time belongs to the known request, so that
    // object is updated in place and whoever holds it sees the change.
    if (known && TimeOf(record.CreatedAt) <= known->CreatedAt) {
        known->Update(record);
        return known;
    }
    // A later creation time means a new request, which gets a new object; holders of the old one
    // keep it unchanged. When no entry was known, the pointer is null and nothing is erased.
    std::erase(requests, known);                                            // over, and its member has asked anew
    return requests.emplace_back(std::make_shared<FuseRequest>(record, player.Id()));
}

Routine GuildFuseEngine::GuildFuseRequestsInitialized(const GuildFuseRequestsInitAction& action) {
    // The records replace the whole list, so requests that the server no longer sends disappear.
    requests.clear();
    for (auto& record : action.FuseRequests) CreateOrUpdateFuseRequest(*record);
    auto event = std::make_shared<GuildFuseRequestsInitializedEvent>();
    event->FuseRequests = requests;
    co_yield event;
}

Routine GuildFuseEngine::GuildFuseRequestUpdated(const GuildFuseRequestUpdateAction& action) {
    // An update without a record ends here, with no event.
    if (!action.FuseRequest) co_return;
    auto event = std::make_shared<GuildFuseRequestUpdatedEvent>();
    event->FuseRequest = CreateOrUpdateFuseRequest(*action.FuseRequest);
    co_yield event;
}

// --- the weekly count ---

void GuildFuseEngine::RefreshGuildDonationCountResetAtTimestamp() {
    int64_t last = player.GuildDonationCountLastReset();
    // Derived from the last reset, not from the current time, so a Monday that passed while the
    // player was away lies in the past and the reset falls due at once.
    guildDonationResetAt = NextGameMonday(last, 0);
    EngineLog.Debug("Set next guild donation count refresh to {0}, last reset was {1}", guildDonationResetAt, DateOf(last));
}

int64_t GuildFuseEngine::MilliSecondsUntilGuildDonationsCountReset() {
    // A negative value means not worked out yet; afterwards the stored time is used until a reset
    // renews it.
    if (guildDonationResetAt < 0) RefreshGuildDonationCountResetAtTimestamp();
    return std::max<int64_t>(0, guildDonationResetAt - clock.Time());
}

void GuildFuseEngine::ResetGuildDonationCounts() {
    if (MilliSecondsUntilGuildDonationsCountReset() > 0) return;
    EngineLog.Debug("Resetting guild donation counts {0} now {1}", player.GuildDonationCountLastReset(), clock.Time());
    auto before = player.StateBefore();
    player.SetGuildDonationCount(0);
    player.MarkGuildDonationCountLastReset();
    SendChange(std::move(before), Pb::Messages::C2S_GuildDonationsReset{.Time = Now()});
    // Must follow the marking of the reset, from which the next date is derived. With the old date
    // kept, each further call would reset the count again.
    RefreshGuildDonationCountResetAtTimestamp();
}

}
