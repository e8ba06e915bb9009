/*
 * Plays the result of an arena fight as a sequence of coroutines. Play first lets Fill set the
 * page to the state before the fight, then reveals the outcome, the league bar and the rivals; a
 * victory goes on to PlayPrizes, a defeat ends with the records kept. The skip flag ties the steps
 * together: Pause clears it and ends early once it is set, and what follows then jumps to its end
 * until the next Pause. The beaten flags link the cards made by ShowRivals with PlayRivals, which
 * sets them one by one.
 */
#include "client/screens/arena/pvp_result.h"

#include "client/screens/arena/league_bar.h"
#include "client/screens/chests/chest_graphics.h"
#include "client/screens/heroes/hero_info.h"
#include "client/screens/map/dungeon_reward.h"
#include "client/screens/map/reward_leaderboards.h"
#include "client/screens/meta_client.h"
#include "client/ui/widgets/rolling_number.h"
#include "client/visuals/hero_layout_callbacks.h"
#include "client/visuals/texts.h"
#include "core/plain_text.h"
#include "engine/battle/dungeon_rewards.h"
#include "engine/config/chest_data.h"
#include "engine/config/config.h"
#include "engine/config/hero_data.h"
#include "engine/config/pvp_data.h"
#include "engine/game/metagame.h"
#include "engine/messages/game_events.h"
#include "engine/player/chest.h"
#include "engine/rules/arena/pvp_engine.h"
#include "engine/rules/chests/inventory_engine.h"
#include "platform/audio/audio.h"
#include "platform/content/animator.h"
#include "platform/content/content.h"
#include "protocol/game.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;
using Pb::Game::PvPHistory;

// The constructor makes this many cards once and they are used for each result; ShowRivals hides
// those without a hero, and heroes beyond the fifth are passed over.
constexpr size_t MostRivals = 5;
// From BonusFrom on, the league's bonus points are counted, so 74 gives none and 75 gives them
// all. AllDamage just adds a sound.
constexpr int32_t BonusFrom = 75, AllDamage = 100;                          // per cent of the rivals' health

struct PvPResult::Rival : ViewOf<PvPResult::Rival> {
    static inline const Strings Of{"Result/Rival"};
    Link<Object> Card{*this, "Content"};
    Link<Text> Points{*this, "Points"};
};

// One record: a trophy count with its league. Two layouts share this type and IsNew is optional,
// so test it before use.
struct PvPResult::Best : ViewOf<PvPResult::Best> {
    static inline const Strings Of{"Result/Best", "Result/SmallBest"};
    Link<Image> LeagueIcon{*this, "LeagueIcon"};
    Link<Text> LeagueName{*this, "LeagueName"};
    Link<RollingNumber> Trophies{*this, "LeagueTrophies"};
    Link<Object> IsNew{*this, "IsNew", Optional};

    // Without a league both icon and name are emptied, so that those of an earlier result don't
    // remain.
    void ShowLeague(const PvPLeagueData* league) {
        LeagueIcon->Sprite = league ? league->LeagueIcon : "";
        LeagueName->SetText(league ? league->Name() : "");
    }
};

