#pragma once

#include "platform/scene/signal.h"

#include <filesystem>
#include <map>
#include <memory>
#include <optional>
#include <random>
#include <string>
#include <string_view>
#include <vector>

struct Mix_Chunk;

namespace Qor::Platform {

class Audio;
class World;

// A loudness from 0 to 1 that is on its way to another one.
class Loudness {
public:
    void FadeTo(float value, float seconds, double now);
    float At(double now) const;
private:
    float from = 1, to = 1;
    double start = 0, end = 0;
};

// A sound as the files hold it; one without a file lasts a second and cannot be heard.
struct SoundFile {
    std::string Name;
    std::filesystem::path File;
    std::shared_ptr<Mix_Chunk> Data;                                        // read when it is first played
    double Seconds = 1;
};

// How loud music and sounds are beside each other.
struct AudioMix {
    float Music = 1, Sounds = 1;
};

struct SoundOptions {
    float Volume = 1;
    float Delay = 0;                                                        // seconds
    std::optional<float> Pitch;                                             // 2 is an octave higher and half as long
    std::string Variation;                                                  // of the group; none: any, but none twice before all were heard
};

// One sound that was started, playing or over.
class Sound {
public:
    Sound() = default;
    bool IsPlaying() const;                                                 // also while it is delayed
    const std::string& Variation() const;
private:
    friend class Audio;
    friend class Playlist;
    struct Voice;
    explicit Sound(std::shared_ptr<Voice> voice) : voice(std::move(voice)) {}
    std::shared_ptr<Voice> voice;
};

// Plays the songs of one playlist after another, without end. A playlist without files plays silence.
class Playlist {
public:
    explicit Playlist(Audio& audio) : audio(audio) {}
    const std::string& Current() const { return name; }
    bool IsPlaying() const { return playing; }
    const std::string& Song() const;                                        // empty when the playlist has no files
    float Volume() const;
    void Change(std::string playlist, bool start = true);
    void Restart();                                                         // from its first song
    void Stop();
    void StopLooping();                                                     // the song that plays is the last one
    void PlayRandom();
    bool PlayClip(std::string_view song);                                   // false when the playlist has no such song
    void FadeTo(float volume, float seconds);
private:
    friend class Audio;
    void Start(size_t song);
    void Update();
    Audio& audio;
    std::string name;
    size_t song = 0;
    bool playing = false, isLast = false;
    Loudness volume;
    Sound sound;
};

// The sounds of a world, World().The<Audio>(). Sounds come in groups of variations: sounds/GROUP/VARIATION.ogg or sounds/GROUP.ogg;
// music is music/PLAYLIST/SONG.ogg. Any name is fine: what has no file is silent, and answers as if it were heard.
class Audio {
public:
    explicit Audio(World& world);
    ~Audio();
    void AddFolder(const std::filesystem::path& folder);
    bool Open();                                                            // from now on sounds are heard; false when there is no device

    Signal<const std::string&, const SoundOptions&> Played;                 // each group that is played
    Signal<const std::string&> Fired;
    Sound Play(const std::string& group, SoundOptions options = {});       // the same one twice at once is heard once
    void Fire(const std::string& event);                                    // plays the group of that name, if there are files
    bool IsPlaying(std::string_view group) const;
    std::vector<std::string> Playing() const;                               // the groups that are heard now
    void Refill(const std::string& group);                                  // all its variations may be heard again
    void Stop(std::string_view group);
    void Fade(const std::string& group, float volume, float seconds, bool thenStop = false);
    float Volume(std::string_view group) const;

    Platform::Playlist& Playlist(const std::string& player);                // "PlaylistController1"

    void SetMixerValue(const std::string& name, float decibels);            // SfxVolume, MusicVolume, MasterVolume; -80 is silent
    float MixerValue(std::string_view name) const;
    void BlendTo(const AudioMix& mix, float seconds);
private:
    friend class Platform::Playlist;
    struct Group {
        std::vector<SoundFile> Files;
        std::vector<size_t> Unheard;                                        // since it was refilled
        Loudness Volume;
        std::optional<double> StopAt;
    };
    using Groups = std::map<std::string, Group, std::less<>>;
    double Now() const;
    size_t Draw(Group& group);
    Sound Start(const std::string& group, SoundFile& file, const SoundOptions& options);
    Sound StartSong(const Platform::Playlist& player, const SoundFile& file, bool isAlone);
    void Receive(Sound::Voice& voice) const;
    void Load(SoundFile& file) const;
    void Update();
    float LoudnessOf(const Sound::Voice& voice) const;
    void Silence(Sound::Voice& voice) const;
    World& world;
    bool open = false;
    Groups groups, playlists;
    std::map<std::string, Platform::Playlist, std::less<>> players;
    std::map<std::string, float, std::less<>> mixer;
    Loudness mixOfMusic, mixOfSounds;
    std::vector<std::shared_ptr<Sound::Voice>> voices;
    std::map<std::string, int64_t, std::less<>> fired;                      // the frame of each event
    std::minstd_rand chance;                                                // what is heard decides nothing
};

}
