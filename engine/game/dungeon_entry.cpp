/*
 * Takes the player from asking for a dungeon to the end of its battle. TryEnterDungeon checks the
 * parties and stores the id in CurrentDungeonId of the dungeon engine; EnterDungeonRoutine reads
 * it back and carries one Run through reminders, payment and the setup of the battle. Reminders
 * and payments answer with an event to show or with null to go on, so the first refusal ends the
 * way in. Payments first change the player and then send the matching request. The battle's own
 * routine is stepped afterwards, and its finish event is settled by FinishRoutine before it is
 * passed on.
 */
#include "core/log.h"
#include "engine/battle/battle_engine.h"
#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/config/event_data.h"
#include "engine/config/globals.h"
#include "engine/config/hero_data.h"
#include "engine/config/product_data.h"
#include "engine/config/tutorial_data.h"
#include "engine/foundation/str.h"
#include "engine/game/game_exts.h"
#include "engine/game/game_flow.h"
#include "engine/game/metagame.h"
#include "engine/messages/game_events.h"
#include "engine/player/friend.h"
#include "engine/player/hero.h"
#include "engine/player/player.h"
#include "engine/rules/arena/pvp_engine.h"
#include "engine/rules/events/achievement_engine.h"
#include "engine/rules/events/config_event_engine.h"
#include "engine/rules/events/event_engine.h"
#include "engine/rules/guild/guild_boss_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/heroes/party_engine.h"
#include "engine/rules/map/dungeon_engine.h"
#include "engine/rules/map/maze_engine.h"
#include "engine/rules/shop/shop_engine.h"
#include "protocol/messages.h"

