/*
 * Tests how reports become stored JSON lines, and how those lines leave in batches for an endpoint
 * that the Collector base plays. A tracked event is stamped, written to the preferences under a
 * running index, posted with others and removed once answered or given up. Two times are at work:
 * Clock.Now gives the stamps, while Seconds decides when a batch is due. Reports are held back
 * until Init, the clock and the player's id have been given, which LogIn does in one go.
 */
#include "client/analytics/metrics_object.h"
#include "tests/client/collector.h"
#include "tests/support/log_lines.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Client;
using namespace Qor::Engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Holds one tracker at a time, together with the preferences of its run. Calling Run again within
// a test plays a restart of the program on the same folder.
struct MetricsTest : testing::Test, Collector {
    LogLines Log;
    std::vector<std::unique_ptr<Platform::Preferences>> Runs; // those before the last were killed
    std::unique_ptr<MetricsObject> Object;

    MetricsTest() {
        // The first run has to exist before the poll is added, because the lambda takes
        // Runs.back(). It looks that up at each call, so after a restart it saves the new
        // preferences and leaves those of the killed run alone.
        Run();
        World.Poll.Add([this] { Runs.back()->SaveChanges(); });
    }
    ~MetricsTest() override { Object.reset(); }

    void Run() {
        // The old object goes first, as it works on the preferences of the run that ends. The new
        // ones open the same path and so begin with what had been saved there.
        Object.reset();
        Runs.push_back(std::make_unique<Platform::Preferences>(Folder / "preferences"));
        Object = std::make_unique<MetricsObject>(
            World,
            MetricsNeeds{.Network = Network, .Preferences = *Runs.back(), .Milliseconds = [this] { return int64_t(Seconds * 1000); }});
    }
    WexlMetricsTrackerImpl& Metrics() { return Object->Metrics; }
    // Even with enable false the clock and the player are set, so a tracker that is switched off
    // goes through the same steps.
    void LogIn(bool enable = true) {
        Metrics().Init(enable, Url("http", "/collect"));
        Metrics().SetClock(Clock);
        Metrics().SetDeveloperPlayerId("p1");
    }
    void Track(int count) {
        for (int i = 0; i < count; i++) Metrics().TrackActivity("tap", "");
    }
    std::vector<size_t> Sizes() { // of the batches that have arrived since the last call
        std::vector<size_t> sizes;
        for (auto& post : TakePosts()) sizes.push_back(post["events"].size());
        return sizes;
    }
    // A place whose event has been sent, dropped or never written reads as an empty text, which
    // the tests use to see that it is gone.
    std::string Line(int64_t index) { // what waits at this place of the queue
        return Runs.back()->GetString(Format("metrics.{0}.{1}", Network::DeviceInformation(*Runs.back()).DeviceId(), index));
    }
    // The text sought has nine characters, so adding 8 lands on its brace: a line ending in
    // "activity_event":{"action":"tap"}} gives {"action":"tap"}}, with the outer closing brace
    // still on it. The place must hold an event, since for an empty line npos plus 8 wraps round
    // to 7 and substr throws.
    std::string Fields(int64_t index) { // of the event's kind alone
        auto line = Line(index);
        return line.substr(line.find("_event\":{") + 8);
    }
};

