/*
 * Plays groups of sound variations and playlists of songs through SDL_mixer, and keeps its own
 * time for when they begin and end. Play and Playlist::Start add voices to one list. Update,
 * called by the world's Draw signal, starts a voice's channel once its data is there and its time
 * has come, sets its loudness, marks it over by the clock and drops it when nothing needs its
 * samples. As the clock is the world's and not the mixer's, sounds without a device or a file
 * begin and end as well.
 */
#include "platform/audio/audio.h"

#include "core/log.h"
#include "platform/scene/world.h"

#include <SDL_mixer.h>

#include <algorithm>
#include <cmath>
#include <future>
#include <limits>

namespace Qor::Platform {

static constexpr int rate = 44100, channelCount = 64, bytesInFrame = 4;     // two channels of 16 bits

// A fade that interrupts another goes on from the loudness reached, without a jump: from 1 to 0 in
// 2 seconds, interrupted after 1 second, it starts at 0.5. At must be asked before the other
// fields change.
void Loudness::FadeTo(float value, float seconds, double now) {
    from = At(now);
    to = std::clamp(value, 0.0f, 1.0f);
    start = now;
    end = now + std::max(seconds, 0.0f);
}

float Loudness::At(double now) const {
    // This also covers a fade of 0 seconds, where end equals start and the division below would be
    // by zero.
    if (now >= end) return to;
    return from + (to - from) * float((now - start) / (end - start));
}

using Chunk = std::shared_ptr<Mix_Chunk>;

// Shared by the list in Audio and the Sound handles, so that a handle can still ask about a voice
// that the list has dropped. Begin and End are seconds of the world's real time.
struct Sound::Voice {
    std::string Group, Variation;
    double Begin, End;
    float Volume;
    const Platform::Playlist* Player;                                       // of music
    Chunk Data;                                                             // null: silent
    bool Repeats = false;
    std::future<Chunk> Coming;                                              // songs are long: they are read beside the game
    int Channel = -1;
    bool Over = false;

