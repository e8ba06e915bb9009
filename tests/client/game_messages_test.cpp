/*
 * Feeds written server messages to the message handler and checks what comes out: an action in the
 * game's queue, a call to the store, a line in the log or nothing. One test goes through the whole
 * list of server messages with random content and compares each action's fields with those of its
 * message, both turned into text and matched by name. The others cover what such a comparison
 * can't, such as translated codes, refused results and incomplete messages. The last fixture turns
 * to quest reactions and checks that an event's progress finds its way back to the rules.
 */
#include "client/reactions/quest_reactions.h"
#include "client/shell/game_messages.h"
#include "engine/messages/actions.h"
#include "engine/rules/events/achievement_engine.h"
#include "protocol/messages.h"
#include "tests/protocol/random_record.h"
#include "tests/support/log_lines.h"
#include "tests/support/player_fixture.h"

#include <map>

using namespace Qor;
using namespace Qor::Client;
using namespace Qor::Pb::Messages;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Notes each call as one line of text, so that a test can check the kind, the transaction and the
// order of the calls in a single comparison.
struct RecordingStore : Engine::IStore {
    std::vector<std::string> Calls;
    void OnPurchaseValidated(const std::string& id) override { Calls.push_back("validated " + id); }
    void OnPurchaseValidationRetry(const std::string& id) override { Calls.push_back("retry " + id); }
    void OnPurchaseValidationFailed(const std::string& id) override { Calls.push_back("failed " + id); }
    void OnPurchaseClaimed(const std::string& id, bool success) override { Calls.push_back(Format("claimed {0} {1}", id, success)); }
};

// The order of the members matters: they are constructed from top to bottom. The game is handed
// the ones above it, and the message handler is handed the game.
struct GameMessagesTest : testing::Test {
    TestClock Clock;
    Engine::IEngineCallbacks Callbacks;
    RecordingStore Store;
    Engine::IAssetBundleDownloader Downloader;
    Engine::IAssets Assets;
    SentRequests Requests;
    Engine::QorGame Game{{Callbacks, Clock, Store, Downloader, Assets, Requests}};
    GameMessages Messages{Game};
    LogLines Log;

    template<class Action, class Message>
    std::shared_ptr<Action> Sent(const Message& message) {                  // null when nothing was
        // The message goes through its written form, as it would on the line. The handler must say
        // that it knows the message, even if no action follows from it.
        EXPECT_TRUE(Messages.OnMessage(Message::MessageId, Pb::Write(message)));
        // Taking the whole queue leaves it empty for the next message, so each call sees only its
        // own result. The cast also gives null if the action is of another type than expected.
        auto actions = std::exchange(Game.ActionQueue, {});
        return actions.empty() ? nullptr : std::dynamic_pointer_cast<Action>(actions.front());
    }
};

// What a field of an action or of a message holds, as one text.
std::string AsText(int32_t number) { return std::to_string(number); }
// Gives 1 or 0, the same text that a number with this value would have.
std::string AsText(bool flag) { return std::to_string(flag); }
std::string AsText(const std::string& text) { return text; }
std::string AsText(const Engine::QorId& id) { return id.StringValue(); }
// Enums are compared by their number, because the engine and the protocol have different types for
// the same thing.
template<class E>
    requires std::is_enum_v<E>
std::string AsText(E value) { return std::to_string(int32_t(value)); }
template<class Result>
std::string AsText(const std::function<Result()>&) { return ""; }
// A missing record becomes an empty text, which is also what the message's side yields when it
// holds no record.
template<class R>
std::string AsText(const std::shared_ptr<R>& record) { return record ? Pb::Write(*record) : ""; }
template<class T>
std::string AsText(const std::vector<T>& list) {
    std::string text;
    // The separator follows each item, the last one too: "a" and "b" become "a|b|". The text for a
    // message's repeated records is built the same way, or equal lists would differ.
    for (auto& item : list) text += AsText(item) + '|';
    return text;
}
// The counterpart for messages, whose fields are known only through their description. The place
// is untyped, so the kind and whether the field is repeated decide which type it is read as.
std::string AsText(const void* message, const Pb::FieldInfo& field) {
    auto* place = Pb::ValueIn(message, field);
    if (field.Kind == Pb::Kind::Text)
        return field.Repeated ? AsText(*static_cast<const std::vector<std::string>*>(place)) : static_cast<const Pb::Text*>(place)->Get();
    if (field.Kind != Pb::Kind::Record) return AsText(*static_cast<const int32_t*>(place));
    std::string text;
    // A single record goes through the same loop as a list, but gets no separator, to match the
    // text of a single record in an action.
    for (size_t i = 0; i < field.Record->Size(place); i++) {
        Pb::WriteRecord(field.Record->At(place, i), field.Record->Info(), text);
        if (field.Repeated) text += '|';
    }
    return text;
}

