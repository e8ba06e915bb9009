/*
 * Reads the small game's records from .bin files under QOR_GAME_DATA, a folder fixed at compile
 * time. Everything goes through Load, which gives a file's bytes as they are and throws when it
 * can't open it. Nothing is kept, so each call reads the disk again.
 */
#include "sandbox/game_data.h"

#include "core/format.h"

#include <filesystem>
#include <fstream>
#include <iterator>
#include <stdexcept>

namespace Qor::Sandbox {

static std::string Load(const std::string& name) {
    std::ifstream file(Format("{0}/{1}.bin", QOR_GAME_DATA, name), std::ios::binary);
    if (!file) throw std::runtime_error(Format("The small game has no {0}", name));
    return {std::istreambuf_iterator(file), {}};
}

std::string GameConfigBytes() { return Load("game_config"); }
std::string TextsBytes() { return Load("texts_EN"); }
std::map<std::string, std::string> Translations() {
    std::map<std::string, std::string> all;
    // Without EN, which TextsBytes gives.
    for (auto* locale : {"DE", "ES", "FR", "IT", "PT", "RU", "TR"}) all[locale] = Load(Format("texts_{0}", locale));
    return all;
}
std::string PlayerBytes(std::string_view name) { return Load(Format("player_{0}", name)); }
std::map<std::string, std::string> Messages() {
    std::map<std::string, std::string> messages;
    // The directory comes in no particular order; the map sorts by name. A file hello.bin becomes
    // the message hello.
    for (auto& file : std::filesystem::directory_iterator(QOR_GAME_DATA "/messages")) {
        if (file.path().extension() != ".bin") continue;
        auto name = file.path().stem().string();
        messages[name] = Load("messages/" + name);
    }
    return messages;
}
std::map<std::string, std::string> Bundles() { return {{"heroes", Load("heroes")}, {"winterforest-scenes", Load("winterforest-scenes")}}; }

}
