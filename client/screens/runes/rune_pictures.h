#pragma once

#include "client/screens/client_base.h"
#include "engine/foundation/ids.h"

namespace Qor::Client {

// Pictures of runes for all screens.
class RunePictures : public ClientBase {
public:
    explicit RunePictures(MetaClient& meta);
    ~RunePictures() override;
    static void RegisterTypes(Platform::Types& types);

    Platform::Object& InstantiateRune(const Engine::Rune& rune, bool showLevel, bool addIcon);
    // a kind of rune
    Platform::Object& InstantiateRune(Engine::RuneRarity rarity, Engine::RuneQuality quality, Engine::RuneSetStat set);
    RuneElement& InstantiateRune(int32_t slot);                             // an empty picture
    void RefreshRune(const Engine::Rune& rune, RuneElement& picture, bool showLevel, bool addIcon);
    Platform::Object& InstantiateRuneImage(Platform::Object& frame, const Engine::Rune& rune);           // empties the frame and fills it
private:
    struct Parts;
    const std::unique_ptr<Parts> parts;
};

}
