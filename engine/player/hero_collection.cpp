/*
 * Keeps the ids of the heroes a player owns, together with the limit on their number, and carries
 * them between the saved record and the hero engine's table. The list changes through Replace,
 * which stamps the time and posts an event; a changed limit posts the same event without a new
 * time. The constructor loads the record into the table, so the hero engine must be there before
 * it runs. Serialize writes the current heroes back, along with the entries that loading could not
 * use.
 */
#include "engine/player/hero_collection.h"

#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/hero_data.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/messages/game_events.h"
#include "engine/player/hero.h"
#include "engine/player/player.h"
#include "engine/player/rune.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/runes/rune_engine.h"
#include "protocol/game.h"

#include <algorithm>

namespace Qor::Engine {

HeroCollection::HeroCollection(QorGame& game, Player& player, Pb::Game::HeroCollectionState& state)
    : game(game), player(player), state(state) {
    RefreshCollectionLimit();
    // Called directly because SetCollectedHeroes would see no difference between two empty lists.
    // So the time is set and an event goes out even when the record holds no heroes.
    Replace({});
    LoadCollectedHeroes();
}

// --- the list ---

void HeroCollection::SetCollectedHeroes(std::vector<HeroId> heroes) {
    // Order counts as well: the same ids in another order are a change, while an equal list brings
    // neither event nor new time.
    if (heroes != collectedHeroes) Replace(std::move(heroes));
}

void HeroCollection::Replace(std::vector<HeroId> heroes) {
    collectedHeroes = std::move(heroes);
    // List and time are both set before the event is posted, so that a listener finds them up to
    // date.
    timeStamp = game.Clock.Time();
    AnnounceChange();
}

void HeroCollection::AnnounceChange() const {
    auto event = std::make_shared<HeroCollectionUpdatedEvent>();
    event->NewCollection = collectedHeroes;
    game.Events().Post(std::move(event));
}

bool HeroCollection::IsOfKind(const HeroId& hero, const HeroDataId& kind) const {
    // Asks for the kind the hero has now, so an evolved hero counts under its new form. Each id in
    // the list must be in the engine's table.
    return game.Metagame().HeroEngine->GetHero(hero).HeroDataId == kind;
}

std::vector<HeroId> HeroCollection::GetCollectedHeroes(const HeroDataId& kind) const {
    std::vector<HeroId> heroes;
    std::ranges::copy_if(collectedHeroes, std::back_inserter(heroes), [&](auto& hero) { return IsOfKind(hero, kind); });
    return heroes;
}

int32_t HeroCollection::GetCollectedHeroCount(const HeroDataId& kind) const {
    return int32_t(std::ranges::count_if(collectedHeroes, [&](auto& hero) { return IsOfKind(hero, kind); }));
}
bool HeroCollection::HasHero(const HeroId& hero) const { return std::ranges::find(collectedHeroes, hero) != collectedHeroes.end(); }

// --- its limit ---

int32_t HeroCollection::GetCollectionLimitIncrease() const { return game.Configs().globals->CollectionLimitIncrease; }

void HeroCollection::RefreshCollectionLimit() {
    // Worked out from the saved number of purchases, so changed config values apply to old
    // purchases too. A base of 100 with 3 purchases of 5 gives 115.
    int32_t limit = game.Configs().globals->CollectedHeroLimit + state.LimitIncreases * GetCollectionLimitIncrease();
    if (limit == collectionLimit) return;
    collectionLimit = limit;
    AnnounceChange();
}

void HeroCollection::IncreaseCollectionLimit(int32_t purchases) {
    state.LimitIncreases += purchases;
    RefreshCollectionLimit();
}

void HeroCollection::ResetCollectionLimit() {
    // Heroes above the lowered limit stay in the list.
    state.LimitIncreases = 0;
    RefreshCollectionLimit();
}

// --- heroes come and go ---

bool HeroCollection::CollectHero(const HeroId& hero, HeroSource) {
    // The hero must already be in the engine's table, as its kind is read from there. Neither the
    // limit nor an earlier entry of the same id is looked at.
    player.MarkCodexHeroOwned(game.Metagame().HeroEngine->GetHero(hero).HeroDataId);
    auto heroes = collectedHeroes;
    heroes.push_back(hero);
    Replace(std::move(heroes));
    return true;
}

void HeroCollection::RemoveHero(const HeroId& id, const Econ& econ) {
    // The reference is still used for the metrics after the id has left the list, which works
    // because the hero itself stays in the table.
    auto& hero = game.Metagame().HeroEngine->GetHero(id);
    // Runes come off first, through the rune engine, so that none stays on a hero who is gone.
    for (auto& rune : hero.Runes())
        if (rune) game.Metagame().RuneEngine->UnequipRune(rune->Id());

    auto heroes = collectedHeroes;
    std::erase(heroes, id);
    SetCollectedHeroes(std::move(heroes));

    auto& metrics = game.Callbacks.Metrics();
    int32_t stars = hero.HeroData().Stars;
    metrics.TrackProgressionCard(econ.Source, econ.Action, hero.HeroDataId, {.Major = -hero.Level}, id, 0, stars);
    // Both counts are taken after the removal: selling one of three reports 2.
    metrics.TrackEconSink(Currency::Cards(hero.HeroDataId, id, hero.Level, stars), 1, GetCollectedHeroCount(hero.HeroDataId), econ);
    metrics.TrackEconSink(Currency::CardsGeneric(id, hero.Level, stars), 1, CollectedHeroCount(), econ);
}

// The chosen hero is joined by those of the other elements.
void HeroCollection::LoadDefaultHeroes() {
    // The chosen hero must already be first in the list; at throws when the list is empty.
    auto& table = *game.Metagame().HeroEngine;
    auto chosen = table.GetHero(collectedHeroes.at(0)).Elements();
    for (auto& kind : game.Configs().globals->InitialCollectedHeroes) {
        if (game.Configs().heroes.At(kind).Elements == chosen) continue;
        auto hero = table.CreateHero(kind, 1);
        // Cleared before collecting, so the event already finds the hero without the mark.
        table.GetHero(hero).IsNew = false;
        CollectHero(hero, HeroSource::Initial);
    }
}

// --- from the player's record and back ---

void HeroCollection::LoadCollectedHeroes() {
    auto& table = *game.Metagame().HeroEngine;
    std::vector<HeroId> heroes;
    for (auto& entry : state.Heroes) {
        if (!entry->Value) continue;
        // Heroes enter the table during this loop, so a key that occurs twice in the record is
        // caught here as well.
        if (table.HasHero(HeroId(entry->Key.Get()))) {
            EngineLog.Error("Deserializing collected heroes, but player hero collection already contained {0}", entry->Key);
            continue;
        }
        // Checked before loading, since building a hero looks its kind up. The entry is set aside
        // and Serialize writes it back untouched.
        if (!game.Configs().heroes.Contains(HeroDataId(entry->Value->BaseHeroId.Get()))) {
            EngineLog.Error("Hero {0} is of the unknown kind '{1}'", entry->Key, entry->Value->BaseHeroId);
            unknownHeroes.push_back(entry);
            continue;
        }
        heroes.push_back(table.Add(Hero::LoadPlayerHero(game.Configs(), *entry->Value)).Id);
    }
    // Set in one go, so loading many heroes posts one event.
    SetCollectedHeroes(std::move(heroes));
}

// Every request carries the state twice, so the entries are used again.
void HeroCollection::Serialize() {
    size_t unknown = unknownHeroes.size();
    // This leaves only the unknown entries, and the resize then adds null ones to be built anew.
    // Without unknown heroes the old entries stay and are overwritten.
    if (unknown > 0) state.Heroes = unknownHeroes;                          // first, since whoever has just come is the last
    // Also cuts off surplus entries after a sale. With 2 unknown and 3 owned heroes, entries 0 and
    // 1 are the unknown ones and 2 to 4 the owned.
    state.Heroes.resize(unknown + collectedHeroes.size());
    for (size_t i = 0; i < collectedHeroes.size(); i++) {
        auto& hero = game.Metagame().HeroEngine->GetHero(collectedHeroes[i]);
        auto& entry = state.Heroes[unknown + i];
        if (!entry) entry = std::make_shared<Pb::Game::HeroesMapEntry>();
        if (!entry->Value) entry->Value = std::make_shared<Pb::Game::CollectedHeroState>();
        // The entry may have held another hero before, so each field that Hero::LoadPlayerHero
        // reads is written here. A new saved field belongs in both places.
        auto& saved = *entry->Value;
        entry->Key = saved.HeroId = hero.Id.StringValue();
        saved.BaseHeroId = hero.HeroDataId.StringValue();
        saved.Level = hero.Level;
        saved.Experience = hero.Experience;
        saved.AlignmentId = hero.AlignmentDataId.StringValue();
        saved.IsNew = hero.IsNew;
        saved.IsFavorite = hero.IsFavorite;
        saved.AbilityLevel = hero.AbilityLevel();
        saved.ComboAbilityLevel = hero.ComboAbilityLevel();
        saved.AwakenState = hero.AwakenState;
    }
}

}
