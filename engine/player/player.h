/*
 * Declares the class through which the rules read and change a logged-in player's data. A caller
 * constructs it with the server's record, calls Initialize, and then works through getters,
 * through Give, Set and Mark methods, and through TryConsume methods that can refuse. Private
 * helpers carry the shared steps of paying in, paying out and reporting. The setters written
 * inline store what they are given, so limits are the caller's concern. Since snapshots are
 * compared as bytes, a change needs no flag to be noticed.
 */
#pragma once

#include "core/ordered_map.h"
#include "engine/foundation/enums.h"
#include "engine/foundation/ids.h"
#include "engine/foundation/unit_flags.h"
#include "engine/fwd.h"
#include "engine/game/metrics.h"
#include "protocol/game.h"

#include <array>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Qor::Engine {

// Only references to it appear below, so the declaration is enough and its definition can stay out
// of this header.
struct PieceKey;

// The player's persistent data for one login. Every balance, counter and mark lives in the server's record alone; heroes,
// runes, equipped items, timer chests and video-ad placements are objects beside it, written back when the state is
// serialized. Nothing here sends a request: whoever changes the player takes StateBefore, changes, takes StateAfter and sends
// both (RuleEngine::SendChange).
class Player {
public:
    // The record is taken by value and moved in, while the game is kept by reference and must
    // outlive the player. Until Initialize has run there is no hero collection, which
    // HeroCollection, Serialize and both snapshot methods dereference.
    Player(QorGame& game, Pb::Game::PlayerState state, int64_t createdAt);
    // Defined in player.cpp, where hero_collection.h is included: unique_ptr can delete the
    // collection only where its type is complete.
    ~Player();
    // The snapshot comes last, so what the building does to the record, such as adding a missing
    // hero collection, isn't taken for a change by the player.
    void Initialize();                                                      // builds the objects and takes the first snapshot
    // The old snapshot stays the baseline, so any difference this makes to the serialized record
    // shows in the next StateBefore.
    void InitializeInventory();                                             // runes and equipped items again, without a snapshot

    // --- snapshots ---
    std::optional<std::string> StateBefore();                               // absent when nothing changed since the last snapshot
    // Moves the baseline: a StateBefore right after it, with nothing changed in between, returns
    // no value. Without this call the next StateBefore would report the same change again.
    std::string StateAfter();                                               // becomes the last snapshot
    // StateBefore and StateAfter fill the same buffer, so copy the result to keep it past a call
    // of any of the three.
    const std::string& SerializeToBytes();                                  // in a buffer that the next call reuses
    // Returns the live record and not a copy, so later changes show through the reference.
    const Pb::Game::PlayerState& Serialize();                               // the record with all objects written back

    // --- who the player is ---
    PlayerId Id() const { return PlayerId(state.Id.Get()); }
    const std::string& Name() const { return state.Name.Get(); }
    void ChangeName(const std::string& name);
    int32_t Level() const { return state.Rank; }
    bool BetaPlayer() const { return state.BetaPlayer; }
    // Given to the constructor and kept outside the record, so it is not part of a snapshot.
    int64_t CreatedAt() const { return createdAt; }
    // Also outside the record: assigning it never makes StateBefore report a change.
    int64_t LastMessageReceived = 0;                                        // by the server, before this login or reconnect
    // A level without a row gets the row of the highest level that the metagame knows. If that is
    // 60, a player of level 65 gets row 60 instead of a failure.
    const PlayerLevelProgressionData& GetPlayerLevelProgressionData(int32_t level) const;
    const PlayerLevelProgressionData& CurrentPlayerProgressionData() const { return GetPlayerLevelProgressionData(Level()); }
    // Heroes, runes, equipped items, timer chests and video-ad placements can be newer in their
    // objects than in here until the next Serialize, so read those through their own methods.
    const Pb::Game::PlayerState& State() const { return state; }            // for what has no name of its own here

    // --- balances (player_balances.cpp) ---
    int32_t Experience() const { return state.Experience; }
    int32_t TotalExperience() const { return state.TotalExperience; }
    int32_t Energy() const { return state.Energy; }
    int32_t GuildBossEnergy() const { return state.GuildBossEnergy; }
    int32_t PvPEnergy() const { return state.PvpEnergy; }
    int32_t LootTickets() const { return state.LootTickets; }
    int32_t Gold() const { return state.Gold; }
    int32_t Honor() const { return state.Honor; }
    // Free and paid gems are separate fields, and this is their sum: 30 free and 20 paid read as
    // 50. To tell them apart, look in State.
    int32_t Gems() const { return state.FreeGems + state.PaidGems; }
    int32_t EvolveCurrency() const { return state.EvolveCurrency; }
    int32_t PremiumEvolveCurrency() const { return state.PremiumEvolveCurrency; }
    int32_t FreeSummons() const { return state.FreeSummons; }
    int32_t FreeRareSummons() const { return state.FreeRareSummons; }
    int32_t GuildPoints() const { return state.GuildPoints; }
    int32_t PvpPoints() const { return state.PvpPoints; }
    int32_t MazePoints() const { return state.MazePoints; }
    int32_t FreeChestCount() const { return state.FreeChestCount; }

