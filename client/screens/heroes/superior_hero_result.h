#pragma once

#include "client/screens/client_base.h"
#include "engine/rules/heroes/sacrifices.h"
#include "platform/scene/world.h"

namespace Qor::Client {

// A hero has been made at the altar: those given up for it fly into the light, then it steps out.
class SuperiorHeroResult : public ClientBase {
public:
    explicit SuperiorHeroResult(MetaClient& client);
    ~SuperiorHeroResult() override;

    void Start(const Engine::HeroDataId& hero, const Engine::SacrificeGroups& given);
    bool IsRunning() const { return bool(showing); }                        // nothing else can be made meanwhile
private:
    struct Parts;
    Routine Play(Engine::HeroDataId hero, Engine::SacrificeGroups given);
    void ShowHero(const Engine::HeroDataId& hero);
    std::vector<std::vector<Platform::Ref<Platform::Animator>>> MakeCards(const Engine::SacrificeGroups& given);
    void Close();
    const std::unique_ptr<Parts> parts;
    Platform::Running showing;
};

}
