/*
 * Runs one window in two roles: the settings opened from the menus and the pause of a battle with
 * its ways out. Opening it notes the role and shows the matching panels, and once the screen is
 * enabled a refresh follows as soon as the sign-in state is known. Sound, hero filter and language
 * are kept in the preferences, and the constructor applies the stored sound and filter before the
 * window is first opened. Leaving a battle is confirmed through a notification whose callback does
 * the work, and the latest one is remembered so that closing the pause can hide it too.
 */
#include "client/screens/options/settings_client.h"

#include "client/screens/meta_client.h"
#include "client/screens/options/developer_options.h"
#include "client/shell/client_handler.h"
#include "client/shell/notification.h"
#include "client/shell/notification_handler.h"
#include "client/shell/scene_tools.h"
#include "client/shell/screen_handler.h"
#include "client/shell/social_wrapper.h"
#include "client/shell/ui_screen.h"
#include "client/shell/vx_plugin.h"
#include "client/ui/tap.h"
#include "core/log.h"
#include "core/setting.h"
#include "engine/battle/battle_engine.h"
#include "engine/battle/room.h"
#include "engine/config/dungeon_data.h"
#include "engine/foundation/language.h"
#include "engine/game/game.h"
#include "engine/game/game_flow.h"
#include "engine/game/metagame.h"
#include "engine/messages/battle_actions.h"
#include "engine/player/player.h"
#include "engine/rules/map/maze_engine.h"
#include "engine/rules/options/account_engine.h"
#include "platform/audio/audio.h"
#include "platform/scene/view.h"
#include "platform/storage/preferences.h"
#include "platform/ui/dropdown.h"
#include "platform/ui/open_url.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

// Keys of the stored choices; under a changed key the player's earlier choice would no longer be
// found.
static constexpr const char *MuteSfx = "Settings.MuteSFX", *MuteMusic = "Settings.MuteMusic", *FilterHeroes = "Settings.AdvancedFiltering";

struct SettingsClient::Parts : ViewOf<SettingsClient::Parts> {
    static inline const Strings Of{"Screens/Settings"};
    Link<Button> CloseButton{*this, "Content/CloseButton"}, Background{*this, "ScreenBackground"};
    Link<Object> SfxOn{*this, "SFXButton/Unmuted"}, SfxOff{*this, "SFXButton/Muted"}, MusicOn{*this, "MusicButton/Unmuted"},
        MusicOff{*this, "MusicButton/Muted"}, FilterOn{*this, "AdvancedFilteringButton/Enabled"}, FilterOff{*this, "AdvancedFilteringButton/Disabled"};
    Link<Button> Sfx{*this, "SFXButton"}, Music{*this, "MusicButton"}, Filtering{*this, "AdvancedFilteringButton"};
    Link<Dropdown> Languages{*this, "LanguageDropdown"};
    Link<Button> LogIn{*this, "LogInButton"}, Achievements{*this, "AchievementsButton"}, Feedback{*this, "FeedbackButton"}, Help{*this, "HelpButton"},
        Credits{*this, "CreditsButton"}, Privacy{*this, "PrivacyButton"}, LeaveCredits{*this, "CloseCreditsButton"};
    Link<Object> Header{*this, "Header"}, AdvancedSettings{*this, "AdvancedSettings"};
    Link<Object> Options{*this, "OptionsButton"}, CreditsPanel{*this, "CreditsPanel"}, ExitPanel{*this, "ExitPanel"},
        DungeonPanel{*this, "DungeonPanel"}, DungeonInfo{*this, "DungeonInfo"};
    Link<Object> WaysOut{*this, "WaysOut"};
    Link<Text> DungeonName{*this, "DungeonName"}, RoomNumber{*this, "RoomNumber"};
    Link<Button> Exit{*this, "ExitButton"}, DungeonExit{*this, "DungeonExitButton"}, Continue{*this, "ContinueButton"}, Home{*this, "HomeButton"},
        Map{*this, "MapButton"}, Forfeit{*this, "ForfeitButton"};
};

