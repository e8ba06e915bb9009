#pragma once

#include <cstdint>

// The main menu's pages, by their places.
namespace Qor::Client::MainMenuPage {

constexpr int32_t Any = -1, Shop = 0, Heroes = 1, Main = 2, Arena = 3, Guild = 4;

}
