/*
 * Draws the map of the initial world with its areas, fog, side places and star chest, and plays
 * its one-time animations. Whenever the screen is enabled, Build draws everything from the
 * engines' state, then OpenMapDefaults returns to the selected dungeon or area. ShowArea gathers
 * the map's changes in the order of the areas, and ShowLastChange shows or plays the last of them.
 * Animations run as routines that wait until the map can be seen, and marks in local storage
 * record which have been played. ShowingMapTutorial holds back unlocking and fog while a change is
 * being told.
 */
#include "client/screens/map/world_map.h"

#include "client/screens/chests/chest_opening.h"
#include "client/screens/guild/guild_boss_menu.h"
#include "client/screens/map/dungeon_client.h"
#include "client/screens/map/dungeon_info.h"
#include "client/screens/map/dungeon_selector.h"
#include "client/screens/map/maze_client.h"
#include "client/screens/meta_client.h"
#include "client/screens/options/tutorial_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/client_signals.h"
#include "client/shell/scene_tools.h"
#include "client/shell/ui_screen.h"
#include "client/ui/lists/wexl_scroll_rect.h"
#include "client/ui/tap.h"
#include "client/ui/widgets/progress_bar.h"
#include "client/ui/widgets/text_helpers.h"
#include "client/visuals/hero_handler.h"
#include "client/visuals/info_client.h"
#include "client/visuals/marker_manager.h"
#include "client/visuals/texts.h"
#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/config/event_data.h"
#include "engine/config/globals.h"
#include "engine/config/monster_data.h"
#include "engine/config/tutorial_data.h"
#include "engine/game/metagame.h"
#include "engine/player/hero.h"
#include "engine/player/player.h"
#include "engine/rules/chests/inventory_engine.h"
#include "engine/rules/events/config_event_engine.h"
#include "engine/rules/events/event_engine.h"
#include "engine/rules/guild/guild_boss_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/heroes/party_engine.h"
#include "engine/rules/map/dungeon_engine.h"
#include "engine/rules/map/maze_engine.h"
#include "platform/audio/audio.h"
#include "platform/content/animator.h"
#include "platform/content/content.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

// A place beside the areas. The one of the guild's boss shows his portrait, and how he is.
struct WorldMap::PlaceView : ViewOf<WorldMap::PlaceView> {
    static inline const Strings Of{"Map/Place"};
    Link<Object> Lock{*this, "Lock"}, Picture{*this, "Picture"}, Portrait{*this, "TitanPortrait"}, HealthBar{*this, "HealthBar"};
    Link<Image> Health{*this, "HealthBar/Bar"};
    Link<Text> Timer{*this, "Timer"};
};

struct WorldMap::Parts : ViewOf<WorldMap::Parts> {
    static inline const Strings Of{"Screens/Map"};
    Link<WexlScrollRect> Worlds{*this, "Worlds"};
    Link<Button> StarChestArea{*this, "StarChestArea"};
    Link<ProgressBar> StarProgress{*this, "StarChestArea/ProgressBar"};
    Link<Text> StarCount{*this, "StarChestArea/Text"};
    Link<Object> BGNormal{*this, "BGNormal"}, BGReady{*this, "BGReady"}, MapOverlay{*this, "MapOverlay"};
    // Made by the first Build and kept for later visits, so each Build has to reset what an
    // earlier one drew on it.
    Ref<Object> World;
    // Stays unbound in a world without a GuildBoss place, which is why ShowBoss and RefreshTimers
    // test it first.
    PlaceView Boss;                                                         // not in every world
};

struct WorldMap::AreaView : ViewOf<WorldMap::AreaView> {
    static inline const Strings Of{"Map/Area"};
    Link<Object> Lock{*this, "Lock"}, Progress{*this, "Progress"}, CompletionMarker{*this, "CompletionMarker"},
        ProgressionMarker{*this, "ProgressionMarker"};
    Link<Text> ChapterName{*this, "ChapterName"};
    Link<TextColor> NameColor{*this, "ChapterName"};
    Link<Animator> Clips{*this, ""};
    Link<Button> Touch{*this, ""};
};

