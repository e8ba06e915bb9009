#pragma once

#include "client/battle/battle_client.h"
#include "core/ordered_map.h"

namespace Qor::Client {

// All heroes at once.
class HeroField : public BattlePart {
public:
    explicit HeroField(BattleClient& battle);
    ~HeroField() override;

    Platform::Running Fill();                                               // makes them, one a frame
    BattleHero& Find(const Engine::BattleHeroId& hero) const;               // or a stand-in that nobody sees
    void Deactivate();
    void RefreshAbilities(bool allowReady);                                 // from the state
    void RefreshHeroTokens();
    void RefreshHeroAbilityBuffIndicators(const Engine::Hand& hand);
    void Select(const Engine::BattleHeroId& chosen);                        // the others step back; empty: nobody is chosen
private:
    void MakeRoom(Platform::Object& hero) const;
    BattleHero& Make() const;
    Routine Filling();
    OrderedMap<Engine::BattleHeroId, Platform::Ref<BattleHero>> heroes;
    Platform::Ref<BattleHero> standIn;
};

}
