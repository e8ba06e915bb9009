/*
 * Shows the guild boss and leads into the fight, or to the dungeons that must be beaten while he
 * hides. OpenGuildBossMenu loads the event's data and reaches the menu by way of the map; from
 * then on RefreshCurrentGuildBossTab picks the page to fill from the name of the chosen tab. Timer
 * ticks redraw only energy, dates and health, and refill the whole tab when the boss begins or
 * stops hiding. Figures, milestones and guild rewards remember what they were last built for, so
 * that they are rebuilt only on a change. Most methods ask for the active event anew, since it may
 * end while the menu is open.
 */
#include "client/screens/guild/guild_boss_menu.h"

#include "client/screens/chests/rewards.h"
#include "client/screens/guild/leaderboard_lists.h"
#include "client/screens/heroes/reinforcements.h"
#include "client/screens/map/dungeon_client.h"
#include "client/screens/map/dungeon_selector.h"
#include "client/screens/meta_client.h"
#include "client/screens/options/tutorial_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/main_menu_page.h"
#include "client/shell/ui_screen.h"
#include "client/ui/lists/u_scroll_list.h"
#include "client/ui/tap.h"
#include "client/ui/widgets/tabs.h"
#include "client/visuals/hero_handler.h"
#include "client/visuals/icons.h"
#include "client/visuals/marker_manager.h"
#include "client/visuals/texts.h"
#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/config/event_data.h"
#include "engine/config/monster_data.h"
#include "engine/foundation/language.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/player/player.h"
#include "engine/rules/events/config_event_engine.h"
#include "engine/rules/guild/guild_boss_engine.h"
#include "engine/rules/map/dungeon_engine.h"
#include "platform/content/content.h"
#include "platform/scene/view.h"
#include "platform/ui/text.h"
#include "protocol/game.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

struct GuildBossMenu::Parts : ViewOf<GuildBossMenu::Parts> {
    static inline const Strings Of{"Screens/GuildBossMenu"};
    Link<Button> ScreenBackground{*this, "ScreenBackground"}, FightButton{*this, "FightButton"}, PanelBackground{*this, "DungeonPanel/BG"},
        PanelClose{*this, "DungeonPanel/CloseButton"};
    Link<TabManager> Tabs{*this, "Tabs"};
    Link<Object> LoadingPanel{*this, "LoadingPanel"}, Place{*this, "Place"};
    Link<Text> Title{*this, "Title"}, HeaderDescription{*this, "HeaderDescription"};

    Link<Object> Portrait{*this, "GuildBossPortrait"}, HidingPanel{*this, "HidingPanel"}, EnergyCost{*this, "GuildBossEnergyCost"},
        Prize{*this, "GrandPrize/Portrait"}, HealthBar{*this, "GuildBossHealthBar"};
    Link<Text> Level{*this, "GuildBossLevel"}, HideTimer{*this, "GuildBossHideTimer"}, Hiding{*this, "GuildBossHiding"},
        FightText{*this, "FightButton/Text"}, EnergyText{*this, "EnergyText"}, PrizeText{*this, "GrandPrize/Description"},
        PrizeText2{*this, "SecondaryDescription"}, HealthText{*this, "GuildBossHealthBar/Text"};
    Link<Image> PrimaryElement{*this, "PrimaryElement"}, SecondaryElement{*this, "SecondaryElement"},
        Health{*this, "GuildBossHealthBar/Bar"};

    Link<Object> DungeonPanel{*this, "DungeonPanel"}, Milestones{*this, "MilestoneList"};
    Link<Text> PanelTitle{*this, "DungeonPanel/Title"};
    Link<UScrollList> DungeonList{*this, "DungeonList"}, GuildRewardList{*this, "GuildRewardList"};
    Link<Text> MilestoneText{*this, "MilestoneRewardsPage/Description"};
    Link<Text> PlayerKills{*this, "PlayerSlayCount"}, GuildKills{*this, "GuildLeaderboardPage/GuildSlayCount"};
    Link<GuildBossLeaderboardList> Leaderboard{*this, "LeaderboardList"};
    Link<Text> GuildRank{*this, "LeaderboardPosition"}, GuildKills2{*this, "GuildRewardsPage/GuildSlayCount"};
};

// Not kept between refreshes: ShowGuildRewards binds one to each row of the list in turn.
struct GuildBossMenu::GuildReward : ViewOf<GuildBossMenu::GuildReward> {
    static inline const Strings Of{"GuildBossGuildRewardLayout"};
    Link<Text> Position{*this, "Position"};
    Link<Object> HighlightedBG{*this, "HighlightedBG"};
    Link<Image> TopRankBG{*this, "TopRankBG"};
};