namespace {

struct StarsView : ViewOf<StarsView> {                                      // of an area, from the first to the third
    static inline const Strings Of{"MapCompletionMarker"};
    Links<Object> Earned{*this, "Completed"}, Missing{*this, "NotCompleted"}, New{*this, "New"};
};

}

enum { OpenColor, LockedColor };                                            // of an area's name

WorldMap::WorldMap(MetaClient& client) : ClientBase(client, ScreenType::Map), parts(Bound<Parts>()) {
    // Build has to come first: OpenMapDefaults marks an area inside parts->World, which doesn't
    // exist before the first Build.
    screen->Enabled.Add(*this, [this] {
        Build();
        OpenMapDefaults();
    });
    screen->Disabled.Add(*this, [this] {
        meta.SaveLocalBool("map_was_left", true);
        meta.DungeonClient->ShowingMapTutorial = false;                     // what still waits begins anew with the next visit
    });
    OnTap(*parts->StarChestArea, [this] {
        // The chest is requested only after Begin has agreed. If the engine then refuses, the
        // display is drawn again from its counts.
        if (meta.ChestOpening->Begin() && !metagame.InventoryEngine->TryOpenStarChest()) ShowStarChest();
    });
    // Gives 1 when the maze is unlocked but there is neither a valid current maze nor one being
    // started, otherwise 0. Both markers below use it.
    auto countNewMazes = [this] {
        auto& maze = *metagame.MazeEngine;
        return int32_t(maze.MazeUnlocked() && !maze.IsCurrentMazeValid() && !maze.StartingMaze());
    };
    hub.MarkerManager->Add("DarkMaze", countNewMazes);
    // Adds the two reasons together: enough stars and a new maze give 2, either one alone gives 1.
    hub.MarkerManager->Add("StarChest", [this, countNewMazes] {
        auto& dungeons = *metagame.DungeonEngine;
        return int32_t(dungeons.GetMapStarCount() >= dungeons.GetRequiredMapStarCount()) + countNewMazes();
    });
}
WorldMap::~WorldMap() = default;

void WorldMap::SetMapScrolling(bool enabled) { parts->Worlds->CanScroll = enabled; }

void WorldMap::OpenMapDefaults() {
    auto& selection = *meta.DungeonClient;
    ClientLog.Debug("SelDungeon: {0}, SelArea: {1}", selection.SelectedDungeonId, selection.SelectedAreaId);
    MarkLastArea();
    if (!selection.SelectedDungeonId.IsEmpty()) {
        auto* dungeon = metagame.DungeonEngine->GetDungeon(selection.SelectedDungeonId);
        if (dungeon && !dungeon->AreaId.IsEmpty()) {
            selection.Difficulty = dungeon->Difficulty;
            meta.DungeonSelector->Open(dungeon->AreaId, true);
            meta.DungeonSelector->SelectDungeon(dungeon->Id);
            return meta.DungeonSelector->BringIntoView(dungeon->Id);
        }
        // The selected dungeon is unknown to the engine or has no area, so it is dropped and the
        // second pass goes by the selected area. The reset must leave the id empty, or this call
        // would repeat without end.
        selection.ResetSelectedDungeon();
        return OpenMapDefaults();
    }
    meta.DungeonInfo->Close();
    if (selection.SelectedAreaId.IsEmpty()) meta.DungeonSelector->Close();
    else meta.DungeonSelector->Open(selection.SelectedAreaId, false);
}

// --- the world ---

static void Refuse(Object& place) {                                         // it is still closed
    place.World().The<Audio>().Play("UITapLocked", {.Delay = 0.1f});
    place.GetOrAdd<Animator>().SetTrigger("Locked");
}

