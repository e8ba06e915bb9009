#pragma once

#include "bench/evenings/fighter.h"
#include "bench/random_player/played_game.h"

#include <map>
#include <set>
#include <string>
#include <vector>

struct Fight {
    std::string Dungeon;
    int32_t Area = 0;                                                       // from 1; 0 in the tutorial and beside the map
    bool IsNew = false, Won = false;                                        // new: not won before
    int32_t Hands = 0, Casts = 0, GreatCasts = 0, Items = 0;
    float HealthLeft = 0;                                                   // 0 to 1
};
struct Find {
    double Minute;
    bool IsUnknown;                                                         // a hero whom the player has never had
};
struct News {
    double Minute;
    std::string What;
};
struct Purse {
    double Minute;
    int32_t Gold, Gems, Energy, Power, Level;
};

// What an evening was like.
struct Diary {
    static constexpr int32_t Nightmares = 5;                                // in place of an area

    std::vector<Fight> Fights;
    std::vector<Find> Finds;
    std::vector<News> Told;                                                 // what opened, and what the game told
    std::vector<Purse> Purses;                                              // after each dungeon
    std::vector<double> ChestsFound, ChestsLost, ChestsOpened, Calls, Evolved;     // minutes; lost: there was no place
    std::vector<double> Idle;                                               // each time that five minutes went by without energy
};

// Somebody plays from his first minute on. Outside of battles both manners live alike: they open chests, call heroes, train, wear runes
// and take along whoever is strongest. Who thinks also chooses the best helper and carries potions.
class Evening {
public:
    Evening(SmallGame& world, const std::string& player, int32_t number, Manner manner);       // a player of sandbox/data/players
    Diary Play(int32_t minutes);
    Fight Meet(const std::string& challenge);                               // "arena", "titan", "maze", or any dungeon
private:
    double Minute() const;
    void Spend(int32_t seconds) { world.Clock.Pass(seconds); }
    void Notice(const Qor::Engine::GameEvent& event);
    void Settle();
    void Tell(const std::string& what);                                     // once

    void LiveAtHome();
    void OpenChests();
    void TakeGifts();
    void CallHeroes();
    void Train();
    void Evolve();
    void WearRunes();
    void Improve();
    void ChooseParty();
    void PackPotions();
    void ChooseHelper();
    bool Fights(const Qor::Engine::HeroId& hero);                            // or is there for others
    void LookAround();                                                      // at what is new
    std::vector<Qor::Engine::HeroId> PartyHeroes();
    int32_t PartyPower();

    std::string ChooseDungeon();
    std::string WayTo(const std::string& challenge);                        // its dungeon
    void EnterMazeParty();
    void Enter(const std::string& dungeon);
    void FightOn(Manner as);

    Qor::Engine::QorGame& Game() { return played.Game; }
    Qor::Engine::Player& Player() { return played.Game.Player(); }
    Qor::Engine::Metagame& Rules() { return played.Game.Metagame(); }

    SmallGame& world;
    const int32_t number;
    const Manner manner;
    const int64_t began;
    PlayedGame played;
    Diary diary;
    std::set<std::string> kinds, heroes, open;                              // known so far
    std::map<std::string, int32_t> powerAtDefeat;                           // of the party, by dungeon
    Fight* fight = nullptr;
};