    int32_t GiveExperience(int32_t amount, TrackingSource source, const std::string& action);          // the levels gained
    void GiveEnergy(int32_t amount, bool allowOverMax, const Econ& econ);
    void GiveGuildBossEnergy(int32_t amount, bool allowOverMax);
    void GivePvPEnergy(int32_t amount, bool allowOverMax);
    void GiveGold(int32_t amount, const Econ& econ);
    void GiveHonor(int32_t amount, const Econ& econ);
    void GiveFreeGems(int32_t amount, const Econ& econ);
    void GivePaidGems(int32_t amount, const Econ& econ);
    void GiveEvolveCurrency(int32_t amount, const Econ& econ);
    void GivePremiumEvolveCurrency(int32_t amount, const Econ& econ);
    void GiveGuildPoints(int32_t amount, const Econ& econ);
    void GivePvpPoints(int32_t amount, const Econ& econ);
    void GiveMazePoints(int32_t amount, const Econ& econ);
    void GiveLootTickets(int32_t amount, const Econ& econ);
    void GiveFreeSummon(int32_t amount, const Econ& econ);
    void GiveFreeRareSummon(int32_t amount, const Econ& econ);
    void GiveFreeChest(int32_t count);

    // Each returns false and changes nothing when the balance is too small.
    bool TryConsumeEnergy(int32_t amount, const Econ& econ);
    // Takes a source and an action in place of an Econ, the same pair that ProgressAchievements
    // asks for.
    bool TryConsumeGuildBossEnergy(int32_t amount, TrackingSource source, const std::string& action);
    bool TryConsumePvPEnergy(int32_t amount, TrackingSource source, const std::string& action);
    bool TryConsumeGold(int32_t amount, const Econ& econ);
    bool TryConsumeGems(int32_t amount, const Econ& econ);                  // paid gems first
    // One result stands for three amounts, so the caller learns that the price couldn't be paid
    // but not which balance fell short.
    bool TryConsumeGemsGoldHonor(int32_t gems, int32_t gold, int32_t honor, const Econ& econ);
    bool TryConsumeEvolveCurrency(int32_t amount, const Econ& econ);
    bool TryConsumePremiumEvolveCurrency(int32_t amount, const Econ& econ);
    bool TryConsumeGuildPoints(int32_t amount, const Econ& econ);
    bool TryConsumePvpPoints(int32_t amount, const Econ& econ);
    bool TryConsumeMazePoints(int32_t amount, const Econ& econ);
    bool TryConsumeLootTickets(int32_t amount, const Econ& econ);
    bool TryConsumeFreeSummon(int32_t amount, const Econ& econ);
    bool TryConsumeFreeRareSummon(int32_t amount, const Econ& econ);
    bool TryConsumeFreeChest();

    int64_t GetEnergyUpdatedTimestamp() const;
    // The caller supplies the time. It should come from the game's clock, which Now reads as well,
    // or differences between the two mean nothing.
    void SetEnergyUpdatedTimestamp(int64_t time);
    int64_t GetGuildBossEnergyUpdatedTimestamp() const;
    void SetGuildBossEnergyUpdatedTimestamp(int64_t time);
    int64_t GetPvPEnergyUpdatedTimestamp() const;
    void SetPvPEnergyUpdatedTimestamp(int64_t time);
    int64_t GetFreeChestUpdatedTimestamp() const;
    void SetFreeChestUpdatedTimestamp(int64_t time);

    // --- purchases and subscriptions (player_purchases.cpp) ---
    int32_t ClaimPurchase(const std::string& skuId, const ProductData& product);                       // the paid gems granted
    void RecordPurchase(const std::string& itemId);
    int32_t GetPurchaseCount(const std::string& itemId) const;
    const std::string& GetLastPurchase() const;
    // Test for -1 before subtracting this from the present time, or a player without a purchase
    // seems to have bought something very long ago.
    int64_t GetLastPurchaseAt() const;                                      // -1 when there was none
    void UpdateSubscription(const ProductId& product, int64_t time, int32_t count);
    bool HasActiveSubscription(const std::string& itemId) const;
    void ClaimSubscription(const ProductId& product, int64_t time, int32_t daysLeft, int32_t gems);
    // The vector is a copy, but its pointers lead to the record's own entries: adding to the
    // vector changes nothing for the player, while writing to an entry does.
    std::vector<std::shared_ptr<Pb::Game::SubscriptionStatus>> GetSubscriptions() const { return state.SubscriptionStatus; }
    void TrackPurchase(float dollars);
    float DollarsSpent() const;
    void TrackSessionStart();

    // --- heroes ---
    Engine::HeroCollection& HeroCollection() { return *heroCollection; }
    // The return type is written with Engine:: because inside this class the plain name
    // HeroCollection means the method and not the type.
    const Engine::HeroCollection& HeroCollection() const { return *heroCollection; }
    bool CollectHero(Hero& hero, HeroSource source, const Econ& econ);
    int32_t IncrementAndGetRunningHeroId();
    // Const, so it can only read the counter. A new hero needs IncrementAndGetRunningHeroId, or
    // two heroes could end up with the same number.
    int32_t GetRunningHeroId() const;
    bool CodexIsHeroOwned(const HeroDataId& hero) const;
    void MarkCodexHeroOwned(const HeroDataId& hero);

