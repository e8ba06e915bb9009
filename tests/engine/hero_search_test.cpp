/*
 * Looks up where a hero can be obtained and compares the answers as short texts. Sources asks the
 * search engine of a game, and Describe turns each variant it returns into a line such as "craft
 * fire5". The first test takes the sandbox data as it is; the second adds offers for a hero who
 * has no source there and looks again. Expected lists are compared element by element, so the
 * order of the sources counts too.
 */
#include "engine/rules/heroes/hero_search_engine.h"

#include "engine/config/config.h"
#include "engine/config/offer_data.h"
#include "engine/config/product_data.h"
#include "engine/config/reward_data.h"
#include "engine/messages/actions.h"
#include "engine/rules/heroes/summon_engine.h"
#include "tests/support/test_game.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Engine;
using testing::ElementsAre;

namespace {

// std::visit needs a call for each alternative of a variant, so a new kind of source doesn't
// compile here until it gets an overload. The places of a dungeon are handled by the same type
// because the dungeon overload visits them with itself.
struct Describe {
    using Info = HeroSourceInfo;
    std::string operator()(const DungeonSource::Story& story) const { return Format("{0} {1}", story.AreaId, story.Type); }
    std::string operator()(const DungeonSource::Event& event) const { return event.EventId.StringValue(); }
    std::string operator()(const DungeonSource::PortalEvent& event) const { return event.PortalEventId.StringValue(); }
    std::string operator()(const Info::Dungeon& at) const {
        // Joins two levels: dung8, its place "area2 Normal" and a flag give "dung8 in area2 Normal
        // rare".
        return Format("{0} in {1}{2}{3}", at.DungeonId, std::visit(*this, at.DungeonSource.Kind), at.FoundAsCapture ? " captured" : "",
                      at.IsRareDrop ? " rare" : "");
    }
    std::string operator()(const Info::Chest&) const { return "chest"; }
    std::string operator()(const Info::UnknownSummon& summon) const { return Format("summon {0}", summon.SummonDataId); }
    std::string operator()(const Info::RareSummon& summon) const {
        // Flags come in a fixed order and leave no gap when unset: a highlight alone reads "rare
        // summon highlight".
        return Format("rare summon{0}{1}{2}", summon.InNormal ? " normal" : "", summon.InBundle ? " bundle" : "",
                      summon.CurrentlyInHighlight ? " highlight" : "");
    }
    std::string operator()(const Info::HonorSummon&) const { return "honor summon"; }
    std::string operator()(const Info::GuildShopSummon& summon) const { return Format("guild shop summon {0}", summon.Element); }
    std::string operator()(const Info::GloryShopSummon& summon) const { return Format("glory shop summon {0}", summon.Element); }
    std::string operator()(const Info::DynamicEvent& event) const {
        return Format("event {0} {1}", event.DynamicEventId, event.ShopItemId);
    }
    std::string operator()(const Info::DynamicEventOffer& offer) const { return Format("event offer {0}", offer.ProductId); }
    std::string operator()(const Info::Offer& offer) const { return Format("offer {0}", offer.ProductId); }
    std::string operator()(const Info::Craft& craft) const { return Format("craft {0}", craft.CraftId); }
    std::string operator()(const Info::Altar&) const { return "altar"; }
    std::string operator()(const Info::Evolve& from) const { return Format("from {0}", from.Hero); }
    std::string operator()(const Info::DailyQuest& quest) const { return Format("quest {0}", quest.QuestId); }
    std::string operator()(const Info::GuildShop&) const { return "guild shop"; }
    std::string operator()(const Info::GloryShop&) const { return "glory shop"; }
};

std::vector<std::string> Sources(TestGame& game, const char* hero) {
    std::vector<std::string> sources;
    for (auto& source : game.Metagame().HeroSearchEngine->FindHeroSources(HeroDataId(hero)))
        sources.push_back(std::visit(Describe(), source.Kind));
    return sources;
}

TEST(HeroSearch, FindsEveryWayToAHero) {
    struct Case {
        const char* Hero;
        std::vector<std::string> Sources;
    };
    // hero4 has no source in the sandbox, so the next test can trace each line it finds to
    // something it added.
    const Case cases[] = {
        {"FireYsolde2", {"rare summon normal bundle", "craft fire5", "craft FireYsolde2", "craft random5", "altar", "from FireYsolde1"}},
        {"DarkNyx2",
         {"honor summon", "rare summon normal", "guild shop summon Dark", "ndung6 in area2 Nightmare captured", "dung8 in area2 Normal rare",
          "ndung8 in area2 Nightmare captured", "dung11 in area3 Normal captured", "dung12 in area3 Normal captured", "dung14 in area3 Normal captured",
          "dung15 in area3 Normal captured", "craft dark3", "craft random3", "from DarkNyx1"}},
        {"hero4", {}},
    };
    TestGame game;
    for (auto& test : cases) EXPECT_EQ(Sources(game, test.Hero), test.Sources) << test.Hero;
}

// What only some can have now: shops, events, quests and the hero of the day.
TEST(HeroSearch, FindsWhatIsOffered) {
    TestGame game;
    HeroDataId hero("hero4");
    auto& conf = game.Config();
    // The guild shop gets hero4 twice, as a hero and as pieces, and so is listed twice below; the
    // glory shop gets the pieces alone.
    conf.guildShopData->HeroDataIds.push_back(hero);
    conf.guildShopData->HeroPieces = conf.pvpShopData->HeroPieces = ParseHeroPieceRewards({"hero4_5"});
    conf.rewards.At(RewardDataId("QuestEnterDungeon10")).HeroIds = {hero};
    conf.summon.At(SummonDataId("Rare")).HighlightHeroIds = {hero};
    // Has to follow the list set above, which leaves the choice one hero to fall on.
    game.Metagame().SummonEngine->SelectRandomSummonHighlightId(0);

    DynamicEventInitAction events;
    auto& event = *events.Events.emplace_back(std::make_shared<Pb::Game::DynamicEvent>());
    event.Id = "fair";
    // The window reaches from before now to after it, so the event is running when the search
    // asks.
    event.Start = game.Clock.Now - 1000;
    event.End = game.Clock.Now + 1000;
    event.Data = std::make_shared<Pb::Game::DynamicEventData>();
    auto& item = *event.Data->ShopItems.emplace_back(std::make_shared<Pb::Game::DynamicEventShopItem>());
    item.Id = "spirit";
    item.Reward = std::make_shared<Pb::Game::Voucher>();
    item.Reward->Heroes = {"hero4"};
    item.Reward->HeroPieces = {"random_5"};                                 // mistyped
    // The event has to be part of the game before the search can find it.
    game.Do(events);
    EXPECT_THAT(Sources(game, "hero4"),
                ElementsAre("rare summon highlight", "event fair spirit", "quest EnterDungeon", "guild shop", "guild shop", "glory shop"));
    // A search for this hero also meets the mistyped pieces; it has to get past them and still
    // list the altar.
    EXPECT_THAT(Sources(game, "FireYsolde2"), testing::Contains("altar")) << "whose pieces are looked for";
}

}
