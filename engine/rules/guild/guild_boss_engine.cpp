/*
 * Runs the guild boss event: which event is active, how its start resets the player's progress,
 * how strong the boss is and how the guilds stand. The player's kill count drives most of it, as
 * the level is derived from it, and from the level follow the form, the stats and the number of
 * dungeons to beat while the boss hides. StartNewGuildBossEvent first settles the former event
 * through EndGuildBossEvent and then resets that count, an order that must stay. Guild standings
 * are asked for by LoadGuildBossInfo and stored by UpdateGuildBossInfo.
 */
#include "engine/rules/guild/guild_boss_engine.h"

#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/event_data.h"
#include "engine/config/hero_data.h"
#include "engine/config/monster_data.h"
#include "engine/foundation/arithmetic.h"
#include "engine/foundation/clock.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/messages/actions.h"
#include "engine/messages/game_events.h"
#include "engine/player/player.h"
#include "engine/player/records.h"
#include "protocol/messages.h"

namespace Qor::Engine {

// --- the event ---

DateRange GuildBossEngine::GetGuildBossEventRange(const GuildBossEventDataId& event) const {
    // An event without a usable range gets 0 to 0, so its remaining time is negative instead of an
    // error.
    auto& data = conf.guildBossEvents.At(event);
    return TryGetRange(data.StartDate, data.EndDate).value_or(DateRange(0, 0));
}

int64_t GuildBossEngine::GetGuildBossRemainingTime(const GuildBossEventDataId& event) const {
    // Milliseconds become whole seconds, cut towards zero: 1500 left gives 1, and half a second
    // after the end still gives 0.
    return (GetGuildBossEventRange(event).End - clock.Time()) / 1000;
}

// Where events overlap, the player stays in his own while it lasts.
GuildBossEventDataId GuildBossEngine::GetActiveGuildBossEvent() const {
    auto isActive = [&](const GuildBossEventDataId& event) { return GetGuildBossEventRange(event).IsWithinRange(clock.Time()); };
    auto own = player.ActiveGuildBossEventId();
    // Contains comes first because isActive looks the event up with At, and the player's own id
    // may be empty or no longer configured.
    if (conf.guildBossEvents.Contains(own) && isActive(own)) return own;
    // Otherwise the first active event in the order of the configuration is taken.
    for (auto& [id, event] : conf.guildBossEvents)
        if (isActive(id)) return id;
    return GuildBossEventDataId();
}

std::string GuildBossEngine::GetGuildBossEventRewardDescription(const GuildBossEventDataId& event) const {
    // Tiers count from 0, so ten levels make 9 the last one; the description names the hero form
    // that belongs to it, if there is one.
    int32_t lastTier = int32_t(conf.guildBossEvents.At(event).PersonalTierLevels.size()) - 1;
    auto hero = TryGetGuildBossRewardHeroId(event, lastTier);
    if (!hero) return GetLocalization("guildboss.summary.rewarddescriptiondefault");
    return Format(GetLocalization("guildboss.summary.rewarddescription"), conf.heroes.At(*hero).Name());
}

void GuildBossEngine::UnlockGuildBoss() {
    auto before = player.StateBefore();
    player.UnlockGuildBoss();
    SendChange(std::move(before), Pb::Messages::C2S_GuildBossUnlocked());
}

void GuildBossEngine::StartNewGuildBossEvent(const GuildBossEventDataId& event) {
    EngineLog.Debug("START NEW GUILD BOSS EVENT: {0}", event);
    // Must run before the kill count is reset: it reads the count to find the milestones reached,
    // and the rewards take their element from the boss at the present level. It also comes before
    // the snapshot below, as each claim takes and sends one of its own.
    EndGuildBossEvent();
    auto before = player.StateBefore();
    player.SetActiveGuildBossEventId(event);
    player.SetGuildBossKillCount(0);
    player.SetGuildBossHidingDungeonsBeaten(0);
    player.SetGuildBossHpLeft(0);
    player.SetGuildBossHpMax(0);
    player.SetGuildBossIsHiding(false);
    if (game.GuildBossHideTimer) game.GuildBossHideTimer->Reset(true);
    player.SetGuildBossAppearTimestamp();
    LoadGuildBossInfo(event);
    player.ReleaseGuildReinforcements();

    Pb::Messages::C2S_GuildBossHiding request;
    // Reads the timestamp that SetGuildBossAppearTimestamp has set above, so the request carries
    // the new appearance.
    request.Time = CreateTimestamp(player.GetGuildBossAppearTimestamp());
    request.ResetKillCount = true;
    request.EventId = event.StringValue();
    SendChange(std::move(before), std::move(request));
}

// Its victories are about to be forgotten, so what they have brought is given now.
void GuildBossEngine::EndGuildBossEvent() {
    // Remembered even if the event is no longer configured, because GetGuildBossKills answers from
    // these two fields after the reset.
    endedEvent = player.ActiveGuildBossEventId();
    killsInEndedEvent = player.GuildBossKillCount();
    auto* data = conf.guildBossEvents.Find(endedEvent);
    if (!data) return;
    auto ended = std::make_shared<GuildBossUnclaimedRewardsUpdatedEvent>();
    ended->EventId = endedEvent;
    // The index goes into both lists, so the shorter one sets the end.
    for (size_t i = 0; i < std::min(data->PersonalTierLevels.size(), data->PersonalRewardTiers.size()); i++) {
        // Skips instead of stopping, so the levels need not be sorted.
        if (data->PersonalTierLevels[i] > killsInEndedEvent) continue;
        auto claimed = ClaimMilestone(endedEvent, int32_t(i));
        // A milestone claimed earlier comes back as Fail and is not reported again. Chests are
        // gathered for the one event below, whereas TryClaimGuildBossMilestoneRewards posts its
        // chest at once.
        if (claimed.Result != ClaimRewardResult::Fail) ended->Milestones.push_back(int32_t(i));
        if (claimed.Chest) ended->Chests.push_back(claimed.Chest);
    }
    if (!ended->Milestones.empty()) Post(ended);
}

void GuildBossEngine::StartGuildBossEvent(const GuildBossEventDataId& event) {
    // Makes a repeated entry harmless: the start is recorded and sent once for an event.
    if (player.GuildBossEventStarted(event)) return;
    auto before = player.StateBefore();
    player.StartGuildBossEvent(event);
    SendChange(std::move(before), Pb::Messages::C2S_GuildBossStart{.EventId = event.StringValue(), .Time = Now()});
}

// --- the boss: another form every ten levels, and on the way there ever closer to the next one ---

static constexpr int32_t levelsOfForm = 10;

int32_t GuildBossEngine::GetGuildBossLevel() const { return player.GuildBossKillCount() + 1; }

int32_t GuildBossEngine::GetGuildBossKills(const GuildBossEventDataId& event) const {
    // The remembered count holds only while the event is no longer the active one. If the same
    // event was started anew, the running count is right; it is also the answer for any other
    // event.
    bool hasEnded = event == endedEvent && event != player.ActiveGuildBossEventId();
    return hasEnded ? killsInEndedEvent : player.GuildBossKillCount();
}

MonsterDataId GuildBossEngine::GetGuildBossDataId(const GuildBossEventDataId& event, int32_t form) const {
    return AtOrLast(conf.guildBossEvents.At(event).MonsterIds, form);
}

MonsterDataId GuildBossEngine::GetCurrentGuildBossDataId(const GuildBossEventDataId& event) const {
    // With no kills the level is 1, so the first form covers levels 1 to 9 and the second 10 to
    // 19.
    return GetGuildBossDataId(event, GetGuildBossLevel() / levelsOfForm);
}

// In single precision, as everywhere where the game is played: level 7 of 1000 and 2000 health has 1700, not 1699.
static int32_t Between(int32_t from, int32_t to, float part) { return from + int32_t(part * float(to - from)); }
// Cuts off the fraction, as Between does.
static int32_t Times(int32_t value, float factor) { return int32_t(factor * float(value)); }

std::shared_ptr<const OverrideMonsterData> GuildBossEngine::GetCurrentGuildBossOverrideData(const GuildBossEventDataId& event,
                                                                                           int32_t level) const {
    auto& data = conf.guildBossEvents.At(event);
    // Level 15 gives form 1 and 5 levels within it, so the stats lie halfway: between 2000 and
    // 4000 health it has 3000.
    int32_t form = level / levelsOfForm, levelInForm = level % levelsOfForm;
    auto& boss = *conf.monsters.At(GetGuildBossDataId(event, form));
    if (size_t(form) + 1 < data.MonsterIds.size()) {
        auto& next = *conf.monsters.At(GetGuildBossDataId(event, form + 1));
        // Level 1 is set to 0 so that the very first boss has the plain stats of its monster;
        // level 2 already has two tenths of the way.
        float part = level == 1 ? 0 : float(levelInForm) / float(levelsOfForm);
        return std::make_shared<OverrideMonsterData>(OverrideMonsterData{Between(boss.Health, next.Health, part),
                                                                         Between(boss.AreaStrength, next.AreaStrength, part),
                                                                         Between(boss.Defence, next.Defence, part)});
    }
    // From the last form on there is no next monster to approach, so the stats grow by a factor.
    // With three monsters, level 25 is 5 beyond level 20; a StatMultiplier of 0.5 gives 3.5, and
    // 1000 health becomes 3500. At level 20 itself the factor is 1.
    int32_t beyondLast = std::max(0, level - levelsOfForm * (int32_t(data.MonsterIds.size()) - 1));
    float factor = float(beyondLast) * data.StatMultiplier + 1;
    return std::make_shared<OverrideMonsterData>(
        OverrideMonsterData{Times(boss.Health, factor), Times(boss.AreaStrength, factor), Times(boss.Defence, factor)});
}

// Nine levels, that is up to 8 kills, need one dungeon; from level 10 on it takes two.
int32_t GuildBossEngine::GetGuildBossHidingDungeonRequirement() const { return GetGuildBossLevel() < 10 ? 1 : 2; }

bool GuildBossEngine::GuildBossIsHiding() {
    // Asking is what ends the hiding: the flag is cleared here once enough dungeons are beaten,
    // which is why this method is not const.
    if (player.GuildBossHidingDungeonsBeaten() >= GetGuildBossHidingDungeonRequirement()) player.SetGuildBossIsHiding(false);
    return player.GuildBossIsHiding();
}

int64_t GuildBossEngine::GetGuildBossHidingSeconds() const { return game.GuildBossHideTimer->TimeUntilTarget(); }

// --- how the guilds stand ---

void GuildBossEngine::LoadGuildBossInfo(const GuildBossEventDataId& event) {
    // The guilds of the present leaderboard are handed over before the request goes out; the
    // answer replaces that leaderboard.
    metagame.GuildEngine->AwaitPublicGuildStates(GuildBossLeaderboard.Guilds);
    dispatcher.Send(Pb::Messages::C2S_GuildBossInfo{.EventId = event.StringValue()});
}

Routine GuildBossEngine::UpdateGuildBossInfo(const GuildBossInfoUpdatedAction& action) {
    GuildBossKillCountInGuild = action.PlayerKillCount;
    // The rank is kept as it comes, counting from 0; GuildBossLeaderboardRank adds the 1 for
    // display.
    GuildBossLeaderboard = {metagame.GuildEngine->UpdatePublicGuildStates(action.Guilds), action.GuildRank};
    if (action.PublicGuildState) metagame.GuildEngine->UpdatePublicGuildState(action.PublicGuildState);
    EngineLog.Debug("Kills: {0}, Guilds: {1}, GuildRank: {2}", action.PlayerKillCount, action.Guilds.size(), action.GuildRank);
    co_yield std::make_shared<GuildBossInfoUpdatedEvent>();
}

}
