/*
 * A point shop that can also sell runes, each described as a good by its stat.
 */
#pragma once

#include "client/screens/shop/point_shop.h"

namespace Qor::Client {

class GuildShop : public PointShop {
public:
    explicit GuildShop(MetaClient& meta);
    static void RegisterTypes(Platform::Types& types) { PointShop::RegisterTypes(types); }
private:
    std::optional<Good> RuneGood(Engine::RuneStat stat) const;
};

}