    // --- materials (player_materials.cpp) ---
    void GiveHeroPiece(const HeroPieceRewardData& piece, const Econ& econ);
    void GiveHeroPiece(const HeroDataId& hero, int32_t amount, const Econ& econ);
    void GiveRandomHeroPiece(int32_t stars, int32_t amount, const Econ& econ);
    void GiveRandomHeroPiece(int32_t stars, Elements element, int32_t amount, const Econ& econ);
    void GiveUniversalHeroPiece(int32_t stars, int32_t amount, const Econ& econ);
    int32_t HeroPieceRawCount(const HeroDataId& hero) const;
    int32_t HeroPieceCount(const HeroDataId& hero) const;
    int32_t HeroRandomPieceRawCount(int32_t stars) const;
    int32_t HeroRandomPieceRawCount(int32_t stars, Elements element) const;
    int32_t HeroRandomPieceCount(int32_t stars) const;
    int32_t HeroRandomPieceCount(int32_t stars, Elements element) const;
    int32_t HeroUniversalPieceCount(int32_t stars) const;
    int32_t HeroTotalPieceCount() const;
    bool TryConsumeHeroPiece(const HeroDataId& hero, int32_t amount, const Econ& econ);
    bool TryConsumeRandomHeroPiece(int32_t stars, int32_t amount, const Econ& econ);
    bool TryConsumeRandomHeroPiece(int32_t stars, Elements element, int32_t amount, const Econ& econ);

    void GiveScroll(ScrollType type, Elements element, int32_t amount, const Econ& econ);
    int32_t GetScrollCount(ScrollType type, Elements element) const;
    int32_t GetScrollCount(ScrollType type, int32_t elementIndex) const;
    // It returns nothing, unlike the TryConsume methods, so it has no way to report a shortage.
    // GetScrollCount gives the number to compare with the amount beforehand.
    void ConsumeScroll(ScrollType type, Elements element, int32_t amount, const Econ& econ);           // the caller has checked the count
    // Static, as the mapping between an element and its index depends on no player. The index is
    // what the second GetScrollCount overload takes, and GetScrollElementFromIndex turns it back
    // into an element.
    static int32_t GetScrollElementIndex(Elements element);
    static Elements GetScrollElementFromIndex(int32_t index);

    void GiveRuneShards(RuneShardType type, int32_t amount, const Econ& econ);
    void GiveRuneSymbols(RuneSetStat symbol, int32_t amount, const Econ& econ);
    void GiveRuneEssence(RuneEssence essence, int32_t amount, const Econ& econ);
    void GiveRuneStone(RuneStone stone, int32_t amount, const Econ& econ);
    int32_t GetRuneShardCount(RuneShardType type) const;
    int32_t RuneSymbolCount(RuneSetStat symbol) const;
    int32_t RuneEssenceCount(RuneEssence essence) const;
    int32_t RuneStoneCount(RuneStone stone) const;
    bool TryConsumeShards(RuneShardType type, int32_t amount, const Econ& econ);
    bool TryConsumeRuneSymbols(RuneSetStat symbol, int32_t amount, const Econ& econ);
    bool TryConsumeRuneEssence(RuneEssence essence, int32_t amount, const Econ& econ);
    bool TryConsumeRuneStone(RuneStone stone, int32_t amount, const Econ& econ);

    // --- runes (player_runes.cpp) ---
    const std::vector<std::shared_ptr<Rune>>& Runes() const { return runes; }
    RuneId CreateNewRuneId();
    void GiveRune(const std::shared_ptr<Rune>& rune, const Econ& econ);
    void RemoveRune(const Rune& rune, const Econ& econ);
    // The result shares ownership, so the object stays usable after the rune has left the list. By
    // then it no longer stands for something the player owns.
    std::shared_ptr<Rune> GetCollectedRune(const RuneId& rune) const;       // null when there is none
    int32_t RuneCurrencyCount(const Rune& rune) const;
    void EquipRune(const RuneId& rune, const HeroId& hero);
    void UnequipRune(const RuneId& rune);
    Pb::Game::RuneCraftingState& AddRuneCraftingState(const RuneId& rune);
    void UpdateRuneCraftingState(const RuneId& rune, int32_t timesTuned, int32_t tuneCharge);
    void RemoveRuneCraftingState(const RuneId& rune);
    // A plain pointer without ownership, so don't keep it past RemoveRuneCraftingState for the
    // same rune.
    Pb::Game::RuneCraftingState* GetRuneCraftingState(const RuneId& rune);  // null when there is none
    // A copied vector with shared entries, as in GetSubscriptions: whoever holds an entry keeps it
    // alive, and writing to it writes to the record.
    std::vector<std::shared_ptr<Pb::Game::RuneCraftingState>> RuneCraftingStates() const { return state.RunesInCrafting; }

    // --- items (player_items.cpp) ---
    static constexpr int32_t ItemSlots = 3;
    std::vector<ItemDataId> UniqueItems() const;
    // The index is the slot, here and in EquippedItemCounts, so the two are read together: the
    // count at index 1 belongs to the item at index 1.
    const std::array<ItemDataId, ItemSlots>& EquippedItems() const { return equippedItems; }
    const std::array<int32_t, ItemSlots>& EquippedItemCounts() const { return equippedItemCounts; }
    void GiveItem(const ItemDataId& item, int32_t count, const Econ& econ);
    int32_t GetItemCount(const ItemDataId& item) const;
    void SetItemCount(const ItemDataId& item, int32_t count);
    void RemoveItem(const ItemDataId& item);
    void RemoveEquippedItem(const ItemDataId& item);                        // used from its slot
    // The slot is an index into arrays of ItemSlots entries, so it has to be 0, 1 or 2.
    void EquipItem(const ItemDataId& item, int32_t slot, int32_t amount);
    void EquipItem(const ItemDataId& item, int32_t amount);                 // where it is already, else in the first free slot
    void UnequipItem(const ItemDataId& item);
    void UnequipItemAll(const ItemDataId& item);
    void SetEquippedItemMaxCount(const ItemDataId& item, int32_t count);
    int32_t GetEquippedItemCount(const ItemDataId& item) const;
    void MarkItemsViewed(const std::vector<ItemDataId>& items);
    void MarkInventoryViewed();
    bool IsItemViewed(const ItemDataId& item) const;

