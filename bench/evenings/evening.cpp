/*
 * Plays the game through its engines, as a person with an evening to spend would, and keeps a
 * diary of it. Play goes through the tutorial first and then takes turns between the chores at
 * home and one dungeon until the minutes are used up; Meet goes straight into one given challenge.
 * Each step tells Spend how long it takes by hand, and Settle then answers the questions that came
 * up. What happens in a battle arrives as events in Notice, which books it on the entry that the
 * fight pointer names, so that pointer must be set before a battle begins and cleared after it.
 */
#include "bench/evenings/evening.h"

#include "engine/battle/battle_engine.h"
#include "engine/config/chest_data.h"
#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/config/event_data.h"
#include "engine/config/globals.h"
#include "engine/config/hero_data.h"
#include "engine/config/quest_data.h"
#include "engine/config/rune_data.h"
#include "engine/config/tutorial_data.h"
#include "engine/game/game_exts.h"
#include "engine/messages/battle_actions.h"
#include "engine/player/chest.h"
#include "engine/player/friend.h"
#include "engine/player/hero.h"
#include "engine/player/hero_collection.h"
#include "engine/player/rune.h"
#include "engine/rules/arena/pvp_engine.h"
#include "engine/rules/chests/inventory_engine.h"
#include "engine/rules/chests/voucher_engine.h"
#include "engine/rules/events/achievement_engine.h"
#include "engine/rules/events/daily_quest_engine.h"
#include "engine/rules/events/dynamic_event_engine.h"
#include "engine/rules/events/event_engine.h"
#include "engine/rules/guild/friend_engine.h"
#include "engine/rules/guild/guild_boss_engine.h"
#include "engine/rules/heroes/evolution_engine.h"
#include "engine/rules/heroes/fusion_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/heroes/party_engine.h"
#include "engine/rules/heroes/summon_engine.h"
#include "engine/rules/map/dungeon_engine.h"
#include "engine/rules/map/maze_engine.h"
#include "engine/rules/runes/rune_engine.h"
#include "protocol/config.h"
#include "sandbox/game_data.h"
#include "tests/support/auto_player.h"

#include <algorithm>
#include <ranges>

using namespace Qor;
using namespace Qor::Engine;

// How long things take by hand, in seconds.
namespace Takes {
// These are added up event by event: a room entered, four cards hit, one stand and one spell make
// 8 + 4 + 6 + 4 = 22 seconds.
constexpr int32_t Story = 40, ATouch = 2, AWayThroughMenus = 12, AChest = 12, ACall = 15, ThePartyIn = 12, TheResult = 14;
constexpr int32_t ARoom = 8, ACard = 1, ABlow = 6, ACast = 4;
}

// For engine calls that want to report back when nobody here listens; it takes arguments of
// whatever kind and number.
static const auto ignore = [](auto&&...) {};

static Account NewAccount(const SmallGame& world, const std::string& player, int32_t number) {
    auto state = Pb::Read<Pb::Game::PlayerState>(Sandbox::PlayerBytes(player));
    if (player == "new") state.Id = Format("newcomer {0}", number);         // who draws from other noise
    // Evenings that start from the same saved player get different numbers here: evening 3 begins
    // 300 above the saved one, evening 4 begins 400 above.
    state.RunningDungeonId = state.RunningDungeonId + 100 * number;
    return {Pb::Write(state), Sandbox::Neighbours(Sandbox::Messages(), *world.Config, state.Id.Get())};
}

// The beginning is read from the world's clock here, so whoever wants to set the clock has to do
// it before making the Evening.
Evening::Evening(SmallGame& world, const std::string& player, int32_t number, Manner manner)
    : world(world), number(number), manner(manner), began(world.Clock.Now), played(world, NewAccount(world, player, number)) {
    played.OnEvent = [this](const GameEvent& event) { Notice(event); };
    // With the kinds once owned filled in, LookAround calls a hero unknown only if the player has
    // not had his kind before.
    for (auto& kind : Player().State().HeroesOwnedAtAnyPoint) kinds.insert(kind);
}

