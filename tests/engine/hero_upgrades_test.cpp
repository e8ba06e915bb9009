/*
 * Plays the ways to trade or improve heroes: selling, skills, fusion, awakening, crafting, the
 * altar and evolution. A test prepares a saved player or changes the configuration, calls an
 * engine of the game, then compares the heroes, currencies and requests that result. Actions are
 * often written as functions of a game, because ExpectRepeatable and ExpectRefused hand them the
 * game to act on. Draws depend on such things as the ids of player and hero, experience or the
 * time, so P1 and AddHero fix these. The last test gathers refusals in one table.
 */
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/hero_data.h"
#include "engine/messages/actions.h"
#include "engine/player/hero.h"
#include "engine/player/hero_collection.h"
#include "engine/rules/heroes/awaken_engine.h"
#include "engine/rules/heroes/craft_engine.h"
#include "engine/rules/heroes/evolution_engine.h"
#include "engine/rules/heroes/fusion_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/heroes/party_engine.h"
#include "tests/support/refusals.h"
#include "tests/support/replay.h"

using namespace Qor;
using namespace Qor::Engine;
using namespace Qor::Pb::Messages;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using Groups = std::vector<std::vector<HeroId>>;

// GetHero throws for an unknown id, so this is for heroes known to be there; Has can ask about one
// who may be gone.
Hero& Find(TestGame& game, const char* id) { return game.Metagame().HeroEngine->GetHero(HeroId(id)); }
bool Has(TestGame& game, const char* id) { return game.Player().HeroCollection().HasHero(HeroId(id)); }

// Writes a hero into the saved state, before a game is made from it. The id goes in twice, as the
// key of the entry and inside its value. Alignment and skill levels are fixed, so that tests set
// only what matters to them.
void AddHero(TestGame::PlayerState& player, const char* id, const char* kind, int32_t level = 1, int32_t experience = 0) {
    auto entry = player.HeroCollection->Heroes.emplace_back(std::make_shared<Pb::Game::HeroesMapEntry>());
    entry->Key = id;
    entry->Value = std::make_shared<Pb::Game::CollectedHeroState>();
    entry->Value->HeroId = id;
    entry->Value->BaseHeroId = kind;
    entry->Value->Level = level;
    entry->Value->Experience = experience;
    entry->Value->AlignmentId = "ha1";
    entry->Value->AbilityLevel = entry->Value->ComboAbilityLevel = 1;
}

// Player p1, with heroes whose draws were worked out from their seeds apart from the program.
TestGame::PlayerState P1(const std::function<void(TestGame::PlayerState&)>& change) {
    // A temporary game supplies its first state in written form; reading it back gives a separate
    // state that change can alter.
    auto player = Pb::Read<TestGame::PlayerState>(TestGame("veteran").FirstState);
    player.Id = "p1";
    change(player);
    return player;
}

// --- selling and skills ---

TEST(HeroSale, LeavesTwoHeroes) {
    // The parties are loaded inside the action, because the sale has to know who is in one, also
    // when the action runs on another game. Of the four ids, h1 is in a party and h10 comes twice,
    // which leaves two heroes to sell.
    auto sell = [](TestGame& game) {
        game.Metagame().PartyEngine->LoadParties();
        return game.Metagame().FusionEngine->TrySellHeroes({HeroId("h1"), HeroId("h10"), HeroId("h12"), HeroId("h10")});
    };
    TestGame game;
    int32_t gold = game.Player().Gold();
    // The prices have to be read now, as both heroes are gone after the sale.
    int32_t worth = Find(game, "h10").SellPrice() + Find(game, "h12").SellPrice();
    EXPECT_EQ(sell(game), worth); // h1 fights, and nobody is sold twice
    EXPECT_EQ(game.Player().Gold(), gold + worth);
    EXPECT_THAT(game.Requests.Last<C2S_SellHeroes>().HeroIds, ElementsAre("h10", "h12"));
    ExpectRepeatable(game, sell);
    // Called between the two sales, so that the empty StateBefore below speaks of the failed one.
    game.Player().StateAfter();
    EXPECT_EQ(sell(game), std::nullopt); // they are gone
    EXPECT_EQ(game.Player().StateBefore(), std::nullopt);

    // With the parties gone, the number of heroes is what stops this sale: of two, selling h1
    // would leave a single one.
    TestGame poor("veteran", [](auto& player) {
        player.HeroCollection->Heroes.resize(2);
        player.Parties.clear();
        player.PvpParty = nullptr;
    });
    EXPECT_EQ(poor.Metagame().FusionEngine->TrySellHeroes({HeroId("h1")}), std::nullopt);
    EXPECT_THAT(poor.Requests.All, IsEmpty());
}