TEST_F(MetricsTest, StampsEventsAndNumbersThoseOfAnOperation) {
    LogIn();
    Clock.Now = 1000;
    Metrics().SetPlayerRankForTracking(1);
    Metrics().TrackSession(3, "login");
    Metrics().TrackEconSource(Currency::Gems(100, 0), 100, 100, {TrackingSource::system, "initial_allocation"});
    // Stamps keep rising though the clock falls. The first two events got 1000 and 1001, the
    // second because 1000 was taken, and the next two get 1002 and 1003 instead of 400.
    Clock.Now = 400; // set back by the server
    {
        // The instance id goes with the scope: the funnel event carries 77 and the activity after
        // it has none. The guild set inside stays, so both carry "g".
        auto scope = Object->UseTrackingInstance(TrackingInstance::fuse_heroes, 77);
        Metrics().SetPlayerGuildForTracking("g");
        // A byte of 0xFF cannot occur in UTF-8 and comes out as U+FFFD, the quote is escaped, and
        // the valid letter before them is left as it is.
        Metrics().TrackFunnel("ä\xff\"");
    }
    Track(1);
    EXPECT_EQ(Line(0), R"({"event_type":"launch","session":3,"client_ts":1000,"player_level":1,"social_group":"",)"
                       R"("launch_event":{"launch_type":"login"}})");
    EXPECT_EQ(Line(1), R"({"event_type":"econ_source","session":3,"client_ts":1001,"player_level":1,"social_group":"",)"
                       R"("econ_source_event":{"source":"system","action":"initial_allocation","virtual_currency":"gems",)"
                       R"("virtual_currency_amount":100,"virtual_currency_free_amount":100,"virtual_currency_balance":100}})");
    EXPECT_EQ(Line(2), R"({"event_type":"funnel","session":3,"client_ts":1002,"player_level":1,"social_group":"g","instance_id":77,)"
                       "\"funnel_event\":{\"funnel_step\":\"ä\uFFFD\\\"\"}}");
    EXPECT_EQ(
        Line(3),
        R"({"event_type":"activity","session":3,"client_ts":1003,"player_level":1,"social_group":"g","activity_event":{"action":"tap"}})");
}

