#pragma once

#include "core/ordered_map.h"
#include "core/routine.h"
#include "engine/foundation/enums.h"
#include "engine/foundation/noise.h"
#include "engine/game/rule_engine.h"

#include <functional>

namespace Qor::Engine {

// What a card of a chest may be. The order is that of the draws.
ENUM(ChestCategory, int32_t, Item, Rune, RuneShards, SoulShards, Scroll, HonorSummon, RareSummon, Hero, RuneEssence, HeroPiece, LootTickets)

// Battle items, scrolls, rune equipment and chests.
class InventoryEngine : public RuleEngine {
public:
    explicit InventoryEngine(Engine::Metagame& metagame);
    ~InventoryEngine();
    Routine ProcessAction(const InventoryAction& action);

    // --- items and scrolls ---
    bool EquipItem(const ItemDataId& item, int32_t amount, int32_t slot);   // below 1: as many as fit; slot -1: wherever there is room
    int32_t UnequipItem(const ItemDataId& item, int32_t amount);            // the slot it came from, -1 when it was in none
    void AutoEquipItems();                                                  // fills empty slots, once the player knows items
    void MarkInventoryViewed();
    int32_t GetUnviewedItemCount() const;
    std::vector<ItemDataId> AllItems() const;                               // those that have a name
    bool CanCraftItem(const ItemDataId& item) const;
    bool HasEnoughCraftingMaterials(const ItemDataId& item) const;
    bool TryCraftItem(const ItemDataId& item);
    bool CanCraftScroll(ScrollType type) const;
    bool HasEnoughScrollCraftingMaterials(ScrollType type, Elements element) const;
    bool TryCraftScroll(ScrollType type, Elements element);

    // --- runes on heroes (inventory_engine_runes.cpp) ---
    bool EquipRune(const RuneId& rune, const HeroId& hero);
    bool UnequipRune(const RuneId& rune, const HeroId& hero, bool requireGold, bool replace);
    Routine TryEquipRune(const TryEquipRuneAction& action);                 // asks before
    Routine TryUnequipRune(const TryUnequipRuneAction& action);

    // --- chests and what screens ask of them (inventory_engine_chests.cpp) ---
    Chest& GetChest(const ChestId& chest) const;                            // throws for an id it does not know
    ChestId AddChest(std::unique_ptr<Chest> chest);
    ChestId CreateChest(int32_t number, const ChestDataId& kind);           // empty for an unknown kind
    ChestId CreateChest(int32_t number, const ChestDataId& kind, std::vector<RuneSetStat> sets, std::vector<int32_t> runeQualityChances);
    int32_t GetChestOpenCostPerHour() const;                                // gems
    int32_t GetChestOpenCost(const ChestId& chest) const;                   // gems to open it now
    int32_t GetMaxFreeChestCount() const;
    int32_t GetMaxTimerChestCount() const;
    int32_t GetTimerChestIndex(const ChestId& chest) const;                 // its slot, -1 when it is in none
    int64_t GetTimeUntilChestUnlock(const ChestId& chest) const;            // seconds, negative once passed
    std::string GetChestIconId(const ChestId& chest) const;

    // --- their content (inventory_engine_content.cpp) ---
    void GenerateChestContent(Chest& chest);
    ChestCategory AddPoolItemToChest(Chest& chest, const ChestPoolData& pool, const std::vector<RuneSetStat>& sets,
                                     const std::vector<int32_t>& runeQualityChances, const QorNoise& noise);   // the category drawn
    std::shared_ptr<Chest> BoostChest(const Chest& chest);                  // what a video advert adds; the player has it already

    // --- opening them (inventory_engine_opening.cpp) ---
    Routine UnlockChestRoutine(ChestId chest);                              // its time has come
    void OpenTimerChest(const ChestId& chest, ScreenType backScreen, int32_t tab, std::function<void()> callback);
    bool AwaitsTimerChest() const { return bool(heldTimerChest.Opened); }
    void OpenFreeChest(std::function<void()> callback);
    void OpenGrandChest(std::function<void()> callback);
    bool TryOpenStarChest();
    void OpenShopChest(const ChestId& chest, ScreenType backScreen, int32_t tab);
    std::shared_ptr<OpenRewardChestEvent> OpenRewardChest(const ChestDataId& kind, ScreenType backScreen, int32_t tab);       // the caller posts it
private:
    std::vector<ItemDataId> FillItemSlots();

    enum class TimerChestStep { Opened, Unlocking, NotEnoughGems };
    TimerChestStep AdvanceTimerChest(Chest& chest, std::vector<ChestId>& unlocking, const std::function<void()>& retry);
    bool PayToOpen(const Chest& chest, const std::function<void()>& retry);
    void RememberNormalUnlock(const Chest& chest, const std::vector<ChestId>& unlocking);

    // A chest is shown when the server has answered. One of each kind can wait.
    template<class Event>
    struct Held {
        std::shared_ptr<Event> Opened;
        std::function<void()> Done;
    };
    Held<OpenTimerChestEvent> heldTimerChest;
    Held<OpenFreeChestEvent> heldFreeChest;
    Held<OpenGrandChestEvent> heldGrandChest;
    template<class Event, class Response>
    Routine Release(Held<Event>& held, const Response& response);
    Routine OpenTimerChestResponse(const Engine::OpenTimerChestResponse& action);

    OrderedMap<ChestId, std::unique_ptr<Chest>> chests;
};

}