// The message's field for each field of an action that is not of the same name; "" where it is made of something else.
const std::map<std::string, std::string> OtherNames = {
    {"S2C_FriendsRefreshed.ReceivedInvites", "FriendReceivedInvites"}, {"S2C_FriendsRefreshed.SentRequests", "FriendSentRequests"},
    {"S2C_FriendsAcceptError.LocalizationKey", ""}, {"S2C_FriendsAcceptError.Remove", ""}, {"S2C_FriendsRemoveError.LocalizationKey", ""},
    {"S2C_GuildInfoResponse.State", "GuildState"}, {"S2C_GuildPublicInfo.State", "GuildPublicState"},
    {"S2C_GuildStateChanged.State", "GuildState"}, {"S2C_GuildCreateResponse.State", "GuildState"},
    {"S2C_GuildJoinResponse.State", "GuildState"}, {"S2C_GuildUpdateResponse.State", "GuildState"},
    {"S2C_GuildKickResponse.State", "GuildState"}, {"S2C_GuildSuggestions.Guilds", "SuggestedGuilds"},
    {"S2C_GuildFuseRequestsInit.FuseRequests", "Requests"}, {"S2C_GuildFuseRequestUpdate.FuseRequest", "Request"},
    {"S2C_GuildBossInfo.PlayerKillCount", "OwnKillCount"}, {"S2C_GuildBossInfo.PublicGuildState", "OwnGuildState"},
    {"S2C_GuildBossInfo.GuildRank", "OwnGuildRank"}, {"S2C_GuildBossInfo.Guilds", "Leaderboard"},
    {"S2C_ExternalAuthenticated.Service", ""}, {"S2C_ExternalAuthenticationFailed.Service", ""},
    {"S2C_ExternalContinueExistingGame.Service", ""}, {"S2C_PvPBattleResultResponse.BattleId", ""},
    {"S2C_GlobalInbox.InboxMessages", "Inbox"}, {"S2C_ConfigEvents.ConfigEvents", "Events"}, {"S2C_ShopElements.ShopElements", "Elements"},
    {"S2C_TimerChestOpenResponse.ChestId", ""}, {"S2C_TimerChestOpenResponse.DynamicEventPointsReward", "DynamicEventPoints"},
    {"S2C_FreeChestClaimResponse.DynamicEventPointsReward", "DynamicEventPoints"},
    {"S2C_GrandChestClaimResponse.DynamicEventPointsReward", "DynamicEventPoints"},
    {"S2C_DailyQuestClaimResponse.DynamicEventPointsReward", "DynamicEventPoints"},
    {"S2C_DailyBoostClaimResponse.DynamicEventPointsReward", "DynamicEventPoints"},
};

// Finds the action's real type and walks through its fields. For each one the message's field is
// looked up by the same name unless the table above gives another: State of S2C_GuildInfoResponse
// is compared with GuildState.
void CompareFields(const std::string& name, const void* message, const Pb::RecordInfo& info, const Engine::GameAction& action) {
    Dispatch(Engine::AllActions(), action, [&](const auto& own) {
        // An action without fields has nothing to visit and is passed over.
        if constexpr (requires { own.Visit([](auto&&...) {}); })
            own.Visit([&](std::string_view field, const auto& value) {
                auto other = OtherNames.find(Format("{0}.{1}", name, field));
                auto source = other == OtherNames.end() ? std::string(field) : other->second;
                if (source.empty()) return;
                auto found = std::ranges::find(info.Fields, source, &Pb::FieldInfo::Name);
                // Must come before the comparison, which reads what was found. It leaves only the
                // visit of this one field, so the remaining fields are still compared.
                ASSERT_NE(found, info.Fields.end()) << name << " " << field;
                EXPECT_EQ(AsText(value), AsText(message, *found)) << name << " " << field;
            });
    });
}

