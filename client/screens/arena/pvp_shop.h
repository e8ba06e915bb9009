#pragma once

#include "client/screens/shop/point_shop.h"

namespace Qor::Client {

// What points of the arena buy, some of it only so often in a season.
class PvPShop : public PointShop {
public:
    explicit PvPShop(MetaClient& client);
private:
    int32_t BoughtThisSeason(const std::string& product) const override;
    Good StoneGood(Engine::RuneStone stone) const;
    std::optional<Good> KeyGood(const Engine::PortalKeyDataId& key) const;
};

}