    // True only while the thread is still reading. Once it is through this is false, even before
    // Receive has fetched the result.
    bool IsComing() const { return Coming.valid() && Coming.wait_for(std::chrono::seconds(0)) != std::future_status::ready; }
};

bool Sound::IsPlaying() const { return voice && !voice->Over; }

const std::string& Sound::Variation() const {
    static const std::string none;
    return voice ? voice->Variation : none;
}

// --- files --------------------------------------------------------------------------------------------------------------

Audio::Audio(World& world) : world(world) {
    world.Draw.Add([this] { Update(); });
}

Audio::~Audio() {
    if (open) Mix_HaltChannel(-1);                                          // it reads what is freed now
    players.clear();
    // The players go first because they hold voices too. Letting go of a voice whose song is still
    // being read waits for its thread, as a future from std::async does in its destructor.
    voices.clear();
    groups.clear();
    playlists.clear();
    if (open) Mix_CloseAudio();
}

static bool IsSound(const std::filesystem::path& file) { return file.extension() == ".ogg" || file.extension() == ".wav"; }

void Audio::AddFolder(const std::filesystem::path& folder) {
    for (auto [name, table] : {std::pair(folder / "sounds", &groups), std::pair(folder / "music", &playlists)}) {
        if (!std::filesystem::exists(name)) continue;
        for (auto& entry : std::filesystem::recursive_directory_iterator(name)) {
            auto& path = entry.path();
            if (!IsSound(path)) continue;
            // Of a deeper path only the innermost folder counts: sounds/forest/birds/owl.ogg is
            // the variation owl of the group birds.
            bool alone = path.parent_path() == name;
            (*table)[alone ? path.stem() : path.parent_path().filename()].Files.push_back({path.stem(), path, nullptr, 1});
        }
        // Directories are listed in no certain order. Playlists go through their songs by index,
        // so the sorting decides which is first and which comes next.
        for (auto& [key, group] : *table) std::ranges::sort(group.Files, {}, &SoundFile::Name);
    }
}

static Chunk Read(const std::filesystem::path& file) {
    // A shared_ptr calls its deleter for a null pointer as well, which is what a failed load
    // leaves here.
    return {Mix_LoadWAV(file.c_str()), [](Mix_Chunk* chunk) {
                if (chunk) Mix_FreeChunk(chunk);
            }};
}

// SDL_mixer sets its decoder up while it reads a first file. A song and a sound that did so at the same time would crash the game.
static void PrepareReading(const auto& groups) {
    // The chunk is dropped at once, as only the side effect of reading is wanted. A file that
    // fails does not count, and the next one is tried.
    for (auto& [name, group] : groups)
        for (auto& file : group.Files)
            if (file.File.extension() == ".ogg" && Read(file.File)) return;
}

// After a failure open stays false and a later call tries again. Voices started before the device
// was open have no data and stay silent to their end.
bool Audio::Open() {
    if (open) return true;
    open = Mix_OpenAudio(rate, AUDIO_S16SYS, 2, 1024) == 0;
    if (open) {
        Mix_AllocateChannels(channelCount);
        PrepareReading(groups);
    } else
        ClientLog.Warning("No sound: {0}", SDL_GetError());
    return open;
}

// The same in a thread of its own, which gives back what SDL keeps for it.
static Chunk ReadBeside(const std::filesystem::path& file) {
    auto chunk = Read(file);
    SDL_TLSCleanup();
    return chunk;
}
// 176400 bytes are 44100 frames, which is one second.
static double SecondsOf(const Mix_Chunk& chunk) { return double(chunk.alen) / bytesInFrame / rate; }

void Audio::Load(SoundFile& file) const {
    // Without a device nothing is read and Seconds keeps its 1, so the sound counts as playing for
    // a second. A file that could not be read has lost its path below and stops here from then on.
    if (!open || file.Data || file.File.empty()) return;
    file.Data = Read(file.File);
    if (file.Data)
        file.Seconds = SecondsOf(*file.Data);
    else
        ClientLog.Error("{0}: {1}", file.File.string(), SDL_GetError());
    if (!file.Data) file.File.clear();                                      // said once
}

// The same sound, played faster or slower. Between two frames of it the values pass evenly.
static Chunk WithPitch(const Mix_Chunk& source, float pitch) {
    auto* from = reinterpret_cast<const int16_t*>(source.abuf);
    size_t last = source.alen / bytesInFrame - 1;
    // 1000 frames at pitch 2 become 500. At pitch 0.5 they become 2000, and frame 3 is taken at
    // 1.5, halfway between the frames 1 and 2; the last one is taken at 999.5, where min keeps
    // next from passing frame 999.
    uint32_t frames = uint32_t(double(last + 1) / double(pitch));
    auto* bytes = static_cast<uint8_t*>(SDL_malloc(frames * bytesInFrame + 1));
    auto* to = reinterpret_cast<int16_t*>(bytes);
    for (uint32_t i = 0; i < frames; i++) {
        double at = double(i) * double(pitch);
        size_t frame = std::min(size_t(at), last), next = std::min(frame + 1, last);
        for (size_t side : {0, 1}) to[i * 2 + side] = int16_t(std::lerp(from[frame * 2 + side], from[next * 2 + side], at - double(frame)));
    }
    // The samples come from SDL_malloc and the struct from new, so the two are freed apart here
    // and not by Mix_FreeChunk.
    return {new Mix_Chunk{0, bytes, frames * bytesInFrame, source.volume}, [](Mix_Chunk* chunk) {
                SDL_free(chunk->abuf);
                delete chunk;
            }};
}

// --- sounds -------------------------------------------------------------------------------------------------------------

double Audio::Now() const { return world.Time.Real; }

// Needs a group with files, else the remainder is taken by zero; Play sees to that. The drawn
// index is swapped to the back and removed: from 0, 1, 2 with position 0 chosen, 2, 1 are left and
// 0 is returned. The first draw after a refill may repeat the last one before it.
size_t Audio::Draw(Group& group) {
    auto& unheard = group.Unheard;
    if (unheard.empty())
        for (size_t i = 0; i < group.Files.size(); i++) unheard.push_back(i);
    std::swap(unheard[chance() % unheard.size()], unheard.back());
    size_t drawn = unheard.back();
    unheard.pop_back();
    return drawn;
}

// An empty list makes the next Draw begin again with all files.
void Audio::Refill(const std::string& group) { groups[group].Unheard.clear(); }

// A variation asked for by name is not taken out of Unheard, so it may still be drawn afterwards.
// When nothing fits, a silent voice of one second is started and Played is raised all the same.
Sound Audio::Play(const std::string& name, SoundOptions options) {
    auto& group = groups[name];
    auto& files = group.Files;
    auto file = std::ranges::find(files, options.Variation, &SoundFile::Name);
    if (options.Variation.empty() && !files.empty()) file = files.begin() + ptrdiff_t(Draw(group));
    // Warns only if some group has files. With no sounds loaded at all, all calls would bring a
    // warning.
    bool isMissing = file == files.end() && std::ranges::any_of(groups, [](auto& known) { return !known.second.Files.empty(); });
    if (isMissing) ClientLog.Warning("There is no sound {0} {1}.", name, options.Variation);
    // May be a local, since Start copies the name into the voice and keeps no reference to the
    // file.
    SoundFile silent{options.Variation, {}, nullptr, 1};
    auto sound = Start(name, file == files.end() ? silent : *file, options);
    Played(name, options);
    return sound;
}

Sound Audio::Start(const std::string& group, SoundFile& file, const SoundOptions& options) {
    Load(file);
    float pitch = std::clamp(options.Pitch.value_or(1), 0.1f, 10.0f);
    // A sound of 3 seconds with pitch 2 and a delay of 0.5, started at 10, begins at 10.5 and ends
    // at 12. The clamp above keeps the divisor from zero.
    double begin = Now() + options.Delay, end = begin + file.Seconds / pitch;
    // Equal begin and end mean the same request at the same reading of the clock. The second
    // caller shares the first voice, and its own volume is ignored.
    for (auto& other : voices)                                              // two of them would only be too loud
        if (!other->Player && !other->Over && other->Group == group && other->Variation == file.Name && other->Begin == begin && other->End == end)
            return Sound(other);
    auto data = file.Data && pitch != 1 ? WithPitch(*file.Data, pitch) : file.Data;
    return Sound(voices.emplace_back(new Sound::Voice{group, file.Name, begin, end, options.Volume, nullptr, data}));
}

// The only song of a playlist goes on from its end at its beginning, without a gap.
Sound Audio::StartSong(const Platform::Playlist& player, const SoundFile& file, bool isAlone) {
    // Songs do not go through Load, so their Seconds is still 1: without a device a song is over
    // after a second and the playlist moves on.
    auto& voice = voices.emplace_back(new Sound::Voice{player.Current(), file.Name, Now(), Now() + file.Seconds, 1, &player, nullptr});
    if (open) {
        voice->Repeats = isAlone;
        // The length is unknown until the song is read. Receive then sets the end, except for a
        // song that repeats, which keeps this one until StopLooping.
        voice->End = std::numeric_limits<double>::infinity();
        voice->Coming = std::async(std::launch::async, ReadBeside, file.File);
    }
    return Sound(voice);
}

void Audio::Receive(Sound::Voice& voice) const {
    if (!voice.Coming.valid() || voice.IsComing()) return;
    // get empties the future, so later calls return at the first test.
    voice.Data = voice.Coming.get();
    if (!voice.Data) ClientLog.Error("The song {0} of {1} cannot be read.", voice.Variation, voice.Group);     // and silence goes on
    else if (!voice.Repeats) voice.End = voice.Begin + SecondsOf(*voice.Data);
}

void Audio::Fire(const std::string& event) {
    // A new event starts at -1, so that its first firing in frame 0 is not taken for a second one.
    // A repeat is only reported; it is signalled and played like the first.
    auto [last, isNew] = fired.try_emplace(event, -1);
    if (last->second == world.Time.Frame) ClientLog.Warning("The audio event '{0}' was fired twice in a frame.", event);
    last->second = world.Time.Frame;
    Fired(event);
    // Looks the group up with find, because Play would start a silent voice and perhaps warn for
    // an event that has no sound.
    if (auto group = groups.find(event); group != groups.end() && !group->second.Files.empty()) Play(event);
}

std::vector<std::string> Audio::Playing() const {
    std::vector<std::string> names;
    // Voices count until they are over, so delayed and silent ones are named too. Songs are left
    // out by their Player.
    for (auto& voice : voices)
        if (!voice->Over && !voice->Player && !std::ranges::count(names, voice->Group)) names.push_back(voice->Group);
    return names;
}

bool Audio::IsPlaying(std::string_view group) const {
    return std::ranges::any_of(voices, [&](auto& voice) { return !voice->Over && !voice->Player && voice->Group == group; });
}

// The mixer gives a finished channel to the next sound, so the number alone could mean another
// voice; the chunk is compared as well.
static bool IsHeard(int channel, const Mix_Chunk* data) { return channel >= 0 && Mix_GetChunk(channel) == data && Mix_Playing(channel); }

// The voice stays in the list, marked as over, until Update removes it. One that has no channel
// yet is never started.
void Audio::Silence(Sound::Voice& voice) const {
    voice.Over = true;
    if (IsHeard(voice.Channel, voice.Data.get())) Mix_HaltChannel(voice.Channel);
}

void Audio::Stop(std::string_view group) {
    for (auto& voice : voices)
        if (!voice->Player && voice->Group == group) Silence(*voice);
}

void Audio::Fade(const std::string& name, float volume, float seconds, bool thenStop) {
    auto& group = groups[name];
    // Volume and StopAt belong to the whole group. Without this stop, sounds that were to end with
    // the former fade would follow the new one and could grow loud again.
    if (group.StopAt) Stop(name);                                           // those that were on their way out
    group.Volume.FadeTo(volume, seconds, Now());
    // Update carries the stop out and then sets the group's volume back to 1.
    group.StopAt = thenStop ? std::optional(Now() + seconds) : std::nullopt;
}

float Audio::Volume(std::string_view group) const {
    auto own = groups.find(group);
    return own == groups.end() ? 1 : own->second.Volume.At(Now());
}

// --- music --------------------------------------------------------------------------------------------------------------

Playlist& Audio::Playlist(const std::string& player) { return players.try_emplace(player, *this).first->second; }

const std::string& Playlist::Song() const { return sound.Variation(); }
float Playlist::Volume() const { return volume.At(audio.Now()); }
void Playlist::FadeTo(float value, float seconds) { volume.FadeTo(value, seconds, audio.Now()); }

// Stop comes first, as it clears playing. Without a file at this index the playlist still counts
// as playing, but has no sound. The voice keeps the address of this object, which holds because
// std::map does not move its entries.
void Playlist::Start(size_t number) {
    Stop();
    playing = true;
    isLast = false;
    song = number;
    auto& files = audio.playlists[name].Files;
    if (song < files.size()) sound = audio.StartSong(*this, files[song], files.size() == 1);
}

void Playlist::Stop() {
    playing = false;
    if (sound.voice) audio.Silence(*sound.voice);
    sound = {};
}

void Playlist::StopLooping() {
    isLast = true;
    if (!sound.IsPlaying() || !sound.voice->Repeats) return;
    auto& voice = *sound.voice;
    // With Repeats off, Receive gives the song an end after one length, and the mixer is told to
    // play it once.
    if (!voice.Data) return void(voice.Repeats = false);                    // not read yet
    double length = SecondsOf(*voice.Data);
    // Ends with the round that is under way: a song of 30 seconds begun at 100 and stopped at 170
    // is in its third round and ends at 190.
    voice.End = voice.Begin + std::ceil((audio.Now() - voice.Begin) / length) * length;
}

void Playlist::Change(std::string playlist, bool start) {
    Stop();
    name = std::move(playlist);
    if (start) Start(0);
}

void Playlist::Restart() { Start(0); }

// The max avoids a remainder by zero; an empty playlist gets Start(0), which plays nothing.
void Playlist::PlayRandom() { Start(audio.chance() % std::max<size_t>(audio.playlists[name].Files.size(), 1)); }

bool Playlist::PlayClip(std::string_view clip) {
    auto& files = audio.playlists[name].Files;
    auto file = std::ranges::find(files, clip, &SoundFile::Name);
    bool known = file != files.end();
    // An unknown clip leaves the song that plays alone.
    if (known) Start(size_t(file - files.begin()));
    return known;
}

void Playlist::Update() {
    auto& files = audio.playlists[name].Files;
    // Goes on only when the current song is over. After the last of 3 songs, index 2, comes index
    // 0 again.
    if (!playing || files.empty() || sound.IsPlaying()) return;
    if (isLast)
        Stop();
    else
        Start((song + 1) % files.size());
}

// --- the mixer ----------------------------------------------------------------------------------------------------------

void Audio::SetMixerValue(const std::string& name, float decibels) { mixer[name] = decibels; }

float Audio::MixerValue(std::string_view name) const {
    auto own = mixer.find(name);
    return own == mixer.end() ? 0 : own->second;
}

void Audio::BlendTo(const AudioMix& mix, float seconds) {
    mixOfMusic.FadeTo(mix.Music, seconds, Now());
    mixOfSounds.FadeTo(mix.Sounds, seconds, Now());
}

float Audio::LoudnessOf(const Sound::Voice& voice) const {
    // Adding decibels multiplies loudness: -6 for the master and -14 for the music make -20, a
    // factor of 0.1.
    float decibels = MixerValue("MasterVolume") + MixerValue(voice.Player ? "MusicVolume" : "SfxVolume");
    float own = voice.Player ? voice.Player->Volume() * mixOfMusic.At(Now()) : Volume(voice.Group) * mixOfSounds.At(Now());
    return voice.Volume * own * std::pow(10.0f, decibels / 20);
}

void Audio::Update() {
    double now = Now();
    for (auto& [name, group] : groups) {
        if (!group.StopAt || now < *group.StopAt) continue;
        Stop(name);
        group.StopAt = {};
        group.Volume.FadeTo(1, 0, now);                                     // for those that are played later
    }
    for (auto& voice : voices) {
        // Must come before the tests of End, which for a song just read is still infinite.
        Receive(*voice);
        // The mixer would repeat such a song for ever, so it has to be halted; other voices run
        // out by themselves.
        if (now >= voice->End && voice->Repeats) Silence(*voice);
        if (now >= voice->End) voice->Over = true;
        if (voice->Over || !open || !voice->Data || now < voice->Begin) continue;
        // With no free channel this gives -1, and the next Update tries again as long as the voice
        // is not over.
        if (voice->Channel < 0) voice->Channel = Mix_PlayChannel(-1, voice->Data.get(), voice->Repeats ? -1 : 0);
        if (voice->Channel >= 0) Mix_Volume(voice->Channel, int(std::lround(std::min(LoudnessOf(*voice), 1.0f) * MIX_MAX_VOLUME)));
    }
    // After the voices, so that a song that was found to be over above is followed by the next one
    // in the same Update.
    for (auto& [name, player] : players) player.Update();
    // A voice that is over stays while the mixer still reads its chunk, and while its song is
    // being read, since dropping the future would make the game wait.
    std::erase_if(voices, [](auto& voice) { return voice->Over && !voice->IsComing() && !IsHeard(voice->Channel, voice->Data.get()); });
}

}
