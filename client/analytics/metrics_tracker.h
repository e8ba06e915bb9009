/*
 * Stands between the game, which reports through the Track methods, and the transport, which
 * collects the events in batches. Report wraps an event as a MetricsEvent, and BatchEvent holds it
 * back until Init has run, a player id is set and a clock is given; these can come in any order.
 * The tracker owns the transport and is also its producer, so control runs from Tick into the
 * transport and back through Ask and MarkCompleted.
 */
#pragma once

#include "client/analytics/metrics_queue.h"
#include "client/analytics/metrics_transport.h"
#include "engine/game/metrics.h"
#include "network/session/server_connection.h"
#include "platform/scene/ref.h"

#include <deque>
#include <functional>
#include <optional>

namespace Qor::Client {

// The tracker keeps its own copy, but Network and Preferences are references, so what they refer
// to must outlive it.
struct MetricsNeeds {
    Platform::NetworkAccess& Network;
    Platform::Preferences& Preferences;
    std::function<int64_t()> Milliseconds = Network::MillisecondsSinceBoot; // what deliveries are timed with

    // Asks the platform for this device's identifier for advertisers; it answers with an empty one when the player does not want to
    // be tracked. Empty where there is none.
    std::function<void(std::function<void(const std::string& id)>)> RequestAdvertisingId;
};

// Turns what the game reports into events, stamps them and keeps them until they are delivered.
class WexlMetricsTrackerImpl final : public Engine::IMetricsTracker, public IWexlMetricsEventProducer, public Platform::Living {
public:
    // The second tells the number of the operation that is under way.
    WexlMetricsTrackerImpl(MetricsNeeds needs, std::function<std::optional<int32_t>()> instanceId);

    Engine::MetricsInitState InitState() const override { return initState; }
    void Init(bool enable, const std::string& apiEndpoint) override;
    void Tick() override;
    void SetDeveloperPlayerId(const std::string& playerId) override;
    void SetPlayerRankForTracking(int32_t rank) override;
    void SetPlayerGuildForTracking(const std::string& guildId) override;
    // Keeps the address only, so the clock must outlive its use here. Until one is set, IsReady
    // stays false and events wait.
    void SetClock(const Engine::IClock& newClock) override { clock = &newClock; }

    // Returns nothing when the queue yields no events. The message is a copy of device with the
    // current player id, so later changes to either do not touch a batch already handed out.
    std::optional<MetricsMessage> Ask(int64_t minSize, int64_t maxSize) override;
    // Relies on the queue made by Init; the transport that calls this is created after it. It is
    // also called for a batch that is given up, not only for one that was received.
    void MarkCompleted() override { queue->MarkCompleted(); }

    // --- metrics_reports.cpp ---
    void TrackSession(int32_t sessionId, const std::string& launchType) override;
    void TrackFunnel(const std::string& step) override;
    void TrackEconSource(const Engine::Currency& currency, int32_t amount, int32_t newBalance, const Engine::Econ& econ) override;
    void TrackEconSink(const Engine::Currency& currency, int32_t amount, int32_t newBalance, const Engine::Econ& econ) override;

    void TrackProgressionCore(Engine::TrackingSource source, const std::string& action, const Engine::Advancement& step) override;
    void TrackProgressionCard(Engine::TrackingSource source, const std::string& action, const Engine::HeroDataId& kind,
                              const Engine::Advancement& step, const Engine::HeroId& hero, int32_t starAdvancement,
                              int32_t starBalance) override;
    // The three overloads are told apart by the type of the id. The one for boosts takes a new
    // index in place of increase, balance and stages.
    void TrackProgressionQuest(Engine::TrackingSource source, const std::string& action, const Engine::AchievementDataId& achievement,
                               int32_t increase, int32_t balance, Engine::AchievementStage before, Engine::AchievementStage after) override;
    void TrackProgressionQuest(Engine::TrackingSource source, const std::string& action, const Engine::DailyQuestDataId& quest,
                               int32_t increase, int32_t balance, Engine::DailyQuestStage before, Engine::DailyQuestStage after) override;
    void TrackProgressionQuest(Engine::TrackingSource source, const std::string& action, const Engine::DailyBoostDataId& boost,
                               int32_t newIndex) override;
    void TrackProgressionCampaign(Engine::TrackingSource source, const std::string& action, const Engine::DungeonId& dungeon,
                                  Engine::DungeonDifficulty difficulty, const Engine::Advancement& step) override;
    void TrackProgressionRune(Engine::TrackingSource source, const std::string& action, const Engine::Rune& rune, int32_t advancement,
                              int32_t balance) override;
    void TrackProgressionChaosTitan(Engine::TrackingSource source, const std::string& action, const Engine::GuildBossEventDataId& event,
                                    const Engine::Advancement& step) override;
    void TrackProgressionMaze(Engine::TrackingSource source, const std::string& action, const Engine::MazeDataId& maze,
                              const Engine::Advancement& step) override;
    void TrackProgressionPvPFort(Engine::TrackingSource source, const std::string& action, const Engine::PvPSeasonDataId& season,
                                 int32_t fortLevel) override;
    void TrackProgressionPvPTrophies(Engine::TrackingSource source, const std::string& action, const Engine::PvPSeasonDataId& season,
                                     int32_t advancement, int32_t balance) override;
    void TrackProgressionPvPLeague(Engine::TrackingSource source, const std::string& action, const Engine::PvPSeasonDataId& season,
                                   int32_t advancement, int32_t balance) override;

