#pragma once

#include "client/fwd.h"
#include "engine/foundation/ids.h"
#include "platform/scene/view.h"

namespace Qor::Client {

// The prizes for victories over the titan, the highest first, beside a way that fills from below.
class MilestoneList {
public:
    explicit MilestoneList(MetaClient& client) : meta(client) {}
    void Bind(Platform::Object& list);                                      // a "GuildBoss/Milestones"

    struct Row : Platform::ViewOf<Row> {
        static inline const Platform::Strings Of{"GuildBossMilestoneRewardLayout"};
        Platform::Link<Platform::Object> Items{*this, "Items"}, NormalBG{*this, "NormalBG"}, HighlightedBG{*this, "HighlightedBG"},
            CollectButton{*this, "CollectButton"}, CollectedOverlay{*this, "CollectedOverlay"};
        Platform::Link<Platform::Object> TierIcon{*this, "TierIcon"};
        void ShowTier(int32_t tierFromTop);                                 // the highest is 1
        void Show(bool isReached, bool isClaimed);
    };
    void Fill(const Engine::GuildBossEventDataId& event, Action chestOpens);
    Row* Find(int32_t tier);
    int32_t ToCollect() const;                                              // reached, and not yet claimed
    void ShowBar(int32_t kills);                                            // at once
    Routine FillBar(int32_t from, int32_t to);                              // the part from there to there grows, in gold
    void CenterReached();                                                   // the highest that the player has reached
    int32_t CenterWaiting();                                                // its tier: the highest to collect, which may be out of sight
    void Collect(int32_t tier);
private:
    struct Parts : Platform::View {
        Platform::Link<Platform::Object> Way{*this, "Progress"}, Bar{*this, "HighlightBar"}, NewBar{*this, "NewHighlightBar"},
            Marks{*this, "Marks"}, Rewards{*this, "Rewards"};
    };
    int32_t Kills() const;
    bool CanCollect(size_t tier) const;
    void Center(size_t tier);
    void FillMarks();
    MetaClient& meta;
    Parts parts;
    Engine::GuildBossEventDataId event;
    std::vector<int32_t> levels;
    std::vector<std::unique_ptr<Row>> rows;                                 // by tier, the lowest first
    Action chestOpens;                                                      // it lies over the list until all is seen
};

// Where so many victories stand on the way, from 0 to 1: each tier in the middle of a part of its own.
float MilestoneProgress(int32_t kills, const std::vector<int32_t>& levels);

}
