/*
 * Keeps the defence party and the editing of it. LoadPvpParty fills pvpParty from the player's
 * state and must have run before the methods that use the party without checking for it. An edit
 * works on a temporary party held by PartyEngine: BeginPvpPartyEdit starts it, the Try methods
 * change it and post events, and ConfirmPvpParty checks it. A confirmed, set or clamped party then
 * goes through InstallPvpParty, which stores it, saves it and tells the server.
 */
#include "engine/rules/arena/pvp_engine.h"

#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/hero_data.h"
#include "engine/config/tutorial_data.h"
#include "engine/game/metagame.h"
#include "engine/messages/game_events.h"
#include "engine/player/hero.h"
#include "engine/player/player.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/heroes/party_engine.h"
#include "protocol/messages.h"

namespace Qor::Engine {

// The season starts as a blank record and not as null, so that its fields can be read before the
// server has sent one.
PvPEngine::PvPEngine(Engine::Metagame& metagame) : RuleEngine(metagame), season(std::make_shared<Pb::Game::PvPSeason>()) {}

PvPEngine::~PvPEngine() = default;

bool PvPEngine::PvPEnabled() const { return conf.globals->FeaturePvPEnabled; }
bool PvPEngine::PvPUnlocked() const { return PvPEnabled() && player.PvPUnlocked(); }
int32_t PvPEngine::PvPUnlockRank() const { return conf.tutorialGlobals->PvPUnlockRank; }

// The order matters: LoadPvpParty asks whether PvP is unlocked and would otherwise load from a
// blank state.
void PvPEngine::UnlockPvP() {
    player.UnlockPvP();
    LoadPvpParty();
}

// --- the party that others fight ---

bool PvPEngine::IsPvPPartyMember(const HeroId& hero) const { return pvpParty && pvpParty->IndexOf(hero) >= 0; }
// False before a party has been loaded, whereas the power and the totals need one.
bool PvPEngine::IsPvPPartyLeader(const HeroId& hero) const { return pvpParty && pvpParty->Leader() == hero; }
int32_t PvPEngine::PvPGetPartyPower() const { return metagame.HeroEngine->GetPartyPower(pvpParty->Heroes(), false); }

int32_t PvPEngine::PvPGetTotal(RuneStat stat, std::optional<Elements> only) const {
    return metagame.HeroEngine->GetTotal(stat, pvpParty->Heroes(), pvpParty->LeaderSkill, true, only);
}

void PvPEngine::LoadPvpParty() {
    // Replaces any party already loaded. While PvP is locked there is still a party afterwards,
    // built from a blank state.
    pvpParty.emplace(metagame, metagame.PartyEngine->OwnedHeroes(PvPUnlocked() ? player.GetPvpParty() : Pb::Game::PartyState()));
}

void PvPEngine::SavePvpParty() { player.SavePvpParty(*pvpParty); }

// The caller takes stateBefore, because only he knows when his changes began; here the party is
// already being replaced and saved.
void PvPEngine::InstallPvpParty(Party party, std::optional<std::string> stateBefore) {
    pvpParty = std::move(party);
    SavePvpParty();
    Pb::Messages::C2S_PvPSetDefenceParty request;
    request.Party = std::make_shared<Pb::Game::PartyState>();
    // Empty places are sent too, so that each hero keeps his index.
    for (auto& hero : *pvpParty) request.Party->Heroes.push_back(hero.StringValue());
    SendChange(std::move(stateBefore), std::move(request));
}

void PvPEngine::SetPvpParty(const Party& party) { InstallPvpParty(party.DetachedCopy(), player.StateBefore()); }
void PvPEngine::ClampPvpPartyToMaxSize() {
    auto before = player.StateBefore();
    InstallPvpParty(metagame.PartyEngine->ClampPartyToMaxSize(*pvpParty, true), std::move(before));
}

// --- editing it: the changes show at once, and count once they are confirmed ---

void PvPEngine::BeginPvpPartyEdit() { metagame.PartyEngine->BeginPartyEdit(*pvpParty); }

bool PvPEngine::TryAddToPvpParty(const HeroId& hero, int32_t index) {
    auto result = metagame.PartyEngine->TryAddToPartyInternal(hero, index);
    // Posted for a refusal as well, with the result telling which it was.
    Post(result.Report<AddToPvPPartyEvent>(hero, index));
    return result.Success;
}

bool PvPEngine::TryRemoveFromPvpParty(const HeroId& hero) {
    auto result = metagame.PartyEngine->TryRemoveFromPartyInternal(hero);
    Post(result.Report<RemoveFromPvPPartyEvent>(hero, result.Index));
    return result.Success;
}

// Works on the defence party itself, not on the temporary one. The move is told as a removal and
// then an addition: a hero from place 2 leaves 2 and joins at 0.
void PvPEngine::ForcePvPPartyLeader() {
    auto forced = pvpParty->ForcePartyLeader();
    if (!forced) return;
    PartyEngine::EditResult result{.Success = true, .Reason = "Forced party leader"};
    Post(result.Report<RemoveFromPvPPartyEvent>(forced->Leader, forced->PreviousIndex));
    Post(result.Report<AddToPvPPartyEvent>(forced->Leader, 0));
}

bool PvPEngine::ConfirmPvpParty() {
    // A reference to the optional in PartyEngine, so emptying it below ends the edit. After a
    // refusal it stays filled and the edit can go on.
    auto& edited = metagame.PartyEngine->TemporaryEditParty();
    if (!edited) return false;
    auto before = player.StateBefore();
    // The first reason that applies is the one given. Emptiness is asked first, since an empty
    // party has no leader either.
    auto refusal = edited->IsEmpty()                              ? "Party.Empty"
                   : edited->Leader().IsEmpty()                   ? "Party.NoLeader"
                   : edited->Cost() > player.MaxPartySize()       ? "Party.TooLarge"
                                                                  : "";
    if (*refusal) {
        Refuse(refusal);
        return false;
    }
    // Lives to the end of the method, so the request and the metrics fall under the same tracking
    // instance.
    auto scope = callbacks.UseTrackingInstanceIfNotActive(TrackingInstance::assign_heroes_to_pvp_party);
    InstallPvpParty(*std::exchange(edited, std::nullopt), std::move(before));
    // Counts filled places only: heroes at places 0 and 2 are reported as 0 and 1.
    int32_t reported = 0;
    for (auto& id : *pvpParty) {
        if (id.IsEmpty()) continue;
        auto& hero = metagame.HeroEngine->GetHero(id);
        callbacks.Metrics().TrackEquipHeroToPvPParty({hero.HeroDataId, id, hero.Level, hero.HeroData().Stars}, reported++);
    }
    callbacks.Metrics().TrackActivity("edit_pvp_party", "");
    return true;
}

}
