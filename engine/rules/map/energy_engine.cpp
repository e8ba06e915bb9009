/*
 * Hands out what the player gains by waiting: energy, guild boss energy, PvP energy and free
 * chests. Each has a timestamp of its last unit in milliseconds and an interval in seconds. The
 * tick methods all go through Tick, which turns the time passed into whole units, moves the
 * timestamp on, gives the units and sends the matching request; the energy kinds then post an
 * event. The methods for screens work from the same timestamps and change nothing.
 */
#include "engine/rules/map/energy_engine.h"

#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/hero_data.h"
#include "engine/messages/game_events.h"
#include "engine/player/player.h"
#include "engine/rules/arena/pvp_engine.h"
#include "protocol/messages.h"

namespace Qor::Engine {

// Both times are cut to whole seconds before they are subtracted. With 300 seconds per tick,
// 1000900 and 1601000 become 1000 and 1601, and 601 / 300 gives 2 ticks. An interval of zero or
// less gives none, and neither does a clock that stands before the last update.
int32_t EnergyEngine::CalculateTicks(int32_t secondsPerTick, int64_t lastUpdate, int64_t now) const {
    if (now < lastUpdate) {
        EngineLog.Error("Tried to calculate ticks for time stamp in past, now: {0} last: {1}", now, lastUpdate);
        return 0;
    }
    return secondsPerTick > 0 ? int32_t((now / 1000 - lastUpdate / 1000) / secondsPerTick) : 0;
}

// The timestamp advances by the ticks given, not to the present, so the remainder is kept: after
// 700 seconds at 300 per tick it moves 600, and 100 already count towards the next unit. Returns
// false when nothing was due, and then nothing is changed or sent.
template<class Request, class Give>
bool EnergyEngine::Tick(int32_t secondsPerTick, int64_t lastUpdate, void (Player::*setLastUpdate)(int64_t), Give give) {
    int32_t ticks = CalculateTicks(secondsPerTick, lastUpdate, clock.Time());
    if (ticks <= 0) return false;
    // Has to be taken before the timestamp and the amount change, since SendChange is given it as
    // the state before both.
    auto before = player.StateBefore();
    (player.*setLastUpdate)(lastUpdate + int64_t(ticks) * secondsPerTick * 1000);
    give(ticks);
    SendChange(std::move(before), Request{.Time = Now()});
    return true;
}

template<class Event>
void EnergyEngine::PostChange(int32_t before, int32_t now) {
    auto event = std::make_shared<Event>();
    event->NewEnergy = now;
    // The difference between the two readings, which need not equal the number of ticks.
    event->EnergyGiven = now - before;
    Post(event);
}

void EnergyEngine::EnergyTick() {
    // Read before Tick, which changes it; the event goes out only after units were given and the
    // request was sent.
    int32_t before = player.Energy();
    if (Tick<Pb::Messages::C2S_EnergyTick>(conf.globals->SecondsPerEnergy, player.GetEnergyUpdatedTimestamp(),
                                           &Player::SetEnergyUpdatedTimestamp, [&](int32_t ticks) {
                                               player.GiveEnergy(ticks, false, {TrackingSource::system, "energy_time_charge"});
                                           }))
        PostChange<PlayerEnergyChangedEvent>(before, player.Energy());
}

void EnergyEngine::FreeChestTick() {
    // Unlike the three energies, free chests post no event from here.
    Tick<Pb::Messages::C2S_FreeChestTick>(conf.globals->SecondsPerFreeChest, player.GetFreeChestUpdatedTimestamp(),
                                          &Player::SetFreeChestUpdatedTimestamp, [&](int32_t ticks) { player.GiveFreeChest(ticks); });
}

void EnergyEngine::GuildBossEnergyTick() {
    int32_t before = player.GuildBossEnergy();
    if (Tick<Pb::Messages::C2S_GuildBossEnergyTick>(conf.globals->SecondsPerGuildBossEnergy, player.GetGuildBossEnergyUpdatedTimestamp(),
                                                    &Player::SetGuildBossEnergyUpdatedTimestamp,
                                                    [&](int32_t ticks) { player.GiveGuildBossEnergy(ticks, false); }))
        PostChange<PlayerGuildBossEnergyChangedEvent>(before, player.GuildBossEnergy());
}

void EnergyEngine::UpdatePvPEnergyTicker() {
    int32_t before = player.PvPEnergy();
    if (Tick<Pb::Messages::C2S_PvPEnergyTick>(conf.globals->SecondsPerPvpEnergy, player.GetPvPEnergyUpdatedTimestamp(),
                                              &Player::SetPvPEnergyUpdatedTimestamp,
                                              [&](int32_t ticks) { player.GivePvPEnergy(ticks, false); }))
        PostChange<PlayerPvPEnergyChangedEvent>(before, player.PvPEnergy());
}

// Gives nothing itself: it moves the timestamps back, and the next ticks hand out the units.
// Skipping 3600 seconds at 300 per unit makes 12 more due.
void EnergyEngine::SkipTime(int64_t seconds) {
    int64_t time = seconds * 1000;
    player.SetEnergyUpdatedTimestamp(player.GetEnergyUpdatedTimestamp() - time);
    player.SetGuildBossEnergyUpdatedTimestamp(player.GetGuildBossEnergyUpdatedTimestamp() - time);
    player.SetPvPEnergyUpdatedTimestamp(player.GetPvPEnergyUpdatedTimestamp() - time);
    player.SetFreeChestUpdatedTimestamp(player.GetFreeChestUpdatedTimestamp() - time);
    player.VideoAdSkipTime(int32_t(seconds));
}

// --- what screens show ---

static int32_t SecondsLeft(int64_t seconds, int32_t secondsPerTick) {
    // A unit that is overdue shows 0, and a timestamp ahead of the clock shows one interval at
    // most.
    return int32_t(std::max(int64_t(0), std::min(seconds, int64_t(secondsPerTick))));
}

// Energy and free chests count in whole seconds of the clock, the other two in seconds since their last unit.
static int32_t SecondsToNextWholeSecond(int32_t secondsPerTick, int64_t lastUpdate, const IClock& clock) {
    // With 300 per tick, a last update at 1000900 ms and the clock at 1200 s, this is 300 + 1000 -
    // 1200 = 100.
    return SecondsLeft(secondsPerTick + lastUpdate / 1000 - clock.SecondsSinceEpoch(), secondsPerTick);
}
static int32_t SecondsToNext(int32_t secondsPerTick, int64_t lastUpdate, const IClock& clock) {
    // The same times give 101 here, because 199100 ms have passed and count as 199 seconds.
    return SecondsLeft(secondsPerTick - (clock.Time() - lastUpdate) / 1000, secondsPerTick);
}
static int32_t SecondsToFull(int32_t secondsToNext, int32_t energy, int32_t maximum, int32_t secondsPerTick) {
    // The unit under way is covered by secondsToNext, hence the - 1: at 7 of 10 with 120 seconds
    // to the next and 300 per unit, 120 + 2 * 300 = 720. Energy at or above the maximum gives 0.
    return energy >= maximum ? 0 : secondsToNext + (maximum - energy - 1) * secondsPerTick;
}

int32_t EnergyEngine::SecondsToNextEnergyGain() const {
    return SecondsToNextWholeSecond(conf.globals->SecondsPerEnergy, player.GetEnergyUpdatedTimestamp(), clock);
}
int32_t EnergyEngine::SecondsToNextFreeChest() const {
    return SecondsToNextWholeSecond(conf.globals->SecondsPerFreeChest, player.GetFreeChestUpdatedTimestamp(), clock);
}
int32_t EnergyEngine::SecondsToNextGuildBossEnergyGain() const {
    return SecondsToNext(conf.globals->SecondsPerGuildBossEnergy, player.GetGuildBossEnergyUpdatedTimestamp(), clock);
}
int32_t EnergyEngine::SecondsToNextPvPEnergyGain() const {
    return SecondsToNext(conf.globals->SecondsPerPvpEnergy, player.GetPvPEnergyUpdatedTimestamp(), clock);
}

int32_t EnergyEngine::SecondsToEnergyFull() const {
    // This maximum comes from the player's current progression data, so it is looked up on each
    // call; the one for PvP energy is a constant.
    int32_t maximum = player.CurrentPlayerProgressionData().MaxEnergy;
    return SecondsToFull(SecondsToNextEnergyGain(), player.Energy(), maximum, conf.globals->SecondsPerEnergy);
}
int32_t EnergyEngine::SecondsToGuildBossEnergyFull() const {
    int32_t maximum = player.CurrentPlayerProgressionData().MaxGuildBossEnergy;
    return SecondsToFull(SecondsToNextGuildBossEnergyGain(), player.GuildBossEnergy(), maximum, conf.globals->SecondsPerGuildBossEnergy);
}
int32_t EnergyEngine::SecondsToPvPEnergyFull() const {
    return SecondsToFull(SecondsToNextPvPEnergyGain(), player.PvPEnergy(), PvPEngine::PvPEnergyMax, conf.globals->SecondsPerPvpEnergy);
}

}
