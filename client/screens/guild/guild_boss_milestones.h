#pragma once

#include "client/screens/client_base.h"
#include "client/screens/guild/milestone_list.h"

namespace Qor::Client {

// The page of a result that shows what this victory over the titan brought.
class GuildBossMilestones : public ClientBase {
public:
    explicit GuildBossMilestones(MetaClient& client);
    ~GuildBossMilestones() override;

    void Init(const Engine::GuildBossEventDataId& event);                   // rows, marks, empty bars
    void Show();
    Routine FillBar(Engine::GuildBossEventDataId event);                    // ends when all rewards are collected
private:
    struct Parts;
    int32_t NewTier(const Engine::GuildBossEventDataId& event) const;       // which this very victory reached; -1: none
    const std::unique_ptr<Parts> parts;
    MilestoneList list;
    std::vector<int32_t> levels;
};

}