void WorldMap::Build() {
    // This local id hides the member of the same name, hence this->world below.
    auto world = conf.globals->InitialWorldId;
    if (!parts->World) {
        parts->World = this->world.The<Content>().Make(Format("Menu/World/Worlds/{0}", world), *parts->Worlds->Content);
        if (auto boss = parts->World->Search("GuildBoss")) parts->Boss.Bind(*boss);
    }
    parts->Worlds->SetNormalizedPosition(1, 1);
    meta.DungeonClient->ShowingMapTutorial = false;
    // ShowArea fills the list anew. A PlaceOnce routine left over from an earlier visit compares
    // its trigger with the new list before it goes on.
    changes.clear();
    auto& areas = conf.worlds.At(world).AreaIds;
    size_t shown = 0;
    AreaDataId before;
    for (; shown < areas.size(); shown++) {
        auto place = parts->World->Search(areas[shown].StringValue());
        // The first area without a place in the world ends the loop; areas after it in the
        // configuration are not drawn. From here on, shown is the number of areas that were
        // passed.
        if (!place) break;
        // exchange hands over the area before and remembers this one: for A, B and C the calls get
        // nothing, A and B. An area unknown to the engine is not remembered, so without B, C would
        // get A.
        if (metagame.DungeonEngine->GetArea(areas[shown])) ShowArea(areas[shown], std::exchange(before, areas[shown]));
        else ShowAreaToCome(*place);
    }
    if (shown < areas.size())
        ClientLog.Warning("World {0} doesn't have area with desired index of {1}! Please add it or remove extra area IDs from the world data!",
                          world, shown + 1);
    // Needs the complete list of changes, so it follows the loop over the areas. The search after
    // it begins with the next number: with 5 areas passed it asks for Area6, then Area7, until no
    // place has that name.
    ShowLastChange();
    while (auto place = parts->World->Search(Format("Area{0}", ++shown))) ShowAreaToCome(*place);
    ShowPlaces();
    RefreshTimers();
    ShowStarChest();
}

// For places that have no area in the engine: drawn as locked, and a touch gets the sound and the
// shake but no hint about what to do.
void WorldMap::ShowAreaToCome(Object& place) {
    AreaView view;
    view.Bind(place);
    view.Lock->SetActive(true);
    view.Clips->SetBool("Locked", true);
    view.NameColor->SetColor(LockedColor);
    OnTap(*view.Touch, [&place] { Refuse(place); }, "");
}

// Marks the area selected last, or the current one if none was. The flag is written for each area
// found, so the mark of an earlier visit is removed by the same loop.
void WorldMap::MarkLastArea() {
    auto& last = meta.DungeonClient->LastSelectedAreaId;
    auto marked = last.IsEmpty() ? metagame.DungeonEngine->GetCurrentAreaId() : last;
    for (auto& area : conf.worlds.At(conf.globals->InitialWorldId).AreaIds)
        if (auto place = parts->World->Search(area.StringValue())) place->GetOrAdd<Animator>().SetBool("Active", area == marked);
}

// The engine must know the area, since the result of GetArea is used unchecked; Build tests that
// before it calls.
void WorldMap::ShowArea(const AreaDataId& id, const AreaDataId& before) {
    auto& area = *metagame.DungeonEngine->GetArea(id);
    auto state = area.GetAreaState();
    // The area is open already, but its unlocking hasn't been shown. It is therefore drawn with
    // lock and locked colour, and UnlockArea takes them away once the player can see it.
    bool opensNow = state == DungeonState::Open && meta.LoadLocalString("area_pending_unlock") == id.StringValue();
    bool isLocked = state == DungeonState::Locked;
    auto place = parts->World->Search(id.StringValue());
    AreaView view;
    view.Bind(*place);
    view.ChapterName->SetText(area.Data->Name());
    view.NameColor->SetColor(isLocked || opensNow ? LockedColor : OpenColor);
    view.Clips->SetBool("Locked", isLocked || opensNow);
    view.Lock->SetActive(isLocked || opensNow);
    view.Progress->SetActive(!isLocked);
    ShowStars(view, area);

    DespawnChildren(*view.ProgressionMarker);
    if (id == metagame.DungeonEngine->GetCurrentAreaId()) ShowLeader(view);
    if (opensNow) Start("AreaUnlockRoutine", UnlockArea(place, id.StringValue()));
    // An open area adds its own change, a completed one also that of its completion. With A
    // completed and B open the list is A's start, A's completion, B's start, so the last entry
    // belongs to the furthest area.
    if (!isLocked) {
        auto& data = *area.Data;
        ShowFog(data);
        if (!data.MapTrigger.empty()) changes.push_back({data.MapTrigger, data.SlideDataId, data.SlideDelay});
        if (state == DungeonState::Completed && !data.CompletionTrigger.empty())
            changes.push_back({data.CompletionTrigger, data.CompletionSlideDataId, data.CompletionSlideDelay});
    }

    // The handler goes by the state at the time of drawing, so a changed area needs a new Build.
    // It asks isLocked and not opensNow: an area still waiting for its animation can already be
    // entered. The first area has none before it, so its refusal comes without the hint that names
    // one.
    OnTap(*view.Touch, [this, place, id, before, isLocked] {
        if (!isLocked) {
            world.The<Audio>().Play("UITap");
            return meta.DungeonSelector->Open(id, false);
        }
        Refuse(*place);
        if (before.IsEmpty()) return;
        hub.InfoClient->InstantiateInfo(InfoDataId("AreaLocked"), *place, {metagame.DungeonEngine->GetArea(before)->Data->Name()}, {0, 25});
    }, "");
}

