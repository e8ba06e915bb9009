#include "client/battle/battle_music.h"

#include "core/format.h"
#include "engine/foundation/game_events.h"

namespace Qor::Client {

using Engine::RoomType;

BattleMusic::BattleMusic(BattleClient& battle)
    : BattlePart(battle), audio(world.The<Platform::Audio>()), great(audio.Playlist("PlaylistController1")),
      place(audio.Playlist("PlaylistController2")) {}
BattleMusic::~BattleMusic() = default;

// --- which music ----------------------------------------------------------------------------------------------------------

static const char* PlaylistOf(RoomType type) {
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

bool HasGreatMonster(RoomType room) { return *PlaylistOfGreat(room); }

void BattleMusic::SelectDungeonMusic(int32_t room, RoomType type) {
    std::string ofPlace = PlaylistOf(type), ofGreat = PlaylistOfGreat(type);
    if (room == 1 && !ofPlace.empty()) place.Change(ofPlace, false);
    if (!ofGreat.empty()) great.Change(ofGreat, false);
}

// --- when it begins -------------------------------------------------------------------------------------------------------

bool BattleMusic::EnterDungeon(RoomType type) {
    audio.Fade("BattleIntroRiser", 0, 0.2f);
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
    if (room == 1 && !EnterDungeon(type)) return;
    if (HasGreatMonster(type)) {
        great.FadeTo(1, 0);
        great.Restart();
        place.Stop();
    } else if (room > 1) audio.Play("MonsterAppear");
}

// --- and ends -------------------------------------------------------------------------------------------------------------

void BattleMusic::StopMusic(const Engine::BaseDungeonFinishedEvent& event) {
    if (event.Restart) return;
    bool isWon = event.Won && !event.GiveUp;
    great.FadeTo(0, isWon ? 0.1f : 0);
    if (isWon || event.GiveUp) place.FadeTo(0, isWon ? 0.1f : 0);
    if (!isWon) great.Change("Title", true);
}

}
