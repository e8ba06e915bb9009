/*
 * Fills a scrolling list with buttons for developers, each row made of a label, an action and, for
 * some, a field to type in. The constructor adds the rows group by group through one helper, and
 * adds none when the feature is off. Short actions run inside the tap, while ways that must wait
 * for scenes or screen changes run as routines started by name. What a developer should learn from
 * a tap goes to the log, not to the screen. Several actions keep references into the hub's debug
 * settings or the quest engine, so those must outlive the rows.
 */
#include "client/screens/options/developer_options.h"

#include "client/dungeon/dungeon_tester.h"
#include "client/screens/heroes/hero_codex.h"
#include "client/screens/heroes/hero_find_client.h"
#include "client/screens/heroes/hero_info.h"
#include "client/screens/heroes/hero_search.h"
#include "client/screens/meta_client.h"
#include "client/screens/options/settings_client.h"
#include "client/shell/advert_service.h"
#include "client/shell/client_handler.h"
#include "client/shell/power_manager.h"
#include "client/shell/screen_handler.h"
#include "client/shell/ui_screen.h"
#include "client/ui/lists/u_scroll_list.h"
#include "client/ui/tap.h"
#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/config/hero_data.h"
#include "engine/foundation/overrides.h"
#include "engine/foundation/str.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/messages/battle_events.h"
#include "engine/player/hero_collection.h"
#include "engine/player/player.h"
#include "engine/rules/events/daily_quest_engine.h"
#include "network/session/device_information.h"
#include "platform/content/content.h"
#include "platform/scene/view.h"
#include "platform/ui/button.h"
#include "platform/ui/native_alert_dialog.h"
#include "platform/ui/text.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

struct DeveloperOptions::Parts : ViewOf<DeveloperOptions::Parts> {
    static inline const Strings Of{"Screens/Options"};
    Link<Button> CloseButton{*this, "CloseButton"};
    Link<UScrollList> Buttons{*this, "Buttons"};
};
// Static, so the settings window can ask it too when it decides whether its options button shows.
bool DeveloperOptions::IsOn() { return ConfigurationOverride::Instance().IsFeatureEnabled("DeveloperOptions", {}); }

// The parts are bound even when the feature is off, but then the list stays empty and the close
// button gets no handler.
DeveloperOptions::DeveloperOptions(MetaClient& client) : ClientBase(client, ScreenType::Options), parts(Bound<Parts>()) {
    if (!IsOn()) return;
    OnBack(*parts->CloseButton, 1000, [this] { screens.DisableScreen(ScreenType::Options); });
    AddDiagnostics();
    AddDevice();
    AddSwitches();
    AddQuestCheats();
    AddCheats();
}
DeveloperOptions::~DeveloperOptions() = default;

void DeveloperOptions::Add(const std::string& name, std::function<void(const std::string&)> action, bool hasInput) {
    // The row is built in the workshop and joins the list last, when its label, field and handler
    // are in place.
    auto& row = world.The<Content>().Make("Options/Button", world.Workshop);
    row.Search("Text")->GetOrAdd<Text>().SetText(name);
    auto& field = *row.Search("Input");
    field.SetActive(hasInput);
    // The text is read at the tap, so the action gets what the field holds by then. Rows without
    // input pass the text of their hidden field, which is why their actions leave the argument
    // unnamed.
    OnTap(row.Search("Button")->GetOrAdd<Button>(), [action, field = Ref<Object>(field)] { action(field->Search("Typed")->GetOrAdd<Text>().GetText()); });
    parts->Buttons->Add(row);
}

// The server repeats every change of the player, so the rules take none of these.
void DeveloperOptions::AddCheats() {
    // A number such as the 30 in "SkipTime 30" is part of the label and isn't parsed. The names
    // are literals, so the pointer each handler keeps stays valid after the loop.
    for (auto* name : {"SkipTime 30", "SkipTime 1800", "GiveGold", "GiveHonor", "GiveGuildPoints", "GiveMazePoints", "GiveLootTickets", "GiveEvolveCurrency",
                       "GivePremiumEvolveCurrency", "GivePvpPoints", "GivePvpTrophies", "SpendEnergy", "GiveRune", "ClearRunes", "GiveRuneShards",
                       "GiveRuneSymbols", "GiveRuneEssence", "GiveRuneStones", "ClearRuneShards", "UnlockNextDungeon", "UnlockAllDungeons",
                       "ResetAchievements", "RefreshDailies", "CompleteAllAchievements", "GiveGems", "GiveExperience", "GiveHero", "GiveItem", "GiveScrolls",
                       "GiveChest", "GiveGrandChestKey", "GiveAllHeroes", "GiveEvolveMaterials", "GiveStarterPack", "ClearHeroCollection",
                       "ResetHeroCollectionLimit", "ResetGuildFuseRequestTimer", "ResetGuildBossAppear", "ResetPvPFortLevel", "IncrementDailyConnections",
                       "ResetDailyConnections", "ResetDailyRewardsClaimed", "GivePortalKeys", "GiveHeroPieces", "ResetVideoAds", "ResetMaze",
                       "HealMazeHeroes", "ResetSummonKarma", "SkipTutorial"})
        Add(name, [name](auto&) { ClientLog.Error("The rules take no cheats: {0}", name); });
}

