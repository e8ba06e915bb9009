#include "bench/random_player/actions.h"

#include "engine/config/hero_data.h"
#include "engine/config/quest_data.h"
#include "engine/config/rune_data.h"
#include "protocol/messages.h"

using namespace Qor;
using namespace Qor::Pb::Game;
using namespace Qor::Pb::Messages;
using Sandbox::Say;

template<class Record>
static std::vector<std::shared_ptr<Record>> List(Record record) { return {std::make_shared<Record>(std::move(record))}; }

static void TellOfGifts(Turn& t) {
    S2C_Vouchers news;
    for (int32_t count = t.Below(3); count > 0; count--) {
        Voucher gift{.Id = Format("gift{0}", count), .Gems = 10 * t.Below(3), .Gold = 1000 * t.Below(3), .Energy = t.Below(5)};
        gift.Heroes = {t.PickKey(t.Config.heroes).StringValue()};
        gift.Items = {t.PickKey(t.Config.items).StringValue()};
        gift.Runes = {Format("{0}_{1}_{2}", 1 + t.Below(5), 1 + t.Below(5), 1 + t.Below(6))};
        gift.HeroPieces = {Format("random{0}_{1}", 3 + t.Below(3), 5)};
        news.Vouchers.push_back(std::make_shared<Voucher>(gift));
    }
    t.Played.Tell(Say(news));
}

static void TellOfQuests(Turn& t) {
    S2C_DailyQuestsInit news{.DailyQuestBatchIndex = 1, .DailyQuestsLastRefreshed = Sandbox::At(t.Played.World.Clock.Now)};
    for (auto& [id, quest] : t.Config.dailyQuests)
        news.DailyQuestStates.push_back(std::make_shared<DailyQuestState>(
            DailyQuestState{.Id = id.StringValue(), .Stage = DailyQuestState::QuestStage(t.Below(3)), .Progression = t.Below(3)}));
    t.Played.Tell(Say(news));
}

const std::vector<Action>& ServerNews() {
    static const std::vector<Action> news = {
        {"gifts", TellOfGifts},
        {"quests", TellOfQuests},
        {"events for everybody", [](Turn& t) {
             ConfigEvent event{.Id = "bonus", .StartTime = "2017-01-01 00:00:00", .EndTime = "2099-01-01 00:00:00", .DoubleExp = t.Chance(), .HalfEnergyCost = t.Chance()};
             event.TitanNeverHides = t.Chance(30);
             event.KeyPortalBonusDropRate = t.Chance();
             t.Played.Tell(Say(S2C_ConfigEvents{.Events = List(event)}));
         }},
    };
    return news;
}
