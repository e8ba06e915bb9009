/*
 * Holds the table of menu actions, from which a menu step draws one row. A row draws its heroes,
 * runes or places from the Turn, hands them to the engines in Rules or to functions of the game,
 * and leaves the outcome to the player's state and the requests, which are compared with the
 * repeated login. If a list is empty, the row ends through NotPossible and the step counts as
 * "nothing"; a row that finds a condition unmet may also return quietly, and then counts under its
 * own name. Draws have to come from the Turn, or the repeated login would go another way.
 */
#include "bench/random_player/actions.h"
#include "engine/config/dungeon_data.h"
#include "engine/config/event_data.h"
#include "engine/config/globals.h"
#include "engine/config/hero_data.h"
#include "engine/config/product_data.h"
#include "engine/config/pvp_data.h"
#include "engine/config/quest_data.h"
#include "engine/game/game_exts.h"
#include "engine/player/friend.h"
#include "engine/player/hero.h"
#include "engine/rules/arena/pvp_engine.h"
#include "engine/rules/arena/pvp_shop_engine.h"
#include "engine/rules/chests/daily_reward_engine.h"
#include "engine/rules/chests/inventory_engine.h"
#include "engine/rules/chests/voucher_engine.h"
#include "engine/rules/events/achievement_engine.h"
#include "engine/rules/events/daily_quest_engine.h"
#include "engine/rules/events/dynamic_event_engine.h"
#include "engine/rules/events/event_engine.h"
#include "engine/rules/guild/friend_engine.h"
#include "engine/rules/guild/guild_boss_engine.h"
#include "engine/rules/guild/guild_engine.h"
#include "engine/rules/guild/guild_fuse_engine.h"
#include "engine/rules/guild/guild_shop_engine.h"
#include "engine/rules/heroes/awaken_engine.h"
#include "engine/rules/heroes/craft_engine.h"
#include "engine/rules/heroes/evolution_engine.h"
#include "engine/rules/heroes/fusion_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/heroes/hero_search_engine.h"
#include "engine/rules/heroes/party_engine.h"
#include "engine/rules/heroes/sacrifices.h"
#include "engine/rules/map/dungeon_engine.h"
#include "engine/rules/map/maze_engine.h"
#include "engine/rules/map/maze_shop_engine.h"
#include "engine/rules/map/simulation_engine.h"
#include "engine/rules/options/video_ad_engine.h"
#include "engine/rules/runes/rune_engine.h"

using namespace Qor;
using namespace Qor::Engine;
using namespace Qor::Engine::GameExts;

// Stands in for the callbacks the engines want. It takes whatever arguments they pass and drops
// them, since a row reports nothing but its name.
static const auto ignore = [](auto&&...) {};

static Elements AnyElement(Turn& turn) {
    // The five are listed here instead of using PickMember, which would draw from whatever members
    // the enum has.
    return turn.Pick(std::vector{Elements::Fire, Elements::Water, Elements::Nature, Elements::Light, Elements::Dark});
}

// Screens let nobody out before the party is accepted.
static void ChangeUntil(const std::function<bool()>& isAccepted, const std::function<void()>& change) {
    // The change comes before the question, so a party is altered at least once. After 200
    // refusals the error is a runtime_error and not NotPossible: the step doesn't catch it, and
    // the whole run ends with this player's last steps.
    for (int tries = 0; tries < 200; tries++) {
        change();
        if (isAccepted()) return;
    }
    throw std::runtime_error("No party is accepted.");
}

static void EditParty(Turn& turn, PartyType type) {
    auto& parties = *turn.Rules.PartyEngine;
    bool isMaze = type == PartyType::Maze;
    // Asked before anything is drawn or opened, because the lines below read the current maze
    // party.
    if (isMaze && !turn.Rules.MazeEngine->IsCurrentMazeValid()) throw Turn::NotPossible();
    // One time in five a new party is made while there are fewer than MaxPartyCount. Only if that
    // doesn't happen does a locked maze party end the step, so creating another party is the way
    // past a locked one.
    if (turn.Chance(20) && parties.GetParties(type).size() < PartyEngine::MaxPartyCount)
        parties.CreateNewParty(type);
    else if (isMaze && turn.Rules.MazeEngine->CurrentParty().Locked)
        throw Turn::NotPossible();
    // Has to come before the loop, which works on the temporary party until ConfirmParty accepts
    // it.
    parties.BeginPartyEdit(type);
    auto isAccepted = [&] {
        bool isEmptyMazeParty = isMaze && parties.TemporaryEditParty()->IsEmpty(); // of which the server isn't told
        // Even a party that would do is confirmed in only 60 of 100 tries, so several changes can
        // pile up first. The order matters: ConfirmParty stands last and isn't called for an empty
        // maze party, which just gets another change.
        return turn.Chance(60) && !isEmptyMazeParty && parties.ConfirmParty(type);
    };
    ChangeUntil(isAccepted, [&] {
        // Read anew on every try, since the change before may have altered who is in the party and
        // how many positions can be drawn.
        auto members = parties.TemporaryEditParty()->Heroes();
        if (turn.Chance(30))
            parties.TryRemoveFromParty(type, turn.Pick(members));
        else
            parties.TryAddToParty(type, turn.Hero(), turn.Chance() ? -1 : turn.Below(int32_t(members.size())));
        // Follows the change in 30 of 100 tries, so that parties are also confirmed with the
        // leader just as the changes left him.
        if (turn.Chance(30)) parties.ForcePartyLeader(type);
    });
}