    // --- chests (player_chests.cpp) ---
    const std::vector<ChestId>& TimerChests() const { return timerChests; } // one for each slot, empty where it is free
    // The size of TimerChests can't answer this, because a free slot still has its place in that
    // vector in the form of an empty id.
    bool HasFreeTimerChestSlot() const;
    int32_t IncrementAndGetRunningChestId();
    std::vector<ChestId> UnlockingChests() const;
    bool IsChestUnlocking() const;                                          // as many as may unlock at once
    int32_t MaxChestUnlocks() const;
    bool IsChestSubscriptionActive(const Pb::Game::SubscriptionStatus& status) const;
    void GiveTimerChest(const ChestId& chest, ChestSource source, const Econ& econ);
    int32_t GrandChestKeyCount() const;
    void GiveGrandChestKey(int32_t amount, const Econ& econ);
    int32_t StarChestsClaimedCount() const { return state.StarChestsClaimedCount; }
    void OpenChest(Chest& chest, bool wasExpedited);
    void ClaimChestRewards(Chest& chest, const std::string& action, const std::string& target);
    int64_t SecondsToChestUnlock(const ChestId& chest) const;
    // Const, so it can't add the new entry to the record's lists. Storing the result is left to
    // the caller.
    std::shared_ptr<Pb::Game::ChestState> CreateChestState(const Chest& chest) const;

    void ClaimDungeonRewards(DungeonRewards& rewards, const Econ& econ);

    // --- tutorial, marks and counters (player_marks.cpp) ---
    TutorialStage GetTutorialStage() const;
    void SetTutorialStage(TutorialStage stage);
    bool HasTutorialBeenTriggered(const TutorialSlideDataId& slide) const;
    void MarkTutorialAsTriggered(const TutorialSlideDataId& slide);

    int64_t ShopLastViewed() const;
    int64_t EventsLastViewed() const;
    int64_t FeedLastViewed() const;
    int64_t InboxLastViewed() const;
    int64_t PvPHistoryLastViewed() const;
    int64_t GuildFuseLastRequested() const;
    int64_t GuildDonationCountLastReset() const;
    void MarkShopViewed();
    void MarkEventsViewed();
    void MarkFeedViewed();
    void MarkInboxViewed();
    void MarkPvPHistoryViewed();
    void MarkFuseLastRequested(int64_t offset);
    void MarkGuildDonationCountLastReset();
    int32_t GuildDonationCount() const { return state.GuildDonationCount; }
    // Sets the count alone. The time of the last reset is a separate matter, so a reset takes this
    // with 0 and MarkGuildDonationCountLastReset as well.
    void SetGuildDonationCount(int32_t count) { state.GuildDonationCount = count; }

    bool IsFirstSummon(const SummonDataId& summon) const;
    void SetSummoned(const SummonDataId& summon);
    int32_t GetSummonCount(const SummonDataId& summon) const;
    void IncrementSummonCount(const SummonDataId& summon, int32_t poolCount);
    void IncrementSummonCount(const SummonDataId& summon, int32_t poolCount, int32_t pool);
    int32_t GetSummonPoolKarmaCount(const SummonDataId& summon, int32_t pool) const;
    void ResetSummonKarmas();
    HeroDataId GetCurrentSummonHighlightFirstFormId() const;
    HeroDataId GetCurrentSummonHighlightId() const;
    HeroDataId GetPreviousSummonHighlightId() const;
    void SetCurrentSummonHighlightId(const HeroDataId& hero);
    int64_t SummonHighlightLastUpdated() const;
    void SetSummonHighlightLastUpdated(int64_t time);

    bool IsOfferBought(const ProductId& product) const;
    bool IsOfferLimitFull(const ProductId& product) const;
    void MarkOfferBought(const ProductId& product);
    int32_t GetShopOfferPurchaseCount(const ProductId& product) const;
    // A missing start time is an absent value and not a time of 0, so test for it before
    // calculating how long an offer has run.
    std::optional<int64_t> TryGetOfferStartTime(const ProductId& product) const;
    bool MarkOfferStarted(const ProductId& product);                        // false when it had started already
    bool IsOfferViewed(const ProductId& product) const;
    void MarkOfferViewed(const ProductId& product);

    int64_t GetRefillPriceLastReset() const;
    void SetRefillPriceResetTimestamp(int64_t time);
    // Two readings of one count: this one is limited for looking up a price, while
    // RefillsBoughtRaw gives the stored number. With a cap of 5, a stored 8 reads as 5 here and as
    // 8 there.
    int32_t RefillsBought() const;                                          // for the price, at most the cap
    int32_t RefillsBoughtRaw() const { return state.RefillsBought; }
    // Leaves the time of the last price reset alone. Starting the price over therefore also takes
    // SetRefillPriceResetTimestamp.
    void SetRefillsBoughtRaw(int32_t count) { state.RefillsBought = count; }
    int32_t LootTicketRefillsBought() const;
    int32_t LootTicketRefillsBoughtRaw() const { return state.LootTicketRefillsBought; }
    // A field of its own: setting it doesn't touch the count behind RefillsBought, and the other
    // way round.
    void SetLootTicketRefillsBoughtRaw(int32_t count) { state.LootTicketRefillsBought = count; }