GuildBossMenu::GuildBossMenu(MetaClient& client) : ClientBase(client, ScreenType::GuildBossMenu), parts(Bound<Parts>()), milestones(meta) {
    milestones.Bind(*parts->Milestones);
    OnBack(*parts->ScreenBackground, 100, [this] { screens.DisableWindow(); });
    // These close the dungeon panel alone and leave the menu open beneath it.
    for (auto* button : {&*parts->PanelBackground, &*parts->PanelClose})
        OnBack(*button, 200, [this] { parts->DungeonPanel->SetActive(false); });
    OnTap(*parts->FightButton, [this] { Fight(); });
    hub.MarkerManager->Add("GuildBossPrizes", [this] { return CountPrizes(); });
    parts->Tabs->OnTabChange.Add(*this, [this](Tab&) { RefreshCurrentGuildBossTab(); });
    screen->Enabled.Add(*this, [this] {                                     // also after a fight, which changes the prizes
        // Makes ShowMilestones fill its list again, even for the same event.
        milestonesOf = {};
        parts->DungeonPanel->SetActive(false);
        // A kill count of -1 means it hasn't been loaded. The panel is put up only here;
        // RefreshCurrentGuildBossTab takes it away once the count is there.
        parts->LoadingPanel->SetActive(player.GuildBossKillCount() == -1);
        RefreshCurrentGuildBossTab();
    });
}
GuildBossMenu::~GuildBossMenu() = default;

void GuildBossMenu::OpenGuildBossMenu() {
    auto& rules = *metagame.GuildBossEngine;
    auto event = rules.GetActiveGuildBossEvent();
    // Without an event there is nothing to look up: the At below needs a valid id.
    if (event.IsEmpty()) return;
    auto* dungeon = metagame.DungeonEngine->GetDungeon(conf.guildBossEvents.At(event).DungeonId);
    // A dungeon that can't be found is shown with a price of 0.
    parts->EnergyText->SetText(dungeon ? metagame.DungeonEngine->PriceOf(*dungeon->Data).Entry : 0);
    rules.LoadGuildBossInfo(event);
    meta.TutorialClient->OpenSlide(TutorialSlideDataId("GuildBossSlide01"));
    // The map must be the current screen before the next step, which goes from the map's tutorial
    // on to this menu. Instant, so the player isn't led through a transition first.
    if (screens.CurrentScreen() != ScreenType::Map) screens.GoToScreen(ScreenType::Map, {.Force = true, .Instant = true});
    Start("GoToGuildBossMenuAfterMapTutorial", meta.DungeonClient->GoToScreenAfterMapTutorial(ScreenType::GuildBossMenu));
    rules.StartGuildBossEvent(event);
}

// Ends in one of three ways: no event closes the window, a hiding boss opens the list of dungeons,
// and otherwise the choice of reinforcements opens for the event's dungeon and the menu closes.
void GuildBossMenu::Fight() {
    auto event = metagame.GuildBossEngine->GetActiveGuildBossEvent();
    if (event.IsEmpty()) return screens.DisableWindow();
    if (metagame.GuildBossEngine->GuildBossIsHiding()) return OpenDungeonPanel();
    meta.Reinforcements->GoToReinforcements(conf.guildBossEvents.At(event).DungeonId);
    screens.DisableScreen(ScreenType::GuildBossMenu);
}

void GuildBossMenu::RefreshCurrentGuildBossTab() {
    auto tab = parts->Tabs->CurrentTab();
    // Stands before the early return, so the loading panel goes even if no tab can be filled now.
    if (player.GuildBossKillCount() != -1) parts->LoadingPanel->SetActive(false);
    auto event = metagame.GuildBossEngine->GetActiveGuildBossEvent();
    if (!tab || !screen->IsActive() || event.IsEmpty()) return;             // it may have ended meanwhile
    parts->Title->SetText(conf.monsters.At(metagame.GuildBossEngine->GetCurrentGuildBossDataId(event))->Name());
    // The names of the tab objects in the content must match the strings below; a tab with another
    // name changes nothing but Title and Place.
    auto& name = tab->Owner().Name;
    parts->Place->SetActive(name == "Summary");
    if (name == "Summary") ShowSummary();
    else if (name == "MilestoneRewards") ShowMilestones();
    else if (name == "GuildLeaderboard") ShowLeaderboard();
    else if (name == "GuildRewards") ShowGuildRewards();
}

// --- the boss ---