static void EditDefence(Turn& turn) {
    auto& pvp = *turn.Rules.PvPEngine;
    if (!pvp.PvPUnlocked()) throw Turn::NotPossible();
    pvp.BeginPvpPartyEdit();
    ChangeUntil([&] { return turn.Chance(60) && pvp.ConfirmPvpParty(); },
                [&] {
                    // Both branches draw from all collected heroes, so a removal may name one who
                    // isn't in the party at all. EditParty differs there and picks from the
                    // members.
                    if (turn.Chance(40))
                        pvp.TryRemoveFromPvpParty(turn.Hero());
                    else
                        pvp.TryAddToPvpParty(turn.Hero());
                    // Done after every change, unlike in EditParty, so ConfirmPvpParty is never
                    // asked without it.
                    pvp.ForcePvPPartyLeader();
                });
}

static void Borrow(Turn& turn) {
    auto& friends = *turn.Rules.FriendEngine;
    auto lenders = friends.SortedReinforcementIds();
    // The guild's list replaces that of the friends in 30 of 100 cases, even if it is empty; then
    // Pick ends the step although a friend might have lent somebody.
    if (turn.Chance(30)) lenders = turn.Rules.GuildEngine->GetSortedGuildReinforcementIds();
    auto id = turn.Pick(lenders);
    // An id in the sorted list may have no lender behind it, and then nothing is borrowed. The
    // hero isn't drawn: it is the one the lender offers.
    if (auto* lender = turn.Rules.PartyEngine->GetFriend(id)) AddReinforcement(turn.Game, id, lender->HeroId);
}

static int32_t AnyBonus(Turn& turn, const Rune& rune) {
    // Gives a position and not the bonus itself: with three secondary bonuses it is 0, 1 or 2. It
    // holds only for the rune passed in, so callers must send that same rune's id along with it.
    return rune.SecondaryBonuses.empty() ? throw Turn::NotPossible() : turn.Below(int32_t(rune.SecondaryBonuses.size()));
}

static PlayerId AnyPerson(Turn& turn) {
    // Friends and guild members go into one list without a check for duplicates, so somebody who
    // is both is drawn twice as often. The player himself isn't filtered out either; a row that
    // can't have him must check, as "lead the guild" does.
    std::vector<PlayerId> people;
    for (auto& id : turn.Rules.FriendEngine->FriendIds()) people.emplace_back(id.StringValue());
    for (auto& member : turn.Rules.GuildEngine->Members()) people.emplace_back(member->PlayerId.Get());
    return turn.Pick(people);
}