TEST_F(GameMessagesTest, EveryFieldOfAnActionIsTheMessages) {
    std::vector<std::string> unhandled, silent;
    // A fixed seed, so that the same contents come on each run.
    Pb::RandomRecord random(7);
    // Works on a message type instead of a value. A message ends up in one of three ways: unknown
    // to the handler, known but without an action, or with exactly one action whose fields are
    // compared.
    auto check = [&]<class Message>(std::type_identity<Message>) {
        auto message = random.Make<Message>();
        // Each single text gets its own field's name as content. So no two texts of a message are
        // alike, and an action that took the wrong one would be noticed.
        for (auto& field : Message::RecordTable().Fields)                   // an empty id is as good as none
            if (field.Kind == Pb::Kind::Text && !field.Repeated)
                *static_cast<Pb::Text*>(Pb::ValueIn(&message, field)) = field.Name;
        if constexpr (requires { message.GuildState; message.Result; }) message.Result = {};      // what was refused is not passed on
        auto name = std::string(Network::S2C_MessageIdToName(Message::MessageId));
        if (!Messages.OnMessage(Message::MessageId, Pb::Write(message))) return unhandled.push_back(name);
        auto actions = std::exchange(Game.ActionQueue, {});
        if (actions.empty()) return silent.push_back(name);
        EXPECT_EQ(actions.size(), 1u);
        CompareFields(name, &message, Message::RecordTable(), *actions.front());
    };
    // Calls the check for one type after the other in the order of the list, which is also the
    // order expected below.
    [&]<class... Message>(TypeList<Message...>) { (check(std::type_identity<Message>()), ...); }(ServerMessages());

    // Both lists are complete. A server message that newly yields no action, or isn't handled
    // here, shows up as a difference and has to be entered on purpose.
    EXPECT_THAT(silent, ElementsAre("S2C_ShutdownNotification", "S2C_InAppPurchaseClaimResult", "S2C_InAppValidatePurchaseResult",
                                    "S2C_GuildPromoteResponse", "S2C_GuildDemoteResponse", "S2C_GuildChatResponse"));
    EXPECT_THAT(unhandled, ElementsAre("S2C_GameConfig", "S2C_L10N", "S2C_Authenticated", "S2C_AuthenticationFailed", "S2C_Reconnected",
                                       "S2C_ReconnectFailed", "S2C_Disconnect", "S2C_IdleDisconnect", "S2C_HeartBeat", "S2C_Acknowledge",
                                       "S2C_ServerTime", "S2C_GuildSearchResponse"));
}

TEST_F(GameMessagesTest, FriendsStayOnlyWhenTheOwnListIsFull) {
    struct Case { int32_t Reason; const char* Key; bool Remove; };
    // Reason 1 gives friends_accept_error_self_friends_full and keeps the request, so that it can
    // be accepted once there is room. 7 stands for a number without a text of its own and falls
    // back to the generic one.
    const Case cases[] = {{0, "not_requester", true}, {1, "self_friends_full", false}, {2, "out_of_sync", true},
                          {3, "requester_friends_full", true}, {7, "generic", true}};
    for (auto& [reason, key, remove] : cases) {
        S2C_FriendsAcceptError message{.FriendId = "f1", .Reason = S2C_FriendsAcceptError::ErrorReason(reason)};
        auto action = Sent<Engine::FriendsAcceptErrorAction>(message);
        EXPECT_EQ(action->LocalizationKey, Format("friends_accept_error_{0}", key));
        EXPECT_EQ(action->Remove, remove) << reason;
    }
}