// Without a leader, or if the leader is not among the player's heroes, the pin is still made but
// its picture is left alone.
void WorldMap::ShowLeader(AreaView& view) {
    auto& pin = world.The<Content>().Make("MapProgressionMarker", *view.ProgressionMarker);
    auto leader = metagame.PartyEngine->GetCurrentParty(PartyType::Normal).Leader();
    auto* hero = leader.IsEmpty() ? nullptr : metagame.HeroEngine->TryGetHero(leader);
    if (auto picture = pin.Search("Portrait"); picture && hero)
        picture->GetOrAdd<Image>().Sprite = Format("{0}_Portrait", PortraitOf(metagame, hero->HeroDataId));
}

void WorldMap::ShowStars(AreaView& view, const Area& area) {
    DespawnChildren(*view.CompletionMarker);
    // A locked area gets neither stars nor dots; ShowArea hides its progress row as well.
    if (area.GetAreaState() == DungeonState::Locked) return;
    StarsView stars;
    stars.Bind(world.The<Content>().Make("MapCompletionMarker", *view.CompletionMarker));
    for (int32_t star = 1; star <= 3; star++) {
        size_t place = size_t(star) - 1;
        bool isEarned = area.GetStarCount() >= star;
        stars.Earned[place].SetActive(isEarned);
        stars.Missing[place].SetActive(!isEarned);
        auto key = Format("{0}_Star{1}", area.Id, star);
        // A star is new until its key has been saved, which happens right here on drawing. With 2
        // stars and only the first one saved, the second is shown as new with a sound, and the
        // next Build shows it as an ordinary one.
        bool isNew = isEarned && !meta.LoadLocalBool(key);
        stars.New[place].SetActive(isNew);
        if (!isNew) continue;
        meta.SaveLocalBool(key, true);
        world.The<Audio>().Play("UIMapStar", {.Delay = 0.35f});
    }
    ShowProgress(*view.Progress, area.Data->DungeonIds);
}

void WorldMap::ShowProgress(Object& dots, const std::vector<DungeonId>& dungeons) {
    DespawnChildren(dots);
    for (auto& dungeon : dungeons) {
        auto* data = metagame.DungeonEngine->TryGetDungeon(dungeon);
        // A dungeon the engine doesn't know counts as locked. The choice below relies on this, as
        // it asks data for IsFinished only when data is there.
        bool isLocked = !data || data->State == DungeonState::Locked;
        world.The<Content>().Make(isLocked ? "Map/LockedDungeon" : data->IsFinished() ? "Map/FinishedDungeon" : "Map/OpenDungeon", dots);
    }
}

// --- animations that are shown once ---

bool WorldMap::IsInView(const Object& part) const {
    // Tells whether the map itself can be seen at the moment; whether an area is scrolled into the
    // visible part is for IsInSight to say.
    bool isCovered = parts->MapOverlay->ActiveSelf() || screens.CurrentWindowScreen() != ScreenType::None;
    return part.Active() && !isCovered && !screens.ScreenChangeInProgress();
}

