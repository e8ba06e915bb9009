#pragma once

#include "client/screens/client_base.h"
#include "engine/config/reward_data.h"
#include "engine/foundation/ids.h"
#include "platform/ui/graphic.h"

#include <optional>
#include <string>
#include <vector>

namespace Qor::Client {

// Where the slots come from: they stand in the container, or in rows of it, or are made. A container without any gets them made.
ENUM(RewardItemRefreshType, int32_t, Toggle, ToggleTiered, Instantiate)

struct RewardItemOptions {
    std::string Id;                                                         // for the warning when they are too few
    std::vector<Engine::Elements> Elements;                                 // of scrolls and materials that leave theirs open, in turn
    Engine::HeroDataId RewardHero;                                          // one more hero
    RewardItemRefreshType RefreshType = RewardItemRefreshType::Toggle;
    bool PrioritizeHeroes = false, IgnoreTooMany = false;
    bool InTwoLines = false;                                                // of three each: more things are smaller
    std::string RewardPrefab = "Menu/RewardSlot";                           // of slots that are made
};

// One thing of a reward: a picture with its count, and what a touch tells about it.
struct RewardItem {
    enum class Kind { Item, Gold, Gems, Energy, Honor, Experience, GuildBossEnergy, PvPEnergy, GuildPoints, Hero, HeroPiece, HonorSummon, LootTicket,
                      MazePoints, PortalKey, PvPPoints, RareSummon, RuneShards, SoulShards, RuneStone, Scroll, Rune, EventPoints, Other };
    struct RuneKind {
        Engine::RuneRarity Rarity;
        Engine::RuneQuality Quality;
        Engine::RuneSetStat Set;
    };
    Kind Kind = Kind::Other;                                                // in the order in which they fly in
    std::string Sprite;
    int64_t Count = 1;
    bool IsPieces = false;                                                  // "x3", not an amount
    std::string Info = {};
    std::vector<Value> InfoValues = {};
    Platform::Color Color = {};
    Engine::HeroDataId Hero = {};                                           // these three have more than a sprite
    std::shared_ptr<const Engine::HeroPieceRewardData> Piece = {};
    std::optional<RuneKind> Rune = {};
};

// The reward icons of all screens.
class Rewards : public ClientBase {
public:
    explicit Rewards(MetaClient& client);
    ~Rewards() override;

    void RefreshRewardItems(Platform::Object& items, const Engine::RewardData& reward, RewardItemOptions options = {});
    void InstantiateRewardFx(const Engine::RewardData& reward);             // the reward flies in
    std::vector<RewardItem> ItemsOf(const Engine::RewardData& reward, const RewardItemOptions& options = {}) const;
    void ShowItems(Platform::Object& place, const std::vector<RewardItem>& items, const RewardItemOptions& options = {});
    void ShowItem(Platform::Object& slot, const RewardItem& item);          // its "Icon" and "Amount", and what a touch tells
    void ShowPicture(Platform::Object& icon, const RewardItem& item);
    std::string Caption(const RewardItem& item) const;                      // who or what it is; empty for what has a counter of its own
private:
    class Listing;
    std::string Abbreviated(int64_t amount) const;
    std::vector<Platform::Ref<Platform::Object>> SlotsIn(Platform::Object& items, const RewardItemOptions& options) const;
};

}
