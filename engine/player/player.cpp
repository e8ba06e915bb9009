/*
 * Sets up a player from the saved record, detects changes by comparing serialized bytes, and pays
 * currencies in and out. Each snapshot first writes the separate objects back into the record,
 * then encodes it into one reused buffer. Give and TryConsume change a balance through a reference
 * and report the result to metrics.
 */
#include "engine/player/player.h"

#include "engine/config/config.h"
#include "engine/config/hero_data.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/player/hero_collection.h"
#include "engine/rules/events/achievement_engine.h"
#include "protocol/codec.h"

namespace Qor::Engine {

Player::Player(QorGame& game, Pb::Game::PlayerState state, int64_t createdAt)
    : game(game), conf(game.Configs()), state(std::move(state)), createdAt(createdAt) {}

Player::~Player() = default;

void Player::Initialize() {
    // The next line binds a reference to this record, so it has to exist first, even when nothing
    // was saved.
    if (!state.HeroCollection) state.HeroCollection = std::make_shared<Pb::Game::HeroCollectionState>();
    heroCollection = std::make_unique<Engine::HeroCollection>(game, *this, *state.HeroCollection);
    InitializeInventory();
    InitializeChests();
    InitializeVideoAds();
    previousState = SerializeToBytes();
}

void Player::InitializeInventory() {
    InitializeRunes();
    InitializeItems();
}

// --- snapshots ---

std::optional<std::string> Player::StateBefore() {
    auto& now = SerializeToBytes();
    // The baseline stays as it was, so asking twice gives the same answer.
    if (now == previousState) return std::nullopt;
    return now;
}

std::string Player::StateAfter() { return previousState = SerializeToBytes(); }

const std::string& Player::SerializeToBytes() {
    buffer.clear();
    Pb::Write(Serialize(), buffer);
    return buffer;
}

const Pb::Game::PlayerState& Player::Serialize() {
    heroCollection->Serialize();
    SerializeRunes();
    SerializeEquippedItems();
    SerializeChests();
    SerializeVideoAds();
    return state;
}

// --- who the player is ---

void Player::ChangeName(const std::string& name) { state.Name = name; }

const PlayerLevelProgressionData& Player::GetPlayerLevelProgressionData(int32_t level) const {
    auto* row = conf.playerLevelProgression.Find(level);
    // The fallback row has to exist, as it is fetched without a null check.
    return row ? *row : conf.playerLevelProgression.At(Metagame().GetPlayerMaxLevel());         // a later game may have more levels
}

// --- what the operations report to ---

Engine::Metagame& Player::Metagame() const { return game.Metagame(); }

IMetricsTracker& Player::Metrics() const { return game.Callbacks.Metrics(); }

int64_t Player::Now() const { return game.Clock.Time(); }

void Player::ProgressAchievements(std::string_view family, int32_t amount, TrackingSource source, const std::string& action) const {
    Metagame().AchievementEngine->ProgressAllValid(family, amount, source, action);
}

void Player::Give(int32_t& balance, int32_t amount, const Currency& currency, const Econ& econ) {
    balance += amount;
    // Metrics get the balance after the change. An amount of 0 or less still reaches the balance
    // but is not reported as income.
    if (amount > 0) Metrics().TrackEconSource(currency, amount, balance, econ);
}

bool Player::TryConsume(int32_t& balance, int32_t amount, const Currency& currency, std::string_view family, const Econ& econ) {
    if (balance < amount) return false;
    balance -= amount;
    // An empty family means that this spending counts towards no achievement. A balance of 50 pays
    // a price of 50 and ends at 0.
    if (!family.empty()) ProgressAchievements(family, amount, econ.Source, econ.Action);
    Metrics().TrackEconSink(currency, amount, balance, econ);
    return true;
}

}
