/*
 * Builds chests as empty, new or restored, moves their lock from locked to unlocking, and reports
 * what was put into them. A new chest takes its first lock state from its config data, which it
 * holds by reference, so that data must outlive the chest. Callers fill the public content fields;
 * the count and the log text just read them.
 */
#include "engine/player/chest.h"

#include "engine/config/chest_data.h"
#include "engine/game/metagame.h"
#include "engine/player/hero.h"
#include "engine/player/rune.h"
#include "engine/rules/heroes/hero_engine.h"

namespace Qor::Engine {

Chest::Chest(int32_t number, const Engine::ChestData& data) : ChestData(data), IdNumber(number) {}

Chest::Chest(int32_t number, const Engine::ChestData& data, std::vector<int32_t> runeQualityChances, std::vector<RuneSetStat> runeSetStats,
             const IClock& clock)
    : ChestData(data), IdNumber(number), RuneSetStats(std::move(runeSetStats)), RuneQualityChances(std::move(runeQualityChances)) {
    if (data.UnlockType == ChestUnlockType::Extra) return;                  // stays locked
    // The timer is created here but the status stays Locked until BeginUnlock. A timer chest with
    // an UnlockTime of 0 goes to the else branch and is open at once, like the remaining types.
    if (data.UnlockType == ChestUnlockType::Timer && data.UnlockTime > 0) Timer.emplace(clock, clock.SecondsSinceEpoch(), data.UnlockTime);
    else Unlock();
}

Chest::Chest(int32_t number, const Engine::ChestData& data, SecondsTimer timer, Engine::ChestStatus status)
    : ChestData(data), IdNumber(number), Timer(timer), status(status) {}

void Chest::BeginUnlock() {
    // Unlocking is set even without a timer. Nothing here watches the timer run out: Unlocked
    // comes from a call to Unlock.
    status = Engine::ChestStatus::Unlocking;
    if (Timer) Timer->Reset(true);
}

int32_t Chest::ContentCount() const {
    int32_t count = 0;
    // A currency is one card whatever its amount, while lists count their entries. Gold 500, two
    // items and RareSummons 3 give 1 + 2 + 3 = 6.
    for (int32_t amount : {Gold, Honor, Gems, PvPPoints, LootTickets}) count += amount > 0;
    for (size_t entries :
         {Items.size(), Runes.size(), RuneShards.size(), Scrolls.size(), Essences.size(), HeroPieces.size(), Heroes.size()})
        count += int32_t(entries);
    return count + std::max(HonorSummons, 0) + std::max(RareSummons, 0);    // each summon is a card of its own
}

std::string Chest::ToString(const Metagame& metagame) const {
    std::string text = Format("<color=cyan>Chest</color> - {0}", ChestData.Id);
    // The newline goes in front, so the text never ends with one.
    auto line = [&]<class... Values>(std::string_view format, const Values&... values) { text += '\n' + Format(format, values...); };
    auto amount = [&](std::string_view format, int32_t value) {
        if (value > 0) line(format, value);
    };
    amount("Gold: {0}", Gold);
    amount("Honor: {0}", Honor);
    amount("PvP Points: {0}", PvPPoints);
    amount("Gems: {0}", Gems);
    if (!Items.empty()) line("<color=yellow>Items:</color>");
    for (auto& item : Items) line("{0}", item);
    if (!Runes.empty()) line("<color=blue>Runes:</color>");
    for (auto& rune : Runes) line("{0}, Rarity: {1}", rune->Name(), rune->Rarity);
    if (!RuneShards.empty()) line("<color=blue>RunesShards:</color>");
    for (auto& [type, count] : RuneShards)
        if (type != RuneShardType::None) amount(type == RuneShardType::Rune ? "RuneShard x{0}" : "SoulShard x{0}", count);
    if (!Essences.empty()) line("<color=green>Essences:</color>");
    for (auto& [essence, count] : Essences) line("{0}, Count: {1}", essence, count);
    if (!Scrolls.empty()) line("<color=green>Scrolls:</color>");
    for (auto& [type, element] : Scrolls) line("{0}, Element: {1}", type, element);
    amount("HonorSummons: {0}", HonorSummons);
    amount("RareSummons: {0}", RareSummons);
    if (!Heroes.empty()) line("<color=blue>Heroes:</color>");
    for (auto& id : Heroes) {
        // HeroEngine is held by pointer, which doesn't pass on the constness of metagame; as_const
        // makes sure that only a const GetHero is chosen.
        auto& hero = std::as_const(*metagame.HeroEngine).GetHero(id);
        line("{0}, Name: {1}", hero.HeroDataId, hero.Name());
    }
    amount("LootTickets: {0}", LootTickets);
    return text;
}

}