// Season and AllTime count up after a victory, while LostSeason and LostAllTime are set in Fill
// and stay as they are.
struct PvPResult::Parts : ViewOf<PvPResult::Parts> {
    static inline const Strings Of{"Screens/DungeonReward"};
    Link<Object> Page{*this, "PvPContent01"}, LeagueProgress{*this, "PvPLeagueProgress"},
        TrophyChange{*this, "PvPTrophyChange"}, EnemyResults{*this, "PvPEnemyResults"}, OpponentParty{*this, "PvPOpponentParty"}, Records{*this, "PvPRecords"},
        SeasonBest{*this, "PvPSeasonBest"}, AllTimeBest{*this, "PvPAllTimeBest"}, RecordsKept{*this, "PvPRecordsKept"},
        SeasonKept{*this, "SeasonKept"}, AllTimeKept{*this, "AllTimeKept"}, ChestText{*this, "PvPChest/ChestText"}, Hurry{*this, "PvPSkipRewards"};
    Link<Text> Result{*this, "PvPTrophyResult"}, PlayerName{*this, "PvPPlayerName"}, PlayerGuild{*this, "PvPPlayerGuild"},
        OpponentName{*this, "PvPOpponentName"}, OpponentGuild{*this, "PvPOpponentGuild"}, ChangeAmount{*this, "PvPTrophyChangeAmount"},
        Experience{*this, "PvPExperience"}, Rank{*this, "PvPRank"};
    Link<RollingNumber> Points{*this, "PvPPointTotal"}, Damage{*this, "PvPDamageDone"}, Bonus{*this, "PvPPointBonusAmount"},
        ExperienceRequired{*this, "PvPExperienceRequired"};
    Link<ProgressBar> ExperienceMeter{*this, "PvPExperienceMeter"};
    Link<Image> Chest{*this, "PvPChest/Chest"};
    Cue Won{*this, "ShowWinnerWin"}, Lost{*this, "ShowWinnerLoss"}, SkipShow{*this, "SkipShow"}, SkipToWin{*this, "SkipToWin"},
        SkipToLose{*this, "SkipToLose"}, TrophiesWon{*this, "Win"}, TrophiesLost{*this, "Loss"};
    LeagueBar League;
    std::array<Rival, MostRivals> Rivals;
    Best Season, AllTime, LostSeason, LostAllTime;                          // the last two stand where a defeat ends
};

PvPResult::PvPResult(MetaClient& client) : ClientBase(client, ScreenType::DungeonReward), parts(Bound<Parts>()), skip(meta.DungeonReward->SkipRewards) {
    parts->League.Bind(*parts->Page);
    parts->Season.Bind(*parts->SeasonBest);
    parts->AllTime.Bind(*parts->AllTimeBest);
    parts->LostSeason.Bind(*parts->SeasonKept);
    parts->LostAllTime.Bind(*parts->AllTimeKept);
    // Unlike the records, which are bound to objects already on the page, the rivals' cards are
    // made here under OpponentParty.
    for (auto& rival : parts->Rivals) rival.Bind(world.The<Content>().Make(Rival::Of.front(), *parts->OpponentParty));
}
PvPResult::~PvPResult() = default;

// --- before it plays ---

static void SetSeen(Object& part, bool value) { part.GetOrAdd<VisibilityGroup>().Alpha = value ? 1 : 0; }     // it keeps its place

// Gives the record as it was before this fight, 0 if there was none. The season of the fight
// counts with its state from before the battle, and its entry in PvPSeasons is passed over, as
// that may already hold the new result. With 1200 before the fight, 1230 in that entry and 1500 in
// an older season, the season's record is 1200 and the all-time one 1500.
int32_t PvPResult::HighestBefore(bool ofThisSeason) const {
    auto& pvp = *metagame.PvPEngine;
    auto& before = pvp.PreBattlePvPSeason();
    int32_t highest = before ? before->HighestTrophyCount : 0;
    for (auto& season : pvp.PvPSeasons())
        if (!ofThisSeason && !(before && season->SeasonId == before->SeasonId.Get())) highest = std::max(highest, int32_t(season->HighestTrophyCount));
    return highest;
}