// Who has touched a button wants to know, whatever else is logged.
static void Tell(const std::string& text) { WriteLog(LogLevel::Debug, "client", text); }

void DeveloperOptions::AddDiagnostics() {
    Add("Power manager", [this](auto&) { world.The<PowerManager>().Toggle(); });
    Add("Show a video", [this](auto&) {
        auto& adverts = world.The<AdvertService>();
        // Without a video that is ready the tap does nothing. The result is dropped, so watching
        // one has no consequence here.
        if (adverts.IsReady("")) adverts.Show("", "", [](AdvertResult) {});
    });
    Add("Crash", [this](auto&) { TestCrash(); });
    // The rows come from the enum itself, so a new member gets its button without a change here.
    // It still needs a branch in RunTest, or the button does nothing beyond closing the windows.
    // None stands for no test and gets no row.
    for (auto& test : MembersOf<GameStartTest>())
        if (GameStartTest(test.Value) != GameStartTest::None)
            Add(Format("Test: {0}", test.Name), [this, test = GameStartTest(test.Value)](auto&) {
                screens.DisableWindows();
                RunTest(test);
            });
    Add("Find hero", [this](auto& hero) {
        // An unknown id is told to the log and the screen stays open, so the input can be
        // corrected and tapped again.
        if (!conf.heroes.Contains(HeroDataId(hero))) return Tell(Format("There is no hero {0}", hero));
        screens.DisableScreen(ScreenType::Options);
        meta.HeroFindClient->OpenHeroFind(HeroDataId(hero));
    }, true);
    Add("Show an effect", [this](auto& names) { ShowEffect(names); }, true);
    Add("Walk through a dungeon", [this](auto& dungeon) { Start("Walk through a dungeon", WalkThrough(DungeonId(dungeon))); }, true);
    // Results are joined with semicolons: two of them, a and b, are logged as "a;b". If the search
    // finds nothing, an empty text is logged.
    Add("Where is hero", [this](auto& hero) {
        std::string found;
        for (auto& result : SearchHero(game, HeroDataId(hero))) found += (found.empty() ? "" : ";") + result.ToString();
        Tell(found);
    }, true);
}

// An ability, or an effect and a hit effect with a comma between them. It is seen in a battle alone.
void DeveloperOptions::ShowEffect(const std::string& names) {
    // One part is taken as an ability's id, two as an effect and its hit effect: "a" goes the
    // first way, "a,b" the second. "a,b,c" has three parts and is refused, even outside a battle,
    // because the form is checked first.
    auto parts = Split(names, ',');
    if (parts.size() > 2) return ClientLog.Error("Invalid input: {0}", names);
    if (!hub.IsInBattle()) return Tell("Effects are shown in a battle");
    if (parts.size() == 2) hub.ShowInBattle(std::make_shared<TestAbilityEffectEvent>(std::string(parts[0]), std::string(parts[1])));
    else hub.ShowInBattle(std::make_shared<TestAbilityEffectEvent>(AbilityDataId(names)));
    // The event plays in the battle itself, so this screen and the pause menu give way to it.
    // ClosePauseMenu leaves settings that were opened from the menus alone.
    screens.DisableScreen(ScreenType::Options);
    meta.SettingsClient->ClosePauseMenu();
}

// The id is taken by value because the routine goes on after the tap that started it has returned.
Routine DeveloperOptions::WalkThrough(DungeonId id) {
    auto* dungeon = conf.dungeons.Find(id);
    if (!dungeon || hub.IsInBattle()) co_return Tell("Only dungeons are walked through, and not during a battle");
    // The scenes are opened before any window closes, so the developer keeps the present screen
    // while they load.
    co_await OpenScenes(hub, dungeon->DungeonSceneBundle);
    screens.DisableWindows();
    co_yield screens.GoToScreen(ScreenType::Battle).Wait();
    // The tester hangs under the battle screen, so the change to that screen has to be finished
    // first.
    auto& walk = world.The<Content>().Make("Dungeon/Tester", screens.Screen(ScreenType::Battle).Owner());
    // The number of rooms comes from the configuration and tells the tester how far to walk.
    co_yield walk.Get<DungeonTester>()->Walk(dungeon->DungeonSceneId, int32_t(dungeon->Rooms.size())).Wait();
    co_yield screens.GoToScreen(ScreenType::MainMenuNavigation).Wait();
    // The tester is removed after the main menu has been reached, not while its screen is still in
    // view.
    walk.Destroy();
}