TEST_F(MetricsTest, SaysOfEachReportWhatTheEndpointExpects) {
    LogIn();
    auto& metrics = Metrics();
    std::vector<std::string> expected;
    // Notes what the call just above should have written. Nothing is compared until the end, where
    // the position in this list serves as the index in the queue, so calls and checks must stay in
    // the same order.
    auto check = [&](const char* fields) { expected.push_back(fields); };
    // The 25 gems are paid ones, so the paid amount is written and the free amount of 0 left out.
    // No source was given, which is reported as "none".
    metrics.TrackEconSink(Currency::Gems(0, 25), 25, 5, {.Action = "a"});
    check(R"({"source":"none","action":"a","virtual_currency":"gems","virtual_currency_amount":25,"virtual_currency_paid_amount":25,)"
          R"("virtual_currency_balance":5}})");
    // The currency's name is made from the hero's in small letters, "Owl" becoming "cards_owl",
    // while level, rank and object id go into fields of their own.
    metrics.TrackEconSource(Currency::Cards(HeroDataId("Owl"), HeroId("h1"), 4, 3), 1, 2,
                            {TrackingSource::shop, "a", "t", TargetCategory::iap});
    check(
        R"({"source":"shop","action":"a","target":"t","target_category":"iap","virtual_currency":"cards_owl","virtual_currency_amount":1,)"
        R"("virtual_currency_balance":2,"c_card_level":4,"c_card_rank":3,"c_object_id":"h1"}})");
    // The four numbers are the minor advancement and balance, then the major ones. A 0 among them
    // is written too.
    metrics.TrackProgressionCore(TrackingSource::battle, "win", {5, 10, 0, 2});
    check(R"({"source":"battle","action":"win","prog_type":"tv_core","prog_minor_advancement":5,"prog_minor_balance":10,)"
          R"("prog_major_advancement":0,"prog_major_balance":2}})");
    metrics.TrackProgressionQuest(TrackingSource::quest, "a", AchievementDataId("Q1"), 3, 9, AchievementStage::InProgress,
                                  AchievementStage::Collected);
    check(R"({"source":"quest","action":"a","target":"Q1","target_category":"quest","prog_type":"quest","prog_minor_advancement":3,)"
          R"("prog_minor_balance":9,)"
          R"("prog_major_advancement":2,"prog_major_balance":2}})");
    metrics.TrackProgressionQuest(TrackingSource::quest, "a", DailyQuestDataId("D1"), 0, 1, DailyQuestStage::InProgress,
                                  DailyQuestStage::RequirementsNotMet);
    check(R"({"source":"quest","action":"a","target":"D1","target_category":"daily_quest","prog_type":"daily_quest",)"
          R"("prog_minor_advancement":0,)"
          R"("prog_minor_balance":1,"prog_major_advancement":3,"prog_major_balance":0}})");
    // The difficulty has no field of its own and becomes part of the progression type,
    // "campaign_nightmare".
    metrics.TrackProgressionCampaign(TrackingSource::battle, "a", DungeonId("dung6"), DungeonDifficulty::Nightmare, {1, 2, 3, 4});
    check(R"({"source":"battle","action":"a","target":"dung6","target_category":"challenge","prog_type":"campaign_nightmare",)"
          R"("prog_minor_advancement":1,)"
          R"("prog_minor_balance":2,"prog_major_advancement":3,"prog_major_balance":4}})");
    // The call names just the fort, 6, which is reported as the balance, with an advancement of 1.
    metrics.TrackProgressionPvPFort(TrackingSource::pvp, "a", PvPSeasonDataId("S"), 6);
    check(R"({"source":"pvp","action":"a","target":"S","target_category":"pvp_season","prog_type":"pvp_fort",)"
          R"("prog_major_advancement":1,"prog_major_balance":6}})");
    // The action joins the challenge's type with the kind of battle, giving "pvp_defence". Rank 12
    // is sent as the player's rating and party power 3400 as the minor rating. The empty second
    // argument still yields costs and balances of 0.
    metrics.TrackChallenge({.Type = BattleType::Defence,
                            .BattleId = 77,
                            .ChallengeType = "pvp",
                            .Target = "arena01",
                            .PlayerRank = 12,
                            .PartyPower = 3400,
                            .PvpOpponentId = "p9"},
                           {});
    check(R"({"action":"pvp_defence","target":"arena01","target_category":"challenge","challenge_type":"pvp","c_battle_id":77,)"
          R"("player_rating":12,)"
          R"("c_player_minor_rating":3400,"c_chaos_energy_cost":0,"c_chaos_energy_balance":0,"c_energy_cost":0,"c_energy_balance":0,)"
          R"("target_developer_player_id":"p9"}})");
    // The challenge's own rating, 7, is apart from the player's, which stays 0 because no rank was
    // given. A win is written as 1, not as true.
    metrics.TrackChallengeResult({.ChallengeType = "titan", .Target = "boss", .Category = TargetCategory::chaos_titan, .Rating = 7},
                                 {.IsWin = true,
                                  .TurnsTaken = 6,
                                  .Turns21 = 1,
                                  .TurnsAbove21 = 2,
                                  .TurnsBelow21 = 3,
                                  .TotalValueAbove21 = 44,
                                  .TotalValueBelow21 = 55});
    check(R"({"action":"titan","target":"boss","target_category":"chaos_titan","challenge_type":"titan","c_battle_id":0,"player_rating":0,)"
          R"("c_player_minor_rating":0,"result_is_win":1,"c_turns_taken":6,"c_turns_21":1,"c_turns_below_21":3,"c_turns_above_21":2,)"
          R"("c_total_value_below_21":55,"c_total_value_above_21":44,"challenge_rating":7}})");
    // Slots are counted from 0 in the call and from 1 in the report.
    metrics.TrackEquipHeroForBattlePvpDefence({HeroDataId("Owl"), HeroId("h1"), 4, 3}, 0);
    check(R"({"action":"party_battle_comp_defence","target":"Owl","target_category":"card","inventory":"pvp_defence",)"
          R"("inventory_type":"party",)"
          R"("inventory_slot":1,"c_card_level":4,"c_card_rank":3,"c_object_id":"h1"}})");
    // Here an empty target is written, whereas the empty second text of TrackActivity leaves no
    // trace in the line.
    metrics.TrackActivityUIOffer("", "hub", "pack", "");
    check(R"({"source":"hub","action":"activity_ui","target":"","target_category":"activity_ui","offer_type":"pack"}})");
    // A value of -1 means that there is none, and no social_value is written.
    metrics.TrackSocialGuild("join", "g1", -1, "");
    check(R"({"action":"join","target":"g1","target_category":"guild","social_type":"join"}})");
    // Of the two numbers just the second, 12, reaches the report.
    metrics.TrackSocialChat("g1", 20, 12);
    check(R"({"action":"chat","target":"g1","target_category":"guild","social_type":"chat","social_value":12}})");
    // The player's id is written even when it is empty.
    metrics.TrackSocialPlayer("invite", "");
    check(R"({"action":"invite","social_target_player_id":"","social_type":"invite"}})");
    // Nothing is expected of this call. The line after the last expected one must be empty, which
    // shows that it queues no event.
    metrics.TrackUserCreation("Ada");
    for (size_t i = 0; i < expected.size(); i++) EXPECT_EQ(Fields(int64_t(i)), expected[i]);
    EXPECT_EQ(Line(int64_t(expected.size())), "");
}

