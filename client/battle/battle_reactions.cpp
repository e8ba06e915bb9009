/*
 * Sends a battle event to the part that can show it and hands back the Routine that the part
 * makes. React passes its parts to ShownBy, which works out from their HandleEvent overloads, at
 * compile time, who takes which event type.
 */
#include "client/battle/dungeon_events.h"
#include "client/battle/hero_events.h"
#include "client/battle/monster_attack_events.h"
#include "client/battle/monster_damage_events.h"
#include "client/battle/monster_events.h"
#include "client/battle/monster_turn_events.h"
#include "client/battle/party_events.h"
#include "client/battle/player_turn_events.h"
#include "client/battle/room_events.h"
#include "client/battle/spell_events.h"
#include "client/battle/stand_events.h"
#include "engine/messages/battle_events.h"

// The one place that knows who shows which event. Nothing is registered: a HandleEvent is enough.
namespace Qor::Client {

// Conversions count as well: a HandleEvent for a base event also accepts the types derived from
// it, which can trip the assertion in ShownBy.
template<class Part, class Event> constexpr bool Shows = requires(Part& part, const Event& event) { part.HandleEvent(event); };
template<class Event, class... Parts> constexpr int ShownTimes = (int(Shows<Parts, Event>) + ...);

template<class... Event, class... Parts>
static Routine ShownBy(TypeList<Event...> all, const Engine::BattleEvent& event, Parts&... parts) {
    static_assert(((ShownTimes<Event, Parts...> <= 1) && ...), "Two parts show the same event.");
    Routine animation;
    auto by = [&](auto& part) {
        // The trailing return type removes this lambda for event types that the part can't handle,
        // instead of failing to compile.
        return Dispatch(all, event, [&](const auto& own) -> decltype(void(part.HandleEvent(own))) { animation = part.HandleEvent(own); });
    };
    // Stops at the first part that takes the event. If none does, the default-made Routine is
    // returned.
    static_cast<void>((by(parts) || ...));
    return animation;
}

Routine BattleClient::React(const Engine::BattleEvent& event) {
    return ShownBy(Engine::AllBattleEvents(), event, *DungeonEvents, *RoomEvents, *PlayerTurnEvents, *StandEvents, *HeroEvents,
                   *SpellEvents, *PartyEvents, *MonsterEvents, *MonsterDamageEvents, *MonsterTurnEvents, *MonsterAttackEvents);
}

}
