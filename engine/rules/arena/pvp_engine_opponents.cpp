/*
 * Works on the opponents listed in the current season record: it selects one by index, builds his
 * party and asks the server for a new list. The index and the cached parties belong to one
 * particular list, so they must be renewed whenever that list is replaced. A refresh marks the
 * list invalid and blocks further refreshes for a minute, or until PvPUpdateOpponents handles the
 * answer.
 */
#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/foundation/arithmetic.h"
#include "engine/foundation/overrides.h"
#include "engine/foundation/str.h"
#include "engine/game/game_exts.h"
#include "engine/game/metagame.h"
#include "engine/messages/actions.h"
#include "engine/messages/game_events.h"
#include "engine/player/hero.h"
#include "engine/player/player.h"
#include "engine/player/records.h"
#include "engine/rules/arena/pvp_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/heroes/party_engine.h"
#include "protocol/messages.h"

namespace Qor::Engine {

// --- whom to fight ---

const std::vector<std::shared_ptr<Pb::Game::PvPOpponent>>& PvPEngine::PvPOpponents() const { return season->Opponents; }

// The sign is tested before the cast, so -1, which stands for no selection, gives null instead of
// a huge index.
std::shared_ptr<Pb::Game::PvPPlayerInfo> PvPEngine::GetPvPOpponentInfo(int32_t index) const {
    return index >= 0 && size_t(index) < season->Opponents.size() ? season->Opponents[size_t(index)]->Player : nullptr;
}

// Entries without a Player are skipped. The result -1 can go straight into selectedOpponent, as
// RefreshPvPSeason does.
int32_t PvPEngine::FindPvPOpponent(const std::string& player) const {
    auto found = std::ranges::find_if(season->Opponents, [&](auto& other) { return other->Player && other->Player->PlayerId == player; });
    return found == season->Opponents.end() ? -1 : int32_t(found - season->Opponents.begin());
}

bool PvPEngine::TrySelectPvPOpponent(int32_t index) {
    // GetPvPOpponentInfo has already checked the range when the list is indexed here, so the order
    // of the two tests matters. A refused choice leaves the earlier one in place.
    if (!GetPvPOpponentInfo(index) || season->Opponents[size_t(index)]->Attacked) return false;
    selectedOpponent = index;
    return true;
}

void PvPEngine::RemoveSelectedPvPOpponent() {
    if (!GetSelectedPvPOpponentInfo()) return;
    // Erasing moves the later entries down: once entry 2 is gone, the former entry 3 is number 2.
    // The index is therefore cleared, or it would point to somebody else.
    season->Opponents.erase(season->Opponents.begin() + selectedOpponent);
    selectedOpponent = -1;
}

int32_t PvPEngine::PvPGetOpponentFortLevel() const {
    auto opponent = GetSelectedPvPOpponentInfo();
    return opponent ? std::max(1, opponent->FortLevel) : 1;
}

// --- his party, whose heroes are made when it is first looked at ---

// What developers fight instead: their own attackers, or the kinds of heroes that they list.
static std::vector<HeroId> ChosenDefenders(Metagame& metagame, const std::string& choice) {
    std::vector<HeroId> heroes;
    if (Str::ToLowerInvariant(choice) == "mirror") {
        // Empty places in the party are passed over, and at most four heroes are taken.
        for (auto& hero : metagame.PartyEngine->GetCurrentParty(PartyType::PvP))
            if (!hero.IsEmpty() && heroes.size() < 4) heroes.push_back(hero);
        return heroes;
    }
    // For "ab,cd" the rounds cover 0 to 2 and 3 to 5, then from becomes 6, which is past the size
    // of 5, and the loop ends. Without a further comma, find gives npos and min turns it into the
    // size.
    for (size_t from = 0; from <= choice.size();) {
        size_t to = std::min(choice.find(',', from), choice.size());
        HeroDataId kind(TrimBlanks(std::string_view(choice).substr(from, to - from)));
        if (!metagame.Conf.HeroExists(kind)) {
            EngineLog.Error("Invalid ConfigurationOverride.defendingParty.");
            // One unknown kind discards the whole list, so the caller gets an empty party and not
            // a part of one.
            return {};
        }
        auto hero = Hero::CreatePvPHero(metagame.Conf, kind, metagame.Conf.GetMaxLevelForHero(kind), 1, 1);
        heroes.push_back(metagame.HeroEngine->Add(std::move(hero)).Id);
        from = to + 1;
    }
    return heroes;
}

// Each hero is added to the HeroEngine and just his id is returned. Every call adds new heroes,
// which is why PvPGetOpponentParty keeps the party it has made.
std::vector<HeroId> PvPEngine::CreateOpponentHeroes(const Pb::Game::PvPPlayerInfo& opponent) {
    std::vector<HeroId> heroes;
    for (auto& hero : opponent.Heroes)
        if (conf.HeroExists(HeroDataId(hero->DataId.Get())))                // a newer game may know others
            heroes.push_back(metagame.HeroEngine->Add(Hero::CreatePvPHero(metagame, *hero)).Id);
    return heroes;
}

Party PvPEngine::PvPGetOpponentParty(int32_t index) {
    // The override comes before the cache and isn't stored in it, so a changed choice works from
    // the next call on.
    auto& choice = ConfigurationOverride::Instance().PvPDefendingParty;
    if (!choice.empty()) return Party(metagame, ChosenDefenders(metagame, choice));
    auto opponent = GetPvPOpponentInfo(index);
    if (!opponent) return Party(metagame, {});
    // The key is the address of the player record, so an entry has a meaning just as long as that
    // record exists. RefreshPvPSeason empties the map when the records change.
    if (auto known = opponentParties.find(opponent.get()); known != opponentParties.end()) return known->second;
    return opponentParties.emplace(opponent.get(), Party(metagame, CreateOpponentHeroes(*opponent))).first->second;
}

// This can create the heroes too, as it goes through PvPGetOpponentParty.
int32_t PvPEngine::PvPGetOpponentPartyPower() { return metagame.HeroEngine->GetPartyPower(PvPGetOpponentParty().Heroes(), false); }

// --- other opponents ---

int64_t PvPEngine::SecondsUntilNextOpponentRefreshReset() const {
    // Milliseconds are cut to whole seconds, so 2,500 gives 2 and the last 999 give 0.
    return std::max<int64_t>(0, (TimeOf(season->NextOpponentRefreshReset) - clock.Time()) / 1000);
}

int32_t PvPEngine::GetPvPRefreshOpponentsCost(bool useGems) const {
    auto& prices = useGems ? conf.globals->PvpRefreshOpponentsGemCost : conf.globals->PvpRefreshOpponentsGoldCost;
    int32_t bought = useGems ? season->OpponentGemRefreshes : season->OpponentGoldRefreshes;
    // Once the reset is due, the stored count belongs to the past period, and the price is again
    // that of the first refresh.
    if (SecondsUntilNextOpponentRefreshReset() < 1) bought = 0;
    return AtOrLast(prices, bought);
}

bool PvPEngine::MayRefreshPvPOpponents() const { return clock.Time() >= opponentsAwaitedUntil; }

// The first ones cost nothing.
void PvPEngine::TryPvPRefreshOpponents(bool useGems) {
    if (!MayRefreshPvPOpponents()) return;
    if (season->Opponents.empty()) return PvPRefreshOpponents(true, player.StateBefore());
    GameExts::ShopBuyPvPOpponentsRefresh(game, useGems);
}

void PvPEngine::PvPRefreshOpponents(bool withGems, std::optional<std::string> stateBefore) {
    opponentsValid = false;
    // If no answer comes, the player can try again after this minute.
    opponentsAwaitedUntil = clock.Time() + MinuteMs;
    selectedOpponent = -1;
    Pb::Messages::C2S_PvPRefreshOpponents request;
    request.SeasonId = PvPSeasonId().StringValue();
    request.WithGems = withGems;
    request.Time = Now();
    SendChange(std::move(stateBefore), std::move(request));
    Post(std::make_shared<PvPRefreshOpponentsEvent>());
}

Routine PvPEngine::PvPUpdateOpponents(const PvPOpponentsUpdatedAction& action) {
    UpdateActivePvPSeason(action.Season);
    // UpdateActivePvPSeason returns early when the action has no season, so the wait is ended here
    // in that case too.
    opponentsValid = true;
    opponentsAwaitedUntil = 0;
    // RefreshPvPSeason may have found the chosen opponent again in the new list; after a refresh
    // the choice is dropped all the same.
    selectedOpponent = -1;
    co_yield std::make_shared<PvPOpponentsUpdatedEvent>();
}

}
