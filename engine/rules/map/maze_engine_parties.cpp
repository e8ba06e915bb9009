/*
 * Manages the parties of the maze: loading and saving them, choosing one, editing, and dropping
 * those with dead heroes. The list here is a working copy; SaveParties writes it to the player's
 * record, and SendParties sends what the record holds, so saving has to come first. An edit begins
 * with BeginPartyEdit, preceded by BeginNewParty for an additional party, and works on the party
 * engine's temporary copy until ConfirmParty takes it over or refuses it. While a new party is
 * being made it is not in the list, and CurrentPartyIndex reports one more than currentPartyIndex.
 */
#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/foundation/arithmetic.h"
#include "engine/foundation/str.h"
#include "engine/game/metagame.h"
#include "engine/player/player.h"
#include "engine/rules/heroes/party_engine.h"
#include "engine/rules/map/maze_engine.h"
#include "protocol/messages.h"

#include <algorithm>

namespace Qor::Engine {

// --- the player's record ---

Party MazeEngine::EmptyParty() const { return Party(metagame, std::vector<HeroId>(size_t(conf.globals->PartySize))); }

void MazeEngine::SetEmptyParty() {
    parties = {EmptyParty()};
    currentPartyIndex = 0;
}

void MazeEngine::LoadParties() {
    parties.clear();
    for (auto& saved : player.GetMazeParties()) {
        auto& party = parties.emplace_back(metagame, metagame.PartyEngine->OwnedHeroes(*saved->Party));
        party.Health = saved->Health;
        party.Locked = saved->Locked;
        party.MaxHealth = saved->MaxHealth;
    }
    // CurrentParty reads the list with at(), which throws on an empty one, so at least one party
    // must be there.
    if (parties.empty()) SetEmptyParty();
    // The saved index may lie outside the list and is brought into range.
    currentPartyIndex = ClampIndex(player.SelectedMazePartyIndex(), parties.size());
}

void MazeEngine::SaveParties() { player.SaveMazeParties(parties, CurrentPartyIndex()); }

// What the server is told of all parties. No answer is awaited.
void MazeEngine::SendParties(std::optional<std::string> before, int32_t selected, int32_t edited) {
    SendChange(std::move(before), Pb::Messages::C2S_ConfirmMazeParty{
                                      .Parties = player.GetMazeParties(), .SelectedPartyIndex = selected, .EditedPartyIndex = edited});
}

// --- which party ---

Party MazeEngine::CurrentParty() const {
    // The caller gets a copy, so changing it does not touch the list.
    if (!creatingNewParty) return parties.at(size_t(currentPartyIndex));
    auto& edited = metagame.PartyEngine->TemporaryEditParty();
    return edited ? *edited : EmptyParty();
}

void MazeEngine::SetPartyIndex(int32_t index, bool sendToServer) {
    // While a new party is being made, the place after the last one is allowed too: with 3 parties
    // the range is 0 to 2, and then 0 to 3.
    currentPartyIndex = Clamp(index, 0, int32_t(parties.size()) - (creatingNewParty ? 0 : 1));
    if (!sendToServer || creatingNewParty) return;
    auto before = player.StateBefore();
    // The bound is the saved list, which can be shorter than the one here, as when SetEmptyParty
    // has just added a party that is not saved yet.
    player.SetSelectedMazePartyIndex(Clamp(currentPartyIndex, 0, int32_t(player.GetMazeParties().size()) - 1));
    SendParties(std::move(before), player.SelectedMazePartyIndex(), -1);
}

void MazeEngine::RefreshLeaderSkills() {
    for (auto& party : parties) party.RefreshLeaderSkill();
}

bool MazeEngine::IsDead(const HeroId& hero) const {
    auto dead = player.GetMazeDeadHeroes();
    return std::ranges::find(dead, hero) != dead.end();
}

bool MazeEngine::IsInLockedParty(const HeroId& hero) const {
    return std::ranges::any_of(parties, [&](auto& party) { return party.Locked && party.Contains(hero); });
}

// --- changing all of them ---

void MazeEngine::SetPartyInternal(int32_t party, std::vector<HeroId> heroes, bool save) {
    if (party < 0) return;
    // An index past the end adds one party at the end, whatever its distance: 7 in a list of 2
    // becomes party 2. The server is not told here, even with save set.
    if (size_t(party) < parties.size()) parties[size_t(party)].Set(std::move(heroes));
    else parties.emplace_back(metagame, std::move(heroes));
    if (save) SaveParties();
}

void MazeEngine::SetAllParties(const std::vector<Party>& newParties) {
    auto before = player.StateBefore();
    parties = newParties;
    currentPartyIndex = ClampIndex(currentPartyIndex, parties.size());
    SaveParties();
    SendParties(std::move(before), CurrentPartyIndex(), -1);
}

void MazeEngine::ClampPartiesToMaxSize() {
    auto before = player.StateBefore();
    metagame.PartyEngine->ClampPartiesToMaxSize(parties);
    SaveParties();
    SendParties(std::move(before), CurrentPartyIndex(), -1);
}

void MazeEngine::SanitizeParties() {
    // Without a run there is nothing to sanitize against, and the list stays as it is.
    if (!player.GetCurrentMazeState()) return;
    // All beaten parties have to be marked before any is removed, because the removal below asks
    // IsDead. A party that shares a hero with a beaten one then goes too, as a whole and not just
    // the hero.
    for (auto& party : parties)
        if (party.Health < 1) player.SetMazeHeroesDead(party.Heroes());
    std::erase_if(parties, [&](auto& party) {
        return party.Health < 1 || std::ranges::any_of(party, [&](auto& hero) { return IsDead(hero); });
    });
    currentPartyIndex = ClampIndex(CurrentPartyIndex(), parties.size());
}

// --- editing ---

// The copy under edit shares its slots with the party that it was made from.
void MazeEngine::BeginPartyEdit(const Party& party) {
    // Compares addresses and not contents, as two parties can hold the same heroes, for example
    // when both are empty.
    auto source = std::ranges::find(parties, &party.Heroes(), [](auto& own) { return &own.Heroes(); });
    // For a party not in the list this gives -1, but while a new one is being made the distance to
    // the end, which is the index it will take: 2 when there are 2 parties.
    editedPartyIndex = source == parties.end() && !creatingNewParty ? -1 : int32_t(source - parties.begin());
    metagame.PartyEngine->BeginPartyEdit(party);
}

void MazeEngine::BeginNewParty() {
    // A second call must not overwrite the index to return to.
    if (!creatingNewParty) previousPartyIndex = currentPartyIndex;
    creatingNewParty = true;
}

void MazeEngine::EndPartyEdit() {
    metagame.PartyEngine->TemporaryEditParty().reset();
    editedPartyIndex = -1;
}

// An empty result means that the party is accepted. The lock is read from the player's record and
// not from the working copy, and an index past the saved parties counts as not locked.
std::string_view MazeEngine::WhyNotInMaze(const Party& edited) const {
    if (std::ranges::any_of(edited, [&](auto& hero) { return IsDead(hero); })) {
        EngineLog.Debug("Party contains dead heroes, Party: {0} Dead: {1}", Str::Join(edited.Heroes()),
                        Str::Join(player.GetMazeDeadHeroes()));
        return "MazeParty.DeadHeroes";
    }
    auto saved = player.GetMazeParties();
    return size_t(currentPartyIndex) < saved.size() && saved[size_t(currentPartyIndex)]->Locked ? "MazeParty.Locked" : "";
}

bool MazeEngine::ConfirmParty() {
    auto& edited = metagame.PartyEngine->TemporaryEditParty();
    if (!edited) {
        EngineLog.Error("TEMPORARY EDIT PARTY IS NULL ON CONFIRM!!!");
        return false;
    }
    auto before = player.StateBefore();
    // Kept for the way back, since a new party moves currentPartyIndex before it is known whether
    // it will be accepted.
    int32_t selected = currentPartyIndex;
    // The flag has to be cleared early: CurrentPartyIndex, used below for saving and sending,
    // would otherwise add one to an index that already points at the new party.
    bool isNew = std::exchange(creatingNewParty, false);
    if (isNew) {
        // Confirming a new party without heroes gives it up. It counts as success, and the
        // selection returns to where it was before.
        if (edited->IsEmpty()) {
            currentPartyIndex = std::exchange(previousPartyIndex, -1);
            return true;
        }
        editedPartyIndex = currentPartyIndex = int32_t(parties.size());
        // Gives the edited party a place in the list to be checked against and stored in; it is
        // taken out again on refusal.
        parties.push_back(EmptyParty());
    } else if (parties.size() <= 1 && std::ranges::all_of(parties, &Party::IsEmpty) && edited->IsEmpty()) {
        // There were no heroes before and there are none now, so nothing is saved or sent.
        EndPartyEdit();
        return true;
    }

    auto refusal = metagame.PartyEngine->AcceptEditedParty(parties, editedPartyIndex, [&](auto& party) { return WhyNotInMaze(party); });
    currentPartyIndex = ClampIndex(currentPartyIndex, parties.size());
    if (!refusal.empty()) {
        if (isNew) {                                                        // it is still being made
            parties.pop_back();
            currentPartyIndex = selected;
            creatingNewParty = true;
        }
        Refuse(refusal);
        return false;
    }
    int32_t index = metagame.PartyEngine->StoreEditedParty(parties, editedPartyIndex);
    {
        auto scope = callbacks.UseTrackingInstanceIfNotActive(TrackingInstance::assign_heroes_to_party);
        if (index >= 0) metagame.PartyEngine->ReportHeroes(*edited, currentPartyIndex, &IMetricsTracker::TrackEquipHeroToMazeParty);
        // Comes before SaveParties so that parties with dead heroes do not get into the record.
        SanitizeParties();
        callbacks.Metrics().TrackActivity("edit_maze_party", "");
        SaveParties();
    }
    SendParties(std::move(before), CurrentPartyIndex(), index);
    // Has to come last, because edited refers to the temporary party itself, which this resets.
    // After a refusal it is not reached, so the edit can go on.
    EndPartyEdit();
    return true;
}

}