void GuildBossMenu::ShowSummary() {
    auto& rules = *metagame.GuildBossEngine;
    auto event = rules.GetActiveGuildBossEvent();
    auto& data = conf.guildBossEvents.At(event);
    auto& monster = *conf.monsters.At(rules.GetCurrentGuildBossDataId(event));
    bool isHiding = rules.GuildBossIsHiding();
    constexpr Color silhouette{0.12f, 0.12f, 0.16f, 1};
    // While he hides, the same portrait is tinted nearly black, so only his outline shows.
    ShowFigure(*parts->Portrait, monster.LargePortraitId, portrait, isHiding ? silhouette : Color{});
    parts->Level->SetText(Format(Localized("guildboss.level"), rules.GetGuildBossLevel()));
    parts->PrizeText->SetText(rules.GetGuildBossEventRewardDescription(event));
    parts->PrizeText2->SetText(Localized("guildboss.summary.secondaryrewarddescription"));
    // Place is an index into the monster's elements. With a single element the first icon shows
    // and the second is hidden; the size is checked again before the sprite is read.
    for (auto [image, place] : {std::pair(&*parts->PrimaryElement, size_t(0)), {&*parts->SecondaryElement, size_t(1)}}) {
        image->Owner().SetActive(place < monster.Elements.size());
        if (place < monster.Elements.size()) image->Sprite = ElementIcon(monster.Elements[place]);
    }
    parts->FightText->SetText(isHiding ? Localized("guildboss.summary.todungeons")
                                       : Str::ToTitleCase(Localized("guildboss.summary.fight")) + "!");
    parts->EnergyCost->SetActive(!isHiding);
    // Also stores in wasHiding the state this page was drawn for.
    ShowEnergy();
    // The grand prize is that of the last personal tier: with 5 levels, tier 4 is asked for, as
    // tiers count from 0.
    auto hero = rules.TryGetGuildBossRewardHeroId(event, int32_t(data.PersonalTierLevels.size()) - 1);
    if (hero) ShowFigure(*parts->Prize, *hero, prize, {});
    else ClientLog.Warning("No guild boss specific hero reward set!");
}

// The caller passes the member that remembers the hero in this place, portrait or prize. The
// figure is loaded only when the hero differs, but the shade is set on each call, since hiding can
// change while the hero stays the same.
void GuildBossMenu::ShowFigure(Object& place, const HeroDataId& hero, HeroDataId& shown, Color shade) {
    if (shown != hero) hub.HeroHandler->ShowFigure(place, hero);
    shown = hero;
    if (auto image = place.InChildren<Image>(true)) image->Color = shade;
}

void GuildBossMenu::RefreshTimers() {
    // Timers tick for closed windows too; this one has nothing to redraw then.
    if (!screens.IsWindowOpen(ScreenType::GuildBossMenu)) return;
    if (metagame.GuildBossEngine->GetActiveGuildBossEvent().IsEmpty()) return screens.DisableWindow();          // he has gone
    RefreshGuildBossEnergy();
}

void GuildBossMenu::RefreshGuildBossEnergy() {
    // Read before ShowEnergy overwrites it. The refill below can't loop, because ShowSummary calls
    // ShowEnergy directly and not this method.
    bool before = wasHiding;
    ShowEnergy();
    if (wasHiding != before) RefreshCurrentGuildBossTab();
}

// Must cope with an ended event: the dates become empty, and the hiding panel, the health bar and
// the timer are switched off.
void GuildBossMenu::ShowEnergy() {
    auto& rules = *metagame.GuildBossEngine;
    auto event = rules.GetActiveGuildBossEvent();
    bool isHiding = !event.IsEmpty() && rules.GuildBossIsHiding();
    parts->HeaderDescription->SetText(event.IsEmpty() ? "" : DatesOf(event));
    parts->HidingPanel->SetActive(isHiding);
    parts->Hiding->SetText(StillToBeat());
    parts->HealthBar->SetActive(!event.IsEmpty() && !isHiding);
    auto untilItHides = int32_t(rules.GetGuildBossHidingSeconds());
    // The timer shows only while he is out, above level 1, with time left, and when no event keeps
    // him from hiding.
    bool hides = !event.IsEmpty() && !isHiding && rules.GetGuildBossLevel() > 1 && untilItHides > 0 &&
                 !metagame.ConfigEventEngine->GetActiveTitanNeverHidesEvent();
    // Switches the timer's parent, so whatever surrounds the text disappears with it.
    parts->HideTimer->Owner().Parent()->SetActive(hides);
    auto time = FormatToTime(metagame, untilItHides, true, false, Str::TimeFormat::Full);
    if (hides) parts->HideTimer->SetText(Format(Localized("guildboss.hides"), time));
    parts->Health->SetFill(HealthBar());
    // Rounded up, so that 1 of 1,000 health points reads 1% and not 0%.
    parts->HealthText->SetText(Format("{0}%", int32_t(std::ceil(HealthLeft() * 100))));
    wasHiding = isHiding;
}

