/*
 * Turns what the server says during the login into a running game. Replies are put in ActionQueue,
 * while two routines wait: one for the asset bundles to be downloaded, the other for the login
 * reply, preloading resources in the meantime. Once that reply is there, BuildRules makes
 * configuration, events, player, metagame and flow in this order, since the later ones hold on to
 * the earlier. A shutdown notice that comes before the metagame exists is kept in shutdownMinutes
 * and posted at the end of the login.
 */
#include "core/log.h"
#include "engine/config/config.h"
#include "engine/game/game.h"
#include "engine/game/game_flow.h"
#include "engine/game/metagame.h"
#include "engine/messages/actions.h"
#include "engine/messages/game_events.h"
#include "engine/player/player.h"
#include "engine/player/records.h"
#include "engine/rules/guild/guild_engine.h"
#include "engine/rules/map/dungeon_engine.h"
#include "engine/rules/options/video_ad_engine.h"
#include "protocol/config.h"
#include "protocol/messages.h"

namespace Qor::Engine {

// --- what the server says ---

void QorGame::ServerTime(int64_t time) {
    EngineLog.Debug("Client time: {0} serverTime: {1}, diff: {2}", Clock.Time(), time, Clock.Time() - time);
    Clock.SetReferenceOffset(time);
}

void QorGame::ServerAuthenticated(std::shared_ptr<Pb::Messages::S2C_Authenticated> reply, std::shared_ptr<Pb::Config::GameConfig> config,
                                  std::shared_ptr<Pb::Config::L10N> texts) {
    auto action = std::make_shared<ServerAuthenticatedAction>();
    action->AuthReply = std::move(reply);
    action->Config = std::move(config);
    action->L10N = std::move(texts);
    ActionQueue.push_back(std::move(action));
}

// Only queued here. If WaitServerAuth is still waiting for a login, it takes this action out,
// drops it and yields a RetryConnectionEvent instead.
void QorGame::ServerReconnected(std::shared_ptr<Pb::Messages::S2C_Reconnected> message) {
    EngineLog.Debug("Client time: {0} serverTime: {1}, diff: {2}", Clock.Time(), message->ServerTime, Clock.Time() - message->ServerTime);
    auto action = std::make_shared<ServerReconnectedAction>();
    action->Msg = std::move(message);
    ActionQueue.push_back(std::move(action));
}

void QorGame::ServerShutdown(const Pb::Messages::S2C_ShutdownNotification& message) {
    EngineLog.Debug("Client time: {0}, Server shutdown in {1} minutes", Clock.Time(), message.Minutes);
    // BuildRules makes the event queue before the metagame, so a metagame means that there is a
    // queue to post to. Until then the minutes are kept, and a later notice replaces an earlier
    // one.
    if (!metagame) {
        shutdownMinutes = message.Minutes;
        return;
    }
    auto event = std::make_shared<InfoEvent>();
    event->NotificationId = NotificationDataId("Server.Shutdown");
    event->DescriptionVariables = {message.Minutes};
    events->Post(event);
}

// --- waiting ---

// Nearly done is shown as done.
template<class Event>
static std::shared_ptr<Event> ShowProgress(float progress, float done) {
    // With done at 0.95, a progress of 0.96 is shown as 1, but 0.95 itself stays as it is.
    auto event = std::make_shared<Event>();
    event->Progress = progress > done ? 1 : progress;
    return event;
}

Routine QorGame::WaitForPreloadedAssetBundlesDownload() {
    Callbacks.StartFadeOut();
    while (!downloader.AssetUrlsReceived()) co_yield Nothing;
    EngineLog.Debug("Waiting for preload assets to be downloaded");
    float logged = 0;
    while (!downloader.PreloadBundlesDownloaded()) {
        float progress = downloader.PreloadProgress();
        // Logs only steps of more than a tenth: after 0.25 the next line comes above 0.35. A
        // progress that falls is logged too and becomes the new base, or the log would stay silent
        // until the old value was passed again.
        if (progress < logged || progress - logged > 0.1f) {
            EngineLog.Debug("Waiting for preload assets to be downloaded {0}", progress);
            logged = progress;
        }
        co_yield ShowProgress<AssetDownloadProgressEvent>(progress, 0.95f);
        co_yield Nothing;
    }
    Callbacks.GoogleAnalyticsTrack("assets");
    EngineLog.Debug("Assets downloaded, continuing startup");
}

// Call it only after a Step that returned true, as it takes the value of that step. Anything but a
// Progress gives a null event.
static std::shared_ptr<GameEvent> PreloadProgress(Routine& preload) {
    Yielded value = preload.Take();
    auto* progress = std::get_if<Progress>(&value);
    return progress ? ShowProgress<AssetPreloadProgressEvent>(progress->Part, 0.9f) : nullptr;
}

Routine QorGame::WaitServerAuth() {
    std::shared_ptr<ServerAuthenticatedAction> login;
    Routine preload;
    while (!login) {
        // Every action that is not a login leads back here, so the preload starts anew with each
        // further attempt.
        preload = assets.PreloadResourceAssetBundles();
        while (ActionQueue.empty()) {
            // One step of the preload for each look at the queue, so a reply is noticed between
            // steps. A preload that has ended just leaves the waiting.
            if (preload.Step()) co_yield PreloadProgress(preload);
            co_yield Nothing;
        }
        login = std::dynamic_pointer_cast<ServerAuthenticatedAction>(ActionQueue.front());
        ActionQueue.pop_front();
        if (!login) co_yield std::make_shared<RetryConnectionEvent>();
    }
    Callbacks.GoogleAnalyticsTrack("authenticated");
    // The reply may come before the preload is through. The rest is finished first, so the rules
    // are built only when the resources are loaded.
    while (preload.Step()) {
        co_yield PreloadProgress(preload);
        co_yield Nothing;
    }
    Callbacks.GoogleAnalyticsTrack("preload");
    BuildRules(*login);
    metagame->DungeonEngine->Init();
    player->Initialize();
    player->LastMessageReceived = TimeOf(login->AuthReply->LastMessageReceived);
    metagame->GuildEngine->TryGetPublicGuildInfo(metagame->GuildEngine->GetGuildId());         // so that the server is asked for it
    // Now that the metagame exists, ServerShutdown posts the notice instead of keeping it. The
    // exchange empties the field, so it is told once; a notice of 0 minutes counts as well, since
    // the optional is tested and not its number.
    if (shutdownMinutes) {
        Pb::Messages::S2C_ShutdownNotification message;
        message.Minutes = *std::exchange(shutdownMinutes, std::nullopt);
        ServerShutdown(message);
    }
}

void QorGame::BuildRules(const ServerAuthenticatedAction& login) {
    auto& reply = *login.AuthReply;
    // Checked before anything is built, so a reply without a player leaves the present objects
    // untouched.
    if (!reply.State) throw std::runtime_error("The server has sent no player.");
    auto& metrics = Callbacks.Metrics();
    conf = std::make_unique<QorConfig>(*login.Config);
    // The starting gems are tracked as income for new players only; at later logins the same field
    // holds gems that were counted before.
    if (int32_t gems = reply.State->FreeGems; reply.NewPlayer) {
        EngineLog.Debug("Initializing a new player");
        metrics.TrackEconSource(Currency::Gems(gems, 0), gems, gems, {TrackingSource::system, "initial_allocation"});
    }
    events = std::make_unique<EventQueue>();
    player = std::make_unique<Engine::Player>(*this, *reply.State, TimeOf(reply.InstalledAt));
    metrics.Init(reply.MetricsSdkEnabled, reply.MetricsApiEndpoint);
    metrics.SetClock(Clock);
    metrics.TrackSession(reply.State->SessionCount, "app_open");
    metrics.TrackSession(reply.State->SessionCount, "login");
    metrics.TrackActivity("login", "");
    // The constructor takes references to configuration, player and events from the game, so all
    // three must have been made by now.
    metagame = std::make_unique<Engine::Metagame>(*this, Metagame::CreateLocalization(*login.L10N), reply.Guild, Noise["metagame"]);
    metagame->VideoAdEngine->IronSrcAppId = reply.IronsrcAppId;
    flow = std::make_unique<GameFlow>(*metagame);
    metrics.SetDeveloperPlayerId(player->Id().StringValue());
    metrics.SetPlayerRankForTracking(player->Level());
    metrics.SetPlayerGuildForTracking(metagame->GuildEngine->GetGuildId());
    metrics.TrackActivity("tv_user_register", "");
}

}
