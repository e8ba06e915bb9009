/*
 * Runs one login as a single coroutine that moves on with each poll. SendAction sets the start
 * flag, calls an engine directly or fills ActionQueue, while PollEvent steps the routine and hands
 * out the event that the step yielded. The routine waits for the start, then for the assets and
 * the login, and after that awaits the flow. The lookups further down read the configuration and
 * so need that login.
 */
#include "engine/game/game.h"

#include "core/log.h"
#include "core/type_name.h"
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/notification_data.h"
#include "engine/config/tutorial_data.h"
#include "engine/game/game_flow.h"
#include "engine/game/metagame.h"
#include "engine/messages/actions.h"
#include "engine/player/player.h"
#include "engine/rules/heroes/party_engine.h"
#include "engine/rules/options/account_engine.h"

namespace Qor::Engine {

// Members are initialised in the order of their declaration, so Noise is ready when Random is
// seeded from it, and routine, declared last, finds the rest built.
QorGame::QorGame(GameServices services)
    : Callbacks(services.Callbacks), Clock(services.Clock), Store(services.Store), Dispatcher(services.Dispatcher),
      Noise(Format("{0}", DeviceTime())), Random(Noise), downloader(services.Downloader), assets(services.Assets), routine(GameRoutine()) {}

// Defined here because the unique_ptr members need complete types, and the header only
// forward-declares GameFlow.
QorGame::~QorGame() = default;

// Null also comes from a step that yielded something other than an event, so it does not mean that
// the routine has ended.
std::shared_ptr<GameEvent> QorGame::PollEvent() {
    if (!routine.Step()) return nullptr;
    Yielded value = routine.Take();
    auto* event = std::get_if<std::shared_ptr<GameEvent>>(&value);
    return event ? std::move(*event) : nullptr;
}

// A null action fails the cast too and is logged. Party and push registration skip the queue once
// metagame exists; before the login they queue like the rest.
void QorGame::SendAction(std::shared_ptr<GameAction> action) {
    auto is = [&]<class Action>(std::type_identity<Action>) { return dynamic_cast<const Action*>(action.get()); };
    if (!is(std::type_identity<OOBAction>()))
        return EngineLog.Error("not expecting action {0}", action ? TypeName(typeid(*action)) : "null");
    if (is(std::type_identity<StartAction>())) started = true;
    else if (auto* party = is(std::type_identity<SetPartyAction>()); party && metagame) metagame->PartyEngine->HandleAction(*party);
    else if (auto* apple = is(std::type_identity<RegisterForApplePushNotificationsAction>()); apple && metagame)
        metagame->AccountEngine->HandleAction(*apple);
    else if (auto* google = is(std::type_identity<RegisterForGooglePushNotificationsAction>()); google && metagame)
        metagame->AccountEngine->HandleAction(*google);
    else ActionQueue.push_back(std::move(action));
}

Routine QorGame::GameRoutine() {
    Callbacks.GoogleAnalyticsTrack("gameroutine");
    while (!started) co_yield Nothing;
    co_await WaitForPreloadedAssetBundlesDownload();
    Callbacks.TrackFunnelFTUE(Funnels::FTUE::ftue_assets_downloaded);
    co_await WaitServerAuth();
    co_await flow->GameRoutine();
}

bool QorGame::TryEnterDungeon(const DungeonId& dungeon) { return flow->TryEnterDungeon(dungeon); }

DungeonId QorGame::GetTutorialDungeonId() const {
    auto& dungeons = conf->tutorialGlobals->TutorialDungeonIds;
    return dungeons.at(player->GetTutorialStage() == TutorialStage::FirstDungeon ? 1 : 0);
}

// The key is lowered before the search, so a record is found only if it is stored under a
// lower-case id.
std::shared_ptr<NotificationData> QorGame::TryGetNotificationData(const NotificationDataId& id) const {
    NotificationDataId key(id.StringValueToLower());
    if (auto* found = conf->notifications.Find(key)) return *found;
    EngineLog.Warning("Unable to find NotificationData with id {0}!", key);
    return nullptr;
}

const InfoData* QorGame::TryGetInfoData(const InfoDataId& id) const {
    auto* found = conf->infos.Find(id);
    if (!found) EngineLog.Warning("Unable to find InfoData with id {0}!", id);
    return found;
}

void QorGame::LogPvpGlobals() const {
    conf->globals->Visit([]<class Field>(std::string_view name, const Field& value) {
        if constexpr (std::is_arithmetic_v<Field>)
            if (name.starts_with("Pvp")) EngineLog.Debug("<color=white>{0}={1}</color>", name, value);
    });
}

const TipData& QorGame::GetRandomTip() {
    std::vector<TipDataId> others;
    // With tips A, B and C and B shown last, the choice is between A and C.
    for (auto& [id, tip] : conf->tips)
        if (id != previousTipId) others.push_back(id);
    if (!others.empty()) previousTipId = metagame->Random.Next().PickOne(others);
    return conf->tips.At(previousTipId);                                    // a single tip comes again and again
}

}
