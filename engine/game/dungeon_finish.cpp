/*
 * Settles a finished dungeon. FinishRoutine picks the routine by the concrete type of the finish
 * event, and the normal one works through the map, experience, loot and chest, changing the player
 * and filling the event along the way. One request then reports the result, and only after it come
 * new features, the return of the guild boss and the invitation of the hero's lender. Whatever
 * these steps change and later ones compare is read at the very start.
 */
#include "core/log.h"
#include "engine/battle/dungeon_rewards.h"
#include "engine/config/chest_data.h"
#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/config/event_data.h"
#include "engine/game/game.h"
#include "engine/game/game_flow.h"
#include "engine/game/metagame.h"
#include "engine/messages/game_events.h"
#include "engine/player/chest.h"
#include "engine/player/player.h"
#include "engine/rules/arena/pvp_engine.h"
#include "engine/rules/chests/inventory_engine.h"
#include "engine/rules/events/achievement_engine.h"
#include "engine/rules/events/config_event_engine.h"
#include "engine/rules/events/event_engine.h"
#include "engine/rules/guild/guild_boss_engine.h"
#include "engine/rules/heroes/party_engine.h"
#include "engine/rules/map/dungeon_engine.h"
#include "protocol/messages.h"

namespace Qor::Engine {

Routine GameFlow::FinishRoutine(const Run& run, std::shared_ptr<BaseDungeonFinishedEvent> finished) {
    auto& id = run.Dungeon.Id;
    if (auto pvp = std::dynamic_pointer_cast<PvPDungeonFinishedEvent>(finished)) return PvPDungeonFinishedRoutine(id, pvp);
    if (auto boss = std::dynamic_pointer_cast<GuildBossDungeonFinishedEvent>(finished)) return GuildBossDungeonFinishedRoutine(id, boss);
    if (auto maze = std::dynamic_pointer_cast<MazeDungeonFinishedEvent>(finished)) return MazeDungeonFinishedRoutine(id, maze);
    // The noise was stored by MakeBattle, so this relies on the battle having been made from the
    // same run.
    return NormalDungeonFinishedRoutine(id, std::dynamic_pointer_cast<NormalDungeonFinishedEvent>(finished), *run.Noise);
}

// Id, event and noise are taken by value, because a coroutine keeps a reference parameter as a
// mere reference and may resume after the caller's object is gone.
Routine GameFlow::NormalDungeonFinishedRoutine(DungeonId dungeon, std::shared_ptr<NormalDungeonFinishedEvent> finished, QorNoise noise) {
    auto scope = callbacks.UseTrackingInstance(TrackingInstance::dungeon_finished, finished->BattleId);
    auto& data = conf.dungeons.At(dungeon);
    // Read before anything is given. Experience can raise the level and so unlock PvP, and
    // UnlockNewFeatures must compare with the old values; the chest is likewise chosen by whether
    // the one-time chest was used before this run.
    int32_t previousRank = player.Level();
    bool wasPvPUnlocked = metagame.PvPEngine->PvPUnlocked();
    auto before = player.StateBefore();
    bool oneTimeChestUsed = player.DungeonOneTimeChestUsed(dungeon);
    auto* doubleExp = metagame.ConfigEventEngine->GetActiveDoubleXpEvent();
    bool newAreaWithTutorial = false;

    if (finished->Won) {
        // Event dungeons don't lead on to new areas, so the flag stays false for them.
        if (metagame.EventEngine->IsEventDungeon(dungeon)) CompleteEventDungeon(dungeon, finished->ContinuesUsed);
        else newAreaWithTutorial = CompleteCampaignDungeon(data, finished->ContinuesUsed);
        metagame.DungeonEngine->WriteDungeonProgression();
        // During the event an ExpGain of 50 becomes 100.
        GiveDungeonRewards(dungeon, *finished->DungeonRewards, doubleExp ? 2 * data.ExpGain : data.ExpGain);
        GiveDungeonChest(data, *finished, oneTimeChestUsed, noise);
    }
    finished->AdBoostAvailable = true;
    // Counts lost runs too. MakeBattle picks the player's noise by this number, so the next run
    // draws on another one.
    player.IncrementRunningDungeonId();
    // A win or giving up uses an entry; a run that ends in neither way leaves the entries as they
    // were.
    if (finished->Won || finished->GiveUp) metagame.EventEngine->IncrementEventDungeonEntries(dungeon);
    EngineLog.Debug("CHEST ID: {0}", finished->RewardChest);

    Pb::Messages::C2S_DungeonFinished request;
    request.DungeonId = dungeon.StringValue();
    request.Won = finished->Won;
    request.Restart = finished->Restart;
    request.GiveUp = finished->GiveUp;
    request.CaptureIndices = finished->DungeonRewards->CaptureIndices();
    if (doubleExp) request.DoubleExpConfigEventId = doubleExp->Id;
    if (auto* event = metagame.ConfigEventEngine->GetActiveChestRarityEvent()) request.ChestRarityConfigEventId = event->Id;
    request.Time = Now();
    // Covers everything given above in one change. What follows must take its own state from
    // before, since this one is moved away.
    SendChange(std::move(before), std::move(request));

    bool newFeature = UnlockNewFeatures(wasPvPUnlocked, previousRank);
    // Each win counts towards the return of the boss, but the announcement is held back when there
    // is other news or the player is going straight into another run.
    if (player.GuildBossUnlocked() && finished->Won) BringGuildBossBack(!newFeature && !newAreaWithTutorial && !finished->Restart);
    if (finished->Restart) co_return;                                       // the lent hero stays

    auto invitation = metagame.PartyEngine->InviteReinforcementRoutine(finished->Won);
    while (invitation.Step()) {
        Yielded value = invitation.Take();
        auto* event = std::get_if<std::shared_ptr<GameEvent>>(&value);
        auto* info = event ? dynamic_cast<InfoEvent*>(event->get()) : nullptr;
        // The flag is set on the shared event before this routine ends, and EnterDungeonRoutine
        // yields that event only afterwards, so the client finds it already decided. The
        // invitation's own values are passed on unchanged.
        if (info && (info->NotificationId.StringValue() == "Friends.Invite" || info->NotificationId.StringValue() == "Friends.Full"))
            finished->WaitForFriendInvite = true;
        co_yield std::move(value);
    }
    ResetPartyFriendHero();
}

void GameFlow::ResetPartyFriendHero() {
    metagame.PartyEngine->PartyFriendHero = HeroId();
    metagame.PartyEngine->RefreshLeaderSkills();                            // of the PvP party too
}

// --- the map ---

// A dungeon won with continues counts as completed only when it is won again without them.
void GameFlow::SetCompleted(const DungeonId& dungeon, int32_t continuesUsed) {
    // A win with 2 continues gives CompletedWGems, and a later one without any raises it to
    // Completed. A dungeon that is Completed is left alone, so a replay with continues can't lower
    // it.
    auto* state = metagame.DungeonEngine->GetDungeon(dungeon);
    if (state && state->State != DungeonState::Completed)
        metagame.DungeonEngine->SetDungeonState(dungeon, continuesUsed > 0 ? DungeonState::CompletedWGems : DungeonState::Completed);
}

void GameFlow::CompleteEventDungeon(const DungeonId& dungeon, int32_t continuesUsed) {
    auto& achievements = *metagame.AchievementEngine;
    achievements.ProgressAllValid("EventDungeon", 1, TrackingSource::challenge, "challenge_complete");
    // A portal dungeon advances both achievements, this one and the general one above.
    if (metagame.EventEngine->IsPortalKeyDungeon(dungeon))
        achievements.ProgressAllValid("PortalDungeon", 1, TrackingSource::challenge, "challenge_complete");
    SetCompleted(dungeon, continuesUsed);
}

// The enum values serve as indices into arrays of three, so they have to stay within 0 to 2.
static constexpr DungeonDifficulty difficulties[] = {DungeonDifficulty::Normal, DungeonDifficulty::Nightmare, DungeonDifficulty::Hell};

// Completed dungeons and areas at each difficulty.
static std::array<Advancement, 3> CountCompleted(const DungeonEngine& dungeons) {
    std::array<Advancement, 3> counts;
    for (auto difficulty : difficulties) {
        counts[size_t(difficulty)].MinorBalance = dungeons.CountDungeonsCompleted(difficulty);
        counts[size_t(difficulty)].MajorBalance = dungeons.CountAreasCompleted(difficulty);
    }
    return counts;
}

bool GameFlow::CompleteCampaignDungeon(const DungeonData& dungeon, int32_t continuesUsed) {
    auto& dungeons = *metagame.DungeonEngine;
    auto& metrics = callbacks.Metrics();
    metrics.TrackActivity("complete_campaign_mission", "");
    // Counted before the dungeon and its area change, so that the difference shows what this win
    // brought.
    auto before = CountCompleted(dungeons);
    SetCompleted(dungeon.Id, continuesUsed);
    if (auto* area = AreaOf(dungeon.Id)) dungeons.ProgressCompletedArea(*area);
    bool newAreaWithTutorial = OpenNextDungeon(dungeon);
    metagame.AchievementEngine->ProgressAllValid("Dungeon", 1, TrackingSource::challenge, "challenge_complete");

    auto now = CountCompleted(dungeons);
    for (auto difficulty : difficulties) {
        auto& step = now[size_t(difficulty)];
        // If 11 dungeons were completed before and 12 are now, Minor is 1, and Major is 1 as well
        // if that finished an area. A replay that adds nothing gives 0 for both and is not
        // reported; a count that fell is treated as 0.
        step.Minor = std::max(0, step.MinorBalance - before[size_t(difficulty)].MinorBalance);
        step.Major = std::max(0, step.MajorBalance - before[size_t(difficulty)].MajorBalance);
        if (step.Minor > 0 || step.Major > 0)
            metrics.TrackProgressionCampaign(TrackingSource::challenge, "challenge_complete", dungeon.Id, difficulty, step);
    }
    return newAreaWithTutorial;
}

const Area* GameFlow::AreaOf(const DungeonId& dungeon) const {
    auto* found = metagame.DungeonEngine->GetDungeon(dungeon);
    // Null for an unknown dungeon as well as for one outside any area, so callers must check.
    return found && !found->AreaId.IsEmpty() ? metagame.DungeonEngine->GetArea(found->AreaId) : nullptr;
}

void GameFlow::OpenIfLocked(const DungeonId& dungeon) {
    auto* found = metagame.DungeonEngine->GetDungeon(dungeon);
    // Only a locked dungeon is touched; otherwise one already completed would fall back to Open.
    if (found && found->State == DungeonState::Locked) metagame.DungeonEngine->SetDungeonState(dungeon, DungeonState::Open);
}

// The way through an area leads to the next one; the end of an area opens its first nightmare, the last nightmare its first hell.
// True when a new area is open that has something to tell.
bool GameFlow::OpenNextDungeon(const DungeonData& dungeon) {
    auto* area = AreaOf(dungeon.Id);
    // Without a successor, the only thing left to open is the area's first hell dungeon, and only
    // from its last nightmare. No news is reported for that.
    if (dungeon.NextDungeonId.IsEmpty()) {
        bool endsNightmare = area && !area->Data->NightmareDungeonIds.empty() && area->Data->NightmareDungeonIds.back() == dungeon.Id;
        if (endsNightmare && !area->Data->HellDungeonIds.empty()) OpenIfLocked(area->Data->HellDungeonIds.front());
        return false;
    }
    auto* next = metagame.DungeonEngine->GetDungeon(dungeon.NextDungeonId);
    // On a replay the successor is already open, so the method stops here and no unlock is
    // announced twice.
    if (!next || next->State != DungeonState::Locked) return false;
    metagame.DungeonEngine->SetDungeonState(next->Id, DungeonState::Open);
    auto areaId = metagame.DungeonEngine->GetDungeon(dungeon.Id)->AreaId;
    bool newArea = !next->AreaId.IsEmpty() && !areaId.IsEmpty() && next->AreaId != areaId;
    bool hasTutorial = false;
    if (newArea) {
        // This is the area being left, not the one just reached: finishing its way through opens
        // its own nightmare.
        if (area && !area->Data->NightmareDungeonIds.empty()) OpenIfLocked(area->Data->NightmareDungeonIds.front());
        auto event = std::make_shared<AreaUnlockedEvent>();
        event->AreaId = next->AreaId;
        // Posted ahead of the dungeon's event, so that the new area is announced before the
        // dungeon in it.
        Post(event);
        auto* opened = conf.areas.Find(next->AreaId);
        hasTutorial = opened && !opened->SlideDataId.IsEmpty();
    }
    auto event = std::make_shared<DungeonUnlockedEvent>();
    event->DungeonId = next->Id;
    Post(event);
    return hasTutorial;
}

// --- rewards ---

void GameFlow::GiveDungeonRewards(const DungeonId& dungeon, DungeonRewards& rewards, int32_t experience, const std::string& action) {
    // These rewards belong to the finish event, so experience and levels written here reach the
    // client with it.
    rewards.Experience = experience;
    rewards.LevelsGained = player.GiveExperience(experience, TrackingSource::challenge, action);
    player.ClaimDungeonRewards(rewards, {TrackingSource::challenge, action, dungeon.StringValue(), TargetCategory::challenge});
}

// Without a free slot the chest is lost, but the player sees which one.
void GameFlow::GiveRewardChest(const WonChest& won, BaseDungeonFinishedEvent& finished) {
    // An empty kind means that nothing dropped, which is no error.
    if (won.Kind.IsEmpty()) return;
    if (!player.HasFreeTimerChestSlot()) {
        auto* data = conf.chests.Find(won.Kind);
        if (!data) return;
        finished.ChestGraphicId = data->GraphicId;
        finished.ChestIconId = won.Icon.empty() ? data->IconId : won.Icon;
        return;
    }
    // The number is drawn only once a slot is known to be free, so a chest lost for want of room
    // uses none up.
    int32_t number = player.IncrementAndGetRunningChestId();
    finished.RewardChest = metagame.InventoryEngine->CreateChest(number, won.Kind, won.RuneSets, won.RuneQualityChances);
    if (finished.RewardChest.IsEmpty()) return;                             // of an unknown kind
    // A reference to the chest in the inventory: name and icon are set on the stored chest itself,
    // before the player receives it.
    auto& chest = metagame.InventoryEngine->GetChest(finished.RewardChest);
    chest.NameKey = won.NameKey;
    if (!won.Icon.empty()) chest.Icon = won.Icon;
    player.GiveTimerChest(finished.RewardChest, won.Source,
                          {won.Tracking, "chest_received", won.Kind.StringValue(), TargetCategory::chest});
}

std::string GameFlow::ChestNameKey(const DungeonData& dungeon) const {
    // The dungeon's own title comes first, then the name from its area, and last a general one for
    // dungeons outside any area.
    if (!dungeon.ChestTitle().empty()) return dungeon.ChestTitleKey();
    auto* area = AreaOf(dungeon.Id);
    return area ? area->Data->ChestNameKey() : "chest.specialname";
}

void GameFlow::GiveDungeonChest(const DungeonData& dungeon, BaseDungeonFinishedEvent& finished, bool oneTimeChestUsed,
                                const QorNoise& noise) {
    // If even one of the four kinds is missing, the dungeon gives no chest at all, not even its
    // one-time chest.
    for (auto* chest : {&dungeon.CommonChestId, &dungeon.RareChestId, &dungeon.EpicChestId, &dungeon.LegendaryChestId})
        if (chest->IsEmpty()) return;
    WonChest won;
    // The one-time chest replaces the ordinary drop and doesn't come on top of it; the noise is
    // then not used.
    if (!dungeon.OneTimeChestId.IsEmpty() && !oneTimeChestUsed) {
        EngineLog.Debug("Got OneTimeChest from dungeon {0}", dungeon.Id);
        won.Kind = dungeon.OneTimeChestId;
    } else won.Kind = metagame.DungeonEngine->GetDungeonChestDropId(dungeon, noise);
    won.RuneSets = dungeon.RuneSetStats;
    won.RuneQualityChances = metagame.DungeonEngine->GetRuneQualityChances(dungeon);
    won.NameKey = ChestNameKey(dungeon);
    GiveRewardChest(won, finished);
}

// --- what a won dungeon brings about ---

// At most one a run: who has earned several gets them one after another.
bool GameFlow::UnlockNewFeatures(bool wasPvPUnlocked, int32_t previousRank) {
    auto& pvp = *metagame.PvPEngine;
    // The level must cross the rank in this very run: with a rank of 10, going from 9 to 11
    // counts, going from 10 to 11 doesn't. The early return leaves a guild boss reached at the
    // same time for a later run.
    if (!wasPvPUnlocked && pvp.PvPEnabled() && pvp.PvPUnlocked() && previousRank < pvp.PvPUnlockRank() &&
        pvp.PvPUnlockRank() <= player.Level())
        return true;
    if (!player.GuildBossUnlocked() && GuildBossReached()) {
        metagame.GuildBossEngine->UnlockGuildBoss();
        metagame.GuildBossEngine->LoadGuildBossUnclaimedRewards();
        return true;
    }
    auto slide = UnlockByDungeon();
    if (slide && !slide->empty()) Post(Tutorial(*slide));
    // An unlock without a slide still counts as news: the optional is set but its slide is empty,
    // so nothing is posted and the answer is true.
    return slide.has_value();
}

// A guild boss in hiding shows itself again after a few won dungeons.
void GameFlow::BringGuildBossBack(bool announce) {
    auto before = player.StateBefore();
    // Raised whether or not the boss is hiding. With a requirement of 3, a hiding boss comes back
    // as soon as the counter reaches 3.
    player.SetGuildBossHidingDungeonsBeaten(player.GuildBossHidingDungeonsBeaten() + 1);
    if (player.GuildBossIsHiding() &&
        player.GuildBossHidingDungeonsBeaten() >= metagame.GuildBossEngine->GetGuildBossHidingDungeonRequirement()) {
        player.SetGuildBossIsHiding(false);
        player.SetGuildBossAppearTimestamp();
        game.GuildBossHideTimer->Reset(true);
        if (announce) Tell("GuildBoss.Appear");
    }
    // Sent even when the boss stays away, because the counter has changed in any case.
    SendGuildBossHiding(std::move(before));
}

}
