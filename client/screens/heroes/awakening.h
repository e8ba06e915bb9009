#pragma once

#include "client/screens/client_base.h"
#include "client/screens/heroes/awaken_result.h"

namespace Qor::Client {

// The awakened skills in a hero's details: what each place holds and could hold, and who is given up for a new try.
class Awakening : public ClientBase {
public:
    explicit Awakening(MetaClient& client);
    ~Awakening() override;
private:
    struct Parts;
    const Engine::Hero& TheHero() const;

    // the places
    void ShowSlots();
    void ShowSlot(int32_t index, Platform::Object& place);
    void OpenInfo(int32_t index);

    // what one of them holds
    void ShowInfo();
    void ShowSkill();
    void ShowPool();
    void ShowMaterial();
    void CloseInfo();
    std::string ButtonText(Engine::AwakenSacrificeType type) const;

    // who is given up
    void OpenSacrifices();
    void ShowSacrifices();
    void ShowExchange();
    void Choose(const Engine::HeroId& hero);
    std::string InUseKey(const Engine::HeroId& hero) const;                 // empty: he can be chosen
    void TryAwaken();
    void Awaken();
    void Finish(const AwakenAttempt& attempt, bool success);

    const std::unique_ptr<Parts> parts;
    AwakenResult result;
    Engine::HeroId hero;                                                    // whose places are shown
    int32_t slot = -1;                                                      // the open one
    Engine::HeroId chosen;                                                  // to be given up
};

}
