/*
 * Declares the guild's PointShop tab, which gathers its goods when constructed.
 */
#pragma once

#include "client/screens/shop/point_shop.h"

namespace Qor::Client {

class GuildShop : public PointShop {
public:
    explicit GuildShop(MetaClient& client);
private:
    std::optional<Good> RuneGood(Engine::RuneStat stat) const;
};

}
