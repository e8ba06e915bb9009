#pragma once

#include "engine/config/reward_data.h"
#include "protocol/fwd.h"

#include <optional>
#include <utility>
#include <vector>

namespace Qor::Engine {

// What the texts of a voucher name, in their order. Its amounts stand in the record itself.
struct VoucherContent {
    struct RuneKind {
        RuneRarity Rarity;
        RuneQuality Quality;
        RuneSetStat Set;
        std::optional<RuneStat> MainStat;
    };
    std::vector<std::pair<RuneStone, int32_t>> RuneStones;
    std::vector<HeroDataId> Heroes;
    Engine::HeroPieceRewards HeroPieces;
    std::vector<std::pair<PortalKeyDataId, int32_t>> PortalKeys;
    std::vector<RuneKind> Runes;
    std::vector<ItemDataId> Items;
};

VoucherContent ReadVoucher(const Pb::Game::Voucher& voucher, const QorConfig& conf);       // without what this game doesn't know

}