    // Purchases in the PvP shop of one season. The product is the text of a hero, item or portal key id, of hero pieces, or
    // what PvPShopProduct makes of an element or a rune stone.
    int32_t PvPShopSeasonBoughtCount(const PvPSeasonDataId& season, const std::string& product) const;
    // Use the same product text for counting as for reading. A text that differs by one character
    // names another product, and its count would be missed by PvPShopSeasonBoughtCount.
    void IncrementPvPShopSeasonBoughtCount(const PvPSeasonDataId& season, const std::string& product);
    // Static, as the text depends on the argument alone. The prefixes of the two overloads keep an
    // element from being taken for a rune stone where both are counted by text.
    static std::string PvPShopProduct(Elements element);                    // summon-Fire
    static std::string PvPShopProduct(RuneStone stone);                     // stone-Alchemical

    int32_t GetRunningDungeonId() const { return state.RunningDungeonId; }
    // Reading the id doesn't advance it. A caller that wants a fresh number has to pair
    // GetRunningDungeonId with this call, or two dungeons would share one.
    void IncrementRunningDungeonId() { state.RunningDungeonId++; }

    const std::string& FacebookId() const { return state.FacebookId.Get(); }
    const std::string& GameCenterId() const { return state.GameCenterId.Get(); }
    const std::string& GameCenterAlias() const { return state.GameCenterAlias.Get(); }
    const std::string& GooglePlayId() const { return state.GooglePlayId.Get(); }
    const std::string& GooglePlayName() const { return state.GooglePlayName.Get(); }
    // Ids and names are independent fields. An account that has both, as with Game Center and
    // Google Play, needs both of its setters called, or the old name stays beside the new id.
    void SetFacebookId(const std::string& id) { state.FacebookId = id; }
    void SetGameCenterId(const std::string& id) { state.GameCenterId = id; }
    void SetGameCenterAlias(const std::string& name) { state.GameCenterAlias = name; }
    void SetGooglePlayId(const std::string& id) { state.GooglePlayId = id; }
    void SetGooglePlayName(const std::string& name) { state.GooglePlayName = name; }
    // This and the Google advertising id have a setter but no getter of their own here. State
    // gives access to them for reading.
    void SetIdfa(const std::string& id) { state.AppleIdfa = id; }
    void SetGoogleAdId(const std::string& id) { state.GoogleAdvertisingId = id; }

    // --- unlocked features ---
    bool RunesUnlocked() const { return state.RunesUnlocked; }
    bool GuildBossUnlocked() const { return state.GuildBossUnlocked; }
    bool PortalEventsUnlocked() const { return state.PortalEventsUnlocked; }
    bool PvPUnlocked() const { return state.PvpUnlocked; }
    bool SuperiorHeroesUnlocked() const { return state.SuperiorHeroesUnlocked; }
    bool SimulationUnlocked() const { return state.SimulationUnlocked; }
    bool DailyRewardsUnlocked() const { return state.DailyRewardsUnlocked; }
    bool TinkererUnlocked() const { return state.TinkererUnlocked; }
    bool RuneModificationUnlocked() const { return state.RuneModificationUnlocked; }
    // The unlock methods only set a flag to true, so a repeated call changes nothing and the next
    // comparison of snapshots finds no difference. No method in this group sets a flag back.
    // RunesUnlocked has a getter but no unlock method beside these; MutableState can reach its
    // field.
    void UnlockGuildBoss() { state.GuildBossUnlocked = true; }
    void UnlockPortalEvents() { state.PortalEventsUnlocked = true; }
    void UnlockPvP() { state.PvpUnlocked = true; }
    void UnlockSuperiorHeroes() { state.SuperiorHeroesUnlocked = true; }
    void UnlockSimulation() { state.SimulationUnlocked = true; }
    void UnlockDailyRewards() { state.DailyRewardsUnlocked = true; }
    void UnlockTinkerer() { state.TinkererUnlocked = true; }
    void UnlockRuneModification() { state.RuneModificationUnlocked = true; }

    // --- achievements (player_achievements.cpp) ---
    AchievementStage GetAchievementStage(const AchievementDataId& achievement) const;
    int32_t GetAchievementProgression(const AchievementDataId& achievement) const;
    void AddAchievement(const AchievementDataId& achievement, AchievementStage stage, int32_t progression);
    void SetAchievementStage(const AchievementDataId& achievement, AchievementStage stage);
    void SetAchievementProgression(const AchievementDataId& achievement, int32_t progression);
    void RemoveAchievement(const AchievementDataId& achievement);
    // The id is taken by value, so following the chain can reassign it without touching the
    // caller's. It also stays valid if the caller's id belonged to something that is removed on
    // the way.
    void RemoveAchievementRecursive(AchievementDataId achievement);         // with every later stage of its chain
    // The slots of one kind: Daily, Weekly, Monthly or Pvp. Persistent achievements have none.
    int32_t GetAchievementCount(AchievementType kind) const;
    AchievementDataId GetAchievement(AchievementType kind, int32_t slot) const;
    void AddNewAchievement(AchievementType kind, int32_t slot, const AchievementDataId& achievement);
    void ClearAchievementSlot(AchievementType kind, const AchievementDataId& achievement);
    // Gives out a list that can be edited in place and holds plain strings. AddNewAchievement and
    // ClearAchievementSlot take typed ids instead and are harder to misuse.
    std::vector<std::string>& AchievementSlots(AchievementType kind);
    const std::vector<std::string>& AchievementSlots(AchievementType kind) const;
    AchievementDataId PreviousHighlightId(AchievementType kind) const;
    void SetPreviousHighlightId(AchievementType kind, const AchievementDataId& achievement);
    int64_t GetAchievementsLastRefreshed(AchievementType kind) const;
    void SetAchievementsRefreshedTimestamp(AchievementType kind, int64_t time);
    const std::string& CurrentPvpAchievementSeasonId() const { return state.PvpAchievementSeasonId.Get(); }
    void SetPvpAchievementSeasonId(const std::string& season) { state.PvpAchievementSeasonId = season; }