TEST(SkillUpgrade, TakesScrollsOfTheHerosElement) {
    for (bool combo : {false, true}) {
        auto upgrade = [=](TestGame& game) { return game.Metagame().FusionEngine->UpgradeSkill(HeroId("h3"), combo); };
        TestGame game;
        auto& hero = Find(game, "h3");
        int32_t level = combo ? hero.ComboAbilityLevel() : hero.AbilityLevel();
        // The combo takes scrolls of its own type; for the other skill the engine tells which type
        // goes with the hero.
        auto type = combo ? ScrollType::Combo : game.Metagame().HeroEngine->GetHeroAbilityScrollType(hero.Id);
        int32_t scrolls = game.Player().GetScrollCount(type, Elements::Nature);
        EXPECT_TRUE(upgrade(game));
        EXPECT_EQ(combo ? hero.ComboAbilityLevel() : hero.AbilityLevel(), level + 1);
        EXPECT_EQ(game.Player().GetScrollCount(type, Elements::Nature), scrolls - 1);
        ExpectRepeatable(game, upgrade);
        // Upgrades until one is refused. The scrolls outlast the levels, so the reason reported is
        // the highest level and not a lack of scrolls.
        while (upgrade(game)) {}
        game.Settle();
        EXPECT_EQ(game.Last<SkillUpgradeEvent>()->ReasonId, "MaxSkillLevel");
    }
}

// --- fusion ---

TEST(Fusion, LuckLastsUntilTheHeroLearns) {
    // Player, hero and level stay the same, and the experience alone moves the multiplier from 1
    // to 2 to 1.5. Asking again without learning therefore can't bring better luck.
    for (auto [experience, luck] : {std::pair(0, 1.0f), {5, 2.0f}, {50, 1.5f}}) {
        TestGame game(P1([&](auto& player) { AddHero(player, "ph5", "FireSorrel1", 10, experience); }));
        EXPECT_EQ(game.Metagame().FusionEngine->GetRandomSuccessMultiplier(HeroId("ph5")), luck) << experience;
    }
}

TEST(Fusion, FeedsHeroesToAHero) {
    // Fixes the numbers for the sum below. Both columns get 100, so it makes no difference which
    // of them a sacrifice uses, and each level takes 200.
    auto setRules = [](TestGame& game) {
        auto& row = game.Config().heroLevelProgression.At(1);
        row.GiveExpThreeStar = row.ExpGiveExpThreeStar = 100;
        for (auto& [level, progress] : game.Config().heroLevelProgression) progress.ExperienceRequired = 200;
    };
    // The rules are set inside the action, since a repetition on another game would otherwise use
    // that game's own numbers.
    auto fuse = [&](TestGame& game) {
        setRules(game);
        return game.Metagame().FusionEngine->TryFusion(HeroId("ph5"), {HeroId("ph6"), HeroId("ph7")});
    };
    TestGame game(P1([](auto& player) {
        AddHero(player, "ph5", "FireSorrel1", 10, 50);
        AddHero(player, "ph6", "FireTorvin1", 1, 2);
        AddHero(player, "ph7", "WaterNerissa1");
    }));
    int32_t gold = game.Player().Gold();
    auto fused = fuse(game);
    ASSERT_TRUE(fused);
    EXPECT_EQ(fused->InitialExperience, 50);
    EXPECT_EQ(fused->SuccessMultiplier, 1.5f);
    // ph6 gives 100 and half of his 2 experience, 101. Being of fire like the target, he counts
    // one and a half times: 151.5, cut to 151. With 100 from ph7 that is 251, and 251 * 1.5 =
    // 376.5 is cut to 376.
    EXPECT_EQ(fused->ExperienceGained, 376); // 101 and half of it, 100; and half of that
    EXPECT_EQ(fused->LevelsGained, 2);
    EXPECT_EQ(Find(game, "ph5").Level, 12);
    // 50 + 376 = 426 pays for two levels of 200 and leaves 26.
    EXPECT_EQ(Find(game, "ph5").Experience, 26);
    // The price is counted for each sacrifice, here 1100 for each of two.
    EXPECT_EQ(game.Player().Gold(), gold - 2 * 1100);
    EXPECT_FALSE(Has(game, "ph6") || Has(game, "ph7"));
    ExpectRepeatable(game, fuse);
}

// --- awakening ---

const char* skills[] = {"MightEdge", "MightEye", "VigourHeart", "VigourSkin"};

void SetAwakening(TestGame& game) {
    auto& conf = game.Config();
    // The two pointers mark a range, so the pool holds all four names. Pool and chances are fixed
    // here because the draws expected below depend on them.
    conf.awakenSkillPools["Drawn"] = {skills, skills + 4};
    conf.globals->AwakenRankChances = {60, 30, 10};
    conf.heroes.At(HeroDataId("FireYsolde1")).AwakenSkillPoolSlot1 = "Drawn";
}