TEST_F(MetricsTest, WaitsForThePlayer) {
    Track(1); // before anybody has switched it on
    Metrics().Init(true, Url("http"));
    // With the tap before them these make 101 reports, and 100 can wait. The last, "99", is the
    // one that is lost, so "0" to "98" follow the tap at places 1 to 99 and the next tap takes
    // place 100.
    for (int i = 0; i < 100; i++) Metrics().TrackFunnel(std::to_string(i));
    EXPECT_EQ(Line(0), "");
    Metrics().SetClock(Clock);
    Metrics().SetDeveloperPlayerId("p1");
    Track(1);
    EXPECT_EQ(Fields(0), R"({"action":"tap"}})");
    EXPECT_EQ(Fields(1), R"({"funnel_step":"0"}})");
    EXPECT_EQ(Fields(99), R"({"funnel_step":"98"}})");
    EXPECT_EQ(Fields(100), R"({"action":"tap"}})");
}

TEST_F(MetricsTest, FullBatchesLeaveAtOnceTheRestAfterAMinute) {
    LogIn();
    Track(3);
    // The first batch is due five seconds after the start, later ones that are not full after a
    // minute.
    Pass(4.9);
    EXPECT_THAT(Sizes(), IsEmpty());
    Pass(0.1);
    auto first = TakePosts().at(0);
    // The batch is named after the player and the stamp of its oldest event, which here is the
    // clock's own time.
    EXPECT_EQ(first["batch_id"], Format("p1/{0}", Clock.Now));
    EXPECT_EQ(first["env"], "prod");
    EXPECT_EQ(first["events"].size(), 3u);
    EXPECT_EQ(Line(2), "");
    // Makes two full batches of 100, which need no wait, and 50 events that stay for the minute.
    Track(250);
    Pass(0);
    EXPECT_THAT(Sizes(), ElementsAre(100, 100));
    Pass(59.9);
    EXPECT_THAT(Sizes(), IsEmpty());
    Pass(0.1);
    EXPECT_THAT(Sizes(), ElementsAre(50));
}

TEST_F(MetricsTest, RepeatsWhatTheEndpointDidNotTakeFiveTimesAtMost) {
    LogIn();
    // A JSON answer ends a batch unless its status is "error", so the first three answers do, even
    // the one that says "fail". The fourth batch gets an empty text and then a page, and is posted
    // twice more before the matter is closed.
    Answers = {"{}", R"({"status":"fail"})", "[1]", "", "<html>"};
    for (int i = 0; i < 4; i++) {
        Track(1);
        Pass(60);
    }
    EXPECT_THAT(Sizes(), ElementsAre(1, 1, 1, 1));
    Pass(59.9);
    EXPECT_THAT(Sizes(), IsEmpty());
    Pass(0.1);
    Pass(60);
    EXPECT_THAT(Sizes(), ElementsAre(1, 1)); // the empty answer and the page were none

    // Five errors use up the five attempts. In eight minutes there are five posts, and the next
    // event then travels in a batch of one, without the event that was given up.
    Answers.assign(5, R"({"status":"error"})");
    Track(1);
    for (int i = 0; i < 8; i++) Pass(60);
    EXPECT_THAT(Sizes(), ElementsAre(1, 1, 1, 1, 1));
    Track(1);
    Pass(60);
    EXPECT_THAT(Sizes(), ElementsAre(1));
}

