#include "client/visuals/hero_handler.h"

#include "client/missing.h"
#include "client/shell/client_handler.h"

namespace Qor::Client {

HeroHandler::HeroHandler(ClientHandler& hub) : hub(hub) {}
Platform::Ref<HeroLayout> HeroHandler::InstantiateMenuHeroLayoutSmall(Platform::PooledInstance* parent) { return Missing(); }
Platform::Ref<HeroLayout> HeroHandler::InstantiateMysteryHeroLayoutSmall() { return Missing(); }
Platform::Ref<HeroLayout> HeroHandler::InstantiateBattleHeroLayoutSmall() { return Missing(); }
Platform::Object& HeroHandler::InstantiateBattleMonsterLayoutLarge(const Engine::HeroDataId& portrait,
                                                            Engine::MonsterType type) { return Missing().In(hub.World); }
Platform::Object& HeroHandler::ShowFigure(Platform::Object& place, const Engine::HeroDataId& hero,
                                          Platform::Color shade) { return Missing().In(hub.World); }
Platform::Ref<HeroPieceLayout> HeroHandler::InstantiateHeroPieceLayout(const HeroPiece& piece) { return Missing(); }
void HeroHandler::ResetHeroPieceLayout(HeroPieceLayout& card, const HeroPiece& piece) { Missing(); }
void HeroHandler::InstantiateTraits(Platform::Object& parent, Engine::Traits traits) { Missing(); }
void HeroHandler::RefreshElement(Platform::Object& parent, Engine::Elements element) { Missing(); }

}
