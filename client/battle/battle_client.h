#pragma once

#include "client/battle/event_schedule.h"
#include "client/fwd.h"
#include "engine/foundation/hand.h"
#include "engine/foundation/ids.h"
#include "engine/messages/event.h"
#include "platform/scene/component.h"

#include <memory>
#include <string>
#include <vector>

namespace Qor::Client {

// What the player sees at this moment; the rules are ahead of it by up to a whole turn.
struct ShownBattle {
    Engine::Hand Hand;
    Engine::BattleMonsterId Target;
    Engine::BattleHeroId Hero;                                              // the one last touched
    int32_t RoomIndex = -1, Rooms = -1;                                     // rooms count from 1
    bool AutoPlay = false;
};

// One run through a dungeon, as it is shown. Things stand on the screen and can do something; events classes have a HandleEvent
// for each event of their theme and say which thing does what, and when. Each is a member under its own name.
class BattleClient : public Platform::Component {
public:
    BattleClient();
    ~BattleClient() override;

    // Loads the scene and readies the screen. The rules rest as long as anyone has a copy of the hold.
    Platform::Running Init(ClientHandler& newHub, std::shared_ptr<Engine::BattleEngine> battle, Hold polling);
    void Post(BattleEventPtr event);
    void LateUpdate() override;
    void OnDestroy() override;
    Platform::Running Finish() { return Start(Finishing()); }               // shows what is left
    bool IsShowing() const { return !events.Empty(); }
    std::string DescribeEvents() const { return events.ToString(); }        // for logs: what is shown, and what waits for what

    ClientHandler& Hub() const { return *hub; }
    Engine::BattleEngine& Rules() const { return *rules; }
    BattleScreenView& Screen() const { return *screen; }
    ShownBattle Shown;
    Hold Polling;                                                           // the rules rest until the heroes stand

    // A figure, to be asked for anew after every wait. Whoever has died is a stand-in that nobody sees.
    BattleHero& Hero(const Engine::BattleHeroId& hero) const;
    BattleMonster& Monster(const Engine::BattleMonsterId& monster) const;

    // The animation of an event, whoever shows it. A failure is logged and ends nothing else.
    Routine Show(BattleEventPtr event);
    // Side by side, each so many seconds after the one before, until the last has ended.
    Routine RunAll(std::vector<Routine> routines, float between = 0, float delay = 0);
    template<class Event>
    Routine ShowAll(const Engine::SharedList<Event>& list, float between = 0, float delay = 0) {
        return ShowAll(list, between, delay, [this](BattleEventPtr event) { return Show(std::move(event)); });
    }
    template<class Event, class How>
    Routine ShowAll(const Engine::SharedList<Event>& list, float between, float delay, How how) {
        std::vector<Routine> routines;
        for (auto& event : list) routines.push_back(how(event));
        return RunAll(std::move(routines), between, delay);
    }
    // Beside the events: nobody waits for it, and it ends with the battle.
    Platform::Running Start(Routine routine);
    Hold HoldEvents() { return events.Pause(); }                            // nothing new begins
    // What the rules have now. Events tell how it came to that, but may be seen in another order, or in part: whenever the player
    // may act and nothing moves any more, the table shows the state as it is.
    void ShowState();
    void ShowFigures();                                                     // what befalls the party meanwhile is still to be seen

    std::unique_ptr<Client::Dungeon> Dungeon;
    std::unique_ptr<Client::BattleControls> BattleControls;
    std::unique_ptr<Client::Board> Board;
    std::unique_ptr<Client::Deck> Deck;
    std::unique_ptr<Client::PartyBars> PartyBars;
    std::unique_ptr<Client::LootCounters> LootCounters;
    std::unique_ptr<Client::HeroField> HeroField;
    std::unique_ptr<Client::MonsterField> MonsterField;
    std::unique_ptr<Client::AbilityMenu> AbilityMenu;
    std::unique_ptr<Client::AbilityScene> AbilityScene;
    std::unique_ptr<Client::FieldRewards> FieldRewards;
    std::unique_ptr<Client::BattleItems> BattleItems;
    std::unique_ptr<Client::MonsterInfo> MonsterInfo;
    std::unique_ptr<Client::DamagePreview> DamagePreview;
    std::unique_ptr<Client::BattleChat> BattleChat;
    std::unique_ptr<Client::PauseMenu> PauseMenu;
    std::unique_ptr<Client::ProgressionMeter> ProgressionMeter;
    std::unique_ptr<Client::BattleMusic> BattleMusic;
    std::unique_ptr<Client::SkillSounds> SkillSounds;

    std::unique_ptr<Client::DungeonEvents> DungeonEvents;
    std::unique_ptr<Client::RoomEvents> RoomEvents;
    std::unique_ptr<Client::PlayerTurnEvents> PlayerTurnEvents;
    std::unique_ptr<Client::StandEvents> StandEvents;
    std::unique_ptr<Client::HeroEvents> HeroEvents;
    std::unique_ptr<Client::SpellEvents> SpellEvents;
    std::unique_ptr<Client::PartyEvents> PartyEvents;
    std::unique_ptr<Client::MonsterEvents> MonsterEvents;
    std::unique_ptr<Client::MonsterDamageEvents> MonsterDamageEvents;
    std::unique_ptr<Client::MonsterTurnEvents> MonsterTurnEvents;
    std::unique_ptr<Client::MonsterAttackEvents> MonsterAttackEvents;
private:
    Routine Loading();
    void MakeParts();
    Routine React(const Engine::BattleEvent& event);                        // battle_reactions.cpp
    Routine Finishing();
    void Settle();

    ClientHandler* hub = nullptr;
    std::shared_ptr<Engine::BattleEngine> rules;
    Platform::Ref<Platform::Object> table;
    std::unique_ptr<BattleScreenView> screen;
    EventSchedule events;
    std::vector<Platform::Running> running;                                 // events and all beside them
    bool ready = false, isSettled = false;                                  // the latter: it shows the state
};

// What things and events classes are made of.
class BattlePart : public Platform::Living {
protected:
    explicit BattlePart(BattleClient& battle);
    BattleClient& battle;
    ClientHandler& hub;
    Engine::BattleEngine& rules;
    BattleScreenView& screen;
    Platform::World& world;
};

}