// Must run before anything plays, since the page is used again and still shows the last result.
// The player is taken to be the attacker, and both sides of the battle must be present.
void PvPResult::Fill(const DungeonRewards& rewards, const PvPHistory& battle) {
    auto& pvp = *metagame.PvPEngine;
    auto &own = *battle.Attacker, &other = *battle.Defender;
    // Play, PlayRivals and PlayPrizes switch these on again when their turn comes.
    for (auto* later : {&parts->LeagueProgress, &parts->TrophyChange, &parts->EnemyResults, &parts->Records}) (*later)->SetActive(false);
    parts->PlayerName->SetText(ShownName(own.Name.Get(), own.BetaPlayer));
    parts->PlayerGuild->SetText(AsPlainText(own.GuildName.Get()));
    parts->OpponentName->SetText(ShownName(other.Name.Get(), other.BetaPlayer));
    parts->OpponentGuild->SetText(AsPlainText(other.GuildName.Get()));
    SetSeen(parts->Result->Owner(), false);
    parts->Result->SetText(Localized(battle.winner == PvPHistory::Winner::Attacker ? "word.win.cap" : "word.lose.cap"));
    int32_t change = battle.AttackerTrophyChange;
    // The plus sign is added by hand for a gain; a loss brings its own minus, and 0 stands without
    // a sign.
    parts->ChangeAmount->SetText(InAmountColor(change > 0, Format(change > 0 ? "+{0}" : "{0}", change)));
    // own.Trophies is the count before the fight, so the bar starts there and Play moves it by the
    // change.
    if (auto* league = pvp.GetPvPLeagueData(own.Trophies)) parts->League.Show(*league, own.Trophies);
    for (auto* number : {&parts->Points, &parts->Damage, &parts->Bonus}) (*number)->Reset(0);
    parts->Bonus->Hide();
    ShowRivals(other);
    // Active after a defeat but unseen, so that its place is already taken when Play reveals it at
    // the end.
    parts->RecordsKept->SetActive(battle.winner == PvPHistory::Winner::Defender);
    SetSeen(*parts->RecordsKept, false);
    // Both records are set twice, for the page of a victory and for the end of a defeat. The
    // numbers start at the old record, from which PlayBest counts up.
    for (auto [best, isSeason] : {std::pair(&parts->Season, true), {&parts->LostSeason, true}, {&parts->AllTime, false}, {&parts->LostAllTime, false}}) {
        int32_t highest = HighestBefore(isSeason);
        best->ShowLeague(pvp.GetPvPLeagueData(highest));
        best->Trophies->Reset(highest);
        if (best->IsNew) best->IsNew->SetActive(false);
    }
    parts->Experience->SetText(Format("+{0}", rewards.Experience));
    meta.DungeonReward->ShowExperienceBefore(rewards, *parts->ExperienceRequired, *parts->ExperienceMeter, *parts->Rank);
}

// Clears the beaten flags before the cards are built. A flag has the same index as the hero's
// place in the party, and a hidden card keeps its index too, so PlayRivals can use that index for
// all three.
void PvPResult::ShowRivals(const Pb::Game::PvPHistoryPlayer& defender) {
    beaten.assign(MostRivals, false);
    for (size_t i = 0; i < MostRivals; i++) {
        auto& rival = parts->Rivals[i];
        auto* hero = i < defender.Heroes.size() ? defender.Heroes[i].get() : nullptr;
        HeroDataId kind(hero ? hero->DataId.Get() : "");
        bool isShown = conf.HeroExists(kind);
        rival.Root().SetActive(isShown);
        rival.Points->SetText("");
        if (!isShown) continue;
        auto card = std::make_shared<HeroLayoutCallbacks_herodata>(metagame);
        card->IsLevelActive = card->IsStarsActive = card->IsElementActive = [](auto&) { return true; };
        // Level and kind are copied into the callbacks, which stay with the card after this call
        // has ended.
        card->GetLevelText = [level = hero->Level](auto&) { return Format("{0}", level); };
        // Read whenever the card is drawn, not now. PlayRivals just sets the flag and calls
        // Refresh to turn the card into a beaten one.
        card->GetMazeState = [this, i](auto&) { return beaten[i] ? MazeHeroState::Dead : MazeHeroState::Normal; };
        card->GetMazeText = [this](auto&) { return Localized("reward.beaten"); };
        card->OnClick = card->OnMazeClick = [this, kind](auto&, auto&) { meta.HeroInfo->OpenHeroInfo(kind); };      // beaten or not
        rival.Card->GetOrAdd<HeroLayout>().ResetHeroLayoutSmall(kind, kind, true, card);
    }
}

// --- step by step ---

Routine PvPResult::Pause(float seconds) {
    // Forgets an earlier skip, then waits frame by frame. A skip 0.4 seconds into a pause of 1.2
    // ends it there and leaves the flag set, so the steps up to the next Pause don't wait either.
    skip = false;
    for (float time = 0; time < seconds && !skip; time += world.Time.Delta) co_yield Nothing;
}

