/*
 * Declares the engine for what a player owns besides heroes: it equips and crafts items and
 * scrolls, puts runes on heroes, and creates, fills and opens chests. Chests live in a map inside
 * the engine and are otherwise passed around by id, with GetChest leading from the id to the
 * object. Opening has a method to start it and, for timer, free and grand chests, a routine that
 * takes the response.
 */
#pragma once

#include "core/ordered_map.h"
#include "core/routine.h"
#include "engine/foundation/noise.h"
#include "engine/game/rule_engine.h"

#include <functional>

namespace Qor::Engine {

// Battle items, scrolls, rune equipment and chests.
class InventoryEngine : public RuleEngine {
public:
    explicit InventoryEngine(Engine::Metagame& metagame);
    // Defined in the source file, because Chest may be incomplete wherever this header is
    // included.
    ~InventoryEngine();
    Routine ProcessAction(const InventoryAction& action);

    // --- items and scrolls ---
    bool EquipItem(const ItemDataId& item, int32_t amount, int32_t slot);
    // Empty when there is no slot to report, which is not the same as slot 0.
    std::optional<int32_t> UnequipItem(const ItemDataId& item, int32_t amount);     // the slot it came from
    std::vector<ItemDataId> AutoEquipItems();
    void MarkInventoryViewed();
    int32_t GetUnviewedItemCount() const;
    std::vector<ItemDataId> AllItems() const;
    bool CanCraftItem(const ItemDataId& item) const;
    bool HasEnoughCraftingMaterials(const ItemDataId& item) const;
    int32_t GetItemCraftingCost(const ItemDataId& item) const;
    bool TryCraftItem(const ItemDataId& item);
    bool CanCraftScroll(ScrollType type) const;
    // Materials depend on the element as well, while CanCraftScroll and the cost go by the type
    // alone.
    bool HasEnoughScrollCraftingMaterials(ScrollType type, Elements element) const;
    int32_t GetScrollCraftingCost(ScrollType type) const;
    bool TryCraftScroll(ScrollType type, Elements element);

    // --- runes on heroes (inventory_engine_runes.cpp) ---
    bool EquipRune(const RuneId& rune, const HeroId& hero);
    // The two flags have the same type and stand side by side, so swapping them compiles without a
    // warning.
    bool UnequipRune(const RuneId& rune, const HeroId& hero, bool requireGold, bool replace);
    Routine TryEquipRune(const TryEquipRuneAction& action);
    Routine TryUnequipRune(const TryUnequipRuneAction& action);

    // --- chests (inventory_engine_chests.cpp) ---
    Chest& GetChest(const ChestId& chest) const;                            // throws for an id it does not know
    // Takes over the chest; from then on the caller works with the id.
    ChestId AddChest(std::unique_ptr<Chest> chest);
    ChestId CreateChest(int32_t number, const ChestDataId& kind);
    // Sets and quality chances are taken by value, so the caller's lists stay as they are.
    ChestId CreateChest(int32_t number, const ChestDataId& kind, std::vector<RuneSetStat> sets, std::vector<int32_t> runeQualityChances);
    void GenerateChestContent(Chest& chest);
    int32_t AddPoolItemToChest(Chest& chest, const ChestPoolData& pool, const std::vector<RuneSetStat>& sets,
                               const std::vector<int32_t>& runeQualityChances, const QorNoise& noise);         // the category drawn
    ChestId BoostChest(Chest& chest);                                       // the extra chest of a video advert
    Routine UnlockChestRoutine(ChestId chest);
    void OpenTimerChest(const ChestId& chest, ScreenType backScreen, int32_t tab, std::function<void()> callback);
    void OpenFreeChest(std::function<void()> callback);
    void OpenGrandChest(std::function<void()> callback);
    bool TryOpenStarChest();
    void OpenShopChest(const ChestId& chest, ScreenType backScreen, int32_t tab);
    std::shared_ptr<OpenRewardChestEvent> OpenRewardChest(const ChestDataId& kind, ScreenType backScreen, int32_t tab);       // the caller posts it
    Routine OpenTimerChestResponse(const Engine::OpenTimerChestResponse& action);
    Routine OpenFreeChestResponse(const Engine::OpenFreeChestResponse& action);
    Routine OpenGrandChestResponse(const Engine::OpenGrandChestResponse& action);

    // --- what screens ask of chests (inventory_engine_queries.cpp) ---
    int32_t GetChestOpenCost(const ChestId& chest) const;                   // gems to open it now
    int32_t GetMaxFreeChestCount() const;
    int32_t GetMaxTimerChestCount() const;
    int32_t GetTimerChestIndex(const ChestId& chest) const;
    int64_t GetTimeUntilChestUnlock(const ChestId& chest) const;            // seconds, negative once passed
    std::string GetChestIconId(const ChestId& chest) const;
private:
    // Each chest has its own allocation, so references from GetChest don't depend on where the map
    // keeps its entries.
    OrderedMap<ChestId, std::unique_ptr<Chest>> chests;
    // Separate from the metagame's random state after the constructor has seeded it, so numbers
    // drawn here don't move that one on.
    RandomState random;
};

}