SettingsClient::SettingsClient(MetaClient& client) : ClientBase(client, ScreenType::Settings), parts(Bound<Parts>()) {
    auto& preferences = hub.Preferences;
    // Only a stored 1 counts as muted; any other number leaves the sound on.
    isSfxMuted = preferences.GetInt(MuteSfx) == 1;
    isMusicMuted = preferences.GetInt(MuteMusic) == 1;
    ApplySound();
    // A stored filter counts only while advanced settings are unlocked. SetAdvancedFiltering also
    // writes its argument back, so a 1 found while they are locked becomes 0.
    SetAdvancedFiltering(preferences.GetInt(FilterHeroes) == 1 && metagame.AccountEngine->AdvancedSettingsUnlocked());

    // Both buttons share one handler, which flips the flag its pointer leads to. The flags are
    // members, so the pointers stay good as long as this object.
    for (auto& [button, isMuted] : {std::pair(&parts->Sfx, &isSfxMuted), {&parts->Music, &isMusicMuted}})
        OnTap(**button, [this, isMuted] {
            *isMuted = !*isMuted;
            ApplySound();
            world.The<Input>().IgnoreSecondTap();                           // it would take back what the first one did
        });
    OnTap(*parts->Filtering, [this] { SetAdvancedFiltering(!AdvancedFiltering); });
    parts->Languages->OnChange.Add<&SettingsClient::ChooseLanguage>(*this);
    OnTap(*parts->LogIn, [this] { SignInOrOut(); });
    OnTap(*parts->Achievements, [this] { ShowAchievements(); });
    // Both buttons lead to the same support page and are hidden where there is no help desk.
    for (auto* button : {&*parts->Feedback, &*parts->Help}) {
        OnTap(*button, [this] { LaunchSupport(); });
        button->Owner().SetActive(VxPlugin::HasHelpDesk());
    }
    OnTap(*parts->Privacy, [] { OpenUrl(Setting("QOR_PRIVACY_PAGE")); });
    // Without a configured page the button would open nothing, so it is hidden.
    parts->Privacy->Owner().SetActive(!Setting("QOR_PRIVACY_PAGE").empty());
    OnTap(*parts->Credits, [this] { ShowCredits(true); });
    OnBack(*parts->LeaveCredits, 250, [this] { ShowCredits(false); });

    OnBack(*parts->CloseButton, 150, [this] { Close(); });
    OnTap(*parts->Background, [this] { Close(); });
    OnBack(*parts->Continue, 200, [this] { Close(); });
    OnTap(*parts->Exit, [this] { CloseGame(); });
    OnTap(*parts->DungeonExit, [this] { CloseGame(); }, "");
    // The three ways out differ only in the screen they lead to; GiveUp decides whether and what
    // to ask.
    OnTap(*parts->Home, [this] { GiveUp(ScreenType::MainMenuNavigation); }, "");
    OnTap(*parts->Map, [this] { GiveUp(ScreenType::Map); }, "");
    OnTap(*parts->Forfeit, [this] { GiveUp(ScreenType::MainMenuNavigation); }, "");

    // The sign-in state comes through a callback, so labels and languages are refreshed when it
    // answers and not necessarily at the moment the window appears.
    auto refresh = [this] { world.The<SocialWrapper>().IsAuthenticated(WhileHere([this](bool isSignedIn) { Refresh(isSignedIn); })); };
    screen->Enabled.Add(*this, refresh);
    world.The<SocialWrapper>().SignedIn.Add(*this, [this](bool isSignedIn, auto, auto) { Refresh(isSignedIn); });
}
SettingsClient::~SettingsClient() = default;

// --- the window ---

void SettingsClient::Open() { Open(false); }

void SettingsClient::Open(bool pause) {
    // Set before the screen is enabled, because Refresh reads it to decide about the filter
    // button.
    isPause = pause;
    parts->DungeonPanel->SetActive(pause);
    parts->DungeonInfo->SetActive(pause);
    for (auto* part : {&*parts->ExitPanel, &*parts->Header, &*parts->AdvancedSettings}) part->SetActive(!pause);
    // A window closed by other means may have left the credits open, and Close would then shut
    // only them.
    parts->CreditsPanel->SetActive(false);
    // Asked at every opening and in both roles, so the options can also be reached from a battle's
    // pause.
    parts->Options->SetActive(DeveloperOptions::IsOn());
    screens.GoToScreen(ScreenType::Settings, {.Force = pause});
}

void SettingsClient::Close() {
    // Going back takes two steps when the credits are open: the first leaves them, the second
    // closes the window. The background and the continue button behave the same way.
    if (parts->CreditsPanel->ActiveSelf()) return ShowCredits(false);
    screens.DisableScreen(ScreenType::Settings);
}

void SettingsClient::ShowCredits(bool isOn) { parts->CreditsPanel->SetActive(isOn); }

void SettingsClient::Refresh(bool isSignedIn) {
    parts->LogIn->Owner().InChildren<Text>(true)->SetText(Localized(isSignedIn ? "settings.logout" : "settings.login"));
    parts->Achievements->Owner().SetActive(isSignedIn);
    // Hidden during a battle's pause, and in the menus until the advanced settings are unlocked.
    parts->Filtering->Owner().SetActive(!isPause && metagame.AccountEngine->AdvancedSettingsUnlocked());
    RefreshLanguages();
}

