/*
 * Makes up messages that the server sends without being asked: gifts, quest states, events and
 * maze news. Each action fills its records with random choices from the Turn, packs them with Say
 * and hands them to Tell of the played game, which passes them on at once. What the game makes of
 * them shows when its frames run next. ServerNews names these actions and offers them as one list.
 */
#include "bench/random_player/actions.h"
#include "engine/config/dungeon_data.h"
#include "engine/config/globals.h"
#include "engine/config/hero_data.h"
#include "engine/config/quest_data.h"
#include "engine/config/rune_data.h"
#include "engine/player/hero.h"
#include "engine/rules/heroes/craft_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/map/maze_engine.h"
#include "protocol/messages.h"

using namespace Qor;
using Engine::HeroDataId, Engine::HeroSacrificeType;
using namespace Qor::Pb::Game;
using namespace Qor::Pb::Messages;
using Sandbox::Say;

// Callers write the record with named fields in braces, which make_shared could not forward, so it
// is built first and then moved into the shared pointer.
template<class Record>
static std::vector<std::shared_ptr<Record>> List(Record record) {
    return {std::make_shared<Record>(std::move(record))};
}

// The amounts are drawn separately, so a gift may hold any mixture of them, but it names one hero
// and one item every time.
static Voucher Gift(Turn& t, const std::string& id) {
    Voucher gift{.Id = id, .Gems = 10 * t.Below(3), .Gold = 1000 * t.Below(3), .Energy = t.Below(5)};
    gift.Heroes = {t.PickKey(t.Config.heroes).StringValue()};
    gift.Items = {t.PickKey(t.Config.items).StringValue()};
    // Draws of 2, 0 and 4 give "3_1_5".
    gift.Runes = {Format("{0}_{1}_{2}", 1 + t.Below(5), 1 + t.Below(5), 1 + t.Below(6))};
    // A draw of 1 gives "random4_5". The second entry is the id of a craftable hero with "_20"
    // behind it.
    gift.HeroPieces = {Format("random{0}_{1}", 3 + t.Below(3), 5),
                       t.Pick(t.Rules.CraftEngine->GetCraftableHeroIds()).StringValue() + "_20"};
    return gift;
}

// What one of the player's heroes, or a superior one, is made from.
static std::vector<std::string> MaterialsForSomebody(Turn& t) {
    std::vector<std::string> heroes;
    // A copy, since the next line may replace the whole list with that of a superior hero.
    auto materials = t.Rules.HeroEngine->GetHero(t.Hero()).HeroData().EvolveMaterials;
    if (t.Chance()) materials = t.Config.superiorHeroDatas.At(t.Pick(t.Rules.CraftEngine->GetAvailableSuperiorHeroes())).Materials;
    for (auto& material : materials) {
        std::vector<HeroDataId> fitting = {material.HeroDataId};
        // Only a material of type Hero names its hero. For the others the choice starts from all
        // heroes and is then narrowed to those with the right number of stars.
        if (material.Type != HeroSacrificeType::Hero) fitting = t.Config.globals->AllHeroIds;
        if (material.Type != HeroSacrificeType::Hero)
            std::erase_if(fitting, [&](auto& id) { return t.Config.heroes.At(id).Stars != material.Stars; });
        // Each piece is picked anew, so a Count of 3 adds three entries, and the same hero may be
        // among them more than once.
        for (int32_t i = 0; i < material.Count; i++) heroes.push_back(t.Pick(fitting).StringValue());
    }
    return heroes;
}

static void TellOfGifts(Turn& t) {
    S2C_Vouchers news;
    // Counting down keeps the ids apart within one message: a count of 2 gives "gift2" and
    // "gift1". The next message uses the same ids again.
    for (int32_t count = t.Below(3); count > 0; count--)
        news.Vouchers.push_back(std::make_shared<Voucher>(Gift(t, Format("gift{0}", count))));
    if (t.Chance(20)) news.Vouchers.push_back(std::make_shared<Voucher>(Voucher{.Id = "materials", .Heroes = MaterialsForSomebody(t)}));
    if (t.Chance(20))
        news.Vouchers.push_back(
            std::make_shared<Voucher>(Voucher{.Id = "spirit", .Heroes = {t.Pick(t.Config.globals->AwakenMaterialIds).StringValue()}}));
    // Sent even when no voucher was drawn, so the game also meets an empty list.
    t.Played.Tell(Say(news));
}