const std::vector<Action>& MenuActions() {
    // Built once and then only read. Rows are drawn by position and with equal chance, so adding,
    // removing or moving one changes what a given seed does from then on, and a failure noted by
    // its seed may no longer come up.
    static const std::vector<Action> actions = {
        // --- heroes ---
        {"feed a hero", [](Turn& t) { t.Rules.FusionEngine->TryFusion(t.Hero(), t.Heroes(5)); }},
        {"sell heroes", [](Turn& t) { t.Rules.FusionEngine->TrySellHeroes(t.Heroes(3)); }},
        {"upgrade an ability", [](Turn& t) { t.Rules.FusionEngine->UpgradeSkill(t.Hero(), t.Chance()); }},
        {"evolve a hero",
         [](Turn& t) {
             // Drawn once and kept, because the materials are those of this very hero and he is
             // also the one to evolve. A second call of Hero would draw somebody else.
             auto hero = t.Hero();
             auto& materials = t.Rules.HeroEngine->GetHero(hero).HeroData().EvolveMaterials;
             t.Rules.EvolutionEngine->TryEvolve(hero, Offer(t.Rules, materials, hero), ignore, t.Chance());
         }},
        {"awaken a skill", [](Turn& t) { t.Rules.AwakenEngine->TryAwakenHeroSkill(t.Hero(), t.Below(3), t.Hero(), 0, ignore); }},
        {"keep an awakened skill", [](Turn& t) { t.Rules.AwakenEngine->TryAcceptAwakenHeroSkill(t.Hero(), t.Below(3), 0); }},
        {"take back an awakened skill", [](Turn& t) { t.Rules.AwakenEngine->TryRevertAwakenHeroSkill(t.Hero(), 0); }},
        {"craft a hero", [](Turn& t) { t.Rules.CraftEngine->TryCraftHero(t.Pick(t.Rules.CraftEngine->GetCraftableHeroIds()), ignore); }},
        {"craft any hero",
         [](Turn& t) {
             auto& craft = *t.Rules.CraftEngine;
             // Gives 3 to 6 stars. The element is drawn as well, even if the recipe without one is
             // used in the end.
             int32_t stars = 3 + t.Below(4);
             auto element = AnyElement(t);
             // The coin is only thrown if there is a recipe for any element. If there is none, or
             // the coin falls the other way, the recipe for the drawn element gets its turn;
             // without that one too, nothing is crafted.
             if (craft.TryGetRandomHeroCraft(stars) && t.Chance())
                 craft.TryCraftRandomHero(stars, ignore);
             else if (craft.TryGetRandomHeroCraft(stars, element))
                 craft.TryCraftRandomHero(stars, element, ignore);
         }},
        {"make a superior hero",
         [](Turn& t) {
             // Comes from the superior heroes on offer and not from the collected ones, so its
             // materials stand in superiorHeroDatas. Offer gets an empty id here, where evolving
             // passes the hero being worked on.
             auto hero = t.Pick(t.Rules.CraftEngine->GetAvailableSuperiorHeroes());
             auto& materials = t.Config.superiorHeroDatas.At(hero).Materials;
             t.Rules.CraftEngine->TryCraftSuperiorHero(hero, Offer(t.Rules, materials, HeroId()), ignore);
         }},
        {"summon", [](Turn& t) { SummonHero(t.Game, t.PickMember<SummonType>(), t.Chance(), t.Chance(30) ? 10 : 1); }},
        {"favour a hero", [](Turn& t) { t.Rules.HeroEngine->SetHeroFavorite(t.Hero()); }},
        {"look at a hero",
         [](Turn& t) {
             auto hero = t.Hero();
             t.Rules.HeroEngine->SetHeroSeen(hero);
             // The answers of this and the next calls are dropped. They still matter, since an
             // exception in one of them ends the run. The dungeon is any from the config, open or
             // not, and FindHeroSources likewise gets heroes the player may not own.
             t.Rules.HeroEngine->GetHeroRecommendedStatus(hero, t.PickKey(t.Config.dungeons));
             t.Rules.HeroEngine->GetHeroAvailableRuneSlotCount(hero);
             t.Rules.AwakenEngine->GetHeroAvailableAwakenSkillCount(hero);
             t.Rules.HeroSearchEngine->FindHeroSources(t.PickKey(t.Config.heroes));
         }},
        {"edit a party",
         [](Turn& t) {
             // Maze is missing because its edit has a row of its own. That row is drawn as often
             // as this one, so mazes are edited about as often as these three types together.
             EditParty(t, t.Pick(std::vector{PartyType::Normal, PartyType::PvP, PartyType::GuildBoss}));
         }},
        {"edit a maze party", [](Turn& t) { EditParty(t, PartyType::Maze); }},
        {"edit the defence", EditDefence},
        {"choose a party", [](Turn& t) { t.Rules.PartyEngine->SetPartyIndex(t.PickMember<PartyType>(), t.Below(5), true); }},
        {"borrow a hero", Borrow},
        {"give back a hero", [](Turn& t) { RemoveReinforcement(t.Game); }},

        // --- runes ---
        {"put a rune on", [](Turn& t) { TryEquipRune(t.Game, t.Rune(), t.Hero()); }},
        {"take a rune off",
         [](Turn& t) {
             // Any rune may come, worn or not. It is kept because its id and its wearer have to
             // belong together.
             auto rune = t.Pick(t.Player.Runes());
             TryUnequipRune(t.Game, rune->Id(), rune->EquippedHeroId());
         }},
        {"craft a rune",
         [](Turn& t) {
             auto kind = RuneCraftType(t.Below(3));
             auto set = t.Pick(t.Config.globals->AvailableRuneSets);
             // Kind and set are both drawn before the question, so a refusal costs the same two
             // draws as a rune that gets crafted.
             if (t.Rules.RuneEngine->CanCraftRune(kind, set)) t.Rules.RuneEngine->TryCraftRune(kind, set, ignore);
         }},
        {"tune a rune",
         [](Turn& t) { t.Rules.RuneEngine->TryTuneRune(RuneId(t.Pick(t.Player.RuneCraftingStates())->RuneId.Get()), ignore); }},
        {"finish a rune", [](Turn& t) { t.Rules.RuneEngine->RuneFinish(RuneId(t.Pick(t.Player.RuneCraftingStates())->RuneId.Get())); }},
        {"level up a rune", [](Turn& t) { t.Rules.RuneEngine->TryLevelUpRune(t.Rune()); }},
        {"improve a bonus",
         [](Turn& t) {
             // The call needs somewhere to put a reward; what ends up in it is dropped with the
             // step.
             RewardData rest;
             auto rune = t.Pick(t.Player.Runes());
             // The bonus is a position in the rune that was kept, while the second rune is drawn
             // on its own and may turn out to be the same one.
             t.Rules.RuneEngine->TryUpgradeRuneBonus(rune->Id(), t.Rune(), AnyBonus(t, *rune), rest);
         }},
        {"reset a bonus",
         [](Turn& t) {
             // Kept for both arguments: a position drawn from one rune could lie outside the
             // bonuses of another.
             auto rune = t.Pick(t.Player.Runes());
             t.Rules.RuneEngine->TryResetRuneBonus(rune->Id(), AnyBonus(t, *rune), ignore);
         }},
        {"reset a rune", [](Turn& t) { t.Rules.RuneEngine->TryResetRune(t.Rune(), ignore); }},
        {"renew a rune", [](Turn& t) { t.Rules.RuneEngine->TryResetRuneModifications(t.Rune(), t.Rune()); }},
        {"dismantle runes",
         [](Turn& t) {
             std::vector<RuneId> runes;
             for (auto& rune : t.Some(t.Player.Runes(), 3)) runes.push_back(rune->Id());
             // Some doesn't throw for a player without runes but gives an empty list, so the check
             // is needed here to keep the call from getting nothing to dismantle. Otherwise it
             // gets one to three different runes.
             if (!runes.empty())
                 t.Rules.RuneEngine->TryDismantleRunes(runes, {.RequireConfirmation = t.Chance(), .SendEvents = true, .Reward = nullptr});
         }},

        // --- items, chests, gifts ---
        {"pack an item", [](Turn& t) { t.Rules.InventoryEngine->EquipItem(t.Pick(t.Player.UniqueItems()), t.Below(4), t.Below(4) - 1); }},
        {"unpack an item", [](Turn& t) { t.Rules.InventoryEngine->UnequipItem(t.Pick(t.Player.EquippedItems()), 1 + t.Below(3)); }},
        {"brew an item", [](Turn& t) { t.Rules.InventoryEngine->TryCraftItem(t.PickKey(t.Config.items)); }},
        {"write a scroll", [](Turn& t) { t.Rules.InventoryEngine->TryCraftScroll(t.PickMember<ScrollType>(), AnyElement(t)); }},
        {"look at items", [](Turn& t) { t.Rules.InventoryEngine->MarkInventoryViewed(); }},
        {"open a timer chest",
         [](Turn& t) {
             // The list can hold empty ids, which count in the draw like the others. If one of
             // them comes, no chest is opened in this step.
             if (auto chest = t.Pick(t.Player.TimerChests()); !chest.IsEmpty())
                 t.Rules.InventoryEngine->OpenTimerChest(chest, ScreenType::MainMenuNavigation, 2, ignore);
         }},
        {"open the free chest", [](Turn& t) { t.Rules.InventoryEngine->OpenFreeChest(ignore); }},
        {"open the grand chest", [](Turn& t) { t.Rules.InventoryEngine->OpenGrandChest(ignore); }},
        {"open a star chest", [](Turn& t) { t.Rules.InventoryEngine->TryOpenStarChest(); }},
        {"take the day's reward",
         [](Turn& t) {
             auto& rewards = *t.Rules.DailyRewardEngine;
             // Asks for the day after the last one claimed: with 4 days claimed it is day 5.
             // Whether that day has come is left to TryClaimDailyReward.
             rewards.TryClaimDailyReward(rewards.DailyRewardDaysClaimed() + 1);
         }},
        {"take a gift", [](Turn& t) { t.Rules.VoucherEngine->ClaimVoucher(t.Pick(t.Rules.VoucherEngine->Vouchers())->Id, ignore); }},
        {"dismiss a gift", [](Turn& t) { t.Rules.VoucherEngine->DismissVoucher(t.Pick(t.Rules.VoucherEngine->Vouchers())->Id); }},
        {"read what is new",
         [](Turn& t) {
             auto& inbox = *t.Rules.VoucherEngine;
             inbox.MarkInboxViewed(), inbox.MarkEventsViewed(), inbox.MarkFeedViewed(), inbox.MarkShopViewed();
         }},
        {"watch an advert",
         [](Turn& t) {
             auto& ads = *t.Rules.VideoAdEngine;
             auto place = t.PickKey(t.Config.videoAds);
             // An advert counts only if its place is active, has views left and needs no more
             // waiting. Most of the claims below check nothing further, so this line must stay in
             // front of them.
             if (!ads.VideoAdActive(place) || ads.VideoAdAvailableViews(place) < 1 || ads.VideoAdSecondsUntilNextView(place) > 0) return;
             // Drawn whatever the place is, so a player whose list of timer chests is empty ends
             // the step even at a place that needs no chest.
             auto chest = t.Pick(t.Player.TimerChests());
             if (place == "Main_Menu") ads.VideoAdMainMenuRewardClaim(place, *ads.VideoAdReward(place));
             if (place == "Chest_Speedup" && !chest.IsEmpty()) ads.VideoAdChestSpeedupClaim(place, chest);
             if (place == "Chest_Extra_Reward" && !chest.IsEmpty()) ads.VideoAdChestBoostClaim(place, chest);
             if (place == "Dungeon_Extra_Card") ads.VideoAdDungeonBoostClaim(place, DungeonId("dung3"));
         }},

        // --- the map ---
        {"enter a dungeon",
         [](Turn& t) {
             auto open = t.Rules.DungeonEngine->Dungeons();
             // Works on a copy of the list. Locked dungeons go, and so do those of events, which
             // have a row of their own; if none is left, Pick ends the step.
             std::erase_if(open, [&](auto& id) {
                 return t.Rules.DungeonEngine->GetDungeon(id)->State == DungeonState::Locked || t.Rules.EventEngine->IsEventDungeon(id);
             });
             t.Game.TryEnterDungeon(t.Pick(open));
         }},
        {"enter an event",
         [](Turn& t) { t.Game.TryEnterDungeon(t.Pick(t.Config.events.At(t.Pick(t.Rules.EventEngine->GetActiveEvents())).DungeonIds)); }},
        {"enter a portal",
         [](Turn& t) {
             auto event = t.PickKey(t.Config.portalEvents);
             // The portal is drawn from the whole config, so it is often one that can't be
             // entered; then the step passes without effect. Opening one is a separate row.
             if (t.Rules.EventEngine->IsPortalEventUnlocked(event))
                 t.Game.TryEnterDungeon(t.Pick(t.Config.portalEvents.At(event).DungeonIds));
         }},
        {"open a portal", [](Turn& t) { t.Rules.EventEngine->TryUnlockPortalEvent(t.PickKey(t.Config.portalEvents), ignore); }},
        {"take portal keys", [](Turn& t) { t.Rules.EventEngine->ClaimPortalKeys(t.Pick(t.Rules.EventEngine->GetActivePortalKeys())); }},
        {"simulate a dungeon",
         [](Turn& t) {
             // Not filtered as in "enter a dungeon": a locked dungeon or one of an event can be
             // drawn too, and TrySimulateDungeon has to deal with it.
             t.Rules.SimulationEngine->TrySimulateDungeon(t.Pick(t.Rules.DungeonEngine->Dungeons()), ignore,
                                                          ScreenType::MainMenuNavigation);
         }},
        {"enter the maze",
         [](Turn& t) {
             auto& maze = *t.Rules.MazeEngine;
             // Read from left to right: ValidateOrStartMaze isn't called while the maze is locked,
             // and the dungeon id is only asked for once there is a valid maze.
             if (maze.MazeUnlocked() && maze.ValidateOrStartMaze()) t.Game.TryEnterDungeon(maze.CurrentMazeDungeonId());
         }},
        {"begin the maze again", [](Turn& t) { t.Rules.MazeEngine->RestartMaze(ignore); }},
        {"ask to revive a hero", [](Turn& t) { t.Rules.MazeEngine->TryRequestHeroRevive(t.Pick(t.Player.GetMazeDeadHeroes()), ignore); }},
        {"help to revive a hero",
         [](Turn& t) {
             t.Rules.MazeEngine->TryDonateToReviveRequest(PlayerId(t.Pick(t.Rules.MazeEngine->GetReviveRequests())->RequesterId.Get()),
                                                          t.Pick(t.Player.UniqueItems()));
         }},
        {"take a revived hero", [](Turn& t) { t.Rules.MazeEngine->TryClaimHeroRevive(); }},
        {"take a maze reward of the guild",
         [](Turn& t) {
             // One reward is kept for all three ids, since giver, maze and section name it
             // together. Three separate draws could ask for a reward that doesn't exist.
             auto reward = t.Pick(t.Rules.MazeEngine->GetGuildRewards());
             t.Rules.MazeEngine->TryClaimMazeGuildReward(PlayerId(reward->RewarderId.Get()), MazeDataId(reward->MazeId.Get()),
                                                         SectionDataId(reward->SectionId.Get()));
         }},
        {"look at the maze",
         [](Turn& t) {
             t.Rules.MazeEngine->LoadLeaderboard();
             t.Rules.MazeEngine->LoadStats(t.Rules.MazeEngine->CurrentMazeSectionId());
         }},
        {"buy in the maze", [](Turn& t) { t.Rules.MazeShopEngine->TryBuyItem(t.Below(3), ignore); }},
        {"renew the maze's shop", [](Turn& t) { t.Rules.MazeShopEngine->Refresh(ignore); }},

        // --- friends and guild ---
        {"collect honor", [](Turn& t) { t.Rules.FriendEngine->CollectHonorPoints(t.Pick(t.Rules.FriendEngine->FriendIds()), "collect"); }},
        {"invite somebody", [](Turn& t) { t.Rules.FriendEngine->InviteFriend(FriendId(AnyPerson(t).StringValue())); }},
        {"accept a friend", [](Turn& t) { t.Rules.FriendEngine->AcceptFriend(t.Pick(t.Rules.FriendEngine->FriendIds())); }},
        {"leave a friend", [](Turn& t) { RemoveFriend(t.Game, t.Pick(t.Rules.FriendEngine->FriendIds())); }},
        {"follow somebody",
         [](Turn& t) {
             // The same person has to be asked about and acted on. Drawn again in a later step,
             // somebody who is followed by then is left, so the row goes both ways.
             auto id = AnyPerson(t);
             t.Player.IsFollowingPlayer(id) ? t.Rules.FriendEngine->TryUnfollowPlayer(id) : t.Rules.FriendEngine->TryFollowPlayer(id);
         }},
        {"look at somebody", [](Turn& t) { t.Rules.FriendEngine->TryGetPlayerInfo(AnyPerson(t).StringValue()); }},
        {"found a guild",
         [](Turn& t) {
             if (t.Rules.GuildEngine->CanCreateGuild())
                 t.Rules.GuildEngine->GuildCreate({.Name = "Lanterns", .Description = "", .Location = "EU", .Icons = {0, 0}});
         }},
        {"join a guild", [](Turn& t) { t.Rules.GuildEngine->JoinGuild(t.Pick(t.Rules.GuildEngine->GuildSuggestions)); }},
        {"ask to join a guild",
         [](Turn& t) { t.Rules.GuildEngine->TrySendGuildJoinRequest(t.Pick(t.Rules.GuildEngine->GuildSuggestions), "May I?"); }},
        {"leave the guild",
         [](Turn& t) {
             // Only a member throws the dice, and he goes one time in five. Otherwise a guild
             // would rarely last long enough for the rows that need one.
             if (t.Rules.GuildEngine->IsGuildMember() && t.Chance(20)) t.Rules.GuildEngine->LeaveGuild();
         }},
        {"chat",
         [](Turn& t) {
             if (t.Rules.GuildEngine->IsGuildMember()) t.Rules.GuildEngine->GuildChat("Hello");
         }},
        {"lead the guild",
         [](Turn& t) {
             auto& guild = *t.Rules.GuildEngine;
             auto member = t.Pick(guild.Members())->PlayerId.Get();
             // Keeps him from kicking, promoting or demoting himself. It also ends the step for
             // the last two choices, which don't use the member at all.
             if (member == t.Player.Id().StringValue()) return;
             switch (t.Below(5)) {
             case 0:
                 return guild.KickPlayer(member);
             case 1:
                 return guild.PromotePlayer(member);
             case 2:
                 return guild.DemotePlayer(member);
             case 3:
                 return guild.SetGuildDescription("We win.");
             default:
                 return guild.SetGuildRankRequirement(t.Pick(guild.GetGuildRankRequirements()));
             }
         }},
        {"choose an emblem",
         [](Turn& t) {
             // Both calls draw 0 or 1 on their own, so they may turn the same icon forth and back
             // or two different ones. The confirmation comes last and covers both.
             t.Rules.GuildEngine->GuildIconSelectNext(t.Below(2));
             t.Rules.GuildEngine->GuildIconSelectPrevious(t.Below(2));
             t.Rules.GuildEngine->ConfirmGuildIcon();
         }},
        {"ask the guild for heroes", [](Turn& t) { t.Rules.GuildFuseEngine->GuildFuseRequestPost(t.Hero()); }},
        {"give heroes to the guild",
         [](Turn& t) {
             t.Rules.GuildFuseEngine->GuildFuseRequestDonate(t.Pick(t.Rules.GuildFuseEngine->GuildFuseRequests())->RequesterId,
                                                             t.Heroes(3));
         }},
        {"take heroes from the guild", [](Turn& t) { t.Rules.GuildFuseEngine->GuildFuseRequestCollect(); }},
        {"fight the titan",
         [](Turn& t) {
             // Goes through what must hold before the fight: a running event, the titan unlocked
             // and not hiding. An event not yet begun by this player is started first, and only
             // then is its dungeon entered.
             auto& titan = *t.Rules.GuildBossEngine;
             auto event = titan.GetActiveGuildBossEvent();
             if (event.IsEmpty() || !t.Player.GuildBossUnlocked() || titan.GuildBossIsHiding()) return;
             if (!t.Player.GuildBossEventStarted(event)) titan.StartGuildBossEvent(event);
             t.Game.TryEnterDungeon(t.Config.guildBossEvents.At(event).DungeonId);
         }},
        {"take a titan's reward",
         [](Turn& t) {
             auto event = t.Rules.GuildBossEngine->GetActiveGuildBossEvent();
             if (event.IsEmpty()) return;
             auto& levels = t.Config.guildBossEvents.At(event).PersonalTierLevels;
             int32_t tier = t.Below(int32_t(levels.size()));
             // Tiers count from 0, and a level is the number of kills it takes. With levels 5, 10
             // and 20 and 12 kills, tiers 0 and 1 are claimed while tier 2 is left alone. Whether
             // a tier was claimed before isn't asked here.
             if (levels.at(size_t(tier)) <= t.Player.GuildBossKillCount())
                 t.Rules.GuildBossEngine->TryClaimGuildBossMilestoneRewards(event, tier);
         }},

        // --- the arena ---
        {"fight in the arena",
         [](Turn& t) {
             auto& pvp = *t.Rules.PvPEngine;
             // The opponent, 0 to 4, is selected last, so nobody is chosen without an unlocked
             // arena and a current season. Without a selected opponent the arena isn't entered.
             if (pvp.PvPUnlocked() && pvp.GetCurrentPvPSeasonData() && pvp.TrySelectPvPOpponent(t.Below(5)))
                 t.Game.TryEnterDungeon(DungeonId("arena01"));
         }},
        {"look for opponents", [](Turn& t) { t.Rules.PvPEngine->TryPvPRefreshOpponents(t.Chance()); }},
        {"look at the arena",
         [](Turn& t) {
             t.Rules.PvPEngine->MarkPvPHistoryViewed();
             t.Rules.PvPEngine->PvPLoadLeaderboard();
         }},
        {"take a season's reward",
         [](Turn& t) {
             auto& pvp = *t.Rules.PvPEngine;
             auto season = t.Pick(pvp.PvPSeasons());
             auto* league = pvp.GetPvPLeagueData(season->Trophies);
             // Any season can be drawn, but only one that is finished and not among the claimed
             // ones is open for its reward. Below, the league must exist too, as it is passed on
             // by reference.
             bool isOpen = season->Status == Pb::Game::PvPSeason::SeasonStatus::Finished &&
                           !std::ranges::count(pvp.ClaimedPvPSeasons, season->SeasonId.Get());
             if (isOpen && league) pvp.ClaimPvPSeasonEndRewards(t.Config.pvpSeasons.At(PvPSeasonDataId(season->SeasonId.Get())), *league);
         }},
        {"strengthen the fort", [](Turn& t) { t.Rules.PvPShopEngine->TryUpgradePvPFort(); }},

        // --- shops ---
        {"buy for guild points",
         [](Turn& t) {
             auto& shop = *t.Rules.GuildShopEngine;
             // One of five kinds of goods with equal chance, then a position within that kind. The
             // casts to void drop what the calls return, so a refused purchase is an ordinary
             // outcome and the step goes on.
             switch (t.Below(5)) {
             case 0:
                 return void(shop.TryBuyGuildShopHero(t.Below(3)));
             case 1:
                 return void(shop.TryBuyGuildShopElementSummon(t.Below(5)));
             case 2:
                 return void(shop.TryBuyGuildShopRune(t.Below(3)));
             case 3:
                 return void(shop.TryBuyGuildShopItem(t.Below(2)));
             default:
                 return void(shop.TryBuyGuildShopHeroPieces(0));
             }
         }},
        {"buy for arena points",
         [](Turn& t) {
             auto& shop = *t.Rules.PvPShopEngine;
             // As in the guild's shop, but with six kinds: 0 to 4 have their cases and 5 falls to
             // the default. The kinds with a fixed 0 have no position to draw.
             switch (t.Below(6)) {
             case 0:
                 return void(shop.TryBuyPvPShopHero(t.Below(2)));
             case 1:
                 return void(shop.TryBuyPvPShopElementSummon(t.Below(5)));
             case 2:
                 return void(shop.TryBuyPvPShopItem(0));
             case 3:
                 return void(shop.TryBuyPvPShopRuneStone(t.Below(2)));
             case 4:
                 return void(shop.TryBuyPvPShopPortalKey(0));
             default:
                 return void(shop.TryBuyPvPShopHeroPieces(0));
             }
         }},
        {"buy energy", [](Turn& t) { ShopBuyFullEnergy(t.Game, DungeonId(), false); }},
        {"buy loot tickets", [](Turn& t) { ShopBuyLootTickets(t.Game, DungeonId()); }},
        {"buy titan energy", [](Turn& t) { ShopBuyGuildBossEnergy(t.Game, ProductId("bossenergy"), DungeonId(), t.Chance()); }},
        {"buy arena energy", [](Turn& t) { ShopBuyPvPEnergy(t.Game, ProductId("pvpenergy"), DungeonId(), t.Chance()); }},
        {"buy a chest", [](Turn& t) { ShopBuyChest(t.Game, ProductId(t.Chance() ? "chestsmall" : "chestlarge")); }},
        {"buy room for heroes", [](Turn& t) { ShopBuyIncreaseHeroLimit(t.Game, 1, ignore); }},
        {"buy something for money", [](Turn& t) { InAppPurchaseProduct(t.Game, t.Pick(t.Played.Store.Products)->Config().Id); }},
        {"end a purchase",
         [](Turn& t) {
             auto& wanted = t.Played.Store.Wanted;
             auto product = t.Pick(wanted);
             // Pick has made a copy, so the name outlives its entry. The entry goes before the
             // store answers, so a purchase is ended once and isn't drawn again in a later step.
             std::erase(wanted, product);
             // A partysize purchase goes through without a draw. Of the others about 70 in 100 are
             // completed and the rest are canceled.
             if (product == "partysize" || t.Chance(70))
                 t.Played.Store.Complete(product); // brings back what a login forgets
             else
                 t.Played.Store.Fail(product, PurchaseError::Canceled);
         }},
        {"look at subscriptions", [](Turn& t) { ShopCheckSubscriptions(t.Game); }},

        // --- events and quests ---
        {"collect an achievement",
         [](Turn& t) {
             auto done = t.Rules.AchievementEngine->GetActive(t.PickMember<AchievementType>());
             // Leaves only those completed. The type was drawn first, so the step ends with
             // nothing if that type has none, even if another type has.
             std::erase_if(done, [&](auto& id) { return t.Player.GetAchievementStage(id) != AchievementStage::Completed; });
             t.Rules.AchievementEngine->TryCollect(t.Pick(done));
         }},
        {"take a quest's reward", [](Turn& t) { t.Rules.DailyQuestEngine->ClaimDailyQuest(t.PickKey(t.Config.dailyQuests), ignore); }},
        {"take a snack", [](Turn& t) { t.Rules.DailyQuestEngine->ClaimDailyBoost(t.PickKey(t.Config.dailyBoosts), ignore); }},
        {"buy in an event",
         [](Turn& t) {
             auto event = t.Pick(t.Rules.DynamicEventEngine->GetAllEvents());
             // The item comes from the event that was drawn, since both ids go into one purchase.
             // An event with an empty shop ends the step.
             t.Rules.DynamicEventEngine->TryBuyEventItem(event->Id, t.Pick(event->ShopItems).Id, ignore);
         }},
        {"buy an event entry", [](Turn& t) { ShopBuyEventEntry(t.Game, t.PickKey(t.Config.events), DungeonId(), t.Chance()); }},

        // What the player would need a year for. The server learns it from the state before his next request.
        {"get help from a developer",
         [](Turn& t) {
             // A reference, because the level is written straight into the player's hero; a copy
             // would change nothing. The repeated login takes this step too and raises the same
             // hero.
             auto& hero = t.Rules.HeroEngine->GetHero(t.Hero());
             hero.Level = hero.GetMaxLevel();
             t.Player.GiveGold(100'000, {});
             t.Player.GiveFreeGems(300, {});
             t.Player.GiveRuneShards(t.Chance() ? RuneShardType::Rune : RuneShardType::Soul, 200, {});
             t.Player.GiveEvolveCurrency(500, {});
         }},
    };
    return actions;
}