TEST_F(MetricsTest, SurvivesAKilledProgramAndASilentEndpoint) {
    LogIn();
    // Fills places 0 to 99, which are posted at once and answered with an error, so they stay in
    // the queue to be repeated.
    Track(100);
    Answers = {R"({"status":"error"})"};
    Pass(0);
    auto first = TakePosts().at(0);
    // That makes 1001 events where 1000 have room. The oldest makes way, though it belongs to the
    // batch being repeated, so place 0 is empty and place 1 is not.
    Track(901); // with the batch under way one too many
    Pass(0, 1);
    EXPECT_EQ(Line(0), "");
    EXPECT_NE(Line(1), "");
    Run();
    // A line broken off in the middle, at place 3. It must be passed over without stopping those
    // behind it.
    Runs.back()->SetString(Format("metrics.{0}.3", Network::DeviceInformation(*Runs.back()).DeviceId()), "{\"event_ty");
    Clock.Now -= 5000;
    LogIn();
    // One more event pushes out place 1, so the queue now begins at 2. The first batch therefore
    // holds the old events 2 and 4, with the damaged 3 left out between them.
    Track(1);
    Pass(5);
    auto posts = TakePosts();
    auto& again = posts.at(0);
    EXPECT_EQ(again["batch_id"], Format("p1/{0}", Clock.Now + 5002)); // the second has become the oldest, the fourth is damaged
    EXPECT_EQ(again["events"][0], first["events"][2]);
    EXPECT_EQ(again["events"][1], first["events"][4]);
    size_t sum = 0;
    for (auto& post : posts) sum += post["events"].size();
    // Of the 1000 places one is damaged, which leaves 999 events: nine full batches go now, and
    // the other 99 after the minute.
    EXPECT_EQ(sum, 900u);
    Pass(60);
    EXPECT_THAT(Sizes(), ElementsAre(99));
}

TEST_F(MetricsTest, SwitchedOffItKeepsNothing) {
    Track(1);
    // The tap from before the login was held until now and is dropped, as is the one after it.
    LogIn(false);
    Track(1);
    Pass(60);
    EXPECT_EQ(Line(0), "");
    EXPECT_THAT(Requests, IsEmpty());
    EXPECT_EQ(Metrics().InitState(), MetricsInitState::Initialized);
}

TEST_F(MetricsTest, OneOperationIsUnderWayAtATime) {
    // The id is made from a time in milliseconds and may well be negative.
    EXPECT_EQ(MetricsObject::TrackingInstanceIdAt(1'700'000'000'000), -502'120'448);
    // The scope that joins leaves the running operation as it is, both when made and when it ends,
    // so 5 remains.
    auto outer = Object->UseTrackingInstance(TrackingInstance::fuse_heroes, 5);
    { auto joined = Object->UseTrackingInstanceIfNotActive(TrackingInstance::craft_item, 6); }
    EXPECT_EQ(Object->CurrentTrackingInstanceId(), 5);
    {
        // Being refused does not make this scope harmless: when it ends it closes the running
        // operation. Nothing is active after it, and giving up the outer scope then logs "No
        // active instance".
        auto refused = Object->UseTrackingInstance(TrackingInstance::craft_item, 6);
        EXPECT_EQ(Object->CurrentTrackingInstanceId(), 5);
    }
    EXPECT_EQ(Object->CurrentTrackingInstanceId(), std::nullopt);
    outer = {};
    EXPECT_THAT(Log, ElementsAre("Instance already active \"fuse_heroes\". Trying to create \"craft_item\".", "No active instance"));
}

}