// --- sound and lists ---

void SettingsClient::ApplySound() {
    constexpr float silent = -80, full = 0;                                 // decibels
    parts->SfxOn->SetActive(!isSfxMuted);
    parts->SfxOff->SetActive(isSfxMuted);
    parts->MusicOn->SetActive(!isMusicMuted);
    parts->MusicOff->SetActive(isMusicMuted);
    auto& audio = world.The<Audio>();
    audio.SetMixerValue("SfxVolume", isSfxMuted ? silent : full);
    audio.SetMixerValue("MusicVolume", isMusicMuted ? silent : full);
    // The master channel falls silent only when both flags are set: with the music alone muted it
    // stays at 0 decibels and only the music drops to -80.
    audio.SetMixerValue("MasterVolume", isSfxMuted && isMusicMuted ? silent : full);
    // Written at every call, so a flipped flag is stored at once; the call from the constructor
    // merely writes back what it has read.
    hub.Preferences.SetInt(MuteSfx, isSfxMuted);
    hub.Preferences.SetInt(MuteMusic, isMusicMuted);
}

void SettingsClient::SetAdvancedFiltering(bool isOn) {
    parts->FilterOn->SetActive(isOn);
    parts->FilterOff->SetActive(!isOn);
    hub.Preferences.SetInt(FilterHeroes, isOn);
    // The exchange stores the new value and compares the old one with it, so listeners are told of
    // real changes only and already find the new value in place.
    if (std::exchange(AdvancedFiltering, isOn) != isOn) AdvancedFilteringChanged();
}

// --- language ---

void SettingsClient::RefreshLanguages() {
    auto active = GetActiveSystemLanguage(game.Callbacks.Language());
    std::vector<Dropdown::Option> options;
    int32_t chosen = 0;
    // The options stand in the order of the enum's members, and ChooseLanguage uses the index on
    // the same list. Leaving out or sorting entries here alone would make it store the wrong
    // language.
    for (auto& language : MembersOf<SystemLanguage>()) {
        // The size before the entry is added is the index the entry will get. If no member matches
        // the active language, the first entry is chosen.
        if (SystemLanguage(language.Value) == active) chosen = int32_t(options.size());
        options.push_back({.Text = Localized(Format("language.{0}", language.Name))});
    }
    parts->Languages->SetOptions(std::move(options));
    parts->Languages->SetValue(chosen, false);
}

void SettingsClient::ChooseLanguage(int32_t index) {
    auto& language = MembersOf<SystemLanguage>()[size_t(index)];
    ClientLog.Debug("Select language: {0}", language.Name);
    // Stores the member's value, not its place in the list. The running game keeps its language;
    // the notification below offers to quit, so that a new start can read the choice.
    hub.Preferences.SetInt("Language", int32_t(language.Value));
    auto& audio = world.The<Audio>();
    audio.Play("UITap");
    audio.Play("UINotify", {.Delay = 0.1f, .Pitch = 2.0f});
    hub.NotificationHandler->Send(NotificationDataId("Settings.LanguageRestart"),
                                  {.Variables = {Localized(Format("language.{0}", language.Name))}, .Calls = {[this] { game.Callbacks.QuitApplication(); }}});
}

// --- the games service ---

void SettingsClient::SignInOrOut() {
    auto& social = world.The<SocialWrapper>();
    parts->LogIn->Interactable = false;                                     // one answer at a time
    social.IsAuthenticated(WhileHere([this, &social](bool isSignedIn) {
        if (isSignedIn) {
            // Signing out is not waited for: the button is released and the window refreshed as
            // signed out straight away.
            social.SignOut(true);
            parts->LogIn->Interactable = true;
            return Refresh(false);
        }
        // The button stays off until the service answers, and both success and failure release it.
        // The hub gets either result, while the label changes through the SignedIn event.
        social.Authenticate(false, WhileHere([this](bool success, std::string id, std::string name) {
            hub.OnAuthenticateComplete(success, id, name);
            parts->LogIn->Interactable = true;
        }));
    }));
}

void SettingsClient::ShowAchievements() {
    auto& social = world.The<SocialWrapper>();
    parts->Achievements->Interactable = false;
    social.IsAuthenticated(WhileHere([this, &social](bool isSignedIn) {
        // Without a sign-in the tap shows nothing, but the button is released all the same.
        if (isSignedIn) social.ShowAchievements();
        parts->Achievements->Interactable = true;
    }));
}

// --- the pause of a battle ---