    // --- parties and maze (player_parties.cpp) ---
    void SaveParties(const std::vector<Party>& parties, int32_t selected, int32_t selectedPvp, int32_t selectedGuildBoss);
    // The vector is const but what its pointers lead to isn't: writing through one of them changes
    // the player's record.
    const std::vector<std::shared_ptr<Pb::Game::PartyState>>& GetParties() const { return state.Parties; }
    int32_t SelectedPartyIndex(PartyType type) const;                       // Normal, PvP or GuildBoss
    void SetSelectedPartyIndex(PartyType type, int32_t index);
    // A limit on the summed cost and not on the number of heroes. Party::HeroCostFits adds a
    // hero's cost to the party's and compares: with a limit of 100 and a cost of 80, a hero of 20
    // fits and one of 21 doesn't.
    int32_t MaxPartySize() const { return MaxPartySize(Level()); }          // the cost that a party may have
    int32_t MaxPartySize(int32_t level) const;
    void SavePvpParty(const Party& party);
    const Pb::Game::PartyState& GetPvpParty();                              // the first normal party when none was saved

    // The record owns this object. Ask for the pointer again after SetNewMazeState or
    // RestartMazeState instead of holding it across them, since the object behind it may have been
    // replaced.
    Pb::Game::MazeState* GetCurrentMazeState() { return state.CurrentMazeState.get(); }                // null outside a maze
    const Pb::Game::MazeState* GetCurrentMazeState() const { return state.CurrentMazeState.get(); }
    void SetNewMazeState(const MazeDataId& maze);
    void RestartMazeState();
    int32_t SelectedMazePartyIndex() const;
    void SetSelectedMazePartyIndex(int32_t index);
    void SaveMazeParties(const std::vector<Party>& parties, int32_t selected);
    std::vector<std::shared_ptr<Pb::Game::MazePartyState>> GetMazeParties() const;
    std::vector<HeroId> GetMazeDeadHeroes() const;
    void SetMazeHeroesDead(const std::vector<HeroId>& heroes);
    void SetMazeHeroesAlive(const std::vector<HeroId>& heroes);
    void SetMazeReceivedSectionRewardCount(int32_t count);
    int32_t MazeMaxDungeonsCompleted() const;
    void SetMazeMaxDungeonsCompleted(int32_t count);
    int64_t MazeReviveLastRequested() const;
    void SetMazeReviveLastRequested(int64_t time);
    void MarkMazeReviveLastRequested();
    std::shared_ptr<Pb::Game::SectionState> GetSectionState(const SectionDataId& section) const;       // a blank one when it has none
    // The one to use for writing. GetSectionState can hand out a blank state that isn't promised
    // to be part of the record, so changes to that one could be lost.
    std::shared_ptr<Pb::Game::SectionState> GetOrAddSectionState(const SectionDataId& section);
    void SetCurrentMazeDungeon(const SectionDataId& section, int32_t dungeonIndex);
    void IncrementSectionCurrentDungeonIndex(const SectionDataId& section);
    std::vector<std::shared_ptr<Pb::Game::MazeMonsterState>> GetMazeBossStates(const SectionDataId& section) const;
    // The vector is taken by value, so a caller that is done with it can move it in. Copying it
    // instead still shares the monster states, as only the pointers are copied.
    void SetMazeBossStates(const SectionDataId& section, std::vector<std::shared_ptr<Pb::Game::MazeMonsterState>> bosses);
    const std::shared_ptr<Pb::Game::MazeShopState>& GetMazeShopState() const { return state.MazeShopState; }
    // Replaces the whole shop state, and a null pointer clears it. GetMazeShopState returns a
    // reference to this very pointer, so a reference taken earlier shows the new shop; copy the
    // pointer to hold on to the old one.
    void SetMazeShopState(std::shared_ptr<Pb::Game::MazeShopState> shop) { state.MazeShopState = std::move(shop); }

    // --- dungeons, portals, guild boss, follows (player_progression.cpp) ---
    struct DungeonProgression {
        DungeonState State = DungeonState::Locked;
        // Stored in the negative, so the default of false means accessible. It is separate from
        // State: a default progression is locked and still not marked inaccessible.
        bool InAccessible = false;
    };
    // No value and a value of Locked are different answers. A caller that wants to treat a dungeon
    // without an entry as locked has to say so, for example with value_or.
    std::optional<DungeonProgression> TryGetDungeonProgression(const DungeonId& dungeon) const;
    bool SetDungeonProgression(const DungeonId& dungeon, DungeonState dungeonState, bool inAccessible);        // whether anything changed
    bool DungeonOneTimeChestUsed(const DungeonId& dungeon) const;

