/*
 * Checks how a player is read from a stored state and written back, and how currencies and
 * materials are given and spent. The snapshot tests build a state with some of everything, create
 * a Player of their own from it and compare what comes out. The balance and material tests use the
 * fixture's Own: they set balances through MutableState, call a Give or TryConsume method, and
 * look at the stored number, the lines in Reports and the achievement progress. A refused payment
 * has to leave all of these as they were.
 */
#include "engine/player/player.h"

#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/hero_data.h"
#include "engine/config/tutorial_data.h"
#include "engine/messages/game_events.h"
#include "engine/player/records.h"
#include "engine/player/rune.h"
#include "engine/player/rune_codec.h"
#include "engine/rules/arena/pvp_engine.h"
#include "tests/support/log_lines.h"
#include "tests/support/player_fixture.h"

using namespace Qor;
using namespace Qor::Engine;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using State = Pb::Game::PlayerState;

// --- snapshots ---

struct SnapshotTest : PlayerFixture {
    static std::shared_ptr<Pb::Game::RuneMapEntry> StoredRune(const char* id, int32_t slot, Pb::Game::RuneEnum::RuneQuality quality) {
        auto rune = Pb::Read<Pb::Game::RuneState>("");
        rune.Id = id;
        rune.Level = 3;
        rune.Slot = slot;
        rune.Rarity = Pb::Game::RuneEnum::RuneRarity::Epic;
        rune.Quality = Pb::Game::RuneEnum::RuneQuality::Good;
        rune.SetId = Pb::Game::RuneSetEnum::RuneSetStat::Attack;
        rune.MainBonusStat = Pb::Game::RuneEnum::RuneStat::Attack;
        auto entry = std::make_shared<Pb::Game::RuneMapEntry>();
        entry->Key = id;
        entry->Value = RuneEncode(rune);
        // The rune is encoded with a good quality in any case. For an invalid one, three bits of
        // the second encoded byte are cleared afterwards, which leaves its other bits alone.
        if (quality == Pb::Game::RuneEnum::RuneQuality::InvalidQuality) entry->Value->Data.Change()[1] &= ~0x38;
        return entry;
    }
    static std::shared_ptr<Pb::Game::HeroesMapEntry> StoredHero(const char* id, const HeroDataId& kind) {
        auto entry = std::make_shared<Pb::Game::HeroesMapEntry>();
        entry->Value = std::make_shared<Pb::Game::CollectedHeroState>();
        entry->Key = entry->Value->HeroId = id;
        entry->Value->BaseHeroId = kind.StringValue();
        entry->Value->AlignmentId = "ha1";
        entry->Value->Level = 2;
        entry->Value->AbilityLevel = entry->Value->ComboAbilityLevel = 1;
        return entry;
    }
    std::shared_ptr<Pb::Game::ChestState> StoredChest(int32_t number, int32_t slot) {
        auto chest = std::make_shared<Pb::Game::ChestState>();
        chest->ChestId = number;
        chest->DataId = KindOfChest(ChestUnlockType::Timer).StringValue();
        chest->TimerStart = CreateTimestamp(5'000);
        chest->NameKey = "chest.name";
        chest->IconId = "icon";
        // The slot is taken as given, even if it is negative, too large or used twice.
        chest->SlotIndex = slot;
        chest->RuneQualityChances = {50, 50};
        chest->RuneSetStats = {Pb::Game::RuneSetEnum::RuneSetStat::Leech};
        return chest;
    }
    // Some of everything that the player keeps as objects.
    State FullState() {
        // Going through bytes gives a state of its own. Its records are held by shared pointers,
        // so a plain copy would share them, and changes made here would reach Own.
        auto state = Pb::Read<State>(Own.SerializeToBytes());
        state.HeroCollection->LimitIncreases = 3;
        state.HeroCollection->Heroes = {StoredHero("own1", Config.heroes.begin()->first), StoredHero("own2", Config.heroes.begin()->first)};
        state.RunesCompressed = {StoredRune("rid1", 4, Pb::Game::RuneEnum::RuneQuality::Good),
                                 StoredRune("rid2", 0, Pb::Game::RuneEnum::RuneQuality::Good)};
        // Which hero wears a rune is stored apart from the rune. The hero has to be in the
        // collection, or the rune is read as not equipped.
        AddRecord(state.EquippedRunes, &Pb::Game::RuneEquipState::RuneId, RuneId("rid2")).HeroId = "own2";
        state.NewRunes = {"rid1"};
        state.EquippedItems.clear();
        for (auto* item : {"", "HealLarge", "EnergySmall"})
            AddRecord(state.EquippedItems, &Pb::Game::EquippedItemState::DataId, ItemDataId(item)).Count = *item ? 2 : 0;
        state.TimerChests = {StoredChest(901, 0), StoredChest(902, 2)};
        state.VideoAdPlacements.clear();
        // Not in alphabetical order on purpose of the comparison by bytes: a player that sorted
        // its placements would write a different state.
        for (auto* id : {"second", "first"}) {
            auto& ad = AddRecord(state.VideoAdPlacements, &Pb::Game::VideoAdMapEntry::Key, ProductId(id));
            ad.Value = std::make_shared<Pb::Game::VideoAdPlacement>();
            ad.Value->Id = id;
        }
        return state;
    }
};

TEST_F(SnapshotTest, StateIsWrittenAsItWasReadAndSentOnlyWhenItChanged) {
    auto state = FullState();
    state.HeroCollection->Heroes[0]->Value->AbilityLevel = state.HeroCollection->Heroes[0]->Value->ComboAbilityLevel = 4;
    auto& kind = Config.heroes.begin()->second;
    kind.Abilities = kind.ComboAbilities = {AbilityDataId("missing for a while")};      // what was paid for it is not lost
    auto stored = Pb::Write(state);
    // Reads the bytes again instead of taking state, so that the player shares no records with it.
    Player player(Game.Game, Pb::Read<State>(stored), 0);
    player.Initialize();
    EXPECT_EQ(player.SerializeToBytes(), stored);
    EXPECT_TRUE(player.GetCollectedRune(RuneId("rid1"))->IsNew);
    EXPECT_EQ(player.GetCollectedRune(RuneId("rid2"))->EquippedHeroId(), HeroId("own2"));

    // Nothing has changed since the state was read, so there is nothing to send. Writing it out
    // above does not count as a change.
    EXPECT_EQ(player.StateBefore(), std::nullopt);
    (void)player.GetPortalKeyTimestamp(PortalKeyDataId("never seen")); // remembers it
    auto changed = player.StateBefore();
    ASSERT_TRUE(changed);
    // StateBefore may be called repeatedly and gives the same result. StateAfter returns the state
    // too but also settles it, so the next StateBefore is empty until something changes again.
    EXPECT_EQ(player.StateBefore(), changed);
    EXPECT_EQ(player.StateAfter(), changed);
    EXPECT_EQ(player.StateBefore(), std::nullopt);
}

TEST_F(SnapshotTest, WhatDoesNotFitIsMendedOnce) {
    auto state = FullState();
    // With four slots, 911 takes slot 1 and its second entry is ignored. 912 finds slot 1 taken
    // and gets the first free one, 0. The impossible slots of 913 and 914 lead to the next free
    // ones, 2 and 3. For 915 slot 0 is taken and none is left, so it is dropped.
    state.TimerChests = {StoredChest(911, 1),  StoredChest(911, 2),  StoredChest(912, 1),
                         StoredChest(913, -1), StoredChest(914, 99), StoredChest(915, 0)};
    // Slot 5 is brought to 4, the rune without a valid quality is dropped, and the third one loses
    // its hero below because "sold" is not in the collection. Two runes remain.
    state.RunesCompressed = {StoredRune("rid1", 5, Pb::Game::RuneEnum::RuneQuality::Good),
                             StoredRune("rid2", 0, Pb::Game::RuneEnum::RuneQuality::InvalidQuality),
                             StoredRune("rid3", 1, Pb::Game::RuneEnum::RuneQuality::Good)};
    AddRecord(state.EquippedRunes, &Pb::Game::RuneEquipState::RuneId, RuneId("rid3")).HeroId = "sold";
    // An unset id and an unknown one both read as an empty slot, but they are written differently:
    // the first as a set, empty id, the second under its old name.
    state.EquippedItems[0]->DataId.Clear();
    state.EquippedItems[1]->DataId = "of a later game";
    for (int32_t views : {3, 5}) {
        auto& ad = AddRecord(state.VideoAdPlacements, &Pb::Game::VideoAdMapEntry::Key, ProductId("twice"));
        ad.Value = std::make_shared<Pb::Game::VideoAdPlacement>(Pb::Game::VideoAdPlacement{.Id = "twice", .Views = views});
    }
    state.VideoAdPlacements.push_back(std::make_shared<Pb::Game::VideoAdMapEntry>());
    // Has to be set before the player is created, because the stored chests are sorted into this
    // number of slots.
    Config.globals->TimerChestMax = 4;
    LogLines log;
    // The engine's log is on only while the player is created and initialized.
    EngineLog.Enabled = true;
    Player player(Game.Game, state, 0);
    player.Initialize();
    EngineLog.Enabled = false;

    EXPECT_THAT(player.TimerChests(), ElementsAre(ChestId("chest912"), ChestId("chest911"), ChestId("chest913"), ChestId("chest914")));
    EXPECT_THAT(log, Contains("Duplicate timer chest id found, ignoring"));
    EXPECT_THAT(player.EquippedItems(), ElementsAre(ItemDataId(), ItemDataId(), ItemDataId("EnergySmall")));
    EXPECT_TRUE(player.Serialize().EquippedItems[0]->DataId.IsSet()) << "an empty slot is written as such";
    // The unknown name is kept as long as nobody uses the slot. Once something was equipped there,
    // it is gone for good, and taking the item out again leaves an empty id.
    EXPECT_EQ(player.Serialize().EquippedItems[1]->DataId, "of a later game");
    player.EquipItem(ItemDataId("HealLarge"), 1, 1);
    EXPECT_EQ(player.Serialize().EquippedItems[1]->DataId, "HealLarge");
    player.UnequipItem(ItemDataId("HealLarge"));
    EXPECT_EQ(player.Serialize().EquippedItems[1]->DataId, "");
    ASSERT_EQ(player.Runes().size(), 2u);
    EXPECT_EQ(player.Runes()[0]->Slot, 4);
    EXPECT_FALSE(player.Runes()[1]->IsEquipped());
    EXPECT_THAT(log, Contains("Couldn't find hero corresponding to rune's EquippedHeroId 'sold'! Rune defaults to being unequipped"));
    // Of two entries with the same key the later one counts, so 5 views and not 3 or 8. The entry
    // without key and value does no harm.
    EXPECT_EQ(player.VideoAdViews("twice"), 5);
    EXPECT_EQ(player.Serialize().TimerChests.size(), 4u);
}

// --- balances ---

using BalanceTest = PlayerFixture;

TEST_F(BalanceTest, EveryCurrencyIsGivenSpentAndReported) {
    // One row per currency. Source and Sink are the names in the reports for gains and spending,
    // which differ for the two evolve currencies: they are gained as gems. The families are the
    // achievements that follow a gain or a spending; an empty one means none is expected.
    struct Case {
        int32_t State::*Balance;
        void (Player::*Give)(int32_t, const Econ&);
        bool (Player::*TryConsume)(int32_t, const Econ&);
        std::string Source, Sink, GainFamily, SpendFamily;
    };
    const Case cases[] = {
        {&State::Gold, &Player::GiveGold, &Player::TryConsumeGold, "gold", "gold", "", "Merchant"},
        {&State::Honor, &Player::GiveHonor, nullptr, "honor", "", "", ""},
        {&State::EvolveCurrency, &Player::GiveEvolveCurrency, &Player::TryConsumeEvolveCurrency, "gems", "evolve_currency", "",
         "EvolveCurrency"},
        {&State::PremiumEvolveCurrency, &Player::GivePremiumEvolveCurrency, &Player::TryConsumePremiumEvolveCurrency, "gems",
         "premium_evolve_currency", "", "PremiumEvolveCurrency"},
        {&State::GuildPoints, &Player::GiveGuildPoints, &Player::TryConsumeGuildPoints, "guild_points", "guild_points", "", "GuildPoints"},
        {&State::PvpPoints, &Player::GivePvpPoints, &Player::TryConsumePvpPoints, "pvp_points", "pvp_points", "PvPPointsGain", "PvPPoints"},
        {&State::MazePoints, &Player::GiveMazePoints, &Player::TryConsumeMazePoints, "maze_points", "maze_points", "MazePointsGain",
         "MazePoints"},
        {&State::LootTickets, &Player::GiveLootTickets, &Player::TryConsumeLootTickets, "loot_tickets", "loot_tickets", "", ""},
        {&State::FreeSummons, &Player::GiveFreeSummon, &Player::TryConsumeFreeSummon, "free_summons", "free_summons", "", ""},
        {&State::FreeRareSummons, &Player::GiveFreeRareSummon, &Player::TryConsumeFreeRareSummon, "free_rare_summons", "free_rare_summons",
         "", ""},
    };
    auto progress = [](const std::string& family, int32_t amount) {
        return family.empty() ? std::vector<std::string>() : std::vector{Format("{0} {1}", family, amount)};
    };
    for (auto& c : cases) {
        SCOPED_TRACE(c.Sink + c.Source);
        // A reference into the state, so the later expectations see what the calls through Own
        // have done.
        int32_t& balance = Own.MutableState().*c.Balance;
        balance = 10;
        for (auto& family : {c.GainFamily, c.SpendFamily})
            if (!family.empty()) Follow(family);
        std::invoke(c.Give, Own, 5, econ);
        EXPECT_THAT(Reports.Take(), ElementsAre(Format("+5 {0} = 15", c.Source)));
        EXPECT_EQ(Progress(), progress(c.GainFamily, 5));
        // Giving nothing makes no report, but a family that follows the gain still hears of it,
        // with an amount of 0.
        std::invoke(c.Give, Own, 0, econ);
        EXPECT_THAT(Reports.Take(), IsEmpty());
        EXPECT_EQ(Progress(), progress(c.GainFamily, 0));
        EXPECT_EQ(balance, 15);
        if (!c.TryConsume) continue;
        // One more than the balance is refused without a trace, while the whole balance may be
        // spent.
        EXPECT_FALSE(std::invoke(c.TryConsume, Own, 16, econ));
        EXPECT_THAT(Reports.Take(), IsEmpty());
        EXPECT_THAT(Progress(), IsEmpty());
        EXPECT_TRUE(std::invoke(c.TryConsume, Own, 15, econ));
        EXPECT_THAT(Reports.Take(), ElementsAre(Format("-15 {0} = 0", c.Sink)));
        EXPECT_EQ(Progress(), progress(c.SpendFamily, 15));
        EXPECT_EQ(balance, 0);
    }
}

TEST_F(BalanceTest, PaidGemsGoFirst) {
    auto& state = Own.MutableState();
    state.PaidGems = 3;
    state.FreeGems = 10;
    for (auto* family : {"MonthlySpender", "WeeklySpender", "GemSpender", "DailySpender"}) Follow(family);
    // Paying nothing succeeds and reports nothing. 14 is refused because paid and free gems
    // together are 13.
    EXPECT_TRUE(Own.TryConsumeGems(0, econ));
    EXPECT_FALSE(Own.TryConsumeGems(14, econ));
    EXPECT_THAT(Reports.Take(), IsEmpty());
    // Takes the 3 paid gems first and then 2 of the 10 free ones, which leaves 8.
    EXPECT_TRUE(Own.TryConsumeGems(5, econ));
    EXPECT_EQ(state.PaidGems, 0);
    EXPECT_EQ(state.FreeGems, 8);
    EXPECT_THAT(Reports.Take(), ElementsAre("-5 gems (3 paid) = 8"));
    // This is the order in which the families are told and not the order of the Follow calls
    // above.
    EXPECT_THAT(Progress(), ElementsAre("DailySpender 5", "GemSpender 5", "WeeklySpender 5", "MonthlySpender 5"));

    state.Gold = 20;
    state.Honor = 3;
    // Gems and gold would do, but 4 honor are asked and 3 are there. Nothing at all may be taken
    // then, which the gems still at 8 show.
    EXPECT_FALSE(Own.TryConsumeGemsGoldHonor(2, 5, 4, econ));
    EXPECT_EQ(Own.Gems(), 8);
    EXPECT_TRUE(Own.TryConsumeGemsGoldHonor(2, 5, 3, econ));
    EXPECT_THAT(Reports.Take(), ElementsAre("-2 gems = 6", "-5 gold = 15", "-3 honor = 0"));
}

TEST_F(BalanceTest, EnergyStopsAtItsCapUnlessItWasAboveOrIsBought) {
    auto& state = Own.MutableState();
    state.Rank = 1;
    auto& level = Config.playerLevelProgression.At(1);
    level.MaxEnergy = 50;
    level.MaxGuildBossEnergy = 5;
    struct Case {
        int32_t Before, Amount;
        bool Bought;
        int32_t After;
    };
    // The cap is 50. 48 and 5 stop there, 60 stays at 60 instead of being cut down, and only
    // bought energy goes on to 65. A loss stops at 0: 3 minus 5. Only a real gain is reported, so
    // neither the unchanged 60 nor the loss has a line.
    for (auto [before, amount, bought, after] :
         {Case{40, 5, false, 45}, {48, 5, false, 50}, {60, 5, false, 60}, {60, 5, true, 65}, {3, -5, false, 0}}) {
        state.Energy = before;
        Own.GiveEnergy(amount, bought, econ);
        EXPECT_EQ(state.Energy, after) << before << " and " << amount;
        EXPECT_EQ(Reports.Take().size(), after > before ? 1u : 0u);
    }
    // The guild boss cap of 5 is the one set above. PvP energy has a cap of its own, 8, which the
    // level row set here does not give.
    state.GuildBossEnergy = state.PvpEnergy = 4;
    Own.GiveGuildBossEnergy(7, false);
    Own.GivePvPEnergy(7, false);
    EXPECT_EQ(state.GuildBossEnergy, 5);
    EXPECT_EQ(state.PvpEnergy, 8);
    state.FreeChestCount = Config.globals->FreeChestMax + 2;
    // Unlike energy, free chests above the maximum are cut down, even when none is given.
    Own.GiveFreeChest(0);
    EXPECT_EQ(state.FreeChestCount, Config.globals->FreeChestMax);
}

TEST_F(BalanceTest, ExperienceMayBeWorthSeveralLevels) {
    Config.globals->FeaturePvPEnabled = true;
    auto& state = Own.MutableState();
    // At least 3, so that unlock - 2 is a level that has a row.
    int32_t unlock = std::max(Game.Metagame().PvPEngine->PvPUnlockRank(), 3), last = Game.Metagame().GetPlayerMaxLevel();
    state.Rank = unlock - 2;
    state.Experience = state.TotalExperience = state.Energy = 0;
    state.PvpUnlocked = state.SuperiorHeroesUnlocked = false;
    auto row = [&](int32_t level) -> auto& { return Config.playerLevelProgression.At(level); };
    // What two levels cost. With one point more, the player rises twice and keeps a remainder of
    // 1.
    int32_t needed = row(unlock - 2).ExperienceRequired + row(unlock - 1).ExperienceRequired;
    // Takes away the events gathered so far, so that the count of tutorials below sees only those
    // of this level up.
    Game.Game.Events().GetEvents();

    EXPECT_EQ(Own.GiveExperience(needed + 1, TrackingSource::battle, "dungeon"), 2);
    EXPECT_EQ(state.Rank, unlock);
    EXPECT_EQ(state.Experience, 1);
    // The energy gain is read from the row of the level that was reached, not of the one that was
    // left.
    int32_t first = row(unlock - 1).LevelUpEnergyGain, second = row(unlock).LevelUpEnergyGain;
    EXPECT_THAT(Reports.Take(), ElementsAre(Format("+{0} energy = {0}", first), Format("+{0} energy = {1}", second, first + second),
                                            Format("level {0} {0} 2 {1}", needed + 1, unlock)));
    EXPECT_TRUE(state.PvpUnlocked);
    EXPECT_EQ(state.SuperiorHeroesUnlocked, unlock >= Config.tutorialGlobals->SuperiorHeroesUnlockRank);
    int32_t tutorials = 0;
    for (auto& event : Game.Game.Events().GetEvents()) {
        auto tutorial = std::dynamic_pointer_cast<TutorialEvent>(event);
        // Other events make the cast return null, and the check comes before the id is read. The
        // sum has to be 1: reaching the rank shows the PvP tutorial once.
        tutorials += tutorial && tutorial->TutorialId == TutorialSlideDataId("PvP1");
    }
    EXPECT_EQ(tutorials, 1);

    state.Rank = last;
    // Enough for one more level, but the result is 0 and the rank stays.
    EXPECT_EQ(Own.GiveExperience(row(last).ExperienceRequired + 1, TrackingSource::battle, "dungeon"), 0)
        << "there is nothing above the last level";
    EXPECT_EQ(state.Rank, last);
    state.Rank = last + 1;                                                  // from a later game
    state.Energy = 0;
    Own.GiveEnergy(1'000'000, false, econ);
    // A rank beyond the table uses the row of the last level, so its cap applies.
    EXPECT_EQ(state.Energy, row(last).MaxEnergy);
}

// --- materials ---

using MaterialTest = PlayerFixture;

TEST_F(MaterialTest, RuneMaterialsAreReportedByKind) {
    auto& state = Own.MutableState();
    state.RuneShards.clear();
    state.RuneSymbols.clear();
    state.RuneEssences.clear();
    state.RuneStones.clear();
    for (auto* family : {"RuneShards", "RuneSymbols", "AttackSymbols", "RuneEssence", "BlueEssence"}) Follow(family);

    // Giving zero shards leaves no record, giving zero essence leaves one with nothing in it.
    // Neither is reported.
    Own.GiveRuneShards(RuneShardType::Rune, 0, econ);
    Own.GiveRuneEssence(RuneEssence::Red, 0, econ);
    EXPECT_TRUE(state.RuneShards.empty());
    EXPECT_EQ(state.RuneEssences.size(), 1u);
    // The type None costs nothing, whatever the amount, so the payment succeeds although there are
    // no shards.
    EXPECT_TRUE(Own.TryConsumeShards(RuneShardType::None, 5, econ));
    EXPECT_TRUE(Own.TryConsumeRuneSymbols(RuneSetStat::Attack, 0, econ)) << "nothing costs nothing";
    EXPECT_THAT(Reports.Take(), IsEmpty());

    Own.GiveRuneShards(RuneShardType::Rune, 12, econ);
    Own.GiveRuneSymbols(RuneSetStat::Attack, 3, econ);
    Own.GiveRuneEssence(RuneEssence::Blue, 2, econ);
    Own.GiveRuneStone(RuneStone::Spiritual, 1, econ);
    EXPECT_THAT(Reports.Take(), ElementsAre("+12 rune_shards_rune = 12", "+3 rune_symbols_attack = 3", "+2 rune_essences_blue = 2",
                                            "+1 rune_stones_spiritual = 1"));

    EXPECT_FALSE(Own.TryConsumeRuneStone(RuneStone::Alchemical, 1, econ));
    EXPECT_TRUE(Own.TryConsumeShards(RuneShardType::Rune, 5, econ));
    EXPECT_TRUE(Own.TryConsumeRuneSymbols(RuneSetStat::Attack, 3, econ));
    EXPECT_TRUE(Own.TryConsumeRuneEssence(RuneEssence::Blue, 1, econ));
    EXPECT_TRUE(Own.TryConsumeRuneStone(RuneStone::Spiritual, 1, econ));
    EXPECT_THAT(Reports.Take(), ElementsAre("-5 rune_shards_rune = 7", "-3 rune_symbols_attack = 0", "-1 rune_essences_blue = 1",
                                            "-1 rune_stones_spiritual = 0"));
    // Only spending moves these families: 5 shards are counted and not the 12 that were given.
    // Symbols and essence also count for the family of their own set or color.
    EXPECT_THAT(Progress(), ElementsAre("RuneShards 5", "RuneSymbols 3", "AttackSymbols 3", "RuneEssence 1", "BlueEssence 1"));
    // A value outside the enum throws, in contrast to None above.
    EXPECT_THROW(Own.TryConsumeShards(RuneShardType(7), 1, econ), std::exception);
}

TEST_F(MaterialTest, UniversalPiecesStandInForMissingOnes) {
    Own.MutableState().HeroPieces.clear();
    auto& [hero, kind] = *Config.heroes.begin();
    int32_t stars = kind.Stars;
    Own.GiveHeroPiece(hero, 2, econ);
    Own.GiveRandomHeroPiece(stars, 1, econ);
    Own.GiveRandomHeroPiece(stars, Elements::Fire, 3, econ);
    Own.GiveUniversalHeroPiece(stars, 5, econ);
    EXPECT_EQ(Reports.Take().back(), "+5 hero_pieces = 11");
    // 2 of the hero's own and 5 universal ones. The raw counts below leave the universal ones out.
    EXPECT_EQ(Own.HeroPieceCount(hero), 7);
    EXPECT_EQ(Own.HeroRandomPieceRawCount(stars), 1);
    EXPECT_EQ(Own.HeroRandomPieceRawCount(stars, Elements::Fire), 3);
    EXPECT_EQ(Own.HeroRandomPieceRawCount(stars, Elements::Water), 0);

    EXPECT_FALSE(Own.TryConsumeHeroPiece(hero, 8, econ));
    // The hero's own 2 go first and universal ones fill the gap, 2 of 5. The last line is the sum
    // over all kinds: 11 minus 4 is 7.
    EXPECT_TRUE(Own.TryConsumeHeroPiece(hero, 4, econ));
    EXPECT_THAT(Reports.Take(), ElementsAre(Str::ToLowerInvariant(Format("-2 hero_pieces_{0} = 0", hero)),
                                            Format("-2 hero_pieces_universal_{0} = 3", stars), "-4 hero_pieces = 7"));
    // There are no water pieces, so the 3 universal ones left pay for it. The plain random piece
    // and the 3 of fire are not touched and make up the remaining 4.
    EXPECT_TRUE(Own.TryConsumeRandomHeroPiece(stars, Elements::Water, 3, econ)) << "universal ones alone";
    EXPECT_THAT(Reports.Take(), ElementsAre(Format("-3 hero_pieces_universal_{0} = 0", stars), "-3 hero_pieces = 4"));
}

TEST_F(MaterialTest, ScrollsOfShortListsAreKept) {
    auto& state = Own.MutableState();
    // The lists are indexed by element and may be shorter than the number of elements. The first
    // write fills them up to five with zeros and keeps what was there: Chaos, in place 0, goes
    // from 4 to 5, and Dark, in the new place 4, from 0 to 2.
    state.SkillScrolls = {4, 1};
    state.RoyalScrolls.clear();
    Own.GiveScroll(ScrollType::Skill, Elements::Dark, 2, econ);
    Own.GiveScroll(ScrollType::Skill, Elements::Chaos, 1, econ);
    // ConsumeScroll does not compare with the balance as the TryConsume methods do, so Water goes
    // from 0 to -1 and is reported like that.
    Own.ConsumeScroll(ScrollType::Royal, Elements::Water, 1, econ);
    EXPECT_THAT(state.SkillScrolls, ElementsAre(5, 1, 0, 0, 2));
    EXPECT_THAT(state.RoyalScrolls, ElementsAre(0, -1, 0, 0, 0));
    EXPECT_THAT(Reports.Take(), ElementsAre("+2 scrolls_skill_dark = 2", "+1 scrolls_skill_chaos = 5", "-1 scrolls_royal_water = -1"));
}

}