// Rolls the number, or sets it at once after a skip. In that case its visibility is settled here
// as well: the bonus, hidden by Fill, has to appear if it isn't 0, and a number with HideOnLimit
// disappears at 0.
void PvPResult::Count(RollingNumber& number, int32_t target, bool overrideQueue) {
    if (!skip) return void(number.Roll(target, overrideQueue));
    number.Reset(target);
    number.Owner().SetActive(target != 0 || !number.HideOnLimit);
}

// The event and the battle are taken by value, as the coroutine goes on over many frames and has
// to keep them alive itself.
Routine PvPResult::Play(std::shared_ptr<const BaseDungeonFinishedEvent> event, Battle battle) {
    auto& audio = world.The<Audio>();
    bool won = battle->winner == PvPHistory::Winner::Attacker;
    // The battle record holds the count before the fight: 500 with a change of -12 gives 488.
    int32_t before = battle->Attacker->Trophies, trophies = before + battle->AttackerTrophyChange;
    Fill(*event->DungeonRewards, *battle);
    co_await PlayFanfare();
    SetSeen(parts->Result->Owner(), true);
    (won ? parts->Won : parts->Lost).Go();
    co_await Pause(1.2f);
    // Still set if the pause just above was cut short. The animation must then jump to the end of
    // its intro, or it would lag behind the parts shown next.
    if (skip) {
        parts->SkipShow.Go();
        (won ? parts->SkipToWin : parts->SkipToLose).Go();
    }
    parts->LeagueProgress->SetActive(true);
    co_await Pause(0.5f);
    parts->TrophyChange->SetActive(true);
    (won ? parts->TrophiesWon : parts->TrophiesLost).Go();
    if (won) audio.Play("UIReward", {.Variation = "Hero"});
    co_await Pause(0.3f);
    if (won) co_await parts->League.Win(meta, before, trophies, skip, true);
    else co_await parts->League.Lose(meta, before, trophies, skip);
    co_await PlayRivals(event->DungeonRewards, battle);
    // A defeat stops here: no chest, no new records and no filling of the experience bar. The last
    // wait can't be cut short once it has begun.
    if (!won) {
        SetSeen(*parts->RecordsKept, true);
        if (!skip) co_yield WaitSeconds(0.5f);
        co_return;
    }
    co_await Pause(0.25f);
    co_await PlayPrizes(event, trophies);
}

// The second page.
Routine PvPResult::PlayPrizes(std::shared_ptr<const BaseDungeonFinishedEvent> event, int32_t trophies) {
    // The leaderboards are awaited first, so chest, records and experience start after ShowPvP has
    // finished.
    auto& audio = world.The<Audio>();
    meta.DungeonReward->ShowWayOn();
    co_await meta.RewardLeaderboards->ShowPvP();
    parts->Hurry->SetActive(true);
    bool hasChest = !event->RewardChest.IsEmpty();
    parts->ChestText->SetActive(hasChest);
    // Stands in the chest's place when the fight brought none; the text beside it is hidden then.
    parts->Chest->Sprite = "GoldTrophy";
    if (hasChest) {
        auto& inventory = *metagame.InventoryEngine;
        parts->Chest->Sprite = ChestPicture(inventory.GetChest(event->RewardChest).ChestData.GraphicId, inventory.GetChestIconId(event->RewardChest));
        audio.Play("DropChest");
    }
    co_await Pause(0.5f);
    parts->Records->SetActive(true);
    co_await PlayRecords(trophies);
    co_await meta.DungeonReward->ExperienceBarFill(event->DungeonRewards, &*parts->ExperienceRequired, &*parts->ExperienceMeter, &*parts->Rank);
    if (!skip) co_yield WaitSeconds(0.5f);
}

// Doesn't use Pause, because a sound has to come in the middle of the wait. The first two sounds
// are started together and spaced by their delays.
Routine PvPResult::PlayFanfare() {
    constexpr float seconds = 1, piercing = 0.85f;
    auto& audio = world.The<Audio>();
    audio.Play("GuildBossAttack", {.Delay = 0.45f, .Pitch = 1.6f});
    audio.Play("SkillImpact", {.Delay = 0.65f, .Variation = "Fireball"});
    skip = false;
    bool isHeard = false;
    for (float time = 0; time < seconds && !skip;) {
        co_yield Nothing;
        time += world.Time.Delta;
        // The sound is due when the time passes 0.85 seconds, or at once on a skip, so the result
        // isn't revealed without it. As the time is added before this test, a long frame from 0.8
        // to 1.1 still plays it.
        if (!skip && (isHeard || time <= piercing)) continue;
        audio.Play("StatusEffect", {.Pitch = 0.9f, .Variation = "StatusPiercingMonsters"});
        isHeard = true;
    }
}

