/*
 * Turns a hero of the highest level into its next form, paid for with gold, two currencies and
 * groups of sacrificed heroes. TryEvolve is the way in: it runs the checks in a fixed order, and
 * the first that fails posts its message and ends the attempt before anything has changed. After
 * that the hero leaves the parties it would overload, the prices are taken, EvolveHero changes the
 * collection, and one request goes out with the state from before the payment.
 */
#include "engine/rules/heroes/evolution_engine.h"

#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/hero_data.h"
#include "engine/game/metagame.h"
#include "engine/messages/game_events.h"
#include "engine/player/hero.h"
#include "engine/player/hero_collection.h"
#include "engine/player/party.h"
#include "engine/player/player.h"
#include "engine/rules/arena/pvp_engine.h"
#include "engine/rules/events/achievement_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/heroes/party_engine.h"
#include "engine/rules/heroes/sacrifices.h"
#include "engine/rules/map/maze_engine.h"
#include "protocol/messages.h"

#include <algorithm>
#include <stdexcept>

namespace Qor::Engine {

// --- whether it can ---

std::shared_ptr<InfoEvent> EvolutionEngine::WhyNotEvolve(const Hero& hero, const SacrificeGroups& sacrifices) const {
    // Null means that nothing stands in the way. The test for a next form also protects later
    // code: NextFormCost and EvolveHero dereference TryGetNextFormData without looking.
    if (!hero.IsMaxLevel()) return Info("Evolve_HeroLevelInsufficient");
    if (!hero.TryGetNextFormData()) return Info("Evolve_HeroNot_Evolvable");
    auto refusal = WhyNotSacrifices(metagame, hero.HeroData().EvolveMaterials, sacrifices, SacrificeUse::Evolution, hero.Id);
    return refusal ? Info(refusal->Notification, refusal->Variables) : nullptr;
}

// Reports only the first shortage, gold before the currencies, and names the amount that is
// lacking: a price of 500 with 320 held gives 180. Holding exactly the price is enough.
std::shared_ptr<InfoEvent> EvolutionEngine::WhatIsMissing(const Hero& hero) const {
    const std::tuple<std::string_view, int32_t, int32_t> prices[] = {
        {"Evolve_NotEnoughGold", hero.EvolveCost(), player.Gold()},
        {"Evolve_NotEnoughCurrency", hero.EvolveCurrencyCost(), player.EvolveCurrency()},
        {"Evolve_NotEnoughPremiumCurrency", hero.PremiumEvolveCurrencyCost(), player.PremiumEvolveCurrency()},
    };
    for (auto& [notification, price, held] : prices)
        if (held < price) return Info(notification, {std::to_string(price - held)});
    return nullptr;
}

// --- its parties: the next form costs more of their size ---

static int32_t NextFormCost(const QorConfig& conf, const Hero& hero) { return conf.heroes.At(*hero.TryGetNextFormData()).Cost; }

// Compares with the cost after evolving. A hero going from 12 to 18 adds 6, so with a limit of 100
// a party of 95 is overloaded at 101, while one of 94 just fits. Parties without the hero are
// passed over. The result holds copies, so LeaveParties can edit the real parties while it loops.
std::vector<Party> EvolutionEngine::OverloadedParties(const Hero& hero, const std::vector<Party>& parties) const {
    std::vector<Party> overloaded;
    int32_t increase = NextFormCost(conf, hero) - hero.Cost();
    for (auto& party : parties)
        if (party.Contains(hero.Id) && party.Cost() + increase > player.MaxPartySize()) overloaded.push_back(party);
    return overloaded;
}

// No defence party gives an empty list, so OverloadedParties needs no special case for it.
static std::vector<Party> DefenceParty(PvPEngine& pvp) { return pvp.HasPvpParty() ? std::vector{pvp.PvpParty()} : std::vector<Party>(); }

// Has to run while the hero still has its old form, since the increase is the next form's cost
// less the present one. It deals with normal parties and the defence party, not with those of the
// maze.
void EvolutionEngine::LeaveParties(const Hero& hero) {
    auto& parties = *metagame.PartyEngine;
    for (auto& party : OverloadedParties(hero, parties.Parties())) {
        parties.BeginPartyEdit(party);
        parties.TryRemoveFromParty(PartyType::Normal, hero.Id);
        // The hero just removed may have been the leader, so one is settled before the party is
        // confirmed.
        parties.ForcePartyLeader(PartyType::Normal);
        parties.ConfirmParty(PartyType::Normal);
    }
    auto& pvp = *metagame.PvPEngine;
    if (OverloadedParties(hero, DefenceParty(pvp)).empty()) return;
    pvp.BeginPvpPartyEdit();
    pvp.TryRemoveFromPvpParty(hero.Id);
    pvp.ForcePvPPartyLeader();
    pvp.ConfirmPvpParty();
}

// --- evolving ---

void EvolutionEngine::EvolveHero(Hero& hero, const SacrificeGroups& sacrifices, const Econ& econ) {
    // The sacrifices go first, so the collection counts reported further down no longer include
    // them.
    auto& heroes = player.HeroCollection();
    for (auto& group : sacrifices)
        for (auto& sacrifice : group) heroes.RemoveHero(sacrifice, econ);

    // The old form's data and level are taken before Evolve, as the metrics and trait achievements
    // below still need them; HeroData is asked again afterwards for the new form.
    auto& old = hero.HeroData();
    int32_t oldLevel = hero.Level;
    hero.Evolve(*hero.TryGetNextFormData());
    metagame.PartyEngine->RefreshLeaderSkills();                            // he may lead a party
    auto& evolved = hero.HeroData();

    auto& metrics = callbacks.Metrics();
    // Metrics see an evolution as one card lost and one gained. The hero itself never leaves the
    // collection, so the general count is lowered by hand for the loss: with 40 heroes left, the
    // sink reports 39 and the source 40.
    metrics.TrackEconSink(Currency::Cards(old.Id, hero.Id, oldLevel, old.Stars), 1, heroes.GetCollectedHeroCount(old.Id), econ);
    metrics.TrackEconSink(Currency::CardsGeneric(hero.Id, oldLevel, old.Stars), 1, heroes.CollectedHeroCount() - 1, econ);
    metrics.TrackProgressionCard(econ.Source, econ.Action, evolved.Id, {0, hero.Experience, 0, hero.Level}, hero.Id,
                                 evolved.Stars - old.Stars, evolved.Stars);
    metrics.TrackActivity("character_progression", "");
    metrics.TrackEconSource(Currency::Cards(evolved.Id, hero.Id, hero.Level, evolved.Stars), 1, heroes.GetCollectedHeroCount(evolved.Id),
                            econ);
    metrics.TrackEconSource(Currency::CardsGeneric(hero.Id, hero.Level, evolved.Stars), 1, heroes.CollectedHeroCount(), econ);

    auto progress = [&](const std::string& family) { metagame.AchievementEngine->ProgressAllValid(family, 1, econ.Source, econ.Action); };
    progress("Evolutionist");
    progress(Format("Evolve{0}Hero", evolved.Elements));
    progress(Format("Evolve{0}Hero", evolved.Stars));
    progress(Format("Evolve{0}{1}Hero", evolved.Stars, evolved.Elements));
    // The traits are those of the old form but the stars those of the new one: evolving from 4 to
    // 5 stars counts towards the families that begin with Evolve5.
    for (auto trait : GetFlags(old.Traits)) {
        progress(Format("EvolveHeroTrait{0}", trait));
        progress(Format("Evolve{0}HeroTrait{1}", evolved.Stars, trait));
    }
    player.MarkCodexHeroOwned(evolved.Id);
}

// The callback runs only after a completed evolution, so a caller can't tell success from a
// refusal by the true that both return.
bool EvolutionEngine::TryEvolve(const HeroId& id, const SacrificeGroups& sacrifices, std::function<void()> callback,
                                bool forcePartyRemove) {
    // HeroEngine also knows heroes that aren't the player's, so finding the hero there would not
    // prove ownership.
    if (!player.HeroCollection().HasHero(id)) throw std::invalid_argument(Format("The player has no hero '{0}'.", id));
    auto& hero = metagame.HeroEngine->GetHero(id);
    auto scope = callbacks.UseTrackingInstance(TrackingInstance::hero_evolve);
    if (auto refusal = WhyNotEvolve(hero, sacrifices)) return Post(refusal), true;
    // Holds even with forcePartyRemove, because LeaveParties can't take a hero out of a maze
    // party.
    if (!OverloadedParties(hero, metagame.MazeEngine->Parties()).empty()) return Refuse("Evolve.MazePartySizeLimitWarning"), false;
    if (!forcePartyRemove) {
        auto overloaded = OverloadedParties(hero, metagame.PartyEngine->Parties());
        std::ranges::move(OverloadedParties(hero, DefenceParty(*metagame.PvPEngine)), std::back_inserter(overloaded));
        if (!overloaded.empty()) {
            // Looks at the first overloaded party only. If the hero is its sole member and the
            // next form alone exceeds the limit, say 30 against 25, the player gets a plain
            // refusal instead of the offer to remove it.
            bool isAlone = std::ranges::all_of(overloaded[0], [&](auto& member) { return member.IsEmpty() || member == id; });
            if (isAlone && NextFormCost(conf, hero) > player.MaxPartySize()) return Refuse("Evolve.PartySizeLimitWarningNoHeroes"), false;
            auto warning = Info("Evolve.PartySizeLimitWarning");
            // Agreeing to the warning starts over with the flag set, which skips this block but
            // repeats the other checks. The arguments are captured by value because the caller's
            // references may be gone by then.
            warning->Calls.push_back([this, id, sacrifices, callback] { TryEvolve(id, sacrifices, callback, true); });
            return Post(warning), false;
        }
    }
    // Comes before LeaveParties, so a player who can't pay keeps the parties as they are.
    if (auto missing = WhatIsMissing(hero)) return Post(missing), true;

    if (forcePartyRemove) LeaveParties(hero);
    // Taken after the parties were edited, so this request's starting state already has the hero
    // out of them.
    auto before = player.StateBefore();
    Econ econ{TrackingSource::card_menu, "card_evolve", hero.HeroDataId.StringValue(), TargetCategory::card};
    // WhatIsMissing has compared these same prices with what the player holds, so the results
    // aren't looked at. They are paid before EvolveHero, as the costs are read from the hero in
    // its present form.
    player.TryConsumeGold(hero.EvolveCost(), econ);
    player.TryConsumeEvolveCurrency(hero.EvolveCurrencyCost(), econ);
    player.TryConsumePremiumEvolveCurrency(hero.PremiumEvolveCurrencyCost(), econ);
    EvolveHero(hero, sacrifices, econ);
    EngineLog.Debug("Evolve success!");
    Pb::Messages::C2S_HeroEvolve request;
    request.HeroId = id.StringValue();
    request.Sacrifices = SacrificesForServer(sacrifices);
    SendChange(std::move(before), std::move(request));
    callback(); // it may send requests of its own
    return true;
}

}
