/*
 * Carries a party from the start of an edit to its confirmation. Beginning puts a copy into
 * temporaryEditParty and its place into temporaryEditPartyIndex; adding and removing work on that
 * copy and fail when no edit has begun. ConfirmParty then checks it, stores it in the list, saves
 * and sends. CreateNewParty only raises a flag outside the maze, so BeginPartyEdit has to follow
 * it, and the new party enters the list when it is confirmed. Accepting and storing take the list
 * as an argument and so aren't tied to the one kept here.
 */
#include "core/log.h"
#include "engine/config/hero_data.h"
#include "engine/game/metagame.h"
#include "engine/messages/game_events.h"
#include "engine/player/hero.h"
#include "engine/player/hero_collection.h"
#include "engine/player/player.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/heroes/party_engine.h"
#include "engine/rules/map/maze_engine.h"

#include <algorithm>

namespace Qor::Engine {

// These types share one list of parties, so events name all of them as the normal one.
static PartyType ListOf(PartyType type) { return type == PartyType::Maze ? type : PartyType::Normal; }

// --- beginning ---

void PartyEngine::BeginPartyEdit(PartyType type) {
    if (type == PartyType::Maze) return metagame.MazeEngine->BeginPartyEdit(metagame.MazeEngine->CurrentParty());
    // A new party gets the index just past the end, where it will be appended: with three parties
    // that is 3.
    temporaryEditPartyIndex = creatingNewParty ? int32_t(parties.size()) : CurrentIndex(type);
    temporaryEditParty = GetCurrentParty(type).EditCopy();
}

// Copies share their slots, so a copy tells its place too. A party of another list has none.
void PartyEngine::BeginPartyEdit(const Party& party) {
    // Compares the addresses of the slots and not the heroes in them, so two parties with equal
    // heroes aren't confused.
    auto place = std::ranges::find_if(parties, [&](auto& own) { return &own.Heroes() == &party.Heroes(); });
    temporaryEditPartyIndex = place == parties.end() ? -1 : int32_t(place - parties.begin());
    temporaryEditParty = party.EditCopy();
}

void PartyEngine::CreateNewParty(PartyType type) {
    int32_t count = int32_t(GetParties(type).size());
    auto created = std::make_shared<CreateNewPartyEvent>();
    created->PartyType = ListOf(type);
    created->Success = count < MaxPartyCount;
    if (created->Success) temporaryEditParty.reset();                       // one left over from a refused change is another party's
    if (created->Success && type == PartyType::Maze) metagame.MazeEngine->BeginNewParty();
    else if (created->Success) {
        // A repeated call while a party is being created keeps the indices noted first, since
        // those are the ones to go back to.
        if (!creatingNewParty) previousIndices = {currentPartyIndex, currentPvpPartyIndex, currentGuildBossPartyIndex};
        creatingNewParty = true;
    } else {
        created->ReasonId = "Party.MaxParties";
        created->Reason = Format("Already has max number of parties {0}!", MaxPartyCount);
    }
    created->Index = count - 1;
    Post(std::move(created));
}

// --- adding and removing: the changes show at once in the party under edit ---

PartyEngine::EditResult PartyEngine::TryAddToPartyInternal(const HeroId& hero, int32_t index) {
    EditResult result{.Index = index};
    // Only fills in the reason and returns the result as it stands. The success message at the end
    // can therefore go through it too, with Success already true.
    auto fail = [&](std::string reason, std::string_view reasonId = "") {
        result.Reason = std::move(reason);
        result.ReasonId = reasonId;
        return result;
    };
    if (!temporaryEditParty) {
        EngineLog.Error("TEMPORARY EDIT PARTY IS NULL ON TRYADDTOPARTY, MUST START PARTY EDIT FIRST!");
        return result;
    }
    // Free slots hold empty ids, so an empty hero is left out here and gets a message of his own
    // from the next check.
    if (temporaryEditParty->Contains(hero) && !hero.IsEmpty()) return fail(Format("Hero '{0}' is already added to the party!", hero));
    if (hero.IsEmpty()) return fail("Couldn't find the hero with Id " + hero.StringValue() + ", unable to add to party!");
    if (!player.HeroCollection().HasHero(hero)) return fail(Format("Tried to add a friend hero {0} as a normal party member!", hero));
    if (index == -1) {
        auto free = temporaryEditParty->TryGetFreeSlot();
        if (!free) {
            Refuse("PartyFull");
            return fail("Party doesn't have any free slots", "PartyFull");
        }
        index = *free;
    }
    // The last of the checks; they come before Set, so a refused hero leaves the party under edit
    // as it was.
    if (!temporaryEditParty->HeroCostFits(hero)) return fail("Hero " + hero.StringValue() + " cost exceeds max party cost!", "ExceedPartyCost");
    temporaryEditParty->Set(index, hero);
    RefreshLeaderSkills();
    result.Success = true;
    return fail("Successfully added hero to party");
}

PartyEngine::EditResult PartyEngine::TryRemoveFromPartyInternal(const HeroId& hero) {
    EditResult result;
    if (!temporaryEditParty) {
        EngineLog.Error("TEMPORARY EDIT PARTY IS NULL ON TRYREMOVEFROMPARTY, MUST START PARTY EDIT FIRST!");
        return result;
    }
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

// The result fills in what the add and remove events have in common. The type is added here,
// because the result doesn't know it.
template<class Event>
static std::shared_ptr<Event> Report(PartyType type, const HeroId& hero, int32_t index, const PartyEngine::EditResult& result) {
    auto event = result.Report<Event>(hero, index);
    event->PartyType = ListOf(type);
    return event;
}

// In the maze a hero belongs to one party, and only while he lives.
bool PartyEngine::TryAddToParty(PartyType type, const HeroId& hero, int32_t index) {
    // When the maze rules a hero out, this untouched result is what gets posted: no success and an
    // empty reason.
    EditResult result;
    if (type != PartyType::Maze || (!IsDead(hero) && !IsPartyMember(type, hero))) result = TryAddToPartyInternal(hero, index);
    Post(Report<AddToPartyEvent>(type, hero, index, result));
    return result.Success;
}

bool PartyEngine::TryRemoveFromParty(PartyType type, const HeroId& hero) {
    auto result = TryRemoveFromPartyInternal(hero);
    // The caller names only the hero, so the slot comes from the result. It is -1 when no edit has
    // begun.
    Post(Report<RemoveFromPartyEvent>(type, hero, result.Index, result));
    return result.Success;
}

void PartyEngine::ForcePartyLeader(PartyType type) {
    auto forced = temporaryEditParty ? temporaryEditParty->ForcePartyLeader() : std::nullopt;
    if (!forced) return;
    // The move is told as a removal from the old slot and an addition at slot 0, so listeners can
    // handle it like two ordinary edits.
    EditResult result{.Success = true, .Reason = "Forced party leader"};
    Post(Report<RemoveFromPartyEvent>(type, forced->Leader, forced->PreviousIndex, result));
    Post(Report<AddToPartyEvent>(type, forced->Leader, 0, result));
}

// --- confirming ---

// The last party with heroes has to stay; others may be emptied, and then they go.
std::string_view PartyEngine::AcceptEditedParty(std::vector<Party>& list, int32_t index, const PartyTest& whyNot) {
    bool onlyOne = index < 0 || std::ranges::all_of(list, &Party::IsEmpty);
    // An edit must have begun, as the optional is read unchecked. An empty return value means that
    // the party is accepted; otherwise it is the id of the reason.
    auto& edited = *temporaryEditParty;
    if (edited.IsEmpty()) {
        if (onlyOne) return "Party.Empty";
        if (size_t(index) < list.size()) list.erase(list.begin() + index);
        // Without a party under edit, StoreEditedParty has nothing to put back and returns -1.
        temporaryEditParty.reset();
        return "";
    }
    if (edited.Leader().IsEmpty()) return "Party.NoLeader";
    if (onlyOne) return "";
    if (edited.Cost() > player.MaxPartySize()) return "Party.TooLarge";
    // The caller's own test comes last, so it sees only parties that have heroes, a leader and a
    // fitting cost.
    return whyNot ? whyNot(edited) : "";
}

// The list may have become shorter meanwhile, with a new maze for instance: then it is a new party.
int32_t PartyEngine::StoreEditedParty(std::vector<Party>& list, int32_t index) const {
    if (!temporaryEditParty || index < 0) return -1;
    // Index 3 in a list cut down to two parties becomes 2, which is past the end and so appends.
    index = std::min(index, int32_t(list.size()));
    if (size_t(index) < list.size()) list[size_t(index)] = *temporaryEditParty;
    else list.push_back(*temporaryEditParty);
    return index;
}

bool PartyEngine::ConfirmParty(PartyType type) {
    if (type == PartyType::Maze) return metagame.MazeEngine->ConfirmParty();
    if (!temporaryEditParty) {
        EngineLog.Error("TEMPORARY EDIT PARTY IS NULL ON CONFIRM!!!");
        return false;
    }
    auto before = player.StateBefore();
    bool isNew = creatingNewParty;
    int32_t selected = CurrentIndex(type);
    if (creatingNewParty) {
        creatingNewParty = false;
        // Confirming a new party without heroes gives up its creation. The earlier selection comes
        // back, in the order of ListedTypes, and nothing is saved or sent.
        if (temporaryEditParty->IsEmpty()) {
            for (size_t i = 0; i < previousIndices.size(); i++) CurrentIndex(ListedTypes[i]) = previousIndices[i];
            previousIndices.clear();
            return true;
        }
        temporaryEditPartyIndex = CurrentIndex(type) = int32_t(parties.size());
        // Appends an empty place first, so that accepting and storing find an entry at this index
        // just as they do for an existing party.
        SetPartyInternal(temporaryEditPartyIndex, EmptyParty().Heroes(), PartyFriendHero, false);
    }
    auto refusal = AcceptEditedParty(parties, temporaryEditPartyIndex);
    // Accepting may have erased an entry, so the indices have to be put right before they are
    // saved or used again.
    ClampIndices();
    if (!refusal.empty()) {
        if (isNew) {                                                        // it is still being made
            // Takes back the steps above: the appended place, the selection and the flag. The
            // party under edit is kept, so it can be changed and confirmed again.
            parties.pop_back();
            CurrentIndex(type) = selected;
            creatingNewParty = true;
        }
        Refuse(refusal);
        return false;
    }
    int32_t edited = StoreEditedParty(parties, temporaryEditPartyIndex);
    {
        // The block keeps this tracking instance to the metrics and the save; it ends before the
        // request is sent.
        auto scope = callbacks.UseTrackingInstanceIfNotActive(TrackingInstance::assign_heroes_to_party);
        TrackEditedParty(edited);
        SaveParties();
    }
    SendParties(std::move(before), GetCurrentPartyIndex(PartyType::Normal), edited);
    temporaryEditParty.reset();
    temporaryEditPartyIndex = -1;
    return true;
}

void PartyEngine::TrackEditedParty(int32_t edited) {
    // An emptied party that was removed comes as -1 and has no heroes to report, so only the
    // activity is tracked.
    if (edited >= 0) ReportHeroes(parties[size_t(edited)], currentPartyIndex, &IMetricsTracker::TrackEquipHeroToParty);
    callbacks.Metrics().TrackActivity("edit_party", "");
}

void PartyEngine::ReportHeroes(const Party& party, int32_t index, PartyReport report) const {
    // Counts the reported heroes, not the places: A, empty, B are told as slots 0 and 1. Parties
    // are numbered from 1, so index 0 is told as "1".
    int32_t slot = 0;
    for (auto& id : party) {
        if (id.IsEmpty() || !player.HeroCollection().HasHero(id)) continue;
        auto& hero = metagame.HeroEngine->GetHero(id);
        (callbacks.Metrics().*report)({hero.HeroDataId, id, hero.Level, hero.HeroData().Stars}, std::to_string(index + 1), slot++);
    }
}

}
