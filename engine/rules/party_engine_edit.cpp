/*
 * Edits a party on a copy and puts it back into the list on confirmation. BeginPartyEdit has to
 * come first: it fills temporaryEditParty and temporaryEditPartyIndex, which adding, removing and
 * confirming work on. CreateNewParty only sets a flag, and the party joins the list in
 * ConfirmParty. Each change and each new party is reported through a posted event. Calls for the
 * maze go straight to MazeEngine, which has its own edit.
 */
#include "core/log.h"
#include "engine/config/hero_data.h"
#include "engine/foundation/game_events.h"
#include "engine/game/metagame.h"
#include "engine/player/hero.h"
#include "engine/player/hero_collection.h"
#include "engine/player/player.h"
#include "engine/rules/hero_engine.h"
#include "engine/rules/maze_engine.h"
#include "engine/rules/party_engine.h"

#include <algorithm>
#include <array>

namespace Qor::Engine {

// The places in this list matter: previousIndices is filled in this order and read back by the
// same positions.
static constexpr std::array listedTypes = {PartyType::Normal, PartyType::PvP, PartyType::GuildBoss};

// --- beginning ---

void PartyEngine::BeginPartyEdit(PartyType type) {
    if (type == PartyType::Maze) return metagame.MazeEngine->BeginPartyEdit(metagame.MazeEngine->CurrentParty());
    // A new party gets the place after the last one. With 3 parties that is index 3, which exists
    // only once ConfirmParty has appended an empty party there.
    temporaryEditPartyIndex = creatingNewParty ? int32_t(parties.size()) : CurrentIndex(type);
    temporaryEditParty = GetCurrentParty(type).EditCopy();
}

// Copies share their slots, so a copy tells its place too. A party of another list has none.
void PartyEngine::BeginPartyEdit(const Party& party) {
    auto place = std::ranges::find_if(parties, [&](auto& own) { return &own.Heroes() == &party.Heroes(); });
    temporaryEditPartyIndex = place == parties.end() ? -1 : int32_t(place - parties.begin());
    temporaryEditParty = party.EditCopy();
}

// Nothing is added to the list yet. The current indices are remembered so that ConfirmParty can
// put them back if the new party is left empty.
void PartyEngine::CreateNewParty(PartyType type) {
    if (type == PartyType::Maze) return metagame.MazeEngine->CreateNewParty();
    auto created = std::make_shared<CreateNewPartyEvent>();
    created->Success = int32_t(parties.size()) < MaxPartyCount;
    // At MaxPartyCount neither the flag nor the remembered indices change, and the event carries
    // the reason.
    if (created->Success) {
        previousIndices.clear();
        for (PartyType kind : listedTypes) previousIndices.push_back(GetCurrentPartyIndex(kind));
        creatingNewParty = true;
    } else {
        created->ReasonId = "Party.MaxParties";
        created->Reason = Format("Already has max number of parties {0}!", MaxPartyCount);
    }
    created->Index = int32_t(parties.size()) - 1;
    Post(std::move(created));
}

// --- adding and removing: the changes show at once in the party under edit ---

PartyEngine::EditResult PartyEngine::TryAddToPartyInternal(const HeroId& hero, int32_t index) {
    // Success stays false until the hero has been set, so each early return reports a failure.
    EditResult result{.Index = index};
    auto fail = [&](std::string reason, std::string_view reasonId = "") {
        result.Reason = std::move(reason);
        result.ReasonId = reasonId;
        return result;
    };
    if (!temporaryEditParty) {
        EngineLog.Error("TEMPORARY EDIT PARTY IS NULL ON TRYADDTOPARTY, MUST START PARTY EDIT FIRST!");
        return result;
    }
    // Empty slots hold an empty id, so an empty hero is kept out of this test and gets its own
    // message below.
    if (temporaryEditParty->Contains(hero) && !hero.IsEmpty()) return fail(Format("Hero '{0}' is already added to the party!", hero));
    if (hero.IsEmpty()) return fail("Couldn't find the hero with Id " + hero.StringValue() + ", unable to add to party!");
    // Only heroes of the player's own collection may fill a slot; a borrowed one is held in
    // PartyFriendHero instead.
    if (!player.HeroCollection().HasHero(hero)) return fail(Format("Tried to add a friend hero {0} as a normal party member!", hero));
    // An index of -1 asks for a free slot. Any other index is used as given, and Set puts the hero
    // there.
    if (index == -1) {
        auto free = temporaryEditParty->TryGetFreeSlot();
        if (!free) {
            Refuse("PartyFull");
            return fail("Party doesn't have any free slots", "PartyFull");
        }
        index = *free;
    }
    // The cost is tested before Set, so a refused hero leaves the party under edit as it was.
    if (!temporaryEditParty->HeroCostFits(hero)) return fail("Hero " + hero.StringValue() + " cost exceeds max party cost!", "ExceedPartyCost");
    temporaryEditParty->Set(index, hero);
    RefreshLeaderSkills();
    result.Success = true;
    // Despite its name, fail only fills in the reason and returns the result. Success was set
    // before, so this reports a success with a message.
    return fail("Successfully added hero to party");
}

PartyEngine::EditResult PartyEngine::TryRemoveFromPartyInternal(const HeroId& hero) {
    EditResult result;
    if (!temporaryEditParty) {
        EngineLog.Error("TEMPORARY EDIT PARTY IS NULL ON TRYREMOVEFROMPARTY, MUST START PARTY EDIT FIRST!");
        return result;
    }
    // IndexOf gives the place that the event reports too; a negative one means that there is
    // nothing to remove.
    result.Index = temporaryEditParty->IndexOf(hero);
    if (result.Index < 0 || result.Index > MaxPartyHeroCount()) {
        result.Reason = Format("Got invalid party member index '{0}' for heroId '{1}', unable to remove from party", result.Index, hero);
        result.ReasonId = "Invalid party member index";
        return result;
    }
    temporaryEditParty->Remove(result.Index);
    RefreshLeaderSkills();
    result.Success = true;
    return result;
}

// Both event types have the same fields, so one template fills either. The index comes separately
// because ForcePartyLeader reports two places with one result.
template<class Event>
static std::shared_ptr<Event> Report(const HeroId& hero, int32_t index, const PartyEngine::EditResult& result) {
    auto event = std::make_shared<Event>();
    event->HeroId = hero;
    event->Index = index;
    event->Success = result.Success;
    event->Reason = result.Reason;
    event->ReasonId = result.ReasonId;
    return event;
}

bool PartyEngine::TryAddToParty(PartyType type, const HeroId& hero, int32_t index) {
    if (type == PartyType::Maze) return metagame.MazeEngine->TryAddToParty(hero, index);
    // The event is posted for failures as well, so listeners learn the reason while the caller
    // gets only the bool.
    auto result = TryAddToPartyInternal(hero, index);
    Post(Report<AddToPartyEvent>(hero, index, result));
    return result.Success;
}

bool PartyEngine::TryRemoveFromParty(PartyType type, const HeroId& hero) {
    if (type == PartyType::Maze) return metagame.MazeEngine->TryRemoveFromParty(hero);
    auto result = TryRemoveFromPartyInternal(hero);
    Post(Report<RemoveFromPartyEvent>(hero, result.Index, result));
    return result.Success;
}

void PartyEngine::ForcePartyLeader(PartyType type) {
    if (type == PartyType::Maze) return metagame.MazeEngine->ForcePartyLeader();
    // Without a party under edit, or when ForcePartyLeader returns nothing, no event is posted.
    auto forced = temporaryEditParty ? temporaryEditParty->ForcePartyLeader() : std::nullopt;
    if (!forced) return;
    EditResult result{.Success = true, .Reason = "Forced party leader"};
    // The move is told as a removal from the old slot followed by an addition at slot 0, in that
    // order, so listeners for adding and removing can follow it.
    Post(Report<RemoveFromPartyEvent>(forced->Leader, forced->PreviousIndex, result));
    Post(Report<AddToPartyEvent>(forced->Leader, 0, result));
}

// --- confirming ---

// The last party with heroes has to stay; others may be emptied, and then they go.
std::string_view PartyEngine::AcceptEditedParty() {
    int32_t others = 0;
    for (size_t i = 0; i < parties.size(); i++) others += temporaryEditPartyIndex != -1 && !parties[i].IsEmpty();
    // The returned text is the reason for a refusal, and an empty text means accepted.
    if (temporaryEditParty->IsEmpty()) {
        if (others == 0) return "Party.Empty";
        if (size_t(temporaryEditPartyIndex) < parties.size()) parties.erase(parties.begin() + temporaryEditPartyIndex);
        // With the copy gone, ConfirmParty sees that there is no party left to write back and
        // takes -1 as the edited index.
        temporaryEditParty.reset();
        return "";
    }
    if (temporaryEditParty->Leader().IsEmpty()) return "Party.NoLeader";
    return others > 0 && temporaryEditParty->Cost() > player.MaxPartySize() ? "Party.TooLarge" : "";
}

// Appends a new party if one was asked for, has the edit accepted, writes it back, then saves and
// sends. A refusal returns false and keeps temporaryEditParty, so that the edit can go on and be
// confirmed again.
bool PartyEngine::ConfirmParty(PartyType type) {
    if (type == PartyType::Maze) return metagame.MazeEngine->ConfirmParty();
    if (!temporaryEditParty) {
        EngineLog.Error("TEMPORARY EDIT PARTY IS NULL ON CONFIRM!!!");
        return false;
    }
    // Taken before the list changes, because SendParties needs the state from before the edit.
    auto before = player.StateBefore();
    if (creatingNewParty) {
        creatingNewParty = false;
        // A new party left empty counts as given up: the indices return to what they were at
        // CreateNewParty, and nothing is appended, saved or sent.
        if (temporaryEditParty->IsEmpty()) {
            for (size_t i = 0; i < previousIndices.size(); i++) CurrentIndex(listedTypes[i]) = previousIndices[i];
            previousIndices.clear();
            return true;
        }
        // Appends an empty party, so that the index chosen in BeginPartyEdit exists. With 3
        // parties, the new one gets index 3 and becomes the current one of this type. The empty id
        // also clears PartyFriendHero.
        SetPartyInternal(int32_t(parties.size()), EmptyParty().Heroes(), HeroId(), false);
        CurrentIndex(type) = int32_t(parties.size()) - 1;
    }
    auto refusal = AcceptEditedParty();
    // AcceptEditedParty may have erased a party, so a current index could now lie past the end.
    // This has to run before the indices are used below.
    for (PartyType kind : listedTypes) CurrentIndex(kind) = ClampIndex(CurrentIndex(kind));
    if (!refusal.empty()) {
        Refuse(refusal);
        return false;
    }
    int32_t edited = temporaryEditParty ? temporaryEditPartyIndex : -1;
    // The copy replaces the listed party only here, after it has been accepted.
    if (edited >= 0) parties.at(size_t(edited)) = *temporaryEditParty;
    {
        // The block ends the tracking scope before the parties are sent.
        auto scope = callbacks.UseTrackingInstanceIfNotActive(TrackingInstance::assign_heroes_to_party);
        TrackEditedParty(edited);
        SaveParties();
    }
    SendParties(std::move(before), GetCurrentPartyIndex(PartyType::Normal), edited);
    temporaryEditParty.reset();
    temporaryEditPartyIndex = -1;
    return true;
}

// A negative index, left by an erased party, skips the heroes and records only the activity.
void PartyEngine::TrackEditedParty(int32_t edited) {
    int32_t slot = 0;
    if (edited >= 0)
        for (auto& id : parties[size_t(edited)]) {
            // Skipped slots don't raise the counter: a hero, an empty slot and another hero are
            // tracked as slots 0 and 1.
            if (id.IsEmpty() || !player.HeroCollection().HasHero(id)) continue;
            auto& hero = metagame.HeroEngine->GetHero(id);
            callbacks.Metrics().TrackEquipHeroToParty({hero.HeroDataId, id, hero.Level, hero.HeroData().Stars}, std::to_string(currentPartyIndex + 1), slot++);
        }
    callbacks.Metrics().TrackActivity("edit_party", "");
}

}
