/*
 * Changes the player's experience, energies, currencies and free chests, and passes many of these
 * changes on to metrics and achievements. Experience runs through a loop that climbs one level per
 * pass, and the unlocks that depend on level are handled once after it. Energies are held to a cap
 * unless the caller allows more, and free chests to a maximum count. The consuming methods answer
 * with a bool, which a caller must check before handing anything out in return.
 */
#include "engine/config/config.h"
#include "engine/config/hero_data.h"
#include "engine/config/tutorial_data.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/messages/game_events.h"
#include "engine/player/player.h"
#include "engine/player/records.h"
#include "engine/rules/arena/pvp_engine.h"
#include "engine/rules/chests/inventory_engine.h"

// Experience, energies, currencies: give and spend.
namespace Qor::Engine {

// --- experience and level ---

int32_t Player::GiveExperience(int32_t amount, TrackingSource source, const std::string& action) {
    // TotalExperience keeps the running sum, while Experience is the part earned within the
    // current level and shrinks as levels are gained.
    state.TotalExperience += amount;
    state.Experience += amount;
    int32_t levels = TryGainLevels(source, action);
    Metrics().TrackProgressionCore(source, action, {amount, state.TotalExperience, levels, Level()});
    return levels;
}

int32_t Player::TryGainLevels(TrackingSource source, const std::string& action) {
    int32_t levels = 0;
    while (TryGainLevel()) levels++;
    if (levels == 0) return 0;

    // Runs once for the whole climb: three levels from one reward give one call with 3.
    ProgressAchievements("Guardian", levels, source, action);
    auto& pvp = *Metagame().PvPEngine;
    // The level is compared with at least, not equal, because one reward can jump past the rank:
    // with an unlock at 10, a climb from 9 to 12 still unlocks. PvPUnlocked keeps the unlock and
    // its tutorial from coming again.
    if (pvp.PvPEnabled() && !pvp.PvPUnlocked() && Level() >= pvp.PvPUnlockRank()) {
        pvp.UnlockPvP();
        auto tutorial = std::make_shared<TutorialEvent>();
        tutorial->TutorialId = TutorialSlideDataId("PvP1");
        Metagame().Events.Post(tutorial);
    }
    if (!SuperiorHeroesUnlocked() && Level() >= conf.tutorialGlobals->SuperiorHeroesUnlockRank) UnlockSuperiorHeroes();
    return levels;
}

// Nobody rises above the last level of the table.
bool Player::TryGainLevel() {
    // The experience needed is in the row of the level being left, the energy gained in the row of
    // the level being entered.
    auto* current = conf.playerLevelProgression.Find(Level());
    auto* next = conf.playerLevelProgression.Find(Level() + 1);
    if (!current || !next || state.Experience - current->ExperienceRequired < 0) return false;

    state.Rank++;
    // The surplus carries over: 130 experience against 100 required leaves 30, which the next pass
    // measures against the next row.
    state.Experience = std::max(state.Experience - current->ExperienceRequired, 0);
    // Added without regard to MaxEnergy, so a level-up can lift the balance above the cap.
    state.Energy += next->LevelUpEnergyGain;
    Metrics().TrackEconSource(Currency::Energy(), next->LevelUpEnergyGain, state.Energy, {TrackingSource::system, "level_up"});
    game.Callbacks.TrackLevelUp(Level(), *this);
    return true;
}

// --- energies ---

// A balance that is above its cap already stays as it is.
static int32_t AddUpTo(int32_t cap, int32_t balance, int32_t amount) {
    // With a cap of 100, 90 plus 20 gives 100, 120 plus 10 stays 120, and 5 minus 10 gives 0. The
    // inner max is what keeps a balance of 120 from being cut to 100.
    return std::max(std::min(balance + amount, std::max(balance, cap)), 0);
}

void Player::GiveEnergy(int32_t amount, bool allowOverMax, const Econ& econ) {
    int32_t before = state.Energy;
    state.Energy = allowOverMax ? before + amount : AddUpTo(CurrentPlayerProgressionData().MaxEnergy, before, amount);
    // Reports the real gain, not the amount asked for: 20 given at 90 of 100 is reported as 10,
    // and at a full balance nothing is.
    if (state.Energy > before) Metrics().TrackEconSource(Currency::Energy(), state.Energy - before, state.Energy, econ);
}

void Player::GiveGuildBossEnergy(int32_t amount, bool allowOverMax) {
    int32_t& energy = state.GuildBossEnergy;
    energy = allowOverMax ? energy + amount : AddUpTo(CurrentPlayerProgressionData().MaxGuildBossEnergy, energy, amount);
}

void Player::GivePvPEnergy(int32_t amount, bool allowOverMax) {
    state.PvpEnergy = allowOverMax ? state.PvpEnergy + amount : AddUpTo(PvPEngine::PvPEnergyMax, state.PvpEnergy, amount);
}

bool Player::TryConsumeEnergy(int32_t amount, const Econ& econ) {
    return TryConsume(state.Energy, amount, Currency::Energy(), "Energy", econ);
}

bool Player::TryConsumeGuildBossEnergy(int32_t amount, TrackingSource source, const std::string& action) {
    // Too little energy changes nothing and moves no achievement. Unlike TryConsumeEnergy this
    // takes no Econ, and no metrics report is made here.
    if (state.GuildBossEnergy < amount) return false;
    state.GuildBossEnergy -= amount;
    ProgressAchievements("GuildBossEnergy", amount, source, action);
    return true;
}

bool Player::TryConsumePvPEnergy(int32_t amount, TrackingSource source, const std::string& action) {
    if (state.PvpEnergy < amount) return false;
    state.PvpEnergy -= amount;
    ProgressAchievements("PvPEnergy", amount, source, action);
    return true;
}

// These pairs read and write just the time stamps, in milliseconds. The balances stay as they are,
// so whoever refills one sets its stamp separately.
int64_t Player::GetEnergyUpdatedTimestamp() const { return TimeOf(state.EnergyLastUpdated); }
void Player::SetEnergyUpdatedTimestamp(int64_t time) { state.EnergyLastUpdated = CreateTimestamp(time); }
int64_t Player::GetGuildBossEnergyUpdatedTimestamp() const { return TimeOf(state.GuildBossEnergyLastUpdated); }
void Player::SetGuildBossEnergyUpdatedTimestamp(int64_t time) { state.GuildBossEnergyLastUpdated = CreateTimestamp(time); }
int64_t Player::GetPvPEnergyUpdatedTimestamp() const { return TimeOf(state.PvpEnergyLastUpdated); }
void Player::SetPvPEnergyUpdatedTimestamp(int64_t time) { state.PvpEnergyLastUpdated = CreateTimestamp(time); }
int64_t Player::GetFreeChestUpdatedTimestamp() const { return TimeOf(state.FreeChestUpdated); }
void Player::SetFreeChestUpdatedTimestamp(int64_t time) { state.FreeChestUpdated = CreateTimestamp(time); }

// --- currencies ---

void Player::GiveGold(int32_t amount, const Econ& econ) { Give(state.Gold, amount, Currency::Gold(), econ); }
void Player::GiveHonor(int32_t amount, const Econ& econ) { Give(state.Honor, amount, Currency::Honor(), econ); }
void Player::GiveGuildPoints(int32_t amount, const Econ& econ) { Give(state.GuildPoints, amount, Currency::GuildPoints(), econ); }
void Player::GiveLootTickets(int32_t amount, const Econ& econ) { Give(state.LootTickets, amount, Currency::LootTickets(), econ); }
void Player::GiveFreeSummon(int32_t amount, const Econ& econ) { Give(state.FreeSummons, amount, Currency::FreeSummons(), econ); }
void Player::GiveFreeRareSummon(int32_t amount, const Econ& econ) {
    Give(state.FreeRareSummons, amount, Currency::FreeRareSummons(), econ);
}

// The evolve currencies enter the reports as free gems, with balances of their own.
void Player::GiveEvolveCurrency(int32_t amount, const Econ& econ) { Give(state.EvolveCurrency, amount, Currency::Gems(amount, 0), econ); }
void Player::GivePremiumEvolveCurrency(int32_t amount, const Econ& econ) {
    Give(state.PremiumEvolveCurrency, amount, Currency::Gems(amount, 0), econ);
}

void Player::GiveFreeGems(int32_t amount, const Econ& econ) {
    // Gems have a free and a paid balance, and the report carries Gems() instead of the free part
    // alone. An amount of zero or less still goes into the balance but isn't reported.
    state.FreeGems += amount;
    if (amount > 0) Metrics().TrackEconSource(Currency::Gems(amount, 0), amount, Gems(), econ);
}

void Player::GivePaidGems(int32_t amount, const Econ& econ) {
    state.PaidGems += amount;
    if (amount > 0) Metrics().TrackEconSource(Currency::Gems(0, amount), amount, Gems(), econ);
}

void Player::GivePvpPoints(int32_t amount, const Econ& econ) {
    ProgressAchievements("PvPPointsGain", amount, econ.Source, econ.Action);
    Give(state.PvpPoints, amount, Currency::PvpPoints(), econ);
}

void Player::GiveMazePoints(int32_t amount, const Econ& econ) {
    ProgressAchievements("MazePointsGain", amount, econ.Source, econ.Action);
    Give(state.MazePoints, amount, Currency::MazePoints(), econ);
}

bool Player::TryConsumeGold(int32_t amount, const Econ& econ) { return TryConsume(state.Gold, amount, Currency::Gold(), "Merchant", econ); }
bool Player::TryConsumeEvolveCurrency(int32_t amount, const Econ& econ) {
    return TryConsume(state.EvolveCurrency, amount, Currency::EvolveCurrency(), "EvolveCurrency", econ);
}
bool Player::TryConsumePremiumEvolveCurrency(int32_t amount, const Econ& econ) {
    return TryConsume(state.PremiumEvolveCurrency, amount, Currency::PremiumEvolveCurrency(), "PremiumEvolveCurrency", econ);
}
bool Player::TryConsumeGuildPoints(int32_t amount, const Econ& econ) {
    return TryConsume(state.GuildPoints, amount, Currency::GuildPoints(), "GuildPoints", econ);
}
bool Player::TryConsumePvpPoints(int32_t amount, const Econ& econ) {
    return TryConsume(state.PvpPoints, amount, Currency::PvpPoints(), "PvPPoints", econ);
}
bool Player::TryConsumeMazePoints(int32_t amount, const Econ& econ) {
    return TryConsume(state.MazePoints, amount, Currency::MazePoints(), "MazePoints", econ);
}
bool Player::TryConsumeLootTickets(int32_t amount, const Econ& econ) {
    return TryConsume(state.LootTickets, amount, Currency::LootTickets(), "", econ);
}

bool Player::TryConsumeGems(int32_t amount, const Econ& econ) {
    // Nothing to pay counts as paid, and without this line a negative amount would add gems.
    if (amount <= 0) return true;
    if (Gems() < amount) return false;
    // Paid gems go first: 100 from 30 paid and 200 free takes 30 and 70. The check above makes
    // sure that the free balance covers its part.
    int32_t paid = std::min(amount, state.PaidGems), free = amount - paid;
    state.PaidGems -= paid;
    state.FreeGems -= free;
    Metrics().TrackEconSink(Currency::Gems(free, paid), amount, Gems(), econ);
    game.Callbacks.TrackGemSpend(amount);
    for (auto* family : {"DailySpender", "GemSpender", "WeeklySpender", "MonthlySpender"})
        ProgressAchievements(family, amount, econ.Source, econ.Action);
    return true;
}

bool Player::TryConsumeGemsGoldHonor(int32_t gems, int32_t gold, int32_t honor, const Econ& econ) {
    // All three balances are checked before the gems are taken, because nothing is given back
    // later: a shortage of honor must show up while everything is still untouched. The gems come
    // last in the condition since TryConsumeGems already spends.
    if (Gold() < gold || Gems() < gems || Honor() < honor || !TryConsumeGems(gems, econ)) return false;
    if (gold > 0) TryConsumeGold(gold, econ);
    if (honor > 0) TryConsume(state.Honor, honor, Currency::Honor(), "Honor", econ);
    return true;
}

// --- summons and chests that cost nothing ---

static bool ConsumeSummons(int32_t& balance, int32_t amount, const Currency& currency, IMetricsTracker& metrics, const Econ& econ) {
    // An amount of zero succeeds without a report, and no achievement is moved here.
    if (balance < amount) return false;
    balance -= amount;
    if (amount > 0) metrics.TrackEconSink(currency, amount, balance, econ);
    return true;
}

bool Player::TryConsumeFreeSummon(int32_t amount, const Econ& econ) {
    return ConsumeSummons(state.FreeSummons, amount, Currency::FreeSummons(), Metrics(), econ);
}

bool Player::TryConsumeFreeRareSummon(int32_t amount, const Econ& econ) {
    return ConsumeSummons(state.FreeRareSummons, amount, Currency::FreeRareSummons(), Metrics(), econ);
}

void Player::GiveFreeChest(int32_t count) {
    // Held between 0 and the maximum: 1 plus 3 with room for 2 gives 2. Unlike with AddUpTo, a
    // count above the maximum is cut down to it.
    state.FreeChestCount = std::max(std::min(state.FreeChestCount + count, Metagame().InventoryEngine->GetMaxFreeChestCount()), 0);
}

bool Player::TryConsumeFreeChest() {
    if (state.FreeChestCount < 1) return false;
    state.FreeChestCount--;
    return true;
}

}
