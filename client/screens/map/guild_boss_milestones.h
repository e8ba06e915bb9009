/*
 * Declares the milestones of a guild boss event as a client with its own hidden Parts, set up for
 * one event id and shown apart from that.
 */
#pragma once

#include "client/screens/client_base.h"
#include "core/routine.h"
#include "engine/foundation/ids.h"

namespace Qor::Client {

class GuildBossMilestones : public ClientBase {
public:
    explicit GuildBossMilestones(MetaClient& meta);
    ~GuildBossMilestones() override;
    static void RegisterTypes(Platform::Types& types);

    void Init(const Engine::GuildBossEventDataId& event);                   // rows, marks, empty bars
    void Show();
    // Takes the id by value, so the routine doesn't depend on the caller's copy.
    Routine FillBar(Engine::GuildBossEventDataId event);                    // ends when all rewards are collected
private:
    struct Parts;
    const std::unique_ptr<Parts> parts;
};

}
