/*
 * Carries the player through the start of the game: tutorial dungeon, first hero, name, and the
 * gifts and unlocks that follow. Most changes take the same path: copy the state with StateBefore,
 * change the player, then pass the copy and a request to SendChange. The copy has to be taken
 * before the first setter, or it would already hold the change. Routines yield an event with the
 * outcome for the client, and the stage moves from TutorialDungeon to FirstDungeon to
 * SecondDungeon as they run.
 */
#include "engine/rules/options/account_engine.h"

#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/hero_data.h"
#include "engine/config/tutorial_data.h"
#include "engine/game/metagame.h"
#include "engine/messages/actions.h"
#include "engine/messages/game_events.h"
#include "engine/player/hero.h"
#include "engine/player/hero_collection.h"
#include "engine/player/player.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/heroes/party_engine.h"
#include "engine/rules/map/dungeon_engine.h"
#include "protocol/messages.h"

#include <cstdlib>

namespace Qor::Engine {

// One label for the first hero, the tutorial heroes and the tutorial gold, so that these grants
// are tracked under the same source.
static Econ InitialAllocation() { return {TrackingSource::system, "initial_allocation"}; }

// The stage travels by its name and not by its number, so renaming a TutorialStage member changes
// what is sent.
void AccountEngine::ChangeTutorialStage(TutorialStage stage) {
    auto before = player.StateBefore();
    player.SetTutorialStage(stage);
    Pb::Messages::C2S_ChangeTutorialStage request;
    request.TutorialStage = NameOf(stage);
    SendChange(std::move(before), std::move(request));
}

// --- the name ---

// Digits may stand for letters in a word that is not wanted.
static std::string ReadDigitsAsLetters(std::string name) {
    // Digits without an entry, 2, 8 and 9, stay as they are. For example, "b4dw0rd" is read as
    // "badword".
    static constexpr std::pair<char, char> letters[] = {{'0', 'o'}, {'1', 'i'}, {'3', 'e'}, {'4', 'a'}, {'5', 's'}, {'6', 'g'}, {'7', 't'}};
    for (auto [digit, letter] : letters) std::ranges::replace(name, digit, letter);
    return name;
}

// The word check runs on the copy with letters for digits, while the name itself stays as typed,
// so a harmless "Max7" is read as "maxt" only if the case were lowered elsewhere; here it becomes
// "Maxt". Empty names are turned away first, with a reason of their own.
AccountEngine::NameCheck AccountEngine::IsNameValid(const std::string& name) const {
    if (name.empty()) return {false, GetLocalization("playercreation.namevalidation.empty")};
    auto read = ReadDigitsAsLetters(name);
    if (!callbacks.IsBlockedWord(read)) return {true, GetLocalization("playercreation.namevalidation.valid")};
    EngineLog.Debug("Invalid string found in name {0}", read);
    return {false, GetLocalization("playercreation.namevalidation.invalidstring")};
}

// Only answers the question: the name is judged as it came, and neither the player nor the server
// hears of it.
Routine AccountEngine::CheckPlayerNameRoutine(const CheckPlayerNameAction& action) {
    auto check = IsNameValid(action.Name);
    auto event = std::make_shared<CheckPlayerNameEvent>();
    event->Name = action.Name;
    event->IsValid = check.Valid;
    event->IsEmpty = action.Name.empty();
    event->Reason = check.Reason;
    co_yield event;
}

Routine AccountEngine::ChangeNameRoutine(const CreatePlayerAction& action) {
    // Cleaned before it is checked, so that the name that was judged is the very one that is
    // stored and sent.
    auto name = callbacks.CleanName(action.Name);
    auto event = std::make_shared<ChangeNameEvent>();
    event->Success = IsNameValid(name).Valid;
    if (event->Success) {
        auto before = player.StateBefore();
        player.ChangeName(name);
        Pb::Messages::C2S_ChangeName request;
        request.Name = name;
        SendChange(std::move(before), std::move(request));
        callbacks.Metrics().TrackUserCreation(name);
        callbacks.TrackFunnelFTUE(Funnels::FTUE::ftue_player_created);
        // Comes after the name has been sent, and only on success. A refused name leaves the stage
        // alone, so the player can try again.
        ChangeTutorialStage(TutorialStage::SecondDungeon);
    } else {
        event->Reason = Format("Name '{0}' is not valid!", name);
        event->ReasonId = "NameNotValid";
    }
    co_yield event;
}

// Sets the name locally without the word check and without a message to the server. An empty name
// keeps the old one.
void AccountEngine::ChangePlayerName(const std::string& name) {
    if (!name.empty()) player.ChangeName(name);
}

// --- the first hero: everything that the tutorial lent goes ---

HeroId AccountEngine::SetInitialHero(const HeroDataId& kind) {
    auto econ = InitialAllocation();
    auto& collection = player.HeroCollection();
    auto& parties = *metagame.PartyEngine;
    // The lent heroes go before the new one is rewarded; in the other order this loop would take
    // the first hero away as well.
    for (auto& hero : collection.CollectedHeroes()) collection.RemoveHero(hero, econ);
    parties.SetEmptyParty();
    auto hero = metagame.HeroEngine->RewardHero(kind, 1, HeroSource::Initial, econ);
    metagame.HeroEngine->GetHero(hero).IsNew = false;
    collection.LoadDefaultHeroes();
    auto party = parties.GetCurrentParty(PartyType::Normal);
    // Without a free slot the hero stays in the collection but joins no party. Emptying the
    // parties above is what makes room.
    if (auto slot = party.TryGetFreeSlot()) party.Set(*slot, hero);
    parties.RefreshLeaderSkills();
    parties.SaveParties();
    return hero;
}

Routine AccountEngine::SelectInitialHeroRoutine(const SelectInitialHeroAction& action) {
    EngineLog.Debug("SelectInitialHeroRoutine {0}", action.HeroDataId);
    // Taken before SetInitialHero, so that one change covers both the removed heroes and the new
    // one.
    auto before = player.StateBefore();
    auto hero = SetInitialHero(action.HeroDataId);
    Pb::Messages::C2S_SelectInitialHero request;
    request.HeroDataId = action.HeroDataId.StringValue();
    SendChange(std::move(before), std::move(request));
    ChangeTutorialStage(TutorialStage::FirstDungeon);
    callbacks.TrackFunnelFTUE(Funnels::FTUE::ftue_initial_hero_selected);
    auto event = std::make_shared<SelectInitialHeroEvent>();
    event->Success = true;
    event->HeroId = hero;
    co_yield event;
}

std::string AccountEngine::GetInitialHeroSelectionDescription(int32_t index) const {
    // Callers count from 0 and the texts from 1: index 2 asks for description 3, while 3 or -1 is
    // logged and gives "Error".
    if (index >= 0 && index < 3) return conf.tutorialGlobals->HeroSelectionDescription(index + 1);
    EngineLog.Error("Invalid index '{0}' for initial hero selection description", index);
    return "Error";
}

// --- the tutorial and what it unlocks ---

Routine AccountEngine::StartTutorialRoutine(const StartTutorialAction&) {
    ChangeTutorialStage(TutorialStage::TutorialDungeon);
    callbacks.TrackFunnelFTUE(Funnels::FTUE::ftue_tutorial_dungeon);
    metagame.DungeonEngine->CurrentDungeonId = conf.tutorialGlobals->TutorialDungeonIds.at(0);
    // Yields no event; the new stage and the current dungeon are the whole result.
    co_return;
}

void AccountEngine::MarkTutorialAsTriggered(const TutorialSlideDataId& slide) {
    // A slide that was already triggered sends nothing, so callers may report the same one again.
    if (slide.IsEmpty() || player.HasTutorialBeenTriggered(slide)) return;
    auto before = player.StateBefore();
    player.MarkTutorialAsTriggered(slide);
    Pb::Messages::C2S_TutorialTriggered request;
    request.TutorialSlideId = slide.StringValue();
    SendChange(std::move(before), std::move(request));
}

// An unknown hero is logged and skipped, so one bad id in the configuration doesn't hold up the
// other gifts.
void AccountEngine::GiveHeroTutorial(const HeroDataId& kind) {
    if (conf.heroes.Find(kind))
        metagame.HeroEngine->RewardHero(kind, 1, HeroSource::Tutorial, InitialAllocation());
    else
        EngineLog.Warning("Trying to give invalid hero! Hero Id {0} couldn't be found!", kind);
}

void AccountEngine::GiveFuseTutorialResources() {
    auto before = player.StateBefore();
    {
        // The block ends the tracking scope before the change is sent, so that the label covers
        // just the heroes and the gold.
        auto scope = callbacks.UseTrackingInstance(TrackingInstance::fuse_tutorial_heroes_and_gold);
        for (auto& hero : conf.tutorialGlobals->FuseTutorialHeroIds) GiveHeroTutorial(hero);
        player.GiveGold(5000, InitialAllocation());
    }
    SendChange(std::move(before), Pb::Messages::C2S_FuseTutorialResources());
}

void AccountEngine::UnlockTinkerer() {
    auto before = player.StateBefore();
    player.UnlockTinkerer();
    SendChange(std::move(before), Pb::Messages::C2S_UnlockTinkerer());
}

void AccountEngine::UnlockRuneModification() {
    auto before = player.StateBefore();
    player.UnlockRuneModification();
    SendChange(std::move(before), Pb::Messages::C2S_UnlockRuneModification());
}

// Depends on the Tinkerer milestone alone, not on whether UnlockRuneModification has been called.
bool AccountEngine::RuneModificationTeasable() const { return metagame.DungeonEngine->HasFinished(Milestones::Tinkerer); }
bool AccountEngine::LiveopsEventsUnlocked() const {
    return metagame.DungeonEngine->HasFinished(conf.tutorialGlobals->LiveopsUnlockDungeon);
}
// The configured rank itself is enough: with a limit of 10, level 10 passes and level 9 does not.
bool AccountEngine::AdvancedSettingsUnlocked() const { return player.Level() >= conf.tutorialGlobals->AdvancedSettingsUnlockRank; }
bool AccountEngine::HeroAlignmentUnlocked() const { return player.Level() >= conf.tutorialGlobals->HeroAlignmentUnlockRank; }

void AccountEngine::OpenAppStorePage() const {
    if (auto* page = std::getenv("QOR_APP_STORE_PAGE")) callbacks.OpenLink(page);
}

}
