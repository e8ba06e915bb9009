/*
 * Lays rewards on the floor of a room and later sends them to their counters. Drop puts down
 * either closed chests or loose pieces, and an opened chest goes through Drop again with its
 * content. Collecting lets chests be opened, waits until none is left and then starts one Fly for
 * each piece. The objects in both lists can vanish in the meantime, so each reference is tested
 * before use.
 */
#include "client/battle/field_rewards.h"

#include "client/battle/battle_screen_view.h"
#include "client/battle/loot_counters.h"
#include "client/screens/meta_client.h"
#include "client/screens/runes/rune_pictures.h"
#include "client/shell/client_handler.h"
#include "client/shell/scene_tools.h"
#include "client/ui/tap.h"
#include "client/visuals/hero_layout.h"
#include "client/visuals/scene_scripts.h"
#include "core/log.h"
#include "engine/battle/battle_engine.h"
#include "engine/config/config.h"
#include "engine/config/hero_data.h"
#include "engine/config/monster_data.h"
#include "platform/audio/audio.h"
#include "platform/content/content.h"
#include "platform/ui/screen.h"

#include <cmath>

namespace Qor::Client {

using namespace Engine;
using Platform::Object;
using Platform::Running;
using Platform::Vec3;

FieldRewards::FieldRewards(BattleClient& battle) : BattlePart(battle) {}
FieldRewards::~FieldRewards() = default;

// --- what monsters leave --------------------------------------------------------------------------------------------------

static const char* TemplateOf(RewardType type) {
    switch (type) {
    case RewardType::Monster: return "Items/BattleHeroSoul";
    case RewardType::Rune: return "Items/BattleRune";
    case RewardType::Item: return "Items/BattleItem";
    case RewardType::EvolveCurrency: return "Items/BattleEvolveCurrency";
    case RewardType::PremiumEvolveCurrency: return "Items/BattlePremiumEvolveCurrency";
    default: return "Items/BattleCoins";
    }
}

// Pieces that fall at the same place lie beside each other.
Object& FieldRewards::Put(RewardType type, Vec3 place) {
    // Distance between neighbours before scaling. A spot counts as taken when a living piece lies
    // less than half a step from it sideways; height is not compared.
    static constexpr float beside = 46;
    auto& piece = world.The<Platform::Content>().Make(TemplateOf(type), screen.EffectPanel);
    float step = beside * world.The<Platform::Screen>().Scale();
    auto isTaken = [&](float x) {
        return std::ranges::any_of(loot, [&](auto& other) { return other.Object && std::abs(other.Object->Position().X - x) < step / 2; });
    };
    float x = place.X;
    // Tries right and left in turn, ever further out: numbers 1, 2, 3, 4 give +1, -1, +2, -2
    // steps, which at scale 1 is 46, -46, 92 and -92 from the wanted place.
    for (int number = 1; isTaken(x); number++) x = place.X + step * float(number % 2 ? (number + 1) / 2 : -number / 2);
    piece.SetPosition({x, place.Y, place.Z});
    loot.push_back({type, piece});
    return piece;
}

void FieldRewards::Drop(const DungeonRewards& rewards, Vec3 place) {
    for (auto& chest : rewards.Chests()) DropChest(chest, place);
    // Where there are chests, nothing is laid out loose beside them.
    if (!rewards.Chests().empty()) return;
    for (auto& rune : rewards.Runes()) {
        auto& picture = hub.MetaClient->RunePictures->InstantiateRune(*rune, false, false);       // of which set, the spoils will tell
        picture.SetParent(*Put(RewardType::Rune, place).Search("Rune"));
        ScaleToParent(picture);
    }
    // One piece stands for the whole amount, be it 1 or 1000; items and runes get a piece each.
    if (rewards.Gold > 0) Put(RewardType::Gold, place);
    for (size_t i = 0; i < rewards.Items().size(); i++) Put(RewardType::Item, place);
    if (rewards.EvolveCurrency > 0) Put(RewardType::EvolveCurrency, place);
    if (rewards.PremiumEvolveCurrency > 0) Put(RewardType::PremiumEvolveCurrency, place);
}

void FieldRewards::DropSoul(const BattleMonsterId& captured, Vec3 place) {
    // The soul shows the stars of the hero that the monster turns into when captured, not a value
    // of the monster itself.
    auto& hero = rules.Conf.heroes.At(rules.GetMonsterData(captured).CaptureId);
    ShowMember(*Put(RewardType::Monster, place).Search("Rarity"), Rarity(hero.Stars));
    world.The<Platform::Audio>().Play("DropSoul", {.Variation = battle.Shown.AutoPlay ? "Autoplay" : "Normal"});
}

// --- chests ---------------------------------------------------------------------------------------------------------------

void FieldRewards::DropChest(RewardChest content, Vec3 place) {
    auto& chest = world.The<Platform::Content>().Make(BattleChestView::Of[0], screen.EffectPanel);
    chest.SetPosition(place);
    // The tap keeps the id and not a place in the list, because the list shrinks as chests are
    // opened. Open looks the chest up again.
    OnTap(chest.GetOrAdd<Platform::Button>(), [this, id = content.Id] { Open(id); }, "");
    chests.push_back({std::move(content), chest});
}

void FieldRewards::Open(const std::string& id) {
    auto chest = std::ranges::find(chests, id, [](auto& one) { return one.Content.Id; });
    // Taps before Collecting has begun do nothing, and neither does a second tap, since an opened
    // chest has already left the list.
    if (!canOpen || chest == chests.end()) return;
    auto opened = std::move(*chest);
    // Collecting waits for this list to run empty, so a chest has to leave it here, whatever its
    // animation still does.
    chests.erase(chest);
    opening = battle.Start(Opening(std::move(opened)));
}

Routine FieldRewards::Opening(Chest chest) {
    if (!chest.Object) co_return;
    ClientLog.Debug("Opened chest {0}", chest.Content.ToString());
    BattleChestView view;
    view.Bind(*chest.Object);
    view.Clips->SetBool("Waits", false);
    auto place = chest.Object->Position();
    // Only gold, runes and items are carried over. Drop therefore finds no chest in it and lays
    // out loose pieces.
    DungeonRewards content;
    content.Gold = chest.Content.Gold;
    for (auto& rune : chest.Content.Runes) content.AddRune(rune);
    for (auto& item : chest.Content.Items) content.AddItem(item);
    Drop(content, place);
    co_yield view.Collect.Play();
    // Tested again, because the chest may have been destroyed while its clip was playing.
    if (chest.Object) chest.Object->Destroy();
}

// --- the harvest ----------------------------------------------------------------------------------------------------------

Running FieldRewards::Collect() { return battle.Start(Collecting()); }

Routine FieldRewards::Collecting() {
    static constexpr float toSeeIt = 0.8f, arriving = 0.5f;
    canOpen = true;
    // Settled once at the start: if the player turns on autoplay later, the chests open by
    // themselves, but the wait further down stays the one for opening by hand.
    bool isOpenedByHand = !chests.empty() && !battle.Shown.AutoPlay && !opensAll;
    if (isOpenedByHand)
        for (auto& chest : chests)
            if (chest.Object) chest.Object->GetOrAdd<Platform::Animator>().SetBool("Waits", true);
    while (!chests.empty()) {
        // Chests whose object is gone can no longer be tapped; left in the list, they would keep
        // this loop waiting forever.
        std::erase_if(chests, [](auto& chest) { return !chest.Object; });
        if (battle.Shown.AutoPlay || opensAll)                              // also when the player has just begun it
            for (auto& chest : std::vector(chests)) Open(chest.Content.Id);
        // Waits a frame only if chests remain, so nothing is lost when all have just been opened.
        if (!chests.empty()) co_yield Nothing;
    }
    // Must be read before the pieces are handed out below, which leaves the list empty.
    gotRewards = !loot.empty();
    if (gotRewards) {
        // Opened by hand, the pieces fly once the last chest has finished its clip; otherwise they
        // lie there for 0.8 seconds to be seen.
        if (isOpenedByHand) co_yield opening.Wait();
        else co_yield WaitSeconds(toSeeIt);
        // The list is emptied first and each flight owns its piece, so Clear no longer reaches
        // pieces on their way. The flights run side by side; the wait that follows is as long as a
        // plain flight and does not ask whether the coins have arrived.
        for (auto& piece : std::exchange(loot, {})) battle.Start(Fly(piece));
        co_yield WaitSeconds(arriving);
    }
    ClientLog.Debug("Ready...");
}

// Runes and items have no counter: they rise and are gone.
Routine FieldRewards::Fly(Loot piece) {
    static constexpr float flight = 0.5f;
    auto& [type, object] = piece;
    if (!object) co_return;
    // Awaited only for runes and items. For the rest the clip runs along with the flight.
    auto collect = object->GetOrAdd<Platform::Animator>().Play("Collect");
    if (type == RewardType::Rune || type == RewardType::Item) {
        co_yield std::move(collect);
    } else {
        world.The<Platform::Audio>().Play("CollectLoot", {.Delay = battle.Shown.AutoPlay ? 0.15f : 0.4f});
        auto& counters = *battle.LootCounters;
        if (auto coins = object->InChildren<coinAttract>(true)) {
            coins->Owner().SetActive(true);
            // The target is meant in the coins' own space, so the counter's place is converted.
            coins->target = coins->Owner().ToLocal(counters.PlaceOf(type));
            co_yield coins->Initiate(5).Wait();
        } else {
            auto from = object->Position();
            for (float time = 0; object && time < flight;) {
                // Capped at the full flight, so that the last step ends exactly on the counter
                // even after a long frame.
                time = std::min(time + world.Time.Delta, flight);
                // The fourth power starts slowly and ends fast: after 0.25 of 0.5 seconds only
                // 1/16 of the way is done. The counter's place is asked for in each frame, so a
                // moving counter is still met.
                object->SetPosition(from + (counters.PlaceOf(type) - from) * std::pow(time / flight, 4.0f));
                co_yield Nothing;
            }
        }
        counters.Welcome(type);
    }
    if (object) object->Destroy();
}

void FieldRewards::RemoveFieldReward(const Object& piece) {
    // Only forgets the piece, found by its address; the object itself is not destroyed.
    std::erase_if(loot, [&](auto& one) { return one.Object.Get() == &piece; });
}

void FieldRewards::Clear() {
    ClientLog.Debug("Clearing field rewards...");
    for (auto& piece : std::exchange(loot, {}))
        if (piece.Object) piece.Object->Destroy();
    for (auto& chest : std::exchange(chests, {}))
        if (chest.Object) chest.Object->Destroy();
}

void FieldRewards::StartRoom() {
    Clear();
    // OpenAll thus holds until the next room starts and has to be called again there.
    canOpen = opensAll = false;
}

}