float GuildBossMenu::HealthLeft() const {
    int32_t left = player.GuildBossHpLeft(), all = player.GuildBossHpMax();
    // 250 of 1,000 gives 0.25. If either value is below 1 the boss counts as unhurt, which also
    // avoids a division by zero.
    return left >= 1 && all >= 1 ? float(left) / float(all) : 1;
}

float GuildBossMenu::HealthBar() const {
    constexpr float least = 0.07f;
    // Squeezes the share into 0.07 to 1, so a sliver stays visible: 0.25 becomes 0.25 x 0.93 +
    // 0.07 = 0.3025, and 1 stays 1.
    return HealthLeft() * (1 - least) + least;
}

std::string GuildBossMenu::DatesOf(const GuildBossEventDataId& event) const {
    auto range = metagame.GuildBossEngine->GetGuildBossEventRange(event);
    auto write = [locale = GetActiveLocale(game.Callbacks.Language())](int64_t time) { return ShortDate(time, locale); };
    // An event that is over gives 0 instead of a negative time, and the upper bound keeps the cast
    // below from overflowing.
    int64_t left = std::clamp<int64_t>(metagame.GuildBossEngine->GetGuildBossRemainingTime(event), 0, INT32_MAX);
    return Format("{0} - {1} ({2})", write(range.Start), write(range.End),
                  FormatToTime(metagame, int32_t(left), true, false, Str::TimeFormat::Full));
}

std::string GuildBossMenu::StillToBeat() const {
    // With 5 dungeons required and 2 beaten, 3 are left.
    int32_t left = metagame.GuildBossEngine->GetGuildBossHidingDungeonRequirement() - player.GuildBossHidingDungeonsBeaten();
    return Format(Localized("GuildBoss.Hiding"), left);
}

bool GuildBossMenu::ShowsWays() const { return parts->DungeonPanel->Active(); }

void GuildBossMenu::OpenDungeonPanel() {
    parts->DungeonPanel->SetActive(true);
    parts->PanelTitle->SetText(StillToBeat());
    // Emptied first, or each opening would add the same dungeons once more.
    parts->DungeonList->Clear();
    auto area = metagame.DungeonEngine->GetCurrentAreaId();
    for (auto& id : metagame.DungeonEngine->GetArea(area)->Data->DungeonIds) {
        auto* dungeon = metagame.DungeonEngine->GetDungeon(id);
        // An id of the area for which the rules have no dungeon gets no row.
        if (!dungeon) continue;
        auto& row = meta.DungeonSelector->InstantiateDungeonLayout(*dungeon, false);
        OnTap(row.GetOrAdd<Button>(), [this, id, area] {
            // Looked up at the tap, as the state may have changed since the row was made. A locked
            // dungeon, or a screen change under way, makes the tap do nothing.
            auto* chosen = metagame.DungeonEngine->GetDungeon(id);
            if (screens.ScreenChangeInProgress() || chosen->State == DungeonState::Locked) return;
            screens.DisableScreen(ScreenType::GuildBossMenu);
            // Area, difficulty and dungeon are set before the selector opens, so that it starts
            // from this choice and not from the last one made on the map.
            meta.DungeonClient->SelectedAreaId = area;
            meta.DungeonClient->Difficulty = DungeonDifficulty::Normal;     // which this list holds
            meta.DungeonClient->SelectedDungeonId = id;
            meta.DungeonSelector->Open(area, true);
            meta.DungeonSelector->SelectDungeon(id);
        });
        parts->DungeonList->Add(row);
    }
}

// --- prizes and ranks ---

void GuildBossMenu::ShowMilestones() {
    auto event = metagame.GuildBossEngine->GetActiveGuildBossEvent();
    int32_t kills = player.GuildBossKillCount();
    auto& levels = conf.guildBossEvents.At(event).PersonalTierLevels;
    // Takes the first level above the kills, so the levels must ascend. With levels 1, 3, 5 and 3
    // kills it finds 5, and the text says 2 are still to win.
    auto next = std::ranges::find_if(levels, [kills](int32_t level) { return level > kills; });
    parts->MilestoneText->SetText(
        next == levels.end() ? Localized("guildboss.milestonerewards.allgained")
                             : Format("{0} " + Localized("guildboss.milestonerewards.victoriestoearn"), *next - kills));
    // The text above follows the kills on every refresh, but the list is filled only once per
    // event and opening, so switching tabs doesn't scroll it back.
    if (milestonesOf == event) return;
    milestonesOf = event;
    milestones.Fill(event, {});
    milestones.CenterReached();
}

