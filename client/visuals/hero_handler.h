#pragma once

#include "client/visuals/hero_layout.h"
#include "platform/ui/graphic.h"

namespace Qor::Client {

std::string PortraitOf(const Engine::Metagame& metagame, const Engine::HeroDataId& hero);       // whose picture it shares, or its own

// Makes cards and figures of heroes and monsters.
class HeroHandler : public Platform::Living {
public:
    explicit HeroHandler(ClientHandler& hub) : hub(hub) {}

    // A card from the pool, still without a hero. With a parent it returns to the pool together with that row.
    Platform::Ref<HeroLayout> InstantiateMenuHeroLayoutSmall(Platform::PooledInstance* parent = nullptr);
    Platform::Ref<HeroLayout> InstantiateMysteryHeroLayoutSmall();          // face down
    // A kind's card with its stars and element, which fills the place.
    HeroLayout& AddKind(Platform::Object& place, const Engine::HeroDataId& hero, std::function<void()> onTap = {}, bool heroElement = true);
    // Figures of a battle, which the battle fills: a hero's card, and a monster with the health bar of its kind, "HealthBar".
    Platform::Object& InstantiateBattleHeroLayoutSmall();
    Platform::Object& InstantiateBattleMonsterLayoutLarge(const Engine::HeroDataId& portrait, Engine::MonsterType type);
    Platform::Object& ShowFigure(Platform::Object& place, const Engine::HeroDataId& hero, Platform::Color shade = {});          // empties the place
    void ShowOnStage(Platform::Object& stage, const Engine::HeroDataId& hero);                  // in the light of its element: "Heroes/Stage" and its like
    Platform::Object& InstantiateCustomLayoutLarge(const std::string& image);  // a stage for what is no hero; no news needs it yet
    // The small picture where there is no room for a card, in place of the last one. A kind that the tables lack shows nothing.
    void ShowFace(Platform::Object& place, const Engine::HeroDataId& hero);
    Platform::Ref<HeroPieceLayout> InstantiateHeroPieceLayout(const HeroPiece& piece);
    void ResetHeroPieceLayout(HeroPieceLayout& card, const HeroPiece& piece);
    void InstantiateTraits(Platform::Object& parent, Engine::Traits traits);             // one icon for each, in place of the old ones
    void RefreshElement(Platform::Object& parent, Engine::Elements element) { ShowMember(parent, element); }
private:
    Platform::Ref<HeroLayout> SpawnCard(const std::string& templateName, Platform::PooledInstance* parent);
    Platform::Object& Make(std::string_view id);                            // without a place yet
    ClientHandler& hub;
};

}