    void TrackPurchase(const Engine::ProductData& product, const Engine::IInAppProduct& inAppProduct, const std::string& skuId,
                       const std::string& transactionId) override;
    void TrackChallenge(const Engine::Challenge& challenge, const Engine::ChallengeCost& cost) override;
    void TrackChallengeResult(const Engine::Challenge& challenge, const Engine::ChallengeResult& result) override;

    void TrackEquipHeroForBattle(const Engine::EquippedHero& hero, const std::string& party, int32_t slot) override;
    void TrackEquipHeroForBattlePvpDefence(const Engine::EquippedHero& hero, int32_t slot) override;
    void TrackEquipHeroToParty(const Engine::EquippedHero& hero, const std::string& party, int32_t slot) override;
    void TrackEquipHeroToMazeParty(const Engine::EquippedHero& hero, const std::string& party, int32_t slot) override;
    void TrackEquipHeroToPvPParty(const Engine::EquippedHero& hero, int32_t slot) override;
    void TrackEquipRune(const Engine::Rune& rune, const Engine::HeroId& hero) override;
    void TrackEquipRuneRemove(const Engine::Rune& rune, const Engine::HeroId& hero) override;

    void TrackActivity(const std::string& action, const std::string& target) override;
    void TrackActivityUI(const std::string& target, const std::string& source) override;
    void TrackActivityUIOffer(const std::string& target, const std::string& source, const std::string& offerType,
                              const std::string& offerName) override;
    void TrackActivityUICarouselEvent(const std::string& eventId) override;
    void TrackSocialGuild(const std::string& action, const std::string& guildId, int32_t numGuildMembers,
                          const std::string& targetPlayerId) override;
    void TrackSocialChat(const std::string& guildId, int32_t numGuildMembers, int32_t messageLength) override;
    void TrackSocialPlayer(const std::string& action, const std::string& targetPlayerId) override;
    void TrackSocialShare(const std::string& contentType) override;
private:
    // An event as reported, before it is stamped. Deliver puts Fields under a key made from Type:
    // "abc" gives event_type "abc" and the fields under "abc_event".
    struct MetricsEvent {
        std::string Type;
        Json Fields;
    };
    // Converts to JSON right away, so a waiting event keeps the values it was reported with, while
    // session, rank and guild are added at delivery.
    template<class Event>
    void Report(const char* type, const Event& event) {
        BatchEvent({type, ToJson(event)});
    }
    void BatchEvent(MetricsEvent event);
    // Can turn false again: after an empty player id is set, new events wait in preInitQueue and
    // Tick no longer drives the transport.
    bool IsReady() const { return initState == Engine::MetricsInitState::Initialized && !trackingPlayerId.empty() && clock; }
    // Call only when IsReady holds, since clock, queue and prevTimestamp are used unchecked.
    void Deliver(const MetricsEvent& event);
    int64_t NextTimestamp();

    MetricsNeeds needs;
    // Asked at delivery, not at the report; when it gives no number the event has no instance_id.
    std::function<std::optional<int32_t>()> instanceId;
    Engine::MetricsInitState initState = Engine::MetricsInitState::Uninitialized;
    // Also false before Init, so it takes initState as well to tell switched off from undecided.
    bool isEnabled = false;
    const Engine::IClock* clock = nullptr;
    // The rank is 0 until it is set or Init runs, which reads the stored one and falls back to 1.
    int32_t sessionId = 0, trackingPlayerRank = 0;
    // The setters also write these to the preferences, where Init reads them, so a value set
    // before Init is not lost.
    std::string trackingPlayerId, trackingGuildId;
    // Serves as a template: Ask adds player, batch id and events to a copy, never to this one.
    MetricsMessage device;                 // what every message says about this device
    std::deque<MetricsEvent> preInitQueue; // until the switch, the player and the time are known
    // Empty until Init, because the name of the stored value contains the device id.
    std::optional<StoredLong> prevTimestamp;
    std::optional<MetricsQueue> queue;
    // Declared last so that it is destroyed first, as it holds a reference to this tracker. It
    // stays empty when the first Init switches tracking off, which is why Tick checks it.
    std::optional<WexlMetricsTransport> transport;
};

}