TEST(Awakening, DrawsASkillThatCanBeHadBack) {
    // Builds the action for one sacrifice. Without told the callback does nothing, so a repetition
    // leaves the record of the first run alone.
    auto awaken = [](const char* sacrifice, std::vector<bool>* told = nullptr) {
        return [=](TestGame& game) {
            SetAwakening(game);
            return game.Metagame().AwakenEngine->TryAwakenHeroSkill(HeroId("ph5"), 0, HeroId(sacrifice), 0, [=](bool success) {
                if (told) told->push_back(success);
            });
        };
    };
    auto revert = [](TestGame& game) { return game.Metagame().AwakenEngine->TryRevertAwakenHeroSkill(HeroId("ph5"), 0); };
    TestGame game(P1([](auto& player) {
        AddHero(player, "ph5", "FireYsolde1");
        for (auto [id, kind] : {std::pair("ph7", "Dream4"), {"ph8", "Dream4"}, {"ph9", "Prism4"}, {"ph10", "Echo4"}})
            AddHero(player, id, kind);
    }));
    auto& engine = *game.Metagame().AwakenEngine;
    struct Case {
        const char* Sacrifice;
        int32_t Skill;
        AwakenRank Rank;
        bool CanRevert;
    };
    // The cases build on each other, so their order matters. ph7 brings a first skill, with
    // nothing to go back to. ph8 draws another in its place, which can be undone. ph9 changes the
    // skill but keeps its rank, and can be undone too. ph10 keeps the skill and raises silver to
    // gold, after which there is no way back.
    for (auto& [sacrifice, skill, rank, canRevert] : {Case{"ph7", 1, AwakenRank::Bronze, false},
                                                      {"ph8", 2, AwakenRank::Silver, true},
                                                      {"ph9", 1, AwakenRank::Silver, true},
                                                      {"ph10", 1, AwakenRank::Gold, false}}) {
        SCOPED_TRACE(sacrifice);
        std::vector<bool> told;
        EXPECT_TRUE(awaken(sacrifice, &told)(game));
        // The call returns before the server has answered; the callback waits for the response
        // carried out next.
        EXPECT_THAT(told, IsEmpty());
        game.Do(AwakenHeroResponse());
        EXPECT_THAT(told, ElementsAre(true));
        auto& hero = Find(game, "ph5");
        EXPECT_EQ(hero.GetAwakenSkillId(0), AwakenSkillDataId(skills[skill]));
        EXPECT_EQ(hero.GetAwakenSkillRank(0), rank);
        EXPECT_EQ(engine.TryGetHeroAwakenPreviousSkill(hero.Id, 0).has_value(), canRevert);
        EXPECT_FALSE(Has(game, sacrifice));
        ExpectRepeatable(game, awaken(sacrifice));
        // A revert is tried only where it must fail. A success would take away the skill that the
        // next case starts from.
        if (!canRevert) {
            EXPECT_FALSE(revert(game));
        }
    }
}

TEST(Awakening, TheOldSkillComesBack) {
    TestGame game(P1([](auto& player) {
        AddHero(player, "ph5", "FireYsolde1");
        AddHero(player, "ph7", "Dream4");
        AddHero(player, "ph8", "Dream4");
    }));
    SetAwakening(game);
    auto& engine = *game.Metagame().AwakenEngine;
    // The second draw replaces the first and leaves it as the one to go back to. No response is
    // played here, as the skill changes without waiting for it.
    for (auto* sacrifice : {"ph7", "ph8"}) EXPECT_TRUE(engine.TryAwakenHeroSkill(HeroId("ph5"), 0, HeroId(sacrifice), 0, nullptr));
    EXPECT_TRUE(engine.TryAcceptAwakenHeroSkill(HeroId("ph5"), 0, 0)); // which doesn't end it
    auto revert = [](TestGame& other) { return other.Metagame().AwakenEngine->TryRevertAwakenHeroSkill(HeroId("ph5"), 0); };
    EXPECT_TRUE(revert(game));
    ExpectRepeatable(game, revert);
    // This is skills[1], which ph7 drew for the same player and hero in the test above.
    EXPECT_EQ(Find(game, "ph5").GetAwakenSkillId(0), AwakenSkillDataId("MightEye"));
    // One step back is remembered, so a second revert has nowhere to go.
    EXPECT_FALSE(revert(game));
}

TEST(Awakening, SlotsOpenWithStarsAndPools) {
    TestGame game;
    auto& kind = game.Config().heroes.At(Find(game, "h4").HeroDataId); // four stars, and a form of five
    kind.AwakenSkillPoolSlot3 = "";
    auto& engine = *game.Metagame().AwakenEngine;
    // Slots count from 0, so status(2) asks about AwakenSkillPoolSlot3.
    auto status = [&](int32_t slot) { return engine.HeroAwakenStatus(HeroId("h4"), slot); };
    EXPECT_EQ(status(0), AwakenStatus::Empty);
    EXPECT_EQ(status(1), AwakenStatus::Empty);
    EXPECT_EQ(status(2), AwakenStatus::None);
    // A pool alone doesn't open the slot: for a hero of four stars it is Locked.
    kind.AwakenSkillPoolSlot3 = "Fortune";
    EXPECT_EQ(status(2), AwakenStatus::Locked);
    // ComingSoon works as a marker in place of a pool: the slot reports that status instead of
    // Empty.
    kind.AwakenSkillPoolSlot2 = "ComingSoon";
    EXPECT_EQ(status(1), AwakenStatus::ComingSoon);
    EXPECT_EQ(engine.GetHeroAwakenSkillPool(HeroId("h4"), 1), "");
    EXPECT_EQ(engine.HeroAwakenStatus(HeroId("h9"), 2), AwakenStatus::Unavailable);
}

