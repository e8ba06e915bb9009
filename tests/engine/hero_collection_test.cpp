/*
 * Checks the heroes that a player owns: their limit, collecting and removing, storing and loading,
 * and the first set of heroes. A hero is made in the HeroEngine's table and his id goes into the
 * collection, so the tests look at both places. HeroCollectionTest starts from an empty stored
 * collection with two limit increases, while StoredHeroes uses the heroes of another saved player.
 * Changes are announced as HeroCollectionUpdatedEvent, which Updates() counts.
 */
#include "engine/player/hero_collection.h"

#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/hero_data.h"
#include "engine/messages/game_events.h"
#include "engine/player/hero.h"
#include "engine/player/rune.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/runes/rune_engine.h"
#include "protocol/codec.h"
#include "protocol/game.h"
#include "tests/support/log_lines.h"
#include "tests/support/test_game.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Engine;
using testing::ElementsAre;

namespace {

struct HeroCollectionTest : testing::Test {
    TestGame Game{"veteran", [](auto& player) {
                      player.HeroCollection = std::make_shared<Pb::Game::HeroCollectionState>();
                      player.HeroCollection->LimitIncreases = 2;
                  }};
    QorConfig& Config = Game.Config();
    HeroCollection& Heroes = Game.Player().HeroCollection();
    HeroEngine& Table = *Game.Metagame().HeroEngine;

