/*
 * Turns the kill count of a guild boss event into a list of reward tiers and plays the step from
 * the previous kill to the newest one. Init must come first: it loads the tier levels that NewTier
 * and FillBar read, and fills the list and the texts. Show starts the cue, and FillBar then moves
 * the bar and stays alive until the list has nothing left to collect.
 */
#include "client/screens/guild/guild_boss_milestones.h"

#include "client/screens/map/dungeon_reward.h"
#include "client/screens/meta_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/ui_screen.h"
#include "client/visuals/hero_handler.h"
#include "engine/config/config.h"
#include "engine/config/event_data.h"
#include "engine/config/monster_data.h"
#include "engine/game/metagame.h"
#include "engine/player/player.h"
#include "engine/rules/guild/guild_boss_engine.h"
#include "platform/content/animator.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

struct GuildBossMilestones::Parts : ViewOf<GuildBossMilestones::Parts> {
    static inline const Strings Of{"Screens/DungeonReward"};
    Link<Object> List{*this, "MilestoneRewardsList"}, BossFigure{*this, "BossFigure"};
    Link<Text> Title{*this, "MilestoneRewards/Title"}, DungeonName{*this, "MilestoneRewards/DungeonName"}, SlayText{*this, "SlayText"};
    Cue Appear{*this, "ShowMilestoneRewards"};
};

GuildBossMilestones::GuildBossMilestones(MetaClient& client)
    : ClientBase(client, ScreenType::DungeonReward), parts(Bound<Parts>()), list(meta) {
    list.Bind(*parts->List);
}
GuildBossMilestones::~GuildBossMilestones() = default;

// Only an exact hit counts as new. With levels 1, 5 and 10, a fifth kill gives index 1, while a
// sixth gives -1, although tier 1 stays reached.
int32_t GuildBossMilestones::NewTier(const GuildBossEventDataId& event) const {
    auto reached = std::ranges::find(levels, metagame.GuildBossEngine->GetGuildBossKills(event));
    return reached == levels.end() ? -1 : int32_t(reached - levels.begin());
}

void GuildBossMilestones::Init(const GuildBossEventDataId& event) {
    levels = conf.guildBossEvents.Contains(event) ? conf.guildBossEvents.At(event).PersonalTierLevels : std::vector<int32_t>();
    if (levels.empty()) return;
    // What is collected from a chest lies over this page; it comes back as it was.
    list.Fill(event, [this] { screen->EnabledOnce.Add(*this, [this] { Show(); }); });
    list.ShowBar(0);
    // The fresh tier starts with both marks off, so that FillBar can turn it on after the bar has
    // arrived.
    if (auto* row = list.Find(NewTier(event)); row && !player.IsGuildBossMilestoneRewardClaimed(event, NewTier(event))) row->Show(false, false);
    auto* monster = conf.monsters.Find(metagame.GuildBossEngine->GetCurrentGuildBossDataId(event));
    if (!monster) return;
    hub.HeroHandler->ShowFigure(*parts->BossFigure, (*monster)->LargePortraitId);
    parts->Title->SetText(Localized("word.victory"));
    parts->DungeonName->SetText((*monster)->Name());
    parts->SlayText->SetText(Format(Localized("guildboss.victorycount"), metagame.GuildBossEngine->GetGuildBossKills(event)));
}

void GuildBossMilestones::Show() { parts->Appear.Go(); }

// The event is taken by value because the routine goes on after its caller's reference may have
// ended.
Routine GuildBossMilestones::FillBar(GuildBossEventDataId event) {
    if (levels.empty()) co_return;
    list.CenterReached();
    int32_t kills = metagame.GuildBossEngine->GetGuildBossKills(event);
    co_await list.FillBar(kills - 1, kills);
    if (auto* row = list.Find(NewTier(event))) row->Show(true, player.IsGuildBossMilestoneRewardClaimed(event, NewTier(event)));
    // Starting from 0 makes the first round set up the button; later rounds do so again when the
    // count has changed, so each tap gets the next waiting tier.
    int32_t shown = 0;
    while (int32_t left = list.ToCollect()) {                               // the big button collects one after the other, then it leads on
        if (std::exchange(shown, left) != left) {
            meta.DungeonReward->ShowWayOn("word.claim");
            meta.DungeonReward->NextPage = [this, tier = list.CenterWaiting()] { list.Collect(tier); };
        }
        co_yield Nothing;
    }
}

}