// The clock counts milliseconds: 90,000 after the beginning is minute 1.5.
double Evening::Minute() const { return double(world.Clock.Now - began) / 60'000; }

void Evening::Tell(const std::string& what) {
    // The name is remembered even when the diary does not take it, so news swallowed by the rule
    // below does not turn up later as something new.
    if (what.empty() || !open.insert(what).second) return;
    // The distance is measured from the last news written down, not from the last one that came:
    // after one at minute 10.0, one at 10.8 is dropped and one at 11.2 is written.
    bool isAlone = diary.Told.empty() || Minute() > diary.Told.back().Minute + 1;
    if (isAlone) diary.Told.push_back({Minute(), what});                    // what comes at once is one
}

void Evening::Notice(const GameEvent& event) {
    // Slides of the tutorial can come up at home too, so they are told before the check for a
    // running fight; everything below belongs to a fight.
    if (auto* slide = dynamic_cast<const TutorialEvent*>(&event)) Tell(slide->TutorialId.StringValue());
    if (!fight) return;
    // A hand ends by standing or by overcharging. The comma keeps both the count and the time
    // under the one condition.
    if (dynamic_cast<const StandEvent*>(&event) || dynamic_cast<const OverchargeEvent*>(&event)) fight->Hands++, Spend(Takes::ABlow);
    if (dynamic_cast<const HitCardEvent*>(&event)) Spend(Takes::ACard);
    if (auto* room = dynamic_cast<const RoomEnteredEvent*>(&event)) {
        Spend(Takes::ARoom);
        // In the tutorial the slides of the rooms are part of the story and do not count as news.
        if (fight->Dungeon != "tutorial") Tell(room->TutorialSlideId.StringValue());
    }
    if (dynamic_cast<const ItemUsedEvent*>(&event)) fight->Items++;
    if (auto* cast = dynamic_cast<const SpellCastEvent*>(&event)) {
        (cast->ComboCastEvent ? fight->GreatCasts : fight->Casts)++;
        Spend(Takes::ACast);
    }
    auto* finished = dynamic_cast<const BaseDungeonFinishedEvent*>(&event);
    if (!finished) return;
    fight->Won = finished->Won;
    // Three cases: a chest with an id was received, a chest with only a picture found no place,
    // and with neither there was no chest.
    if (!finished->RewardChest.IsEmpty()) diary.ChestsFound.push_back(Minute());
    else if (!finished->ChestGraphicId.empty()) diary.ChestsLost.push_back(Minute());
}

// Until nothing happens by itself, and no question is open.
void Evening::Settle() {
    // One question at a time, with the game settled again in between, because an answer may set
    // off more events or the next question.
    for (;;) {
        played.Settle();
        if (played.Dialogs.empty()) break;
        // Taken out of the list before it is answered, since the answer may itself add to the
        // list.
        auto dialog = std::move(played.Dialogs.front());
        played.Dialogs.erase(played.Dialogs.begin());
        // Reminders get their first answer, other questions their last one.
        bool isReminder = dialog.Name.starts_with("Dungeon.No") || dialog.Name == "Dungeon.MazePartyLock";
        // During a battle this question is dropped unanswered and costs no time. Outside of one it
        // is answered like the others.
        if (played.Game.BattleEngine() && dialog.Name == "Dungeon.Death") continue;     // the next move lets it go
        (isReminder ? dialog.Calls.front() : dialog.Calls.back())();
        Spend(Takes::ATouch);
    }
    played.Forget();
}

// The list can hold empty ids for free places, as ChooseParty fills up to five with them; whoever
// walks through it has to check before asking for the hero.
std::vector<HeroId> Evening::PartyHeroes() { return Rules().PartyEngine->GetCurrentParty(PartyType::Normal).Heroes(); }
int32_t Evening::PartyPower() { return Rules().HeroEngine->GetPartyPower(PartyHeroes(), false); }

// --- at home ---

void Evening::OpenChests() {
    auto& chests = *Rules().InventoryEngine;
    // A copy, because opening a chest changes the player's own list while the loop runs.
    for (auto& id : std::vector(Player().TimerChests())) {
        if (id.IsEmpty() || chests.GetChest(id).ChestStatus() != ChestStatus::Unlocked) continue;
        chests.OpenTimerChest(id, ScreenType::MainMenuNavigation, 2, ignore);
        diary.ChestsOpened.push_back(Minute());
        Spend(Takes::AChest);
        Settle();
    }
    // Looked up anew after the opening above. Only locked chests remain, and one is started only
    // if no other is unlocking, the quickest first: of unlock times 3 and 8 it takes the 3. The
    // same call that opens a finished chest starts a locked one.
    auto waiting = std::vector(Player().TimerChests());
    std::erase_if(waiting, [&](auto& id) { return id.IsEmpty() || chests.GetChest(id).ChestStatus() != ChestStatus::Locked; });
    if (!waiting.empty() && !Player().IsChestUnlocking()) {
        auto quickest = std::ranges::min_element(waiting, {}, [&](auto& id) { return chests.GetChest(id).ChestData.UnlockTime; });
        chests.OpenTimerChest(*quickest, ScreenType::MainMenuNavigation, 2, ignore);
        Spend(Takes::ATouch);
        Settle();
    }
    if (Player().FreeChestCount() > 0) {
        chests.OpenFreeChest(ignore);
        diary.ChestsOpened.push_back(Minute());
        Spend(Takes::AChest);
        Settle();
    }
    if (Rules().DungeonEngine->GetMapStarCount() >= Rules().DungeonEngine->GetRequiredMapStarCount()) chests.TryOpenStarChest();
}

void Evening::TakeGifts() {
    for (auto& id : Rules().AchievementEngine->GetClaimablePersistentAchievements()) Rules().AchievementEngine->TryCollect(id);
    Settle();
    // Copied again, since claiming may take the voucher out of the list that is being walked
    // through.
    for (auto& voucher : std::vector(Rules().VoucherEngine->Vouchers())) {
        Rules().VoucherEngine->ClaimVoucher(voucher->Id, ignore);
        Settle();
    }
    for (auto& id : Rules().FriendEngine->FriendIds()) {
        auto& person = *Rules().PartyEngine->GetFriend(id);
        // Helpers who are not friends are passed over, and so are friends with nothing to collect.
        if (person.Status == FriendStatus::Friend && person.CollectableHonor > 0) Rules().FriendEngine->CollectHonorPoints(id, "collect");
    }
    Settle();
    auto& quests = *Rules().DailyQuestEngine;
    for (auto& quest : quests.GetCurrentDailyQuestBatch().QuestIds)
        if (quests.GetDailyQuestStage(quest) == DailyQuestStage::Completed) {
            quests.ClaimDailyQuest(quest, ignore);
            Spend(Takes::ATouch);
            Settle();
        }
}

void Evening::CallHeroes() {
    // Gems are spent before honor, so when places in the collection run short, the hard calls get
    // them.
    for (auto type : {SummonType::Hard, SummonType::Soft}) {
        auto free = [&] { return type == SummonType::Hard ? Player().FreeRareSummons() : Player().FreeSummons(); };
        auto purse = [&] { return type == SummonType::Hard ? Player().Gems() : Player().Honor(); };
        // Free calls go first, then the purse is emptied as far as the price allows: with one free
        // call and 250 in the purse at a price of 100, three heroes are called and 50 stay. Both
        // are asked anew each round because a call changes them.
        while (free() > 0 || purse() >= Rules().SummonEngine->GetSummonCost(type)) {
            // A full collection ends the whole method, as the other kind of call would find no
            // place either.
            if (Player().HeroCollection().CollectedHeroCount() >= Player().HeroCollection().CollectionLimit()) return;
            GameExts::SummonHero(Game(), type, free() > 0, 1);
            diary.Calls.push_back(Minute());
            Spend(Takes::ACall);
            Settle();
        }
    }
}

// Whom nobody needs teaches whoever of the party is nearest to the next form.
void Evening::Train() {
    auto& heroes = *Rules().HeroEngine;
    // Somebody of the party has reached his highest level and lacks only the gold for the next
    // form. Lessons would spend that gold, so there are none until he can be paid for.
    auto isSavedFor = [&](auto& id) {
        return !id.IsEmpty() && heroes.GetHero(id).IsMaxLevel() && Player().Gold() < heroes.GetHero(id).EvolveCost();
    };
    if (std::ranges::any_of(PartyHeroes(), isSavedFor)) return;
    // Pupil and teachers are chosen anew for each lesson, because a lesson uses up its teacher and
    // may bring the pupil to his highest level. Five lessons at most for one stay at home.
    for (int32_t lessons = 0; lessons < 5; lessons++) {
        auto party = PartyHeroes();
        std::erase_if(party, [&](auto& id) { return id.IsEmpty() || heroes.GetHero(id).IsMaxLevel(); });
        auto levelsLeft = [&](auto& id) { return heroes.GetHero(id).GetMaxLevel() - heroes.GetHero(id).Level; };
        // The fewest levels left wins: a hero at 18 of 20 goes before one at 5 of 30. If everybody
        // has learned all, the list is empty and min_element gives its end.
        auto pupil = std::ranges::min_element(party, {}, levelsLeft);
        if (pupil == party.end()) return;
        std::vector<HeroId> teachers;
        for (auto& id : Player().HeroCollection().CollectedHeroes()) {
            auto& hero = heroes.GetHero(id);
            if (hero.HeroData().IsEvolveMaterial) continue;                 // kept for the next forms
            // Either made for teaching, or owned more than once. The engine's own check comes on
            // top of it.
            bool isSpare = hero.HeroData().IsExpMonster || Player().HeroCollection().GetCollectedHeroCount(hero.HeroDataId) > 1;
            if (isSpare && Rules().FusionEngine->IsValidFuseSacrifice(id)) teachers.push_back(id);
        }
        if (teachers.empty()) return;
        // The teacher who gives the most experience goes first, and only that one is used up in
        // this lesson.
        std::ranges::stable_sort(teachers, std::ranges::greater(), [&](auto& id) { return heroes.GetHero(id).GetFusionExp(); });
        if (!Rules().FusionEngine->TryFusion(*pupil, {teachers.front()})) return;
        Spend(Takes::AWayThroughMenus);
        Settle();
    }
}

// Whoever of the party has learned all that he can, when nobody of it has to go for him.
void Evening::Evolve() {
    auto& heroes = *Rules().HeroEngine;
    // What the engine asks about each possible material: it must stand in no party, not just
    // outside the normal one, and the engine must accept it for this purpose.
    auto isSpare = [&](auto& id, auto type) { return !IsInAnyParty(Rules(), id) && heroes.IsValidSacrifice(id, type); };
    for (auto& id : PartyHeroes()) {
        if (!heroes.HeroEvolveAvailable(id, isSpare)) continue;
        auto& hero = heroes.GetHero(id);
        // Kept as a copy, because evolving changes the kind of the hero under the same id. The
        // comparison after the attempt shows whether it worked; the time is spent either way.
        auto kind = hero.HeroDataId;
        Rules().EvolutionEngine->TryEvolve(id, Offer(Rules(), hero.HeroData().EvolveMaterials, id), ignore, true);
        if (heroes.GetHero(id).HeroDataId != kind) diary.Evolved.push_back(Minute());
        Spend(Takes::AWayThroughMenus);
        Settle();
    }
}

void Evening::WearRunes() {
    if (Player().Level() < Game().Configs().tutorialGlobals->RunesUnlockRank) return;
    for (auto& rune : std::vector(Player().Runes()))
        for (auto& id : PartyHeroes()) {
            // Asked for each hero anew: once the rune has found somebody it counts as equipped,
            // and the rest of the party is passed over. So it goes to the first of the party whose
            // slot is free, and worn runes are not exchanged.
            if (id.IsEmpty() || rune->IsEquipped() || Rules().HeroEngine->GetHero(id).GetRuneInSlot(rune->Slot)) continue;
            Rules().InventoryEngine->EquipRune(rune->Id(), id);
            Spend(Takes::AWayThroughMenus);
            Settle();
        }
}

bool Evening::Fights(const HeroId& hero) {
    auto& heroes = *Rules().HeroEngine;
    // Heroes with a card type do not count as fighters: ChooseParty leaves them out, and
    // LookAround does not book them as finds.
    return heroes.GetHeroCardType(heroes.GetHero(hero).HeroDataId).empty();
}

// What the party wears and knows already.
void Evening::Improve() {
    for (auto& id : PartyHeroes()) {
        if (id.IsEmpty()) continue;
        auto& hero = Rules().HeroEngine->GetHero(id);
        bool hasScrolls = Rules().HeroEngine->GetHeroAvailableSkillUpgradeCount(id) > 0;
        if (hasScrolls && Rules().FusionEngine->UpgradeSkill(id, false)) Spend(Takes::AWayThroughMenus);
        // Slots without a rune are null. Each rune rises by one step at most in one stay, and no
        // further than level 4 by this way.
        for (auto& rune : hero.Runes())
            if (rune && rune->Level < 4 && Rules().RuneEngine->TryLevelUpRune(rune->Id())) Spend(Takes::AWayThroughMenus);
        Settle();
    }
}

// Whoever is strongest together, as far as the party may cost.
void Evening::ChooseParty() {
    auto& heroes = *Rules().HeroEngine;
    auto best = Player().HeroCollection().CollectedHeroes();
    std::erase_if(best, [&](auto& id) { return !Fights(id); });
    std::ranges::stable_sort(best, std::ranges::greater(), [&](auto& id) { return heroes.GetHeroPower(id); });
    constexpr size_t Considered = 14, Members = 5;
    // The search below tries every choice, and each more hero doubles it: 14 make 16383 choices.
    // The list is sorted by power, so it is the weakest who drop out.
    if (best.size() > Considered) best.resize(Considered);
    uint32_t chosen = 0;
    int32_t mostPower = 0;
    // Each bit stands for one hero of best: 5, binary 101, is the first and the third. Taking
    // simply the strongest would miss better parties: under a limit of 10, one hero of power 100
    // and cost 9 loses against two of power 60 and cost 5, who make 120 together.
    for (uint32_t some = 1; some < 1u << best.size(); some++) {
        if (std::popcount(some) > int(Members)) continue;
        int32_t power = 0, cost = 0;
        for (size_t i = 0; i < best.size(); i++)
            if (some >> i & 1) power += heroes.GetHeroPower(best[i]), cost += heroes.GetHeroCost(best[i]);
        // Of equally strong parties the first one found stays. If nobody fits under the limit,
        // chosen stays 0 and the party is empty.
        if (cost > Player().MaxPartySize() || power <= mostPower) continue;
        chosen = some;
        mostPower = power;
    }
    std::vector<HeroId> party;
    for (size_t i = 0; i < best.size(); i++)
        if (chosen >> i & 1) party.push_back(best[i]);
    // Free places become empty ids, so that the list can be compared with the current party and
    // set as a whole.
    party.resize(Members);
    // Once the arena is open it needs a party for defence. As long as that one is empty, the party
    // is set again even if nothing about it has changed, so that the last line of the method is
    // reached.
    bool isDefended = !Player().PvPUnlocked() || !Rules().PvPEngine->PvpParty().IsEmpty();
    if (isDefended && party == PartyHeroes()) return;
    GameExts::SetParty(Game(), party, HeroId());
    Spend(Takes::AWayThroughMenus);
    Settle();
    if (Player().PvPUnlocked()) Rules().PvPEngine->SetPvpParty(Rules().PartyEngine->GetCurrentParty(PartyType::Normal));
}

void Evening::PackPotions() {
    // Only items that heal are packed; others are left at home.
    for (auto& item : Player().UniqueItems())
        if (Game().Configs().items.At(item).HealAmount > 0) Rules().InventoryEngine->EquipItem(item, 0, -1);
    Settle();
}

void Evening::ChooseHelper() {
    auto& friends = *Rules().FriendEngine;
    auto power = [&](auto& id) { return Rules().HeroEngine->GetHeroPower(Rules().PartyEngine->GetFriend(id)->HeroId); };
    auto helpers = friends.SortedReinforcementIds();
    std::erase_if(helpers, [&](auto& id) { return !friends.GetFriendAvailability(id); });
    if (helpers.empty()) return;
    // Who thinks takes the strongest helper, and otherwise the first in the engine's order is
    // taken.
    auto chosen = manner == Manner::Thinks ? std::ranges::max_element(helpers, {}, power) : helpers.begin();
    GameExts::AddReinforcement(Game(), *chosen, Rules().PartyEngine->GetFriend(*chosen)->HeroId);
    Settle();
}

void Evening::LookAround() {
    for (auto& id : Player().HeroCollection().CollectedHeroes()) {
        // Single heroes are remembered here and their kinds below. A second hero of a known kind
        // is thus still a find, but not an unknown one, and nobody is booked twice however often
        // this runs.
        if (!heroes.insert(id.StringValue()).second) continue;
        auto& kind = Rules().HeroEngine->GetHero(id).HeroData();
        bool isUnknown = kinds.insert(kind.Id.StringValue()).second;
        if (Fights(id)) diary.Finds.push_back({Minute(), isUnknown});
    }
    auto& conf = Game().Configs();
    int32_t level = Player().Level();
    // The whole list is gone through at every stay at home; Tell drops what it has heard before,
    // so each name enters the diary once at most.
    std::pair<std::string, bool> doors[] = {{"runes", level >= conf.tutorialGlobals->RunesUnlockRank},
                                            {"live events", Rules().DynamicEventEngine->DynamicEventsUnlocked()},
                                            {"alignments", level >= conf.tutorialGlobals->HeroAlignmentUnlockRank},
                                            {"maze", Rules().MazeEngine->MazeUnlocked()},
                                            {"arena", Player().PvPUnlocked()},
                                            {"titan", Player().GuildBossUnlocked()},
                                            {"portals", Player().PortalEventsUnlocked()},
                                            {"superior heroes", Player().SuperiorHeroesUnlocked()}};
    for (auto& [what, isOpen] : doors)
        if (isOpen) Tell(what);
    for (auto& [id, event] : conf.events)
        for (int32_t rank : event.DungeonUnlockRanks)
            if (level >= rank) Tell(Format("events from level {0} on", rank));
    for (auto& [id, event] : conf.portalEvents)
        if (Player().PortalEventsUnlocked() && level >= event.DungeonUnlockRanks.at(0)) Tell(id.StringValue());
    for (auto& id : Rules().DungeonEngine->Dungeons()) {
        auto& dungeon = *Rules().DungeonEngine->GetDungeon(id);
        bool isOpen = dungeon.State != DungeonState::Locked && !dungeon.AreaId.IsEmpty();
        // Many dungeons give the same text here, so the news is a new area or a new difficulty of
        // it, not each single dungeon.
        if (isOpen) Tell(Format("{0} {1}", dungeon.AreaId, dungeon.Difficulty));
    }
    for (auto& [id, area] : conf.areas) {                                   // the map's own tales
        auto state = Rules().DungeonEngine->GetArea(id)->GetAreaState();
        if (state != DungeonState::Locked) Tell(area.SlideDataId.StringValue());
        if (state == DungeonState::Completed) Tell(area.CompletionSlideDataId.StringValue());
    }
}

// The order matters: new heroes must be there before the party is chosen, and everything after
// that works on the chosen party. Training comes before evolving, so that whoever reaches his
// highest level in a lesson can take the next form in the same stay.
void Evening::LiveAtHome() {
    OpenChests();
    TakeGifts();
    CallHeroes();
    LookAround();
    ChooseParty();
    Train();
    Evolve();
    WearRunes();
    Improve();
}

// --- into a dungeon ---

// The furthest one that he has not won; who has lost there first grows by a tenth, here and there on the way behind him.
std::string Evening::ChooseDungeon() {
    auto& map = *Rules().DungeonEngine;
    auto all = map.Dungeons();
    auto difficultyOf = [&](auto& id) { return map.GetDungeon(id)->Difficulty; };
    auto next = map.GetCurrentDungeonId();
    if (map.HasFinished(next)) {                                            // the whole way: then there are harder ones
        auto harder = std::ranges::find_if(all, [&](auto& id) {
            return map.GetDungeon(id)->State == DungeonState::Open && difficultyOf(id) == DungeonDifficulty::Nightmare;
        });
        if (harder != all.end()) next = *harder;
    }
    auto defeat = powerAtDefeat.find(next.StringValue());
    // Ready again with a tenth more power than at the defeat, reckoned without fractions: after
    // losing with 1000 it takes 1100, as 1100 * 10 reaches 1000 * 11. A dungeon not lost yet needs
    // nothing.
    bool isReady = defeat == powerAtDefeat.end() || PartyPower() * 10 >= defeat->second * 11;
    if (isReady && !map.HasFinished(next)) return next.StringValue();
    std::erase_if(all, [&](auto& id) { return !map.HasFinished(id); });
    // Nothing won yet means nowhere to practise, so the lost dungeon is tried again in spite of
    // everything.
    if (all.empty()) return next.StringValue();
    std::ranges::stable_sort(all, {}, difficultyOf);
    // Goes round the five hardest of those won, one step per fight: with 8 won and 13 fights
    // behind him, 13 % 5 is 3, and 8 - 1 - 3 gives entry 4. With fewer than five won it goes round
    // all of them.
    return all[all.size() - 1 - diary.Fights.size() % std::min<size_t>(all.size(), 5)].StringValue();
}

void Evening::FightOn(Manner as) {
    constexpr int32_t patience = 300;                                       // hands: in the arena two parties may heal themselves for ever
    while (auto battle = Game().BattleEngine()) {
        // Written before each move, because there is no battle left to ask after the last one.
        // What stays in the diary is the health before the final move.
        fight->HealthLeft = battle->State().GetCombinedHealthPct();
        // The manner is handed in and not read from the Evening, since the tutorial is played by
        // thinking whatever the manner is. After more than 300 hands the battle is given up and so
        // comes to an end.
        auto move = fight->Hands > patience ? std::make_shared<GiveUpDungeonAction>() : NextMove(as, *battle, *played.Asked);
        move->RoomIndex = battle->CurrentRoomIndex;
        battle->SendAction(move);
        Settle();
    }
}

void Evening::Enter(const std::string& dungeon) {
    // Areas are numbered from 1 in the order of the configuration. 0 remains for dungeons that are
    // in no area, and the nightmares of all areas share one number.
    int32_t number = 0;
    for (int32_t index = 0; auto& [id, area] : Game().Configs().areas) {
        index++;
        if (std::ranges::count(area.DungeonIds, DungeonId(dungeon))) number = index;
        if (std::ranges::count(area.NightmareDungeonIds, DungeonId(dungeon))) number = Diary::Nightmares;
    }
    // Has to be asked before entering, since a victory would make the dungeon a finished one.
    bool isNew = !Rules().DungeonEngine->HasFinished(DungeonId(dungeon));
    diary.Fights.push_back({.Dungeon = dungeon, .Area = number, .IsNew = isNew});
    // Points into the vector, so nothing may be added to diary.Fights until the battle is over; it
    // is cleared at the end, and Notice then leaves fights alone.
    fight = &diary.Fights.back();
    Game().TryEnterDungeon(DungeonId(dungeon));
    Settle();
    FightOn(manner);
    fight = nullptr;
}

void Evening::EnterMazeParty() {
    auto& parties = *Rules().PartyEngine;
    parties.BeginPartyEdit(PartyType::Maze);
    // The maze has a party of its own. It takes over the heroes of the normal one, between the
    // beginning of the edit and its confirmation.
    for (auto& hero : PartyHeroes()) parties.TryAddToParty(PartyType::Maze, hero);
    parties.ForcePartyLeader(PartyType::Maze);
    parties.ConfirmParty(PartyType::Maze);
    Settle();
}

std::string Evening::WayTo(const std::string& challenge) {
    if (challenge == "arena") {
        auto& pvp = *Rules().PvPEngine;
        auto power = [&](int32_t index) { return Rules().HeroEngine->GetPartyPower(pvp.PvPGetOpponentParty(index).Heroes(), false); };
        auto rivals = std::views::iota(0, int32_t(pvp.PvPOpponents().size()));
        // Who thinks picks the weakest rival. Otherwise the number of the evening decides, so that
        // the tries meet different ones: evening 7 with 3 rivals takes the one at index 1. There
        // must be at least one rival.
        pvp.TrySelectPvPOpponent(manner == Manner::Thinks ? std::ranges::min(rivals, {}, power) : number % int32_t(rivals.size()));
        return "arena01";
    }
    if (challenge == "titan") {
        auto event = Rules().GuildBossEngine->GetActiveGuildBossEvent();
        // The event may be running already from an earlier visit, and is then not started again.
        if (!Player().GuildBossEventStarted(event)) Rules().GuildBossEngine->StartGuildBossEvent(event);
        return Game().Configs().guildBossEvents.At(event).DungeonId.StringValue();
    }
    if (challenge == "maze") {
        // The maze must be running before its party is entered and its current dungeon is asked
        // for. After a won door the next call thus leads to the next one.
        Rules().MazeEngine->ValidateOrStartMaze();
        EnterMazeParty();
        return Rules().MazeEngine->CurrentMazeDungeonId().StringValue();
    }
    if (challenge == "gold_portal") Rules().EventEngine->TryUnlockPortalEvent(PortalEventDataId(challenge), ignore);
    // Here the name of the challenge is itself the id of the dungeon.
    return challenge;
}

Fight Evening::Meet(const std::string& challenge) {
    if (manner == Manner::Thinks) PackPotions();
    auto dungeon = WayTo(challenge);
    Settle();
    // The arena and the maze are entered without a helper.
    if (challenge != "arena" && challenge != "maze") ChooseHelper();
    Enter(dungeon);
    return diary.Fights.back();
}

Diary Evening::Play(int32_t minutes) {
    Client::AutoPlayer story(Game(), {.Depart = [](auto&) {}});
    while (Player().GetTutorialStage() != TutorialStage::Finished && Player().GetTutorialStage() != TutorialStage::SecondDungeon) {
        Spend(Takes::Story);
        // The entry is made before the story goes on, because the next step may begin a battle
        // whose events already need it. If no battle came of it, the entry is taken out again.
        diary.Fights.push_back({.Dungeon = "tutorial"});
        fight = &diary.Fights.back();
        story.Next();
        Settle();
        if (Game().BattleEngine()) FightOn(Manner::Thinks);        // nothing plays itself yet
        else diary.Fights.pop_back();
        fight = nullptr;
    }
    LookAround();
    // The heroes owned after the tutorial are now known to LookAround, and what it wrote about
    // them goes, so that only later ones count as finds.
    diary.Finds.clear();
    // The time is looked at between rounds only, so a battle begun in the last minute is still
    // fought to its end.
    while (Minute() < minutes) {
        LiveAtHome();
        auto dungeon = ChooseDungeon();
        int32_t cost = Game().Configs().dungeons.At(DungeonId(dungeon)).EnergyCost;
        int32_t power = PartyPower();
        diary.Purses.push_back({Minute(), Player().Gold(), Player().Gems(), Player().Energy(), power, Player().Level()});
        if (Player().Energy() < cost) {
            // Too little energy: five minutes pass and everything at home is looked through again,
            // as chests may be ready by then. TellTimes counts each such entry as 5 minutes.
            Spend(300);
            diary.Idle.push_back(Minute());
            Settle();
            continue;
        }
        if (manner == Manner::Thinks) PackPotions();
        ChooseHelper();
        Spend(Takes::ThePartyIn);
        Enter(dungeon);
        Spend(Takes::TheResult);
        // This is the power before the helper was chosen, measured as ChooseDungeon measures it. A
        // later defeat at the same place replaces it.
        if (!diary.Fights.back().Won) powerAtDefeat[dungeon] = power;
        Settle();
    }
    // The diary is moved out, so an Evening can be played only once.
    return std::move(diary);
}