    // The data behind the pointer is const: read through it after a check for null, and make
    // changes with the Give, Set and Claim methods below.
    const Pb::Game::PortalKeyState* TryGetPortalKeyState(const PortalKeyDataId& key) const;
    int32_t GetPortalKeyCount(const PortalKeyDataId& key) const;
    int32_t GetPortalKeyUnclaimedCount(const PortalKeyDataId& key) const;
    void GiveUnclaimedPortalKey(const PortalKeyDataId& key);
    void SetUnclaimedPortalKeys(const PortalKeyDataId& key, int32_t amount);
    void ClaimPortalKeys(const PortalKeyDataId& key);
    void GivePortalKey(const PortalKeyDataId& key, int32_t amount, const Econ& econ);
    void SetPortalKeyTimestamp(const PortalKeyDataId& key);
    // Not const, as the first question about a key adds an entry. Even this read can therefore
    // make the next StateBefore report a change.
    int64_t GetPortalKeyTimestamp(const PortalKeyDataId& key);              // now for a key never seen, which is then remembered
    const Pb::Game::PortalEventState* TryGetPortalEventState(const PortalEventDataId& event) const;
    void UnlockPortalEvent(const PortalEventDataId& event);
    void LockPortalEvent(const PortalEventDataId& event);
    void IncrementPortalEventEntries(const PortalEventDataId& event);
    void SetPortalEventTimestamp(const PortalEventDataId& event);
    // Not const either. Where the record has to stay as it is, use TryGetPortalEventState.
    int64_t GetPortalEventTimestamp(const PortalEventDataId& event);

    int32_t EventEntryCount(const EventDataId& event) const;
    int32_t EventEntriesBought(const EventDataId& event) const;
    void IncrementEventEntries(const EventDataId& event);
    void IncrementEventEntriesBought(const EventDataId& event);
    void ResetEventEntries();
    int64_t GetEventEntriesLastReset() const;
    void SetEventEntriesLastReset(int64_t time);

    int32_t GuildBossKillCount() const { return state.GuildBossKillCount; }
    int32_t GuildBossHpLeft() const { return state.GuildBossHpLeft; }
    int32_t GuildBossHpMax() const { return state.GuildBossHpMax; }
    bool GuildBossIsHiding() const { return state.GuildBossIsHiding; }
    int32_t GuildBossHidingDungeonsBeaten() const { return state.GuildBossHidingDungeonsBeaten; }
    void SetGuildBossKillCount(int32_t count) { state.GuildBossKillCount = count; }
    // Stored as given, so the caller keeps it between 0 and GuildBossHpMax.
    void SetGuildBossHpLeft(int32_t health) { state.GuildBossHpLeft = health; }
    void SetGuildBossHpMax(int32_t health) { state.GuildBossHpMax = health; }
    void SetGuildBossIsHiding(bool hiding) { state.GuildBossIsHiding = hiding; }
    void SetGuildBossHidingDungeonsBeaten(int32_t count) { state.GuildBossHidingDungeonsBeaten = count; }
    GuildBossEventDataId ActiveGuildBossEventId() const { return GuildBossEventDataId(state.ActiveGuildBossEventId.Get()); }
    // The record keeps the id as text. This method and ActiveGuildBossEventId convert in opposite
    // directions, so a typed id set here comes back as a typed id.
    void SetActiveGuildBossEventId(const GuildBossEventDataId& event) { state.ActiveGuildBossEventId = event.StringValue(); }
    bool IsGuildBossMilestoneRewardClaimed(const GuildBossEventDataId& event, int32_t reward) const;
    void MarkGuildBossMilestoneRewardClaimed(const GuildBossEventDataId& event, int32_t reward);
    int32_t GetGuildBossReinforcementsUsed() const;
    bool IsGuildReinforcementUsed(const PlayerId& member) const;
    void MarkGuildReinforcementUsed(const PlayerId& member);
    void ReleaseGuildReinforcements();
    int64_t GetGuildBossAppearTimestamp() const;
    void SetGuildBossAppearTimestamp();
    bool GuildBossEventStarted(const GuildBossEventDataId& event) const;
    void StartGuildBossEvent(const GuildBossEventDataId& event);

    // A stored level of 0 or less reads as 1 and a stored 3 reads as 3, so callers can count on at
    // least the first level. The setter doesn't apply this limit: after setting 0 the record holds
    // 0 while this returns 1.
    int32_t PvPFortLevel() const { return std::max(state.PvpFortLevel, 1); }
    void SetPvPFortLevel(int32_t level) { state.PvpFortLevel = level; }

    std::vector<PlayerId> FollowedPlayers() const;
    // Takes the size from the record, without building the list of ids that FollowedPlayers
    // returns.
    int32_t FollowedPlayerCount() const { return int32_t(state.FollowedPlayers.size()); }
    bool IsFollowingPlayer(const PlayerId& player) const;
    void FollowPlayer(const PlayerId& player);
    void UnfollowPlayer(const PlayerId& player);
    bool SeenFriendsFullNotify() const { return state.NotifyFriendsFullDone; }
    void SetNotifyFriendsFullSeen(bool seen) { state.NotifyFriendsFullDone = seen; }

    // --- daily rewards and video adverts (player_items.cpp) ---
    DailyRewardMonthDataId DailyRewardMonthId() const;
    int32_t DailyRewardLastClaimedOnDay() const;
    void SetDailyRewardLastClaimedDay(int32_t day);
    int32_t DailyRewardDaysClaimed() const;
    void ResetDailyRewardDaysClaimed();
    void IncrementDailyRewardDaysClaimed();
    int32_t DailyRewardDaysPurchasedWithGems() const;
    void ResetDailyRewardDaysPurchasedWithGems();
    void IncrementDailyRewardDaysPurchasedWithGems();

    void VideoAdPlacementViewed(const std::string& placement, int64_t time);
    void VideoAdResetViews(const std::string& placement, int64_t time);
    int32_t VideoAdViews(const std::string& placement) const;
    int64_t VideoAdLastViewed(const std::string& placement) const;
    int64_t VideoAdLastResetted(const std::string& placement) const;
    void VideoAdResetAllPlacements();
    void VideoAdSkipTime(int32_t seconds);