TEST(Awakening, KnowsWhoIsOfUse) {
    TestGame game;
    auto& engine = *game.Metagame().AwakenEngine;
    struct Case {
        const char* Target;
        int32_t Slot;
        const char* Sacrifice;
        AwakenSacrificeType Strict, Lenient;
    };
    using enum AwakenSacrificeType;
    // Slot 0 takes Dream4 and slot 1 the materials of five stars, so Dream4 and Prism6 both fail
    // in slot 1 by rarity. Copies of the hero follow the slot as well: FireYsolde1 serves in slot
    // 1, but slot 2 wants FireYsolde2.
    for (auto& [target, slot, sacrifice, strict, lenient] : {
             Case{"FireYsolde1", 1, "FireYsolde1", Normal, Normal},
             {"FireYsolde2", 1, "FireYsolde1", Normal, Normal}, // an earlier form, with the stars of the slot
             {"FireYsolde1", 2, "FireYsolde2", Normal, Normal},
             {"FireYsolde1", 2, "FireYsolde1", Invalid, InvalidRarity},
             {"FireYsolde1", 0, "Dream4", Normal, Normal},
             {"FireYsolde1", 1, "Dream4", Invalid, InvalidRarity},
             {"FireYsolde1", 1, "Prism5", Convert, Convert},
             {"FireYsolde1", 1, "Prism6", Invalid, InvalidRarity},
             {"FireYsolde1", 1, "Echo5", Reinforce, Reinforce},
             {"FireYsolde1", 1, "SilverEcho5", ReinforceSilver, ReinforceSilver},
             {"FireYsolde1", 1, "GoldEcho5", ReinforceGold, ReinforceGold},
             {"FireYsolde1", 1, "WaterPell1", Invalid, Invalid},
             {"FireYsolde1", 1, "", Invalid, Invalid},
         }) {
        EXPECT_EQ(engine.GetAwakenSacrificeType(HeroDataId(target), slot, HeroDataId(sacrifice)), strict) << sacrifice << " in " << slot;
        // With the last argument set, a sacrifice that fails by its stars comes back as
        // InvalidRarity. One that is wrong in itself, such as WaterPell1, stays Invalid.
        EXPECT_EQ(engine.GetAwakenSacrificeType(HeroDataId(target), slot, HeroDataId(sacrifice), true), lenient) << sacrifice;
    }
}

// Materials before copies of the hero, those before what only improves a skill.
TEST(Awakening, SuggestsTheBestSacrifice) {
    TestGame game(P1([](auto& player) {
        AddHero(player, "ph5", "FireYsolde1");
        // The kind doubles as the id, so the loop below can remove a hero by the name of its kind.
        for (auto* kind : {"Dream5", "FireYsolde1", "Echo5", "GoldEcho5", "SilverEcho5", "Prism5"}) AddHero(player, kind, kind);
    }));
    game.Config().heroes.At(HeroDataId("FireYsolde1")).AwakenSkillPoolSlot2 = "Might";
    auto& engine = *game.Metagame().AwakenEngine;
    HeroId hero("ph5");
    auto suggest = [&](bool awakened) {
        auto& state = Find(game, "ph5").AwakenState;
        // The state is replaced as a whole, so a call doesn't see what the one before it set up.
        state = std::make_shared<Pb::Game::AwakenState>();
        if (awakened) state->Slot2 = std::make_shared<Pb::Game::AwakenSkillState>();
        return engine.FirstValidAwakenSacrificeType(hero, 1);
    };
    using enum AwakenSacrificeType;
    // Listed from best to worst. The best is removed at the end of each round, so the next round
    // has to come up with the one after it.
    for (auto& [kind, type] : {std::pair("Dream5", Normal),
                               {"FireYsolde1", Normal},
                               {"Echo5", Reinforce},
                               {"GoldEcho5", ReinforceGold},
                               {"SilverEcho5", ReinforceSilver},
                               {"Prism5", Convert}}) {
        EXPECT_EQ(suggest(true), std::pair(HeroDataId(kind), type));
        // The count is 1 while somebody fits, however many do, and 0 once nobody is left.
        EXPECT_EQ(engine.GetHeroAvailableAwakenSkillCount(hero, 1), 1);
        game.Player().HeroCollection().RemoveHero(HeroId(kind), {});
    }
    EXPECT_EQ(suggest(true), std::pair(HeroDataId("FireYsolde1"), Normal)); // none is there
    EXPECT_EQ(engine.GetHeroAvailableAwakenSkillCount(hero, 1), 0);
    // With nobody to give, the answer names what would serve: a copy of the hero for a filled
    // slot, Dream5 for an empty one.
    EXPECT_EQ(suggest(false), std::pair(HeroDataId("Dream5"), Normal));
    EXPECT_EQ(engine.FirstValidAwakenSacrificeType(HeroId(), 1), std::pair(HeroDataId(), Invalid));
}

