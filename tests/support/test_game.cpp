/*
 * Builds the rules from sandbox data through a made-up login reply, and records what they send,
 * buy and report. The constructor builds the rules, initialises the dungeon engine and the player,
 * and then keeps the player's first state. After that, Settle runs the waiting actions through
 * Run, which gathers their events, and Told hands these out as names.
 */
#include "tests/support/test_game.h"

#include "core/type_name.h"
#include "engine/config/product_data.h"
#include "engine/foundation/language.h"
#include "engine/messages/actions.h"
#include "engine/messages/game_events.h"
#include "engine/rules/map/dungeon_engine.h"
#include "protocol/config.h"
#include "sandbox/game_data.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace Pb = Qor::Pb;

// Finds a field by name in a record of unknown type; a record without it gives empty bytes. The
// cast relies on a field of that name holding Pb::Bytes.
static Pb::Bytes BytesOf(const void* record, const Pb::RecordInfo& info, std::string_view name) {
    auto field = std::ranges::find(info.Fields, name, &Pb::FieldInfo::Name);
    return field == info.Fields.end() ? Pb::Bytes() : *static_cast<const Pb::Bytes*>(Pb::ValueIn(record, *field));
}

void SentRequests::SendRecord(uint32_t messageId, const void* record, Writer write) {
    auto& info = *Pb::FindMessage(messageId);
    All.push_back({messageId, {}, BytesOf(record, info, "StateBefore"), BytesOf(record, info, "StateAfter")});
    // The request is stored first and its bytes are then written straight into the stored entry.
    write(record, All.back().Bytes);
}

Qor::Engine::TrackingScope TestCallbacks::UseTrackingInstance(Qor::Engine::TrackingInstance kind, std::optional<int32_t>) {
    // Fails the test without stopping it. The new operation then replaces the old one, which does
    // not come back when the scope ends.
    if (Operation) ADD_FAILURE() << "The reports cannot tell " << Qor::NameOf(kind) << " from " << Qor::NameOf(*Operation);
    Operation = kind;
    return Qor::Engine::TrackingScope([this] { Operation.reset(); });
}

void TestStore::PurchaseConsumable(const Qor::Engine::ProductData& product) { Wanted.push_back(product.Id.StringValue()); }

static Pb::Game::PlayerState Load(const std::string& player, const std::function<void(Pb::Game::PlayerState&)>& change) {
    auto state = Pb::Read<Pb::Game::PlayerState>(Qor::Sandbox::PlayerBytes(player));
    // An empty std::function would throw when called, and the default argument is one.
    if (change) change(state);
    return state;
}

TestGame::TestGame(const std::string& player, const std::function<void(PlayerState&)>& change) : TestGame(Load(player, change)) {}

TestGame::TestGame(PlayerState state, int64_t loginTime) {
    // Comes first because the times in the reply below are taken from the clock.
    Clock.Now = loginTime;
    auto config = std::make_shared<Pb::Config::GameConfig>(Pb::Read<Pb::Config::GameConfig>(Qor::Sandbox::GameConfigBytes()));
    // The language must be chosen before construction; a locale without a translation throws at
    // the lookup below.
    auto locale = Qor::Engine::GetActiveLocale(Callbacks.Language());
    auto texts = std::make_shared<Pb::Config::L10N>(
        Pb::Read<Pb::Config::L10N>(locale == "EN" ? Qor::Sandbox::TextsBytes() : Qor::Sandbox::Translations().at(locale)));
    auto reply = std::make_shared<Pb::Messages::S2C_Authenticated>();
    reply->State = std::make_shared<PlayerState>(std::move(state));
    reply->LastMessageReceived = std::make_shared<Pb::Game::Timestamp>();
    reply->LastMessageReceived->MillisecondsSinceEpoch = Clock.Now;
    reply->InstalledAt = std::make_shared<Pb::Game::Timestamp>();
    // Installed 30 days of 86,400,000 milliseconds before the login.
    reply->InstalledAt->MillisecondsSinceEpoch = Clock.Now - 30 * 86'400'000ll;
    Login = std::make_shared<Qor::Engine::ServerAuthenticatedAction>();
    Login->AuthReply = reply;
    Login->Config = config;
    Login->L10N = texts;
    Game.BuildRules(*Login);
    Metagame().DungeonEngine->Init();
    Game.Player().Initialize();
    FirstState = Game.Player().SerializeToBytes();
}

TestGame::~TestGame() = default;

void TestGame::Run(Qor::Routine routine) {
    while (routine.Step()) {
        Qor::Yielded value = routine.Take();
        if (auto* event = std::get_if<std::shared_ptr<Qor::Engine::GameEvent>>(&value)) Events.push_back(std::move(*event));
        // A child runs to its end before its parent goes on, which keeps the events in order.
        // Other yielded values are dropped, so nothing waits.
        if (auto* child = std::get_if<Qor::Routine>(&value)) Run(std::move(*child));
    }
}

void TestGame::Settle() {
    while (!Game.ActionQueue.empty()) Run(Metagame().MetagameRoutine());
    for (auto& event : Game.Events().GetEvents()) Events.push_back(event);
}

std::vector<std::string> TestGame::Told() {
    Settle();
    std::vector<std::string> told;
    // Empties the list, so Last no longer finds these events either.
    for (auto& event : std::exchange(Events, {})) {
        auto* info = dynamic_cast<Qor::Engine::InfoEvent*>(event.get());
        told.push_back(info ? info->NotificationId.StringValue() : Qor::TypeName(typeid(*event)));
    }
    return told;
}
