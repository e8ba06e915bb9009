#pragma once

#include "protocol/config.h"

#include <memory>
#include <vector>

// The smallest configuration that is sound, for tests of what a few rows do. Whoever needs a game takes TestGame.
inline Qor::Pb::Config::GameConfig EmptyConfig() {
    namespace Rows = Qor::Pb::Config;
    Rows::GameConfig config;
    config.Globals = std::make_shared<Rows::Globals>();
    config.TutorialGlobals = std::make_shared<Rows::TutorialGlobals>();
    config.HeroGlobals = std::make_shared<Rows::HeroGlobals>();
    config.GuildShopData = std::make_shared<Rows::GuildShopData>();
    config.PvpShopData = std::make_shared<Rows::PvPShopData>();
    config.RuneGlobals = std::make_shared<Rows::RuneGlobalData>();
    return config;
}

template<class Row>
Row& AddRow(std::vector<std::shared_ptr<Row>>& rows) {
    return *rows.emplace_back(std::make_shared<Row>());
}

template<class Row>
Row& AddRow(std::vector<std::shared_ptr<Row>>& rows, const char* id) {
    Row& row = AddRow(rows);
    row.Id = id;
    return row;
}