bool WorldMap::IsInSight(const Object& area) const {
    constexpr float edge = 100;                                             // so far from it an isle is seen whole
    auto& view = parts->Worlds->Owner();
    // Compares heights only, from centre to centre: in a view 1000 high, the area must be less
    // than 400 from the middle.
    return std::abs(area.Position().Y - view.Position().Y) < view.Rect().Size.Y / 2 - edge;
}

// Waits until the map is uncovered, no change is being told and the player has scrolled to the
// area. The area may vanish during a wait, so it is tested before each use that follows one.
Routine WorldMap::UnlockArea(Ref<Object> area, std::string id) {
    while (area && (!IsInView(*area) || meta.DungeonClient->ShowingMapTutorial || !IsInSight(*area))) co_yield Nothing;
    if (!area || meta.LoadLocalString("area_pending_unlock") != id) co_return;          // the map was opened again meanwhile
    AreaView view;
    view.Bind(*area);
    view.Clips->SetTrigger("Unlock");
    view.Clips->SetBool("Locked", false);
    world.The<Audio>().Play("UIMapStar");
    // Cleared before the pause, so that the animation isn't repeated if the routine is cut short
    // there: the next Build draws the area as open.
    meta.SaveLocalString("area_pending_unlock", "");
    view.NameColor->SetColor(OpenColor, 0, 1);
    co_yield WaitSeconds(0.6f);
    // The lock stays for 0.6 seconds while the Unlock animation runs, and is hidden only then.
    if (area) view.Lock->SetActive(false);
}

void WorldMap::ShowFog(const AreaData& area) {
    auto fog = area.TriggerDissolve.empty() ? nullptr : parts->World->Search(Format("FogOfWar/{0}", area.TriggerDissolve));
    if (!fog) return;
    // Dissolve saves this mark. Once it is there, the fog starts in its dissolved state and no
    // routine is needed.
    bool isGone = meta.LoadLocalBool("DissolveTriggered_" + area.TriggerDissolve);
    fog->GetOrAdd<Animator>().SetController(isGone ? "Dissolved" : "Default");
    if (!isGone) Start("AnimateDissolve", Dissolve(fog, area.DissolveDelay));
}

Routine WorldMap::Dissolve(Ref<Object> fog, float delay) {
    // The delay runs before the wait for the map, so a player who comes back late sees the fog
    // dissolve without a further pause.
    if (delay > 0) co_yield WaitSeconds(delay);
    while (fog && (!IsInView(*fog) || meta.DungeonClient->ShowingMapTutorial)) co_yield Nothing;
    if (!fog) co_return;
    fog->GetOrAdd<Animator>().SetBool("dissolve", true);
    // The key is built from the object's name and must match the TriggerDissolve that ShowFog
    // reads. It does because the fog was found under that name.
    meta.SaveLocalBool("DissolveTriggered_" + fog->Name, true);
}

// What has been played is there at once; the latest change is played when the player comes back to the map.
void WorldMap::ShowLastChange() {
    auto& clips = parts->World->GetOrAdd<Animator>();
    auto show = [&](const std::string& state) {
        parts->World->SetActive(false);                                     // so that it doesn't move
        clips.SetController(state);
        parts->World->SetActive(true);
    };
    if (changes.empty()) return show("Default");
    auto& last = changes.back();
    bool wasPlayed = meta.LoadLocalBool("MapTriggered_" + last.Trigger);
    // With changes A and B, the world stands at B if B was played, otherwise at A, from where
    // PlayOnce moves on to B. A single change that wasn't played starts from Default.
    show(wasPlayed ? last.Trigger : changes.size() > 1 ? changes[changes.size() - 2].Trigger : "Default");
    if (wasPlayed || !meta.LoadLocalBool("map_was_left")) return;           // tales are told from the second visit on
    // Set before the routine starts, so that UnlockArea and Dissolve wait from the beginning and
    // don't play into the tale.
    meta.DungeonClient->ShowingMapTutorial = true;
    Start("AnimateMapTrigger", PlayOnce(last.Trigger, last.Slide, last.SlideDelay));
}

