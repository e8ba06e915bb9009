#pragma once

#include "client/screens/client_base.h"
#include "engine/foundation/ids.h"

#include <span>

namespace Qor::Client {

// Pictures of runes for all screens, and the rows that tell what a rune adds.
class RunePictures : public ClientBase {
public:
    explicit RunePictures(MetaClient& client);
    ~RunePictures() override;
    static void RegisterTypes(Platform::Types& types);

    Platform::Object& InstantiateRune(const Engine::Rune& rune, bool showLevel, bool addIcon);
    // a kind of rune
    Platform::Object& InstantiateRune(Engine::RuneRarity rarity, Engine::RuneQuality quality, Engine::RuneSetStat set);
    RuneElement& InstantiateRune(int32_t slot);                             // an empty picture
    void RefreshRune(const Engine::Rune& rune, RuneElement& picture, bool showLevel, bool addIcon);
    Platform::Object& InstantiateRuneImage(Platform::Object& frame, const Engine::Rune& rune);           // empties the frame and fills it

    // Copies of Menu/RuneBonus: the first has the main bonus, the others the secondary ones, or are hidden.
    void RefreshBonuses(std::span<const Platform::Ref<Platform::Object>> rows, const Engine::Rune& rune, bool explainSecondary);
    std::string RuneName(const Engine::Rune& rune) const;                   // by its set
private:
    struct Picture;
    struct Bonus;
    void ShowBonus(Platform::Object& row, Engine::RuneStat stat, int32_t value, Engine::RuneType type, const std::string& info);
};
std::string FormatBonus(int32_t value, Engine::RuneType type);              // "+8%"

}
