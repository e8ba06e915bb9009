/*
 * Keeps the player's runes as live objects and converts them from and to the compressed entries of
 * the saved state. InitializeRunes decodes the entries and joins each rune to its wearer, so the
 * heroes have to be loaded before it runs. SerializeRunes writes the runes back and appends the
 * entries that couldn't be read, so those survive a save. Wearers and crafting progress aren't
 * part of a rune's own entry: they lie in lists of the state, keyed by rune id.
 */
#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/rune_data.h"
#include "engine/foundation/unit_flags.h"
#include "engine/game/metagame.h"
#include "engine/player/hero.h"
#include "engine/player/player.h"
#include "engine/player/records.h"
#include "engine/player/rune.h"
#include "engine/player/rune_codec.h"
#include "engine/rules/heroes/hero_engine.h"

// The player's runes, who wears them, and those being crafted.
namespace Qor::Engine {

// The counter is part of the saved state, so numbering goes on after a reload. At 7 this gives
// rid7 and leaves 8 for the next rune.
RuneId Player::CreateNewRuneId() { return RuneId(Format("rid{0}", state.RuneRunningId++)); }

void Player::GiveRune(const std::shared_ptr<Rune>& rune, const Econ& econ) {
    state.RunesUnlocked = true;
    // Added before the tracking calls, so the totals they report include the new rune.
    runes.push_back(rune);
    Metrics().TrackProgressionRune(econ.Source, econ.Action, *rune, 0, rune->Level);
    Metrics().TrackEconSource(Currency::OneRune(*rune), 1, RuneCurrencyCount(*rune), econ);
    Metrics().TrackEconSource(Currency::Runes(), 1, int32_t(runes.size()), econ);
}

void Player::RemoveRune(const Rune& rune, const Econ& econ) {
    // Compares addresses, not ids: the argument has to be the player's own object, and a copy with
    // the same id removes nothing.
    auto found = std::ranges::find(runes, &rune, [](auto& own) { return own.get(); });
    if (found == runes.end()) return;
    auto removed = *found; // lives until it is reported
    runes.erase(found);
    // Counted after the erase, so the reported totals are what the player has left.
    Metrics().TrackEconSink(Currency::OneRune(*removed), 1, RuneCurrencyCount(*removed), econ);
    Metrics().TrackEconSink(Currency::Runes(), 1, int32_t(runes.size()), econ);
}

std::shared_ptr<Rune> Player::GetCollectedRune(const RuneId& rune) const {
    auto found = std::ranges::find(runes, rune, [](auto& own) { return own->Id(); });
    return found == runes.end() ? nullptr : *found;
}

int32_t Player::RuneCurrencyCount(const Rune& rune) const {
    // Runes that agree in these four values are counted as one currency; level and quality make no
    // difference.
    return int32_t(std::ranges::count_if(runes, [&](auto& own) {
        return own->RuneSetStat == rune.RuneSetStat && own->MainBonusStat == rune.MainBonusStat && own->Rarity == rune.Rarity &&
               own->Slot == rune.Slot;
    }));
}

// --- who wears a rune ---

void Player::EquipRune(const RuneId& rune, const HeroId& hero) {
    // Removes the former record first, so a rune has at most one wearer. Only the saved record
    // changes here; the Hero object isn't told.
    UnequipRune(rune);
    AddRecord(state.EquippedRunes, &Pb::Game::RuneEquipState::RuneId, rune).HeroId = hero.StringValue();
}
void Player::UnequipRune(const RuneId& rune) { EraseRecords(state.EquippedRunes, &Pb::Game::RuneEquipState::RuneId, rune); }

// --- runes in crafting ---

Pb::Game::RuneCraftingState& Player::AddRuneCraftingState(const RuneId& rune) {
    // Adds without looking for an existing record, so it belongs at the start of crafting.
    // UpdateRuneCraftingState reuses a record if there is one.
    return AddRecord(state.RunesInCrafting, &Pb::Game::RuneCraftingState::RuneId, rune);
}
void Player::UpdateRuneCraftingState(const RuneId& rune, int32_t timesTuned, int32_t tuneCharge) {
    auto& crafting = FindOrAddRecord(state.RunesInCrafting, &Pb::Game::RuneCraftingState::RuneId, rune);
    crafting.TimesTuned = timesTuned;
    crafting.TuneCharge = tuneCharge;
}
void Player::RemoveRuneCraftingState(const RuneId& rune) {
    EraseRecords(state.RunesInCrafting, &Pb::Game::RuneCraftingState::RuneId, rune);
}
Pb::Game::RuneCraftingState* Player::GetRuneCraftingState(const RuneId& rune) {
    // Null if the rune isn't in crafting. The pointer must not be used after
    // RemoveRuneCraftingState has erased the record.
    return FindRecord(state.RunesInCrafting, &Pb::Game::RuneCraftingState::RuneId, rune).get();
}

// --- from the record and back ---

void Player::InitializeRunes() {
    // Both lists are emptied first, so that a second call doesn't double the runes.
    runes.clear();
    unreadableRunes.clear();
    for (auto& entry : state.RunesCompressed)
        try {
            auto rune = RuneDecode(entry->Value ? *entry->Value : Pb::Game::RuneCompressedState());
            Hero* hero = nullptr;
            if (auto equipped = FindRecord(state.EquippedRunes, &Pb::Game::RuneEquipState::RuneId, rune.Id.Get())) {
                HeroId wearer(equipped->HeroId.Get());
                hero = Metagame().HeroEngine->TryGetHero(wearer);
                if (!hero)
                    EngineLog.Warning("Couldn't find hero corresponding to rune's EquippedHeroId '{0}'! Rune defaults to being unequipped",
                                      wearer);
            }
            // Brings a slot beyond the last one back to the last: with 6 slots, a saved 8 becomes
            // 5.
            rune.Slot = std::min(rune.Slot, Hero::RuneSlots - 1);
            // Such a rune goes into neither list, so the next SerializeRunes no longer writes it.
            if (int(rune.Quality) == 0 || int(rune.Rarity) == 0) continue;
            conf.runeQualityGlobals.At(RuneQuality(rune.Quality));          // fails here, not when the player looks at the rune
            bool isNew = ContainsId(state.NewRunes, RuneId(rune.Id.Get()));
            auto& own = runes.emplace_back(std::make_shared<Rune>(Metagame(), rune, hero, isNew));
            // The rune learned of its hero in the constructor; the hero has to be told separately,
            // or only one side would know.
            if (hero) hero->EquipRune(own, own->Slot);
        } catch (const std::out_of_range& error) {                          // a damaged rune, or one of a later game, keeps nobody out
            EngineLog.Error("Couldn't read rune {0}: {1}", entry->Key, error.what());
            // Kept as a copy, because SerializeRunes overwrites the entries of the state in place.
            unreadableRunes.push_back(*entry);
        }
}

// The target still holds the rune saved before it, so every field has to be written each time. One
// left out would carry over the previous rune's value.
static void Save(const Rune& rune, Pb::Game::RuneState& saved) {
    saved.Id = rune.Id().StringValue();
    saved.MainBonusStat = Pb::Game::RuneEnum::RuneStat(rune.MainBonusStat);
    saved.Level = rune.Level;
    saved.Rarity = ConvertToServer<Pb::Game::RuneEnum::RuneRarity>(rune.Rarity);
    saved.Quality = Pb::Game::RuneEnum::RuneQuality(rune.Quality);
    saved.Slot = rune.Slot;
    saved.SetId = Pb::Game::RuneSetEnum::RuneSetStat(rune.RuneSetStat);
    // Going from 4 bonuses to 2 drops the last two, and growing again adds null pointers, which is
    // why each one is checked in the loop.
    saved.SecondaryBonuses.resize(rune.SecondaryBonuses.size());
    for (size_t i = 0; i < rune.SecondaryBonuses.size(); i++) {
        auto& bonus = saved.SecondaryBonuses[i];
        if (!bonus) bonus = std::make_shared<Pb::Game::RuneState::SecondaryBonus>();
        bonus->BonusStat = Pb::Game::RuneEnum::RuneStat(rune.SecondaryBonuses[i].Stat);
        bonus->Value = rune.SecondaryBonuses[i].BaseValue;
        bonus->HiddenRank = rune.SecondaryBonuses[i].HiddenRank;
    }
    saved.RunningId = rune.RunningId();
    saved.Modifications = rune.Modifications;
}

// Every request carries the state twice, so the entries, and the record that is encoded, are used again.
void Player::SerializeRunes() {
    Pb::Game::RuneState saved;
    // Also cuts off the unreadable entries appended by the last call, which are added again below.
    // With 10 runes and 1 unreadable, the list goes from 11 to 10 and back to 11 instead of
    // growing with each save.
    state.RunesCompressed.resize(runes.size());
    for (size_t i = 0; i < runes.size(); i++) {
        auto& entry = state.RunesCompressed[i];
        if (!entry) entry = std::make_shared<Pb::Game::RuneMapEntry>();
        Save(*runes[i], saved);
        entry->Key = saved.Id;
        entry->Value = RuneEncode(saved);
    }
    for (auto& rune : unreadableRunes) state.RunesCompressed.push_back(std::make_shared<Pb::Game::RuneMapEntry>(rune));
}

}