// Can be started before the world has been made: it waits until the world exists and is active.
Routine WorldMap::PlayWorld(std::string trigger) {
    while (!parts->World || !parts->World->Active()) co_yield Nothing;
    parts->World->GetOrAdd<Animator>().SetTrigger(trigger);
}

Routine WorldMap::PlayOnce(std::string trigger, TutorialSlideDataId slide, float delay) {
    while (!IsInView(*parts->World)) co_yield Nothing;
    auto mark = "MapTriggered_" + trigger;
    // The list may have been rebuilt during the wait. Only the change that is still the latest,
    // and still unplayed, goes on.
    bool isLast = !changes.empty() && changes.back().Trigger == trigger;
    if (!isLast || meta.LoadLocalBool(mark)) co_return;                     // the map was opened again meanwhile
    parts->World->GetOrAdd<Animator>().SetController(trigger);
    // Saved as soon as the animation starts, ahead of the delay and the slide. If the player
    // leaves in between, neither is shown again.
    meta.SaveLocalBool(mark, true);
    auto end = [this] { meta.DungeonClient->ShowingMapTutorial = false; };
    if (slide.IsEmpty()) co_return end();
    if (delay > 0) co_yield WaitSeconds(delay);
    // The slide receives end as a callback. If it doesn't open, end has to be called here, or the
    // flag would keep holding back unlocking and fog.
    if (!meta.TutorialClient->OpenSlide(slide, {}, {end})) end();
}

// --- places beside the areas ---

struct WorldMap::PlaceState {
    // A place that isn't there explains itself with ComingSoon, one that is there but locked with
    // Unlock. It opens only when both are true.
    bool IsThere = false, IsUnlocked = false;
    std::string_view ComingSoon, Unlock;                                    // what a touch tells until then
    int32_t UnlockRank = 0;
    Action Open;
};

void WorldMap::ShowPlace(std::string_view name, PlaceState state) {
    auto place = parts->World->Search(name);
    if (!place) return;
    bool isOpen = state.IsThere && state.IsUnlocked;
    PlaceView view;
    view.Bind(*place);
    // The lock appears only on a place that exists and can still be unlocked. One that isn't there
    // is just gray.
    view.Lock->SetActive(state.IsThere && !state.IsUnlocked);
    place->GetOrAdd<VisibilityGroup>().Gray = !isOpen;
    if (isOpen) return OnTap(place->GetOrAdd<Button>(), std::move(state.Open));
    InfoDataId reason(state.IsThere ? state.Unlock : state.ComingSoon);
    // The rank is handed to either text and stays 0 where ShowPlaces sets none, as for the guild's
    // boss.
    OnTap(place->GetOrAdd<Button>(), [this, place, reason, isThere = state.IsThere, rank = state.UnlockRank] {
        if (isThere) Refuse(*place);
        else world.The<Audio>().Play("UITapLocked", {.Delay = 0.1f});
        hub.InfoClient->InstantiateInfo(reason, *place, {rank});
    }, "");
}

void WorldMap::ShowPlaces() {
    auto& boss = *metagame.GuildBossEngine;
    ShowPlace("GuildBoss", {.IsThere = !boss.GetActiveGuildBossEvent().IsEmpty(), .IsUnlocked = player.GuildBossUnlocked(),
                            .ComingSoon = "GuildBoss.NoSeason", .Unlock = "GuildBoss.Unlock",
                            .Open = [this] { meta.GuildBossMenu->OpenGuildBossMenu(); }});
    ShowBoss();
    bool hasMaze = conf.globals->FeatureMazeEnabled && !metagame.MazeEngine->GetCurrentMazeId().IsEmpty();
    ShowPlace("DarkMaze", {.IsThere = hasMaze, .IsUnlocked = metagame.MazeEngine->MazeUnlocked(), .ComingSoon = "Maze.ComingSoon",
                           .Unlock = "Maze.Unlock", .UnlockRank = conf.globals->MazeUnlockRank,
                           .Open = [this] { meta.MazeClient->OpenMazeScreen(); }});
    auto openEvents = [this] {
        // The portal may look open before the tutorial is finished, because ShowPlace doesn't ask
        // for the stage. Until then a touch does nothing.
        if (player.GetTutorialStage() != TutorialStage::Finished) return;
        screens.GoToScreen(ScreenType::Events);
        meta.SetActivityUI("events_hub");
    };
    auto& events = *metagame.EventEngine;
    ShowPlace("EventPortal", {.IsThere = !events.GetActiveEvents().empty(), .IsUnlocked = events.EventsUnlocked(), .ComingSoon = "Events.ComingSoon",
                              .Unlock = "Events.Unlock", .UnlockRank = conf.tutorialGlobals->EventsUnlockRank, .Open = openEvents});
}

