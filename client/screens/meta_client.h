#pragma once

#include "client/fwd.h"
#include "core/routine.h"
#include "engine/foundation/ids.h"
#include "platform/scene/signal.h"

#include <string>
#include <vector>

namespace Qor::Client {

// The controllers of all screens, by name: meta.PortalKeyMenu->Open().
class MetaClient : public Platform::Living {
public:
    explicit MetaClient(ClientHandler& hub);
    ~MetaClient() override;
    static void RegisterTypes(Platform::Types& types);                      // of all controllers

    ClientHandler& Hub;
    Platform::Signal<> HeroesChanged;                                       // heroes, parties or their values
    Platform::Signal<const Engine::RuneId&> RuneChanged;                    // a rune, or it is gone; empty: several

    Routine MakeControllers();                                              // one a frame
    void RefreshTimers();                                                   // of those that are seen
    void RefreshPlayer();

    // in the order of the start
    std::unique_ptr<Client::PortalKeyMenu> PortalKeyMenu;
private:
    std::vector<ClientBase*> controllers;
};

}
