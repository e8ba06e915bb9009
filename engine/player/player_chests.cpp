/*
 * Holds the player's timer chests as a fixed row of ids, timerChests, in which an empty id is a
 * free slot; the chests themselves belong to the inventory engine. Opening a chest takes its
 * price, has the engine generate the content and then gives that to the player. InitializeChests
 * builds the row from the saved state and SerializeChests writes it back; in between, the methods
 * here change the row, not state.TimerChests. Chests of unknown kinds wait in unknownChests and
 * are saved again as they came.
 */
#include "core/log.h"
#include "engine/battle/dungeon_rewards.h"
#include "engine/config/chest_data.h"
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/hero_data.h"
#include "engine/config/product_data.h"
#include "engine/config/reward_data.h"
#include "engine/foundation/str.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/player/chest.h"
#include "engine/player/hero.h"
#include "engine/player/player.h"
#include "engine/player/records.h"
#include "engine/rules/chests/inventory_engine.h"
#include "engine/rules/heroes/hero_engine.h"

// Chests and what they and won dungeons give.
namespace Qor::Engine {

// --- slots ---

static bool IsFree(const ChestId& slot) { return slot.IsEmpty(); }

bool Player::HasFreeTimerChestSlot() const { return std::ranges::any_of(timerChests, IsFree); }
int32_t Player::TimerChestCount() const { return int32_t(timerChests.size() - std::ranges::count_if(timerChests, IsFree)); }

int32_t Player::IncrementAndGetRunningChestId() { return ++state.RunningChestId; }

void Player::GiveTimerChest(const ChestId& chest, ChestSource source, const Econ& econ) {
    auto free = std::ranges::find_if(timerChests, IsFree);
    if (free != timerChests.end()) {
        *free = chest;
        ProgressAchievements(Format("GainChest{0}", source), 1, econ.Source, econ.Action);
        ProgressAchievements("GainChest", 1, econ.Source, econ.Action);
    }
    Metrics().TrackEconSource(Currency::TimerChests(), 1, TimerChestCount(), econ);
}

std::vector<ChestId> Player::UnlockingChests() const {
    std::vector<ChestId> unlocking;
    for (auto& chest : timerChests)
        if (!IsFree(chest) && Metagame().InventoryEngine->GetChest(chest).ChestStatus() == ChestStatus::Unlocking)
            unlocking.push_back(chest);
    return unlocking;
}

// True only when every unlock place is in use: with two allowed and one running it is false, and
// another can start.
bool Player::IsChestUnlocking() const { return int32_t(UnlockingChests().size()) >= MaxChestUnlocks(); }

int32_t Player::MaxChestUnlocks() const {
    // One place for everybody and one more for each running subscription whose product has the
    // chest timer, so two of them allow three.
    return 1 + int32_t(std::ranges::count_if(state.SubscriptionStatus, [&](auto& status) { return IsChestSubscriptionActive(*status); }));
}

bool Player::IsChestSubscriptionActive(const Pb::Game::SubscriptionStatus& status) const {
    auto product = conf.TryGetProduct(ProductId(status.ItemId.Get()));
    return product && product->RewardChestTimer && IsSubscriptionRunning(status);
}

int64_t Player::SecondsToChestUnlock(const ChestId& chest) const {
    // A time already past gives 0, not a negative number.
    return std::max<int64_t>(Metagame().InventoryEngine->GetTimeUntilChestUnlock(chest), 0);
}

// --- keys ---

int32_t Player::GrandChestKeyCount() const { return state.GrandChestKeyCount; }
void Player::GiveGrandChestKey(int32_t amount, const Econ& econ) {
    Give(state.GrandChestKeyCount, amount, Currency::GrandChestKeys(), econ);
}

// --- opening ---

void Player::OpenChest(Chest& chest, bool wasExpedited) {
    if (EngineLog.Enabled) EngineLog.Debug("Opened {0} expedited {1}", chest.ToString(Metagame()), wasExpedited);
    game.Callbacks.TrackChestOpened();

    auto& kind = chest.ChestData;
    Econ econ{TrackingSource::hub, wasExpedited ? "chest_open_now" : "chest_open", kind.Id.StringValue(), TargetCategory::chest};
    // The econ must be ready first, as PayForChest reports with it. Paying clears the chest's id
    // from its slot, but the chest itself is still needed for the steps below.
    PayForChest(chest, econ);
    ProgressAchievements("OpenChest", 1, econ.Source, econ.Action);
    Metrics().TrackActivity("open_gacha", Format("chest_{0}", Str::ToLowerInvariant(NameOf(kind.UnlockType))));

    // Fills the chest's content, which ClaimChestRewards then reads, so the two can't be swapped.
    Metagame().InventoryEngine->GenerateChestContent(chest);
    ClaimChestRewards(chest, econ.Action, econ.Target);
}

// With what it was waiting for: map stars, keys or its slot.
void Player::PayForChest(const Chest& chest, const Econ& econ) {
    switch (chest.ChestData.UnlockType) {
    case ChestUnlockType::Star:
        state.StarChestsClaimedCount++;
        break;
    case ChestUnlockType::Key: {
        int32_t keys = conf.globals->GrandChestKeyRequirement;
        state.GrandChestKeyCount -= keys;
        // The balance in the report is the one after payment: 12 keys with 10 required would
        // report 10 spent and 2 left.
        Metrics().TrackEconSink(Currency::GrandChestKeys(), keys, state.GrandChestKeyCount, econ);
        break;
    }
    case ChestUnlockType::Timer: {
        auto slot = std::ranges::find(timerChests, chest.Id());
        if (slot == timerChests.end()) break;
        *slot = ChestId();
        // Counted after the slot is emptied, so the chest being opened is no longer included.
        Metrics().TrackEconSink(Currency::TimerChests(), 1, TimerChestCount(), econ);
        break;
    }
    // These cost nothing here. Without a default label, a compiler can warn when a new unlock type
    // is missing from the switch.
    case ChestUnlockType::Free:
    case ChestUnlockType::Shop:
    case ChestUnlockType::Extra:
        break;
    }
}

void Player::ClaimChestRewards(Chest& chest, const std::string& action, const std::string& target) {
    Econ econ{TrackingSource::hub, action, target, TargetCategory::chest};
    GiveGold(chest.Gold, econ);
    GiveHonor(chest.Honor, econ);
    GivePvpPoints(chest.PvPPoints, econ);
    GiveFreeGems(chest.Gems, econ);
    // Items have no count, so an item listed twice is given twice, while shards and essences bring
    // their own numbers.
    for (auto& item : chest.Items) GiveItem(item, 1, econ);
    for (auto& rune : chest.Runes) GiveRune(rune, econ);
    for (auto& [type, count] : chest.RuneShards) GiveRuneShards(type, count, econ);
    for (auto& [essence, count] : chest.Essences) GiveRuneEssence(essence, count, econ);
    for (auto& [type, element] : chest.Scrolls) GiveScroll(type, element, 1, econ);
    GiveFreeSummon(chest.HonorSummons, econ);
    GiveFreeRareSummon(chest.RareSummons, econ);
    for (auto& piece : chest.HeroPieces) GiveHeroPiece(*piece, econ);
    for (auto& hero : chest.Heroes) Metagame().HeroEngine->ClaimRewardedHero(hero, HeroSource::Chest, econ);
    GiveLootTickets(chest.LootTickets, econ);
}

// --- won dungeons ---

// The rewards then name the heroes by their ids in the player's collection. A hero that could not be claimed leaves an empty
// id and doesn't keep the rest from being given.
void Player::ClaimDungeonRewards(DungeonRewards& rewards, const Econ& econ) {
    GiveGold(rewards.TotalGold(), econ);
    GivePvpPoints(rewards.PvPPoints, econ);
    GiveMazePoints(rewards.MazePoints, econ);
    GiveEvolveCurrency(rewards.EvolveCurrency, econ);
    GivePremiumEvolveCurrency(rewards.PremiumEvolveCurrency, econ);

    // Counts the captured heroes before they are claimed, so one that fails to be claimed still
    // counts here.
    ProgressAchievements("Collector", int32_t(rewards.Heroes().size()), econ.Source, econ.Action);
    std::vector<HeroId> claimed;
    for (auto& captured : rewards.Heroes()) {
        claimed.push_back(Metagame().HeroEngine->ClaimRewardedHero(captured, HeroSource::Battle, econ));
        ProgressCapture(claimed.back(), econ);
    }
    // Replaced only after the loop, which still walks the old list. Each id stands at the place of
    // the hero it came from.
    rewards.SetHeroes(std::move(claimed));

    for (auto& item : rewards.Items()) GiveItem(item, 1, econ);
    for (auto& rune : rewards.Runes()) GiveRune(rune, econ);
    for (auto& piece : rewards.HeroPieces()) GiveHeroPiece(*piece, econ);
}

void Player::ProgressCapture(const HeroId& captured, const Econ& econ) {
    auto* hero = Metagame().HeroEngine->TryGetHero(captured);
    if (!hero) return;
    auto& kind = hero->HeroData();
    // A hero with two traits and 3 stars moves three families: one for each trait, and
    // Capture3Star.
    for (auto trait : GetFlags(kind.Traits)) ProgressAchievements(Format("CaptureTrait{0}", trait), 1, econ.Source, econ.Action);
    ProgressAchievements(Format("Capture{0}Star", kind.Stars), 1, econ.Source, econ.Action);
}

// --- from the record and back ---

// A chest whose slot is taken, or is none, gets the first free one.
void Player::InitializeChests() {
    // A negative size would turn into a huge one in assign, hence the floor of 0.
    timerChests.assign(std::max(Metagame().InventoryEngine->GetMaxTimerChestCount(), 0), ChestId());
    unknownChests.clear();
    for (auto& saved : state.TimerChests) {
        // The first chest with an id wins. This is checked before InitializeChest, so a duplicate
        // is not added to the inventory engine.
        if (std::ranges::find(timerChests, ChestId::CreateFromInt(saved->ChestId)) != timerChests.end()) {
            EngineLog.Warning("Duplicate timer chest id found, ignoring");
            continue;
        }
        if (saved->DataId.Get().empty()) continue;
        if (!conf.chests.Contains(ChestDataId(saved->DataId.Get()))) {
            EngineLog.Error("Chest {0} is of the unknown kind '{1}'", saved->ChestId, saved->DataId);
            // Kept without a slot, so that SerializeChests can write it back and the player
            // doesn't lose a chest this config can't describe.
            unknownChests.push_back(saved);
            continue;
        }
        if (!HasFreeTimerChestSlot()) continue;
        auto chest = InitializeChest(*saved);
        if (chest.IsEmpty()) continue;
        // With two chests saved for slot 1, the first gets it and the second goes to slot 0 if
        // that is free; an index of -1 also ends at the first free slot. One is sure to exist,
        // thanks to the HasFreeTimerChestSlot check above.
        bool ownSlot = saved->SlotIndex >= 0 && saved->SlotIndex < int32_t(timerChests.size()) && IsFree(timerChests[saved->SlotIndex]);
        (ownSlot ? timerChests[saved->SlotIndex] : *std::ranges::find_if(timerChests, IsFree)) = chest;
    }
}

ChestId Player::InitializeChest(const Pb::Game::ChestState& saved) {
    auto& kind = conf.chests.At(ChestDataId(saved.DataId.Get()));
    if (kind.UnlockType != ChestUnlockType::Timer) {
        EngineLog.Error("Player had a timer chest '{0}' which unlock type wasn't timer {1}", saved.ChestId, saved.DataId);
        return ChestId();
    }
    // The record keeps milliseconds and the timer seconds; the division drops the rest, so 1500
    // becomes 1 and is saved again as 1000.
    SecondsTimer timer(game.Clock, TimeOf(saved.TimerStart) / 1000, kind.UnlockTime);
    auto chest = std::make_unique<Chest>(saved.ChestId, kind, timer, ChestStatus(saved.State));
    chest->NameKey = saved.NameKey;
    chest->Icon = saved.IconId;
    chest->RuneQualityChances = saved.RuneQualityChances;
    for (auto stat : saved.RuneSetStats) chest->RuneSetStats.push_back(RuneSetStat(stat));
    // The engine takes ownership, so all fields must be set before this move; the caller gets just
    // the id.
    return Metagame().InventoryEngine->AddChest(std::move(chest));
}

std::shared_ptr<Pb::Game::ChestState> Player::CreateChestState(const Chest& chest) const {
    auto saved = std::make_shared<Pb::Game::ChestState>();
    saved->ChestId = chest.IdNumber;
    saved->DataId = chest.ChestData.Id.StringValue();
    saved->State = Pb::Game::ChestState::Status(chest.ChestStatus());
    saved->TimerStart = CreateTimestamp(chest.Timer ? chest.Timer->GetStartSeconds() * 1000 : 0);
    saved->NameKey = chest.NameKey;
    if (!chest.Icon.empty()) saved->IconId = chest.Icon;                    // else that of its kind
    auto slot = std::ranges::find(timerChests, chest.Id());
    // -1 stands for no slot, which InitializeChests answers with the first free one.
    saved->SlotIndex = slot == timerChests.end() ? -1 : int32_t(slot - timerChests.begin());
    saved->RuneQualityChances = chest.RuneQualityChances;
    for (auto stat : chest.RuneSetStats) saved->RuneSetStats.push_back(Pb::Game::RuneSetEnum::RuneSetStat(stat));
    return saved;
}

void Player::SerializeChests() {
    state.TimerChests.clear();
    // Free slots aren't written: chests in slots 0 and 2 give two records, and SlotIndex keeps the
    // gap.
    for (auto& chest : timerChests)
        if (!IsFree(chest)) state.TimerChests.push_back(CreateChestState(Metagame().InventoryEngine->GetChest(chest)));
    state.TimerChests.insert(state.TimerChests.end(), unknownChests.begin(), unknownChests.end());
}

}