int32_t GuildBossMenu::CountPrizes() const {
    auto event = metagame.GuildBossEngine->GetActiveGuildBossEvent();
    if (event.IsEmpty()) return 0;
    auto& levels = conf.guildBossEvents.At(event).PersonalTierLevels;
    int32_t count = 0;
    for (size_t tier = 0; tier < levels.size(); tier++)
        count += player.GuildBossKillCount() >= levels[tier] && !player.IsGuildBossMilestoneRewardClaimed(event, int32_t(tier));
    return count;
}

std::string GuildBossMenu::GuildKills() const {
    auto guild = metagame.GuildEngine->IsGuildMember() ? metagame.GuildEngine->GetGuildPublicState() : nullptr;
    // The guild's score may belong to an earlier event, so it counts only if the event ids match.
    // The "-" returned otherwise also tells the callers that the guild takes no part.
    bool takesPart = guild && std::string(guild->GuildBossEventId) == metagame.GuildBossEngine->GetActiveGuildBossEvent().StringValue();
    return takesPart ? Format("{0}", guild->GuildBossEventScore) : "-";
}

void GuildBossMenu::ShowLeaderboard() {
    auto kills = GuildKills();
    parts->PlayerKills->SetText(kills == "-" ? kills : Format("{0}", metagame.GuildBossEngine->GuildBossKillCountInGuild));
    parts->GuildKills->SetText(kills);
    parts->Leaderboard->Init(true);
}

void GuildBossMenu::ShowGuildRewards() {
    auto& rules = *metagame.GuildBossEngine;
    auto event = rules.GetActiveGuildBossEvent();
    auto kills = GuildKills();
    // 0 stands for no rank. The places below start at 1, so then no row is highlighted.
    int32_t own = kills == "-" ? 0 : rules.GuildBossLeaderboardRank();
    parts->GuildKills2->SetText(kills);
    parts->GuildRank->SetText(own > 0 ? Format("{0}", own) : "-");

    auto& data = conf.guildBossEvents.At(event);
    // Rows are made once per event. Later calls only write texts and highlights into them, which
    // is enough when the guild's rank has moved.
    bool isNew = guildRewardsOf != event;
    guildRewardsOf = event;
    if (isNew) parts->GuildRewardList->Clear();
    auto elements = conf.monsters.At(rules.GetCurrentGuildBossDataId(event))->Elements;
    // Keeps at most the first element; a boss without elements passes an empty list on.
    elements.resize(std::min<size_t>(elements.size(), 1));
    int32_t first = 1;
    // Levels and rewards are two lists in the config; the shorter one sets the number of rows, so
    // neither is read past its end.
    for (size_t i = 0; i < std::min(data.GuildRewardTierLevels.size(), data.GuildRewardTiers.size()); i++) {
        int32_t last = data.GuildRewardTierLevels[i];
        GuildReward row;
        if (isNew) {
            auto& made = world.The<Content>().Make(GuildReward::Of.front(), world.Workshop);
            parts->GuildRewardList->Add(made);
            auto& reward = conf.guildBossRewards.At(data.GuildRewardTiers[i]);
            meta.Rewards->RefreshRewardItems(
                *made.Search("Items"), reward,
                {.Id = Format("GuildBossMilestone-{0}", reward.Id), .Elements = elements, .InTwoLines = true, .RewardPrefab = "Menu/RewardAmount"});
        }
        // The row's place in the list is the tier's index, so nothing else may be added to this
        // list.
        row.Bind(*parts->GuildRewardList->GetItems()[i]);
        // Each level is the last rank of its tier, and the next tier starts one after it. Levels
        // 1, 3, 10 give "1", "2-3" and "4-10"; a guild ranked 2 has the second row highlighted.
        row.Position->SetText(first == last ? Format("{0}", last) : Format("{0}-{1}", first, last));
        row.HighlightedBG->SetActive(first <= own && own <= last);
        row.TopRankBG->Owner().SetActive(i < 3);
        row.TopRankBG->Sprite = GetGuildTopRankBG(int32_t(i) + 1);
        first = last + 1;
    }
}

}