// Reveals the rivals one after another with a running total, then the damage, the bonus and the
// final points. After a skip the remaining rivals follow without a wait.
Routine PvPResult::PlayRivals(std::shared_ptr<const DungeonRewards> rewards, Battle battle) {
    auto& audio = world.The<Audio>();
    parts->EnemyResults->SetActive(true);
    audio.Refill("PvPEnemyKill");
    co_await Pause(0.75f);
    int32_t points = 0, fighter = 0;
    for (size_t i = 0; i < std::min(MostRivals, battle->Defender->Heroes.size()); i++) {
        auto& rival = parts->Rivals[i];
        auto* kind = conf.heroes.Find(HeroDataId(battle->Defender->Heroes[i]->DataId.Get()));
        if (!kind) continue;                                                // a free place, or whom only a newer game knows: nobody fought
        // KilledPvpHeroIndices numbers those who fought, not the places. With a hero, a free place
        // and another hero, the last is at i = 2 but is fighter 1, so fighter may go up just for
        // known heroes.
        beaten[i] = std::ranges::count(rewards->KilledPvpHeroIndices, fighter++) > 0;
        audio.Play(beaten[i] ? "PvPEnemyKill" : "PvPEnemyMiss");
        rival.Card->GetOrAdd<Animator>().SetTrigger(beaten[i] ? "Defeat" : "Survive");
        rival.Card->GetOrAdd<HeroLayout>().Refresh();
        int32_t own = beaten[i] ? conf.GetPvpPointsForEnemyStars(kind->Stars) : 0;
        rival.Points->SetText(beaten[i] ? Format("+{0}", own) : Format("<color=#aebada>{0}</color>", Localized("reward.survived")));
        if (beaten[i]) Count(*parts->Points, points += own, false);
        if (!skip) co_yield WaitSeconds(0.4f);
    }
    int32_t damage = rewards->PvpHeroDamageDonePercentage;
    // The league is the one held before the fight, even if the result has changed it. Without a
    // league the bonus is 0.
    auto* league = metagame.PvPEngine->GetPvPLeagueData(battle->Attacker->Trophies);
    if (damage >= BonusFrom) audio.Play("RuneAccept");
    Count(*parts->Damage, damage, true);
    Count(*parts->Bonus, damage >= BonusFrom && league ? league->BonusPvpPoints : 0, true);
    co_await Pause(0.5f);
    if (damage >= AllDamage) audio.Play("UIReward", {.Variation = "Epic"});
    // The final figure comes from the battle record and isn't added up from the rivals and the
    // bonus, so it also settles any difference from the running total.
    Count(*parts->Points, battle->AttackerPvpPointsAwarded, false);
    co_await Pause(0.5f);
}

// A record must be beaten, not just reached. The all-time record is at least as high as the
// season's, so it needs no look if that one still stands. With records of 1200 and 1500, reaching
// 1230 plays the season's alone.
Routine PvPResult::PlayRecords(int32_t trophies) {
    co_await Pause(0.25f);
    if (trophies <= HighestBefore(true)) co_return;
    co_await PlayBest(parts->Season, trophies);
    if (trophies > HighestBefore(false)) co_await PlayBest(parts->AllTime, trophies);
    co_await Pause(0.5f);
}

// The league and the mark for a new record change after the count has arrived, so icon and name
// don't run ahead of the number.
Routine PvPResult::PlayBest(Best& best, int32_t trophies) {
    if (skip) best.Trophies->Reset(trophies);
    else {
        auto counting = best.Trophies->Roll(trophies, true);
        co_yield counting.Wait();
    }
    best.ShowLeague(metagame.PvPEngine->GetPvPLeagueData(trophies));
    if (best.IsNew) best.IsNew->SetActive(true);
}

}
