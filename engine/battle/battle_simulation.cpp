/*
 * Works out a normal dungeon's rewards without fighting it. Monsters are created room by room, and
 * each goes through TryCaptureHero and AddReward as if defeated. The gains collect in
 * DungeonRewards, which is replaced at the start and returned at the end.
 */
#include "engine/battle/battle_engine.h"

#include "core/log.h"
#include "engine/battle/room.h"
#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/config/monster_data.h"
#include "engine/player/hero.h"

namespace Qor::Engine {

// Every monster of every room falls at once, with the noise that it would have in a battle. Rooms before the last one are
// shuffled, as the order decides who of several may be captured.
std::shared_ptr<DungeonRewards> BattleEngine::SimulateDungeon() {
    // These dungeon kinds are not simulated; callers must expect null.
    if (IsGuildBossDungeon() || IsMazeDungeon() || IsPvPDungeon()) return nullptr;
    DungeonRewards = std::make_shared<Engine::DungeonRewards>(DungeonData.Name());
    std::string report = "Monsters: ";
    int32_t number = 0;
    for (int32_t i = 0; i < NumRoomsInDungeon(); i++) {
        DungeonRewards->CanCaptureMonster = true;
        auto noise = Setup.Noise[i];
        std::vector<RoomMonsters::Entry> monsters;
        // Numbers run on across rooms and are given before the shuffle, so each monster keeps its
        // own "bm" noise whatever its place.
        for (auto& id : Room::CreateMonstersNormal(Metagame, noise["CreateMonstersNormal"], DungeonData,
                                                   Conf.rooms.At(DungeonData.Rooms[size_t(i)]), false))
            monsters.push_back({number++, id});
        if (i + 1 < NumRoomsInDungeon()) noise["Shuffle"].Shuffle(monsters);

        for (auto& entry : monsters) {
            auto& monster = *Conf.monsters.At(entry.Monster);
            auto monsterNoise = Setup.Noise[Format("bm{0}", entry.Number)];
            // Only for the report: "Potential" marks a monster whose draw succeeds at the base
            // chance but that yielded no hero.
            bool couldCapture = DrawCapture(monster.ChanceToCaptureNew, monsterNoise);
            auto* hero = TryCaptureHero(monster, entry.Number, monsterNoise);
            auto [type, reward] = AddReward(monster, monsterNoise);
            report += Format("\n{0} {1} {2} {3} gold: {4} evolve: {5} premium: {6} level: {7} noise: {8}", entry.Number, entry.Monster,
                             hero ? "True" : couldCapture ? "Potential" : "False", type, reward->TotalGold(), reward->EvolveCurrency,
                             reward->PremiumEvolveCurrency, hero ? hero->Level : 0, monsterNoise);
        }
    }
    EngineLog.Debug("{0}", report);
    return DungeonRewards;
}

}