namespace Qor::Engine {

GameFlow::Run::Run(const DungeonData& dungeon, bool isTutorial) : Dungeon(dungeon), Party(dungeon.PartyKind()), IsTutorial(isTutorial) {}

GameFlow::Run GameFlow::MakeRun(const DungeonData& dungeon) const {
    if (dungeon.Rooms.empty()) throw std::invalid_argument(Format("The dungeon '{0}' has no rooms.", dungeon.Id));      // before it is paid for
    auto& tutorial = conf.tutorialGlobals->TutorialDungeonIds;
    Run run(dungeon, std::ranges::find(tutorial, dungeon.Id) != tutorial.end());
    // Noted once for the whole run: the maze payment, the battle setup and the report of the
    // heroes all read this index.
    run.PartyIndex = metagame.PartyEngine->GetCurrentPartyIndex(run.Party);
    return run;
}

// --- asking to enter ---

bool GameFlow::PartyFits(const Party& party, std::string_view refusal, std::vector<Value> variables) {
    // A cost equal to the limit still fits. Refuse is called here, so callers only have to pass
    // the false on.
    if (party.Cost() <= player.MaxPartySize()) return true;
    Refuse(refusal, std::move(variables));
    return false;
}

// The defence party must be sound before any dungeon, since others may attack meanwhile.
bool GameFlow::PvPPartyReady() {
    auto& party = metagame.PvPEngine->PvpParty();
    if (!PartyFits(party, "PvPParty.TooLarge.Battle")) return false;
    // The leader is asked for only once the party is known to have heroes; the refusal below makes
    // the same distinction again.
    if (!party.IsEmpty() && !party.Leader().IsEmpty()) return true;
    Refuse(party.IsEmpty() ? "PvPParty.Empty.Battle" : "PvPParty.NoLeader.Battle");
    return false;
}

// True means that CurrentDungeonId now names the dungeon; nothing is paid or started yet. The
// party checks give the player a reason when they fail, while an empty id, an unknown dungeon or a
// forbidden entry just answers false.
bool GameFlow::TryEnterDungeon(const DungeonId& dungeon) {
    EngineLog.Debug("EnterDungeon {0}", dungeon);
    if (dungeon.IsEmpty()) return false;
    int32_t number = 0;
    // All parties must fit, not just the one that will fight. The number is raised before use, so
    // a refusal over the second party carries 2.
    for (auto& party : metagame.PartyEngine->Parties())
        if (!PartyFits(party, "Party.TooLarge.Battle", {++number})) return false;
    if (metagame.PvPEngine->PvPUnlocked() && !PvPPartyReady()) return false;

    auto& current = metagame.DungeonEngine->CurrentDungeonId;
    auto* data = conf.dungeons.Find(dungeon);
    if (!data) return false;
    // PvP needs both a selected opponent and leave to start, and a maze asks its own engine. For
    // the other kinds the current dungeon must be empty, so a second request is turned down while
    // one is still set; PvP and maze entries replace it.
    bool allowed = data->IsPvPDungeon() ? metagame.PvPEngine->GetSelectedPvPOpponentInfo() && metagame.PvPEngine->CanStartPvPBattle()
                   : data->IsMazeDungeon ? metagame.MazeEngine->CanEnterMazeDungeon()
                                         : current.IsEmpty();
    if (allowed) current = dungeon;
    return allowed;
}

// --- the way in ---

static bool HasHeroes(const std::vector<HeroId>& heroes) {
    // Parties may hold empty ids, so a list with entries can still have nobody to fight.
    return std::ranges::any_of(heroes, [](auto& hero) { return !hero.IsEmpty(); });
}

// Expects CurrentDungeonId to be set as TryEnterDungeon leaves it. The empty party, the reminders
// and the missing opponent come before Pay, so that none of them costs the player energy. Each
// check runs only while there is no refusal, which means the player sees one reason at a time.
Routine GameFlow::EnterDungeonRoutine() {
    Run run = MakeRun(conf.dungeons.At(metagame.DungeonEngine->CurrentDungeonId));

    std::shared_ptr<GameEvent> refusal;
    if (!HasHeroes(metagame.PartyEngine->GetCurrentParty(run.Party).Heroes())) refusal = Info("Dungeon.PartyEmpty");
    if (!refusal && !run.IsTutorial) refusal = Reminder(run);
    if (!refusal && run.Party == PartyType::PvP && !metagame.PvPEngine->GetSelectedPvPOpponentInfo())
        refusal = std::make_shared<PvPFailedToEnterBattleEvent>();          // new opponents have come meanwhile
    if (!refusal) refusal = Pay(run);
    if (!refusal && run.Party == PartyType::PvP) {
        co_yield std::make_shared<PvPEnteringBattleEvent>();
        // PayPvP has only sent the request, so the battle's data is not there yet. If PvpBattle is
        // still unset after the wait, the run ends before anything is marked as a battle.
        co_await WaitForPvPBattle(run);
        if (!run.PvpBattle) refusal = std::make_shared<PvPFailedToEnterBattleEvent>();
    }
    if (refusal) {
        co_yield refusal;
        co_return;
    }
    // Cleared only when the way in has succeeded. Until then the flags must survive a refusal,
    // because the next attempt relies on them to get past the reminder that the player waved away;
    // clearing them here makes the reminders come again for the next dungeon.
    ignoreNoReinforcements = ignoreNoItems = ignoreMazePartyLock = false;
    inBattle = true;
    // PayNormal takes no energy from a tutorial run, so there is no change to announce.
    if (!run.IsTutorial) co_yield EnergyPaid(run);

    StartBattle(run);
    auto battle = game.battle->DungeonRoutine();
    // Stepped by hand instead of awaited, so that each value can be looked at before it goes on to
    // the client.
    while (battle.Step()) {
        Yielded value = battle.Take();
        auto* event = std::get_if<std::shared_ptr<GameEvent>>(&value);
        // The event pointer looks into value and is null for other kinds of yield, so it must be
        // read before value is moved away below. A finish event is settled first and yielded
        // afterwards: by then it has been filled with the chest, the experience and the wish to
        // wait for an invitation.
        if (auto finished = event ? std::dynamic_pointer_cast<BaseDungeonFinishedEvent>(*event) : nullptr) {
            EngineLog.Debug("Dungeon Finished!");
            co_await FinishRoutine(run, finished);
        }
        co_yield std::move(value);
    }
    game.battle = nullptr;
}

// --- reminders, which the player may wave away ---

std::shared_ptr<InfoEvent> GameFlow::AskToGoOn(std::string_view notification, bool GameFlow::*ignore) {
    // Null means there is nothing to ask, and the entry goes on as if the player had agreed.
    if (!game.TryGetNotificationData(NotificationDataId(notification))) return nullptr;    // the server may not know it
    auto event = Info(notification);
    auto dungeon = metagame.DungeonEngine->CurrentDungeonId;
    // The first call is the player's consent. It may run long after this method has returned, so
    // the dungeon and the member pointer are captured by value. The id is put back in case it has
    // been cleared meanwhile, and the flag lets the next attempt skip this reminder.
    event->Calls.push_back([=, this] {
        auto& current = metagame.DungeonEngine->CurrentDungeonId;
        if (!current.IsEmpty() && current != dungeon) return;               // the player has gone elsewhere meanwhile
        current = dungeon;
        this->*ignore = true;
    });
    // The second call declines and withdraws any earlier consent, so the question comes up again.
    event->Calls.push_back([=, this] { this->*ignore = false; });
    return event;
}

// Asks one question at a time, the first that applies. Each flag silences only its own question,
// so a player who goes on without reinforcement can still be reminded of the items at the next
// attempt.
std::shared_ptr<InfoEvent> GameFlow::Reminder(const Run& run) {
    std::shared_ptr<InfoEvent> reminder;
    if (run.Party == PartyType::Normal && !ignoreNoReinforcements && metagame.PartyEngine->PartyFriendHero.IsEmpty() &&
        !metagame.DungeonEngine->HasFinished(Milestones::PlaysWithoutReinforcement))
        reminder = AskToGoOn("Dungeon.NoReinforcement", &GameFlow::ignoreNoReinforcements);

    auto free = std::ranges::count_if(player.EquippedItems(), [](auto& item) { return item.IsEmpty(); });
    // Items owned minus items worn. Were there 6 slots with 2 free, 4 items would be worn, and 5
    // owned would leave 1 to equip, enough for the reminder; with 4 owned there is nothing to
    // suggest. The cast keeps the subtraction signed.
    auto unused = int64_t(player.UniqueItems().size()) - (Player::ItemSlots - free);
    if (!reminder && run.Party != PartyType::PvP && !ignoreNoItems && free > 0 && unused > 0)
        reminder = AskToGoOn("Dungeon.NoItems", &GameFlow::ignoreNoItems);

    // PayMaze locks the party, so the question has to come before the payment. Once the party is
    // locked there is nothing left to ask.
    if (!reminder && run.Party == PartyType::Maze && !ignoreMazePartyLock && !metagame.MazeEngine->CurrentParty().Locked)
        reminder = AskToGoOn("Dungeon.MazePartyLock", &GameFlow::ignoreMazePartyLock);
    return reminder;
}

// --- the price: each answers with the refusal, or null once it is paid ---

std::shared_ptr<InfoEvent> GameFlow::Pay(Run& run) {
    // Has to be set before the branches, which all read it, as do EnergyPaid and TrackStart later.
    run.EnergyCost = metagame.DungeonEngine->PriceOf(run.Dungeon).Total();
    switch (run.Party) {
    case PartyType::GuildBoss: return PayGuildBoss(run);
    case PartyType::PvP: return PayPvP(run);
    case PartyType::Maze: return PayMaze(run);
    default: return PayNormal(run);
    }
}

using BuyEnergy = void(QorGame& game, const ProductId& product, const DungeonId& dungeon, bool showFeedback);
// Gives a refusal two choices: the first call buys the product, the second opens the shop at the
// given group. Without a product both lead to the shop and the gem amount is shown as 0.
static std::shared_ptr<InfoEvent> OfferEnergy(std::shared_ptr<InfoEvent> event, QorGame& game, const ProductData* product,
                                              std::string_view shop, BuyEnergy& buy) {
    event->AdditionalDescriptions = {{"GemAmount", Format("{0}", product ? product->PriceGems : 0)}};
    auto visit = std::make_shared<GoToShopEvent>();
    visit->TargetGroup = shop;
    std::function<void()> goToShop = [&game, visit] { game.Events().Post(visit); };
    event->Calls = {goToShop, goToShop};                                    // there is no pack to buy at once
    // The product is only borrowed for the length of this call, so its id is copied, along with
    // the dungeon that is current now, for a purchase that may happen much later.
    if (product)
        event->Calls[0] = [&game, &buy, id = product->Id, dungeon = game.Metagame().DungeonEngine->CurrentDungeonId] {
            buy(game, id, dungeon, false);
        };
    return event;
}

std::shared_ptr<InfoEvent> GameFlow::PayGuildBoss(Run& run) {
    if (metagame.GuildBossEngine->GetActiveGuildBossEvent().IsEmpty()) return Info("GuildBoss.Hiding");        // it has gone meanwhile
    // Must be taken before the energy is consumed, since SendChange is given the state from before
    // the change together with the request. The other payments keep the same order.
    auto before = player.StateBefore();
    if (!player.TryConsumeGuildBossEnergy(run.EnergyCost, TrackingSource::battle, "enter_guildboss")) {
        // Only the shortfall is looked for: at a cost of 3 with 1 left, the product should cover
        // 2.
        auto product = metagame.ShopEngine->FindBestProductForBossEnergy(run.EnergyCost - player.GuildBossEnergy());
        int32_t pack = product ? product->RewardBossEnergy : 0;
        return OfferEnergy(Info("GuildBossEnergyRequired", {player.GuildBossEnergy(), pack, run.EnergyCost}), game, product.get(),
                           "Chaos Energy", GameExts::ShopBuyGuildBossEnergy);
    }
    Pb::Messages::C2S_GuildBossDungeonEnterPayment request;
    request.EventId = player.ActiveGuildBossEventId().StringValue();
    request.UseFriend = !metagame.PartyEngine->PartyFriendHero.IsEmpty();
    request.Time = Now();
    SendChange(std::move(before), std::move(request));
    return nullptr;
}

std::shared_ptr<InfoEvent> GameFlow::PayPvP(Run& run) {
    auto& pvp = *metagame.PvPEngine;
    auto before = player.StateBefore();
    if (!player.TryConsumePvPEnergy(run.EnergyCost, TrackingSource::battle, "enter_pvp")) {
        auto product = metagame.ShopEngine->FindBestProductForPvPEnergy(run.EnergyCost - player.PvPEnergy());
        int32_t pack = product ? product->RewardPvPEnergy : 0;
        return OfferEnergy(Info("PvPEnergyRequired", {player.PvPEnergy(), pack, run.EnergyCost}), game, product.get(), "PvP Energy",
                           GameExts::ShopBuyPvPEnergy);
    }
    // EnterDungeonRoutine has made sure that an opponent is selected, so it can be dereferenced
    // for the request. Opponent and party power are kept in the run because MakeBattle needs them
    // after the wait.
    run.PvpOpponent = pvp.GetSelectedPvPOpponentInfo();
    run.PvpPartyPower = pvp.PvPGetPartyPower();
    Pb::Messages::C2S_PvPBattleStart request;
    request.OpponentId = run.PvpOpponent->PlayerId;
    request.SeasonId = pvp.PvPSeasonId().StringValue();
    request.Winstreak = pvp.PvPWinStreak();
    request.WinstreakUpdated = pvp.PvPWinStreakLastUpdated();
    request.Party = std::make_shared<Pb::Game::PartyState>();
    for (auto& hero : metagame.PartyEngine->GetCurrentParty(PartyType::PvP)) request.Party->Heroes.push_back(hero.StringValue());
    request.DungeonId = run.Dungeon.Id.StringValue();
    request.Time = Now();
    SendChange(std::move(before), std::move(request));
    return nullptr;
}

std::shared_ptr<InfoEvent> GameFlow::PayMaze(Run& run) {
    auto& maze = *metagame.MazeEngine;
    // The maze must still be valid and must also contain this dungeon, or an id left from another
    // maze would be paid for.
    bool isOpen = maze.IsCurrentMazeValid() && !maze.GetDungeonSectionId(maze.GetCurrentMazeId(), run.Dungeon.Id).IsEmpty();
    if (!isOpen) return Info("Maze.EndingOrEnded");                         // it has ended while the player was asked
    auto before = player.StateBefore();
    if (!player.TryConsumeEnergy(run.EnergyCost, {TrackingSource::battle, "enter_maze"}))
        return EnergyRequired(run.Dungeon.Id, run.EnergyCost, conf.globals->LootTicketsRefillAmount, false);

    metagame.PartyEngine->LockCurrentMazeParty();
    auto& party = maze.Parties().at(size_t(maze.CurrentPartyIndex()));
    // The health is measured only the first time a party enters; later runs go on with what is
    // stored, which MakeBattle hands to the battle as the combined health. A maximum of 0 counts
    // as unset and takes the health just found. Both must be in place before the parties are saved
    // and the request is filled.
    if (party.Health == Party::NotMeasured) party.Health = metagame.HeroEngine->GetTotalHealth(PartyType::Maze, false);
    if (party.MaxHealth == 0) party.MaxHealth = party.Health;
    maze.SaveParties();

    Pb::Messages::C2S_MazeDungeonEnter request;
    request.MazeId = maze.GetCurrentMazeId().StringValue();
    request.PartyIndex = run.PartyIndex;
    request.PartyHealth = party.Health;
    request.DungeonId = run.Dungeon.Id.StringValue();
    if (auto* event = metagame.ConfigEventEngine->GetActiveHalfEnergyEvent()) request.ConfigEventId = event->Id;
    request.Time = Now();
    SendChange(std::move(before), std::move(request));
    metagame.AchievementEngine->ProgressAllValid("MazeRunner", 1, TrackingSource::battle, "enter_dungeon");
    return nullptr;
}

std::shared_ptr<InfoEvent> GameFlow::PayNormal(Run& run) {
    auto before = player.StateBefore();
    // Checked before the energy is touched, so a dungeon without entries left costs nothing. The
    // entry itself is counted only when the dungeon is finished.
    if (!metagame.EventEngine->HasEnoughEventEntries(run.Dungeon.Id)) return NoEntriesLeft(run.Dungeon.Id, false);
    // For a tutorial the first condition already fails, so TryConsumeEnergy is not called; the
    // request is sent all the same.
    if (!run.IsTutorial && !player.TryConsumeEnergy(run.EnergyCost, {TrackingSource::battle, "enter_dungeon"}))
        return EnergyRequired(run.Dungeon.Id, run.EnergyCost,
                              conf.globals->EnergyLootTicketsBundled ? conf.globals->LootTicketsRefillAmount : 0, false);

    Pb::Messages::C2S_DungeonEnterPayment request;
    request.DungeonId = run.Dungeon.Id.StringValue();
    if (auto* event = metagame.ConfigEventEngine->GetActiveHalfEnergyEvent()) request.ConfigEventId = event->Id;
    request.Time = Now();
    SendChange(std::move(before), std::move(request));
    return nullptr;
}

std::shared_ptr<InfoEvent> GameFlow::NoEntriesLeft(const DungeonId& dungeon, bool simulation) const {
    // Without a price no further entry can be bought, and the player gets the plain refusal with
    // no purchase attached.
    auto gemCost = metagame.EventEngine->CanBuyExtraEntry(dungeon);
    if (!gemCost) return Info("Dungeon.NoEventEntriesLeft");
    auto event = Info("Dungeon.NoEventEntriesLeft.Buy", {*gemCost});
    event->Calls = {[&game = game, dungeon, simulation] { GameExts::ShopBuyEventEntry(game, EventDataId(), dungeon, simulation); }};
    return event;
}

std::string GameFlow::TimeUntilRefillPriceReset() const {
    std::string text;
    return Str::AppendFormatToTime(text, metagame, int32_t(metagame.ShopEngine->SecondsUntilRefillPriceReset()), true, false,
                                   Str::TimeFormat::TwoSignificant);
}

std::shared_ptr<InfoEvent> GameFlow::EnergyRequired(const DungeonId& dungeon, int32_t energyCost, int32_t lootTickets,
                                                    bool simulation) const {
    // A configured amount below 1 means a refill by the player's MaxEnergy: with 0 configured and
    // a maximum of 40 the message names 40, with 25 configured it names 25.
    int32_t refill =
        conf.globals->EnergyRefillAmount < 1 ? player.CurrentPlayerProgressionData().MaxEnergy : conf.globals->EnergyRefillAmount;
    // The values have no names, only positions, so a new one can't be slipped in between without
    // changing what the texts refer to.
    auto event = Info(player.RefillsBought() == 0 ? "EnergyRequiredFirst" : "EnergyRequired",
                      {metagame.ShopEngine->EnergyRefillPrice(), player.Energy(), energyCost, refill,
                       metagame.ShopEngine->GemCost(ShopDataId("FullEnergy")), lootTickets, TimeUntilRefillPriceReset()});
    event->Calls = {[&game = game, dungeon, simulation] { GameExts::ShopBuyFullEnergy(game, dungeon, simulation); }};
    return event;
}

std::shared_ptr<GameEvent> GameFlow::EnergyPaid(const Run& run) const {
    // The three events have the same two fields but are separate types; the type_identity argument
    // only picks which one to make.
    auto tell = [&]<class Event>(std::type_identity<Event>, int32_t energy) {
        auto event = std::make_shared<Event>();
        event->NewEnergy = energy;
        // A payment is a negative gift. After paying 5 out of 17, NewEnergy is 12 and EnergyGiven
        // is -5, which is why this must run after Pay.
        event->EnergyGiven = -run.EnergyCost;
        return event;
    };
    if (run.Party == PartyType::GuildBoss) return tell(std::type_identity<PlayerGuildBossEnergyChangedEvent>(), player.GuildBossEnergy());
    if (run.Party == PartyType::PvP) return tell(std::type_identity<PlayerPvPEnergyChangedEvent>(), player.PvPEnergy());
    return tell(std::type_identity<PlayerEnergyChangedEvent>(), player.Energy());
}

// --- the battle ---

// How reports name the kind of run.
std::string GameFlow::ChallengeTypeOf(const Run& run) {
    // Reached only for ids of normal, non-tutorial runs, since the kind of party and the tutorial
    // are decided first. Entries with "_portal" must equal the whole id, the others need only
    // begin it: "dung12" is campaign_normal, while "gold_portal012" matches nothing and ends as
    // events_other.
    static constexpr std::pair<std::string_view, const char*> beginnings[] = {
        {"event_evo_", "events_enchanted_forest"}, {"gold_portal01", "events_bug_paradise"}, {"gold_portal02", "events_frog_paradise"},
        {"xp_portal01", "events_ghost_paradise"},  {"xp_portal02", "events_king_paradise"},  {"dung", "campaign_normal"},
        {"night", "campaign_nightmare"},           {"hell", "campaign_hell"}};
    if (run.Party == PartyType::PvP) return "pvp_fort";
    if (run.Party == PartyType::GuildBoss) return "chaos_titan";
    if (run.Party == PartyType::Maze) return "maze";
    if (run.IsTutorial) return "tutorial";
    auto& id = run.Dungeon.Id.StringValue();
    for (auto& [beginning, type] : beginnings)
        if (beginning.find("_portal") == std::string_view::npos ? id.starts_with(beginning) : id == beginning) return type;
    return "events_other";
}

void GameFlow::UseReinforcement(const Run& run) {
    auto lender = metagame.PartyEngine->FindFriendWithHero(metagame.PartyEngine->PartyFriendHero);
    // No lender means that no borrowed hero takes part, so there is nothing to send or to count.
    if (lender.IsEmpty()) return;
    auto& metrics = callbacks.Metrics();
    if (run.Party == PartyType::GuildBoss) {
        // Here the player's own state changes, so the message goes through SendChange with the
        // state from before. The other kinds of run mark nothing on the player and send theirs
        // directly.
        auto before = player.StateBefore();
        player.MarkGuildReinforcementUsed(PlayerId(lender.StringValue()));
        SendChange(std::move(before), Pb::Messages::C2S_GuildReinforcementUsed{.FriendId = lender.StringValue()});
        metagame.AchievementEngine->ProgressAllValid("GuildReinforcement", 1, TrackingSource::titan, "challenge_complete");
        metrics.TrackSocialPlayer("use_reinforcement_titan", lender.StringValue());
        return;
    }
    dispatcher.Send(Pb::Messages::C2S_FriendsUse{.FriendId = lender.StringValue()});
    metagame.AchievementEngine->ProgressAllValid("Reinforcement", 1, TrackingSource::battle, "challenge_complete");
    auto* person = metagame.PartyEngine->GetFriend(lender);
    // A lender who can't be found counts as a stranger.
    bool isFriend = person && person->Status == FriendStatus::Friend;
    metrics.TrackSocialPlayer(isFriend ? "use_reinforcement_friend" : "use_reinforcement", lender.StringValue());
}

// The order matters: MakeBattle copies the leader and reinforcement skills into the setup, so they
// are refreshed first, and TrackStart reads game.battle, so it comes last.
void GameFlow::StartBattle(Run& run) {
    metagame.PartyEngine->RefreshLeaderSkills();
    if (metagame.PvPEngine->HasPvpParty()) metagame.PvPEngine->PvpParty().RefreshLeaderSkill();
    UseReinforcement(run);
    game.battle = MakeBattle(run);
    TrackStart(run);
}

std::shared_ptr<BattleEngine> GameFlow::MakeBattle(Run& run) const {
    auto& parties = *metagame.PartyEngine;
    auto& maze = *metagame.MazeEngine;
    auto& dungeon = run.Dungeon;
    bool isMaze = run.Party == PartyType::Maze;
    // Picked by dungeon and by the player's running dungeon number, which stays the same until a
    // dungeon is finished.
    QorNoise playerNoise = metagame.NewPlayerNoise()[dungeon.Id][player.GetRunningDungeonId()];
    // A maze run draws on noise made from the maze data and the dungeon instead. The choice is
    // stored in the run because the finish routine needs the same noise for the chest.
    run.Noise = isMaze ? MazeEngine::CreateMazeNoise(maze.GetMazeData(maze.GetCurrentMazeId()), dungeon) : playerNoise;

    // Empty and unknown heroes are left out, so BaseHeroIds can be shorter than the party and its
    // positions need not match the party's slots.
    auto isKnown = [&](const HeroId& hero) { return !hero.IsEmpty() && metagame.HeroEngine->HasHero(hero); };
    BattleSetup setup{.Noise = *run.Noise, .PlayerNoise = playerNoise};
    for (auto& hero : parties.GetFullParty(run.Party))
        if (isKnown(hero)) setup.BaseHeroIds.push_back(hero);
    if (isKnown(parties.PartyFriendHero)) setup.ReinforcementHero = parties.PartyFriendHero;
    setup.LeaderSkill = parties.GetCurrentParty(run.Party).LeaderSkill;
    setup.ReinforcementSkill = parties.ReinforcementSkill;
    setup.DungeonData = &dungeon;
    if (auto* state = metagame.DungeonEngine->GetDungeon(dungeon.Id)) setup.DungeonState = state->State;
    setup.ChallengeType = ChallengeTypeOf(run);
    setup.PartyIndex = run.PartyIndex;
    if (isMaze) setup.OverrideCombinedHealth = maze.CurrentParty().Health;
    // Set only for PvP, where EnterDungeonRoutine has waited for it. The opponent fields below are
    // copied for every kind of run and simply stay unset elsewhere.
    if (run.PvpBattle) {
        setup.PvpBattleId = run.PvpBattle->BattleId;
        setup.PvpSeasonData = run.PvpSeason;
        setup.PvpLeagueData = run.PvpLeague;
    }
    setup.PvpOpponentPlayerInfo = run.PvpOpponent;
    setup.PvpOpponentPartyPower = run.PvpPartyPower;
    return std::make_shared<BattleEngine>(game, std::move(setup));
}

void GameFlow::TrackStart(const Run& run) {
    auto& battle = *game.battle;
    // The scope needs a name to live until the method returns; as a temporary it would end before
    // the first report.
    auto scope = callbacks.UseTrackingInstance(TrackingInstance::battle_enter, battle.BattleId);
    auto& metrics = callbacks.Metrics();
    bool isGuildBoss = run.Party == PartyType::GuildBoss, isPvP = run.Party == PartyType::PvP;
    auto heroes = metagame.PartyEngine->GetFullParty(run.Party);

    ChallengeCost cost;
    // The price is booked under one kind of energy: a guild boss run for 10 reports Energy 0 and
    // ChaosEnergy 10, and a PvP run reports 0 for both. The balances are what is left after the
    // payment.
    cost.Energy = isGuildBoss || isPvP ? 0 : run.EnergyCost;
    cost.EnergyBalance = player.Energy();
    cost.ChaosEnergy = isGuildBoss ? run.EnergyCost : 0;
    cost.ChaosEnergyBalance = player.GuildBossEnergy();
    metrics.TrackChallenge(battle.DescribeChallenge(), cost);
    ForEachKnownHero(heroes, [&](const EquippedHero& hero, int32_t slot) {
        metrics.TrackEquipHeroForBattle(hero, Format("{0}", run.PartyIndex), slot);
    });
    auto defence = battle.DescribeDefence();
    if (!defence) return;
    metrics.TrackChallenge(*defence, {});
    ForEachKnownHero(metagame.PvPEngine->PvPGetOpponentParty().Heroes(), [&](const EquippedHero& hero, int32_t slot) {
        metrics.TrackEquipHeroForBattlePvpDefence(hero, slot);
    });
}

void GameFlow::ForEachKnownHero(const std::vector<HeroId>& heroes,
                                const std::function<void(const EquippedHero&, int32_t slot)>& report) const {
    // Slots number only the heroes that are reported: for a known hero, an empty id and another
    // known hero they are 0 and 1, not 0 and 2.
    int32_t slot = 0;
    for (auto& id : heroes)
        if (auto* hero = metagame.HeroEngine->TryGetHero(id); hero && !id.IsEmpty())
            report({hero->HeroDataId, id, hero->Level, hero->HeroData().Stars}, slot++);
}
}