TEST(Awakening, ListsWhoCanImproveTheSkill) {
    TestGame game(P1([](auto& player) {
        AddHero(player, "ph5", "FireYsolde1");
        for (auto* kind : {"Dream5", "Dream6", "Echo5", "GoldEcho5", "SilverEcho5", "Prism5"}) AddHero(player, kind, kind);
    }));
    game.Config().heroes.At(HeroDataId("FireYsolde1")).AwakenSkillPoolSlot2 = "Might";
    struct Case {
        int32_t Rank;
        std::string Listed, Leniently;
    }; // -1: the slot is empty
    // Dream6 fails by its stars in each strict list. An empty slot has no skill to change, so
    // echoes and the prism are of no use there. At rank 1 SilverEcho5 has nothing to add, and at
    // rank 2 neither Echo5 nor GoldEcho5 has.
    for (auto& [rank, listed, leniently] :
         {Case{-1, "Dream5 ", "Dream5 Dream6 Echo5 GoldEcho5 SilverEcho5 Prism5 "},
          {0, "Dream5 Echo5 GoldEcho5 SilverEcho5 Prism5 ", "Dream5 Dream6 Echo5 GoldEcho5 SilverEcho5 Prism5 "},
          {1, "Dream5 Echo5 GoldEcho5 Prism5 ", "Dream5 Dream6 Echo5 GoldEcho5 SilverEcho5 Prism5 "},
          {2, "Dream5 SilverEcho5 Prism5 ", "Dream5 Dream6 Echo5 GoldEcho5 SilverEcho5 Prism5 "}}) {
        // Bound to the hero's own pointer, so the slot filled below is his.
        auto& state = Find(game, "ph5").AwakenState = std::make_shared<Pb::Game::AwakenState>();
        if (rank >= 0) {
            state->Slot2 = std::make_shared<Pb::Game::AwakenSkillState>();
            state->Slot2->Rank = Pb::Game::AwakenSkillState::AwakenRank(rank);
        }
        // Asks in a fixed order and puts a space after each name, hence the trailing spaces in the
        // table.
        auto list = [&](AwakenAllowances invalid) {
            std::string listed;
            for (auto* hero : {"Dream5", "Dream6", "Echo5", "GoldEcho5", "SilverEcho5", "Prism5"})
                if (game.Metagame().AwakenEngine->IsHeroValidAwakenSacrifice(HeroId("ph5"), 1, HeroId(hero), invalid))
                    listed += hero + std::string(" ");
            return listed;
        };
        EXPECT_EQ(list({}), listed) << rank;
        // Each allowance lifts one objection: rarity lets in Dream6, rank the echoes that would
        // add nothing, and status what an empty slot can't use.
        EXPECT_EQ(list({.Rarity = true, .Rank = true, .Status = true}), leniently) << rank;
    }
}

// --- crafting and the altar ---

