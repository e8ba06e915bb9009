/*
 * Checks sounds, playlists, interface sounds and native alerts by advancing a World frame by frame
 * with chosen lengths. The fixture listens to the audio and keeps what was played or fired in one
 * list, which Take hands over and empties. Some tests work without files, where sounds are silent
 * but still last; others write silent wave files or read the content folder, and open SDL's dummy
 * driver first.
 */
#include "platform/audio/audio.h"
#include "platform/audio/interface_sounds.h"
#include "platform/storage/files.h"
#include "platform/ui/native_alert_dialog.h"
#include "platform/ui/ui.h"
#include "tests/support/log_lines.h"
#include "tests/support/patience.h"

#include <SDL_mixer.h>
#include <gmock/gmock.h>

#include <cstring>
#include <set>

namespace Qor::Platform {
namespace {

using ::testing::ElementsAre;
using ::testing::IsEmpty;

// Sounds and events share one list, so their order can be checked; events are marked with a "!".
// World has to be declared before Audio, which is a reference into it.
struct Sounds : testing::Test {
    Sounds() {
        AddInterface(World);
        Audio.Played.Add([this](const std::string& group, const SoundOptions&) { Heard.push_back(group); });
        Audio.Fired.Add([this](const std::string& event) { Heard.push_back("!" + event); });
    }
    Strings Take() { return std::exchange(Heard, {}); }
    LogLines Log;
    Platform::World World;
    Platform::Audio& Audio = World.The<Platform::Audio>();
    Strings Heard;
};

// A sound file of silence, so long.
static std::string Wave(double seconds) {
    // Each sample frame takes four bytes, two channels of 16 bits. Rounding down before
    // multiplying keeps the frames whole: 0.25 seconds give 11025 frames, or 44100 bytes.
    uint32_t bytes = uint32_t(seconds * 44100) * 4;
    // The 44 bytes of a PCM header, with dots in place of zero bytes, which would end the literal
    // early. None of the tags contains a dot, so the loop below can turn them all back.
    std::string file = "RIFF....WAVEfmt \x10...\x01.\x02.\x44\xAC..\x10\xB1\x02.\x04.\x10.data....";
    for (char& c : file)
        if (c == '.') c = 0;
    auto put = [&](size_t at, uint32_t value) { std::memcpy(&file[at], &value, 4); };
    // Offset 4 holds the size of all that follows it, the 36 remaining header bytes plus the data;
    // offset 40 holds the size of the data alone.
    put(4, bytes + 36), put(40, bytes);
    return file + std::string(bytes, 0);
}

TEST_F(Sounds, SilentOnesTakeTheirTime) {
    // Without a file the sound still runs for about a second after its delay: it plays at 1.4
    // seconds and is over at 1.6.
    auto sound = Audio.Play("UITap", {.Delay = 0.5f, .Variation = "Soft"});
    World.Frame(1.4);
    EXPECT_TRUE(sound.IsPlaying());
    EXPECT_EQ(sound.Variation(), "Soft");
    EXPECT_THAT(Audio.Playing(), ElementsAre("UITap"));
    World.Frame(0.2);
    EXPECT_FALSE(sound.IsPlaying());

    Audio.Play("Heal");
    // Halfway through the half second the volume is 0.5. The last argument has the group stopped
    // at the end of the fade, after which its volume returns to 1.
    Audio.Fade("Heal", 0, 0.5f, true);
    World.Frame(0.25);
    EXPECT_FLOAT_EQ(Audio.Volume("Heal"), 0.5f);
    EXPECT_TRUE(Audio.IsPlaying("Heal"));
    World.Frame(0.3);
    EXPECT_FALSE(Audio.IsPlaying("Heal"));
    EXPECT_FLOAT_EQ(Audio.Volume("Heal"), 1);                               // the next one is heard
}

TEST_F(Sounds, FilesAreFoundAndPlayed) {
    // The dummy driver needs no sound card. It has to be chosen before Open.
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    auto folder = std::filesystem::path(testing::TempDir()) / "qor-sounds";
    // A folder below sounds is a group and its files are the variations; a file directly below it
    // is a group by itself. Folders below music hold the songs of a playlist.
    for (auto [name, seconds] :
         {std::pair("sounds/Card/Draw.wav", 0.25), {"sounds/Tap.wav", 0.5}, {"sounds/Tone/1.wav", 0.1}, {"sounds/Tone/2.wav", 0.1},
          {"sounds/Tone/3.wav", 0.1}, {"music/Title/1.wav", 2.0}, {"music/Title/2.wav", 3.0}}) {
        std::filesystem::create_directories((folder / name).parent_path());
        ReplaceFile(folder / name, Wave(seconds));
    }
    Audio.AddFolder(folder);
    ASSERT_TRUE(Audio.Open());
    auto sound = Audio.Play("Card");
    // Twice the pitch halves the 0.5 seconds, so this ends together with the 0.25 seconds of
    // "Draw": both play at 0.24 and neither at 0.26.
    auto high = Audio.Play("Tap", {.Pitch = 2});
    EXPECT_EQ(sound.Variation(), "Draw");
    World.Frame(0.24);
    EXPECT_TRUE(sound.IsPlaying() && high.IsPlaying());
    World.Frame(0.02);
    EXPECT_FALSE(sound.IsPlaying() || high.IsPlaying());

    Audio.Play("Tone");
    // The play before has used up one of the three variations. Refilling brings it back, so that
    // the first round can find all three.
    Audio.Refill("Tone");
    for (int round = 0; round < 2; round++) {
        std::set<std::string> heard;
        for (int i = 0; i < 3; i++) heard.insert(Audio.Play("Tone").Variation());
        EXPECT_EQ(heard.size(), 3u);                                        // none twice before all were heard
    }

    auto& player = Audio.Playlist("PlaylistController1");
    player.Change("Title");
    EXPECT_EQ(player.Song(), "1");
    // Real time limits the loops below, since the next song is loaded at its own pace and a failed
    // load must not hang the test.
    Patience patience;
    World.Frame(1.9);
    EXPECT_EQ(player.Song(), "1");
    do World.Frame(0.2);
    while (player.Song() == "1" && !patience.IsOver());       // it is read beside the frames
    EXPECT_EQ(player.Song(), "2");                                          // one after another
    EXPECT_TRUE(player.PlayClip("1"));
    EXPECT_FALSE(player.PlayClip("3"));
    player.StopLooping();                                                   // the song that plays is the last
    do World.Frame(0.2);
    while (player.IsPlaying() && !patience.IsOver());
    EXPECT_FALSE(player.IsPlaying());
    player.FadeTo(0, 2);
    // A quarter of the two seconds takes a quarter off the volume, even though nothing plays.
    World.Frame(0.5);
    EXPECT_FLOAT_EQ(player.Volume(), 0.75f);
    // With false the playlist is only chosen; Restart sets it going.
    player.Change("Maze", false);
    EXPECT_FALSE(player.IsPlaying());
    player.Restart();
    World.Frame(100);
    EXPECT_TRUE(player.IsPlaying());                                        // without files, silence goes on
    EXPECT_THAT(Log, IsEmpty());
    std::filesystem::remove_all(folder);
}

// What the library adds to itself while a song is read beside the frames, a sound would add at the same time.
TEST_F(Sounds, AreReadByALibraryThatIsReady) {
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    Audio.AddFolder("content");
    ASSERT_TRUE(Audio.Open());
    // Counted after Open and again after a sound was read. An equal number shows that Open had
    // already loaded the decoders, so playing adds none.
    int decoders = Mix_GetNumMusicDecoders();
    EXPECT_TRUE(Audio.Play("CardTable").IsPlaying());
    EXPECT_EQ(Mix_GetNumMusicDecoders(), decoders);
}

TEST_F(Sounds, OfButtons) {
    auto& object = World.Root.AddChild("Button");
    auto& sounds = object.Add<ButtonSounds>();
    sounds.pointerDownSound = "Tap", sounds.pointerDownEvent = "Down", sounds.pointerDownDisabledSound = "Thud",
    sounds.pointerUpEvent = "Up";
    sounds.useDisabledSound = true;
    // One full press and a frame, then whatever was heard since the last call.
    auto press = [&] {
        PointerEvent event;
        sounds.OnPointerDown(event), sounds.OnPointerUp(event);
        World.Frame(0.1);
        return Take();
    };
    EXPECT_THAT(press(), ElementsAre("Tap", "!Down", "!Up"));
    // Without a Button component the press above counted as enabled. A button that cannot be used
    // swaps the sound, but its events still fire.
    object.Add<Button>().Interactable = false;
    EXPECT_THAT(press(), ElementsAre("Thud", "!Down", "!Up"));
}

TEST_F(Sounds, OfObjectsThatComeAndGo) {
    auto& object = World.Root.AddChild("Tab");
    auto& sounds = object.Add<ObjectSounds>();
    sounds.onEnableSound = "Open", sounds.onEnableEvent = "Opened", sounds.onDisableSound = "Close";
    object.SetActive(false);
    object.SetActive(true);
    EXPECT_THAT(Take(), IsEmpty());                                         // hidden before anyone saw it
    World.Frame(0.1);
    World.Frame(0.1);
    EXPECT_THAT(Take(), ElementsAre("Open", "!Opened"));
    // Silences the sounds of both hiding and showing, while the event is still fired.
    sounds.Mute();
    object.SetActive(false);
    object.SetActive(true);
    World.Frame(0.1);
    EXPECT_THAT(Take(), ElementsAre("!Opened"));
}

TEST_F(Sounds, AlertsWaitForEachOther) {
    auto& alerts = World.The<NativeAlertDialog>();
    std::function<void()> dismiss;
    Strings seen;
    // Replaces the native dialog: it notes the title and keeps the callback that reports the
    // dismissal, so the test can press the button itself.
    alerts.ShowWith([&](const auto& alert, std::function<void()> dismissed) { seen.push_back(alert.title), dismiss = dismissed; });
    // Alert 4 is requested while 1 is being dismissed and has to queue behind 2 and 3. The
    // exception thrown for 2 must not keep 3 from being shown.
    alerts.ShowAlert("1", "", "OK", [&] { seen.push_back("retry"), alerts.ShowAlert("4", "", "OK"); });
    alerts.ShowAlert("2", "", "OK", [] { throw std::runtime_error("broken"); });
    alerts.ShowAlert("3", "", "OK");
    // Four presses dismiss the four alerts; the fifth repeats the last dismissal and must add
    // nothing.
    for (int i = 0; i < 5; i++) {
        // Works on a copy, because a press can show the next alert, which assigns a new function
        // to dismiss while the old one is still running.
        auto press = dismiss;
        press();
    }
    EXPECT_THAT(seen, ElementsAre("1", "retry", "2", "3", "4"));
}

}
}