static void TellOfQuests(Turn& t) {
    S2C_DailyQuestsInit news{.DailyQuestBatchIndex = 1, .DailyQuestsLastRefreshed = Sandbox::At(t.Played.World.Clock.Now)};
    // Every configured quest gets a state. Stage and progression are drawn independently, so they
    // need not agree with each other.
    for (auto& [id, quest] : t.Config.dailyQuests)
        news.DailyQuestStates.push_back(std::make_shared<DailyQuestState>(
            DailyQuestState{.Id = id.StringValue(), .Stage = DailyQuestState::QuestStage(t.Below(3)), .Progression = t.Below(3)}));
    t.Played.Tell(Say(news));
}

static void TellOfMaze(Turn& t) {
    S2C_MazeGuildRewardsInit rewards;
    S2C_MazeReviveRequestsInit requests;
    auto& guild = t.Played.Server.Others.Guild;
    auto maze = t.Rules.MazeEngine->GetCurrentMazeId();
    // The guild must be tested before its members, as the player may have none. If a condition
    // fails, both messages still go out with empty lists.
    if (guild && guild->Members.size() > 1 && !maze.IsEmpty()) {
        auto& other = guild->Members[0]->PlayerId;
        auto section = t.Pick(t.Rules.MazeEngine->GetMazeSections(maze))->Id.StringValue();
        rewards.Rewards = List(MazeGuildReward{
            .MazeId = maze.StringValue(), .SectionId = section, .RewarderId = other, .MemberIds = {t.Player.Id().StringValue()}});
        requests.Requests =
            List(MazeReviveRequest{.MazeId = maze.StringValue(), .RequesterId = other, .HeroId = "fallen", .RequiredHeal = 3000});
    }
    t.Played.Tell(Say(rewards, requests));
}

const std::vector<Action>& ServerNews() {
    // Built at the first call and shared afterwards. The actions keep nothing themselves; all they
    // use comes from the Turn.
    static const std::vector<Action> news = {
        {"gifts", TellOfGifts},
        {"quests", TellOfQuests},
        {"events for everybody",
         [](Turn& t) {
             // The dates are fixed and far apart, unlike those of the live event below, which
             // follow the clock.
             ConfigEvent event{.Id = "bonus",
                               .StartTime = "2017-01-01 00:00:00",
                               .EndTime = "2099-01-01 00:00:00",
                               .DoubleExp = t.Chance(),
                               .HalfEnergyCost = t.Chance()};
             event.TitanNeverHides = t.Chance(30);
             event.KeyPortalBonusDropRate = t.Chance();
             t.Played.Tell(Say(S2C_ConfigEvents{.Events = List(event)}));
         }},
        {"a live event",
         [](Turn& t) {
             auto data = std::make_shared<DynamicEventData>(DynamicEventData{.Type = DynamicEventData::EventType(t.Below(3))});
             // List serves here to turn a record into a shared pointer: element 0 of a list of
             // one. At 15 shells apiece the limit of 2 costs 30, which the 40 given below can pay.
             data->ShopItems = List(
                 DynamicEventShopItem{.Id = "towel", .Reward = List(Gift(t, "towel"))[0], .PointsId = "shells", .Cost = 15, .Limit = 2});
             int64_t now = t.Played.World.Clock.Now;
             // Already running when it is announced: it began 3,600,000 clock units ago and lasts
             // ten times as long from now.
             DynamicEvent event{.Id = "beach", .Start = now - 3'600'000, .End = now + 36'000'000, .Data = data};
             t.Played.Tell(Say(S2C_DynamicEventInit{
                 .Events = List(event),
                 .PlayerEventPoints = List(DynamicEventPoints{.EventId = "beach", .Points = List(QuestPoints{"shells", 40})})}));
         }},
        {"the guild's maze", TellOfMaze},
    };
    return news;
}
