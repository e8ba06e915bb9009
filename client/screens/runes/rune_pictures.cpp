#include "client/screens/runes/rune_pictures.h"

#include "client/missing.h"
#include "client/screens/runes/rune_element.h"
#include "platform/scene/view.h"

namespace Qor::Client {

struct RunePictures::Parts : Platform::View {};
void RunePictures::RegisterTypes(Platform::Types&) {}
RunePictures::RunePictures(MetaClient& meta) : ClientBase(meta) {}
RunePictures::~RunePictures() = default;
Platform::Object& RunePictures::InstantiateRune(const Engine::Rune& rune, bool showLevel, bool addIcon) { return Missing().In(world); }
Platform::Object& RunePictures::InstantiateRune(Engine::RuneRarity rarity, Engine::RuneQuality quality,
                                                Engine::RuneSetStat set) { return Missing().In(world); }
RuneElement& RunePictures::InstantiateRune(int32_t slot) { return Missing().In(world); }
void RunePictures::RefreshRune(const Engine::Rune& rune, RuneElement& picture, bool showLevel, bool addIcon) { Missing(); }
Platform::Object& RunePictures::InstantiateRuneImage(Platform::Object& frame, const Engine::Rune& rune) { return Missing().In(world); }

}