void DeveloperOptions::AddDevice() {                                        // another player on this device
    Add("Restart", [this](auto&) { hub.RestartGame(); });
    Add("Disconnect from server", [this](auto&) { hub.LoseConnection(); });
    Add("Change device id", [this](auto& id) {
        // The override is stored before the restart, so the game begins again with the other id
        // already in the preferences.
        Network::DeviceInformation(hub.Preferences).SetDebugOverrideDeviceId(id);
        hub.RestartGame();
    }, true);
    Add("Own device id again", [this](auto&) {
        Network::DeviceInformation(hub.Preferences).ResetDebugOverrideDeviceId();
        hub.RestartGame();
    });
}

void DeveloperOptions::AddSwitches() {
    auto& on = hub.DebugSettings;
    // The first pair is spelled out to give the list its element type; the braces after it follow
    // that type, so each flag must have the type of the first. The handlers keep pointers into the
    // hub's settings and flip the live value.
    for (auto [name, value] : {std::pair("Log events", &on.Events), {"Log unhandled events", &on.UnhandledEvents}, {"Log routines", &on.CurrentRoutines},
                               {"Log battle events in detail", &on.EventsEvenMore}, {"Log the battle's state", &on.State}, {"Log loops", &on.Loops},
                               {"Log frames", &on.Fps}})
        Add(name, [name, value](auto&) {
            *value = !*value;
            Tell(Format("{0}: {1}", name, *value));
        });
    Add("Events wait for the right arrow", [&on](auto&) {
        // A poll type other than Normal goes back to Normal, so a second tap always undoes the
        // first.
        on.PollType = on.PollType == PollType::Normal ? PollType::Input : PollType::Normal;
    });
}

void DeveloperOptions::AddQuestCheats() {                                   // the server knows these
    auto& quests = *metagame.DailyQuestEngine;
    Add("Quest: one step", [&quests](auto&) { quests.CheatProgression(1); });
    Add("Quests: one step each", [&quests](auto&) { quests.CheatProgressionAll(1); });
    Add("Quests: begin again", [&quests](auto&) { quests.CheatResetCurrent(); });
    // Text that doesn't parse as a number is ignored without a word; "3" calls CheatReset(3).
    Add("Quests: batch", [&quests](auto& batch) { if (auto number = TryParseNumber<int32_t>(batch)) quests.CheatReset(*number); }, true);
}

// --- ways through the menus ---

static HeroDataId Sought(const QorConfig& conf) {
    HeroDataId usual("hero40");
    // Falls back to the first hero of the configuration, which therefore must hold at least one.
    return conf.heroes.Contains(usual) ? usual : conf.heroes.begin()->first;
}

// Each test has its own condition, and a value that meets none does nothing.
void DeveloperOptions::RunTest(GameStartTest test) {
    auto heroes = player.HeroCollection().CollectedHeroes();
    // Needs a collected hero and shows the first; with an empty collection nothing opens.
    if (test == GameStartTest::HeroInfo && !heroes.empty()) meta.HeroInfo->OpenHeroInfo(heroes.front(), {.ShowAdvancedTabs = true, .ShowAvailability = true});
    if (test == GameStartTest::HeroFindTest) meta.HeroFindClient->OpenHeroFind(Sought(conf));
    if (test == GameStartTest::HeroFindFromCodex) Start("HeroFindFromCodex", FindHeroFromCodex());
}

Routine DeveloperOptions::FindHeroFromCodex() {
    // Opening a screen only begins the change, so the routine waits after each step until none is
    // in progress. Otherwise the next screen would be asked for in the middle of the last change.
    meta.HeroCodex->OpenHeroCodex();
    while (screens.ScreenChangeInProgress()) co_yield Nothing;
    meta.HeroInfo->OpenHeroInfo(Sought(conf), {.ShowAvailability = true});
    while (screens.ScreenChangeInProgress()) co_yield Nothing;
    meta.HeroInfo->CloseHeroInfo(false);
    meta.HeroFindClient->OpenHeroFind(Sought(conf));
}

static Routine Crash() {
    // The exception is thrown a second later from inside a routine, not from the alert's callback.
    co_yield WaitSeconds(1);
    throw std::runtime_error("Crash test");
}

void DeveloperOptions::TestCrash() {
    auto& alerts = world.The<NativeAlertDialog>();                           // it shows them one after the other
    alerts.ShowAlert("Crash", "Going to crash the game by throwing exception part1", "Crash", [] { ClientLog.Debug("Crash callback 1"); });
    alerts.ShowAlert("Crash", "Going to crash the game by throwing exception part2", "Crash", [] { ClientLog.Debug("Crash callback 2"); });
    // This callback alone uses the screen and is therefore wrapped in WhileHere; the two before it
    // capture nothing and only write to the log.
    alerts.ShowAlert("Crash", "Going to crash the game by throwing exception for real now", "Crash", WhileHere([this] { Start("CrashTest", Crash()); }));
}

}