    // For rules that keep a record of the state which no operation above covers (daily quests, daily rewards, feature marks).
    Pb::Game::PlayerState& MutableState() { return state; }
private:
    // Asked from the game on each call instead of being kept in a member, so there is no pointer
    // here to renew. The Engine:: is needed for the same reason as with HeroCollection.
    Engine::Metagame& Metagame() const;
    IMetricsTracker& Metrics() const;
    int64_t Now() const;
    // Const because the work is handed to the achievement engine and no member is assigned here.
    // It is no promise that the player's achievements stay the same.
    void ProgressAchievements(std::string_view family, int32_t amount, TrackingSource source, const std::string& action) const;
    // The balance has to be the field of the record itself and not a local copy, or the new amount
    // is gone when the caller returns. There is no upper limit in here, so a balance with a
    // maximum needs its own check.
    void Give(int32_t& balance, int32_t amount, const Currency& currency, const Econ& econ);
    // Checks before it subtracts, so a refusal leaves the balance, the achievements and the
    // metrics alone. A price spread over several balances needs all of them checked before the
    // first call, because a later refusal doesn't undo an earlier payment.
    bool TryConsume(int32_t& balance, int32_t amount, const Currency& currency, std::string_view family, const Econ& econ);

    int32_t TryGainLevels(TrackingSource source, const std::string& action);
    bool TryGainLevel();
    void GivePieces(const PieceKey& key, const Currency& currency, int32_t amount, const Econ& econ);
    bool TryConsumePieces(const PieceKey& key, int32_t stars, const Currency& currency, int32_t amount, const Econ& econ);
    // The body isn't in this header, so the template can be instantiated only by a source file
    // that also sees its definition.
    template<class R>
    bool TryConsumeMaterial(const std::shared_ptr<R>& material, int32_t amount, const Currency& currency,
                            const std::vector<std::string>& families, const Econ& econ);
    void GiveContent(const ProductData& product, const Econ& econ);
    bool IsSubscriptionRunning(const Pb::Game::SubscriptionStatus& status) const;
    int32_t PartySizeSubscriptionIncrease(const Pb::Game::SubscriptionStatus& status) const;
    int32_t TimerChestCount() const;
    void PayForChest(const Chest& chest, const Econ& econ);
    void ProgressCapture(const HeroId& captured, const Econ& econ);

    // what the record holds, found or made
    std::optional<int32_t> SlotOf(const ItemDataId& item) const;
    // Takes the item and its count together, the pair that equippedItems and equippedItemCounts
    // hold at one index.
    void SetSlot(int32_t slot, const ItemDataId& item, int32_t count);
    // Returns a reference and no pointer, so the caller has an entry to write to without a null
    // check. As it isn't const, the const getters above can't call it and have to cope with a
    // missing entry themselves.
    Pb::Game::DailyRewardState& DailyReward();
    Pb::Game::VideoAdPlacement& VideoAdPlacement(const std::string& id);
    Pb::Game::PortalKeyState& PortalKey(const PortalKeyDataId& key, int64_t receivedIfNew);
    Pb::Game::PortalEventState& PortalEvent(const PortalEventDataId& event);
    // A pointer and not a reference, since the player can be outside a maze. Check it before use.
    Pb::Game::MazeState* RunningMaze();

    // the objects beside the record
    void InitializeRunes();
    void InitializeItems();
    void InitializeChests();
    ChestId InitializeChest(const Pb::Game::ChestState& saved);
    void InitializeVideoAds();
    // The counterparts of the Initialize methods above: what those take out of the record, these
    // have to put back. An object type added without such a step, called from Player::Serialize,
    // would change without any snapshot showing it.
    void SerializeRunes();
    void SerializeEquippedItems();
    void SerializeChests();
    void SerializeVideoAds();

    // Both references are borrowed. The configuration comes from the game in the constructor and
    // has to live as long as the player does.
    QorGame& game;
    const QorConfig& conf;
    // The source of the snapshots. Whatever is kept in the members below reaches a snapshot only
    // after one of the Serialize steps has written it in here.
    Pb::Game::PlayerState state;
    int64_t createdAt;
    // The buffer is cleared and refilled by each serialization, while previousState is a copy of
    // its own. Sharing one string would make StateBefore compare the new bytes with themselves.
    std::string buffer, previousState;
    // Built on a reference to state.HeroCollection, so that object shouldn't be swapped for
    // another after Initialize. The unique_ptr and the declared destructor together also keep a
    // Player from being copied or moved, which suits the reference to the player that the
    // collection is given.
    std::unique_ptr<Engine::HeroCollection> heroCollection;
    std::vector<std::shared_ptr<Rune>> runes;
    // Set aside so that writing the runes back doesn't have to drop them from the record. They
    // don't appear in Runes.
    std::vector<Pb::Game::RuneMapEntry> unreadableRunes;                    // kept as they are for who can read them
    std::array<ItemDataId, ItemSlots> equippedItems;
    // The braces set the counts to 0. Without them the numbers would start out undefined, whereas
    // the ids beside them have a constructor.
    std::array<int32_t, ItemSlots> equippedItemCounts{};
    std::vector<ChestId> timerChests;                                       // an empty id where a slot is free
    std::vector<std::shared_ptr<Pb::Game::ChestState>> unknownChests;       // kept for a game that knows their kind
    OrderedMap<std::string, std::shared_ptr<Pb::Game::VideoAdPlacement>> videoAdPlacements;
};

}