    HeroDataId AddKind(const char* id, Elements elements) {
        auto& kind = Config.heroes[HeroDataId(id)];
        kind.Id = HeroDataId(id);
        kind.Elements = elements;
        kind.Stars = 2;
        return kind.Id;
    }
    int32_t Updates() {                                                     // announced since the last call
        int32_t updates = 0;
        for (auto& event : Game.Game.Events().GetEvents())
            updates += std::dynamic_pointer_cast<HeroCollectionUpdatedEvent>(event) != nullptr;
        return updates;
    }
};

TEST_F(HeroCollectionTest, LimitAndListTellTheirChanges) {
    int32_t first = Config.globals->CollectedHeroLimit, more = Config.globals->CollectionLimitIncrease;
    // Throws away what was announced while the game was set up, so the counts below begin at zero.
    Updates();
    EXPECT_EQ(Heroes.CollectionLimit(), first + 2 * more);
    Heroes.IncreaseCollectionLimit(1);
    EXPECT_EQ(Heroes.CollectionLimit(), first + 3 * more);
    EXPECT_EQ(Updates(), 1);
    // Takes back the stored increases as well as the new one, so the plain limit of the config is
    // left.
    Heroes.ResetCollectionLimit();
    EXPECT_EQ(Heroes.CollectionLimit(), first);
    EXPECT_EQ(Updates(), 1);

    auto kind = AddKind("hero9001", Elements::Fire);
    auto hero = Table.CreateHero(kind, 1);
    Game.Clock.Pass(5);
    // Creating a hero does not make him owned; that takes CollectHero(), which also leads to the
    // codex entry and the new time stamp.
    EXPECT_FALSE(Heroes.HasHero(kind));
    Heroes.CollectHero(hero, HeroSource::Summon);
    EXPECT_TRUE(Heroes.HasHero(kind));
    EXPECT_TRUE(Game.Player().CodexIsHeroOwned(kind));
    EXPECT_EQ(Heroes.UpdateTimeStamp(), Game.Clock.Now);
    EXPECT_EQ(Updates(), 1);
    // Setting the same list again is no change and stays unannounced.
    Heroes.SetCollectedHeroes(Heroes.CollectedHeroes());
    EXPECT_EQ(Updates(), 0);
}

TEST_F(HeroCollectionTest, ARemovedHeroLeavesItsRunes) {
    auto kind = AddKind("hero9001", Elements::Fire);
    // Three of one kind, so that the removal has to go by the hero's id and not by his kind.
    auto first = Table.CreateHero(kind, 1), second = Table.CreateHero(kind, 3), third = Table.CreateHero(kind, 1);
    Heroes.SetCollectedHeroes({first, second, third});
    std::vector<std::shared_ptr<Rune>> runes;
    for (int32_t slot : {0, 3}) {
        auto& rune = runes.emplace_back(std::make_shared<Rune>(Game.Metagame(), RuneCraftType::Low, RuneSetStat::Attack));
        rune->Slot = slot;
        Game.Player().GiveRune(rune, {});
        Game.Metagame().RuneEngine->EquipRune(rune->Id(), second);
        EXPECT_EQ(rune->EquippedHeroId(), second);
    }
    // The link between rune and hero shows on the rune, on the hero and in the player's state, and
    // the removal has to undo all three.
    Heroes.RemoveHero(second, {});
    EXPECT_THAT(Heroes.CollectedHeroes(), ElementsAre(first, third));
    EXPECT_TRUE(Table.HasHero(second));                                     // a dialog may still show it
    for (auto& rune : runes) EXPECT_FALSE(rune->IsEquipped());
    EXPECT_THAT(Table.GetHero(second).Runes(), testing::Each(nullptr));
    EXPECT_TRUE(Game.Player().State().EquippedRunes.empty());
}

TEST_F(HeroCollectionTest, StoredAndLoadedAgain) {
    // A kind that the config already has, since the game that loads the state below has a config
    // of its own, without what AddKind() adds to this one.
    auto kind = Config.heroes.begin()->first;
    auto first = Table.CreateHero(kind, 2), second = Table.CreateHero(kind, 1);
    Table.GetHero(first).Experience = 30;
    Table.GetHero(first).IsFavorite = true;
    Table.GetHero(second).AwakenState = std::make_shared<Pb::Game::AwakenState>();
    Table.GetHero(second).AwakenState->PreviousSlot = 2;
    Heroes.SetCollectedHeroes({second, first});
    auto stored = Qor::Pb::Write(Game.Player().Serialize());

    auto state = Qor::Pb::Read<Pb::Game::PlayerState>(stored);
    auto& entries = state.HeroCollection->Heroes;
    ASSERT_EQ(entries.size(), 2u);
    EXPECT_EQ(entries[0]->Key.Get(), second.StringValue());
    // Written before the double entry is put in. The loaded game has to store the same again, so
    // the double is gone while order, experience and awakening are kept.
    auto collection = Qor::Pb::Write(*state.HeroCollection);
    entries.push_back(entries[0]);                                          // stored twice by a mishap
    // Has to exist before the game is built, because the message comes while loading.
    LogLines log;
    TestGame again(state);
    EXPECT_THAT(log,
                testing::Contains(Qor::Format("Deserializing collected heroes, but player hero collection already contained {0}", second)));
    EXPECT_THAT(again.Player().HeroCollection().CollectedHeroes(), ElementsAre(second, first));
    EXPECT_EQ(Qor::Pb::Write(*again.Player().Serialize().HeroCollection), collection);
}

TEST(StoredHeroes, OneOfAnUnknownKindWaitsForHisGame) {
    std::string leader;
    size_t count = 0;
    TestGame game("champion", [&](auto& player) {
        auto& heroes = player.HeroCollection->Heroes;
        // The config has no such kind. The hero is kept out of the collection, but his record is
        // written back with its kind unchanged and in its old place at the front.
        heroes[0]->Value->BaseHeroId = "from tomorrow";
        leader = heroes[0]->Key;
        count = heroes.size();
    });
    EXPECT_FALSE(game.Player().HeroCollection().HasHero(HeroId(leader)));
    // Storing three times with a new hero in between shows that the record is neither lost nor
    // doubled, and that newcomers are put behind it.
    for (int32_t found = 0; found < 3; found++) {
        auto& stored = game.Player().Serialize().HeroCollection->Heroes;
        ASSERT_EQ(stored.size(), count + size_t(found));
        EXPECT_EQ(stored.front()->Key, leader);
        EXPECT_EQ(stored.front()->Value->BaseHeroId, "from tomorrow");
        EXPECT_EQ(stored.back()->Key, game.Player().HeroCollection().CollectedHeroes().back().StringValue()) << "who has just come";
        auto kind = game.Config().heroes.begin()->first;
        game.Player().HeroCollection().CollectHero(game.Metagame().HeroEngine->CreateHero(kind, 1), HeroSource::Summon);
    }
}

TEST_F(HeroCollectionTest, TheFirstHeroIsJoinedByOtherElements) {
    auto fire = AddKind("hero9001", Elements::Fire), water = AddKind("hero9002", Elements::Water),
         nature = AddKind("hero9003", Elements::Nature);
    // The chosen hero already stands for fire, so of the three initial kinds water and nature are
    // added behind him, and the added water hero is not marked as new.
    Config.globals->InitialCollectedHeroes = {fire, water, nature};
    auto chosen = Table.CreateHero(fire, 1);
    Heroes.SetCollectedHeroes({chosen});
    Heroes.LoadDefaultHeroes();
    std::vector<HeroDataId> kinds;
    for (auto& hero : Heroes.CollectedHeroes()) kinds.push_back(Table.GetHero(hero).HeroDataId);
    EXPECT_THAT(kinds, ElementsAre(fire, water, nature));
    EXPECT_FALSE(Table.GetHero(Heroes.CollectedHeroes()[1]).IsNew);
}

}
