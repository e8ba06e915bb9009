#pragma once

#include "client/fwd.h"
#include "engine/foundation/ids.h"
#include "platform/ui/graphic.h"

namespace Qor::Client {

struct HeroPiece {
    Engine::HeroPieceType Type = Engine::HeroPieceType::Hero;
    Engine::HeroDataId Hero;
    int32_t Stars = 0;
    Engine::Elements Element = Engine::Elements::None;
};

// Makes cards and figures of heroes and monsters.
class HeroHandler : public Platform::Living {
public:
    explicit HeroHandler(ClientHandler& hub);
    // without a hero; returns to the pool with parent
    Platform::Ref<HeroLayout> InstantiateMenuHeroLayoutSmall(Platform::PooledInstance* parent = nullptr);
    Platform::Ref<HeroLayout> InstantiateMysteryHeroLayoutSmall();          // face down
    Platform::Ref<HeroLayout> InstantiateBattleHeroLayoutSmall();
    // with its health bar
    Platform::Object& InstantiateBattleMonsterLayoutLarge(const Engine::HeroDataId& portrait, Engine::MonsterType type);
    // empties the place
    Platform::Object& ShowFigure(Platform::Object& place, const Engine::HeroDataId& hero, Platform::Color shade = {});
    Platform::Ref<HeroPieceLayout> InstantiateHeroPieceLayout(const HeroPiece& piece);
    void ResetHeroPieceLayout(HeroPieceLayout& card, const HeroPiece& piece);
    void InstantiateTraits(Platform::Object& parent, Engine::Traits traits);             // one icon for each, in place of the old ones
    void RefreshElement(Platform::Object& parent, Engine::Elements element);             // switches on the child with that element's name
private:
    ClientHandler& hub;
};

}