TEST(HeroCraft, MakesHeroesFromPieces) {
    struct Case {
        const char* Name;
        std::function<bool(TestGame&)> Craft;
        int32_t Gold, Pieces;
    };
    HeroDataId champion("FireYsolde2");
    // Adds up the three stocks, 100 pieces each, so the 300 must fall by exactly the price,
    // whichever stock pays.
    auto pieces = [&](TestGame& game) {
        auto& player = game.Player();
        return player.HeroPieceCount(champion) + player.HeroRandomPieceCount(3) + player.HeroRandomPieceCount(3, Elements::Fire);
    };
    const Case cases[] = {
        {"named", [&](TestGame& game) { return game.Metagame().CraftEngine->TryCraftHero(champion, nullptr); }, 25'000, 80},
        {"by stars", [](TestGame& game) { return game.Metagame().CraftEngine->TryCraftRandomHero(3, nullptr); }, 7'200, 30},
        {"by element", [](TestGame& game) { return game.Metagame().CraftEngine->TryCraftRandomHero(3, Elements::Fire, nullptr); }, 9'000,
         40},
    };
    for (auto& test : cases) {
        SCOPED_TRACE(test.Name);
        TestGame game("veteran", [&](auto& player) {
            // Pieces the veteran already has would disturb the sum.
            player.HeroPieces.clear();
            // A piece for a certain hero carries his id and no stars, while those called random
            // are told apart by stars and element.
            for (auto& [hero, stars, element] : {std::tuple("FireYsolde2", 0, ""), {"random", 3, ""}, {"random", 3, "Fire"}}) {
                auto& piece = *player.HeroPieces.emplace_back(std::make_shared<Pb::Game::HeroPieceState>());
                piece.HeroId = hero;
                piece.Stars = stars;
                piece.Element = element;
                piece.Count = 100;
            }
        });
        int32_t gold = game.Player().Gold(), owned = game.Player().HeroCollection().CollectedHeroCount();
        EXPECT_TRUE(test.Craft(game));
        EXPECT_EQ(game.Player().Gold(), gold - test.Gold);
        EXPECT_EQ(pieces(game), 300 - test.Pieces);
        EXPECT_EQ(game.Player().HeroCollection().CollectedHeroCount(), owned + 1);
        ExpectRepeatable(game, test.Craft);
    }
}

TEST(HeroCraft, TheTimeDecidesWho) {
    // One millisecond later the same player with the same pieces gets another hero, because the
    // time is part of the draw.
    for (auto [time, hero] : {std::pair(1'700'000'000'000, "FireTorvin1"), {1'700'000'000'001, "WaterGundar1"}}) {
        TestGame game(P1([](auto&) {}));
        game.Player().GiveRandomHeroPiece(4, 100, {});
        game.Clock.Now = time;
        // The candidates are fixed here, so that a change to the sandbox's recipe can't move the
        // draw.
        game.Config().heroCraftDatas.At(CraftDataId("random4")).HeroIds = {HeroDataId("FireTorvin1"), HeroDataId("FireSorrel1"),
                                                                           HeroDataId("WaterGundar1")};
        ASSERT_TRUE(game.Metagame().CraftEngine->TryCraftRandomHero(4, nullptr));
        EXPECT_EQ(Find(game, game.Player().HeroCollection().CollectedHeroes().back().StringValue().c_str()).HeroDataId, HeroDataId(hero));
        // The request has to carry the very time used for the draw, or the server could arrive at
        // another hero.
        EXPECT_EQ(game.Requests.Last<C2S_CraftRandomHero>().Time->MillisecondsSinceEpoch, time);
    }
}

TEST(HeroCraft, UniversalPiecesAloneShowNoRecipe) {
    TestGame game("veteran", [](auto& player) { player.HeroPieces.clear(); });
    auto& craft = *game.Metagame().CraftEngine;
    auto shown = [&] {
        std::string recipes;
        for (auto* id : {"FireYsolde2", "random3", "fire3"})
            if (craft.HasHeroPiecesForCrafting(CraftDataId(id))) recipes += id + std::string(" ");
        return recipes;
    };
    for (int32_t stars : {3, 5}) game.Player().GiveUniversalHeroPiece(stars, 100, {});
    EXPECT_EQ(shown(), "");
    // A single piece of the right sort is enough to show a recipe, although crafting takes far
    // more.
    game.Player().GiveRandomHeroPiece(3, 1, {});
    EXPECT_EQ(shown(), "random3 ");
    game.Player().GiveRandomHeroPiece(3, Elements::Fire, 1, {});
    game.Player().GiveHeroPiece(HeroDataId("FireYsolde2"), 1, {});
    EXPECT_EQ(shown(), "FireYsolde2 random3 fire3 ");
    // The recipe takes 80 pieces: the one of his own and 79 universal ones.
    EXPECT_TRUE(craft.TryCraftHero(HeroDataId("FireYsolde2"), nullptr)); // but they stand in for what is missing
}

// A champion of fire takes two of his first form and three heroes of fire with four stars.
TestGame::PlayerState AltarVisitor() {
    return P1([](auto& player) {
        // The offer takes five of them; a6 is the spare, whom the test of refusals marks as a
        // favourite.
        for (auto* id : {"a1", "a2", "a3", "a4", "a5", "a6"}) AddHero(player, id, "FireYsolde1");
        AddHero(player, "water", "WaterPell1");
        AddHero(player, "material", "hero54");
    });
}
bool Offer(TestGame& game, Groups groups) {
    return game.Metagame().CraftEngine->TryCraftSuperiorHero(HeroDataId("FireYsolde2"), groups, nullptr);
}
Groups Offered(std::vector<const char*> first, std::vector<const char*> second) {
    return {{first.begin(), first.end()}, {second.begin(), second.end()}};
}

TEST(Altar, TakesHeroesForABetterOne) {
    auto offer = [](TestGame& game) { return Offer(game, Offered({"a1", "a2"}, {"a3", "a4", "a5"})); };
    TestGame game(AltarVisitor());
    EXPECT_TRUE(offer(game));
    ExpectRepeatable(game, offer);
    EXPECT_FALSE(Has(game, "a1") || Has(game, "a5"));
    EXPECT_EQ(game.Player().HeroCollection().GetCollectedHeroCount(HeroDataId("FireYsolde2")), 1);
    EXPECT_THAT(game.Requests.Last<C2S_CraftSuperiorHero>().Sacrifices.at(1)->SacrificeIds, ElementsAre("a3", "a4", "a5"));

    // An altar entry for a hero who has no kind in the configuration; he must not be listed.
    game.Config().superiorHeroDatas[HeroDataId("somebody of tomorrow")];
    EXPECT_THAT(game.Metagame().CraftEngine->GetMysterySuperiorHeroes(), ElementsAre(HeroDataId("DarkVesper2")));
}

TEST(Altar, RefusesWhoWontDo) {
    struct Case {
        Groups Offered;
        std::string Dialog;
    };
    for (auto& [offered, dialog] : {
             // A group that is short gets the message for what it asks, a certain hero or an
             // element. In a full group a single hero who doesn't fit, is named twice, isn't owned
             // or is a favourite spoils the whole offer.
             Case{Offered({"a1"}, {"a3", "a4", "a5"}), "SuperiorHeroes.NotEnoughSacrifices.Specific"},
             {Offered({"a1", "a2"}, {"a3", "a4"}), "SuperiorHeroes.NotEnoughSacrifices.Element"},
             {Offered({"a1", "water"}, {"a3", "a4", "a5"}), "SuperiorHeroes.InvalidSacrifices"},
             {Offered({"a1", "a2"}, {"a3", "a4", "water"}), "SuperiorHeroes.InvalidSacrifices"},
             {Offered({"a1", "a2"}, {"a3", "a4", "material"}), "SuperiorHeroes.InvalidSacrifices"},
             {Offered({"a1", "a2"}, {"a3", "a4", "a1"}), "SuperiorHeroes.InvalidSacrifices"}, // one hero for two
             {Offered({"a1", "a1"}, {"a3", "a4", "a5"}), "SuperiorHeroes.InvalidSacrifices"},
             {Offered({"a1", "sold"}, {"a3", "a4", "a5"}), "SuperiorHeroes.InvalidSacrifices"},
             {Offered({"a1", "a2"}, {"a3", "a4", "a6"}), "SuperiorHeroes.InvalidSacrifices"}, // a favourite
         }) {
        TestGame game(AltarVisitor());
        Find(game, "a6").IsFavorite = true;
        // Takes away what was said so far, so that the check below sees the answer to this offer
        // alone.
        game.Told();
        EXPECT_FALSE(Offer(game, offered));
        EXPECT_THAT(game.Told(), ElementsAre(dialog));
        EXPECT_THAT(game.Requests.All, IsEmpty());
    }
}

// --- evolution ---

// A hero of the highest level, with what he needs: one seed and two heroes of two stars.
TestGame::PlayerState Evolver(const char* partner = "") {
    return P1([=](auto& player) {
        AddHero(player, "best", "FireSorrel1", 35);
        AddHero(player, "seed", "hero54");
        AddHero(player, "s1", "WaterMarlo1");
        AddHero(player, "s2", "DarkNyx1");
        // The party at index 1 holds the hero, the partner if one is named, and empty places.
        player.Parties.at(1)->Heroes = {Pb::Text("best"), Pb::Text(partner), {}, {}, {}};
    });
}
bool Evolve(
    TestGame& game, std::function<void()> callback = [] {}, bool force = false) {
    // One group for each material, in the order the evolution asks for them: the seed, then the
    // two heroes.
    return game.Metagame().EvolutionEngine->TryEvolve(HeroId("best"), {{HeroId("seed")}, {HeroId("s1"), HeroId("s2")}}, callback, force);
}

TEST(Evolution, BringsTheNextForm) {
    TestGame game(Evolver());
    // The leader skill checked below is kept by the party, so the parties have to be loaded first.
    game.Metagame().PartyEngine->LoadParties();
    size_t sentBefore = 0;
    // Counts the requests at the moment of the callback, which shows whether the evolution was
    // sent before anybody was told.
    EXPECT_TRUE(Evolve(game, [&] { sentBefore = game.Requests.Of<C2S_HeroEvolve>().size(); }));
    EXPECT_EQ(sentBefore, 1u); // whoever is told may send requests too
    // The hero keeps his id while his kind changes, so the same id finds him.
    auto& hero = Find(game, "best");
    EXPECT_EQ(hero.HeroDataId, HeroDataId("FireSorrel2"));
    EXPECT_EQ(hero.Level, 1);
    EXPECT_EQ(game.Metagame().PartyEngine->Parties().at(1).LeaderSkill, hero.HeroData().LeaderSkill);
    EXPECT_FALSE(Has(game, "seed") || Has(game, "s1") || Has(game, "s2"));
    ExpectRepeatable(game, [](TestGame& server) { Evolve(server); });
}

TEST(Evolution, AsksBeforeAHeroLeavesItsParty) {
    TestGame game(Evolver("h1"));
    game.Metagame().PartyEngine->LoadParties();
    auto& hero = Find(game, "best");
    // The next form alone takes up the whole party size, so with h1 beside him the party would go
    // over the limit.
    game.Config().heroes.At(HeroDataId("FireSorrel2")).Cost = game.Player().MaxPartySize();
    game.Told();
    EXPECT_FALSE(Evolve(game));
    game.Settle();
    auto question = game.Last<InfoEvent>();
    EXPECT_EQ(question->NotificationId, NotificationDataId("Evolve.PartySizeLimitWarning"));
    EXPECT_THAT(game.Requests.All, IsEmpty());

    int32_t gold = game.Player().Gold();
    // The gold disappears between question and answer. Payment has to be checked before he leaves
    // the party, or he would be out of it without having evolved.
    game.Player().TryConsumeGold(gold, {});
    question->Calls.at(0)(); // the player agrees, but can't pay
    EXPECT_EQ(hero.HeroDataId, HeroDataId("FireSorrel1"));
    EXPECT_TRUE(game.Metagame().PartyEngine->Parties().at(1).Contains(hero.Id));
    EXPECT_THAT(game.Requests.All, IsEmpty());
    game.Player().GiveGold(gold, {});
    // The same answer can be given again, and this time he both evolves and leaves the party.
    question->Calls.at(0)();
    EXPECT_EQ(hero.HeroDataId, HeroDataId("FireSorrel2"));
    EXPECT_FALSE(game.Metagame().PartyEngine->Parties().at(1).Contains(hero.Id));
    EXPECT_EQ(game.Requests.All.size(), 2u);
}

// --- refusals ---

void SpendGold(TestGame& game) { game.Player().TryConsumeGold(game.Player().Gold() - 7, {}); }
// Gives 90 pieces first, more than any recipe used with it takes, so that the full collection is
// what refuses. The new limit counts once the collection has refreshed it.
void FillCollection(TestGame& game) {
    game.Player().GiveRandomHeroPiece(3, 90, {});
    game.Player().GiveHeroPiece(HeroDataId("FireYsolde2"), 90, {});
    game.Config().globals->CollectedHeroLimit = 0;
    game.Player().HeroCollection().RefreshCollectionLimit();
}

TEST(HeroUpgrades, SayWhatIsMissing) {
    auto fuse = [](const char* target, std::vector<const char*> sacrifices) {
        return [=](TestGame& game) {
            EXPECT_FALSE(game.Metagame().FusionEngine->TryFusion(HeroId(target), {sacrifices.begin(), sacrifices.end()}));
        };
    };
    auto awaken = [](const char* sacrifice) {
        return [=](TestGame& game) {
            // Empty until the callback runs, so false below means that the failure was really
            // reported, and before the call returned.
            std::optional<bool> told;
            auto& kind = game.Config().heroes.At(Find(game, "h4").HeroDataId);
            // With a known pool in the slot, the refusal comes from the sacrifice or the gold.
            kind.AwakenSkillPoolSlot1 = "Might";
            EXPECT_FALSE(game.Metagame().AwakenEngine->TryAwakenHeroSkill(HeroId("h4"), 0, HeroId(sacrifice), 0,
                                                                          [&](bool result) { told = result; }));
            EXPECT_EQ(told, false);
        };
    };
    auto craft = [](TestGame& game) { EXPECT_FALSE(game.Metagame().CraftEngine->TryCraftHero(HeroDataId("FireYsolde2"), nullptr)); };
    auto craftRandom = [](TestGame& game) { EXPECT_FALSE(game.Metagame().CraftEngine->TryCraftRandomHero(3, nullptr)); };
    auto craftFire = [](TestGame& game) { EXPECT_FALSE(game.Metagame().CraftEngine->TryCraftRandomHero(5, Elements::Fire, nullptr)); };
    // Empty groups will do, since the altar looks at its own state and the currencies before it
    // counts sacrifices.
    auto altar = [](TestGame& game) { EXPECT_FALSE(Offer(game, {{}, {}})); };
    auto evolve = [](const char* hero, Groups sacrifices) {
        // TryEvolve returns true here although nothing evolves; the refusal shows in the message.
        return [=](TestGame& game) { EXPECT_TRUE(game.Metagame().EvolutionEngine->TryEvolve(HeroId(hero), sacrifices, nullptr)); };
    };
    // Makes h6 too advanced for fusion, and lets an evolution get past the check of his level to
    // the one for sacrifices.
    auto highestLevel = [](TestGame& game) { Find(game, "h6").Level = Find(game, "h6").GetMaxLevel(); };
    // A row holds the expected message, a preparation or nullptr, and the action. Where a message
    // quotes two amounts, the first is what is needed and the second what is there: 80 0 means
    // that 80 pieces are asked for and none are held. A row without a message expects a silent
    // refusal, as when the target is offered to himself, a hero is named twice or one isn't owned.
    ExpectRefused({
        {{"NotEnoughScrolls Combo"},
         [](TestGame& game) { game.Player().ConsumeScroll(ScrollType::Combo, Elements::Nature, 5, {}); },
         [](TestGame& game) { EXPECT_FALSE(game.Metagame().FusionEngine->UpgradeSkill(HeroId("h3"), true)); }},
        {{"Fusion_NoTargetHero"}, nullptr, fuse("", {"h10"})},
        {{"Fusion_MaxLevel"}, highestLevel, fuse("h6", {"h10"})},
        {{"Fusion_NotEnoughHeroes"}, nullptr, fuse("h6", {})},
        {{"Fusion.MaxSacrifices 1"}, [](TestGame& game) { game.Config().globals->MaxFusionSacrifices = 1; }, fuse("h6", {"h10", "h11"})},
        {{"Fusion_NotEnoughGold 2093"}, SpendGold, fuse("h6", {"h10"})},
        {{}, nullptr, fuse("h6", {"h6"})},
        {{}, nullptr, fuse("h6", {"h10", "h10"})},
        {{}, nullptr, fuse("h6", {"h4"})},
        {{}, nullptr, fuse("h6", {"sold"})},
        {{"NotEnoughGold"}, SpendGold, awaken("h13")},
        {{"Awaken.NoSacrifice"}, nullptr, awaken("")},
        {{"Awaken.SacrificeNotOwned"}, nullptr, awaken("sold")},
        {{"Awaken.InvalidSacrifice"}, nullptr, awaken("h4")}, // he himself
        {{"Awaken.InvalidSacrifice"}, nullptr, awaken("h10")},
        {{"NotEnoughGold 25000 7"}, SpendGold, craft},
        {{"NotEnoughHeroPieces Ysolde, Comet Hunter 80 0"}, nullptr, craft},
        {{"Summon_MaximumHeroes Ysolde, Comet Hunter 80 90"}, FillCollection, craft},
        {{"NotEnoughGold 7200 7"}, SpendGold, craftRandom},
        {{"Summon_MaximumHeroes"}, FillCollection, craftRandom},
        {{"NotEnoughRandomElementHeroPieces Legendary Fire 80 0"}, nullptr, craftFire},
        {{"SuperiorHeroes.NotActive"},
         [](TestGame& game) { game.Config().superiorHeroDatas.At(HeroDataId("FireYsolde2")).Active = false; },
         altar},
        {{"NotEnoughGold"}, SpendGold, altar},
        {{"NotEnoughEvolveCurrency"}, [](TestGame& game) { game.Player().TryConsumeEvolveCurrency(300, {}); }, altar},
        {{"NotEnoughPremiumEvolveCurrency"}, [](TestGame& game) { game.Player().TryConsumePremiumEvolveCurrency(50, {}); }, altar},
        {{"Evolve_HeroLevelInsufficient"}, nullptr, evolve("h6", {{}, {}})},
        {{"SuperiorHeroes.NotEnoughSacrifices.Specific 1 Fire Heart 0"}, highestLevel, evolve("h6", {{}, {}})},
        {{"SuperiorHeroes.InvalidSacrifices 1"}, highestLevel, evolve("h6", {{HeroId("h6")}, {}})},
    });
}

}
