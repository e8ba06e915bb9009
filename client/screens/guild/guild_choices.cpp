/*
 * Fills the dropdowns for guild type, location and required rank through one shared template.
 * Options keep the order of their source list, so a dropdown's value can be used as an index into
 * that list.
 */
#include "client/screens/guild/guild_choices.h"

#include "core/format.h"
#include "engine/game/metagame.h"
#include "engine/rules/guild/guild_engine.h"
#include "platform/ui/dropdown.h"

namespace Qor::Client {

using namespace Engine;
using Pb::Game::GuildType;
using Platform::Dropdown;

template<class Values, class Value>
static void Show(Dropdown& dropdown, const Values& values, const Value& chosen, auto name) {
    // New options would shift the choice under the player's finger.
    if (dropdown.IsOpen()) return;
    std::vector<Dropdown::Option> options;
    for (auto& value : values) options.push_back({name(value)});
    dropdown.SetOptions(std::move(options));
    auto found = std::ranges::find(values, chosen);
    // A chosen value that isn't in the list falls back to the first option; request_only, the
    // third type, gives 2.
    dropdown.SetValue(found == values.end() ? 0 : int32_t(found - values.begin()), false);
}

std::vector<GuildType> GuildTypes() { return {GuildType::open, GuildType::closed, GuildType::request_only}; }

void ShowGuildTypes(Dropdown& dropdown, GuildType chosen) { Show(dropdown, GuildTypes(), chosen, GuildEngine::GetGuildTypeLocalization); }

void ShowGuildLocations(Dropdown& dropdown, Metagame& metagame, const std::string& chosen) {
    Show(dropdown, metagame.GetCountryCodes(), chosen, [&](auto& code) { return metagame.GetLocalization(code); });
}

void ShowRankRequirements(Dropdown& dropdown, const Metagame& metagame, int32_t chosen) {
    Show(dropdown, metagame.GuildEngine->GetGuildRankRequirements(), chosen, [](int32_t rank) { return Format("{0}", rank); });
}

}