void WorldMap::ShowBoss() {
    auto& place = parts->Boss;
    if (!place) return;
    auto& boss = *metagame.GuildBossEngine;
    auto event = boss.GetActiveGuildBossEvent();
    bool isThere = !event.IsEmpty() && player.GuildBossUnlocked();
    place.Portrait->SetActive(isThere);
    place.Picture->SetActive(!isThere);
    if (!isThere) return;
    // An event may list several monsters; the first one supplies the portrait. Without a known
    // monster the portrait's place is active but gets no new figure.
    auto& forms = conf.guildBossEvents.At(event).MonsterIds;
    auto* monster = forms.empty() ? nullptr : conf.monsters.Find(forms.front());
    if (!monster) return;
    // About 0.22, the same for red, green and blue, so the figure gets darker without a change of
    // hue.
    constexpr float left = 55 / 255.0f;                                     // of its light while it hides
    constexpr Color hidden{left, left, left, 1};
    hub.HeroHandler->ShowFigure(*place.Portrait, (*monster)->LargePortraitId, boss.GuildBossIsHiding() ? hidden : Color{});
}

void WorldMap::RefreshTimers() {
    auto& place = parts->Boss;
    if (!place) return;
    auto& boss = *metagame.GuildBossEngine;
    bool isOpen = !boss.GetActiveGuildBossEvent().IsEmpty() && player.GuildBossUnlocked();
    bool isHiding = boss.GuildBossIsHiding();
    std::string text;
    auto left = int32_t(boss.GetGuildBossHidingSeconds());                  // below 0 without a time to hide
    // Below level 2 the text stays empty. From level 2 on, a hiding boss gets only the word for
    // it; otherwise the time left is shown, unless it is negative or an event keeps him from
    // hiding. The text is set in each case, so an old time doesn't linger.
    if (isOpen && boss.GetGuildBossLevel() >= 2 && isHiding) text = Str::ToTitleCase(Localized("word.hiding"));
    else if (isOpen && boss.GetGuildBossLevel() >= 2 && left >= 0 && !metagame.ConfigEventEngine->GetActiveTitanNeverHidesEvent())
        text = Format("{0} {1}", FormatToTime(metagame, left, true, false, Str::TimeFormat::TwoSignificant),
                      Str::ToLowerInvariant(Localized("word.left")));
    place.Timer->SetText(text);
    place.HealthBar->SetActive(isOpen && !isHiding);
    place.Health->SetFill(meta.GuildBossMenu->HealthBar());
}

void WorldMap::ShowStarChest() {
    auto& dungeons = *metagame.DungeonEngine;
    int32_t stars = dungeons.GetMapStarCount(), needed = dungeons.GetRequiredMapStarCount(), claimed = dungeons.GetClaimedMapStarCount();
    bool isReady = stars >= needed;
    // The bar counts from the last claim: with 30 claimed, 50 needed and 42 stars it shows 12 of
    // 20, while the text says 42/50. The maximum is at least 1, even when nothing lies between
    // claimed and needed.
    parts->StarProgress->SetInstant(float(stars - claimed), float(std::max(needed - claimed, 1)), 0);
    parts->StarCount->SetText(Format("{0}/{1}", stars, needed));
    parts->StarChestArea->Owner().GetOrAdd<Animator>().SetBool("Ready", isReady);
    parts->BGNormal->SetActive(!isReady);
    parts->BGReady->SetActive(isReady);
}

}
