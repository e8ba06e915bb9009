/*
 * Keeps a friend's record and the hero he lends in step with what the server sends, and tracks
 * guild requests for heroes to feed. Both Refresh overloads set the status and honor, then hand
 * the public info to InitializeInfo, which decides whether the current hero stays or CreateHero
 * puts another into the hero table. A fuse request takes its fixed part once in the constructor,
 * while Update replaces the donations each time.
 */
#include "engine/player/friend.h"

#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/foundation/clock.h"
#include "engine/foundation/services.h"
#include "engine/game/metagame.h"
#include "engine/player/hero.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/heroes/party_engine.h"
#include "protocol/game.h"

#include <utility>

namespace Qor::Engine {

// --- the hero that a friend lends ---

static Pb::Game::PvPHero DummyHero(const HeroDataId& kind) {
    Pb::Game::PvPHero hero;
    hero.DataId = kind.StringValue();
    hero.Level = hero.AbilityLevel = hero.ComboAbilityLevel = 1;
    hero.AlignmentId = Hero::NeutralAlignment.StringValue();
    return hero;
}

static Pb::Game::PvPHero LeaderHero(const Pb::Game::PublicPlayerInfo& info) {
    Pb::Game::PvPHero hero;
    hero.DataId = info.LeaderHeroDataId;
    hero.Level = info.LeaderHeroLevel;
    hero.AbilityLevel = info.LeaderHeroAbilityLevel;
    hero.ComboAbilityLevel = info.LeaderHeroComboAbilityLevel;
    hero.AlignmentId = info.LeaderHeroAlignmentId;
    hero.Runes = info.LeaderHeroRunes;
    hero.AwakenState = info.LeaderHeroAwakenState;
    return hero;
}

static bool SameSkill(const Pb::Game::AwakenSkillState* a, const Pb::Game::AwakenSkillState* b) {
    // With a null on either side the pointers are equal only if both are null, so two empty slots
    // match and an empty one differs from a filled one.
    if (!a || !b) return a == b;
    return a->Id.Get() == b->Id.Get() && a->Rank == b->Rank;
}

static bool SameSkills(const Pb::Game::AwakenState* a, const Pb::Game::AwakenState* b) {
    if (!a || !b) return a == b;
    return SameSkill(a->Slot1.get(), b->Slot1.get()) && SameSkill(a->Slot2.get(), b->Slot2.get()) &&
           SameSkill(a->Slot3.get(), b->Slot3.get());
}

// Other runes alone make no new hero: he goes on with those that he had.
static bool IsSameHero(const Hero& hero, const Pb::Game::PvPHero& leader) {
    // Any difference here makes the caller build a new hero under a new id, so a field left out of
    // this comparison would not reach the lent hero when it alone changes.
    return hero.Level == leader.Level && hero.HeroDataId.StringValue() == leader.DataId.Get() &&
           hero.AbilityLevel() == leader.AbilityLevel && hero.ComboAbilityLevel() == leader.ComboAbilityLevel &&
           hero.AlignmentDataId.StringValue() == leader.AlignmentId.Get() && SameSkills(hero.AwakenState.get(), leader.AwakenState.get());
}

void Friend::CreateHero(const Pb::Game::PvPHero& hero, Metagame& metagame) {
    // Must be asked before HeroId is overwritten, since it is the old id that the party may hold.
    // Otherwise the party would go on pointing at the replaced hero.
    bool isLent = metagame.HeroEngine->IsLent(HeroId);
    HeroId = metagame.HeroEngine->Add(Hero::CreateFriendHero(metagame, hero)).Id;
    if (isLent) metagame.PartyEngine->PartyFriendHero = HeroId;             // he still goes along
}

// --- the friend ---

Friend::Friend(const FriendId& id, const HeroDataId& kind, Metagame& metagame) : Id(id), Status(FriendStatus::Dummy) {
    BecomeUnknown(kind, metagame);
}

// Leaves Status alone: a friend whose info is missing keeps the status that Refresh gave him, and
// only the constructor makes a Dummy.
void Friend::BecomeUnknown(const HeroDataId& kind, Metagame& metagame) {
    Name = "Unknown";
    Rank = 1;
    LastActive = 0;
    CreateHero(DummyHero(kind), metagame);
}

void Friend::Refresh(const Pb::Game::FriendState& state, const Pb::Game::PublicPlayerInfo* info, Metagame& metagame) {
    CooldownUntil = state.CooldownUntil;
    CollectableHonor = state.CollectableHonor;
    Status = FriendStatus::Friend;
    InitializeInfo(info, metagame);
}

void Friend::Refresh(FriendStatus status, const Pb::Game::PublicPlayerInfo* info, Metagame& metagame) {
    Status = status;
    // An inviter shows the 10 honor that accepting him brings; with any other status, honor not
    // yet collected is reset to 0. CooldownUntil is kept, as this overload has no state to take it
    // from.
    CollectableHonor = status == FriendStatus::Inviter ? HonorFromAccept : 0;
    InitializeInfo(info, metagame);
}

void Friend::InitializeInfo(const Pb::Game::PublicPlayerInfo* info, Metagame& metagame) {
    if (!info) {
        // Missing info doesn't wipe what is known: name, rank and hero stay from an earlier
        // refresh, and the placeholder is used only while there is no hero at all.
        if (HeroId.IsEmpty()) BecomeUnknown(metagame.Conf.globals->DummyReinforcementHeroIds.at(0), metagame);
        return;
    }
    Name = info->Name.Get();
    Rank = info->Rank;
    LastActive = info->LastActive;
    BetaPlayer = info->BetaPlayer;
    auto leader = LeaderHero(*info);
    if (!metagame.Conf.HeroExists(HeroDataId(leader.DataId.Get()))) {       // a newer game than this one: the hero that is there stays
        // Calls CreateHero directly because BecomeUnknown would overwrite the name, rank and
        // activity just taken from the info.
        if (HeroId.IsEmpty()) CreateHero(DummyHero(metagame.Conf.globals->DummyReinforcementHeroIds.at(0)), metagame);
        return;
    }
    // The empty check comes first so that GetHero is never asked for an empty id. An unchanged
    // leader keeps his id, so references to it stay good across refreshes.
    if (HeroId.IsEmpty() || !IsSameHero(metagame.HeroEngine->GetHero(HeroId), leader)) CreateHero(leader, metagame);
}

// Returns the honor and zeroes it in one step, so a second call gives 0 until a refresh sets it
// again.
int32_t Friend::Collect() { return std::exchange(CollectableHonor, 0); }

std::string Friend::ToString() const { return Format("[Friend: Id={0}, Name={1}, Status={2}, Rank={3}]", Id, Name, Status, Rank); }

// --- requests for heroes to feed ---

FuseRequest::FuseRequest(const Pb::Game::GuildFuseRequest& request, const PlayerId& self)
    : RequesterId(request.RequesterId.Get()), CreatedAt(request.CreatedAt ? request.CreatedAt->MillisecondsSinceEpoch : 0),
      HeroDataId(request.HeroDataId.Get()), HeroLevel(request.HeroLevel), RequiredExperience(request.RequiredExperience) {
    // For another member's request HeroId stays empty; HeroDataId and HeroLevel still describe the
    // hero.
    if (RequesterId == self) HeroId = Engine::HeroId(request.HeroId.Get());
    Update(request);
}

void FuseRequest::Update(const Pb::Game::GuildFuseRequest& request) {
    DonatedExperience = request.DonatedExperience;
    // The message carries the whole list of donations, so both lists are rebuilt; appending would
    // double them at each update.
    DonatorIds.clear();
    DonatedHeroes.clear();
    for (auto& donation : request.Donations) {
        // Somebody who donated twice appears twice. DonatedHeroes is one flat list over all
        // donations, so its indexes don't match those of DonatorIds.
        DonatorIds.emplace_back(donation->DonatorId.Get());
        for (auto& hero : donation->DonatedHeroes) DonatedHeroes.push_back({Engine::HeroDataId(hero->HeroDataId.Get()), hero->HeroLevel});
    }
}

bool FuseRequest::IsComplete(const QorConfig& conf, const IClock& clock) const {
    int64_t cooldown = conf.globals->GuildFuseRequestCooldownMinutes * MinuteMs;
    // Either enough experience or enough time completes a request, and both limits count as
    // reached when exactly met. With 100 required, 100 donated is complete at once, while 99 waits
    // for the cooldown, measured in milliseconds from CreatedAt.
    return DonatedExperience >= RequiredExperience || clock.Time() - CreatedAt >= cooldown;
}

}
