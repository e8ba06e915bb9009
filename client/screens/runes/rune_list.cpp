#include "client/screens/runes/rune_list.h"

#include "client/missing.h"

namespace Qor::Client {

void RuneList::Init(std::function<void(RuneElement&)> onClick, std::function<bool(const Engine::RuneId&)> isMarked) { Missing(); }
Client::RuneFilter* RuneList::RuneFilter() const { return Missing(); }
void RuneList::SetRuneSetStat(Engine::RuneSetStat set) { Missing(); }
void RuneList::SetRuneRarity(Engine::RuneRarity rarity) { Missing(); }
void RuneList::SetRuneQuality(Engine::RuneQuality quality) { Missing(); }
void RuneList::SetRuneLevel(int32_t level) { Missing(); }
void RuneList::AddExcludeId(const Engine::RuneId& rune) { Missing(); }
void RuneList::ClearExcludeIds() { Missing(); }
void RuneList::AddSacrifices(std::vector<std::shared_ptr<const Engine::Rune>> runes) { Missing(); }
void RuneList::TriggerSacrifices(float delay) { Missing(); }
void RuneList::ClearTriggeredSacrifices() { Missing(); }
bool RuneList::Populate() { return Missing(); }

}