TEST_F(GameMessagesTest, PassesOnWhatTheStoreMustKnow) {
    // In this order 0 is validated, 1 and 2 have failed, and 3 asks for another try. The unknown 9
    // is also tried again, so a purchase isn't given up over a code the client doesn't know.
    for (int32_t result : {0, 1, 2, 3, 9}) {
        S2C_InAppValidatePurchaseResult message{.TransactionId = "t", .Result = S2C_InAppValidatePurchaseResult::ResultCode(result)};
        Messages.OnMessage(message.MessageId, Pb::Write(message));
    }
    // Here 0 is the success, so it arrives at the store as True and 1 as False.
    for (int32_t result : {0, 1}) {
        S2C_InAppPurchaseClaimResult message{.TransactionId = "t", .Result = S2C_InAppPurchaseClaimResult::ResultCode(result)};
        Messages.OnMessage(message.MessageId, Pb::Write(message));
    }
    EXPECT_THAT(Store.Calls, ElementsAre("validated t", "failed t", "failed t", "retry t", "retry t", "claimed t True", "claimed t False"));
}

TEST_F(GameMessagesTest, TranslatesSignInServicesAndDropsWhatIsIncomplete) {
    // Sends the number as the service and returns what the action made of it. An unknown number,
    // here 5, still gets a service, but leaves a line in the log.
    auto service = [&](int32_t number) {
        S2C_ExternalAuthenticated message{.ExternalId = "e", .Service = ExternalAuthenticationService(number)};
        return Sent<Engine::ExternalAuthenticationConfirmedAction>(message)->Service;
    };
    EXPECT_EQ(service(0), Engine::ExternalAuthService::GooglePlay);
    EXPECT_EQ(service(1), Engine::ExternalAuthService::GameCenter);
    EXPECT_EQ(service(5), Engine::ExternalAuthService::GameCenter);
    EXPECT_THAT(Log.Take(), ElementsAre("Unknown external service type 5"));

    // Refused although a guild state is enclosed: the result alone keeps it from being passed on.
    // The emptied message after it has no state to pass on. Neither case is worth a line in the
    // log.
    S2C_GuildKickResponse kick{.Result = S2C_GuildKickResponse::ResultCode::NotLeader,
                               .GuildState = std::make_shared<Pb::Game::GuildState>()};
    EXPECT_FALSE(Sent<Engine::GuildKickAction>(kick));
    kick = {};
    EXPECT_FALSE(Sent<Engine::GuildKickAction>(kick));
    EXPECT_THAT(Log, IsEmpty());

    // These lack something their action can't do without, so they are dropped, and the log says
    // what was missing.
    EXPECT_FALSE(Sent<Engine::CraftRuneResponse>(S2C_CraftRuneResponse()));
    EXPECT_FALSE(Sent<Engine::PvPBattleResultResponseAction>(S2C_PvPBattleResultResponse()));
    EXPECT_THAT(Log, ElementsAre("S2C_CraftRuneResponse is dropped: an id is missing",
                                 "S2C_PvPBattleResultResponse is dropped: a record is missing"));

    // Just as empty as the dropped ones, but these must produce an action, or the one who waits
    // would be blocked.
    EXPECT_TRUE(Sent<Engine::DailyQuestClaimResponse>(S2C_DailyQuestClaimResponse())) << "somebody waits for it";
    EXPECT_TRUE(Sent<Engine::DailyBoostClaimResponse>(S2C_DailyBoostClaimResponse()));

    // The message carries a bare number, while the engine's id is a text: 3 becomes "chest3".
    S2C_TimerChestOpenResponse chest{.ChestId = 3};
    EXPECT_EQ(Sent<Engine::OpenTimerChestResponse>(chest)->ChestId.StringValue(), "chest3");
}

struct QuestReactionsTest : PlayerFixture {};

TEST_F(QuestReactionsTest, GivesProgressBackToTheRules) {
    Follow("Merchant");
    // Progress of 2 on the tracked name first becomes an event. The player's record is checked
    // only after that event has been handed to CountStep.
    Game.Metagame().AchievementEngine->ProgressAllValid("Merchant", 2, Engine::TrackingSource::shop, "buy");
    Game.Settle();
    // The last event is used without a check, so the progress above must have raised one by the
    // time the game has settled.
    CountStep(Game.Game, *Game.Last<Engine::AchievementProgressionEvent>());
    EXPECT_EQ(Own.GetAchievementProgression(Engine::AchievementDataId("Merchant01")), 2);
}

}
