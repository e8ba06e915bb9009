/*
 * Chooses, starts and fades the music of a dungeon run on two playlists: place has the track of
 * the surroundings, great that of boss rooms. Two tables turn a room type into a playlist name,
 * where an empty name means that this player is left alone. PlayIntro covers the way in,
 * SelectDungeonMusic picks the playlists, and HandleRoomEnteredSoundEvents makes them heard on
 * arrival, so the selection for a room has to come before its arrival. Lower and GoOn frame the
 * question whether a fallen party continues, and StopMusic clears up by how the run ended.
 */
#include "client/battle/battle_music.h"

#include "client/shell/menu_mix.h"
#include "core/format.h"
#include "engine/messages/game_events.h"
#include "platform/scene/world.h"

namespace Qor::Client {

using Engine::RoomType;

BattleMusic::BattleMusic(BattleClient& battle)
    : BattlePart(battle), audio(world.The<Platform::Audio>()), great(audio.Playlist(MainMusic)),
      place(audio.Playlist(SecondMusic)) {}
BattleMusic::~BattleMusic() = default;

// --- which music ----------------------------------------------------------------------------------------------------------

static const char* PlaylistOf(RoomType type) {
    // The empty name also makes EnterDungeon return early, so the track that PlayIntro began isn't
    // restarted. Types without a case of their own, boss rooms among them, get Area02.
    switch (type) {
    case RoomType::TutorialDungeon1:
    case RoomType::GuildStart:
    case RoomType::Area06Intro:
    case RoomType::Area12Intro: return "";                                  // it plays already
    case RoomType::EventStart: return "Event dungeons";
    case RoomType::PvPStart: return "PvP";
    case RoomType::MazeStart: return "Maze";
    case RoomType::Area06Lower: return "Area06 lower";
    case RoomType::Area06Upper: return "Area06 upper";
    case RoomType::Area12: return "Area12";
    case RoomType::TutorialDungeon2:
    case RoomType::Area01: return "Area01";
    case RoomType::Area03:
    case RoomType::Area09:
    case RoomType::Area13:
    case RoomType::Area15: return "Area09";
    case RoomType::Area04:
    case RoomType::Area11:
    case RoomType::Area16: return "Area04";
    case RoomType::Area05:
    case RoomType::Area10:
    case RoomType::Area17: return "Area05";
    case RoomType::Area07:
    case RoomType::Area14: return "Area03";
    default: return "Area02";
    }
}

static const char* PlaylistOfGreat(RoomType type) {
    switch (type) {
    case RoomType::EarlyBoss: return "EarlyBoss";
    case RoomType::MidBoss: return "MidBoss";
    case RoomType::FinalBoss: return "FinalBoss";
    case RoomType::ChaosBoss:
    case RoomType::TutorialBoss: return "ChaosBoss";
    default: return "";
    }
}

// The first character of an empty name is the terminating zero, so this is false for the rooms
// without a boss playlist.
bool HasGreatMonster(RoomType room) { return *PlaylistOfGreat(room); }

void BattleMusic::SelectDungeonMusic(int32_t room, RoomType type) {
    std::string ofPlace = PlaylistOf(type), ofGreat = PlaylistOfGreat(type);
    // The surroundings are chosen once, in room 1, and last for the run, while a boss playlist can
    // be chosen in any room. Room 4 of type MidBoss changes great alone; a first room of type
    // EarlyBoss changes both.
    if (room == 1 && !ofPlace.empty()) place.Change(ofPlace, false);
    if (!ofGreat.empty()) great.Change(ofGreat, false);
}

// --- when it begins -------------------------------------------------------------------------------------------------------

void BattleMusic::PlayIntro(RoomType first) {
    switch (first) {
    case RoomType::TutorialDungeon1:
        if (place.Current() == "Area01" && place.Volume() > 0) return;      // it has faded when the first try was lost
        great.FadeTo(0, 2);
        place.Change("Area01", false);
        place.FadeTo(1, 0);
        place.Restart();
        return;
    case RoomType::GuildStart:
        place.Change("GuildBoss", true);
        // Silenced at once, so that the fade over 9 seconds below rises from nothing while the
        // intro sound plays.
        place.FadeTo(0, 0);
        audio.Play("BattleIntro", {.Variation = "Guild"});
        place.Restart();
        place.FadeTo(1, 9);
        audio.Fade("GuildBossDamage", 1, 0);
        return;
    case RoomType::Area06Intro:
        place.Change("Area06 lower", true);
        place.PlayClip("Part1");
        place.FadeTo(1, 0.1f);
        return;
    case RoomType::Area12Intro:
        place.Change("Area12", true);
        place.Restart();
        place.FadeTo(1, 0);
        return;
    case RoomType::MazeStart: return great.FadeTo(0, 0.2f);
    default:
        audio.Play("BattleIntroHit");
        // Set to silence before it starts, then swelled over 3 seconds. EnterDungeon takes it away
        // again on arrival.
        audio.Fade("BattleIntroRiser", 0, 0);
        audio.Play("BattleIntroRiser");
        audio.Fade("BattleIntroRiser", 1, 3);
        great.FadeTo(0, 0.2f);
    }
}

bool BattleMusic::EnterDungeon(RoomType type) {
    audio.Fade("BattleIntroRiser", 0, 0.2f);
    // An event run starts its track at full volume and without the opening hit. Returning false
    // also ends the caller's work for this room.
    if (type == RoomType::EventStart) {
        place.FadeTo(1, 0);
        place.Restart();
        return false;
    }
    if (!*PlaylistOf(type)) return false;
    audio.Play("BattleIntro", {.Variation = "StartHit"});
    float seconds = 0.2f;
    switch (type) {
    case RoomType::PvPStart:
        // Both ends of the distribution are included, so this picks Song1 to Song4.
        place.PlayClip(Format("Song{0}", std::uniform_int_distribution(1, 4)(chance)));
        seconds = 0.1f;
        break;
    case RoomType::MazeStart: place.PlayRandom(); break;
    case RoomType::Area06Lower:
        place.PlayClip("Part2a");
        seconds = 0.1f;
        break;
    default: place.Restart();
    }
    place.FadeTo(1, seconds);
    return true;
}

void BattleMusic::HandleRoomEnteredSoundEvents(int32_t room, RoomType type) {
    // A false result leaves here, before the boss check. After a true one the check still follows,
    // so a run that opens with a boss goes straight on to the boss track.
    if (room == 1 && !EnterDungeon(type)) return;
    if (HasGreatMonster(type)) {
        // The volume comes first, since the intro may have faded this player to 0 and a restart
        // alone would not be heard.
        great.FadeTo(1, 0);
        great.Restart();
        place.Stop();
    } else if (room > 1) audio.Play("MonsterAppear");
}

void BattleMusic::WarnOfGreatMonster() {
    place.FadeTo(0, 1);
    audio.Play("BossWarning", {.Delay = battle.Shown.AutoPlay ? 0.08f : 0.2f});
}

// --- the party has fallen -------------------------------------------------------------------------------------------------

void BattleMusic::Lower() {
    // A silent player must be skipped: a fade to 0.4 would raise it and let two tracks sound
    // together.
    for (auto* player : {&great, &place})
        if (player->Volume() > 0) player->FadeTo(0.4f, 0.6f);               // the other one waits with the menu's music
}

// Only the player that fits the current room comes back, over 2 seconds. The other is cut to 0 at
// once, whichever of them Lower had touched.
void BattleMusic::GoOn(RoomType room) {
    bool isGreat = HasGreatMonster(room);
    (isGreat ? great : place).FadeTo(1, 2);
    (isGreat ? place : great).FadeTo(0, 0);
}

// --- and ends -------------------------------------------------------------------------------------------------------------

void BattleMusic::FadeOut(float seconds) {
    for (auto* player : {&great, &place}) player->FadeTo(0, seconds);
}

void BattleMusic::StopMusic(const Engine::BaseDungeonFinishedEvent& event) {
    if (event.Restart) return;
    // Giving up outweighs winning when both are set. A win fades both players within 0.1 seconds;
    // giving up cuts both at once; a plain defeat cuts great and leaves place as it is. With
    // Restart set, nothing is touched, and the next PlayIntro finds the music as it was.
    bool isWon = event.Won && !event.GiveUp;
    great.FadeTo(0, isWon ? 0.1f : 0);
    if (isWon || event.GiveUp) place.FadeTo(0, isWon ? 0.1f : 0);
    if (!isWon) great.Change("Title", true);
}

}
