/*
 * Plays through a dungeon that the player has already completed, at a cost in energy and loot
 * tickets instead of a fight. TrySimulateDungeon checks the conditions, takes the cost and has
 * Simulate give the rewards, all before the server is told. The result and the caller's callback
 * then wait in PendingServer until SimulateDungeonResponse lets them go, so only one simulation
 * can wait at a time.
 */
#include "engine/rules/map/simulation_engine.h"

#include "core/log.h"
#include "engine/battle/battle_engine.h"
#include "engine/battle/dungeon_rewards.h"
#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/config/event_data.h"
#include "engine/config/globals.h"
#include "engine/config/product_data.h"
#include "engine/foundation/arithmetic.h"
#include "engine/game/game_exts.h"
#include "engine/game/game_flow.h"
#include "engine/game/metagame.h"
#include "engine/messages/game_events.h"
#include "engine/player/hero.h"
#include "engine/player/player.h"
#include "engine/rules/events/config_event_engine.h"
#include "engine/rules/events/event_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/map/dungeon_engine.h"
#include "engine/rules/shop/shop_engine.h"
#include "protocol/messages.h"

#include <algorithm>

namespace Qor::Engine {

bool SimulationEngine::TryUnlockSimulation(const std::vector<DungeonId>& dungeons) {
    auto isFinished = [&](const DungeonId& id) { return metagame.DungeonEngine->HasFinished(id); };
    // Needs a loot ticket in hand and at least one finished dungeon among those given; an empty
    // list therefore unlocks nothing.
    if (player.SimulationUnlocked() || player.LootTickets() == 0 || std::ranges::none_of(dungeons, isFinished)) return false;
    auto before = player.StateBefore();
    player.UnlockSimulation();
    SendChange(std::move(before), Pb::Messages::C2S_UnlockSimulation());
    return true;
}

// Only what was won without continues. The maze, the arena and guild bosses are always fought.
bool SimulationEngine::CanBeSimulated(const DungeonId& id) const {
    // The dungeon stays null while simulation is locked, so the null test below covers both that
    // and an unknown id.
    auto* dungeon = player.SimulationUnlocked() ? metagame.DungeonEngine->TryGetDungeon(id) : nullptr;
    return dungeon && dungeon->State == DungeonState::Completed && !dungeon->Data->IsPvPDungeon() && !dungeon->Data->IsGuildBossDungeon &&
           !dungeon->Data->IsMazeDungeon;
}

bool SimulationEngine::TrySimulateDungeon(const DungeonId& id, std::function<void()> callback, ScreenType exitScreen) {
    // No notification here; the refusals further down post an event that tells the player why.
    if (!CanBeSimulated(id)) return false;
    auto& globals = *conf.globals;
    auto& dungeon = conf.dungeons.At(id);
    auto refuse = [&](std::shared_ptr<InfoEvent> why) {
        Post(std::move(why));
        return false;
    };
    if (!metagame.EventEngine->HasEnoughEventEntries(id)) {
        EngineLog.Debug("Not enough event entries left to simulate dungeon {0}!", id);
        return refuse(game.Flow().NoEntriesLeft(id, true));
    }
    // Taken before energy, tickets and rewards change, since SendChange needs the state from
    // before all of them.
    auto before = player.StateBefore();
    // Rounded up in the game's favour: a price of 7 at 50 percent costs 4 energy.
    int32_t energy = CeilPercentage(metagame.DungeonEngine->PriceOf(dungeon).Total(), globals.LootTicketEnergyCostPercentage);
    int32_t tickets = globals.DungeonLootTicketCost;
    bool enoughTickets = player.LootTickets() >= tickets, bundled = globals.EnergyLootTicketsBundled;
    // When energy and tickets are bundled, a lack of either leads to the same offer, which then
    // includes tickets. Otherwise energy is asked for first, and missing tickets get their own
    // offer below.
    if (player.Energy() < energy || (bundled && !enoughTickets))
        return refuse(game.Flow().EnergyRequired(id, energy, bundled ? globals.LootTicketsRefillAmount : 0, true));
    if (!enoughTickets) return refuse(LootTicketsRequired(id, energy));

    Econ econ{TrackingSource::challenge, "dungeon_simulate", id.StringValue(), TargetCategory::challenge};
    // Both amounts were checked above, so the results of the two calls are not looked at.
    player.TryConsumeEnergy(energy, econ);
    player.TryConsumeLootTickets(tickets, econ);
    auto finished = Simulate(dungeon);
    finished->ExitScreen = exitScreen;
    // Set before the request goes out, so that the answer finds both.
    metagame.PendingServer.SimulationAction = std::move(callback);
    metagame.PendingServer.SimulationEvent = finished;

    Pb::Messages::C2S_SimulateDungeon request;
    request.DungeonId = id.StringValue();
    request.Time = Now();
    auto& running = *metagame.ConfigEventEngine;
    // The ids of the events active now go along with the request. Simulate has just used the
    // double experience event in the same call.
    if (auto* event = running.GetActiveDoubleXpEvent()) request.DoubleExpConfigEventId = event->Id;
    if (auto* event = running.GetActiveChestRarityEvent()) request.ChestRarityConfigEventId = event->Id;
    if (auto* event = running.GetActiveHalfEnergyEvent()) request.HalfEnergyConfigEventId = event->Id;
    SendChange(std::move(before), std::move(request));
    return true;
}

std::shared_ptr<InfoEvent> SimulationEngine::LootTicketsRequired(const DungeonId& dungeon, int32_t energyCost) const {
    auto& shop = *metagame.ShopEngine;
    // A player who has never bought a refill gets a text of its own, with the same values.
    auto event = Info(player.LootTicketRefillsBought() == 0 ? "LootTicketsRequiredFirst" : "LootTicketsRequired",
                      {shop.LootTicketRefillPrice(), player.Energy(), energyCost, conf.globals->LootTicketsRefillAmount,
                       shop.GemCost(ShopDataId("LootTickets")), game.Flow().TimeUntilRefillPriceReset()});
    // The dungeon id is copied because the event outlives this call; the game is held by reference
    // and has to outlive the event.
    event->Calls = {[&game = game, dungeon] { GameExts::ShopBuyLootTickets(game, dungeon); }};
    return event;
}

static std::string DescribeHeroes(const DungeonRewards& rewards, const HeroEngine& heroes) {
    std::string text;
    // Needs a capture index for each hero; at() throws if one is missing.
    for (size_t i = 0; i < rewards.Heroes().size(); i++)
        text += Format("\n{0} ({1})", rewards.CaptureIndices().at(i), heroes.GetHero(rewards.Heroes()[i]).Name());
    return text;
}

// The whole run, with the noise that it would have had.
std::shared_ptr<NormalDungeonFinishedEvent> SimulationEngine::Simulate(const DungeonData& dungeon) {
    auto run = game.Flow().MakeRun(dungeon);
    auto battle = game.Flow().MakeBattle(run);
    auto finished = std::make_shared<NormalDungeonFinishedEvent>();
    finished->DungeonId = dungeon.Id;
    finished->DungeonRewards = battle->SimulateDungeon();
    // A simulation cannot be lost: it counts as won whatever happens in the battle.
    finished->Won = finished->Simulation = finished->AdBoostAvailable = true;
    auto& rewards = *finished->DungeonRewards;
    auto heroes = DescribeHeroes(rewards, *metagame.HeroEngine);
    // An ExpGain of 40 becomes 80 while a double experience event is active.
    int32_t experience = metagame.ConfigEventEngine->GetActiveDoubleXpEvent() ? 2 * dungeon.ExpGain : dungeon.ExpGain;
    game.Flow().GiveDungeonRewards(dungeon.Id, rewards, experience, "dungeon_simulate");
    // Draws from the noise of the same run that the battle was made from.
    game.Flow().GiveDungeonChest(dungeon, *finished, true, *run.Noise);     // never the one-time chest
    player.IncrementRunningDungeonId();
    // Counts against the entries that TrySimulateDungeon checks before the next simulation.
    metagame.EventEngine->IncrementEventDungeonEntries(dungeon.Id);
    EngineLog.Debug("Simulation Complete ({0})\nGold: {1}, Exp: {2} \nHeroes: {3}", dungeon.Id, rewards.TotalGold(), rewards.Experience,
                    heroes);
    return finished;
}

Routine SimulationEngine::SimulateDungeonResponse(const Engine::SimulateDungeonResponse&) {
    // Both are taken out before the callback runs, so a callback that starts another simulation
    // can store its own without losing them here. The callback comes first, then the event with
    // the result. An answer with nothing waiting does nothing.
    auto callback = std::exchange(metagame.PendingServer.SimulationAction, nullptr);
    auto finished = std::exchange(metagame.PendingServer.SimulationEvent, nullptr);
    if (callback) callback();
    if (finished) Post(finished);
    co_return;
}

}
