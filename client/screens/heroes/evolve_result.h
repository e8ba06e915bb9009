#pragma once

#include "client/screens/client_base.h"
#include "client/screens/heroes/return_place.h"
#include "platform/scene/routines.h"

namespace Qor::Client {

// A hero's former form steps into the light, and the new one out of it.
class EvolveResult : public ClientBase {
public:
    explicit EvolveResult(MetaClient& client);
    ~EvolveResult() override;

    void Show(const Engine::HeroId& evolved, const Engine::HeroDataId& former, const ReturnPlace& from);
private:
    struct Parts;
    Routine Play();
    void ShowNewForm();
    void Skip();
    void Exit();

    const std::unique_ptr<Parts> parts;
    ReturnPlace place;
    Engine::HeroId hero;
    Platform::Running change;                                               // while the former form is still there
};

}