void SettingsClient::OpenPauseMenu(const DungeonData& dungeon, const std::string& room) {
    auto stage = player.GetTutorialStage();
    // During the tutorial the ways out are hidden, except in the stage of the second dungeon.
    bool mayLeave = stage == TutorialStage::Finished || stage == TutorialStage::SecondDungeon, isPvP = dungeon.IsPvPDungeon();
    auto& maze = *metagame.MazeEngine;
    // A maze dungeon is named by its place, counted from 1 for the player: section index 0 and
    // dungeon index 2 appear as 1 and 3.
    parts->DungeonName->SetText(!dungeon.IsMazeDungeon ? dungeon.Name()
                                                       : Format(Localized("darkmaze.dungeonname"), maze.GetCurrentSectionIndex(maze.GetCurrentMazeId()) + 1,
                                                                maze.SectionCurrentDungeonIndex(maze.CurrentMazeSectionId()) + 1));
    parts->RoomNumber->SetText(room);
    // A PvP match has neither home nor map as a way out; its forfeit button shows instead,
    // whatever the tutorial's stage.
    for (auto* way : {&*parts->WaysOut, &parts->Home->Owner(), &parts->Map->Owner()}) way->SetActive(mayLeave && !isPvP);
    parts->Forfeit->Owner().SetActive(isPvP);
    Open(true);
}

void SettingsClient::ClosePauseMenu() {
    // The question goes first, since it could otherwise stay on view after the window it belongs
    // to, with a callback for a battle already left.
    if (question) question->Hide(true);
    // Settings opened from the menus are not a pause and stay open, so this may be called without
    // knowing the window's role.
    if (isPause && screens.IsWindowOpen(ScreenType::Settings)) screens.DisableScreen(ScreenType::Settings);
}

void SettingsClient::CloseGame() {
    auto quit = [this] {
        ClientLog.Debug("Save and exit");
        game.Callbacks.QuitApplication();
    };
    NotificationDataId closing("GivingUpDungeon.Closing");
    // Falls back to the general notification when the configuration lacks the one made for
    // closing.
    if (!game.TryGetNotificationData(closing)) closing = NotificationDataId("GivingUpDungeon");       // every server knows that
    bool isAsked = bool(hub.NotificationHandler->TryGetNotification(closing));
    constexpr double reading = 0.85;                                        // seconds: a double click hasn't read it
    // Outside a battle there is nothing to ask. Within one the first press asks and a later press
    // confirms: asked at 20.0, a press at 20.5 is ignored and one at 21.0 quits, as 1.0 is more
    // than 0.85. Unscaled time keeps the measure independent of a slowed or halted game.
    if (!game.Flow().IsInBattle() || (isAsked && world.Time.Unscaled - askedAt > reading)) return quit();
    if (isAsked) return;
    askedAt = world.Time.Unscaled;
    // The notification's own button quits as well, without the waiting time, since pressing it
    // means the question was seen.
    question = hub.NotificationHandler->Send(closing, {.Calls = {quit}});
    if (!question) return quit();                                           // without its words the window must close, too
    question->Owner().SetParent(hub.UrgentCanvas);                          // the server may be silent, or the line lost
}

void SettingsClient::GiveUp(ScreenType exit) {
    auto& battle = game.BattleEngine();
    if (!battle) return;
    // With the final room won, the player goes to the chests without a question, and no give-up
    // action is sent.
    if (auto* room = battle->Room(); room && room->FinalRoom && room->Won) return LeaveRoom();         // there is nothing left to lose
    auto& dungeon = battle->DungeonData;
    // The PvP case is tested before the maze, so a match always gets its own words.
    auto* dialog = dungeon.IsPvPDungeon() ? "PvP.GivingUpMatch" : dungeon.IsMazeDungeon ? "GivingUpDungeon.Maze" : "GivingUpDungeon";
    // Runs when the player confirms, perhaps much later, so the battle is looked up again instead
    // of keeping the reference from above.
    auto giveUp = [this, exit] {
        auto& running = game.BattleEngine();
        if (!running) return;                                               // it has ended meanwhile
        auto action = std::make_shared<GiveUpDungeonAction>();
        action->ExitScreen = exit;
        // The room counts as it is when the player confirms, not when the question was put.
        action->RoomIndex = running->CurrentRoomIndex;
        running->SendAction(std::move(action));
        // Comes after the action is sent, so the battle has been told before the screens change.
        LeaveRoom();
    };
    question = hub.NotificationHandler->Send(NotificationDataId(dialog), {.Calls = {giveUp}});
}

void SettingsClient::LeaveRoom() {
    // Closes the pause and any open question before the chests appear, so neither lies over them.
    ClosePauseMenu();
    hub.OpenBattleChests();
}

}
